/*
 * Works out the place of a container's child space from the nodes above it on each call, and links
 * spaces so that their chain of parents ends.
 */
#include "scene/CqContentSpace.h"

#include "scene/CqObject.h"

CqPoint CqContentSpace::getRelativeOrigin() const
{
    const CqRect content = m_container.getRectExcludePadding();
    CqPoint origin = CqSpace::getRelativeOrigin() + CqPoint(content.x, content.y);
    CqObject* const above = m_container.getParent();
    // A parent in another space is left out, because the container's rectangle already counts in
    // its own space.
    if (above && above->getSpace() == m_container.getSpace())
        origin += cqPlaceInSpace(*above);
    return origin;
}

CqPoint cqPlaceInSpace(CqObject& node)
{
    CqPoint place;
    for (CqObject* above = &node; above && above->getSpace() == node.getSpace(); above = above->getParent()) {
        const CqRect rect = above->getRect();
        place += {rect.x, rect.y};
    }
    return place;
}

bool cqIsSpaceWithin(const CqSpace* inner, const CqSpace* outer)
{
    while (inner && inner != outer)
        inner = inner->getParent();
    return inner == outer;
}

void cqNestSpace(CqSpace& inner, CqSpace* outer)
{
    // A space counts as within itself, so `inner` can't become its own parent.
    if (!cqIsSpaceWithin(outer, &inner))
        inner.setParent(outer);
}
