/*
 * Draws a table region by region. paintRegion puts a region's rectangle into m_frame, which the
 * other methods measure against, and leaves out regions that the dirty rectangle doesn't touch.
 * Backgrounds, bars and texts are drawn at once, while grid lines, edges and zero lines are
 * gathered in lists. Cells spill a little onto their neighbours, so strokeLines has to come after
 * the last region to put the lines on top. Readable text colours are worked out once per pair of
 * text colour and background and kept for the rest of the picture.
 */
#include "charts/table/CqTablePainter.h"

#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableTextCache.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "render/CqPaintConfig.h"
#include "render/CqPainter.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Region = CqTablePanelType;
using Row = CqTableColumnHeaderInfoType;

namespace
{

constexpr double overlap = 2.0; ///< of neighbouring cells, whose edges lie between pixels
constexpr double barMargin = 2.0;
constexpr double lineWidth = 0.5;

bool isNumber(double value)
{
    // NaN fails this comparison, and so do both infinities and the largest double itself, which
    // therefore counts as no number either.
    return std::abs(value) < std::numeric_limits<double>::max();
}

/// Onto the grid of pixels, on which lines are sharp.
std::pair<double, double> alignSide(int start, int length)
{
    // A region at 0 begins half a pixel inside the picture and is one pixel shorter: 0 and 100
    // give 0.5 to 99.5. A region that starts at 100 gets 99.5 as its start, so the two share an
    // edge and their lines fall on each other.
    if (start == 0)
        return {0.5, length - 1.0};
    return {start - 0.5, static_cast<double>(length)};
}

CqDoubleRect alignRect(CqRect rect)
{
    const auto [x, width] = alignSide(rect.x, rect.width);
    const auto [y, height] = alignSide(rect.y, rect.height);
    return {x, y, width, height};
}

} // namespace

// Data bars

CqTableBarArea::CqTableBarArea(const CqTableColumnDataBarInfo& info, double left, double right)
    : left(left), right(right), zero((left + right) / 2.0)
{
    const double first = info.leftValue, last = info.rightValue;
    // May be true even when both ends are equal. The zero line then stays in the middle of the
    // column, and barOf gives no bar.
    hasAxis = isNumber(first) && isNumber(last) && room() > 0.0;
    if (!hasAxis || first == last)
        return;
    // When the range doesn't cross 0, the zero line stands at the side of the end nearest to 0.
    // With 10 on the left and 30 on the right it is at left + 2; with 30 on the left and 10 on the
    // right, at right - 2.
    if (first >= 0.0 && last >= 0.0)
        zero = first > last ? right - barMargin : left + barMargin;
    else if (first <= 0.0 && last <= 0.0)
        zero = first <= last ? right - barMargin : left + barMargin;
    else // halved first: the range may be twice the largest number
        zero = left + barMargin + std::trunc(std::abs(first / 2 / (first / 2 - last / 2)) * room());
}

// For a column from 0 to 104, room() is 100. With a range from -25 to 75, the constructor puts the
// zero line at 2 + 25 = 27. The value 75 then gets a width of 75 and runs from 27 to 102, and -25
// gets a width of 25 and runs from 2 to 27.
std::pair<double, double> CqTableBarArea::barOf(const CqTableColumnDataBarInfo& info, double value) const
{
    const double first = info.leftValue, last = info.rightValue;
    // Equal ends would divide by zero below. A width of 0 makes paintColumn draw no bar and
    // paintCellText use a single colour.
    if (!isNumber(value) || !isNumber(first) || !isNumber(last) || first == last)
        return {zero, 0.0};
    const double low = std::min(first, last), high = std::max(first, last);
    double length = 0.0; // below 0 for what counts down from the zero line
    // In a range without 0 inside, the length counts from the end nearest to 0: between 10 and 30,
    // the value 25 has length 15 and takes three quarters of the room, while 10 itself has no bar.
    if (low >= 0.0)
        length = std::clamp(value - low, 0.0, high);
    else if (high <= 0.0)
        length = std::clamp(value - high, low, 0.0);
    else
        length = std::clamp(value, low, high);
    const double width = std::abs(length / 2 / (first / 2 - last / 2)) * room();
    // A range may run backwards, with its larger end on the left. Then positive lengths go to the
    // left and negative ones to the right.
    const bool runsRight = (length > 0.0) == (first < last);
    return {runsRight ? zero : zero - width, width};
}

