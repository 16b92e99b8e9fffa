#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqTime.h"
#include "host/CqContext.h"
#include "host/CqSpaceConversions.h"
#include "scene/CqChildWalk.h"
#include "scene/CqContentSpace.h"
#include "scene/CqObjectExtras.h"

#include <algorithm>

namespace
{

CqPoint cornerOf(CqRect rect)
{
    return {rect.x, rect.y};
}

CqRect moved(CqRect rect, CqPoint by)
{
    return cqOffsetRect(rect, by.x, by.y);
}

CqRect movedBack(CqRect rect, CqPoint by)
{
    return cqOffsetRect(rect, -by.x, -by.y);
}

CqRect withoutPadding(CqRect rect, CqPadding padding)
{
    return {rect.x + padding.left, rect.y + padding.top, rect.width - padding.left - padding.right,
            rect.height - padding.top - padding.bottom};
}

CqSpace* spaceOf(const CqObject* node)
{
    return node ? node->getSpace() : nullptr;
}

/// From any space to any other. `CqSpace` knows the ways between a space and one
/// that encloses it; from the outermost coordinates it enters one space only. The
/// rest goes through those coordinates, and from there in by the outermost space.
CqRect convert(CqRect rect, const CqSpace* source, const CqSpace* target)
{
    if (cqIsSpaceWithin(source, target) || (source && cqIsSpaceWithin(target, source)))
        return CqSpace::translateRectToTarget(rect, source, target);
    const CqSpace* outermost = target;
    while (outermost->getParent())
        outermost = outermost->getParent();
    rect = CqSpace::translateRectToTarget(rect, source, nullptr);
    rect = CqSpace::translateRectToTarget(rect, nullptr, outermost);
    return CqSpace::translateRectToTarget(rect, outermost, target);
}

/// Between nodes in different spaces. Those know nothing of nodes: they count from
/// their topmost one.
CqRect translateAcrossSpaces(CqRect rect, CqObject* source, CqObject* target)
{
    if (source)
        rect = moved(rect, cqPlaceInSpace(*source));
    rect = convert(rect, spaceOf(source), spaceOf(target));
    return target ? movedBack(rect, cqPlaceInSpace(*target)) : rect;
}

int depthOf(CqObject* node)
{
    int depth = 0;
    for (; node; node = node->getParent())
        ++depth;
    return depth;
}

/// The lowest node that both are or have above them; null when there is none.
CqObject* findCommonNode(CqObject* a, CqObject* b)
{
    int depthA = depthOf(a);
    int depthB = depthOf(b);
    for (; depthA > depthB; --depthA)
        a = a->getParent();
    for (; depthB > depthA; --depthB)
        b = b->getParent();
    while (a != b) {
        a = a->getParent();
        b = b->getParent();
    }
    return a;
}

} // namespace

void CqObject::setSpace(CqSpace* space)
{
    CqSpace* const former = std::exchange(m_space, space);
    if (!former && !space)
        return; // nothing to hand down; trees without spaces are built often
    for (CqObject* child : m_children) {
        CqSpace* const own = child->getSpace();
        if (!own || own == former)
            child->setSpace(space);
        else if (own->getParent() == former)
            cqNestSpace(*own, space);
    }
}

// Rectangles.

CqRect CqObject::getRectExcludePadding()
{
    return withoutPadding(m_rect, m_padding);
}

CqRect CqObject::getBoundingRect()
{
    return {0, 0, m_rect.width, m_rect.height};
}

CqRect CqObject::getBoundingRectIncludeChildren()
{
    if (!getVisible())
        return {};
    CqRect all = getBoundingRect();
    for (CqObject* child : m_children)
        all = cqUnionRect(all, child->translateRectToParent(child->getBoundingRectIncludeChildren(), this));
    return all;
}

CqRect CqObject::getContentRect()
{
    return withoutPadding(getBoundingRect(), m_padding);
}

// Update brackets and layout.

void CqObject::beginUpdate()
{
    ++m_updateCount;
}

void CqObject::endUpdate()
{
    if (m_updateCount > 0)
        --m_updateCount;
    if (m_updateCount > 0)
        return;
    m_paintedInUpdate = false;
    repaint();
}

/// Tells all nodes above that there is a marked one below them. They need not be marked
/// themselves: who only looks for marked nodes lays out nothing else.
///
/// Where a node knows it already, those above it do, too. Only a hidden node doesn't tell:
/// the mark that it gets when it is shown does.
void CqObject::raiseLayoutMark()
{
    for (CqObject* above = m_holder; above && !above->m_isLayoutMarkedBelow; above = above->m_holder)
        above->m_isLayoutMarkedBelow = true;
}

bool CqObject::needsLayout()
{
    return m_requireToVerifyLayout || (m_isLayoutMarkedBelow && (m_visible || getVisible()));
}

