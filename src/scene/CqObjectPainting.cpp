/*
 * Hands changed areas up the tree and paints a subtree from back to front. A dirty rectangle is
 * translated into the parent's coordinates at each step up, and a node without a parent does
 * nothing with it in these versions. On the way down, paint() decides whether to paint,
 * paintNode() draws the background before the children, and paintChildren() gives each visible
 * child that meets the dirty area that area in the child's own coordinates.
 */
#include "foundation/CqGeometry.h"
#include "foundation/CqSpace.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqChildWalk.h"
#include "scene/CqObject.h"

#include <optional>
#include <utility>

// Dirty rectangles: each node hands them to its parent, the root collects them.

CqRect CqObject::customDirtyRect()
{
    return getBoundingRect();
}

void CqObject::addDirtyRect(CqRect rect)
{
    if (CqObject* const parent = getParent())
        parent->addDirtyRect(translateRectToParent(rect, parent));
}

void CqObject::clearDirtyRect()
{
    if (CqObject* const parent = getParent())
        parent->clearDirtyRect();
}

void CqObject::flushDirtyRect()
{
    if (CqObject* const parent = getParent())
        parent->flushDirtyRect();
}

void CqObject::invalidate()
{
    addDirtyRect(customDirtyRect());
}

void CqObject::invalidateChildren()
{
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->invalidate();
}

void CqObject::repaintDirtyRect()
{
    flushDirtyRect();
}

void CqObject::repaint()
{
    // Marked before the flush, so that the flush already covers this node.
    invalidate();
    repaintDirtyRect();
}

// Painting.

void CqObject::paint(CqPaintConfig* config, CqRect dirty)
{
    // The order of the tests matters: the flag is set only by a window paint during an update, so
    // other paints are neither skipped nor counted. The first one goes through, later ones return
    // until endUpdate() clears the flag.
    if (config->isForWindow() && isUpdating() && std::exchange(m_paintedInUpdate, true))
        return;
    paintNode(config, dirty);
}

void CqObject::paintNode(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    paintChildren(config, dirty);
}

void CqObject::paintBackground(CqPainter& painter)
{
    const CqDoubleRect bounds = getBoundingRect();
    const CqColor background = getBackgroundColor();
    if (background.A > 0.0) {
        painter.setColor(background);
        painter.addRectanglePath(bounds);
        painter.fill();
    }
    if (getShowBorder()) {
        painter.addRectanglePath(bounds);
        painter.setColor(getBorderColor());
        painter.stroke();
    }
}

void CqObject::paintChildren(CqPaintConfig* config, CqRect dirty)
{
    if (m_children.empty())
        return;
    // Nearly always, all children are in one space: the way there is gone once.
    CqSpace* space = getSpace();
    CqRect seen = dirty; // from where the children's places count
    CqChildWalk walk(*this, m_children);
    walk.putFrontChildLast();
    while (CqObject* child = walk.next()) {
        if (!child->getVisible())
            continue;
        const CqRect place = child->getRect();
        if (child->getSpace() != space) {
            space = child->getSpace();
            // The result counts from the child's corner; adding its place back makes it usable for
            // the next siblings in the same space.
            seen = cqOffsetRect(translateRectToChild(dirty, child), place.x, place.y);
        }
        // With seen at {10, 10, 50, 50} and a child placed at (30, 20), the child gets {-20, -10,
        // 50, 50}.
        const CqRect childDirty = cqOffsetRect(seen, -place.x, -place.y);
        if (!child->inRect(childDirty))
            continue;
        // A child enters only its own space. Where that lies in the content of a panel, this comes first.
        CqSpace* const around = space && space != getSpace() ? space->getParent() : nullptr;
        // Made only for such a child, and gone at the end of this turn, after the child has
        // painted.
        std::optional<CqScopedPainter> content;
        if (around && around != getSpace())
            content.emplace(config, around);
        child->paint(config, childDirty);
    }
}
