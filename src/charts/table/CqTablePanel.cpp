#include "charts/table/CqTablePanel.h"

#include "charts/table/CqTableChart.h"
#include "foundation/CqRestored.h"
#include "serialization/CqFields.h"

#include <algorithm>

using Row = CqTableColumnHeaderInfoType;

namespace
{

constexpr char missingText[] = "(N/A)";

template<class Map, class Part>
auto listOf(const Map& map, Part part)
{
    std::vector<std::decay_t<decltype(part(*map.begin()))>> list;
    list.reserve(map.size());
    for (const auto& entry : map)
        list.push_back(part(entry));
    return list;
}

template<class Map>
std::vector<long long> keysOf(const Map& map)
{
    return listOf(map, [](const auto& entry) { return static_cast<long long>(entry.first); });
}

/// `store` gets the index of each entry, when the lists belong together.
template<class Store, class First, class... Others>
void pairUp(Store store, const First& first, const Others&... others)
{
    if (((first.size() == others.size()) && ...))
        for (std::size_t i = 0; i < first.size(); ++i)
            store(i);
}

/// Sees the stripes of a table on light and on dark colours.
int shaded(int channel)
{
    return channel < 129 ? channel + 20 : channel - 10;
}

/// The first that ends at the position or behind it; -1 when none does. Without lines
/// there is one, as long as the panel.
long long findSpan(const std::vector<CqTableGridLinePosition>& lines, long long length, long long position)
{
    if (lines.size() < 2)
        return position <= length ? 0 : -1;
    const auto end = std::find_if(lines.begin() + 1, lines.end(),
                                  [=](const auto& line) { return position <= line.position; });
    return end == lines.end() ? -1 : end - lines.begin() - 1;
}

} // namespace

CqTablePanel::CqTablePanel(CqTableChart* chart) : CqHintDelegate(this), m_tableChart(chart)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
    setBorderColor({0, 0, 0, 0.0});
}

bool CqTablePanel::addChild(CqObject* child)
{
    return addChild(child, -1);
}

void CqTablePanel::giveSpace(CqObject* child)
{
    CqObject::giveSpace(child);
}

// Text

const CqFields<CqTablePanel>& CqTablePanel::frameFields()
{
    static const CqFields<CqTablePanel> rows{
        {"m_panelType", &CqTablePanel::m_panelType},
        {"m_showTopEdge", &CqTablePanel::m_showTopEdge},
        {"m_showBottomEdge", &CqTablePanel::m_showBottomEdge},
        {"m_showLeftEdge", &CqTablePanel::m_showLeftEdge},
        {"m_showRightEdge", &CqTablePanel::m_showRightEdge},
        {"m_groupBorderColor", &CqTablePanel::m_groupBorderColor},
        {"m_xIndexStart", &CqTablePanel::m_xIndexStart},
        {"m_xIndexEnd", &CqTablePanel::m_xIndexEnd},
        {"m_yIndexStart", &CqTablePanel::m_yIndexStart},
        {"m_yIndexEnd", &CqTablePanel::m_yIndexEnd},
        {"m_topHeader", &CqTablePanel::m_topHeader},
        {"m_leftHeader", &CqTablePanel::m_leftHeader},
    };
    return rows;
}

const CqFields<CqTablePanel>& CqTablePanel::textFields()
{
    static const CqFields<CqTablePanel> rows{
        {"m_textProperty", &CqTablePanel::m_textProperty},
        {"m_rowSubtotalTextProperty", &CqTablePanel::m_rowSubtotalTextProperty},
        {"m_columnSubtotalTextProperty", &CqTablePanel::m_columnSubtotalTextProperty},
    };
    return rows;
}

const CqFields<CqTablePanel>& CqTablePanel::lookFields()
{
    static const CqFields<CqTablePanel> rows{
        {"m_showVerticalGridLine", &CqTablePanel::m_showVerticalGridLine},
        {"m_showHorizontialGridLine", &CqTablePanel::m_showHorizontialGridLine},
        {"m_paintAsAlternateRowColor", &CqTablePanel::m_paintAsAlternateRowColor},
        {"m_columnSubTotalBackgroundColor", &CqTablePanel::m_columnSubTotalBackgroundColor},
        {"m_rowSubTotalBackgroundColor", &CqTablePanel::m_rowSubTotalBackgroundColor},
        {"m_hintInfo", &CqTablePanel::m_hintInfo},
    };
    return rows;
}

