/*
 * Chooses which value labels of a chart's lines show, and where, in passes over one list of
 * labels: the ordinary choice, then figures left over, then highlighted ones. Points and labels
 * are first brought into the chart's coordinates; at the end `show` writes places and visibility
 * back to the nodes, and `color` gives them their grounds. Each pass gets its `CqLineLabelPlaces`
 * by value, so what it takes is forgotten afterwards, and the next one has to take again what it
 * wants to respect. Labels point into the vector of lines, which must not change while they are in
 * use.
 */
#include "charts/line/CqLineLabels.h"

#include "chart/CqChart.h"
#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineDrawing.h"
#include "charts/line/CqLineLabelGrounds.h"
#include "charts/line/CqLineLabelPlaces.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqDigits.h"
#include "widgets/CqLegend.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <limits>
#include <map>
#include <set>
#include <span>
#include <unordered_map>
#include <utility>

namespace
{

/// Who chooses its place before whom.
enum class Rank
{
    // The order counts: `place` compares ranks, and labels up to Second may leave the row of the
    // others.
    First,
    Second,
    Third,
    Last
};

// A label on its way to a place, with both rectangles in the coordinates of the chart. The node
// itself stays as it is until `show`, so a choice can be undone by copying these back. `line` is
// null for the labels of bars.
struct Label
{
    CqLabel* node;
    CqRect rect;
    CqLineMarker marker; ///< without a point: the end of a bar
    const CqLabelledLine* line = nullptr;
    Rank rank = Rank::First;
    int trouble = CqLineLabelPlaces::NoTrouble; ///< at its best place, as far as that is known
    bool isShown = false;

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
        if (auto* const bars = dynamic_cast<CqBarChartDataView*>(view)) {
            bars->followPage(); // at the next paint, its labels would forget what is behind them
            data.bars.push_back(bars);
        }
        if (auto* const lines = dynamic_cast<CqLineChartDataView*>(view);
            lines && lines->getLines()->getVisible())
            data.lines.push_back(lines->getLines());
    }
    return data;
}

/// Areas have none: figures stand on them.
std::optional<CqLineReach> obtainReach(CqLineSegment& segment, const CqLabelledLine& line, CqPoint corner)
{
    if (segment.getDrawArea())
        return {};
    CqLineReach reach(line.seen);
    for (std::vector<CqPoint>& run : segment.obtainDrawing(false, true, false).runs) {
        // The drawing is relative to the segment. y is added in 64 bits and clamped, since a value
        // far off the scale may lie so close to the limits of int that the sum would overflow.
        for (CqPoint& point : run)
            point = {point.x + corner.x, cqClampToInt(static_cast<long long>(point.y) + corner.y)};
        reach.addLine(run);
    }
    for (const CqLineMarker& marker : line.markers)
        reach.addPoint({cqMidX(marker.rect), cqMidY(marker.rect)});
    return reach;
}

CqLabelledLine obtainLine(CqChart& chart, CqLineSegment& segment)
{
    const CqPoint corner = segment.translatePointToParent({}, &chart);
    CqLabelledLine line{.seen = cqOffsetRect(segment.getScrollRect(), corner.x, corner.y)};
    line.markers.reserve(segment.getPoints().size());
    // Points that are hidden or not valid get no marker, and so neither a label nor a rank.
    for (CqLinePoint* const point : segment.getPoints())
        if (point->getVisible() && point->getIsValid())
            line.markers.push_back({cqOffsetRect(point->getRect(), corner.x, corner.y), point});
    // This comes after the markers, because their middles belong to the reach as well.
    line.reach = obtainReach(segment, line, corner);
    using enum CqAxisChartValueOption;
    const CqAxisChartValueOption told = segment.getValueOption();
    line.tellsOnlyItsEnds = told == LineEnds;
    line.tellsFewValues = told == MinOnly || told == MaxOnly || told == MinMax;
    return line;
}

