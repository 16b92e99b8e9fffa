#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqHeatMapColumnHeaderPanel.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapLabel.h"
#include "charts/map/CqHeatMapLegend.h"
#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqSide.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "render/CqTableTextRuler.h"
#include "scene/CqRetirement.h"

#include <algorithm>
#include <cctype>
#include <cmath>

namespace
{

// Pixels.
constexpr int lineMargin = 8; // of both sides together
constexpr int maxRowBand = 250;
constexpr int maxColumnBand = 120;
constexpr int minCellWidthForValues = 5;
constexpr int figureGap = 1; // none, and 14 and 15 would read as 1415
constexpr int nameGap = 6;   // between names that reach over their columns: wider than the blanks in them

constexpr double slant = 60.0; // degrees

int shareOf(int length, std::size_t count)
{
    return cqFloorToInt(static_cast<double>(length) / static_cast<double>(count));
}

/// Titles and legend leave the cells at least as much as they take.
bool hasRoomFor(int thickness, int length)
{
    return length >= 2 * thickness;
}

std::vector<std::string> textsOf(const std::vector<CqHeatMapLabelData>& data, const CqChartDataFormat& format,
                                 CqChartDataType type, CqChartAggregateType aggregate)
{
    std::vector<std::string> texts;
    for (const CqHeatMapLabelData& entry : data)
        texts.push_back(entry.isNull || entry.isEmpty
                            ? entry.label
                            : cqChartValueText(format, entry.label, type, aggregate, entry.number));
    return texts;
}

/// Whether what is left of a shortened text would read like another figure or time: "2024", "Q3 2024". Names
/// may hold digits, too, such as "Region 12".
bool isFigure(const std::string& text, bool isTyped)
{
    const auto isDigit = [](unsigned char c) { return c >= '0' && c <= '9'; };
    const auto isLetter = [](unsigned char c) { return std::isalpha(c) || c >= 0xC0; }; // one for each code
    const auto digits = std::ranges::count_if(text, isDigit);
    return digits > 0 && (isTyped || digits >= std::ranges::count_if(text, isLetter));
}

} // namespace

void CqHeatMapChart::_customLayout(CqRect area)
{
    registerRightClickMenu(this, {});
    updateLabelTexts();
    m_legend->setLabelValues(obtainMinValue(), obtainMaxValue(), *m_valueDataFormat.get());
    CqRect chartRect, legendRect;
    _layoutChartRectLegendRectAndTitle(area, chartRect, legendRect);
    _layoutChart(chartRect);
    _layoutLegend(legendRect);
}

// Texts.

CqTextProperty CqHeatMapChart::obtainTextProperty(const std::string& fontName, int size, CqColor color)
{
    CqTextProperty property;
    property.font.fontName = fontName;
    property.font.fontSize = size;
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
    m_rowLabels.resize(obtainRowLabelCount());
    m_columnLabels.resize(obtainColumnLabelCount());
    const CqTextProperty property = obtainLabelProperty();
    measure(m_rowLabelWidths, m_rowLabels, m_rowDataType, property);
    measure(m_columnLabelWidths, m_columnLabels, m_columnDataType, property);
}

/// Only what has changed since the last layout: it is the dearest part of it.
void CqHeatMapChart::measure(LabelWidths& labels, const std::vector<std::string>& texts, CqChartDataType type,
                             const CqTextProperty& property)
{
    const bool areFigures = type != CqChartDataType::String;
    if (labels.font == property.font && labels.areFigures == areFigures && labels.texts == texts)
        return;
    const auto widthOf = [&property](const std::string& text) {
        return cqSharedLayoutHelper().getTextSize(text, property).width;
    };
    labels = {};
    labels.font = property.font;
    labels.areFigures = areFigures;
    labels.texts = texts;
    labels.ellipsis = cqCeilToInt(widthOf("…"));
    for (const std::string& text : texts) {
        const double width = widthOf(text);
        labels.widths.push_back(width);
        labels.widest = std::max(labels.widest, cqCeilToInt(width));
        if (isFigure(text, areFigures))
            labels.widestFigure = std::max(labels.widestFigure, cqCeilToInt(width));
        else
            labels.areAllFigures &= text.empty();
    }
}

