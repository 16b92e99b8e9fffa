/*
 * Shows a symbol and a name for each chart entry, in a row or a column that scrolls when it
 * doesn't fit, using pooled cells for just the entries in view. Measuring comes first:
 * `calculateCellWidth` asks the delegate for the labels and caches widths, running sums and the
 * tallest label, which the geometry of rows and columns then reads. `customLayout` sizes the
 * scroll view and its content from them. The scroll view reports back through
 * `virtualScrollViewContentOffsetChanged`, which finds the entries in view, hands them to cells
 * and fills these from the delegate. `m_dataUpdated` decides whether the cached sizes are taken
 * again.
 */
#include "widgets/CqLegend.h"

#include "foundation/CqChartColors.h"
#include "foundation/CqChartFont.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "render/CqLetterWidths.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLegendCell.h"
#include "widgets/CqLegendDelegate.h"
#include "widgets/CqLineInView.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqSymbol.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace
{

// Pixels.
constexpr int edgeMargin = 1;      // before the first and after the last cell
constexpr int leastRowSpacing = 3; // between the cells of a column that move together

/// Shrinks a side of the view to a content that is shorter, and moves it to its place.
void fitSide(int& start, int& length, double content, CqPosition align, CqPosition atEnd)
{
    // With a length of 100 and a content of 60, room is 40: the centre moves the start by 20, the
    // end by 40, and the length becomes 60.
    const double room = length - content;
    // A content that fills the side or exceeds it leaves the view at full length, so that it can
    // scroll. Written as a negation, the test also returns for NaN.
    if (!(room > 0.0))
        return;
    if (align == CqPosition::Center)
        start += cqFloorToInt(room * 0.5);
    else if (align == atEnd)
        start += cqFloorToInt(room);
    length = cqFloorToInt(content);
}

} // namespace

// `m_contentView` is read from `m_scrollView`, which works because the header declares the scroll
// view first. Members are initialized in the order of their declaration, so these two must not be
// swapped there.
CqLegend::CqLegend() : m_scrollView(new CqVirtualScrollView), m_contentView(m_scrollView->getContentView())
{
    m_textProperty.font = {cqChartFontName, 13};
    m_textProperty.textOption = CqTextOption::SingleLineEllipsis;
    m_textProperty.color = cqCaptionColor;

    m_scrollView->setAlign(CqAlign::Client);
    m_scrollView->setDelegate(this);
    m_scrollView->setAutoJumpOut(true); // at its end, the wheel is the chart's again
    addChild(m_scrollView);
    parts().fixed(m_scrollView).pool(m_cells, "m_legendCell", m_contentView).wired([this] {
        for (CqLegendCell* cell : m_cells)
            cell->setLegend(this);
    });
}

// Text.

const CqFields<CqLegend>& CqLegend::fields()
{
    // Built once, at the first call, and shared by all legends, since it holds pointers to members
    // and no values. Writing and reading use this same table.
    static const CqFields<CqLegend> rows{
        {"m_legendCell", &CqLegend::m_cells},
        {"m_colorSeries", &CqLegend::m_colorSeries},
        {"m_textProperty", &CqLegend::m_textProperty},
        {"m_arrangement", &CqLegend::m_arrangement},
        {"m_horizontalAlign", &CqLegend::m_horizontalAlign},
        {"m_verticalAlign", &CqLegend::m_verticalAlign},
        {"m_columnSpacing", &CqLegend::m_columnSpacing},
        {"m_rowSpacing", &CqLegend::m_rowSpacing},
        {"m_symbolLength", &CqLegend::m_symbolLength},
        {"m_symbolStyle", &CqLegend::m_symbolStyle},
        {"m_labelIndent", &CqLegend::m_labelIndent},
        {"m_showHint", &CqLegend::m_showHint},
        {"m_othersColor", &CqLegend::m_othersColor},
        {"m_containOthers", &CqLegend::m_containOthers},
    };
    return rows;
}

void CqLegend::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLegend::customSerializeTypeID()
{
    return "CqLegend";
}

bool CqLegend::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // `&=` doesn't short-circuit as `&&` would: the legend's own fields are read even when the
    // base has reported an incomplete read.
    isComplete &= fields().deserialize(*this, *this);
    m_dataUpdated = true; // font and lengths may be others
    markLayout();
    return isComplete;
}

