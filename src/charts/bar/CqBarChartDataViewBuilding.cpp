/*
 * Turns the data of a category into the segments of a bar, and answers what a bar tells of itself
 * in its tooltip or on a right click. A bar is prepared first, then built from the values or from
 * the groups of one value, then named; one that is already built gets new colours only, besides a
 * new source for its tooltip. Each segment keeps its path, its value or group index and the number
 * to display, from which colours, tooltip rows and data paths are derived later. Paths count
 * values among the bars and are translated where the host needs its own count.
 */
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqTolerance.h"

#include <algorithm>

namespace
{

constexpr int totalRowTitleSpacing = 9; // pixels
// Fully transparent, so the rows of the tooltip show no symbol.
constexpr CqColor noSymbol{0, 0, 0, 0.0};

/// Of those that the rectangle reaches.
CqPoint nearestPixel(CqDoubleRect rect, CqPoint point)
{
    const auto moveInto = [](int position, double start, double length) {
        // A bar from 2.3 to 2.7 reaches pixel 2 alone: the limits are 2 and 3, so a pointer at 5
        // moves to 2. The tolerance keeps an edge at 3.0, off by a rounding error, from drawing in
        // a pixel that the bar doesn't really touch.
        return cqMoveInto(position, 1, cqFloorToInt(start + cqTolerance),
                          cqCeilToInt(start + length - cqTolerance));
    };
    return {moveInto(point.x, rect.x, rect.width), moveInto(point.y, rect.y, rect.height)};
}

CqPosition sideOfSmallValues(const CqAxis* axis)
{
    // The vertical part of the axis's direction decides first, and the horizontal one only where
    // that is zero. No axis, or one without a direction, counts as upright with small values at
    // the bottom.
    if (!axis || axis->getVectorNotationY() > 0)
        return CqPosition::Bottom;
    if (axis->getVectorNotationY() < 0)
        return CqPosition::Top;
    if (axis->getVectorNotationX() == 0)
        return CqPosition::Bottom;
    return axis->getVectorNotationX() > 0 ? CqPosition::Left : CqPosition::Right;
}

} // namespace

CqStackedBar* CqBarChartDataView::createStackedBar()
{
    return new CqStackedBar;
}

void CqBarChartDataView::prepareStackedBar(CqStackedBar* bar)
{
    // Clearing comes first, since the settings below would otherwise be applied to a bar that
    // still has its old content.
    bar->clear();
    bar->setHighlightable(m_xyAxisChart->getHighlightable());
    // The handler holds plain pointers to the view and the bar, so it may run only while both
    // exist.
    bar->registerEventResponder(CqEventResponderType::MouseUp, {CqEventKey::RightButton},
                                [this, bar](CqEvent event) { return addDataPathForRightClick(*bar, event); });
    bar->setPosition(sideOfSmallValues(m_yAxis));
    if (m_yAxisCacheData) {
        bar->setMaxValue(m_yAxisCacheData->m_axisMaxValue);
        bar->setMinValue(m_yAxisCacheData->m_axisMinValue);
    }
    bar->setIsStacked(isStacked());
    bar->setIs100PercentStacked(isStackedTo100());
    bar->setUseCustomSegmentWidth(false);
    if (m_barChartProperty)
        bar->setBackgroundColor(m_barChartProperty->getBarBackgroundColor());
}

void CqBarChartDataView::buildStackedBar(CqAxisChartDataProvider* provider, CqAxisChartDataUser* user,
                                         CqStackedBar* bar, std::size_t category, bool alreadyBuilt,
                                         bool labelFromTickLabel)
{
    // Provider and user must not be null: both ways of building dereference them. Which way is
    // taken depends on m_groupedValue, so that must have been found for the current data before.
    if (!alreadyBuilt) {
        if (hasGroupData())
            buildFromGroups(*user, *provider, *bar, category);
        else
            buildFromValues(*user, *provider, *bar, category);
        nameBar(*bar, category, {0, category}, labelFromTickLabel);
        return;
    }
    // The tooltip's source holds labelFromTickLabel, which may differ from the last time.
    renewHint(*bar, labelFromTickLabel);
    for (CqStackedBarSegment* segment : bar->getSegments())
        segment->setColor(obtainSegmentColor(*user, *provider, category, segment->getValuePath(),
                                             segment->getValueIndex(), segment->getDisplayValue()));
    if (m_barChartProperty)
        bar->setBackgroundColor(m_barChartProperty->getBarBackgroundColor());
}

