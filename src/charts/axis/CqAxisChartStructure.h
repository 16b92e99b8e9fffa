#pragma once

#include "charts/axis/CqAxisChartGridAxisInfo.h"
#include "charts/axis/CqAxisChartGridCellConstraint.h"
#include "foundation/CqExport.h"
#include "foundation/CqSize.h"

#include <vector>

/// Where the parts of a chart with axes stand: a grid whose lines the axes run
/// along, and whose cells hold data views and tick labels. Rows count from the top,
/// columns from the left.
///
/// A chart makes a new one each time that it builds its parts.
class CQ_API CqAxisChartStructure
{
public:
    CqAxisChartStructure() = default;
    CqAxisChartStructure(const CqAxisChartStructure&) = default;
    CqAxisChartStructure& operator=(const CqAxisChartStructure&) = default;
    virtual ~CqAxisChartStructure();

    /// Columns and rows.
    virtual CqSize obtainGridSize() = 0;
    /// Axes with the same cells for their tick labels share these.
    virtual std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() = 0;
    virtual CqAxisChartGridCellConstraint obtainRowInfo(int row);
    virtual CqAxisChartGridCellConstraint obtainColumnInfo(int column);
    /// A range of cells for each layer of data views.
    virtual std::vector<CqRect> obtainGridCellForDataViews() = 0;
    /// False hides the axis's title. The caller presets `Left`, not rotated.
    virtual bool obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated) = 0;
};
