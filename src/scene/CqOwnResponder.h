#pragma once

#include "scene/CqObject.h"

#include <utility>

/// Marks a responder as the library's own. It also hears the quiet events, which are none for the host: what
/// has come under a resting pointer, and what has hidden there.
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
