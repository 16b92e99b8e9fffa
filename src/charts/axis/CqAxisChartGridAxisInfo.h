#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

class CqAxisProperty;

/// One axis in the grid of a chart, in grid units: points are crossings of grid
/// lines, rectangles are ranges of cells. An empty range means none.
struct CqAxisChartGridAxisInfo
{
    /// The axis runs from here ...
    CqPoint startPoint;
    /// ... to here: values grow in this direction.
    CqPoint endPoint;
    /// The axis that this one crosses.
    CqPoint secondStartPoint;
    CqPoint secondEndPoint;
    CqAxisProperty* axisProperty = nullptr; ///< must be set; the chart's
    CqRect tickLabelCell;
    CqPosition tickLabelPosition = CqPosition::Bottom;
    bool hasScrollView = false;
    CqRect scrollViewCell;

    friend bool operator==(const CqAxisChartGridAxisInfo&, const CqAxisChartGridAxisInfo&) = default;
};
