/*
 * Checks what cq_controlHandleMessage makes of window messages: the events a control receives,
 * their points, buttons and keys, and the answer 0 or 1. Some tests hand over a raw message with
 * send, others move a simulated pointer with CqDesktop and let it produce the messages. The
 * fixture's window has its origin at (1000, 500) of the screen, so the pointer at (1010, 510) is
 * logged as 10 10. The last mouse move is remembered outside the control, which is why tests that
 * repeat a point clear cqLastMouseMove first.
 */
#include "host/CqWindowMessages.h"

#include "host/CqMouseMove.h"
#include "host/WindowControl.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{

// Packs a point as mouse messages carry it, x in the low word and y in the high one. The masks
// keep a negative x out of y's half: at(-3, 4) is 0x0004FFFD.
LPARAM at(int x, int y)
{
    return static_cast<LPARAM>((static_cast<std::uint32_t>(y) & 0xFFFF) << 16
                               | (static_cast<std::uint32_t>(x) & 0xFFFF));
}

// The turn sits in the high word, and the low word with the held keys stays 0: -120 becomes
// 0xFF880000.
WPARAM wheelTurn(int delta)
{
    return (static_cast<std::uint32_t>(delta) & 0xFFFF) << 16;
}

class WindowMessagesTest : public testing::Test
{
protected:
    ~WindowMessagesTest() override
    {
        // Deleted by hand, because the member would otherwise outlive this body and the static
        // reset would run while the control still exists.
        control.reset();
        CqHostWindow::reset();
    }

    int send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0)
    {
        // Both pointers are read before the call, so a handler may delete the control while the
        // message is being handled.
        return cq_controlHandleMessage(control.get(), control->window, message, wParam, lParam);
    }

    std::unique_ptr<WindowControl> control = std::make_unique<WindowControl>(200, 100, POINT{1000, 500});
};

} // namespace

TEST_F(WindowMessagesTest, turnsMessagesIntoEventsAndSaysWhoConsumedThem)
{
    // Seven right of and nine below the window's origin: the 7 9 of the events whose message
    // carries no point.
    CqDesktop::movePointer(1007, 509);
    control->takeLog();
    // A key unlike the 'A' that is sent with each message below, to show which events take the key
    // from the message and which report the last one.
    control->setLastKey('L');
    // Size, focus and key messages must not read their lParam as a point, though all get (-3, 4)
    // here. The key down replaces 'L' by 'A', and a key code comes with the two key messages
    // alone.
    const struct
    {
        UINT message;
        int answer;
        const char* log;
        CqEventType type;
        int virtualKey;
        int keyCode;
    } cases[] = {
        {WM_SIZE, 0, "size -1 -1; ", CqEventType::ControlSize, 'L', 0},
        {WM_SETFOCUS, 1, "focus 7 9; ", CqEventType::None, 'L', 0},
        {WM_KILLFOCUS, 1, "no focus 7 9; ", CqEventType::None, 'L', 0},
        {WM_KEYDOWN, 1, "key down 7 9; ", CqEventType::KeyDown, 'A', 48},
        {WM_KEYUP, 1, "key up 7 9; ", CqEventType::KeyUp, 'A', 48},
        {WM_MOUSEMOVE, 0, "move -3 4; ", CqEventType::MouseMove, 0, 0}, // a key-up clears the last key
        {WM_MOUSELEAVE, 0, "leave -3 4; ", CqEventType::MouseMove, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.log);
        EXPECT_EQ(send(c.message, 'A', at(-3, 4)), c.answer);
        EXPECT_EQ(control->takeLog(), c.log);
        EXPECT_EQ(control->last.control, control.get());
        EXPECT_EQ(control->last.type, c.type);
        EXPECT_EQ(control->last.virtualKey, c.virtualKey);
        EXPECT_EQ(control->last.keyCode, c.keyCode);
    }

    // Handled messages answer 0 even when they leave no entry, like the timer and the two scroll
    // requests. The two print messages take the paintWin32 that gets a device context, hence
    // "paint on".
    EXPECT_EQ(send(WM_PAINT), 0);
    EXPECT_EQ(send(WM_PRINT), 0);
    EXPECT_EQ(send(WM_PRINTCLIENT), 0);
    EXPECT_EQ(send(WM_TIMER), 0);
    EXPECT_EQ(send(WM_HSCROLL, SB_LINEUP), 0);
    EXPECT_EQ(send(WM_VSCROLL, SB_ENDSCROLL), 0);
    EXPECT_EQ(control->takeLog(), "paint; paint on; paint on; ");
    // An answer of 1 means that nobody consumed the message; a null control gives the same.
    EXPECT_EQ(send(WM_USER), 1);
    EXPECT_EQ(send(WM_USER + 1), 1);
    EXPECT_EQ(cq_controlHandleMessage(nullptr, control->window, WM_SIZE, 0, 0), 1);
}

