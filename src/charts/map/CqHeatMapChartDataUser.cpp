/*
 * Copies a provider's rows, columns, cell values and legend items into the chart's own members,
 * and finds the range of the values on the way. Preparing appends to the lists, so `resetData` has
 * to come first, or rows and columns would stand there twice. Titles and types are read before the
 * entries, and the values after them.
 */
#include "charts/map/CqHeatMapChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/map/CqHeatMapChartDataProvider.h"

#include <algorithm>

void CqHeatMapChartDataUser::resetData()
{
    // The range goes back to its inverted state, lowest as maximum and highest as minimum, so that
    // the first real value sets both ends.
    m_rowData.clear();
    m_columnData.clear();
    m_values.clear();
    m_legendItems.clear();
    m_rowTitleText.clear();
    m_columnTitleText.clear();
    m_valueTitleText.clear();
    m_maxValueData = lowest;
    m_minValueData = highest;
}

void CqHeatMapChartDataUser::customPrepareData(CqChartDataProvider* anyProvider)
{
    // The cast gives null for a provider of another kind. Both counts are then 0, and the return
    // below keeps the null pointer from being used.
    auto* const provider = dynamic_cast<CqHeatMapChartDataProvider*>(anyProvider);
    const std::size_t rowDimensions = provider ? cqDataCount(provider->obtainDimensionCount(this)) : 0;
    const std::size_t columnDimensions =
        provider ? cqDataCount(provider->obtainDimensionDetailCount(this)) : 0;
    if (rowDimensions == 0 && columnDimensions == 0)
        return;
    m_rowTitleText = provider->obtainRowTitle();
    m_columnTitleText = provider->obtainColumnTitle();
    m_rowDataType = provider->obtainDimensionDataType(this, 0);
    m_columnDataType = provider->obtainDimensionDetailDataType(this, {0});
    m_rowAggregateType = provider->obtainDimensionAggregateType(this, 0);
    m_columnAggregateType = provider->obtainDimensionDetailAggregateType(this, {0});

    // Dimensions are flattened into one list: if the first has 2 entries, {1, 0} becomes row 2.
    for (std::size_t i = 0; i < rowDimensions; ++i) {
        const std::size_t count = cqDataCount(provider->obtainDimensionDataCount(this, i));
        for (std::size_t j = 0; j < count; ++j)
            m_rowData.push_back({provider->obtainDimensionData(this, {i, j}),
                                 provider->obtainDimensionDataAsNumber(this, {i, j}),
                                 provider->obtainDimensionDataIsNull(this, {i, j}),
                                 provider->obtainDimensionDataIsEmpty(this, {i, j})});
    }
    for (std::size_t i = 0; i < columnDimensions; ++i) {
        const std::size_t count = cqDataCount(provider->obtainDimensionDetailDataCount(this, i));
        for (std::size_t j = 0; j < count; ++j)
            m_columnData.push_back({provider->obtainDimensionDetailData(this, {i, j}),
                                    provider->obtainDimensionDetailDataNumber(this, {i, j}),
                                    provider->obtainDimensionDetailDataIsNull(this, {i, j}),
                                    provider->obtainDimensionDetailDataIsEmpty(this, {i, j})});
    }

    m_valueTitleText = provider->obtainValueTitle();
    const std::size_t valueCount = cqDataCount(provider->obtainValueCount(this)) == 1
        ? cqDataCount(provider->obtainValueDataCount(this, 0))
        : 0;
    for (std::size_t i = 0; i < valueCount; ++i) {
        std::size_t x = 0, y = 0;
        double value = 0.0;
        provider->obtainValueDataAtIndex(this, i, x, y, value);
        // Cells are keyed by column, then row; a later value for the same cell replaces the
        // former.
        m_values[{x, y}] = value;
        // NaN, infinities and the two "no value" numbers stay in the cell but out of the range. Of
        // 3, 7 and infinity, the range is 3 to 7.
        if (!isValue(value))
            continue;
        m_maxValueData = std::max(m_maxValueData, value);
        m_minValueData = std::min(m_minValueData, value);
    }
    const std::size_t legendCount = cqDataCount(provider->obtainLegendDataCount(this));
    for (std::size_t i = 0; i < legendCount; ++i)
        m_legendItems.push_back(
            {provider->obtainLegendDataLabel(this, i), provider->obtainLegendData(this, i)});
}

/// The colours follow from the values at the next layout.
void CqHeatMapChartDataUser::customReloadColors() {}
