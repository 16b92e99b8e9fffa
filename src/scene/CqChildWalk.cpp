/*
 * Keeps walks over children valid while nodes come and go. The walks of a node form a chain from
 * the innermost, at `m_walks`, outwards through `m_outer`, and each departure or death is passed
 * along all of it.
 */
#include "scene/CqChildWalk.h"

#include "scene/CqObjectExtras.h"

#include <algorithm>
#include <cassert>

CqChildWalk::CqChildWalk(CqObject& node, std::vector<CqObject*> children)
    : m_node(&node), m_outer(std::exchange(node.m_walks, this)), m_children(std::move(children))
{
}

// A walk whose node has died must not touch it any more.
CqChildWalk::~CqChildWalk()
{
    if (!m_node)
        return;
    assert(m_node->m_walks == this && "walks end in the reverse order of their beginnings");
    m_node->m_walks = m_outer;
}

void CqChildWalk::putFrontChildLast()
{
    CqObject* const front = m_node->m_extras ? m_node->m_extras->frontChild.get() : nullptr;
    const auto found = front ? std::find(m_children.begin(), m_children.end(), front) : m_children.end();
    // The others keep their order: A, F, B, C becomes A, B, C, F.
    if (found != m_children.end())
        std::rotate(found, std::next(found), m_children.end());
}

void CqChildWalk::childLeft(CqObject& node, const CqObject* child)
{
    for (CqChildWalk* walk = node.m_walks; walk; walk = walk->m_outer) {
        // Everywhere: a child that was pressed twice stands there twice.
        std::replace(walk->m_children.begin(), walk->m_children.end(), const_cast<CqObject*>(child),
                     static_cast<CqObject*>(nullptr));
        if (walk->m_current == child)
            walk->m_current = nullptr;
    }
}

/// All at once: no list is searched for each of them.
void CqChildWalk::childrenLeft(CqObject& node)
{
    for (CqChildWalk* walk = node.m_walks; walk; walk = walk->m_outer) {
        walk->m_children.clear();
        walk->m_current = nullptr;
    }
}

void CqChildWalk::nodeDied(CqObject& node)
{
    // The walks outlive the node, so the chain can still be followed.
    for (CqChildWalk* walk = std::exchange(node.m_walks, nullptr); walk; walk = walk->m_outer) {
        walk->m_node = nullptr;
        walk->m_children.clear();
        walk->m_current = nullptr;
    }
}
