/*
 * Copies labels and value rows out of the provider, then finds the range of the first row.
 * Preparing only appends, so `resetData` has to empty both lists before it runs again.
 */
#include "charts/strip/CqTimestampChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/strip/CqTimestampChartDataProvider.h"

#include <algorithm>
#include <cmath>
#include <limits>

void CqTimestampChartDataUser::resetData()
{
    m_labels.clear();
    m_valueRows.clear();
}

void CqTimestampChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    auto* const source = dynamic_cast<CqTimestampChartDataProvider*>(provider);
    // A provider of another type, or one without dimensions, counts as having no data.
    const std::size_t count = source && cqDataCount(source->obtainDimensionCount(this)) > 0
        ? cqDataCount(source->obtainDimensionDataCount(this, 0))
        : 0;
    if (count == 0)
        return;
    m_labels.reserve(count);
    for (std::size_t i = 0; i < count; ++i)
        m_labels.push_back(source->obtainDimensionData(this, {i}));

    const std::size_t rowCount = cqDataCount(source->obtainValueCount(this));
    for (std::size_t row = 0; row < rowCount; ++row) {
        std::vector<double>& values = m_valueRows.emplace_back();
        values.reserve(count);
        // NaN keeps the place of a missing value, so that value `i` of a row still belongs to
        // label `i`.
        for (std::size_t i = 0; i < count; ++i)
            values.push_back(source->obtainValueDataIsNull(this, {row, i})
                                 ? std::numeric_limits<double>::quiet_NaN()
                                 : source->obtainValueData(this, {row, i}));
    }
    findRange();
}

void CqTimestampChartDataUser::findRange()
{
    if (m_valueRows.empty())
        return;
    std::vector<double> values = m_valueRows.front();
    // NaN has no order and would upset the comparisons. Without a finite value, both ends of the
    // range become 0.
    std::erase_if(values, [](double value) { return !std::isfinite(value); });
    if (values.empty())
        values = {0.0};
    const auto [least, most] = std::ranges::minmax(values);
    m_minValue = least;
    m_maxValue = most;
}
