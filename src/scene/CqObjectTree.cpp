#include "foundation/CqFinally.h"
#include "foundation/CqSpace.h"
#include "host/CqDiagram.h"
#include "scene/CqChildWalk.h"
#include "scene/CqContentSpace.h"
#include "scene/CqLayout.h"
#include "scene/CqObjectExtras.h"
#include "scene/CqPanel.h"
#include "scene/CqRetirement.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqScrollView.h"

#include <algorithm>

bool CqObject::hasParent(CqObject* parent)
{
    for (CqObject* above = getParent(); above; above = above->getParent())
        if (above == parent)
            return true;
    return false;
}

CqObject* CqObject::getChild(std::size_t index)
{
    return index < m_children.size() ? m_children[index] : nullptr;
}

// Adding.

/// Along the lists that hold the nodes: parents end at diagrams.
bool CqObject::standsBelow(const CqObject* node) const
{
    const CqObject* above = m_holder;
    while (above && above != node)
        above = above->m_holder;
    return above != nullptr;
}

bool CqObject::addChild(CqObject* child)
{
    return addChild(child, -1);
}

bool CqObject::addChild(CqObject* child, int index)
{
    if (!child || isChild(child))
        return true;
    if (child == this || standsBelow(child))
        return false;
    if (child->m_holder && !takeFromHolder(child))
        return false;
    const bool isInside = index >= 0 && static_cast<std::size_t>(index) < m_children.size();
    m_children.insert(isInside ? m_children.begin() + index : m_children.end(), child);
    child->m_holder = this;
    if (child->needsLayout())
        child->raiseLayoutMark();
    child->setParent(this);
    CqObject::giveSpace(child); // never the override: containers keep their own spaces for `addChild(child)`
    if (child->getVisible())
        markLayout();
    return true;
}

/// False when this node or the child has died of it, or somebody else has the child now: the host hears that the
/// pointer leaves it.
bool CqObject::takeFromHolder(CqObject* child)
{
    const CqAlive<CqObject> self = this, taken = child;
    child->m_holder->removeChild(child);
    return self && taken && !child->m_holder;
}

// Removing.

void CqObject::removeChild(std::size_t index)
{
    removeChild(getChild(index));
}

void CqObject::removeChild(CqObject* child)
{
    if (!isChild(child) || !letPointerLeave(child))
        return;
    eraseChild(child);
    releaseChild(child);
    if (child->getVisible())
        markLayout();
}

// When all go, each walks out alone: one that dies may delete or remove its siblings.

void CqObject::removeChildren()
{
    CqChildWalk leaving(*this, m_children);
    while (CqObject* child = leaving.next())
        letPointerLeave(child);
    if (!leaving.isNodeAlive())
        return;
    CqChildWalk walk(*this, takeChildren());
    while (CqObject* child = walk.next())
        detachChild(child);
    if (walk.isNodeAlive())
        markLayout();
}

void CqObject::clearChildren()
{
    CqChildWalk walk(*this, takeChildren());
    while (CqObject* child = walk.next()) {
        detachChild(child);
        CqRetirement::retire(child);
    }
    if (walk.isNodeAlive())
        markLayout();
}

/// Empties the list first: a child that goes must not search it, and nobody may
/// find half of it. Until it is its turn, each child still counts as one.
std::vector<CqObject*> CqObject::takeChildren()
{
    if (m_extras && std::ranges::any_of(m_extras->pressedChildren, &CqObject::answersRelease))
        m_extras->hasLostPress = true;
    takePressedChildren();
    takeEnteredChildren();
    CqChildWalk::childrenLeft(*this);
    return std::exchange(m_children, {});
}

void CqObject::deleteChildren()
{
    if (m_children.empty())
        return;
    for (CqObject* child : m_children)
        child->m_parent = nullptr; // nobody may reach a node that is half gone
    CqChildWalk walk(*this, takeChildren());
    while (CqObject* child = walk.next()) {
        child->m_holder = nullptr;
        delete child;
    }
}

void CqObject::eraseChild(CqObject* child)
{
    if (std::exchange(child->m_hasLeftList, false))
        return;
    // From the end, where most come and go.
    const auto found = std::find(m_children.rbegin(), m_children.rend(), child);
    if (found != m_children.rend())
        m_children.erase(std::next(found).base());
}

/// Undoes what `addChild` did to a child that has left the list.
void CqObject::releaseChild(CqObject* child)
{
    CqChildWalk::childLeft(*this, child);
    detachChild(child);
}

/// The same when no walk holds it any more.
void CqObject::detachChild(CqObject* child)
{
    forgetPointed(child);
    child->m_holder = nullptr;
    takeSpace(child);
    child->setParent(nullptr);
    child->giveWayInTexts();
}

