/*
 * Keeps the lines of a data view, hands shared settings on to them, and paints them in layers. The
 * order of m_lineSegments matters throughout: it decides what covers what, which area of a stack
 * shows, and which drawing belongs to which line. New lines wait in that list until `update` sorts
 * them and makes them children. Painting first takes a drawing of each line, then draws these
 * directly or, for many points, through kept pixels; markers and labels follow from the children.
 */
#include "charts/line/CqLines.h"

#include "charts/axis/CqXYAxisChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineDrawing.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "foundation/CqGeometry.h"
#include "render/CqPixelCache.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"

#include <algorithm>

namespace
{

constexpr int edge = 1; // pixels of a line that lie outside of the plot
constexpr std::size_t manyPoints = 1000;

/// Both may be translucent.
CqColor cover(CqColor color, CqColor below)
{
    // What still shines through from below. With an alpha of 0.6 over an opaque color, rest is 0.4
    // and all is 1, so a red of 200 over 100 becomes 160.
    const double rest = below.A * (1.0 - color.A);
    const double all = color.A + rest;
    if (all <= 0.0)
        return {};
    const auto mix = [&](int a, int b) { return cqRoundToInt((a * color.A + b * rest) / all); };
    return {mix(color.R, below.R), mix(color.G, below.G), mix(color.B, below.B), all};
}

} // namespace

// The pixels together with what they were painted from. isStacked belongs to that: the same
// drawings look different once areas clip each other.
struct CqLines::KeptLines
{
    bool isStacked;
    std::vector<CqLineDrawing> drawings;
    CqPixelCache pixels;
};

CqLines::CqLines() : CqHintDelegate(this)
{
    parts().pool(m_lineSegments, "m_lineSegments");
    // So that the chart's own menu can open above the lines.
    registerEventResponder(CqEventResponderType::MouseUp, {CqEventKey::RightButton},
                           [](const CqEvent&) { return true; });
}

/// Lines that were never shown are no children yet.
CqLines::~CqLines()
{
    for (CqLineSegment* segment : m_lineSegments)
        if (!isChild(segment))
            delete segment;
}

// Text.

const CqFields<CqLines>& CqLines::fields()
{
    // One table for both writing and reading, so a member that is added here takes part in both.
    static const CqFields<CqLines> rows{
        {"m_lineSegments", &CqLines::m_lineSegments},
        {"m_drawArea", &CqLines::m_drawArea},
        {"m_drawLine", &CqLines::m_drawLine},
        {"m_showMarkers", &CqLines::m_showMarkers},
        {"m_showColumnTotal", &CqLines::m_showColumnTotal},
        {"m_autoHideMarkers", &CqLines::m_autoHideMarkers},
        {"m_useStack", &CqLines::m_useStack},
        {"m_usePercentStack", &CqLines::m_usePercentStack},
        {"m_valueOption", &CqLines::m_valueOption},
        {"m_highlightPointUUID", &CqLines::m_highlightPointUUID},
    };
    return rows;
}

void CqLines::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLines::customSerializeTypeID()
{
    return "CqLines";
}

bool CqLines::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    // If the object died while the base class was reading, its members must not be touched any
    // more.
    if (hasDiedInRead())
        return false;
    // Unlike &&, this reads the fields even if the base class was incomplete.
    isComplete &= fields().deserialize(*this, *this);
    // The map isn't among the fields, so it is built again from the points that were read.
    m_categoriesByRawValue.clear();
    for (const CqLineSegment* segment : m_lineSegments)
        for (CqLinePoint* point : segment->getPoints())
            updateColRawValueLinePointsMap(point->getColumnRawValuePtr(), point);
    setRequireToVerifyLayout(true);
    return isComplete;
}

// Lines.

CqLineSegment* CqLines::addLineSegment()
{
    // The line is no child yet. Until `update`, m_lineSegments alone holds it, and the destructor
    // deletes it from there.
    auto* const segment = new CqLineSegment;
    segment->setAutoHideMarkers(m_autoHideMarkers);
    segment->setShowMarkers(m_showMarkers);
    segment->setLineStyle(m_lineStyle);
    segment->setMarkerStyle(m_markerStyle);
    segment->setOrientation(m_orientation);
    segment->setDrawLine(m_drawLine);
    segment->setDrawArea(m_drawArea);
    segment->setScrollRect(m_scrollRect); // until the layout
    m_lineSegments.push_back(segment);
    return segment;
}

void CqLines::clear()
{
    m_highlightedPoints.clear();
    m_categoriesByRawValue.clear();
    m_placesOfPage.clear();
    // The list is emptied before the first line retires, so nothing that runs meanwhile finds a
    // retiring line in it. The pointers to highlighted points went before that.
    // m_highlightPointUUID stays, for `update` to use.
    for (CqLineSegment* segment : std::exchange(m_lineSegments, {})) {
        segment->clear();
        CqRetirement::retire(segment);
    }
}

