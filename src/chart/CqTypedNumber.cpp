#include "chart/CqTypedNumber.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "chart/CqGroupCharacter.h"
#include "foundation/CqText.h"

#include <algorithm>
#include <string_view>

namespace
{

constexpr std::string_view digits = "0123456789";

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
    if (end - first <= groupLength && text[first] != '0')
        for (; text[end] == group && countDigits(text, end + 1) == groupLength; end += groupLength + 1)
            plain += text.substr(end + 1, groupLength);
    if (text[end] == decimal && countDigits(text, end + 1) > 0) {
        const std::size_t length = countDigits(text, end + 1);
        plain += '.' + text.substr(end + 1, length);
        end += length + 1;
    }
    const std::string_view rest = std::string_view(text).substr(end);
    return goesOn(rest) ? std::nullopt : cqLeadingNumber(plain.append(rest));
}

/// As the format writes numbers.
std::optional<double> readFormatted(const std::string& text, const CqChartDataFormat& format)
{
    const bool hasComma = format.getDecimalSeparator() == CqChartDataFormatDecimalSeparator::Comma;
    return readFormatted(text, cqGroupCharacter(format.getThousandsSeparator()), hasComma ? ',' : '.');
}

} // namespace

std::optional<double> cqTypedNumber(const std::string& typed, const CqChartDataFormat& format, double min,
                                    double max)
{
    const std::string text = withPlainSpaces(typed);
    std::string_view rest;
    const std::optional<double> plain = cqLeadingNumber(text, rest);
    if (!plain)
        return plain;
    if (goesOn(rest) && rest.front() == ' ' && text != typed) {
        // Behind such groups, a comma or dot can only begin the decimals.
        const std::size_t decimal = text.find_first_of(",.");
        return readFormatted(text, ' ', decimal == text.npos ? '.' : text[decimal]);
    }
    if (goesOn(rest))
        return readFormatted(text, format);
    if (format.getThousandsSeparator() != CqChartDataFormatThousandsSeparator::Dot)
        return plain;
    const std::optional<double> formatted = readFormatted(text, format);
    const auto isWithin = [min, max](double number) { return min <= number && number <= max; };
    return formatted && (isWithin(*formatted) || !isWithin(*plain)) ? formatted : plain;
}