/// For a child in its destructor: nothing of it may be called any more.
void CqObject::forgetChild(CqObject* child)
{
    eraseChild(child);
    CqChildWalk::childLeft(*this, child);
    forgetPointed(child);
    if (child->m_visible)
        markLayout();
}

// Spaces.

void CqObject::giveSpace(CqObject* child)
{
    CqSpace* const own = child->getSpace();
    if (!own)
        child->setSpace(m_space);
    else if (own != m_space && !own->getParent())
        cqNestSpace(*own, m_space); // as it was before the child left
}

void CqObject::takeSpace(CqObject* child)
{
    CqSpace* const space = child->getSpace();
    if (!space || !m_space)
        return;
    // The descendants that share it lose it too: they'd keep it for ever.
    if (space == m_space)
        child->setSpace(nullptr);
    else if (space->getParent() == m_space)
        space->setParent(nullptr);
}

// Order.

/// Puts `child` at `reference`'s place plus `offset`, counted without `child`.
void CqObject::moveChild(CqObject* child, CqObject* reference, int offset)
{
    if (!isChild(child) || !isChild(reference) || child == reference)
        return;
    eraseChild(child);
    const auto place = std::find(m_children.begin(), m_children.end(), reference);
    m_children.insert(place == m_children.end() ? place : place + offset, child);
    if (dynamic_cast<CqLayout*>(this)) { // it places by order
        markLayout();
        invalidate();
    }
}

void CqObject::bringChildToFront(CqObject* child)
{
    if (isChild(child) && !m_children.empty())
        moveChild(child, m_children.back(), 1);
}

void CqObject::bringChildToBack(CqObject* child)
{
    if (isChild(child) && !m_children.empty())
        moveChild(child, m_children.front(), 0);
}

void CqObject::bringChildOverChild(CqObject* child, CqObject* reference)
{
    moveChild(child, reference, 1);
}

void CqObject::bringChildUnderChild(CqObject* child, CqObject* reference)
{
    moveChild(child, reference, 0);
}

void CqObject::bringChildUpper(CqObject* child)
{
    const auto found = std::find(m_children.begin(), m_children.end(), child);
    if (found != m_children.end() && std::next(found) != m_children.end())
        moveChild(child, *std::next(found), 1);
}

void CqObject::bringChildLower(CqObject* child)
{
    const auto found = std::find(m_children.begin(), m_children.end(), child);
    if (found != m_children.end() && found != m_children.begin())
        moveChild(child, *std::prev(found), 0);
}

void CqObject::bringToFront()
{
    if (CqObject* const parent = getParent())
        parent->bringChildToFront(this);
}

void CqObject::bringToBack()
{
    if (CqObject* const parent = getParent())
        parent->bringChildToBack(this);
}

void CqObject::bringUpper()
{
    if (CqObject* const parent = getParent())
        parent->bringChildUpper(this);
}

void CqObject::bringLower()
{
    if (CqObject* const parent = getParent())
        parent->bringChildLower(this);
}

// Reading.

bool CqObject::readChildren()
{
    static const std::string key = "m_children";
    if (CqParts::areChildrenInUse(*this))
        return true;
    CqParts* const parts = m_extras ? m_extras->parts.get() : nullptr;
    const CqFinally ended([parts] {
        if (parts && !hasDiedInRead())
            parts->afterRead();
    });
    if (parts)
        parts->beforeRead(key);
    const auto remove = [this](CqObject* child) {
        child->m_hasLeftList = true;
        child->forgetPointer(); // here already: the host must hear of nothing
        removeChild(child);     // a container may keep its own books
        CqRetirement::retire(child);
        setRequireToVerifyLayout(true);
    };
    return deserializeObjectList<CqObject>(
        key, m_children, {}, remove, [this] { adoptReadChildren(); },
        !m_children.empty() && isPageOrPanelOfIt());
}

/// What stands there is the user's, who opens a text in place of it. Other nodes have children of their own.
bool CqObject::isPageOrPanelOfIt() const
{
    const auto isPanel = [](const CqObject* node) {
        if (dynamic_cast<const CqScrollContentView*>(node))
            node = node->m_holder; // a long list has such a content, too, but fills it itself
        return dynamic_cast<const CqPanel*>(node) || dynamic_cast<const CqLayout*>(node)
            || dynamic_cast<const CqScrollView*>(node);
    };
    const CqObject* node = this;
    while (isPanel(node))
        node = node->m_holder;
    return dynamic_cast<const CqDiagram*>(node) != nullptr;
}

/// Before they are read: a child whose own text makes it go must find its parent.
void CqObject::adoptReadChildren()
{
    const std::vector<CqObject*> children = m_children;
    for (CqObject* child : children) {
        if (isChild(child))
            continue;
        child->m_holder = this;
        if (child->needsLayout())
            child->raiseLayoutMark();
        child->setParent(this);
        giveSpace(child);
        if (child->getVisible())
            markLayout();
    }
}
