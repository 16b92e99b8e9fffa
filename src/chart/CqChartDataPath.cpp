/*
 * Gives the path's virtual destructor its one definition, out of line.
 */
#include "chart/CqChartDataPath.h"

CqChartDataPath::~CqChartDataPath() = default;