// Entries.

void CqLegend::setDelegate(CqLegendDelegate* delegate)
{
    m_delegate = delegate;
}

// The delegate may have gained or lost entries since the last measuring. The smaller number keeps
// every index valid for both: with 5 measured widths, 8 entries give 5, and 3 entries give 3.
std::size_t CqLegend::obtainCount()
{
    CqLegendDelegate* const delegate = getDelegate();
    return delegate ? std::min(delegate->obtainLegendCellSize(), m_cellWidths.size()) : 0;
}

CqColor CqLegend::obtainLegendCellColor(std::size_t index)
{
    CqLegendDelegate* const delegate = getDelegate();
    const std::size_t count = delegate ? delegate->obtainLegendCellSize() : 0;
    // Comparing `index + 1` with the count, not `index` with `count - 1`, avoids an unsigned wrap
    // when there are no entries.
    if (m_containOthers && index + 1 == count)
        return m_othersColor;
    // A cell may still show an entry that is gone: it repaints before the next layout.
    CqColor color{0, 0, 0, 0.0};
    // The index test has to stay in front: without a delegate the count is 0, so it also keeps the
    // null pointer from being used. A delegate that returns false leaves the choice to the series.
    if (index < count && delegate->obtainLegendSymbolColor(index, color))
        return color;
    // With 3 colours, entry 4 gets colour 1. The test for an empty series prevents a division by
    // zero.
    return m_colorSeries.empty() ? CqColor{0, 0, 0, 0.0} : m_colorSeries[index % m_colorSeries.size()];
}

// Measuring.

void CqLegend::calculateCellWidth()
{
    CqLegendDelegate* const delegate = getDelegate();
    if (!delegate)
        m_widestCellWidth = 0.0;
    // Without a delegate, `||` stops before the exchange, so the flag stays set and a delegate
    // that comes later is still measured. Otherwise the flag is cleared in the same step, so
    // callers may call this freely: only the first call after a change pays for measuring every
    // label.
    if (!delegate || !std::exchange(m_dataUpdated, false))
        return;
    m_textHeight = measureTextHeight();
    m_cellHeight = std::max(m_textHeight, m_symbolLength);
    m_widestCellWidth = 0.0;
    m_tallestLabel = 0.0;
    m_cellWidths.clear();
    m_cellWidthsBefore.clear();
    const std::size_t count = delegate->obtainLegendCellSize();
    for (std::size_t i = 0; i < count; ++i) {
        const CqDoubleSize text =
            cqSharedLayoutHelper().getTextSize(delegate->obtainLegendLabel(i), m_textProperty);
        m_tallestLabel = std::max(m_tallestLabel, text.height);
        // The cap holds for the whole cell, not for its text: with indent 6, symbol 14 and a cap
        // of 200, a text of 250 gets 180.
        addCellWidth(std::min(m_labelIndent + m_symbolLength + text.width, m_maxCellWidth));
    }
}

double CqLegend::measureTextHeight() const
{
    return cqLineHeight(m_textProperty);
}

void CqLegend::addCellWidth(double width)
{
    // Has to run before the new width is pushed, since `back()` must still be that of the previous
    // entry. Widths of 50, 70 and 30 give sums of 0, 50 and 120, so the start of an entry is found
    // without adding up those before it.
    m_cellWidthsBefore.push_back(m_cellWidths.empty() ? 0.0
                                                      : m_cellWidthsBefore.back() + m_cellWidths.back());
    m_cellWidths.push_back(width);
    m_widestCellWidth = std::max(m_widestCellWidth, width);
}

// A label of 22 in a cell of 17 stands out by 2.5 on either side, rounded up to 3. With several
// lines the height comes from the lines, not from marks, so it doesn't count here.
int CqLegend::obtainOverhang() const
{
    const bool hasLines = m_textProperty.textOption == CqTextOption::MultiLine
        || m_textProperty.textOption == CqTextOption::MultiLineWordWrap;
    return hasLines ? 0 : std::max(cqCeilToInt((m_tallestLabel - m_cellHeight) * 0.5), 0);
}

