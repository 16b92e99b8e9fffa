#pragma once

#include "host/CqControl.h"
#include "scene/CqChildWalk.h"
#include "scene/CqObjectExtras.h"

#include <optional>
#include <utility>

// What the files of CqObject's events share.

/// Walks the virtual parents: a diagram ends the way, whatever holds it.
inline CqObject& rootOf(CqObject& node)
{
    CqObject* root = &node;
    while (CqObject* const parent = root->getParent())
        root = parent;
    return *root;
}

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

struct CqObject::EventKind
{
    enum class Route
    {
        Heeded, ///< the hook may keep the event from the children
        Ignored,
    };

    CqEventResponderType type;
    bool (CqObject::*shouldTrigger)(CqEvent);
    bool (CqObject::*hook)(CqEvent, bool& route);
    void (CqObject::*receive)(CqEvent);
    CqEventType eventType; ///< for events that a node sends on as this kind
    void (CqObject::*childStep)(ChildOffer&);
    Route route;

    static const EventKind& of(CqEventResponderType type);
};

/// An event that some children of a node are offered, one after the other.
///
/// Filters, hooks and handlers may remove or delete any node. `child` is null once
/// it must not be touched any more, and then nothing more is asked or told. They may
/// also close the window that the event comes from: for the others it comes from none.
class CqObject::ChildOffer
{
public:
    ChildOffer(CqObject& node, CqEventResponderType type, const CqEvent& event)
        : ChildOffer(node, type, event, node.m_children)
    {
        m_walk.putFrontChildLast();
    }
    /// The same event for other children of the same node.
    ChildOffer(const ChildOffer& other, const std::vector<CqObject*>& children)
        : ChildOffer(other.m_node, other.type, other.received, children)
    {
    }

    const CqEventResponderType type;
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
    bool isWelcome(CqEventResponderType kind) { return child && child->getVisible() && passesFilter(kind); }
    bool isWelcomeAs(CqEventResponderType kind)
    {
        event.type = EventKind::of(kind).eventType;
        return isWelcome(kind);
    }
    bool passesFilter(CqEventResponderType kind)
    {
        const bool passes = (child->*EventKind::of(kind).shouldTrigger)(event);
        child = m_walk.current();
        return passes && child;
    }

    void deliver(CqEventResponderType kind)
    {
        call([this, kind] { (child->*EventKind::of(kind).receive)(event); });
    }
    /// For events of their own within the one under way: their responders may
    /// answer, although the type is closed, and it is closed again afterwards.
    void deliverReopened(CqEventResponderType kind)
    {
        callReopened(kind, [this, kind] { (child->*EventKind::of(kind).receive)(event); });
    }
    template<class Receive>
    void callReopened(CqEventResponderType kind, Receive receive)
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
    ChildOffer(CqObject& node, CqEventResponderType type, const CqEvent& event,
               const std::vector<CqObject*>& children)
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
    CqPoint pointIn(CqObject& child);

    CqObject& m_node;
    const CqAlive<CqControl> m_control;
    const CqPoint m_point; ///< in the node's coordinates
    const CqSpace* m_space = nullptr;
    std::optional<CqPoint> m_pointInSpace; ///< from where the places of the children in `m_space` count
    CqChildWalk m_walk;
};
