/*
 * Holds what one region of a table shows: texts, colours, bars, hints and grid lines, mostly in
 * maps keyed by column or row. initCell empties it and sets its range of indices, the add methods
 * fill it, and the painter reads it. When the pointer moves, findHoveredCell turns its place into
 * a cell, reportHoveredRow tells the chart and showCellHint composes the hint. Hover indices count
 * from the first cell of the region, but the maps use those of the whole table, so m_xIndexStart
 * or m_yIndexStart is added in between.
 */
#include "charts/table/CqTablePanel.h"

#include "charts/table/CqTableChart.h"
#include "foundation/CqRestored.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"

#include <algorithm>

using Row = CqTableColumnHeaderInfoType;

namespace
{

constexpr char missingText[] = "(N/A)";

// The maps and grid lines in texts.

using Hint = std::pair<std::uint64_t, std::string>;
using Column = std::pair<std::uint64_t, CqColor>;
using Cell = std::pair<std::pair<std::uint64_t, std::uint64_t>, CqTableValueInfo>;
using Bar = std::pair<std::uint64_t, CqTableColumnDataBarInfo>;
using Type = std::pair<std::uint64_t, CqChartDataType>;
using GroupRow = std::pair<std::uint64_t, std::pair<long long, CqTableColumnHeaderInfoType>>;
using Line = CqTableGridLinePosition;

// Says how the entries of a map are split into lists, one for each part of an entry, and what each
// list is called. A left hint for row 5 puts 5 into "m_hintLeftInfoIndex" and its text into
// "m_hintLeftInfo". The names belong to the stored text: with another name here, texts written
// earlier would no longer match.
struct Lists
{
    CqEntryLists<Hint> leftHints{{"m_hintLeftInfoIndex", &Hint::first}, {"m_hintLeftInfo", &Hint::second}};
    CqEntryLists<Hint> topHints{{"m_hintTopInfoIndex", &Hint::first}, {"m_hintTopInfo", &Hint::second}};
    CqEntryLists<Hint> subtopHints{{"m_hintSubtopInfoIndex", &Hint::first},
                                   {"m_hintSubtopInfo", &Hint::second}};
    CqEntryLists<Column> columns{{"m_backgroundIndex", &Column::first},
                                 {"m_backgroundColor", &Column::second}};
    // The key of a cell is a pair itself, so two of the lists take two steps: first to the key,
    // then to its column or row.
    CqEntryLists<Cell> cells{
        {"m_tableDataXIndex", &Cell::first, &std::pair<std::uint64_t, std::uint64_t>::first},
        {"m_tableDataYIndex", &Cell::first, &std::pair<std::uint64_t, std::uint64_t>::second},
        {"m_tableData", &Cell::second, &CqTableValueInfo::displayString},
        {"m_tableDataNum", &Cell::second, &CqTableValueInfo::value},
        {"m_showHint", &Cell::second, &CqTableValueInfo::showHint},
    };
    CqEntryLists<Bar> bars{
        {"m_columnDatabarIndex", &Bar::first},
        {"m_databarShowbar", &Bar::second, &CqTableColumnDataBarInfo::showbar},
        {"m_databarShowbarOnly", &Bar::second, &CqTableColumnDataBarInfo::showbarOnly},
        {"m_databarLeftValue", &Bar::second, &CqTableColumnDataBarInfo::leftValue},
        {"m_databarRightValue", &Bar::second, &CqTableColumnDataBarInfo::rightValue},
        {"m_databarPositiveBarColor", &Bar::second, &CqTableColumnDataBarInfo::positiveBarColor},
        {"m_databarNegativeBarColor", &Bar::second, &CqTableColumnDataBarInfo::negativeBarColor},
        {"m_databarAxisColor", &Bar::second, &CqTableColumnDataBarInfo::axisColor},
    };
    CqEntryLists<Type> types{{"m_dataTypeIndex", &Type::first}, {"m_dataType", &Type::second}};
    CqEntryLists<GroupRow> groupRows{
        {"m_isGroupRowIndex", &GroupRow::first},
        {"m_isGroupRowGroupIndex", &GroupRow::second, &std::pair<long long, Row>::first},
        {"m_isGroupRowType", &GroupRow::second, &std::pair<long long, Row>::second},
    };
    CqEntryLists<Line> xLines{{"m_gridLineXPosition", &Line::position},
                              {"m_gridLineXPositionIsGroupBoundery", &Line::isGroupBoundery}};
    CqEntryLists<Line> yLines{{"m_gridLineYPosition", &Line::position},
                              {"m_gridLineYPositionIsGroupBoundery", &Line::isGroupBoundery}};
};

const Lists& lists()
{
    // Built at the first call. Because fields() calls this while it builds its own table, this
    // object is finished earlier and destroyed later than that table.
    static const Lists all;
    return all;
}

/// Sees the stripes of a table on light and on dark colours.
int shaded(int channel)
{
    // Dark channels become lighter and light ones darker, so channels from 0 to 255 stay in that
    // range: 128 becomes 148, 129 becomes 119 and 255 becomes 245.
    return channel < 129 ? channel + 20 : channel - 10;
}

/// The first that ends at the position or behind it; -1 when none does. Without lines
/// there is one, as long as the panel.
long long findSpan(const std::vector<CqTableGridLinePosition>& lines, long long length, long long position)
{
    // A single line encloses no cell, so it counts as none.
    if (lines.size() < 2)
        return position <= length ? 0 : -1;
    // The first line merely opens the first cell, so the search starts at the second. It relies on
    // ascending positions. With lines at 0, 50 and 120, position 50 still belongs to cell 0, 51
    // belongs to cell 1, and 121 gives -1.
    const auto end = std::find_if(lines.begin() + 1, lines.end(),
                                  [=](const auto& line) { return position <= line.position; });
    return end == lines.end() ? -1 : end - lines.begin() - 1;
}

} // namespace

