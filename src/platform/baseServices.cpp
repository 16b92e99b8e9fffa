#include "platform/CqDesktopState.h"
#include "platform/win32Files.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace
{

constexpr char32_t replacementCharacter = 0xFFFD;

/// The well-formed beginnings of characters longer than a byte. The second byte
/// has a range of its own: it keeps out surrogates, values past the end of
/// Unicode and forms longer than need be.
constexpr struct
{
    unsigned char firstLead;
    unsigned char lastLead;
    unsigned char secondMin;
    unsigned char secondMax;
    unsigned char length;
} utf8Forms[] = {
    {0xC2, 0xDF, 0x80, 0xBF, 2}, {0xE0, 0xE0, 0xA0, 0xBF, 3}, {0xE1, 0xEC, 0x80, 0xBF, 3},
    {0xED, 0xED, 0x80, 0x9F, 3}, {0xEE, 0xEF, 0x80, 0xBF, 3}, {0xF0, 0xF0, 0x90, 0xBF, 4},
    {0xF1, 0xF3, 0x80, 0xBF, 4}, {0xF4, 0xF4, 0x80, 0x8F, 4},
};

/// Takes the first character off a text that is not empty. The longest
/// beginning of a character that breaks off is one ill-formed sequence.
char32_t takeCharacter(std::string_view& text)
{
    const unsigned char lead = text.front();
    text.remove_prefix(1);
    if (lead < 0x80)
        return lead;
    const auto form = std::ranges::find_if(
        utf8Forms, [lead](const auto& row) { return row.firstLead <= lead && lead <= row.lastLead; });
    if (form == std::end(utf8Forms))
        return replacementCharacter;

    char32_t character = lead & (0x7F >> form->length);
    unsigned char min = form->secondMin;
    unsigned char max = form->secondMax;
    for (int i = 1; i < form->length; ++i) {
        const unsigned char next = text.empty() ? 0 : text.front();
        if (next < min || next > max)
            return replacementCharacter;
        text.remove_prefix(1);
        character = character << 6 | (next & 0x3F);
        min = 0x80;
        max = 0xBF;
    }
    return character;
}

bool isBetween(char32_t value, char32_t first, char32_t last)
{
    return first <= value && value <= last;
}

char32_t takeCharacter(std::wstring_view& text)
{
    const char32_t unit = text.front();
    text.remove_prefix(1);
    if (isBetween(unit, 0xD800, 0xDBFF) && !text.empty() && isBetween(text.front(), 0xDC00, 0xDFFF)) {
        const char32_t low = text.front();
        text.remove_prefix(1);
        return 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
    }
    const bool isCharacter = unit <= 0xFFFF && !isBetween(unit, 0xD800, 0xDFFF);
    return isCharacter ? unit : replacementCharacter;
}

void append(std::wstring& text, char32_t character)
{
    if (character > 0xFFFF) {
        text += static_cast<wchar_t>(0xD800 + ((character - 0x10000) >> 10));
        character = 0xDC00 + (character & 0x3FF);
    }
    text += static_cast<wchar_t>(character);
}

void append(std::string& text, char32_t character)
{
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    const int followers = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    const int leadMark = 0xFF00 >> (followers + 1);
    text += static_cast<char>(leadMark | character >> 6 * followers);
    for (int i = followers - 1; i >= 0; --i)
        text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
}

template<class Result, class Source>
Result convert(Source text)
{
    Result result;
    result.reserve(text.size());
    while (!text.empty())
        append(result, takeCharacter(text));
    return result;
}

std::string toUtf8(std::wstring_view text)
{
    return convert<std::string>(text);
}

std::wstring toUtf16(std::string_view text)
{
    return convert<std::wstring>(text);
}

template<class Text>
int deliver(const Text& text, typename Text::value_type* result, int size)
{
    const int length = static_cast<int>(text.size());
    if (size == 0)
        return length;
    if (length > size)
        return 0;
    std::ranges::copy(text, result);
    return length;
}

/// A path on a drive or a network share, or with the prefix of long paths.
bool isPlatformPath(std::wstring_view path)
{
    const auto isLetter = [](wchar_t c) { return isBetween(c | 0x20, 'a', 'z'); };
    return path.starts_with(L"\\\\") || (path.size() > 2 && isLetter(path[0]) && path.substr(1, 2) == L":\\");
}

/// Empty when there is no current folder, or when its name is no UTF-8: as a
/// wide path it would name another one.
std::wstring currentFolder()
{
    std::error_code error;
    const std::string folder = std::filesystem::current_path(error).string();
    const std::wstring wide = toUtf16(folder);
    return toUtf8(wide) == folder ? wide : std::wstring();
}

std::wstring absolutePath(std::wstring_view path)
{
    if (path.empty() || path.starts_with(L'/') || isPlatformPath(path))
        return std::wstring(path);
    std::wstring folder = currentFolder();
    if (folder.empty())
        return folder;
    if (!folder.ends_with(L'/'))
        folder += L'/';
    return folder.append(path);
}

std::wstring_view withoutLongPathPrefix(std::wstring_view path)
{
    for (const std::wstring_view prefix : {L"\\\\?\\UNC\\", L"\\\\?\\"})
        if (path.starts_with(prefix) && path.substr(prefix.size()).starts_with(L'/'))
            return path.substr(prefix.size());
    return path;
}

// Files that take the place of others

std::filesystem::path localPath(const wchar_t* path)
{
    return toUtf8(withoutLongPathPrefix(path));
}

/// Where a link leads, also when nothing is there yet.
std::filesystem::path endOfLinks(std::filesystem::path path)
{
    constexpr int mostLinks = 40; // as the system has it
    std::error_code error;
    for (int i = 0; i < mostLinks && std::filesystem::is_symlink(path, error); ++i)
        path = path.parent_path() / std::filesystem::read_symlink(path, error);
    return path;
}

bool copyContent(const std::filesystem::path& from, const std::filesystem::path& to)
{
    std::ifstream source(from, std::ios::binary);
    std::ofstream target(to, std::ios::binary);
    std::copy(std::istreambuf_iterator<char>(source), {}, std::ostreambuf_iterator<char>(target));
    target.close();
    return source && target;
}

/// False where the file can't be had with the same owner and rights, or has other names. An empty one
/// may just have been made by somebody who holds it open, and has nothing to lose.
bool takeRights(const std::filesystem::path& file, const std::filesystem::path& from)
{
    struct stat former
    {
    };
    const bool hasList = getxattr(from.c_str(), "system.posix_acl_access", nullptr, 0) > 0;
    return !hasList && stat(from.c_str(), &former) == 0 && former.st_nlink == 1 && former.st_size > 0
        && chown(file.c_str(), former.st_uid, former.st_gid) == 0
        && chmod(file.c_str(), former.st_mode & 07777) == 0;
}

/// Renames, or at least copies.
bool putInPlace(const std::filesystem::path& file, const std::filesystem::path& place, bool canRename)
{
    return (canRename && std::rename(file.c_str(), place.c_str()) == 0)
        || (copyContent(file, place) && std::remove(file.c_str()) == 0);
}

} // namespace

