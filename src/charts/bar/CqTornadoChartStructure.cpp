/*
 * Places the axes, tick labels and data views of a two-sided bar chart on a grid of three columns
 * and two rows. A constant table has one layout for each supported position of the names, and the
 * methods that depend on it look it up through findColumns. Both value axes start at their inner
 * edge and run outwards, which makes the sides grow apart.
 */
#include "charts/bar/CqTornadoChartStructure.h"

#include "charts/axis/CqAxisProperty.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr int columnCount = 3;
constexpr int dataRow = 1;

/// Which column has what, from 0.
struct Columns
{
    CqPosition xAxisPosition;
    int names;
    int first;
    int second;
    int xAxis;         ///< the grid line that it runs along
    CqRect firstTicks; ///< wider than their side where the names leave room
    CqRect secondTicks;
};
constexpr Columns layouts[] = {
    {CqPosition::Left, 0, 1, 2, 1, {1, 0, 1, 1}, {2, 0, 1, 1}},
    {CqPosition::Center, 1, 0, 2, 2, {0, 0, 2, 1}, {1, 0, 2, 1}},
    {CqPosition::Right, 2, 0, 1, 2, {0, 0, 1, 1}, {1, 0, 1, 1}},
};

const Columns* findColumns(CqPosition xAxisPosition)
{
    // Null stands for a position without a layout, so each caller has to handle it.
    const auto found = std::ranges::find(layouts, xAxisPosition, &Columns::xAxisPosition);
    return found == std::end(layouts) ? nullptr : found;
}

} // namespace

CqSize CqTornadoChartStructure::obtainGridSize()
{
    return {columnCount, dataRow + 1};
}

std::vector<CqAxisChartGridAxisInfo> CqTornadoChartStructure::obtainAxisVectorInGrid()
{
    CqAxisChartGridAxisInfo categories, first, second;
    categories.axisProperty = m_xAxisProperty;
    categories.tickLabelPosition = CqPosition::Center;
    categories.hasScrollView = true;
    categories.scrollViewCell = {0, dataRow, columnCount, 1};
    first.axisProperty = m_yAxisProperty;
    second.axisProperty = m_secondaryYAxisProperty;

    // Without a layout the three axes are still returned with their properties, but with no points
    // or label cells set here.
    if (const Columns* const columns = findColumns(m_xAxisPosition)) {
        categories.startPoint = {columns->xAxis, dataRow};
        categories.endPoint = {columns->xAxis, dataRow + 1};
        // Has to come before the value axes copy these points below, or they would cross a
        // reversed axis in the wrong direction.
        if (m_isXAxisReversed)
            std::swap(categories.startPoint, categories.endPoint);
        categories.tickLabelCell = {columns->names, dataRow, 1, 1};
        categories.tickLabelPosition = m_xAxisPosition;

        first.startPoint = {columns->first + 1, dataRow};
        first.endPoint = {columns->first, dataRow};
        first.tickLabelCell = columns->firstTicks;
        second.startPoint = {columns->second, dataRow};
        second.endPoint = {columns->second + 1, dataRow};
        second.tickLabelCell = columns->secondTicks;

        categories.secondStartPoint = second.startPoint;
        categories.secondEndPoint = second.endPoint;
        for (CqAxisChartGridAxisInfo* const values : {&first, &second}) {
            values->secondStartPoint = categories.startPoint;
            values->secondEndPoint = categories.endPoint;
        }
    }
    return {categories, first, second};
}

CqAxisChartGridCellConstraint CqTornadoChartStructure::obtainRowInfo(int row)
{
    if (row == 0)
        return {.minimumVisibleSize = 15.0, .maximumRatio = 0.4};
    return {.minimumVisibleSize = row == dataRow ? 10.0 : 20.0};
}

CqAxisChartGridCellConstraint CqTornadoChartStructure::obtainColumnInfo(int column)
{
    const Columns* const columns = findColumns(m_xAxisPosition);
    // For an unsupported position no column holds names, and all get the plain minimum.
    if (!columns || column != columns->names)
        return {.minimumVisibleSize = 10.0};
    return {.minimumVisibleSize = 20.0, .maximumRatio = 0.3, .maximumRatioOfFigures = 0.55};
}

int CqTornadoChartStructure::obtainSide(std::size_t column) const
{
    const Columns* const columns = findColumns(m_xAxisPosition);
    if (!columns)
        return -1;
    // The comparison is done by value although one operand is unsigned and the other signed. With
    // the names in the center, column 0 gives 0, column 2 gives 1 and column 1 gives -1.
    return std::cmp_equal(column, columns->first) ? 0 : std::cmp_equal(column, columns->second) ? 1 : -1;
}

std::vector<CqRect> CqTornadoChartStructure::obtainGridCellForDataViews()
{
    const Columns* const columns = findColumns(m_xAxisPosition);
    if (!columns)
        return {};
    // The order is that of obtainSide: the first cell is for side 0, the second for side 1.
    return {{columns->first, dataRow, 1, 1}, {columns->second, dataRow, 1, 1}};
}

bool CqTornadoChartStructure::obtainTitlePosition(CqAxisProperty* property, CqPosition& position,
                                                  bool& rotated)
{
    if (!property)
        return true;
    // Names without a layout fall through both branches, and position and rotated keep what the
    // caller put in. Beside the bars the title is rotated, above them it is not.
    if (property == m_xAxisProperty && findColumns(m_xAxisPosition)) {
        position = m_xAxisPosition == CqPosition::Center ? CqPosition::Top : m_xAxisPosition;
        rotated = position != CqPosition::Top;
    } else if (property == m_yAxisProperty || property == m_secondaryYAxisProperty) {
        // The end of an axis is its outer one, hence left for the first side and right for the
        // second.
        const CqPosition end = property == m_yAxisProperty ? CqPosition::Left : CqPosition::Right;
        position = property->getShowTitleAtEndOfAxis() ? end : CqPosition::Top;
        rotated = false;
    }
    return true;
}
