/*
 * Plays the mouse: what a host or test does with it becomes a change of state and then messages.
 * The captured window gets them, or else the one whose client area is under the pointer; the wheel
 * goes to the window under the pointer, or else to the one with the focus. Waiting messages are
 * handled before a step, while the old position and buttons still hold, and again after it.
 */
#include "platform/CqDesktopState.h"

#include <ranges>
#include <utility>

namespace
{

// changeButton adds 0 for a press, 1 for a release and 2 for a double click: for the left button
// 0x0201, 0x0202 and 0x0203.
constexpr struct
{
    int virtualKey;
    UINT downMessage; ///< the next one is for the release, then that of a double click
} buttons[] = {{VK_LBUTTON, WM_LBUTTONDOWN}, {VK_RBUTTON, WM_RBUTTONDOWN}, {VK_MBUTTON, WM_MBUTTONDOWN}};

constexpr struct
{
    int virtualKey;
    UINT flag;
} heldFlags[] = {{VK_LBUTTON, MK_LBUTTON},
                 {VK_RBUTTON, MK_RBUTTON},
                 {VK_MBUTTON, MK_MBUTTON},
                 {VK_SHIFT, MK_SHIFT},
                 {VK_CONTROL, MK_CONTROL}};

/// The buttons and keys held, as the mouse's messages carry them.
WORD mouseFlags()
{
    UINT flags = 0;
    for (const auto& row : heldFlags)
        if (GetAsyncKeyState(row.virtualKey))
            flags |= row.flag;
    return static_cast<WORD>(flags);
}

/// The scroll bars belong to it.
const CqWindow* windowUnderPointer()
{
    const CqDesktopState& state = CqDesktopState::get();
    // The window created last lies on top, so the search runs from the back.
    for (const auto& window : std::views::reverse(state.windows)) {
        const RECT rect = window->getRect();
        if (PtInRect(&rect, state.pointer))
            return window.get();
    }
    return nullptr;
}

POINT pointerIn(const CqWindow& window)
{
    const POINT& pointer = CqDesktopState::get().pointer;
    // While the mouse is captured this may be negative or beyond the client area.
    return {pointer.x - window.place.x, pointer.y - window.place.y};
}

void sendMouseMessage(UINT message)
{
    if (const CqWindow* window = CqDesktopState::get().find(cqMouseWindow())) {
        const POINT point = pointerIn(*window);
        cqSendMessage(window->handle, message, mouseFlags(), cqPack(point.x, point.y));
    }
    cqHandlePostedMessages();
}

/// What isn't a button does nothing.
void changeButton(int button, bool isHeld, int messageOffset)
{
    cqHandlePostedMessages();
    for (const auto& row : buttons) {
        if (row.virtualKey == button) {
            // Comes before the message, whose flags are read from the keys: a press counts its own
            // button, a release doesn't.
            cqHoldKey(button, isHeld);
            sendMouseMessage(row.downMessage + messageOffset);
        }
    }
}

void sendWheelMessage(UINT message, int delta)
{
    cqHandlePostedMessages();
    const CqDesktopState& state = CqDesktopState::get();
    const CqWindow* window = windowUnderPointer();
    // Control held and a delta of -120 give 0xFF880008 as `wParam`.
    cqSendMessage(window ? window->handle : state.focus, message, cqPack(mouseFlags(), delta),
                  cqPack(state.pointer.x, state.pointer.y));
    cqHandlePostedMessages();
}

} // namespace

HWND cqMouseWindow()
{
    if (const HWND capture = CqDesktopState::get().capture)
        return capture;
    const CqWindow* window = windowUnderPointer();
    if (!window)
        return nullptr;
    const RECT client = window->getClientRect();
    // Over a scroll bar the answer is null, not the window behind.
    return PtInRect(&client, pointerIn(*window)) ? window->handle : nullptr;
}

void CqDesktop::movePointer(int x, int y)
{
    cqHandlePostedMessages();
    CqDesktopState::get().pointer = {x, y};
    cqHandlePostedMessages(); // who is left hears of it before who is entered
    sendMouseMessage(WM_MOUSEMOVE);
}

void CqDesktop::press(int button, int clickCount)
{
    cqHandlePostedMessages();
    // The focus moves before the button goes down. Where no window gets the mouse, it stays.
    if (const HWND window = cqMouseWindow())
        setFocus(window);
    changeButton(button, true, clickCount == 2 ? 2 : 0);
}

void CqDesktop::release(int button)
{
    changeButton(button, false, 1);
}

void CqDesktop::click(int button)
{
    press(button);
    release(button);
}

void CqDesktop::doubleClick(int button)
{
    // The window hears down, up, double click, up, without a second down message.
    click(button);
    press(button, 2);
    release(button);
}

void CqDesktop::turnWheel(int delta)
{
    sendWheelMessage(WM_MOUSEWHEEL, delta);
}

void CqDesktop::tiltWheel(int delta)
{
    sendWheelMessage(WM_MOUSEHWHEEL, delta);
}

BOOL GetCursorPos(POINT* point)
{
    if (cqIsFailing(GetCursorPos))
        return false;
    *point = CqDesktopState::get().pointer;
    return true;
}

HWND GetCapture()
{
    return CqDesktopState::get().capture;
}

HWND SetCapture(HWND window)
{
    if (!cqWindowFor(SetCapture, window))
        return nullptr;
    return std::exchange(CqDesktopState::get().capture, window);
}

BOOL ReleaseCapture()
{
    if (cqIsFailing(ReleaseCapture))
        return false;
    CqDesktopState::get().capture = nullptr;
    return true;
}

BOOL TrackMouseEvent(TRACKMOUSEEVENT* request)
{
    if (!cqWindowFor(TrackMouseEvent, request->hwndTrack) || request->cbSize != sizeof(TRACKMOUSEEVENT)
        || request->dwFlags != TME_LEAVE)
        return false;
    // One window at a time is tracked, so a new request replaces the last. If the pointer is
    // already elsewhere, the leave comes when the queue is next handled.
    CqDesktopState::get().tracked = request->hwndTrack;
    return true;
}
