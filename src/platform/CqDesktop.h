#pragma once

#include "platform/win32.h"

#include <string>

#pragma GCC visibility push(default)

/// The desktop in memory behind the functions of win32.h, as a host or a test
/// sees it. There is one in a process, for the thread of the user interface.
class CqDesktop
{
public:
    // The clock: milliseconds since 1970, UTC. It follows the machine's until
    // somebody sets or advances it; from then on it stands between the calls.

    static long long getTime();
    static void setTime(long long milliseconds);
    static void advanceTime(long long milliseconds);
    static void followRealTime();

    // Windows. The caller destroys what it creates.

    /// Black, and all of it waits to be painted. The size is that of the part
    /// that can be painted.
    static HWND createWindow(int width, int height);
    static void destroyWindow(HWND window);
    /// As if it were created anew.
    static void resizeWindow(HWND window, int width, int height);
    /// What the window shows: a cairo image surface, which stays the window's and
    /// goes when it is resized.
    static cairo_surface_t* getPixels(HWND window);
    static bool writePng(HWND window, const std::string& path);

    /// A device context that draws on any cairo surface, such as the page of a
    /// document in place of a printer's. It keeps the surface alive until
    /// `DeleteDC`.
    static HDC createDeviceContext(cairo_surface_t* surface);
};

#pragma GCC visibility pop
