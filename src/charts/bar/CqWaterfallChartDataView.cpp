/*
 * Turns the slots of a waterfall into floating bars, and joins the end of each step to the next
 * one with dashed lines. `buildStackedBar` fills a bar with the steps of its slot, or only renews
 * colors and tooltip if the bar is there already. Once the bars are laid out, `layoutConnectLines`
 * works out the lines from their rectangles, and `paintBars` draws them below or above the bars.
 * Steps, subtotals and the total share one path through the code; an empty value path on a segment
 * marks the latter two.
 */
#include "charts/bar/CqWaterfallChartDataView.h"

#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqTolerance.h"
#include "render/CqScopedPainter.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

/// As the host counts.
CqIndexPath providerPath(const CqAxisChartDataSource& data, const CqIndexPath& path)
{
    return data.user()->obtainProviderPath(CqAxisChartType::Bar, path);
}

/// Also a step that has no finite beginning or size.
bool isMissing(const CqAxisChartDataSource& data, const CqIndexPath& path)
{
    return data.user()->obtainValueIsGenerated(CqAxisChartType::Bar, path)
        || data.user()->obtainValueIsMissing(CqAxisChartType::Bar, path)
        || !std::isfinite(data->obtainValueDataOpen(data.user(), providerPath(data, path)));
}

/// For what is named behind a name. Nothing for an empty text.
std::string inBrackets(const std::string& text)
{
    return text.empty() ? text : " (" + text + ")";
}

// The largest index there is, so it cannot be mistaken for an entry of `m_connectLines`.
constexpr auto noLine = static_cast<std::size_t>(-1);

} // namespace

CqWaterfallChartDataView::CqWaterfallChartDataView()
{
    m_highlightHoveredHintRow = false;
    m_hasShares = false; // each step is all of its bar
}

CqWaterfallChartDataView::~CqWaterfallChartDataView() = default;

std::string CqWaterfallChartDataView::customSerializeTypeID()
{
    return "CqWaterfallChartDataView";
}

// Needs a chart, as the property is read from it at once. Has to come before bars are built, since
// that goes through both pointers unchecked.
void CqWaterfallChartDataView::setWaterfallChart(CqWaterfallChart* chart)
{
    m_waterfallChart = chart;
    m_waterfallChartProperty = chart->getWaterfallChartProperty();
    setBarChartProperty(m_waterfallChartProperty);
}

// Which slots get a bar.

/// One more at each end: its line comes into view before it does.
std::vector<double> CqWaterfallChartDataView::obtainVisibleXTicks()
{
    std::vector<double> ticks = CqBarChartDataView::obtainVisibleXTicks();
    const CqAxisChartDataSource data(m_waterfallChart);
    if (!m_xAxisCacheData || ticks.empty() || !data)
        return ticks;
    const auto hasStepAt = [&](double tick) {
        return hasStep(data, m_waterfallChart->getSlots().placeOf(static_cast<std::size_t>(tick - 1.0)));
    };
    // Ticks count from 1, slots from 0. Slots without a step are passed over, because a line runs
    // across them: if ticks 4 to 6 are visible and tick 3 has no step, tick 2 is added. If the
    // search runs off the axis, nothing is.
    double before = ticks.front() - 1.0;
    while (before >= 1.0 && !hasStepAt(before))
        before -= 1.0;
    if (before >= 1.0)
        ticks.insert(ticks.begin(), before);

    const auto last = static_cast<double>(m_xAxisCacheData->m_categoryCount);
    double behind = ticks.back() + 1.0;
    while (behind <= last && !hasStepAt(behind))
        behind += 1.0;
    if (behind <= last)
        ticks.push_back(behind);
    return ticks;
}

