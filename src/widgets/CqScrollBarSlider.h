#pragma once

#include "scene/CqObject.h"

/// The part of a scroll bar that moves. It stands between pixels: its node has the
/// next whole ones.
class CQ_API CqScrollBarSlider : public CqObject
{
public:
    std::string customSerializeTypeID() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// In the bar's coordinates.
    CqDoubleRect getActualRect() const { return m_actualRect; }
    void setActualRect(CqDoubleRect rect);
    /// The exact place without the padding, in the slider's own coordinates.
    CqDoubleRect obtainActualContentRect();

private:
    friend class CqScrollBar; // fades it

    CqDoubleRect m_actualRect;
};
