/*
 * Keeps the slider's fractional rectangle beside the node's whole-pixel one, and paints a pill at
 * the fractional place.
 */
#include "widgets/CqScrollBarSlider.h"

#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "widgets/CqShape.h"

std::string CqScrollBarSlider::customSerializeTypeID()
{
    return "CqScrollBarSlider";
}

void CqScrollBarSlider::setActualRect(CqDoubleRect rect)
{
    if (m_actualRect == rect)
        return;
    m_actualRect = rect;
    setRect({cqCeilToInt(rect.x), cqCeilToInt(rect.y), cqCeilToInt(rect.width), cqCeilToInt(rect.height)});
    setRequireToVerifyLayout(true);
}

CqDoubleRect CqScrollBarSlider::obtainActualContentRect()
{
    // With y at 10.25 the node stands at 11, so the pill starts at -0.75 in the node's
    // coordinates, plus the padding. While the exact rectangle is still the default one, the
    // node's serves instead.
    const CqRect place = getRect();
    const CqDoubleRect exact = m_actualRect == CqDoubleRect() ? CqDoubleRect(place) : m_actualRect;
    const CqPadding padding = getPadding();
    return {exact.x - place.x + padding.left, exact.y - place.y + padding.top,
            exact.width - padding.left - padding.right, exact.height - padding.top - padding.bottom};
}

void CqScrollBarSlider::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    painter->setColor(getColor());
    cqAddPill(*painter, obtainActualContentRect());
    painter->fill();
}
