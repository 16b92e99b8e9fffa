/*
 * Fills one row of equal dots, evenly spaced over the width, in a colour chosen against the
 * parent's ground.
 */
#include "charts/strip/CqUniquenessChartEllipsis.h"

#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"

void CqUniquenessChartEllipsis::paint(CqPaintConfig* config, CqRect)
{
    constexpr double margin = 2.0; // pixels at both ends
    const CqScopedPainter painter(config, this);
    const CqDoubleRect bounds = getBoundingRect();
    // Gaps also stand before the first dot and after the last. A width of 37 with 6 dots of radius
    // 1 gives (37 - 4 - 12) / 7 = 3.
    const double gap = (bounds.width - 2.0 * margin - 2.0 * m_dotRadius * m_numOfDots) / (m_numOfDots + 1);
    const double y = cqTruncToInt(cqMidDoubleY(bounds));
    double x = bounds.x + margin + gap + m_dotRadius;
    painter->setColor(cqReadableColor({0, 0, 0}, cqGroundOf(getParent())));
    for (int i = 0; i < m_numOfDots; ++i) {
        painter->addCircleArcPath(x, y, m_dotRadius, 0.0, 360.0);
        x += 2.0 * m_dotRadius + gap;
    }
    painter->fill();
}
