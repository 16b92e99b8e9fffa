/*
 * Lays out a heat map: it divides the area among legend, titles, names and cells, fills the cells
 * and decides which texts fit. _customLayout drives this from the outside in. Names are turned
 * into text and measured first, since a title is shown or dropped by what it would cost them.
 * Legend and titles each take a strip off the shared chart rectangle, and the panels share what
 * remains. The legend gets its final place last, because it lines up with the cells and needs
 * their position and size.
 */
#include "chart/CqCategoryDuration.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqHeatMapColumnHeaderPanel.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapLabel.h"
#include "charts/map/CqHeatMapLegend.h"
#include "charts/map/CqHeatMapRoom.h"
#include "charts/map/CqHeatMapSide.h"
#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqSide.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "render/CqLetterWidths.h"
#include "render/CqTableTextRuler.h"
#include "scene/CqRetirement.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int lineMargin = CqHeatMapBands::lineMargin;
constexpr double slant = CqHeatMapBands::slant;

// Pixels.
constexpr int valueGap = 4; // between the figures of two columns, at least

/// Titles and legend leave the cells at least as much as they take.
bool hasRoomFor(int thickness, int length)
{
    // A strip 40 thick needs a side of at least 80, which leaves 40 or more for the rest.
    return length >= 2 * thickness;
}

std::vector<std::string> textsOf(const std::vector<CqHeatMapLabelData>& data, const CqChartDataFormat& format,
                                 CqChartDataType type, CqChartAggregateType aggregate)
{
    // One text for each entry, in the same order, so that an index means the same row or column in
    // both lists. Null and empty entries keep their label as it stands.
    std::vector<std::string> texts;
    for (const CqHeatMapLabelData& entry : data)
        texts.push_back(entry.isNull || entry.isEmpty
                            ? entry.label
                            : cqChartNameText(format, entry.label, type, aggregate, entry.number));
    return texts;
}

/// Dates and times go on as on a scale: by round steps, and those within a day from the first one on, which has no room
/// itself.
CqHeatMapStep roundStep(const CqHeatMapStep& step, const std::vector<CqHeatMapLabelData>& data, int count,
                        CqChartDataType type, CqChartAggregateType aggregate)
{
    constexpr double day = 24 * 60 * 60; // seconds
    // A step of 1 leaves out no names, so there is nothing to round and the duration need not be
    // worked out.
    if (step.length == 1)
        return step;
    // The lambda refers to data and reads it without a range check, so data has to cover the
    // indexes below count.
    const auto duration = CqCategoryDuration::ofNames(
        count, [&data](std::size_t i) { return data[i].label; }, type, aggregate);
    const int length = static_cast<int>(duration.roundUp(step.length, count / 2));
    const CqHeatMapStep fromFirst{step.nameLength, length, length};
    // The comparison is strict: names that are exactly a day apart do not count as within a day,
    // nor do those of unknown duration. fromFirst is also passed over when it would not leave two
    // names.
    const bool areWithinDay = duration.isKnown() && duration.seconds() < day;
    return areWithinDay && fromFirst.hasTwoNames(count) ? fromFirst : CqHeatMapStep{step.nameLength, length};
}

void leaveToTooltip(const std::string& name, CqObject* object)
{
    // Has to run after the label was laid out: _layoutRowLabel and _layoutColumnLabel set the
    // title to the empty text they were given and reset the flag.
    if (auto* const label = dynamic_cast<CqHeatMapLabel*>(object)) {
        label->getHintInfo()->title = name;
        label->setRowShowLabelHint(true);
    }
}

} // namespace

void CqHeatMapChart::_customLayout(CqRect area)
{
    registerRightClickMenu(this, {});
    // Comes before anything that asks for bands, as obtainBands works from the names measured
    // here.
    updateLabelTexts();
    m_legend->setLabelValues(obtainMinValue(), obtainMaxValue(), *m_valueDataFormat.get());
    CqRect chartRect, legendRect;
    _layoutChartRectLegendRectAndTitle(area, chartRect, legendRect);
    _layoutChart(chartRect);
    // Waits for the cells: the legend reads the content panel's rectangle, m_contentWidth and
    // m_contentHeight, which _layoutChart sets.
    _layoutLegend(legendRect);
}

