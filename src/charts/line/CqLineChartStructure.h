#pragma once

#include "charts/axis/CqXYAxisChartStructure.h"

/// The grid of a line chart: the data with an upright value axis on the left, another one on the
/// right, or both, and the level X axis below. An axis without settings isn't there, nor is its
/// column.
class CQ_API CqLineChartStructure : public CqXYAxisChartStructure
{
public:
    CqLineChartStructure() : CqXYAxisChartStructure(true) {}

    CqSize obtainGridSize() override;
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;
    CqAxisChartGridCellConstraint obtainRowInfo(int row) override;
    CqAxisChartGridCellConstraint obtainColumnInfo(int column) override;
    std::vector<CqRect> obtainGridCellForDataViews() override;
    bool obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated) override;

    /// Stays the caller's.
    CqAxisProperty* getSecondaryYAxisProperty() const { return m_secondaryYAxisProperty; }
    void setSecondaryYAxisProperty(CqAxisProperty* property) { m_secondaryYAxisProperty = property; }

protected:
    virtual bool hasLeftAxis() const { return m_yAxisProperty != nullptr; }
    virtual bool hasRightAxis() const { return m_secondaryYAxisProperty != nullptr; }

    CqAxisProperty* m_secondaryYAxisProperty = nullptr;

private:
    /// Of the data.
    int dataColumn() const { return hasLeftAxis() ? 1 : 0; }
};
