/*
 * Stacks a whole side in one clockwise run when stacking by quarters has failed, and hides what
 * finds no room. The incoming rectangles are the wanted places. Each label in turn looks for a gap
 * in the rows at the end of the stack, then for a row behind it, and is taken only with an
 * acceptable line. `placed` carries the end of the stack from label to label. A second pass then
 * goes back from the last label to the first and moves labels towards their wanted places.
 */
#include "charts/pie/CqPieLabelPlacer.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>

// Stacks the labels of a side: on the right from 12 o'clock down, on the left from 6
// o'clock up.

void CqPieLabelPlacer::handleLabelsInHalf(const Side& side, Placement& placement) const
{
    // Stacking overwrites the rectangles, and the fine tuning needs the wanted ones.
    const std::vector<LabelRect> initial = placement.labels;
    std::vector<CqRect> placed;
    bool hasRoom = true;
    for (const std::size_t label : side.clockwise()) {
        if (hasRoom)
            hasRoom = updateRectInHalf(side.isRight, label, placement, placed);
        else
            placement.labels[label].visible = false;
    }
    fineTuneRectsInHalf(side, initial, placement);
}

/// False once there is no room for this label and those after it.
bool CqPieLabelPlacer::updateRectInHalf(bool isRight, std::size_t label, Placement& placement,
                                        std::vector<CqRect>& placed) const
{
    LabelRect& own = placement.labels[label];
    // Hidden until a place is found, so every way out without one leaves it hidden.
    own.visible = false;
    if (placed.empty()) {
        Line line;
        if (isLabelVisibleByDrawingLine(isRight, label, own.rect, line, true, true)) {
            own.visible = true;
            placement.lines[label] = std::move(line);
            placed.push_back(own.rect);
        }
        return true; // the next label may have a better line
    }

    const std::vector<CqRect> sorted = sortedByRow(placed, isRight);
    // Sorted in the direction of the stack, so the last entry is its far end.
    if (isHalfFull(isRight, sorted.back()))
        return false;
    // With a height of 20 and a gap of 2, the first row tried on the right starts 12 below the
    // first start, and later ones 2 below theirs.
    int gap = own.rect.height / 2 + m_setting.labelGap; // half a row on, labels still go past each other
    for (const int start : cqNextStackRows(isRight, sorted)) {
        CqRect row = own.rect;
        row.y = isRight ? start + gap : start - gap - row.height;
        gap = m_setting.labelGap;
        if (isBeyondHalf(isRight, row.y))
            return false;
        if (placeInRowOfHalf(isRight, row, label, placement, placed))
            return true;
    }
    return placeBehindHalf(isRight, sorted.back(), label, placement, placed);
}

bool CqPieLabelPlacer::isHalfFull(bool isRight, CqRect last) const
{
    // With labels of the usual height, this asks whether the middle of the last one lies beyond
    // the turning circle. For height 20, centre 200 and turn radius 120, that is a top below 310
    // on the right.
    const double height = m_setting.labelHeight;
    return isRight ? last.y + 1.5 * height > m_setting.center.y + turnRadius() + height
                   : cqMaxY(last) - 1.5 * height < m_setting.center.y - turnRadius() - height;
}

bool CqPieLabelPlacer::isBeyondHalf(bool isRight, int y) const
{
    // `y` is the top edge, hence the extra height on the left, where the bottom edge has to reach
    // the circle.
    return isRight ? y > m_setting.center.y + turnRadius()
                   : y < m_setting.center.y - turnRadius() - m_setting.labelHeight;
}

CqRect CqPieLabelPlacer::obtainRowRegionInHalf(bool isRight, CqRect row) const
{
    const double distance = std::fabs(cqMidY(row) - m_setting.center.y);
    if (distance <= reach() + 1.0)
        return obtainRowRegion(isRight, row, distance);
    // Past the circle, the edge facing back along the stack counts instead. With a reach of 130
    // and a centre at 200, a row from 324 to 344 has its middle 134 away but its top only 124,
    // which still gives an extent of 39.
    const int edge = isRight ? cqMinY(row) : cqMaxY(row);
    return obtainRowRegion(isRight, row, std::fabs(edge - m_setting.center.y));
}