// Texts.

CqTextProperty CqHeatMapChart::obtainTextProperty(const std::string& fontName, int size, CqColor color)
{
    CqTextProperty property;
    property.font.fontName = fontName;
    property.font.fontSize = size;
    // Names and titles share this option, so a text wider than its rectangle is cut with an
    // ellipsis. obtainShownName counts on that when it hands back a name that is too long.
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.color = color;
    return property;
}

CqTextProperty CqHeatMapChart::obtainLabelProperty() const
{
    return obtainTextProperty(m_fontName, m_fontSize, m_fontColor);
}

void CqHeatMapChart::updateLabelTexts()
{
    m_rowLabels = textsOf(m_rowData, *m_rowDataFormat.get(), m_rowDataType, m_rowAggregateType);
    m_columnLabels =
        textsOf(m_columnData, *m_columnDataFormat.get(), m_columnDataType, m_columnAggregateType);
    // Surplus texts fall away and absent ones become empty strings. This comes before measuring,
    // so that widths and texts match index by index.
    m_rowLabels.resize(obtainRowLabelCount());
    m_columnLabels.resize(obtainColumnLabelCount());
    const CqTextProperty property = obtainLabelProperty();
    m_rowNames.measure(m_rowLabels, m_rowDataType, property);
    m_columnNames.measure(m_columnLabels, m_columnDataType, property);
}

// Legend and titles.

void CqHeatMapChart::_layoutChartRectLegendRectAndTitle(CqRect area, CqRect& chartRect, CqRect& legendRect)
{
    // If no legend is separated, the chart keeps the whole area and the legend rectangle stays
    // empty, for which _layoutLegend hides the legend.
    chartRect = area;
    legendRect = {};
    if (m_showChartLegend)
        separateLegend(area, chartRect, legendRect);
    // The column title goes first and already reckons with the row title, whose width depends on
    // the height that is left. placeRowTitle then works on the reduced rectangle.
    placeColumnTitle(chartRect, legendRect);
    placeRowTitle(chartRect);
    m_backgroundPanel->setRect(chartRect);
}

void CqHeatMapChart::separateLegend(CqRect area, CqRect& chartRect, CqRect& legendRect) const
{
    // Sizes are settled first, then the position moves whichever of the two does not start at the
    // area's corner. A horizontal legend 40 thick in an area 300 high leaves the chart 260: at the
    // bottom the legend moves down by 260, at the top the chart moves down by 40.
    const int thickness = m_legend->obtainThickness();
    if (m_legend->getStyle() == CqArrangement::Horizontal) {
        // With too little room the caller's values stay: the whole area for the chart and nothing
        // for the legend.
        if (!hasRoomFor(thickness, area.height))
            return;
        legendRect = {area.x, area.y, area.width, thickness};
        chartRect.height -= thickness;
    } else {
        if (!hasRoomFor(thickness, area.width))
            return;
        legendRect = {area.x, area.y, thickness, area.height};
        chartRect.width -= thickness;
    }
    switch (m_chartLegendPosition) {
    case CqPosition::Top:
        chartRect.y += legendRect.height;
        break;
    case CqPosition::Bottom:
        legendRect.y += chartRect.height;
        break;
    case CqPosition::Left:
        chartRect.x += legendRect.width;
        break;
    case CqPosition::Right:
        legendRect.x += chartRect.width;
        break;
    case CqPosition::Center:
    case CqPosition::TopRight:
    case CqPosition::BottomRight:
        break;
    }
}

/// Without a text, a title takes no room.
int CqHeatMapChart::obtainTitleThickness(bool isWanted, const std::string& text,
                                         const CqTextProperty& property, CqSize room)
{
    if (!isWanted || text.empty())
        return 0;
    const int thickness = cqCeilToInt(cqLineHeight(property)) + lineMargin;
    return hasRoomFor(thickness, std::min(room.width, room.height)) ? thickness : 0;
}

