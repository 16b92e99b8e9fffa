/*
 * Finds the bar that the pointer or a linked chart means, marks its band and fills the tooltip of
 * the chart. highlight() and linkedHighLight() both look up a category in m_stackedBars, hand its
 * bar to highlightBar() and build the text with obtainHint(). What is marked is kept as
 * m_highlightRect with m_highlightedCategory, and an empty rect means that nothing is. The
 * category is kept rather than the bar, since a layout may give a bar object to another category.
 * findCategory() leaves that state alone and tells which category a point falls on.
 */
#include "chart/CqChartValueText.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <iterator>
#include <limits>
#include <utility>

namespace
{

/// With as many segments, a tooltip shows only that under the pointer.
constexpr std::size_t manySegments = 10;

bool contains(CqDoubleRect rect, CqDoublePoint point)
{
    // Both edges are moved back by the tolerance, so a point on the start edge is inside and one
    // on the end edge is not. With rects from 0 to 10 and from 10 to 20, the point 10 belongs to
    // the second alone.
    return point.x > rect.x - cqTolerance && point.x < rect.x + rect.width - cqTolerance
        && point.y > rect.y - cqTolerance && point.y < rect.y + rect.height - cqTolerance;
}

/// How far the bar is seen to reach, up or down.
double lengthOf(const CqStackedBar& bar, bool isLying)
{
    std::array<double, 2> lengths{};
    for (const CqStackedBarSegment* segment : bar.getSegments()) {
        const CqDoubleRect rect = segment->getActualRect();
        const double own = isLying ? rect.width : rect.height;
        // The comparison serves as the index: 0 collects zero and positive values, 1 negative
        // ones. Segments of 30 and 20 upward and 40 downward give max(50, 40) = 50 if stacked, and
        // 40 side by side.
        double& length = lengths[segment->getValue() < 0.0];
        length = bar.getIsStacked() ? length + own : std::max(length, own);
    }
    return std::ranges::max(lengths);
}

/// A linked tornado tells of both its sides, whose titles name them.
CqHintInfo join(CqHintInfo told, const CqHintInfo& next)
{
    if (told.rowInfos.empty())
        return next;
    if (next.title != told.title)
        told.addRow(next.title, {}).categoryProperty.font.isBold = true;
    told.rowInfos.insert(told.rowInfos.end(), next.rowInfos.begin(), next.rowInfos.end());
    return told;
}

} // namespace

// The pointer.

CqDoubleRect CqBarChartDataView::obtainBand(const CqStackedBar& bar)
{
    CqDoubleRect rect = bar.getActualRect();
    double& start = m_isYAxisHorizontal ? rect.y : rect.x;
    double& thickness = m_isYAxisHorizontal ? rect.height : rect.width;
    // On a category axis the band takes the whole spacing, with the bar in its middle: a bar 12
    // thick at 104 with a spacing of 20 gives a band from 100 to 120. Below one pixel it becomes
    // one thick and starts on a whole pixel.
    const double room = isOnScale() ? m_barWidth : m_xAxis->obtainCurrentValueSpacing();
    if (room < 1.0) {
        start = std::floor(start);
        thickness = 1.0;
    } else if (!isOnScale()) {
        start -= (room - thickness) * 0.5;
        thickness = room;
    }
    return rect;
}

CqDoubleRect CqBarChartDataView::obtainRoom(const CqStackedBar& bar)
{
    const CqDoubleRect band = obtainBand(bar);
    if (!isOnScale())
        return band;
    // With its half of the gaps: the tooltip would go in them, which nobody sees.
    const double thickness = m_isYAxisHorizontal ? band.height : band.width;
    // Undoes the gap that layoutContinuousBars() took from the bar. If gapShare were 0.2, a bar 8
    // thick would have had 8 / 0.8 = 10, so 1 is given back on either side; widestGap bounds it as
    // it does there.
    const double half = std::min(widestGap, thickness / (1.0 - gapShare) - thickness) * 0.5;
    return cqInflateDoubleRect(band, m_isYAxisHorizontal ? 0.0 : half, m_isYAxisHorizontal ? half : 0.0);
}

bool CqBarChartDataView::isOnScale() const
{
    return !m_xAxisCacheData || m_xAxisCacheData->m_isContinuousAxis;
}

bool CqBarChartDataView::isInView(const CqStackedBar& bar)
{
    if (!m_xAxis->isScrollable())
        return true;
    const CqDoubleRect rect = bar.getActualRect();
    const CqRect view = getBoundingRect();
    return m_isYAxisHorizontal ? rect.y < cqMaxY(view) && rect.y + rect.height > view.y
                               : rect.x < cqMaxX(view) && rect.x + rect.width > view.x;
}

