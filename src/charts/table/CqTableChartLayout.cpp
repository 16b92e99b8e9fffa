/*
 * Shares the chart's rectangle between the regions of the table and places a panel on each.
 * _customLayout measures row heights and column widths, lets shareRoom settle which scroll bars,
 * headers and totals find room, sets visibility from the sizes that result, and only then places
 * the panels and has them filled. The steps hand on their results in members such as
 * m_shownLeftWidth, m_barBelow and m_columnEdges, so their order matters. autoResizeColumn stands
 * outside this pass: it has a column fitted and asks for a new layout.
 */
#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableWidths.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <numeric>

using Region = CqTablePanelType;

namespace
{

// Pixels.
constexpr int heightAroundText = 12;
// Columns that are narrower than this together need only their own width.
constexpr int leastValuesWidth = 100;
constexpr int leastHeadersWidth = 50; // the beginning of a name, beside totals

// Every row is as high as this sample needs, whatever its own text, so heights follow from the row
// count alone.
constexpr char rowHeightSample[] = "Wp";

} // namespace

// The pass

void CqTableChart::_customLayout(CqRect rect)
{
    registerRightClickMenu(this, Condition());
    m_scrollView->setVisible(isDrawable());
    if (!m_scrollView->getVisible())
        return;
    // Must precede shareRoom, which reads the heights and widths measured here.
    _calculateTableRect();
    shareRoom(rect);
    _setPanelVisible();
    _paintPanel(rect);
    // The offsets have to suit the new content size before _paintContent derives the visible range
    // from them.
    scrollToNewOffset();
    _paintContent();
    // Without room for its scroll bars, it would paint them beside the chart.
    m_scrollView->setVisible(std::min(rect.width, rect.height) >= m_scrollView->getScrollBarWidth());
}

bool CqTableChart::isDrawable() const
{
    return getRowCount() > 0 && hasValueData() && getColumnsCount() > 0 && getValueDataCount() > 0;
}

// A size of 0 means that a band is hidden, and a corner shows only if both bands that meet in it
// do. Runs before _paintPanel, which asks for the visibility of neighbours to choose edges.
void CqTableChart::_setPanelVisible()
{
    const bool hasLeft = m_shownLeftWidth > 0;
    const bool hasBottom = m_shownColumnTotalsHeight > 0;
    const bool hasRight = m_shownRowTotalsWidth > 0;
    m_topPanel->setVisible(true);
    m_leftPanel->setVisible(hasLeft);
    m_rightPanel->setVisible(hasRight);
    m_bottomPanel->setVisible(hasBottom);
    m_leftTopPanel->setVisible(hasLeft);
    m_leftBottomPanel->setVisible(hasLeft && hasBottom);
    m_rightTopPanel->setVisible(hasRight);
    m_rightBottomPanel->setVisible(hasRight && hasBottom);
    m_contentPanel->setVisible(true);
}

/// With as few scroll bars as will do: each takes room, and may make the other necessary.
void CqTableChart::shareRoom(CqRect rect)
{
    // Multiplied as long long, since many rows can exceed the range of int.
    const long long rows = static_cast<long long>(getRowCount()) * getCellHeight(rowHeightSample);
    const int barWidth = m_scrollView->getScrollBarWidth();
    // Tried in this order: no bar, one at the right, one below, both. The last always passes the
    // test, so the members hold a finished choice on return.
    constexpr std::pair<bool, bool> bars[] = {{false, false}, {false, true}, {true, false}, {true, true}};
    for (const auto& [isBelow, isAtRight] : bars) {
        m_barBelow = isBelow ? barWidth : 0;
        m_barAtRight = isAtRight ? barWidth : 0;
        const int width = rect.width - m_barAtRight, height = rect.height - m_barBelow;
        shareWidth(width);
        shareHeight(height);
        const bool fitsAcross = m_shownLeftWidth + columnsWidth() + m_shownRowTotalsWidth <= width;
        const bool fitsDown = m_topPanelHeight + rows + m_shownColumnTotalsHeight <= height;
        // A direction is settled if the table fits or has its bar. In 500 by 300 with bars of 10,
        // a table of 495 by 400 needs the bar at the right; that leaves 490 across, so the one
        // below becomes necessary too.
        if ((fitsAcross || isBelow) && (fitsDown || isAtRight))
            return;
    }
}

long long CqTableChart::columnsWidth() const
{
    const std::vector<int> widths = m_widths->columns();
    // The start value 0LL makes the sum 64 bits wide; a plain 0 would add up in int.
    return std::accumulate(widths.begin(), widths.end(), 0LL);
}

