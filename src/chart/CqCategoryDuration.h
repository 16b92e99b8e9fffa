#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <functional>
#include <string>

struct CqChartMoment;

/// How long it is from the beginning of a category to that of the next, where these are dates or times.
///
/// People count them in round numbers: several together are a part of an hour, of a day or of a year, or else whole
/// days or years. Where the duration is unknown, no number is rounder than another.
class CqCategoryDuration
{
public:
    CqCategoryDuration() = default;
    explicit CqCategoryDuration(double seconds);
    /// Of names in a row, as a provider writes them, also as plain texts: the shortest distance of neighbours, as the
    /// first two may have a night between them. Unknown where more than one is longer, as between the opening hours of
    /// a week: there, 24 of them aren't a day. Asks only for the first names.
    static CqCategoryDuration ofNames(std::size_t count,
                                      const std::function<std::string(std::size_t)>& nameOf,
                                      CqChartDataType type, CqChartAggregateType aggregateType);

    bool isKnown() const { return m_seconds > 0 || m_months > 0; }
    double seconds() const;
    /// Where names can't stand closer than every `count` categories, how far apart they do: the next larger round
    /// number, if it is no more than twice as large, nor more than `most`, or else `count`.
    long long roundUp(long long count, long long most) const;
    /// Of several categories together.
    CqCategoryDuration times(long long count) const;
    /// The same of ticks on a scale. There, also years go on in round numbers, by 1, 2 or 5 and their tens.
    bool isRoundOnScale(long long count) const;

    bool operator==(const CqCategoryDuration&) const = default;

private:
    // One of them is 0: months differ in length.
    long long m_seconds = 0;
    long long m_months = 0;
};

/// Since 1970, as if there were no time zones. A part of a cycle, such as a month of any year, counts from the
/// beginning of that.
double cqSecondsOf(const CqChartMoment& moment, CqChartAggregateType aggregateType);
/// How long a part of a cycle lasts; 0.0 for dates and times that are none.
double cqSecondsOfPart(CqChartAggregateType aggregateType);
