/*
 * Tells the preparation how many lines to expect: the unique groups where groups split the data,
 * else the values. A provider of another kind, or one that counts no values, ends it before
 * anything is prepared.
 */
#include "charts/line/CqLineChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataProvider.h"

CqLineChartDataUser::~CqLineChartDataUser() = default;

void CqLineChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    if (!provider || cqDataCount(provider->obtainValueCount(this)) == 0)
        return;
    prepareValues(*provider,
                  areLinesSplit(*provider) ? cqDataCount(provider->obtainUniqueGroupDataCount(this))
                                           : cqDataCount(provider->obtainValueCount(this)),
                  true);
}
