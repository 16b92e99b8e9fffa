#include "charts/strip/CqTimestampChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/strip/CqTimestampChartDataProvider.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

void CqTimestampChartDataUser::resetData()
{
    m_labels.clear();
    m_valueRows.clear();
}

void CqTimestampChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqTimestampChartDataProvider*>(provider);
    const std::size_t count = source && cqDataCount(source->obtainDimensionCount(this)) > 0
        ? cqDataCount(source->obtainDimensionDataCount(this, 0))
        : 0;
    if (count == 0)
        return;
    m_labels.reserve(count);
    for (std::size_t i = 0; i < count; ++i)
        m_labels.push_back(source->obtainDimensionData(this, {i}));

    const std::size_t rowCount = cqDataCount(source->obtainValueCount(this));
    if (rowCount > 0)
        m_minValue = 0.0;
    std::optional<double> highest;
    for (std::size_t row = 0; row < rowCount; ++row) {
        std::vector<double>& values = m_valueRows.emplace_back();
        values.reserve(count);
        for (std::size_t i = 0; i < count; ++i) {
            const double value = source->obtainValueDataIsNull(this, {row, i})
                ? std::numeric_limits<double>::quiet_NaN()
                : source->obtainValueData(this, {row, i});
            values.push_back(value);
            if (!std::isfinite(value))
                continue;
            m_minValue = std::min(m_minValue, value);
            highest = std::max(highest.value_or(value), value);
        }
    }
    if (rowCount > 0)
        m_maxValue = highest.value_or(0.0);
}
