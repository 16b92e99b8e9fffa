#pragma once

#include "charts/line/CqLineChartStructure.h"

/// The grid of a line-bar chart: always with both value axes, of which one may stay empty.
class CQ_API CqLineBarChartStructure : public CqLineChartStructure
{
public:
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;

protected:
    bool hasLeftAxis() const override { return true; }
    bool hasRightAxis() const override { return true; }
};
