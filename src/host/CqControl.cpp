/*
 * Ties a diagram to a host window: the host callback supplies sizes and the window handle, and
 * changes to the diagram or surface come back as a clamped origin and invalidated areas. An origin
 * request runs through setDiagramOrigin, which asks for the surface size, clamps, stores, hides
 * hints and refreshes. A call to the host may delete this control or its diagram, so methods read
 * the members they need beforehand, or hold a CqAlive on the stack and test it before going on.
 * Timers and posted actions enter through the window's messages and may end the control in the
 * same way.
 */
#include "host/CqControl.h"

#include "foundation/CqMessageInputParam.h"
#include "foundation/CqRounding.h"
#include "host/CqContext.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqInputDelegate.h"
#include "host/CqModes.h"
#include "host/CqRestingPointer.h"
#include "host/CqTimer.h"
#include "host/CqUseCaseDiagram.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

constexpr double dirtyMargin = 3.0; // pixels at the scaling factor 1.0: lines reach beyond their rectangle
constexpr double smallestScalingFactor = 1e-8;
constexpr int wheelUnitsPerNotch = 120;

/// Where a diagram starts along one axis: a large one fills the view, a small one
/// does not move.
int clampOrigin(int wanted, int diagramExtent, int viewExtent, bool isCentered)
{
    // Negative room is how far the origin may move back. A diagram of 1000 in a view of 300 gives
    // -700, so a wanted -900 becomes -700 and the diagram's end meets the view's end.
    const int room = viewExtent - diagramExtent;
    if (room > 0)
        return isCentered ? room / 2 : 0;
    // std::clamp needs its lower bound not above the upper one. The branch above has taken every
    // positive room, so that holds here.
    return std::clamp(wanted, room, 0);
}

/// The origin along one axis that shows the part from `start` on.
int scrollAlong(int start, int extent, int viewStart, int viewExtent, bool center)
{
    // A part at least as long as the view shows its start, even when centring was asked for, since
    // centring would cut off both ends.
    if (extent >= viewExtent)
        return -start;
    if (center)
        return (viewExtent - extent) / 2 - start;
    if (start < viewStart)
        return -start;
    // With a view from 100 to 300 and a part from 350 to 400, the result is 200 - 50 - 350 = -200.
    // The view then runs from 200 to 400 and the part just touches its end.
    if (start + extent > viewStart + viewExtent)
        return viewExtent - extent - start;
    return -viewStart;
}

CqControlSize unscaled(CqControlSize size, double scalingFactor)
{
    // Truncating keeps the result from standing for more pixels than there are: 1001 at a factor
    // of 1.5 becomes 667, not 668.
    return {cqTruncToInt(size.width / scalingFactor), cqTruncToInt(size.height / scalingFactor)};
}

CqControlRect toRect(CqControlSize size)
{
    return {0, 0, size.width, size.height};
}

} // namespace

CqControl::CqControl() : CqControl(true) {}

CqControl::CqControl(bool isMainThreadUseOnly)
    : m_paintConfig(cqCreatePainterConfig(this), cqDestroyPainterConfig),
      m_isMainThreadUseOnly(isMainThreadUseOnly)
{
}

CqControl::~CqControl()
{
    const CqAlive<CqDiagram> left = cqRestingPointer.forgetWindow(this);
    // Before the rest, so that nobody who hears of this end calls the control: what the derived
    // class did is gone already.
    withdrawObjectHandle();
    std::vector<CqAlive<CqDiagram>> heldBack =
        m_context ? m_context->forgetControl(this) : std::vector<CqAlive<CqDiagram>>();
    heldBack.push_back(left); // other windows may show it
    // The member is emptied before the loop, so a timer that unregisters itself while it stops
    // cannot change the set being walked.
    for (CqTimer* timer : std::exchange(m_timers, {})) {
        timer->stop();
        timer->resetTimerOwner();
    }
    // Whoever still shares the configuration finds null here instead of a pointer to a dead
    // control.
    m_paintConfig->control = nullptr;
    // Last, since this asks the host for other windows. What it throws may not leave a destructor.
    try {
        if (m_context)
            m_context->tellHeldBack(heldBack, true);
    } catch (...) {
    }
}

void CqControl::setContext(CqContext* context)
{
    m_context = context;
}

