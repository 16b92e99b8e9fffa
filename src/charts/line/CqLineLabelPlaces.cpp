#include "charts/line/CqLineLabelPlaces.h"

#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "render/CqDigits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <span>

namespace
{

// Pixels.
constexpr int toleratedOverlap = 2; // digits are lower than their line
constexpr int gapInRow = 2;         // 87 and 78 would read as 8778
constexpr int gridLine = 1;
constexpr int gapOfMarker = 1;
constexpr int markerReach = 3; // around its point: less of it under a digit does no harm
constexpr int peakHeight = 3;  // above the own point of a figure: less is no other peak
constexpr int gapOfRows = 2;   // between digits on layers
constexpr int edgeGap = 1;     // between digits and the edges of their layer
constexpr int harmlessRim = 1; // of digits, on the next layer

bool doMeet(CqRect rect, CqRect other)
{
    return cqIntersectsRect(rect, cqInsetRect(other, toleratedOverlap, toleratedOverlap))
        || cqIntersectsRect(rect, cqInsetRect(other, -gapInRow, other.height / 3));
}

/// Layers tell figures apart that stand one above the other.
bool doDigitsMeet(CqRect label, CqRect other)
{
    return cqIntersectsRect(cqInflateRect(cqDigitsOf(label), gapInRow, gapOfRows), cqDigitsOf(other));
}

CqPoint middleOf(CqRect rect)
{
    return {cqMidX(rect), cqMidY(rect)};
}

// Around a point.

/// Whether a label is wider than the way over many points.
bool isCrowdedAround(CqRect label, const CqLabelledLine& line)
{
    constexpr std::ptrdiff_t mostPoints = 8;
    return std::ssize(line.markers) * label.width > mostPoints * line.seen.width;
}

/// Above the plot, where neither its last grid line nor the marker lies on a digit.
CqRect placeAbovePlot(CqRect label, CqRect marker, const CqLabelledLine& line)
{
    const int bottom = std::min(line.seen.y - gridLine, marker.y);
    label.y = bottom - label.height + cqSpareOfLine(label.height);
    const int top = std::max(line.seen.y - CqLines::roomAround, 0);
    return cqDigitsOf(label).y >= top ? label : CqRect();
}

/// Empty: there is no room on that side.
CqRect placeAt(CqPosition side, CqRect label, const CqLineMarker& marker, const CqLabelledLine& line)
{
    const int spare = line.reach ? cqSpareOfLine(label.height) - gridLine : 0;
    const CqRect place =
        marker.point->obtainLabelPlace(label, side, marker.rect, cqInflateRect(line.seen, 0, spare));
    // Along the edge of an area, figures in one row read best: few change their side.
    const bool isEnough = line.reach || side == marker.point->getLabelPosition();
    if (!cqIntersectsRect(isEnough ? cqDigitsOf(place) : place, marker.rect))
        return place;
    return side == CqPosition::Top ? placeAbovePlot(place, marker.rect, line) : CqRect();
}

/// With one end over the point in place of the middle.
CqRect placeBeside(bool isLeft, CqRect place, CqRect marker, CqRect seen)
{
    place.x = isLeft ? cqMaxX(marker) - place.width : marker.x;
    place.x = std::clamp(place.x, seen.x, cqMaxX(seen) - place.width);
    return place;
}

/// As near to the marker as digits can be read: between two lines, there is often no more room.
CqRect placeNearer(CqRect side, CqRect marker)
{
    if (cqIsEmptyRect(side))
        return side;
    const CqRect digits = cqDigitsOf(side);
    const bool isAbove = side.y < marker.y;
    const int spare = isAbove ? marker.y - cqMaxY(digits) : digits.y - cqMaxY(marker);
    const int distance = std::max(spare - gapOfMarker, 0);
    return cqOffsetRect(side, 0, isAbove ? distance : -distance);
}

/// For the few figures that readers look for: farther above or below, then beside the marker, at the left first: a tooltip
/// covers the right.
std::vector<CqRect> listFartherPlaces(std::span<const CqRect> sides, CqRect label, const CqLineMarker& marker,
                                      const CqLabelledLine& line, bool isFar)
{
    std::vector<CqRect> places;
    const int step = std::max(cqDigitsOf(label).height / 2, 1); // the default font may have any size
    const int most = isFar ? label.height * 3 / 2 : 2 * step;
    for (int distance = step; distance <= most; distance += step)
        for (const CqRect side : sides) {
            const CqRect place = cqOffsetRect(side, 0, side.y < marker.rect.y ? -distance : distance);
            if (!cqIsEmptyRect(side) && cqContainsRect(line.seen, cqDigitsOf(place)))
                places.push_back(place);
        }
    for (const CqPosition side : {CqPosition::Left, CqPosition::Right}) {
        const CqRect place = placeAt(side, label, marker, line), digits = cqDigitsOf(place);
        const int distance =
            std::max(digits.x - cqMidX(marker.rect), cqMidX(marker.rect) - cqMaxX(digits)) - 1;
        const bool isAtNextPoint =
            line.reach && line.reach->hasPointIn(cqInflateRect(digits, distance, distance));
        if (!cqIsEmptyRect(place) && !isAtNextPoint)
            places.push_back(place);
    }
    return places;
}

// On a layer.

/// How far from the edge digits of that height may begin: best first. None: the layer is too thin.
std::vector<int> listDistances(int thickness, int height, int usual)
{
    const int middle = (thickness - height) / 2, most = thickness - height - edgeGap;
    if (most < edgeGap)
        return thickness >= height - 2 * harmlessRim ? std::vector{middle} : std::vector<int>();
    std::vector<int> distances;
    for (int i = 0; i < 5; ++i) // farther in, nobody would look for them
        distances.push_back(std::min(std::min(usual, middle) + i * height / 2, most));
    distances.push_back(edgeGap);
    return distances;
}

std::vector<CqRect> listPlacesOnLayer(CqRect label, const CqLineMarker& marker, CqRect seen)
{
    const auto seenHeight = [seen](int y) { return std::clamp(y, seen.y, cqMaxY(seen)); };
    const int edge = seenHeight(cqMidY(marker.rect));
    const int thickness = std::abs(seenHeight(marker.layer->base) - edge);
    const bool isBelow = marker.layer->growsUp;
    const CqRect usual =
        marker.point->obtainLabelPlace(label, isBelow ? CqPosition::Bottom : CqPosition::Top, marker.rect,
                                       cqInflateRect(seen, 0, 2 * label.height)); // not moved yet
    std::vector<CqRect> places;
    if (cqIsEmptyRect(usual))
        return places;
    const CqRect digits = cqDigitsOf(usual);
    const int usualDistance = isBelow ? digits.y - edge : edge - cqMaxY(digits);
    for (const int distance : listDistances(thickness, digits.height, usualDistance)) {
        const int shift = distance - usualDistance;
        places.push_back(cqOffsetRect(usual, 0, isBelow ? shift : -shift));
    }
    return places;
}

/// Whether its line comes from below and goes back there, or from above.
bool isTurningPoint(const CqLinePoint& point, bool isPeak)
{
    const auto isFarther = [&point, isPeak](const CqLinePoint* other) {
        const int distance = other ? other->getCenter().y - point.getCenter().y : 0;
        return isPeak ? distance < 0 : distance > 0;
    };
    return !isFarther(point.getPreviousPoint()) && !isFarther(point.getNextPoint());
}

int findFarthest(const CqLabelledLine& line, bool isHighest)
{
    const auto [highest, lowest] =
        std::ranges::minmax(line.markers, {}, [](const CqLineMarker& marker) { return cqMidY(marker.rect); });
    return cqMidY(isHighest ? highest.rect : lowest.rect);
}

constexpr int allCorners = 4;

/// How many corners of the digits lie where their middle does, on the layer of that point or beyond the stack: edges
/// may be steep.
int countCornersInPlace(CqRect label, const CqLineMarker& marker, bool isBeyond)
{
    CqObject* const area = marker.point->getParent();
    auto* const lines = dynamic_cast<CqLines*>(area->getParent());
    const CqRect place = cqOffsetRect(marker.point->getRect(), area->getRect().x, area->getRect().y);
    const CqRect digits = cqOffsetRect(cqInsetRect(cqDigitsOf(label), 1, harmlessRim),
                                       place.x - marker.rect.x, place.y - marker.rect.y);
    const std::array<CqPoint, allCorners> corners{{{digits.x, digits.y},
                                                   {cqMaxX(digits), digits.y},
                                                   {digits.x, cqMaxY(digits)},
                                                   {cqMaxX(digits), cqMaxY(digits)}}};
    const CqObject* const ground = isBeyond ? nullptr : area;
    const auto count =
        std::ranges::count_if(corners, [=](CqPoint corner) { return lines->findLayerAt(corner) == ground; });
    return static_cast<int>(count);
}

} // namespace

