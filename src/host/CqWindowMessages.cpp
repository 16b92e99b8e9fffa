#include "host/CqWindowMessages.h"

#include "foundation/CqEnums.h"
#include "host/CqControl.h"
#include "host/CqKeyCode.h"
#include "host/CqMouseMove.h"
#include "scene/CqRetirement.h"

#include <cstdlib>
#include <utility>

namespace
{

constexpr int scrollLine = 50; // pixels
constexpr int trembling = 4;   // pixels that a hand may move within a double click

/// The last press. There is one mouse for all windows.
struct
{
    CqEventKey button;
    CqControlPoint point; ///< in its window
} lastPress;

enum Answer : int
{
    Consumed = 0,
    PassedOn = 1, ///< the host goes on with the message, handled or not
};

int lowWord(std::uint64_t value)
{
    return static_cast<std::uint16_t>(value);
}

int signedLowWord(std::uint64_t value)
{
    return static_cast<std::int16_t>(value);
}

int signedHighWord(std::uint64_t value)
{
    return static_cast<std::int16_t>(value >> 16);
}

/// The modifier keys and mouse buttons that are down, as `CqEventKey` bits.
int heldKeys()
{
    constexpr std::pair<int, CqEventKey> keys[] = {
        {VK_SHIFT, CqEventKey::Shift},
        {VK_CONTROL, CqEventKey::Ctrl},
        {VK_MENU, CqEventKey::Alt},
        {VK_LBUTTON, CqEventKey::LeftButton},
        {VK_RBUTTON, CqEventKey::RightButton},
        {VK_MBUTTON, CqEventKey::MiddleButton},
    };
    int held = 0;
    for (const auto& [virtualKey, key] : keys)
        if (GetAsyncKeyState(virtualKey) < 0) // the low bit only says that it was pressed some time
            held |= static_cast<int>(key);
    return held;
}

bool isNear(CqControlPoint a, CqControlPoint b)
{
    return std::abs(a.x - b.x) <= trembling && std::abs(a.y - b.y) <= trembling;
}

/// One message on its way to a control. Handlers and calls on the window may delete the
/// control: after one, it is asked for again.
class WindowMessage
{
public:
    WindowMessage(CqControl* control, HWND window, UINT message, WPARAM wParam, LPARAM lParam)
        : m_control(control), m_window(window), m_message(message), m_wParam(wParam), m_lParam(lParam)
    {
        m_event.control = control;
        m_event.keys = heldKeys();
        m_event.point = {-1, -1};
        m_event.virtualKey = control->getLastKey();
    }

    Answer handle();

private:
    using Handler = void (CqControl::*)(CqEvent);

    void send(CqEventType type, Handler handler);
    void pointAtCursor();
    void pointAtMouse() { m_event.point = {signedLowWord(m_lParam), signedHighWord(m_lParam)}; }
    void addKey(CqEventKey key) { m_event.keys |= static_cast<int>(key); }
    bool hasCapture() const { return GetCapture() == m_window; }
    bool isPressUnderWay() const { return hasCapture() || m_control->getMousePressed(); }
    int noteButtons();
    void endLostPress();
    void endDrag(CqEventType type, Handler handler);

    Answer focus(Handler handler);
    Answer key(CqEventType type, Handler handler);
    Answer scroll(CqArrangement bar);
    Answer mouseMove();
    Answer buttonDown(CqEventKey button, bool isDouble);
    Answer buttonUp(CqEventKey button);
    Answer wheel(CqArrangement wheel);
    Answer mouseLeave();

