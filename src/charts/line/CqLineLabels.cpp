#include "charts/line/CqLineLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineLabelPlaces.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "scene/CqGround.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <span>
#include <utility>

namespace
{

constexpr int toleratedOverlap = 2; // pixels: digits are lower than their line

struct Label
{
    CqLabel* node;
    CqRect rect;         ///< in the chart's coordinates, as the marker
    CqLineMarker marker; ///< without a point: the end of a bar
    bool isSoughtFirst = true;
    bool isShown = true;

    bool isHighlighted() const { return marker.point && marker.point->getHighlighted(); }
};

/// Each with its points that can be seen.
using Lines = std::vector<std::vector<CqLineMarker>>;

/// Null: none.
CqLines* obtainShownLines(CqAxisChartDataView* view)
{
    auto* const lines = dynamic_cast<CqLineChartDataView*>(view);
    return lines && lines->getVisible() && lines->getLines()->getVisible() ? lines->getLines() : nullptr;
}

Lines obtainLines(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    Lines markers;
    for (CqAxisChartDataView* const view : views) {
        CqLines* const lines = obtainShownLines(view);
        for (std::size_t i = 0; lines && i < lines->getNumberOfLineSegments(); ++i) {
            CqLineSegment* const line = lines->getLineSegmentAtIndex(i);
            if (!line->getVisible())
                continue;
            const CqPoint corner = line->translatePointToParent({}, &chart);
            markers.emplace_back();
            for (CqLinePoint* const point : line->getPoints())
                if (point->getVisible() && point->getIsValid())
                    markers.back().push_back({cqOffsetRect(point->getRect(), corner.x, corner.y), point});
        }
    }
    return markers;
}

CqCells<CqLineMarker> obtainMarkers(const Lines& lines)
{
    CqCells<CqLineMarker> markers;
    for (const std::vector<CqLineMarker>& line : lines)
        for (const CqLineMarker& marker : line)
            markers.add(marker.rect, marker);
    return markers;
}

/// Where bars end, by their middle. In a stack, that says nothing about their figures.
std::map<int, CqRect> obtainEnds(CqObject& chart, CqBarChartDataView& view)
{
    std::map<int, CqRect> ends;
    if (view.isStacked())
        return ends;
    for (const auto& [category, bar] : view.getStackedBars())
        for (CqStackedBarSegment* const segment : bar->getSegments()) {
            const CqRect place = segment->translateRectToParent(segment->getBoundingRect(), &chart);
            const int end = segment->getValue() < 0.0 ? cqMaxY(place) : place.y;
            ends[cqMidX(place)] = {cqMidX(place), end, 1, 1};
        }
    return ends;
}

/// Labels stand in the middle of their bars, but for those that the plot's edge moves.
CqRect findNearest(const std::map<int, CqRect>& ends, int middle)
{
    const auto next = ends.lower_bound(middle);
    if (next == ends.begin())
        return ends.empty() ? CqRect() : next->second;
    const auto previous = std::prev(next);
    const bool isPrevious = next == ends.end() || middle - previous->first < next->first - middle;
    return isPrevious ? previous->second : next->second;
}

void addLabelsOfBars(CqObject& chart, CqBarChartDataView& view, std::vector<Label>& labels)
{
    const std::map<int, CqRect> ends = obtainEnds(chart, view);
    for (CqChartLabel* const label : view.getLabels()) {
        const CqRect rect = view.translateRectToParent(label->getRect(), &chart);
        labels.push_back({label, rect, {findNearest(ends, cqMidX(rect)), nullptr}});
    }
}

/// Of each line, readers look for the last figure, and for those farthest from zero.
void markSoughtOnes(std::span<Label> line)
{
    Label *last = nullptr, *highest = nullptr, *lowest = nullptr;
    double most = 0.0, least = 0.0;
    for (Label& label : line) {
        if (!label.marker.point->getShowLabel() || cqIsEmptyRect(label.rect))
            continue;
        const double value = label.marker.point->getValue();
        last = &label;
        if (value >= most)
            most = value, highest = &label;
        if (value < least)
            least = value, lowest = &label;
    }
    for (Label* const label : {last, highest, lowest})
        if (label)
            label->isSoughtFirst = true;
}

void addLabelsOfLine(const std::vector<CqLineMarker>& line, std::vector<Label>& labels)
{
    const std::size_t first = labels.size();
    for (const CqLineMarker& marker : line) {
        if (!marker.point->getShowLabel() && !marker.point->getHighlighted())
            continue;
        CqLabel* const label = marker.point->getLabel();
        labels.push_back(
            {label, cqOffsetRect(label->getRect(), marker.rect.x, marker.rect.y), marker, false});
    }
    markSoughtOnes(std::span(labels).subspan(first));
}

/// Those of bars first, then category by category.
std::vector<Label> obtainLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views,
                                const Lines& lines)
{
    std::vector<Label> labels;
    for (CqAxisChartDataView* const view : views)
        if (auto* const bars = dynamic_cast<CqBarChartDataView*>(view); bars && bars->getVisible())
            addLabelsOfBars(chart, *bars, labels);
    const auto ofBars = static_cast<std::ptrdiff_t>(labels.size());
    for (const std::vector<CqLineMarker>& line : lines)
        addLabelsOfLine(line, labels);
    std::stable_sort(labels.begin() + ofBars, labels.end(),
                     [](const Label& a, const Label& b) { return a.marker.rect.x < b.marker.rect.x; });
    return labels;
}

