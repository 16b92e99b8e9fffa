#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <string>
#include <vector>

/// Entries that stand together in the legend of a chart with axes: one for each value of a
/// chart type, one for each group that the data are split by, or some of the chart's own.
struct CqAxisChartLegendSection
{
    CqAxisChartType type = CqAxisChartType::Unknown;
    std::size_t count = 0;
    CqSymbolStyle symbolStyle = CqSymbolStyle::Rectangle;
    bool hasGroupNames = false;
    bool hasGroupColors = false; ///< else those of the values
    /// Of each entry. Empty: the groups in their order.
    std::vector<std::size_t> groups = {};

    struct OwnEntry
    {
        std::string label;
        CqColor color;
    };
    std::vector<OwnEntry> ownEntries; ///< as many as `count`, or none
};
