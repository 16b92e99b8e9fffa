#pragma once

#include <limits>
#include <optional>
#include <string>

class CqChartDataFormat;

/// The number that a user has typed, whatever follows, such as a unit. Where a plain number would
/// leave digits behind a separator, as in "12,7", the text is read as the format writes numbers.
/// None where that makes no number either. Spreadsheets copy theirs with no-break spaces between the thousands:
/// these are read in any format.
///
/// What ends in the format's suffix is in its unit: "10 Mio. €" are 10,000,000, and 10 are 10. Brackets are a minus
/// where the format writes them.
///
/// Where the format groups with dots, "1.500" is both. Then it is what the labels would mean by it, unless only
/// the plain number lies between `min` and `max`.
std::optional<double> cqTypedNumber(const std::string& typed, const CqChartDataFormat& format,
                                    double min = -std::numeric_limits<double>::infinity(),
                                    double max = std::numeric_limits<double>::infinity());