/// Names come before a title, and so does a pixel for each row: it goes where rows or columns get theirs without it, or
/// more of them, and neither lose them.
bool CqHeatMapChart::costsNamesOrRows(const CqHeatMapBands& with, const CqHeatMapBands& without)
{
    // Each line is one thing that the title would cost: the row names, part of their width or some
    // of them through a longer step; the column names or their full band; the height of the cells.
    // A size of 0 means that there is nothing to show.
    const bool getsMore = (without.row > 0
                           && (with.row == 0 || with.rowPart > without.rowPart
                               || (with.rowStep.length > 1 && without.rowStep.length == 1)))
        || (with.column == 0 && without.column > 0)
        || (with.isSqueezed && (!without.isSqueezed || with.column < without.column))
        || (with.cellHeight == 0 && without.cellHeight > 0);
    // Dropping the title must not lose other names in exchange. If that brought back row names but
    // took away column names that show beside the title, the title stays.
    const bool getsLess = (with.row > 0 && without.row == 0) || (with.column > 0 && without.column == 0);
    return getsMore && !getsLess;
}

void CqHeatMapChart::placeColumnTitle(CqRect& chartRect, CqRect& legendRect)
{
    CqTextProperty property =
        obtainTextProperty(m_columnTitleFontName, m_columnTitleSize, m_columnTitleColor);
    property.textAlign = CqTextAlign::Center;
    const std::string& text = m_columnTitleValue.empty() ? m_columnTitleText : m_columnTitleValue;
    const CqSize room(chartRect.width, chartRect.height);
    const int height = obtainTitleThickness(m_showColumnTitle, text, property, room);
    // Tries out the rest of the layout for a title of this height: the row title takes its width
    // from what is left, and the bands share the remainder. Nothing is placed yet, so both cases
    // can be compared.
    const auto namesBelow = [this, room](int title) {
        CqSize cells(room.width, room.height - title);
        cells.width -= obtainRowTitleWidth(cells);
        return obtainBands(cells);
    };
    // The height is tested first, which spares the trial layouts for a title that is switched off,
    // empty or too thick.
    const bool isShown = height > 0 && !costsNamesOrRows(namesBelow(height), namesBelow(0));
    m_columnTitle->setVisible(isShown);
    if (!isShown)
        return;
    const bool isVerticalLegend = m_legend->getStyle() == CqArrangement::Vertical;
    CqRect title = chartRect;
    title.height = height;
    chartRect.height -= height;
    // A vertical legend stands beside the chart, so it gives up the same strip and stays level
    // with it.
    if (isVerticalLegend)
        legendRect.height -= height;
    // The chart's height is already reduced here. Of 300 pixels, a title of 24 leaves 276: at the
    // bottom the title moves down by 276, otherwise it stays and the chart moves down by 24.
    if (m_horizontalHeaderPosition == CqPosition::Bottom) {
        title.y += chartRect.height;
    } else {
        chartRect.y += height;
        if (isVerticalLegend)
            legendRect.y += height;
    }
    m_columnTitle->setText(text);
    m_columnTitle->setTextProperty(property);
    m_columnTitle->setRect(title);
}

const std::string& CqHeatMapChart::obtainRowTitleText() const
{
    return m_rowTitleValue.empty() ? m_rowTitleText : m_rowTitleValue;
}

// Gives 0 for a title that is not to be shown. placeColumnTitle, which only tries sizes out, and
// placeRowTitle both ask here, so they decide by the same rule.
int CqHeatMapChart::obtainRowTitleWidth(CqSize room) const
{
    const CqTextProperty property = obtainTextProperty(m_rowTitleFontName, m_rowTitleSize, m_rowTitleColor);
    const int width = obtainTitleThickness(m_showRowTitle, obtainRowTitleText(), property, room);
    const bool isShown =
        width > 0 && !costsNamesOrRows(obtainBands({room.width - width, room.height}), obtainBands(room));
    return isShown ? width : 0;
}

