/*
 * Settles the labels on both sides of a pie and the lines to them. `arrangeSides` finds out which
 * sides have overlaps, stacks such a side anew, first by quarters on a copy and then, if that
 * fails, by half, and only draws the lines of a side without overlaps; a last pass hides what
 * still collides. To search a row, obstacles become merged intervals, these become gaps, and the
 * caller's `accept` judges a place in a gap. The placer itself never changes: results travel in
 * the `Placement`, whose labels and lines share one index and must both have an entry for each
 * label beforehand.
 */
#include "charts/pie/CqPieLabelPlacer.h"

#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>
#include <utility>

CqPieLabelPlacer::CqPieLabelPlacer(Setting setting) : m_setting(std::move(setting)) {}

double CqPieLabelPlacer::reach() const
{
    return m_setting.pathLength + m_setting.radius + m_setting.pathLength2;
}

// Sides.

bool CqPieLabelPlacer::isLabelRight(const std::vector<LabelRect>& labels, std::size_t label) const
{
    // Goes by the left edge of the rectangle, not by the slice's angle as `obtainSide` does.
    return labels[label].rect.x > m_setting.center.x;
}

CqPieLabelPlacer::Side CqPieLabelPlacer::obtainSide(bool isRight) const
{
    Side side{isRight, {}, {}};
    for (std::size_t label = 0; label < m_setting.midDegrees.size(); ++label) {
        const int section = cqPieQuarter(m_setting.midDegrees[label]);
        if (isRight ? section == 1 : section == 4)
            side.upper.push_back(label);
        else if (isRight ? section == 2 : section == 3)
            side.lower.push_back(label);
    }
    // Clockwise they come up to the centre line on one side and down from it on the other.
    Labels& fromCenterLine = isRight ? side.lower : side.upper;
    // Labels 2, 3 and 4 at 100, 130 and 170 degrees are collected in that order and become 4, 3,
    // 2, so that `lower` starts at 6 o'clock.
    std::reverse(fromCenterLine.begin(), fromCenterLine.end());
    return side;
}

CqPieLabelPlacer::Labels CqPieLabelPlacer::Side::clockwise() const
{
    Labels all = isRight ? upper : lower;
    const Labels& rest = isRight ? lower : upper;
    // Undoes the reversal made by `obtainSide`: on the right, upper 0, 1 and lower 4, 3, 2 give 0,
    // 1, 2, 3, 4.
    all.insert(all.end(), rest.rbegin(), rest.rend());
    return all;
}

/// From 12 o'clock down.
CqPieLabelPlacer::Labels CqPieLabelPlacer::labelsFromSideStart(bool isRight,
                                                               const std::vector<LabelRect>& labels) const
{
    Labels all(labels.size());
    std::iota(all.begin(), all.end(), 0);
    if (!isRight)
        std::reverse(all.begin(), all.end());
    const auto isOther = [&](std::size_t label) { return isLabelRight(labels, label) != isRight; };
    // Cuts at the first label of the other side, so each side has to be one unbroken run of
    // numbers. With 0 to 2 on the right and 3 and 4 on the left, the right yields 0, 1, 2 and the
    // left 4, 3.
    all.erase(std::find_if(all.begin(), all.end(), isOther), all.end());
    return all;
}

// The way through both sides.

void CqPieLabelPlacer::arrangeSides(Placement& placement) const
{
    // Both are looked at first: what one side does must not change the other.
    const bool overlaps[] = {hasOverlap(false, placement.labels), hasOverlap(true, placement.labels)};
    for (const bool isRight : {true, false}) {
        // The flag is the index: `false` is the left entry, `true` the right one.
        if (overlaps[isRight])
            handleOverlapping(isRight, placement);
        else
            drawLines(isRight, placement);
    }
    // Has to come last, as it compares the final places of both sides.
    hideWhatIsInTheWay(placement);
}

