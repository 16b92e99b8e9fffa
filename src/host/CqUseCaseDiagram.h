#pragma once

#include "host/CqDiagram.h"

/// Shows another diagram, its source, under a zoom and an origin of its own. The
/// source is not owned; it stands below this diagram without knowing a parent, and
/// several use-case diagrams may show one source.
class CQ_API CqUseCaseDiagram : public CqDiagram
{
public:
    CqUseCaseDiagram(CqContext* context, CqDiagram* source);
    /// Hands its children back undeleted.
    ~CqUseCaseDiagram() override;

    // The source counts as a child, but only here: it is in no list that owns it, so
    // `getChildren` doesn't have it.

    std::size_t getChildrenCount() override;
    CqObject* getChild(std::size_t index) override;
    using CqDiagram::setRequireToVerifyLayout;
    void setRequireToVerifyLayout(bool require, bool recursive) override;
    void layout() override;
    /// Fits a source with the alignment `Client`, unless a control shows that one
    /// directly: there it has the size of the window.
    void customLayout() override;

    // Input goes to the source unchanged.

    void mouseDown(CqEvent event) override;
    void mouseMove(CqEvent event) override;
    void mouseUp(CqEvent event) override;
    void mouseEnter(CqEvent event) override;
    void mouseLeave(CqEvent event) override;
    void mouseWheel(CqEvent event) override;
    void mouseDoubleClick(CqEvent event) override;
    void mouseDragging(CqEvent event) override;
    void mouseDrop(CqEvent event) override;
    void keyDown(CqEvent event) override;
    void keyUp(CqEvent event) override;
    /// This diagram handles it first.
    void controlSize(CqEvent event) override;

    void paint(CqPaintConfig* config, CqRect dirty) override;

    virtual double getUseCaseZoomRatio(CqControl* control) = 0;
    virtual CqPoint getUseCaseOrigin(CqControl* control) = 0;

    // Diagram space is the source's, use-case diagram space this one's.

    virtual CqSize diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqSize size);
    virtual CqPoint diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqPoint point);
    virtual CqSize useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqSize size);
    virtual CqPoint useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqPoint point);
    /// Without a control the rectangle comes back unchanged.
    CqRect diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqRect rect);
    CqRect useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqRect rect);
    CqControlPoint translateEventPointToUseCaseSource(CqControl* control, CqControlPoint point);

    /// Null after the source has died, until there is a new one.
    CqDiagram* getSourceDiagram() const { return m_source.get(); }
    /// Null is fine. All children are handed back undeleted.
    void setSourceDiagram(CqDiagram* source);

private:
    void passToSource(void (CqDiagram::*handler)(CqEvent), const CqEvent& event);

    CqAlive<CqDiagram> m_source;
};
