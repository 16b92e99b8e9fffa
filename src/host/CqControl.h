#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqCreationOrder.h"
#include "foundation/CqExport.h"
#include "foundation/CqRect.h"
#include "host/CqMessage.h"
#include "platform/win32.h"
#include "scene/CqEvent.h"

#include <array>
#include <deque>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class CqContext;
class CqDiagram;
class CqInputDelegate;
class CqTimer;
class CqUseCaseDiagram;
struct CqPaintConfig;

/// The library's side of one surface that shows a diagram: a window (`CqView`) or
/// a print target (`CqPrinter`).
///
/// Control space is the surface's pixels; a diagram point lies at
/// (point + origin) x zoom ratio x scaling factor. A control that shows a diagram
/// through a use-case diagram applies that one's zoom and origin on top. Points
/// are rounded down, sizes up.
///
/// Sizes and the window handle are asked from the host whenever they are needed;
/// without a callback they are zero, and calls on the window are skipped. A control
/// that dies leaves its context, its timers and every hint by itself.
class CQ_API CqControl : public CqLiving
{
public:
    CqControl();
    explicit CqControl(bool isMainThreadUseOnly);
    CqControl(const CqControl&) = delete;
    CqControl& operator=(const CqControl&) = delete;
    ~CqControl() override;

    virtual CqContext* getContext() { return m_context.get(); }
    /// For the context's `addControl` and `removeControl`.
    virtual void setContext(CqContext* context);

    // Repainting: these only mark a part of the window.

    virtual void notifyDirtyRect(CqControlRect rect);
    virtual void notifyDirtyRect(CqRect rect);
    virtual void notifyFullScreenDirtyRect();

    // What the context tells.

    virtual void notifyDiagramAlignChanged();
    virtual void notifyDiagramSizeChanged();
    virtual void notifyCursorChange(int cursor);
    virtual void notifyResetScroller() {}
    virtual void notifyRightClickMenu(CqMessageRightClickParam*, CqPoint) {}
    virtual void notifyObjectDisposal(CqPoint) {}

    /// Runs the action after the current message, through the window's own queue.
    virtual void postAction(std::function<void()> action);

    virtual bool getCanScrollDiagram() { return false; }
    virtual void screenDidResize() = 0;
    /// Gives a diagram with the alignment `Client` the size of the surface.
    virtual void resizeDiagramAlignClient();

    // Origin. It is kept so that a large diagram always fills the surface and a
    // small one stands at the start or, with the alignment `Center`, in the middle.
    // True when it changed.

    virtual bool setDiagramOrigin(CqPoint origin);
    virtual CqPoint getDiagramOrigin() { return m_diagramOrigin; }
    virtual bool setDiagramOriginInControlSpace(CqControlPoint origin);
    virtual CqControlPoint getDiagramOriginInControlSpace();

    // Zoom. True when it changed.

    virtual bool setZoomRatio(double zoomRatio, bool atCursor) = 0;
    virtual bool setZoomRatioWithScalingFactor(double zoomRatio, bool atCursor) = 0;
    virtual double getMaxZoomRatio() = 0;
    virtual double getMaxZoomRatioWithScalingFactor() = 0;
    virtual double getMinZoomRatio() = 0;
    virtual double getMinZoomRatioWithScalingFactor() = 0;
    virtual double getZoomRatio() = 0;
    virtual double getZoomRatioWithScalingFactor();
    virtual void zoomIn(bool) {}
    virtual void zoomOut(bool) {}
    virtual void zoomReset() {}

    // Painting.

    virtual void paintWin32(HWND window, HDC deviceContext) = 0;
    virtual void paintWin32(HWND window) = 0;
    /// Fills the rectangle with white when the control shows no diagram. Derived
    /// classes call it first.
    virtual void paint(CqPaintConfig* config, CqControlRect rect) = 0;

    // Input.

    virtual void mouseDown(CqEvent event) = 0;
    virtual void mouseMove(CqEvent event) = 0;
    virtual void mouseUp(CqEvent event) = 0;
    virtual void mouseEnter(CqEvent event) = 0;
    virtual void mouseLeave(CqEvent event) = 0;
    virtual void mouseWheel(CqEvent event) = 0;
    virtual void mouseDoubleClick(CqEvent event) = 0;
    virtual void mouseDragging(CqEvent event) = 0;
    virtual void mouseDrop(CqEvent event) = 0;
    virtual void keyDown(CqEvent event) = 0;
    virtual void keyUp(CqEvent event) = 0;
    virtual void controlSize(CqEvent event) = 0;
    virtual void gainedFocus(CqEvent event) = 0;
    virtual void lostFocus(CqEvent event) = 0;
    virtual void timer(std::int64_t id);
    /// Runs the actions that were posted before this call.
    virtual void customEvent();

