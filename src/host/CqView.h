#pragma once

#include "host/CqControl.h"
#include "host/CqDiagram.h"

#include <optional>

/// The control of an interactive window: it zooms, scrolls, shows scroll bars,
/// turns moves into drags, and paints the diagram with its overlays and hints.
class CQ_API CqView : public CqControl
{
public:
    CqView() = default;

    using CqControl::notifyDirtyRect;
    void notifyResetScroller() override;
    void notifyRightClickMenu(CqMessageRightClickParam* param, CqPoint point) override;
    bool getCanScrollDiagram() override;
    void screenDidResize() override;

    /// Within the limits of the active diagram, which also says what stays in
    /// place. Refuses what is not finite and above zero.
    bool setZoomRatio(double zoomRatio, bool atCursor) override;
    bool setZoomRatioWithScalingFactor(double zoomRatio, bool atCursor) override;
    double getMaxZoomRatio() override;
    double getMaxZoomRatioWithScalingFactor() override;
    double getMinZoomRatio() override;
    double getMinZoomRatioWithScalingFactor() override;
    double getZoomRatio() override;
    double getZoomRatioWithScalingFactor() override;
    void zoomIn(bool atCursor) override;
    void zoomOut(bool atCursor) override;
    void zoomReset() override;

    void paintWin32(HWND window, HDC deviceContext) override;
    void paintWin32(HWND window) override;
    void paint(CqPaintConfig* config, CqControlRect rect) override;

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
    void gainedFocus(CqEvent event) override;
    void lostFocus(CqEvent event) override;

    // Something dragged over the window from another application.

    void beginExternalDrag();
    void updateExternalDrag(CqControlPoint point, bool drop);
    void endExternalDrag();

private:
    using Handler = void (CqDiagram::*)(CqEvent);

    // CqViewZoom.cpp
    double limitZoomRatio(double zoomRatio);
    std::optional<CqControlPoint> findZoomAnchor(CqZoomMode mode, bool atCursor);
    void keepInPlace(CqControlPoint anchor, double formerZoomRatio);

    // CqViewScrolling.cpp
    void resetScroller();
    bool staysShown(int bar) const;
    void switchScrollBar(HWND window, int bar, bool isShown);

    // CqViewPainting.cpp
    void paintWindow(HWND window, HDC deviceContext);
    void paintInDiagramSpace(CqPaintConfig* config, CqDiagram& diagram, CqControlRect rect);
    void paintInControlSpace(CqPaintConfig* config, CqDiagram& diagram, CqControlRect rect);
    void paintHint(CqPaintConfig* config, CqRect dirty, bool isZoomed);

    // CqViewInput.cpp
    void pass(Handler handler, const CqEvent& event);
    void release(Handler handler, CqEvent event);
    void forgetPress();
    bool mayUseWheel(CqDiagram& diagram);
    void zoomByWheel();
    void scrollBy(int dx, int dy);
    void forgetWheel();

    // Collected under Ctrl until the vertical ones are enough for a zoom step.
    double m_horizontalWheelDegrees = 0.0;
    double m_verticalWheelDegrees = 0.0;
    // By `SB_HORZ` and `SB_VERT`.
    bool m_showsScrollBar[2]{};
    int m_scrollBarSwitches[2]{}; ///< on or off, since the outermost reset began
    // What the bars were last chosen for.
    CqControlSize m_scrolledDiagramSize{-1, -1};
    CqControlSize m_scrolledWindowSize{-1, -1};
    bool m_scrolledOnRequest = false;
    unsigned m_scrollerResets = 0; ///< tells an outer reset that a nested one has run
    int m_openScrollerResets = 0;  ///< nested ones
    CqAlive<CqDiagram> m_externalDragDiagram;
    bool m_isZooming = false; ///< which is no wish for another size of the diagram
};