TEST_F(WindowMessagesTest, saysWhichKeysAndButtonsAreHeld)
{
    CqDesktop::movePointer(1010, 510);
    CqDesktop::pressKey(VK_SHIFT);
    CqDesktop::pressKey(VK_MENU);
    CqDesktop::press(VK_RBUTTON);
    // Shift counts 2, Alt 8 and the right button 32, and the sum is what the event reports.
    EXPECT_EQ(control->last.keys, 2 + 8 + 32);
    CqDesktop::releaseKey(VK_SHIFT);
    CqDesktop::release(VK_RBUTTON); // up by now, but it is what the event is about
    EXPECT_EQ(control->last.keys, 8 + 32);
    CqDesktop::movePointer(1011, 510);
    EXPECT_EQ(control->last.keys, 8);
    // The release of the middle button still carries its 64, next to the 8 of the Alt key that is
    // held on.
    CqDesktop::press(VK_MBUTTON);
    CqDesktop::release(VK_MBUTTON);
    EXPECT_EQ(control->last.keys, 8 + 64);
}

TEST_F(WindowMessagesTest, makesClicksAndDoubleClicks)
{
    CqDesktop::setFocus(control->window);
    CqDesktop::movePointer(1010, 510);
    // Whatever the focus and the first move have logged is dropped here, so the clicks are
    // compared alone.
    control->takeLog();
    CqDesktop::doubleClick();
    // The second press is an ordinary "down"; it is its release that turns from "up" into
    // "double".
    EXPECT_EQ(control->takeLog(), "down 10 10; up 10 10; down 10 10; double 10 10; ");
    CqDesktop::click();
    EXPECT_EQ(control->takeLog(), "down 10 10; up 10 10; ");

    // Who moves on after the second press drags, unless only the hand trembles.
    for (const int distance : {4, 5}) {
        CqDesktop::click();
        // The second press of a double click. Four pixels of movement still give "double", the
        // fifth makes it a drag that ends with "up".
        CqDesktop::press(VK_LBUTTON, 2);
        control->takeLog();
        CqDesktop::movePointer(1010, 510 - distance);
        CqDesktop::release();
        EXPECT_EQ(control->takeLog(), distance == 4 ? "move 10 6; double 10 6; " : "move 10 5; up 10 5; ");
        // Back to the start for the next round, whose takeLog drops this move. After the last
        // round it stays in the log and opens the next expectation.
        CqDesktop::movePointer(1010, 510);
    }
    CqDesktop::click();
    EXPECT_EQ(control->takeLog(), "move 10 10; down 10 10; up 10 10; ");

    // While one button is held the others don't count, and a release without a press is somebody else's.
    CqDesktop::press(VK_LBUTTON);
    CqDesktop::press(VK_RBUTTON);
    EXPECT_EQ(control->takeLog(), "down 10 10; ");
    CqDesktop::release(VK_LBUTTON);
    CqDesktop::release(VK_RBUTTON);
    EXPECT_EQ(control->takeLog(), "up 10 10; ");
}

TEST_F(WindowMessagesTest, dropsMovesThatAreNone)
{
    EXPECT_EQ(send(WM_MOUSEMOVE, 0, at(5, 5)), 0);
    EXPECT_EQ(send(WM_MOUSEMOVE, 0, at(5, 5)), 0);
    EXPECT_EQ(control->takeLog(), "move 5 5; ");
    // This window lies elsewhere on the screen, yet the move is dropped: the remembered point is
    // shared by the controls and compared as the message carries it.
    WindowControl other;
    cq_controlHandleMessage(&other, other.window, WM_MOUSEMOVE, 0, at(5, 5));
    EXPECT_EQ(other.takeLog(), "");

    // At the point of a press, one only asks for the leave message again.
    control->setMousePressed(true);
    send(WM_LBUTTONDOWN, MK_LBUTTON, at(5, 5));
    control->takeLog();
    send(WM_MOUSEMOVE, MK_LBUTTON, at(5, 5));
    EXPECT_EQ(control->takeLog(), "");
    EXPECT_TRUE(control->getMouseTracking());
    // One pixel away from the press is a move again. While dragging, even the point of the press
    // counts, or a drag back to its start would be lost.
    send(WM_MOUSEMOVE, MK_LBUTTON, at(6, 5));
    EXPECT_EQ(control->takeLog(), "move 6 5; ");
    control->setDragging(true); // which may come back there
    send(WM_MOUSEMOVE, MK_LBUTTON, at(5, 5));
    EXPECT_EQ(control->takeLog(), "move 5 5; ");
}