    // The host.

    void registerCallback(void* userData, CqHostCallback callback);
    void doCallback(CqMessage message, std::uint64_t wParam, std::uint64_t lParam);
    /// The user data of the callback.
    void* getOwner() const { return m_userData; }
    HWND getWin32Handle();
    /// Paints at once what is marked.
    void updateWindow();

    CqControlSize getControlSize();
    CqControlSize getControlSizeWithoutScalingFactor();
    CqControlRect getControlRect();
    CqControlRect getControlRectWithoutScalingFactor();
    CqControlSize getDisplaySize();
    CqControlSize getDisplaySizeWithoutScalingFactor();
    CqControlRect getDisplayRect();
    CqControlRect getDisplayRectWithoutScalingFactor();
    CqControlRect getDiagramRectInControlSpace();

    /// Asks the host for values; they arrive at the delegate later, if ever. The
    /// texts are copies: the host may delete their owner while it is asked.
    void notifyInputValue(CqInputDelegate* delegate, std::string title, std::string message,
                          std::vector<std::string> labels, std::vector<std::string> values, int option,
                          void* userData);
    /// Hands the host's answer to the delegate, unless the one that this control
    /// asked for has died.
    void receiveInputValue(CqInputDelegate* delegate, const std::vector<std::string>& values, void* userData);

    // State.

    bool getIsMainThreadUseOnly() const { return m_isMainThreadUseOnly; }
    bool getRequireScroller() const { return m_requireScroller; }
    void setRequireScroller(bool require);
    bool getMousePressed() const { return m_mousePressed; }
    void setMousePressed(bool pressed) { m_mousePressed = pressed; }
    bool getDoubleClicked() const { return m_doubleClicked; }
    void setDoubleClicked(bool clicked) { m_doubleClicked = clicked; }
    bool getDragging() const { return m_dragging; }
    void setDragging(bool dragging) { m_dragging = dragging; }
    bool getMouseTracking() const { return m_mouseTracking; }
    void setMouseTracking(bool tracking) { m_mouseTracking = tracking; }
    bool getHasContextMenu() const { return m_hasContextMenu; }
    /// For the host, around a menu of its own: leaving the window then tells nobody.
    void setHasContextMenu(bool hasMenu) { m_hasContextMenu = hasMenu; }
    unsigned char getLastKey() const { return m_lastKey; }
    void setLastKey(unsigned char key) { m_lastKey = key; }
    double getScalingFactor() const { return m_scalingFactor; }
    /// Ignores what is not finite or below 1e-8.
    void setScalingFactor(double factor);
    /// What the context shows on this control; null without one.
    CqDiagram* getActiveDiagram();
    void beep() {}

    // Conversions. "Diagram space" is the space of the diagram that the control
    // shows, through its use-case diagram where there is one; "use-case diagram
    // space" that of the diagram object which the control holds as active.

    CqPoint controlSpaceToDiagramSpace(CqControlPoint point);
    CqSize controlSpaceToDiagramSpace(CqControlSize size);
    CqRect controlSpaceToDiagramSpace(CqControlRect rect);
    double controlSpaceToDiagramSpace(double length);
    CqControlPoint diagramSpaceToControlSpace(CqPoint point);
    CqControlSize diagramSpaceToControlSpace(CqSize size);
    CqControlRect diagramSpaceToControlSpace(CqRect rect);
    double diagramSpaceToControlSpace(double length);
    CqPoint controlSpaceToUseCaseDiagramSpace(CqControlPoint point);
    CqSize controlSpaceToUseCaseDiagramSpace(CqControlSize size);
    CqRect controlSpaceToUseCaseDiagramSpace(CqControlRect rect);
    double controlSpaceToUseCaseDiagramSpace(double length);
    CqControlPoint useCaseDiagramSpaceToControlSpace(CqPoint point);
    CqControlSize useCaseDiagramSpaceToControlSpace(CqSize size);
    CqControlRect useCaseDiagramSpaceToControlSpace(CqRect rect);
    double useCaseDiagramSpaceToControlSpace(double length);

