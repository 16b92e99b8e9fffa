/*
 * Builds and ends a scene node, maps its settings to text and reacts when one of them changes. A
 * table pairs field names with members and, apart from the name, with setters; writing, reading
 * and copying all go through it. A new colour or border leads to `invalidate`, new geometry to
 * `markLayout`, which marks the node and then tells the hook. Alignment also involves the holder,
 * because a container places its aligned children.
 */
#include "scene/CqObject.h"

#include "host/CqRestingPointer.h"
#include "scene/CqChildWalk.h"
#include "scene/CqObjectExtras.h"
#include "serialization/CqFields.h"

namespace
{

/// Stores a value that differs. False when there is nothing to react to.
template<class T>
bool change(T& field, const T& value)
{
    if (field == value)
        return false;
    field = value;
    return true;
}

/// Where an aligned child stands is its container's decision.
void arrangeChildren(CqObject* container)
{
    if (!container)
        return;
    // Marks the container alone, not its descendants: only the placing of its children is in
    // question.
    container->setRequireToVerifyLayout(true, false);
    container->invalidate(); // also where the child was
}

} // namespace

CqObject::CqObject() = default;

CqObject::~CqObject()
{
    // Walks under way have to learn of the death first, before the children and the holder's list
    // change.
    CqChildWalk::nodeDied(*this);
    deleteChildren();
    if (m_holder)
        m_holder->forgetChild(this);
}

void CqObject::copySettings(const CqObject& other)
{
    fields().copy(*this, other);
}

CqObject::Extras& CqObject::extras()
{
    if (!m_extras)
        m_extras = std::make_unique<Extras>();
    return *m_extras;
}

CqParts& CqObject::parts()
{
    // The reference names the slot in the extras, so parts made here are kept there for the next
    // call.
    std::unique_ptr<CqParts>& parts = extras().parts;
    if (!parts)
        parts = std::make_unique<CqParts>(*this);
    return *parts;
}

void CqObject::setFrontChild(CqObject* child)
{
    extras().frontChild = child;
}

// Text.

/// In the order of the text, which matters: a node must be highlightable before
/// it can be highlighted.
const CqFields<CqObject>& CqObject::fields()
{
    static const CqFields<CqObject> rows{
        {"m_name", &CqObject::m_name},
        {"m_rect", &CqObject::m_rect, &CqObject::setRect},
        {"m_padding", &CqObject::m_padding, &CqObject::setPadding},
        {"m_align", &CqObject::m_align, &CqObject::setAlign},
        {"m_visible", &CqObject::m_visible, &CqObject::setVisible},
        {"m_highlightable", &CqObject::m_highlightable, &CqObject::setHighlightable},
        {"m_highlighted", &CqObject::m_highlighted, &CqObject::setHighlighted},
        {"m_selectable", &CqObject::m_selectable, &CqObject::setSelectable},
        {"m_selected", &CqObject::m_selected, &CqObject::setSelected},
        {"m_autoResize", &CqObject::m_autoResize, &CqObject::setAutoResize},
        {"m_showBorder", &CqObject::m_showBorder, &CqObject::setShowBorder},
        {"m_color", &CqObject::m_color, &CqObject::setColor},
        {"m_borderColor", &CqObject::m_borderColor, &CqObject::setBorderColor},
        {"m_backgroundColor", &CqObject::m_backgroundColor, &CqObject::setBackgroundColor},
    };
    return rows;
}

void CqObject::customSerialize()
{
    fields().serialize(*this, *this);
    // Who reads a property may ask for any node.
    const bool isForProperties = getSerializeUseCase() == CqJsonObjectUseCase::Properties;
    // A closed node writes an empty list under the same key, unless the text is for properties.
    if (!m_children.empty() && !isForProperties && CqParts::isClosed(*this))
        serializeObjectList<CqObject>("m_children", {});
    else
        serializeObjectList("m_children", m_children);
}

std::string CqObject::customSerializeTypeID()
{
    return "CqObject";
}

std::string CqObject::customSerializeVersion()
{
    return {};
}

