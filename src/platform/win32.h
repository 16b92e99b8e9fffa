#pragma once

#include <cstdint>
#include <cstdio>

typedef struct _cairo_surface cairo_surface_t;

// The base, window and drawing services that the library calls, under the
// names of the platform that it is written for, for systems that have none of
// them. Each does what the library needs of it. `CqDesktop` is the other side:
// there a host or a test says what these services see.
//
// Wide strings hold UTF-16 units, one to an element, so that lengths mean the
// same as on that platform, although a `wchar_t` has more room here.

#pragma GCC visibility push(default)

// Types: their sizes are those of the platform.

using BOOL = std::int32_t;
using LONG = std::int32_t;
using UINT = std::uint32_t;
using DWORD = std::uint32_t;
using WORD = std::uint16_t;
using SHORT = std::int16_t;
using BYTE = std::uint8_t;
using UINT_PTR = std::uint64_t;
using WPARAM = std::uint64_t;
using LPARAM = std::int64_t;

using HWND = struct HWND__*;
using HDC = struct HDC__*;
using HBITMAP = struct HBITMAP__*;
using HGDIOBJ = void*; ///< anything that a device context can select; here, bitmaps

struct POINT
{
    LONG x;
    LONG y;
};

struct SIZE
{
    LONG cx;
    LONG cy;
};

/// The right and bottom edges lie just outside.
struct RECT
{
    LONG left;
    LONG top;
    LONG right;
    LONG bottom;
};

// Windows
//
// A window that is null or has been destroyed makes each call fail: it returns 0
// and changes nothing. Positions are on the screen or in the client area, the
// part of a window that it paints itself: its scroll bars lie beside that.

BOOL GetWindowRect(HWND window, RECT* rect); ///< on the screen, with the scroll bars
BOOL GetClientRect(HWND window, RECT* rect); ///< from (0, 0) to its width and height
BOOL ScreenToClient(HWND window, POINT* point);
/// From the client area of one window to that of another. Null is the screen.
void MapWindowPoints(HWND from, HWND to, POINT* points, UINT count);
BOOL PtInRect(const RECT* rect, POINT point);

/// Adds to what the window has to repaint; null stands for all of it. `erase` has
/// no effect: windows have no background here.
BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase);
/// Sends `WM_PAINT` within the call when something is invalid.
BOOL UpdateWindow(HWND window);

struct PAINTSTRUCT
{
    HDC hdc;
    RECT rcPaint; ///< the smallest rectangle around all that was invalid
};

/// Returns the window's pixels to paint on, until `EndPaint`. From here on
/// nothing of the window is invalid.
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);

// Messages and timers

enum : UINT
{
    WM_SIZE = 0x0005, ///< `lParam`: the client area's width and height, 16 bits each
    WM_SETFOCUS = 0x0007,
    WM_KILLFOCUS = 0x0008,
    WM_PAINT = 0x000F,   ///< comes when nothing else waits, and again until `BeginPaint`
    WM_KEYDOWN = 0x0100, ///< `wParam`: the virtual key
    WM_KEYUP = 0x0101,
    WM_TIMER = 0x0113,   ///< `wParam`: the timer's id
    WM_HSCROLL = 0x0114, ///< `wParam`: the request, `SB_LINELEFT` to `SB_ENDSCROLL`
    WM_VSCROLL = 0x0115,
    // `lParam` of the mouse's messages: x and y in the client area, but on the
    // screen for the wheel. `wParam`: the buttons and keys held, `MK_`; in its
    // upper half the wheel's way, 120 for a notch.
    WM_MOUSEMOVE = 0x0200,
    WM_LBUTTONDOWN = 0x0201,
    WM_LBUTTONUP = 0x0202,
    WM_LBUTTONDBLCLK = 0x0203, ///< in place of the second press
    WM_RBUTTONDOWN = 0x0204,
    WM_RBUTTONUP = 0x0205,
    WM_RBUTTONDBLCLK = 0x0206,
    WM_MBUTTONDOWN = 0x0207,
    WM_MBUTTONUP = 0x0208,
    WM_MBUTTONDBLCLK = 0x0209,
    WM_MOUSEWHEEL = 0x020A,
    WM_MOUSEHWHEEL = 0x020E,
    WM_MOUSELEAVE = 0x02A3, ///< once, after `TrackMouseEvent`
    WM_PRINT = 0x0317,      ///< `wParam`: the device context to paint on
    WM_PRINTCLIENT = 0x0318,
    WM_USER = 0x0400, ///< from here on messages mean what their sender wants
};

