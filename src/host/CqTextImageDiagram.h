#pragma once

#include "foundation/CqTextProperty.h"
#include "host/CqDiagram.h"

#include <string>

/// One text on a plain background, for texts that a host wants as images.
class CQ_API CqTextImageDiagram : public CqDiagram
{
public:
    void paint(CqPaintConfig* config, CqRect dirty) override;

    void setText(const std::string& text) { m_text = text; }
    void setTextProperty(CqTextProperty property) { m_textProperty = property; }
    /// Of the background.
    void setTextImageColor(CqColor color) { setBackgroundColor(color); }
    /// The diagram gets this size and stays where it is.
    void setTextImageSize(CqSize size) { setRect({m_rect.x, m_rect.y, size.width, size.height}); }

private:
    CqDoubleRect placeText();

    std::string m_text;
    CqTextProperty m_textProperty;
};
