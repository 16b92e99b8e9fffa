#pragma once

#include "foundation/CqExport.h"

#include <vector>

class CqObject;

/// Lets nodes go while an event may still run in them: a click may rebuild the
/// chart whose button is handling it.
class CQ_API CqRetirement
{
public:
    /// Takes ownership. Without an event under way the node is deleted at once.
    /// Else it leaves its parent and counts as dead at once, with all below it,
    /// and is deleted when the outermost event has ended.
    static void retire(CqObject* object);

    /// Open one for as long as an event, a timer or a posted action is handled.
    /// They nest.
    class CQ_API Scope
    {
    public:
        Scope();
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
    };

private:
    static void declareDead(CqObject& object);

    static int s_openScopes;
    static std::vector<CqObject*> s_retired; ///< in the order of their deletion
};
