#include "scene/CqObjectExtras.h"

#include "foundation/CqSpace.h"
#include "host/CqControl.h"
#include "host/CqRestingPointer.h"
#include "scene/CqChildWalk.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <cassert>
#include <climits>
#include <optional>
#include <utility>

using Type = CqEventResponderType;

namespace
{

/// Walks the virtual parents: a diagram ends the way, whatever holds it.
CqObject& rootOf(CqObject& node)
{
    CqObject* root = &node;
    while (CqObject* const parent = root->getParent())
        root = parent;
    return *root;
}

unsigned bitOf(Type type)
{
    return 1u << static_cast<int>(type);
}

/// Whether points from `inner` up to `outer` are only moved.
bool isUnscaled(const CqSpace* inner, const CqSpace* outer)
{
    for (; inner != outer; inner = inner->getParent())
        if (!inner || inner->getXScale() != 1.0 || inner->getYScale() != 1.0)
            return false;
    return true;
}

/// An empty one when there is none.
template<class Functions, class Key>
typename Functions::mapped_type copyOf(const Functions& functions, const Key& key)
{
    const auto found = functions.find(key);
    return found == functions.end() ? typename Functions::mapped_type() : found->second;
}

} // namespace

/// Lets the library's own responders answer among themselves, apart from the event under way.
class CqObject::OwnResponses
{
public:
    explicit OwnResponses(CqObject& node)
        : m_root(&rootOf(node)), m_closed(std::exchange(m_root->m_closedResponses, 0))
    {
    }
    ~OwnResponses()
    {
        if (m_root)
            m_root->m_closedResponses = m_closed;
    }

private:
    const CqAlive<CqObject> m_root;
    const unsigned m_closed;
};

// How an event goes through a node: `dispatch` is the way, the table below says
// what differs from kind to kind, and the entry points note the pointer's state.

struct CqObject::EventKind
{
    enum class Route
    {
        Heeded, ///< the hook may keep the event from the children
        Ignored,
    };

    Type type;
    bool (CqObject::*shouldTrigger)(CqEvent);
    bool (CqObject::*hook)(CqEvent, bool& route);
    void (CqObject::*receive)(CqEvent);
    CqEventType eventType; ///< for events that a node sends on as this kind
    void (CqObject::*childStep)(ChildOffer&);
    Route route;

    static const EventKind& of(Type type);
};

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

/// An event that some children of a node are offered, one after the other.
///
/// Filters, hooks and handlers may remove or delete any node. `child` is null once
/// it must not be touched any more, and then nothing more is asked or told. They may
/// also close the window that the event comes from: for the others it comes from none.
class CqObject::ChildOffer
{
public:
    ChildOffer(CqObject& node, Type type, const CqEvent& event)
        : ChildOffer(node, type, event, node.m_children)
    {
        m_walk.putFrontChildLast();
    }
    /// The same event for other children of the same node.
    ChildOffer(const ChildOffer& other, const std::vector<CqObject*>& children)
        : ChildOffer(other.m_node, other.type, other.received, children)
    {
    }

    const Type type;
    CqEvent received; ///< as the node got it
    CqEvent event;    ///< as `child` gets it; made once, for only its point changes
    CqObject* child = nullptr;
    bool isRouted = true;

    bool isNodeAlive() const { return m_walk.isNodeAlive(); }

    /// False at the end, and once the node has died.
    bool toNext() { return show(m_walk.next()); }
    /// From the front to the back.
    bool toNextBehind() { return show(m_walk.previous()); }
    void rewind() { m_walk.rewind(); }

    /// Once somebody has been called who may have closed the event's window.
    void renewControl() { received.control = event.control = m_control.get(); }

    /// Whether the child is visible and its own filter lets the event in.
    bool isWelcome(Type kind) { return child && child->getVisible() && passesFilter(kind); }
    bool isWelcomeAs(Type kind)
    {
        event.type = EventKind::of(kind).eventType;
        return isWelcome(kind);
    }
    bool passesFilter(Type kind)
    {
        const bool passes = (child->*EventKind::of(kind).shouldTrigger)(event);
        child = m_walk.current();
        return passes && child;
    }

