/*
 * Gives the visible categories or ranges of values their bars and puts each in its place along the
 * axes. customLayout() settles the orientation, which the measuring methods read, lays out
 * discrete or continuous bars, then the labels that depend on them. Both layouts collect ascending
 * categories, let a BarPool reuse the former bars and place each with placeBar(). They remember
 * the ticks or indexes they have served, so that the next layout needn't prepare those bars again.
 */
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqRounding.h"
#include "render/CqPixelCache.h"
#include "scene/CqRetirement.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

/// The bars of a layout: first those that the last one has left, then new ones.
class CqBarChartDataView::BarPool
{
public:
    /// `categories` are all that are to get a bar, in ascending order.
    BarPool(CqBarChartDataView& view, const std::vector<std::size_t>& categories) : m_view(view)
    {
        // Taking the whole map away and putting back what is wanted keeps a bar with its category,
        // so its content can stay. The binary search needs the ascending order.
        for (const auto& [category, bar] : std::exchange(view.m_stackedBars, {})) {
            if (std::ranges::binary_search(categories, category))
                view.m_stackedBars.emplace(category, bar);
            else
                m_spare.push_back(bar);
        }
    }
    // Runs when the layout function returns, so a bar that no category has taken by then is
    // retired.
    ~BarPool()
    {
        for (CqStackedBar* bar : std::views::reverse(m_spare)) // as CqBarChartDataView::takeBars does
            CqRetirement::retire(bar);
    }
    BarPool(const BarPool&) = delete;
    BarPool& operator=(const BarPool&) = delete;

    /// With `rebuild`, also a bar that is there already is filled anew.
    CqStackedBar& obtain(const CqAxisChartDataSource& data, std::size_t category, bool rebuild,
                         bool labelFromTickLabel)
    {
        CqStackedBar*& bar = m_view.m_stackedBars[category];
        // Settled before a spare bar is taken, as that one still has the content of another
        // category and must be prepared anew.
        const bool isBuilt = bar && !rebuild;
        if (!bar)
            bar = takeSpare();
        if (!isBuilt)
            m_view.prepareStackedBar(bar);
        m_view.buildStackedBar(data.provider(), data.user(), bar, category, isBuilt, labelFromTickLabel);
        return *bar;
    }

private:
    CqStackedBar* takeSpare()
    {
        if (m_spare.empty()) {
            CqStackedBar* const bar = m_view.createStackedBar();
            m_view.addChild(bar);
            return bar;
        }
        CqStackedBar* const bar = m_spare.back();
        m_spare.pop_back();
        return bar;
    }

    CqBarChartDataView& m_view;
    std::vector<CqStackedBar*> m_spare;
};

std::vector<double> CqBarChartDataView::obtainVisibleXTicks()
{
    return m_xAxisTickLabelView ? m_xAxisTickLabelView->obtainVisibleTicks() : std::vector<double>();
}

bool CqBarChartDataView::hasAxes() const
{
    return m_xyAxisChart && m_xAxis && m_yAxis && m_xAxisTickLabelView && m_yAxisTickLabelView;
}

void CqBarChartDataView::customLayout()
{
    if (!hasAxes())
        return;
    m_thinBars->clear();
    m_isYAxisHorizontal = m_yAxis->getVectorNotationX() != 0 && m_yAxis->getVectorNotationY() == 0;
    if (m_highlightLayer)
        m_highlightLayer->registerPaint([this](CqPaintConfig* config) { paintHighlightBand(config); });
    if (isContinuousLayout())
        layoutContinuousBars();
    else
        layoutDiscreteBars();
    layoutLabels();
    // The marked category may have moved, or its bar may be gone or out of view; then the empty
    // rect ends the highlight.
    CqStackedBar* const highlighted = findHighlightedBar();
    moveHighlight(highlighted ? obtainBand(*highlighted) : CqDoubleRect());
    invalidate(); // the chart paints nobody who has just been laid out
}

bool CqBarChartDataView::isContinuousLayout()
{
    return m_xAxisCacheData && m_xAxisCacheData->m_isContinuousAxis;
}

bool CqBarChartDataView::isStacked() const
{
    return m_yAxisProperty && m_yAxisProperty->getIsStacked() && m_xyAxisChart
        && m_xyAxisChart->canStack(m_yAxisProperty);
}

bool CqBarChartDataView::isStackedTo100() const
{
    // The qualified call keeps to this class even where a derived one overrides isStacked(). Where
    // it holds, m_yAxisProperty is known not to be null.
    return CqBarChartDataView::isStacked() && m_yAxisProperty->getIs100PercentStacked();
}