void CqLines::update()
{
    // In a stack the order in which lines were added has a meaning, so it is kept. Otherwise the
    // highest average comes first, and equal ones keep their order.
    if (!m_useStack)
        std::ranges::stable_sort(m_lineSegments, std::greater(), &CqLineSegment::getAverage);
    for (CqLineSegment* segment : m_lineSegments)
        addChild(segment);
    // The id has outlived `clear`; this looks for its points among the new lines.
    highlightWithHighlightPointUUID(m_highlightPointUUID);
    _updateReferenceLine();
    for (CqLineSegment* segment : m_lineSegments)
        segment->updateValueOption();
}

void CqLines::updateColRawValueLinePointsMap(const char* rawValue, CqLinePoint* point)
{
    if (!isInView(*point))
        return;
    // `emplace` leaves an existing entry alone, so the larger id is set afterwards: 3, 7 and 5 for
    // the same text end up as 7. rawValue becomes a std::string and must not be null.
    const auto category = m_categoriesByRawValue.emplace(rawValue, point->getUUID()).first;
    category->second = std::max(category->second, point->getUUID());
}

CqLineSegment* CqLines::getLineSegmentAtIndex(std::size_t index) const
{
    return index < m_lineSegments.size() ? m_lineSegments[index] : nullptr;
}

CqLineSegment* CqLines::findLayerAt(CqPoint point)
{
    const auto layer = std::ranges::find_if(m_lineSegments, [&](CqLineSegment* segment) {
        return segment->hasAreaAt(translatePointToChild(point, segment));
    });
    return layer == m_lineSegments.end() ? nullptr : *layer; // it hides those that come after it
}

CqColor CqLines::obtainColorAt(CqPoint point, CqColor below)
{
    if (!m_drawArea)
        return below;
    if (m_useStack) {
        CqLineSegment* const layer = findLayerAt(point);
        return layer ? cover(layer->obtainAreaColor(), below) : below;
    }
    CqColor color = below;
    // Blends in the order in which paintDrawings draws, so later areas lie on top of earlier ones.
    for (CqLineSegment* segment : m_lineSegments)
        if (segment->hasAreaAt(translatePointToChild(point, segment)))
            color = cover(segment->obtainAreaColor(), color);
    return color;
}

// Settings.

template<class T>
void CqLines::changeForLines(T& setting, T value, void (CqLineSegment::*set)(T))
{
    // An equal value stops here: lines that were set differently on their own keep what they have.
    if (setting == value)
        return;
    setting = value;
    for (CqLineSegment* segment : m_lineSegments)
        (segment->*set)(value);
}

void CqLines::setValueOption(CqAxisChartValueOption option)
{
    changeForLines(m_valueOption, option, &CqLineSegment::setValueOption);
}

void CqLines::setAutoHideMarkers(bool autoHide)
{
    changeForLines(m_autoHideMarkers, autoHide, &CqLineSegment::setAutoHideMarkers);
}

void CqLines::setShowMarkers(bool show)
{
    changeForLines(m_showMarkers, show, &CqLineSegment::setShowMarkers);
}

void CqLines::setLineStyle(CqAxisChartLineStyle style)
{
    changeForLines(m_lineStyle, style, &CqLineSegment::setLineStyle);
}

void CqLines::setMarkerStyle(CqSymbolStyle style)
{
    changeForLines(m_markerStyle, style, &CqLineSegment::setMarkerStyle);
}

void CqLines::setOrientation(CqLineOrientation orientation)
{
    // Asked here as well, because changeForLines doesn't tell whether anything changed, and an
    // equal value shouldn't cause a new layout.
    if (m_orientation == orientation)
        return;
    changeForLines(m_orientation, orientation, &CqLineSegment::setOrientation);
    setRequireToVerifyLayout(true, true);
}

// Layout and painting.

void CqLines::customLayout()
{
    // Replaces the rectangle from addLineSegment, which was still in this node's coordinates, by
    // one in the line's own. Which points count as in view depends on it.
    for (CqLineSegment* segment : m_lineSegments)
        segment->setScrollRect(translateRectToChild(m_scrollRect, segment));
}

CqRect CqLines::customDirtyRect()
{
    return cqInflateRect(getBoundingRect(), roomAround, roomAround);
}

bool CqLines::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(customDirtyRect(), rect);
}

std::vector<CqLineDrawing> CqLines::obtainDrawings()
{
    std::vector<CqLineDrawing> drawings;
    // One drawing for each line, hidden ones included: the painting methods use the same index for
    // both lists.
    for (CqLineSegment* segment : m_lineSegments)
        drawings.push_back(segment->obtainDrawing(false, m_drawLine, m_drawArea));
    return drawings;
}

void CqLines::paint(CqPaintConfig* config, CqRect dirty)
{
    paintLines(config, dirty);
    paintPage(config);
    const std::vector<CqLines*> marked =
        m_parentDataView ? m_parentDataView->obtainLinesToMark(this) : std::vector{this};
    // Two passes, because in a single one the markers of a later node could cover the labels of an
    // earlier one.
    for (CqLines* lines : marked)
        lines->paintMarkers(config, translateRect(dirty, this, lines));
    for (CqLines* lines : marked)
        lines->paintLabels(config, translateRect(dirty, this, lines));
}