/// Of several grounds on a page, the one whose readable text can be read best on all of them.
CqColor strictestGround(CqColor text, CqColor page, const std::vector<CqColor>& grounds)
{
    return *std::ranges::max_element(grounds, {}, [&](CqColor ground) {
        const CqColor readable = cqReadableColor(text, cqMixColors(ground, page));
        const auto contrast = [&](CqColor other) { return cqContrast(readable, cqMixColors(other, page)); };
        return std::ranges::min(grounds | std::views::transform(contrast));
    });
}

void addGroundsOfBars(CqObject& chart, const std::vector<CqAxisChartDataView*>& views, const Label& label,
                      CqRect digits, std::vector<CqColor>& grounds)
{
    const auto category = static_cast<std::size_t>(std::max(label.marker.point->getUUID(), 0LL));
    for (CqAxisChartDataView* const view : views) {
        const auto* const bars = dynamic_cast<CqBarChartDataView*>(view);
        if (!bars || !view->getVisible())
            continue;
        // Long figures reach the next bars.
        const auto end = bars->getStackedBars().upper_bound(category + 1);
        auto bar = bars->getStackedBars().lower_bound(category > 0 ? category - 1 : 0);
        for (; bar != end; ++bar)
            for (CqStackedBarSegment* const segment : bar->second->getSegments()) {
                const CqRect place = chart.translateRectToChild(digits, segment);
                if (cqContainsRect(segment->getBoundingRect(), place))
                    return grounds.assign(1, segment->getColor());
                if (segment->inRect(place))
                    grounds.push_back(segment->getColor());
            }
    }
}

/// Whether the marker covers a third of the digits: for less, the page counts.
bool isGround(CqRect marker, CqRect label)
{
    const CqRect digits = cqInsetRect(label, 0, label.height / 4);
    const CqRect covered = cqIntersectionRect(marker, digits);
    return 3 * covered.width * covered.height >= digits.width * digits.height;
}

/// What the label of a line lies on: areas, or bars, and markers.
CqColor obtainGround(CqObject& chart, const std::vector<CqAxisChartDataView*>& views,
                     const CqCells<CqLineMarker>& markers, const Label& label)
{
    // A line is about twice as high as its digits: what touches only its edge is no ground.
    const CqRect digits = cqInsetRect(label.rect, toleratedOverlap, label.rect.height / 4);
    // Areas may have their peak right there, and not be as high on either side.
    const int peak =
        label.marker.point->translatePointToParent({label.marker.point->getRect().width / 2, 0}, &chart).x;
    const int places[] = {digits.x, cqMidX(digits), cqMaxX(digits), peak};
    std::vector<CqColor> grounds(std::size(places));
    for (CqAxisChartDataView* const view : views)
        if (CqLines* const lines = obtainShownLines(view))
            for (std::size_t i = 0; i < grounds.size(); ++i)
                grounds[i] = lines->obtainColorAt(
                    chart.translatePointToChild({places[i], cqMidY(digits)}, lines), grounds[i]);
    addGroundsOfBars(chart, views, label, digits, grounds);
    markers.anyOf(digits, [&grounds, &label](const CqLineMarker& marker) {
        if (!marker.point->getAutoHideMarker() && isGround(marker.rect, label.rect))
            grounds.push_back(marker.point->getColor());
        return false;
    });
    const bool isOne = std::ranges::count(grounds, grounds.front()) == std::ssize(grounds);
    return isOne ? grounds.front()
                 : strictestGround(label.marker.point->getColor(), cqGroundOf(&chart), grounds);
}

