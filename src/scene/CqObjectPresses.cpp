#include "scene/CqObjectEvents.h"

#include "scene/CqRetirement.h"

#include <algorithm>

using Type = CqEventResponderType;

void CqObject::mouseDown(CqEvent event)
{
    if (m_extras && !getParent())
        m_extras->endDrag(); // the former one may have ended on another page
    m_mousePressing = true;
    CqEvent& press = extras().mouseDownEvent;
    press = event;
    press.setMousePoint(event.getMousePoint());
    extras().hasLostPress = false;
    dispatch(Type::MouseDown, event);
}

void CqObject::mouseUp(CqEvent event)
{
    const CqRetirement::Scope scope;
    const CqAlive<CqObject> self = this;
    const CqAlive<CqControl> control = event.control;
    if (m_mousePressing && !m_holder) {
        event.isMadeUp |= !restorePress(event); // else it would be a click on what lies behind
        event.control = control.get();
        if (!self)
            return;
    }
    if (std::exchange(m_mousePressing, false)) {
        dispatch(Type::MouseUp, event);
        return;
    }
    // Without a press there is nothing to end for the hook and the children.
    initShouldResponse(Type::MouseUp, true);
    takePressedChildren();
    triggerEventHandler(event);
    event.control = control.get();
    if (self)
        triggerEventResponder(Type::MouseUp, event);
}

bool CqObject::isHolding(const CqObject* child) const
{
    return m_mousePressing && isChild(child) && child->m_isPressed;
}

/// Each time: a second press before the release counts, too. The first one begins anew: the child may not have
/// heard the end of a former one.
void CqObject::notePressed(CqObject* child)
{
    if (!std::exchange(child->m_isPressed, true))
        child->takePressedChildren();
    extras().pressedChildren.push_back(child);
}

std::vector<CqObject*> CqObject::takePressedChildren()
{
    if (!m_extras)
        return {};
    for (CqObject* child : m_extras->pressedChildren)
        child->m_isPressed = false;
    return std::exchange(m_extras->pressedChildren, {});
}

void CqObject::forgetPointed(CqObject* child)
{
    if (std::exchange(child->m_isPressed, false)) {
        std::erase(extras().pressedChildren, child);
        extras().hasLostPress |= child->answersRelease();
    }
    forgetEntered(child);
}

// New data may replace an element between the press and the release on it.

/// Whether the node, or something pressed in it, does something at the release of a button.
bool CqObject::answersRelease() const
{
    if (!m_extras)
        return false;
    // An empty one stands for none.
    const auto& plain = m_extras->eventResponders;
    const auto found = plain.find(Type::MouseUp);
    return (found != plain.end() && found->second) || m_extras->hasLostPress
        || std::ranges::any_of(
               m_extras->keyedEventResponders,
               [](const auto& entry) { return entry.first.first == Type::MouseUp && entry.second; })
        || std::ranges::any_of(m_extras->pressedChildren, &CqObject::answersRelease);
}

/// Presses what has come into the place of pressed elements. False when that answers no release, or when
/// there is nothing.
bool CqObject::restorePress(const CqEvent& release)
{
    if (!m_extras)
        return true;
    const CqAlive<CqObject> self = this;
    const CqAlive<CqControl> control = release.control;
    const CqPoint pressPoint = m_extras->mouseDownEvent.getMousePoint();
    bool isWhole =
        !std::exchange(m_extras->hasLostPress, false) || pressAnew(m_extras->mouseDownEvent, release);
    if (!self)
        return false;
    CqEvent below = release;
    CqChildWalk walk(*this, m_extras->pressedChildren);
    while (CqObject* child = walk.next()) {
        below.control = control.get();
        below.setMousePoint(translatePointToChild(release.getMousePoint(), child));
        // New data may have moved it, such as a plot beside longer labels.
        child->extras().mouseDownEvent.setMousePoint(translatePointToChild(pressPoint, child));
        isWhole &= child->restorePress(below);
    }
    return isWhole;
}

/// Without a word to anybody but providers, who may delete anything. What lies only under one of the two was not
/// clicked.
bool CqObject::pressAnew(CqEvent press, CqEvent release)
{
    const CqAlive<CqControl> control = release.control;
    const CqPoint pressPoint = press.getMousePoint(), releasePoint = release.getMousePoint();
    CqChildWalk walk(*this, m_children);
    press.control = release.control; // that of the press may have died since
    press.setMousePoint(releasePoint);
    preparePress(press);
    bool isAnswered = false;
    while (CqObject* child = walk.previous()) {
        press.control = release.control = control.get();
        press.setMousePoint(translatePointToChild(pressPoint, child));
        release.setMousePoint(translatePointToChild(releasePoint, child));
        if (child->m_isPressed || !child->ptInRect(release.getMousePoint())
            || !child->shouldTriggerMouseDown(press))
            continue;
        child->m_mousePressing = true;
        child->extras().mouseDownEvent = press;
        notePressed(child);
        isAnswered |= child->pressAnew(press, release);
        if (!walk.current())
            continue;
        isAnswered |= child->answersRelease();
        if (!child->shouldForwardEventToNeighbors(press))
            break;
    }
    return isAnswered;
}

// Drags.

void CqObject::mouseDragging(CqEvent event)
{
    m_mouseDragging = true;
    rootOf(*this).extras().noteDragged(*this);
    dispatch(Type::MouseDragging, event);
}

void CqObject::mouseDragEnter(CqEvent event)
{
    m_mouseDraggingOver = true;
    rootOf(*this).extras().noteDragged(*this);
    dispatch(Type::MouseDragEnter, event);
}

void CqObject::mouseDragOver(CqEvent event)
{
    m_mouseDraggingOver = true;
    rootOf(*this).extras().noteDragged(*this);
    dispatch(Type::MouseDragOver, event);
}

void CqObject::mouseDragLeave(CqEvent event)
{
    m_mouseDraggingOver = false;
    rootOf(*this).extras().forgetDragged(*this);
    dispatch(Type::MouseDragLeave, event);
}

void CqObject::mouseDrop(CqEvent event)
{
    if (!dispatch(Type::MouseDrop, event))
        return;
    m_mouseDragging = false;
    if (m_extras && !getParent())
        m_extras->endDrag();
}

// The marks of a drag.

void CqObject::Extras::noteDragged(CqObject& node)
{
    DragMark& mark = dragMarks[&node];
    if (mark.node.get() != &node) // or it is that of a node that has died
        mark = {&node, node.m_holder};
}

/// The drag is no longer over the node.
void CqObject::Extras::forgetDragged(CqObject& node)
{
    if (!node.m_mouseDragging)
        dragMarks.erase(&node);
}

/// Where it stood when it was marked, or elsewhere, unless it has heard its release as it left.
bool CqObject::Extras::holdsDragged(CqObject& node) const
{
    const auto mark = dragMarks.find(&node);
    return mark != dragMarks.end() && mark->second.node.get() == &node
        && (mark->second.holder.get() == node.m_holder || node.m_mousePressing);
}

void CqObject::Extras::endDrag()
{
    for (const auto& [place, mark] : std::exchange(dragMarks, {}))
        if (CqObject* const node = mark.node.get())
            node->m_mouseDragging = node->m_mouseDraggingOver = false;
}
