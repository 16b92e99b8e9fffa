/*
 * Asks for null first, then maps unusable numbers to cqMissingNumber, so that callers test one
 * value only.
 */
#include "charts/indicator/CqIndicatorData.h"

#include "charts/indicator/CqIndicatorNumber.h"

double cqObtainNumber(CqChartDataProvider& provider, CqChartDataUser* user, const CqIndexPath& path)
{
    if (provider.obtainValueDataIsNull(user, path))
        return cqMissingNumber;
    return cqNumberOrMissing(provider.obtainValueData(user, path));
}
