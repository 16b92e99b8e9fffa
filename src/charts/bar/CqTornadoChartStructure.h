#pragma once

#include "charts/bar/CqBarChartStructure.h"

/// The grid of a tornado chart: a column for the names of the categories and one for each side,
/// and above them the ticks of the values.
///
/// The sides grow away from each other: the first one to the left, the second one to the right.
class CQ_API CqTornadoChartStructure : public CqBarChartStructure
{
public:
    /// At another position than `Left`, `Center` or `Right`, nothing has a place.
    explicit CqTornadoChartStructure(CqPosition xAxisPosition)
        : CqBarChartStructure(true), m_xAxisPosition(xAxisPosition)
    {
    }

    CqSize obtainGridSize() override;
    /// Those of the categories, of the first and of the second side.
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;
    CqAxisChartGridCellConstraint obtainRowInfo(int row) override;
    CqAxisChartGridCellConstraint obtainColumnInfo(int column) override;
    std::vector<CqRect> obtainGridCellForDataViews() override;
    /// That of the names is above them in the middle, and beside them elsewhere, whatever their axis's settings
    /// say for other chart kinds.
    bool obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated) override;

    CqPosition getXAxisPosition() const { return m_xAxisPosition; }
    /// The side whose data stand in this column, 0 or 1; -1 for none.
    int obtainSide(std::size_t column) const;
    /// Stays the caller's.
    void setSecondaryYAxisProperty(CqAxisProperty* property) { m_secondaryYAxisProperty = property; }

private:
    CqPosition m_xAxisPosition;
    CqAxisProperty* m_secondaryYAxisProperty = nullptr;
};
