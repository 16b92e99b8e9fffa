/*
 * Finds places for the labels on one side of the pie, or reports that some are left without one.
 * The two quarters are stacked first; what stays free between them is the band for labels that
 * cross the centre line. Only when each label has a place are they moved back towards where they
 * began. All steps change the same placement, and its visible flags tell the later steps which
 * labels still need a place, so the order of the steps matters.
 */
#include "charts/pie/CqPieLabelPlacer.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>

// Stacks the labels of each quarter, from 12 and from 6 o'clock to the centre line.

namespace
{

/// The edge of a label that faces the pie, for a slice with that middle.
CqPosition obtainFacingEdge(double mid)
{
    // Degrees run clockwise from 12 o'clock, so a label near the top stands above the pie and
    // faces it with its bottom. 140 still gives Center, 220 still Top.
    if (mid <= 40.0 || mid >= 320.0)
        return CqPosition::Bottom;
    return mid <= 140.0 || mid > 220.0 ? CqPosition::Center : CqPosition::Top;
}

} // namespace

/// False, and the placement is of no use, when a label is left without a place.
bool CqPieLabelPlacer::handleLabelsInQuarter(const Side& side, Placement& placement) const
{
    // A copy, since stacking overwrites the rectangles and the fine tuning needs to know where
    // each label started.
    const std::vector<LabelRect> initial = placement.labels;
    int top = cqMinY(m_setting.content), bottom = cqMaxY(m_setting.content);
    for (const CqRect rect : stackQuarter(side.isRight, true, side.upper, placement))
        top = std::max(top, cqMaxY(rect));
    for (const CqRect rect : stackQuarter(side.isRight, false, side.lower, placement))
        bottom = std::min(bottom, cqMinY(rect));
    fillMiddleBand(side, top, bottom, placement);

    const Labels labels = side.clockwise();
    // Fine tuning checks against the rectangles of all labels of the side, so it has to wait until
    // each has a real place.
    if (!std::all_of(labels.begin(), labels.end(),
                     [&](std::size_t label) { return placement.labels[label].visible; }))
        return false;
    fineTuneRectsInQuarter(side, initial, placement);
    return true;
}

// Expects the labels in order from the outer end of the quarter to the centre line. After the
// first one without room, the rest are hidden without a try, which keeps the order intact.
std::vector<CqRect> CqPieLabelPlacer::stackQuarter(bool isRight, bool isUpper, const Labels& labels,
                                                   Placement& placement) const
{
    std::vector<CqRect> placed;
    bool hasRoom = true;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const CqRect* const next = i + 1 < labels.size() ? &placement.labels[labels[i + 1]].rect : nullptr;
        hasRoom = hasRoom && updateRectInQuarter(isRight, isUpper, labels[i], next, placement, placed);
        placement.labels[labels[i]].visible = hasRoom;
    }
    return placed;
}

/// False once there is no room for this label and those after it.
bool CqPieLabelPlacer::updateRectInQuarter(bool isRight, bool isUpper, std::size_t label, const CqRect* next,
                                           Placement& placement, std::vector<CqRect>& placed) const
{
    const CqRect initial = placement.labels[label].rect;
    const int gap = m_setting.labelGap;
    // A label that crosses the centre line fits neither stack and is left to fillMiddleBand;
    // touching the line is allowed.
    if (isUpper ? cqMaxY(initial) > m_setting.center.y : cqMinY(initial) < m_setting.center.y)
        return false;
    if (placed.empty()) {
        moveTo(initial, isRight, label, placement);
        placed.push_back(initial);
        return true;
    }

    const std::vector<CqRect> sorted = sortedByRow(placed, isUpper);
    const CqRect last = sorted.back();
    // The gap must be exceeded: with a gap of 2 and a last label that ends at 50, one at 53 keeps
    // its place, one at 52 doesn't.
    const bool isClear = isUpper ? initial.y > cqMaxY(last) + gap : cqMaxY(initial) < last.y - gap;
    if (isClear) {
        moveTo(initial, isRight, label, placement);
        // This list holds what limits the labels to come, not all that were stacked, so an entry
        // is replaced instead of added.
        placed.front() = initial;
        return true;
    }
    if (placeBeforeNext(isRight, isUpper, last, next, label, placement)) {
        placed.front() = placement.labels[label].rect;
        return true;
    }

    CqRect row = initial;
    int distance = initial.height / 2 + gap; // half a row on, labels still go past each other
    for (const int start : cqNextStackRows(isUpper, sorted)) {
        // With a first start of 50, a height of 20 and a gap of 2, the upper quarter tries 62
        // first; later rows begin just the gap after their start.
        row.y = isUpper ? start + distance : start - distance - row.height;
        distance = gap;
        const int center = cqFloorToInt(m_setting.center.y);
        if (isUpper ? cqMaxY(row) > center : row.y < center)
            return false;
        if (placeInRowOfQuarter(isRight, row, label, placement, placed))
            return true;
    }

    row.y = isUpper ? cqMaxY(last) + gap : last.y - row.height - gap;
    if (isBeyondQuarter(isUpper, row))
        return false;
    updateXPosition(isRight, CqPosition::Center, CqPosition::Center, reach(), label, row);
    moveTo(row, isRight, label, placement);
    placed.front() = row;
    return true;
}

