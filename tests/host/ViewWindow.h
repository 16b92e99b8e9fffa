#pragma once

#include "host/CqContext.h"
#include "host/CqView.h"
#include "host/CqWindowMessages.h"
#include "platform/CqDesktop.h"
#include "render/PixelCanvas.h"

#include <functional>
#include <string>
#include <utility>

/// A window of the desktop for a view, and the host around both: it forwards the
/// window's messages, answers the view's questions, and writes down what it is told.
class ViewWindow
{
public:
    explicit ViewWindow(CqView* view, int width = 800, int height = 600)
        : m_view(view), window(CqDesktop::createWindow(width, height, [this](auto... message) {
              cq_controlHandleMessage(m_view.get(), message...);
          }))
    {
        view->registerCallback(this, [](std::uint64_t host, CqMessage message, auto wParam, auto) {
            reinterpret_cast<ViewWindow*>(host)->answer(message, wParam);
        });
    }
    ViewWindow(const ViewWindow&) = delete;
    ~ViewWindow() { CqDesktop::destroyWindow(window); }

    std::string pixelAt(int x, int y) const { return ::pixelAt(CqDesktop::getPixels(window), x, y); }

    /// "horizontal 802/800 at 0; vertical 601/583 at 20; ": the range, the page and the
    /// position of the bars that are shown.
    std::string describeScrollBars() const
    {
        std::string text;
        for (const int bar : {SB_HORZ, SB_VERT}) {
            SCROLLINFO info{};
            info.cbSize = sizeof info;
            info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
            GetScrollInfo(window, bar, &info);
            if (CqDesktop::isScrollBarShown(window, bar))
                text += (bar == SB_HORZ ? "horizontal " : "vertical ") + std::to_string(info.nMax) + '/'
                    + std::to_string(info.nPage) + " at " + std::to_string(info.nPos) + "; ";
        }
        return text;
    }

    /// The numbers of the messages since the last call, without the questions: "8 9 ".
    std::string takeLog() { return std::exchange(m_log, {}); }

    /// Runs with each message that is no question.
    std::function<void()> onMessage;

private:
    void answer(CqMessage message, std::uint64_t wParam)
    {
        if (message == CqMessage::Win32Handle) {
            *reinterpret_cast<HWND*>(wParam) = window;
        } else if (message == CqMessage::ControlSize || message == CqMessage::DisplaySize) {
            RECT client{};
            GetClientRect(window, &client);
            *reinterpret_cast<CqControlSize*>(wParam) = {client.right, client.bottom};
        } else {
            m_log += std::to_string(static_cast<int>(message)) + ' ';
            if (const auto react = onMessage)
                react();
        }
    }

    CqAlive<CqView> m_view;
    std::string m_log;

public:
    const HWND window;
};
