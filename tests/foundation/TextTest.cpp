/*
 * Checks the text helpers: localization through a callback of the host, conversion between UTF-8
 * and UTF-16, number formatting, comparison, trimming and version checks. The localization tests
 * register a callback that answers from one shared string and records the question in another. The
 * remaining tests work without a callback, so their texts stay unlocalized. Many cases probe where
 * a text is cut, at a buffer's end or at a zero inside it.
 */
#include "foundation/CqText.h"

#include "api/general.h"
#include "foundation/CqLocalizationInfo.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <limits>
#include <locale>

namespace
{

// The callback is a plain function and cannot capture anything, so the tests talk to it through
// these two strings.
std::string hostAnswer;
std::string lastQuestion;

/// Fills the buffer up to its last byte when the answer is long enough.
void answerLocalization(const char* name, std::uint64_t info, std::uint64_t)
{
    ASSERT_STREQ(name, "cqLocalizeString");
    auto& request = *reinterpret_cast<CqLocalizationInfo*>(info);
    lastQuestion = request.text;
    // Pads a short answer with zeros but writes no terminator when the answer fills the buffer, so
    // the reader has to respect the buffer's size.
    std::strncpy(request.localizedText, hostAnswer.c_str(), sizeof request.localizedText);
}

class LocalizationTest : public testing::Test
{
protected:
    LocalizationTest() { cq_registerCallback(answerLocalization); }
    // Unregisters even after a failed assertion, so the callback does not leak into later tests.
    ~LocalizationTest() override { cq_registerCallback(nullptr); }
};

std::string repeated(const std::string& text, int count)
{
    std::string result;
    while (count-- > 0)
        result += text;
    return result;
}

struct GermanNumbers : std::numpunct<char>
{
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    // The character with code 3 asks for groups of three digits, so a stream using this locale
    // would write 1.234.567.
    std::string do_grouping() const override { return "\3"; }
};

const std::string euro = "\u20AC"; // three bytes

} // namespace

TEST_F(LocalizationTest, theHostsAnswerReplacesTheText)
{
    hostAnswer = "Summe in " + euro;
    EXPECT_EQ(cqLocalizeString("Total"), hostAnswer);
    EXPECT_EQ(lastQuestion, "Total");
    EXPECT_EQ(cqLocalizeString(""), "");
    hostAnswer = "";
    EXPECT_EQ(cqLocalizeString("Total"), "Total");
    // This is 1200 bytes. The first 1024 hold 341 whole characters, 1023 bytes, and one stray byte
    // that has to be dropped.
    hostAnswer = repeated(euro, 400);
    EXPECT_EQ(cqLocalizeString("Total"), repeated(euro, 341)) << "1024 bytes without a terminating zero";

    hostAnswer = "Summe";
    cq_registerCallback(nullptr);
    EXPECT_EQ(cqLocalizeString("Total"), "Total");
}

TEST_F(LocalizationTest, aLocalizedFormatMustTakeTheOriginalsArguments)
{
    // An answer may change flags, width and precision, or use a related conversion such as %i for
    // %d, as long as the arguments keep their number, order and types. Otherwise the original
    // format is used, which gives "rows 7 2.50".
    const struct
    {
        const char* answer;
        const char* result;
    } cases[] = {
        {"%s: %+05d von %.1f %%", "rows: +0007 von 2.5 %"},
        {"%%%-6s%i%g", "%rows  72.5"},
        {"%d %s %f", "rows 7 2.50"},    // other order
        {"%s %d", "rows 7 2.50"},       // one missing
        {"%s %d %f %s", "rows 7 2.50"}, // one more
        {"%s %d %s", "rows 7 2.50"},    // a text in place of a number
        {"%s %ld %f", "rows 7 2.50"},   // longer
        {"%s %*d %f", "rows 7 2.50"},   // takes its width from an argument
        {"%s %d %f %n", "rows 7 2.50"}, // writes
        {"%2$s %1$d %3$f", "rows 7 2.50"},
        {"%s %d %f 100%", "rows 7 2.50"}, // ends too early
    };
    for (const auto& c : cases) {
        hostAnswer = c.answer;
        EXPECT_EQ(cqLocalizeStringFormatted("%s %d %.2f", "rows", 7, 2.5), c.result) << c.answer;
    }
    // A width taken from an argument is accepted here because the original format takes one in the
    // same place.
    hostAnswer = "%*lld von %zu";
    EXPECT_EQ(cqLocalizeStringFormatted("%*lld of %zu", 3, 7LL, sizeof(char)), "  7 von 1");
}