void GetSystemTime(SYSTEMTIME* time)
{
    using namespace std::chrono;
    const sys_time<milliseconds> now{milliseconds(CqDesktop::getTime())};
    const auto today = floor<days>(now);
    const year_month_day date(today);
    const hh_mm_ss clock(now - today);
    const auto word = [](auto value) { return static_cast<WORD>(value); };
    *time = {
        .wYear = word(static_cast<int>(date.year())),
        .wMonth = word(static_cast<unsigned>(date.month())),
        .wDayOfWeek = word(weekday(today).c_encoding()),
        .wDay = word(static_cast<unsigned>(date.day())),
        .wHour = word(clock.hours().count()),
        .wMinute = word(clock.minutes().count()),
        .wSecond = word(clock.seconds().count()),
        .wMilliseconds = word(clock.subseconds().count()),
    };
}

int MultiByteToWideChar(UINT codePage, DWORD, const char* text, int length, wchar_t* result, int size)
{
    if (codePage != CP_UTF8 || length <= 0 || cqIsFailing(MultiByteToWideChar))
        return 0;
    return deliver(toUtf16({text, static_cast<std::size_t>(length)}), result, size);
}

int WideCharToMultiByte(UINT codePage, DWORD, const wchar_t* text, int length, char* result, int size,
                        const char*, BOOL*)
{
    if (codePage != CP_UTF8 || length <= 0 || cqIsFailing(WideCharToMultiByte))
        return 0;
    return deliver(toUtf8({text, static_cast<std::size_t>(length)}), result, size);
}

DWORD GetFullPathNameW(const wchar_t* path, DWORD size, wchar_t* result, wchar_t**)
{
    const std::wstring full = absolutePath(path);
    const auto length = static_cast<DWORD>(full.size());
    if (length == 0 || cqIsFailing(GetFullPathNameW))
        return 0;
    if (length >= size)
        return length + 1;
    std::copy_n(full.c_str(), length + 1, result);
    return length;
}

std::FILE* _wfopen(const wchar_t* path, const wchar_t* mode)
{
    const std::wstring_view local = withoutLongPathPrefix(path);
    // Opened as it stands, it would become an oddly named file in the current
    // folder, and the host would believe that its drive or share has it.
    if (isPlatformPath(local) || cqIsFailing(_wfopen))
        return nullptr;
    return std::fopen(toUtf8(local).c_str(), toUtf8(mode).c_str());
}

DWORD GetFileAttributesW(const wchar_t* path)
{
    const std::filesystem::path local = localPath(path);
    struct stat file
    {
    };
    if (stat(local.c_str(), &file) != 0)
        return INVALID_FILE_ATTRIBUTES;
    if (S_ISDIR(file.st_mode))
        return FILE_ATTRIBUTE_DIRECTORY;
    if (!S_ISREG(file.st_mode))
        return FILE_ATTRIBUTE_DEVICE;
    return access(local.c_str(), W_OK) == 0 ? FILE_ATTRIBUTE_NORMAL : FILE_ATTRIBUTE_READONLY;
}

BOOL ReplaceFileW(const wchar_t* replaced, const wchar_t* replacement, const wchar_t*, DWORD, void*, void*)
{
    const std::filesystem::path place = endOfLinks(localPath(replaced));
    const std::filesystem::path file = localPath(replacement);
    std::error_code error;
    return std::filesystem::exists(place, error) && !cqIsFailing(ReplaceFileW)
        && putInPlace(file, place, takeRights(file, place));
}

BOOL MoveFileExW(const wchar_t* from, const wchar_t* to, DWORD)
{
    const std::filesystem::path place = endOfLinks(localPath(to));
    std::error_code error;
    return !std::filesystem::exists(place, error) && putInPlace(localPath(from), place, true);
}

BOOL DeleteFileW(const wchar_t* path)
{
    return std::remove(localPath(path).c_str()) == 0;
}
