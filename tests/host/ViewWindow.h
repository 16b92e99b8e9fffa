#pragma once

#include "host/CqContext.h"
#include "host/CqDiagram.h"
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
    explicit ViewWindow(CqView* view, int width = 800, int height = 600, POINT place = {0, 0})
        : CqHostWindow(view, width, height, place)
    {
    }

    std::string pixelAt(int x, int y) const { return ::pixelAt(CqDesktop::getPixels(window), x, y); }

    /// The largest difference between what shows and the same page painted anew, 0 to 255. Something that
    /// has changed and was not repainted makes a large one.
    int differenceToPaintingAnew(CqDiagram& page) const
    {
        cairo_surface_t* const shown = CqDesktop::getPixels(window);
        PixelCanvas anew(cairo_image_surface_create(CAIRO_FORMAT_RGB24, cairo_image_surface_get_width(shown),
                                                    cairo_image_surface_get_height(shown)));
        cairo_set_source_rgb(anew.context(), 1.0, 1.0, 1.0);
        cairo_paint(anew.context());
        page.paint(anew.config(), page.getBoundingRect());
        return largestDifference(anew.surface(), shown);
    }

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