    void deliver(Type kind)
    {
        call([this, kind] { (child->*EventKind::of(kind).receive)(event); });
    }
    /// For events of their own within the one under way: their responders may
    /// answer, although the type is closed, and it is closed again afterwards.
    void deliverReopened(Type kind)
    {
        callReopened(kind, [this, kind] { (child->*EventKind::of(kind).receive)(event); });
    }
    template<class Receive>
    void callReopened(Type kind, Receive receive)
    {
        const CqAlive<CqObject> root = &rootOf(m_node);
        const bool wasOpen = root->getShouldResponse(kind);
        root->resetShouldResponse(kind, true);
        call(receive);
        if (root)
            root->updateShouldResponse(kind, wasOpen);
    }
    /// Whether the children behind this one may have the event, too.
    bool isForwarded() { return !child || child->shouldForwardEventToNeighbors(event); }

private:
    ChildOffer(CqObject& node, Type type, const CqEvent& event, const std::vector<CqObject*>& children)
        : type(type),
          received(event),
          event(event),
          m_node(node),
          m_control(event.control),
          m_point(event.getMousePoint()),
          m_walk(node, children)
    {
        this->event.hasMousePoint = true;
    }

    template<class Receive>
    void call(Receive receive)
    {
        m_pointInSpace.reset(); // the receiver may move everything
        const CqAlive<CqObject> receiver = child;
        renewControl();
        receive();
        renewControl();
        // One that only left the node still says whether it covers those behind.
        child = receiver.get();
    }

    bool show(CqObject* next)
    {
        child = next;
        if (!child)
            return false;
        event.mousePoint = pointIn(*child);
        return true;
    }
    /// The way into a space is gone once for all children there: a move asks this for
    /// every child. Where something is scaled, each child has its own rounding.
    CqPoint pointIn(CqObject& child)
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

    CqObject& m_node;
    const CqAlive<CqControl> m_control;
    const CqPoint m_point; ///< in the node's coordinates
    const CqSpace* m_space = nullptr;
    std::optional<CqPoint> m_pointInSpace; ///< from where the places of the children in `m_space` count
    CqChildWalk m_walk;
};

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

void CqObject::mouseDragging(CqEvent event)
{
    if (!std::exchange(m_mouseDragging, true))
        rootOf(*this).extras().noteDragged(*this);
    dispatch(Type::MouseDragging, event);
}

void CqObject::mouseDragEnter(CqEvent event)
{
    if (!std::exchange(m_mouseDraggingOver, true))
        rootOf(*this).extras().noteDragged(*this);
    dispatch(Type::MouseDragEnter, event);
}

void CqObject::mouseDragOver(CqEvent event)
{
    if (!std::exchange(m_mouseDraggingOver, true))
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

// What the children get.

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

// The marks of a drag.

void CqObject::Extras::noteDragged(CqObject& node)
{
    const auto isNode = [&node](const DragMark& mark) { return mark.node.get() == &node; };
    if (std::ranges::none_of(dragMarks, isNode))
        dragMarks.push_back({&node, node.m_holder});
}

/// The drag is no longer over the node.
void CqObject::Extras::forgetDragged(CqObject& node)
{
    if (!node.m_mouseDragging)
        std::erase_if(dragMarks, [&node](const DragMark& mark) { return mark.node.get() == &node; });
}

/// Where it stood when it was marked, or elsewhere, unless it has heard its release as it left.
bool CqObject::Extras::holdsDragged(CqObject& node) const
{
    return std::ranges::any_of(dragMarks, [&node](const DragMark& mark) {
        return mark.node.get() == &node && (mark.holder.get() == node.m_holder || node.m_mousePressing);
    });
}

void CqObject::Extras::endDrag()
{
    for (const DragMark& mark : std::exchange(dragMarks, {}))
        if (CqObject* const node = mark.node.get())
            node->m_mouseDragging = node->m_mouseDraggingOver = false;
}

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
        if (child->m_mouseOvering)
            child->endLook();
        else
            child->losePointer();
    }
}