// The scroll bar is counted whether it is needed or not, so the width that is asked for doesn't
// depend on the height that the legend gets.
double CqLegend::obtainLegendWidth()
{
    calculateCellWidth();
    const CqPadding padding = getPadding();
    return padding.left + padding.right + m_scrollView->getScrollBarWidth() + m_widestCellWidth
        + 2 * edgeMargin;
}

// Takes the line height straight from the font, so it needs neither a delegate nor measured
// labels.
double CqLegend::obtainLegendHeight()
{
    return std::max(measureTextHeight(), m_symbolLength) + m_rowSpacing + m_scrollView->getScrollBarWidth();
}

void CqLegend::placeBelow(CqRect place, int gap)
{
    // `obtainOverhang` reads the tallest label and the cell height, which have to be current.
    calculateCellWidth();
    const int line = cqCeilToInt(std::max(measureTextHeight(), m_symbolLength)) + 2 * obtainOverhang();
    CqPadding padding;
    // With a line of 20 and a gap of 10, a height of 40 keeps the gap, 25 leaves 5 of it, and 15
    // leaves none and then gets no height. `gap` must not be negative, as `std::clamp` needs
    // ordered bounds.
    padding.top = std::clamp(place.height - line, 0, gap);
    place.height = place.height < line ? 0 : place.height;
    setPadding(padding);
    setRect(place);
}

// Layout. The view lies over the entries where they fit, and scrolls them where they don't.

void CqLegend::customLayout()
{
    // Comes before the early return, so the scroll view is laid out again also when the delegate
    // is gone.
    m_scrollView->setRequireToVerifyLayout(true); // it has the cells placed
    if (!getDelegate())
        return;
    calculateCellWidth();
    CqRect place = getContentRect();
    if (m_arrangement == CqArrangement::Horizontal) {
        const double width = obtainRowWidth();
        fitSide(place.x, place.width, width, m_horizontalAlign, CqPosition::Right);
        // Rounded down just as in `fitSide`: a row that is shorter than the legend gets a content
        // exactly as wide as its view, with nothing left to scroll.
        m_scrollView->setContentWidth(cqFloorToInt64(width));
        m_scrollView->setContentHeight(place.height);
    } else {
        const long long height = obtainColumnHeight();
        fitSide(place.y, place.height, static_cast<double>(height), m_verticalAlign, CqPosition::Bottom);
        m_scrollView->setContentWidth(place.width);
        m_scrollView->setContentHeight(height);
    }
    m_scrollView->setRect(place);
    invalidate();
}

void CqLegend::virtualScrollViewContentOffsetChanged(CqVirtualScrollView*, CqEvent)
{
    // Zero means that nothing has been measured, or that there was nothing to measure. Otherwise
    // the cached widths stay in use until the next layout, even if the entries have changed since;
    // `obtainCount` keeps the indices within them.
    if (m_widestCellWidth == 0.0)
        calculateCellWidth();
    const bool isRow = m_arrangement == CqArrangement::Horizontal;
    showCells(isRow ? obtainInRow() : obtainInColumn());
    for (CqLegendCell* cell : m_cells)
        if (cell->getVisible())
            fillCell(*cell,
                     isRow ? obtainPlaceInRow(cell->getIndex()) : obtainPlaceInColumn(cell->getIndex()));
}

bool CqLegend::shouldClipInScrollArea(CqVirtualScrollView*, CqObject* object)
{
    return dynamic_cast<CqLegendCell*>(object);
}

// A row. Its cells have different widths, and their places count from the start of the content.

double CqLegend::obtainStart(std::size_t index) const
{
    // Without overlaps, or cells without end would be in view.
    return edgeMargin + m_cellWidthsBefore[index]
        + static_cast<double>(index) * std::max(0.0, m_columnSpacing);
}

// With widths of 50 and 70 and a spacing of 20, entry 1 starts at 1 + 50 + 20 = 71 and ends at
// 141.
double CqLegend::obtainEnd(std::size_t index) const
{
    return obtainStart(index) + m_cellWidths[index];
}

