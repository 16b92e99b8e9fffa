#include "scene/CqRetirement.h"

#include "scene/CqChildWalk.h"
#include "scene/CqObject.h"

void CqRetirement::retire(CqObject* object)
{
    if (!object || object->m_isRetired)
        return;
    object->resetMouseOvering(); // nobody hears any more that the pointer leaves it
    if (object->m_holder)
        object->m_holder->removeChild(object);
    if (s_openScopes == 0) {
        delete object;
        return;
    }
    object->m_isRetired = true;
    s_retired.push_back(object);
    declareDead(*object);
}

/// Ends also what is still under way in these nodes: none of them answers any more.
void CqRetirement::declareDead(CqObject& object)
{
    object.withdrawObjectHandle();
    CqChildWalk::nodeDied(object);
    for (CqObject* child : object.m_children)
        declareDead(*child);
}

CqRetirement::Scope::Scope()
{
    ++s_openScopes;
}

CqRetirement::Scope::~Scope()
{
    // Still open, so that what a destructor retires joins the end of the list.
    if (s_openScopes == 1) {
        for (std::size_t i = 0; i < s_retired.size(); ++i)
            delete s_retired[i];
        s_retired.clear();
    }
    --s_openScopes;
}