/// A missing one leaves its place free. What the host has made up has none.
bool CqBarChartDataView::hasDatum(CqAxisChartDataUser& user, CqStackedBar& bar, const CqIndexPath& path)
{
    // The question about missing data comes first, so a datum that is both missing and made up
    // still gets its gap. This call changes the bar, so ask once for each datum, and only for one
    // that belongs in the bar.
    if (user.obtainValueIsMissing(CqAxisChartType::Bar, path)) {
        bar.addGap();
        return false;
    }
    return !user.obtainValueIsGenerated(CqAxisChartType::Bar, path);
}

/// Of a value in a category. Hosts know what groups split by the groups alone: on a scale of numbers, where these have
/// no room beside each other, a bar is their sum.
std::optional<double> CqBarChartDataView::obtainNumber(CqAxisChartDataUser& user,
                                                       CqAxisChartDataProvider& provider, CqStackedBar& bar,
                                                       const CqIndexPath& path)
{
    // A path is {value, category}, with the value counted among the bars; isValueSplit needs the
    // host's number for it.
    const std::size_t value = user.obtainProviderPath(CqAxisChartType::Bar, path).front();
    if (!isContinuousLayout() || !user.isValueSplit(provider, value))
        return hasDatum(user, bar, path) ? std::optional(user.obtainValueData(CqAxisChartType::Bar, path))
                                         : std::nullopt;
    // Starting empty tells no data from a sum of zero. Items 4, missing and 6 give 10; 5 and -5
    // give 0.0, which still makes a segment; nothing but missing items gives no number and no
    // segment.
    std::optional<double> sum;
    const std::size_t count = cqDataCount(provider.obtainGroupDataCount(&user, path[1]));
    for (std::size_t item = 0; item < count; ++item) {
        const CqIndexPath datum{path[0], path[1], item};
        // hasDatum isn't used here, as it would add a gap to the bar for each missing item of the
        // sum.
        if (!user.obtainValueIsMissing(CqAxisChartType::Bar, datum)
            && !user.obtainValueIsGenerated(CqAxisChartType::Bar, datum))
            sum = sum.value_or(0.0) + user.obtainValueData(CqAxisChartType::Bar, datum);
    }
    return sum;
}

void CqBarChartDataView::buildFromValues(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider,
                                         CqStackedBar& bar, std::size_t category)
{
    double sum = 0.0;
    const std::size_t count = user.obtainValueCount(CqAxisChartType::Bar);
    for (std::size_t value = 0; value < count; ++value) {
        const CqIndexPath path{value, category};
        // This check stands before obtainNumber, which may add a gap: a value that doesn't belong
        // in the bar must not take up a place.
        if (!shouldIncludeValue(static_cast<int>(value)))
            continue;
        const std::optional<double> number = obtainNumber(user, provider, bar, path);
        if (!number)
            continue;
        // The total adds up the real numbers, not the lengths of segments. Values 3, -1 and 5 give
        // 7.
        sum += *number;
        bar.addValue(obtainSegmentValue(*number), {0, category}, path,
                     obtainSegmentColor(user, provider, category, path, value, *number), value)
            ->setDisplayValue(*number);
    }
    bar.setTotalValue(sum);
}

void CqBarChartDataView::buildFromGroups(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider,
                                         CqStackedBar& bar, std::size_t category)
{
    double sum = 0.0;
    // All segments belong to this one value; the items of the category are its groups.
    const std::size_t value = m_groupedValue.value_or(0);
    const std::size_t count = cqDataCount(provider.obtainGroupDataCount(&user, category));
    for (std::size_t item = 0; item < count; ++item) {
        const CqIndexPath path{value, category, item};
        // An item's place in its category isn't the group's number: where a category lacks the
        // first two groups, item 0 may be group 2. The unique index gives a group the same colour
        // and visibility in each category.
        const int group =
            provider.obtainUniqueGroupDataIndex(&user, user.obtainProviderPath(CqAxisChartType::Bar, path));
        // hasDatum comes last because it may add a gap, which groups that are unknown or left out
        // must not get.
        if (group < 0 || !shouldIncludeGroupValue(&user, &provider, group) || !hasDatum(user, bar, path))
            continue;
        const double number = user.obtainValueData(CqAxisChartType::Bar, path);
        sum += number;
        bar.addValue(
               obtainSegmentValue(number), {0, category}, path,
               obtainSegmentColor(user, provider, category, path, static_cast<std::size_t>(group), number),
               static_cast<std::size_t>(group))
            ->setDisplayValue(number);
    }
    bar.setTotalValue(sum);
}