// While the host was busy, the user has dragged and let go. All of it still waits in the queue.
TEST_F(WindowMessagesTest, takesTheButtonsOfAMoveFromItsOwnTime)
{
    // The simulated mouse has no button down in this test, so the 16 of the left button can come
    // from the message's wParam alone.
    send(WM_LBUTTONDBLCLK, MK_LBUTTON, at(5, 5));
    EXPECT_EQ(control->last.keys, 16);
    send(WM_MOUSEMOVE, MK_LBUTTON, at(50, 5));
    EXPECT_EQ(control->last.keys, 16);
    send(WM_LBUTTONUP, 0, at(60, 5));
    // The press came as a double click, but it has moved 45 pixels before the release, so that is
    // an "up" and not a "double".
    EXPECT_EQ(control->takeLog(), "down 5 5; move 50 5; up 60 5; ");
}

// A dialog or a drag of the platform's may get the release. In the second case, the capture has gone with it.
TEST_F(WindowMessagesTest, endsAPressWhoseReleaseWentElsewhere)
{
    // A press at 5 5 is pending when each of these arrives. A move without a held button shows
    // that the release was missed, so "no focus" ends the press first; with the button held, the
    // press goes on. A new press proves a missed release whatever its buttons say.
    const struct
    {
        UINT message;
        WPARAM held;
        const char* log;
    } cases[] = {
        {WM_MOUSEMOVE, 0, "no focus 7 7; move 7 7; "},
        {WM_MOUSEMOVE, MK_LBUTTON, "move 7 7; "},
        {WM_LBUTTONDOWN, MK_LBUTTON, "no focus 7 7; down 7 7; "},
        {WM_LBUTTONDOWN, MK_LBUTTON | MK_RBUTTON, "no focus 7 7; down 7 7; "},
        {WM_LBUTTONDBLCLK, MK_LBUTTON, "no focus 7 7; down 7 7; "},
        {WM_RBUTTONDOWN, MK_RBUTTON, "no focus 7 7; down 7 7; "},
    };
    for (const bool isCaptured : {true, false})
        for (const auto& c : cases) {
            SCOPED_TRACE(c.log);
            send(WM_LBUTTONDOWN, MK_LBUTTON, at(5, 5));
            if (!isCaptured) {
                ReleaseCapture();
                // Set again after ReleaseCapture, so that this round has a press without a
                // capture.
                control->setMousePressed(true);
            }
            control->setMouseTracking(true);
            // Otherwise a move to 7 7 would be dropped as a repetition of the round before.
            cqLastMouseMove = {};
            control->takeLog();
            send(c.message, c.held, at(7, 7));
            EXPECT_EQ(control->takeLog(), c.log);
            // A press captures the mouse anew in both rounds. After a move the capture remains
            // just where it still existed and the button is held.
            EXPECT_EQ(GetCapture() == control->window, c.message != WM_MOUSEMOVE || (isCaptured && c.held));
            control->setMousePressed(false);
            ReleaseCapture();
        }
}

TEST_F(WindowMessagesTest, tellsOnceThatThePointerHasLeft)
{
    CqDesktop::movePointer(1010, 510);
    CqDesktop::movePointer(10, 10);
    // Delivers what is waiting, the leave message among it. Its point is 0 0, not that of the
    // pointer.
    CqDesktop::run();
    EXPECT_NE(control->takeLog().find("move 10 10; leave 0 0; "), std::string::npos);

    // With a context menu the leave is kept from the control, but the tracking ends all the same,
    // so that a later move can ask for it again.
    control->setHasContextMenu(true);
    CqDesktop::movePointer(1011, 510);
    CqDesktop::movePointer(10, 10);
    CqDesktop::run();
    EXPECT_EQ(control->takeLog(), "move 11 10; ");
    EXPECT_FALSE(control->getMouseTracking());
}