std::string CqTablePanel::customSerializeTypeID()
{
    return "CqTablePanel";
}

void CqTablePanel::customSerialize()
{
    CqPanel::customSerialize();
    frameFields().serialize(*this, *this);
    writeMaps();
    textFields().serialize(*this, *this);
    const auto position = &CqTableGridLinePosition::position;
    const auto isGroup = &CqTableGridLinePosition::isGroupBoundery;
    serializeVector("m_gridLineXPosition", listOf(m_gridLineXPosition, std::mem_fn(position)));
    serializeVector("m_gridLineXPositionIsGroupBoundery", listOf(m_gridLineXPosition, std::mem_fn(isGroup)));
    serializeVector("m_gridLineYPosition", listOf(m_gridLineYPosition, std::mem_fn(position)));
    serializeVector("m_gridLineYPositionIsGroupBoundery", listOf(m_gridLineYPosition, std::mem_fn(isGroup)));
    lookFields().serialize(*this, *this);
}

/// Each map as lists of the same length, one with its keys.
void CqTablePanel::writeMaps()
{
    const auto value = [](const auto& entry) { return entry.second; };
    const auto cell = [](auto member) { return [=](const auto& entry) { return entry.second.*member; }; };
    serializeVector("m_valueHeaders", m_valueHeaders);
    serializeVector("m_hintLeftInfoIndex", keysOf(m_hintLeftInfo));
    serializeVector("m_hintTopInfoIndex", keysOf(m_hintTopInfo));
    serializeVector("m_hintSubtopInfoIndex", keysOf(m_hintSubtopInfo));
    serializeVector("m_backgroundIndex", keysOf(m_columnBackgroundColors));
    serializeVector("m_tableDataXIndex", listOf(m_tableData, [](const auto& entry) {
                        return static_cast<long long>(entry.first.first);
                    }));
    serializeVector("m_tableDataYIndex", listOf(m_tableData, [](const auto& entry) {
                        return static_cast<long long>(entry.first.second);
                    }));
    serializeVector("m_columnDatabarIndex", keysOf(m_columnDatabarInfos));
    serializeVector("m_dataTypeIndex", keysOf(m_dataType));
    serializeVector("m_isGroupRowIndex", keysOf(m_isGroupRow));
    serializeVector("m_hintLeftInfo", listOf(m_hintLeftInfo, value));
    serializeVector("m_hintTopInfo", listOf(m_hintTopInfo, value));
    serializeVector("m_hintSubtopInfo", listOf(m_hintSubtopInfo, value));
    serializeVector("m_tableData", listOf(m_tableData, cell(&CqTableValueInfo::displayString)));
    serializeVector("m_tableDataNum", listOf(m_tableData, cell(&CqTableValueInfo::value)));
    serializeVector("m_backgroundColor", listOf(m_columnBackgroundColors, value));
    serializeVector("m_showHint", listOf(m_tableData, cell(&CqTableValueInfo::showHint)));
    serializeVector("m_isGroupRowGroupIndex",
                    listOf(m_isGroupRow, [](const auto& entry) { return entry.second.first; }));
    serializeVector("m_isGroupRowType",
                    listOf(m_isGroupRow, [](const auto& entry) { return entry.second.second; }));
    serializeVector("m_dataType", listOf(m_dataType, value));
    using Bar = CqTableColumnDataBarInfo;
    serializeVector("m_databarShowbar", listOf(m_columnDatabarInfos, cell(&Bar::showbar)));
    serializeVector("m_databarShowbarOnly", listOf(m_columnDatabarInfos, cell(&Bar::showbarOnly)));
    serializeVector("m_databarLeftValue", listOf(m_columnDatabarInfos, cell(&Bar::leftValue)));
    serializeVector("m_databarRightValue", listOf(m_columnDatabarInfos, cell(&Bar::rightValue)));
    serializeVector("m_databarPositiveBarColor", listOf(m_columnDatabarInfos, cell(&Bar::positiveBarColor)));
    serializeVector("m_databarNegativeBarColor", listOf(m_columnDatabarInfos, cell(&Bar::negativeBarColor)));
    serializeVector("m_databarAxisColor", listOf(m_columnDatabarInfos, cell(&Bar::axisColor)));
}

