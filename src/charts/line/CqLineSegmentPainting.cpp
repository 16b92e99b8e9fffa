#include "charts/line/CqLinePath.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"

namespace
{

constexpr double areaOpacity = 0.6;
constexpr double selectedLineExtra = 2.0; // pixels
constexpr double stickWidth = 5.0;        // of an area with one point

std::vector<double> dashesOf(CqAxisChartLineStyle style, double lineWidth)
{
    switch (style) {
    case CqAxisChartLineStyle::Dot:
        return {lineWidth, lineWidth};
    case CqAxisChartLineStyle::Dash:
        return {5.0, 2.0};
    case CqAxisChartLineStyle::None:
        break;
    }
    return {};
}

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
    if (!getVisible() || (!drawLine && !drawArea))
        return;
    const double width = m_lineWidth + (getSelected() ? selectedLineExtra : 0.0);
    painter.setLineWidth(width);
    painter.setLineDash(dashesOf(m_lineStyle, width));
    if (m_line.size() == 1) {
        if (drawArea && isValidAt(0))
            drawStick(painter);
        return;
    }
    forEachRun(connectGaps,
               [&](std::size_t begin, std::size_t end) { drawRun(painter, begin, end, drawLine, drawArea); });
}

/// Calls `visit` with the places of the first point and behind the last one of each unbroken line.
template<class Visit>
void CqLineSegment::forEachRun(bool connectGaps, Visit visit)
{
    for (std::size_t begin = 0; begin < m_line.size();) {
        std::size_t end = begin;
        while (end < m_line.size() && (connectGaps || isValidAt(end)))
            ++end;
        visit(begin, end);
        begin = end + 1;
    }
}

void CqLineSegment::drawStick(CqPainter& painter)
{
    const CqPoint center = m_line.front()->getCenter();
    CqLinePath path(painter, m_orientation);
    path.addPoint(center);
    path.addPoint({center.x, cqTruncToInt(m_zeroReference)});
    painter.setLineWidth(stickWidth);
    painter.setColor(obtainAreaColor());
    painter.stroke();
}

/// Joins the valid ones of these points, and gives the first and the last of them, or null.
CqLineSegment::Ends CqLineSegment::addRun(CqLinePath& path, std::size_t begin, std::size_t end)
{
    Ends ends;
    for (std::size_t i = begin; i < end; ++i) {
        if (!m_line[i]->getIsValid())
            continue;
        ends.second = m_line[i];
        ends.first = ends.first ? ends.first : ends.second;
        path.addPoint(ends.second->getCenter());
    }
    return ends;
}

/// Goes on along the base line, back to the start.
void CqLineSegment::closeArea(CqPainter& painter, CqLinePath& path, const Ends& ends)
{
    const int zero = cqTruncToInt(m_zeroReference);
    path.addPoint({ends.second->getCenter().x, zero});
    path.addPoint({ends.first->getCenter().x, zero});
    painter.closePath();
}

void CqLineSegment::drawRun(CqPainter& painter, std::size_t begin, std::size_t end, bool drawLine,
                            bool drawArea)
{
    CqLinePath path(painter, m_orientation);
    const Ends ends = addRun(path, begin, end);
    if (!ends.first)
        return;
    if (drawLine) {
        painter.setColor(getColor());
        drawArea ? painter.strokePreserve() : painter.stroke();
    }
    if (drawArea) {
        closeArea(painter, path, ends);
        CqColor color = obtainAreaColor();
        color.A = m_drawWithFullOpacity ? 1.0 : color.A;
        painter.setColor(color);
        painter.fill();
    }
}

void CqLineSegment::addAreaPath(CqPainter& painter)
{
    if (!getVisible())
        return;
    if (m_line.size() == 1 && isValidAt(0)) {
        const CqPoint center = m_line.front()->getCenter();
        const int zero = cqTruncToInt(m_zeroReference), half = cqTruncToInt(stickWidth * 0.5);
        CqLinePath path(painter, m_orientation);
        for (const CqPoint corner : {CqPoint(center.x - half, center.y), CqPoint(center.x + half, center.y),
                                     CqPoint(center.x + half, zero), CqPoint(center.x - half, zero)})
            path.addPoint(corner);
        painter.closePath();
        return;
    }
    forEachRun(false, [&](std::size_t begin, std::size_t end) {
        CqLinePath path(painter, m_orientation);
        const Ends ends = addRun(path, begin, end);
        if (ends.first)
            closeArea(painter, path, ends);
    });
}

void CqLineSegment::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    // The highest point often lies right on the edge: its marker stays whole.
    const int margin = cqCeilToInt(m_pointRadius);
    painter->addRectanglePath(cqInflateRect(getBoundingRect(), margin, margin));
    painter->clip();
    paintBackground(*painter);
    paintChildren(config, dirty);
    painter->restoreState();
}
