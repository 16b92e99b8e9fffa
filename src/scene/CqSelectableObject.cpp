#include "scene/CqSelectableObject.h"

#include "render/CqPaintConfig.h"
#include "scene/CqChildWalk.h"
#include "serialization/CqFields.h"

namespace
{

constexpr double pressedFading = 0.2; // taken off the opacity of the highlight colour

void collectSelectable(const CqObject& node, std::vector<CqAlive<CqSelectableObject>>& found)
{
    for (CqObject* child : node.getChildren()) {
        if (auto* const selectable = dynamic_cast<CqSelectableObject*>(child))
            found.push_back(selectable);
        collectSelectable(*child, found);
    }
}

} // namespace

void CqSelectableObject::copySettings(const CqSelectableObject& other)
{
    CqObject::copySettings(other);
    fields().copy(*this, other);
    m_selectionToAllChildren = other.m_selectionToAllChildren;
    if (other.isPointedAt()) // its colour may be the pointer's doing
        m_color = obtainStateColor();
}

// Text.

/// Stored as they are: the colour shown is a member of its own.
const CqFields<CqSelectableObject>& CqSelectableObject::fields()
{
    static const CqFields<CqSelectableObject> rows{
        {"m_originalColor", &CqSelectableObject::m_originalColor},
        {"m_highlightColor", &CqSelectableObject::m_highlightColor},
        {"m_selectedColor", &CqSelectableObject::m_selectedColor},
    };
    return rows;
}

void CqSelectableObject::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

bool CqSelectableObject::customDeserialize()
{
    const CqColor ownColor = m_originalColor;
    bool isComplete = CqObject::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    // A text with the colour shown is that of a whole node, and not a single value by its key path.
    CqColor shown;
    if (hasDiedInRead() || !deserializeCqColor("m_color", shown))
        return isComplete;
    bool wasSelected = false, wasHighlighted = false;
    deserializeBool("m_selected", wasSelected);
    deserializeBool("m_highlighted", wasHighlighted);
    // Left out where it is the default; the colour shown was the state's.
    CqColor own;
    if ((wasSelected || wasHighlighted) && !deserializeCqColor("m_originalColor", own))
        m_originalColor = ownColor;
    // The pointer was somewhere else when the text was written.
    if (wasHighlighted && getHighlighted() && !isPointedAt())
        setHighlighted(false);
    // The colour was read while the state still had its former colours.
    if (!hasDiedInRead() && (wasSelected || wasHighlighted))
        m_color = obtainStateColor();
    return isComplete && !hasDiedInRead();
}

// Colours. What reacts to a change of the state may delete the node.

CqColor CqSelectableObject::obtainStateColor()
{
    if (getHighlightable() && isPointedAt()) {
        CqColor color = m_highlightColor;
        if (getMousePressing())
            color.A -= pressedFading;
        return color;
    }
    return obtainColorWithoutPointer();
}

CqColor CqSelectableObject::obtainColorWithoutPointer()
{
    const bool hasSelectedColor = m_selectedColor.R >= 0;
    return getSelectable() && getSelected() && hasSelectedColor ? m_selectedColor : m_originalColor;
}

CqColor CqSelectableObject::obtainPaintColor(const CqPaintConfig& config)
{
    const bool isLit = getHighlightable() && isPointedAt();
    return isLit && !config.isForWindow() ? obtainColorWithoutPointer() : getColor();
}

void CqSelectableObject::recolor()
{
    m_color = obtainStateColor();
    invalidate();
}

void CqSelectableObject::setColor(CqColor color)
{
    const CqChildWalk life(*this, {});
    m_originalColor = color;
    if (m_color != color) {
        m_color = color;
        invalidate();
    }
    if (life.isNodeAlive() && getSelectable())
        selectionChanged();
    if (life.isNodeAlive() && getHighlightable())
        highlightChanged();
}

// Selection.

void CqSelectableObject::setSelected(bool selected)
{
    setSelected(selected, m_selectionToAllChildren);
}

void CqSelectableObject::setSelected(bool selected, bool toChildren)
{
    const CqChildWalk life(*this, {});
    if (getSelectable()) {
        m_selected = selected;
        selectionChanged();
    }
    if (toChildren && life.isNodeAlive())
        applyToChildren([selected](CqSelectableObject* child) { child->setSelected(selected, false); });
}

void CqSelectableObject::applyToChildren(const std::function<void(CqSelectableObject*)>& action)
{
    if (!action)
        return;
    std::vector<CqAlive<CqSelectableObject>> children;
    collectSelectable(*this, children);
    for (const auto& child : children)
        if (child) // an action may remove others
            action(child.get());
}

// The mouse.

/// Whether there is something to repaint.
bool CqSelectableObject::highlight(bool highlighted)
{
    const bool isHighlightable = getHighlightable();
    if (isHighlightable)
        setHighlighted(highlighted);
    return isHighlightable;
}

bool CqSelectableObject::customMouseDown(CqEvent, bool&)
{
    const CqChildWalk life(*this, {});
    const bool isSelectable = getSelectable();
    if (isSelectable)
        setSelected(true);
    return life.isNodeAlive() && (highlight(true) || isSelectable);
}

bool CqSelectableObject::customMouseDoubleClick(CqEvent event, bool& route)
{
    return CqSelectableObject::customMouseDown(event, route);
}

bool CqSelectableObject::customMouseUp(CqEvent, bool&)
{
    return highlight(true);
}

bool CqSelectableObject::pointerCame(CqEvent)
{
    return highlight(true);
}

bool CqSelectableObject::customMouseLeave(CqEvent, bool&)
{
    return highlight(false);
}

void CqSelectableObject::pointerLost()
{
    highlight(false);
}

void CqSelectableObject::mouseDoubleClick(CqEvent event)
{
    const CqAlive<CqSelectableObject> self(this);
    CqObject::mouseDoubleClick(event);
    // Its hook has still seen the press, which no release will end.
    if (self && getHighlightable())
        highlightChanged();
}