void CqLineLabelPlaces::take(CqRect label, CqRect marker)
{
    if (!cqIsEmptyRect(marker))
        m_heights[cqMidX(marker)].push_back({cqMidY(marker), cqMidY(label)});
    m_taken.add(label, label);
}

int CqLineLabelPlaces::find(CqRect& label, const CqLineMarker& marker, const CqLabelledLine& line, int most,
                            bool isLookedFor, bool isLeftOver)
{
    if (cqIsEmptyRect(label))
        return AnyTrouble + 1;
    CqRect best;
    int least = AnyTrouble + 1;
    const auto consider = [&](CqRect place, int excluded) {
        if (least == NoTrouble || cqIsEmptyRect(place))
            return;
        const int trouble = obtainTrouble(place, marker, line, std::min(most, least - 1));
        if (trouble >= least || (trouble & excluded) != 0)
            return;
        best = place;
        least = trouble;
    };
    const CqPosition wanted = marker.point->getLabelPosition();
    const CqPosition other = wanted == CqPosition::Top ? CqPosition::Bottom : CqPosition::Top;
    const CqRect sides[] = {placeAt(wanted, label, marker, line), placeAt(other, label, marker, line)};
    for (const CqRect side : sides)
        consider(side, NoTrouble);
    // To one side, readers may take it for the figure of the next point. Among thousands, they always would.
    const bool isCrowded = isCrowdedAround(label, line);
    // On areas, figures in one row read best: only those that readers look for leave it.
    const bool canStandBeside = !isCrowded && (line.reach || isLookedFor);
    for (const CqRect side : sides)
        if (canStandBeside && !cqIsEmptyRect(side))
            for (const bool isLeft : {false, true})
                consider(placeBeside(isLeft, side, marker.rect, line.seen), OwnPointIsNearer);
    if (least > most && line.reach && isLookedFor)
        for (const CqRect side : sides)
            consider(placeNearer(side, marker.rect), NoTrouble);
    const bool isFar = line.tellsOnlyItsEnds || isLeftOver;
    if (least != NoTrouble && (isFar || (line.reach && isLookedFor)))
        for (const CqRect place : listFartherPlaces(sides, label, marker, line, isFar))
            consider(place, isLeftOver ? OtherLineIsNearer : NoTrouble);
    if (least <= most) {
        take(best, marker.rect);
        label = best;
    }
    return least;
}

