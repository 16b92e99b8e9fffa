/*
 * Takes the grid size and the axes either from the line chart's grid or, when stacked, from the XY
 * grid. Both go by the same flag, so they match.
 */
#include "charts/line/CqAreaChartStructure.h"

CqSize CqAreaChartStructure::obtainGridSize()
{
    return m_isStacked ? CqXYAxisChartStructure::obtainGridSize() : CqLineChartStructure::obtainGridSize();
}

std::vector<CqAxisChartGridAxisInfo> CqAreaChartStructure::obtainAxisVectorInGrid()
{
    return m_isStacked ? CqXYAxisChartStructure::obtainAxisVectorInGrid()
                       : CqLineChartStructure::obtainAxisVectorInGrid();
}