bool CqObject::customDeserialize()
{
    const bool isComplete = fields().deserialize(*this, *this);
    // The order matters: a node that died in the read isn't touched again, and the children are
    // read even when the fields came back incomplete.
    return !hasDiedInRead() && readChildren() && isComplete;
}

// Properties.

void CqObject::setColor(CqColor color)
{
    if (change(m_color, color))
        invalidate();
}

void CqObject::setBorderColor(CqColor color)
{
    if (change(m_borderColor, color))
        invalidate();
}

void CqObject::setBackgroundColor(CqColor color)
{
    if (change(m_backgroundColor, color))
        invalidate();
}

void CqObject::setShowBorder(bool show)
{
    if (change(m_showBorder, show))
        invalidate();
}

void CqObject::setPadding(CqPadding padding)
{
    if (change(m_padding, padding))
        markLayout();
}

void CqObject::setAlign(CqAlign align)
{
    if (!change(m_align, align))
        return;
    // Written directly, since the mark below covers both changes. `setAutoResize(true)` breaks up
    // the same pair from the other side, so the two never hold together after either setter.
    if (align == CqAlign::Client)
        m_autoResize = false;
    markLayout();
    arrangeChildren(m_holder);
}

void CqObject::setAutoResize(bool autoResize)
{
    if (!change(m_autoResize, autoResize))
        return;
    if (autoResize && m_align == CqAlign::Client)
        m_align = CqAlign::Custom;
    markLayout();
}

void CqObject::setVisible(bool visible)
{
    // Hiding can delete this node, so an empty walk watches over it. The pointer goes first, and
    // the repaint is asked for while `m_visible` is still true.
    if (!visible) {
        // A preview asks the host when something in it changes.
        const CqChildWalk life(*this, {});
        losePointer(); // or it would still show when the node does again
        if (life.isNodeAlive() && m_visible)
            invalidate(); // while it still has a place
        if (!life.isNodeAlive())
            return;
    }
    if (change(m_visible, visible))
        markLayout();
}

void CqObject::setHighlightable(bool highlightable)
{
    if (!change(m_highlightable, highlightable))
        return;
    // Switching the ability off also drops the highlight; switching it on leaves the flag as it
    // was.
    m_highlighted &= highlightable;
    highlightChanged();
}

void CqObject::setHighlighted(bool highlighted)
{
    if (!m_highlightable)
        return;
    m_highlighted = highlighted;
    highlightChanged();
}

void CqObject::setSelectable(bool selectable)
{
    if (!change(m_selectable, selectable))
        return;
    // As with the highlight, a node that can't be selected doesn't stay selected.
    m_selected &= selectable;
    selectionChanged();
}

void CqObject::setSelected(bool selected)
{
    if (!m_selectable)
        return;
    m_selected = selected;
    selectionChanged();
}

void CqObject::setRect(CqRect rect)
{
    const CqRect former = m_rect;
    if (!change(m_rect, rect))
        return;
    // A mere move counts here too, as something else may now lie under the resting pointer.
    cqRestingPointer.requireLook(*this);
    // A move from (10, 10) to (30, 10) at the same size ends here: children count from the node's
    // corner and keep their places.
    if (former.width == rect.width && former.height == rect.height)
        return;
    markLayout();
    // The place of a centred node depends on its size, so the container has to place it again.
    if (m_align == CqAlign::Center)
        arrangeChildren(m_holder);
}

// Marking layout.

void CqObject::markLayout()
{
    // The mark is set before the hook runs, so an override already finds the node marked.
    m_requireToVerifyLayout = true;
    raiseLayoutMark();
    requireLayoutMarked();
}

void CqObject::setRequireToVerifyLayout(bool require)
{
    // This overload doesn't run the hook; the one below does, but only when it sets the mark.
    m_requireToVerifyLayout = require;
    if (require)
        raiseLayoutMark();
}

void CqObject::setRequireToVerifyLayout(bool require, bool recursive)
{
    setRequireToVerifyLayout(require);
    if (require)
        requireLayoutMarked();
    if (!recursive)
        return;
    // A hook may change the tree meanwhile, hence a walk instead of a plain loop, which could lose
    // its place in the list.
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->setRequireToVerifyLayout(require, recursive);
}