std::optional<CqCategoryAtPoint> CqBarChartDataView::findCategory(CqPoint point)
{
    if (!m_xAxis || !cqPointInRect(point, getBoundingRect()))
        return {};
    const auto describe = [this](std::size_t category, const CqStackedBar& bar) {
        // Without a bar, any line goes before it.
        const int distance = bar.getSegments().empty() ? INT_MAX : CqCategoryAtPoint::under;
        return CqCategoryAtPoint{category, distance, lengthOf(bar, m_isYAxisHorizontal)};
    };
    std::optional<CqCategoryAtPoint> best;
    bool isShared = false;
    double shortest = std::numeric_limits<double>::max();
    for (const auto& [category, bar] : m_stackedBars) {
        // Where rooms adjoin within a pixel, it belongs to the one that has its middle.
        if (!contains(obtainRoom(*bar), {point.x + 0.5, point.y + 0.5})) {
            // Rooms that hold the same point follow one another in the map, so the first miss
            // after a hit ends the search.
            if (best)
                break;
            continue;
        }
        const CqCategoryAtPoint found = describe(category, *bar);
        // Has to be read before best is replaced: a second hit means that several bars share this
        // pixel.
        isShared = best.has_value();
        shortest = std::min(shortest, found.height);
        if (!best || found.isBefore(*best))
            best = found;
    }
    // Of a bar beyond the edge, only its room may be in view: the pointer goes on to the next bar.
    if (const auto hit = best ? m_stackedBars.find(best->category) : m_stackedBars.end();
        hit != m_stackedBars.end() && !isInView(*hit->second)) {
        // The next bar is tried before the previous one. The first bar has none before it and
        // stands in for that itself, which isInView() then turns down.
        for (const auto next : {std::next(hit), hit == m_stackedBars.begin() ? hit : std::prev(hit)})
            if (next != m_stackedBars.end() && isInView(*next->second))
                return describe(next->first, *next->second);
        return {};
    }
    // A line may have its peak among bars that look all the same.
    if (isShared && best->distance == CqCategoryAtPoint::under) {
        best->distance = 0;
        // What remains is how far the bar reaches beyond the shortest one in the pixel: with bars
        // of 50, 52 and 80, a best of 80 is told as 30.
        best->height -= shortest;
    }
    return best;
}

CqHighlightResult CqBarChartDataView::highlight(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    std::optional<std::size_t> category;
    if (m_xAxis && cqPointInRect(point, getBoundingRect()))
        category = m_xyAxisChart->obtainCategoryAt(event, this);
    const auto hit = category ? m_stackedBars.find(*category) : m_stackedBars.end();
    if (hit == m_stackedBars.end())
        return clearHighlights();

    CqStackedBar& bar = *hit->second;
    // The data path is added just when another bar is marked, but the hint is set each time, as
    // the pointer may have moved to another segment of the same bar.
    if (highlightBar(bar)) {
        auto* const path = new CqAxisChartDataPath;
        path->m_value = bar.getTotalValue();
        path->m_indexPath = bar.getDimensionPath();
        path->m_rawValue = bar.getDimensionValuePtr();
        m_xyAxisChart->addDataPath(path);
    }
    m_xyAxisChart->setHintContent(obtainHint(bar, &point));
    return CqHighlightResult::Highlighted;
}

CqHintInfo CqBarChartDataView::obtainHint(CqStackedBar& bar, const CqPoint* point)
{
    CqHintInfo hint = bar.getHintInfo();
    const std::vector<CqStackedBarSegment*>& segments = bar.getSegments();
    const bool hasShares = (bar.getIsStacked() || hasGroupData()) && bar.hasShares();
    const auto complete = [&](CqHintRowInfo& row, const CqStackedBarSegment& segment) {
        row.symbolColor = const_cast<CqStackedBarSegment&>(segment).getColor();
        if (hasShares)
            row.value += " (" + cqPercentageText(segment.getPercentage(), 2, m_yAxisDataFormat) + ")";
    };

    const auto hovered = static_cast<std::size_t>(std::max(bar.getHighlightedSegmentIndex(), 0));
    if (segments.size() >= manySegments && bar.getHighlightedSegmentIndex() >= 0
        && hovered < std::min(segments.size(), hint.rowInfos.size())) {
        CqHintRowInfo row = hint.rowInfos[hovered];
        complete(row, *segments[hovered]);
        row.isSkippable = false;
        hint.rowInfos = {row};
        return hint;
    }

    if (!m_highlightHoveredHintRow)
        hint.highlightedRow = -1;
    // Row i tells of segment i; rows beyond the segments stay as they are.
    const std::size_t rowCount = std::min(segments.size(), hint.rowInfos.size());
    for (std::size_t i = 0; i < rowCount; ++i)
        complete(hint.rowInfos[i], *segments[i]);
    const int pointed =
        point && m_highlightHoveredHintRow ? bar.findSegment(translatePointToChild(*point, &bar)) : -1;
    if (pointed >= 0 && static_cast<std::size_t>(pointed) < rowCount)
        hint.highlightedRow = pointed;
    return hint;
}

