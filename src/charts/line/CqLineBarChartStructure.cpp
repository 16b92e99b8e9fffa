/*
 * Adapts the line chart's grid to two value axes that are both in place at all times, and keeps
 * the title of the idle one out of the layout.
 */
#include "charts/line/CqLineBarChartStructure.h"

std::vector<CqAxisChartGridAxisInfo> CqLineBarChartStructure::obtainAxisVectorInGrid()
{
    // The entries at 1 and 2 must exist: hasLeftAxis() and hasRightAxis() return true whatever the
    // data hold.
    std::vector<CqAxisChartGridAxisInfo> axes = CqLineChartStructure::obtainAxisVectorInGrid();
    CqAxisChartGridAxisInfo& left = axes[1];
    CqAxisChartGridAxisInfo& right = axes[2];
    // Each of them ends the other one's grid lines.
    left.secondStartPoint = right.secondEndPoint = {1, 1};
    left.secondEndPoint = right.secondStartPoint = {2, 1};
    right.tickLabelPosition = CqPosition::Left;
    return axes;
}

bool CqLineBarChartStructure::obtainTitlePosition(CqAxisProperty* property, CqPosition& position,
                                                  bool& rotated)
{
    const bool isIdle = property && property == m_idleAxis;
    return !isIdle && CqLineChartStructure::obtainTitlePosition(property, position, rotated);
}
