/*
 * Keeps the bubbles in painting order, decides which figures can be read, paints through a pixel
 * cache when there are many, and finds and highlights the bubble under the pointer. `m_points`
 * repeats the order of the children, so adding, sorting and clearing must change both. Layout
 * settles the figures first and then empties the cache; later changes reach the cache as dirty
 * rectangles. Figures and pointer searches go from the last bubble, which lies on top, back to the
 * first.
 */
#include "charts/scatter/CqScatterPlotArea.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqCells.h"
#include "charts/axis/CqXYAxisChart.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqHintInfo.h"
#include "render/CqDigits.h"
#include "render/CqPaintConfig.h"
#include "render/CqPixelCache.h"
#include "scene/CqParts.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <ranges>

namespace
{

// From this number on, painting goes through the pixel cache; 499 bubbles are still painted
// directly.
constexpr std::size_t manyPoints = 500;

constexpr int gapOfFigures = 5; // pixels between two beside each other: 5 and 346 would read as 5 346

void showHighlight(CqScatterPoint& point, bool isHighlighted)
{
    point.getSymbol()->setShowBorder(isHighlighted);
    // The node is marked, not just its symbol: a small bubble paints its ring itself, outside its
    // square.
    point.invalidate();
}

/// The bubble whose middle is nearest to a point; of several, the first one.
struct Nearest
{
    void compare(CqScatterPoint* other, double otherDistance)
    {
        // A tie keeps the earlier candidate, which is the upper one when the walk starts at the
        // top.
        if (otherDistance < distance)
            *this = {other, otherDistance};
    }

    CqScatterPoint* point = nullptr;
    double distance = std::numeric_limits<double>::infinity();
};

/// Of the figure, in the coordinates of the area.
CqRect digitsOf(CqScatterPoint& point)
{
    const CqRect bubble = point.getRect();
    return cqDigitsOf(cqOffsetRect(point.getLabel()->getRect(), bubble.x, bubble.y));
}

/// Whether `digits` can't be read below the bubble, or its own figure would seem to go on in them.
bool disturbs(CqScatterPoint& point, CqRect digits)
{
    // A fully transparent bubble is never in the way, not even with its own figure.
    if (point.getColor().A <= 0.0)
        return false;
    const CqRect own = digitsOf(point);
    // A figure that spans 10 to 30 counts as 5 to 35, so digits that start at 33 in the same row
    // clash with it. A figure that was dropped has an empty rectangle and disturbs nothing.
    return point.liesOver(digits)
        || (!cqIsEmptyRect(own) && cqIntersectsRect(cqInflateRect(own, gapOfFigures, 0), digits));
}

/// Not-a-number goes last.
bool isLarger(double a, double b)
{
    // Two not-a-numbers count as equal. That keeps this a strict weak order, which `stable_sort`
    // needs; with a plain `>`, not-a-number would be equivalent to every number.
    return a > b || (std::isnan(b) && !std::isnan(a));
}

} // namespace

CqScatterPlotArea::CqScatterPlotArea() : m_pixels(std::make_unique<CqPixelCache>())
{
    parts().pool(m_points);
}

// Defined here, where `CqPixelCache` is complete, as the unique pointer needs it to delete the
// cache.
CqScatterPlotArea::~CqScatterPlotArea() = default;

std::string CqScatterPlotArea::customSerializeTypeID()
{
    return "CqScatterPlotArea";
}

bool CqScatterPlotArea::customDeserialize()
{
    return CqObject::customDeserialize();
}

// Painting.

/// Whoever places or removes bubbles asks for a layout.
void CqScatterPlotArea::customLayout()
{
    if (std::ranges::any_of(m_points, &CqScatterPoint::getShowLabel))
        layoutFigures();
    // Places and figures may have changed, so no pixels from before this layout can be used again.
    m_pixels->clear();
}

