#pragma once

#include "host/CqGlobalEventDiagram.h"

#include <memory>

class CqTimer;

/// Keeps the wheel on the whole diagram while that is scrolling, so that an object
/// which passes under the pointer doesn't take it over.
///
/// The first turn goes to the diagram's objects. Once the diagram has moved, further
/// turns are kept from them, until the pointer moves away, a button is pressed or the
/// wheel rests.
class CQ_API CqGlobalSmoothScrollingEventDiagram : public CqGlobalEventDiagram
{
public:
    CqGlobalSmoothScrollingEventDiagram();
    ~CqGlobalSmoothScrollingEventDiagram() override;

    std::string customSerializeTypeID() override;

    bool customMouseDown(CqEvent event, bool& route) override;
    bool customMouseMove(CqEvent event, bool& route) override;
    bool customMouseUp(CqEvent event, bool& route) override;
    bool customMouseWheel(CqEvent event, bool& route) override;
    bool customMouseDoubleClick(CqEvent event, bool& route) override;

    void endActions() override;

protected:
    void customAfterEvent(CqEvent event) override;

private:
    void resetCaptureScroll();

    std::unique_ptr<CqTimer> m_timer; ///< ends the capture when the wheel rests
    bool m_capturing = false;
    CqControlPoint m_lastPoint; ///< of the last turn; (0, 0): none
    CqPoint m_lastOrigin;       ///< of the diagram, at the last turn
};