CqColor CqBarChartDataView::obtainSegmentColor(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider,
                                               std::size_t category, const CqIndexPath& valuePath,
                                               std::size_t valueIndex, double displayValue)
{
    CqColor color;
    // For groups valueIndex is the unique index of the group, and the host is asked by that;
    // otherwise it is asked by the value's path. The colour counts only if the answer is true.
    const bool hasHostColor = hasGroupData() ? provider.obtainValueDataColorForGroup(&user, valueIndex, color)
                                             : user.obtainValueColor(CqAxisChartType::Bar, valuePath, color);
    if (hasHostColor)
        return color;
    // Zero isn't negative. The own colour applies where the category has a single value or group;
    // with two, both keep their series colours, by which they are told apart. Hidden or missing
    // ones count as neighbors, too. Transparent black means that no such colour is set.
    if (displayValue < 0.0 && m_barChartProperty) {
        const CqColor negative = m_barChartProperty->getBarColorForNegativeValue();
        const std::size_t neighbors = hasGroupData()
            ? cqDataCount(provider.obtainGroupDataCount(&user, category))
            : user.obtainValueCount(CqAxisChartType::Bar);
        if (neighbors == 1 && negative != CqColor(0, 0, 0, 0.0))
            return negative;
    }
    return m_xyAxisChart->obtainSeriesColor(CqAxisChartType::Bar, obtainSeries(valueIndex));
}

// What is in a bar.

bool CqBarChartDataView::shouldIncludeGroupValue(CqAxisChartDataUser*, CqAxisChartDataProvider*,
                                                 int valueIndex)
{
    // Where labels may leave their segments, getEnableLabelStackedStyle answers false and no group
    // is included at all.
    return shouldIncludeValue(valueIndex) && getEnableLabelStackedStyle();
}

int CqBarChartDataView::obtainDataIndex(CqAxisChartDataUser* user, CqAxisChartDataProvider* provider)
{
    // Without a grouped value the first one stands in, so callers who need to know whether there
    // is one must ask findGroupedBar.
    return static_cast<int>(user->findGroupedBar(*provider).value_or(0));
}

/// Bars on a scale of numbers fill their range: there is no room beside the first value.
bool CqBarChartDataView::shouldIncludeValue(int valueIndex)
{
    // Index 0 passes in each layout. Index 2 passes when stacked or over categories, but not side
    // by side on a scale of numbers.
    return valueIndex <= 0 || isStacked() || !isContinuousLayout();
}

bool CqBarChartDataView::isSegmentValueVisible(CqStackedBar*, CqStackedBarSegment* segment)
{
    // A segment without a value path can't be looked up and counts as visible. The others use the
    // same series number as for their colour.
    return segment->getValuePath().empty()
        || m_xyAxisChart->obtainValueVisibility(CqAxisChartType::Bar, obtainSeries(segment->getValueIndex()));
}

// The tooltip.

void CqBarChartDataView::nameBar(CqStackedBar& bar, std::size_t index, CqIndexPath dimensionPath,
                                 bool labelFromTickLabel)
{
    std::string rawValue;
    if (!dimensionPath.empty())
        m_xyAxisChart->obtainXAxisRawValue(dimensionPath, rawValue);
    bar.setDimensionValue(rawValue);
    // The path is moved away here, so the raw value had to be read from it before.
    bar.setDimensionPath(std::move(dimensionPath));
    bar.setBarIndex(index);
    renewHint(bar, labelFromTickLabel);
}

void CqBarChartDataView::renewHint(CqStackedBar& bar, bool labelFromTickLabel)
{
    // The bar isn't captured but handed in on the call, when fillHint reads the segments as they
    // are then. The view is captured and must still exist at that time.
    bar.setHintSource(
        [this, labelFromTickLabel](CqStackedBar& named) { fillHint(named, labelFromTickLabel); });
}

void CqBarChartDataView::fillHint(CqStackedBar& bar, bool labelFromTickLabel)
{
    // The data may have gone since the source was set; the tooltip then stays without title and
    // rows.
    const CqAxisChartDataSource data(m_xyAxisChart->getDataUser());
    if (!data)
        return;
    CqHintInfo& hint = bar.getHintInfo();
    const std::size_t category = bar.getBarIndex();
    // Ticks count from 1 and categories from 0, so category 0 has its label at tick 1.
    hint.title = obtainBarLabel(labelFromTickLabel && m_xAxisTickLabelView
                                    ? m_xAxisTickLabelView->obtainTickLabel(static_cast<double>(category + 1))
                                    : m_xyAxisChart->obtainDimensionDataLabelForIndexPath({0, category}));
    hint.footerProperty = hint.titleProperty;
    hint.footerProperty.textAlign = CqTextAlign::Right;

    for (const CqStackedBarSegment* segment : bar.getSegments()) {
        CqHintRowInfo& row =
            hint.addListedRow(noSymbol, CqSymbolStyle::Rectangle, obtainSegmentName(data, *segment),
                              obtainValueText(segment->getDisplayValue()));
        updateHintRowInfoValueColor(m_barChartProperty, segment->getDisplayValue(), row);
        // One number for each row keeps the place of a value equal to that of its row and segment.
        // The total row, which comes after them, adds none.
        bar.getHintRowValues().push_back(segment->getDisplayValue());
    }
    if (!needsTotalRow(bar))
        return;
    m_xyAxisChart->addTotalRow(hint, obtainValueText(bar.getTotalValue()));
    hint.titleSpacing = totalRowTitleSpacing;
}