/// Tells each point of stacked areas what they cover there: category by category, they lie on each other up and
/// down from `zero`.
void stackLayers(std::span<CqLabelledLine> areas, int zero)
{
    // The layers of one category in one direction: `end` is the edge reached so far, and
    // `outermost` the layer laid on last.
    struct Pile
    {
        int end;
        CqLineMarker* outermost = nullptr;
    };
    std::unordered_map<long long, std::array<Pile, 2>> piles;
    // There has to be at least one area, which the caller checks.
    piles.reserve(areas.front().markers.size());
    for (CqLabelledLine& area : areas)
        for (CqLineMarker& marker : area.markers) {
            // The first area with a point of this category starts both piles at zero; later ones
            // find them as they were left.
            auto& [up, down] =
                piles.try_emplace(marker.point->getUUID(), std::array{Pile{zero}, Pile{zero}}).first->second;
            const int edge = cqMidY(marker.rect);
            // y grows downwards, so a smaller edge is higher. With zero at 200, edges at 150, 120
            // and 230 give layers from 200 up to 150, from 150 up to 120, and from 200 down to
            // 230.
            const bool growsUp = edge <= up.end; // a loss may be too small to have a height
            Pile& own = growsUp ? up : down;
            // The old end becomes the base of this layer, and its own edge the base of the next
            // one.
            marker.layer = {std::exchange(own.end, edge), growsUp, true};
            // Each layer counts as outermost until another is laid on it. The pointers hold
            // because no vector of markers grows here.
            if (CqLineMarker* const below = std::exchange(own.outermost, &marker))
                below->layer->isOutermost = false;
        }
}

std::vector<CqLabelledLine> obtainLines(CqChart& chart, const Data& data)
{
    std::vector<CqLabelledLine> lines;
    for (CqLines* const all : data.lines) {
        // Where the lines of this group begin: layers may pile up only with those of their own
        // group, not with lines added before.
        const std::size_t first = lines.size();
        for (std::size_t i = 0; i < all->getNumberOfLineSegments(); ++i)
            if (CqLineSegment& segment = *all->getLineSegmentAtIndex(i); segment.getVisible())
                lines.push_back(obtainLine(chart, segment));
        // Something has been added, so there is a segment 0 to ask for zero, and the span isn't
        // empty.
        if (all->getUseStack() && all->getDrawArea() && lines.size() > first) {
            CqLineSegment& segment = *all->getLineSegmentAtIndex(0);
            const CqPoint zero{0, cqTruncToInt(segment.getZeroReference())};
            stackLayers(std::span(lines).subspan(first), segment.translatePointToParent(zero, &chart).y);
        }
    }
    return lines;
}

CqLineMarkers obtainMarkers(const std::vector<CqLabelledLine>& lines)
{
    CqLineMarkers markers;
    for (const CqLabelledLine& line : lines) {
        // Each line starts anew, so markers of two lines on the same pixel are both kept.
        int column = std::numeric_limits<int>::min();
        std::vector<int> heights; // in that column of pixels: of thousands of points, many share their place
        for (const CqLineMarker& marker : line.markers) {
            const int x = cqMidX(marker.rect), y = cqMidY(marker.rect);
            // Heights are forgotten when x changes, which keeps the list short. Middles at (40,
            // 10), (40, 25) and (40, 10) give two entries, and one at (41, 10) then gives a third.
            if (std::exchange(column, x) != x)
                heights.clear();
            if (std::ranges::find(heights, y) != heights.end())
                continue;
            heights.push_back(y);
            markers.add({x, y, 0, 0}, marker);
        }
    }
    return markers;
}

/// Figures may stand above the plot, but not on what is written there.
std::vector<CqRect> obtainWords(CqChart& chart, std::vector<CqObject*> nodes)
{
    // None of the nodes may be null, since each is asked whether it is visible.
    nodes.insert(nodes.end(), {chart.getTitle(), chart.getChartLegend()});
    std::vector<CqRect> words;
    for (CqObject* const node : nodes)
        if (node->getVisible())
            words.push_back(node->translateRectToParent(node->getContentRect(), &chart));
    return words;
}

