/*
 * Draws a square and flips its state on a left click or double click, then tells a callback and
 * hands the event on to the base class. The callback may delete the box, so toggle reports whether
 * it still lives, and both mouse handlers stop there if it doesn't. Layout works out the two
 * rectangles that painting fills and outlines.
 */
#include "widgets/CqCheckBox.h"

#include "chart/CqChartDataPath.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"

namespace
{

constexpr int markMargin = 3; // pixels between the outline and the mark

} // namespace

CqCheckBox::CqCheckBox() : CqChartDataAction(static_cast<CqObject*>(this))
{
    setColor({112, 112, 112, 1.0});
    setHighlightColor({0, 162, 232, 1.0});
    setHighlightable(true);
    setShowBorder(true);
}

// Text.

const CqFields<CqCheckBox>& CqCheckBox::fields()
{
    static const CqFields<CqCheckBox> rows{
        {"m_checked", &CqCheckBox::m_checked},
        {"m_index", &CqCheckBox::m_index},
    };
    return rows;
}

void CqCheckBox::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqCheckBox::customSerializeTypeID()
{
    return "CqCheckBox";
}

bool CqCheckBox::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // The fields are read before the base's result counts, so a failure there doesn't keep them
    // from loading.
    return fields().deserialize(*this, *this) && isComplete;
}

// The state.

void CqCheckBox::setChecked(bool checked)
{
    if (m_checked == checked)
        return;
    m_checked = checked;
    invalidate();
}

bool CqCheckBox::toggle(CqEvent& event)
{
    // Other buttons change nothing and count as survived, so the base class still gets their
    // events.
    if (!event.containsEventKey(CqEventKey::LeftButton))
        return true;
    const CqAlive<CqCheckBox> self(this);
    setChecked(!m_checked);
    // Runs a copy: a callback that sets another one, or deletes the box, would otherwise destroy
    // itself while running.
    if (const auto callback = m_checkStatusChangeCallback)
        callback(this, event);
    return static_cast<bool>(self);
}

bool CqCheckBox::customMouseUp(CqEvent event, bool& route)
{
    // A release that is no click skips the toggle and goes straight to the base; a toggle that
    // ends the box skips the base.
    return (!isClick(event) || toggle(event)) && CqChartSelectableObject::customMouseUp(event, route);
}

bool CqCheckBox::customMouseDoubleClick(CqEvent event, bool& route)
{
    return toggle(event) && CqChartSelectableObject::customMouseDoubleClick(event, route);
}

void CqCheckBox::setCheckStatusChangeCallback(CheckStatusChangeCallback callback)
{
    m_checkStatusChangeCallback = std::move(callback);
}

// The left click action.

void CqCheckBox::setupLeftClickAction(CqChartDataUser* user, DataPathCreator creator)
{
    m_dataPathCreator = std::move(creator);
    registerLeftClickAction(user, {});
}

CqChartDataPath* CqCheckBox::createDataPath()
{
    return m_dataPathCreator ? m_dataPathCreator() : new CqChartDataPath;
}

// Looks.

void CqCheckBox::customLayout()
{
    const CqRect content = getContentRect();
    // The height serves for both sides: content of 80 by 16 gives a box of 16 by 16.
    m_boxRect = CqRect(content.x, content.y, content.height, content.height);
    m_markRect = cqInsetDoubleRect(m_boxRect, markMargin, markMargin);
}

void CqCheckBox::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    const auto fill = [&painter](CqDoubleRect rect, CqColor color) {
        painter->setColor(color);
        painter->addRectanglePath(rect);
        painter->fill();
    };
    if (getBackgroundColor().A > 0.0)
        fill(m_boxRect, getBackgroundColor());
    const CqColor color = obtainPaintColor(*config);
    if (obtainPaintBorder(*config)) {
        painter->setColor(color);
        painter->addRectanglePath(m_boxRect);
        painter->stroke();
    }
    if (m_checked)
        fill(m_markRect, color);
    paintChildren(config, dirty);
}
