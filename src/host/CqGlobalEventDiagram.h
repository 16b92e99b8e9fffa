#pragma once

#include "host/CqDiagram.h"

class CqUseCaseDiagram;

/// An overlay on a diagram: it sees the diagram's events first, may keep them from
/// the diagram's own objects, and is painted above it.
///
/// Its coordinates are those of the diagram as the control shows it, so that an
/// overlay keeps its size while a preview scales the diagram below it.
class CQ_API CqGlobalEventDiagram : public CqDiagram
{
public:
    CqGlobalEventDiagram() = default;
    ~CqGlobalEventDiagram() override;

    std::string customSerializeTypeID() override;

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
    void controlSize(CqEvent event) override;

    void addDirtyRect(CqRect rect) override;
    void clearDirtyRect() override;
    void flushDirtyRect() override;
    void invalidateChildren() override;
    void invalidate() override;

    CqDiagram* getActiveDiagram() const { return m_activeDiagram; }
    bool getForwardToActiveDiagram() const { return m_forwardToActiveDiagram; }
    /// False keeps the current event from the diagram's own objects; the diagram
    /// sets it back afterwards.
    void setForwardToActiveDiagram(bool forward) { m_forwardToActiveDiagram = forward; }

protected:
    /// For the diagram that registers or unregisters this one.
    virtual void setActiveDiagram(CqDiagram* diagram) { m_activeDiagram = diagram; }

public:
    /// Ends whatever the overlay is doing. Also called before a window shows a page that none shows.
    virtual void endActions() {}

protected:
    // Between the space of the active diagram and this one's. Both are the same
    // unless the control shows a use-case diagram.

    CqEvent diagramSpaceToGlobalDiagramSpace(CqEvent event) const;
    CqPoint diagramSpaceToGlobalDiagramSpace(CqPoint point, CqControl* control) const;
    CqSize diagramSpaceToGlobalDiagramSpace(CqSize size, CqControl* control) const;
    CqRect diagramSpaceToGlobalDiagramSpace(CqRect rect, CqControl* control) const;
    CqEvent globalDiagramSpaceToDiagramSpace(CqEvent event) const;
    CqPoint globalDiagramSpaceToDiagramSpace(CqPoint point, CqControl* control) const;
    CqSize globalDiagramSpaceToDiagramSpace(CqSize size, CqControl* control) const;
    CqRect globalDiagramSpaceToDiagramSpace(CqRect rect, CqControl* control) const;

    /// For destructors, so that what they do reaches no window and no host.
    void leaveActiveDiagram();

private:
    friend class CqDiagram;

    void receiveEvent(CqEventResponderType type, const CqEvent& event);
    CqUseCaseDiagram* useCaseDiagramOf(CqControl* control) const;
    CqRect toActiveDiagram(CqRect rect);

    CqDiagram* m_activeDiagram = nullptr;
    bool m_forwardToActiveDiagram = true;
};
