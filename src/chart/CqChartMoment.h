#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"

#include <optional>
#include <string>

/// A date or time, or parts of one, as a provider's text gives it. Parts that the
/// text lacks are empty.
struct CqChartMoment
{
    std::string text;     ///< what was read, but for the fraction
    std::string fraction; ///< of the second, without zeros at the end

    std::optional<int> year;
    std::optional<int> month; ///< from 1
    std::optional<int> day;
    std::optional<int> hour;
    std::optional<int> minute; ///< or the quarter in "2021 Q3"
    std::optional<int> second; ///< or the week in "2021 W05"
    bool isNegative = false;   ///< a duration, whose parts have no sign
    bool isMisread = false;    ///< it is in another form, as "31-12-2016" and "5:06 PM"

    /// The part; without it, the number that the text begins with: "11" alone is
    /// a month of the year, too. Without that as well, `fallback`.
    int valueOf(std::optional<int> part, int fallback) const;
    /// Nothing to be told in another way: words among the dates, such as "Total", a date in another form, or no
    /// text.
    bool isNone() const;
};

CqChartMoment cqReadMoment(std::string text, CqChartDataType dataType, CqChartAggregateType aggregateType);
