/*
 * Turns what a user typed into a number. cqTypedNumber makes the spaces plain, takeMarks strips
 * brackets, suffix and prefix and remembers them, and readNumber decides between the plain reading
 * and the one with the format's separators. Only then do the unit and the brackets' minus come in,
 * so the readers in between work on the bare figure.
 */
#include "chart/CqTypedNumber.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "chart/CqGroupCharacter.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqText.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

namespace
{

constexpr std::string_view digits = "0123456789";

// A start beyond the end gives 0, since both terms are held to the size; callers may thus ask for
// the place behind a last separator.
std::size_t countDigits(std::string_view text, std::size_t start)
{
    return std::min(text.find_first_not_of(digits, start), text.size()) - std::min(start, text.size());
}

/// Whether more of the number follows.
bool goesOn(std::string_view rest)
{
    constexpr std::string_view separators = "., ";
    return !rest.empty() && separators.find(rest.front()) != separators.npos && countDigits(rest, 1) > 0;
}

std::string withPlainSpaces(std::string text)
{
    for (const char* const noBreakSpace : {"\u00A0", "\u202F"})
        text = cqReplaceString(text, noBreakSpace, " ");
    return text;
}

/// With these separators.
std::optional<double> readFormatted(const std::string& text, char group, char decimal)
{
    constexpr std::size_t groupLength = 3;
    const std::size_t first = text.find_first_of(digits);
    if (first == text.npos)
        return std::nullopt;
    std::size_t end = first + countDigits(text, first);
    std::string plain = text.substr(0, end);
    // Groups count only behind one to three digits without a leading 0, so "0.500" is never 500.
    // With commas for decimals, "1.234.567,5" grows from 1 to 1234 to 1234567, and the decimals
    // follow below. A group of 0 matches the text's closing null, but no three digits come behind
    // it.
    if (end - first <= groupLength && text[first] != '0')
        for (; text[end] == group && countDigits(text, end + 1) == groupLength; end += groupLength + 1)
            plain += text.substr(end + 1, groupLength);
    if (text[end] == decimal && countDigits(text, end + 1) > 0) {
        const std::size_t length = countDigits(text, end + 1);
        plain += '.' + text.substr(end + 1, length);
        end += length + 1;
    }
    const std::string_view rest = std::string_view(text).substr(end);
    // A separator with digits behind it that fitted neither role spoils the reading: "1.23.456"
    // gives none.
    return goesOn(rest) ? std::nullopt : cqLeadingNumber(plain.append(rest));
}

/// As the format writes numbers.
std::optional<double> readFormatted(const std::string& text, const CqChartDataFormat& format)
{
    const bool hasComma = format.getDecimalSeparator() == CqChartDataFormatDecimalSeparator::Comma;
    return readFormatted(text, cqGroupCharacter(format.getThousandsSeparator()), hasComma ? ',' : '.');
}

std::optional<double> readNumber(const std::string& text, bool hasNoBreakSpace,
                                 const CqChartDataFormat& format, double min, double max)
{
    std::string_view rest;
    const std::optional<double> plain = cqLeadingNumber(text, rest);
    if (!plain)
        return plain;
    if (goesOn(rest) && rest.front() == ' ' && hasNoBreakSpace) {
        // Behind such groups, a comma or dot can only begin the decimals.
        const std::size_t decimal = text.find_first_of(",.");
        return readFormatted(text, ' ', decimal == text.npos ? '.' : text[decimal]);
    }
    if (goesOn(rest))
        return readFormatted(text, format);
    // With dots between the thousands, "1.500" can be 1500 or 1.5. For a range of 0 to 100 only
    // 1.5 fits and wins; if both fit or neither does, it is 1500.
    if (format.getThousandsSeparator() != CqChartDataFormatThousandsSeparator::Dot)
        return plain;
    const std::optional<double> formatted = readFormatted(text, format);
    const auto isWithin = [min, max](double number) { return min <= number && number <= max; };
    return formatted && (isWithin(*formatted) || !isWithin(*plain)) ? formatted : plain;
}

/// A typed text without what the format writes around its numbers.
struct Typed
{
    std::string number;
    bool isInBrackets = false;
    bool hasUnit = false;
};

Typed takeMarks(std::string text, const CqChartDataFormat& format)
{
    Typed typed;
    typed.isInBrackets = format.getNegative() == CqChartDataFormatNegative::RoundBrackets
        && text.starts_with('(') && text.ends_with(')');
    if (typed.isInBrackets)
        text = cqTrimAsString(text.substr(1, text.size() - 2));
    // The suffix gets the same plain spaces as the typed text, or a no-break space in it could
    // never match.
    const std::string suffix = cqTrimAsString(withPlainSpaces(format.getSuffix()));
    if (!suffix.empty() && text.ends_with(suffix)) {
        text.resize(text.size() - suffix.size());
        typed.hasUnit = true;
    }
    const std::string prefix = cqTrimAsString(withPlainSpaces(format.getPrefix()));
    // 1 behind a leading minus, which stands before the prefix and is kept.
    const std::size_t start = text.starts_with('-');
    if (!prefix.empty() && text.compare(start, prefix.size(), prefix) == 0) {
        text = text.substr(0, start) + cqTrimAsString(text.substr(start + prefix.size()));
        // A prefix stands for the unit only where the format has no suffix.
        typed.hasUnit |= suffix.empty();
    }
    typed.number = std::move(text);
    return typed;
}

/// Without the trace that 7 * 0.01 leaves: the entry is 0.07.
double multiply(double number, double unit)
{
    const double product = number * unit;
    return cqRoundToDecimals(product, cqCountDecimals(product, cqTraceOf(0.0, product)));
}

} // namespace

std::optional<double> cqTypedNumber(const std::string& text, const CqChartDataFormat& format, double min,
                                    double max)
{
    const std::string plain = withPlainSpaces(text);
    const Typed typed = takeMarks(cqTrimAsString(plain), format);
    const double unit = typed.hasUnit && format.getDivider() > 0.0 ? format.getDivider() : 1.0;
    // The limits go into the typed unit, as the number is compared before it is multiplied.
    std::optional<double> number = readNumber(typed.number, plain != text, format, min / unit, max / unit);
    if (number && unit != 1.0)
        number = multiply(*number, unit);
    // The minus comes from the absolute value, so "(-5)" is -5 just like "(5)".
    if (number && typed.isInBrackets)
        number = -std::fabs(*number);
    return number;
}