// The picture

CqTablePainter::CqTablePainter(CqPainter& painter, const CqPaintConfig& config, CqTableTextCache& texts,
                               CqRect dirty, CqColor ground)
    : m_painter(painter),
      m_isForWindow(config.isForWindow()),
      m_texts(texts),
      m_dirty(dirty),
      m_ground(ground)
{
    m_texts.beginPicture();
}

void CqTablePainter::paintRegion(CqTablePanel& region)
{
    m_frame = alignRect(region.getRect());
    if (!isDirty(m_frame.x, m_frame.y, m_frame.x + m_frame.width, m_frame.y + m_frame.height))
        return;
    // Stands before the branch for headers, which returns early, so that header regions get their
    // edges too.
    collectEdges(region);
    // Headers gather their own lines while they are painted, because those depend on the place of
    // each header and not on the region's grid lines.
    if (auto* const headers = dynamic_cast<CqTableColumnHeaderPanel*>(&region)) {
        paintHeaders(*headers);
        return;
    }
    switch (region.getPanelType()) {
    case Region::LeftTop:
    case Region::LeftBottom:
        paintCorner(region);
        break;
    case Region::Left:
    case Region::Content:
    case Region::Right:
    case Region::Bottom:
    case Region::RightBottom:
        paintCells(region);
        break;
    // No cells are painted for these, but their grid lines are still gathered below.
    case Region::Background:
    case Region::Top:
    case Region::RightTop:
        break;
    }
    collectGridLines(region);
}

void CqTablePainter::paintCorner(CqTablePanel& region)
{
    // The fill reaches beyond the frame by the overlap. The text is laid out in m_frame itself, or
    // centred text would be shifted.
    const CqDoubleRect rect(m_frame.x, m_frame.y, m_frame.width + overlap, m_frame.height + overlap);
    beginClip(rect);
    const CqColor background = region.obtainBackground(0, 0);
    fill(rect, background);
    const bool isCentered = region.getPanelType() == Region::LeftTop;
    m_texts.draw(m_painter, region.obtainTableData(0, 0).displayString, m_frame, region.getTextProperty(),
                 isCentered ? CqTextAlign::Center : CqTextAlign::Left,
                 readableColor(region.getTextProperty().color, cqTableTextColor, background));
    m_painter.restoreState();
}

void CqTablePainter::paintCells(CqTablePanel& region)
{
    // Without lines there is one cell, as large as the region. A text may name more columns
    // or rows than it has lines for.
    const auto spansOf = [](std::uint64_t first, std::uint64_t last, std::uint64_t lineCount, double start,
                            double length, auto positionOf) {
        std::vector<Span> spans;
        if (lineCount == 0)
            spans.push_back({0, start, start + length});
        // Written without lineCount - 1, and with last checked against first, so that no unsigned
        // difference wraps. Four lines with indices 5 to 9 give the three cells 5, 6 and 7; six
        // lines with indices 5 to 6 give two cells.
        for (std::uint64_t i = 0; i + 1 < lineCount && last >= first && i <= last - first; ++i)
            spans.push_back({first + i, start + static_cast<double>(positionOf(i)),
                             start + static_cast<double>(positionOf(i + 1))});
        return spans;
    };
    const std::vector<Span> columns =
        spansOf(region.getXIndexStart(), region.getXIndexEnd(), region.getGridLineXPositionCount(), m_frame.x,
                m_frame.width, [&](auto i) { return region.getGridLineXPositionAtIndex(i); });
    std::vector<Span> rows =
        spansOf(region.getYIndexStart(), region.getYIndexEnd(), region.getGridLineYPositionCount(), m_frame.y,
                m_frame.height, [&](auto i) { return region.getGridLineYPositionAtIndex(i); });
    // The dirty rectangle's own sides are passed as left and right, so the vertical position alone
    // decides. Done once here, it spares paintColumn the test for each cell.
    std::erase_if(rows, [&](const Span& row) {
        return !isDirty(m_dirty.x, row.start, m_dirty.x + m_dirty.width, row.end);
    });
    // Settled once per row, ahead of the columns: on paper, isLineInView has to measure the texts
    // of the whole row across several regions.
    for (Span& row : rows) {
        row.rowType = region.getIsGroupRowTypeAtIndex(row.index);
        row.hasTexts = m_isForWindow || isLineInView(region, row);
    }
    // textPropertyOf hands out references to the two properties below, so they are set before the
    // first column is painted, and they hold for this region alone.
    m_hasGroupRow = region.getPanelType() == Region::Left && region.hasGroupRow();
    m_groupMember = m_groupHeader = region.getTextProperty();
    m_groupMember.font.isBold = false;
    m_groupHeader.font.isBold = true;
    for (const Span& column : columns)
        if (isDirty(column.start, m_dirty.y, column.end, m_dirty.y + m_dirty.height))
            paintColumn(region, column, rows);
}

