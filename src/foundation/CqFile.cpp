/*
 * Makes paths absolute and, where they are long, prefixed, so that files open at any depth.
 */
#include "foundation/CqFile.h"

#include "foundation/CqText.h"
#include "platform/win32.h"

std::wstring cqGetFullPathName(const std::wstring& path)
{
    wchar_t full[4096];
    const DWORD length = GetFullPathNameW(path.c_str(), std::size(full), full, nullptr);
    // A buffer that is too small yields the size needed instead of the length written, and a
    // failure yields 0; both fall back to `path`.
    const bool isWhole = length > 0 && length < std::size(full);
    return isWhole ? std::wstring(full, length) : path;
}

std::wstring cqToLongPath(const std::wstring& path)
{
    constexpr std::size_t shortPathLimit = 248; // where the platform starts to refuse plain paths
    const std::wstring prefix = L"\\\\?\\";

    // The path has to be absolute first, since the platform takes a prefixed one literally and
    // resolves no "..\" in it.
    const std::wstring full = cqGetFullPathName(path);
    if (full.size() < shortPathLimit || full.starts_with(prefix))
        return full;
    if (full.starts_with(L"\\\\"))
        return prefix + L"UNC\\" + full.substr(2);
    return prefix + full;
}

std::FILE* cqOpenFile(const std::string& path, const std::string& mode)
{
    if (path.empty() || mode.empty())
        return nullptr;
    const std::wstring longPath = cqToLongPath(cqStringToWideString(path));
    return _wfopen(longPath.c_str(), cqStringToWideString(mode).c_str());
}
