#pragma once

#include "chart/CqChartDataProvider.h"

/// What a value chart asks its host for: one value, without any dimension. Its index
/// paths are {0} for what holds for all of it, such as its type, and {0, 0} for the datum.
/// Besides the pure functions, the chart needs `obtainValueCount` and `obtainValueData`. Of what is null, it shows the
/// string that the host gives, or else "--".
class CQ_API CqValueChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// For hosts that keep it here. The chart doesn't ask.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
