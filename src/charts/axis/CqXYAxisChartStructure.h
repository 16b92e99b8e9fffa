#pragma once

#include "charts/axis/CqAxisChartStructure.h"

/// The grid of a chart with an X and a Y axis: the data at the top right, the upright
/// axis with its labels to the left of it, the level one below.
class CQ_API CqXYAxisChartStructure : public CqAxisChartStructure
{
public:
    /// An upright Y axis or a level one. The X axis is the other and has the scroll bar.
    explicit CqXYAxisChartStructure(bool isYAxisVertical) : m_isYAxisVertical(isYAxisVertical) {}

    CqSize obtainGridSize() override;
    std::vector<CqAxisChartGridAxisInfo> obtainAxisVectorInGrid() override;
    CqAxisChartGridCellConstraint obtainRowInfo(int row) override;
    CqAxisChartGridCellConstraint obtainColumnInfo(int column) override;
    std::vector<CqRect> obtainGridCellForDataViews() override;
    /// Beside the axis or at its end, as the property wants it. Another axis's property
    /// changes neither `position` nor `rotated`.
    bool obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated) override;

    bool getIsYAxisVertical() const { return m_isYAxisVertical; }
    bool getIsXAxisReversed() const { return m_isXAxisReversed; }
    void setIsXAxisReversed(bool isReversed) { m_isXAxisReversed = isReversed; }
    /// The properties stay the caller's.
    CqAxisProperty* getXAxisProperty() const { return m_xAxisProperty; }
    void setXAxisProperty(CqAxisProperty* property) { m_xAxisProperty = property; }
    CqAxisProperty* getYAxisProperty() const { return m_yAxisProperty; }
    void setYAxisProperty(CqAxisProperty* property) { m_yAxisProperty = property; }

protected:
    bool m_isYAxisVertical;
    bool m_isXAxisReversed = false;
    CqAxisProperty* m_xAxisProperty = nullptr;
    CqAxisProperty* m_yAxisProperty = nullptr;
};
