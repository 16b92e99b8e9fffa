#pragma once

#include "chart/CqChartDataProvider.h"

#include <cstddef>

/// What a gauge chart asks its host for: a value and, where there are exactly two, its
/// target. Their index paths are {0, 0} and {1, 0}. The ends of the scale have questions
/// of their own. Besides the pure functions, the chart needs `obtainValueCount` and
/// `obtainValueData`. What is null counts as missing.
class CQ_API CqGaugeChartDataProvider : public virtual CqChartDataProvider
{
public:
    // Counts other than 0 say that there is one. Its index path is {0}.

    virtual std::size_t obtainMaximumValueCount(CqChartDataUser* user) = 0;
    virtual double obtainMaximumValueData(CqChartDataUser* user, CqIndexPath path) = 0;
    virtual std::size_t obtainMinimumValueCount(CqChartDataUser* user) = 0;
    virtual double obtainMinimumValueData(CqChartDataUser* user, CqIndexPath path) = 0;

    /// For hosts that keep it here. The chart doesn't ask.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
