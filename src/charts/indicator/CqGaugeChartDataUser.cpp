/*
 * Takes the numbers of a gauge over from its provider and leaves a marker in place of each one
 * that is missing.
 */
#include "charts/indicator/CqGaugeChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/indicator/CqGaugeChartDataProvider.h"
#include "charts/indicator/CqIndicatorData.h"
#include "charts/indicator/CqIndicatorNumber.h"

CqGaugeChartDataUser::CqGaugeChartDataUser(CqChart* chart) : CqChartDataUser(chart)
{
    // The numbers have no initial values of their own, so the constructor needs this call.
    CqGaugeChartDataUser::resetData();
}

void CqGaugeChartDataUser::resetData()
{
    m_value = cqMissingNumber;
    m_targetValue = cqMissingNumber;
    m_maxValue = -cqMissingNumber;
    m_minValue = cqMissingNumber;
    m_valueCount = 0;
}

void CqGaugeChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqGaugeChartDataProvider*>(provider);
    m_valueCount = source ? cqDataCount(source->obtainValueCount(this)) : 0;
    // Nothing is cleared here, so resetData() has to run before each new read, or an earlier
    // target would survive when the provider now has only one value.
    if (m_valueCount == 0)
        return;
    m_value = cqObtainNumber(*source, this, {0, 0});
    if (m_valueCount == 2)
        m_targetValue = cqObtainNumber(*source, this, {1, 0});
    if (cqDataCount(source->obtainMaximumValueCount(this)) != 0) {
        const double maximum = source->obtainMaximumValueData(this, {0});
        m_maxValue = cqIsNumber(maximum) ? maximum : -cqMissingNumber;
    }
    if (cqDataCount(source->obtainMinimumValueCount(this)) != 0)
        m_minValue = cqNumberOrMissing(source->obtainMinimumValueData(this, {0}));
}
