#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"

#include <string>

/// `pattern` with its tokens (YYYY, MMM, hh and the like) replaced by the parts
/// of the date or time in `text`. Tokens for parts that values of this data type
/// and aggregate don't have become "--". An aggregate that is no part of a date
/// or time, such as 0 or a numeric one, means all parts of the data type.
///
/// A part that `text` should have and doesn't is taken from the number that the
/// text begins with: "11" is November for the months of a year. The calendar is
/// the Gregorian one, without time zones: the parts show as they were read.
std::string cqFormatDateTime(std::string text, CqChartDataType dataType, CqChartAggregateType aggregateType,
                             std::string pattern);

/// The number of a part of a cycle, such as the months of a year, or the first one again for what is behind the
/// last. `end` is where the host's data end: some cycles have no fixed length.
double cqWrapIntoCycle(double part, CqChartAggregateType aggregateType, double end);
