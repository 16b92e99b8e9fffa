/*
 * Reads the last two points of a single series from the provider. The counts are stored before
 * they are checked, so `hasSeries` can tell another shape from a usable one.
 */
#include "charts/indicator/CqTrendChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/indicator/CqIndicatorData.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqTrendChartDataProvider.h"

CqTrendChartDataUser::CqTrendChartDataUser(CqChart* chart) : CqChartDataUser(chart)
{
    CqTrendChartDataUser::resetData();
}

void CqTrendChartDataUser::resetData()
{
    m_dimensionCount = 0;
    m_valueCount = 0;
    m_currentValue = cqMissingNumber;
    m_previousValue = cqMissingNumber;
}

void CqTrendChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqTrendChartDataProvider*>(provider);
    if (!source)
        return;
    m_dimensionCount = cqDataCount(source->obtainDimensionCount(this));
    if (m_dimensionCount != 1)
        return;
    m_valueCount = cqDataCount(source->obtainValueCount(this));
    if (m_valueCount != 1)
        return;
    const std::size_t count = cqDataCount(source->obtainDimensionDataCount(this, 0));
    // With 5 points the paths are {0, 4} and {0, 3}. Without these checks, the unsigned
    // subtraction would wrap for a count of 0 or 1.
    if (count >= 1)
        m_currentValue = cqObtainNumber(*source, this, {0, count - 1});
    if (count >= 2)
        m_previousValue = cqObtainNumber(*source, this, {0, count - 2});
}
