/*
 * Hands the visible part of the table to the panels that draw it. _paintContent has obtainSight
 * work out which columns and rows the scroll offsets show, with their edges and background
 * colours, and the later steps share that one Sight, so that the panels agree. initPanels then
 * sets the index range of each panel, and the fill methods add texts, grid lines, colours and
 * hints under absolute column and row indices. The layout must have set panel rectangles, text
 * properties, edges and shown widths before, because ranges and hints are measured against them.
 */
#include "chart/CqProviderUse.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableWidths.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>

using HeaderType = CqTableColumnHeaderInfoType;

namespace
{

constexpr int hintMargin = 16; // pixels beside a text that just fits
constexpr char missingText[] = "(N/A)";

} // namespace

/// What the offsets show.
struct CqTableChart::Sight
{
    // Both ranges include their last index, so loops over them run with <= and an empty table has
    // no valid range.
    CqTableEdges::Range columns;
    CqTableEdges::Range rows;
    std::vector<long long> columnEdges; ///< from the panel's left; one more than columns
    // From the panel's top, and likewise one more than rows, so that back() is the lower edge of
    // the last row.
    std::vector<long long> rowEdges;
    // One for each visible column, in the same order; look them up through indexOf, not by the
    // absolute column.
    std::vector<CqColor> columnColors;

    // Turns an absolute column into a position in the vectors. The column must not lie before
    // columns.first, since the subtraction is unsigned.
    std::size_t indexOf(std::uint64_t column) const
    {
        return static_cast<std::size_t>(column - columns.first);
    }
};

// Takes the offsets once and derives ranges and edges from them. With a left band of 100, columns
// of 80 and an offset of 90, the panel begins at 190 in table coordinates; column 1 starts at 180,
// so its edge becomes -10 and the next one 70. A first edge below zero is therefore normal: the
// column is partly scrolled out.
CqTableChart::Sight CqTableChart::obtainSight()
{
    Sight sight;
    const long long offsetX = getOffsetX(), offsetY = getOffsetY();
    sight.columns = m_columnEdges.visible(offsetX, m_topPanel->getRect().width);
    sight.rows = m_rowEdges.visible(offsetY, m_leftPanel->getRect().height);
    const long long left = m_columnEdges.start(0) + offsetX, top = m_rowEdges.start(0) + offsetY;
    // Runs one past the last visible column, because the start of the following column serves as
    // the right edge of the last.
    for (std::uint64_t column = sight.columns.first; column <= sight.columns.last + 1; ++column)
        sight.columnEdges.push_back(m_columnEdges.start(column) - left);
    for (std::uint64_t row = sight.rows.first; row <= sight.rows.last + 1; ++row)
        sight.rowEdges.push_back(m_rowEdges.start(row) - top);

    const CqProviderUse provider(this);
    for (std::uint64_t column = sight.columns.first; column <= sight.columns.last; ++column) {
        // Set anew for each column, so that a colour the host gave one column does not carry over
        // to the next.
        CqColor color = m_defaultColor; // what the host may start from
        const bool hasColor =
            provider && provider->obtainValueDataColor(this, {obtainColorSeriesIndex(column)}, color);
        // The host may have written to color and still answered false; the default is taken again
        // in that case, as it is without a provider.
        sight.columnColors.push_back(hasColor ? color : m_defaultColor);
    }
    return sight;
}

void CqTableChart::_paintContent()
{
    // The ranges and the index of the last value metric need at least one row, column and value,
    // so nothing below may run for an empty table.
    if (!isDrawable())
        return;
    const Sight sight = obtainSight();
    // Has to come before the fill methods, which add cells within the ranges set here.
    initPanels(sight);
    fillCorner(*m_leftTopPanel, obtainRowMetricDisplayName(0));
    fillCorner(*m_leftBottomPanel, m_totalColumnLabel);
    fillColumnHeaders(sight);
    if (m_rightTopPanel->getVisible())
        fillRowTotalHeaders();
    fillColumns(sight);
    fillRows(sight);
    if (m_rightPanel->getVisible())
        fillRowTotals();
    fillValues(sight);
    fillCaptions();
}

