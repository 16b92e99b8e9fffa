#include "scene/CqObjectEvents.h"

using Type = CqEventResponderType;

void CqObject::childrenReceive(ChildOffer& offer)
{
    while (offer.toNextBehind()) {
        if (!offer.isWelcome(offer.type))
            continue;
        offer.deliver(offer.type);
        if (!offer.isForwarded())
            break;
    }
}

void CqObject::childrenMouseDown(ChildOffer& offer)
{
    while (offer.toNextBehind()) {
        if (!offer.isWelcome(Type::MouseDown))
            continue;
        if (!getShouldResponse(Type::MouseDown))
            break;
        notePressed(offer.child);
        offer.deliver(Type::MouseDown);
        if (!offer.isForwarded())
            break;
    }
}

/// Also to those that have been hidden since the press: it ends for them, too.
void CqObject::childrenMouseUp(ChildOffer& offer)
{
    ChildOffer pressed(offer, takePressedChildren());
    while (pressed.toNext()) {
        if (!pressed.passesFilter(Type::MouseUp))
            continue;
        pressed.deliver(Type::MouseUp);
        if (!pressed.isForwarded())
            break;
    }
}

void CqObject::childrenMouseDoubleClick(ChildOffer& offer)
{
    m_mousePressing = false;
    takePressedChildren();
    if (offer.isRouted)
        childrenReceive(offer);
}

/// A child that the pointer reaches is entered; it gets moves from the next one on.
/// A child that is held pressed gets moves wherever the pointer is, and no leave.
void CqObject::childrenMouseMove(ChildOffer& offer)
{
    takeEnteredChildren();
    bool isCovered = false;
    while (offer.toNextBehind()) {
        const bool wasOver = offer.child->m_mouseOvering;
        const bool isOver = offer.isWelcome(wasOver ? Type::MouseMove : Type::MouseEnter);
        if (!offer.child || (!wasOver && (!isOver || isHolding(offer.child))))
            continue;
        if (!isOver && !isHolding(offer.child)) {
            if (offer.isWelcome(Type::MouseLeave))
                offer.deliverReopened(Type::MouseLeave);
            continue;
        }
        noteEntered(offer.child);
        if (wasOver)
            offer.deliver(Type::MouseMove);
        else
            offer.deliverReopened(Type::MouseEnter);
        if (!offer.isForwarded()) {
            isCovered = isOver;
            break;
        }
    }
    // The pointer has left those behind a child that keeps it for itself; but for those
    // that a later move has entered, which came while that child was told.
    while (isCovered && offer.toNextBehind()) {
        if (!offer.child->m_mouseOvering || offer.child->m_isEntered || isHolding(offer.child)
            || !offer.isWelcome(Type::MouseLeave))
            continue;
        offer.deliverReopened(Type::MouseLeave);
        if (!offer.isForwarded())
            break;
    }
    if (offer.isNodeAlive() && m_mousePressing)
        pressedChildrenMouseMove(offer);
}

void CqObject::pressedChildrenMouseMove(const ChildOffer& offer)
{
    ChildOffer pressed(offer, extras().pressedChildren);
    while (pressed.toNext()) {
        if (pressed.child->m_isEntered)
            continue;
        noteEntered(pressed.child);
        // Also one that has been hidden since.
        if (pressed.child->m_mouseOvering || !pressed.child->getVisible()
            || pressed.isWelcome(Type::MouseMove))
            pressed.deliverReopened(Type::MouseMove);
        if (!pressed.isForwarded())
            break;
    }
}

/// All of them: one that keeps events from those behind it can't keep the pointer there.
void CqObject::childrenMouseLeave(ChildOffer& offer)
{
    ChildOffer entered(offer, takeEnteredChildren());
    while (entered.toNext())
        entered.deliver(Type::MouseLeave);
    if (!offer.isNodeAlive() || !m_mousePressing || extras().pressedChildren.empty())
        return;
    offer.renewControl();
    // The release will happen somewhere else, so it is told here where the press was.
    CqEvent release = offer.received;
    if (extras().mouseDownEvent.type == CqEventType::MouseDown) {
        release = extras().mouseDownEvent;
        release.type = CqEventType::MouseUp;
        // That of the press may have died since.
        release.control = offer.received.control;
    }
    release.isMadeUp = true;
    mouseUp(release);
}

