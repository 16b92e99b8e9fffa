#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqPoint.h"

class CqPainter;

/// Adds a line to a painter's path, point by point.
///
/// What lies far outside is cut off: cairo's coordinates end at about 8.4 million pixels, and
/// start anew on the other side. The path follows the border there, so that an area keeps its
/// shape where it is seen.
class CqLinePath
{
public:
    /// `Horizontal` exchanges x and y of all points.
    CqLinePath(CqPainter& painter, CqLineOrientation orientation)
        : m_painter(painter), m_isExchanged(orientation == CqLineOrientation::Horizontal)
    {
    }

    /// The first point starts the line.
    void addPoint(CqDoublePoint point);

private:
    void addCut(CqDoublePoint point);
    void draw(double x, double y);

    CqPainter& m_painter;
    bool m_isExchanged;
    bool m_hasStarted = false;
    CqDoublePoint m_last;
};
