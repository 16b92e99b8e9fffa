#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <cstddef>
#include <string>

/// Tells a legend its entries; mostly a chart.
class CQ_API CqLegendDelegate
{
public:
    /// The number of entries. The legend asks anew each time.
    virtual std::size_t obtainLegendCellSize() = 0;
    virtual std::string obtainLegendLabel(std::size_t index) = 0;
    virtual CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) = 0;
    /// True with the entry's colour in `color`. False leaves the choice to the legend, which
    /// takes one from its colour series.
    virtual bool obtainLegendSymbolColor(std::size_t index, CqColor& color);

protected:
    ~CqLegendDelegate() = default; // nobody deletes through it
};