void CqBarChartDataView::styleHint(CqHintInfo& hint)
{
    CqStackedBar* const bar = findHighlightedBar();
    if (!bar)
        return;
    // A fresh hint shows the defaults. What differs from them counts as set already and stays; the
    // rest is taken from the bar.
    const CqHintInfo usual(true);
    const CqHintInfo& own = bar->getHintInfo();
    if (hint.titleSpacing == usual.titleSpacing)
        hint.titleSpacing = own.titleSpacing;
    if (hint.footerProperty.textAlign == usual.footerProperty.textAlign)
        hint.footerProperty.textAlign = own.footerProperty.textAlign;
}

std::optional<std::size_t> CqBarChartDataView::findLinkedCategory(const std::string& rawValue,
                                                                  std::optional<std::size_t> place)
{
    // Goes from the last category back, so of several bars in view with the same value the last
    // one is found.
    const auto found = std::find_if(m_stackedBars.rbegin(), m_stackedBars.rend(), [&](const auto& entry) {
        const CqStackedBar& bar = *entry.second;
        if (rawValue != bar.getDimensionValuePtr() || !isInView(bar))
            return false;
        const CqIndexPath path = bar.getDimensionPath(); // a total has none
        // Without a place, path.back() is compared with itself, so any path that isn't empty will
        // do.
        return !path.empty() && path.back() == place.value_or(path.back());
    });
    return found == m_stackedBars.rend() ? std::nullopt : std::optional(found->first);
}

CqHighlightResult CqBarChartDataView::linkedHighLight(CqChartDataPath* path)
{
    const auto category = m_xAxis ? m_xyAxisChart->obtainLinkedCategory(path) : std::nullopt;
    const auto found = category ? m_stackedBars.find(*category) : m_stackedBars.end();
    if (found == m_stackedBars.end())
        return clearHighlights();

    // Stops before join(), which would otherwise append the rows of the same bar once more.
    if (!highlightBar(*found->second))
        return CqHighlightResult::Unchanged;
    m_xyAxisChart->setHintContent(join(m_xyAxisChart->getHintInfo(), obtainHint(*found->second, nullptr)));
    return CqHighlightResult::Highlighted;
}

CqHighlightResult CqBarChartDataView::clearHighlights()
{
    if (m_highlightRect == CqDoubleRect())
        return CqHighlightResult::Unchanged;
    moveHighlight({});
    return CqHighlightResult::Cleared;
}

CqStackedBar* CqBarChartDataView::findHighlightedBar()
{
    const auto bar =
        m_highlightRect == CqDoubleRect() ? m_stackedBars.end() : m_stackedBars.find(m_highlightedCategory);
    return bar == m_stackedBars.end() || !isInView(*bar->second) ? nullptr : bar->second;
}

CqObject* CqBarChartDataView::obtainHighlightedNode()
{
    return findHighlightedBar();
}

bool CqBarChartDataView::highlightBar(const CqStackedBar& bar)
{
    const CqDoubleRect rect = obtainBand(bar);
    // The rect alone can't tell two bars apart: at less than a pixel each, bars at 100.2 and 100.6
    // both get a band at 100, one thick. findHighlightedBar() looks the bar up by this index.
    const std::size_t former = std::exchange(m_highlightedCategory, bar.getBarIndex());
    if (rect == m_highlightRect && former == m_highlightedCategory)
        return false;
    moveHighlight(rect);
    return true;
}

/// The band lies in its own layer: the bars don't change.
void CqBarChartDataView::moveHighlight(CqDoubleRect rect)
{
    for (const CqDoubleRect band : {std::exchange(m_highlightRect, rect), rect}) {
        // Rounding position and size apart could lose the last pixel: a band at 10.6 of width 5.9
        // ends at 16.5, but 10 + 6 stops at 16. One more pixel covers it.
        const CqRect pixels{cqFloorToInt(band.x), cqFloorToInt(band.y), cqCeilToInt(band.width) + 1,
                            cqCeilToInt(band.height) + 1};
        if (m_highlightLayer && band != CqDoubleRect())
            m_highlightLayer->addDirtyRect(translateRect(pixels, this, m_highlightLayer));
    }
}
