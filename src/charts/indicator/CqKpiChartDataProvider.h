#pragma once

#include "chart/CqChartDataProvider.h"

/// What a KPI chart asks its host for: a value for each row and, where there are exactly
/// two values, its target. Their index paths are {0, row} and {1, row}.
///
/// The rows are the entries of dimension 0. With one dimension, each is a group with the
/// name at {row}. Without any, only the first row counts.
class CQ_API CqKpiChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// For hosts that keep it here. The chart doesn't ask.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
