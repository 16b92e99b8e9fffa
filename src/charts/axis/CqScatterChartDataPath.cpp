/*
 * Holds only the destructor of the path type, out of line.
 */
#include "charts/axis/CqScatterChartDataPath.h"

CqScatterChartDataPath::~CqScatterChartDataPath() = default;
