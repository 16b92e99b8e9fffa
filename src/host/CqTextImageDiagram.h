#pragma once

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
    void setTextImageColor(CqColor color);
    void setTextImageSize(CqSize size);

private:
    std::string m_text;
    CqTextProperty m_textProperty;
    CqColor m_textImageColor;
    CqSize m_textImageSize;
};
