#pragma once

#include "platform/win32.h"

// What win32.h would say about files that take the place of others. It stands by itself since
// hardly anybody needs it.

constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x1;
constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
constexpr DWORD FILE_ATTRIBUTE_DEVICE = 0x40; ///< here also a pipe
constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF; ///< there is nothing

/// Of what a link leads to.
DWORD GetFileAttributesW(const wchar_t* path);

constexpr DWORD MOVEFILE_COPY_ALLOWED = 0x2; ///< to another volume

// Links stay, and what they lead to is another file afterwards.

/// Puts a file in the place of another one, which must exist and leaves it its rights. The last
/// four arguments stand for nothing.
BOOL ReplaceFileW(const wchar_t* replaced, const wchar_t* replacement, const wchar_t* backup, DWORD flags,
                  void* exclude, void* reserved);
/// Puts a file where there is none.
BOOL MoveFileExW(const wchar_t* from, const wchar_t* to, DWORD flags);
BOOL DeleteFileW(const wchar_t* path);