bool CqPieLabelPlacer::placeInRowOfHalf(bool isRight, CqRect row, std::size_t label, Placement& placement,
                                        std::vector<CqRect>& placed) const
{
    bool isPlaced = false;
    const auto accept = [&](CqRect place, const std::vector<std::size_t>& hits, int firstFree) {
        Line line;
        if (!isLabelVisibleByDrawingLine(isRight, label, place, line, true, true))
            return false;
        // When all placed ones share this row, the label joins them. Otherwise it replaces the
        // first one outside the row, and `firstFree` can't be -1.
        if (hits.size() == placed.size())
            placed.push_back(place);
        else
            placed[firstFree] = place;
        placement.labels[label] = {place, true};
        placement.lines[label] = std::move(line);
        return isPlaced = true;
    };
    // Labels not stacked yet still have their wanted rectangles, so only `placed` counts as an
    // obstacle.
    findAvailableInterval(isRight, label, false, placement.labels, placed,
                          obtainRowRegionInHalf(isRight, row), accept);
    return isPlaced;
}

/// In a row of its own, after all others. False when there is none.
bool CqPieLabelPlacer::placeBehindHalf(bool isRight, CqRect last, std::size_t label, Placement& placement,
                                       std::vector<CqRect>& placed) const
{
    const int gap = m_setting.labelGap;
    CqRect rect = placement.labels[label].rect;
    // Already clear of the stack, so it keeps its wanted place.
    if (isRight ? rect.y > cqMaxY(last) + gap : cqMaxY(rect) < last.y - gap) {
        moveTo(rect, isRight, label, placement);
        placed.front() = rect;
        return true;
    }
    rect.y = isRight ? cqMaxY(last) + gap : last.y - rect.height - gap;
    if (isBeyondHalf(isRight, rect.y))
        return false;
    updateXPosition(isRight, CqPosition::Center, isRight ? CqPosition::Top : CqPosition::Bottom, reach(),
                    label, rect);
    Line line;
    if (isLabelVisibleByDrawingLine(isRight, label, rect, line, true, true)) {
        placement.labels[label] = {rect, true};
        placement.lines[label] = std::move(line);
        placed.front() = rect;
    }
    // Without an acceptable line the label stays hidden, but the next one may still find room.
    return true;
}

// Back towards where the labels wanted to be.

void CqPieLabelPlacer::fineTuneRectsInHalf(const Side& side, const std::vector<LabelRect>& initial,
                                           Placement& placement) const
{
    const Labels labels = side.clockwise();
    std::vector<CqRect> tuned;
    // Starts at the free end of the stack, so that each label moved makes room for the one before
    // it.
    for (auto label = labels.rbegin(); label != labels.rend(); ++label) {
        const LabelRect& own = placement.labels[*label];
        if (!own.visible)
            continue;
        const CqRect wanted = initial[*label].rect;
        if (own.rect != wanted) {
            if (findBlocking(wanted, *label, labels, placement.labels))
                fineTuneInHalf(side.isRight, wanted, tuned.empty() ? nullptr : &tuned.back(), *label, tuned,
                               placement);
            else
                moveTo(wanted, side.isRight, *label, placement);
        }
        // `own` refers to the placement, so this is the rectangle after any move.
        tuned.push_back(own.rect);
    }
}

void CqPieLabelPlacer::fineTuneInHalf(bool isRight, CqRect wanted, const CqRect* previous, std::size_t label,
                                      const std::vector<CqRect>& tuned, Placement& placement) const
{
    const int gap = m_setting.labelGap;
    const int y = placement.labels[label].rect.y;
    CqRect row = wanted;
    if (isRight) {
        if (y >= wanted.y)
            return;
        // `previous` stands below here. With its top at 200, a gap of 2 and a wanted row at 205 of
        // height 20, the row becomes 188, half a row up and beside it.
        if (previous && previous->y - gap < wanted.y)
            row.y = previous->y - wanted.height / 2 - gap;
        moveIntoRow(row, isRight, label, tuned, placement);
        return;
    }
    if (y <= wanted.y)
        return;
    // On the left `previous` stands above: if it spans 100 to 120 and 105 is wanted, a gap of 2
    // gives row 112.
    if (previous)
        row.y = std::max(wanted.y, cqMidY(*previous) + gap);
    if (moveIntoRow(row, isRight, label, tuned, placement) || !previous
        || cqMaxY(*previous) + gap <= wanted.y)
        return;
    // Second try, wholly below `previous`: 122 in that example. If this fails too, the label stays
    // where it was stacked.
    row.y = cqMaxY(*previous) + gap;
    moveIntoRow(row, isRight, label, tuned, placement);
}