// The total counts as a step without a look at the data. A group's slot needs its own datum; a
// subtotal needs one of any group, and a category without groups one of any value.
bool CqWaterfallChartDataView::hasStep(const CqAxisChartDataSource& data, const Place& place)
{
    const CqWaterfallSlots& slots = m_waterfallChart->getSlots();
    if (!place.isCategory)
        return true;
    if (data->obtainDimensionDataIsGenerated(data.user(), {0, place.category}))
        return false;
    if (place.group >= 0)
        return !isMissing(data, {slots.value, place.category, static_cast<std::size_t>(place.group)});
    const std::size_t count =
        slots.isGrouped ? slots.groupCount : data.user()->obtainValueCount(CqAxisChartType::Bar);
    for (std::size_t i = 0; i < count; ++i) {
        if (!isMissing(data,
                       slots.isGrouped ? CqIndexPath{slots.value, place.category, i}
                                       : CqIndexPath{i, place.category}))
            return true;
    }
    return false;
}

// Steps.

void CqWaterfallChartDataView::buildStackedBar(CqAxisChartDataProvider*, CqAxisChartDataUser* user,
                                               CqStackedBar* bar, std::size_t slot, bool alreadyBuilt, bool)
{
    const CqAxisChartDataSource data(user);
    const Place place = m_waterfallChart->getSlots().placeOf(slot);
    // `addSteps` only ever adds segments, so it must not run again for a bar that has them.
    if (!alreadyBuilt) {
        addSteps(data, *bar, place);
        nameBar(*bar, slot, place.isCategory ? CqIndexPath{0, place.category} : CqIndexPath(), true);
        return;
    }
    renewHint(*bar, true);
    // Totals and subtotals hand over an empty path here. `obtainStepColor` returns for both before
    // it looks at the path.
    for (CqStackedBarSegment* segment : bar->getSegments())
        segment->setColor(obtainStepColor(data, place, segment->getValuePath(), segment->getDisplayValue()));
    bar->setBackgroundColor(m_waterfallChartProperty->getBarBackgroundColor());
}

void CqWaterfallChartDataView::addSteps(const CqAxisChartDataSource& data, CqStackedBar& bar,
                                        const Place& place)
{
    const CqWaterfallSlots& slots = m_waterfallChart->getSlots();
    // With groups a slot holds one step at most, of a single value; without them it holds one for
    // each value, side by side.
    if (slots.isGrouped) {
        // A subtotal's -1 would become a huge index in the cast. The 0 that replaces it is not
        // used, as both uses ask for a group of at least 0.
        const auto group = static_cast<std::size_t>(std::max<std::int64_t>(place.group, 0));
        if (place.group >= 0 && !isMissing(data, {slots.value, place.category, group}))
            addStep(data, bar, place, {slots.value, place.category, group}, group);
        else if (place.group < 0 && hasStep(data, place))
            addStep(data, bar, place, {slots.value, place.category}, 0);
        return;
    }
    const std::size_t count = data.user()->obtainValueCount(CqAxisChartType::Bar);
    for (std::size_t value = 0; value < count; ++value) {
        // For the total this walks back, for each value on its own, to the nearest category that
        // has a datum. If the value is missing in category 5 but there in 4, the total is taken
        // from 4.
        std::size_t category = place.category;
        bool hasDatum = !isMissing(data, {value, category});
        // The total is what the last step has left.
        while (!hasDatum && !place.isCategory && slots.findPrevious(category, category))
            hasDatum = !isMissing(data, {value, category});
        if (hasDatum)
            addStep(data, bar, place, {value, category}, value);
        else
            bar.addGap();
    }
}

