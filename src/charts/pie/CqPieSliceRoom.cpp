#include "charts/pie/CqPieSliceRoom.h"

#include "charts/pie/CqPieAngle.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

constexpr int sideMargin = 2; // pixels between a label and the edge of its slice
constexpr int rowStep = 2;    // pixels

CqDoublePoint directionOf(double degree)
{
    return {std::sin(cqPieRadians(degree)), -std::cos(cqPieRadians(degree))};
}

/// How far a circle reaches to both sides, that far above or below its centre.
double extentOf(double radius, double distance)
{
    return std::sqrt(std::max(radius * radius - distance * distance, 0.0));
}

} // namespace

CqPieSliceRoom::CqPieSliceRoom(const CqPieSegmentInfo& slice, Ring ring, CqPoint middle)
    : m_ring(ring),
      m_middle(middle),
      m_startDegree(slice.getStartDegree()),
      m_endDegree(slice.getStartDegree() + slice.getDegree()),
      m_startEdge(directionOf(m_startDegree)),
      m_endEdge(directionOf(m_endDegree))
{
}

CqRect CqPieSliceRoom::find(int height, int least, int width) const
{
    CqRect best;
    if (isTooNarrow(height, least))
        return best;
    const auto [top, bottom] = obtainRows();
    const int first = m_middle.y - cqCeilToInt(height * 0.5);
    const double farthest = std::max(first - top, bottom - height - first);
    for (int distance = 0; distance <= farthest && best.width < width; distance += rowStep)
        for (const int y : {first - distance, first + distance})
            if (best.width < width && y >= top && y + height <= bottom)
                if (const CqRect room = findInRow(y, height, width); room.width > best.width)
                    best = room;
    return best.width < least ? CqRect() : placeIn(best, width);
}

CqRect CqPieSliceRoom::findBelow(CqRect above, int height, int width) const
{
    const int y = cqMaxY(above);
    const CqRect room = y + height <= obtainRows().second ? findInRow(y, height, width) : CqRect();
    if (room.width < width)
        return {};
    const int x = std::clamp(cqMidX(above) - width / 2, room.x, cqMaxX(room) - width);
    const bool reachesBeyond = (x < above.x) != (x + width > cqMaxX(above));
    return reachesBeyond ? CqRect() : CqRect(x, y, width, height);
}

/// Most are where slices are many. Tells without a search, from how wide the slice is across its middle.
bool CqPieSliceRoom::isTooNarrow(int height, int width) const
{
    const double middle = cqPieRadians((m_startDegree + m_endDegree) * 0.5);
    const double half = cqPieRadians(std::min(m_endDegree - m_startDegree, 180.0) * 0.5);
    return 2.0 * m_ring.outerRadius * std::sin(half)
        < width * std::fabs(std::cos(middle)) + height * std::fabs(std::sin(middle));
}

/// From the top of the slice to its bottom.
std::pair<double, double> CqPieSliceRoom::obtainRows() const
{
    const double inner = m_ring.innerRadius, outer = m_ring.outerRadius;
    const auto [top, bottom] =
        std::minmax({m_startEdge.y * inner, m_startEdge.y * outer, m_endEdge.y * inner, m_endEdge.y * outer});
    const bool hasLowest = m_startDegree < 180.0 && m_endDegree > 180.0;
    return {m_ring.center.y + top, m_ring.center.y + (hasLowest ? outer : bottom)};
}

/// In the middle of its room, or of the slice where that is so wide that they lie far apart.
CqRect CqPieSliceRoom::placeIn(CqRect room, int width) const
{
    width = std::min(width, room.width);
    const int x = m_endDegree - m_startDegree > 180.0
        ? std::clamp(m_middle.x - width / 2, room.x, cqMaxX(room) - width)
        : room.x + (room.width - width) / 2;
    return {x, room.y, width, room.height};
}

/// Rim, hole and edges cut the row into pieces. Each is all in the slice or all beside it.
CqRect CqPieSliceRoom::findInRow(int y, int height, int width) const
{
    const double top = y - m_ring.center.y, bottom = top + height;
    const double rim = extentOf(m_ring.outerRadius, std::max(-top, bottom));
    const double hole = extentOf(m_ring.innerRadius, std::max({top, -bottom, 0.0}));
    std::array<Columns, 4> cuts; // the last one is the rim's end
    cuts.fill({rim, rim});
    auto cut = cuts.begin();
    if (hole > 0.0)
        *cut++ = {-hole, hole};
    if (m_endDegree - m_startDegree < 360.0)
        for (const CqDoublePoint edge : {m_startEdge, m_endEdge})
            if (const auto columns = obtainColumns(edge, top, bottom))
                *cut++ = *columns;
    std::sort(cuts.begin(), cuts.end());

    const auto rank = [&](CqRect room) { // the nearest one that is wide enough
        const int distance = std::max({room.x - m_middle.x, m_middle.x - cqMaxX(room), 0});
        return std::pair(std::min(room.width, width), -distance);
    };
    CqRect best;
    double left = -rim;
    for (const auto& [first, last] : cuts) {
        if (first > rim)
            break; // an edge that leaves the pie there
        const double degree = cqPieDegree((left + first) * 0.5, (top + bottom) * 0.5);
        if (left < first && m_startDegree <= degree && degree < m_endDegree) {
            const int x = cqCeilToInt(m_ring.center.x + left) + sideMargin;
            const CqRect room(x, y, cqCeilToInt(m_ring.center.x + first) - sideMargin - x, height);
            best = std::max(best, room, [&](CqRect a, CqRect b) { return rank(a) < rank(b); });
        }
        left = std::max(left, last);
    }
    return best;
}

/// Those in which an edge of the slice crosses the row.
std::optional<CqPieSliceRoom::Columns> CqPieSliceRoom::obtainColumns(CqDoublePoint edge, double top,
                                                                     double bottom) const
{
    const auto columnAt = [&](double y) { return y * edge.y > 0.0 ? y / edge.y * edge.x : 0.0; };
    if (top * edge.y <= 0.0 && bottom * edge.y <= 0.0)
        return std::nullopt; // it leads to the other side
    return std::minmax({columnAt(top), columnAt(bottom)});
}