/// For each column of pixels: there may be thousands of bars.
CqLineReach obtainBarEnds(CqObject& chart, const std::vector<CqBarChartDataView*>& views)
{
    CqLineReach ends(chart.getBoundingRect());
    for (CqBarChartDataView* const view : views) {
        const CqPoint corner = view->translatePointToParent({}, &chart);
        for (const auto& [category, bar] : view->getStackedBars())
            for (CqStackedBarSegment* const segment : bar->getSegments()) {
                const CqRect place = cqOffsetRect(bar->obtainRectInParent(*segment), corner.x, corner.y);
                // The bar of a loss hangs down from zero, so its end is its lower edge.
                const int end = segment->getValue() < 0.0 ? cqMaxY(place) : place.y;
                for (int x = place.x; x < cqMaxX(place); ++x)
                    ends.addPoint({x, end});
            }
    }
    return ends;
}

/// Where bars end, by their middle. In a stack, that says nothing about their figures.
std::map<int, CqRect> obtainEnds(CqObject& chart, CqBarChartDataView& view)
{
    std::map<int, CqRect> ends;
    // Without ends, `findNearest` returns an empty rectangle, which tells the places that there is
    // no height to compare.
    if (view.isStacked())
        return ends;
    for (const auto& [category, bar] : view.getStackedBars())
        for (CqStackedBarSegment* const segment : bar->getSegments()) {
            const CqRect place = segment->translateRectToParent(segment->getBoundingRect(), &chart);
            const int end = segment->getValue() < 0.0 ? cqMaxY(place) : place.y;
            // It has a size of one pixel, since an empty marker would mean that there is no end.
            // Of bars with the same middle, the last one counts.
            ends[cqMidX(place)] = {cqMidX(place), end, 1, 1};
        }
    return ends;
}

/// Labels stand in the middle of their bars, but for those that the plot's edge moves.
CqRect findNearest(const std::map<int, CqRect>& ends, int middle)
{
    const auto next = ends.lower_bound(middle);
    // An empty map gets here too, as its begin is its end.
    if (next == ends.begin())
        return ends.empty() ? CqRect() : next->second;
    const auto previous = std::prev(next);
    // With ends at 20 and 50, a middle of 32 belongs to 20, being 12 away and not 18. At 35 both
    // are equally near, and the next one wins. Beyond 50, there is only the previous one.
    const bool isPrevious = next == ends.end() || middle - previous->first < next->first - middle;
    return isPrevious ? previous->second : next->second;
}

void addLabelsOfBars(CqObject& chart, CqBarChartDataView& view, std::vector<Label>& labels)
{
    const std::map<int, CqRect> ends = obtainEnds(chart, view);
    for (CqChartLabel* const label : view.getLabels()) {
        const CqRect rect = view.translateRectToParent(label->getRect(), &chart);
        // Having no point marks it as the label of a bar. It keeps Rank::First and no trouble, so
        // `place` takes its rectangle as it is and shows it.
        labels.push_back({label, rect, {findNearest(ends, cqMidX(rect)), nullptr}});
    }
}

/// Of each line, readers look for the last figure and for those farthest from zero, and then for the lowest.
void rankLabels(std::span<Label> line)
{
    Label *last = nullptr, *highest = nullptr, *lowest = nullptr;
    for (Label& label : line) {
        // Labels that are there for a highlight alone, or that have no room in the view, must not
        // use up a rank.
        if (!label.marker.point->getShowLabel() || cqIsEmptyRect(label.rect))
            continue;
        const double value = label.marker.point->getValue();
        last = &label;
        // Starting from 0.0, a line with nothing but losses has no highest figure. Of equal ones,
        // the last wins here, but the first wins as the lowest.
        if (value >= (highest ? highest->marker.point->getValue() : 0.0))
            highest = &label;
        if (!lowest || value < lowest->marker.point->getValue())
            lowest = &label;
    }
    if (lowest)
        lowest->rank = lowest->marker.point->getValue() < 0.0 ? Rank::Second : Rank::Third;
    // This comes after the lowest, so that a label which is both gets the better rank: in 7, 3 the
    // 3 is lowest and last, and goes from Third to Second.
    for (Label* const label : {last, highest})
        if (label)
            label->rank = Rank::Second;
}