std::string CqBarChartDataView::obtainSegmentName(const CqAxisChartDataSource& data,
                                                  const CqStackedBarSegment& segment)
{
    if (!hasGroupData())
        return data.user()->obtainValueLabel(CqAxisChartType::Bar, segment.getValueIndex());
    const CqIndexPath path = data.user()->obtainProviderPath(CqAxisChartType::Bar, segment.getValuePath());
    const std::string name = data->obtainGroupData(data.user(), path, true);
    // The name of a null group is used as it comes: there is no value in it that a date or number
    // format could apply to.
    return data->obtainGroupDataIsNull(data.user(), path)
        ? name
        : obtainGroupLabelText(*data.provider(), *data.user(), name);
}

bool CqBarChartDataView::needsTotalRow(const CqStackedBar& bar) const
{
    // A single segment would only be repeated by its total, and values side by side don't add up
    // to the bar.
    return bar.getSegments().size() >= 2 && (hasGroupData() || isStacked());
}

// Right click.

/// The host's menu is then about the segment under the pointer; about none where that has left the bar
/// since the press.
bool CqBarChartDataView::addDataPathForRightClick(CqStackedBar& pressed, const CqEvent& event)
{
    if (!pressed.ptInRect(event.getMousePoint()))
        return true;
    // Of those that share a pixel, the one that the tooltip tells of. In small pictures, it may lie beside the point.
    const auto told = m_xyAxisChart->obtainCategoryAt(event, &pressed);
    // Where no category is told, the pressed bar's own is used. If no bar stands for the category,
    // no path is added.
    const auto found = m_stackedBars.find(told.value_or(pressed.getBarIndex()));
    if (found == m_stackedBars.end())
        return true;
    CqStackedBar& bar = *found->second;
    // The pointer may lie beside a thin bar that shares its pixel. Moved into the bar's own
    // pixels, the point can still find a segment.
    const CqPoint point =
        nearestPixel(bar.getActualRect(), translatePoint(event.getMousePoint(), &pressed, this));

    // The path begins with the bar as a whole, its total and category, and is narrowed where a
    // segment is found. m_value stays the bar's total even then.
    auto path = std::make_unique<CqAxisChartDataPath>();
    path->m_value = bar.getTotalValue();
    path->m_indexPath = bar.getDimensionPath();
    if (const int pointed = bar.findSegment(translatePointToChild(point, &bar)); pointed >= 0) {
        const CqStackedBarSegment& segment = *bar.getSegments()[static_cast<std::size_t>(pointed)];
        auto* const user = dynamic_cast<CqAxisChartDataUser*>(m_xyAxisChart->getDataUser());
        // Without an axis chart's data user there is nothing to translate with, and the path keeps
        // the count among the bars.
        const auto asHostCounts = [user](const CqIndexPath& path) {
            return user ? user->obtainProviderPath(CqAxisChartType::Bar, path) : path;
        };
        path->m_indexPath = segment.getDimensionPath();
        path->m_secondaryIndexPath = asHostCounts(segment.getValuePath());
        // A group's number is passed on as it is; a value's is translated to the host's count.
        path->m_index = static_cast<int>(hasGroupData() ? segment.getValueIndex()
                                                        : asHostCounts({segment.getValueIndex()}).front());
    }
    const std::vector<CqChartDataPath*> known = m_xyAxisChart->getDataPaths();
    // Both index paths together identify an entry, so a second click on the same segment adds
    // nothing, even if the total has changed since.
    const bool isKnown = std::ranges::any_of(known, [&path](const CqChartDataPath* other) {
        return other->m_indexPath == path->m_indexPath
            && other->m_secondaryIndexPath == path->m_secondaryIndexPath;
    });
    // The chart takes over the path here; one that is known already is deleted with the
    // unique_ptr.
    if (!isKnown)
        m_xyAxisChart->addDataPath(path.release());
    return true;
}
