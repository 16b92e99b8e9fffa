/*
 * Default answers for hosts without further labels: a count of 0 and an empty pair.
 */
#include "charts/pie/CqPieChartDataProvider.h"

std::size_t CqPieChartDataProvider::obtainValueDataLabelCount(CqChartDataUser*)
{
    return 0;
}

std::pair<double, std::string> CqPieChartDataProvider::obtainValueDataLabel(CqChartDataUser*, std::size_t)
{
    return {};
}