void addLabelsOfLine(const CqLabelledLine& line, std::vector<Label>& labels)
{
    const std::size_t first = labels.size();
    for (const CqLineMarker& marker : line.markers) {
        if (!marker.point->getShowLabel() && !marker.point->getHighlighted())
            continue;
        CqLabel* const label = marker.point->getLabel();
        // The label's rectangle is relative to its point; `show` takes the same offset away again.
        // All begin as Last, and `rankLabels` raises a few.
        labels.push_back(
            {label, cqOffsetRect(label->getRect(), marker.rect.x, marker.rect.y), marker, &line, Rank::Last});
        // At 256 it is above the limit of each step in `place`, which therefore passes it over.
        // `placeHighlighted` doesn't look at this number and can still show it.
        if (!marker.point->getShowLabel())
            labels.back().trouble = CqLineLabelPlaces::AnyTrouble + 1;
    }
    // The labels of this line are still together at the end now; sorting will mix them with those
    // of others.
    rankLabels(std::span(labels).subspan(first));
}

/// Those of bars first, then category by category.
std::vector<Label> obtainLabels(CqObject& chart, const Data& data, const std::vector<CqLabelledLine>& lines)
{
    std::size_t most = 0;
    for (const CqLabelledLine& line : lines)
        most += line.markers.size();
    std::vector<Label> labels;
    labels.reserve(most);
    for (CqBarChartDataView* const bars : data.bars)
        addLabelsOfBars(chart, *bars, labels);
    const auto ofBars = static_cast<std::ptrdiff_t>(labels.size());
    for (const CqLabelledLine& line : lines)
        addLabelsOfLine(line, labels);
    // The labels of bars stay in front, since `place` goes through a rank in this order. Being
    // stable, the sort leaves labels at the same x in the order of their lines.
    std::stable_sort(labels.begin() + ofBars, labels.end(),
                     [](const Label& a, const Label& b) { return a.marker.rect.x < b.marker.rect.x; });
    return labels;
}

/// Without a highlight.
void place(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    using enum CqLineLabelPlaces::Trouble;
    // Each trouble is a bit of its own, so one less than a trouble admits any sum of the lesser
    // ones, but not itself: OtherLineUnderDigits - 1 is 7, which is 1 + 2 + 4.
    constexpr struct
    {
        Rank rank;
        int mostTrouble;
    } steps[] = {{Rank::First, AtOtherPeak - 1},
                 {Rank::Second, AtOtherPeak - 1},
                 {Rank::Third, BendUnderDigits - 1},
                 {Rank::Last, OtherLineUnderDigits - 1}, // those that can be read best choose first
                 {Rank::Last, BendUnderDigits - 1}};
    for (const auto& [rank, mostTrouble] : steps)
        for (Label& label : labels) {
            // Places only fill up during a pass, so a label can't do better than it did before.
            // One of the last rank that came to 16 in the fourth step tries again in the fifth,
            // which admits 31; one that came to 40 doesn't.
            if (label.rank != rank || label.isShown || label.trouble > mostTrouble)
                continue;
            // On a layer there is room or there isn't. 256 keeps a later step from asking again.
            if (label.marker.layer)
                label.trouble = places.findOnLayer(label.rect, label.marker, *label.line)
                    ? CqLineLabelPlaces::NoTrouble
                    : CqLineLabelPlaces::AnyTrouble + 1;
            else if (label.marker.point)
                label.trouble =
                    places.find(label.rect, label.marker, *label.line, mostTrouble, rank <= Rank::Second);
            else
                places.take(label.rect, label.marker.rect);
            label.isShown = label.trouble <= mostTrouble;
        }
}

