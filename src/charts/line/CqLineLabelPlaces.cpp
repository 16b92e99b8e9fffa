#include "charts/line/CqLineLabelPlaces.h"

#include "charts/line/CqLinePoint.h"

#include <cmath>

namespace
{

// Pixels.
constexpr int toleratedOverlap = 2; // digits are lower than their line
constexpr int gapBeside = 1;        // at one height: 14 and 15 would read as 1415

bool doMeet(CqRect rect, CqRect other)
{
    return cqIntersectsRect(rect, cqInsetRect(other, toleratedOverlap, toleratedOverlap))
        || cqIntersectsRect(rect, cqInsetRect(other, -gapBeside, other.height / 3));
}

long long squaredDistance(CqRect a, CqRect b)
{
    const long long x = cqMidX(a) - cqMidX(b), y = cqMidY(a) - cqMidY(b);
    return x * x + y * y;
}

} // namespace

void CqLineLabelPlaces::take(CqRect label, CqRect marker)
{
    if (!cqIsEmptyRect(marker))
        m_heights[cqMidX(marker)].push_back({cqMidY(marker), cqMidY(label)});
    m_taken.add(label, label);
}

bool CqLineLabelPlaces::isFree(CqRect label, const CqLineMarker& marker, int timesNearer) const
{
    return !cqIsEmptyRect(label) && !isTaken(label) && !isOutOfOrder(label, marker.rect)
        && !standsAtAnother(label, marker, timesNearer);
}

bool CqLineLabelPlaces::isTaken(CqRect label) const
{
    // Mostly one of the last ones is in the way.
    return m_taken.anyOf(cqInflateRect(label, gapBeside, gapBeside),
                         [label](CqRect other) { return doMeet(label, other); });
}

/// Whether it would stand below the label of a lower point, or above that of a higher one.
bool CqLineLabelPlaces::isOutOfOrder(CqRect label, CqRect marker) const
{
    const int x = cqMidX(marker), point = cqMidY(marker), middle = cqMidY(label);
    const auto isPassed = [=](Heights other) {
        return (point < other.ofPoint && middle > other.ofLabel)
            || (point > other.ofPoint && middle < other.ofLabel);
    };
    // The middle of a bar may be rounded to the next pixel.
    for (auto column = m_heights.lower_bound(x - 1); column != m_heights.end() && column->first <= x + 1;
         ++column)
        if (std::ranges::any_of(column->second, isPassed))
            return true;
    return false;
}

bool CqLineLabelPlaces::standsAtAnother(CqRect label, const CqLineMarker& own, int timesNearer) const
{
    const long long distance = squaredDistance(label, own.rect);
    const int reach = cqCeilToInt(std::sqrt(distance) / timesNearer);
    const CqRect around{cqMidX(label) - reach, cqMidY(label) - reach, 2 * reach, 2 * reach};
    return m_markers.anyOf(around, [&](const CqLineMarker& other) {
        return timesNearer * timesNearer * squaredDistance(label, other.rect) < distance
            && other.point->getParent() != own.point->getParent();
    });
}
