#pragma once

#include "platform/win32.h"

#include <functional>
#include <string>

#pragma GCC visibility push(default)

/// The desktop in memory behind the functions of win32.h, as a host or a test
/// sees it. There is one in a process, for the thread of the user interface.
///
/// A program makes a window here, forwards what its user does, lets the desktop
/// run and shows the pixels:
///
///     HWND window = CqDesktop::createWindow(800, 600, [&](auto... message) {
///         cq_controlHandleMessage(view, message...);
///     });
///     while (isOpen()) {
///         CqDesktop::movePointer(x, y); // and press, release, turnWheel, pressKey ...
///         CqDesktop::run(10);
///         show(CqDesktop::getPixels(window));
///     }
///     CqDesktop::destroyWindow(window);
///
/// The first move of the pointer over a chart or one of its elements only enters it: a tooltip
/// needs a second one there.
class CqDesktop
{
public:
    // Windows. Each is a client area, which it paints itself, and up to two scroll
    // bars beside it. Handles are never used again, so that of a destroyed window
    // is harmless.

    /// Gets the window's messages. It may destroy its own window.
    using Procedure = std::function<void(HWND window, UINT message, WPARAM wParam, LPARAM lParam)>;

    /// Black, without scroll bars, above the others, and all of it waits to be
    /// painted. `place` is its upper left corner on the screen.
    static HWND createWindow(int width, int height, Procedure procedure = {}, POINT place = {0, 0});
    /// Messages that still wait for it are dropped, and its timers end.
    static void destroyWindow(HWND window);
    static void moveWindow(HWND window, int x, int y);
    /// The size includes scroll bars that are shown. A client area that changes is
    /// black again and gets `WM_SIZE` within the call.
    static void resizeWindow(HWND window, int width, int height);

    /// What the client area shows: a cairo image surface, which stays the window's
    /// and goes when the size changes. Null for a destroyed window.
    static cairo_surface_t* getPixels(HWND window);
    /// The whole window, with its scroll bars.
    static bool writePng(HWND window, const std::string& path);

    /// A host that shows scroll bars of its own asks `GetScrollInfo` how they stand.
    static bool isScrollBarShown(HWND window, int bar);

    // The clock: milliseconds since 1970, UTC. It follows the machine's until
    // somebody sets or advances it; from then on only these functions move it.

    static long long getTime();
    static void setTime(long long milliseconds);
    /// A jump: a timer that was due several times in between comes once. `run`
    /// lets it come each time.
    static void advanceTime(long long milliseconds);
    static void followRealTime();

    /// Handles all messages of the next milliseconds: posted ones, then timers,
    /// then paint messages. It moves a standing clock from one timer to the next;
    /// the machine's it waits for. With 0, only what is due now.
    static void run(long long milliseconds = 0);

    // Input. The window has handled it when the call returns, and whatever was
    // posted before or meanwhile; timers and paint messages wait for `run`.
    // `button` is `VK_LBUTTON`, `VK_RBUTTON` or `VK_MBUTTON`.

    /// To a point on the screen.
    static void movePointer(int x, int y);
    /// Gives the window under the pointer the focus, too. `clickCount` is 2 for the
    /// second press of a double click.
    static void press(int button = VK_LBUTTON, int clickCount = 1);
    static void release(int button = VK_LBUTTON);
    static void click(int button = VK_LBUTTON);
    static void doubleClick(int button = VK_LBUTTON);
    /// 120 for each notch, positive away from the user. Goes to the window under
    /// the pointer, or else to the one with the focus.
    static void turnWheel(int delta);
    /// Positive to the right.
    static void tiltWheel(int delta);

    /// Null takes the focus from whoever has it. A program whose own window loses it releases the keys that are
    /// held, and ends a press whose release goes elsewhere, such as to a dialog, with `setFocus(nullptr)` and
    /// `release()`.
    static void setFocus(HWND window);
    /// Goes to the window with the focus. `character` is what the key types, for
    /// keyboards other than the American one.
    static void pressKey(int virtualKey, char character = 0);
    static void releaseKey(int virtualKey);

    /// The user's request (`SB_LINELEFT` to `SB_ENDSCROLL`) to a scroll bar
    /// (`SB_HORZ`, `SB_VERT`). `position` is the thumb's while it is dragged.
    static void scroll(HWND window, int bar, UINT request, int position = 0);

    // Device contexts. `DeleteDC` ends them.

    /// Draws on any cairo surface, such as the page of a document in place of a
    /// printer's, and keeps it alive.
    static HDC createDeviceContext(cairo_surface_t* surface);
    /// A white page, as a printer would get it.
    static HDC createPage(int width, int height);
    static bool writePng(HDC context, const std::string& path);

    // Tests

    /// Makes a function of win32.h fail from now on, or work again:
    /// `setFailing(GetScrollInfo, true)`. Those that can't fail ignore it.
    template<class Result, class... Arguments>
    static void setFailing(Result (*function)(Arguments...), bool isFailing)
    {
        setFailing(reinterpret_cast<void (*)()>(function), isFailing);
    }
    static void setFailing(void (*function)(), bool isFailing);

    /// As the process found it: no windows, no keys held, nothing fails, and the
    /// clock follows the machine's.
    static void reset();
};

#pragma GCC visibility pop