// Legend and titles.

void CqHeatMapChart::_layoutChartRectLegendRectAndTitle(CqRect area, CqRect& chartRect, CqRect& legendRect)
{
    chartRect = area;
    legendRect = {};
    if (m_showChartLegend)
        separateLegend(area, chartRect, legendRect);
    placeColumnTitle(chartRect, legendRect);
    placeRowTitle(chartRect, legendRect);
    m_backgroundPanel->setRect(chartRect);
}

void CqHeatMapChart::separateLegend(CqRect area, CqRect& chartRect, CqRect& legendRect) const
{
    const int thickness = m_legend->obtainThickness();
    if (m_legend->getStyle() == CqArrangement::Horizontal) {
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

void CqHeatMapChart::placeColumnTitle(CqRect& chartRect, CqRect& legendRect)
{
    CqTextProperty property =
        obtainTextProperty(m_columnTitleFontName, m_columnTitleSize, m_columnTitleColor);
    property.textAlign = CqTextAlign::Center;
    const int height = cqCeilToInt(cqLineHeight(property)) + lineMargin;
    const bool isShown = m_showColumnTitle && hasRoomFor(height, std::min(chartRect.width, chartRect.height));
    m_columnTitle->setVisible(isShown);
    if (!isShown)
        return;
    const bool isVerticalLegend = m_legend->getStyle() == CqArrangement::Vertical;
    CqRect title = chartRect;
    title.height = height;
    chartRect.height -= height;
    if (isVerticalLegend)
        legendRect.height -= height;
    if (m_horizontalHeaderPosition == CqPosition::Bottom) {
        title.y += chartRect.height;
    } else {
        chartRect.y += height;
        if (isVerticalLegend)
            legendRect.y += height;
    }
    m_columnTitle->setText(m_columnTitleValue.empty() ? m_columnTitleText : m_columnTitleValue);
    m_columnTitle->setTextProperty(property);
    m_columnTitle->setRect(title);
}

/// Its text starts at the top left corner of its rectangle and runs upwards from there: so that one
/// lies below the rows.
void CqHeatMapChart::placeRowTitle(CqRect& chartRect, CqRect& legendRect)
{
    CqTextProperty property = obtainTextProperty(m_rowTitleFontName, m_rowTitleSize, m_rowTitleColor);
    property.textAlign = CqTextAlign::Center;
    const int width = cqCeilToInt(cqLineHeight(property)) + lineMargin;
    property.font.degree = -90.0;
    const bool isShown = m_showRowTitle && hasRoomFor(width, std::min(chartRect.width, chartRect.height));
    m_rowTitle->setVisible(isShown);
    if (!isShown)
        return;
    m_rowTitle->setText(m_rowTitleValue.empty() ? m_rowTitleText : m_rowTitleValue);
    m_rowTitle->setTextProperty(property);
    m_rowTitle->setRect({chartRect.x, cqMaxY(chartRect), width, chartRect.height});
    chartRect.x += width;
    chartRect.width -= width;
    if (m_legend->getStyle() == CqArrangement::Horizontal) {
        legendRect.x += width;
        legendRect.width -= width;
    }
}

// Panels and labels.

void CqHeatMapChart::_layoutChart(CqRect chartRect)
{
    _layoutChartPanel(chartRect);
    _layoutChartContent();
}

/// What the labels take from the cells. A band of 0 shows none.
struct CqHeatMapChart::Bands
{
    int row = 0;    ///< its width
    int column = 0; ///< its height
    int cellWidth = 0;
    int cellHeight = 0;
    int cellsWidth = 0; ///< of all columns
    bool isSlanted = false;
    bool isTooSmall = false; ///< for the figures among the names of columns
    int step = 1;            ///< from one name of a column that shows to the next

    /// In the middle of its step, which it may fill.
    bool hasName(int column, int count) const
    {
        return column % step == step / 2 && 2 * column + 1 + step <= 2 * count;
    }
};

void CqHeatMapChart::_layoutChartPanel(CqRect chartRect)
{
    const CqTextProperty property = obtainLabelProperty();
    const int lineHeight = cqCeilToInt(cqLineHeight(property));
    const CqSize size(chartRect.width, chartRect.height);
    const Bands bands = obtainBands(size, lineHeight);
    placePanels(bands, size);
    layoutLabels(bands, property, lineHeight);
}

/// Names need a line, and slanted ones a little more. Where they would cost others theirs, or the cells their
/// figures, they also need its margins.
CqHeatMapChart::Bands CqHeatMapChart::obtainBands(CqSize size, int lineHeight) const
{
    const int roomy = lineHeight + lineMargin;
    const Bands usual = chooseNames(size, lineHeight, {roomy, roomy});
    const Bands tight = chooseNames(size, lineHeight, {lineHeight + 2, lineHeight});
    const bool losesNames = (usual.row > 0 && tight.row == 0) || (usual.column > 0 && tight.column == 0);
    const bool losesFigures = m_showValue && usual.cellHeight >= roomy && tight.cellHeight < roomy;
    return losesNames || losesFigures ? usual : tight;
}

/// Labels go where cells are too small for them, first those of the rows, and where nothing else would fit.
/// What went asks again once the others have gone, too: rows are higher then. Before that, names of columns
/// may be short, if that leaves the rows a line with its margins. Of figures that have no room side by side,
/// some show.
CqHeatMapChart::Bands CqHeatMapChart::chooseNames(CqSize size, int lineHeight, CqSize smallestCell) const
{
    const bool hasRowLabels = m_showRowLabel && !m_rowLabels.empty();
    const bool hasColumnLabels = m_showColumnLabel && !m_columnLabels.empty();
    const auto lackRoomForRows = [](const Bands& bands, int lowest) {
        return bands.row > 0 && (bands.cellHeight < lowest || bands.cellWidth < 1);
    };
    Bands bands = obtainBands(size, lineHeight, hasRowLabels, hasColumnLabels);
    if (lackRoomForRows(bands, lineHeight + lineMargin))
        bands = obtainBands(size, lineHeight, hasRowLabels, hasColumnLabels, ColumnNames::Short);
    if (lackRoomForRows(bands, smallestCell.height))
        bands = obtainBands(size, lineHeight, false, hasColumnLabels);
    if (bands.isTooSmall || (bands.cellWidth < smallestCell.width && m_columnLabelWidths.areAllFigures)) {
        bands = obtainBands(size, lineHeight, hasRowLabels, hasColumnLabels, ColumnNames::Some);
        if (lackRoomForRows(bands, smallestCell.height))
            bands = obtainBands(size, lineHeight, false, hasColumnLabels, ColumnNames::Some);
    }
    const bool areTooNarrow = bands.cellWidth < smallestCell.width && !m_columnLabelWidths.areAllFigures;
    if (bands.column > 0 && (areTooNarrow || bands.cellHeight < 1 || bands.isTooSmall)) {
        bands = obtainBands(size, lineHeight, hasRowLabels, false);
        if (lackRoomForRows(bands, smallestCell.height))
            bands = obtainBands(size, lineHeight, false, false);
    }
    return bands;
}

CqHeatMapChart::Bands CqHeatMapChart::obtainBands(CqSize size, int lineHeight, bool hasRowLabels,
                                                  bool hasColumnLabels, ColumnNames names) const
{
    Bands bands;
    const int forFigures = m_rowLabelWidths.widestFigure + lineMargin;
    if (hasRowLabels)
        bands.row = std::min({m_rowLabelWidths.widest + lineMargin, maxRowBand, size.width / 2});
    if (hasRowLabels && bands.row < forFigures) // which can't be shortened
        bands.row = 3 * forFigures <= 2 * size.width ? forFigures : 0;
    bands.cellsWidth = size.width - bands.row;
    bands.cellWidth = shareOf(bands.cellsWidth, obtainDataCountX());
    if (hasColumnLabels)
        addColumnBand(bands, size.height, lineHeight, names);
    bands.cellHeight = shareOf(size.height - bands.column, obtainDataCountY());
    return bands;
}

/// Names are slanted where they don't fit side by side. Where that would leave no line of text to the rows,
/// they stay level as long as most of them show whole, or half of the widest one, or a fifth if that is enough,
/// and else end within half of the height. Only words may be shortened: figures show whole or not at all.
void CqHeatMapChart::addColumnBand(Bands& bands, int height, int lineHeight, ColumnNames which) const
{
    const int level = lineHeight + lineMargin;
    const LabelWidths& names = m_columnLabelWidths;
    const int room = bands.cellWidth - lineMargin;
    bands.column = level;
    if (room >= names.widest)
        return;
    if (which == ColumnNames::Some) {
        const int count = static_cast<int>(obtainDataCountX());
        bands.step = (names.widest + nameGap) / std::max(bands.cellWidth, 1) + 1;
        const bool hasTwo = bands.hasName(bands.step / 2 + bands.step, count); // one would name all columns
        bands.isTooSmall = !hasTwo || !hasRoomFor(level, height);
        return;
    }
    const double rise = std::sin(cqToRadians(slant));
    const int forFigures = names.widestFigure > 0 ? lineHeight + cqCeilToInt(names.widestFigure * rise) : 0;
    const int slanted = std::max(
        std::min(level + cqTruncToInt((names.widest + lineMargin) * rise), maxColumnBand), forFigures);
    const int cellHeight = shareOf(height - slanted, obtainDataCountY());
    const bool isShortEnough = which == ColumnNames::Short || cellHeight < 1;
    const int shortest = hasRoomFor(level, height) ? names.widest / 5 : names.widest / 2 - names.ellipsis;
    const int fewest = isShortEnough ? std::max(shortest, names.ellipsis) : names.widest / 2;
    const auto wholeCount =
        std::ranges::count_if(names.widths, [&bands](double width) { return width < bands.cellWidth; });
    const bool showsMost = 2 * wholeCount > std::ssize(names.widths) && 2 * room >= names.widest;
    const bool showsEnough =
        showsMost || names.widestFigure == names.widest || room - names.ellipsis >= fewest;
    if (cellHeight < level && showsEnough && bands.cellWidth >= names.widestFigure + figureGap)
        return;

    const int width = bands.cellsWidth;
    bands.isSlanted = true;
    const bool mustEndEarlier = cellHeight < level && cellHeight > 0; // without any height, names go
    bands.column = mustEndEarlier ? std::min(slanted, height / 2) : slanted;
    leaveRoomForOverhang(bands, lineHeight);
    bands.isTooSmall = bands.column < forFigures || (forFigures > 0 && cellHeight < 1)
        || !hasRoomForLastFigure(bands, width, lineHeight);
}

/// Slanted names lean over the columns after theirs, and the last ones over what lies beside the cells.
void CqHeatMapChart::leaveRoomForOverhang(Bands& bands, int lineHeight) const
{
    const double length = (bands.column - lineHeight) / std::sin(cqToRadians(slant)); // of the longest one
    const int room = bands.cellsWidth;
    int cellWidth = bands.cellWidth;
    for (std::size_t i = 1; i < m_columnLabelWidths.widths.size(); ++i) {
        const double overhang =
            std::min(m_columnLabelWidths.widths[i], length) * std::cos(cqToRadians(slant));
        cellWidth = std::min(cellWidth, shareOf(room - lineHeight - cqCeilToInt(overhang), i));
    }
    if (cellWidth == bands.cellWidth)
        return;
    // The last names rather end earlier than cost all columns theirs.
    bands.cellWidth = std::max(cellWidth, std::min(bands.cellWidth, lineHeight + lineMargin));
    bands.cellsWidth = bands.cellWidth * static_cast<int>(obtainDataCountX());
}

bool CqHeatMapChart::hasRoomForLastFigure(const Bands& bands, int width, int lineHeight) const
{
    if (m_columnLabelWidths.widestFigure == 0)
        return true;
    const int start = static_cast<int>(obtainDataCountX() - 1) * bands.cellWidth;
    const double overhang = m_columnLabelWidths.widestFigure * std::cos(cqToRadians(slant));
    return start + obtainLean(lineHeight) + overhang <= width;
}

/// How far from the start of its column a slanted name stands, by the height of its line.
int CqHeatMapChart::obtainLean(int lineHeight) const
{
    return m_horizontalHeaderPosition == CqPosition::Top
        ? cqFloorToInt(lineHeight * std::sin(cqToRadians(slant)))
        : lineHeight;
}

void CqHeatMapChart::placePanels(const Bands& bands, CqSize size)
{
    const bool isOnTop = m_horizontalHeaderPosition == CqPosition::Top;
    const CqRect content(bands.row, isOnTop ? bands.column : 0, bands.cellsWidth, size.height - bands.column);
    m_rowLabelPanel->setVisible(bands.row > 0);
    m_columnLabelPanel->setVisible(bands.column > 0);
    m_contentPanel->setVisible(true);
    m_contentPanel->setRect(content);
    m_rowLabelPanel->setRect({0, content.y, bands.row, content.height});
    m_columnLabelPanel->setRect(
        {content.x, isOnTop ? 0 : content.height, size.width - content.x, bands.column});
}

void CqHeatMapChart::layoutLabels(const Bands& bands, const CqTextProperty& property, int lineHeight)
{
    const std::size_t rows = bands.row > 0 ? obtainDataCountY() : 0;
    const auto& rowLabels = prepareLabelsAtPanel(m_rowLabelPanel, rows);
    for (std::size_t i = 0; i < rows; ++i)
        _layoutRowLabel(dynamic_cast<CqLabel*>(rowLabels[i]), lineHeight,
                        cqTruncToInt(m_rowLabelWidths.widths[i]), property, m_rowLabels[i],
                        {0, static_cast<int>(i) * bands.cellHeight, bands.row, bands.cellHeight});
    const std::size_t columns = bands.column > 0 ? obtainDataCountX() : 0;
    const auto& columnLabels = prepareLabelsAtPanel(m_columnLabelPanel, columns);
    for (std::size_t i = 0; i < columns; ++i) {
        const int column = static_cast<int>(i);
        const bool hasName = bands.hasName(column, static_cast<int>(columns));
        CqRect rect(column * bands.cellWidth, 0, bands.cellWidth, bands.column);
        if (hasName)
            rect = cqInsetRect(rect, -(bands.step - 1) * bands.cellWidth / 2, 0);
        _layoutColumnLabel(dynamic_cast<CqLabel*>(columnLabels[i]), lineHeight,
                           hasName ? cqTruncToInt(m_columnLabelWidths.widths[i]) : 0, property,
                           hasName ? m_columnLabels[i] : "", rect, bands.isSlanted, column);
        auto* const label = dynamic_cast<CqHeatMapLabel*>(columnLabels[i]);
        if (label && !hasName) { // only the tooltip has it
            label->getHintInfo()->title = m_columnLabels[i];
            label->setRowShowLabelHint(true);
        }
    }
}

const std::vector<CqObject*>& CqHeatMapChart::prepareLabelsAtPanel(CqHeatMapPanel* panel, std::size_t count)
{
    while (panel->getChildrenCount() > count)
        CqRetirement::retire(panel->getChildren().back());
    while (panel->getChildrenCount() < count)
        panel->addChild(new CqHeatMapLabel);
    return panel->getChildren();
}

void CqHeatMapChart::_layoutRowLabel(CqLabel* label, int textHeight, int textWidth, CqTextProperty property,
                                     const std::string& text, CqRect rect)
{
    property.color = m_rowLabelColor;
    rect.y += cqFloorToInt((rect.height - textHeight) * 0.5);
    rect.height = textHeight;
    rect.width = label->getParent()->getRect().width - lineMargin / 2;
    label->setText(text);
    label->setTextProperty(property);
    label->setRect(rect);
    if (auto* const own = dynamic_cast<CqHeatMapLabel*>(label)) {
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
    const int cellWidth = rect.width;
    if (!isSlanted && textWidth >= cellWidth) // else shortened names would touch
        rect = cqInsetRect(rect, lineMargin / 2, 0);
    property.color = m_columnLabelColor;
    property.textAlign = isSlanted ? CqTextAlign::Left : CqTextAlign::Center;
    const bool isOnTop = m_horizontalHeaderPosition == CqPosition::Top;
    if (isSlanted && cqIsAboveOrBelow(m_horizontalHeaderPosition)) {
        property.font.degree = isOnTop ? -slant : slant;
        const int panelWidth = label->getParent()->getRect().width;
        if (isOnTop) {
            rect.y = rect.height - textHeight;
            rect.height = rect.y;
            rect.width = panelWidth - rect.x - obtainLean(textHeight);
        } else {
            rect.x += obtainLean(textHeight);
            rect.height -= cqCeilToInt(textHeight * std::cos(cqToRadians(slant)));
            rect.width = panelWidth - rect.x;
        }
    }
    label->setText(text);
    label->setTextProperty(property);
    label->setRect(rect);
    if (auto* const own = dynamic_cast<CqHeatMapLabel*>(label)) {
        own->setIndex(index);
        own->getHintInfo()->title = text;
        const double room = cqLineRoom({static_cast<double>(rect.width), static_cast<double>(rect.height)},
                                       property.font.degree);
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
    CqTextProperty& property = m_contentPanel->getTextProperty();
    property.font.fontName = m_fontName;
    property.font.fontSize = m_fontSize;
    property.font.isBold = true;
    property.color = m_fontColor;
    m_contentPanel->setTextHeight(lineHeight);

    bool showValues =
        m_showValue && cell.height >= lineHeight + lineMargin && cell.width >= minCellWidthForValues;
    for (const auto& [place, value] : m_contentPanel->getValueInfo())
        showValues = showValues && fitsValue(value.text, cell.width);
    m_contentPanel->setShowValue(showValues);
}

/// All names, also where the tooltip has none: a text keeps them for a chart without a provider.
void CqHeatMapChart::fillCells()
{
    const std::size_t columns = obtainDataCountX();
    const std::size_t rows = obtainDataCountY();
    prepareContentCells({static_cast<int>(columns), static_cast<int>(rows)});
    for (std::size_t y = 0; y < rows; ++y)
        m_contentPanel->addHintLeftInfo(y, obtainRowLabelAtIndex(y));
    for (std::size_t x = 0; x < columns; ++x) {
        m_contentPanel->addHintTopInfo(x, obtainColumnLabelAtIndex(x));
        for (std::size_t y = 0; y < rows; ++y)
            _layoutContentCell(x, y, obtainDataAtIndex(x, y), obtainDataStringAtIndex(x, y));
    }
}

bool CqHeatMapChart::fitsValue(const std::string& text, int cellWidth)
{
    return !m_valueRuler->isWider(text, m_contentPanel->getTextProperty(), cellWidth - lineMargin);
}

void CqHeatMapChart::_layoutContentCell(std::size_t x, std::size_t y, double value,
                                        const std::string& valueText)
{
    if (isValue(value))
        m_contentPanel->addValueInfo(x, y, obtainGradientColor(value), valueText);
}

// The legend lies along the cells.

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
        legendRect.y += content.y;
        legendRect.height = m_contentHeight;
    } else if (isShown) {
        legendRect.x += content.x;
        legendRect.width = m_contentWidth;
    }
    m_legend->setRect(legendRect);
}
