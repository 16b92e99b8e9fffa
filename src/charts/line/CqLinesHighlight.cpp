#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <iterator>

namespace
{

constexpr int bandWidth = 10;       // pixels
constexpr int gapBetweenTotals = 4; // pixels, between the rows of two data views

bool isSeen(CqLinePoint* point)
{
    return point && point->getVisible() && point->getIsValid();
}

} // namespace

std::vector<CqLinePoint*> CqLines::obtainHighlightedPoints() const
{
    std::vector<CqLinePoint*> points;
    for (const CqAlive<CqLinePoint>& point : m_highlightedPoints)
        if (point)
            points.push_back(point.get());
    return points;
}

// The pointer.

std::vector<CqLinePoint*> CqLines::updateHighlights(CqEvent event, CqHintInfo& hint, CqAxisChartType)
{
    const long long before = m_highlightPointUUID;
    const CqPoint point = translatePoint(event.getMousePoint(), getParent(), this);
    if (m_parentChart && isOver(point))
        highlightCategory(m_parentChart->obtainCategoryAt(event, getParent()));
    else
        highlightNearestPoints(point);
    _updateReferenceLine();
    _updateHint(hint, &point);
    const std::vector<CqLinePoint*> points = obtainHighlightedPoints();
    if (m_parentChart && !points.empty() && m_highlightPointUUID != before) {
        CqChartDataPath* const path = points.front()->createDataPath();
        static_cast<CqAxisChartDataPath*>(path)->m_isPoint = false; // it stands for all of the category
        m_parentChart->addDataPath(path);
    }
    return points;
}

void CqLines::highlightNearestPoints(CqPoint point)
{
    if (!isOver(point)) {
        clearHighlights();
        return;
    }
    const auto found = findCategory(point);
    highlightCategory(found ? std::optional(found->category) : std::nullopt);
}

void CqLines::highlightCategory(std::optional<std::size_t> category)
{
    const long long uuid = category ? static_cast<long long>(*category) : -1;
    if (uuid != m_highlightPointUUID)
        highlightWithHighlightPointUUID(uuid);
}

bool CqLines::isOver(CqPoint point)
{
    return m_showMarkers && ptInRect(point);
}

/// All lines have the same view.
bool CqLines::isInView(const CqLinePoint& point) const
{
    return m_lineSegments.empty() || m_lineSegments.front()->isInView(point);
}

std::optional<CqCategoryAtPoint> CqLines::findCategory(CqPoint point)
{
    std::optional<CqCategoryAtPoint> nearest;
    if (!isOver(point))
        return nearest;
    for (CqLineSegment* segment : m_lineSegments) {
        CqPoint place = translatePointToChild(point, segment);
        if (m_orientation == CqLineOrientation::Horizontal)
            std::swap(place.x, place.y);
        CqCategoryAtPoint found;
        CqLinePoint* const candidate = segment->nearestPointBasedOnXAxis(place, found.distance, found.height);
        if (!isSeen(candidate) || (nearest && !found.isBefore(*nearest)))
            continue;
        found.category = static_cast<std::size_t>(candidate->getUUID());
        nearest = found;
    }
    return nearest;
}

void CqLines::unhighlightPoints()
{
    for (CqLinePoint* point : obtainHighlightedPoints())
        point->setHighlighted(false);
    m_highlightedPoints.clear();
}

void CqLines::highlightWithHighlightPointUUID(long long uuid)
{
    unhighlightPoints();
    m_highlightPointUUID = uuid;
    if (uuid < 0)
        return;
    for (CqLineSegment* segment : m_lineSegments) {
        CqLinePoint* const point = segment->lookUpPoint(uuid);
        if (!isSeen(point))
            continue;
        point->setHighlighted(true);
        m_highlightedPoints.emplace_back(point);
    }
}

bool CqLines::showHighlights(bool show)
{
    const std::vector<CqLinePoint*> points = obtainHighlightedPoints();
    for (CqLinePoint* point : points)
        point->setHighlighted(show);
    return !points.empty();
}

CqHighlightResult CqLines::clearHighlights()
{
    const bool hadBand = m_referenceLineRect != CqRect();
    highlightWithHighlightPointUUID(-1);
    _updateReferenceLine();
    return hadBand ? CqHighlightResult::Cleared : CqHighlightResult::Unchanged;
}

void CqLines::setHighlightedForPoint(CqLinePoint* point, bool highlighted)
{
    if (!point)
        return;
    if (point->getHighlighted() != highlighted)
        point->setHighlighted(highlighted);
    const auto isPoint = [point](const CqAlive<CqLinePoint>& other) { return other.get() == point; };
    if (!point->getHighlighted())
        std::erase_if(m_highlightedPoints, isPoint);
    else if (std::ranges::none_of(m_highlightedPoints, isPoint))
        m_highlightedPoints.emplace_back(point);
}

void CqLines::setHighlightedForSegmentsAtIndex(bool highlighted, std::size_t index)
{
    for (CqLineSegment* segment : m_lineSegments)
        segment->setHighlightPointAtIndex(highlighted, index);
}

