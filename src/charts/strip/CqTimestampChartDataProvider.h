#pragma once

#include "chart/CqChartDataProvider.h"

/// What a timestamp chart asks its host for.
///
/// The entries of the first dimension describe the values: the index path of an entry is
/// its number alone, that of its value has the number of the value field before it. The
/// chart shows the first value field. It needs nothing but the questions that all charts
/// have.
class CQ_API CqTimestampChartDataProvider : public virtual CqChartDataProvider
{
};
