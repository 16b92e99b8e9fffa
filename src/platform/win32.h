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
// A null window makes each call fail: it returns 0 and changes nothing.

/// Where the window's own pixels lie: from (0, 0) to its width and height.
BOOL GetClientRect(HWND window, RECT* rect);

/// Adds to what the window has to repaint; null stands for all of it. `erase` has
/// no effect: windows have no background here.
BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase);

struct PAINTSTRUCT
{
    HDC hdc;
    RECT rcPaint; ///< the smallest rectangle around all that was invalid
};

/// Returns the window's pixels to paint on, until `EndPaint`. From here on
/// nothing of the window is invalid.
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);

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