/// The values keep one row at least: before that, their totals hide.
void CqTableChart::shareHeight(int height)
{
    const bool hasTotals = m_showColumnTotal && hasColumnTotal();
    const int rowHeight = getCellHeight(rowHeightSample);
    // With rows of 30, a header of 60 and totals of 30, a height of 120 leaves just one row and
    // shows the totals, while 119 hides them.
    const bool hasRoom = height - m_topPanelHeight - m_bottomPanelHeight >= rowHeight;
    m_shownColumnTotalsHeight = hasTotals && hasRoom ? m_bottomPanelHeight : 0;
}

/// The values keep some of the width, and the widest figure can be scrolled into sight: first the row headers
/// give way, then the totals hide.
void CqTableChart::shareWidth(int width)
{
    const int leastValues = static_cast<int>(std::min<long long>(columnsWidth(), leastValuesWidth));
    const int values = std::max(leastValues, m_widths->widestFigure());
    const int headers = hasDimensionLeft() ? m_widths->rowHeaders() : 0;
    const int leastHeaders = std::min(headers, leastHeadersWidth);
    // Counts the headers at their least width, so they shrink before the totals have to go.
    m_roomForRowTotals = width - values - leastHeaders;
    const int rowTotals = showsRowTotals() ? m_widths->rowTotals() : 0;
    // Row totals show in full or not at all. For columns of 600, a widest figure of 120, headers
    // of 200 and totals of 150, a width of 400 leaves room for 230 and shows them; a width of 300
    // leaves 130 and hides them.
    m_shownRowTotalsWidth = rowTotals <= m_roomForRowTotals ? rowTotals : 0;
    const int rest = width - m_shownRowTotalsWidth;
    // In that example, 400 leaves a rest of 250 and headers of 130; at 300 the hidden totals free
    // their room, and the headers get 180. The second term keeps up to leastHeadersWidth for
    // headers beside a very wide figure, as long as leastValues remains, and the 0 catches a
    // negative rest.
    m_shownLeftWidth =
        std::max({std::min(headers, rest - values), std::min(leastHeaders, rest - leastValues), 0});
}

// Sizes

int CqTableChart::getCellHeight(const std::string& text)
{
    return m_ruler.height(text, getTextProperty()) + heightAroundText;
}

void CqTableChart::_calculateTableRect()
{
    const int rowHeight = getCellHeight(rowHeightSample);
    // One row for each header level: three levels with rows of 28 make 84.
    m_topPanelHeight = static_cast<int>(obtainColumnLevelCount()) * rowHeight;
    m_bottomPanelHeight = rowHeight;
    m_widths->update(m_preparation);
}

void CqTableChart::autoResizeColumn(Region type, std::uint64_t index)
{
    // Only the regions with headers above columns can be resized; for others, neither widths nor
    // layout change.
    if (type != Region::LeftTop && type != Region::Top && type != Region::RightTop)
        return;
    if (isDrawable())
        m_widths->update(m_preparation); // the data may be new
    m_widths->fit(type, index);
    setRequireToVerifyLayout(true);
}

// Placing the panels

void CqTableChart::_paintPanel(CqRect rect)
{
    const int left = m_shownLeftWidth, right = m_shownRowTotalsWidth;
    const int top = m_topPanelHeight, bottom = m_shownColumnTotalsHeight;
    // The bands at both sides are part of the edges, so last() is the extent of the whole table.
    m_columnEdges = CqTableEdges(left, m_widths->columns(), right);
    m_rowEdges = CqTableEdges(top, getRowCount(), getCellHeight(rowHeightSample), bottom);

    // The bands at the sides always show. What they leave may be less than nothing.
    const int viewWidth =
        static_cast<int>(std::min<long long>(m_columnEdges.last(), rect.width - m_barAtRight));
    // A table smaller than the chart keeps its own size, so the totals stand next to the last row
    // instead of at the chart's lower border.
    const int viewHeight = static_cast<int>(std::min<long long>(m_rowEdges.last(), rect.height - m_barBelow));
    const int contentWidth = viewWidth - left - right;
    const int contentHeight = viewHeight - top - bottom;

    // A bar lies beside the table, and the content reaches under it.
    m_columnEdges.addScrollBar(m_barAtRight);
    // Only after the view sizes are taken from last(), which must not include the bars; the
    // content sizes set below do need them.
    m_rowEdges.addScrollBar(m_barBelow);
    m_scrollView->setRect({rect.x, rect.y, viewWidth + m_barAtRight, viewHeight + m_barBelow});
    m_scrollView->setContentWidth(m_columnEdges.last());
    m_scrollView->setContentHeight(m_rowEdges.last());

    // With a left band of 100, a right one of 80 and a view of 490, the content gets 310 and the
    // right band starts at 410, wherever the columns are scrolled to.
    const int rightX = left + contentWidth, bottomY = top + contentHeight;
    paintTablePanel(m_backgroundPanel, Region::Background, {0, 0, viewWidth, viewHeight});
    paintTablePanel(m_leftTopPanel, Region::LeftTop, {0, 0, left, top});
    paintTablePanel(m_topPanel, Region::Top, {left, 0, contentWidth, top});
    paintTablePanel(m_rightTopPanel, Region::RightTop, {rightX, 0, right, top});
    paintTablePanel(m_leftPanel, Region::Left, {0, top, left, contentHeight});
    paintTablePanel(m_contentPanel, Region::Content, {left, top, contentWidth, contentHeight});
    paintTablePanel(m_rightPanel, Region::Right, {rightX, top, right, contentHeight});
    paintTablePanel(m_leftBottomPanel, Region::LeftBottom, {0, bottomY, left, bottom});
    paintTablePanel(m_bottomPanel, Region::Bottom, {left, bottomY, contentWidth, bottom});
    paintTablePanel(m_rightBottomPanel, Region::RightBottom, {rightX, bottomY, right, bottom});
}