bool CqPieLabelPlacer::isBeyondQuarter(bool isUpper, CqRect rect) const
{
    // Rounded so that a centre between two pixels belongs to neither quarter: at 100.5, upper
    // labels may end at 100 and lower ones start at 101.
    return isUpper ? cqMaxY(rect) > cqFloorToInt(m_setting.center.y)
                   : cqMinY(rect) < cqCeilToInt(m_setting.center.y);
}

/// Right after the last one, where the next label leaves room for that.
bool CqPieLabelPlacer::placeBeforeNext(bool isRight, bool isUpper, CqRect last, const CqRect* next,
                                       std::size_t label, Placement& placement) const
{
    const int gap = m_setting.labelGap;
    CqRect rect = placement.labels[label].rect;
    int room;
    if (isUpper) {
        // Without a next label, the centre line is the bound. If the last one ends at 50, the next
        // starts at 80 and the gap is 2, room is 26, and a height of 25 is the most that passes.
        const int bound = next ? cqMinY(*next) : cqFloorToInt(m_setting.center.y);
        room = bound - 2 * gap - cqMaxY(last);
        rect.y = cqMaxY(last) + gap;
    } else {
        const int bound = next ? cqMaxY(*next) : cqCeilToInt(m_setting.center.y);
        room = cqMinY(last) - 2 * gap - bound;
        rect.y = cqMinY(last) - rect.height - gap;
    }
    if (rect.height >= room)
        return false;
    updateXPosition(isRight, obtainFacingEdge(m_setting.midDegrees[label]), CqPosition::Center, reach(),
                    label, rect);
    moveTo(rect, isRight, label, placement);
    return true;
}

bool CqPieLabelPlacer::placeInRowOfQuarter(bool isRight, CqRect row, std::size_t label, Placement& placement,
                                           std::vector<CqRect>& placed) const
{
    bool isPlaced = false;
    const auto accept = [&](CqRect place, const std::vector<std::size_t>& hits, int firstFree) {
        // When all entries were hit, none can give way and the place is added; otherwise it takes
        // over the entry at firstFree.
        if (hits.size() == placed.size())
            placed.push_back(place);
        else
            placed[firstFree] = place;
        moveTo(place, isRight, label, placement);
        return isPlaced = true;
    };
    findAvailableInterval(isRight, label, false, placement.labels, placed, obtainRowRegion(isRight, row),
                          accept);
    return isPlaced;
}

// The band that the quarters leave free between them.

/// Shows there all labels that found no place, or none of them.
void CqPieLabelPlacer::fillMiddleBand(const Side& side, int top, int bottom, Placement& placement) const
{
    Labels hidden;
    std::vector<CqRect> rects;
    for (const std::size_t label : labelsFromSideStart(side.isRight, placement.labels)) {
        const LabelRect& own = placement.labels[label];
        if (own.visible)
            continue;
        // A label that doesn't reach the centre line failed within its own quarter. The band can't
        // help it, so the others aren't shown either.
        if (cqMinY(own.rect) > m_setting.center.y || cqMaxY(own.rect) < m_setting.center.y)
            return;
        hidden.push_back(label);
        // Copies, so a stack that fails leaves the placement as it was.
        rects.push_back(own.rect);
    }
    if (!stackInBand(rects, top, bottom))
        return;
    for (std::size_t i = 0; i < hidden.size(); ++i) {
        if (rects[i].y != placement.labels[hidden[i]].rect.y)
            updateXPosition(side.isRight, CqPosition::Center, CqPosition::Center, reach(), hidden[i],
                            rects[i]);
        moveTo(rects[i], side.isRight, hidden[i], placement);
    }
}

