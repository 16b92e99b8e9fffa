#include "charts/line/CqLineLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineLabelGrounds.h"
#include "charts/line/CqLineLabelPlaces.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <span>
#include <utility>

namespace
{

struct Line
{
    CqRect seen;                       ///< in the chart's coordinates, like all that follow
    std::vector<CqLineMarker> markers; ///< of the points that show
};

struct Label
{
    CqLabel* node;
    CqRect rect;
    CqLineMarker marker; ///< without a point: the end of a bar
    const Line* line = nullptr;
    bool isSoughtFirst = true;
    bool isShown = true;

    bool isHighlighted() const { return marker.point && marker.point->getHighlighted(); }
};

/// What the labels are about.
struct Data
{
    std::vector<CqBarChartDataView*> bars;
    std::vector<CqLines*> lines;
};

Data obtainShownData(const std::vector<CqAxisChartDataView*>& views)
{
    Data data;
    for (CqAxisChartDataView* const view : views) {
        if (!view->getVisible())
            continue;
        if (auto* const bars = dynamic_cast<CqBarChartDataView*>(view))
            data.bars.push_back(bars);
        if (auto* const lines = dynamic_cast<CqLineChartDataView*>(view);
            lines && lines->getLines()->getVisible())
            data.lines.push_back(lines->getLines());
    }
    return data;
}

Line obtainLine(CqObject& chart, CqLineSegment& segment)
{
    const CqPoint corner = segment.translatePointToParent({}, &chart);
    Line line{cqOffsetRect(segment.getScrollRect(), corner.x, corner.y), {}};
    for (CqLinePoint* const point : segment.getPoints())
        if (point->getVisible() && point->getIsValid())
            line.markers.push_back({cqOffsetRect(point->getRect(), corner.x, corner.y), point});
    return line;
}

std::vector<Line> obtainLines(CqObject& chart, const Data& data)
{
    std::vector<Line> lines;
    for (const CqLines* const all : data.lines)
        for (std::size_t i = 0; i < all->getNumberOfLineSegments(); ++i)
            if (CqLineSegment& segment = *all->getLineSegmentAtIndex(i); segment.getVisible())
                lines.push_back(obtainLine(chart, segment));
    return lines;
}

CqLineMarkers obtainMarkers(const std::vector<Line>& lines)
{
    CqLineMarkers markers;
    for (const Line& line : lines) {
        CqRect last;
        for (const CqLineMarker& marker : line.markers)
            if (std::exchange(last, marker.rect) != marker.rect) // of thousands, many share their pixels
                markers.add({cqMidX(marker.rect), cqMidY(marker.rect), 0, 0}, marker);
    }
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

void addLabelsOfLine(const Line& line, std::vector<Label>& labels)
{
    const std::size_t first = labels.size();
    for (const CqLineMarker& marker : line.markers) {
        if (!marker.point->getShowLabel() && !marker.point->getHighlighted())
            continue;
        CqLabel* const label = marker.point->getLabel();
        labels.push_back(
            {label, cqOffsetRect(label->getRect(), marker.rect.x, marker.rect.y), marker, &line, false});
    }
    markSoughtOnes(std::span(labels).subspan(first));
}

/// Those of bars first, then category by category.
std::vector<Label> obtainLabels(CqObject& chart, const Data& data, const std::vector<Line>& lines)
{
    std::vector<Label> labels;
    for (CqBarChartDataView* const bars : data.bars)
        addLabelsOfBars(chart, *bars, labels);
    const auto ofBars = static_cast<std::ptrdiff_t>(labels.size());
    for (const Line& line : lines)
        addLabelsOfLine(line, labels);
    std::stable_sort(labels.begin() + ofBars, labels.end(),
                     [](const Label& a, const Label& b) { return a.marker.rect.x < b.marker.rect.x; });
    return labels;
}

// Places.

CqRect obtainPlace(const Label& label, CqPosition side)
{
    return label.marker.point->obtainLabelPlace(label.rect, side, label.marker.rect, label.line->seen);
}

/// Above the point in place of below it, or the other way round. Empty: the plot ends there.
CqRect obtainOtherPlace(const Label& label)
{
    const bool isAbove = label.rect.y < label.marker.rect.y;
    const CqRect place = obtainPlace(label, isAbove ? CqPosition::Bottom : CqPosition::Top);
    return cqIntersectsRect(place, label.marker.rect) ? CqRect() : place;
}

bool findPlace(Label& label, CqLineLabelPlaces& places)
{
    constexpr int mostTimesNearer = 2; // beyond it, readers take the figure for that of the other point
    const CqRect sides[] = {label.rect, obtainOtherPlace(label)};
    const auto isFree = [&](CqRect side) { return places.isFree(side, label.marker, mostTimesNearer); };
    if (std::ranges::none_of(sides, isFree))
        return false; // as most of thousands
    // Best where no other line is nearer.
    for (const int timesNearer : {1, mostTimesNearer})
        for (const CqRect side : sides)
            if (places.isFree(side, label.marker, timesNearer)) {
                places.take(side, label.marker.rect);
                label.rect = side;
                return true;
            }
    return false;
}

/// Without a highlight.
void place(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    for (const bool isSoughtFirst : {true, false})
        for (Label& label : labels) {
            if (label.isSoughtFirst != isSoughtFirst)
                continue;
            if (!label.marker.point) {
                places.take(label.rect, label.marker.rect);
                continue;
            }
            label.rect = obtainPlace(label, label.marker.point->getLabelPosition());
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

void color(const std::vector<Label>& labels, const CqLineLabelGrounds& grounds)
{
    for (const Label& label : labels)
        if (label.marker.point && label.node->getVisible())
            label.node->setGround(grounds.obtainColor(label.rect, label.marker),
                                  label.marker.point->getColor());
}

} // namespace

bool cqPlaceLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    const Data data = obtainShownData(views);
    const std::vector<Line> lines = obtainLines(chart, data);
    std::vector<Label> labels = obtainLabels(chart, data, lines);
    if (labels.empty())
        return false;
    const CqLineMarkers markers = obtainMarkers(lines);
    place(labels, CqLineLabelPlaces(markers));
    placeHighlighted(labels, CqLineLabelPlaces(markers));
    bool isChanged = false;
    for (const Label& label : labels)
        isChanged |= show(label);
    color(labels, {chart, data.lines, data.bars, markers});
    return isChanged;
}

void cqColorLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    const Data data = obtainShownData(views);
    const std::vector<Line> lines = obtainLines(chart, data);
    const CqLineMarkers markers = obtainMarkers(lines);
    color(obtainLabels(chart, data, lines), {chart, data.lines, data.bars, markers});
}