bool CqPieLabelPlacer::hasOverlap(bool isRight, const std::vector<LabelRect>& labels) const
{
    for (std::size_t label = 1; label < labels.size(); ++label) {
        const CqRect rect = labels[label].rect;
        // Compares only neighbours in number and counts the pair for the side of the later one.
        // The rectangle is made taller by the gap, so labels that stand closer than `labelGap`
        // count as overlapping too.
        if ((rect.x >= m_setting.center.x) == isRight
            && cqOverlap(cqInflateRect(rect, 0, m_setting.labelGap), labels[label - 1].rect))
            return true;
    }
    return false;
}

void CqPieLabelPlacer::drawLines(bool isRight, Placement& placement) const
{
    for (const std::size_t label : labelsFromSideStart(isRight, placement.labels))
        placement.lines[label] = obtainLinePoints(isRight, label, placement.labels[label].rect);
}

void CqPieLabelPlacer::handleOverlapping(bool isRight, Placement& placement) const
{
    const Side side = obtainSide(isRight);
    // Stacking by quarters may move and hide labels before it fails, so it works on a copy. The
    // stacking by half then still starts from the untouched rectangles.
    Placement attempt = placement;
    if (handleLabelsInQuarter(side, attempt) && updateLineOverlapping(isRight, attempt, true)) {
        placement = std::move(attempt);
        return;
    }
    // There is no further way to try after this one, so labels hidden from here on stay hidden and
    // the result of the line check is not needed.
    handleLabelsInHalf(side, placement);
    updateLineOverlapping(isRight, placement, false);
}

/// Stacking heeds only what stands at the end of the stack, and a row near 12 or 6
/// o'clock may have no room left at all. So the last word is here.
void CqPieLabelPlacer::hideWhatIsInTheWay(Placement& placement) const
{
    std::vector<CqRect> kept;
    for (LabelRect& label : placement.labels) {
        if (!label.visible)
            continue;
        // The lower number wins, and only labels that are kept stand in the way: if 0 overlaps 1
        // and 1 overlaps 2, then 1 is hidden and 2 stays.
        label.visible = !cqIsEmptyRect(label.rect) && cqContainsRect(m_setting.content, label.rect)
            && std::none_of(kept.begin(), kept.end(),
                            [&](CqRect other) { return cqOverlap(label.rect, other); });
        if (label.visible)
            kept.push_back(label.rect);
    }
}

// Room in a row.

struct CqPieLabelPlacer::Obstacles
{
    std::vector<CqPieInterval> occupied;
    // Indices into `placed`, with which a caller can tell whether everything placed so far shares
    // the row.
    std::vector<std::size_t> hits; ///< among the placed ones
    int firstFree = -1;            ///< the first placed one that is no obstacle
};

CqPieLabelPlacer::Obstacles CqPieLabelPlacer::findObstacles(CqRect region, std::size_t label,
                                                            const std::vector<LabelRect>* labels,
                                                            const std::vector<CqRect>& placed) const
{
    Obstacles found;
    const auto isObstacle = [&](CqRect rect) {
        // Widened before the test, so that a new label keeps `spaceWidth` from its neighbours in
        // the row.
        const CqRect wide = cqInflateRect(rect, m_setting.spaceWidth, 0);
        if (!cqOverlap(wide, region))
            return false;
        found.occupied.push_back({cqMinX(wide), cqMaxX(wide)});
        return true;
    };
    for (std::size_t i = 0; i < placed.size(); ++i) {
        if (isObstacle(placed[i]))
            found.hits.push_back(i);
        else if (found.firstFree < 0)
            found.firstFree = static_cast<int>(i);
    }
    // These only take up room; `hits` and `firstFree` speak of `placed` alone. The label's own
    // rectangle must not count, or it would block its own row.
    if (labels)
        for (std::size_t i = 0; i < labels->size(); ++i)
            if (i != label && (*labels)[i].visible)
                isObstacle((*labels)[i].rect);
    // `findGaps` relies on intervals that are sorted and don't overlap.
    found.occupied = cqMergeIntervals(std::move(found.occupied));
    return found;
}

