#pragma once

#include "render/CqPainter.h"
#include "scene/CqObject.h"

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