bool CqTablePanel::customDeserialize()
{
    bool isComplete = CqPanel::customDeserialize();
    isComplete &= frameFields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    isComplete &= readMaps();
    isComplete &= textFields().deserialize(*this, *this);
    isComplete &= readGridLines();
    isComplete &= lookFields().deserialize(*this, *this);
    return isComplete;
}

bool CqTablePanel::readMaps()
{
    bool isComplete = true;
    const auto read = [&]<class T>(const char* key, std::vector<T> values) {
        isComplete &= deserializeVector(key, values);
        return values;
    };
    const auto keys = [&](const char* key) { return read(key, std::vector<std::uint64_t>()); };
    const auto texts = [&](const char* key) { return read(key, std::vector<std::string>()); };
    const auto flags = [&](const char* key) { return read(key, std::vector<bool>()); };
    const auto numbers = [&](const char* key) { return read(key, std::vector<double>()); };
    const auto colors = [&](const char* key) { return read(key, std::vector<CqColor>()); };

    m_valueHeaders = texts("m_valueHeaders");
    const struct
    {
        std::map<std::uint64_t, std::string>& hints;
        const char* key;
        const char* indexKey;
    } hintMaps[] = {
        {m_hintLeftInfo, "m_hintLeftInfo", "m_hintLeftInfoIndex"},
        {m_hintTopInfo, "m_hintTopInfo", "m_hintTopInfoIndex"},
        {m_hintSubtopInfo, "m_hintSubtopInfo", "m_hintSubtopInfoIndex"},
    };
    for (const auto& map : hintMaps) {
        const auto index = keys(map.indexKey);
        const auto hints = texts(map.key);
        pairUp([&](std::size_t i) { map.hints[index[i]] = hints[i]; }, index, hints);
    }

    const auto backgroundIndex = keys("m_backgroundIndex");
    const auto backgrounds = colors("m_backgroundColor");
    pairUp([&](std::size_t i) { m_columnBackgroundColors[backgroundIndex[i]] = backgrounds[i]; },
           backgroundIndex, backgrounds);

    const auto columns = keys("m_tableDataXIndex");
    const auto rows = keys("m_tableDataYIndex");
    const auto cellTexts = texts("m_tableData");
    const auto cellNumbers = numbers("m_tableDataNum");
    const auto cellHints = flags("m_showHint");
    pairUp(
        [&](std::size_t i) {
            m_tableData[{columns[i], rows[i]}] = {cellTexts[i], cellNumbers[i], cellHints[i]};
        },
        columns, rows, cellTexts, cellNumbers, cellHints);

    const auto barIndex = keys("m_columnDatabarIndex");
    const auto showBar = flags("m_databarShowbar");
    const auto showBarOnly = flags("m_databarShowbarOnly");
    const auto leftValues = numbers("m_databarLeftValue");
    const auto rightValues = numbers("m_databarRightValue");
    const auto positiveColors = colors("m_databarPositiveBarColor");
    const auto negativeColors = colors("m_databarNegativeBarColor");
    const auto axisColors = colors("m_databarAxisColor");
    pairUp(
        [&](std::size_t i) {
            m_columnDatabarInfos[barIndex[i]] = {showBar[i],     showBarOnly[i],    leftValues[i],
                                                 rightValues[i], positiveColors[i], negativeColors[i],
                                                 axisColors[i]};
        },
        barIndex, showBar, showBarOnly, leftValues, rightValues, positiveColors, negativeColors, axisColors);

    const auto typeIndex = keys("m_dataTypeIndex");
    const auto types = read("m_dataType", std::vector<CqChartDataType>());
    pairUp([&](std::size_t i) { m_dataType[typeIndex[i]] = types[i]; }, typeIndex, types);

    const auto groupRowIndex = keys("m_isGroupRowIndex");
    const auto groups = read("m_isGroupRowGroupIndex", std::vector<long long>());
    const auto groupRowTypes = read("m_isGroupRowType", std::vector<Row>());
    pairUp(
        [&](std::size_t i) {
            m_isGroupRow[groupRowIndex[i]] = {groups[i], groupRowTypes[i]};
        },
        groupRowIndex, groups, groupRowTypes);
    return isComplete;
}