/// In one line, and only the beginning of long ones. Each region has a part of its row.
std::string CqTablePainter::obtainTextsOf(CqTablePanel& region, std::uint64_t row)
{
    // Joined without separators, because isLineInView just measures how far up and down the ink
    // reaches.
    std::string texts;
    for (CqObject* child : region.getParent()->getChildren()) {
        auto* const beside = dynamic_cast<CqTablePanel*>(child);
        // Regions with the same top share their rows. The region itself is among them.
        if (!beside || beside->getRect().y != region.getRect().y)
            continue;
        // One cell fewer than there are lines, but at least one: 0, 1 or 2 lines give 1, and 5
        // lines give 4.
        const std::uint64_t columns = std::max<std::uint64_t>(beside->getGridLineXPositionCount(), 2) - 1;
        for (std::uint64_t i = 0; i < columns; ++i)
            texts.append(beside->obtainTableData(beside->getXIndexStart() + i, row).displayString, 0, 100);
    }
    return texts;
}

/// Paper doesn't scroll: where a table is longer than its place, half a line would stand at its end. All texts of a row
/// stay, or none: figures without their name are nobody's.
bool CqTablePainter::isLineInView(CqTablePanel& region, const Span& row) const
{
    const auto isInView = [this](double top, double bottom) {
        return m_frame.y <= top && bottom <= m_frame.y + m_frame.height;
    };
    if (isInView(row.start, row.end))
        return true;
    const CqTextProperty& property = region.getTextProperty();
    const int height = cqCeilToInt(cqLineHeight(property));
    const CqRect ink = cqInkWithin(obtainTextsOf(region, row.index), property, height);
    // Centres a line of text in the row, then narrows it to its ink. In a row from 90 to 110 with
    // a line height of 16, the line starts at 92. Ink that begins 3 below that and is 10 high lies
    // between 95 and 105: a region that ends at 106 keeps the row's texts, one that ends at 104
    // loses them.
    const double top = std::floor((row.start + row.end - height) / 2.0) + ink.y;
    return isInView(top, top + ink.height);
}

