/*
 * Finds out whether a point hits a line segment, and which of its points lies nearest. ptInRect
 * tests the line stretch by stretch and the area as polygons. The searches by x look up
 * m_lastIndexAtX between the ends of the view and let findSeenPoint choose among points that share
 * an x. In the tests of line and area, centers are compared with the exchanged point, while
 * markers get the point as it came, translated into their own coordinates.
 */
#include "charts/line/CqLineDrawing.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>

// Everything is worked out in doubles: squares of far positions leave the range of an int.

namespace
{

constexpr double lineTolerance = 2.0; // pixels beside the line that still hit it

double distance(CqDoublePoint a, CqDoublePoint b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

/// Whether two stretches have a point in common.
bool intersect(CqDoublePoint p1, CqDoublePoint q1, CqDoublePoint p2, CqDoublePoint q2)
{
    /// Whether both ends of the second stretch lie on one side of the first one's line.
    const auto isBeside = [](CqDoublePoint p, CqDoublePoint q, CqDoublePoint a, CqDoublePoint b) {
        const auto side = [p, q](CqDoublePoint r) {
            return (q.y - p.y) * (r.x - p.x) - (q.x - p.x) * (r.y - p.y);
        };
        // Zero means right on the line and counts for neither side, so stretches that just touch
        // do intersect.
        return (side(a) > 0.0 && side(b) > 0.0) || (side(a) < 0.0 && side(b) < 0.0);
    };
    return !isBeside(p1, q1, p2, q2) && !isBeside(p2, q2, p1, q1);
}

// A vertical edge gives 0 instead of a division by zero. The product in isInside is then 0 as
// well, so a corner beside such an edge isn't counted a second time.
double slope(CqDoublePoint a, CqDoublePoint b)
{
    return a.x == b.x ? 0.0 : (b.y - a.y) / (b.x - a.x);
}

/// Counts the edges to the left of the point. A corner at its height counts only where the
/// outline turns back there.
bool isInside(const std::vector<CqDoublePoint>& polygon, CqDoublePoint point)
{
    if (polygon.size() < 3)
        return false;
    constexpr double farLeft = -1000000.0;
    int crossings = 0;
    for (std::size_t i = 0; i + 1 < polygon.size(); ++i) {
        if (!intersect(point, {farLeft, point.y}, polygon[i], polygon[i + 1]))
            continue;
        // A corner at the point's height touches the edge before it and the one after it. For
        // (0,0), (5,5), (10,0) and the point (20,5), the slopes are 1 and -1, so both edges count,
        // and 2 crossings mean outside.
        const bool isCorner = i > 0 && point.y == polygon[i].y;
        if (!isCorner || slope(polygon[i - 1], polygon[i]) * slope(polygon[i], polygon[i + 1]) < 0.0)
            ++crossings;
    }
    return crossings % 2 == 1;
}

} // namespace

bool CqLineSegment::isMarkerHit(CqLinePoint* marker, CqPoint point)
{
    return marker->ptInShape(translatePointToChild(point, marker));
}

bool CqLineSegment::ptInRect(CqPoint point)
{
    if (!getVisible())
        return false;
    if (m_line.size() == 1)
        return isMarkerHit(m_line.front(), point);
    return (m_drawLine && pointOnLine(point)) || (m_drawArea && pointOnArea(point));
}

// The line.

bool CqLineSegment::pointOnLine(CqPoint point)
{
    std::pair<CqLinePoint*, CqLinePoint*> ends;
    return nearestPointOnLine(point, ends) != nullptr;
}

// Goes through the stretches in order and stops at the first that is hit, even if a later one is
// closer. Without a hit it returns null and leaves `ends` as it was.
CqLinePoint* CqLineSegment::nearestPointOnLine(CqPoint point, std::pair<CqLinePoint*, CqLinePoint*>& ends)
{
    const CqDoublePoint p = exchanged(point);
    const double tolerance = m_lineWidth + lineTolerance;
    /// Within a flat ellipse around the stretch, and near its line.
    const auto isNear = [p, tolerance](CqDoublePoint a, CqDoublePoint b) {
        const double length = distance(a, b);
        if (length == 0.0)
            return distance(a, p) <= tolerance;
        const CqDoublePoint direction((b.x - a.x) / length, (b.y - a.y) / length);
        const double along = (p.x - a.x) * direction.x + (p.y - a.y) * direction.y;
        // The foot of the perpendicular, rounded down to whole pixels. From (0,0) to (10,10) with
        // p at (6,3), `along` is about 6.36 and the foot (4.5,4.5) becomes (4,4), about 2.24 away
        // from p.
        const CqDoublePoint foot(std::floor(a.x + along * direction.x),
                                 std::floor(a.y + along * direction.y));
        // The first test limits the ends: d pixels past an end add 2d to the sum, so the line
        // reaches `tolerance` further. Alone it would be too wide in the middle: for a length of
        // 100 and a tolerance of 4, about 20 pixels to each side. The second test cuts that down.
        return distance(p, a) + distance(p, b) - length <= 2.0 * tolerance && distance(p, foot) <= tolerance;
    };
    for (std::size_t i = 1; i < m_line.size(); ++i) {
        CqLinePoint* const a = m_line[i - 1];
        CqLinePoint* const b = m_line[i];
        if (!isNear(a->getCenter(), b->getCenter()) && !isMarkerHit(a, point) && !isMarkerHit(b, point))
            continue;
        ends = {a, b};
        return distance(p, a->getCenter()) > distance(p, b->getCenter()) ? b : a;
    }
    return nullptr;
}

// The area.

bool CqLineSegment::pointOnArea(CqPoint point)
{
    if (m_line.size() < 2)
        return false;
    const CqDoublePoint p = exchanged(point);
    std::vector<CqPoint> centers;
    for (CqLinePoint* marker : m_line) {
        if (isMarkerHit(marker, point))
            return true;
        centers.push_back(marker->getCenter());
    }
    return std::ranges::any_of(cqAreaPieces(centers, cqCeilToInt(m_zeroReference)),
                               [p](const auto& piece) { return isInside(piece, p); });
}

// Points.

/// Both count.
std::pair<int, int> CqLineSegment::obtainEndsOfView() const
{
    if (cqIsEmptyRect(m_scrollRect))
        return {INT_MIN, INT_MAX};
    return {exchanged({m_scrollRect.x, m_scrollRect.y}).x,
            exchanged({cqMaxX(m_scrollRect), cqMaxY(m_scrollRect)}).x};
}

bool CqLineSegment::isInView(const CqLinePoint& point) const
{
    const auto [start, end] = obtainEndsOfView();
    return start <= point.getCenter().x && point.getCenter().x <= end;
}

CqLinePoint* CqLineSegment::nearestPoint(CqPoint point) const
{
    CqLinePoint* nearest = nullptr;
    for (CqLinePoint* candidate : m_line)
        if (!nearest || candidate->distance(point) < nearest->distance(point))
            nearest = candidate;
    return nearest;
}

CqLinePoint* CqLineSegment::nearestPointBasedOnXAxis(CqPoint point, int& distance) const
{
    double height = 0.0;
    return nearestPointBasedOnXAxis(point, distance, height);
}

// m_lastIndexAtX is sorted by x and holds indices into m_line, so two lookups cut out the entries
// in view. With none there, the result is null, and distance and height stay as they were.
CqLinePoint* CqLineSegment::nearestPointBasedOnXAxis(CqPoint point, int& distance, double& height) const
{
    const auto [start, end] = obtainEndsOfView();
    const auto first = m_lastIndexAtX.lower_bound(start), last = m_lastIndexAtX.upper_bound(end);
    if (first == last)
        return nullptr;
    const auto distanceOf = [point](const auto& entry) {
        return std::llabs(static_cast<long long>(entry->first) - point.x);
    };
    auto nearest = m_lastIndexAtX.lower_bound(std::clamp(point.x, start, end));
    // Clamping has kept the entry between first and last. `last` may be the end of the map, so it
    // is never read; as first differs from it, an entry stands before it. A tie goes to the left:
    // with entries at 10 and 20, x = 15 gives 10.
    if (nearest == last || (nearest != first && distanceOf(std::prev(nearest)) <= distanceOf(nearest)))
        --nearest;
    distance = cqClampToInt(distanceOf(nearest));
    return findSeenPoint(nearest->second, height);
}

/// Of those that share their x with the last of them.
CqLinePoint* CqLineSegment::findSeenPoint(std::size_t last, double& height) const
{
    std::size_t first = last;
    while (first > 0 && m_line[first - 1]->getCenter().x == m_line[last]->getCenter().x)
        --first;
    /// The next datum in a direction, beside them.
    const auto findBeside = [this](std::size_t index, std::size_t step) {
        // Going back from index 0 wraps to the largest size_t, which ends the loop like an index
        // past the end. The check for null below counts on getPointAtIndex giving null there.
        while (index < m_line.size() && !m_line[index]->getIsValid())
            index += step;
        return getPointAtIndex(index);
    };
    constexpr auto back = static_cast<std::size_t>(-1);
    const CqLinePoint* beside = findBeside(first + back, back);
    if (!beside) // a line may begin with its peak
        beside = findBeside(last + 1, 1);
    CqLinePoint* seen = nullptr;
    height = 0.0;
    for (std::size_t i = first; i <= last; ++i) {
        CqLinePoint* const point = m_line[i];
        if (!point->getVisible() || !point->getIsValid())
            continue;
        // The point furthest from its neighbour is the tip that shows. With the neighbour at y =
        // 100 and points at 90, 20 and 60, the heights are 10, 80 and 40, so the second is chosen.
        // Equal heights go to the later point.
        const double own = beside ? std::fabs(double(point->getCenter().y) - beside->getCenter().y) : 0.0;
        if (!seen || own >= height) {
            seen = point;
            height = own;
        }
    }
    return seen ? seen : m_line[last];
}

bool CqLineSegment::hasAreaAt(CqPoint point) const
{
    point = exchanged(point);
    const auto right = m_lastIndexAtX.lower_bound(point.x);
    // No area lies before the first entry or after the last. This also makes sure that std::prev
    // below has an entry to go to.
    if (right == m_lastIndexAtX.end() || (right == m_lastIndexAtX.begin() && right->first != point.x))
        return false;
    const auto left = right->first == point.x ? right : std::prev(right);
    if (!isValidAt(left->second) || !isValidAt(right->second))
        return false;
    const CqDoublePoint a = m_line[left->second]->getCenter(), b = m_line[right->second]->getCenter();
    // With a single entry there is no width to divide by. From (0,10) to (20,30), x = 5 gives an
    // edge at 15; with zero at 100, y = 50 then yields 35 * -50, which is inside.
    const double edge = left == right ? a.y : a.y + (b.y - a.y) * (point.x - a.x) / (b.x - a.x);
    return (point.y - edge) * (point.y - m_zeroReference) <= 0.0; // on different sides of the two
}
