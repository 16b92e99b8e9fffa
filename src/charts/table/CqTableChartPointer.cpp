/*
 * Carries scrolling, the row highlight and column resizing between the pointer, the scroll view
 * and the panels. A new offset waits in the members until scrollToNewOffset hands it to the scroll
 * view, whose changes come back through virtualScrollViewContentOffsetChanged. For resizing, a
 * move or a press stores what findEdge gives in m_resizeEdge, and dragging turns the pointer's
 * place into a width for m_widths. A double click looks up its edge anew and fits that column to
 * its texts.
 */
#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableWidths.h"
#include "host/CqControl.h"
#include "host/CqRestingPointer.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

namespace
{

constexpr int edgeReach = 4; // pixels to each side

// As the host knows them.
constexpr int defaultCursor = 0;
constexpr int resizeCursor = 4;

bool isNear(long long edge, int x)
{
    // The reach counts on both sides, ends included: an edge at 100 answers to x from 96 to 104.
    return std::abs(edge - x) <= edgeReach;
}

} // namespace

// Scrolling

/// Where the table has become too small for it, an offset goes back to the start. What a new one finds there, only the
/// next layout knows.
long long CqTableChart::getOffsetX()
{
    const long long last = m_columnEdges.isEmpty() ? 0 : m_columnEdges.last();
    // An offset that still waits for its layout is left alone. Otherwise a table of 500 pixels in
    // a panel of 600 goes back to 0, and so does an offset of 700 when the last edge is at 500.
    if (!m_hasNewOffset && (last < m_contentPanel->getRect().width || m_offsetX > last))
        m_offsetX = 0;
    return m_offsetX;
}

long long CqTableChart::getOffsetY()
{
    const long long last = m_rowEdges.isEmpty() ? 0 : m_rowEdges.last();
    if (!m_hasNewOffset && (last < m_contentPanel->getRect().height || m_offsetY > last))
        m_offsetY = 0;
    return m_offsetY;
}

void CqTableChart::setOffsetX(long long offset)
{
    m_offsetX = offset;
    m_hasNewOffset = true;
    setRequireToVerifyLayout(true);
}

void CqTableChart::setOffsetY(long long offset)
{
    // One flag serves both directions, so scrollToNewOffset hands on the other offset too, with
    // its present value.
    m_offsetY = offset;
    m_hasNewOffset = true;
    setRequireToVerifyLayout(true);
}

void CqTableChart::scrollToNewOffset()
{
    if (!std::exchange(m_hasNewOffset, false))
        return;
    // Copied first: the layout and the setters may report a change, and
    // virtualScrollViewContentOffsetChanged writes both members.
    const long long x = m_offsetX, y = m_offsetY;
    m_scrollView->layout(); // an offset is bounded by what the bars know of the content
    m_scrollView->setContentOffsetX(x);
    m_scrollView->setContentOffsetY(y);
}

void CqTableChart::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent)
{
    const long long x = std::max(view->getContentOffsetX(), 0LL);
    const long long y = std::max(view->getContentOffsetY(), 0LL);
    // The getters may first put an offset back to 0, so the comparison is with the offset in
    // force, not with a stale one.
    if (getOffsetX() == x && getOffsetY() == y)
        return;
    m_offsetX = x;
    m_offsetY = y;
    _paintContent(); // the panels stay where they are
    cqRestingPointer.requireLook(*this);
}

bool CqTableChart::requireScrollBarVertical()
{
    return m_scrollView->hasVerticalScrollBar();
}

bool CqTableChart::requireScrollBarHorizontal()
{
    return m_scrollView->hasHorizontalScrollBar();
}

void CqTableChart::setScrollBarColor(CqColor color)
{
    m_scrollView->setScrollBarColor(color);
}

void CqTableChart::setScrollBarSliderColor(CqColor color)
{
    m_scrollView->setScrollBarSliderColor(color);
}

// The highlighted row

void CqTableChart::contentCellMouseOver(CqTablePanelType type, std::uint64_t row, bool mouseOver)
{
    if (type != CqTablePanelType::Left && type != CqTablePanelType::Content
        && type != CqTablePanelType::Right)
        return;
    for (CqTablePanel* panel : {m_leftPanel, m_rightPanel, m_contentPanel}) {
        const bool wasOver = panel->getMouseOver();
        const std::uint64_t before = panel->getMouseOverIndex();
        // setMouseOver runs before the test for visibility, so a hidden panel keeps up with the
        // row though nothing of it is drawn.
        if (!panel->setMouseOver(mouseOver, row) || !panel->getVisible())
            continue; // one that comes later has the mark, too
        // Going from row 3 to row 5 marks both for drawing; leaving marks row 3 alone.
        if (wasOver)
            panel->addDirtyRect(panel->obtainRowRect(before));
        if (mouseOver)
            panel->addDirtyRect(panel->obtainRowRect(row));
    }
}

// The edges of columns

bool CqTableChart::isOnTable(CqPoint point)
{
    return m_scrollView->getVisible()
        && m_backgroundPanel->ptInRect(translatePointToChild(point, m_backgroundPanel));
}