enum : UINT
{
    MK_LBUTTON = 0x01,
    MK_RBUTTON = 0x02,
    MK_SHIFT = 0x04,
    MK_CONTROL = 0x08,
    MK_MBUTTON = 0x10,
};

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

/// `WM_TIMER` comes every so many milliseconds until `KillTimer`; a timer of the
/// same id starts anew. `procedure` is null: timers are always messages here.
UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, void* procedure);
BOOL KillTimer(HWND window, UINT_PTR id);

// Scroll bars

enum : int
{
    SB_HORZ = 0,
    SB_VERT = 1,
};

/// What the user asks of a scroll bar.
enum : UINT
{
    SB_LINEUP = 0,
    SB_LINELEFT = 0,
    SB_LINEDOWN = 1,
    SB_LINERIGHT = 1,
    SB_PAGEUP = 2,
    SB_PAGELEFT = 2,
    SB_PAGEDOWN = 3,
    SB_PAGERIGHT = 3,
    SB_THUMBPOSITION = 4,
    SB_THUMBTRACK = 5,
    SB_TOP = 6,
    SB_LEFT = 6,
    SB_BOTTOM = 7,
    SB_RIGHT = 7,
    SB_ENDSCROLL = 8,
};

/// Which members of a `SCROLLINFO` count.
enum : UINT
{
    SIF_RANGE = 0x01,
    SIF_PAGE = 0x02,
    SIF_POS = 0x04,
    SIF_DISABLENOSCROLL = 0x08, ///< a bar with nothing to scroll stays; here it always does
    SIF_TRACKPOS = 0x10,
};

struct SCROLLINFO
{
    UINT cbSize; ///< of this structure
    UINT fMask;
    int nMin;
    int nMax;
    UINT nPage; ///< how much of the range is in view
    int nPos;
    int nTrackPos; ///< where the user drags the thumb; `SetScrollInfo` passes it over
};
static_assert(sizeof(SCROLLINFO) == 28);

/// The client area gives room for the bar or gets it back, and `WM_SIZE` comes
/// within the call.
BOOL ShowScrollBar(HWND window, int bar, BOOL isShown);
BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info);
/// Brings page and position into the range. Returns the position.
int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw);

// Mouse

BOOL GetCursorPos(POINT* point); ///< on the screen
/// The window that gets the mouse's messages wherever the pointer is, or null.
HWND GetCapture();
/// Returns the window that had the mouse before.
HWND SetCapture(HWND window);
BOOL ReleaseCapture();

constexpr DWORD TME_LEAVE = 2;

struct TRACKMOUSEEVENT
{
    DWORD cbSize;  ///< of this structure
    DWORD dwFlags; ///< `TME_LEAVE`
    HWND hwndTrack;
    DWORD dwHoverTime; ///< without meaning here
};
static_assert(sizeof(TRACKMOUSEEVENT) == 24);

/// `WM_MOUSELEAVE` is posted once, as soon as the pointer is not over the client
/// area; a window that has captured the mouse keeps it until the release.
BOOL TrackMouseEvent(TRACKMOUSEEVENT* request);

// Keyboard

/// Letters and digits are their own keys: 'A' to 'Z' and '0' to '9'.
enum : int
{
    VK_LBUTTON = 0x01,
    VK_RBUTTON = 0x02,
    VK_MBUTTON = 0x04,
    VK_BACK = 0x08,
    VK_TAB = 0x09,
    VK_RETURN = 0x0D,
    VK_SHIFT = 0x10,
    VK_CONTROL = 0x11,
    VK_MENU = 0x12, ///< Alt
    VK_PAUSE = 0x13,
    VK_CAPITAL = 0x14,
    VK_ESCAPE = 0x1B,
    VK_SPACE = 0x20,
    VK_PRIOR = 0x21,
    VK_NEXT = 0x22,
    VK_END = 0x23,
    VK_HOME = 0x24,
    VK_LEFT = 0x25,
    VK_UP = 0x26,
    VK_RIGHT = 0x27,
    VK_DOWN = 0x28,
    VK_INSERT = 0x2D,
    VK_DELETE = 0x2E,
    VK_APPS = 0x5D,
    VK_NUMPAD0 = 0x60, ///< to `VK_NUMPAD9` in a row
    VK_NUMPAD9 = 0x69,
    VK_MULTIPLY = 0x6A,
    VK_ADD = 0x6B,
    VK_SEPARATOR = 0x6C,
    VK_SUBTRACT = 0x6D,
    VK_DECIMAL = 0x6E,
    VK_DIVIDE = 0x6F,
    VK_F1 = 0x70, ///< to `VK_F12` in a row
    VK_F12 = 0x7B,
    VK_NUMLOCK = 0x90,
    VK_SCROLL = 0x91,
    VK_OEM_PLUS = 0xBB,
    VK_OEM_MINUS = 0xBD,
};