void CqTablePainter::paintColumn(CqTablePanel& region, const Span& column, const std::vector<Span>& rows)
{
    const double left = std::max(column.start, m_frame.x);
    const double right = std::min(column.end, m_frame.x + m_frame.width);
    // A column that is partly scrolled out must not paint over the region beside it, apart from
    // the overlap.
    beginClip({left, m_frame.y, right - left + overlap, m_frame.height + overlap});

    const bool hasBars =
        region.getPanelType() == Region::Content && !region.getIsSubtotalAtIndex(column.index);
    const CqTableColumnDataBarInfo info =
        hasBars ? region.getColumnDatabarInfoAtIndex(column.index) : CqTableColumnDataBarInfo();
    // Cut off, bars of different values would look alike.
    const CqTableBarArea area(info, left, std::min(column.end, m_frame.x + region.getRect().width));
    // Gathered and not drawn, as the fills below would cover it. A zero line outside the frame or
    // right on its edge is left out.
    if (info.showbar && area.hasAxis && m_frame.x < area.zero && area.zero < m_frame.x + m_frame.width)
        m_axisLines.push_back(
            {{area.zero, m_frame.y, area.zero, m_frame.y + m_frame.height}, info.axisColor});

    const bool isSubTotal = region.obtainIsSubtotalCount() > 0 && region.getIsSubtotalAtIndex(column.index);
    const CqChartDataType type = region.obtainDataType(column.index);
    const bool isRight = type == CqChartDataType::Number;
    // Figures and dates stay in sight. Words scroll with their column, but not on paper: there, they end in "...".
    const bool isScrolled = type == CqChartDataType::String && m_isForWindow;
    // With a column from -40 to 60 and a frame that starts at 0.5, words in a window are laid out
    // from -40 and lose their beginning to the clip, while a number or a date is laid out between
    // 0.5 and 60.
    const Span textSpan = isScrolled ? column : Span{column.index, left, right};
    for (const Span& row : rows) {
        const double width = column.end - column.start, height = row.end - row.start;
        const CqColor background = region.obtainBackground(column.index, row.index, m_isForWindow);
        fill({column.start, row.start, width + overlap, height + overlap}, background);
        const bool isNormal = row.rowType == Row::Normal;
        const CqTableValueInfo cell = region.obtainTableData(column.index, row.index);
        // Decides which colour counts as the usual one. readableColor adapts a text in that colour
        // and leaves others as they are.
        const bool isOfSubTotal =
            region.getPanelType() == Region::Content && (isSubTotal || row.rowType == Row::SubTotal);
        Bar bar{};
        // Bars stand in normal rows only, so a subtotal row keeps its figure even when the column
        // shows bars without texts.
        if (info.showbar && isNormal) {
            const auto [start, length] = area.barOf(info, cell.value);
            bar = {start, length, cell.value <= 0.0 ? info.negativeBarColor : info.positiveBarColor};
            if (length > 0.0)
                fill({start, row.start + barMargin, length, height - 2 * barMargin}, bar.color);
        }
        if (row.hasTexts && !(info.showbar && isNormal && info.showbarOnly))
            paintCellText(cell.displayString,
                          {textSpan.start, row.start, textSpan.end - textSpan.start, height},
                          textPropertyOf(region, isSubTotal, row.rowType),
                          isRight ? CqTextAlign::Right : CqTextAlign::Left,
                          isOfSubTotal ? cqTableSubtotalColor : cqTableTextColor, background, bar);
    }
    m_painter.restoreState();
}

/// Each part of a text that reaches beyond its bar has the colour that can be read there.
void CqTablePainter::paintCellText(const std::string& text, CqDoubleRect cell, const CqTextProperty& property,
                                   CqTextAlign align, CqColor usual, CqColor background, const Bar& bar)
{
    const CqColor around = readableColor(property.color, usual, background);
    // The bar is judged as it appears, mixed with the cell's background and the ground, since
    // either colour may let through what lies behind it.
    const CqColor within = bar.length > 0.0
        ? readableColor(property.color, usual, cqMixColors(bar.color, cqMixColors(background, m_ground)))
        : around;
    if (within == around)
        return m_texts.draw(m_painter, text, cell, property, align, around);
    // On whole pixels, because beginClip widens to them: otherwise two neighbouring parts would
    // both cover the pixel between them, and the text would be drawn there twice.
    const double start = std::round(bar.start), end = std::round(bar.start + bar.length);
    // A cell from 0 to 100 with a bar from 20 to 60 is split at 20 and 60. The whole text is drawn
    // at the same place for each part and the clip shows another piece of it, so a letter cut by
    // the bar's end still fits together.
    const std::pair<Span, CqColor> parts[] = {
        {{0, cell.x, start}, around}, {{0, start, end}, within}, {{0, end, cell.x + cell.width}, around}};
    for (const auto& [part, color] : parts) {
        if (part.start >= part.end)
            continue;
        beginClip({part.start, cell.y, part.end - part.start, cell.height});
        m_texts.draw(m_painter, text, cell, property, align, color);
        m_painter.restoreState();
    }
}

