/*
 * Returns empty hint data for any user and any path.
 */
#include "charts/indicator/CqValueChartDataProvider.h"

CqChartDataProviderHintData CqValueChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}