/// Negative while the key or button is held.
SHORT GetAsyncKeyState(int virtualKey);
/// 256 bytes, one for each virtual key: 0x80 while it is held, and 0x01 after
/// every other press, which is how Caps Lock is on.
BOOL GetKeyboardState(BYTE* state);

constexpr UINT MAPVK_VK_TO_VSC = 0; ///< the only mapping here; others give 0

/// The scan code, for `ToAscii`.
UINT MapVirtualKeyW(UINT virtualKey, UINT mapping);
/// Writes the character that the key gives in that state into the low byte of
/// `result`. Returns how many there are: 1 or 0.
int ToAscii(UINT virtualKey, UINT scanCode, const BYTE* state, WORD* result, UINT flags);

// Drawing
//
// Device contexts are pixels, or pages of any cairo surface: `CqDesktop` makes
// those. Null ones make each call fail.

/// A context without pixels, until a bitmap is selected.
HDC CreateCompatibleDC(HDC context);
BOOL DeleteDC(HDC context);
/// Black, and null when there is no memory for that size.
HBITMAP CreateCompatibleBitmap(HDC context, int width, int height);
/// Returns the object selected before.
HGDIOBJ SelectObject(HDC context, HGDIOBJ object);
/// Pixels that are still selected stay with their context.
BOOL DeleteObject(HGDIOBJ object);

constexpr DWORD SRCCOPY = 0x00CC0020; ///< the only way to copy here; others fail

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation);

/// cairo's drawing on the context's pixels. The caller destroys the surface,
/// before the context goes.
cairo_surface_t* cairo_win32_surface_create(HDC context);
/// The same for a printer's page.
cairo_surface_t* cairo_win32_printing_surface_create(HDC context);

// Time

struct SYSTEMTIME
{
    WORD wYear;
    WORD wMonth;     ///< 1 to 12
    WORD wDayOfWeek; ///< Sunday is 0
    WORD wDay;       ///< 1 to 31
    WORD wHour;
    WORD wMinute;
    WORD wSecond;
    WORD wMilliseconds;
};

/// In UTC, by the clock of `CqDesktop`.
void GetSystemTime(SYSTEMTIME* time);

// Text
//
// Both functions return the length of the result. With a `size` of 0 they only
// measure; a result longer than `size` gives 0. No terminating zero is added.
// Each ill-formed sequence becomes U+FFFD.

constexpr UINT CP_UTF8 = 65001; ///< the only code page here; others give 0

int MultiByteToWideChar(UINT codePage, DWORD flags, const char* text, int length, wchar_t* result, int size);
/// The last two arguments have no meaning for UTF-8: both are null.
int WideCharToMultiByte(UINT codePage, DWORD flags, const wchar_t* text, int length, char* result, int size,
                        const char* defaultCharacter, BOOL* usedDefaultCharacter);

// Files
//
// Paths are those of this system. The platform's own, on a drive or a network
// share, are understood as absolute, but name nothing here.

/// Writes the absolute path and returns its length. When it doesn't fit, with
/// its terminating zero, into `size`, returns the size that it needs. 0 when
/// there is none. The last argument is null: nobody asks for the file's name.
DWORD GetFullPathNameW(const wchar_t* path, DWORD size, wchar_t* result, wchar_t** filePart);

/// Null when the file doesn't open. A path may have the prefix of long paths,
/// "\\?\" or "\\?\UNC\".
std::FILE* _wfopen(const wchar_t* path, const wchar_t* mode);

#pragma GCC visibility pop
