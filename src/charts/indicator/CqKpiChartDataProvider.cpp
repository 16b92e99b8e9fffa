/*
 * Gives an empty default for hosts that don't supply hint data.
 */
#include "charts/indicator/CqKpiChartDataProvider.h"

CqChartDataProviderHintData CqKpiChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}
