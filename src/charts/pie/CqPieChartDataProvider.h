#pragma once

#include "chart/CqChartDataProvider.h"

#include <cstddef>
#include <string>
#include <utility>

/// What a pie chart asks its host for.
///
/// Each entry of the first dimension is a row; its index path is its number alone, for
/// its label and for its value. Besides the pure functions, the chart needs
/// `obtainDimensionDataCount`, `obtainDimensionData`, `obtainValueCount` and `obtainValueData`. A row has no slice where
/// `obtainValueDataIsNull` says so, whatever its value is then.
///
/// Colours go by slices: with other data, a name may change its own. Hosts that mind give them with
/// `obtainValueDataColor`.
class CQ_API CqPieChartDataProvider : public virtual CqChartDataProvider
{
public:
    // For hosts that keep further labels of a value. The chart doesn't ask for them.

    virtual std::size_t obtainValueDataLabelCount(CqChartDataUser* user);
    virtual std::pair<double, std::string> obtainValueDataLabel(CqChartDataUser* user, std::size_t index);
};
