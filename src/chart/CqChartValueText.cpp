/*
 * Makes the text that charts show for values, names and percentages, and reads numbers out of
 * text. The data type chooses the way: dates and times go to the format, numbers do so only when
 * one is at hand, and the rest stays as it came. Names of the type `Number` are parsed here if the
 * chart brings no number, through the same reader that serves places and sizes.
 */
#include "chart/CqChartValueText.h"

#include "chart/CqChartDataFormat.h"
#include "foundation/CqDecimals.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>
#include <utility>

std::string cqChartValueText(const CqChartDataFormat& format, const std::string& text, CqChartDataType type,
                             CqChartAggregateType aggregate, std::optional<double> number)
{
    switch (type) {
    case CqChartDataType::String:
        break;
    case CqChartDataType::Number:
        // Without a number the text isn't parsed here; it is returned as it is.
        return number ? format.formatNumber(*number) : text;
    case CqChartDataType::Date:
    case CqChartDataType::Time:
    case CqChartDataType::DateTime:
        return format.formatDateTime(text, type, aggregate);
    }
    return text;
}

std::string cqChartNameText(const CqChartDataFormat& format, const std::string& text, CqChartDataType type,
                            CqChartAggregateType aggregate)
{
    return cqChartNameText(format, text, type, aggregate,
                           type == CqChartDataType::Number ? cqLeadingNumber(text) : std::nullopt);
}

std::string cqChartNameText(const CqChartDataFormat& format, const std::string& text, CqChartDataType type,
                            CqChartAggregateType aggregate, std::optional<double> number)
{
    // "(Blank)" yields no number, so it goes on to `cqChartValueText` with none and comes back
    // unchanged.
    return type == CqChartDataType::Number && number
        ? format.formatNumberExactly(*number)
        : cqChartValueText(format, text, type, aggregate, std::nullopt);
}

std::string cqWithDecimalSeparator(std::string text, const CqChartDataFormat* format)
{
    return format ? cqWithDecimalSeparator(std::move(text), format->getDecimalSeparator()) : text;
}

std::string cqWithDecimalSeparator(std::string text, CqChartDataFormatDecimalSeparator separator)
{
    // Only the first dot is changed, so "12.5" becomes "12,5". The text must not have dots that
    // group thousands.
    const std::size_t dot = text.find('.');
    if (dot != std::string::npos && separator == CqChartDataFormatDecimalSeparator::Comma)
        text[dot] = ',';
    return text;
}

std::string cqPercentageText(double percentage, int decimals, const CqChartDataFormat* format)
{
    return cqWithDecimalSeparator(cqFigureText(percentage, decimals), format) + "%";
}

std::string cqPercentageText(double percentage, int decimals, CqChartDataFormatDecimalSeparator separator)
{
    return cqWithDecimalSeparator(cqFigureText(percentage, decimals), separator) + "%";
}

bool cqHaveShares(const std::vector<double>& amounts)
{
    constexpr double trace = 1e-12; // is what sums leave of a settled account
    double gains = 0.0, losses = 0.0;
    for (const double amount : amounts)
        (amount < 0.0 ? losses : gains) += std::fabs(amount);
    // {5, 3} has no losses and passes, as does {-5, -3}, where all have the same sign. {5, -3}
    // fails, since 3 is far above 5 times the trace. No amounts, or zeros alone, pass.
    return std::min(gains, losses) <= std::max(gains, losses) * trace;
}

std::optional<double> cqLeadingNumber(const std::string& text)
{
    std::string_view rest;
    return cqLeadingNumber(text, rest);
}

std::optional<double> cqLeadingNumber(const std::string& text, std::string_view& rest)
{
    rest = text;
    // Text of blanks alone finds no position; the minimum then removes all of it, and the reading
    // below fails.
    rest.remove_prefix(std::min(rest.find_first_not_of(" \t\n\v\f\r"), rest.size()));
    // The sign is taken off by hand because `std::from_chars` accepts no plus, and because "0x" is
    // looked for behind it: "-0x10" gives -16.
    const bool isNegative = rest.starts_with('-');
    if (isNegative || rest.starts_with('+'))
        rest.remove_prefix(1);
    if (rest.starts_with('-')) // a second sign, which the reader below would take
        return std::nullopt;

    double number = 0.0;
    std::from_chars_result read{rest.data(), std::errc::invalid_argument};
    const char* const end = rest.data() + rest.size();
    // The hexadecimal format of `std::from_chars` knows no prefix, so reading starts behind it.
    if (rest.starts_with("0x") || rest.starts_with("0X"))
        read = std::from_chars(rest.data() + 2, end, number, std::chars_format::hex);
    // "0x" alone is a zero with something behind it.
    if (read.ec == std::errc::invalid_argument)
        read = std::from_chars(rest.data(), end, number);
    // Also covers numbers out of range, such as "1e999". `rest` then begins behind the blanks and
    // the sign.
    if (read.ec != std::errc())
        return std::nullopt;
    // For "12.5 kg" this leaves " kg". It points into `text`, so it must not outlive that string.
    rest = std::string_view(read.ptr, static_cast<std::size_t>(end - read.ptr));
    return isNegative ? -number : number;
}

std::optional<double> cqLeadingFiniteNumber(const std::string& text)
{
    const std::optional<double> number = cqLeadingNumber(text);
    // `std::from_chars` reads "inf" and "nan" as numbers, so they have to be sorted out here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}