/// Its text starts at the top left corner of its rectangle and runs upwards from there: so that one
/// lies below the rows.
void CqHeatMapChart::placeRowTitle(CqRect& chartRect)
{
    const int width = obtainRowTitleWidth({chartRect.width, chartRect.height});
    m_rowTitle->setVisible(width > 0);
    if (width == 0)
        return;
    CqTextProperty property = obtainTextProperty(m_rowTitleFontName, m_rowTitleSize, m_rowTitleColor);
    property.textAlign = CqTextAlign::Center;
    property.font.degree = -90.0;
    m_rowTitle->setText(obtainRowTitleText());
    m_rowTitle->setTextProperty(property);
    // The origin is the bottom left corner of the strip, while width and height are those of the
    // strip as it stands. For a chart at y 20 that is 300 high, y becomes 320.
    m_rowTitle->setRect({chartRect.x, cqMaxY(chartRect), width, chartRect.height});
    chartRect.x += width;
    chartRect.width -= width;
}

// Panels and labels.

void CqHeatMapChart::_layoutChart(CqRect chartRect)
{
    // Panels come first: the size of a cell, which decides about the figures, follows from the
    // content panel's rectangle.
    _layoutChartPanel(chartRect);
    _layoutChartContent();
}

void CqHeatMapChart::_layoutChartPanel(CqRect chartRect)
{
    const CqTextProperty property = obtainLabelProperty();
    const int lineHeight = cqCeilToInt(cqLineHeight(property));
    const CqSize size(chartRect.width, chartRect.height);
    const CqHeatMapBands bands = obtainBands(size);
    placePanels(bands, size);
    layoutLabels(bands, property, lineHeight);
}

CqHeatMapBands CqHeatMapChart::obtainBands(CqSize size) const
{
    CqHeatMapRoom room;
    // A null pointer stands for names that are switched off or absent. The room only points at the
    // measured names and is gone on return, which keeps the trial layouts for the titles from
    // copying them.
    room.rowNames = m_showRowLabel && !m_rowLabels.empty() ? &m_rowNames : nullptr;
    room.columnNames = m_showColumnLabel && !m_columnLabels.empty() ? &m_columnNames : nullptr;
    room.rowCount = static_cast<int>(obtainDataCountY());
    room.columnCount = static_cast<int>(obtainDataCountX());
    room.lineHeight = cqCeilToInt(cqLineHeight(obtainLabelProperty()));
    room.sideOfColumnNames = m_horizontalHeaderPosition;
    return room.share(size);
}

void CqHeatMapChart::placePanels(const CqHeatMapBands& bands, CqSize size)
{
    const bool isOnTop = m_horizontalHeaderPosition == CqPosition::Top;
    // Relative to the background panel, which starts where the chart rectangle does. With row
    // names 60 wide and column names 30 high on top, the cells start at 60, 30; with the column
    // names below, they start at 60, 0.
    const CqRect content(bands.row, isOnTop ? bands.column : 0, bands.cellsWidth, size.height - bands.column);
    m_rowLabelPanel->setVisible(bands.row > 0);
    m_columnLabelPanel->setVisible(bands.column > 0);
    m_contentPanel->setVisible(true);
    m_contentPanel->setRect(content);
    m_rowLabelPanel->setRect({0, content.y, bands.row, content.height});
    // Reaches to the right edge of the chart, also where the cells end before it: slanted names
    // may run on into that room.
    m_columnLabelPanel->setRect(
        {content.x, isOnTop ? 0 : content.height, size.width - content.x, bands.column});
}