// No spacing follows the last cell, so the row of that example is 142 wide. An empty row has just
// its two margins.
double CqLegend::obtainRowWidth()
{
    calculateCellWidth();
    const std::size_t count = obtainCount();
    return (count == 0 ? edgeMargin : obtainEnd(count - 1)) + edgeMargin;
}

// Two binary searches, which rely on starts and ends that never decrease from one entry to the
// next. The second begins where the first ended, so the range can't be reversed. It is half open,
// and a cell that would show one pixel or less at the right edge is left out.
CqEqualRows::Range CqLegend::obtainInRow()
{
    const auto start = static_cast<double>(m_scrollView->getContentOffsetX());
    const double end = start + getContentRect().width;
    const auto all = std::views::iota(0, cqClampToInt(obtainRows().count));
    const auto isBefore = [&](int i) { return obtainEnd(i) <= start; };
    const auto isBeforeEnd = [&](int i) { return obtainStart(i) + 1.0 < end; };
    const auto first = std::ranges::partition_point(all, isBefore);
    const auto behind = std::ranges::partition_point(first, all.end(), isBeforeEnd);
    return {first - all.begin(), behind - all.begin()};
}

int CqLegend::obtainLeastRowHeight(int width)
{
    const CqPadding padding = getPadding();
    const int room = width - padding.left - padding.right;
    // `obtainRowWidth` also measures if needed, so this has to come before the cached heights are
    // read below.
    const int bar = obtainRowWidth() > room ? m_scrollView->getScrollBarWidth() : 0;
    return padding.top + cqCeilToInt(std::max(m_cellHeight, m_tallestLabel)) + bar + padding.bottom;
}

/// A low legend takes the room for its words from that above them.
int CqLegend::obtainRowTop()
{
    const CqRect place = getRect();
    const int room = place.height - obtainLeastRowHeight(place.width);
    // With a spacing of 13 and 8 pixels to spare, the row starts at 8. The overhang is added
    // because the least height already has room for the tallest words, while the cell itself
    // begins below their top.
    return std::min(cqFloorToInt(m_rowSpacing), std::max(room, 0) + obtainOverhang());
}

CqRect CqLegend::obtainPlaceInRow(std::size_t index)
{
    const auto offset = static_cast<double>(m_scrollView->getContentOffsetX());
    return {cqFloorToInt(obtainStart(index) - offset), obtainRowTop(), cqFloorToInt(m_cellWidths[index]),
            cqFloorToInt(m_cellHeight)};
}

/// Where the view would cut letters of a name, that ends at its edge, or begins there: so it is shortened.
CqRect CqLegend::obtainNameInRow(CqRect cell, CqRect name, const std::string& text)
{
    // Turns the view into coordinates of the cell. For a view from 0 to 300 and a cell at 250, it
    // reaches from -250 to 50; a name from 20 to 100 is then cut to a width of 30.
    const CqRect view = m_scrollView->obtainClipRect();
    const int start = view.x - cell.x, end = cqMaxX(view) - cell.x;
    const auto isWhole = [=](CqRect place) { return place.x >= start && cqMaxX(place) <= end; };
    if (isWhole(name) || m_textProperty.textOption != CqTextOption::SingleLineEllipsis)
        return name;
    // The rectangle of a name can reach over the edge while its letters don't. Then it stays as it
    // is, and no ellipsis appears without need.
    const CqRect ink = cqInkOf(text, m_textProperty);
    if (ink.width <= name.width && isWhole(cqOffsetRect(ink, name.x, name.y)))
        return name;
    const int left = std::max(name.x, start);
    // The width is negative where the name lies wholly outside of the view. `hasRoomForName`
    // refuses that, and the label is hidden.
    return {left, name.y, std::min(cqMaxX(name), end) - left, name.height};
}

// A column. Its cells have one height.

int CqLegend::obtainUsualRowHeight() const
{
    return cqFloorToInt(m_rowSpacing + m_cellHeight);
}

