#include "charts/bar/CqWaterfallChartDataUser.h"

#include "charts/axis/CqAxisChartDataProvider.h"

#include <utility>

CqWaterfallChartDataUser::~CqWaterfallChartDataUser() = default;

double CqWaterfallChartDataUser::obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider,
                                                                CqIndexPath path)
{
    const double open = provider->obtainValueDataOpen(this, path);
    return open + provider->obtainValueData(this, std::move(path));
}
