/*
 * Loads one value that has no dimension, with its type, aggregate type and null flag. On an early
 * return the remaining members keep what they had, so `resetData` has to come before a new load.
 */
#include "charts/indicator/CqValueChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqValueChartDataProvider.h"

CqValueChartDataUser::CqValueChartDataUser(CqChart* chart) : CqChartDataUser(chart)
{
    CqValueChartDataUser::resetData();
}

void CqValueChartDataUser::resetData()
{
    m_valueCount = 0;
    m_valueDataType = CqChartDataType::Number;
    m_valueAggregateType = CqChartAggregateType::Number5;
    m_valueIsNull = false;
    m_valueNumber = cqMissingNumber;
    m_valueString.clear();
}

void CqValueChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqValueChartDataProvider*>(provider);
    if (!source || cqDataCount(source->obtainDimensionCount(this)) != 0)
        return;
    // Stored even when it isn't 1, since the chart decides by this count whether to show its
    // label.
    m_valueCount = cqDataCount(source->obtainValueCount(this));
    if (m_valueCount != 1)
        return;
    m_valueDataType = source->obtainValueDataType(this, {0});
    m_valueAggregateType = source->obtainValueAggregateType(this, {0});
    m_valueIsNull = source->obtainValueDataIsNull(this, {0, 0});
    // A number that isn't null is read as a number alone. Dates, texts and null values take the
    // string, and then `m_valueNumber` isn't written.
    const bool isNumber = m_valueDataType == CqChartDataType::Number;
    if (isNumber && !m_valueIsNull)
        m_valueNumber = cqNumberOrMissing(source->obtainValueData(this, {0, 0}));
    if (!isNumber || m_valueIsNull)
        m_valueString = source->obtainValueDataString(this, {0, 0});
}