/// A figure shows whole or not at all: neither where a bubble in front lies over it, nor where its own one is cut.
void CqScatterPlotArea::layoutFigures()
{
    CqCells<CqScatterPoint*, 32, 32> inFront;
    // From the top down, `inFront` holds just the visible bubbles above the current one, and their
    // figures are already decided. In the other order, a figure could give way to one that is
    // itself dropped later.
    for (CqScatterPoint* point : std::views::reverse(m_points)) {
        if (!point->getVisible())
            continue;
        point->layout(); // measures the text
        const CqRect digits = digitsOf(*point);
        const auto isInTheWay = [digits](CqScatterPoint* other) { return disturbs(*other, digits); };
        // The search is as much wider as the gap in `disturbs`; otherwise a neighbour that ends 3
        // pixels beside the digits might not be looked up.
        if (!cqIsEmptyRect(digits)
            && (!cqContainsRect(point->obtainSeenRect(), digits)
                || inFront.anyOf(cqInflateRect(digits, gapOfFigures, 0), isInTheWay)))
            point->getLabel()->setRect({});
        // Added after its own test, or the bubble would be in its own way. Those without a figure
        // go in too, since their discs can still cover others.
        inFront.add(point->obtainSeenRect(), point);
    }
}

void CqScatterPlotArea::addDirtyRect(CqRect rect)
{
    // Without this, painting from the cache would go on showing the old pixels in this rectangle.
    m_pixels->addChange(rect);
    CqObject::addDirtyRect(rect);
}

void CqScatterPlotArea::paint(CqPaintConfig* config, CqRect dirty)
{
    // Only windows show the marks of the pointer.
    CqScatterPoint* const highlighted = config->isForWindow() ? nullptr : m_highlightedPoint.get();
    // Only the border goes off and on again; `m_highlightedPoint` stays set, so the pointer's
    // state outlasts the painting.
    if (highlighted)
        showHighlight(*highlighted, false);
    paintPoints(config, dirty);
    if (highlighted)
        showHighlight(*highlighted, true);
}

void CqScatterPlotArea::paintPoints(CqPaintConfig* config, CqRect dirty)
{
    if (m_points.size() < manyPoints || isUpdating())
        return CqObject::paint(config, dirty);
    // The callback paints with `CqObject::paint`, as this class's own `paint` would lead back
    // here. The cached area is the whole reach, so that bubbles over the edges are not cut.
    m_pixels->show(config, *this, obtainReach(), dirty,
                   [this, config](CqRect part) { CqObject::paint(config, part); });
}

std::vector<CqScatterPoint*> CqScatterPlotArea::listPointsOverEdges()
{
    const CqRect inside = getBoundingRect();
    std::vector<CqScatterPoint*> points;
    std::ranges::copy_if(m_points, std::back_inserter(points), [inside](CqScatterPoint* point) {
        return point->getVisible() && !cqContainsRect(inside, point->getRect());
    });
    return points;
}

CqRect CqScatterPlotArea::obtainReach()
{
    return cqIsEmptyRect(m_reach) ? getBoundingRect() : m_reach;
}

bool CqScatterPlotArea::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(obtainReach(), rect);
}

bool CqScatterPlotArea::ptInRect(CqPoint point)
{
    return getVisible() && cqPointInRect(point, obtainReach());
}

void CqScatterPlotArea::preparePress(CqEvent event)
{
    const auto* const view = dynamic_cast<CqAxisChartDataView*>(getParent());
    CqXYAxisChart* const chart = view ? view->getXYAxisChart() : nullptr;
    // Without a chart there is no data user to ask for a menu. Other buttons leave the registered
    // responders as they are.
    if (!chart || !event.containsEventKey(CqEventKey::RightButton))
        return;
    for (CqScatterPoint* point : m_points) // a former press may have left a menu in another one here
        if (point->ptInRect(translatePointToChild(event.getMousePoint(), point)))
            point->registerEventResponder(CqEventResponderType::MouseUp, {CqEventKey::RightButton}, {});
    if (CqScatterPoint* const point = findPoint(event.getMousePoint()))
        point->registerRightClickMenu(chart->getDataUser(), [] { return true; });
}

// The bubbles.

void CqScatterPlotArea::addPoint(CqScatterPoint* point)
{
    // `m_points` gets the bubble only once the node has it as a child. One that is already a child
    // is refused, or it would be listed twice.
    if (!point || isChild(point) || !addChild(point, -1))
        return;
    m_points.push_back(point);
}

