#pragma once

#include "host/CqUseCaseDiagram.h"

/// Fits the whole source into the control, centred, and ignores input.
class CQ_API CqPreviewDiagram : public CqUseCaseDiagram
{
public:
    CqPreviewDiagram(CqContext* context, CqDiagram* source);

    /// Gives a source with the alignment `Client` its own size only while that has none,
    /// or still the one of a preview: charts are exported as their window has shown them.
    void customLayout() override;

    void mouseDown(CqEvent) override {}
    void mouseMove(CqEvent) override {}
    void mouseUp(CqEvent) override {}
    void mouseEnter(CqEvent) override {}
    void mouseLeave(CqEvent) override {}
    void mouseWheel(CqEvent) override {}
    void mouseDoubleClick(CqEvent) override {}
    void mouseDragging(CqEvent) override {}
    void mouseDrop(CqEvent) override {}
    void keyDown(CqEvent) override {}
    void keyUp(CqEvent) override {}

    /// 1.0 for a control or a source without an area.
    double getUseCaseZoomRatio(CqControl* control) override;
    /// Centres the source. Without a control it stands at the corner.
    CqPoint getUseCaseOrigin(CqControl* control) override;
    using CqUseCaseDiagram::diagramSpaceToUseCaseDiagramSpace;
    using CqUseCaseDiagram::useCaseDiagramSpaceToDiagramSpace;
    CqSize diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqSize size) override;
    CqPoint diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqPoint point) override;
    CqSize useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqSize size) override;
    CqPoint useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqPoint point) override;

    /// True fits the source's content rectangle instead of the whole of it.
    virtual void setUseContentRect(bool useContentRect) { m_useContentRect = useContentRect; }

private:
    struct Fit
    {
        double zoomRatio;
        CqPoint origin;
    };
    Fit fitInto(CqControl* control) const;

    bool m_useContentRect = false;
};