void CqControl::doInTurn(std::initializer_list<void (CqControl::*)()> steps)
{
    // The handle lives on the stack, so testing it between steps touches no member of a control
    // that a step deleted. The member pointers dispatch virtually: refresh() reaches a derived
    // notifyResetScroller.
    const CqAlive<CqControl> self(this);
    for (const auto step : steps)
        if (self)
            (this->*step)();
}

// The host.

void CqControl::registerCallback(void* userData, CqHostCallback callback)
{
    m_userData = userData;
    m_callback = callback;
}

void CqControl::doCallback(CqMessage message, std::uint64_t wParam, std::uint64_t lParam)
{
    // Questions pass the address of a local variable as wParam, so the host has to answer before
    // it returns. Without a callback nothing is written and the asker's initial value stands.
    if (m_callback)
        m_callback(cqToParameter(m_userData), message, wParam, lParam);
}

HWND CqControl::getWin32Handle()
{
    HWND window = nullptr;
    doCallback(CqMessage::Win32Handle, cqToParameter(&window), 0);
    return window;
}

CqControlSize CqControl::askSize(CqMessage question)
{
    CqControlSize size;
    doCallback(question, cqToParameter(&size), 0);
    return size;
}

CqControlSize CqControl::getControlSize()
{
    return askSize(CqMessage::ControlSize);
}

CqControlSize CqControl::getControlSizeWithoutScalingFactor()
{
    // Read before the question, because the host may delete the control while it answers.
    const double scalingFactor = m_scalingFactor;
    return unscaled(getControlSize(), scalingFactor);
}

CqControlRect CqControl::getControlRect()
{
    return toRect(getControlSize());
}

CqControlRect CqControl::getControlRectWithoutScalingFactor()
{
    return toRect(getControlSizeWithoutScalingFactor());
}

CqControlSize CqControl::getDisplaySize()
{
    return askSize(CqMessage::DisplaySize);
}

CqControlSize CqControl::getDisplaySizeWithoutScalingFactor()
{
    const double scalingFactor = m_scalingFactor;
    return unscaled(getDisplaySize(), scalingFactor);
}

CqControlRect CqControl::getDisplayRect()
{
    return toRect(getDisplaySize());
}

CqControlRect CqControl::getDisplayRectWithoutScalingFactor()
{
    return toRect(getDisplaySizeWithoutScalingFactor());
}

void CqControl::notifyCursorChange(int cursor)
{
    doCallback(CqMessage::CursorChange, 0, static_cast<std::uint64_t>(cursor));
}

void CqControl::notifyInputValue(CqInputDelegate* delegate, std::string title, std::string message,
                                 std::vector<std::string> labels, std::vector<std::string> values, int option,
                                 void* userData)
{
    // Recorded before the host is asked, since the answer may arrive during the callback. A new
    // request from the same address replaces the old watch.
    m_inputDelegates[delegate] = delegate;
    CqMessageInputParam param(delegate, title, message, userData);
    param.count = static_cast<int>(values.size());
    param.option = option;
    for (std::size_t i = 0; i < std::min(values.size(), std::size(param.values)); ++i) {
        // These pointers lead into the strings held by this call and end with it. With three
        // values and two labels, the third label is null.
        param.values[i] = values[i].c_str();
        param.labels[i] = i < labels.size() ? labels[i].c_str() : nullptr;
    }
    doCallback(CqMessage::InputValue, cqToParameter(&param), 0);
}

void CqControl::receiveInputValue(CqInputDelegate* delegate, const std::vector<std::string>& values,
                                  void* userData)
{
    const auto asked = m_inputDelegates.find(delegate);
    // Only an entry whose object has died blocks the answer. A delegate without an entry was not
    // asked for by this control and still gets its values. The address is looked up here without
    // being dereferenced.
    const bool hasDied = asked != m_inputDelegates.end() && !asked->second;
    if (!delegate || hasDied)
        return;
    const CqRetirement::Scope scope; // the values may rebuild the chart that asked for them
    delegate->receivedInputValue(values, userData);
}

// Repainting.

void CqControl::notifyDirtyRect(CqControlRect rect)
{
    // Adding position and extent as doubles keeps a far edge from overflowing an int.
    const double x = rect.x;
    const double y = rect.y;
    invalidateWindow(x, y, x + rect.width, y + rect.height);
}