void CqHeatMapChart::layoutLabels(const CqHeatMapBands& bands, const CqTextProperty& property, int lineHeight)
{
    // A hidden band counts as 0 rows, so that labels left from an earlier layout are retired and
    // the loop below does not run.
    const int rows = bands.row > 0 ? static_cast<int>(obtainDataCountY()) : 0;
    const auto& rowLabels = prepareLabelsAtPanel(m_rowLabelPanel, rows);
    // Built on the rectangle that placePanels has set, so that call has to come first.
    const CqHeatMapSide rowCells(rows, m_rowLabelPanel->getRect().height);
    const CqHeatMapStep rowStep =
        roundStep(bands.rowStep, m_rowData, rows, m_rowDataType, m_rowAggregateType);
    for (int i = 0; i < rows; ++i) {
        // A row without a name still gets a label, empty and as high as its cell, to carry the
        // tooltip. Widths are cut to whole pixels: a name 50.7 wide counts as 50 and is not
        // shortened for a fraction.
        const bool hasName = rowStep.hasName(i, rows);
        const int start = rowCells.startOf(i);
        const int height = rowCells.startOf(i + 1) - start;
        _layoutRowLabel(dynamic_cast<CqLabel*>(rowLabels[i]), hasName ? lineHeight : height,
                        hasName ? cqTruncToInt(m_rowNames.widths[i]) : 0, property,
                        hasName ? m_rowLabels[i] : "", {0, start, bands.row, height});
        if (!hasName)
            leaveToTooltip(m_rowLabels[i], rowLabels[i]);
    }
    const int columns = bands.column > 0 ? static_cast<int>(obtainDataCountX()) : 0;
    const auto& columnLabels = prepareLabelsAtPanel(m_columnLabelPanel, columns);
    const CqHeatMapSide columnCells(columns, bands.cellsWidth);
    const CqHeatMapStep columnStep =
        roundStep(bands.columnStep, m_columnData, columns, m_columnDataType, m_columnAggregateType);
    for (int i = 0; i < columns; ++i) {
        const bool hasName = columnStep.hasName(i, columns);
        const int start = columnCells.startOf(i);
        CqRect rect(start, 0, columnCells.startOf(i + 1) - start, bands.column);
        // The inset is negative where a name may spread over several cells. With cells 20 wide and
        // a nameLength of 3 it is (20 - 60) / 2 = -20, which gives 60 pixels centred on the name's
        // own cell.
        if (hasName)
            rect = cqInsetRect(rect, (rect.width - columnCells.startOf(columnStep.nameLength)) / 2, 0);
        _layoutColumnLabel(dynamic_cast<CqLabel*>(columnLabels[i]), lineHeight,
                           hasName ? cqTruncToInt(m_columnNames.widths[i]) : 0, property,
                           hasName ? m_columnLabels[i] : "", rect, bands.isSlanted, i);
        if (!hasName)
            leaveToTooltip(m_columnLabels[i], columnLabels[i]);
    }
}

const std::vector<CqObject*>& CqHeatMapChart::prepareLabelsAtPanel(CqHeatMapPanel* panel, std::size_t count)
{
    // Labels are reused from layout to layout, and only the difference is retired or added at the
    // end. The loop relies on retire taking the label out of the panel's children. What is
    // returned is the panel's own list, not a copy.
    while (panel->getChildrenCount() > count)
        CqRetirement::retire(panel->getChildren().back());
    while (panel->getChildrenCount() < count)
        panel->addChild(new CqHeatMapLabel);
    return panel->getChildren();
}

/// Nothing, where only "…" would be left of it.
std::string CqHeatMapChart::obtainShownName(const std::string& name, int width, double room)
{
    if (width <= room)
        return name;
    // Only a name that is too wide has its shortest form measured: its first letter and the
    // ellipsis. In a room of 12.6 that has to fit 11 pixels. If it does, the whole name goes back
    // and the label cuts it.
    const std::string shortest = std::string(CqLetterWidths::letterAt(name, 0)) + "…";
    return m_ruler->isWider(shortest, obtainLabelProperty(), cqFloorToInt(room) - 1) ? std::string() : name;
}

void CqHeatMapChart::_layoutRowLabel(CqLabel* label, int textHeight, int textWidth, CqTextProperty property,
                                     const std::string& text, CqRect rect)
{
    property.color = m_rowLabelColor;
    // Centres the line in its cell, even if it sticks out: 16 pixels of text in a row 10 high
    // start 3 above it.
    rect.y += cqFloorToInt((rect.height - textHeight) * 0.5);
    rect.height = textHeight;
    rect.width = label->getParent()->getRect().width - lineMargin / 2;
    label->setText(obtainShownName(text, textWidth, rect.width));
    label->setTextProperty(property);
    label->setRect(rect);
    if (auto* const own = dynamic_cast<CqHeatMapLabel*>(label)) {
        // The tooltip gets the full name, also where the label shows it shortened or not at all,
        // and is asked for only if the name did not fit.
        own->getHintInfo()->title = text;
        own->setRowShowLabelHint(rect.width < textWidth);
        own->setColumnShowLabelHint(false);
    }
}