bool CqTablePanel::readGridLines()
{
    bool isComplete = true;
    const auto read = [&](std::vector<CqTableGridLinePosition>& lines, const char* key,
                          const char* groupKey) {
        std::vector<long long> positions;
        std::vector<bool> isGroup;
        isComplete &= deserializeVector(key, positions);
        isComplete &= deserializeVector(groupKey, isGroup);
        lines.clear();
        pairUp([&](std::size_t i) { lines.push_back({positions[i], isGroup[i]}); }, positions, isGroup);
    };
    read(m_gridLineXPosition, "m_gridLineXPosition", "m_gridLineXPositionIsGroupBoundery");
    read(m_gridLineYPosition, "m_gridLineYPosition", "m_gridLineYPositionIsGroupBoundery");
    return isComplete;
}

// Filling

void CqTablePanel::initCell(std::uint64_t xStart, std::uint64_t xEnd, std::uint64_t yStart,
                            std::uint64_t yEnd)
{
    m_xIndexStart = xStart;
    m_xIndexEnd = xEnd;
    m_yIndexStart = yStart;
    m_yIndexEnd = yEnd;
    m_topHeader.clear();
    m_leftHeader.clear();
    m_valueHeaders.clear();
    m_hintLeftInfo.clear();
    m_hintTopInfo.clear();
    m_hintSubtopInfo.clear();
    m_columnBackgroundColors.clear();
    m_tableData.clear();
    m_dataType.clear();
    m_isSubTotal.clear();
    m_columnDatabarInfos.clear();
    m_isGroupRow.clear();
    m_gridLineYPosition.clear();
    m_gridLineXPosition.clear();
}

void CqTablePanel::addValueInfo(std::uint64_t column, std::uint64_t row, std::string displayString,
                                double value, bool showHint)
{
    m_tableData[{column, row}] = {std::move(displayString), value, showHint};
}

void CqTablePanel::addHintLeftInfo(std::uint64_t row, std::string text)
{
    m_hintLeftInfo[row] = std::move(text);
}

void CqTablePanel::addHintSubleftInfo(std::uint64_t row, std::string text, std::string caption)
{
    m_hintSubleftInfo[row] = std::move(text);
    if (!caption.empty())
        m_subleftHeaders[row] = std::move(caption);
}

void CqTablePanel::clearHintSubleftInfo()
{
    m_hintSubleftInfo.clear();
    m_subleftHeaders.clear();
}

void CqTablePanel::addHintTopInfo(std::uint64_t column, std::string text)
{
    m_hintTopInfo[column] = std::move(text);
}

void CqTablePanel::addHintSubtopInfo(std::uint64_t column, std::string text)
{
    m_hintSubtopInfo[column] = std::move(text);
}

void CqTablePanel::addColumnBackgroundColor(std::uint64_t column, CqColor color)
{
    m_columnBackgroundColors[column] = color;
}

void CqTablePanel::addColumnDataType(std::uint64_t column, CqChartDataType dataType)
{
    m_dataType[column] = dataType;
}

void CqTablePanel::addColumnDatabarInfo(std::uint64_t column, bool showbar, bool showbarOnly,
                                        double leftValue, double rightValue, CqColor positiveBarColor,
                                        CqColor negativeBarColor, CqColor axisColor)
{
    m_columnDatabarInfos[column] = {showbar,          showbarOnly,      leftValue, rightValue,
                                    positiveBarColor, negativeBarColor, axisColor};
}

void CqTablePanel::addIsSubTotal(std::uint64_t column, bool isSubTotal)
{
    m_isSubTotal[column] = isSubTotal;
}

void CqTablePanel::addIsGroupRow(std::uint64_t row, long long groupIndex, Row type)
{
    m_isGroupRow[row] = {groupIndex, type};
}

void CqTablePanel::addValueHeader(std::string caption)
{
    m_valueHeaders.push_back(std::move(caption));
}