TEST_F(WindowMessagesTest, collectsWheelStepsToNotches)
{
    // Turns add up to steps of 120, separately for the two directions. Vertically, 60 gives
    // nothing and the next 60 gives 120; -121 gives -120 and leaves -1, which the following -119
    // completes. Horizontal steps change their sign. In the last row the waiting 60 is discarded:
    // kept, it would make -60 of the -120 and no step at all.
    const struct
    {
        UINT message;
        int delta;
        int x;
        int y;
    } cases[] = {
        {WM_MOUSEWHEEL, 240, 0, 240},   {WM_MOUSEWHEEL, 60, 0, 0},      {WM_MOUSEHWHEEL, 60, 0, 0},
        {WM_MOUSEWHEEL, 60, 0, 120},    {WM_MOUSEHWHEEL, 60, -120, 0},  {WM_MOUSEWHEEL, -121, 0, -120},
        {WM_MOUSEWHEEL, -119, 0, -120}, {WM_MOUSEHWHEEL, -120, 120, 0}, {WM_MOUSEWHEEL, 60, 0, 0},
        {WM_MOUSEWHEEL, -120, 0, -120}, // who turns back starts anew
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // Wheel messages carry a point of the screen, which becomes 10 20 in the window. An event
        // is sent even when no step is complete.
        EXPECT_EQ(send(c.message, wheelTurn(c.delta), at(1010, 520)), 0);
        EXPECT_EQ(control->takeLog(), "wheel 10 20; ");
        EXPECT_EQ(control->last.wheelDeltaX, c.x);
        EXPECT_EQ(control->last.wheelDeltaY, c.y);
    }
    // This point lies outside the window, so the turn is left to others.
    EXPECT_EQ(send(WM_MOUSEWHEEL, wheelTurn(120), at(10, 20)), 1);
    EXPECT_EQ(control->takeLog(), "");
}

TEST_F(WindowMessagesTest, scrollsByRequest)
{
    class ScrolledControl : public WindowControl
    {
    public:
        using WindowControl::WindowControl;
        CqControlPoint getDiagramOriginInControlSpace() override { return {-1000, -2000}; }
        // Writes down the requested origin without taking it over, so each request starts from
        // (-1000, -2000) again.
        bool setDiagramOriginInControlSpace(CqControlPoint origin) override
        {
            note(show(origin));
            return true;
        }
    };
    control = std::make_unique<ScrolledControl>(200, 100);
    // A line moves the origin by 50, a page by the window's own extent: 200 across, 100 down.
    // Scrolling up brings it nearer to 0. A tracked thumb at 300 asks for -300, while its final
    // position is ignored.
    const struct
    {
        UINT request;
        const char* horizontal;
        const char* vertical;
    } cases[] = {
        {SB_LINEUP, "-950 -2000; ", "-1000 -1950; "},
        {SB_LINEDOWN, "-1050 -2000; ", "-1000 -2050; "},
        {SB_PAGEUP, "-800 -2000; ", "-1000 -1900; "},
        {SB_PAGEDOWN, "-1200 -2000; ", "-1000 -2100; "},
        {SB_THUMBPOSITION, "", ""},
        {SB_THUMBTRACK, "-300 -2000; ", "-1000 -300; "},
        {SB_TOP, "0 -2000; ", "-1000 0; "},
        {SB_BOTTOM, "0 -2000; ", "-1000 0; "}, // there is no diagram
        {SB_ENDSCROLL, "", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.request);
        CqDesktop::scroll(control->window, SB_HORZ, c.request, 300);
        EXPECT_EQ(control->takeLog(), c.horizontal);
        CqDesktop::scroll(control->window, SB_VERT, c.request, 300);
        EXPECT_EQ(control->takeLog(), c.vertical);
    }
    // The thumb's position is read with GetScrollInfo; when that fails, the origin must stay as it
    // is.
    CqDesktop::setFailing(GetScrollInfo, true);
    CqDesktop::scroll(control->window, SB_HORZ, SB_THUMBTRACK, 300);
    EXPECT_EQ(control->takeLog(), "");
}

TEST_F(WindowMessagesTest, letsAnyHandlerDeleteTheControl)
{
    const UINT messages[] = {WM_SIZE,       WM_SETFOCUS,    WM_KILLFOCUS,    WM_PAINT,
                             WM_KEYDOWN,    WM_KEYUP,       WM_MOUSEMOVE,    WM_PRINT,
                             WM_MOUSELEAVE, WM_LBUTTONDOWN, WM_LBUTTONDBLCLK};
    for (const UINT message : messages) {
        SCOPED_TRACE(message);
        // The messages here all carry the point 0 0, so a move could be dropped as a repetition,
        // and no handler would run to delete the control.
        cqLastMouseMove = {};
        control = std::make_unique<WindowControl>();
        // Deletes the control from inside its own handler. What runs after the entry must not use
        // it any more, and a capture taken for a press must be given back.
        control->onNote = [this] { control.reset(); };
        send(message);
        EXPECT_FALSE(control);
        EXPECT_FALSE(GetCapture());
    }
    for (const bool isDouble : {false, true}) { // the release that ends a click
        control = std::make_unique<WindowControl>();
        control->setDoubleClicked(isDouble);
        // Set by hand, as no press went before that would have taken the capture.
        SetCapture(control->window);
        control->onNote = [this] { control.reset(); };
        send(WM_LBUTTONUP);
        EXPECT_FALSE(control);
    }
}