TEST(Text, formattedTextIsCutAtAWholeCharacter)
{
    // The leading x keeps character ends off multiples of three. The result has 1 + 3 * 1364 =
    // 4093 bytes, and one more character would make 4096.
    const std::string text = "x" + repeated(euro, 2000);
    EXPECT_EQ(cqLocalizeStringFormatted("%s", text.c_str()), "x" + repeated(euro, 1364));
    const char* none = nullptr;
    EXPECT_EQ(cqLocalizeStringFormatted(none), "");
}

TEST(Text, encodingsConvertBothWays)
{
    using namespace std::string_literals;
    // A wide character holds one UTF-16 unit even where wchar_t is larger, so characters from
    // U+10000 on take two. For U+40000, subtracting 0x10000 leaves 0x30000, whose upper ten bits
    // are 0xC0, hence D8C0 and DC00. The other rows sit at the limits of the encoded lengths.
    const struct
    {
        std::string utf8;
        std::wstring utf16;
    } cases[] = {
        {"", L""},
        {"a\0b"s, L"a\0b"s},
        {"\xC2\x80", L"\x80"},
        {"\u00E9\u20AC\uFFFF", L"\xE9\x20AC\xFFFF"},
        {"\u0800\uD7FF\U00040000", L"\x0800\xD7FF\xD8C0\xDC00"},
        {"\U00010000\U0001F600\U0010FFFF", L"\xD800\xDC00\xD83D\xDE00\xDBFF\xDFFF"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(cqStringToWideString(c.utf8), c.utf16) << c.utf8;
        EXPECT_EQ(cqWideStringToString(c.utf16), c.utf8);
    }
}

TEST(Text, illFormedSequencesAreReplaced)
{
    // A sequence that starts well but breaks off is replaced as a whole, so E2 82 gives one mark.
    // Bytes that cannot form a valid start are replaced one by one, so ED A0 80 gives three.
    const struct
    {
        const char* utf8;
        const wchar_t* utf16;
    } fromUtf8[] = {
        {"a\x80z", L"a\xFFFDz"},                           // starts in the middle
        {"a\xE2\x82z", L"a\xFFFDz"},                       // breaks off
        {"a\xF0\x9F\x98", L"a\xFFFD"},                     // the text ends
        {"\xC0\xAF", L"\xFFFD\xFFFD"},                     // a slash in disguise
        {"\xED\xA0\x80", L"\xFFFD\xFFFD\xFFFD"},           // a surrogate
        {"\xF4\x90\x80\x80", L"\xFFFD\xFFFD\xFFFD\xFFFD"}, // past the end of Unicode
    };
    for (const auto& c : fromUtf8)
        EXPECT_EQ(cqStringToWideString(c.utf8), c.utf16) << testing::PrintToString(c.utf8);

    for (const wchar_t* loneSurrogate : {L"a\xD83Dz", L"a\xDE00z"})
        EXPECT_EQ(cqWideStringToString(loneSurrogate), "a\uFFFDz");
    // Both halves are present but in the wrong order, so they do not form a pair.
    EXPECT_EQ(cqWideStringToString(L"\xDE00\xD83D"), "\uFFFD\uFFFD");
}

TEST(Text, numbersAndRectangles)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const struct
    {
        double value;
        // Ties go to the even digit, so 0.125 becomes 0.12. A negative precision falls back to six
        // places, and a large one is honoured in full.
        int precision;
        std::string text;
    } cases[] = {
        {2.0, 3, "2.000"},         {-0.5, 1, "-0.5"},      {0.125, 2, "0.12"},
        {1234567.5, 0, "1234568"}, {-0.001, 2, "-0.00"},   {0.5, 400, "0.5" + repeated("0", 399)},
        {1.5, -1, "1.500000"},     {-infinity, 2, "-inf"}, {std::nan(""), 2, "nan"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(cqDoubleToString(c.value, c.precision), c.text);
    // A sign, 309 digits, a point and 9 decimals make 320, so the text is not cut at a small fixed
    // buffer.
    EXPECT_EQ(cqDoubleToString(-std::numeric_limits<double>::max(), 9).size(), 320u);

    EXPECT_EQ(cqToString(std::numeric_limits<int>::min()), "-2147483648");
    EXPECT_EQ(cqToString(std::numeric_limits<long long>::min()), "-9223372036854775808");
    EXPECT_EQ(cqToString(static_cast<const char*>(nullptr)), "");
    EXPECT_EQ(cqToString(CqRect(1, -2, 30, 40)), "{1,-2,30,40}");
    EXPECT_EQ(cqToString(CqDoubleRect(1, -2.5, 30, 40)), "{1.00,-2.50,30.00,40.00}");
}

TEST(Text, numbersIgnoreTheHostsLocale)
{
    // The locale takes ownership of the facet, so nothing has to delete it. The previous global
    // locale is restored below, since it applies to the whole process.
    const std::locale previous = std::locale::global(std::locale(std::locale(), new GermanNumbers));
    EXPECT_EQ(cqDoubleToString(1234567.25, 2), "1234567.25");
    EXPECT_EQ(cqToString(1234567), "1234567");
    std::locale::global(previous);
}

TEST(Text, comparesAndSearches)
{
    const struct
    {
        const char* a;
        const char* b;
        // Null equals the empty text, but neither counts as contained in anything. Case is ignored
        // for ASCII letters only: the accented pair does not match, nor do [ and {, which differ
        // by the same bit as the two cases of a letter.
        const char* holds; ///< of: = equal, ( contains, ) ends with; then the same without case: ~ [ ]
    } cases[] = {
        {nullptr, nullptr, "=~"}, {nullptr, "", "=~"},
        {"abc", "", ""},          {"abc", nullptr, ""},
        {nullptr, "abc", ""},     {"abc", "abc", "=()~[]"},
        {"abc", "ABC", "~[]"},    {"xabcx", "abc", "(["},
        {"xabcx", "aBc", "["},    {"Report.PNG", ".png", "[]"},
        {"png", ".png", ""},      {"\u00E9", "\u00C9", ""},
        {"[", "{", ""},
    };
    for (const auto& c : cases) {
        // Being generic, it runs the same checks on C strings and on std::string.
        const auto holding = [](auto a, auto b) {
            std::string holds;
            holds += cqEqualStrings(a, b, true) ? "=" : "";
            holds += cqContainStringCS(a, b) ? "(" : "";
            holds += cqSuffixStringCS(a, b) ? ")" : "";
            holds += cqEqualStrings(a, b, false) ? "~" : "";
            holds += cqContainStringCI(a, b) ? "[" : "";
            holds += cqSuffixStringCI(a, b) ? "]" : "";
            return holds;
        };
        EXPECT_EQ(holding(c.a, c.b), c.holds) << cqToString(c.a) << " and " << cqToString(c.b);
        if (c.a && c.b) {
            // The text behind the zero must not matter, so the results equal those of the C
            // strings. Null pointers are left out because a std::string cannot be built from them.
            const std::string hidden("\0hidden", 7);
            EXPECT_EQ(holding(c.a + hidden, std::string(c.b)), c.holds) << c.a << " and " << c.b;
        }
    }

    EXPECT_EQ(cqCompareStringsCS("ab", "abc"), -1);
    // The first byte of the accented letter is 0xC3, which sorts after z only if bytes compare as
    // unsigned.
    EXPECT_EQ(cqCompareStringsCS("\u00E9", "z"), 1);
    EXPECT_EQ(cqCompareStringsCS("ab", "ab"), 0);
}

TEST(Text, changesCaseOfAsciiLettersOnly)
{
    // In ASCII, { follows z and [ follows Z, so a range that is one too wide would change them.
    char text[] = "az{\u00E9AZ[";
    cqToUpper(text);
    EXPECT_STREQ(text, "AZ{\u00E9AZ[");
    cqToLower(text);
    EXPECT_STREQ(text, "az{\u00E9az[");
    // The overload for std::string ends its result at the first zero.
    EXPECT_EQ(cqToUpper(std::string("ab\0c", 4)), "AB");
}

TEST(Text, trimsAndReplaces)
{
    std::string text = " \tx y\r\n";
    EXPECT_EQ(cqTrimAsString(text), "x y");
    cqTrimString(text);
    EXPECT_EQ(text, "x y");
    EXPECT_EQ(cqTrimAsString(" \t\r\n"), "");

    // The search goes on behind the inserted text. Searching it again would find the new letters
    // and never end.
    EXPECT_EQ(cqReplaceString("aaa", "a", "aa"), "aaaaaa");
    EXPECT_EQ(cqReplaceString("xaabaa", "aa", ""), "xb");
    EXPECT_EQ(cqReplaceString("abc", "", "x"), "abc");
}

TEST(Text, versionsCompareAsNumbers)
{
    // Parts compare as numbers, so 3.10 is above 3.9. A missing part ranks below 0, which makes
    // "3" lower than 3.0, while two missing parts are equal. A leading space or plus and trailing
    // letters are tolerated. 4294967299 is 2^32 + 3 and must not wrap round to 3.
    const struct
    {
        const char* version;
        const char* major;
        const char* minor;
        bool isLower;
    } cases[] = {
        {"3.2.1", "3", "4", true}, {"3.10", "3", "9", false},
        {"4", "3", "9", false},    {"3", "3", "0", true},
        {"3.", "3", "0", true},    {"", "0", "0", true},
        {"", "", "", false},       {" +3.4beta", "3", "4", false},
        {"x.9", "0", "0", true},   {"4294967299.9", "3", "0", true}, // no int, so it counts as missing
    };
    for (const auto& c : cases)
        EXPECT_EQ(cqIsVersionLT(c.version, c.major, c.minor), c.isLower) << c.version;
}