/// Of several lines, too, readers look for the highest figure first: where it has found no place, it chooses first.
void placeWithHighest(std::vector<Label>& labels, const CqLineLabelPlaces& places)
{
    // `place` changes rectangles, troubles and what is shown, so a second attempt has to start
    // from a copy.
    const std::vector<Label> before = labels;
    place(labels, places);
    // The highest figure has the smallest y. All labels that don't compete get the largest int, so
    // they can win only if there is no competitor.
    const auto highest = std::ranges::min_element(labels, {}, [](const Label& label) {
        const bool isOfLine = label.marker.point && label.rank == Rank::Second;
        return isOfLine ? cqMidY(label.marker.rect) : std::numeric_limits<int>::max();
    });
    // Without a competitor, the first label comes out, whose rank isn't Second. The list must not
    // be empty here.
    if (highest->isShown || highest->rank != Rank::Second)
        return;
    // An index outlasts the assignment below, which may invalidate the iterator.
    const auto index = highest - labels.begin();
    labels = before;
    // It now chooses in the step of the bars, but after them, as they stand before it in the list.
    labels[static_cast<std::size_t>(index)].rank = Rank::First;
    place(labels, places);
}

/// Lines that tell only their lowest or highest value would often tell none. Their figures may stand farther from their
/// points, but they choose last then: no other one has to move.
void placeLeftOver(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    constexpr int mostTrouble = CqLineLabelPlaces::BendUnderDigits - 1;
    const auto canStandFarther = [](const Label& label) {
        return label.line && label.line->tellsFewValues && !label.marker.layer
            && label.marker.point->getShowLabel();
    };
    if (std::ranges::none_of(labels, canStandFarther))
        return;
    // The line is part of the key, so equal values of two lines are told once each.
    const auto valueOf = [](const Label& label) {
        return std::pair(label.line, label.marker.point->getValue());
    };
    // Many points may have the lowest one: once is enough.
    std::set<std::pair<const CqLabelledLine*, double>> told;
    // All that show take their places before the first one left over looks for its own.
    for (const Label& label : labels)
        if (label.isShown) {
            places.take(label.rect, label.marker.rect);
            if (label.line)
                told.insert(valueOf(label));
        }
    // The order of these tests matters: `find` takes the place that it finds, so it may run only
    // for a figure that is still missing. Labels that show already are passed over, because their
    // value is in `told`.
    for (Label& label : labels)
        if (canStandFarther(label) && !told.contains(valueOf(label))
            && places.find(label.rect, label.marker, *label.line, mostTrouble, true, true) <= mostTrouble) {
            label.isShown = true;
            told.insert(valueOf(label));
        }
}

/// Highlighted ones hide those that they meet.
void placeHighlighted(std::vector<Label>& labels, CqLineLabelPlaces places)
{
    constexpr int mostTrouble = CqLineLabelPlaces::AnyTrouble;
    // Only highlighted labels take places here, so the others can't stand in their way. Those that
    // have a place keep it, and the rest look around them.
    for (const Label& label : labels)
        if (label.isHighlighted() && label.isShown)
            places.take(label.rect, label.marker.rect);
    for (Label& label : labels)
        if (label.isHighlighted() && !label.isShown)
            label.isShown =
                places.find(label.rect, label.marker, *label.line, mostTrouble, true) <= mostTrouble;
    // This can hide a label but not bring one back. Labels of bars give way too, as they are never
    // highlighted.
    for (Label& label : labels)
        label.isShown &= label.isHighlighted() || !places.isTaken(label.rect, label.marker);
}

/// True: it waits for a layout now.
bool show(const Label& label)
{
    if (label.marker.point) {
        // Back to the coordinates of the point: a label at (112, 40) whose marker is at (100, 60)
        // gets (12, -20).
        const CqRect place = cqOffsetRect(label.rect, -label.marker.rect.x, -label.marker.rect.y);
        // An empty rectangle means that there was no room, and the node keeps the one it has. When
        // it moves, both the old and the new place have to be painted again.
        if (!cqIsEmptyRect(label.rect) && place != label.node->getRect()) {
            label.node->invalidate();
            label.node->setRect(place);
            label.node->invalidate();
        }
    }
    // A move alone isn't reported; a change of visibility is.
    if (label.node->getVisible() == label.isShown)
        return false;
    label.node->setVisible(label.isShown);
    label.node->invalidate();
    return true;
}

