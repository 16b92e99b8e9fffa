#pragma once

#include "scene/CqObject.h"

#include <utility>

/// Marks a responder as the library's own. It also hears, without an event, of what has come under a resting
/// pointer, and of what has gone from there. See `CqObject::pointerCame` for what it may do then.
struct CqOwnResponder
{
    CqObject::EventResponder respond;

    bool operator()(const CqEvent& event) const { return respond(event); }
};

template<class Respond>
void cqRegisterOwnResponder(CqObject& node, CqEventResponderType type, Respond respond)
{
    node.registerEventResponder(type, CqOwnResponder{std::move(respond)});
}
