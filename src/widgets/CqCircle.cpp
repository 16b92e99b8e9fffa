/*
 * Paints a disc in the middle of its content or at a relative place on a canvas, and lets the
 * mouse hit it only within its radius. The hit test and the painting both take the centre from
 * ownCenter, which turns a place on the canvas into the node's own coordinates.
 */
#include "widgets/CqCircle.h"

#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "widgets/CqShape.h"

#include <cmath>

CqCircle::CqCircle(const CqCircle& other) : CqCircle()
{
    copySettings(other);
}

CqCircle& CqCircle::operator=(const CqCircle& other)
{
    copySettings(other);
    return *this;
}

void CqCircle::copySettings(const CqCircle& other)
{
    CqObject::copySettings(other);
    m_radius = other.m_radius;
    m_xValue = other.m_xValue;
    m_yValue = other.m_yValue;
    // The pointer is copied, not the rectangle, so both circles follow the same canvas.
    m_canvasRectRef = other.m_canvasRectRef;
    m_transformRatioX = other.m_transformRatioX;
    m_transformRatioY = other.m_transformRatioY;
    m_drawOnRectRef = other.m_drawOnRectRef;
}

std::string CqCircle::customSerializeTypeID()
{
    return "CqCircle";
}

CqDoublePoint CqCircle::getCenter()
{
    if (!isOnCanvas()) {
        const CqRect content = getContentRect();
        return CqPoint(cqMidX(content), cqMidY(content));
    }
    const CqRect canvas = *m_canvasRectRef;
    // The y ratio counts upwards: on a canvas at 10, 20 of 200 by 100, ratios of 0.25 give x = 10
    // + 50 = 60 and y = 120 - 25 = 95.
    return CqPoint(canvas.x + cqFloorToInt(canvas.width * m_transformRatioX),
                   cqMaxY(canvas) - cqFloorToInt(canvas.height * m_transformRatioY));
}

/// The centre in the circle's own coordinates, wherever it lies.
CqDoublePoint CqCircle::ownCenter()
{
    const CqRect rect = getRect();
    return isOnCanvas() ? getCenter() - CqPoint(rect.x, rect.y) : getCenter();
}

bool CqCircle::shouldTriggerMouseMove(CqEvent event)
{
    const CqDoublePoint distance = CqDoublePoint(event.getMousePoint()) - ownCenter();
    return std::hypot(distance.x, distance.y) < m_radius;
}

void CqCircle::paint(CqPaintConfig* config, CqRect)
{
    // Comes before ownCenter, which subtracts the node's corner.
    if (isOnCanvas())
        moveToDisc();
    CqScopedPainter painter(config, this);
    if (isOnCanvas())
        painter->setLineWidth(1.0);
    painter->setColor(getColor());
    const CqDoublePoint center = ownCenter();
    painter->addCircleArcPath(center.x, center.y, m_radius, 0.0, 360.0);
    cqPaintShape(*painter, *this);
}

/// So that the mouse finds the circle where it is seen.
void CqCircle::moveToDisc()
{
    const CqDoublePoint center = getCenter();
    CqRect rect = getRect();
    // A centre at 60 with radius 4.5 puts the edge at 55.5, cut to 55; ownCenter then gives 5.
    rect.x = cqTruncToInt(center.x - m_radius);
    rect.y = cqTruncToInt(center.y - m_radius);
    setRect(rect);
}
