#include "scene/CqObjectEvents.h"

#include "foundation/CqSpace.h"
#include "host/CqRestingPointer.h"
#include "scene/CqRetirement.h"

#include <cassert>

using Type = CqEventResponderType;

namespace
{

/// Whether points from `inner` up to `outer` are only moved.
bool isUnscaled(const CqSpace* inner, const CqSpace* outer)
{
    for (; inner != outer; inner = inner->getParent())
        if (!inner || inner->getXScale() != 1.0 || inner->getYScale() != 1.0)
            return false;
    return true;
}

} // namespace

// How an event goes through a node: `dispatch` is the way, the table below says
// what differs from kind to kind, and the entry points note the pointer's state.

const CqObject::EventKind& CqObject::EventKind::of(Type type)
{
#define CQ_KIND(name, entryPoint, eventType, childStep, route)                                      \
    {                                                                                               \
        Type::name, &CqObject::shouldTrigger##name, &CqObject::custom##name, &CqObject::entryPoint, \
            CqEventType::eventType, &CqObject::childStep, Route::route                              \
    }
    // clang-format off
    static constexpr EventKind kinds[] = {
        //      responder type    entry point       event type        the children's part       hook's route flag
        CQ_KIND(MouseDown,        mouseDown,        MouseDown,        childrenMouseDown,        Heeded),
        CQ_KIND(MouseMove,        mouseMove,        MouseMove,        childrenMouseMove,        Heeded),
        CQ_KIND(MouseUp,          mouseUp,          MouseUp,          childrenMouseUp,          Ignored),
        CQ_KIND(MouseEnter,       mouseEnter,       MouseMove,        childrenMouseMove,        Heeded),
        CQ_KIND(MouseLeave,       mouseLeave,       MouseMove,        childrenMouseLeave,       Ignored),
        CQ_KIND(MouseWheel,       mouseWheel,       MouseWheel,       childrenReceive,          Heeded),
        CQ_KIND(MouseDoubleClick, mouseDoubleClick, MouseDoubleClick, childrenMouseDoubleClick, Ignored),
        CQ_KIND(MouseDragging,    mouseDragging,    MouseDragging,    childrenMouseDragging,    Heeded),
        CQ_KIND(MouseDrop,        mouseDrop,        MouseDrop,        childrenMouseDrop,        Heeded),
        CQ_KIND(MouseDragEnter,   mouseDragEnter,   MouseDragEnter,   childrenMouseDragging,    Heeded),
        CQ_KIND(MouseDragOver,    mouseDragOver,    MouseDragOver,    childrenMouseDragging,    Heeded),
        CQ_KIND(MouseDragLeave,   mouseDragLeave,   MouseDragLeave,   childrenMouseDragLeave,   Heeded),
        CQ_KIND(KeyDown,          keyDown,          KeyDown,          childrenReceive,          Heeded),
        CQ_KIND(KeyUp,            keyUp,            KeyUp,            childrenReceive,          Heeded),
    };
    // clang-format on
#undef CQ_KIND
    const EventKind& kind = kinds[static_cast<int>(type) - static_cast<int>(Type::MouseDown)];
    assert(kind.type == type && "the rows stand in the order of the types");
    return kind;
}

/// The way into a space is gone once for all children there: a move asks this for
/// every child. Where something is scaled, each child has its own rounding.
CqPoint CqObject::ChildOffer::pointIn(CqObject& child)
{
    const CqRect rect = child.getRect();
    const CqPoint corner(rect.x, rect.y);
    const bool hasNodeAbove = child.getParent() == &m_node;
    if (hasNodeAbove && m_pointInSpace && child.m_space == m_space)
        return *m_pointInSpace - corner;
    const CqPoint point = m_node.translatePointToChild(m_point, &child);
    if (hasNodeAbove && isUnscaled(child.m_space, m_node.m_space)) {
        m_space = child.m_space;
        m_pointInSpace = point + corner;
    }
    return point;
}

/// False when the node has died of it.
bool CqObject::dispatch(Type type, const CqEvent& event)
{
    const CqRetirement::Scope scope;
    const EventKind& kind = EventKind::of(type);
    initShouldResponse(type, true);
    ChildOffer offer(*this, type, event);
    const bool isHover = type == Type::MouseMove || type == Type::MouseEnter;
    const bool wasPointedAt = m_isPointedAt;
    if (isHover) {
        m_pointerWay.hasShownArrival &= type == Type::MouseMove;
        m_pointerWay.hasShownMove = false;
        m_pointerWay.isCovered = !getShouldResponse(Type::MouseMove);
    }
    const bool mustRepaint = (this->*kind.hook)(event, offer.isRouted);
    offer.renewControl();
    if (offer.isNodeAlive() && isHover) {
        m_pointerWay.isBlocked = !offer.isRouted;
        // The host may have hidden the node when it was asked something: nobody would tell its children to leave.
        offer.isRouted &= !wasPointedAt || m_isPointedAt;
    }
    if (offer.isNodeAlive() && (offer.isRouted || kind.route == EventKind::Route::Ignored))
        (this->*kind.childStep)(offer);
    if (offer.isNodeAlive())
        triggerEventHandler(event);
    offer.renewControl();
    if (offer.isNodeAlive())
        triggerEventResponder(type, offer.received);
    if (offer.isNodeAlive() && mustRepaint) {
        invalidateChildren();
        invalidate();
    }
    return offer.isNodeAlive();
}

// Entry points.

void CqObject::mouseMove(CqEvent event)
{
    const bool isBack = m_mouseOvering && getVisible() && !std::exchange(m_isPointedAt, true);
    m_isArriving |= isBack; // without having left for the host
    const CqAlive<CqControl> control = event.control;
    if (!dispatch(Type::MouseMove, event) || !isBack || !m_isPointedAt)
        return;
    // Its own responders have heard of a leave.
    event.control = control.get();
    const OwnResponses responses(*this);
    triggerOwnResponder(Type::MouseEnter, event);
}

void CqObject::mouseEnter(CqEvent event)
{
    m_mouseOvering = m_isPointedAt = true;
    m_isArriving = false;
    dispatch(Type::MouseEnter, event);
}

void CqObject::mouseLeave(CqEvent event)
{
    m_mouseOvering = m_isPointedAt = false;
    if (dispatch(Type::MouseLeave, event) && cqRestingPointer.hasLooked())
        endLook();
}

void CqObject::mouseWheel(CqEvent event)
{
    dispatch(Type::MouseWheel, event);
}

void CqObject::mouseDoubleClick(CqEvent event)
{
    dispatch(Type::MouseDoubleClick, event);
}

void CqObject::keyDown(CqEvent event)
{
    dispatch(Type::KeyDown, event);
}

void CqObject::keyUp(CqEvent event)
{
    dispatch(Type::KeyUp, event);
}

// Diagrams handle these.

void CqObject::controlSize(CqEvent)
{
    initShouldResponse(Type::ControlSize, true);
}

void CqObject::externalDragging(CqEvent)
{
    initShouldResponse(Type::ExternalDragging, true);
}

void CqObject::externalDrop(CqEvent)
{
    initShouldResponse(Type::ExternalDrop, true);
}

CqPoint CqObject::getTranslatedPointFromEvent(const CqEvent& event, CqObject* child)
{
    return translatePointToChild(event.getMousePoint(), child);
}