/// Start and length of each gap, the one next to the pie first.
std::vector<CqPieInterval> CqPieLabelPlacer::findGaps(bool isRight, CqRect region,
                                                      const std::vector<CqPieInterval>& occupied)
{
    const int left = cqMinX(region), right = cqMaxX(region);
    if (occupied.empty())
        return {{left, region.width}};
    std::vector<CqPieInterval> gaps;
    const auto add = [&](int start, int length) {
        // The pie lies to the left of a right-hand region and to the right of a left-hand one, so
        // gaps found from left to right are appended for the right side and put in front for the
        // left.
        gaps.insert(isRight ? gaps.end() : gaps.begin(), CqPieInterval{start, length});
    };
    if (left < occupied.front()[0])
        add(left, occupied.front()[0] - left - 1);
    // With a region from 100 to 200 and 120 to 140 and 160 to 170 occupied, the gaps are 100 with
    // length 19, 140 with 19 and 170 with 30. A gap before an obstacle is one pixel short of it;
    // the last one runs to the region's edge.
    for (std::size_t i = 0; i < occupied.size() && occupied[i][1] < right; ++i) {
        const int start = occupied[i][1];
        const bool isLast = i + 1 == occupied.size() || occupied[i + 1][0] >= right;
        add(start, isLast ? right - start : occupied[i + 1][0] - start - 1);
        if (isLast)
            break;
    }
    return gaps;
}

/// Offers `accept` a place in each gap that is wide enough, until it takes one.
void CqPieLabelPlacer::findAvailableInterval(bool isRight, std::size_t label, bool checkLabels,
                                             const std::vector<LabelRect>& labels,
                                             const std::vector<CqRect>& placed, CqRect region,
                                             const Accept& accept) const
{
    const Obstacles obstacles = findObstacles(region, label, checkLabels ? &labels : nullptr, placed);
    const int width = cqCeilToInt(m_setting.labelWidths[label]);
    for (const CqPieInterval& gap : findGaps(isRight, region, obstacles.occupied)) {
        if (gap[1] < width)
            continue;
        // Puts the label at the end of the gap next to the pie: in a gap from 20 with length 80, a
        // width of 30 starts at 20 on the right and at 70 on the left.
        const int x = isRight ? gap[0] : gap[0] + gap[1] - width;
        const CqRect place(x, region.y, width, labels[label].rect.height);
        if (accept(place, obstacles.hits, obstacles.firstFree))
            return;
    }
}

/// From the circle on which moved labels start to the edge. `distance` is that of the
/// row from the centre line.
CqRect CqPieLabelPlacer::obtainRowRegion(bool isRight, CqRect row, double distance) const
{
    // Forgives a row that misses the circle by up to a pixel. Farther out the root below is taken
    // of 0, and the region starts at the pie's vertical axis.
    if (distance > reach())
        distance -= 1.0;
    // With a reach of 100, a row 60 from the centre line has an extent of 80. For a centre at x
    // 200, the right region starts at 280 and the left one ends at 120.
    const double extent = std::sqrt(std::max(reach() * reach() - distance * distance, 0.0));
    if (!isRight)
        return {0, row.y, cqFloorToInt(m_setting.center.x - extent), row.height};
    const int x = cqFloorToInt(m_setting.center.x + extent);
    return {x, row.y, m_setting.content.width - x, row.height};
}

CqRect CqPieLabelPlacer::obtainRowRegion(bool isRight, CqRect row) const
{
    return obtainRowRegion(isRight, row, std::fabs(cqMidY(row) - m_setting.center.y));
}

/// In the direction of the stack.
std::vector<CqRect> CqPieLabelPlacer::sortedByRow(std::vector<CqRect> rects, bool isDownward)
{
    // `cqNextStackRows` needs this order. Rectangles of the same row keep the order in which they
    // came.
    std::stable_sort(rects.begin(), rects.end(),
                     [isDownward](CqRect a, CqRect b) { return isDownward ? a.y < b.y : a.y > b.y; });
    return rects;
}

// Moves.

void CqPieLabelPlacer::moveTo(CqRect rect, bool isRight, std::size_t label, Placement& placement) const
{
    // Also shows a label that was hidden. Nothing is checked here, so the caller answers for the
    // place.
    placement.labels[label] = {rect, true};
    placement.lines[label] = obtainLinePoints(isRight, label, rect);
}