/// Slanted labels turn about their top left corner. They rise from the cells below them, or fall from
/// those above. Their rectangle is what the panel has for them from there on, with the height of their
/// line inside, too: names that are longer end in an ellipsis.
void CqHeatMapChart::_layoutColumnLabel(CqLabel* label, int textHeight, int textWidth,
                                        CqTextProperty property, const std::string& text, CqRect rect,
                                        bool isSlanted, long long index)
{
    // Kept before the rectangle changes, because the tooltip test at the end needs the width that
    // the name was given.
    const int cellWidth = rect.width;
    // A level name that nearly fills its place gives up half a gap at each side, so that two such
    // neighbours stay a gap apart.
    if (!isSlanted && textWidth + CqHeatMapBands::wordGap > cellWidth)
        rect = cqInsetRect(rect, CqHeatMapBands::nameGap / 2, 0);
    property.color = m_columnLabelColor;
    property.textAlign = isSlanted ? CqTextAlign::Left : CqTextAlign::Center;
    const bool isOnTop = m_horizontalHeaderPosition == CqPosition::Top;
    if (isSlanted && cqIsAboveOrBelow(m_horizontalHeaderPosition)) {
        property.font.degree = isOnTop ? -slant : slant;
        const int panelWidth = label->getParent()->getRect().width;
        if (isOnTop) {
            // In a band 80 high with a line of 16, the label starts at 64 and has those 64 pixels
            // above it to rise into.
            rect.y = rect.height - textHeight;
            rect.height = rect.y;
            rect.width =
                panelWidth - rect.x - CqHeatMapBands::obtainLean(m_horizontalHeaderPosition, textHeight);
        } else {
            rect.x += CqHeatMapBands::obtainLean(m_horizontalHeaderPosition, textHeight);
            // Takes off what the thickness of the turned line adds to its height, so that the far
            // end of the text stays within the band.
            rect.height -= cqCeilToInt(textHeight * std::cos(cqToRadians(slant)));
            rect.width = panelWidth - rect.x;
        }
    }
    // The length that a line at this angle may have within the rectangle, to be compared with the
    // width of the unturned text.
    const double room =
        cqLineRoom({static_cast<double>(rect.width), static_cast<double>(rect.height)}, property.font.degree);
    label->setText(obtainShownName(text, textWidth, room));
    label->setTextProperty(property);
    label->setRect(rect);
    if (auto* const own = dynamic_cast<CqHeatMapLabel*>(label)) {
        // CqHeatMapColumnHeaderPanel finds a slanted label by this index, so it has to be the
        // number of the column.
        own->setIndex(index);
        own->getHintInfo()->title = text;
        // Level names use the first flag, slanted ones the second, which the column panel reads. A
        // slanted name asks for its tooltip even if it is whole, as soon as it reaches across more
        // than its own width of cell.
        own->setRowShowLabelHint(!isSlanted && textWidth > room);
        own->setColumnShowLabelHint(
            isSlanted && (std::cos(cqToRadians(slant)) * textWidth > cellWidth || textWidth > room));
    }
}

// Cells.

void CqHeatMapChart::prepareContentCells(CqSize cells)
{
    m_contentPanel->initCell(cells);
}

