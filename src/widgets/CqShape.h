#pragma once

#include "render/CqPainter.h"
#include "scene/CqObject.h"

#include <algorithm>
#include <vector>

/// Adds a line through the points to the path, and leaves it open.
inline void cqAddLine(CqPainter& painter, const std::vector<CqDoublePoint>& points)
{
    painter.setStartPoint(points.front().x, points.front().y);
    for (std::size_t i = 1; i < points.size(); ++i)
        painter.addLinePath(points[i].x, points[i].y);
}

/// Adds a rectangle whose short sides are half circles.
inline void cqAddPill(CqPainter& painter, CqDoubleRect rect)
{
    const double radius = std::min(rect.width, rect.height) * 0.5;
    const double left = rect.x + radius, right = rect.x + rect.width - radius;
    const double top = rect.y + radius, bottom = rect.y + rect.height - radius;
    painter.addCircleArcPath(right, top, radius, 270.0, 90.0);
    painter.joinCircleArcPath(right, bottom, radius, 0.0, 90.0);
    painter.joinCircleArcPath(left, bottom, radius, 90.0, 90.0);
    painter.joinCircleArcPath(left, top, radius, 180.0, 90.0);
    painter.closePath();
}

/// Fills the path in the painter's colour, and outlines it where `node` shows its
/// border.
inline void cqPaintShape(CqPainter& painter, CqObject& node)
{
    if (!node.getShowBorder())
        return painter.fill();
    painter.fillPreserve();
    painter.setColor(node.getBorderColor());
    painter.stroke();
}