void CqLines::paintPage(CqPaintConfig* config)
{
    if (m_placesOfPage.empty())
        return;
    CqScopedPainter painter(config, this);
    for (const CqRect place : m_placesOfPage)
        painter->addRectanglePath(place);
    painter->setColor(cqGroundOf(this));
    painter->fill();
}

void CqLines::paintMarkers(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    // This reaches CqLineSegment::paint, which leaves out the labels under this parent;
    // paintLabels adds them later.
    paintChildren(config, dirty);
}

void CqLines::paintLabels(CqPaintConfig* config, CqRect dirty)
{
    for (CqObject* const child : getChildren())
        if (auto* const line = dynamic_cast<CqLineSegment*>(child); line && line->getVisible())
            line->paintLabels(config, translateRectToChild(dirty, line));
}

void CqLines::paintLines(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    std::vector<CqLineDrawing> drawings = obtainDrawings();
    std::size_t pointCount = 0;
    for (const CqLineSegment* segment : m_lineSegments)
        pointCount += segment->getPoints().size();
    if (pointCount < manyPoints) {
        m_keptLines.reset();
        paintDrawings(config, drawings);
    } else {
        // Any difference in the drawings, such as a moved point or a selected line, discards the
        // pixels. The drawings are moved from here, so the callback below has to use those in
        // m_keptLines.
        if (!m_keptLines || m_keptLines->isStacked != m_useStack || m_keptLines->drawings != drawings)
            m_keptLines.reset(new KeptLines{m_useStack, std::move(drawings), {}});
        m_keptLines->pixels.show(config, *this, cqInflateRect(getContentRect(), edge, edge), dirty,
                                 [this, config](CqRect) { paintDrawings(config, m_keptLines->drawings); });
    }
}

void CqLines::paintDrawings(CqPaintConfig* config, const std::vector<CqLineDrawing>& drawings)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(cqInflateRect(getContentRect(), edge, edge));
    painter->clip();
    if (m_useStack)
        paintStackedLines(config, drawings);
    else
        for (std::size_t i = 0; i < drawings.size(); ++i)
            drawings[i].draw(*CqScopedPainter(config, m_lineSegments[i]));
    painter->restoreState();
}

/// Each area shows only outside of those before it. Clips do that in every format; cairo would
/// write what is erased as pixels.
void CqLines::paintStackedLines(CqPaintConfig* config, const std::vector<CqLineDrawing>& drawings)
{
    CqScopedPainter painter(config, this);
    const CqRect all = cqInflateRect(getContentRect(), edge, edge);
    for (std::size_t i = 0; i < drawings.size(); ++i) {
        painter->saveState();
        // The whole plot and the area go into one path, so that the clip leaves what is outside of
        // the area. The clips add up: after the third line, what remains lies outside of all three
        // areas. Both painters must work on the same current path for this.
        painter->addRectanglePath(all);
        drawings[i].addAreaPath(*CqScopedPainter(config, m_lineSegments[i]));
        painter->clip();
    }
    // Back again: without its own clip, a line sees those of the lines before it.
    for (std::size_t i = drawings.size(); i-- > 0;) {
        // Takes back one saved state for each one above. Of three lines, the last is drawn within
        // the clips of the first two, the second within that of the first, and the first within
        // none of them.
        painter->restoreState();
        drawings[i].draw(*CqScopedPainter(config, m_lineSegments[i]));
    }
}

// Right click.

void CqLines::preparePress(CqEvent event)
{
    if (!m_parentChart || !event.containsEventKey(CqEventKey::RightButton))
        return;
    // Where markers cover each other, it is about the category that the tooltip tells of.
    const auto told = m_parentChart->obtainCategoryAt(event, this);
    // Collected first and asked afterwards, since asking may run code of the host that deletes
    // points, the chart or this node. The last loop therefore uses just local variables and checks
    // each point again before its turn.
    std::vector<CqAlive<CqLinePoint>> asking;
    for (const CqLineSegment* segment : m_lineSegments)
        for (CqLinePoint* point : segment->getPoints()) {
            const CqPoint place = translatePoint(event.getMousePoint(), this, point);
            if (!point->getIsValid() || !point->ptInRect(place))
                continue;
            // Without a told category, all points whose shape is hit ask for a menu. Those hit
            // just in their rectangle, or of another category, get an empty handler instead.
            if (point->ptInShape(place) && (!told || static_cast<std::size_t>(point->getUUID()) == *told))
                asking.push_back(point);
            else // a former press may have left one
                point->registerEventResponder(CqEventResponderType::MouseUp, {CqEventKey::RightButton}, {});
        }
    // The host may delete the chart instead of an answer.
    CqChartDataUser* const user = m_parentChart->getDataUser();
    for (const CqAlive<CqLinePoint>& point : asking)
        if (point)
            point->registerRightClickMenu(user, {});
}