/// They move together only where all show by that, and none covers another one: labels may have several lines. A column
/// that scrolls is easier to read with its usual gaps.
CqEqualRows CqLegend::obtainRows()
{
    CqEqualRows rows{.count = static_cast<long long>(obtainCount()),
                     .height = obtainUsualRowHeight(),
                     .margin = edgeMargin + obtainOverhang()};
    // A single entry has no gaps to shrink, and would make the division below one by zero. For
    // wrapped text the measuring is given no width to wrap at, so the tallest label says nothing
    // reliable about the rows.
    if (rows.count < 2 || m_textProperty.textOption == CqTextOption::MultiLineWordWrap)
        return rows;
    // The last top that still leaves its cell whole. With a height of 200, margins of 1, cells of
    // 17 and 10 entries, it is 181, and 181 / 9 gives rows of 20. That is just enough for 17 plus
    // the least spacing of 3.
    const int lastTop = getContentRect().height - 2 * rows.margin - cqFloorToInt(m_cellHeight);
    const long long fitting = lastTop / (rows.count - 1);
    // The minimum keeps a tall legend from spreading its rows beyond their usual height. If the
    // test fails, that height stays and the column scrolls.
    if (fitting >= cqCeilToInt(std::max(m_cellHeight, m_tallestLabel)) + leastRowSpacing)
        rows.height = std::min(rows.height, cqClampToInt(fitting));
    return rows;
}

bool CqLegend::isColumnDense()
{
    // `obtainRows` doesn't measure by itself, so stale sizes have to be renewed here.
    calculateCellWidth();
    return obtainRows().height < obtainUsualRowHeight();
}

long long CqLegend::obtainColumnHeight()
{
    const CqEqualRows rows = obtainRows();
    // The last row needs no gap below it. For 10 rows of 20 with cells of 17, the height is 200 +
    // 2 - 3 = 199. An empty column has just its margins.
    const int lastGap = rows.count > 0 ? rows.height - cqFloorToInt(m_cellHeight) : 0;
    return rows.count * rows.height + 2 * rows.margin - lastGap;
}

CqEqualRows::Range CqLegend::obtainInColumn()
{
    return obtainRows().obtainInView(m_scrollView->getContentOffsetY(), getContentRect().height);
}

int CqLegend::obtainColumnRoom()
{
    // Room for the scroll bar is kept free even when none shows. The lower bound of 0 also gives
    // `std::clamp` in `obtainPlaceInColumn` a valid range.
    return std::max(getContentRect().width - 2 * edgeMargin - m_scrollView->getScrollBarWidth(), 0);
}

CqRect CqLegend::obtainPlaceInColumn(std::size_t index)
{
    const int top = obtainRows().obtainTop(static_cast<long long>(index), m_scrollView->getContentOffsetY());
    return {edgeMargin, top, std::clamp(cqFloorToInt(m_cellWidths[index]), 0, obtainColumnRoom()),
            cqFloorToInt(m_cellHeight)};
}

// Both.

std::size_t CqLegend::obtainWholeCount(CqArrangement arrangement)
{
    calculateCellWidth();
    const CqRect content = getContentRect();
    const CqEqualRows rows = obtainRows();
    const bool isRow = arrangement == CqArrangement::Horizontal;
    const int rowTop = obtainRowTop();
    // Judges as if nothing were scrolled, and for the arrangement asked about, which may differ
    // from the current one. In a column, an entry that would be narrowed to the room doesn't count
    // as whole.
    const auto isWhole = [&](int i) {
        const int top = isRow ? rowTop : rows.obtainTop(i, 0);
        const double end = isRow ? obtainEnd(i) + edgeMargin : cqFloorToInt(m_cellWidths[i]);
        return top + m_cellHeight <= content.height && end <= (isRow ? content.width : obtainColumnRoom());
    };
    // Checks every entry and doesn't stop at the first miss: in a column, a name that is too wide
    // may be followed by ones that fit.
    return std::ranges::count_if(std::views::iota(0, cqClampToInt(rows.count)), isWhole);
}

// Cells.

void CqLegend::showCells(CqEqualRows::Range entries)
{
    // The tooltip of an entry goes when that is no longer under the pointer.
    for (std::size_t i = 0; i < m_cells.size(); ++i)
        if (m_cells[i]->isPointedAt() && (i >= entries.size() || m_cells[i]->getIndex() != entries.first + i))
            m_cells[i]->setOwnHintHidden();
    // The loop below indexes the pool up to the size of the range, so the pool is adjusted first.
    // The tooltips are checked earlier still, while the cells have their old indices: cell `i`
    // always takes entry `first + i`, so scrolling gives it another entry.
    cqShowPooledNodes(m_cells, entries.size(), *m_contentView);
    for (std::size_t i = 0; i < entries.size(); ++i)
        m_cells[i]->setIndex(entries.first + i);
}

