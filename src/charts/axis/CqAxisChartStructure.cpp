/*
 * Unless a derived structure overrides them, rows and columns get a default-constructed
 * constraint.
 */
#include "charts/axis/CqAxisChartStructure.h"

CqAxisChartStructure::~CqAxisChartStructure() = default;

CqAxisChartGridCellConstraint CqAxisChartStructure::obtainRowInfo(int)
{
    return {};
}

CqAxisChartGridCellConstraint CqAxisChartStructure::obtainColumnInfo(int)
{
    return {};
}
