#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CqChartDataFormat;

/// The text of one datum, as its type wants it: dates and times in the format's pattern,
/// numbers in its digits, all else as the provider gave it.
///
/// Charts that get the number from the provider hand it in. None leaves the text unchanged.
CQ_API std::string cqChartValueText(const CqChartDataFormat& format, const std::string& text,
                                    CqChartDataType type, CqChartAggregateType aggregate,
                                    std::optional<double> number);

/// The same for names, such as those of categories and groups. One of the type `Number` has all its
/// digits; one that begins with no number, such as "(Blank)", stays as it is: a 0 would be another.
CQ_API std::string cqChartNameText(const CqChartDataFormat& format, const std::string& text,
                                   CqChartDataType type, CqChartAggregateType aggregate);
/// For charts that get the number from the provider, too: "1,234" begins with another. None leaves the text unchanged.
CQ_API std::string cqChartNameText(const CqChartDataFormat& format, const std::string& text,
                                   CqChartDataType type, CqChartAggregateType aggregate,
                                   std::optional<double> number);

/// A number whose digits the chart chooses itself, such as "12.5%", with the decimal separator of
/// the format that its value is shown in. Without a format it stays a dot.
CQ_API std::string cqWithDecimalSeparator(std::string text, const CqChartDataFormat* format);
CQ_API std::string cqWithDecimalSeparator(std::string text, CqChartDataFormatDecimalSeparator separator);
/// The same with its sign.
std::string cqPercentageText(double percentage, int decimals, const CqChartDataFormat* format);
std::string cqPercentageText(double percentage, int decimals, CqChartDataFormatDecimalSeparator separator);
/// Whether amounts can be told as shares of their total: not where some of them take away from it.
bool cqHaveShares(const std::vector<double>& amounts);

/// The number that the text begins with, whatever follows: after blanks, with sign and
/// exponent, hexadecimal, infinite or not-a-number. None where there is no such number, or
/// one that a double can't hold. The same in every locale.
CQ_API std::optional<double> cqLeadingNumber(const std::string& text);
/// Also gives what follows, as a part of the text.
std::optional<double> cqLeadingNumber(const std::string& text, std::string_view& rest);
/// The same for places and sizes: infinite and not-a-number count as none.
CQ_API std::optional<double> cqLeadingFiniteNumber(const std::string& text);
