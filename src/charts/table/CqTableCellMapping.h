#pragma once

#include "charts/table/CqTableChartData.h"

/// Where a table cell finds what it shows: one value of the matrix, however many records share the cell. A number
/// without a record reads 0, as sums want it. For averages, name a value that is null.
struct CqTableCellMapping
{
    static constexpr std::uint64_t noRow = static_cast<std::uint64_t>(-1);

    std::uint64_t dataRow = noRow; ///< of the value matrix; `noRow`: no cell there stands behind it
    std::uint64_t dataColumn = 0;
    double value = cqTableNoNumber; ///< only counts in a subtotal column or row
};