// Gives each panel the cells it will hold. Panels beside the values share their rows, panels above
// and below share their columns, and the row total panels have one column for each value metric
// instead.
void CqTableChart::initPanels(const Sight& sight)
{
    const auto [c0, c1] = sight.columns;
    const auto [r0, r1] = sight.rows;
    const std::uint64_t lastValue = obtainValueMetricSize() - 1;
    const std::uint64_t levels = obtainColumnLevelCount();
    m_leftTopPanel->initCell(0, 0, 0, 0);
    m_leftBottomPanel->initCell(0, 0, 0, 0);
    m_contentPanel->initCell(c0, c1, r0, r1);
    // fillRowHints adds no such hint for a row of the outermost dimension, so those of an earlier
    // pass must not stay.
    m_contentPanel->clearHintSubleftInfo();
    m_topPanel->init(levels, c0, c1, isColumnHeaderHasValueMetric());
    m_bottomPanel->initCell(c0, c1, 0, 0);
    m_leftPanel->initCell(0, 0, r0, r1);
    m_rightTopPanel->init(levels, 0, lastValue, isColumnHeaderHasValueMetric() && levels > 1);
    m_rightPanel->initCell(0, lastValue, r0, r1);
    m_rightBottomPanel->initCell(0, lastValue, 0, 0);
}

/// Whether a cell leaves no room for its text, so that a hint has to show it.
bool CqTableChart::_cellShouldShowHint(const std::string& text, const CqTextProperty& property,
                                       long long width)
{
    // Keeps hintMargin free: in a cell 100 pixels wide, a text of 90 gets a hint although it would
    // fit, as only 84 count.
    return m_ruler.isWider(text, property, width - hintMargin);
}

void CqTableChart::fillCorner(CqTablePanel& corner, const std::string& text)
{
    // The colour is set for a hidden corner too; only text and data type are left out.
    corner.addColumnBackgroundColor(0, m_defaultColor);
    if (!corner.getVisible())
        return;
    corner.addValueInfo(0, 0, text, cqTableNoNumber,
                        _cellShouldShowHint(text, corner.getTextProperty(), corner.getRect().width));
    corner.addColumnDataType(0, CqChartDataType::String);
}

// Headers above the columns

void CqTableChart::fillColumnHeaders(const Sight& sight)
{
    // Levels count from below: level 0 is the row next to the values, levels - 1 the outermost
    // dimension.
    const std::uint64_t levels = obtainColumnLevelCount();
    for (std::uint64_t level = 0; level < levels; ++level) {
        std::string before;
        for (std::uint64_t column = sight.columns.first; column <= sight.columns.last;) {
            // Taken from the outermost level whatever level is being filled, so a group begins at
            // the same column in all header rows.
            const std::string group = obtainColumnHeaderValueStr(column, levels - 1);
            const bool startsGroup = group != before;
            // Grid lines are added in the lowest row only; otherwise each further level would add
            // them again.
            if (level == 0) {
                const std::size_t i = sight.indexOf(column);
                if (i == 0)
                    m_topPanel->addGridLineXPosition(sight.columnEdges[0], startsGroup);
                m_topPanel->addGridLineXPosition(sight.columnEdges[i + 1], startsGroup);
            }
            fillColumnHeader(sight, column, level, startsGroup);
            before = group;
            // Jumps past the whole span, so that a header over several columns is added once. The
            // span may end beyond the last visible column, which ends the loop, or begin before
            // the first, which fillColumnHeader allows for.
            column = obtainHeaderSpan(column, level).second + 1;
        }
    }
}

// Adds the header cell that covers the column at this level, or nothing if the cell of a subtotal
// further up already covers the place.
void CqTableChart::fillColumnHeader(const Sight& sight, std::uint64_t column, std::uint64_t level,
                                    bool startsGroup)
{
    CqTableColumnHeaderInfo info;
    const bool isValueCaption = level == 0 && isColumnHeaderHasValueMetric();
    info.infoType = isValueCaption ? HeaderType::ValueHeader : HeaderType::Normal;
    info.levelFromBelow = level;
    const std::uint64_t fromAbove = obtainColumnLevelCount() - level; // rows down to this one
    const std::uint64_t subTotal =
        obtainSubTotalFromMetric(static_cast<std::uint64_t>(_obtainColumnIndex(column)));
    // With four levels and a subtotal from metric 1, level 3 is one row down and keeps its
    // ordinary header, as 1 > 1 fails. Level 2 is two rows down and makes the subtotal's cell;
    // level 1 is three rows down and returns without one. Level 0 still gets its own cell if it
    // holds value captions.
    if (isSubTotal(column) && fromAbove > subTotal) {
        info.infoType = isValueCaption ? HeaderType::SubTotalValueHeader : HeaderType::SubTotal;
        if (!isValueCaption) {
            // One cell spans all rows from the subtotal's own down.
            if (subTotal != fromAbove - 1)
                return;
            info.levelFromBelow = subTotal;
        }
    }
    const auto [first, last] = obtainHeaderSpan(column, level);
    info.displayString = obtainColumnHeaderDisplayString(column, level);
    info.contentColumnIndex = column;
    info.dataType = level == 0 ? obtainValueDataType(column, 0) : CqChartDataType::String;
    // Measured from the first visible column, as the span may begin before it. With columns of
    // 100, column 3 first in sight at edge -20, and a span from 2 to 4, this gives 200 - 300 - 20
    // = -120, and the width is 300.
    info.xPost = m_columnEdges.start(first) - m_columnEdges.start(sight.columns.first) + sight.columnEdges[0];
    info.width = m_columnEdges.end(last) - m_columnEdges.start(first);
    info.backgroundColor = sight.columnColors[sight.indexOf(column)];
    info.isGroupLeftMostCell = startsGroup;
    // Only the part inside the panel counts for the hint: a cell from -120 to 180 has 180 pixels
    // for its text, not 300.
    const long long left = std::max(info.xPost, 0LL);
    const long long right = std::min<long long>(info.xPost + info.width, m_topPanel->getRect().width);
    info.showHint = _cellShouldShowHint(info.displayString, m_topPanel->getTextProperty(), right - left);
    m_topPanel->addTableColumnInfo(std::move(info));
}

