#pragma once

#include <cstddef>
#include <vector>

class CqObject;

/// A walk over some children of a node that survives whatever happens on its way.
///
/// It goes over a copy. A child that leaves the node meanwhile (or dies) is
/// blanked in it, so nobody is served twice and nobody who left is served at all.
/// When the node itself dies, the walk ends. Walks nest: each has its own copy.
/// Over no children (`{}`) it just tells whether the node survives a hook.
///
/// ```cpp
/// CqChildWalk walk(*this, m_children);
/// while (CqObject* child = walk.previous())
///     child->keyDown(event);
/// if (!walk.isNodeAlive())
///     return;
/// ```
class CqChildWalk
{
public:
    CqChildWalk(CqObject& node, std::vector<CqObject*> children);
    ~CqChildWalk();
    CqChildWalk(const CqChildWalk&) = delete;
    CqChildWalk& operator=(const CqChildWalk&) = delete;

    /// The next child from the first to the last; null at the end.
    CqObject* next()
    {
        m_current = nullptr;
        while (!m_current && m_done < m_children.size())
            m_current = m_children[m_done++];
        return m_current;
    }
    /// The next child from the last to the first, so from the front to the back.
    CqObject* previous()
    {
        m_current = nullptr;
        while (!m_current && m_done < m_children.size())
            m_current = m_children[m_children.size() - ++m_done];
        return m_current;
    }
    /// Gives the node's front child the last place, where it has one. Before the walk begins.
    void putFrontChildLast();
    /// Starts again, over the children that are left.
    void rewind() { m_done = 0; }
    /// The child that was given last; null once it has left or the node has died.
    CqObject* current() const { return m_current; }

    bool isNodeAlive() const { return m_node != nullptr; }

private:
    friend class CqObject;
    friend class CqRetirement;
    static void childLeft(CqObject& node, const CqObject* child);
    static void childrenLeft(CqObject& node);
    static void nodeDied(CqObject& node);

    CqObject* m_node;
    CqChildWalk* m_outer;
    std::vector<CqObject*> m_children;
    CqObject* m_current = nullptr;
    std::size_t m_done = 0;
};