CqScatterPoint* CqScatterPlotArea::addPointWithPlotData(CqScatterPlotData data)
{
    auto* const point = new CqScatterPoint(std::move(data));
    addPoint(point);
    return point;
}

void CqScatterPlotArea::clear()
{
    // The highlight goes first, while its bubble still lives and can be marked for painting. The
    // list is emptied before the children are deleted, so it holds no dangling pointers.
    clearHighlight();
    m_points.clear();
    clearChildren();
}

void CqScatterPlotArea::sortPointsBySizeValue()
{
    std::vector<std::pair<double, CqScatterPoint*>> sorted; // many bubbles: their sizes side by side
    for (CqScatterPoint* point : m_points)
        sorted.emplace_back(point->getPlotData().m_sizeValue, point);
    // Sizes 3, not-a-number, 7, 3 become 7, 3, 3, not-a-number. Equal sizes keep their order, so
    // sorting again doesn't swap which one lies on top.
    std::ranges::stable_sort(sorted, isLarger, [](const auto& entry) { return entry.first; });
    // The bubbles must leave the node first, as `addPoint` refuses a present child. They have to
    // stay alive here, because the loop below adds the same pointers again.
    removeChildren();
    m_points.clear();
    for (const auto& [size, point] : sorted)
        addPoint(point);
}

CqScatterPoint* CqScatterPlotArea::getPointAtIndex(std::size_t index) const
{
    return index < m_points.size() ? m_points[index] : nullptr;
}

/// Discs count before what lies beside the pointer, but for a nearer one whose square has it in a corner.
CqScatterPoint* CqScatterPlotArea::findPoint(CqPoint point) const
{
    // `near` takes each bubble that answers the pointer, `covering` just those whose square
    // contains it. The first disc under the pointer ends the search, but a square further up may
    // still win: with the pointer 6 pixels from the middle of a front bubble 10 wide, outside its
    // disc, and 15 from that of a disc 40 wide behind it, the front one is returned. At 4 pixels
    // from the larger one's middle, the larger one is.
    Nearest covering, near;
    for (CqScatterPoint* candidate : std::views::reverse(m_points)) {
        const CqRect place = candidate->getRect();
        if (!candidate->ptInRect({point.x - place.x, point.y - place.y}))
            continue;
        const double distance = std::hypot(point.x - cqMidX(place), point.y - cqMidY(place));
        near.compare(candidate, distance);
        if (!cqPointInRect(point, place))
            continue;
        covering.compare(candidate, distance);
        if (distance <= place.width * 0.5)
            return covering.point;
    }
    return near.point;
}

// The highlight.

void CqScatterPlotArea::highlightPoint(CqHintInfo&, CqEvent event)
{
    CqScatterPoint* const point = findPoint(event.getMousePoint());
    // Also the case of no bubble before and none now. Moving within one bubble repaints nothing.
    if (point == m_highlightedPoint.get())
        return;
    clearHighlight();
    m_highlightedPoint = point;
    if (point)
        showHighlight(*point, true);
}

CqHighlightResult CqScatterPlotArea::clearHighlight()
{
    CqScatterPoint* const former = m_highlightedPoint.get();
    m_highlightedPoint = nullptr;
    if (!former)
        return CqHighlightResult::Unchanged;
    showHighlight(*former, false);
    return CqHighlightResult::Cleared;
}

void CqScatterPlotArea::setUpHintForHighlightPoint(CqHintInfo& hint, CqScatterPoint* point)
{
    if (!point || !point->getPlotData().m_isValid)
        return;
    const CqScatterPlotData& data = point->getPlotData();
    hint.title = data.m_groupValue;
    if (!data.m_subGroupLabel.empty())
        hint.addRow(data.m_subGroupLabel, data.m_subGroupValue);
    // The X row needs a text as well as a caption; the Y and size rows appear with a caption
    // alone.
    if (!data.m_xLabel.empty() && !data.m_xStrValue.empty())
        hint.addRow(data.m_xLabel, data.m_xStrValue);
    if (!data.m_yLabel.empty())
        hint.addRow(data.m_yLabel, data.m_yStrValue);
    if (!data.m_sizeLabel.empty())
        hint.addRow(data.m_sizeLabel, data.m_sizeStrValue);
}
