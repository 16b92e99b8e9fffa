/*
 * Gives hosts that bring no hint data an empty default answer.
 */
#include "charts/indicator/CqGaugeChartDataProvider.h"

CqChartDataProviderHintData CqGaugeChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}
