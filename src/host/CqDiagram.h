#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqCreationOrder.h"
#include "scene/CqObject.h"

#include <set>
#include <vector>

class CqBenchmark;
class CqContext;
class CqGlobalContextMenuEventDiagram;
class CqGlobalControlSpaceEventDiagram;
class CqGlobalEventDiagram;
class CqGlobalSmoothScrollingEventDiagram;

/// What stays in place when a view zooms.
enum class CqZoomMode : int
{
    KeepOrigin = 0,
    KeepCenter = 1,
    KeepCursor = 2,
    Disabled = 3, ///< views refuse to zoom
};

/// Global event diagrams in the order of their creation.
using CqGlobalEventDiagramSet = std::set<CqGlobalEventDiagram*, CqOlderFirst>;

/// A page that controls show: the root of a scene.
///
/// It offers each event to its global event diagrams first, then to its own
/// objects; afterwards it lays out, and everything that changed becomes one
/// rectangle in each window. Windows are forced to paint at most every 16 ms. A
/// diagram that no control shows does not lay out by itself, and one without a context
/// keeps no dirty rectangle either.
///
/// A diagram that dies leaves its context, its controls and its overlays by itself.
class CQ_API CqDiagram : public CqObject
{
public:
    CqDiagram();
    /// Does not add the diagram to the context.
    explicit CqDiagram(CqContext* context);
    ~CqDiagram() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// When it was due, the windows that show the diagram hear that its size may be another.
    void layout() override;
    /// Also what `beginLayoutWithFPSControl` would put off: before who paints all the same.
    void layoutAtOnce();
    /// Whether something waits for its layout in such a bracket. Windows show what they did until then.
    bool isLayoutPutOff() const { return m_isLayoutPutOff; }
    /// Fits children with the alignment `Client`.
    void customLayout() override;
    /// Null, always: a diagram is a root, also as the source of a use-case diagram.
    CqObject* getParent() override { return nullptr; }
    /// `Client` gives the diagram the size of its window; of several, that of the one
    /// which was the last to show it or to change its size.
    void setAlign(CqAlign align) override;
    CqRect getRect() override;
    /// Not below the minimum size.
    void setRect(CqRect rect) override;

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
    void externalDragging(CqEvent event) override;
    void externalDrop(CqEvent event) override;

    void addDirtyRect(CqRect rect) override;
    void clearDirtyRect() override;
    /// Lays out, tells the windows what to paint, and has them do so now and then.
    void flushDirtyRect() override;
    void invalidateChildren() override;
    void invalidate() override;

private:
    /// The end of every event; `forwarded`: the diagram's own objects have seen it.
    virtual void afterEvent(CqEvent event, bool forwarded);

protected:
    virtual void customAfterEvent(CqEvent) {}

    // Like those of CqObject, they keep no log.

    void pushDiagramEventLog(const std::string&) {}
    void putDiagramEventLog(const std::string&) {}
    void popDiagramEventLog() {}

public:
    /// Null once the context has died.
    virtual CqContext* getContext() { return m_context.get(); }
    virtual void setContext(CqContext* context);

    // A control tells what happens to its view of the diagram.

    virtual void originDidChange() {}
    /// With the wanted zoom ratio, before the limits apply.
    virtual void zoomRatioWillChange(double) {}
    virtual void zoomRatioDidChange(double) {}

    // Modes: the host's own numbers, but for 2, which a view sets while something
    // is dragged over it from outside. None is the default mode 0.

    void setDiagramMode(int mode);
    void activateDiagramMode(int mode);
    void deactivateDiagramMode(int mode);
    void resetDiagramModes();
    bool isDefaultDiagramMode() const;
    bool containDiagramMode(int mode) const;
    bool containOnlyDiagramModes(const std::vector<int>& modes) const;
    std::vector<int> getDiagramModes() const { return m_diagramModes; }

