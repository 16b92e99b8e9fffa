/*
 * Localizes, formats, converts, compares and edits UTF-8 texts, without letting the host's locale
 * change letters or numbers. Localizing asks the host through the global `cqHostCallback` and
 * falls back on the given text; the formatted variant also checks that the answer takes the same
 * arguments before `vsnprintf` sees it. Comparing and searching work on C strings: the
 * `std::string` overloads pass `c_str()`, so they stop at a null inside the text. Variants that
 * ignore case fold ASCII letters only.
 */
#include "foundation/CqText.h"

#include "foundation/CqEnum.h"
#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "foundation/CqLocalizationInfo.h"
#include "platform/win32.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <climits>
#include <cstdarg>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <locale.h>
#include <optional>
#include <string_view>
#include <utility>

namespace
{

/// Removes a last character that lost its end when the text was cut.
void dropCutCharacter(std::string& text)
{
    // A UTF-8 follower starts with exactly one set bit, the lead byte of a longer character with
    // as many as that has bytes. For a text ending in E2 82, one follower is skipped, E2 wants 3
    // bytes, 2 are present, and both go.
    const auto isFollower = [](unsigned char byte) { return std::countl_one(byte) == 1; };
    const auto lead = std::find_if_not(text.rbegin(), text.rend(), isFollower);
    if (lead == text.rend())
        return;
    const auto present = lead - text.rbegin() + 1;
    const int wanted = std::countl_one(static_cast<unsigned char>(*lead)); // 0 for ASCII
    if (present < wanted)
        text.resize(text.size() - present);
}

/// Reads one conversion of a `printf` format from behind its '%', adds the types
/// of the arguments that it takes and returns its end. Null for what we can't
/// answer for: a malformed one, one that writes (%n) or numbers its argument.
const char* readConversion(const char* format, std::string& types)
{
    const auto skip = [&format](const char* characters) { format += std::strspn(format, characters); };
    const auto skipNumber = [&] {
        if (*format == '*')
            types += *format++;
        else
            skip("0123456789");
    };
    skip("-+ #0'");
    skipNumber();
    if (*format == '.') {
        ++format;
        skipNumber();
    }
    const char* length = format;
    skip("hlLqjzt");
    // The length stays in the types, since %d and %ld read different arguments. "%-*.2lf" adds
    // "*la": the star for the width, the l, and the a for its group below.
    types.append(length, format);

    // Conversions in one group read the same type of argument, so a translation may turn %d into
    // %i or %x into %X. The end of the format, or the '$' of a numbered argument, is in no group.
    for (const std::string_view sameType : {"di", "ouxX", "aAeEfFgG", "c", "s", "p"})
        if (sameType.find(*format) != std::string_view::npos) {
            types += sameType.front();
            return format + 1;
        }
    return nullptr;
}

/// The types of all arguments that a format takes, in order.
std::optional<std::string> argumentTypes(const char* format)
{
    std::string types;
    while ((format = std::strchr(format, '%'))) {
        ++format;
        format = *format == '%' ? format + 1 : readConversion(format, types);
        if (!format)
            return std::nullopt;
    }
    return types;
}

bool takesSameArguments(const char* format, const char* original)
{
    const auto types = argumentTypes(format);
    // Formats that can't be read never match, not even each other, as `types` must hold a value
    // first.
    return types && types == argumentTypes(original);
}

/// While it lives, `printf` on this thread writes numbers without the host's
/// decimal comma.
class ClassicLocale
{
public:
    // `uselocale` changes the calling thread only, so the host's other threads keep their decimal
    // comma.
    ClassicLocale() : m_previous(uselocale(classic())) {}
    ~ClassicLocale() { uselocale(m_previous); }
    ClassicLocale(const ClassicLocale&) = delete;
    ClassicLocale& operator=(const ClassicLocale&) = delete;

private:
    static locale_t classic()
    {
        static const locale_t locale = newlocale(LC_ALL_MASK, "C", nullptr);
        return locale;
    }