// Sets place, edges, grid, colours and fonts of one panel. The fill methods measure texts with the
// fonts set here, so it has to run before them.
void CqTableChart::paintTablePanel(CqTablePanel* panel, Region type, CqRect rect)
{
    panel->setRect(rect);
    panel->setPanelType(type);

    // An edge of the table shows with both grids, one between two regions with its own.
    const bool both = m_showHorizontalGridLine && m_showVerticalGridLine;
    const auto between = [=](const CqObject* neighbour, bool grid) {
        // Beside a hidden neighbour, the panel's edge is an edge of the table itself.
        return const_cast<CqObject*>(neighbour)->getVisible() ? grid : both;
    };
    const bool isLeft = type == Region::LeftTop || type == Region::Left || type == Region::LeftBottom;
    const bool isRight = type == Region::RightTop || type == Region::Right || type == Region::RightBottom;
    const bool isTop = type == Region::LeftTop || type == Region::Top || type == Region::RightTop;
    const bool isBottom = type == Region::LeftBottom || type == Region::Bottom || type == Region::RightBottom;
    const bool isRegion = type != Region::Background;
    const bool isBetweenColumns = isRegion && !isLeft && !isRight;
    const bool isBetweenRows = isRegion && !isTop && !isBottom;
    // Borders between regions come from the middle bands alone: the top panel has no lower edge,
    // as the content's upper edge stands there, so no border is drawn twice. The background gets
    // no edges.
    panel->setShowTopEdge(isTop ? both : isBetweenRows && between(m_topPanel, m_showHorizontalGridLine));
    panel->setShowBottomEdge(isBottom ? both
                                      : isBetweenRows && between(m_bottomPanel, m_showHorizontalGridLine));
    panel->setShowLeftEdge(isLeft ? both : isBetweenColumns && between(m_leftPanel, m_showVerticalGridLine));
    panel->setShowRightEdge(isRight ? both
                                    : isBetweenColumns && between(m_rightPanel, m_showVerticalGridLine));

    panel->setShowVerticalGridLine(m_showVerticalGridLine);
    panel->setShowHorizontialGridLine(m_showHorizontalGridLine);
    panel->setPaintAsAlternateRowColor(m_showAlternateRowColors);
    panel->setBorderColor(m_cellBorderColor);
    panel->setGroupBorderColor(m_groupBorderColor);
    panel->setColumnSubTotalBackgroundColor(m_columnSubtotalBackgroundColor);
    panel->setRowSubTotalBackgroundColor(m_rowSubtotalBackgroundColor);

    const bool isRowTotal = type == Region::Right || type == Region::RightBottom;
    const auto setText = [this](CqTextProperty& property, CqColor color, bool isBold) {
        property.font.fontName = m_fontName;
        property.font.fontSize = m_fontSize;
        property.font.isBold = isBold;
        property.color = color;
    };
    // The corner below the row totals belongs to them, so it takes their colour and not that of
    // the column totals.
    setText(panel->getTextProperty(),
            isRowTotal                   ? m_totalRowColor
                : type == Region::Bottom ? m_totalColumnColor
                                         : m_fontColor,
            type != Region::Content);
    const CqColor total = type == Region::Bottom ? m_totalColumnColor : m_totalRowColor;
    const bool isTotal = isRowTotal || type == Region::Bottom;
    // In the total regions, subtotals keep the colour of the totals, so one band does not mix
    // colours.
    setText(panel->getRowSubtotalTextProperty(), isTotal ? total : m_rowSubtotalColor, true);
    setText(panel->getColumnSubtotalTextProperty(), isTotal ? total : m_columnSubtotalColor, true);
}