/// Where they don't lie on a bar, there may be markers behind them.
void colorLabelsOfBars(CqChart& chart, CqBarChartDataView& view, const CqLineLabelGrounds& grounds)
{
    for (CqChartLabel* const label : view.getLabels())
        if (view.isBesideBar(*label)) {
            const CqRect place = view.translateRectToParent(label->getRect(), &chart);
            const CqColor text = label->getDefaultColor();
            label->setGround(
                grounds.obtainBehind(place, text, view.getBarChartProperty()->getBarBackgroundColor()), text);
        }
}

void color(CqChart& chart, const Data& data, const std::vector<Label>& labels, const CqLineMarkers& markers)
{
    if (data.lines.empty())
        return;
    const CqLineLabelGrounds grounds(chart, data.lines, data.bars, markers);
    for (CqBarChartDataView* const bars : data.bars)
        colorLabelsOfBars(chart, *bars, grounds);
    CqLines& last = *data.lines.back(); // which paints the markers of all
    std::vector<CqRect> pages;
    for (const Label& label : labels) {
        // The node is asked, not `isShown`: `cqColorLineLabels` builds its list afresh, and
        // nothing has been placed in it.
        if (!label.marker.point || !label.node->getVisible())
            continue;
        const CqLineLabelGround ground = grounds.obtain(label.rect, label.marker);
        label.node->setGround(ground.color, label.marker.point->getColor());
        label.node->setHasColorOfSeries(true);
        if (ground.needsPage)
            pages.push_back(chart.translateRectToChild(cqDigitsOf(label.rect), &last));
    }
    // This is called without any places as well, so that those of the last time are dropped.
    last.setPlacesOfPage(std::move(pages));
}

} // namespace

bool cqPlaceLineLabels(CqChart& chart, const std::vector<CqAxisChartDataView*>& views,
                       const std::vector<CqObject*>& axisTitles)
{
    const Data data = obtainShownData(views);
    const std::vector<CqLabelledLine> lines = obtainLines(chart, data);
    std::vector<Label> labels = obtainLabels(chart, data, lines);
    // Nothing will be coloured then, so the places of the page are cleared here.
    if (labels.empty()) {
        for (CqLines* const shown : data.lines)
            shown->setPlacesOfPage({});
        return false;
    }
    const CqLineMarkers markers = obtainMarkers(lines);
    const CqLineReach barEnds = obtainBarEnds(chart, data.bars);
    // It keeps references to the lines, markers and ends of bars, as do its copies, so these have
    // to outlive all passes.
    const CqLineLabelPlaces places(lines, markers, barEnds, obtainWords(chart, axisTitles));
    if (lines.size() > 1)
        placeWithHighest(labels, places);
    else
        place(labels, places);
    // The highlighted ones come last, since they may hide what both passes before have shown.
    placeLeftOver(labels, places);
    placeHighlighted(labels, places);
    bool isChanged = false;
    // `|=` calls `show` for each label, where `||` would stop at the first change.
    for (const Label& label : labels)
        isChanged |= show(label);
    // This has to follow `show`, because it goes by the visibility of the nodes.
    color(chart, data, labels, markers);
    return isChanged;
}

void cqColorLineLabels(CqChart& chart, const std::vector<CqAxisChartDataView*>& views)
{
    const Data data = obtainShownData(views);
    const std::vector<CqLabelledLine> lines = obtainLines(chart, data);
    // The rectangles come from the nodes, where the last placing left them; nothing moves here.
    color(chart, data, obtainLabels(chart, data, lines), obtainMarkers(lines));
}