    CqSize getMinimumSize() const { return m_minimumSize; }
    /// A negative side has no minimum.
    void setMinimumSize(CqSize size) { m_minimumSize = size; }
    CqZoomMode getZoomMode() const { return m_zoomMode; }
    void setZoomMode(CqZoomMode mode) { m_zoomMode = mode; }
    double getMinZoomRatio() const { return m_minZoomRatio; }
    void setMinZoomRatio(double zoomRatio) { m_minZoomRatio = zoomRatio; }
    double getMaxZoomRatio() const { return m_maxZoomRatio; }
    void setMaxZoomRatio(double zoomRatio) { m_maxZoomRatio = zoomRatio; }
    CqColor getOuterBackgroundColor() const { return m_outerBackgroundColor; }
    /// What a view paints around the diagram; all zero stands for white. It shows with the context's
    /// `repaint(page)`, not with that of the page, which paints only itself.
    void setOuterBackgroundColor(CqColor color) { m_outerBackgroundColor = color; }
    CqBenchmark* getBenchmark() const { return nullptr; }

    // Global event diagrams: overlays that see each event first.

    /// Takes the overlay from its former diagram. It stays the caller's.
    void registerGlobalEventDiagram(CqGlobalEventDiagram* overlay);
    void unregisterGlobalEventDiagram(CqGlobalEventDiagram* overlay);
    const CqGlobalEventDiagramSet& getGlobalEventDiagrams() const { return m_globalEventDiagrams; }
    /// Hides the shared hint, closes an open menu, ends a captured scroll.
    void endGlobalEventDiagramActions();
    /// The same without the hint, which may be that of another page.
    void endOverlayActions();

    // The built-in ones belong to the diagram. Null when not registered.

    void registerGlobalSmoothScrollingEventDiagram();
    void unregisterGlobalSmoothScrollingEventDiagram();
    CqGlobalSmoothScrollingEventDiagram* getGlobalSmoothScrollingEventDiagram() const
    {
        return m_smoothScrolling;
    }
    void registerGlobalContextMenuEventDiagram();
    void unregisterGlobalContextMenuEventDiagram();
    CqGlobalContextMenuEventDiagram* getGlobalContextMenuEventDiagram() const { return m_contextMenu; }
    /// Sees no events; views paint it last.
    void registerGlobalControlSpaceEventDiagram();
    void unregisterGlobalControlSpaceEventDiagram();
    CqGlobalControlSpaceEventDiagram* getGlobalControlSpaceEventDiagram() const { return m_controlSpace; }

    const CqCreationOrder& creationOrder() const { return m_creationOrder; }

protected:
    /// All that a diagram does with an event of this kind.
    void handleEvent(CqEventResponderType type, const CqEvent& event);

private:
    struct EventKind;
    class PassedEvent;

    static const CqFields<CqDiagram>& fields();

    void offerEvent(const EventKind& kind, const PassedEvent& event);
    void broadcastEvent(const EventKind& kind, const PassedEvent& event);
    bool offerToOverlays(const EventKind& kind, const PassedEvent& event);
    template<class Visit>
    void visitOverlays(Visit visit);
    void layoutOverlays();
    void updateWindows();

    CqAlive<CqContext> m_context;
    std::vector<int> m_diagramModes;
    long long m_lastRepaintTime = 0; ///< of `cqGetCurrentTime`; 0: never
    CqSize m_minimumSize;
    CqZoomMode m_zoomMode = CqZoomMode::KeepOrigin;
    double m_minZoomRatio = 0.3;
    double m_maxZoomRatio = 5.0;
    CqColor m_outerBackgroundColor;
    CqGlobalEventDiagramSet m_globalEventDiagrams;
    // Owned. The first two are registered, too.
    CqGlobalSmoothScrollingEventDiagram* m_smoothScrolling = nullptr;
    CqGlobalContextMenuEventDiagram* m_contextMenu = nullptr;
    CqGlobalControlSpaceEventDiagram* m_controlSpace = nullptr;
    /// Another diagram is offering an event to this one, and flushes when all have had it.
    bool m_isFlushedLater = false;
    CqCreationOrder m_creationOrder;
    friend class CqPreviewDiagram;
    CqSize m_previewSize; ///< that a preview gave
    friend class CqObject;
    bool m_isLayoutPutOff = false;
    static bool s_isLayoutLimited; ///< by brackets
};
