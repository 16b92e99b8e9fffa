/*
 * Draws one text over the background that the base class paints, and places a turned text so that
 * it lies in the image.
 */
#include "host/CqTextImageDiagram.h"

#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "render/CqTurnedText.h"

#include <cmath>

void CqTextImageDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    CqDiagram::paint(config, dirty);
    CqScopedPainter painter(config, this);
    painter->drawText(m_text, placeText(), m_textProperty);
}

/// Painters turn a text about its start, which takes it out of the image.
CqDoubleRect CqTextImageDiagram::placeText()
{
    const CqDoubleRect image = getBoundingRect();
    const double degree = cqNormalizeDegree(m_textProperty.font.degree);
    if (degree == 0.0)
        return image;
    // The text is measured level, since `cqPlaceTurnedText` gets the angle by itself. Rounding the
    // size up keeps a fraction of a unit from being lost.
    CqTextProperty level = m_textProperty;
    level.font.degree = 0.0;
    const double room = cqLineRoom({image.width, image.height}, degree);
    const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(m_text, level, room);
    return cqPlaceTurnedText(image, {std::ceil(size.width), std::ceil(size.height)}, level.textAlign, degree);
}