CqTablePanel::CqTablePanel(CqTableChart* chart) : CqHintDelegate(this), m_tableChart(chart)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
    // An alpha of 0 keeps the border invisible.
    setBorderColor({0, 0, 0, 0.0});
}

bool CqTablePanel::addChild(CqObject* child)
{
    return addChild(child, -1);
}

void CqTablePanel::giveSpace(CqObject* child)
{
    // Names CqObject outright, so an override in a class between the two is passed over.
    CqObject::giveSpace(child);
}

// Text

const CqFields<CqTablePanel>& CqTablePanel::fields()
{
    // One table serves both writing and reading, so the two can't drift apart. A member that isn't
    // listed, such as the hover position, is touched by neither. Rows without a name of their own
    // take their names from lists().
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
        {"m_valueHeaders", &CqTablePanel::m_valueHeaders},
        {&CqTablePanel::m_hintLeftInfo, lists().leftHints},
        {&CqTablePanel::m_hintTopInfo, lists().topHints},
        {&CqTablePanel::m_hintSubtopInfo, lists().subtopHints},
        {&CqTablePanel::m_columnBackgroundColors, lists().columns},
        {&CqTablePanel::m_tableData, lists().cells},
        {&CqTablePanel::m_columnDatabarInfos, lists().bars},
        {&CqTablePanel::m_dataType, lists().types},
        {&CqTablePanel::m_isGroupRow, lists().groupRows},
        {"m_textProperty", &CqTablePanel::m_textProperty},
        {"m_rowSubtotalTextProperty", &CqTablePanel::m_rowSubtotalTextProperty},
        {"m_columnSubtotalTextProperty", &CqTablePanel::m_columnSubtotalTextProperty},
        {&CqTablePanel::m_gridLineXPosition, lists().xLines.optional()},
        {&CqTablePanel::m_gridLineYPosition, lists().yLines.optional()},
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
    // Has to stay a named object above the next line: a temporary would already be destroyed when
    // the fields are written.
    const CqRestored saved(m_hintInfo, obtainSavedHint(m_hintInfo, getSerializeUseCase()));
    fields().serialize(*this, *this);
}