    locale_t m_previous;
};

/// Runs a converting function of the platform: once to measure, once to write.
template<class Result, class Source, class Convert>
Result convertEncoding(const Source& text, Convert convert)
{
    const int length = static_cast<int>(text.size());
    Result result;
    // A size of 0 asks for the length needed. As the source length is given, no terminating null
    // is counted, and the result has room for exactly the converted text.
    result.resize(convert(text.data(), length, nullptr, 0));
    convert(text.data(), length, result.data(), static_cast<int>(result.size()));
    return result;
}

template<class Value, class Write>
std::string rectangleText(Value x, Value y, Value width, Value height, Write write)
{
    return "{" + write(x) + "," + write(y) + "," + write(width) + "," + write(height) + "}";
}

// The C library's functions for this follow the host's locale.

char toUpperAscii(char c)
{
    // Bytes of other UTF-8 characters fall outside the range and pass unchanged, so a text keeps
    // its length and can be changed in place.
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

char toLowerAscii(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

void changeEach(char* text, char (*change)(char))
{
    std::transform(text, text + std::strlen(text), text, change);
}

std::string changedCopy(const std::string& text, char (*change)(char))
{
    std::string copy = text.c_str();
    changeEach(copy.data(), change);
    return copy;
}

/// Applies a case-sensitive test to the upper-cased texts.
bool testUpper(bool (*test)(const char*, const char*), const char* text, const char* part)
{
    return text && part && test(cqToUpper(std::string(text)).c_str(), cqToUpper(std::string(part)).c_str());
}

/// The number that `text` begins with; -1 when there is none or it is no int.
int versionNumber(const char* text)
{
    char* end = nullptr;
    // A number too long for `long long` comes back as its limit, which is no int either, so it too
    // gives -1.
    const long long number = std::strtoll(text, &end, 10);
    const bool isInt = number >= INT_MIN && number <= INT_MAX;
    return end != text && isInt ? static_cast<int>(number) : -1;
}

} // namespace

std::string cqLocalizeString(const std::string& text)
{
    if (text.empty() || !cqHostCallback)
        return text;
    // The host must answer within the call: `info` lives no longer than this function.
    CqLocalizationInfo info;
    info.text = text.c_str();
    cqHostCallback("cqLocalizeString", reinterpret_cast<std::uintptr_t>(&info), 0);

    // `strnlen` bounds the reading when the answer fills the buffer without a terminating null.
    std::string localized(info.localizedText, strnlen(info.localizedText, sizeof info.localizedText));
    dropCutCharacter(localized); // a long answer may just have filled the buffer
    return localized.empty() ? text : localized;
}

std::string cqLocalizeStringFormatted(const char* format, ...)
{
    if (cqEmptyString(format))
        return {};
    const std::string localized = cqLocalizeString(format);
    // A translation with other arguments would make `vsnprintf` misread the list. "%d of %s" gives
    // "ds", a translation "%s: %d" gives "sd", so the original format is used.
    const char* used = takesSameArguments(localized.c_str(), format) ? localized.c_str() : format;

    char buffer[4096] = "";
    // Set after the host was asked, so its callback still runs in its own locale.
    const ClassicLocale classic;
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(buffer, sizeof buffer, used, arguments);
    va_end(arguments);

    std::string text = buffer;
    // `vsnprintf` returns the length that the whole text would have: from 4096 on, the buffer
    // holds only the first 4095 bytes. The cast keeps the comparison signed, so the negative
    // result of a failure doesn't count as a cut.
    if (length >= static_cast<int>(sizeof buffer))
        dropCutCharacter(text);
    return text;
}

std::string cqWideStringToString(const std::wstring& text)
{
    return convertEncoding<std::string>(text, [](const wchar_t* from, int length, char* to, int size) {
        return WideCharToMultiByte(CP_UTF8, 0, from, length, to, size, nullptr, nullptr);
    });
}

std::wstring cqStringToWideString(const std::string& text)
{
    return convertEncoding<std::wstring>(text, [](const char* from, int length, wchar_t* to, int size) {
        return MultiByteToWideChar(CP_UTF8, 0, from, length, to, size);
    });
}

std::string cqToString(const char* text)
{
    return text ? text : "";
}

std::string cqToString(int value)
{
    return std::to_string(value);
}

std::string cqToString(long long value)
{
    return std::to_string(value);
}

std::string cqToString(CqRect rect)
{
    return rectangleText(rect.x, rect.y, rect.width, rect.height,
                         [](int value) { return cqToString(value); });
}

std::string cqToString(CqDoubleRect rect)
{
    return rectangleText(rect.x, rect.y, rect.width, rect.height,
                         [](double value) { return cqDoubleToString(value, 2); });
}

std::string cqDoubleToString(double value, int precision)
{
    constexpr int streamPrecision = 6; // what a stream takes for a negative one
    const int decimals = precision < 0 ? streamPrecision : precision;
    char digits[64]; // enough for nearly all, and a text that is kept has only the room it needs
    const auto few =
        std::to_chars(std::begin(digits), std::end(digits), value, std::chars_format::fixed, decimals);
    // `to_chars` ignores the locale and reports too little room as an error instead of cutting the
    // number.
    if (few.ec == std::errc())
        return {digits, few.ptr};
    constexpr std::size_t signAndPoint = 2;
    constexpr std::size_t mostDigits = std::numeric_limits<double>::max_exponent10 + 1; // before the point
    // Room for the longest value: with 2 decimals 2 + 309 + 2 = 313 characters. What stays unused
    // is cut off below.
    std::string text(signAndPoint + mostDigits + decimals, '\0');
    const auto written =
        std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed, decimals);
    text.resize(written.ptr - text.data());
    return text;
}

bool cqEmptyString(const char* text)
{
    return !text || !*text;
}

bool cqEqualStrings(const char* a, const char* b, bool caseSensitive)
{
    return caseSensitive ? cqEqualStringsCS(a, b) : cqEqualStringsCI(a, b);
}

bool cqEqualStrings(const std::string& a, const std::string& b, bool caseSensitive)
{
    return cqEqualStrings(a.c_str(), b.c_str(), caseSensitive);
}

bool cqEqualStringsCS(const char* a, const char* b)
{
    // Null counts as an empty text.
    return std::strcmp(a ? a : "", b ? b : "") == 0;
}

bool cqEqualStringsCS(const std::string& a, const std::string& b)
{
    return cqEqualStringsCS(a.c_str(), b.c_str());
}

bool cqEqualStringsCI(const char* a, const char* b)
{
    const std::string_view first = a ? a : "";
    const std::string_view second = b ? b : "";
    return std::ranges::equal(first, second, {}, toUpperAscii, toUpperAscii);
}

bool cqEqualStringsCI(const std::string& a, const std::string& b)
{
    return cqEqualStringsCI(a.c_str(), b.c_str());
}

int cqCompareStringsCS(const char* a, const char* b)
{
    // Neither text may be null here, unlike in `cqEqualStringsCS`. The result is reduced to -1, 0
    // or 1, as `strcmp` promises only a sign.
    const int order = std::strcmp(a, b);
    return (order > 0) - (order < 0);
}

bool cqContainStringCS(const char* text, const char* part)
{
    // An empty part counts as not contained, though `strstr` would find it in any text.
    return text && !cqEmptyString(part) && std::strstr(text, part);
}

bool cqContainStringCS(const std::string& text, const std::string& part)
{
    return cqContainStringCS(text.c_str(), part.c_str());
}

bool cqContainStringCI(const char* text, const char* part)
{
    return testUpper(cqContainStringCS, text, part);
}

bool cqContainStringCI(const std::string& text, const std::string& part)
{
    return cqContainStringCI(text.c_str(), part.c_str());
}

bool cqSuffixStringCS(const char* text, const char* suffix)
{
    return text && !cqEmptyString(suffix) && std::string_view(text).ends_with(suffix);
}

bool cqSuffixStringCS(const std::string& text, const std::string& suffix)
{
    return cqSuffixStringCS(text.c_str(), suffix.c_str());
}

bool cqSuffixStringCI(const char* text, const char* suffix)
{
    return testUpper(cqSuffixStringCS, text, suffix);
}

bool cqSuffixStringCI(const std::string& text, const std::string& suffix)
{
    return cqSuffixStringCI(text.c_str(), suffix.c_str());
}

void cqToUpper(char* text)
{
    changeEach(text, toUpperAscii);
}

void cqToLower(char* text)
{
    changeEach(text, toLowerAscii);
}

std::string cqToUpper(const std::string& text)
{
    return changedCopy(text, toUpperAscii);
}

std::string cqToLower(const std::string& text)
{
    return changedCopy(text, toLowerAscii);
}

void cqTrimString(std::string& text)
{
    text = CqEnum::trimString(std::move(text));
}

std::string cqTrimAsString(const std::string& text)
{
    return CqEnum::trimString(text);
}

std::string cqReplaceString(const std::string& text, const std::string& search,
                            const std::string& replacement)
{
    // An empty search would be found at `start` forever without moving it on.
    if (search.empty())
        return text;
    std::string result;
    std::size_t start = 0;
    // The search goes on behind each find, so a replacement is never searched itself: "aaa" with
    // "aa" replaced by "b" becomes "ba".
    for (std::size_t found; (found = text.find(search, start)) != std::string::npos;
         start = found + search.size())
        result.append(text, start, found - start).append(replacement);
    return result.append(text, start);
}

bool cqIsVersionLT(std::string version, const std::string& major, const std::string& minor)
{
    // Reading a number stops at the next dot by itself.
    const std::size_t dot = version.find('.');
    const char* second = dot == std::string::npos ? "" : version.c_str() + dot + 1;
    // Compared as numbers, major first: "10.2" isn't less than 9 and 5. A missing part is -1, so
    // "10" is less than 10 and 0.
    const std::pair actual(versionNumber(version.c_str()), versionNumber(second));
    return actual < std::pair(versionNumber(major.c_str()), versionNumber(minor.c_str()));
}

char* cqCopyToHost(const std::string& text)
{
    const std::size_t size = text.size() + 1;
    // The copy, with its terminating null, belongs to the receiver and comes from `new[]`, so it
    // must be released with `delete[]`.
    char* copy = new char[size];
    std::memcpy(copy, text.c_str(), size);
    return copy;
}
