/*
 * Writes a picture of a window, with its scroll bars, to a PNG. The whole is filled with the
 * tracks' grey first, then the window's own pixels cover the client area, and the thumbs go on
 * what is left at the right and bottom.
 */
#include "platform/CqDesktopState.h"

#include <cairo.h>

namespace
{

constexpr double trackGrey = 0.93;
constexpr double thumbGrey = 0.7;

void drawThumb(cairo_t* drawing, const CqWindow& window, int bar)
{
    if (!window.bars[bar].isShown)
        return;
    const SCROLLINFO& info = window.bars[bar].info;
    const RECT client = window.getClientRect();
    const int track = bar == SB_HORZ ? client.right : client.bottom;
    // A track of 200 for a range of 0 to 99 gives 2 pixels a step: position 90 and page 10 make a
    // thumb from 180 to 200. Doubles hold the length where an `int` could overflow.
    const double unit = track / (static_cast<double>(info.nMax) - info.nMin + 1.0);
    const double start = (static_cast<double>(info.nPos) - info.nMin) * unit;
    const double length = info.nPage * unit;
    constexpr double gap = 3.0;
    constexpr double across = CqWindowScrollBar::thickness - 2 * gap;
    if (bar == SB_HORZ)
        cairo_rectangle(drawing, start, client.bottom + gap, length, across);
    else
        cairo_rectangle(drawing, client.right + gap, start, across, length);
    cairo_set_source_rgb(drawing, thumbGrey, thumbGrey, thumbGrey);
    cairo_fill(drawing);
}

void drawClientArea(cairo_t* drawing, const CqWindow& window)
{
    const RECT client = window.getClientRect();
    cairo_set_source_surface(drawing, window.pixels.get(), 0, 0);
    cairo_rectangle(drawing, 0, 0, client.right, client.bottom);
    cairo_fill(drawing);
}

} // namespace

bool CqDesktop::writePng(HWND handle, const std::string& path)
{
    const CqWindow* window = CqDesktopState::get().find(handle);
    if (!window)
        return false;
    const CqSurfaceOwner picture(
        cairo_image_surface_create(CAIRO_FORMAT_RGB24, window->size.cx, window->size.cy));
    cairo_t* drawing = cairo_create(picture.get());
    cairo_set_source_rgb(drawing, trackGrey, trackGrey, trackGrey);
    cairo_paint(drawing);
    drawClientArea(drawing, *window);
    drawThumb(drawing, *window, SB_HORZ);
    drawThumb(drawing, *window, SB_VERT);
    // A cairo context keeps its first error, so one look at the end covers the steps before.
    const bool isDrawn = cairo_status(drawing) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(drawing);
    return isDrawn && cairo_surface_write_to_png(picture.get(), path.c_str()) == CAIRO_STATUS_SUCCESS;
}
