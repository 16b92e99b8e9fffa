/*
 * Answers a request for hint data with an empty one, whatever the path.
 */
#include "charts/indicator/CqTrendChartDataProvider.h"

CqChartDataProviderHintData CqTrendChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}