bool CqBarChartDataView::isGroupedLayout()
{
    return m_yAxisProperty && !isStacked();
}

// How wide bars are.

/// As the settings want it. `maxValueCount`: the most data of one value in one category.
double CqBarChartDataView::obtainDefaultBarWidth(std::size_t maxValueCount)
{
    const bool isContinuous = m_barChartProperty->getDataStyle() == CqChartDataStyle::Continuous;
    // With a set width of 24, discrete bars get 24 if loose, 16 if medium, or 8 where medium
    // groups hold several values. A continuous setting of 5 gives 20, 10 or 5. Compact is one
    // pixel in either style.
    const double width = isContinuous ? m_barChartProperty->getBarWidthForContinuous() * 2.0
                                      : m_barChartProperty->getBarWidth() * 2.0 / 3.0;
    switch (m_barChartProperty->getDataDensity()) {
    case CqChartDataDensity::Loose:
        return isContinuous ? width * 2.0 : m_barChartProperty->getBarWidth();
    case CqChartDataDensity::Medium:
        return maxValueCount > 1 && isGroupedLayout() ? width * 0.5 : width;
    case CqChartDataDensity::Compact:
        return 1.0;
    }
    return 0.0;
}

double CqBarChartDataView::obtainBarWidth(double valueSpacing)
{
    const CqAxisChartDataSource data(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    const std::size_t valueCount = data ? data.user()->obtainValueCount(CqAxisChartType::Bar) : 0;
    if (valueCount == 0 || !m_barChartProperty)
        return 0.0;
    const std::size_t maxValueCount = m_yAxisCacheData ? m_yAxisCacheData->m_maxValueCount : 0;
    // A spacing of 0 asks for the width of the settings instead of a share of the room.
    if (valueSpacing == 0.0)
        return obtainDefaultBarWidth(maxValueCount);
    if (!isGroupedLayout())
        return valueSpacing;
    // How many stand side by side: with groups, as many as the fullest category has. A spacing of
    // 60 with 3 of them gives 20 each.
    const std::size_t neighbors = hasGroupData() ? maxValueCount : valueCount;
    return neighbors > 0 ? valueSpacing / static_cast<double>(neighbors) : 0.0;
}

double CqBarChartDataView::obtainMinXAxisValueSpacing()
{
    const CqAxisChartDataSource data(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    const std::size_t valueCount = data ? data.user()->obtainValueCount(CqAxisChartType::Bar) : 0;
    if (valueCount == 0 || !m_barChartProperty)
        return 0.0;
    double width = obtainBarWidth(0.0);
    // Room for the bars side by side, to which a gap is added below. Medium discrete bars with a
    // set width of 24, three values and no groups, one datum each: 16 * 3 = 48, and floor(48 / 3)
    // = 16 more make 64.
    if (isGroupedLayout())
        width *= static_cast<double>(!hasGroupData()        ? valueCount
                                         : m_yAxisCacheData ? m_yAxisCacheData->m_maxValueCount
                                                            : 0);
    const CqChartDataDensity density = m_barChartProperty->getDataDensity();
    if (density == CqChartDataDensity::Compact)
        return 0.0;
    if (m_barChartProperty->getDataStyle() == CqChartDataStyle::Continuous)
        return width + 1.0;
    return width
        + (density == CqChartDataDensity::Loose ? m_barChartProperty->getBarSpacing()
                                                : std::floor(width / 3.0));
}

bool CqBarChartDataView::beginsAtPlaces()
{
    return m_barChartProperty && m_barChartProperty->getBarAlignToRight();
}

/// Of a category's bar, before groups widen it.
CqBarChartDataView::BarWidth CqBarChartDataView::obtainDiscreteBarWidth()
{
    const double spacing = m_xAxis->obtainCurrentValueSpacing();
    if (m_barChartProperty && m_barChartProperty->getDataStyle() == CqChartDataStyle::Continuous)
        return {obtainBarWidth(spacing), 0.05, 0.5};
    if (m_xAxis->isScrollable())
        return {obtainBarWidth(0.0), 0.0, 0.0};
    // A fifth of the spacing stays free: 20 / 1.25 = 16 for the bars. Below thinBarWidth the gap
    // is instead taken off the finished bar in layoutDiscreteBars().
    if (spacing >= thinBarWidth)
        return {obtainBarWidth(spacing / 1.25), 0.0, 0.0};
    return {obtainBarWidth(spacing), 0.1, 0.0};
}

// Where bars stand.

CqBarChartDataView::Span CqBarChartDataView::obtainValueSpan(bool isRounded)
{
    const auto along = [this](auto point) -> double { return m_isYAxisHorizontal ? point.x : point.y; };
    const auto positionOf = [&](double value) {
        return isRounded ? along(obtainValuePositionOnAxis(m_yAxis, value))
                         : along(obtainDoubleValuePositionOnAxis(m_yAxis, value));
    };
    const auto [start, end] = std::minmax(
        {positionOf(m_yAxisCacheData->m_axisMinValue), positionOf(m_yAxisCacheData->m_axisMaxValue)});
    const CqRect bounds = getBoundingRect();
    const double low = m_isYAxisHorizontal ? bounds.x : bounds.y;
    const double high = low + (m_isYAxisHorizontal ? bounds.width : bounds.height);
    // Cut to the view: positions from -10 to 230 in bounds from 0 to 200 leave a start of 0 and a
    // length of 200.
    const double visibleStart = std::max(start, low);
    return {visibleStart, std::min(end, high) - visibleStart};
}

double CqBarChartDataView::obtainXPosition(double value, CqPoint axisOffset)
{
    const CqDoublePoint point = m_xAxis->obtainDoubleValuePositionInAxis(value);
    return m_isYAxisHorizontal ? point.y + axisOffset.y : point.x + axisOffset.x;
}

/// How far before the place of its category a bar begins. Hundreds of values side by side leave more free between
/// categories than the plot is long, and half of that before the first bar: they move up, so that it shows.
double CqBarChartDataView::obtainBarOffset(double thickness)
{
    const double offset = beginsAtPlaces() ? 0.0 : thickness * 0.5;
    const CqRect plot = getBoundingRect();
    const double mostFree = (m_isYAxisHorizontal ? plot.height : plot.width) * 0.5;
    // Leaves at most half a plot free before the bar. With a spacing of 3000, a thickness of 2400
    // and a plot of 400, half the thickness is 1200, but 1500 - 200 = 1300 wins, so 200 stay free
    // instead of 300.
    return std::max(offset, m_xAxis->obtainCurrentValueSpacing() * 0.5 - mostFree);
}

void CqBarChartDataView::placeBar(CqStackedBar& bar, double across, double thickness, Span values)
{
    const CqDoubleRect rect = m_isYAxisHorizontal
        ? CqDoubleRect(values.start, across, values.length, thickness)
        : CqDoubleRect(across, values.start, thickness, values.length);
    bar.setActualRect(rect);
    bar.setRect(
        {cqFloorToInt(rect.x), cqFloorToInt(rect.y), cqCeilToInt(rect.width), cqCeilToInt(rect.height)});
    bar.setRequireToVerifyLayout(true);
    bar.layout();
}

void CqBarChartDataView::layoutDiscreteBars()
{
    const CqAxisChartDataSource data(m_xyAxisChart->getDataUser());
    if (!data)
        return;
    // Without cache data the bars are taken away, whereas without a data source, as above, they
    // stay as they are.
    if (!m_yAxisCacheData || !m_xAxisCacheData) {
        removeAllStackedBars();
        return;
    }
    const std::vector<double> ticks = obtainVisibleXTicks();
    std::vector<std::size_t> categories;
    std::vector<double> categoryTicks;
    for (const double tick : ticks) {
        if (!(tick > 0.0))
            continue;
        // Ticks count from 1, categories from 0. A tick of 0.5 would give -1 and is raised to 0,
        // as the cast needs a number that isn't negative.
        const auto category = static_cast<std::size_t>(std::max(std::floor(tick - 1.0), 0.0));
        // Ticks are taken to ascend, so no later one can be within the count.
        if (category >= m_xAxisCacheData->m_categoryCount)
            break;
        categories.push_back(category);
        categoryTicks.push_back(tick);
    }

    const BarWidth size = obtainDiscreteBarWidth();
    m_barWidth = size.width;
    const bool isGrouped = isGroupedLayout();
    const Span values = obtainValueSpan(false);
    const CqPoint axisOffset = obtainAxisOffset(m_xAxis);
    BarPool pool(*this, categories);
    for (std::size_t i = 0; i < categories.size(); ++i) {
        const double tick = categoryTicks[i];
        // A tick that the last layout had too finds its bar prepared, and the bar is then just
        // placed anew.
        const bool wasLaidOut = std::ranges::binary_search(m_lastVisibleTicks, tick);
        CqStackedBar& bar = pool.obtain(data, categories[i], !wasLaidOut, true);

        double thickness = size.width;
        // The bar tells its places, so it has to be filled first. Two places of 10 make a bar 20
        // thick.
        if (isGrouped)
            thickness *= static_cast<double>(hasGroupData() ? m_yAxisCacheData->m_maxValueCount
                                                            : bar.obtainPlaceCount());
        const double gap = thickness * size.gapRatio;
        thickness -= size.maxGap > 0.0 ? std::min(gap, size.maxGap) : gap;
        if (hasGroupData() && isGrouped) {
            bar.setUseCustomSegmentWidth(true);
            // Shares out what is left after the gap, so that the segments fit: 36 among 4 gives 9.
            bar.setCustomSegmentWidth(obtainBarWidth(thickness));
        }
        placeBar(bar, obtainXPosition(tick, axisOffset) - obtainBarOffset(thickness), thickness, values);
    }
    m_lastVisibleTicks = ticks;
}

void CqBarChartDataView::layoutContinuousBars()
{
    const CqAxisChartDataSource data(m_xyAxisChart->getDataUser());
    if (!data)
        return;
    std::vector<std::size_t> indexes;
    if (m_yAxisCacheData && cqDataCount(data->obtainDimensionCount(data.user())) > 0) {
        const auto [first, last] = m_xAxis->obtainCurrentFirstLastValues();
        indexes = data->obtainDimensionDataAsIndexRange(data.user(), first, last);
        // BarPool's binary search needs this order, and so do front() and back(), which serve as
        // the first and last index below.
        std::ranges::sort(indexes);
    }
    // What has no extent, or lies outside of the axis, gets no bar.
    struct Range
    {
        std::size_t index;
        double start;
        double end;
    };
    std::vector<Range> ranges;
    std::vector<std::size_t> categories;
    for (const std::size_t index : indexes) {
        const double start = data->obtainDimensionDataAsNumber(data.user(), {index});
        const double length = data->obtainDimensionDataAsRangeDifference(data.user(), {index});
        // Cut to the axis: 8 to 14 on an axis that ends at 12 becomes 8 to 12. A range wholly
        // outside is left with no end after its start and is dropped below.
        const Range range{index, std::max(start, m_xAxis->getMinValue()),
                          std::min(start + length, m_xAxis->getMaxValue())};
        if (length != 0.0 && range.end > range.start) {
            ranges.push_back(range);
            categories.push_back(index);
        }
    }

    // Two zeros stand for no former layout, so after one that held index 0 alone, its bar is
    // prepared anew.
    const bool hasLast = m_lastFirstIndex != 0 || m_lastLastIndex != 0;
    const CqPoint axisOffset = obtainAxisOffset(m_xAxis);
    // obtainValueSpan() reads m_yAxisCacheData unchecked. Without that data no index was
    // collected, so ranges is empty and it isn't called.
    const Span values = ranges.empty() ? Span() : obtainValueSpan(true);
    BarPool pool(*this, categories);
    double widest = 0.0;
    for (const Range& range : ranges) {
        const bool wasLaidOut = hasLast && range.index >= m_lastFirstIndex && range.index <= m_lastLastIndex;
        CqStackedBar& bar = pool.obtain(data, range.index, !wasLaidOut, false);
        const double a = obtainXPosition(range.start, axisOffset);
        const double b = obtainXPosition(range.end, axisOffset);
        const double width = std::fabs(b - a);
        widest = std::max(widest, width);
        // The gap is the smaller of a fixed one and a share, and a bar keeps at least a pixel. If
        // widestGap were 2 and gapShare 0.1, widths of 50, 10 and 0.5 would give 48, 9 and 1.
        // obtainRoom() reckons this backwards, so the two must change together.
        placeBar(bar, std::min(a, b), std::max({width - widestGap, width * (1.0 - gapShare), 1.0}), values);
    }
    // On a continuous axis obtainBand() compares this with 1, to give bars thinner than a pixel a
    // band of one.
    m_barWidth = widest < mergedBarWidth ? widest : anyWidth;
    // Without indexes the former span stays. That does no harm to the next layout: the bars have
    // left the map, so BarPool prepares new ones regardless.
    if (!indexes.empty()) {
        m_lastFirstIndex = indexes.front();
        m_lastLastIndex = indexes.back();
    }
}