/// Another colour than the usual one was chosen by the host, and stays.
CqColor CqTablePainter::readableColor(CqColor text, CqColor usual, CqColor background)
{
    if (text != usual)
        return text;
    // This is the highlight that obtainBackground gives a dark row, and white can be read on it.
    if (background == cqTableDarkHighlight)
        return {255, 255, 255};
    // The ground isn't part of the key because it stays the same for this painter, nor is the
    // usual colour, which equals the text's by now.
    const auto known = std::ranges::find_if(m_readableColors, [&](const ReadableColor& color) {
        return color.text == text && color.background == background;
    });
    if (known != m_readableColors.end())
        return known->shown;
    const CqColor shown = cqReadableColor(text, cqMixColors(background, m_ground));
    m_readableColors.push_back({text, background, shown});
    return shown;
}

const CqTextProperty& CqTablePainter::textPropertyOf(CqTablePanel& region, bool isSubTotalColumn,
                                                     Row rowType) const
{
    if (m_hasGroupRow)
        return rowType == Row::Normal ? m_groupMember : m_groupHeader;
    if (region.getPanelType() == Region::Content) {
        // Where a subtotal column crosses a subtotal row, the column decides, as it does in
        // obtainBackground.
        if (isSubTotalColumn)
            return region.getRowSubtotalTextProperty();
        if (rowType == Row::SubTotal)
            return region.getColumnSubtotalTextProperty();
    }
    return region.getTextProperty();
}

void CqTablePainter::paintHeaders(CqTableColumnHeaderPanel& region)
{
    const CqRect rect = region.getRect();
    const double panelRight = rect.x + rect.width;
    const std::uint64_t levels = region.getLevel();
    for (const CqTableColumnHeaderInfo& info : region.getTableColumnInfo()) {
        const auto [top, height] = region.obtainSpan(info, rect.height);
        const CqDoubleRect cell(m_frame.x + static_cast<double>(info.xPost), m_frame.y + top,
                                static_cast<double>(info.width), height);
        const double left = std::max(cell.x, m_frame.x);
        const double right = std::min(cell.x + cell.width + overlap, panelRight);
        if (!isDirty(left, cell.y, right, cell.y + height))
            continue;
        const CqDoubleRect area(left, cell.y, right - left, height + overlap);
        beginClip(area);
        fill(area, info.backgroundColor);
        CqTextProperty property = region.getTextProperty();
        const bool isCaption = info.infoType == Row::Normal || info.infoType == Row::ValueHeader;
        // Asking for more than one level first keeps levels - 1 from wrapping at 0. With three
        // levels, captions at levelFromBelow 0 and 1 lose their bold type and those at 2 keep it.
        if (region.getPanelType() == Region::Top && levels > 1 && isCaption
            && info.levelFromBelow < levels - 1)
            property.font.isBold = false;
        // In the middle of what shows of the cell.
        const double textRight = std::min(cell.x + cell.width, panelRight);
        m_texts.draw(m_painter, info.displayString, {left, cell.y, textRight - left, cell.height}, property,
                     CqTextAlign::Center,
                     readableColor(property.color, cqTableTextColor, info.backgroundColor));
        m_painter.restoreState();

        // The left side is held within the frame, so a header that is partly scrolled out has its
        // line at the frame's edge.
        if (region.getShowVerticalGridLine() && info.contentColumnIndex != 0 && left > 0.0)
            addLine(info.isGroupLeftMostCell ? m_groupLines : m_gridLines,
                    {left, cell.y, left, cell.y + height});
        // The lowest headers get no line beneath them. A subtotal header has one just when value
        // headers follow below it.
        const bool hasRowBelow =
            info.infoType == Row::SubTotal ? region.getHasValueHeader() : info.levelFromBelow != 0;
        if (region.getShowHorizontialGridLine() && hasRowBelow)
            addLine(m_gridLines,
                    {left, cell.y + height, std::min(cell.x + cell.width, m_frame.x + m_frame.width),
                     cell.y + height});
    }
}

// Lines

void CqTablePainter::collectEdges(const CqTablePanel& region)
{
    const double left = m_frame.x, right = m_frame.x + m_frame.width;
    const double top = m_frame.y, bottom = m_frame.y + m_frame.height;
    if (region.getShowTopEdge())
        addLine(m_groupLines, {left, top, right, top});
    if (region.getShowLeftEdge())
        addLine(m_groupLines, {left, top, left, bottom});
    if (region.getShowRightEdge())
        addLine(m_groupLines, {right, top, right, bottom});
    if (region.getShowBottomEdge())
        addLine(m_groupLines, {left, bottom, right, bottom});
}

