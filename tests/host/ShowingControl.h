#pragma once

#include "host/CqContext.h"
#include "host/WindowControl.h"

/// A window that writes down what it hears of its diagram.
class ShowingControl : public WindowControl
{
public:
    using WindowControl::notifyDirtyRect;
    using WindowControl::WindowControl;
    void notifyDirtyRect(CqRect rect) override
    {
        const CqAlive<CqControl> self(this);
        note("dirty " + show(rect));
        if (self)
            WindowControl::notifyDirtyRect(rect);
    }
    void notifyDiagramSizeChanged() override { note("size"); }

    /// As this window would send it, for a point of the diagram that it shows.
    CqEvent eventAt(CqEventType type, CqPoint point)
    {
        CqEvent event;
        event.control = this;
        event.type = type;
        event.point = diagramSpaceToControlSpace(point);
        return event;
    }
};