    // Repainting at once.

    void repaint(CqRect rect);
    void repaint(CqControlRect rect);
    void repaint();
    void repaintDirtyRect() { updateWindow(); }

    // Notices that belong together. Each may call the host, which may delete this
    // control: that ends them.

    void doInTurn(std::initializer_list<void (CqControl::*)()> steps);
    /// Scroll bars and the whole window.
    void refresh() { doInTurn({&CqControl::notifyResetScroller, &CqControl::notifyFullScreenDirtyRect}); }
    /// Brings the origin into its limits after a change of the surface or the diagram,
    /// and refreshes in any case.
    void renewDiagramOrigin();

    /// Scrolls as little as needed, or so that the rectangle stands in the middle.
    void scrollToVisible(CqRect rect, bool center);

    // Use cases: numbers that say how this surface wants a diagram. None, or just
    // 0, is the default one; with 3 the context shows a fitted preview.

    std::vector<int> getUseCases() const { return m_useCases; }
    void setUseCase(int id);
    void activateUseCase(int id);
    void deactivateUseCase(int id);
    void resetUseCases();
    bool isDefaultUseCase() const;
    bool containUseCase(int id) const;
    bool containOnlyUseCases(const std::vector<int>& ids) const;

    // Timers, for CqTimer.

    void registerTimer(CqTimer* timer);
    void unregisterTimer(CqTimer* timer);
    void registerTimer(long long id, CqTimer* timer);
    void unregisterTimer(long long id);

    /// For the window's messages. Adds a turn of the vertical or the horizontal
    /// wheel and returns what is due in whole notches. The rest counts next time, unless
    /// the wheel turns back.
    int takeWheelDelta(CqArrangement wheel, int delta);

    CqPaintConfig* getPaintConfig() { return m_paintConfig.get(); }
    const CqCreationOrder& creationOrder() const { return m_creationOrder; }

protected:
    /// The use-case diagram whose zoom and origin apply; null when none does.
    CqUseCaseDiagram* getUseCaseDiagram();
    CqControlSize askSize(CqMessage question);
    /// Where the pointer is, unless that is beside a surface of that size.
    std::optional<CqControlPoint> findCursor(CqControlSize size);
    /// All tooltips on this surface, before it shows the diagram elsewhere. It paints later.
    void hideHints();
    /// A diagram with the alignment `Client` gets the size of the surface.
    void fitDiagram();

    CqAlive<CqContext> m_context; ///< only controls that were added to it hear of its end
    CqPoint m_diagramOrigin;
    double m_zoomRatio = 1.0;
    double m_scalingFactor = 1.0;
    bool m_requireScroller = true;
    bool m_mousePressed = false;
    CqEvent m_mouseDownEvent;
    bool m_doubleClicked = false;
    bool m_dragging = false;
    /// Shared with whoever paints through it: the host may delete the control meanwhile.
    std::shared_ptr<CqPaintConfig> m_paintConfig;

private:
    /// The transform of the use-case diagram through which the control shows another.
    struct UseCaseView
    {
        double zoomRatio = 1.0;
        CqPoint origin;
    };
    UseCaseView useCaseView();
    /// In pixels, without the margin.
    void invalidateWindow(double left, double top, double right, double bottom);
    template<class Rect>
    void repaintPart(Rect rect);

    void* m_userData = nullptr;
    CqHostCallback m_callback = nullptr;
    bool m_isMainThreadUseOnly;
    bool m_mouseTracking = false;
    bool m_hasContextMenu = false;
    unsigned char m_lastKey = 0;
    std::vector<int> m_useCases;
    std::set<CqTimer*> m_timers;
    std::map<long long, CqTimer*> m_runningTimers;
    std::deque<std::function<void()>> m_postedActions;
    long long m_takenActions = 0;      ///< how many have left the queue since the beginning
    std::array<int, 2> m_wheelRests{}; ///< less than a notch, by `CqArrangement`
    /// Whom the last request from each address spoke for: an answer must not reach
    /// another object that lives there now.
    std::map<CqInputDelegate*, CqAlive<CqInputDelegate>> m_inputDelegates;
    CqCreationOrder m_creationOrder;
};

/// Controls in the order of their creation.
using CqControlSet = std::set<CqControl*, CqOlderFirst>;