void CqWaterfallChartDataView::addStep(const CqAxisChartDataSource& data, CqStackedBar& bar,
                                       const Place& place, const CqIndexPath& path, std::size_t valueIndex)
{
    double open = data->obtainValueDataOpen(data.user(), providerPath(data, path));
    double value = data.user()->obtainValueData(CqAxisChartType::Bar, path);
    // The total stands on 0 and reaches to where its step ends: a beginning of 120 and a size of
    // -20 become a bar from 0 to 100.
    if (!place.isCategory)
        value += std::exchange(open, 0.0);

    // Only real steps keep their value path. `fillHint` relies on this to leave the plus sign and
    // the raw values off totals and subtotals.
    const bool isStep = place.isCategory && !isSubtotal(place);
    // Has to be asked before `addValue`, which puts a segment into the list.
    const bool isFirst = bar.getSegments().empty();
    CqStackedBarSegment* const segment =
        bar.addValue(value, place.isCategory ? CqIndexPath{0, place.category} : CqIndexPath(),
                     isStep ? path : CqIndexPath(), obtainStepColor(data, place, path, value), valueIndex);
    // The bar has one beginning, that of its first segment; the others keep their distance from
    // it. If the first begins at 100 and the second at 130, the second gets an offset of 30.
    if (isFirst)
        bar.setOpenValue(open);
    else
        segment->setOpenOffset(open - bar.getOpenValue());
    bar.setTotalValue(value);
}

// Does not look at `isCategory`, so callers have to rule out the total themselves.
bool CqWaterfallChartDataView::isSubtotal(const Place& place) const
{
    return m_waterfallChart->getSlots().isGrouped && place.group < 0;
}

// The order decides: total and subtotal come first, then the colors for up and down if the
// property asks for them, then the host's own color, then that of the series. A value of 0 counts
// as a rise.
CqColor CqWaterfallChartDataView::obtainStepColor(const CqAxisChartDataSource& data, const Place& place,
                                                  const CqIndexPath& path, double value)
{
    const CqWaterfallChartProperty& property = *m_waterfallChartProperty;
    if (!place.isCategory)
        return property.getBarColorForTotal();
    if (isSubtotal(place))
        return property.getBarColorForSubtotal();
    const CqColor signColor = value >= 0.0 ? property.getBarColor() : property.getBarColorForNegativeValue();
    if (property.getUsePositiveNegativeColor())
        return signColor;
    const bool isGroup = place.group >= 0;
    // Without groups the path starts with the value's index, so either way this is the number of
    // the series.
    const std::size_t index = isGroup ? static_cast<std::size_t>(place.group) : path.front();
    CqColor color;
    if (isGroup ? data->obtainValueDataColorForGroup(data.user(), index, color)
                : data.user()->obtainValueColor(CqAxisChartType::Bar, path, color))
        return color;
    const std::size_t count = isGroup ? m_waterfallChart->getSlots().groupCount
                                      : data.user()->obtainValueCount(CqAxisChartType::Bar);
    // A single series needs no color to tell it from others and shows the direction instead.
    return count > 1 ? m_waterfallChart->obtainSeriesColor(CqAxisChartType::Bar, index) : signColor;
}

// The tooltip.

/// The category's name on the axis.
std::string CqWaterfallChartDataView::obtainCategoryText(std::size_t category)
{
    // Group -1 addresses the slot of the category itself, which with groups is its subtotal.
    const std::size_t slot = m_waterfallChart->getSlots().slotOf(category, -1);
    return m_xAxisTickLabelView->obtainTickLabel(static_cast<double>(slot + 1));
}

