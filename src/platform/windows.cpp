#include "platform/CqDesktop.h"
#include "platform/win32.h"

#include <cairo.h>

#include <algorithm>

struct HWND__
{
    int width = 0;
    int height = 0;
    cairo_surface_t* pixels = nullptr;
    RECT invalid{}; ///< around all that has to be repainted; all zero when nothing has
};

namespace
{

RECT clientRect(const HWND__& window)
{
    return {0, 0, window.width, window.height};
}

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
    if (isEmpty(a))
        return b;
    if (isEmpty(b))
        return a;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

} // namespace

HWND CqDesktop::createWindow(int width, int height)
{
    const auto window = new HWND__;
    resizeWindow(window, width, height);
    return window;
}

void CqDesktop::destroyWindow(HWND window)
{
    if (!window)
        return;
    cairo_surface_destroy(window->pixels);
    delete window;
}

void CqDesktop::resizeWindow(HWND window, int width, int height)
{
    cairo_surface_destroy(window->pixels);
    window->width = std::max(width, 0);
    window->height = std::max(height, 0);
    window->pixels = cairo_image_surface_create(CAIRO_FORMAT_RGB24, window->width, window->height);
    window->invalid = clientRect(*window);
}

cairo_surface_t* CqDesktop::getPixels(HWND window)
{
    return window->pixels;
}

bool CqDesktop::writePng(HWND window, const std::string& path)
{
    return cairo_surface_write_to_png(window->pixels, path.c_str()) == CAIRO_STATUS_SUCCESS;
}

BOOL GetClientRect(HWND window, RECT* rect)
{
    if (!window)
        return false;
    *rect = clientRect(*window);
    return true;
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL)
{
    if (!window)
        return false;
    const RECT client = clientRect(*window);
    window->invalid = unionOf(window->invalid, rect ? intersection(*rect, client) : client);
    return true;
}

HDC BeginPaint(HWND window, PAINTSTRUCT* paint)
{
    if (!window)
        return nullptr;
    *paint = {CqDesktop::createDeviceContext(window->pixels), window->invalid};
    window->invalid = {};
    return paint->hdc;
}

BOOL EndPaint(HWND window, const PAINTSTRUCT* paint)
{
    return window && DeleteDC(paint->hdc);
}
