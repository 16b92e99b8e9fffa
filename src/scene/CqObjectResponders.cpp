/*
 * Stores the handlers and responders of a node, calls them for an event, and keeps track of which
 * event types may still be answered. That state is one set of bits at the root, shared by the
 * whole tree: a responder that returns false closes its type, and later triggers of that type
 * return early until it is opened again. So initShouldResponse() has to come before the triggers
 * of an event. The remaining methods are the defaults that decide whether a node takes an event,
 * and hooks that mostly do nothing.
 */
#include "scene/CqObjectEvents.h"

#include "scene/CqOwnResponder.h"

#include <climits>

using Type = CqEventResponderType;

namespace
{

// The value of the type is a bit position, so it must stay below the width of unsigned. A type
// with the value 3 gives 8.
unsigned bitOf(Type type)
{
    return 1u << static_cast<int>(type);
}

/// An empty one when there is none.
template<class Functions, class Key>
typename Functions::mapped_type copyOf(const Functions& functions, const Key& key)
{
    const auto found = functions.find(key);
    return found == functions.end() ? typename Functions::mapped_type() : found->second;
}

} // namespace

// Handlers and responders. Copied before they are called: they may replace
// themselves, or delete the node.

void CqObject::registerEventHandler(CqEventType type, EventHandler handler)
{
    extras().eventHandlers[type] = std::move(handler);
}

void CqObject::triggerEventHandler(CqEvent event)
{
    // A node without extras has never had a handler, so an empty one stands in and nothing is
    // called.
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
    // The mask is part of the key: the same type with the same keys replaces the former responder,
    // while other keys stand beside it.
    extras().keyedEventResponders[{type, CqEvent::eventKeyMask(keys)}] = std::move(responder);
}

void CqObject::triggerEventResponder(Type type, CqEvent event)
{
    if (!m_extras || !getShouldResponse(type))
        return;
    // All are collected before the first call, so one that is registered by a responder answers
    // from the next trigger on.
    std::vector<EventResponder> keyed;
    const auto& byKeys = m_extras->keyedEventResponders;
    // Entries are ordered by type, then by mask. INT_MIN is the lowest mask, so this finds the
    // first entry of the type.
    for (auto entry = byKeys.lower_bound({type, INT_MIN});
         entry != byKeys.end() && entry->first.first == type; ++entry) {
        const int keys = entry->first.second;
        // All keys of the mask must be down, but more may be. A mask of 5 fits event keys of 7,
        // not of 4; a mask of 0 fits any.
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
            // One refusal among the keyed responders is enough, yet the others are still called.
            // The control is read again after each, as a responder may have deleted it.
            mayOthersRespond &= responder(event);
            event.control = control.get();
        }
    // This answer replaces those of the keyed responders, which count only when no plain one is
    // called.
    if (self && plain)
        mayOthersRespond = plain(event);
    if (root)
        root->updateShouldResponse(type, mayOthersRespond);
}

void CqObject::triggerOwnResponder(Type type, const CqEvent& event)
{
    if (!m_extras || !getShouldResponse(type))
        return;
    const EventResponder responder = copyOf(m_extras->eventResponders, type);
    // An empty responder has no target either, so this also covers a type that has none.
    if (!responder.target<CqOwnResponder>())
        return;
    const CqAlive<CqObject> root = &rootOf(*this);
    const bool mayOthersRespond = responder(event);
    if (root)
        root->updateShouldResponse(type, mayOthersRespond);
}

// Whether responders may still answer. The root knows it for the whole tree.

bool CqObject::getShouldResponse(Type type)
{
    // A set bit means closed, so zero leaves every type open.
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

// Can only close. A later true doesn't undo an earlier false; that takes resetShouldResponse() or
// finalizeResponses().
void CqObject::updateShouldResponse(Type type, bool isOpen)
{
    if (!isOpen)
        resetShouldResponse(type, false);
}

void CqObject::finalizeResponses()
{
    rootOf(*this).m_closedResponses = 0;
}

// Defaults of the filters and hooks.

bool CqObject::shouldTriggerMouseDown(CqEvent event)
{
    // The point must be in this node's own coordinates, as ptInRect() compares it with a rectangle
    // that starts at (0, 0). A hidden node refuses.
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
    // A node without a parent has nobody who could hold it, so it accepts.
    return !parent || parent->isHolding(this);
}

bool CqObject::shouldTriggerMouseDrop(CqEvent)
{
    CqObject* const parent = getParent();
    // A drop may also land where nothing was pressed: the marks that mouseDragEnter() and
    // mouseDragOver() leave are enough.
    return !parent || parent->isHolding(this) || m_mouseDragging || m_mouseDraggingOver;
}

bool CqObject::customMouseDown(CqEvent event, bool&)
{
    // pressAnew() calls preparePress() without this hook, so what a restored press needs as well
    // belongs there.
    preparePress(event);
    return false;
}

// clang-format off
bool CqObject::shouldTriggerMouseUp(CqEvent) { return true; }
// No hit test here: when the pointer leaves, it may already be outside the node.
bool CqObject::shouldTriggerMouseLeave(CqEvent) { return true; }
bool CqObject::shouldTriggerMouseDragLeave(CqEvent) { return true; }
bool CqObject::shouldTriggerKeyDown(CqEvent) { return true; }
bool CqObject::shouldTriggerKeyUp(CqEvent) { return true; }
// False keeps the event from the siblings behind, as in pressAnew(), which then ends its walk.
bool CqObject::shouldForwardEventToNeighbors(CqEvent) { return true; }

// True asks for a repaint: look() then invalidates the node and its children.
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
