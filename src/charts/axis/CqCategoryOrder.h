#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <functional>
#include <string>

/// Whether categories neither ascend nor descend, as in a ranking. Dates and times go by what they mean, and times
/// go on behind midnight; numbers and other texts go by how they begin. Asks only for the first names.
bool cqAreInAnyOrder(std::size_t count, const std::function<std::string(std::size_t)>& nameOf,
                     CqChartDataType type, CqChartAggregateType aggregateType);