void CqTablePanel::addGridLineXPosition(long long position, bool isGroupBoundery)
{
    m_gridLineXPosition.push_back({position, isGroupBoundery});
}

void CqTablePanel::addGridLineYPosition(long long position, bool isGroupBoundery)
{
    m_gridLineYPosition.push_back({position, isGroupBoundery});
}

// What the picture needs

long long CqTablePanel::getGridLineXPositionAtIndex(std::uint64_t index) const
{
    return index < m_gridLineXPosition.size() ? m_gridLineXPosition[index].position : 0;
}

long long CqTablePanel::getGridLineYPositionAtIndex(std::uint64_t index) const
{
    return index < m_gridLineYPosition.size() ? m_gridLineYPosition[index].position : 0;
}

bool CqTablePanel::getGridLineXIsGroupAtIndex(std::uint64_t index) const
{
    return index < m_gridLineXPosition.size() && m_gridLineXPosition[index].isGroupBoundery;
}

bool CqTablePanel::getGridLineYIsGroupAtIndex(std::uint64_t index) const
{
    return index < m_gridLineYPosition.size() && m_gridLineYPosition[index].isGroupBoundery;
}

CqTableValueInfo CqTablePanel::obtainTableData(std::uint64_t column, std::uint64_t row) const
{
    const auto found = m_tableData.find({column, row});
    return found == m_tableData.end() ? CqTableValueInfo() : found->second;
}

bool CqTablePanel::hasGroupRow()
{
    for (std::uint64_t row = 0; row < m_isGroupRow.size(); ++row)
        if (m_isGroupRow[row].first != static_cast<long long>(row))
            return true;
    return false;
}

/// Their rows run through all three.
bool CqTablePanel::isRowRegion() const
{
    return m_panelType == CqTablePanelType::Left || m_panelType == CqTablePanelType::Content
        || m_panelType == CqTablePanelType::Right;
}

CqColor CqTablePanel::obtainBackground(std::uint64_t column, std::uint64_t row)
{
    CqColor color = m_columnBackgroundColors[column];
    if (m_panelType == CqTablePanelType::Content) {
        if (m_isSubTotal[column])
            color = m_rowSubTotalBackgroundColor;
        else if (m_isGroupRow[row].second == Row::SubTotal)
            color = m_columnSubTotalBackgroundColor;
    }
    if (isRowRegion() && m_mouseOver && m_mouseOverIndex == row) {
        const bool isDark = color.R + color.G + color.B < 385;
        return isDark ? CqColor(0, 105, 191) : CqColor(205, 232, 255);
    }
    if (m_paintAsAlternateRowColor && isShaded(row))
        return {shaded(color.R), shaded(color.G), shaded(color.B), color.A};
    return color;
}

bool CqTablePanel::isShaded(std::uint64_t row)
{
    if (m_isGroupRow.empty())
        return row % 2 == 1;
    const long long group = m_isGroupRow[row].first;
    return group < 0 ? row % 2 == 1 : group % 2 == 1;
}

// The pointer

bool CqTablePanel::setMouseOver(bool over, std::uint64_t row)
{
    if (m_mouseOver == over && m_mouseOverIndex == row)
        return false;
    m_mouseOver = over;
    m_mouseOverIndex = row;
    return true;
}

void CqTablePanel::forgetPointer()
{
    setOwnHintHidden();
    m_hoverColumnIndex = m_hoverRowIndex = -1;
    setMouseOver(false, 0);
}

CqRect CqTablePanel::obtainRowRect(std::uint64_t row) const
{
    constexpr int line = 1;                      // pixels
    const std::uint64_t i = row - m_yIndexStart; // huge for rows above
    if (m_gridLineYPosition.size() < 2 || i >= m_gridLineYPosition.size() - 1)
        return {};
    const int top = static_cast<int>(m_gridLineYPosition[i].position) - line;
    return {0, top, m_rect.width, static_cast<int>(m_gridLineYPosition[i + 1].position) + line - top};
}

void CqTablePanel::lookAgain(CqEvent event)
{
    if (!getMouseOvering() || !event.control)
        return setOwnHintHidden();
    const CqRestored looking(m_looksAgain, true);
    bool route = true;
    customMouseMove(event, route);
}

