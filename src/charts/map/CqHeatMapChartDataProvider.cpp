/*
 * Answers the questions a provider may leave open: columns count as neither null nor empty, legend
 * numbers are 0.0, and hints are a default-constructed value.
 */
#include "charts/map/CqHeatMapChartDataProvider.h"

bool CqHeatMapChartDataProvider::obtainDimensionDetailDataIsNull(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqHeatMapChartDataProvider::obtainDimensionDetailDataIsEmpty(CqChartDataUser*, CqIndexPath)
{
    return false;
}

double CqHeatMapChartDataProvider::obtainLegendData(CqChartDataUser*, std::size_t)
{
    return 0.0;
}

CqChartDataProviderHintData CqHeatMapChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}
