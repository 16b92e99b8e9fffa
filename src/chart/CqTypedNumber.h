#pragma once

#include <optional>
#include <string>

class CqChartDataFormat;

/// The number that a user has typed, whatever follows, such as a unit. Where a plain number would
/// leave digits behind a separator, as in "12,7", the text is read as the format writes numbers.
/// None where that makes no number either.
std::optional<double> cqTypedNumber(const std::string& text, const CqChartDataFormat& format);