void CqHeatMapChart::_layoutChartContent()
{
    // With m_isSaved set, the panel keeps the cells it holds. Otherwise they are filled before
    // anything is measured, since the cell size depends on their count.
    if (!m_isSaved)
        fillCells();
    const CqSize cell = m_contentPanel->obtainHeatMapCellSize();
    const CqSize grid = m_contentPanel->obtainGridSize();
    m_contentWidth = grid.width;
    m_contentHeight = grid.height;

    const int lineHeight = cqCeilToInt(cqLineHeight(obtainLabelProperty()));
    m_contentPanel->setTopHeader(m_columnTitleText);
    m_contentPanel->setLeftHeader(m_rowTitleText);
    m_contentPanel->setValueHeader(m_valueTitleText);
    m_contentPanel->setShowHint(true);
    // A reference into the panel, so the changes apply there at once. They have to precede
    // fitsValues, which measures with this bold font.
    CqTextProperty& property = m_contentPanel->getTextProperty();
    property.font.fontName = m_fontName;
    property.font.fontSize = m_fontSize;
    property.font.isBold = true;
    property.color = m_fontColor;
    m_contentPanel->setTextHeight(lineHeight);

    // In rows that are too low, no figures are shown and none are measured. Otherwise they are
    // tried with the full margin, then with the smaller gap: a cell 40 wide takes figures of up to
    // 36. The choice holds for the whole map, so one figure that is too wide hides them all.
    const bool mayShowValues = m_showValue && cell.height >= CqHeatMapBands::leastRowHeight(lineHeight);
    const bool areRoomy = mayShowValues && fitsValues(cell.width - lineMargin);
    m_contentPanel->setShowValue(areRoomy || (mayShowValues && fitsValues(cell.width - valueGap)));
    m_contentPanel->setIsTight(!areRoomy);
}

/// All names, also where the tooltip has none: a text keeps them for a chart without a provider.
void CqHeatMapChart::fillCells()
{
    const std::size_t columns = obtainDataCountX();
    const std::size_t rows = obtainDataCountY();
    // Clears the former cells, so it has to come before names and values are added.
    prepareContentCells({static_cast<int>(columns), static_cast<int>(rows)});
    for (std::size_t y = 0; y < rows; ++y)
        m_contentPanel->addHintLeftInfo(y, obtainRowLabelAtIndex(y));
    // Columns outside and rows inside give the order {0, 0}, {0, 1} and so on to {1, 0}, in which
    // addValueInfo can append at the end.
    for (std::size_t x = 0; x < columns; ++x) {
        m_contentPanel->addHintTopInfo(x, obtainColumnLabelAtIndex(x));
        for (std::size_t y = 0; y < rows; ++y)
            _layoutContentCell(x, y, obtainDataAtIndex(x, y), obtainDataStringAtIndex(x, y));
    }
}

/// All of them.
bool CqHeatMapChart::fitsValues(int width)
{
    // Stops at the first figure that is too wide. Without any figures the answer is true.
    return std::ranges::all_of(m_contentPanel->getValueInfo(), [this, width](const auto& entry) {
        return !m_ruler->isWider(entry.second.text, m_contentPanel->getTextProperty(), width);
    });
}

void CqHeatMapChart::_layoutContentCell(std::size_t x, std::size_t y, double value,
                                        const std::string& valueText)
{
    // A cell without a value gets no entry at all: the panel paints it in its empty colour and
    // shows no tooltip there.
    if (isValue(value))
        m_contentPanel->addValueInfo(x, y, obtainGradientColor(value), valueText);
}

// The legend lies along the cells. Where only its whole row has room for the figures, they come first.

void CqHeatMapChart::_layoutLegend(CqRect legendRect)
{
    const bool isShown = m_showChartLegend && !cqIsEmptyRect(legendRect);
    m_legend->setVisible(isShown);
    m_legend->setIsDiverging(m_isDiverging);
    m_legend->setMinColor(m_minColor);
    m_legend->setCenterColor(m_centerColor);
    m_legend->setMaxColor(m_maxColor);
    m_legend->setLabelColor(m_chartLegendLabelColor);
    const CqRect content = m_contentPanel->getRect();
    if (isShown && m_legend->getStyle() == CqArrangement::Vertical) {
        // The rectangle starts level with the chart, so content.y leads past column names on top
        // to the first row.
        legendRect.y += content.y;
        legendRect.height = m_contentHeight;
    } else if (isShown
               && (m_legend->hasRoomForBoth(m_contentWidth) || !m_legend->hasRoomForBoth(legendRect.width))) {
        // Say that both figures need 100 pixels. Cells 120 wide take the legend. With cells 80
        // wide and a row of 130 it keeps the row; with a row of 90 neither has room for both, so
        // it lies along the cells again.
        legendRect.x = m_backgroundPanel->getRect().x + content.x;
        legendRect.width = m_contentWidth;
    }
    m_legend->setRect(legendRect);
}