// Puts one row for each segment into the tooltip. If the values are changes, the rows for the raw
// values before and after go above the row for the change. The title of a group's slot has the
// category behind it in brackets.
void CqWaterfallChartDataView::fillHint(CqStackedBar& bar, bool)
{
    const CqAxisChartDataSource data(m_waterfallChart);
    if (!data || !m_xAxisTickLabelView)
        return;
    const CqWaterfallSlots& slots = m_waterfallChart->getSlots();
    const Place place = slots.placeOf(bar.getBarIndex());
    std::string title = m_xAxisTickLabelView->obtainTickLabel(static_cast<double>(bar.getBarIndex() + 1));
    if (place.group >= 0)
        title += inBrackets(obtainCategoryText(place.category));
    bar.getHintInfo().title = obtainBarLabel(title);

    for (CqStackedBarSegment* segment : bar.getSegments()) {
        const double value = segment->getDisplayValue();
        // With groups the segment's value index is the number of the group, so the label has to be
        // asked for with `slots.value`.
        const bool isStep = !segment->getValuePath().empty();
        std::string name = data.user()->obtainValueLabel(
            CqAxisChartType::Bar, slots.isGrouped ? slots.value : segment->getValueIndex());
        if (isStep && slots.areChanges) {
            addRawValueHintRows(data, bar, segment->getValuePath(), name);
            name += " " + m_waterfallChart->getChangeWord();
        }
        // A step up of 20 gets a plus sign before its text, while a total of 20 does not.
        addHintRow(bar, name, value, isStep && value > 0.0 ? "+" : "").symbolColor = segment->getColor();
    }
}

// The symbol's color is only a placeholder: callers set the real one, or hide the symbol, through
// the row they get back.
CqHintRowInfo& CqWaterfallChartDataView::addHintRow(CqStackedBar& bar, const std::string& name, double value,
                                                    const std::string& sign)
{
    CqHintRowInfo& row = bar.getHintInfo().addRow({0, 0, 0, 0.0}, CqSymbolStyle::Rectangle, name,
                                                  sign + obtainValueText(value));
    updateHintRowInfoValueColor(m_waterfallChartProperty, value, row);
    // One number for each row, in the same order as the rows.
    bar.getHintRowValues().push_back(value);
    return row;
}

/// What a change has come from and gone to.
void CqWaterfallChartDataView::addRawValueHintRows(const CqAxisChartDataSource& data, CqStackedBar& bar,
                                                   const CqIndexPath& path, const std::string& name)
{
    const CqIndexPath rawPath = providerPath(data, path);
    const auto addRow = [&](bool ofPrevious, const std::string& category) {
        if (!data->obtainRawValueDataIsNull(data.user(), rawPath, ofPrevious))
            addHintRow(bar, name + inBrackets(category),
                       data->obtainRawValueData(data.user(), rawPath, ofPrevious), "")
                .showSymbol = false;
    };
    // This search only finds the name to put in brackets. The number comes from the host, which is
    // asked with the same path and `ofPrevious`. Categories that are null are passed over; if none
    // is left, the row goes without brackets.
    std::size_t previous = path[1];
    bool hasPrevious = false;
    do {
        hasPrevious = m_waterfallChart->getSlots().findPrevious(previous, previous);
    } while (hasPrevious && data->obtainDimensionDataIsNull(data.user(), {0, previous}));
    addRow(true, hasPrevious ? obtainCategoryText(previous) : std::string());
    addRow(false, obtainCategoryText(path[1]));
}

// Lines between the steps.

/// The end of a step, as far as its bar reaches along the X axis.
struct CqWaterfallChartDataView::StepEnd
{
    double start;
    double end;
    double level;
    std::size_t line; ///< that leads here; `noLine` for none
};

// The lines are made from the rectangles of the bars, so the bars have to be laid out first.
void CqWaterfallChartDataView::customLayout()
{
    CqBarChartDataView::customLayout();
    layoutConnectLines();
}

