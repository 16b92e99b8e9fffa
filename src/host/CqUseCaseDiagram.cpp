/*
 * Shows a source diagram inside this one: layout, input and painting pass through to it, while a
 * subclass supplies the zoom ratio and the origin. Painting asks for both, converts the dirty
 * rectangle to the source's space and then draws the source scaled and shifted. Calls that may
 * reach the host can delete this diagram, the source or the control, so such methods hold
 * `CqAlive` handles and test them before they touch a member again.
 */
#include "host/CqUseCaseDiagram.h"

#include "foundation/CqRounding.h"
#include "host/CqContext.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"

#include <algorithm>

namespace
{

// True when some control of the context has this diagram as its active one. A diagram without a
// context counts as not shown.
bool isShownDirectly(CqDiagram& diagram)
{
    const CqContext* const context = diagram.getContext();
    return context && std::ranges::any_of(context->getControls(), [&](CqControl* control) {
               return context->getActiveDiagram(control) == &diagram;
           });
}

/// Converts the corner and the size by themselves. Either may ask the host for the size of
/// the control, and the host may delete both the diagram and the control over it.
template<class Convert>
CqRect convertParts(const CqAlive<CqControl>& control, CqRect rect, const CqAlive<CqUseCaseDiagram>& diagram,
                    Convert convert)
{
    const CqPoint corner = convert(control.get(), CqPoint(rect.x, rect.y));
    // Converting the corner may have deleted the diagram that `convert` captures, so the size is
    // converted only while it lives and stays empty otherwise.
    const CqSize size = diagram ? convert(control.get(), CqSize(rect.width, rect.height)) : CqSize();
    return {corner.x, corner.y, size.width, size.height};
}

} // namespace

CqUseCaseDiagram::CqUseCaseDiagram(CqContext* context, CqDiagram* source)
    : CqDiagram(context), m_source(source)
{
}

CqUseCaseDiagram::~CqUseCaseDiagram()
{
    removeChildren();
}

void CqUseCaseDiagram::setSourceDiagram(CqDiagram* source)
{
    // Set first, so that whatever `removeChildren` sets off already finds the new source.
    m_source = source;
    removeChildren(); // marks layout, too
}

// The source as a child.

std::size_t CqUseCaseDiagram::getChildrenCount()
{
    return CqDiagram::getChildrenCount() + (m_source ? 1 : 0);
}

CqObject* CqUseCaseDiagram::getChild(std::size_t index)
{
    // The source comes right after the own children: with three of them it has index 3 and the
    // count is 4. Once it has died, the count is 3 again.
    return index == CqDiagram::getChildrenCount() ? m_source.get() : CqDiagram::getChild(index);
}

void CqUseCaseDiagram::setRequireToVerifyLayout(bool require, bool recursive)
{
    // A copy, so that nothing after the base call reads a member of this diagram.
    const CqAlive<CqDiagram> source = m_source;
    CqDiagram::setRequireToVerifyLayout(require, recursive);
    if (recursive && source)
        source->setRequireToVerifyLayout(require, recursive);
}

void CqUseCaseDiagram::layout()
{
    const CqAlive<CqUseCaseDiagram> self(this);
    CqDiagram::layout();
    // `self` is tested first, because the other two conditions read this diagram. While it is
    // invisible, it doesn't lay out its source.
    if (self && m_source && getVisible())
        m_source->layout();
}

void CqUseCaseDiagram::customLayout()
{
    CqDiagram::customLayout();
    CqDiagram* const source = getSourceDiagram();
    if (!source || source->getAlign() != CqAlign::Client || isShownDirectly(*source))
        return;
    const CqRect rect = getRect();
    const CqRect place = source->getRect();
    // Only the size is taken over: a diagram of 400 by 300 gives a source at (10, 20) the
    // rectangle (10, 20, 400, 300).
    source->setRect({place.x, place.y, rect.width, rect.height});
}

// Events.

void CqUseCaseDiagram::passToSource(void (CqDiagram::*handler)(CqEvent), const CqEvent& event)
{
    // The handlers are virtual, so the call through the member pointer reaches the source's own
    // override. Without a living source the event is dropped.
    if (CqDiagram* const source = getSourceDiagram())
        (source->*handler)(event);
}

