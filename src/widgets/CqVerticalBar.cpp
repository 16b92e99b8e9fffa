/*
 * Lays out and paints one value as a filled rectangle and answers the pointer over it. The layout
 * turns the value and the zero line into two heights on the scale and stretches a child rectangle
 * between them; painting, the hit test and the hint then take that child's rectangle as it stands.
 * A new value or limit therefore moves nothing until the next layout. Colour and highlighting are
 * passed on to the child, so that it goes along with the node.
 */
#include "widgets/CqVerticalBar.h"

#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"
#include "widgets/CqRectangle.h"

#include <algorithm>
#include <utility>

namespace
{

// Pixels.
constexpr int leastMouseHeight = 15; // of a low bar
constexpr int hintDistance = 2;

} // namespace

CqVerticalBar::CqVerticalBar()
    : CqHintDelegate(static_cast<CqObject*>(this)), m_valueRectangle(new CqRectangle)
{
    addChild(m_valueRectangle);
    parts().fixed(m_valueRectangle);
}

// Text.

const CqFields<CqVerticalBar>& CqVerticalBar::fields()
{
    static const CqFields<CqVerticalBar> rows{
        {"m_hintInfo", &CqVerticalBar::m_hintInfo},
        {"m_value", &CqVerticalBar::m_value, cqSetFinite(&CqVerticalBar::m_value)},
        {"m_maxValue", &CqVerticalBar::m_maxValue, cqSetFinite(&CqVerticalBar::m_maxValue)},
        {"m_minValue", &CqVerticalBar::m_minValue, cqSetFinite(&CqVerticalBar::m_minValue)},
        {"m_hintPosition", &CqVerticalBar::m_hintPosition},
    };
    return rows;
}

void CqVerticalBar::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqVerticalBar::customSerializeTypeID()
{
    return "CqVerticalBar";
}

bool CqVerticalBar::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// What the bar shares with the node.

void CqVerticalBar::setColor(CqColor color)
{
    CqObject::setColor(color);
    m_valueRectangle->setColor(getColor());
}

void CqVerticalBar::setHighlightable(bool highlightable)
{
    CqObject::setHighlightable(highlightable);
    m_valueRectangle->setHighlightable(highlightable);
}

void CqVerticalBar::setHighlighted(bool highlighted)
{
    CqObject::setHighlighted(highlighted);
    m_valueRectangle->setHighlighted(highlighted);
}

// Layout.

/// Where a value of the scale stands.
int CqVerticalBar::obtainY(double value)
{
    const CqRect content = getContentRect();
    // Also keeps the division below from a zero: the layout has put the value within the scale, so
    // a value above the minimum means a maximum above it, too.
    if (value <= m_minValue) // also on an empty scale
        return cqMaxY(content);
    // On a scale from 0 to 100 in a content rectangle 200 high from y = 10, the value 25 has a
    // share of 0.75 and stands at 10 + 150 = 160.
    const double share = (m_maxValue - value) / (m_maxValue - m_minValue);
    return content.y + cqFloorToInt(content.height * share);
}

void CqVerticalBar::customLayout()
{
    // The order of the arguments matters: when the value is not a number, both comparisons fail
    // and the limits stay as they are.
    m_minValue = std::min(m_minValue, m_value);
    m_maxValue = std::max(m_maxValue, m_value);

    // Zero is moved into the scale: from 20 to 80 the bar starts at 20, from -80 to -20 at -20.
    const int zero = obtainY(std::min(std::max(0.0, m_minValue), m_maxValue));
    const bool isBar = m_value < 0.0 || m_value > 0.0; // no number gives none
    const int end = isBar ? obtainY(m_value) : zero;
    const CqRect content = getContentRect();
    m_valueRectangle->setRect({content.x, std::min(zero, end), content.width, std::abs(zero - end)});
    m_valueRectangle->setColor(getColor());
    invalidate();
}

// The mouse.

bool CqVerticalBar::isOnBar(const CqEvent& event)
{
    CqRect bar = m_valueRectangle->getRect();
    // A bar 4 high at y = 96 answers from 85 on, 15 high. Even a value of 0, whose bar has no
    // height, can be pointed at.
    const int missing = std::max(leastMouseHeight - bar.height, 0);
    bar.y -= missing;
    bar.height += missing;
    return cqPointInRect(event.getMousePoint(), bar);
}

bool CqVerticalBar::shouldTriggerMouseDown(CqEvent event)
{
    return isOnBar(event);
}

bool CqVerticalBar::pointerMoved(CqEvent event)
{
    const bool isAboveValue = m_hintPosition == CqHintPosition::AboveValue;
    if (isAboveValue && !isOnBar(event)) {
        if (ownsHint())
            hideHint();
        return false;
    }
    const CqRect anchor = isAboveValue ? m_valueRectangle->getRect() : getContentRect();
    CqHintInfo info;
    info.showBorder = false;
    info.titleProperty.color = {225, 225, 225, 1.0};
    info.title = m_hintInfo.title;
    info.rowInfos = m_hintInfo.rowInfos;
    showHint({cqMidX(anchor), anchor.y - hintDistance}, &event, &info);
    return true;
}

bool CqVerticalBar::customMouseLeave(CqEvent, bool&)
{
    hideHint();
    return false;
}

// Looks.

void CqVerticalBar::paint(CqPaintConfig* config, CqRect dirty)
{
    // Around the bar the background counts twice: a transparent one sets it off.
    const CqRect content = getContentRect();
    const CqRect bar = m_valueRectangle->getRect();
    {
        CqScopedPainter painter(config, this);
        painter->setColor(getBackgroundColor());
        const auto fillRows = [&](int top, int bottom) {
            if (top == bottom)
                return;
            painter->addRectanglePath(content.x, top, content.width, bottom - top);
            painter->fill();
        };
        // A bar without height makes the two strips meet, and the whole content rectangle is
        // filled.
        fillRows(content.y, bar.y);
        fillRows(cqMaxY(bar), cqMaxY(content));
    }
    CqObject::paint(config, dirty);
}