// Linked charts.

std::vector<CqLinePoint*> CqLines::obtainPointsOf(std::size_t category) const
{
    std::vector<CqLinePoint*> points;
    for (const CqLineSegment* segment : m_lineSegments)
        if (CqLinePoint* const point = segment->lookUpPoint(static_cast<long long>(category));
            point && point->getIsValid())
            points.push_back(point);
    return points;
}

std::optional<std::size_t> CqLines::findLinkedCategory(const std::string& rawValue,
                                                       std::optional<std::size_t> place) const
{
    if (const auto last = m_categoriesByRawValue.find(rawValue);
        !place && last != m_categoriesByRawValue.end())
        return static_cast<std::size_t>(last->second);
    const std::vector<CqLinePoint*> points = place ? obtainPointsOf(*place) : std::vector<CqLinePoint*>();
    return !points.empty() && isInView(*points.front()) ? place : std::nullopt;
}

std::vector<CqLinePoint*> CqLines::findPoints(CqChartDataPath* path) const
{
    const CqAxisChartDataPath* const element = CqAxisChartDataPath::findElement(path);
    std::optional<std::size_t> category;
    if (m_parentChart)
        category = m_parentChart->obtainLinkedCategory(path);
    else if (element)
        category = findLinkedCategory(element->m_rawValue, {});
    return category ? obtainPointsOf(*category) : std::vector<CqLinePoint*>();
}

std::vector<CqLinePoint*> CqLines::updateHighlights(CqChartDataPath* path, CqHintInfo& hint, CqAxisChartType)
{
    const std::vector<CqLinePoint*> points = findPoints(path);
    if (points == obtainHighlightedPoints())
        return points;
    clearHighlights();
    if (points.empty())
        return points;
    m_highlightPointUUID = points.front()->getUUID();
    for (CqLinePoint* point : points) {
        point->setHighlighted(true);
        m_highlightedPoints.emplace_back(point);
    }
    _updateHint(hint);
    _updateReferenceLine();
    return points;
}

// What shows the highlight.

void CqLines::_updateReferenceLine()
{
    const std::vector<CqLinePoint*> points = obtainHighlightedPoints();
    CqRect band;
    if (!points.empty() && isInView(*points.front())) {
        band = {points.front()->getCenter().x - bandWidth / 2, m_paintRect.y, bandWidth, m_paintRect.height};
        if (m_orientation == CqLineOrientation::Horizontal)
            band = {band.y, band.x, band.height, band.width};
    }
    if (band == m_referenceLineRect)
        return;
    addDirtyRect(m_referenceLineRect);
    addDirtyRect(band);
    m_referenceLineRect = band;
}

void CqLines::_updateHint(CqHintInfo& hint, const CqPoint* pointer)
{
    const std::vector<CqLinePoint*> points = obtainHighlightedPoints();
    if (points.empty())
        return;
    hint.title = points.front()->getColumnLabel();
    if (!hint.rowInfos.empty() && hint.rowInfos.back().category.empty())
        hint.addRow(gapBetweenTotals);
    std::vector<double> amounts;
    std::ranges::transform(points, std::back_inserter(amounts), &CqLinePoint::getValue);
    const bool hasShares = m_showColumnTotal && (m_usePercentStack || cqHaveShares(amounts));
    double total = 0.0;
    for (CqLinePoint* point : points) {
        if (!point->getIsValid())
            continue;
        CqHintRowInfo& row = addHintRow(hint, *point, hasShares);
        row.isSkippable = row.isSkippable && !(pointer && isOnLineOf(*point, *pointer));
        total += point->getValue();
    }
    if (m_showColumnTotal && m_parentChart)
        addTotalRow(hint, total);
}

CqHintRowInfo& CqLines::addHintRow(CqHintInfo& hint, CqLinePoint& point, bool hasShare)
{
    CqHintRowInfo& row = hint.addListedRow(point.getSymbol()->getColor(), m_lineSymbolStyle,
                                           point.getDataLabel(), point.getLabelValue(true, hasShare));
    const CqLineChartProperty* const property =
        m_parentDataView ? m_parentDataView->getLineChartProperty() : nullptr;
    if (const auto color = property ? property->obtainDataLabelColor(point.getValue()) : std::nullopt)
        row.valueProperty.color = *color;
    return row;
}

/// Or on its layer.
bool CqLines::isOnLineOf(CqLinePoint& marker, CqPoint point)
{
    auto* const segment = dynamic_cast<CqLineSegment*>(marker.getParent()); // null: the host's own point
    if (m_useStack)
        return findLayerAt(point) == segment;
    return segment && segment->pointOnLine(translatePointToChild(point, segment));
}

/// In the format of the values above it.
void CqLines::addTotalRow(CqHintInfo& hint, double total)
{
    const bool hasFormat = m_parentDataView && m_parentDataView->getYAxisDataFormat();
    m_parentChart->addTotalRow(hint,
                               hasFormat ? m_parentDataView->formatValue(total)
                                         : m_parentChart->getYAxisDataFormat()->formatNumber(total));
}