bool CqLineLabelPlaces::findOnLayer(CqRect& label, const CqLineMarker& marker, const CqLabelledLine& area)
{
    std::vector<CqRect> places = listPlacesOnLayer(label, marker, area.seen);
    CqRect beyond;
    if (marker.layer->isOutermost) {
        beyond = placeAt(marker.layer->growsUp ? CqPosition::Top : CqPosition::Bottom, label, marker, area);
        if (places.empty() || beyond.y >= area.seen.y) // above the plot, only what has no room on its layer
            places.insert(places.begin() + !places.empty(), beyond);
    }
    CqRect best;
    int most = -1;
    for (const CqRect place : places) {
        if (cqIsEmptyRect(place) || coversWords(cqDigitsOf(place)) || isTaken(place, marker)
            || (place == beyond && standsAtPeak(place, marker, area)))
            continue;
        const int corners = countCornersInPlace(place, marker, place == beyond);
        if (corners > most) {
            best = place;
            most = corners;
        }
        if (most == allCorners)
            break;
    }
    if (most < 0)
        return false;
    take(label = best, marker.rect);
    return true;
}

/// What costs least to know comes first. More than `most`: it may be worse.
int CqLineLabelPlaces::obtainTrouble(CqRect label, const CqLineMarker& marker, const CqLabelledLine& line,
                                     int most) const
{
    constexpr int mostTimesNearer = 2; // beyond it, readers take the figure for that of the other point
    const CqRect digits = cqInsetRect(cqDigitsOf(label), 1, 0);
    const CqRect around = cqInflateRect(digits, markerReach, markerReach);
    int trouble = NoTrouble;
    const Trouble point = marker.point->getAutoHideMarker() ? BendUnderDigits : PointUnderDigits;
    if (line.reach && line.reach->hasPointIn(around))
        trouble |= point;
    if (line.reach && trouble <= most && line.reach->hasLineIn(digits))
        trouble |= LineUnderDigits;
    if (trouble > most)
        return trouble;
    if (coversWords(digits) || isTaken(label, marker) || isOutOfOrder(label, marker.rect))
        return AnyTrouble + 1;
    if (!line.tellsOnlyItsEnds && standsAtPeak(label, marker, line))
        trouble |= AtOtherPeak;
    if (trouble > most)
        return trouble;
    // On an area, a figure has a ground of its own: the middle tells whose it is.
    const CqRect place = line.reach ? digits : CqRect{cqMidX(label), cqMidY(label), 0, 0};
    const bool hasOthers = m_lines.size() > 1;
    if (hasOthers && (standsAtAnother(place, marker, mostTimesNearer) || standsBeyondAnother(label, marker)))
        return AnyTrouble + 1;
    if (hasOthers && line.reach && coversAnother(around, marker))
        trouble |= point;
    if (line.reach && trouble <= most && coversAnotherLine(digits, line))
        trouble |= OtherLineUnderDigits;
    if (line.reach && line.reach->hasPointNearer(middleOf(label), middleOf(marker.rect)))
        trouble |= OwnPointIsNearer;
    if (hasOthers && standsAtAnother(place, marker, 1))
        trouble |= OtherLineIsNearer;
    return trouble | (m_barEnds.hasPointIn(digits) ? EndOfBarUnderDigits : NoTrouble);
}

