#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqRect.h"

#include <string>

// Texts are UTF-8 unless a function says otherwise. Functions that compare,
// search or change case treat only ASCII letters as letters, and those that
// come in a form for pointers and one for strings look at a text up to its
// first zero character in both.

// Localization

/// The host's text for `text`; `text` itself when the host has no callback or
/// no answer.
CQ_API std::string cqLocalizeString(const std::string& text);

/// `printf` with a localized format, cut to 4095 bytes. A localized format
/// whose conversions don't take the arguments of the original is not used.
/// Numbers have the same look in every locale. Empty for a null format.
[[gnu::format(printf, 1, 2)]] CQ_API std::string cqLocalizeStringFormatted(const char* format, ...);

// Encoding. Wide strings hold UTF-16 units, one to an element. Each ill-formed
// sequence becomes U+FFFD.

CQ_API std::string cqWideStringToString(const std::wstring& text);
CQ_API std::wstring cqStringToWideString(const std::string& text);

// Numbers and rectangles as text, the same in every locale

/// Empty for null.
CQ_API std::string cqToString(const char* text);
CQ_API std::string cqToString(int value);
CQ_API std::string cqToString(long long value);
/// "{x,y,width,height}"
CQ_API std::string cqToString(CqRect rect);
/// The same with two decimals each.
CQ_API std::string cqToString(CqDoubleRect rect);
/// With exactly `precision` digits after the point; 6 for a negative precision.
CQ_API std::string cqDoubleToString(double value, int precision);

// Comparing: CS heeds the case of letters, CI doesn't. Null equals an empty
// text.

CQ_API bool cqEmptyString(const char* text);
CQ_API bool cqEqualStrings(const char* a, const char* b, bool caseSensitive);
CQ_API bool cqEqualStrings(const std::string& a, const std::string& b, bool caseSensitive);
CQ_API bool cqEqualStringsCS(const char* a, const char* b);
CQ_API bool cqEqualStringsCS(const std::string& a, const std::string& b);
CQ_API bool cqEqualStringsCI(const char* a, const char* b);
CQ_API bool cqEqualStringsCI(const std::string& a, const std::string& b);

/// -1, 0 or 1 by the first byte that differs, taken as unsigned. Null is not
/// allowed.
CQ_API int cqCompareStringsCS(const char* a, const char* b);

// Searching: nothing contains or ends with an empty or null text.

CQ_API bool cqContainStringCS(const char* text, const char* part);
CQ_API bool cqContainStringCS(const std::string& text, const std::string& part);
CQ_API bool cqContainStringCI(const char* text, const char* part);
CQ_API bool cqContainStringCI(const std::string& text, const std::string& part);
CQ_API bool cqSuffixStringCS(const char* text, const char* suffix);
CQ_API bool cqSuffixStringCS(const std::string& text, const std::string& suffix);
CQ_API bool cqSuffixStringCI(const char* text, const char* suffix);
CQ_API bool cqSuffixStringCI(const std::string& text, const std::string& suffix);

// Changing

/// Changes `text` in place. Null is not allowed.
CQ_API void cqToUpper(char* text);
CQ_API void cqToLower(char* text);
/// Returns a changed copy.
CQ_API std::string cqToUpper(const std::string& text);
CQ_API std::string cqToLower(const std::string& text);

/// Removes spaces, tabs and line ends around `text`, in place.
CQ_API void cqTrimString(std::string& text);
CQ_API std::string cqTrimAsString(const std::string& text);

/// Replaces every occurrence of `search`; an empty one occurs nowhere.
/// Replacements are not searched again.
CQ_API std::string cqReplaceString(const std::string& text, const std::string& search,
                                   const std::string& replacement);

// Versions

/// Whether `version` ("3.10.2") lies before `major`.`minor`. A number that is
/// missing or unreadable counts as -1.
CQ_API bool cqIsVersionLT(std::string version, const std::string& major, const std::string& minor);

// Texts for the host

/// A copy for the host, which releases it with `cq_freeString`.
char* cqCopyToHost(const std::string& text);
