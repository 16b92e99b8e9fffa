#pragma once

#include "charts/table/CqTableChartData.h"

/// Where a table cell finds what it shows.
struct CqTableCellMapping
{
    static constexpr std::uint64_t noRow = static_cast<std::uint64_t>(-1);

    std::uint64_t dataRow = noRow; ///< of the value matrix; `noRow`: no cell there stands behind it
    std::uint64_t dataColumn = 0;
    double value = cqTableNoNumber; ///< of a cell in a subtotal column or row
};