/// Under a zoom the edges may lie beyond the range of an int, where a corner and a size
/// would not meet.
void CqControl::notifyDirtyRect(CqRect rect)
{
    const CqAlive<CqControl> self(this);
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const CqPoint diagramOrigin = m_diagramOrigin;
    const UseCaseView view = useCaseView();
    if (!self)
        return;
    // The formula of diagramSpaceToControlSpace without its rounding. For x = 10, a use-case
    // origin of 5 and zoom of 2, a diagram origin of 3 and a ratio of 1.5, the edge is (15 x 2 +
    // 3) x 1.5 = 49.5. Rounding waits until invalidateWindow has added the margin.
    const auto convert = [&](double position, int origin, int useCaseOrigin) {
        return zoomRatio * ((position + useCaseOrigin) * view.zoomRatio + origin);
    };
    const auto convertX = [&](double x) { return convert(x, diagramOrigin.x, view.origin.x); };
    const auto convertY = [&](double y) { return convert(y, diagramOrigin.y, view.origin.y); };
    invalidateWindow(convertX(rect.x), convertY(rect.y), convertX(static_cast<double>(rect.x) + rect.width),
                     convertY(static_cast<double>(rect.y) + rect.height));
}

void CqControl::invalidateWindow(double left, double top, double right, double bottom)
{
    // The margin follows the scaling factor but not the zoom: at 1.25 it is 3.75, rounded up to 4
    // pixels.
    const double margin = std::ceil(dirtyMargin * m_scalingFactor);
    // Rounding outwards includes pixels that are touched in part. The rectangle is finished before
    // the host is asked for the window, so no member is read after that call.
    const RECT dirty{cqFloorToInt(left - margin), cqFloorToInt(top - margin), cqCeilToInt(right + margin),
                     cqCeilToInt(bottom + margin)};
    // The test matters: with a null window, InvalidateRect would invalidate every window on the
    // desktop. The last argument leaves the background unerased.
    if (const HWND window = getWin32Handle())
        InvalidateRect(window, &dirty, false);
}

void CqControl::notifyFullScreenDirtyRect()
{
    if (const HWND window = getWin32Handle())
        InvalidateRect(window, nullptr, false);
}

void CqControl::updateWindow()
{
    // UpdateWindow sends the paint message directly, past the queue, so painting has happened by
    // the time it returns, and with it whatever painting sets off.
    if (const HWND window = getWin32Handle())
        UpdateWindow(window);
}

template<class Rect>
void CqControl::repaintPart(Rect rect)
{
    // Marking asks the host for the window handle, so the control may be gone before the update.
    const CqAlive<CqControl> self(this);
    notifyDirtyRect(rect);
    if (self)
        updateWindow();
}

void CqControl::repaint(CqRect rect)
{
    repaintPart(rect);
}

void CqControl::repaint(CqControlRect rect)
{
    repaintPart(rect);
}

void CqControl::repaint()
{
    doInTurn({&CqControl::notifyFullScreenDirtyRect, &CqControl::updateWindow});
}

void CqControl::paint(CqPaintConfig* config, CqControlRect rect)
{
    // White is filled only when the context is not updating this control and no diagram is shown.
    // A control without a context has no diagram and is filled, too.
    if ((m_context && m_context->isUpdating(this)) || getActiveDiagram())
        return;
    CqScopedPainter painter(config);
    painter->addRectanglePath(rect.x, rect.y, rect.width, rect.height);
    painter->setColor({255, 255, 255, 1.0});
    painter->fill();
}

// The diagram and its place.

CqDiagram* CqControl::getActiveDiagram()
{
    return m_context ? m_context->getActiveDiagram(this) : nullptr;
}

void CqControl::notifyDiagramAlignChanged()
{
    const CqAlive<CqControl> self(this);
    // A diagram can only come from the context, so m_context needs no test of its own once there
    // is one.
    if (CqDiagram* const diagram = getActiveDiagram();
        diagram && diagram->getAlign() == CqAlign::Client && m_context->decidesDiagramSize(this))
        resizeDiagramAlignClient();
    if (self && getActiveDiagram())
        refresh();
}

void CqControl::notifyDiagramSizeChanged()
{
    renewDiagramOrigin();
}

void CqControl::renewDiagramOrigin()
{
    const CqAlive<CqControl> self(this);
    // A changed origin has already refreshed inside setDiagramOrigin. False can also mean that the
    // control died there, hence the second test.
    if (!setDiagramOrigin(m_diagramOrigin) && self)
        refresh();
}

