#pragma once

#include "chart/CqChartDataProvider.h"

/// A number of the host; `cqMissingNumber` where it has none or calls it null, whatever it gives then.
double cqObtainNumber(CqChartDataProvider& provider, CqChartDataUser* user, const CqIndexPath& path);
