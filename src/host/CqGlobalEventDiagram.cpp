/*
 * Ties an overlay to its active diagram: events are converted into the overlay's space before they
 * are handled, and dirty rectangles are converted back before the active diagram gets them. Both
 * ways depend on useCaseDiagramOf, which finds the diagram that does the conversion for a control,
 * or null where nothing needs converting. A conversion may ask the host, which may close the
 * control or delete the overlay, so the code holds CqAlive handles and tests them again before it
 * goes on.
 */
#include "host/CqGlobalEventDiagram.h"

#include "foundation/CqGeometry.h"
#include "host/CqContext.h"
#include "host/CqUseCaseDiagram.h"

using Type = CqEventResponderType;

namespace
{

// Points, sizes and rectangles alike. Without a use-case diagram both spaces are the same.

constexpr auto toUseCaseSpace = [](CqUseCaseDiagram* diagram, CqControl* control, auto value) {
    // A generic lambda picks the overload by the type of the value, and can be handed to convert
    // as an object, which a set of overloaded functions can't.
    return diagram ? diagram->diagramSpaceToUseCaseDiagramSpace(control, value) : value;
};
constexpr auto toSourceSpace = [](CqUseCaseDiagram* diagram, CqControl* control, auto value) {
    return diagram ? diagram->useCaseDiagramSpaceToDiagramSpace(control, value) : value;
};

/// The event comes from no control when the host has closed it over one of the questions.
template<class Conversion>
CqEvent convert(CqEvent event, const CqAlive<CqUseCaseDiagram>& diagram, Conversion conversion)
{
    if (!diagram)
        return event;
    const CqAlive<CqControl> control(event.control);
    const CqPoint point = event.getMousePoint(); // may ask the host, and so end both
    // If the diagram has ended over the question above, get() is null and the conversion hands the
    // point back as it is.
    event.setMousePoint(conversion(diagram.get(), control.get(), point));
    // Read from the handle again, since the conversion may have closed the control as well. The
    // event then carries null, not a dangling pointer.
    event.control = control.get();
    return event;
}

} // namespace

CqGlobalEventDiagram::~CqGlobalEventDiagram()
{
    // The derived parts are gone by now. An overlay whose destructor still hides or removes
    // something has to leave by itself before that, as the one for the context menu does.
    leaveActiveDiagram();
}

void CqGlobalEventDiagram::leaveActiveDiagram()
{
    if (m_activeDiagram)
        m_activeDiagram->unregisterGlobalEventDiagram(this);
}

std::string CqGlobalEventDiagram::customSerializeTypeID()
{
    return "CqGlobalEventDiagram";
}

// Events arrive in the space of the active diagram. Those of a drag from outside are
// handled as they are.

// clang-format off
void CqGlobalEventDiagram::mouseDown(CqEvent event)        { receiveEvent(Type::MouseDown, event); }
void CqGlobalEventDiagram::mouseMove(CqEvent event)        { receiveEvent(Type::MouseMove, event); }
void CqGlobalEventDiagram::mouseUp(CqEvent event)          { receiveEvent(Type::MouseUp, event); }
void CqGlobalEventDiagram::mouseEnter(CqEvent event)       { receiveEvent(Type::MouseEnter, event); }
void CqGlobalEventDiagram::mouseLeave(CqEvent event)       { receiveEvent(Type::MouseLeave, event); }
void CqGlobalEventDiagram::mouseWheel(CqEvent event)       { receiveEvent(Type::MouseWheel, event); }
void CqGlobalEventDiagram::mouseDoubleClick(CqEvent event) { receiveEvent(Type::MouseDoubleClick, event); }
void CqGlobalEventDiagram::mouseDragging(CqEvent event)    { receiveEvent(Type::MouseDragging, event); }
void CqGlobalEventDiagram::mouseDrop(CqEvent event)        { receiveEvent(Type::MouseDrop, event); }
void CqGlobalEventDiagram::keyDown(CqEvent event)          { receiveEvent(Type::KeyDown, event); }
void CqGlobalEventDiagram::keyUp(CqEvent event)            { receiveEvent(Type::KeyUp, event); }
void CqGlobalEventDiagram::controlSize(CqEvent event)      { receiveEvent(Type::ControlSize, event); }
// clang-format on

void CqGlobalEventDiagram::receiveEvent(Type type, const CqEvent& event)
{
    const CqAlive<CqGlobalEventDiagram> self(this);
    // Converted once, into a copy, so that responders see a point in this overlay's own space. The
    // conversion may delete the overlay, hence the test before handleEvent.
    const CqEvent converted = diagramSpaceToGlobalDiagramSpace(event);
    if (self)
        handleEvent(type, converted);
}

// Repainting goes through the active diagram, which knows the windows.

void CqGlobalEventDiagram::addDirtyRect(CqRect rect)
{
    const CqAlive<CqGlobalEventDiagram> self(this);
    if (m_activeDiagram)
        rect = toActiveDiagram(rect);
    // Both are tested anew: the conversion may have ended this overlay or taken it off its
    // diagram. The order matters, as the member can be read only while this lives.
    if (self && m_activeDiagram)
        m_activeDiagram->addDirtyRect(rect);
    if (self)
        CqDiagram::addDirtyRect(rect);
}