void CqObject::triggerOwnResponder(Type type, const CqEvent& event)
{
    if (!m_extras || !getShouldResponse(type))
        return;
    const EventResponder responder = copyOf(m_extras->eventResponders, type);
    if (!responder.target<CqOwnResponder>())
        return;
    const CqAlive<CqObject> root = &rootOf(*this);
    const bool mayOthersRespond = responder(event);
    if (root)
        root->updateShouldResponse(type, mayOthersRespond);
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

bool CqObject::isHolding(const CqObject* child) const
{
    return m_mousePressing && isChild(child) && child->m_isPressed;
}

// New data may replace an element between the press and the release on it.

/// Whether the node, or something pressed in it, does something at the release of a button.
bool CqObject::answersRelease() const
{
    if (!m_extras)
        return false;
    const auto& byKeys = m_extras->keyedEventResponders;
    const auto keyed = byKeys.lower_bound({Type::MouseUp, INT_MIN});
    return (keyed != byKeys.end() && keyed->first.first == Type::MouseUp)
        || m_extras->eventResponders.contains(Type::MouseUp) || m_extras->hasLostPress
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
    bool isWhole =
        !std::exchange(m_extras->hasLostPress, false) || pressAnew(m_extras->mouseDownEvent, release);
    if (!self)
        return false;
    CqEvent below = release;
    CqChildWalk walk(*this, m_extras->pressedChildren);
    while (CqObject* child = walk.next()) {
        below.control = control.get();
        below.setMousePoint(translatePointToChild(release.getMousePoint(), child));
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

/// Once: events within events may come by again.
void CqObject::noteEntered(CqObject* child)
{
    if (!std::exchange(child->m_isEntered, true))
        extras().enteredChildren.push_back(child);
}

/// Each time: a second press before the release counts, too. The first one begins anew: the child may not have
/// heard the end of a former one.
void CqObject::notePressed(CqObject* child)
{
    if (!std::exchange(child->m_isPressed, true))
        child->takePressedChildren();
    extras().pressedChildren.push_back(child);
}

void CqObject::forgetPointed(CqObject* child)
{
    if (std::exchange(child->m_isPressed, false)) {
        std::erase(extras().pressedChildren, child);
        extras().hasLostPress |= child->answersRelease();
    }
    forgetEntered(child);
}

void CqObject::forgetEntered(CqObject* child)
{
    if (std::exchange(child->m_isEntered, false))
        std::erase(extras().enteredChildren, child);
}

std::vector<CqObject*> CqObject::takePressedChildren()
{
    if (!m_extras)
        return {};
    for (CqObject* child : m_extras->pressedChildren)
        child->m_isPressed = false;
    return std::exchange(m_extras->pressedChildren, {});
}

std::vector<CqObject*> CqObject::takeEnteredChildren()
{
    if (!m_extras)
        return {};
    for (CqObject* child : m_extras->enteredChildren)
        child->m_isEntered = false;
    return std::exchange(m_extras->enteredChildren, {});
}

CqPoint CqObject::getTranslatedPointFromEvent(const CqEvent& event, CqObject* child)
{
    return translatePointToChild(event.getMousePoint(), child);
}

// Handlers and responders. Copied before they are called: they may replace
// themselves, or delete the node.

void CqObject::registerEventHandler(CqEventType type, EventHandler handler)
{
    extras().eventHandlers[type] = std::move(handler);
}

void CqObject::triggerEventHandler(CqEvent event)
{
    if (const EventHandler handler = m_extras ? copyOf(m_extras->eventHandlers, event.type) : EventHandler())
        handler();
}

void CqObject::registerEventResponder(Type type, EventResponder responder)
{
    extras().eventResponders[type] = std::move(responder);
}

void CqObject::registerEventResponder(Type type, const std::vector<CqEventKey>& keys,
                                      EventResponder responder)
{
    extras().keyedEventResponders[{type, CqEvent::eventKeyMask(keys)}] = std::move(responder);
}

void CqObject::triggerEventResponder(Type type, CqEvent event)
{
    if (!m_extras || !getShouldResponse(type))
        return;
    std::vector<EventResponder> keyed;
    const auto& byKeys = m_extras->keyedEventResponders;
    for (auto entry = byKeys.lower_bound({type, INT_MIN});
         entry != byKeys.end() && entry->first.first == type; ++entry) {
        const int keys = entry->first.second;
        if (entry->second && (event.keys & keys) == keys)
            keyed.push_back(entry->second);
    }
    const EventResponder plain = copyOf(m_extras->eventResponders, type);
    if (keyed.empty() && !plain)
        return;

    const CqAlive<CqObject> self = this;
    const CqAlive<CqControl> control = event.control;
    // Found first: an answer counts also when the node deletes itself over it.
    const CqAlive<CqObject> root = &rootOf(*this);
    bool mayOthersRespond = true;
    for (const EventResponder& responder : keyed)
        if (self) {
            mayOthersRespond &= responder(event);
            event.control = control.get();
        }
    if (self && plain)
        mayOthersRespond = plain(event);
    if (root)
        root->updateShouldResponse(type, mayOthersRespond);
}

// Whether responders may still answer. The root knows it for the whole tree.

bool CqObject::getShouldResponse(Type type)
{
    return (rootOf(*this).m_closedResponses & bitOf(type)) == 0;
}

/// An event that enters at the root opens its type; one within it leaves it be.
void CqObject::initShouldResponse(Type type, bool isOpen)
{
    if (CqObject* const parent = getParent())
        parent->updateShouldResponse(type, isOpen);
    else
        resetShouldResponse(type, isOpen);
}

void CqObject::resetShouldResponse(Type type, bool isOpen)
{
    unsigned& closed = rootOf(*this).m_closedResponses;
    closed = isOpen ? closed & ~bitOf(type) : closed | bitOf(type);
}

void CqObject::updateShouldResponse(Type type, bool isOpen)
{
    if (!isOpen)
        resetShouldResponse(type, false);
}

void CqObject::finalizeResponses()
{
    rootOf(*this).m_closedResponses = 0;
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

// Defaults of the filters and hooks.

bool CqObject::shouldTriggerMouseDown(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseMove(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseEnter(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseWheel(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseDoubleClick(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseDragEnter(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

bool CqObject::shouldTriggerMouseDragOver(CqEvent event)
{
    return ptInRect(event.getMousePoint());
}

/// Only what was pressed is dragged.
bool CqObject::shouldTriggerMouseDragging(CqEvent)
{
    CqObject* const parent = getParent();
    return !parent || parent->isHolding(this);
}

bool CqObject::shouldTriggerMouseDrop(CqEvent)
{
    CqObject* const parent = getParent();
    return !parent || parent->isHolding(this) || m_mouseDragging || m_mouseDraggingOver;
}

bool CqObject::customMouseDown(CqEvent event, bool&)
{
    preparePress(event);
    return false;
}

// clang-format off
bool CqObject::shouldTriggerMouseUp(CqEvent) { return true; }
bool CqObject::shouldTriggerMouseLeave(CqEvent) { return true; }
bool CqObject::shouldTriggerMouseDragLeave(CqEvent) { return true; }
bool CqObject::shouldTriggerKeyDown(CqEvent) { return true; }
bool CqObject::shouldTriggerKeyUp(CqEvent) { return true; }
bool CqObject::shouldForwardEventToNeighbors(CqEvent) { return true; }

bool CqObject::pointerCame(CqEvent) { return false; }
bool CqObject::pointerMoved(CqEvent) { return false; }
bool CqObject::customMouseUp(CqEvent, bool&) { return false; }
bool CqObject::customMouseWheel(CqEvent, bool&) { return false; }
bool CqObject::customMouseDoubleClick(CqEvent, bool&) { return false; }
bool CqObject::customMouseDragging(CqEvent, bool&) { return false; }
bool CqObject::customMouseDrop(CqEvent, bool&) { return false; }
bool CqObject::customMouseDragEnter(CqEvent, bool&) { return false; }
bool CqObject::customMouseDragOver(CqEvent, bool&) { return false; }
bool CqObject::customMouseDragLeave(CqEvent, bool&) { return false; }
bool CqObject::customKeyDown(CqEvent, bool&) { return false; }
bool CqObject::customKeyUp(CqEvent, bool&) { return false; }
// clang-format on
