/*
 * Tells where the parts of a line chart stand in a grid of two rows and two or three columns.
 * Columns are counted from that of the data, which is 1 with a left value axis and 0 without.
 * Cells are given by column, row, width and height, the ends of axes by the grid lines they lie
 * on.
 */
#include "charts/line/CqLineChartStructure.h"

#include "charts/axis/CqAxisProperty.h"

#include <utility>

namespace
{

/// Runs upward along the left edge of this column.
CqAxisChartGridAxisInfo makeValueAxis(CqAxisProperty* property, int column, int labelColumn)
{
    CqAxisChartGridAxisInfo axis;
    axis.startPoint = {column, 1};
    axis.endPoint = {column, 0};
    axis.axisProperty = property;
    axis.tickLabelCell = {labelColumn, 0, 1, 1};
    axis.tickLabelPosition = CqPosition::Right;
    return axis;
}

} // namespace

CqSize CqLineChartStructure::obtainGridSize()
{
    return {hasLeftAxis() && hasRightAxis() ? 3 : 2, 2};
}

std::vector<CqRect> CqLineChartStructure::obtainGridCellForDataViews()
{
    return {{dataColumn(), 0, 1, 1}};
}

std::vector<CqAxisChartGridAxisInfo> CqLineChartStructure::obtainAxisVectorInGrid()
{
    const int data = dataColumn();
    CqAxisChartGridAxisInfo x;
    x.startPoint = {data, 1};
    x.endPoint = {data + 1, 1};
    if (m_isXAxisReversed)
        std::swap(x.startPoint, x.endPoint);
    x.secondStartPoint = {1, 1}; // whichever value axis stands there
    x.secondEndPoint = {1, 0};
    x.axisProperty = m_xAxisProperty;
    x.tickLabelCell = {data, 1, 1, 1};
    x.tickLabelPosition = CqPosition::Top;
    x.hasScrollView = true;
    // Spans both rows, so the labels scroll along with the data.
    x.scrollViewCell = {data, 0, 1, 2};

    std::vector<CqAxisChartGridAxisInfo> axes{x};
    if (hasLeftAxis())
        axes.push_back(makeValueAxis(m_yAxisProperty, data, data - 1));
    if (hasRightAxis())
        axes.push_back(makeValueAxis(m_secondaryYAxisProperty, data + 1, data + 1));
    return axes;
}

CqAxisChartGridCellConstraint CqLineChartStructure::obtainRowInfo(int row)
{
    if (row != 1)
        return {};
    return {.minimumVisibleSize = 15.0, .maximumRatio = 0.4};
}

CqAxisChartGridCellConstraint CqLineChartStructure::obtainColumnInfo(int column)
{
    if (column == dataColumn())
        return {.minimumVisibleSize = 15.0};
    if (column != dataColumn() + 1 && column != dataColumn() - 1)
        return {};
    // Two value axes get at most 0.3 each, 0.6 together; a single one may have 0.4.
    const bool hasTwoValueAxes = obtainGridSize().width == 3;
    return {.minimumVisibleSize = 15.0,
            .maximumRatio = hasTwoValueAxes ? 0.3 : 0.4,
            .maximumRatioOfFigures = hasTwoValueAxes ? 0.6 : 0.55};
}

bool CqLineChartStructure::obtainTitlePosition(CqAxisProperty* property, CqPosition& position, bool& rotated)
{
    // Without settings, or with those of no axis here, `position` and `rotated` stay as they came
    // and the result is still true.
    if (!property)
        return true;
    const auto placeBeside = [&](CqPosition side) {
        // Set first, as the position depends on it: a title at the end of the axis is level and on
        // top, otherwise it is turned and stands beside.
        rotated = !property->getShowTitleAtEndOfAxis();
        position = rotated ? side : CqPosition::Top;
    };
    if (property == m_yAxisProperty) {
        placeBeside(CqPosition::Left);
    } else if (property == m_secondaryYAxisProperty) {
        placeBeside(CqPosition::Right);
    } else if (property == m_xAxisProperty) {
        position = CqPosition::Bottom;
        rotated = false;
    }
    return true;
}
