/*
 * Goes through the provider's records to find what the chart must span. Preparation measures the
 * smallest and largest size, from which the view scales its bubbles, and the range of the Y
 * values, which goes into the user data of the Y axis. Colours are looked up later, one group at a
 * time, and only once data has been prepared.
 */
#include "charts/scatter/CqScatterChartDataUser.h"

#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/axis/CqAxisChartDataProvider.h"

#include <algorithm>
#include <optional>

CqScatterChartDataUser::~CqScatterChartDataUser() = default;

void CqScatterChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    CqAxisChartDataUser::customPrepareData(provider);
    if (auto* const axisProvider = dynamic_cast<CqAxisChartDataProvider*>(provider))
        measureSizes(*axisProvider);
}

void CqScatterChartDataUser::measureSizes(CqAxisChartDataProvider& provider)
{
    const std::size_t count = cqDataCount(provider.obtainAttributeCount(this));
    for (std::size_t record = 0; record < count; ++record) {
        const double size = provider.obtainAttributeZIsNull(this, record)
            ? 0.0
            : cqLeadingFiniteNumber(provider.obtainAttributeZ(this, record, true)).value_or(0.0);
        // The first record replaces the range of the former preparation instead of widening it.
        // Sizes of 4, none and 10 give 0 to 10.
        m_minZ = record == 0 ? size : std::min(m_minZ, size);
        m_maxZ = record == 0 ? size : std::max(m_maxZ, size);
    }
}

void CqScatterChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    if (!provider)
        return;
    constexpr auto type = CqAxisChartType::Scatter;
    CqAxisChartDataUserAxisData& axis = *getYAxisUserData();
    axis.m_dataType = CqChartDataType::Number;
    axis.m_minValues[type].clear();
    axis.m_maxValues[type].clear();
    const std::size_t count = cqDataCount(provider->obtainAttributeCount(this));
    if (count == 0)
        return;

    double min = 0.0; // which the axis always shows
    double max = 0.0;
    bool isWithoutData = true;
    for (std::size_t record = 0; record < count; ++record) {
        const std::optional<double> y =
            cqLeadingFiniteNumber(provider->obtainAttributeY(this, record, false));
        isWithoutData &= !y || provider->obtainAttributeYIsNull(this, record);
        // Text without a leading number counts as 0.0, which the range holds anyway. Values of 5
        // and 12 give 0 to 12, those of -3 and 4 give -3 to 4.
        min = std::min(min, y.value_or(0.0));
        max = std::max(max, y.value_or(0.0));
    }
    axis.m_isWithoutData[type] = isWithoutData;
    axis.m_valueIndexes[type].assign(count, findFirstShownValue(*provider));
    axis.m_minValues[type] = {min};
    axis.m_maxValues[type] = {max};
    // Bubbles don't pile up: a stacked axis has the same range.
    axis.m_minValue[type] = axis.m_minStackedValue[type] = min;
    axis.m_maxValue[type] = axis.m_maxStackedValue[type] = max;
}

bool CqScatterChartDataUser::obtainValueColor(CqAxisChartType, CqIndexPath path, CqColor& color)
{
    const CqProviderUse provider(this);
    // On false, `reloadColors` takes the chart's series colour instead.
    return getPreparedData() && provider && !path.empty()
        && provider->obtainValueDataColor(this, {path.front()}, color);
}
