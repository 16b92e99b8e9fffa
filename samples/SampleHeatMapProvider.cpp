/*
 * Serves a heat map from the sample records, with the first column as rows and the second as
 * columns. The constructor lists the pairs that have records, and the value methods go through
 * that list by index. Rows are the chart's one dimension, while columns are offered as its detail.
 */
#include "SampleHeatMapProvider.h"

SampleHeatMapProvider::SampleHeatMapProvider(SalesColumn rows, SalesColumn columns, SalesMeasure value,
                                             std::size_t recordCount)
    : SampleProvider({rows, columns}, {value}, recordCount)
{
    // Pairs without a group get no cell, so a cell's index can't be computed from row and column.
    // With 2 rows and 3 columns, if {0, 1} is missing, there are 5 cells and index 1 is {0, 2}.
    for (std::size_t row = 0; row < entryCount(0); ++row)
        for (std::size_t column = 0; column < entryCount(1); ++column)
            if (group({row, column}))
                m_cells.push_back({row, column});
}

std::size_t SampleHeatMapProvider::obtainDimensionCount(CqChartDataUser*)
{
    // One, though the base class holds two: the second goes out through the detail methods below.
    return 1;
}

std::string SampleHeatMapProvider::obtainRowTitle()
{
    return obtainDimensionLabel(nullptr, 0);
}

std::string SampleHeatMapProvider::obtainColumnTitle()
{
    return obtainDimensionLabel(nullptr, 1);
}

std::string SampleHeatMapProvider::obtainValueTitle()
{
    return obtainValueLabel(nullptr, 0);
}

// Columns.

std::size_t SampleHeatMapProvider::obtainDimensionDetailCount(CqChartDataUser*)
{
    return 1;
}

std::size_t SampleHeatMapProvider::obtainDimensionDetailDataCount(CqChartDataUser*, std::size_t)
{
    return entryCount(1);
}

std::string SampleHeatMapProvider::obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path)
{
    // The column's index comes second in the path; the first is not used here.
    return entry(1, path.at(1)).text;
}

double SampleHeatMapProvider::obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath path)
{
    return entry(1, path.at(1)).number;
}

CqChartDataType SampleHeatMapProvider::obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath)
{
    return obtainDimensionDataType(user, 1);
}

CqChartAggregateType SampleHeatMapProvider::obtainDimensionDetailAggregateType(CqChartDataUser* user,
                                                                               CqIndexPath)
{
    return obtainDimensionAggregateType(user, 1);
}

// Values.

std::size_t SampleHeatMapProvider::obtainValueDataCount(CqChartDataUser*, std::size_t)
{
    return m_cells.size();
}

void SampleHeatMapProvider::obtainValueDataAtIndex(CqChartDataUser*, std::size_t index, std::size_t& x,
                                                   std::size_t& y, double& value)
{
    // Cells hold the row first, but the row is `y`: cell {2, 5} gives `y` 2 and `x` 5.
    y = m_cells.at(index)[0];
    x = m_cells.at(index)[1];
    value = total(0, m_cells.at(index));
}

std::size_t SampleHeatMapProvider::obtainLegendDataCount(CqChartDataUser*)
{
    return 0;
}

std::string SampleHeatMapProvider::obtainLegendDataLabel(CqChartDataUser*, std::size_t)
{
    return {};
}
