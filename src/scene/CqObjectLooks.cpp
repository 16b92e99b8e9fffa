#include "scene/CqObjectEvents.h"

#include "host/CqRestingPointer.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

using Type = CqEventResponderType;

// A pointer that rests, while things come and go under it.

/// A look is no event: it shows what the last move would show now, and tells nobody.
///
/// It goes where that move went. Only within charts it also goes into what has come since.
struct CqObject::Look
{
    bool isInChart = false;
    bool isCovered = false; ///< somebody in front has kept the last move from the responders
};

/// For a page.
void CqObject::meetPointer(CqEvent event)
{
    const CqRetirement::Scope scope;
    const CqRestingPointer::Quiet quiet;
    const OwnResponses responses(*this);
    event.type = CqEventType::MouseMove;
    look(event, {});
}

void CqObject::look(const CqEvent& event, Look look)
{
    ChildOffer offer(*this, Type::MouseMove, event);
    const PointerWay way = m_mouseOvering ? m_pointerWay : PointerWay();
    const bool wasPointedAt = m_isPointedAt;
    bool mustRepaint = way.hasShownArrival && pointerCame(event);
    offer.renewControl();
    if (offer.isNodeAlive() && way.hasShownMove)
        mustRepaint |= pointerMoved(offer.received);
    if (!offer.isNodeAlive() || (wasPointedAt && !m_isPointedAt)) // or the host has hidden it meanwhile
        return;

    look.isInChart |= CqRestingPointer::isChart(*this);
    look.isCovered |= way.isCovered;
    bool isHidden = false;
    while (offer.toNextBehind()) {
        const bool isKnown = offer.child->m_mouseOvering && offer.child->m_isPointedAt;
        const bool isOver = !isHidden && offer.isWelcome(isKnown ? Type::MouseMove : Type::MouseEnter);
        if (isOver && (isKnown || (look.isInChart && !way.isBlocked))) {
            offer.child->m_isPointedAt = true;
            offer.callReopened(Type::MouseEnter, [&] { offer.child->look(offer.event, look); });
        } else if (offer.child && offer.child->m_isPointedAt) {
            offer.child->losePointer();
        }
        isHidden |= isOver && !offer.isForwarded();
    }
    offer.renewControl();
    if (offer.isNodeAlive())
        triggerOwnResponder(Type::MouseEnter, offer.received);
    offer.renewControl();
    if (offer.isNodeAlive() && !look.isCovered)
        triggerOwnResponder(Type::MouseMove, offer.received);
    if (offer.isNodeAlive() && mustRepaint) {
        invalidateChildren();
        invalidate();
    }
}

/// After an event: what only looks have known forgets the pointer.
void CqObject::endLook()
{
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next()) {
        if (!child->m_isPointedAt)
            continue;
        if (child->m_isEntered)
            child->endLook();
        else
            child->losePointer();
    }
}

/// The node, and all that is in it, shows nothing for the pointer any more. Calls no host, and leaves alone what
/// that was told.
void CqObject::losePointer()
{
    const CqRestingPointer::Quiet quiet;
    if (cqGlobalHint.isShownWithin(this))
        cqGlobalHint.withdraw(true);
    if (!std::exchange(m_isPointedAt, false))
        return;
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->losePointer();
    const OwnResponses responses(*this);
    triggerOwnResponder(Type::MouseLeave, CqRestingPointer::makeQuietLeave());
    pointerLost();
}

/// The same, and the host hears of no leave: the node goes, or is another one from now on.
void CqObject::forgetPointer()
{
    losePointer();
    if (!std::exchange(m_mouseOvering, false))
        return;
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->forgetPointer();
    if (m_holder)
        m_holder->forgetEntered(this);
}

/// Before the child is taken out. False when it is no child any more, or this node has died: the host may
/// have heard of it.
bool CqObject::letPointerLeave(CqObject* child)
{
    const CqChildWalk life(*this, {});
    if (child->m_mouseOvering) {
        const CqAlive<CqObject> leaving = child;
        cqRestingPointer.leave(*child);
        if (!life.isNodeAlive() || !leaving || !isChild(child))
            return false;
    }
    child->losePointer(); // the tooltip, too, if somebody else has shown it
    return true;
}

// What the classes show for the pointer.

bool CqObject::customMouseEnter(CqEvent event, bool&)
{
    m_pointerWay.hasShownArrival = true;
    return pointerCame(event);
}

bool CqObject::customMouseMove(CqEvent event, bool&)
{
    m_pointerWay.hasShownMove = true;
    if (!std::exchange(m_isArriving, false) || !m_pointerWay.hasShownArrival)
        return pointerMoved(event);
    const CqChildWalk life(*this, {});
    const CqAlive<CqControl> control = event.control;
    const bool mustRepaint = pointerCame(event);
    event.control = control.get();
    return life.isNodeAlive() && (pointerMoved(event) || mustRepaint);
}

bool CqObject::customMouseLeave(CqEvent, bool&)
{
    pointerLost();
    return false;
}
