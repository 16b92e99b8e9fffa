#include "foundation/CqHintInfo.h"

#include <algorithm>

namespace
{

CqHintRowInfo& appendInStyle(CqHintInfo& hint, const CqHintRowInfo& row)
{
    hint.rowInfos.push_back(row);
    CqHintRowInfo& added = hint.rowInfos.back();
    if (hint.chartStyle)
        added.applyChartStyle();
    return added;
}

} // namespace

CqHintInfo::CqHintInfo()
{
    titleProperty.font.isBold = true;
    titleProperty.color = CqColor(255, 255, 255);
    footerProperty = titleProperty;
}

CqHintInfo::CqHintInfo(bool chartStyle) : CqHintInfo()
{
    if (!chartStyle)
        return;
    this->chartStyle = true;
    cqApplyChartHintStyle(titleProperty, CqTextAlign::Left);
    cqApplyChartHintStyle(footerProperty, CqTextAlign::Left);
    backgroundColor = CqColor(255, 255, 255, 0.9);
    borderColor = CqColor(179, 179, 179);
    showTail = false;
    roundCorner = false;
}

void CqHintInfo::addRow(const CqHintRowInfo& row)
{
    rowInfos.push_back(row);
}

CqHintRowInfo& CqHintInfo::addRow(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                                  const std::string& value)
{
    return appendInStyle(*this, CqHintRowInfo(symbolColor, style, category, value));
}

CqHintRowInfo& CqHintInfo::addRow(CqColor symbolColor, CqColor borderColor, CqSymbolStyle style,
                                  const std::string& category, const std::string& value)
{
    return appendInStyle(*this, CqHintRowInfo(symbolColor, borderColor, style, category, value));
}

CqHintRowInfo& CqHintInfo::addRow(const std::string& category, const std::string& value)
{
    return appendInStyle(*this, CqHintRowInfo(category, value));
}

CqHintRowInfo& CqHintInfo::addRow(int customHeight)
{
    return appendInStyle(*this, CqHintRowInfo(customHeight));
}

CqHintRowInfo& CqHintInfo::addListedRow(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                                        const std::string& value)
{
    constexpr std::size_t alwaysShownRows = 10;
    CqHintRowInfo& row = addRow(symbolColor, style, category, value);
    row.isSkippable = rowInfos.size() > alwaysShownRows;
    return row;
}

CqHintRowInfo& CqHintInfo::addFigures(const std::string& text)
{
    CqHintRowInfo& row = addRow({}, text);
    row.valueProperty = row.categoryProperty;
    return row;
}

bool CqHintInfo::hasWords() const
{
    const auto tells = [](const CqHintRowInfo& row) { return !row.category.empty() || !row.value.empty(); };
    return !title.empty() || !footer.empty() || std::ranges::any_of(rowInfos, tells);
}