void CqTableChart::fillRowTotalHeaders()
{
    const auto add = [this](const std::string& text, HeaderType type, std::uint64_t column, int start,
                            int width) {
        m_rightTopPanel->addTableColumnInfo(
            {text, type, 0, column, CqChartDataType::Number, start, width, m_defaultColor, false,
             _cellShouldShowHint(text, m_rightTopPanel->getTextProperty(), width)});
    };
    // With a single header row, "Total" takes all of it.
    const bool showsValues = obtainValueMetricSize() > 1 && obtainColumnLevelCount() > 1;
    int start = 0;
    // Right edges that add up from the left: ends of 60 and 140 make one cell of 60 at 0 and one
    // of 80 at 60.
    const std::vector<int> ends = m_widths->rowTotalEnds();
    for (std::size_t i = 0; showsValues && i < ends.size(); ++i) {
        const int end = ends[i];
        add(obtainValueMetricDisplayName(i), HeaderType::SubTotalValueHeader, i, start, end - start);
        start = end;
    }
    // This cell starts at 0 and is as wide as the panel, across the captions of all values.
    add(m_totalRowLabel, HeaderType::SubTotal, 0, 0, m_rightTopPanel->getRect().width);
}

// Columns of values, and their totals

void CqTableChart::fillColumns(const Sight& sight)
{
    const std::uint64_t levels = obtainColumnLevelCount();
    std::string before;
    bool startsGroup = false;
    for (std::uint64_t column = sight.columns.first; column <= sight.columns.last; ++column) {
        const std::size_t i = sight.indexOf(column);
        const std::string group = obtainColumnHeaderValueStr(column, levels - 1);
        startsGroup = group != before;
        before = group;
        for (CqTablePanel* panel : {m_contentPanel, m_bottomPanel}) {
            // Left edges only; the right edge of the last column follows after the loop.
            panel->addGridLineXPosition(sight.columnEdges[i], startsGroup);
            panel->addIsSubTotal(column, isSubTotal(column));
        }
        fillColumnHints(column);
        fillDatabar(column);
        // Counts stand like the totals below them.
        const CqChartDataType type = obtainValueDataType(column, 0);
        // A count of texts is a number although the field holds strings, so the aggregate decides
        // before the field's own type.
        m_contentPanel->addColumnDataType(
            column, aggregateIsNumber(obtainValueAggregateType(column, 0)) ? CqChartDataType::Number : type);
        m_contentPanel->addColumnBackgroundColor(column, sight.columnColors[i]);
        m_bottomPanel->addValueInfo(
            column, 0, m_bottomPanel->getVisible() ? obtainColumnTotalDisplayString(column) : std::string(),
            cqTableNoNumber, true);
        m_bottomPanel->addColumnDataType(column, CqChartDataType::Number);
        // Outside a pivot table the total continues the colour of its column.
        m_bottomPanel->addColumnBackgroundColor(
            column, isPrivotTable() ? m_columnTotalBackgroundColor : sight.columnColors[i]);
    }
    for (CqTablePanel* panel : {m_contentPanel, m_bottomPanel})
        panel->addGridLineXPosition(sight.columnEdges.back(), startsGroup);
}

