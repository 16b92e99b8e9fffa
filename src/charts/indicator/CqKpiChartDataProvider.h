#pragma once

#include "chart/CqChartDataProvider.h"

/// What a KPI chart asks its host for: a value for each row and, where there are exactly
/// two values, its target. Their index paths are {0, row} and {1, row}. What is null counts as
/// missing.
///
/// The rows are the entries of dimension 0: `obtainDimensionDataCount` says how many. With one
/// dimension, each is a group with the name at {row}. A single KPI has no dimension, but its
/// `obtainDimensionDataCount` is 1 all the same: with 0, the default, it has no value.
class CQ_API CqKpiChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// For hosts that keep it here. The chart doesn't ask.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
