#include "charts/bar/CqWaterfallChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataProvider.h"

#include <algorithm>
#include <cmath>
#include <utility>

CqWaterfallChartDataUser::~CqWaterfallChartDataUser() = default;

double CqWaterfallChartDataUser::obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider,
                                                                CqIndexPath path)
{
    const double open = provider->obtainValueDataOpen(this, path);
    return open + provider->obtainValueData(this, std::move(path));
}

void CqWaterfallChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    CqAxisChartDataUser::customPrepareDataForYAxis(dataProvider);
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    const std::size_t count = obtainValueCount(CqAxisChartType::Bar);
    if (!provider || count == 0)
        return;
    const CqWaterfallSlots slots = obtainSlots(*provider);
    const std::vector<std::size_t>& values = getYAxisUserData()->m_valueIndexes.at(CqAxisChartType::Bar);
    for (std::size_t i = 0; i < (slots.isGrouped ? 1 : count); ++i)
        countOpenings(*provider, slots, values[i]);
}

CqWaterfallSlots CqWaterfallChartDataUser::obtainSlots(CqAxisChartDataProvider& provider)
{
    CqWaterfallSlots slots;
    slots.categoryCount = cqDataCount(provider.obtainDimensionDataCount(this, 0));
    slots.isReversed = getXAxisUserData()->m_settingFlag3;
    slots.areChanges = provider.obtainValueOperation(this) == CqChartValueOperation::ChangeFromPrevious;
    slots.isGrouped =
        cqDataCount(provider.obtainGroupCount(this)) > 0 && obtainValueCount(CqAxisChartType::Bar) > 0;
    slots.groupCount = slots.isGrouped ? cqDataCount(provider.obtainUniqueGroupDataCount(this)) : 0;
    return slots;
}

/// A step may begin elsewhere than where the one before it ends.
void CqWaterfallChartDataUser::countOpenings(CqAxisChartDataProvider& provider, const CqWaterfallSlots& slots,
                                             std::size_t value)
{
    double& lowest = getYAxisUserData()->m_minValue[CqAxisChartType::Bar];
    double& highest = getYAxisUserData()->m_maxValue[CqAxisChartType::Bar];
    for (std::size_t slot = 0; slot < slots.count(); ++slot) {
        const CqWaterfallSlots::Place place = slots.placeOf(slot);
        CqIndexPath path{value, place.category};
        if (slots.isGrouped) {
            if (place.group < 0)
                continue; // a subtotal is no step
            path.push_back(static_cast<std::size_t>(place.group));
        }
        const double open = provider.obtainValueDataOpen(this, path);
        const bool isInRange = open >= lowest && open <= highest; // as nearly all are
        if (isInRange || provider.obtainValueDataIsGenerated(this, path)
            || provider.obtainValueDataIsNull(this, path)
            || !std::isfinite(obtainValueDataForMinMaxValues(&provider, path)))
            continue;
        lowest = std::min(lowest, open);
        highest = std::max(highest, open);
    }
}
