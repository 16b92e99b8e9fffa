#pragma once

#include "charts/line/CqLineChartStructure.h"

/// The grid of an area chart: that of a line chart, without an axis on the right where the areas
/// are stacked.
class CQ_API CqAreaChartStructure : public CqLineChartStructure
{
public:
    CqSize obtainGridSize() override;
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;

    bool getIsStacked() const { return m_isStacked; }
    void setIsStacked(bool isStacked) { m_isStacked = isStacked; }

private:
    bool m_isStacked = false;
};
