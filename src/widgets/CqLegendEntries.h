#pragma once

#include "foundation/CqLiving.h"
#include "widgets/CqLegendDelegate.h"

#include <vector>

/// The entries of a legend as a list, for owners that have one at hand: texts, each with
/// its colour.
///
/// ```cpp
/// m_entries.assign({{"Yes", green}, {"No", red}});
/// m_legend->setDelegate(&m_entries);
/// m_legend->setDataUpdated(true); // after each change
/// ```
class CQ_API CqLegendEntries : public CqLiving, public CqLegendDelegate
{
public:
    struct Entry
    {
        std::string label;
        CqColor color;
        CqSymbolStyle symbolStyle = CqSymbolStyle::Rectangle;
    };

    const std::vector<Entry>& get() const { return m_entries; }
    void assign(std::vector<Entry> entries) { m_entries = std::move(entries); }

    // For an index beyond the list: no text, a rectangle, no colour.

    std::size_t obtainLegendCellSize() override { return m_entries.size(); }
    std::string obtainLegendLabel(std::size_t index) override;
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override;
    bool obtainLegendSymbolColor(std::size_t index, CqColor& color) override;

private:
    std::vector<Entry> m_entries;
};
