/*
 * Turns a segment into a CqLineDrawing, and paints its background, markers and labels.
 * obtainDrawing gathers positions, colors and widths into a value that no longer needs the
 * segment's points; drawSegment draws it, and addAreaPath adds its area to a painter's path.
 * CqLines compares such values to see whether its kept pixels still hold.
 */
#include "charts/line/CqLineDrawing.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"

namespace
{

constexpr double areaOpacity = 0.6;
constexpr double selectedLineExtra = 2.0; // pixels

} // namespace

CqColor CqLineSegment::obtainAreaColor()
{
    CqColor color = getColor();
    color.A = areaOpacity;
    return color;
}

void CqLineSegment::drawSegment(CqPaintConfig* config, bool connectGaps, bool drawLine, bool drawArea)
{
    const CqScopedPainter painter(config);
    drawSegment(*painter, connectGaps, drawLine, drawArea);
}

void CqLineSegment::drawSegment(CqPainter& painter, bool connectGaps, bool drawLine, bool drawArea)
{
    obtainDrawing(connectGaps, drawLine, drawArea).draw(painter);
}

void CqLineSegment::addAreaPath(CqPainter& painter)
{
    obtainDrawing(false, false, true).addAreaPath(painter);
}

// A hidden segment gives a drawing without runs rather than none, so that the list in CqLines
// keeps one entry for each line.
CqLineDrawing CqLineSegment::obtainDrawing(bool connectGaps, bool drawLine, bool drawArea)
{
    CqLineDrawing drawing;
    if (!getVisible())
        return drawing;
    drawing.origin = {getRect().x, getRect().y};
    drawing.hasLine = drawLine;
    drawing.hasArea = drawArea;
    drawing.orientation = m_orientation;
    drawing.zero = cqTruncToInt(m_zeroReference);
    drawing.color = getColor();
    drawing.areaOpacity = m_drawWithFullOpacity ? 1.0 : areaOpacity;
    drawing.lineWidth = m_lineWidth + (getSelected() ? selectedLineExtra : 0.0);
    drawing.lineStyle = m_lineStyle;

    bool isBroken = true;
    for (const CqLinePoint* point : m_line) {
        if (!point->getIsValid()) {
            // A gap is just noted here. The next valid point opens the new run, so no run is left
            // empty. Valid, valid, invalid, valid gives runs of 2 and 1 points, or a single one of
            // 3 with connectGaps.
            isBroken |= !connectGaps;
            continue;
        }
        if (std::exchange(isBroken, false))
            drawing.runs.emplace_back();
        drawing.runs.back().push_back(point->getCenter());
    }
    // Thinned run by run, so that points on both sides of a gap are never taken together.
    for (std::vector<CqPoint>& run : drawing.runs)
        run = cqThinnedLine(run);
    drawing.isStick = m_line.size() == 1 && !drawing.runs.empty();
    return drawing;
}

/// The highest point often lies right on the edge: its marker stays whole.
CqRect CqLineSegment::obtainRectWithMarkers()
{
    const int margin = cqCeilToInt(m_pointRadius);
    return cqInflateRect(getBoundingRect(), margin, margin);
}

bool CqLineSegment::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(obtainRectWithMarkers(), rect);
}

void CqLineSegment::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(obtainRectWithMarkers());
    painter->clip();
    paintBackground(*painter);
    paintChildren(config, dirty);
    painter->restoreState();
    // Labels come after the clip is gone, so it doesn't cut them. A CqLines parent paints them
    // itself, once all markers are there; here they would come too early and twice.
    if (!dynamic_cast<CqLines*>(getParent()))
        paintLabels(config, dirty);
}

void CqLineSegment::paintLabels(CqPaintConfig* config, CqRect dirty)
{
    for (CqObject* const child : getChildren()) {
        const CqRect place = child->getRect();
        // Children are asked in their own coordinates: a dirty x of 50 becomes 10 for a child at
        // 40.
        const CqRect inChild = cqOffsetRect(dirty, -place.x, -place.y);
        if (!child->inRect(inChild))
            continue;
        if (auto* const point = dynamic_cast<CqLinePoint*>(child))
            point->paintLabel(config, inChild);
    }
}
