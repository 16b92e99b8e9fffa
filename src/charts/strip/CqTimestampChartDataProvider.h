#pragma once

#include "chart/CqChartDataProvider.h"

/// What a timestamp chart asks its host for.
///
/// The entries of the first dimension describe the values: the index path of an entry is
/// its number alone, that of its value has the number of the value field before it. The
/// chart shows the first value field. Besides the pure functions, it needs
/// `obtainDimensionDataCount`, `obtainValueCount` and `obtainValueData`.
class CQ_API CqTimestampChartDataProvider : public virtual CqChartDataProvider
{
};