// Collects the header texts that describe a column when one of its values is pointed at, from the
// outermost dimension inwards.
void CqTableChart::fillColumnHints(std::uint64_t column)
{
    const std::uint64_t levels = obtainColumnLevelCount(), dimensions = obtainColumnMetricSize();
    m_contentPanel->addHintTopInfo(column, obtainColumnHeaderDisplayString(column, levels - 1));
    // A subtotal ends with the dimension whose values it adds up.
    const std::uint64_t last = isSubTotal(column)
        ? obtainSubTotalFromMetric(static_cast<std::uint64_t>(_obtainColumnIndex(column)))
        : dimensions - 1;
    // Dimension i stands at level levels - 1 - i. With three dimensions, 1 goes to the inner hints
    // and 2 to the subtop hint; a subtotal from metric 1 stops at 1 and makes that the subtop.
    // Without dimensions, last may wrap round, and i < dimensions alone keeps the loop from
    // running.
    for (std::uint64_t i = 1; i < dimensions && i <= last; ++i) {
        const std::string text = obtainColumnHeaderDisplayString(column, levels - 1 - i);
        if (i == last)
            m_contentPanel->addHintSubtopInfo(column, text, obtainColumnMetricDisplayName(i));
        else
            m_contentPanel->addHintInnerTopInfo(column, obtainColumnMetricDisplayName(i), text);
    }
    const bool hasSeveral = obtainValueMetricSize() > 1;
    m_contentPanel->addValueHeader(obtainValueMetricDisplayName(
        hasSeveral ? static_cast<std::uint64_t>(obtainValueMetricLevel(column, 0)) : 0));
}

void CqTableChart::fillDatabar(std::uint64_t column)
{
    if (!CqTableChartDataProvider::dataIsNumber(obtainValueDataType(column, 0),
                                                obtainValueAggregateType(column, 0)))
        return;
    const CqTableDatabarInfo* const info = getDatabarInfo(obtainValueChartFieldUUIDAtIndex(column, 0));
    if (!info || info->getStyle() == CqTableDatabarStyle::None)
        return;
    const auto value = static_cast<std::uint64_t>(obtainValueMetricLevel(column, 0));
    // Custom limits replace the smallest and largest value of the metric, so bars in columns of
    // the same metric share one scale by default.
    const bool isCustom = info->getCustomMinMaxValues();
    double left = isCustom ? info->getMinValue() : obtainValueMetricMinValue(value);
    double right = isCustom ? info->getMaxValue() : obtainValueMetricMaxValue(value);
    // Swapping the limits turns the bar round: a range from 0 to 100 is passed with 100 at the
    // left and 0 at the right.
    if (info->getStyle() == CqTableDatabarStyle::RightToLeft)
        std::swap(left, right);
    m_contentPanel->addColumnDatabarInfo(column, true, info->getShowBarOnly(), left, right,
                                         info->getPositiveBarColor(), info->getNegativeBarColor(),
                                         info->getAxisColor());
}

// Rows: their headers, and their totals

void CqTableChart::fillRows(const Sight& sight)
{
    bool headsGroup = false;
    for (std::uint64_t row = sight.rows.first; row <= sight.rows.last; ++row) {
        const bool isBase = isBaseRow(row), isTotal = isRowTotal(row);
        // A row that is neither a base row nor a total heads a group; the panels are told so by
        // the type ValueHeader.
        const HeaderType type = isBase ? HeaderType::Normal
            : isTotal                  ? HeaderType::SubTotal
                                       : HeaderType::ValueHeader;
        headsGroup = obtainRowMetricSize() > 1 && !isBase && !isTotal;
        for (CqTablePanel* panel : {m_leftPanel, m_contentPanel, m_rightPanel}) {
            panel->addGridLineYPosition(sight.rowEdges[static_cast<std::size_t>(row - sight.rows.first)],
                                        headsGroup);
            panel->addIsGroupRow(row, rowGroupIndex(row), type);
        }
        const std::string text = m_leftPanel->getVisible()
            ? obtainRowHeaderDisplayString(row, obtainRowMetricIndex(row))
            : std::string();
        // Measured against the shown width, which the layout may have made smaller than the
        // headers ask for.
        m_leftPanel->addValueInfo(
            0, row, text, cqTableNoNumber,
            _cellShouldShowHint(text, m_leftPanel->getTextProperty(), m_shownLeftWidth));
        fillRowHints(row, text);
        for (std::uint64_t i = 0; m_rightPanel->getVisible() && i < obtainValueMetricSize(); ++i)
            m_rightPanel->addValueInfo(i, row, obtainRowTotalDisplayString(row, i), cqTableNoNumber, true);
    }
    for (CqTablePanel* panel : {m_leftPanel, m_contentPanel, m_rightPanel})
        panel->addGridLineYPosition(sight.rowEdges.back(), headsGroup);
    m_leftPanel->addColumnBackgroundColor(0, m_defaultColor);
    // With several row dimensions, one column shows headers of all of them, so no single type fits
    // but String.
    m_leftPanel->addColumnDataType(
        0, obtainRowMetricSize() == 1 ? obtainRowMetricDataType(0) : CqChartDataType::String);
}

