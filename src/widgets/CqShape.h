#pragma once

#include "render/CqPainter.h"
#include "scene/CqObject.h"

#include <vector>

/// Adds a line through the points to the path, and leaves it open.
inline void cqAddLine(CqPainter& painter, const std::vector<CqDoublePoint>& points)
{
    painter.setStartPoint(points.front().x, points.front().y);
    for (std::size_t i = 1; i < points.size(); ++i)
        painter.addLinePath(points[i].x, points[i].y);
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