// Uses the delegate unchecked. That relies on `obtainCount` being 0 without one, which leaves no
// entries to show.
void CqLegend::fillCell(CqLegendCell& cell, CqRect place)
{
    const std::size_t index = cell.getIndex();
    cell.setLegend(this);
    cell.setLabelIndent(m_labelIndent);
    cell.setShowOwnHint(m_showHint);
    cell.setRect(place);

    CqSymbol& symbol = *cell.getSymbol();
    const int side = cqFloorToInt(m_symbolLength);
    symbol.setSymbolStyle(getDelegate()->obtainLegendSymbolStyle(index));
    symbol.setColor(obtainLegendCellColor(index));
    symbol.setShowBorder(false);
    // Centred in the cell: a symbol of 14 in a height of 17 is placed at 2, as 1.5 is rounded up.
    symbol.setRect({0, cqCeilToInt((place.height - m_symbolLength) * 0.5), side, side});

    CqLabel& label = *cell.getLabel();
    label.setText(getDelegate()->obtainLegendLabel(index));
    label.setTextProperty(m_textProperty);
    label.setGround({}, cqCaptionColor);
    // Reads the text back from the label, so it follows `setText`. The symbol's visibility below
    // depends in turn on what is decided here.
    placeName(label, place);
    // At the end of a row, a symbol without a name explains nothing.
    symbol.setVisible(m_arrangement != CqArrangement::Horizontal || label.getVisible());
}

void CqLegend::placeName(CqLabel& label, CqRect cell)
{
    const int left = cqFloorToInt(m_symbolLength + m_labelIndent);
    CqRect name(left, cqFloorToInt((m_cellHeight - m_textHeight) * 0.5), cell.width - left,
                cqFloorToInt(m_textHeight));
    if (m_arrangement == CqArrangement::Horizontal)
        name = obtainNameInRow(cell, name, label.getText());
    label.setRect(name);
    // Uses the width after shortening, so a name that is cut at the edge of a row is hidden once
    // not even its first letter and the ellipsis fit.
    label.setVisible(hasRoomForName(name.width, label.getText()));
}

/// Only a column cuts lines: where its last entry begins, there is often no room for all of it.
bool CqLegend::isNameInView(CqLegendCell& cell)
{
    return m_arrangement == CqArrangement::Horizontal || cqIsLineInView(*cell.getLabel());
}

/// For the whole name, or its first letter and "...".
bool CqLegend::hasRoomForName(int width, const std::string& text) const
{
    const auto fits = [&](const std::string& shown) {
        return cqSharedLayoutHelper().getTextSize(shown, m_textProperty).width <= width;
    };
    // The second test is for short texts: a single narrow letter may fit where the same letter
    // with an ellipsis doesn't.
    return fits(std::string(CqLetterWidths::letterAt(text, 0)) + "…") || fits(text);
}

// Looks.

void CqLegend::setArrangement(CqArrangement arrangement)
{
    // Setting the same arrangement again costs no layout.
    if (std::exchange(m_arrangement, arrangement) != arrangement)
        markLayout();
}

void CqLegend::setHorizontalAlign(CqPosition align)
{
    m_horizontalAlign = align;
    markLayout();
}

void CqLegend::setVerticalAlign(CqPosition align)
{
    m_verticalAlign = align;
    markLayout();
}

void CqLegend::setColorSeries(CqColor color, int index)
{
    // Replaces a colour but never adds one, so the series has to be set as a whole before.
    if (index >= 0 && static_cast<std::size_t>(index) < m_colorSeries.size())
        m_colorSeries[index] = color;
}

void CqLegend::setScrollBarColor(CqColor color)
{
    // The scroll view gets this colour directly; the legend has no field for it, and its own table
    // doesn't list it.
    m_scrollView->setScrollBarColor(color);
}

void CqLegend::setScrollBarSliderColor(CqColor color)
{
    m_scrollView->setScrollBarSliderColor(color);
}