    CqAlive<CqControl> m_control;
    HWND m_window;
    UINT m_message;
    WPARAM m_wParam;
    LPARAM m_lParam;
    CqEvent m_event;
};

Answer WindowMessage::handle()
{
    switch (m_message) {
    case WM_SIZE:
        send(CqEventType::ControlSize, &CqControl::controlSize);
        return Consumed;
    case WM_SETFOCUS:
        return focus(&CqControl::gainedFocus);
    case WM_KILLFOCUS:
        return focus(&CqControl::lostFocus);
    case WM_PAINT:
        m_control->paintWin32(m_window);
        return Consumed;
    case WM_PRINT:
    case WM_PRINTCLIENT:
        m_control->paintWin32(m_window, reinterpret_cast<HDC>(m_wParam));
        return Consumed;
    case WM_KEYDOWN:
        return key(CqEventType::KeyDown, &CqControl::keyDown);
    case WM_KEYUP:
        m_control->setLastKey(0);
        return key(CqEventType::KeyUp, &CqControl::keyUp);
    case WM_TIMER:
        m_control->timer(static_cast<long long>(m_wParam));
        return Consumed;
    case WM_HSCROLL:
        return scroll(CqArrangement::Horizontal);
    case WM_VSCROLL:
        return scroll(CqArrangement::Vertical);
    case WM_MOUSEMOVE:
        return mouseMove();
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        return buttonDown(CqEventKey::LeftButton, m_message == WM_LBUTTONDBLCLK);
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
        return buttonDown(CqEventKey::RightButton, m_message == WM_RBUTTONDBLCLK);
    case WM_MBUTTONDOWN:
    case WM_MBUTTONDBLCLK:
        return buttonDown(CqEventKey::MiddleButton, m_message == WM_MBUTTONDBLCLK);
    case WM_LBUTTONUP:
        return buttonUp(CqEventKey::LeftButton);
    case WM_RBUTTONUP:
        return buttonUp(CqEventKey::RightButton);
    case WM_MBUTTONUP:
        return buttonUp(CqEventKey::MiddleButton);
    case WM_MOUSEWHEEL:
        return wheel(CqArrangement::Vertical);
    case WM_MOUSEHWHEEL:
        return wheel(CqArrangement::Horizontal);
    case WM_MOUSELEAVE:
        return mouseLeave();
    case WM_USER:
        m_control->customEvent();
        return PassedOn;
    default:
        return PassedOn;
    }
}

void WindowMessage::send(CqEventType type, Handler handler)
{
    m_event.type = type;
    if (CqControl* const control = m_control.get())
        (control->*handler)(m_event);
}

void WindowMessage::pointAtCursor()
{
    POINT point{};
    GetCursorPos(&point);
    MapWindowPoints(nullptr, m_window, &point, 1);
    m_event.point = {point.x, point.y};
}

/// Adds the buttons that were held when the message was sent, for it may have waited since. Returns all of the
/// event's.
int WindowMessage::noteButtons()
{
    constexpr std::pair<int, CqEventKey> buttons[] = {
        {MK_LBUTTON, CqEventKey::LeftButton},
        {MK_RBUTTON, CqEventKey::RightButton},
        {MK_MBUTTON, CqEventKey::MiddleButton},
    };
    int held = 0;
    for (const auto& [flag, button] : buttons) {
        if (m_wParam & flag)
            addKey(button);
        held |= m_event.keys & static_cast<int>(button);
    }
    return held;
}

Answer WindowMessage::focus(Handler handler)
{
    pointAtCursor();
    endDrag(CqEventType::None, handler);
    return PassedOn;
}

Answer WindowMessage::key(CqEventType type, Handler handler)
{
    pointAtCursor();
    m_event.virtualKey = static_cast<std::uint16_t>(m_wParam);
    m_event.keyCode = static_cast<int>(cqVirtualKeyToKeyCode(static_cast<unsigned>(m_wParam)));
    send(type, handler);
    return PassedOn;
}

Answer WindowMessage::scroll(CqArrangement bar)
{
    const bool isHorizontal = bar == CqArrangement::Horizontal;
    const auto along = [isHorizontal](auto size) { return isHorizontal ? size.width : size.height; };
    CqControlPoint origin = m_control->getDiagramOriginInControlSpace();
    int& position = isHorizontal ? origin.x : origin.y;

    switch (lowWord(m_wParam)) {
    case SB_LINEUP:
        position += scrollLine;
        break;
    case SB_LINEDOWN:
        position -= scrollLine;
        break;
    case SB_PAGEUP:
        position += along(m_control->getControlSize());
        break;
    case SB_PAGEDOWN:
        position -= along(m_control->getControlSize());
        break;
    case SB_THUMBTRACK: {
        SCROLLINFO info{};
        info.cbSize = sizeof info;
        info.fMask = SIF_TRACKPOS; // the message itself has only 16 bits for it
        if (!GetScrollInfo(m_window, isHorizontal ? SB_HORZ : SB_VERT, &info))
            return Consumed;
        position = -info.nTrackPos;
        break;
    }
    case SB_TOP:
        position = 0;
        break;
    case SB_BOTTOM:
        position = -along(m_control->getDiagramRectInControlSpace());
        break;
    default:
        return Consumed;
    }
    if (m_control)
        m_control->setDiagramOriginInControlSpace(origin);
    return Consumed;
}

Answer WindowMessage::mouseMove()
{
    pointAtMouse();
    if (noteButtons() == 0)
        endLostPress();
    const CqMouseMove move{m_message, m_wParam, m_lParam};
    if (std::exchange(cqLastMouseMove, move) == move || !m_control)
        return Consumed;
    if (!m_control->getMouseTracking()) {
        TRACKMOUSEEVENT request{};
        request.cbSize = sizeof request;
        request.dwFlags = TME_LEAVE;
        request.hwndTrack = m_window;
        if (TrackMouseEvent(&request))
            m_control->setMouseTracking(true);
    }
    // After a press, the platform may repeat the move before it. That would turn a click into a drag.
    if (m_control->getMousePressed() && !m_control->getDragging() && m_event.point == lastPress.point)
        return Consumed;
    send(CqEventType::MouseMove, &CqControl::mouseMove);
    return Consumed;
}

// The window captures the mouse from the first press to the first release; other buttons in
// between are ignored. A handler may open a dialog, or begin a drag of the platform's, and these get
// the release. Nobody asks there: it may also wait in the queue. The next message tells.

/// For messages that can't come while the button of a press is held.
void WindowMessage::endLostPress()
{
    if (!isPressUnderWay())
        return;
    if (hasCapture())
        ReleaseCapture();
    send(CqEventType::None, &CqControl::lostFocus);
}

/// For messages that may end a drag. Its drop lets the pointer arrive anew, although it may have left the window
/// for a dialog or a menu of the host's.
void WindowMessage::endDrag(CqEventType type, Handler handler)
{
    const bool isDrag = m_control && m_control->getDragging();
    send(type, handler);
    if (isDrag && m_control && !m_control->getMouseTracking())
        send(CqEventType::MouseMove, &CqControl::mouseLeave);
}

/// The control hears of a double click at its second release.
Answer WindowMessage::buttonDown(CqEventKey button, bool isDouble)
{
    pointAtMouse();
    const int held = noteButtons();
    if (button == lastPress.button || held == static_cast<int>(button))
        endLostPress();
    if (!m_control || hasCapture())
        return Consumed;
    addKey(button);
    m_control->setDoubleClicked(isDouble);
    lastPress = {button, m_event.point};
    send(CqEventType::MouseDown, &CqControl::mouseDown);
    if (m_control) {
        SetCapture(m_window);
        m_control->setMouseTracking(false);
    }
    return Consumed;
}

Answer WindowMessage::buttonUp(CqEventKey button)
{
    if (!isPressUnderWay())
        return Consumed;
    if (hasCapture())
        ReleaseCapture();
    addKey(button);
    pointAtMouse();
    // Who moves on after the second press drags.
    if (m_control && m_control->getDoubleClicked() && isNear(m_event.point, lastPress.point))
        endDrag(CqEventType::MouseDoubleClick, &CqControl::mouseDoubleClick);
    else
        endDrag(CqEventType::MouseUp, &CqControl::mouseUp);
    if (m_control)
        m_control->setDoubleClicked(false);
    return Consumed;
}

Answer WindowMessage::wheel(CqArrangement wheel)
{
    POINT point{signedLowWord(m_lParam), signedHighWord(m_lParam)};
    RECT window{};
    if (!GetWindowRect(m_window, &window) || !PtInRect(&window, point))
        return PassedOn;
    const int delta = m_control->takeWheelDelta(wheel, signedHighWord(m_wParam));
    if (wheel == CqArrangement::Vertical)
        m_event.wheelDeltaY = static_cast<short>(delta);
    else
        m_event.wheelDeltaX = static_cast<short>(-delta);
    ScreenToClient(m_window, &point);
    m_event.point = {point.x, point.y};
    send(CqEventType::MouseWheel, &CqControl::mouseWheel);
    return Consumed;
}

Answer WindowMessage::mouseLeave()
{
    pointAtMouse();
    if (!m_control->getHasContextMenu())
        send(CqEventType::MouseMove, &CqControl::mouseLeave);
    if (m_control)
        m_control->setMouseTracking(false);
    return Consumed;
}

} // namespace

int cq_controlHandleMessage(CqControl* control, HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (!control)
        return PassedOn;
    const CqRetirement::Scope scope;
    return WindowMessage(control, window, message, wParam, lParam).handle();
}
