#include "host/CqTextImageDiagram.h"

#include "render/CqScopedPainter.h"

void CqTextImageDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    CqDiagram::paint(config, dirty);
    CqScopedPainter painter(config, this);
    painter->drawText(m_text, getBoundingRect(), m_textProperty);
}