// Goes through the bars in the order in which `getStackedBars` gives them and joins each step to
// the last one of the same value. A bar without that value is skipped, so the line runs on across
// it.
void CqWaterfallChartDataView::layoutConnectLines()
{
    m_connectLines.clear();
    if (!hasAxes() || !m_yAxisCacheData)
        return;
    const CqPoint offset = obtainAxisOffset(m_yAxis);
    std::map<std::size_t, StepEnd> lastEnds; // of each value
    for (const auto& [slot, bar] : getStackedBars()) {
        const CqDoubleRect rect = bar->getActualRect();
        const std::vector<CqStackedBarSegment*>& segments = bar->getSegments();
        // The values of a slot share its width: a bar 30 wide with 3 places gives 10 to each, and
        // place 1 starts 10 from its edge. At least 1 place is assumed, to avoid a division by 0.
        const double width = (isYAxisHorizontal() ? rect.height : rect.width)
            / static_cast<double>(std::max<std::size_t>(bar->obtainPlaceCount(), 1));
        for (std::size_t i = 0; i < segments.size(); ++i) {
            const CqStackedBarSegment* const segment = segments[i];
            const double start =
                (isYAxisHorizontal() ? rect.y : rect.x) + width * static_cast<double>(bar->obtainPlace(i));
            // Undoes the split made in `addStep`: a bar that begins at 100, with an offset of 30
            // and a value of -20, has this step end at 110.
            const CqDoublePoint point = m_yAxis->obtainDoubleValuePositionInAxis(
                bar->getOpenValue() + segment->getOpenOffset() + segment->getValue());
            const double level = isYAxisHorizontal() ? point.x + offset.x : point.y + offset.y;
            // With groups, value indexes are group numbers. One key for all of them makes a single
            // chain of the groups and subtotals.
            const std::size_t value = hasGroupData() ? 0 : segment->getValueIndex();
            StepEnd end{start, start + width, level, noLine};
            if (const auto last = lastEnds.find(value); last != lastEnds.end())
                connect(last->second, end);
            lastEnds.insert_or_assign(value, end);
        }
    }
    // Of a range that the host has set, steps may end beyond the plot.
    const Span plot = obtainValueSpan(false);
    // Only now, when all steps are joined: `StepEnd::line` is an index into this list, and erasing
    // earlier would shift it.
    std::erase_if(m_connectLines, [plot](const ConnectLine& line) {
        return line.level < plot.start - cqTolerance || line.level > plot.start + plot.length + cqTolerance;
    });
}

/// Steps that end at the same level share one line.
void CqWaterfallChartDataView::connect(const StepEnd& former, StepEnd& next)
{
    // For steps that end at levels 50, 50 and 80, the first pair opens a line at 50 and the second
    // pair extends it to the third step. A fourth step finds that line at 50 but its predecessor
    // at 80, so a new line starts there.
    const bool goesOn =
        former.line != noLine && std::fabs(m_connectLines[former.line].level - former.level) < cqTolerance;
    if (!goesOn)
        m_connectLines.push_back({former.start, former.end, former.level});
    next.line = goesOn ? former.line : m_connectLines.size() - 1;
    // Reaches to the far edge of the next step, not just to its near one.
    m_connectLines[next.line].end = next.end;
}

/// Where steps are thin, the lines would hide the low ones.
void CqWaterfallChartDataView::paintBars(CqPaintConfig* config, CqRect dirty)
{
    if (areBarsThin())
        paintConnectLines(config);
    CqBarChartDataView::paintBars(config, dirty);
    if (!areBarsThin())
        paintConnectLines(config);
}

void CqWaterfallChartDataView::paintConnectLines(CqPaintConfig* config)
{
    constexpr double shortest = 2.0; // pixels: steps that are closer need no line
    if (m_connectLines.empty())
        return; // no chart either, maybe
    CqScopedPainter painter(config, this);
    painter->setColor(m_waterfallChartProperty->getWaterfallConnectLineColor());
    painter->setLineWidth(1.0);
    painter->setLineDash({4.0, 4.0});
    for (const ConnectLine& line : m_connectLines) {
        if (line.end - line.start < shortest)
            continue;
        // Puts the line, 1 wide, on the middle of a pixel row, so that it is not smeared over two:
        // 37.8 becomes 37.5.
        const double level = std::floor(line.level) + 0.5;
        if (isYAxisHorizontal())
            painter->addLinePath(level, line.start, level, line.end);
        else
            painter->addLinePath(line.start, level, line.end, level);
    }
    // All lines are gathered into one path and drawn with a single stroke.
    painter->stroke();
}