/// What is being dragged learns of it first, then what the drag goes over. The latter only
/// looks for more such nodes: it passed the drag itself on a second time at each depth.
void CqObject::childrenMouseDragging(ChildOffer& offer)
{
    if (offer.type == Type::MouseDragging)
        pressedChildrenMouseDragging(offer);
    bool isCovered = false;
    while (!isCovered && offer.toNextBehind()) {
        const Type kind = offer.child->m_mouseDraggingOver ? Type::MouseDragOver : Type::MouseDragEnter;
        if (offer.isWelcomeAs(kind)) {
            offer.deliverReopened(kind);
            isCovered = !offer.isForwarded();
        } else if (kind == Type::MouseDragOver && offer.isWelcomeAs(Type::MouseDragLeave)) {
            offer.deliverReopened(Type::MouseDragLeave);
            if (!offer.isForwarded())
                break;
        }
    }
    while (isCovered && offer.toNextBehind())
        if (offer.child->m_mouseDraggingOver && offer.isWelcomeAs(Type::MouseDragLeave))
            offer.deliverReopened(Type::MouseDragLeave);
}

void CqObject::pressedChildrenMouseDragging(const ChildOffer& offer)
{
    ChildOffer pressed(offer, m_extras ? m_extras->pressedChildren : std::vector<CqObject*>());
    while (pressed.toNext()) {
        if (!getShouldResponse(Type::MouseDragging) || !pressed.isWelcomeAs(Type::MouseDragging))
            continue;
        pressed.deliver(Type::MouseDragging);
        if (!pressed.isForwarded())
            break;
    }
}

/// With the point as this node got it: the drag is no longer over the children.
void CqObject::childrenMouseDragLeave(ChildOffer& offer)
{
    while (offer.toNextBehind()) {
        if (!offer.child->m_mouseDraggingOver || !offer.child->getVisible())
            continue;
        offer.event = offer.received;
        offer.deliver(Type::MouseDragLeave);
        if (!offer.isForwarded())
            break;
    }
}

/// First the drop itself, also to what has been hidden since the press, then the pointer arrives anew on what lies
/// under it.
void CqObject::childrenMouseDrop(ChildOffer& offer)
{
    while (offer.toNextBehind()) {
        if (!offer.child->m_mouseDragging || !rootOf(*this).extras().holdsDragged(*offer.child)
            || !offer.passesFilter(Type::MouseDrop))
            continue;
        offer.deliver(Type::MouseDrop);
        if (!offer.isForwarded())
            break;
    }
    offer.rewind();
    while (offer.toNextBehind()) {
        if (offer.child->m_mouseDraggingOver && offer.isWelcomeAs(Type::MouseDragLeave))
            offer.deliverReopened(Type::MouseDragLeave);
        else if (!offer.child || !offer.child->m_mouseOvering)
            continue;
        else if (offer.isWelcomeAs(Type::MouseLeave))
            offer.deliverReopened(Type::MouseLeave);
        if (!offer.isWelcomeAs(Type::MouseEnter))
            continue;
        noteEntered(offer.child);
        offer.deliverReopened(Type::MouseEnter);
    }
}

/// Once: events within events may come by again.
void CqObject::noteEntered(CqObject* child)
{
    if (!std::exchange(child->m_isEntered, true))
        extras().enteredChildren.push_back(child);
}

void CqObject::forgetEntered(CqObject* child)
{
    if (std::exchange(child->m_isEntered, false))
        std::erase(extras().enteredChildren, child);
}

std::vector<CqObject*> CqObject::takeEnteredChildren()
{
    if (!m_extras)
        return {};
    for (CqObject* child : m_extras->enteredChildren)
        child->m_isEntered = false;
    return std::exchange(m_extras->enteredChildren, {});
}
