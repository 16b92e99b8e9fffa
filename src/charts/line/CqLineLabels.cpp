#include "charts/line/CqLineLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "scene/CqGround.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

namespace
{

// Pixels.
constexpr int toleratedOverlap = 2; // digits are lower than their line
constexpr int gapBeside = 1;        // at one height: 14 and 15 would read as 1415
constexpr int cellWidth = 256, cellHeight = 16;

struct Label
{
    CqLabel* node;
    CqRect rect;                  ///< in the chart's coordinates
    CqLinePoint* point = nullptr; ///< null: of a bar
    int category = 0;             ///< where that lies
    bool isHighlighted = false;
    bool isShown = true;
};

/// What lies in a chart, by its place there: with thousands, most is out of the question.
template<class Entry>
class Cells
{
public:
    void add(CqRect rect, const Entry& entry)
    {
        anyCell(rect, [&](std::pair<int, int> cell) {
            m_entries[cell].push_back(entry);
            return false;
        });
    }
    /// Of those near `rect`, the last ones first. May ask for one more than once.
    template<class Test>
    bool anyOf(CqRect rect, Test test) const
    {
        return anyCell(rect, [&](std::pair<int, int> cell) {
            const auto found = m_entries.find(cell);
            return found != m_entries.end()
                && std::any_of(found->second.rbegin(), found->second.rend(), test);
        });
    }

private:
    template<class Test>
    static bool anyCell(CqRect rect, Test test)
    {
        for (int row = rect.y / cellHeight; row <= cqMaxY(rect) / cellHeight; ++row)
            for (int column = rect.x / cellWidth; column <= cqMaxX(rect) / cellWidth; ++column)
                if (test({row, column}))
                    return true;
        return false;
    }

    std::map<std::pair<int, int>, std::vector<Entry>> m_entries;
};

struct Marker
{
    CqRect rect; ///< in the chart's coordinates
    CqColor color;
};

/// Null: none.
CqLines* obtainShownLines(CqAxisChartDataView* view)
{
    auto* const lines = dynamic_cast<CqLineChartDataView*>(view);
    return lines && lines->getVisible() && lines->getLines()->getVisible() ? lines->getLines() : nullptr;
}

void addLabelsOfBars(CqObject& chart, CqBarChartDataView& view, std::vector<Label>& labels)
{
    for (CqChartLabel* const label : view.getLabels())
        labels.push_back({label, view.translateRectToParent(label->getRect(), &chart)});
}

void addLabelsOfLines(CqObject& chart, CqLines& lines, std::vector<Label>& labels)
{
    for (std::size_t i = 0; i < lines.getNumberOfLineSegments(); ++i) {
        CqLineSegment* const line = lines.getLineSegmentAtIndex(i);
        if (!line->getVisible())
            continue;
        const CqPoint corner = line->translatePointToParent({}, &chart);
        for (CqLinePoint* const point : line->getPoints()) {
            const bool isHighlighted = point->getHighlighted();
            if (!(point->getShowLabel() || isHighlighted) || !point->getVisible() || !point->getIsValid())
                continue;
            CqLabel* const label = point->getLabel();
            const CqRect place = point->getRect();
            labels.push_back({label, cqOffsetRect(label->getRect(), corner.x + place.x, corner.y + place.y),
                              point, point->getCenter().x, isHighlighted});
        }
    }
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
    const auto category = static_cast<std::size_t>(std::max(label.point->getUUID(), 0LL));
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
                     const Cells<Marker>& markers, const Label& label)
{
    // A line is about twice as high as its digits: what touches only its edge is no ground.
    const CqRect digits = cqInsetRect(label.rect, toleratedOverlap, label.rect.height / 4);
    // Areas may have their peak right there, and not be as high on either side.
    const int peak = label.point->translatePointToParent({label.point->getRect().width / 2, 0}, &chart).x;
    const int places[] = {digits.x, cqMidX(digits), cqMaxX(digits), peak};
    std::vector<CqColor> grounds(std::size(places));
    for (CqAxisChartDataView* const view : views)
        if (CqLines* const lines = obtainShownLines(view))
            for (std::size_t i = 0; i < grounds.size(); ++i)
                grounds[i] = lines->obtainColorAt(
                    chart.translatePointToChild({places[i], cqMidY(digits)}, lines), grounds[i]);
    addGroundsOfBars(chart, views, label, digits, grounds);
    markers.anyOf(digits, [&grounds, &label](const Marker& marker) {
        if (isGround(marker.rect, label.rect))
            grounds.push_back(marker.color);
        return false;
    });
    const bool isOne = std::ranges::count(grounds, grounds.front()) == std::ssize(grounds);
    return isOne ? grounds.front() : strictestGround(label.point->getColor(), cqGroundOf(&chart), grounds);
}

/// Those that found a place.
class Places
{
public:
    bool take(CqRect rect)
    {
        if (cqIsEmptyRect(rect) || isTaken(rect))
            return false;
        m_taken.add(rect, rect);
        return true;
    }
    bool isTaken(CqRect rect) const
    {
        // Mostly one of the last ones is in the way.
        return m_taken.anyOf(cqInflateRect(rect, gapBeside, gapBeside),
                             [rect](CqRect other) { return doMeet(rect, other); });
    }

private:
    static bool doMeet(CqRect rect, CqRect other)
    {
        return cqIntersectsRect(rect, cqInsetRect(other, toleratedOverlap, toleratedOverlap))
            || cqIntersectsRect(rect, cqInsetRect(other, -gapBeside, other.height / 3));
    }

