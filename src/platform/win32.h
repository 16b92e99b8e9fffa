#pragma once

#include <cstdint>
#include <cstdio>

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