void CqTablePainter::collectGridLines(const CqTablePanel& region)
{
    const double right = m_frame.x + m_frame.width, bottom = m_frame.y + m_frame.height;
    const auto linesFor = [this](bool isGroup) -> auto&
    {
        return isGroup ? m_groupLines : m_gridLines;
    };
    if (region.getShowVerticalGridLine())
        for (std::uint64_t i = 0; i < region.getGridLineXPositionCount(); ++i) {
            const auto position = static_cast<double>(region.getGridLineXPositionAtIndex(i));
            // Positions count from the region's start. A line at 0 or at the frame's end would
            // double an edge, and one outside belongs to cells out of sight. A region at 0 with
            // width 100 has a frame 99 wide, so a line at 100 is dropped.
            if (0.0 < position && position < m_frame.width)
                addLine(linesFor(region.getGridLineXIsGroupAtIndex(i)),
                        {m_frame.x + position, m_frame.y, m_frame.x + position, bottom});
        }
    if (region.getShowHorizontialGridLine())
        for (std::uint64_t i = 0; i < region.getGridLineYPositionCount(); ++i) {
            const auto position = static_cast<double>(region.getGridLineYPositionAtIndex(i));
            if (0.0 < position && position < m_frame.height)
                addLine(linesFor(region.getGridLineYIsGroupAtIndex(i)),
                        {m_frame.x, m_frame.y + position, right, m_frame.y + position});
        }
}

void CqTablePainter::addLine(std::vector<Line>& lines, Line line)
{
    if (isDirty(line.x1, line.y1, line.x2, line.y2))
        lines.push_back(line);
}

// Meant to be called once, after the last region: the lists aren't emptied, so a second call would
// stroke the same lines again. Group lines follow the grid and cover it where they meet.
void CqTablePainter::strokeLines(CqColor gridColor, CqColor groupColor)
{
    m_painter.saveState();
    m_painter.setLineWidth(lineWidth);
    strokeAll(m_gridLines, gridColor);
    strokeAll(m_groupLines, groupColor);
    // Set after the solid lines, so that it affects the zero lines alone. restoreState ends it.
    m_painter.setLineDash(CqLineDashStyle::Dash);
    for (const AxisLine& axis : m_axisLines)
        strokeAll({axis.line}, axis.color);
    m_painter.restoreState();
}

void CqTablePainter::strokeAll(const std::vector<Line>& lines, CqColor color)
{
    if (lines.empty())
        return;
    // The lines go into one path, so one stroke draws them all in this colour.
    for (const Line& line : lines)
        m_painter.addLinePath(line.x1, line.y1, line.x2, line.y2);
    m_painter.setColor(color);
    m_painter.stroke();
}

// Cells

bool CqTablePainter::isDirty(double left, double top, double right, double bottom) const
{
    // With a dirty rectangle that starts at 100, a cell that ends at 98 still counts, as 98 + 3
    // reaches it. One that ends at 96 doesn't.
    const double reach = overlap + 1.0; // what is drawn for a cell lies partly on the next ones
    return left <= m_dirty.x + m_dirty.width + reach && m_dirty.x <= right + reach
        && top <= m_dirty.y + m_dirty.height + reach && m_dirty.y <= bottom + reach;
}

/// On whole pixels: the edges of others make everything within them slower to draw.
void CqTablePainter::beginClip(CqDoubleRect rect)
{
    const double left = std::floor(rect.x), top = std::floor(rect.y);
    // Each call needs a restoreState once the drawing is done. Without it, the next clip would be
    // cut down to what this one left.
    m_painter.saveState();
    m_painter.addRectanglePath(left, top, std::ceil(rect.x + rect.width) - left,
                               std::ceil(rect.y + rect.height) - top);
    m_painter.clip();
}

void CqTablePainter::fill(CqDoubleRect rect, CqColor color)
{
    m_painter.setColor(color);
    m_painter.addRectanglePath(rect);
    m_painter.fill();
}
