#pragma once

#include "charts/line/CqLineChartStructure.h"

/// The grid of a line-bar chart: always with both value axes, of which one may stay empty.
class CQ_API CqLineBarChartStructure : public CqLineChartStructure
{
public:
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;
    /// False for the idle axis, which has no title.
    bool obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated) override;

    /// The value axis without values beside one that has some. Null: none.
    void setIdleAxis(const CqAxisProperty* property) { m_idleAxis = property; }

protected:
    bool hasLeftAxis() const override { return true; }
    bool hasRightAxis() const override { return true; }

private:
    const CqAxisProperty* m_idleAxis = nullptr;
};