bool CqPieLabelPlacer::moveIntoRow(CqRect row, bool isRight, std::size_t label,
                                   const std::vector<CqRect>& tuned, Placement& placement) const
{
    bool isMoved = false;
    // Takes the first gap that is wide enough without judging the line. If there is none, the
    // placement stays as it was.
    findAvailableInterval(isRight, label, true, placement.labels, tuned, obtainRowRegion(isRight, row),
                          [&](CqRect place, const auto&, int) {
                              moveTo(place, isRight, label, placement);
                              return isMoved = true;
                          });
    return isMoved;
}

/// The first other visible label of the side that `rect` overlaps.
const CqPieLabelPlacer::LabelRect* CqPieLabelPlacer::findBlocking(CqRect rect, std::size_t label,
                                                                  const Labels& side,
                                                                  const std::vector<LabelRect>& labels)
{
    const auto blocking = std::find_if(side.begin(), side.end(), [&](std::size_t other) {
        return other != label && labels[other].visible && cqOverlap(rect, labels[other].rect);
    });
    // Points into `labels`, so it is good only as long as that vector isn't resized.
    return blocking == side.end() ? nullptr : &labels[*blocking];
}

// Lines that cross labels.

namespace
{

struct Segment
{
    CqPoint start;
    CqPoint end;
};

/// The last leg, and the first one where it doesn't just lead away from the slice.
std::vector<Segment> legsToCheck(const CqPieLabelPlacer::Line& line)
{
    switch (line.size()) {
    case 4:
        // Slice, elbow, bend and label: only the level leg along the label's row is looked at.
        return {{line[2], line[3]}};
    case 3:
        // A level first leg is the stub out of the slice; a slanting one can run into a label and
        // is checked as well.
        if (line[0].y == line[1].y)
            return {{line[1], line[2]}};
        return {{line[0], line[1]}, {line[1], line[2]}};
    case 2:
        return {{line[0], line[1]}};
    default:
        return {};
    }
}

bool crossesAny(Segment leg, const std::set<CqRect>& rects, CqRect own)
{
    // The label's own rectangle is in the set too and is told apart by its value.
    return std::any_of(rects.begin(), rects.end(),
                       [&](CqRect rect) { return rect != own && cqLineCrosses(leg.start, leg.end, rect); });
}

bool hasCrossing(const CqPieLabelPlacer::Line& line, const std::set<CqRect>& rects, CqRect own)
{
    // Stricter than `legsToCheck`: a detour has to be clear on every leg.
    for (std::size_t i = 1; i < line.size(); ++i)
        if (crossesAny({line[i - 1], line[i]}, rects, own))
            return true;
    return false;
}

} // namespace

/// Leads lines around other labels, and hides the label where that doesn't help. False
/// when it had to.
bool CqPieLabelPlacer::updateLineOverlapping(bool isRight, Placement& placement, bool stopEarly) const
{
    const Labels side = labelsFromSideStart(isRight, placement.labels);
    std::set<CqRect> rects;
    for (const std::size_t label : side)
        if (placement.labels[label].visible)
            rects.insert(placement.labels[label].rect);

    bool isClean = true;
    for (const std::size_t label : side) {
        LabelRect& own = placement.labels[label];
        if (!own.visible)
            continue;
        // The legs are copies of the old line, so replacing the line inside the loop doesn't
        // disturb it.
        for (const Segment leg : legsToCheck(placement.lines[label])) {
            if (!crossesAny(leg, rects, own.rect))
                continue;
            Line detour = obtainLinePointsWithTurning(isRight, label, own.rect);
            if (!hasCrossing(detour, rects, own.rect)) {
                placement.lines[label] = std::move(detour);
                continue;
            }
            own.visible = false;
            // A hidden label no longer blocks the lines of those after it. Labels already passed
            // are not looked at again.
            rects.erase(own.rect);
            isClean = false;
            break;
        }
        // For an attempt that will be dropped anyway, one hidden label settles it.
        if (!isClean && stopEarly)
            return false;
    }
    return isClean;
}