void CqObject::layout()
{
    if (isLayoutingWithFPSControl() && CqDiagram::s_isLayoutLimited) {
        const long long now = cqGetCurrentTime();
        // Unsigned: after a full hour the clock starts again, and it is time.
        if (static_cast<unsigned long long>(now - extras().lastLayoutTime) < cqLayoutInterval) {
            if (CqDiagram* const page = cqDiagramAround(this); page && needsLayout()) {
                page->m_isLayoutPutOff = true;
                page->extras().flushLater(*page);
            }
            return;
        }
        extras().lastLayoutTime = now;
    }
    if (getVisible() && requireLayout()) {
        const CqChildWalk life(*this, {}); // without children: only tells whether this node survives its hook
        customLayout();
        if (!life.isNodeAlive())
            return;
    }
    if (m_isLayoutMarkedBelow && getVisible()) { // still: the hook may have hidden the node
        m_isLayoutMarkedBelow = false;
        CqChildWalk walk(*this, m_children);
        // Some may be marked after their turn, or not be ready for a layout. When the host throws, some have
        // had no turn.
        const CqFinally marked([&] {
            if (walk.isNodeAlive())
                m_isLayoutMarkedBelow = std::ranges::any_of(m_children, &CqObject::needsLayout);
        });
        while (CqObject* child = walk.next())
            if (child->needsLayout())
                child->layout();
        if (!walk.isNodeAlive())
            return;
    }
    m_requireToVerifyLayout = false;
}

/// Data come also while nothing else happens.
void CqObject::Extras::flushLater(CqDiagram& page)
{
    CqContext* const context = page.getContext();
    const std::vector<CqControl*> controls =
        context ? context->getControlsWithDiagramWithAnyUseCases(&page) : std::vector<CqControl*>();
    if (controls.empty())
        return;
    if (!flushTimer) {
        flushTimer.reset(cqCreateTimer());
        flushTimer->setTimerFunc([&page](CqTimer* timer) {
            timer->stop();
            page.flushDirtyRect();
        });
    }
    flushTimer->start(cqLayoutInterval, controls.front()); // last: it asks the host for the window
}

void CqObject::autoResize()
{
    if (!m_autoResize)
        return;
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->autoResize();
}

void CqObject::beginLayoutWithFPSControl()
{
    ++m_layoutWithFPSControlCount;
}

void CqObject::endLayoutWithFPSControl()
{
    if (m_layoutWithFPSControlCount > 0)
        --m_layoutWithFPSControlCount;
    if (m_layoutWithFPSControlCount == 0)
        layout();
}

// Hit tests.

bool CqObject::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(getBoundingRect(), rect);
}

bool CqObject::ptInRect(CqPoint point)
{
    return getVisible() && cqPointInRect(point, getBoundingRect());
}

// To a node above.

CqPoint CqObject::translatePointToParent(CqPoint point, CqObject* ancestor)
{
    return cornerOf(translateRectToParent({point.x, point.y, 0, 0}, ancestor));
}

CqSize CqObject::translateSizeToParent(CqSize size, CqObject* ancestor)
{
    const CqRect rect = translateRectToParent({0, 0, size.width, size.height}, ancestor);
    return {rect.width, rect.height};
}

CqRect CqObject::translateRectToParent(CqRect rect, CqObject* ancestor)
{
    if (ancestor == this)
        return rect;
    rect = moved(rect, cornerOf(getRect()));
    CqObject* above = getParent();
    for (; above && above != ancestor && above->getSpace() == m_space; above = above->getParent())
        rect = moved(rect, cornerOf(above->getRect()));

    CqSpace* const target = spaceOf(ancestor);
    if (target == m_space)
        return rect;
    if (above) // else this is the topmost space, where the outermost coordinates are
        rect = convert(rect, m_space, target);
    return ancestor ? movedBack(rect, cqPlaceInSpace(*ancestor)) : rect;
}

double CqObject::translateDimensionToParent(double length, CqObject* ancestor)
{
    return CqSpace::translateDimensionToTarget(length, m_space, spaceOf(ancestor));
}

// To a node below.

CqPoint CqObject::translatePointToChild(CqPoint point, CqObject* child)
{
    return child ? point - child->translatePointToParent({}, this) : point;
}

CqSize CqObject::translateSizeToChild(CqSize size, CqObject* child)
{
    const CqRect rect = translateRectToChild({0, 0, size.width, size.height}, child);
    return {rect.width, rect.height};
}

CqRect CqObject::translateRectToChild(CqRect rect, CqObject* child)
{
    if (spaceOf(child) != m_space)
        return translateAcrossSpaces(rect, this, child);
    // Painting asks this for every child.
    if (child && child->getParent() == this)
        return movedBack(rect, cornerOf(child->getRect()));
    const CqPoint corner = translatePointToChild(cornerOf(rect), child);
    return {corner.x, corner.y, rect.width, rect.height};
}

double CqObject::translateDimensionToChild(double length, CqObject* child)
{
    return CqSpace::translateDimensionToTarget(length, m_space, spaceOf(child));
}

// Between any two nodes.

CqPoint CqObject::translatePoint(CqPoint point, CqObject* source, CqObject* target)
{
    if (source == target)
        return point;
    CqObject* const common = findCommonNode(source, target);
    if (source)
        point += source->translatePointToParent({}, common);
    if (target)
        point -= target->translatePointToParent({}, common);
    return point;
}

CqPoint CqObject::translatePoint(CqPoint point, CqObject* target)
{
    return translatePoint(point, this, target);
}

CqSize CqObject::translateSize(CqSize size, CqObject* source, CqObject* target)
{
    const CqRect rect = translateRect({0, 0, size.width, size.height}, source, target);
    return {rect.width, rect.height};
}

CqRect CqObject::translateRect(CqRect rect, CqObject* source, CqObject* target)
{
    if (spaceOf(source) != spaceOf(target))
        return translateAcrossSpaces(rect, source, target);
    const CqPoint corner = translatePoint(cornerOf(rect), source, target);
    return {corner.x, corner.y, rect.width, rect.height};
}

double CqObject::translateDimension(double length, CqObject* source, CqObject* target)
{
    return CqSpace::translateDimensionToTarget(length, spaceOf(source), spaceOf(target));
}
