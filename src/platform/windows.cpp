/*
 * Keeps the windows: their place, size, pixels and the one rectangle that waits for repainting. A
 * change of the client area's size, by resizing or by a scroll bar, goes through
 * cqRenewClientArea, which makes new pixels, marks them wholly invalid and sends WM_SIZE.
 * InvalidateRect widens the invalid rectangle, UpdateWindow or the message loop sends WM_PAINT,
 * and BeginPaint takes the rectangle away and hands out the pixels until EndPaint.
 */
#include "platform/CqDesktopState.h"

#include <cairo.h>

#include <algorithm>
#include <utility>

namespace
{

bool isEmpty(const RECT& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}

RECT intersection(const RECT& a, const RECT& b)
{
    const RECT common{std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                      std::min(a.bottom, b.bottom)};
    return isEmpty(common) ? RECT{} : common;
}

RECT unionOf(const RECT& a, const RECT& b)
{
    // An empty one is left out: a cleared {0, 0, 0, 0} would stretch {50, 50, 60, 60} to the
    // corner of the window.
    if (isEmpty(a))
        return b;
    if (isEmpty(b))
        return a;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

// What was painted is lost, so the whole client area becomes invalid.
void renewPixels(CqWindow& window)
{
    const RECT client = window.getClientRect();
    window.pixels.reset(cairo_image_surface_create(CAIRO_FORMAT_RGB24, client.right, client.bottom));
    window.invalid = client;
}

/// Where a client area begins on the screen, which itself is null.
bool findOrigin(HWND handle, POINT& origin)
{
    const CqWindow* window = CqDesktopState::get().find(handle);
    if (window)
        origin = window->place;
    // For null, `origin` keeps what the caller put there, which is (0, 0) in MapWindowPoints.
    return window || !handle;
}

} // namespace

void CqSurfaceRelease::operator()(cairo_surface_t* surface) const
{
    cairo_surface_destroy(surface);
}

RECT CqWindow::getRect() const
{
    return {place.x, place.y, place.x + size.cx, place.y + size.cy};
}

RECT CqWindow::getClientRect() const
{
    // The bars lie at the right and the bottom, so the client area begins at the window's own
    // corner. The vertical bar takes from the width, the horizontal one from the height.
    const auto room = [this](int bar) { return bars[bar].isShown ? CqWindowScrollBar::thickness : 0; };
    return {0, 0, std::max(size.cx - room(SB_VERT), 0), std::max(size.cy - room(SB_HORZ), 0)};
}

bool CqWindow::isInvalid() const
{
    return !isEmpty(invalid);
}

void cqRenewClientArea(CqWindow& window, const RECT& before)
{
    const RECT client = window.getClientRect();
    if (client.right == before.right && client.bottom == before.bottom)
        return;
    // Comes before the message, so that its receiver finds pixels of the new size. The receiver
    // may destroy the window, so `window` mustn't be used after the message.
    renewPixels(window);
    cqSendMessage(window.handle, WM_SIZE, 0, cqPack(client.right, client.bottom));
}

HWND CqDesktop::createWindow(int width, int height, Procedure procedure, POINT place)
{
    CqDesktopState& state = CqDesktopState::get();
    // Counted up and not reused, so the handle of a destroyed window doesn't come to mean a later
    // one.
    const auto handle = reinterpret_cast<HWND>(++state.lastHandle); // a number, never looked behind
    state.windows.push_back(std::make_unique<CqWindow>(CqWindow{
        .handle = handle,
        .procedure = std::make_shared<const Procedure>(std::move(procedure)),
        .place = place,
        .size = {std::max(width, 0), std::max(height, 0)},
    }));
    renewPixels(*state.windows.back());
    return handle;
}

void CqDesktop::destroyWindow(HWND window)
{
    CqDesktopState& state = CqDesktopState::get();
    if (!state.find(window))
        return;
    // Nothing may still refer to the window once it is gone. It gets no message about this, not
    // even WM_KILLFOCUS.
    for (HWND* role : {&state.capture, &state.tracked, &state.focus})
        if (*role == window)
            *role = nullptr;
    std::erase_if(state.messages, [=](const CqPostedMessage& message) { return message.window == window; });
    std::erase_if(state.timers, [=](const CqWindowTimer& timer) { return timer.window == window; });
    std::erase_if(state.windows, [=](const auto& other) { return other->handle == window; });
}

void CqDesktop::moveWindow(HWND handle, int x, int y)
{
    if (CqWindow* window = CqDesktopState::get().find(handle))
        window->place = {x, y};
}

void CqDesktop::resizeWindow(HWND handle, int width, int height)
{
    CqWindow* window = CqDesktopState::get().find(handle);
    if (!window)
        return;
    const RECT before = window->getClientRect();
    window->size = {std::max(width, 0), std::max(height, 0)};
    cqRenewClientArea(*window, before);
}

// The surface stays the window's, which replaces it when the size of the client area changes.
cairo_surface_t* CqDesktop::getPixels(HWND handle)
{
    const CqWindow* window = CqDesktopState::get().find(handle);
    return window ? window->pixels.get() : nullptr;
}

BOOL GetWindowRect(HWND handle, RECT* rect)
{
    const CqWindow* window = cqWindowFor(GetWindowRect, handle);
    if (!window)
        return false;
    *rect = window->getRect();
    return true;
}

BOOL GetClientRect(HWND handle, RECT* rect)
{
    const CqWindow* window = cqWindowFor(GetClientRect, handle);
    if (!window)
        return false;
    *rect = window->getClientRect();
    return true;
}

BOOL ScreenToClient(HWND window, POINT* point)
{
    if (!cqWindowFor(ScreenToClient, window))
        return false;
    MapWindowPoints(nullptr, window, point, 1);
    return true;
}

void MapWindowPoints(HWND from, HWND to, POINT* points, UINT count)
{
    POINT source{}, target{};
    // Both origins are found before a point changes. From a window at (100, 50) to the screen, (5,
    // 5) becomes (105, 55).
    if (cqIsFailing(MapWindowPoints) || !findOrigin(from, source) || !findOrigin(to, target))
        return;
    for (UINT i = 0; i < count; ++i) {
        points[i].x += source.x - target.x;
        points[i].y += source.y - target.y;
    }
}

BOOL PtInRect(const RECT* rect, POINT point)
{
    return rect->left <= point.x && point.x < rect->right && rect->top <= point.y && point.y < rect->bottom;
}

BOOL InvalidateRect(HWND handle, const RECT* rect, BOOL)
{
    CqWindow* window = cqWindowFor(InvalidateRect, handle);
    if (!window)
        return false;
    const RECT client = window->getClientRect();
    // A rectangle wholly outside the client area adds nothing.
    window->invalid = unionOf(window->invalid, rect ? intersection(*rect, client) : client);
    return true;
}

BOOL UpdateWindow(HWND handle)
{
    const CqWindow* window = cqWindowFor(UpdateWindow, handle);
    if (!window)
        return false;
    if (window->isInvalid())
        cqSendMessage(handle, WM_PAINT, 0, 0);
    return true;
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint)
{
    // The invalid area is cleared here, not in EndPaint, so what becomes invalid during the
    // painting brings another WM_PAINT.
    CqWindow* window = cqWindowFor(BeginPaint, handle);
    if (!window)
        return nullptr;
    *paint = {CqDesktop::createDeviceContext(window->pixels.get()), std::exchange(window->invalid, {})};
    return paint->hdc;
}

BOOL EndPaint(HWND, const PAINTSTRUCT* paint)
{
    return DeleteDC(paint->hdc); // also when the window has died while it was painted
}
