#include "charts/bar/CqWaterfallChartDataUser.h"

#include "charts/axis/CqAxisChartDataProvider.h"

CqWaterfallChartDataUser::~CqWaterfallChartDataUser() = default;

double CqWaterfallChartDataUser::obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider,
                                                                CqIndexPath path)
{
    return provider->obtainValueDataOpen(this, path) + provider->obtainValueData(this, path);
}