void CqTableChart::fillRowHints(std::uint64_t row, const std::string& text)
{
    // Like that of a column, a subtotal ends with the dimension whose values it adds up. Above it stands the
    // last row of its group.
    const bool addsUp = row > 0 && isRowTotal(row) && !isBaseRow(row);
    // A subtotal in row 7 with metric index 0 gets last = 1 and member = 6. No inner hint is
    // added, the subleft hint names dimension 1, and the left hint is the group header of row 6.
    const std::uint64_t last = obtainRowMetricIndex(row) + (addsUp ? 1 : 0);
    const std::uint64_t member = addsUp ? row - 1 : row;
    if (last == 0) {
        m_contentPanel->addHintLeftInfo(row, text);
        return;
    }
    for (std::uint64_t i = 1; i < last; ++i)
        m_contentPanel->addHintInnerLeftInfo(
            row, obtainRowMetricDisplayName(i),
            obtainRowHeaderDisplayString(obtainRowGroupHeaderIndex(member, i), i));
    m_contentPanel->addHintSubleftInfo(row, text,
                                       isBaseRow(row) ? std::string() : obtainRowMetricDisplayName(last));
    m_contentPanel->addHintLeftInfo(row, obtainRowGroupHeaderDisplayString(member, 0));
}

// Fills the row totals' columns and the corner below them together, so that both have the same
// grid lines, colours and widths. The texts of the totals themselves come from fillRows.
void CqTableChart::fillRowTotals()
{
    for (CqTablePanel* panel : {m_rightPanel, m_rightBottomPanel})
        panel->addGridLineXPosition(0, false);
    int start = 0;
    const std::vector<int> ends = m_widths->rowTotalEnds();
    for (std::size_t i = 0; i < ends.size(); ++i) {
        const int end = ends[i];
        for (CqTablePanel* panel : {m_rightPanel, m_rightBottomPanel}) {
            panel->addColumnDataType(i, CqChartDataType::Number);
            panel->addColumnBackgroundColor(i, m_rowTotalBackgroundColor);
            panel->addGridLineXPosition(end, false);
            panel->addIsSubTotal(i, true);
        }
        const std::string total = obtainTotalOfTotalDisplayString(i);
        m_rightBottomPanel->addValueInfo(
            i, 0, total, cqTableNoNumber,
            _cellShouldShowHint(total, m_rightBottomPanel->getTextProperty(), end - start));
        start = end;
    }
}

void CqTableChart::fillValues(const Sight& sight)
{
    for (std::uint64_t column = sight.columns.first; column <= sight.columns.last; ++column)
        for (std::uint64_t row = sight.rows.first; row <= sight.rows.last; ++row) {
            // An invalid value shows missingText, but its number is passed on all the same.
            const bool isValid = isValueDataValid(column, row, -1, false);
            m_contentPanel->addValueInfo(column, row,
                                         isValid ? obtainValueDisplayString(column, row) : missingText,
                                         obtainValueDataValueNum(column, row, -1, false), true);
        }
}

void CqTableChart::fillCaptions()
{
    m_contentPanel->setTopHeader(obtainColumnMetricDisplayName(0));
    m_contentPanel->setLeftHeader(obtainRowMetricDisplayName(0));
    const std::uint64_t columns = obtainColumnMetricSize(), rows = obtainRowMetricSize();
    // The innermost dimension gives the second caption; with a single dimension it would only
    // repeat the first, so it stays empty.
    m_contentPanel->setSubTopHeader(columns > 1 ? obtainColumnMetricDisplayName(columns - 1) : std::string());
    m_contentPanel->setSubleftHeader(rows > 1 ? obtainRowMetricDisplayName(rows - 1) : std::string());
    m_rightPanel->addValueHeader(m_totalRowLabel);
    m_bottomPanel->addValueHeader(m_totalColumnLabel);
}