// clang-format off
void CqUseCaseDiagram::mouseDown(CqEvent event)        { passToSource(&CqDiagram::mouseDown, event); }
void CqUseCaseDiagram::mouseMove(CqEvent event)        { passToSource(&CqDiagram::mouseMove, event); }
void CqUseCaseDiagram::mouseUp(CqEvent event)          { passToSource(&CqDiagram::mouseUp, event); }
void CqUseCaseDiagram::mouseEnter(CqEvent event)       { passToSource(&CqDiagram::mouseEnter, event); }
void CqUseCaseDiagram::mouseLeave(CqEvent event)       { passToSource(&CqDiagram::mouseLeave, event); }
void CqUseCaseDiagram::mouseWheel(CqEvent event)       { passToSource(&CqDiagram::mouseWheel, event); }
void CqUseCaseDiagram::mouseDoubleClick(CqEvent event) { passToSource(&CqDiagram::mouseDoubleClick, event); }
void CqUseCaseDiagram::mouseDragging(CqEvent event)    { passToSource(&CqDiagram::mouseDragging, event); }
void CqUseCaseDiagram::mouseDrop(CqEvent event)        { passToSource(&CqDiagram::mouseDrop, event); }
void CqUseCaseDiagram::keyDown(CqEvent event)          { passToSource(&CqDiagram::keyDown, event); }
void CqUseCaseDiagram::keyUp(CqEvent event)            { passToSource(&CqDiagram::keyUp, event); }
// clang-format on

void CqUseCaseDiagram::controlSize(CqEvent event)
{
    const CqAlive<CqUseCaseDiagram> self(this);
    const CqAlive<CqControl> control(event.control);
    CqDiagram::controlSize(event);
    event.control = control.get(); // null when the host has closed the window meanwhile
    // `passToSource` reads `m_source`, so the source gets the event only if this diagram has
    // outlived its own handling.
    if (self)
        passToSource(&CqDiagram::controlSize, event);
}

// Painting.

void CqUseCaseDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    const CqAlive<CqUseCaseDiagram> self(this);
    const CqAlive<CqDiagram> source = m_source;
    if (!source)
        return;
    // Each asks the host for the size of the control, and the host may delete anybody.
    const CqAlive<CqControl> control(config->control);
    const double zoomRatio = getUseCaseZoomRatio(control.get());
    // If this diagram dies on the way, the remaining values stay empty and the test below returns
    // before they are used.
    const CqPoint origin = self ? getUseCaseOrigin(control.get()) : CqPoint();
    const CqRect seen = self ? useCaseDiagramSpaceToDiagramSpace(control.get(), dirty) : CqRect();
    if (!self || !source)
        return;
    CqScopedPainter painter(config, this);
    painter->saveState();
    // Scaling comes before the shift, so the origin counts in units of the source: with ratio 2
    // and origin 10, the source's x of 5 lands at (5 + 10) * 2 = 30.
    painter->scale(zoomRatio, zoomRatio);
    painter->translate(origin.x, origin.y);
    source->paint(config, seen);
    painter->restoreState();
}

// Spaces.

CqSize CqUseCaseDiagram::diagramSpaceToUseCaseDiagramSpace(CqControl*, CqSize size)
{
    // These four conversions change nothing unless a subclass overrides them. The rectangle
    // versions call them, so an override takes effect there, too.
    return size;
}

CqPoint CqUseCaseDiagram::diagramSpaceToUseCaseDiagramSpace(CqControl*, CqPoint point)
{
    return point;
}

CqSize CqUseCaseDiagram::useCaseDiagramSpaceToDiagramSpace(CqControl*, CqSize size)
{
    return size;
}

CqPoint CqUseCaseDiagram::useCaseDiagramSpaceToDiagramSpace(CqControl*, CqPoint point)
{
    return point;
}

CqRect CqUseCaseDiagram::diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqRect rect)
{
    if (!control)
        return rect;
    // The generic parameter lets one lambda serve both parts: overload resolution picks the point
    // version for the corner and the size version for the size.
    return convertParts(control, rect, this, [this](CqControl* seenIn, auto part) {
        return diagramSpaceToUseCaseDiagramSpace(seenIn, part);
    });
}

CqRect CqUseCaseDiagram::useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqRect rect)
{
    if (!control)
        return rect;
    return convertParts(control, rect, this, [this](CqControl* seenIn, auto part) {
        return useCaseDiagramSpaceToDiagramSpace(seenIn, part);
    });
}

CqControlPoint CqUseCaseDiagram::translateEventPointToUseCaseSource(CqControl* control, CqControlPoint point)
{
    const CqAlive<CqUseCaseDiagram> self(this);
    const CqAlive<CqControl> window(control);
    const double zoomRatio = getUseCaseZoomRatio(control);
    const CqPoint origin = self ? getUseCaseOrigin(window.get()) : CqPoint();
    // Undoes the transform of `paint`: with ratio 2 and origin 10, an x of 31 gives (31 - 20) / 2
    // = 5.5, which is floored to 5. Flooring also holds below zero, where -0.5 belongs to unit -1
    // and cutting off would give 0.
    return {cqFloorToInt((point.x - origin.x * zoomRatio) / zoomRatio),
            cqFloorToInt((point.y - origin.y * zoomRatio) / zoomRatio)};
}