    Cells<CqRect> m_taken;
};

/// Those of bars first, then category by category.
std::vector<Label> obtainLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    std::vector<Label> labels;
    for (CqAxisChartDataView* const view : views)
        if (auto* const bars = dynamic_cast<CqBarChartDataView*>(view); bars && bars->getVisible())
            addLabelsOfBars(chart, *bars, labels);
    const auto ofBars = static_cast<std::ptrdiff_t>(labels.size());
    for (CqAxisChartDataView* const view : views)
        if (CqLines* const lines = obtainShownLines(view))
            addLabelsOfLines(chart, *lines, labels);
    std::stable_sort(labels.begin() + ofBars, labels.end(),
                     [](const Label& a, const Label& b) { return a.category < b.category; });
    return labels;
}

Cells<Marker> obtainMarkers(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    Cells<Marker> markers;
    for (CqAxisChartDataView* const view : views) {
        CqLines* const lines = obtainShownLines(view);
        for (std::size_t i = 0; lines && i < lines->getNumberOfLineSegments(); ++i) {
            CqLineSegment* const line = lines->getLineSegmentAtIndex(i);
            const CqPoint corner = line->translatePointToParent({}, &chart);
            for (CqLinePoint* const point : line->getPoints()) {
                if (point->getAutoHideMarker() || !point->getVisible() || !point->getIsValid())
                    continue;
                const CqRect place = cqOffsetRect(point->getRect(), corner.x, corner.y);
                markers.add(place, {place, point->getColor()});
            }
        }
    }
    return markers;
}

void color(CqObject& chart, const std::vector<CqAxisChartDataView*>& views, const std::vector<Label>& labels)
{
    const Cells<Marker> markers = obtainMarkers(chart, views);
    for (const Label& label : labels)
        if (label.point && label.node->getVisible())
            label.node->setGround(obtainGround(chart, views, markers, label), label.point->getColor());
}

} // namespace

bool cqPlaceLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    std::vector<Label> labels = obtainLabels(chart, views);
    Places places;
    for (Label& label : labels) {
        const bool isWanted = !label.point || label.point->getShowLabel(); // also without a highlight
        label.isShown = (isWanted && places.take(label.rect)) || !label.point;
    }
    Places highlights;
    for (const bool isShown : {true, false}) // where highlighted ones meet, the one that shows anyway stays
        for (Label& label : labels)
            if (label.isHighlighted && label.isShown == isShown)
                label.isShown = highlights.take(label.rect);

    bool isChanged = false;
    for (const Label& label : labels) {
        const bool isShown = label.isShown && (label.isHighlighted || !highlights.isTaken(label.rect));
        if (label.node->getVisible() == isShown)
            continue;
        label.node->setVisible(isShown);
        label.node->invalidate();
        isChanged = true;
    }
    color(chart, views, labels);
    return isChanged;
}

void cqColorLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    color(chart, views, obtainLabels(chart, views));
}