namespace
{

/// Moves the first `count` rectangles up, as far as the room between them doesn't
/// take up the overflow.
void pushUp(std::vector<CqRect>& rects, std::size_t count, int front, int overflow, int gap)
{
    // Works back from the nearest rectangle. With an overflow of 6 and a gap of 2, that one moves
    // from 40 to 34; if the one before ends at 34, it has 4 to spare before 38 and moves up by
    // only 2. The top of the band isn't checked here: the next stackOnce moves back down what went
    // past it.
    while (count > 0) {
        CqRect& rect = rects[--count];
        if (cqMaxY(rect) <= front - overflow)
            return;
        overflow -= front - cqMaxY(rect);
        front = rect.y - gap;
        rect.y -= overflow;
    }
}

/// False when one reaches beyond the band; those before it have then made room for it,
/// as far as they can.
bool stackOnce(std::vector<CqRect>& rects, int top, int bottom, int gap)
{
    int previous = top;
    for (std::size_t i = 0; i < rects.size(); ++i) {
        CqRect& rect = rects[i];
        int y = rect.y;
        if (y < previous + gap)
            y = previous + gap;
        else if (y + rect.height + gap > bottom)
            y = std::max(previous + gap, bottom - gap - rect.height);
        if (y != rect.y && previous + 2 * gap + rect.height > bottom) {
            // This label's own y isn't stored, so the next pass starts from its old one and finds
            // the room gained above it.
            pushUp(rects, i, previous, y + rect.height + gap - bottom, gap);
            return false;
        }
        rect.y = y;
        previous = cqMaxY(rect);
    }
    return true;
}

} // namespace

/// False when they don't fit.
bool CqPieLabelPlacer::stackInBand(std::vector<CqRect>& rects, int top, int bottom) const
{
    const int gap = m_setting.labelGap;
    const double count = static_cast<double>(rects.size());
    // The ends of the band need a gap too: three labels of 20 with a gap of 2 take 4 * 2 + 60 =
    // 68.
    if (std::ceil((count + 1.0) * gap + count * m_setting.labelHeight) > bottom - top)
        return false;
    // Each push makes room for one more label. When that isn't enough, it never will be.
    for (std::size_t pushes = 0; pushes <= rects.size(); ++pushes)
        if (stackOnce(rects, top, bottom, gap))
            return true;
    return false;
}

// Back towards where the labels wanted to be.

void CqPieLabelPlacer::fineTuneRectsInQuarter(const Side& side, const std::vector<LabelRect>& initial,
                                              Placement& placement) const
{
    // The upper quarter is tuned against the lower one as stacked, the lower one then against the
    // tuned upper one.
    fineTuneQuarter(true, side, initial, placement);
    fineTuneQuarter(false, side, initial, placement);
}

/// From the centre line outwards.
void CqPieLabelPlacer::fineTuneQuarter(bool isUpper, const Side& side, const std::vector<LabelRect>& initial,
                                       Placement& placement) const
{
    const Labels all = side.clockwise();
    const Labels& quarter = isUpper ? side.upper : side.lower;
    const Labels& opposite = isUpper ? side.lower : side.upper;
    const int gap = m_setting.labelGap;
    const double center = m_setting.center.y;

    std::vector<CqRect> tuned;
    for (auto label = quarter.rbegin(); label != quarter.rend(); ++label) {
        const CqRect wanted = initial[*label].rect;
        const CqRect& rect = placement.labels[*label].rect;
        // The neighbour towards the centre line; for the first label, that is the innermost one of
        // the other quarter. The pointer must not outlive the push_back below, which may move the
        // elements.
        const CqRect* const previous = !tuned.empty() ? &tuned.back()
            : !opposite.empty()                       ? &placement.labels[opposite.back()].rect
                                                      : nullptr;
        if (rect != wanted && !findBlocking(wanted, *label, all, placement.labels)) {
            moveTo(wanted, side.isRight, *label, placement);
        } else if (rect != wanted && previous) {
            // A row that would not lie beyond the neighbour is shifted to overlap it by less than
            // half, to go past it sideways: with a neighbour at 60, a height of 20 and a gap of 2,
            // to 48 above or 72 below.
            CqRect row = wanted;
            if (isUpper && previous->y - gap < wanted.y)
                row.y = previous->y - wanted.height / 2 - gap;
            else if (!isUpper && wanted.y < previous->y + gap)
                row.y = previous->y + gap + wanted.height / 2;
            // Only a label pushed away from the centre line, with its wanted place wholly in its
            // quarter, is brought back.
            const bool isPushedAway = isUpper ? cqMaxY(wanted) < center && rect.y < wanted.y
                                              : wanted.y > center && rect.y > wanted.y;
            if (isPushedAway)
                moveIntoRow(row, side.isRight, *label, tuned, placement);
        }
        tuned.push_back(rect);
    }
}
