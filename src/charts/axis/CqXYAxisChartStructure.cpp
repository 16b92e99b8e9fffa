/*
 * Lays out the chart's grid of two columns and two rows: the data at the top right, the labels of
 * the upright axis to the left and those of the level axis below. Whether Y is upright decides
 * which property gets which place, and X always takes the other one. Points name the lines between
 * cells, while rectangles name cells by column, row and extent. The axis list, the row and column
 * limits and the title positions all have to agree with this one arrangement.
 */
#include "charts/axis/CqXYAxisChartStructure.h"

#include "charts/axis/CqAxisProperty.h"

namespace
{

// The grid has two columns and two rows. The axes meet at the corner.
constexpr CqPoint corner{1, 1};
// Points count grid lines from the top left, so {1, 0} is the upper end of the line between the
// columns and {2, 1} the right end of the line between the rows.
constexpr CqPoint topOfUprightAxis{1, 0};
constexpr CqPoint endOfLevelAxis{2, 1};
constexpr CqRect dataCell{1, 0, 1, 1};
constexpr CqRect uprightLabelCell{0, 0, 1, 1};
constexpr CqRect levelLabelCell{1, 1, 1, 1};

/// What an axis with its labels takes.
constexpr CqAxisChartGridCellConstraint labelRow{.minimumVisibleSize = 15.0, .maximumRatio = 0.45};
constexpr CqAxisChartGridCellConstraint labelColumn{
    .minimumVisibleSize = 15.0, .maximumRatio = 0.4, .maximumRatioOfFigures = 0.55};

// Labels sit against their axis: at the right of the left column, or at the top of the lower row.
CqAxisChartGridAxisInfo makeAxis(CqAxisProperty* property, bool isUpright, CqPoint start, CqPoint end)
{
    CqAxisChartGridAxisInfo axis;
    axis.startPoint = start;
    axis.endPoint = end;
    axis.axisProperty = property;
    axis.tickLabelCell = isUpright ? uprightLabelCell : levelLabelCell;
    axis.tickLabelPosition = isUpright ? CqPosition::Right : CqPosition::Top;
    return axis;
}

/// The data scrolls with its labels.
void addScrollView(CqAxisChartGridAxisInfo& axis, bool isUpright)
{
    axis.hasScrollView = true;
    // Upright, the area spans both columns of the upper row; level, it spans both rows of the
    // right column. Either way it takes in the data and this axis's labels, but not the other
    // axis's.
    axis.scrollViewCell = isUpright ? CqRect(0, 0, 2, 1) : CqRect(1, 0, 1, 2);
}

// Both axes need their final start and end points first, as these are copied.
void cross(CqAxisChartGridAxisInfo& a, CqAxisChartGridAxisInfo& b)
{
    a.secondStartPoint = b.startPoint;
    a.secondEndPoint = b.endPoint;
    b.secondStartPoint = a.startPoint;
    b.secondEndPoint = a.endPoint;
}

} // namespace

CqSize CqXYAxisChartStructure::obtainGridSize()
{
    return {2, 2};
}

std::vector<CqAxisChartGridAxisInfo> CqXYAxisChartStructure::obtainAxisVectorInGrid()
{
    // Values grow upward, categories to the right or downward.
    CqPoint xStart = m_isYAxisVertical ? corner : topOfUprightAxis;
    CqPoint xEnd = m_isYAxisVertical ? endOfLevelAxis : corner;
    // Reversing swaps only the ends of X. Y still starts at the corner.
    if (m_isXAxisReversed)
        std::swap(xStart, xEnd);
    const CqPoint yEnd = m_isYAxisVertical ? topOfUprightAxis : endOfLevelAxis;

    auto x = makeAxis(m_xAxisProperty, !m_isYAxisVertical, xStart, xEnd);
    auto y = makeAxis(m_yAxisProperty, m_isYAxisVertical, corner, yEnd);
    addScrollView(x, !m_isYAxisVertical);
    cross(x, y);
    // The upright axis comes first in either case.
    if (m_isYAxisVertical)
        return {y, x};
    return {x, y};
}

CqAxisChartGridCellConstraint CqXYAxisChartStructure::obtainRowInfo(int row)
{
    return row == 1 ? labelRow : CqAxisChartGridCellConstraint();
}

CqAxisChartGridCellConstraint CqXYAxisChartStructure::obtainColumnInfo(int column)
{
    return column == 0 ? labelColumn : CqAxisChartGridCellConstraint();
}

std::vector<CqRect> CqXYAxisChartStructure::obtainGridCellForDataViews()
{
    return {dataCell};
}

bool CqXYAxisChartStructure::obtainTitlePosition(CqAxisProperty* property, CqPosition& position,
                                                 bool& rotated)
{
    if (!property || (property != m_xAxisProperty && property != m_yAxisProperty))
        return true;
    // Y on a chart with an upright Y axis gives true == true, and X on one with a level Y axis
    // gives false == false: both are upright.
    const bool isUpright = (property == m_yAxisProperty) == m_isYAxisVertical;
    const bool isAtEnd = property->getShowTitleAtEndOfAxis();
    if (isUpright)
        position = isAtEnd ? CqPosition::Top : CqPosition::Left;
    else
        position = isAtEnd ? CqPosition::Right : CqPosition::Bottom;
    // Only a title beside the upright axis is turned. At the top end it stays level.
    rotated = position == CqPosition::Left;
    return true;
}
