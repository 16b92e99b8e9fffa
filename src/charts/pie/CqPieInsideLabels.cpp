#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieAngle.h"
#include "charts/pie/CqPieSliceRoom.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>

namespace
{

// Of what shows of a shortened name, when a figure comes below it.
constexpr double keptShare = 0.75;
constexpr double keptShareOfLargest = 0.5; // a reader looks for that figure

constexpr double digitShare = 0.75; // of a line's height: more than that, digits don't need

} // namespace

void CqPie::SliceLabels::hideValue()
{
    showValue = false;
    valueHeight = 0;
}

void CqPie::SliceLabels::hideAll()
{
    hideValue();
    showCategory = false;
    categoryHeight = 0;
}

/// The value below the category.
void CqPie::SliceLabels::stack(CqRect place)
{
    categoryRect = {place.x, place.y, place.width, categoryHeight};
    valueRect = {place.x, place.y + categoryHeight, place.width, valueHeight};
}

/// Names come first: hides the figures where only the name has room, and both where neither has.
void CqPie::placeInside(const Slice& slice, SliceLabels& labels) const
{
    const double radius =
        (m_radiusOuter + m_radiusInner) * (m_isDonut || slice.getDegree() > 180.0 ? 0.5 : 0.65);
    const CqPieSliceRoom room(slice, {{m_centerX, m_centerY}, m_radiusOuter, m_radiusInner},
                              obtainPointOutward(radius, slice.getMidDegree()));
    const int name = labels.showCategory ? cqCeilToInt(labels.categoryWidth) : 0;
    const int shortestName = std::min(name, cqCeilToInt(m_minLabelWidth));
    const CqRect alone = room.find(labels.categoryHeight, shortestName, name);
    if (alone.width < shortestName)
        return labels.hideAll();
    // No figure shortens a name that would be whole without it.
    const auto keptName = [&](double share) {
        return alone.width < name ? std::max(cqCeilToInt(alone.width * share), shortestName) : name;
    };
    if (labels.showValue) {
        const double shortest = obtainShortestFigures(slice);
        if (placeFigures(room, {labels.valueWidth, shortest}, name, keptName(keptShare), labels))
            return;
        // A figure that is shorter than the name may have room where that has none.
        labels.stack(alone);
        labels.valueRect = room.findBelow(alone, labels.valueHeight, cqCeilToInt(shortest));
        if (!cqIsEmptyRect(labels.valueRect)
            || (isLargest(slice)
                && placeFigures(room, {shortest}, name, keptName(keptShareOfLargest), labels)))
            return;
    }
    labels.stack(alone);
    labels.hideValue();
}

/// Larger than all others.
bool CqPie::isLargest(const Slice& slice) const
{
    return std::ranges::all_of(m_slices, [&](const Slice& other) {
        return &other == &slice || other.getDegree() < slice.getDegree();
    });
}

/// Below a name that may be shortened to `keptName`, in the first of these widths that has room: figures come nearer to
/// the name and to the edge before their percentage gives way. Without room for any, their digits' height is left.
bool CqPie::placeFigures(const CqPieSliceRoom& room, std::initializer_list<double> widths, int name,
                         int keptName, SliceLabels& labels) const
{
    const int line = cqFloorToInt(m_valueLabelHeight);
    for (const double width : widths)
        for (const int height : {line, cqFloorToInt(line * digitShare)}) {
            const int figures = cqCeilToInt(width);
            labels.valueHeight = height;
            const CqRect place =
                room.find(labels.height(), std::max(keptName, figures), std::max(name, figures));
            if (cqIsEmptyRect(place))
                continue;
            labels.stack(place);
            return true;
        }
    return false;
}

bool CqPie::isInSlice(CqPoint point, const CqPieSegmentInfo& slice) const
{
    const double distance = std::hypot(point.x - m_centerX, point.y - m_centerY);
    const double degree = obtainDegreeAtPt(point);
    return m_radiusInner <= distance && distance <= m_radiusOuter && slice.getStartDegree() < degree
        && degree < slice.getStartDegree() + slice.getDegree();
}

// Points and rows in the pie.

double CqPie::obtainDegreeAtPt(CqPoint point) const
{
    return cqPieDegree(point.x - m_centerX, point.y - m_centerY);
}

bool CqPie::obtainSegmentAtPt(CqPoint point, CqPieSegmentInfo** segment, int* index)
{
    const auto found = std::ranges::find_if(
        m_slices, [&](const Slice& slice) { return slice.isShown() && isInSlice(point, slice); });
    if (found == m_slices.end())
        return false;
    *segment = &*found;
    if (index)
        *index = static_cast<int>(found - m_slices.begin());
    return true;
}

bool CqPie::reachAngel(double y1, double y2, double angle, CqPoint column) const
{
    const double start = obtainDegreeAtPt({column.x, cqFloorToInt(y1)});
    const double end = obtainDegreeAtPt({column.x, cqCeilToInt(y2)});
    return std::min(start, end) <= angle && angle <= std::max(start, end);
}

void CqPie::updateLeftAndRightX(int x, int y, std::vector<int>& lefts, std::vector<int>& rights,
                                double startDegree, double endDegree) const
{
    const double distance = std::fabs(m_centerY - y);
    const auto extentOf = [&](double radius) {
        return std::sqrt(std::max(radius * radius - distance * distance, 0.0));
    };
    const double rim = extentOf(m_radiusOuter), hole = extentOf(m_radiusInner);
    // Where the row meets the edge of a slice at `angle` from the vertical axis, measured
    // from the centre: an edge ends at the rim, and in a donut it starts at the hole.
    const auto edge = [&](double angle) { return std::tan(cqPieRadians(angle)) * distance; };
    const auto towardsRim = [&](double angle) {
        return std::cos(cqPieRadians(angle)) * m_radiusOuter > distance ? edge(angle) : rim;
    };
    const auto fromHole = [&](double angle) {
        const bool isBeyondHole = distance > std::cos(cqPieRadians(angle)) * m_radiusInner;
        return !m_isDonut || isBeyondHole ? edge(angle) : hole;
    };
    const bool isBesideHole = m_isDonut && m_radiusInner > distance;

    double left, right;
    const double degree = obtainDegreeAtPt({x, y});
    if (degree <= 90.0) {
        left = fromHole(startDegree);
        right = endDegree > 90.0 ? rim : towardsRim(endDegree);
    } else if (degree <= 180.0) {
        left = endDegree <= 180.0 ? fromHole(180.0 - endDegree)
            : isBesideHole        ? hole
            : endDegree <= 270.0  ? -towardsRim(endDegree - 180.0)
                                  : -rim;
        right = startDegree <= 90.0 ? rim : towardsRim(180.0 - startDegree);
    } else if (degree <= 270.0) {
        left = endDegree <= 270.0 ? -towardsRim(endDegree - 180.0) : -rim;
        right = startDegree > 180.0 ? -fromHole(startDegree - 180.0)
            : isBesideHole          ? -hole
            : startDegree > 90.0    ? towardsRim(180.0 - startDegree)
                                    : rim;
    } else {
        left = startDegree >= 270.0 ? -towardsRim(360.0 - startDegree) : -rim;
        right = -fromHole(360.0 - endDegree);
    }
    lefts.push_back(cqCeilToInt(m_centerX + left));
    rights.push_back(cqCeilToInt(m_centerX + right));
}
