/*
 * Answers the legend from the stored list, checking the index against its present size first:
 * after a cut to two entries, index 2 gets a fallback.
 */
#include "widgets/CqLegendEntries.h"

std::string CqLegendEntries::obtainLegendLabel(std::size_t index)
{
    return index < m_entries.size() ? m_entries[index].label : std::string();
}

CqSymbolStyle CqLegendEntries::obtainLegendSymbolStyle(std::size_t index)
{
    return index < m_entries.size() ? m_entries[index].symbolStyle : CqSymbolStyle::Rectangle;
}

bool CqLegendEntries::obtainLegendSymbolColor(std::size_t index, CqColor& color)
{
    if (index >= m_entries.size())
        return false;
    color = m_entries[index].color;
    return true;
}
