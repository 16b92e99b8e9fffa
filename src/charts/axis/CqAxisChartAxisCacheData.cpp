#include "charts/axis/CqAxisChartAxisCacheData.h"

CqAxisChartAxisCacheData::~CqAxisChartAxisCacheData() = default;
