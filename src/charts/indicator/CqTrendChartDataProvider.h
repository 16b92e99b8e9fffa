#pragma once

#include "chart/CqChartDataProvider.h"

/// What a trend chart asks its host for: one value along one dimension, in the order of
/// time. Only the last two points count; the index path of one is {0, point}. Besides the
/// pure functions, the chart needs `obtainDimensionDataCount`, `obtainValueCount` and
/// `obtainValueData`. What is null counts as missing.
class CQ_API CqTrendChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// For hosts that keep it here. The chart doesn't ask.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
