#include "host/CqGlobalSmoothScrollingEventDiagram.h"

#include "host/CqControl.h"
#include "host/CqTimer.h"

#include <cstdlib>
#include <utility>

namespace
{

constexpr int captureTime = 800;  // milliseconds after the last turn
constexpr int stillDistance = 15; // pixels that the pointer may move meanwhile

bool isAway(CqControlPoint from, CqControlPoint to)
{
    return std::abs(to.x - from.x) > stillDistance || std::abs(to.y - from.y) > stillDistance;
}

} // namespace

CqGlobalSmoothScrollingEventDiagram::CqGlobalSmoothScrollingEventDiagram() : m_timer(cqCreateTimer())
{
    m_timer->setTimerFunc([this](CqTimer*) { resetCaptureScroll(); });
}

CqGlobalSmoothScrollingEventDiagram::~CqGlobalSmoothScrollingEventDiagram() = default;

std::string CqGlobalSmoothScrollingEventDiagram::customSerializeTypeID()
{
    return "CqGlobalSmoothScrollingEventDiagram";
}

bool CqGlobalSmoothScrollingEventDiagram::customMouseWheel(CqEvent event, bool& route)
{
    if (!event.control)
        return false;
    const CqPoint origin = event.control->getDiagramOrigin();
    const bool hasScrolled = m_lastOrigin != origin;
    if (event.wheelDeltaX != 0 || event.wheelDeltaY != 0) {
        m_lastOrigin = origin;
        if (!hasScrolled)
            resetCaptureScroll();
    } else if (!m_capturing || !hasScrolled) { // a part of a notch, as touchpads send them, scrolls nothing
        return false;
    }
    if (std::exchange(m_capturing, true)) { // else it is the first turn
        route = false;
        setForwardToActiveDiagram(false);
    }
    m_lastPoint = event.point;
    m_timer->start(captureTime, event.control); // last: it asks the host for the window
    return false;
}

/// An object of the diagram that takes the wheel scrolls by itself.
void CqGlobalSmoothScrollingEventDiagram::customAfterEvent(CqEvent)
{
    if (CqDiagram* const diagram = getActiveDiagram())
        m_capturing &= diagram->getShouldResponse(CqEventResponderType::MouseWheel);
}

bool CqGlobalSmoothScrollingEventDiagram::customMouseMove(CqEvent event, bool&)
{
    if (m_capturing && m_lastPoint != CqControlPoint() && isAway(m_lastPoint, event.point))
        resetCaptureScroll();
    return false;
}

bool CqGlobalSmoothScrollingEventDiagram::customMouseDown(CqEvent, bool&)
{
    resetCaptureScroll();
    return false;
}

bool CqGlobalSmoothScrollingEventDiagram::customMouseUp(CqEvent, bool&)
{
    resetCaptureScroll();
    return false;
}

bool CqGlobalSmoothScrollingEventDiagram::customMouseDoubleClick(CqEvent, bool&)
{
    resetCaptureScroll();
    return false;
}

void CqGlobalSmoothScrollingEventDiagram::endActions()
{
    resetCaptureScroll();
}

void CqGlobalSmoothScrollingEventDiagram::resetCaptureScroll()
{
    m_timer->stop();
    m_capturing = false;
    m_lastPoint = {};
}
