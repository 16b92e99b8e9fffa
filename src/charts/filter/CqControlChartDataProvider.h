#pragma once

#include "chart/CqChartDataProvider.h"

#include <cstdint>
#include <string>

/// What a control chart asks its host for.
///
/// The entries of the first dimension are what the user chooses from; the index path of
/// one is its number alone. List them sorted, up or down: the first and the last one that
/// are there are the ends of a range.
///
/// Besides the pure functions, a list needs `obtainDimensionDataCount` and `obtainDimensionData`,
/// a range `obtainDimensionDataCount`, `obtainDimensionDataType` with `Number` and
/// `obtainDimensionDataAsNumber`.
///
/// The chart keeps dates and times as numbers whose meaning only the host knows. Without
/// these functions it can't offer a range of them. `index` is always 0.
class CQ_API CqControlChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// False, and no value, for a text that is none.
    virtual bool obtainDateTimeValueFromDateTimeStr(CqChartDataUser* user, std::string text,
                                                    std::uint64_t index, double& value);
    virtual std::string obtainDateTimeStrFromDateTimeValue(CqChartDataUser* user, double value,
                                                           std::uint64_t index);
    /// The nearest value that the aggregate has, such as the first day of a month. Ranges choose whole numbers: a
    /// host that counts in days offers no hours.
    virtual std::int64_t obtainRoundTimestamp(CqChartDataUser* user, std::int64_t value, CqChartDataType type,
                                              CqChartAggregateType aggregate);
};