/// Not to a minimised window, which leaves the decision to others, too.
void CqControl::fitDiagram()
{
    const CqAlive<CqControl> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    const CqControlSize size = getControlSizeWithoutScalingFactor();
    // Asking for the size may have replaced the diagram as well as deleted it, so the active one
    // is compared with the one found at the start.
    if (!self || !diagram || getActiveDiagram() != diagram.get() || size.width <= 0 || size.height <= 0)
        return;
    // Told to the context before the alignment is looked at, so it applies to diagrams of every
    // alignment.
    m_context->letDecideDiagramSize(this);
    if (diagram->getAlign() != CqAlign::Client)
        return;
    const CqRect rect = diagram->getRect();
    diagram->setRect({rect.x, rect.y, size.width, size.height});
}

void CqControl::resizeDiagramAlignClient()
{
    const CqAlive<CqControl> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    if (!diagram)
        return;
    fitDiagram();
    // Control and diagram are tested separately, since either may outlive the other. The origin
    // comes after the new size because its limits depend on that size.
    if (self)
        renewDiagramOrigin();
    if (diagram)
        diagram->setRequireToVerifyLayout(true, true);
}

bool CqControl::setDiagramOrigin(CqPoint origin)
{
    const CqAlive<CqControl> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    if (!diagram)
        return false;
    const CqControlSize window = getControlSize();
    if (!self || !diagram)
        return false;
    // The limits are taken in the space of the active diagram, which may be a use-case diagram. A
    // window of 600 pixels at a combined ratio of 2 is a view of 300.
    const CqSize view = controlSpaceToUseCaseDiagramSpace(window);
    const CqRect rect = diagram->getRect();
    const bool isCentered = diagram->getAlign() == CqAlign::Center;
    const CqPoint clamped(clampOrigin(origin.x, rect.width, view.width, isCentered),
                          clampOrigin(origin.y, rect.height, view.height, isCentered));
    if (clamped == m_diagramOrigin)
        return false;
    // Stored before hints and refresh, so that whoever is called from there already reads the new
    // origin.
    m_diagramOrigin = clamped;
    hideHints();
    if (self)
        refresh();
    if (diagram)
        diagram->originDidChange();
    // True even if the refresh deleted the control: a caller that goes on using it needs its own
    // CqAlive.
    return true;
}

/// They would hang beside what they are about.
void CqControl::hideHints()
{
    const CqAlive<CqControl> self(this);
    cqGlobalHint.hideForControl(this);
    cqRestingPointer.forgetHint(this);
    CqDiagram* const diagram = self ? getActiveDiagram() : nullptr;
    // The cast of a null pointer gives null, which covers a dead control and a missing diagram.
    // Behind a use-case diagram the hints are taken from its source diagram.
    const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(diagram);
    CqDiagram* const seen = useCaseDiagram ? useCaseDiagram->getSourceDiagram() : diagram;
    if (CqGlobalControlSpaceEventDiagram* const hints =
            seen ? seen->getGlobalControlSpaceEventDiagram() : nullptr)
        hints->hideForControl(this);
}

std::optional<CqControlPoint> CqControl::findCursor(CqControlSize size)
{
    const HWND window = getWin32Handle();
    POINT point{};
    if (!GetCursorPos(&point) || !ScreenToClient(window, &point))
        return {};
    // The far edges still count as inside: at a width of 800, x = 800 is accepted and 801 is not.
    if (point.x < 0 || point.y < 0 || point.x > size.width || point.y > size.height)
        return {};
    return CqControlPoint(point.x, point.y);
}

bool CqControl::setDiagramOriginInControlSpace(CqControlPoint origin)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    // Rounding down makes the round trip inexact: at a ratio of 2, -5 becomes -3, which reads back
    // as -6.
    return setDiagramOrigin({cqFloorToInt(origin.x / zoomRatio), cqFloorToInt(origin.y / zoomRatio)});
}

CqControlPoint CqControl::getDiagramOriginInControlSpace()
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    return {cqFloorToInt(zoomRatio * m_diagramOrigin.x), cqFloorToInt(zoomRatio * m_diagramOrigin.y)};
}

void CqControl::scrollToVisible(CqRect rect, bool center)
{
    const CqAlive<CqControl> self(this);
    const CqControlSize window = getControlSize();
    if (!self)
        return;
    const CqRect view = controlSpaceToDiagramSpace(toRect(window));
    if (!self)
        return;
    // These origins are wishes. setDiagramOrigin clamps them, so a part near the diagram's edge
    // may not reach the middle.
    setDiagramOrigin({scrollAlong(rect.x, rect.width, view.x, view.width, center),
                      scrollAlong(rect.y, rect.height, view.y, view.height, center)});
}

