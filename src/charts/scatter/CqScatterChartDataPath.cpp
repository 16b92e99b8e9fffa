/*
 * Gives the path that names a bubble its out-of-line destructor.
 */
#include "charts/scatter/CqScatterChartDataPath.h"

CqScatterChartDataPath::~CqScatterChartDataPath() = default;
