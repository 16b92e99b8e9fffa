/*
 * Lays children out by alignment in the area inside the padding and keeps their coordinates
 * relative to it through the content space. Adding goes through the base class, which hands out
 * the panel's own space, and then through giveSpace, which replaces that by the content space.
 * customLayout aligns each child before laying it out, and layout then centres again those whose
 * size has changed.
 */
#include "scene/CqPanel.h"

#include "foundation/CqRounding.h"
#include "scene/CqChildWalk.h"

#include <unordered_map>

namespace
{

CqSize sizeOf(CqRect rect)
{
    return {rect.width, rect.height};
}

/// Places the child in a content area that starts at (0, 0).
void align(CqObject& child, CqSize area)
{
    const CqRect rect = child.getRect();
    switch (child.getAlign()) {
    case CqAlign::Client:
        child.setRect({0, 0, area.width, area.height});
        break;
    case CqAlign::Center:
        // A child larger than the area overhangs on both sides: 140 in a width of 100 starts at
        // -20.
        child.setRect({cqFloorToInt((area.width - rect.width) * 0.5),
                       cqFloorToInt((area.height - rect.height) * 0.5), rect.width, rect.height});
        break;
    case CqAlign::Custom:
        break;
    }
}

} // namespace

CqPanel::~CqPanel()
{
    // Must happen here: m_contentSpace, which the children use, is destroyed before the base
    // class's destructor starts.
    deleteChildren();
}

std::string CqPanel::customSerializeTypeID()
{
    return "CqPanel";
}

void CqPanel::setSpace(CqSpace* space)
{
    CqObject::setSpace(space);
    cqNestSpace(m_contentSpace, space);
}

bool CqPanel::addChild(CqObject* child)
{
    if (!child || isChild(child))
        return true;
    if (!addChild(child, -1))
        return false;
    giveSpace(child);
    return true;
}

void CqPanel::giveSpace(CqObject* child)
{
    CqSpace* const own = child->getSpace();
    if (!own || own == getSpace())
        child->setSpace(&m_contentSpace);
    else
        cqNestSpace(*own, &m_contentSpace);
}

// The last branch serves a child that addChild(child, index) has left in the panel's own space.
void CqPanel::takeSpace(CqObject* child)
{
    CqSpace* const own = child->getSpace();
    if (own == &m_contentSpace)
        child->setSpace(nullptr);
    else if (own && own->getParent() == &m_contentSpace)
        own->setParent(nullptr);
    else
        CqObject::takeSpace(child);
}

/// A centred child may find its size only now, in its own layout. Others stay where their user has dragged them.
void CqPanel::layout()
{
    // Noted before the base layout, so that a centred child moves again only if its size differs
    // afterwards, say 100 wide instead of 80.
    std::unordered_map<const CqObject*, CqSize> centred;
    for (CqObject* child : m_children)
        if (child->getAlign() == CqAlign::Center)
            centred[child] = sizeOf(child->getRect());
    CqChildWalk walk(*this, m_children);
    CqObject::layout();
    while (CqObject* child = walk.next()) {
        const auto former = centred.find(child);
        if (child->getAlign() == CqAlign::Center
            && (former == centred.end() || former->second != sizeOf(child->getRect())))
            align(*child, sizeOf(getRectExcludePadding()));
    }
}

void CqPanel::customLayout()
{
    const CqSize area = sizeOf(getRectExcludePadding());
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next()) {
        align(*child, area);
        child->layout();
    }
}

void CqPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    paintNode(config, dirty);
}
