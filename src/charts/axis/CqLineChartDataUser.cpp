/*
 * Prepares Y by one count: the unique groups if value 0 is grouped, else the values.
 */
#include "charts/axis/CqLineChartDataUser.h"

#include "charts/axis/CqAxisChartDataProvider.h"

CqLineChartDataUser::~CqLineChartDataUser() = default;

void CqLineChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    if (!provider || provider->obtainValueCount(this) == 0)
        return;
    // Index 0 exists here, since a count of zero has returned above.
    const bool isGrouped = provider->obtainIsGroupAppliedForValue(this, 0);
    prepareValues(*provider,
                  isGrouped ? provider->obtainUniqueGroupDataCount(this) : provider->obtainValueCount(this),
                  true);
}