void CqTablePanel::presentHint(CqEvent event)
{
    if (m_looksAgain)
        setHintVisible(event.getMousePoint(), &event, &m_hintInfo);
    else
        showHint(event.getMousePoint(), &event, &m_hintInfo);
}

void CqTablePanel::withdrawHint()
{
    if (m_looksAgain)
        setHintHidden();
    else
        hideHint();
}

bool CqTablePanel::customMouseMove(CqEvent event, bool&)
{
    const bool hasCells = m_panelType != CqTablePanelType::Background;
    if (hasCells)
        findHoveredCell(event.getMousePoint());
    reportHoveredRow();
    if (hasCells)
        showCellHint(event); // last: it paints, and the host may delete us in that
    return false;
}

bool CqTablePanel::customMouseLeave(CqEvent, bool&)
{
    if (m_tableChart)
        m_tableChart->contentCellMouseOver(m_panelType, 0, false);
    if (m_panelType != CqTablePanelType::Background) {
        m_hoverColumnIndex = m_hoverRowIndex = -1;
        hideHint(); // last, as above
    }
    return false;
}

void CqTablePanel::findHoveredCell(CqPoint point)
{
    const CqRect content = getContentRect();
    m_hoverColumnIndex = findSpan(m_gridLineXPosition, content.width, point.x);
    m_hoverRowIndex = findSpan(m_gridLineYPosition, content.height, point.y);
    if (m_hoverColumnIndex < 0 || m_hoverRowIndex < 0)
        m_hoverColumnIndex = m_hoverRowIndex = -1;
}

void CqTablePanel::reportHoveredRow()
{
    if (!m_tableChart)
        return;
    if (m_hoverRowIndex < 0) {
        if (m_mouseOver)
            m_tableChart->contentCellMouseOver(m_panelType, 0, false);
        return;
    }
    const std::uint64_t row = m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex);
    if (!m_mouseOver || m_mouseOverIndex != row)
        m_tableChart->contentCellMouseOver(m_panelType, row, true);
}

void CqTablePanel::showCellHint(CqEvent event)
{
    if (m_hoverRowIndex < 0)
        return withdrawHint();
    const auto found = m_tableData.find({m_xIndexStart + static_cast<std::uint64_t>(m_hoverColumnIndex),
                                         m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex)});
    const CqTableValueInfo missing{missingText, cqTableNoNumber, true};
    const CqTableValueInfo& cell = found == m_tableData.end() ? missing : found->second;
    if (!cell.showHint || cell.displayString.empty())
        return withdrawHint();
    describeCell(cell.displayString);
    presentHint(event);
}

void CqTablePanel::describeCell(const std::string& text)
{
    m_hintInfo.title.clear();
    m_hintInfo.clearRows();
    if (m_valueHeaders.empty()) {
        m_hintInfo.title = text;
        return;
    }
    const std::uint64_t column = m_xIndexStart + static_cast<std::uint64_t>(m_hoverColumnIndex);
    const std::uint64_t row = m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex);
    if (!m_topHeader.empty() && !m_hintTopInfo.empty())
        m_hintInfo.addRow(m_topHeader, m_hintTopInfo[column]);
    if (!m_subTopHeader.empty() && !m_hintSubtopInfo.empty())
        m_hintInfo.addRow(m_subTopHeader, m_hintSubtopInfo[column]);
    if (!m_leftHeader.empty() && !m_hintLeftInfo.empty())
        m_hintInfo.addRow(m_leftHeader, m_hintLeftInfo[row]);
    if (const auto text = m_hintSubleftInfo.find(row); text != m_hintSubleftInfo.end()) {
        const auto own = m_subleftHeaders.find(row);
        const std::string& caption = own == m_subleftHeaders.end() ? m_subleftHeader : own->second;
        if (!caption.empty())
            m_hintInfo.addRow(caption, text->second);
    }
    const std::size_t caption = m_valueHeaders.size() == 1 ? 0 : static_cast<std::size_t>(m_hoverColumnIndex);
    m_hintInfo.addRow(caption < m_valueHeaders.size() ? m_valueHeaders[caption] : std::string(), text);
}