bool CqTablePanel::customDeserialize()
{
    // Kept in a variable so that the fields below are read even when the base class reports
    // something incomplete. The result is true only if both succeed.
    const bool isComplete = CqPanel::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// Filling

void CqTablePanel::initCell(std::uint64_t xStart, std::uint64_t xEnd, std::uint64_t yStart,
                            std::uint64_t yEnd)
{
    // Comes before the add methods, whose entries it would otherwise wipe out. Both ends of a
    // range belong to it: columns 5 to 7 are three. The subleft hints outlast this call and are
    // dropped by clearHintSubleftInfo.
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
    m_subTopHeaders.clear();
    m_innerLeftHints.clear();
    m_innerTopHints.clear();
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
    // A second call for the same cell replaces the first.
    m_tableData[{column, row}] = {std::move(displayString), value, showHint};
}

void CqTablePanel::addHintLeftInfo(std::uint64_t row, std::string text)
{
    m_hintLeftInfo[row] = std::move(text);
}

void CqTablePanel::addHintSubleftInfo(std::uint64_t row, std::string text, std::string caption)
{
    // Without a caption, the row keeps one it was given earlier. If it has none, addHintRow falls
    // back on the caption shared by all rows.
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

void CqTablePanel::addHintSubtopInfo(std::uint64_t column, std::string text, std::string caption)
{
    m_hintSubtopInfo[column] = std::move(text);
    if (!caption.empty())
        m_subTopHeaders[column] = std::move(caption);
}

void CqTablePanel::addHintInnerLeftInfo(std::uint64_t row, std::string caption, std::string text)
{
    // Unlike the other hints, these pile up: each call adds a line to the row's hint, and
    // describeCell shows them in the order in which they were added.
    m_innerLeftHints[row].emplace_back(std::move(caption), std::move(text));
}

void CqTablePanel::addHintInnerTopInfo(std::uint64_t column, std::string caption, std::string text)
{
    m_innerTopHints[column].emplace_back(std::move(caption), std::move(text));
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
    // The values are matched by position, so their order must be that of the members of
    // CqTableColumnDataBarInfo. leftValue may be the larger one; the bars then grow towards the
    // left.
    m_columnDatabarInfos[column] = {showbar,          showbarOnly,      leftValue, rightValue,
                                    positiveBarColor, negativeBarColor, axisColor};
}

void CqTablePanel::addIsSubTotal(std::uint64_t column, bool isSubTotal)
{
    m_isSubTotal[column] = isSubTotal;
}

void CqTablePanel::addIsGroupRow(std::uint64_t row, long long groupIndex, Row type)
{
    // A negative group index means that isShaded goes by the row's own number.
    m_isGroupRow[row] = {groupIndex, type};
}

void CqTablePanel::addValueHeader(std::string caption)
{
    // With a single caption, describeCell uses it for all columns. With several, the order of the
    // calls decides which column gets which.
    m_valueHeaders.push_back(std::move(caption));
}

void CqTablePanel::addGridLineXPosition(long long position, bool isGroupBoundery)
{
    // Lines are expected in ascending order, counted from the region's edge, and there is one more
    // of them than there are cells: 0, 50 and 120 make two columns. findSpan would pick wrong
    // cells in another order.
    m_gridLineXPosition.push_back({position, isGroupBoundery});
}

void CqTablePanel::addGridLineYPosition(long long position, bool isGroupBoundery)
{
    m_gridLineYPosition.push_back({position, isGroupBoundery});
}

// What the picture needs

long long CqTablePanel::getGridLineXPositionAtIndex(std::uint64_t index) const
{
    // Gives 0 beyond the end. The painter leaves out a line at 0, so such an index draws nothing.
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
    // Looks up without adding an entry. A missing cell comes back as a default value here, whereas
    // showCellHint describes it with missingText.
    const auto found = m_tableData.find({column, row});
    return found == m_tableData.end() ? CqTableValueInfo() : found->second;
}

bool CqTablePanel::hasGroupRow()
{
    // Without groups, each row carries its own number as its group, so one row that differs is
    // enough. For rows 0 to 2, the groups 0, 1, 2 give false, and 0, 0, 1 give true at row 1.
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

CqColor CqTablePanel::obtainBackground(std::uint64_t column, std::uint64_t row, bool isForWindow)
{
    // Later steps overrule earlier ones: the colour of the column gives way to that of a subtotal,
    // and a highlight replaces both. Stripes come last and shade whatever colour is left,
    // subtotals included.
    CqColor color = m_columnBackgroundColors[column];
    if (m_panelType == CqTablePanelType::Content) {
        if (m_isSubTotal[column])
            color = m_rowSubTotalBackgroundColor;
        else if (m_isGroupRow[row].second == Row::SubTotal)
            color = m_columnSubTotalBackgroundColor;
    }
    if (isRowRegion() && m_mouseOver && m_mouseOverIndex == row && isForWindow) {
        // The sum runs from 0 to 765, so the limit lies near its middle: (100, 100, 100) gives 300
        // and counts as dark, white gives 765 and gets the light blue. The painter recognises
        // cqTableDarkHighlight and writes white on it, so the dark case has to return exactly that
        // colour.
        const bool isDark = color.R + color.G + color.B < 385;
        return isDark ? cqTableDarkHighlight : CqColor(205, 232, 255);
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
    // All rows of a group share a shade: with the groups 0, 0, 1, 1, rows 2 and 3 are shaded.
    // Negative groups need the separate case, as their remainder is 0 or -1 and would never equal
    // 1.
    return group < 0 ? row % 2 == 1 : group % 2 == 1;
}

// The pointer

bool CqTablePanel::setMouseOver(bool over, std::uint64_t row)
{
    // The result says whether anything changed. Callers that pass false should pass row 0 with it,
    // as forgetPointer does, or a repeated leave would look like a change.
    if (m_mouseOver == over && m_mouseOverIndex == row)
        return false;
    m_mouseOver = over;
    m_mouseOverIndex = row;
    return true;
}

void CqTablePanel::forgetPointer()
{
    // Clears the state of this panel alone. Unlike pointerLost, it doesn't tell the chart.
    setOwnHintHidden();
    m_hoverColumnIndex = m_hoverRowIndex = -1;
    setMouseOver(false, 0);
}

CqRect CqTablePanel::obtainRowRect(std::uint64_t row) const
{
    constexpr int line = 1;                      // pixels
    const std::uint64_t i = row - m_yIndexStart; // huge for rows above
    // The size is tested first because size() - 1 would wrap for an empty list. A row above the
    // range has wrapped to a huge number, so this one comparison turns away rows on both sides.
    if (m_gridLineYPosition.size() < 2 || i >= m_gridLineYPosition.size() - 1)
        return {};
    // Reaches one pixel beyond the row on both sides, to take in its lines. With lines at 0, 20
    // and 40 and a range from row 10, row 11 begins at 19 and is 40 + 1 - 19 = 22 high.
    const int top = static_cast<int>(m_gridLineYPosition[i].position) - line;
    return {0, top, m_rect.width, static_cast<int>(m_gridLineYPosition[i + 1].position) + line - top};
}

bool CqTablePanel::pointerMoved(CqEvent event)
{
    const bool hasCells = m_panelType != CqTablePanelType::Background;
    // Has to come first: the two steps below read the hover indices that it sets.
    if (hasCells)
        findHoveredCell(event.getMousePoint());
    reportHoveredRow();
    if (hasCells)
        showCellHint(event); // last: it paints, and the host may delete us in that
    return false;
}

bool CqTablePanel::customMouseLeave(CqEvent, bool&)
{
    // Called with the class name, so an override in a derived class isn't run here.
    CqTablePanel::pointerLost();
    if (m_panelType != CqTablePanelType::Background)
        hideHint(); // last, as above
    return false;
}

void CqTablePanel::pointerLost()
{
    // A panel may stand without a chart. m_mouseOver isn't changed here; setMouseOver does that.
    if (m_tableChart)
        m_tableChart->contentCellMouseOver(m_panelType, 0, false);
    m_hoverColumnIndex = m_hoverRowIndex = -1;
}

void CqTablePanel::findHoveredCell(CqPoint point)
{
    const CqRect content = getContentRect();
    m_hoverColumnIndex = findSpan(m_gridLineXPosition, content.width, point.x);
    m_hoverRowIndex = findSpan(m_gridLineYPosition, content.height, point.y);
    // Either both indices are valid or both are -1. That is why the methods that follow test the
    // row alone.
    if (m_hoverColumnIndex < 0 || m_hoverRowIndex < 0)
        m_hoverColumnIndex = m_hoverRowIndex = -1;
}

void CqTablePanel::reportHoveredRow()
{
    if (!m_tableChart)
        return;
    if (m_hoverRowIndex < 0) {
        // Reports a leave only while a row is marked, so a pointer that moves about outside the
        // cells doesn't tell the chart again and again.
        if (m_mouseOver)
            m_tableChart->contentCellMouseOver(m_panelType, 0, false);
        return;
    }
    // From a place in the region to a row of the table: with a range that starts at 20, hover
    // index 3 is row 23.
    const std::uint64_t row = m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex);
    // Movements within the marked row stop here, and the chart hears of changes alone.
    if (!m_mouseOver || m_mouseOverIndex != row)
        m_tableChart->contentCellMouseOver(m_panelType, row, true);
}

void CqTablePanel::showCellHint(CqEvent event)
{
    if (m_hoverRowIndex < 0)
        return hideHint();
    const auto found = m_tableData.find({m_xIndexStart + static_cast<std::uint64_t>(m_hoverColumnIndex),
                                         m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex)});
    // A named object, because `cell` may refer to it until the end of the method. Its showHint is
    // true, so a cell without data still gets a hint, while one with an empty text gets none.
    const CqTableValueInfo missing{missingText, cqTableNoNumber, true};
    const CqTableValueInfo& cell = found == m_tableData.end() ? missing : found->second;
    if (!cell.showHint || cell.displayString.empty())
        return hideHint();
    // Fills m_hintInfo, which showHint is then given, so the order of the two matters.
    describeCell(cell.displayString);
    showHint(event.getMousePoint(), &event, &m_hintInfo);
}

/// `captions` has those that differ.
void CqTablePanel::addHintRow(const std::string& caption,
                              const std::map<std::uint64_t, std::string>& captions,
                              const std::map<std::uint64_t, std::string>& texts, std::uint64_t index)
{
    const auto text = texts.find(index);
    if (text == texts.end())
        return;
    // The index's own caption goes before the shared one. If the caption that results is empty,
    // the text is left out as well, just as an index without text adds no row.
    const auto own = captions.find(index);
    const std::string& shown = own == captions.end() ? caption : own->second;
    if (!shown.empty())
        m_hintInfo.addRow(shown, text->second);
}

void CqTablePanel::describeCell(const std::string& text)
{
    // m_hintInfo is used again for each cell, so what the last one left has to go first.
    m_hintInfo.title.clear();
    m_hintInfo.clearRows();
    // Without captions for values there is nothing to tabulate, and the cell's text alone becomes
    // the title.
    if (m_valueHeaders.empty()) {
        m_hintInfo.title = text;
        return;
    }
    const std::uint64_t column = m_xIndexStart + static_cast<std::uint64_t>(m_hoverColumnIndex);
    const std::uint64_t row = m_yIndexStart + static_cast<std::uint64_t>(m_hoverRowIndex);
    // The rows go from the outside in: first the column with its inner and lower headers, then the
    // row in the same way, and the value itself at the end.
    if (!m_topHeader.empty() && !m_hintTopInfo.empty())
        m_hintInfo.addRow(m_topHeader, m_hintTopInfo[column]);
    for (const auto& [caption, value] : m_innerTopHints[column])
        m_hintInfo.addRow(caption, value);
    addHintRow(m_subTopHeader, m_subTopHeaders, m_hintSubtopInfo, column);
    if (!m_leftHeader.empty() && !m_hintLeftInfo.empty())
        m_hintInfo.addRow(m_leftHeader, m_hintLeftInfo[row]);
    for (const auto& [caption, value] : m_innerLeftHints[row])
        m_hintInfo.addRow(caption, value);
    addHintRow(m_subleftHeader, m_subleftHeaders, m_hintSubleftInfo, row);
    // Here the hover index is used as it is, without m_xIndexStart, since captions count from the
    // first column of the region. With three captions, hover index 1 takes the second, and hover
    // index 5 gets an empty caption. A single caption serves any column.
    const std::size_t caption = m_valueHeaders.size() == 1 ? 0 : static_cast<std::size_t>(m_hoverColumnIndex);
    m_hintInfo.addRow(caption < m_valueHeaders.size() ? m_valueHeaders[caption] : std::string(), text);
}