double CqControl::getZoomRatioWithScalingFactor()
{
    return m_scalingFactor * m_zoomRatio;
}

void CqControl::setScalingFactor(double factor)
{
    // Sizes and points are divided by this factor, so zero would break the conversions. A refused
    // value leaves the previous one in force.
    if (std::isfinite(factor) && factor >= smallestScalingFactor)
        m_scalingFactor = factor;
}

void CqControl::setRequireScroller(bool require)
{
    // Set before the notice, so that an override of notifyResetScroller reads the new value.
    m_requireScroller = require;
    notifyResetScroller();
}

// Use cases.

void CqControl::setUseCase(int id)
{
    resetUseCases();
    activateUseCase(id);
}

void CqControl::activateUseCase(int id)
{
    cqActivateMode(m_useCases, id);
}

void CqControl::deactivateUseCase(int id)
{
    std::erase(m_useCases, id);
}

void CqControl::resetUseCases()
{
    m_useCases.clear();
}

bool CqControl::isDefaultUseCase() const
{
    // An empty list also switches off the use-case transform, because getUseCaseDiagram then
    // returns null.
    return m_useCases.empty();
}

bool CqControl::containUseCase(int id) const
{
    return cqContainsMode(m_useCases, id);
}

bool CqControl::containOnlyUseCases(const std::vector<int>& ids) const
{
    return cqContainsModes(m_useCases, ids);
}

// What comes back through the window's message queue.

void CqControl::registerTimer(CqTimer* timer)
{
    m_timers.insert(timer);
}

void CqControl::unregisterTimer(CqTimer* timer)
{
    m_timers.erase(timer);
}

void CqControl::registerTimer(long long id, CqTimer* timer)
{
    // The id finds the timer when a message arrives; the plain set is what the destructor stops.
    // Unregistering an id leaves the timer in that set, so it is still detached at the end.
    m_runningTimers[id] = timer;
    registerTimer(timer);
}

void CqControl::unregisterTimer(long long id)
{
    m_runningTimers.erase(id);
}

void CqControl::timer(std::int64_t id)
{
    const auto found = m_runningTimers.find(id);
    // A timer message can still be in the queue after its timer was stopped; its id is then no
    // longer found.
    if (found == m_runningTimers.end())
        return;
    const CqRetirement::Scope scope;
    // Must stay last: the timer may unregister itself, which ends the iterator, or delete the
    // control.
    found->second->run();
}

void CqControl::postAction(std::function<void()> action)
{
    // Queued before the host is asked, so without a window the action waits for the next
    // customEvent.
    m_postedActions.push_back(std::move(action));
    if (const HWND window = getWin32Handle())
        PostMessageW(window, WM_USER, 0, 0);
}

void CqControl::customEvent()
{
    const CqRetirement::Scope scope;
    const CqAlive<CqControl> self(this);
    // An action may open a dialog, whose message loop comes here again and runs the
    // rest. So each action leaves the queue before it runs, and the end is a number.
    const long long end = m_takenActions + static_cast<long long>(m_postedActions.size());
    // With 10 taken and 3 waiting, the end is 13. If the first action's message loop enters here
    // again, that call runs the other two and this loop stops at 13. Actions posted while the loop
    // runs do not extend it.
    while (self && m_takenActions < end) {
        // The local variable owns the action, so it survives even if running it deletes the
        // control together with its queue.
        const std::function<void()> action = std::move(m_postedActions.front());
        m_postedActions.pop_front();
        ++m_takenActions;
        // Calling an empty std::function would throw; it is counted and skipped.
        if (action)
            action();
    }
}

int CqControl::takeWheelDelta(CqArrangement wheel, int delta)
{
    int& rest = m_wheelRests[static_cast<std::size_t>(wheel)];
    if (rest * delta < 0) // else a whole notch back could do nothing
        rest = 0;
    const int sum = rest + delta;
    // Three turns of 50 return 0, 0 and 120 and leave 30. The remainder keeps the sign of the sum,
    // so backward turns add up alike. A turn of -120 then drops the 30 and returns -120; with it
    // the sum would be -90 and nothing would be due.
    rest = sum % wheelUnitsPerNotch;
    return sum - rest;
}