void color(CqObject& chart, const std::vector<CqAxisChartDataView*>& views,
           const CqCells<CqLineMarker>& markers, const std::vector<Label>& labels)
{
    for (const Label& label : labels)
        if (label.marker.point && label.node->getVisible())
            label.node->setGround(obtainGround(chart, views, markers, label), label.marker.point->getColor());
}

// Places.

CqRect obtainPlace(const CqLineMarker& marker, CqPosition side)
{
    const CqRect label = marker.point->obtainLabelRect(side);
    return cqIsEmptyRect(label) ? CqRect() : cqOffsetRect(label, marker.rect.x, marker.rect.y);
}

/// Above the point in place of below it, or the other way round. Empty: the plot ends there.
CqRect obtainOtherPlace(const Label& label)
{
    const bool isAbove = label.rect.y < label.marker.rect.y;
    const CqRect place = obtainPlace(label.marker, isAbove ? CqPosition::Bottom : CqPosition::Top);
    return cqIntersectsRect(place, label.marker.rect) ? CqRect() : place;
}

bool findPlace(Label& label, CqLineLabelPlaces& places)
{
    if (places.take(label.rect, label.marker))
        return true;
    const CqRect other = obtainOtherPlace(label);
    if (!places.take(other, label.marker))
        return false;
    label.rect = other;
    return true;
}

/// Without a highlight.
void place(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    for (const bool isSoughtFirst : {true, false})
        for (Label& label : labels) {
            if (label.isSoughtFirst != isSoughtFirst)
                continue;
            if (!label.marker.point) {
                places.take(label.rect, label.marker);
                continue;
            }
            label.rect = obtainPlace(label.marker, label.marker.point->getLabelPosition());
            label.isShown = label.marker.point->getShowLabel() && findPlace(label, places);
        }
}

/// Highlighted ones hide those that they meet.
void placeHighlighted(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    for (const bool isShown : {true, false}) // where they meet, the one that shows anyway stays
        for (Label& label : labels)
            if (label.isHighlighted() && label.isShown == isShown)
                label.isShown = findPlace(label, places);
    for (Label& label : labels)
        label.isShown &= label.isHighlighted() || !places.isTaken(label.rect);
}

/// True: it waits for a layout now.
bool show(const Label& label)
{
    if (label.marker.point) {
        const CqRect place = cqOffsetRect(label.rect, -label.marker.rect.x, -label.marker.rect.y);
        if (!cqIsEmptyRect(label.rect) && place != label.node->getRect()) {
            label.node->invalidate();
            label.node->setRect(place);
            label.node->invalidate();
        }
    }
    if (label.node->getVisible() == label.isShown)
        return false;
    label.node->setVisible(label.isShown);
    label.node->invalidate();
    return true;
}

} // namespace

bool cqPlaceLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    const Lines lines = obtainLines(chart, views);
    std::vector<Label> labels = obtainLabels(chart, views, lines);
    if (labels.empty())
        return false;
    const CqCells<CqLineMarker> markers = obtainMarkers(lines);
    place(labels, CqLineLabelPlaces(markers));
    placeHighlighted(labels, CqLineLabelPlaces(markers));
    bool isChanged = false;
    for (const Label& label : labels)
        isChanged |= show(label);
    color(chart, views, markers, labels);
    return isChanged;
}

void cqColorLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    const Lines lines = obtainLines(chart, views);
    color(chart, views, obtainMarkers(lines), obtainLabels(chart, views, lines));
}