bool CqLineLabelPlaces::coversWords(CqRect digits) const
{
    return std::ranges::any_of(m_words, [digits](CqRect words) { return cqIntersectsRect(digits, words); });
}

bool CqLineLabelPlaces::isTaken(CqRect label, const CqLineMarker& marker) const
{
    // Mostly one of the last ones is in the way.
    return m_taken.anyOf(cqInflateRect(label, gapInRow, gapOfRows), [&](CqRect other) {
        return marker.layer ? doDigitsMeet(label, other) : doMeet(label, other);
    });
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

/// Whether another line has its point of that category between the label and its own point.
bool CqLineLabelPlaces::standsBeyondAnother(CqRect label, const CqLineMarker& own) const
{
    const CqPoint point = middleOf(own.rect);
    const CqRect digits = cqDigitsOf(label);
    const auto [top, bottom] = std::minmax({point.y, cqMidY(label) < point.y ? digits.y : cqMaxY(digits)});
    return m_markers.anyOf({point.x, top, 0, bottom - top}, [&, top, bottom](const CqLineMarker& other) {
        const CqPoint middle = middleOf(other.rect);
        return middle.x == point.x && top < middle.y && middle.y < bottom
            && other.point->getParent() != own.point->getParent();
    });
}

/// Whether the digits stand above a peak of the line that isn't their own, or below such a valley.
bool CqLineLabelPlaces::standsAtPeak(CqRect label, const CqLineMarker& own, const CqLabelledLine& line) const
{
    const int point = cqMidY(own.rect), middle = cqMidY(label);
    const bool isAbove = middle < point;
    const int top = isAbove ? middle : point + peakHeight;
    const int bottom = isAbove ? point - peakHeight : middle;
    const CqRect between{label.x + 1, top, label.width - 2, bottom - top + 1};
    // At the end of a crowded line, any figure is taken for the last one, but at its highest or lowest point.
    const bool isLast = line.reach && own.point == line.markers.back().point && isCrowdedAround(label, line);
    const int farthest = isLast ? findFarthest(line, isAbove) : 0;
    return m_markers.anyOf(between, [=, &own](const CqLineMarker& other) {
        return cqPointInRect(middleOf(other.rect), between)
            && other.point->getParent() == own.point->getParent() && isTurningPoint(*other.point, isAbove)
            && (!isLast || cqMidY(other.rect) == farthest);
    });
}

/// Whether a point of another line is that many times nearer to `place` than the own one.
bool CqLineLabelPlaces::standsAtAnother(CqRect place, const CqLineMarker& own, int timesNearer) const
{
    const auto distanceTo = [place](CqRect marker) {
        const CqPoint point = middleOf(marker);
        return cqSquaredDistance(
            point,
            {std::clamp(point.x, place.x, cqMaxX(place)), std::clamp(point.y, place.y, cqMaxY(place))});
    };
    const long long distance = distanceTo(own.rect);
    const int reach = cqCeilToInt(std::sqrt(distance) / timesNearer);
    return m_markers.anyOf(cqInflateRect(place, reach, reach), [&](const CqLineMarker& other) {
        return timesNearer * timesNearer * distanceTo(other.rect) < distance
            && other.point->getParent() != own.point->getParent();
    });
}

/// Whether the middle of a marker of another line lies there.
bool CqLineLabelPlaces::coversAnother(CqRect digits, const CqLineMarker& own) const
{
    return m_markers.anyOf(digits, [&](const CqLineMarker& other) {
        return other.point->getParent() != own.point->getParent()
            && cqPointInRect(middleOf(other.rect), digits);
    });
}

bool CqLineLabelPlaces::coversAnotherLine(CqRect digits, const CqLabelledLine& own) const
{
    return std::ranges::any_of(m_lines, [&own, digits](const CqLabelledLine& line) {
        return &line != &own && line.reach && line.reach->hasLineIn(digits);
    });
}
