/*
 * Turns the chart's data into the lines of one layout. `_updateLines` sets the axis offsets, then
 * the plot and the looks of the lines, gathers the categories on show as columns, and last walks
 * those columns once per line to add its points. The order matters: pixel positions need the
 * offsets, and the placing of labels needs the plot. Stacking is worked out per column, over its
 * lines, so heights are ready before the first point is made.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqTolerance.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int labelRoom = 20; // pixels that a label needs above or below its point

// Past the end it gives a default value, 0 for a number, so a line without a cached average or
// extreme still gets one.
template<class T>
T at(const std::vector<T>& values, std::size_t index)
{
    return index < values.size() ? values[index] : T();
}

} // namespace

void CqLineChartDataView::_updateLines()
{
    const CqAxisChartDataSource data(m_xyAxisChart->getDataUser());
    // Leaving here keeps the lines of the layout before, since they are cleared further down.
    if (!data || !m_lineChartProperty || !m_xAxis || !m_xAxisTickLabelView || !m_xAxisCacheData || !m_yAxis
        || !m_yAxisCacheData)
        return;
    // Comes before the check of the count, so a chart type without values keeps no lines of an
    // earlier layout.
    m_lines->clear();
    const std::size_t count = data.user()->obtainValueCount(m_chartType);
    if (count == 0)
        return;
    m_xAxisOffset = obtainAxisOffset(m_xAxis);
    m_yAxisOffset = obtainAxisOffset(m_yAxis);
    // Groups name the lines if there are groups and either the lines are split or no value is
    // split at all. Otherwise a line has the label of its value.
    const bool isGrouped = m_supportGroup && cqDataCount(data->obtainGroupCount(data.user())) != 0
        && (data.user()->areLinesSplit(*data.provider()) || !data.user()->isAnyValueSplit(*data.provider()));
    prepareLines(isGrouped);
    const std::vector<Column> columns = obtainVisibleColumns(data);
    for (std::size_t line = 0; line < count; ++line)
        addPoints(data, columns, line, obtainLineName(data, line, isGrouped), *addLine(line));
    m_lines->update();
}

void CqLineChartDataView::prepareLines(bool isGrouped)
{
    const int top = obtainY(m_yAxisCacheData->m_axisMaxValue);
    const int bottom = obtainY(m_yAxisCacheData->m_axisMinValue);
    // Reaches one step past the last category: with 5 of them, `obtainX(5)` asks the axis for 6,
    // while the last stands at 5.
    m_paintRect = {0, top, obtainX(m_xAxisCacheData->m_categoryCount), bottom - top};
    // The clip of the scroll view is in its own coordinates and has to be moved into those of this
    // view before the two are cut.
    CqRect seen = getBoundingRect();
    if (m_scrollView)
        seen = cqIntersectionRect(seen, translateRect(m_scrollView->obtainClipRect(), m_scrollView, this));

    m_lines->setParentChart(m_xyAxisChart);
    m_lines->setParentDataView(this);
    m_lines->setRect(getContentRect());
    m_lines->setPaintRect(m_paintRect);
    m_lines->setScrollRect(seen);
    m_lines->setUseStack(isStacked());
    m_lines->setUsePercentStack(isStackedTo100());
    m_lines->setShowColumnTotal(isStacked() || isGrouped);
    m_lines->setShowMarkers(true); // without them, nothing could be highlighted
    m_lines->setAutoHideMarkers(!m_lineChartProperty->getShowMarker());
    m_lines->setLineStyle(m_lineChartProperty->getLineStyle());
    m_lines->setMarkerStyle(m_lineChartProperty->getMarkerStyle());
    m_lines->setLineSymbolStyle(m_lineSymbolStyle);
    m_lines->setDrawLine(m_drawLine);
    m_lines->setDrawArea(m_drawArea);
}

/// A far value has to stay on its side, however far it is.
int CqLineChartDataView::obtainX(std::size_t category) const
{
    // Categories count from 0, places on the axis from 1: category 0 stands at 1.0.
    const CqPoint place = m_xAxis->obtainValuePositionInAxis(static_cast<double>(category) + 1.0);
    // Added as `long long`, since the sum of two ints can overflow: 2147483600 + 100 could wrap to
    // a negative place, on the other side of the plot.
    return cqClampToInt(static_cast<long long>(place.x) + m_xAxisOffset.x);
}

int CqLineChartDataView::obtainY(double value) const
{
    const CqPoint place = m_yAxis->obtainValuePositionInAxis(value);
    return cqClampToInt(static_cast<long long>(place.y) + m_yAxisOffset.y);
}

// Data.

CqLineChartDataView::Datum CqLineChartDataView::obtainDatum(const CqAxisChartDataSource& data,
                                                            std::size_t line, std::size_t category) const
{
    CqAxisChartDataUser& user = *data.user();
    Datum datum;
    // The data user would count what is no number as generated, too.
    const std::size_t index = user.getYAxisUserData()->m_valueIndexes.at(m_chartType).at(line);
    // Asked with the index from `m_valueIndexes`, whereas the calls below take the line's own
    // number within the chart type.
    datum.isGenerated = data->obtainValueDataIsGenerated(&user, {index, category});
    if (datum.isGenerated || user.obtainValueIsNull(m_chartType, {line, category}))
        return datum;
    const double value = user.obtainValueData(m_chartType, {line, category});
    // NaN and infinity count as missing but not as generated, so without stacking they break the
    // line. Value and height stay 0 and don't spoil the sums of the column.
    datum.isMissing = !std::isfinite(value);
    if (!datum.isMissing)
        datum.value = datum.height = value;
    return datum;
}

std::vector<CqLineChartDataView::Datum>
CqLineChartDataView::obtainColumnData(const CqAxisChartDataSource& data, std::size_t category) const
{
    std::vector<Datum> column;
    double total = 0.0;
    for (std::size_t line = 0; line < data.user()->obtainValueCount(m_chartType); ++line) {
        column.push_back(obtainDatum(data, line, category));
        total += std::fabs(column.back().value);
    }
    const bool is100Percent = isStackedTo100();
    double positives = 0.0;
    double negatives = 0.0;
    double percentages = 0.0;
    // With 30, -10 and 60 the total is 100 and the shares are 30, 10 and 60. Stacked, the heights
    // are 30, -10 and 90, as negative values pile up on their own; stacked to 100, they are 30, 40
    // and 100.
    for (Datum& datum : column) {
        // A column of zeros or without data has no total to divide by; its shares are 0.
        datum.percentage = total >= cqTolerance ? std::fabs(datum.value) / total * 100.0 : 0.0;
        percentages += datum.percentage;
        double& pile = datum.value < 0.0 ? negatives : positives;
        pile += datum.value;
        // A missing datum adds 0 and so gets the height reached before it, which is where
        // `addFlatPlace` puts it.
        if (isStacked())
            datum.height = is100Percent ? percentages : pile;
    }
    // An area can't go on over a category where others have their values: it is flat there.
    if (isStacked() && !std::ranges::all_of(column, &Datum::isMissing))
        for (Datum& datum : column) {
            datum.isFlat = datum.isMissing;
            datum.isGenerated = false;
        }
    return column;
}

/// Whether its values can be told as shares of their total: one alone says nothing so.
bool CqLineChartDataView::hasShares(const std::vector<Datum>& column) const
{
    std::vector<double> amounts;
    for (const Datum& datum : column)
        if (!datum.isMissing)
            amounts.push_back(datum.value);
    return amounts.size() > 1 && (isStackedTo100() || cqHaveShares(amounts));
}

/// Those on show, and one more beyond each end.
std::vector<CqLineChartDataView::Column>
CqLineChartDataView::obtainVisibleColumns(const CqAxisChartDataSource& data)
{
    std::vector<Column> columns;
    for (const double tick : m_xAxisTickLabelView->obtainVisibleTicks()) {
        // Ticks beyond the data have no category: with 5 of them, 0 and 6 are dropped. This also
        // keeps `tick - 1.0` from being negative in the cast below.
        if (tick < 1.0 || tick > static_cast<double>(m_xAxisCacheData->m_categoryCount))
            continue;
        Column& column = columns.emplace_back();
        column.category = static_cast<std::size_t>(tick - 1.0);
        column.label = m_xAxisTickLabelView->obtainTickLabel(tick);
        m_xyAxisChart->obtainXAxisRawValue({0, column.category}, column.rawValue);
        column.data = obtainColumnData(data, column.category);
        column.hasShares = hasShares(column.data);
    }
    return columns;
}

// Lines.

std::string CqLineChartDataView::obtainLineName(const CqAxisChartDataSource& data, std::size_t line,
                                                bool isGrouped) const
{
    if (!isGrouped)
        return data.user()->obtainValueLabel(m_chartType, line);
    std::string name;
    // The group's index is the line's entry in `m_valueIndexes`; `at` throws for a line without
    // one.
    const std::size_t group = data.user()->getYAxisUserData()->m_valueIndexes.at(m_chartType).at(line);
    data.user()->obtainFormattedDataWithSortedIndexPath({0, group}, name);
    return name;
}

CqLineSegment* CqLineChartDataView::addLine(std::size_t line)
{
    CqLineSegment* const segment = m_lines->addLineSegment();
    segment->setRect(getContentRect());
    segment->setColor(m_xyAxisChart->obtainColorOfValue(m_chartType, line));
    segment->setZeroReference(obtainY(0.0));
    segment->setAverage(at(m_yAxisCacheData->m_averageValues, line));
    // Categories count from 0, so the last of 5 is 4.
    segment->setMaxTick(m_xAxisCacheData->m_categoryCount - 1);
    segment->getMinValues().push_back(at(m_yAxisCacheData->m_minValues, line));
    segment->getMaxValues().push_back(at(m_yAxisCacheData->m_maxValues, line));
    segment->setValueOption(m_lineChartProperty->getValueOption());
    segment->setShowPointLabel(m_lineChartProperty->getShowPointLabel()
                               && m_xyAxisChart->obtainValueVisibility(m_chartType, line));
    return segment;
}

void CqLineChartDataView::addPoints(const CqAxisChartDataSource& data, const std::vector<Column>& columns,
                                    std::size_t line, const std::string& name, CqLineSegment& segment)
{
    const std::size_t valueIndex = data.user()->obtainProviderPath(m_chartType, {line}).front();
    CqLinePoint* previous = nullptr;
    double previousHeight = 0.0;
    for (const Column& column : columns) {
        const Datum& datum = column.data[line];
        if (datum.isFlat) {
            // It takes no part in the links between points, so the next datum is linked to the one
            // before the flat place.
            addFlatPlace(column, line, segment);
            continue;
        }
        // The steps keep the points in order from left to right: the one before the view, the
        // break, the one after. A single column is both first and last and looks in both
        // directions.
        if (datum.isMissing) {
            // Lines that go on outside of the view have to leave it.
            if (&column == &columns.front())
                addPointBeyond(data, column, -1, line, segment);
            // A generated place gets no point at all, so the line runs on to the next one.
            if (!datum.isGenerated)
                addPoint(column, line, segment);
            if (&column == &columns.back())
                addPointBeyond(data, column, 1, line, segment);
            continue;
        }
        CqLinePoint* const point = addPoint(column, line, segment);
        point->setDataLabel(name);
        point->setValueIndex(valueIndex);
        const int y = point->getCenter().y;
        // In a plot from y 10 to 210, a point at 25 has its label below and one at 195 has it
        // above, to keep it in the plot. In between the heights decide: above after a rise, below
        // after a fall, as at the previous point if level. The first point is compared with 0, so
        // a positive one is labelled above.
        if (y < m_paintRect.y + labelRoom)
            point->setLabelPosition(CqPosition::Bottom);
        else if (y > cqMaxY(m_paintRect) - labelRoom || datum.height > previousHeight)
            point->setLabelPosition(CqPosition::Top);
        else if (datum.height < previousHeight)
            point->setLabelPosition(CqPosition::Bottom);
        else if (previous)
            point->setLabelPosition(previous->getLabelPosition());

        point->setPreviousPoint(previous);
        if (previous)
            previous->setNextPoint(point);
        m_lines->updateColRawValueLinePointsMap(column.rawValue.c_str(), point);
        previous = point;
        previousHeight = datum.height;
    }
}

/// Without a datum, it is a point that breaks the line.
CqLinePoint* CqLineChartDataView::addPoint(const Column& column, std::size_t line, CqLineSegment& segment)
{
    const Datum& datum = column.data[line];
    // The 0 is no place in the plot; `setIsValid` below marks the point as a break.
    const int y = datum.isMissing ? 0 : obtainY(datum.height);
    CqLinePoint* const point =
        segment.addPoint({obtainX(column.category), y}, static_cast<long long>(column.category));
    point->setIsValid(!datum.isMissing);
    point->setColumnLabel(column.label);
    point->setColumnRawValue(column.rawValue);
    if (datum.isMissing)
        return point;
    const CqColor color = segment.getColor();
    const CqLineChartProperty& property = *m_lineChartProperty;
    point->setColor(color);
    point->setLabelColor(property.obtainDataLabelColor(datum.value).value_or(color));
    // Beyond the range that the host has set, there is nothing to label.
    const bool isInPlot = y >= m_paintRect.y && y <= cqMaxY(m_paintRect);
    point->setShowValueLabel(isInPlot && property.getShowDataLabels());
    // The share is left out where it tells nothing, unless value labels are off and the point
    // would have neither.
    point->setShowPercentageLabel(isInPlot && property.getShowDataLabelPercentages()
                                  && (column.hasShares || !property.getShowDataLabels()));
    point->setValue(datum.value);
    point->setWeight(datum.percentage);
    if (m_yAxisDataFormat) {
        point->setDataValueLabel(formatValue(datum.value));
        point->setDecimalSeparator(m_yAxisDataFormat->getDecimalSeparator());
    }
    return point;
}

/// The area has no height there: it lies on those before it. Nobody sees that point, nor finds it by its
/// category.
void CqLineChartDataView::addFlatPlace(const Column& column, std::size_t line, CqLineSegment& segment)
{
    constexpr long long noCategory = -1;
    segment.addPoint({obtainX(column.category), obtainY(column.data[line].height)}, noCategory)
        ->setVisible(false);
}

/// The next datum of the line outside of the view, hidden: only the way there is seen.
void CqLineChartDataView::addPointBeyond(const CqAxisChartDataSource& data, const Column& column,
                                         int direction, std::size_t line, CqLineSegment& segment)
{
    const auto count = static_cast<std::size_t>(m_xAxisCacheData->m_categoryCount);
    // Unsigned: one before the first is beyond all.
    for (std::size_t category = column.category + direction; category < count; category += direction) {
        // This looks at one line alone. Whether a missing datum is flat depends on the others in
        // its column, which are read only when needed.
        const Datum datum = obtainDatum(data, line, category);
        if (datum.isMissing && isStacked())
            if (const Column next{category, {}, {}, obtainColumnData(data, category)}; next.data[line].isFlat)
                return addFlatPlace(next, line, segment);
        if (datum.isMissing && !datum.isGenerated && column.data[line].isGenerated)
            return; // the line ends before
        // Generated places are passed over, and so are blank ones if the column itself is a break.
        if (datum.isMissing)
            continue;
        // The whole column is worked out, as the height in a stack depends on the lines before
        // this one. Label and raw value stay empty, since the point is hidden.
        addPoint({category, {}, {}, obtainColumnData(data, category)}, line, segment)->setVisible(false);
        return;
    }
}
