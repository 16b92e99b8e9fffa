#include "charts/map/CqHeatMapContentPanel.h"

#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"
#include "widgets/CqEqualRows.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int gap = 2; // between cells
constexpr int textIndent = 4;

} // namespace

CqHeatMapContentPanel::CqHeatMapContentPanel() : CqHintDelegate(this), m_hintInfo(true)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
}

// Text.

const CqFields<CqHeatMapContentPanel>& CqHeatMapContentPanel::fields()
{
    using Header = std::pair<std::size_t, std::string>;
    using Place = std::pair<std::size_t, std::size_t>;
    using Value = std::pair<Place, CqHeatMapValueInfo>;
    static const CqEntryLists<Header> left{{"m_leftIndex", &Header::first}, {"m_leftInfo", &Header::second}};
    static const CqEntryLists<Header> top{{"m_topIndex", &Header::first}, {"m_topInfo", &Header::second}};
    static const CqEntryLists<Value> values{
        {"m_valueXIndex", &Value::first, &Place::first},
        {"m_valueYIndex", &Value::first, &Place::second},
        {"m_valueStrInfo", &Value::second, &CqHeatMapValueInfo::text},
        {"m_valueColorInfo", &Value::second, &CqHeatMapValueInfo::color},
    };
    static const CqFields<CqHeatMapContentPanel> rows{
        {"m_cellCount", &CqHeatMapContentPanel::m_cellCount},
        {"m_topHeader", &CqHeatMapContentPanel::m_topHeader},
        {"m_leftHeader", &CqHeatMapContentPanel::m_leftHeader},
        {"m_valueHeader", &CqHeatMapContentPanel::m_valueHeader},
        {"m_showValue", &CqHeatMapContentPanel::m_showValue},
        {"m_textProperty", &CqHeatMapContentPanel::m_textProperty},
        {"m_textHeight", &CqHeatMapContentPanel::m_textHeight},
        {"m_hintInfo", &CqHeatMapContentPanel::m_hintInfo},
        {&CqHeatMapContentPanel::m_leftInfo, left},
        {&CqHeatMapContentPanel::m_topInfo, top},
        {&CqHeatMapContentPanel::m_valueInfo, values},
    };
    return rows;
}

void CqHeatMapContentPanel::customSerialize()
{
    CqHeatMapPanel::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHeatMapContentPanel::customSerializeTypeID()
{
    return "CqHeatMapContentPanel";
}

bool CqHeatMapContentPanel::customDeserialize()
{
    const bool isComplete = CqHeatMapPanel::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// Cells.

void CqHeatMapContentPanel::initCell(CqSize cells)
{
    m_cellCount = cells;
    m_leftInfo.clear();
    m_topInfo.clear();
    m_valueInfo.clear();
}

void CqHeatMapContentPanel::addHintLeftInfo(std::size_t row, const std::string& label)
{
    m_leftInfo[row] = label;
}

void CqHeatMapContentPanel::addHintTopInfo(std::size_t column, const std::string& label)
{
    m_topInfo[column] = label;
}

/// The chart adds them in the order in which they stand here.
void CqHeatMapContentPanel::addValueInfo(std::size_t x, std::size_t y, CqColor color, const std::string& text)
{
    m_valueInfo.insert_or_assign(m_valueInfo.end(), {x, y}, CqHeatMapValueInfo{color, text});
}

CqSize CqHeatMapContentPanel::obtainHeatMapCellSize()
{
    if (m_cellCount.width <= 0 || m_cellCount.height <= 0)
        return {};
    const CqRect content = getContentRect();
    return {std::max(content.width / m_cellCount.width, 0), std::max(content.height / m_cellCount.height, 0)};
}

const CqHeatMapValueInfo* CqHeatMapContentPanel::findValue(std::size_t x, std::size_t y) const
{
    const auto found = m_valueInfo.find({x, y});
    return found == m_valueInfo.end() ? nullptr : &found->second;
}

// Painting.

/// Only the cells that `dirty` touches. Small ones give up the gap rather than their colour.
void CqHeatMapContentPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    const CqSize cell = obtainHeatMapCellSize();
    const auto columns = CqEqualRows{.count = m_cellCount.width, .height = cell.width}.obtainInView(
        dirty.x - 1, dirty.width + 1);
    const auto rows = CqEqualRows{.count = m_cellCount.height, .height = cell.height}.obtainInView(
        dirty.y - 1, dirty.height + 1);
    const int width = std::max(cell.width - gap, 1);
    const int height = std::max(cell.height - gap, 1);
    const int textTop = cqFloorToInt((height - m_textHeight) * 0.5);
    CqScopedPainter painter(config, this);
    for (long long column = columns.first; column < columns.end; ++column)
        for (long long row = rows.first; row < rows.end; ++row) {
            const int x = static_cast<int>(column * cell.width) + 1;
            const int y = static_cast<int>(row * cell.height) + 1;
            const CqHeatMapValueInfo* const value = findValue(column, row);
            painter->setColor(value ? value->color : emptyColor);
            painter->addRectanglePath(x, y, width, height);
            painter->fill();
            if (value && m_showValue && !value->text.empty())
                painter->drawText(value->text,
                                  CqDoubleRect(x + textIndent, y + textTop, width - textIndent, m_textHeight),
                                  m_textProperty);
        }
}

// The tooltip.

void CqHeatMapContentPanel::fillHint(std::size_t x, std::size_t y, const std::string& text)
{
    m_hintInfo.title.clear();
    m_hintInfo.clearRows();
    const auto add = [this](const std::string& header, const auto& labels, std::size_t index) {
        const auto label = labels.find(index);
        if (!header.empty() && label != labels.end())
            m_hintInfo.addRow(header, label->second);
    };
    add(m_topHeader, m_topInfo, x);
    add(m_leftHeader, m_leftInfo, y);
    m_hintInfo.addRow(m_valueHeader, text);
}

/// The first move over the panel is an enter.
bool CqHeatMapContentPanel::customMouseEnter(CqEvent event, bool& route)
{
    return customMouseMove(event, route);
}

bool CqHeatMapContentPanel::customMouseMove(CqEvent event, bool&)
{
    const CqPoint point = event.getMousePoint();
    const CqSize cell = obtainHeatMapCellSize();
    const CqHeatMapValueInfo* value = nullptr;
    if (cell.width > 0 && cell.height > 0 && point.x / cell.width < m_cellCount.width
        && point.y / cell.height < m_cellCount.height)
        value = findValue(point.x / cell.width, point.y / cell.height);
    if (!value || value->text.empty()) {
        hideHint();
        return false;
    }
    fillHint(point.x / cell.width, point.y / cell.height, value->text);
    showHint(point, &event, &m_hintInfo);
    return false;
}

bool CqHeatMapContentPanel::customMouseLeave(CqEvent, bool&)
{
    hideHint();
    return false;
}
