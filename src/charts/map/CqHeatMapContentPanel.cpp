#include "charts/map/CqHeatMapContentPanel.h"

#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"
#include "widgets/CqEqualRows.h"

#include <algorithm>

namespace
{

constexpr CqColor emptyColor(244, 244, 244, 1.0);

// Pixels.
constexpr int gap = 2; // between cells
constexpr int textIndent = 4;

} // namespace

CqHeatMapContentPanel::CqHeatMapContentPanel() : CqHintDelegate(this), m_hintInfo(true)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
}

// Text. Maps stand there as lists of the same length.

const CqFields<CqHeatMapContentPanel>& CqHeatMapContentPanel::fields()
{
    static const CqFields<CqHeatMapContentPanel> rows{
        {"m_cellCount", &CqHeatMapContentPanel::m_cellCount},
        {"m_topHeader", &CqHeatMapContentPanel::m_topHeader},
        {"m_leftHeader", &CqHeatMapContentPanel::m_leftHeader},
        {"m_valueHeader", &CqHeatMapContentPanel::m_valueHeader},
        {"m_showValue", &CqHeatMapContentPanel::m_showValue},
        {"m_textProperty", &CqHeatMapContentPanel::m_textProperty},
        {"m_textHeight", &CqHeatMapContentPanel::m_textHeight},
        {"m_hintInfo", &CqHeatMapContentPanel::m_hintInfo},
    };
    return rows;
}

void CqHeatMapContentPanel::customSerialize()
{
    CqHeatMapPanel::customSerialize();
    fields().serialize(*this, *this);

    const auto write = [this](const std::string& key, const auto& map, auto obtain) {
        std::vector<decltype(obtain(*map.begin()))> values;
        for (const auto& entry : map)
            values.push_back(obtain(entry));
        serializeVector(key, values);
    };
    const auto index = [](const auto& entry) { return static_cast<long long>(entry.first); };
    const auto header = [](const auto& entry) { return entry.second; };
    write("m_leftIndex", m_leftInfo, index);
    write("m_leftInfo", m_leftInfo, header);
    write("m_topIndex", m_topInfo, index);
    write("m_topInfo", m_topInfo, header);
    write("m_valueXIndex", m_valueInfo,
          [](const auto& entry) { return static_cast<long long>(entry.first.first); });
    write("m_valueYIndex", m_valueInfo,
          [](const auto& entry) { return static_cast<long long>(entry.first.second); });
    write("m_valueStrInfo", m_valueInfo, [](const auto& entry) { return entry.second.text; });
    write("m_valueColorInfo", m_valueInfo, [](const auto& entry) { return entry.second.color; });
}

std::string CqHeatMapContentPanel::customSerializeTypeID()
{
    return "CqHeatMapContentPanel";
}

bool CqHeatMapContentPanel::customDeserialize()
{
    bool isComplete = CqHeatMapPanel::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    isComplete &= readHeaders("m_leftIndex", "m_leftInfo", m_leftInfo);
    isComplete &= readHeaders("m_topIndex", "m_topInfo", m_topInfo);
    return readValues() && isComplete;
}

bool CqHeatMapContentPanel::readHeaders(const std::string& indexKey, const std::string& textKey,
                                        std::map<std::size_t, std::string>& headers)
{
    std::vector<long long> indices;
    std::vector<std::string> texts;
    const bool hasIndices = deserializeVector(indexKey, indices);
    const bool hasTexts = deserializeVector(textKey, texts);
    if (hasIndices || hasTexts)
        headers.clear();
    if (indices.size() == texts.size())
        for (std::size_t i = 0; i < indices.size(); ++i)
            headers[indices[i]] = texts[i];
    return hasIndices && hasTexts;
}

bool CqHeatMapContentPanel::readValues()
{
    std::vector<long long> x, y;
    std::vector<std::string> texts;
    std::vector<CqColor> colors;
    const bool hasIndices[] = {deserializeVector("m_valueXIndex", x), deserializeVector("m_valueYIndex", y)};
    const bool hasTexts = deserializeVector("m_valueStrInfo", texts);
    const bool hasColors = deserializeVector("m_valueColorInfo", colors);
    if (hasIndices[0] || hasIndices[1] || hasTexts || hasColors)
        m_valueInfo.clear();
    if (x.size() == y.size() && x.size() == texts.size() && x.size() == colors.size())
        for (std::size_t i = 0; i < x.size(); ++i)
            addValueInfo(x[i], y[i], colors[i], texts[i]);
    return hasIndices[0] && hasIndices[1] && hasTexts && hasColors;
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
