#include "host/CqView.h"

#include "foundation/CqTolerance.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqUseCaseDiagram.h"

#include <cmath>
#include <utility>

namespace
{

constexpr int externalDragMode = 2;
constexpr double degreesPerZoomStep = 14.0; // a little less than a notch of the wheel

} // namespace

void CqView::pass(Handler handler, const CqEvent& event)
{
    if (CqDiagram* const diagram = getActiveDiagram())
        (diagram->*handler)(event);
}

// clang-format off
void CqView::mouseEnter(CqEvent event)    { pass(&CqDiagram::mouseEnter, event); }
void CqView::mouseLeave(CqEvent event)    { pass(&CqDiagram::mouseLeave, event); }
void CqView::mouseDragging(CqEvent event) { pass(&CqDiagram::mouseDragging, event); }
void CqView::mouseDrop(CqEvent event)     { pass(&CqDiagram::mouseDrop, event); }
void CqView::keyDown(CqEvent event)       { pass(&CqDiagram::keyDown, event); }
void CqView::keyUp(CqEvent event)         { pass(&CqDiagram::keyUp, event); }
// clang-format on

void CqView::controlSize(CqEvent event)
{
    const CqAlive<CqView> self(this);
    pass(&CqDiagram::controlSize, event);
    if (self)
        screenDidResize();
}

// Presses: a move becomes a drag, and the release of a drag ends in a drop.

void CqView::mouseDown(CqEvent event)
{
    m_mousePressed = true;
    m_mouseDownEvent = event;
    pass(&CqDiagram::mouseDown, event);
}

void CqView::mouseMove(CqEvent event)
{
    if (!m_mousePressed)
        return pass(&CqDiagram::mouseMove, event);
    m_dragging |= getActiveDiagram() != nullptr;
    event.type = CqEventType::MouseDragging;
    pass(&CqDiagram::mouseDragging, event);
}

void CqView::mouseUp(CqEvent event)
{
    release(&CqDiagram::mouseUp, event);
}

void CqView::mouseDoubleClick(CqEvent event)
{
    release(&CqDiagram::mouseDoubleClick, event);
}

/// Forgets the press first: a handler may open a dialog, and the focus that is lost to it would end the press
/// again.
void CqView::release(Handler handler, CqEvent event)
{
    const CqAlive<CqView> self(this);
    const bool isDrag = m_dragging;
    forgetPress();
    pass(handler, event);
    if (self && isDrag) {
        event.type = CqEventType::MouseDrop;
        pass(&CqDiagram::mouseDrop, event);
    }
}

void CqView::forgetPress()
{
    m_mouseDownEvent = {};
    m_mousePressed = false;
    m_dragging = false;
}

void CqView::gainedFocus(CqEvent)
{
    forgetPress();
}

/// The release will go to another window, or has gone there.
void CqView::lostFocus(CqEvent event)
{
    const CqAlive<CqView> self(this);
    const bool isDrag = m_dragging;
    const bool isPressed = isDrag || m_mousePressed;
    const int pressedKeys = m_mouseDownEvent.keys;
    forgetPress();
    event.isMadeUp = true;
    if (isDrag) {
        event.type = CqEventType::MouseDrop;
        pass(&CqDiagram::mouseDrop, event);
    }
    if (self && isPressed) {
        event.type = CqEventType::MouseUp;
        event.keys = pressedKeys;
        pass(&CqDiagram::mouseUp, event);
    }
}

// The wheel zooms with Ctrl and scrolls otherwise, sideways with Shift.

void CqView::mouseWheel(CqEvent event)
{
    const CqAlive<CqView> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    if (diagram)
        diagram->mouseWheel(event);
    if (!self)
        return;
    if (!diagram || !mayUseWheel(*diagram.get()))
        return forgetWheel();
    m_horizontalWheelDegrees += event.getMouseWheelXDegree();
    m_verticalWheelDegrees += event.getMouseWheelYDegree();
    if (event.containsOnlyEventKeys({CqEventKey::Ctrl}))
        zoomByWheel();
    else if (event.containsOnlyEventKeys({CqEventKey::Shift}))
        scrollBy(event.wheelDeltaY, event.wheelDeltaX);
    else
        scrollBy(event.wheelDeltaX, event.wheelDeltaY);
}

/// Unless an object has used it, or a menu: one that is still open is under the pointer.
bool CqView::mayUseWheel(CqDiagram& diagram)
{
    const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(&diagram);
    CqDiagram* const source = useCaseDiagram ? useCaseDiagram->getSourceDiagram() : nullptr;
    const CqGlobalContextMenuEventDiagram* const menu =
        (source ? *source : diagram).getGlobalContextMenuEventDiagram();
    if (menu && menu->isShowing())
        return false;
    return diagram.getShouldResponse(CqEventResponderType::MouseWheel)
        && (!source || source->getShouldResponse(CqEventResponderType::MouseWheel));
}

void CqView::zoomByWheel()
{
    const double degrees = m_verticalWheelDegrees;
    if (std::fabs(degrees) < degreesPerZoomStep - cqTolerance)
        return;
    forgetWheel();
    if (degrees > 0)
        zoomIn(true);
    else
        zoomOut(true);
}

void CqView::scrollBy(int dx, int dy)
{
    forgetWheel();
    setDiagramOrigin(getDiagramOrigin() + CqPoint(dx, dy));
}

void CqView::forgetWheel()
{
    m_horizontalWheelDegrees = 0.0;
    m_verticalWheelDegrees = 0.0;
}

// Something dragged over the window from another application.

void CqView::beginExternalDrag()
{
    const CqAlive<CqView> self(this);
    endExternalDrag(); // one that the host forgot to end
    CqDiagram* const diagram = self ? getActiveDiagram() : nullptr;
    if (!diagram)
        return;
    m_externalDragDiagram = diagram;
    diagram->activateDiagramMode(externalDragMode);
    diagram->beginLayoutWithFPSControl();
}

void CqView::updateExternalDrag(CqControlPoint point, bool drop)
{
    CqDiagram* const diagram = getActiveDiagram();
    if (!diagram || !diagram->containDiagramMode(externalDragMode))
        return;
    CqEvent event;
    event.control = this;
    event.type = drop ? CqEventType::ExternalDrop : CqEventType::ExternalDragging;
    event.point = point;
    event.setMousePoint(controlSpaceToUseCaseDiagramSpace(point));
    pass(drop ? &CqDiagram::externalDrop : &CqDiagram::externalDragging, event);
}

/// The control may show another diagram by now.
void CqView::endExternalDrag()
{
    const CqAlive<CqDiagram> diagram = std::exchange(m_externalDragDiagram, {});
    if (diagram)
        diagram->endLayoutWithFPSControl();
    if (diagram)
        diagram->deactivateDiagramMode(externalDragMode);
    if (diagram)
        diagram->flushDirtyRect(); // no event does, and all that has changed since the last layout waits
}

// Menus.

void CqView::notifyRightClickMenu(CqMessageRightClickParam* param, CqPoint point)
{
    if (point != CqPoint()) {
        const CqAlive<CqView> self(this);
        const CqControlPoint place = diagramSpaceToControlSpace(point);
        if (!self)
            return;
        param->point = {place.x, place.y};
    }
    doCallback(CqMessage::RightClickMenu, cqToParameter(param), 0);
}
