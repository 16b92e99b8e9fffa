/*
 * Copies the provider's rows into parallel vectors that share the row as index. Rows are appended,
 * so resetData() has to come first.
 */
#include "charts/indicator/CqKpiChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/indicator/CqIndicatorData.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqKpiChartDataProvider.h"

void CqKpiChartDataUser::resetData()
{
    m_valueCount = 0;
    m_groups.clear();
    m_values.clear();
    m_targetValues.clear();
}

void CqKpiChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqKpiChartDataProvider*>(provider);
    const std::size_t dimensionCount = source ? cqDataCount(source->obtainDimensionCount(this)) : 0;
    // Leaves m_valueCount at the 0 from resetData(): nothing to show.
    if (!source || dimensionCount > 1)
        return;
    m_valueCount = cqDataCount(source->obtainValueCount(this));
    if (m_valueCount == 0)
        return;
    const std::size_t rowCount = cqDataCount(source->obtainDimensionDataCount(this, 0));
    for (std::size_t row = 0; row < rowCount; ++row) {
        // Without a dimension, a row count of 1 still gives one value, and m_groups stays empty.
        if (dimensionCount == 1)
            m_groups.push_back(source->obtainDimensionData(this, {row}));
        m_values.push_back(cqObtainNumber(*source, this, {0, row}));
        // With 3 values, only value 0 is read and there are no targets.
        if (m_valueCount == 2)
            m_targetValues.push_back(cqObtainNumber(*source, this, {1, row}));
    }
}
