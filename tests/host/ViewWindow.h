#pragma once

#include "host/CqContext.h"
#include "host/CqHostWindow.h"
#include "host/CqView.h"
#include "platform/CqDesktop.h"
#include "render/PixelCanvas.h"

#include <functional>
#include <string>
#include <utility>

/// A window with a view in it, whose host writes down what it is told.
class ViewWindow : public CqHostWindow
{
public:
    explicit ViewWindow(CqView* view, int width = 800, int height = 600) : CqHostWindow(view, width, height)
    {
    }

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

    const HWND window = getHandle();

protected:
    bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
    {
        if (CqHostWindow::answer(message, wParam, lParam))
            return true;
        m_log += std::to_string(static_cast<int>(message)) + ' ';
        if (const auto react = onMessage)
            react();
        return false;
    }

private:
    std::string m_log;
};
