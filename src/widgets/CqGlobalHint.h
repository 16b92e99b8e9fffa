#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

#include <memory>

class CqControl;
class CqHint;
class CqObject;
class CqSpace;
struct CqHintInfo;
struct CqPaintConfig;

/// Shows one hint, on one control at a time: showing it elsewhere hides it first.
///
/// The hint lives in the control's pixels and grows with the control's scaling
/// factor; a zoomed one lives in the diagram and grows with that. It exists while
/// somebody uses the holder, and nothing is shown before.
///
/// Showing and hiding mark what has to be painted. With `deferUpdate` that is all;
/// else the window paints before the call returns, which may run any code of the
/// host.
class CQ_API CqGlobalHint
{
public:
    CqGlobalHint();
    CqGlobalHint(const CqGlobalHint&) = delete;
    CqGlobalHint& operator=(const CqGlobalHint&) = delete;
    ~CqGlobalHint();

    /// The first use makes the hint.
    void beginUse();
    /// The last one deletes it.
    void endUse();

    /// `point` and `rect` are in diagram space; the info is copied. With a fixed
    /// position the hint ignores the pointer, and stays inside `rect` unless that
    /// is all zero or the hint is a zoomed one.
    void show(CqPoint point, CqControl* control, bool fixedPosition, CqHintInfo* info, bool deferUpdate,
              CqRect rect);
    /// The same, and remembers for whom.
    void show(CqPoint point, CqControl* control, bool fixedPosition, CqHintInfo* info, bool deferUpdate,
              CqRect rect, CqAlive<CqObject> owner);
    /// For a host: no tooltip comes back by itself, and nothing else that the pointer brings, until it moves.
    void hide(bool deferUpdate);
    /// For who has shown it, and for the library: it may come back when something else lies under the pointer.
    void withdraw(bool deferUpdate);
    /// Marks what was withdrawn while no host was to be called.
    void flush();
    /// Without an update of the window, and only when the hint is shown there.
    void hideForControl(CqControl* control);
    /// Forgets the control when the hint is shown there, and marks nothing.
    void resetLastShowingControl(CqControl* control);
    bool shouldShowForControl(CqControl* control) const;

    /// `dirty` is in the coordinates that the hint lives in: control space or, for
    /// a zoomed one, those of the diagram that the control shows.
    void paint(CqPaintConfig* config, CqRect dirty);

    /// Puts the corner of the hint's space where the hint belongs at the scaling
    /// factor.
    void computeScaleFactoredSpace();
    /// From the hint's space to control space or, for a zoomed one, diagram space.
    CqRect extraTranslateRectToGlobal(CqRect rect) const;

    /// Null while nobody uses the holder.
    CqHint* getHint() const { return m_hint.get(); }
    /// Null while the hint is hidden.
    CqControl* getLastShowingControl() const { return m_lastShowingControl.get(); }
    /// Also for an owner that has died meanwhile.
    const CqAlive<CqObject>& getOwner() const { return m_owner; }
    /// Shown for nobody: no object of a page knows of it.
    bool isHosts() const { return m_owner == CqAlive<CqObject>(); }
    bool isShownFor(const CqAlive<CqObject>& owner) const { return m_lastShowingControl && m_owner == owner; }
    /// For `node` or for a node below it.
    bool isShownWithin(CqObject* node) const;
    bool getIsDiagramZoomedHint() const { return m_isDiagramZoomedHint; }
    void setIsDiagramZoomedHint(bool zoomed) { m_isDiagramZoomedHint = zoomed; }
    void setScalingFactor(double factor);

private:
    bool isScaled() const;
    void layoutHint(CqPoint spot, CqRect view, double scalingFactor, CqHintInfo& content);

    std::unique_ptr<CqHint> m_hint;
    bool m_isDiagramZoomedHint = false;
    double m_scalingFactor = 1.0;
    unsigned m_useCount = 0;
    CqAlive<CqControl> m_lastShowingControl;
    std::unique_ptr<CqSpace> m_space; ///< the hint's
    CqAlive<CqObject> m_owner;        ///< whom the hint is shown for; empty: nobody in particular
    CqAlive<CqControl> m_leftControl; ///< still has the picture of a hint that was withdrawn
};

/// The tooltip that all controls share. Every context is a user of it.
CQ_API extern CqGlobalHint cqGlobalHint;