/// All that the rectangle covers in the windows that show the active diagram: each may
/// show it at a scale of its own.
CqRect CqGlobalEventDiagram::toActiveDiagram(CqRect rect)
{
    // The caller has to make sure that there is an active diagram.
    CqContext* const context = m_activeDiagram->getContext();
    if (!context)
        return rect;
    const CqAlive<CqGlobalEventDiagram> self(this);
    const std::vector<CqControl*> shown = context->getControlsWithDiagramWithAnyUseCases(m_activeDiagram);
    // The plain pointers become handles before the first conversion, which may close a window
    // further down the list.
    const std::vector<CqAlive<CqControl>> controls(shown.begin(), shown.end());
    CqRect covered;
    // With one window at full size and one that shows the diagram at half size, (0, 0, 100, 50)
    // here covers (0, 0, 100, 50) and (0, 0, 200, 100) of the diagram, so the union is the latter.
    for (const CqAlive<CqControl>& control : controls)
        if (self && control)
            covered = cqUnionRect(covered, globalDiagramSpaceToDiagramSpace(rect, control.get()));
    // Nothing covered means that no window shows the diagram, or that the rectangle was empty. It
    // is then passed on unconverted.
    return cqIsEmptyRect(covered) ? rect : covered;
}

// Clears in both places, since addDirtyRect has added to both.
void CqGlobalEventDiagram::clearDirtyRect()
{
    if (m_activeDiagram)
        m_activeDiagram->clearDirtyRect();
    CqDiagram::clearDirtyRect();
}

void CqGlobalEventDiagram::flushDirtyRect()
{
    // Flushing the active diagram may end this overlay, so its own part is flushed only if it is
    // still there.
    const CqAlive<CqGlobalEventDiagram> self(this);
    if (m_activeDiagram)
        m_activeDiagram->flushDirtyRect();
    if (self)
        CqDiagram::flushDirtyRect();
}

void CqGlobalEventDiagram::invalidateChildren()
{
    if (m_activeDiagram)
        m_activeDiagram->invalidateChildren();
    // Goes through addDirtyRect, so the overlay's whole area reaches the active diagram too, in
    // that one's space, on top of what it has marked itself.
    addDirtyRect(getRect());
}

void CqGlobalEventDiagram::invalidate()
{
    if (m_activeDiagram)
        m_activeDiagram->invalidate();
    addDirtyRect(getRect());
}

// Spaces.

/// Null where both spaces are the same.
CqUseCaseDiagram* CqGlobalEventDiagram::useCaseDiagramOf(CqControl* control) const
{
    // Null has three causes: no active diagram, one without a context, or a control that shows
    // some other kind of diagram. The callers treat them alike and leave the value as it is.
    CqContext* const context = m_activeDiagram ? m_activeDiagram->getContext() : nullptr;
    return context ? dynamic_cast<CqUseCaseDiagram*>(context->getActiveDiagram(control)) : nullptr;
}

CqEvent CqGlobalEventDiagram::diagramSpaceToGlobalDiagramSpace(CqEvent event) const
{
    // Events take the way through convert, because their control has to be kept valid along with
    // the point.
    return convert(event, useCaseDiagramOf(event.control), toUseCaseSpace);
}

CqPoint CqGlobalEventDiagram::diagramSpaceToGlobalDiagramSpace(CqPoint point, CqControl* control) const
{
    return toUseCaseSpace(useCaseDiagramOf(control), control, point);
}

CqSize CqGlobalEventDiagram::diagramSpaceToGlobalDiagramSpace(CqSize size, CqControl* control) const
{
    return toUseCaseSpace(useCaseDiagramOf(control), control, size);
}

CqRect CqGlobalEventDiagram::diagramSpaceToGlobalDiagramSpace(CqRect rect, CqControl* control) const
{
    return toUseCaseSpace(useCaseDiagramOf(control), control, rect);
}

CqEvent CqGlobalEventDiagram::globalDiagramSpaceToDiagramSpace(CqEvent event) const
{
    // The way back, for an event that leaves the overlay: the completion of a context menu gets
    // its event like this.
    return convert(event, useCaseDiagramOf(event.control), toSourceSpace);
}

CqPoint CqGlobalEventDiagram::globalDiagramSpaceToDiagramSpace(CqPoint point, CqControl* control) const
{
    return toSourceSpace(useCaseDiagramOf(control), control, point);
}

CqSize CqGlobalEventDiagram::globalDiagramSpaceToDiagramSpace(CqSize size, CqControl* control) const
{
    return toSourceSpace(useCaseDiagramOf(control), control, size);
}

CqRect CqGlobalEventDiagram::globalDiagramSpaceToDiagramSpace(CqRect rect, CqControl* control) const
{
    // Depends on the control, as each may show the diagram at another scale; toActiveDiagram
    // therefore calls it once for each window.
    return toSourceSpace(useCaseDiagramOf(control), control, rect);
}
