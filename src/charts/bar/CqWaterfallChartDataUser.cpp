/*
 * Makes the range of the Y axis hold the beginnings of floating steps as well as their ends. While
 * the base class prepares the data, `m_openings` points to a local list: the number handed back
 * for a datum is its end, and its beginning is noted on the side. Afterwards `countOpenings`
 * stretches the lowest and highest value by those beginnings that belong to a slot.
 */
#include "charts/bar/CqWaterfallChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataProvider.h"
#include "foundation/CqRestored.h"

#include <algorithm>
#include <cmath>

CqWaterfallChartDataUser::~CqWaterfallChartDataUser() = default;

double CqWaterfallChartDataUser::obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider,
                                                                CqIndexPath path)
{
    const double open = provider->obtainValueDataOpen(this, path);
    const double end = open + provider->obtainValueData(this, path);
    // If the beginning or the size is not finite, neither is the sum, and no opening is noted.
    // Outside `customPrepareDataForYAxis` the pointer is null.
    if (m_openings && std::isfinite(end))
        m_openings->push_back(
            {path[0], path[1], path.size() > 2 ? static_cast<std::int64_t>(path[2]) : -1, open});
    return end;
}

void CqWaterfallChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    std::vector<Opening> openings;
    {
        // The block ends before the openings are read, so that the member does not go on pointing
        // to the local list.
        const CqRestored collecting(m_openings, &openings);
        CqAxisChartDataUser::customPrepareDataForYAxis(dataProvider);
    }
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    if (provider && obtainValueCount(CqAxisChartType::Bar) > 0)
        countOpenings(openings, obtainSlots(*provider));
}

CqWaterfallSlots CqWaterfallChartDataUser::obtainSlots(CqAxisChartDataProvider& provider)
{
    CqWaterfallSlots slots;
    slots.categoryCount = cqDataCount(provider.obtainDimensionDataCount(this, 0));
    slots.isReversed = getXAxisUserData()->m_settingFlag3;
    slots.areChanges = provider.obtainValueOperation(this) == CqChartValueOperation::ChangeFromPrevious;
    const std::optional<std::size_t> grouped = findGroupedBar(provider);
    slots.isGrouped = grouped.has_value();
    slots.value = grouped.value_or(0);
    slots.groupCount = slots.isGrouped ? cqDataCount(provider.obtainUniqueGroupDataCount(this)) : 0;
    return slots;
}

/// A step may begin elsewhere than where the one before it ends.
void CqWaterfallChartDataUser::countOpenings(const std::vector<Opening>& openings,
                                             const CqWaterfallSlots& slots)
{
    const std::vector<std::size_t>& values = getYAxisUserData()->m_valueIndexes.at(CqAxisChartType::Bar);
    // `slots.value` counts among the bar's values, `opening.value` as the provider does: with
    // values 0 and 2 and `slots.value` 1, only openings of value 2 count.
    const auto first = values.begin() + static_cast<std::ptrdiff_t>(slots.value);
    const auto last = slots.isGrouped ? first + 1 : values.end();
    double& lowest = getYAxisUserData()->m_minValue[CqAxisChartType::Bar];
    double& highest = getYAxisUserData()->m_maxValue[CqAxisChartType::Bar];
    for (const Opening& opening : openings) {
        if (opening.number >= lowest && opening.number <= highest)
            continue; // as nearly all are
        // To the slot and back: a datum that returns as another category or group has no slot of
        // its own and must not stretch the axis.
        const CqWaterfallSlots::Place place = slots.placeOf(slots.slotOf(opening.category, opening.group));
        const bool isStep = slots.isGrouped == (opening.group >= 0) && place.category == opening.category
            && place.group == opening.group;
        if (!isStep || std::find(first, last, opening.value) == last)
            continue;
        lowest = std::min(lowest, opening.number);
        highest = std::max(highest, opening.number);
    }
}
