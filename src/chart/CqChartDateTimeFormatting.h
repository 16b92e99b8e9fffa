#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"

#include <string>

class CqChartDataFormat;
struct CqCalendarWords;

/// `pattern` with its tokens (YYYY, MMM, hh and the like) replaced by the parts
/// of the date or time in `text`. Tokens for parts that values of this data type
/// and aggregate don't have become "--". An aggregate that is no part of a date
/// or time, such as 0 or a numeric one, means all parts of the data type.
///
/// A part that `text` should have and doesn't is taken from the number that the
/// text begins with: "11" is November for the months of a year. Words come back as
/// they are, and so do dates in another form, such as "31-12-2016", those without a day
/// or a month that the pattern wants, and what no token of it tells apart, such as
/// quarters. The calendar is the Gregorian one, without time zones: the parts show as
/// they were read.
std::string cqFormatDateTime(std::string text, CqChartDataType dataType, CqChartAggregateType aggregateType,
                             std::string pattern, const CqCalendarWords& words);

/// A place on a scale, as the host's provider tells it. A week comes as its first day, of which all is known, or like
/// "2021 W05": that stays as it is where the format has a pattern for days, which says little of it.
std::string cqFormatMoment(const CqChartDataFormat& format, const std::string& moment,
                           CqChartDataType dataType, CqChartAggregateType aggregateType);

/// Whether a range of dates has one name, that of its start, as October has from its 1st to the 1st of November. `end` is
/// what the host tells of the first moment behind it. Less than a day has no name of its own.
bool cqHasOneName(const CqChartDataFormat& format, const std::string& start, const std::string& end,
                  CqChartDataType dataType, CqChartAggregateType aggregateType);

/// The number of a part of a cycle, such as the months of a year, or the first one again for what is behind the
/// last. `end` is where the host's data end: some cycles have no fixed length.
double cqWrapIntoCycle(double part, CqChartAggregateType aggregateType, double end);