CqTableChart::Edge CqTableChart::findEdge(CqPoint point)
{
    // The first match wins: row headers, then row totals, then columns. The point is translated
    // for each panel because edges count from the panel's own left side.
    const auto xIn = [&](CqTablePanel* panel) { return translatePointToChild(point, panel).x; };
    if (m_leftTopPanel->getVisible() && isNear(m_leftTopPanel->getRect().width, xIn(m_leftTopPanel)))
        return {m_leftTopPanel, 0};
    if (m_rightTopPanel->getVisible()) {
        const int x = xIn(m_rightTopPanel);
        // These add up: widths of 100 and 150 give the ends 100 and 250, so x = 248 finds index 1.
        const std::vector<int> ends = m_widths->rowTotalEnds();
        const auto edge = std::ranges::find_if(ends, [x](int end) { return isNear(end, x); });
        if (edge != ends.end())
            return {m_rightTopPanel, static_cast<std::uint64_t>(edge - ends.begin())};
    }
    const int x = xIn(m_topPanel);
    if (m_topPanel->getVisible() && x <= m_topPanel->getRect().width + edgeReach)
        for (std::uint64_t i = 1; i < m_topPanel->getGridLineXPositionCount(); ++i)
            if (isNear(m_topPanel->getGridLineXPositionAtIndex(i), x)) {
                const std::uint64_t column = m_topPanel->getXIndexStart() + i - 1;
                return {m_topPanel, column, m_widths->nameOf(column)};
            }
    return {};
}

/// The host changes the cursor, and is told only when it is another one.
void CqTableChart::setCursor(int cursor, const CqEvent& event)
{
    // Without a control nothing is stored, so m_cursor stays what the host was last told.
    if (event.control && std::exchange(m_cursor, cursor) != cursor)
        event.control->notifyCursorChange(cursor);
}

bool CqTableChart::reponderMouseMove(CqEvent event, bool&)
{
    const bool isOver = isOnTable(event.getMousePoint());
    m_resizeEdge = isOver ? findEdge(event.getMousePoint()) : Edge();
    setCursor(m_resizeEdge.panel ? resizeCursor : defaultCursor, event);
    return !isOver;
}

/// What is under the pointer now counts: data may have come since its last move, and come before its next one.
bool CqTableChart::customMouseDown(CqEvent event, bool& route)
{
    m_resizeEdge = isOnTable(event.getMousePoint()) ? findEdge(event.getMousePoint()) : Edge();
    // Taken at the press, before dragging can move the column. A move over the edge stores none.
    if (m_resizeEdge.panel)
        m_resizeEdge.columnStart = startOf(m_resizeEdge);
    return CqChart::customMouseDown(event, route);
}

bool CqTableChart::customMouseLeave(CqEvent event, bool& route)
{
    // The base handler may end the life of this table, and setCursor reads and writes a member.
    const CqAlive<CqTableChart> self = this;
    contentCellMouseOver(CqTablePanelType::Content, 0, false);
    const bool result = CqChart::customMouseLeave(event, route);
    if (self)
        setCursor(defaultCursor, event);
    return result;
}

bool CqTableChart::reponderMouseDragging(CqEvent event, bool&)
{
    if (!m_resizeEdge.panel || !event.containsEventKey(CqEventKey::LeftButton))
        return true;
    invalidate();
    // An edge whose panel was hidden during the drag changes no width, but the event still counts
    // as handled.
    if (m_resizeEdge.panel->getVisible())
        dragEdge(event.getMousePoint());
    setRequireToVerifyLayout(true);
    return false;
}

int CqTableChart::startOf(const Edge& edge) const
{
    const int panelStart = edge.panel->getRect().x;
    if (edge.panel == m_topPanel)
        return panelStart
            + static_cast<int>(
                   m_topPanel->getGridLineXPositionAtIndex(edge.column - m_topPanel->getXIndexStart()));
    // A total starts where the one before it ends: with ends of 100 and 250, index 1 starts 100
    // pixels into the panel. The row headers have index 0 and start with their panel.
    const std::vector<int> ends = m_widths->rowTotalEnds();
    const bool isFirst = edge.column == 0 || edge.column > ends.size();
    return panelStart + (isFirst ? 0 : ends[edge.column - 1]);
}

/// Counted from where the column began: it may move away under the pointer, such as the totals of a table
/// that is wider than its view.
void CqTableChart::dragEdge(CqPoint point)
{
    if (m_resizeEdge.panel == m_topPanel) {
        // The index may have changed since the press if data came, so the column is found again by
        // its name.
        const std::optional<std::uint64_t> column = m_widths->findColumn(m_resizeEdge.name);
        if (!column) { // the data have closed it meanwhile
            m_resizeEdge = {};
            return;
        }
        m_resizeEdge.column = *column;
    }
    if (!m_resizeEdge.columnStart)
        m_resizeEdge.columnStart = startOf(m_resizeEdge);
    const int x = translatePointToChild(point, m_backgroundPanel).x;
    // A column that starts at 120 gets a width of 180 when the pointer is at 300.
    const int width = x - *m_resizeEdge.columnStart;
    if (m_resizeEdge.panel == m_leftTopPanel)
        m_widths->dragRowHeaders(width);
    else if (m_resizeEdge.panel == m_rightTopPanel)
        m_widths->dragRowTotal(m_resizeEdge.column, width, m_roomForRowTotals); // more of them would hide
    else
        m_widths->dragColumn(m_resizeEdge.column, width);
}

bool CqTableChart::reponderMouseDoubleClick(CqEvent event, bool&)
{
    const Edge edge = isOnTable(event.getMousePoint()) ? findEdge(event.getMousePoint()) : Edge();
    if (!edge.panel)
        return true;
    autoResizeColumn(edge.panel->getPanelType(), edge.column);
    return false;
}
