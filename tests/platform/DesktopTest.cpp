/*
 * Drives a simulated desktop with pointer, keys, timers and window calls, and checks which
 * messages its windows get and in which order. Windows made by `open` append each message as short
 * text to one shared log; a test acts, then takes the log, which empties it, and compares the
 * text. The desktop keeps its state between calls, so later steps of a test build on the pointer,
 * focus and clock that earlier ones left.
 */
#include "platform/CqDesktop.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <map>

namespace
{

/// The text of a message: its name, the lower half of `wParam` where it says
/// something, and the two halves of `lParam`.
std::string textOf(UINT message, WPARAM wParam, LPARAM lParam)
{
    // `at` below throws for a message that is not listed, so a test that provokes another kind
    // needs an entry here.
    static const std::map<UINT, std::string> names{
        {WM_SIZE, "size"},          {WM_SETFOCUS, "focus"},    {WM_KILLFOCUS, "blur"},
        {WM_PAINT, "paint"},        {WM_KEYDOWN, "key"},       {WM_KEYUP, "keyUp"},
        {WM_TIMER, "timer"},        {WM_HSCROLL, "hscroll"},   {WM_VSCROLL, "vscroll"},
        {WM_MOUSEMOVE, "move"},     {WM_LBUTTONDOWN, "down"},  {WM_LBUTTONUP, "up"},
        {WM_LBUTTONDBLCLK, "dbl"},  {WM_RBUTTONDOWN, "rdown"}, {WM_RBUTTONUP, "rup"},
        {WM_RBUTTONDBLCLK, "rdbl"}, {WM_MOUSEWHEEL, "wheel"},  {WM_MOUSEHWHEEL, "tilt"},
        {WM_MOUSELEAVE, "leave"},   {WM_USER, "user"},
    };
    // The cast to 16 bits keeps the sign, so a turn of -240 or a y of -10 does not become a large
    // positive number.
    const auto half = [](auto value, int shift) {
        return std::to_string(static_cast<std::int16_t>(value >> shift));
    };
    std::string text = names.at(message);
    const bool isWheel = message == WM_MOUSEWHEEL || message == WM_MOUSEHWHEEL;
    if (message == WM_SIZE || (WM_MOUSEMOVE <= message && message <= WM_MOUSEHWHEEL))
        text += '(' + half(lParam, 0) + ',' + half(lParam, 16) + ')';
    // The turn is in the upper half of `wParam`, the held keys in the lower: -240 with Shift down
    // gives `wheel(111,70)-240#4`.
    if (isWheel)
        text += half(wParam, 16);
    // With the focus messages `wParam` is a window handle, which no expected text could foretell.
    if (message != WM_SETFOCUS && message != WM_KILLFOCUS && half(wParam, 0) != "0")
        text += '#' + half(wParam, 0);
    return text;
}

// Leaves the window with nothing to paint. Without this pair of calls the area stays invalid and
// WM_PAINT comes again with the next `run`.
void validate(HWND window)
{
    PAINTSTRUCT paint{};
    BeginPaint(window, &paint);
    EndPaint(window, &paint);
}

class Desktop : public testing::Test
{
protected:
    Desktop() { CqDesktop::setTime(0); }
    ~Desktop() override { CqDesktop::reset(); }

    /// A window that writes down what it gets, after its name. `react` comes after that.
    HWND open(const std::string& name, int width, int height, POINT place = {0, 0},
              std::function<void(HWND, UINT)> react = {})
    {
        // The handler has its own copies of `name` and `react` but reaches the log through `this`,
        // so it must not run once the fixture is gone.
        return CqDesktop::createWindow(
            width, height,
            [=, this](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
                log += (log.empty() ? "" : " ") + name + textOf(message, wParam, lParam);
                if (react)
                    react(window, message);
            },
            place);
    }

    std::string takeLog() { return std::exchange(log, {}); }

    static void trackLeave(HWND window)
    {
        TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, window, 0};
        EXPECT_TRUE(TrackMouseEvent(&request));
    }

    std::string log;
};

} // namespace

TEST_F(Desktop, givesInputToTheWindowThatARealOneWouldReach)
{
    const HWND a = open("a.", 200, 100, {100, 50});
    open("b.", 50, 50, {280, 50}); // covers the right edge of the other
    using D = CqDesktop;
    // `a` starts at (100,50), so the pointer at (110,70) is at (10,20) in it; the wheel reports
    // the screen position instead. The order of the steps matters: Shift stays down from `key` to
    // `key up`, hence the `#4` between them.
    const struct
    {
        const char* input;
        std::function<void()> act;
        // Moves and buttons go to the window under the pointer, keys and the wheel to the one with
        // the focus, so `b` still gets the tilt at (0,0).
        const char* messages;
    } steps[] = {
        {"outside", [] { D::movePointer(10, 10); }, ""},
        {"inside", [] { D::movePointer(110, 70); }, "a.move(10,20)"},
        {"click", [] { D::click(); }, "a.focus a.down(10,20)#1 a.up(10,20)"},
        {"double click", [] { D::doubleClick(VK_RBUTTON); },
         "a.rdown(10,20)#2 a.rup(10,20) a.rdbl(10,20)#2 a.rup(10,20)"},
        {"key", [] { D::pressKey(VK_SHIFT); }, "a.key#16"},
        {"with a key held", [] { D::movePointer(111, 70); }, "a.move(11,20)#4"},
        {"wheel", [] { D::turnWheel(-240); }, "a.wheel(111,70)-240#4"},
        {"key up", [] { D::releaseKey(VK_SHIFT); }, "a.keyUp#16"},
        {"the upper one", [] { D::movePointer(280, 50); }, "b.move(0,0)"},
        {"focus", [] { D::press(); }, "a.blur b.focus b.down(0,0)#1"},
        {"release outside", [] { D::movePointer(0, 0), D::release(); }, ""},
        {"wheel outside", [] { D::tiltWheel(120); }, "b.tilt(0,0)120"},
        {"no focus", [] { D::setFocus(nullptr), D::pressKey('A'), D::turnWheel(120); }, "b.blur"},
        {"scroll bar", [=] { D::scroll(a, SB_VERT, SB_THUMBTRACK, 300); }, "a.vscroll#5"},
    };
    for (const auto& step : steps) {
        step.act();
        EXPECT_EQ(takeLog(), step.messages) << step.input;
    }
}

TEST_F(Desktop, handlesPostedMessagesBeforeEachInputAndAfterIt)
{
    // Answers each message but the posted one with a post. Without the condition the window would
    // answer itself for ever.
    const HWND window = open("", 100, 100, {}, [](HWND self, UINT message) {
        if (message != WM_USER)
            PostMessageW(self, WM_USER, 0, 0);
    });
    using D = CqDesktop;
    const struct
    {
        void (*act)();
        // The first `user` was posted before the input, the others by the handler. A press gives
        // focus and down, and the post made in the first is handled before the second comes.
        const char* messages;
    } cases[] = {
        {[] { D::movePointer(5, 6); }, "user move(5,6) user"},
        {[] { D::press(); }, "user focus user down(5,6)#1 user"},
        {[] { D::release(); }, "user up(5,6) user"},
        {[] { D::turnWheel(120); }, "user wheel(5,6)120 user"},
        {[] { D::pressKey('A'); }, "user key#65 user"},
        {[] { D::releaseKey('A'); }, "user keyUp#65 user"},
        {[] { D::setFocus(nullptr); }, "user blur user"},
    };
    for (const auto& c : cases) {
        PostMessageW(window, WM_USER, 0, 0);
        c.act();
        EXPECT_EQ(takeLog(), c.messages);
    }
}

TEST_F(Desktop, tellsALeaveOnceAndNotWhileTheMouseIsCaptured)
{
    const HWND a = open("a.", 100, 100);
    open("b.", 100, 100, {100, 0});
    CqDesktop::movePointer(10, 10);
    // Good for one leave only: the pointer goes from `a` to `b` twice below, and `a` is told the
    // first time.
    trackLeave(a);
    CqDesktop::movePointer(20, 10);
    EXPECT_EQ(takeLog(), "a.move(10,10) a.move(20,10)");
    CqDesktop::movePointer(150, 10);
    CqDesktop::movePointer(20, 10);
    CqDesktop::movePointer(150, 10);
    EXPECT_EQ(takeLog(), "a.leave b.move(50,10) a.move(20,10) b.move(50,10)");

    CqDesktop::movePointer(20, 10);
    trackLeave(a);
    EXPECT_EQ(SetCapture(a), nullptr);
    // The capture brings `a` this move although the position is outside it, and holds back the
    // leave.
    CqDesktop::movePointer(150, -10);
    EXPECT_EQ(takeLog(), "a.move(20,10) a.move(150,-10)");
    EXPECT_EQ(GetCapture(), a);
    ReleaseCapture();
    EXPECT_EQ(takeLog(), ""); // not within the call: its caller is handling a message
    CqDesktop::run();
    // Only the start is compared, since `run` also paints the windows, which are still invalid.
    EXPECT_TRUE(takeLog().starts_with("a.leave"));

    trackLeave(a); // too late: the pointer is elsewhere
    CqDesktop::movePointer(150, 20);
    EXPECT_EQ(takeLog(), "a.leave b.move(50,20)");
}

TEST_F(Desktop, paintsWhenNothingElseWaitsAndUntilTheWindowIsValid)
{
    bool isLazy = true;
    // `isLazy` is captured by reference, so the test can switch the handler from ignoring a paint
    // to answering it.
    const HWND window = open("", 100, 100, {}, [&](HWND self, UINT message) {
        if (message == WM_PAINT && !isLazy)
            validate(self);
    });
    SetTimer(window, 7, 1, nullptr);
    // Makes the timer due without delivering it. `run` then handles the posted message first,
    // although it came later, then the timer, and paints last.
    CqDesktop::advanceTime(1);
    PostMessageW(window, WM_USER, 0, 0);
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "user timer#7 paint");
    KillTimer(window, 7);
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "paint");
    isLazy = false;
    CqDesktop::run();
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "paint");

    // The client area has the columns 0 to 99. A rectangle from 100 on touches none of them, so
    // UpdateWindow sends nothing; one from 99 on touches the last.
    const struct
    {
        RECT rect;
        const char* messages;
    } cases[] = {{{100, 0, 120, 50}, ""}, {{99, 0, 120, 50}, "paint"}};
    for (const auto& c : cases) {
        InvalidateRect(window, &c.rect, false);
        UpdateWindow(window);
        EXPECT_EQ(takeLog(), c.messages) << c.rect.left;
    }
}

TEST_F(Desktop, letsTimersComeAsItsClockMoves)
{
    std::string times;
    const HWND window = open("", 0, 0, {}, [&](HWND self, UINT) {
        times += std::to_string(CqDesktop::getTime()) + ' ';
        if (CqDesktop::getTime() >= 600)
            KillTimer(self, 2);
    });
    SetTimer(window, 1, 100, nullptr);
    SetTimer(window, 1, 200, nullptr); // in place of the first
    SetTimer(window, 2, 300, nullptr);
    // Timer 1 comes at 200, 400 and 600, timer 2 at 300. At 600 both are due, but timer 1 goes
    // first and its handler kills timer 2. The clock still moves on to 650.
    CqDesktop::run(650);
    EXPECT_EQ(takeLog(), "timer#1 timer#2 timer#1 timer#1"); // the other was due, too, when it was killed
    EXPECT_EQ(times, "200 300 400 600 ");
    EXPECT_EQ(CqDesktop::getTime(), 650);

    // Many periods of 200 pass in this jump, yet they yield a single message.
    CqDesktop::advanceTime(5000);
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "timer#1");
    EXPECT_FALSE(KillTimer(window, 2));

    CqDesktop::followRealTime();
    SetTimer(window, 1, 5, nullptr);
    // Real time decides how many messages come, so the test asks for no exact number.
    CqDesktop::run(30);
    EXPECT_NE(takeLog(), "");
}

TEST_F(Desktop, takesTheRoomOfScrollBarsFromTheClientAreaAtOnce)
{
    const HWND window = open("", 200, 100, {30, 40});
    ShowScrollBar(window, SB_HORZ, true);
    // The bar is 17 high: 100 - 17 = 83. No `run` is needed, because the size is told within the
    // call.
    EXPECT_EQ(takeLog(), "size(200,83)");
    ShowScrollBar(window, SB_HORZ, true);
    ShowScrollBar(window, SB_VERT, false);
    EXPECT_EQ(takeLog(), "");
    ShowScrollBar(window, SB_VERT, true);
    EXPECT_EQ(takeLog(), "size(183,83)");
    RECT client, whole;
    EXPECT_TRUE(GetClientRect(window, &client) && GetWindowRect(window, &whole));
    EXPECT_EQ(client.right, 183);
    EXPECT_EQ(whole.right, 230);
    CqDesktop::movePointer(30 + 190, 60); // on the bar
    EXPECT_EQ(takeLog(), "");
    ShowScrollBar(window, SB_HORZ, false);
    ShowScrollBar(window, SB_VERT, false);
    EXPECT_EQ(takeLog(), "size(183,100) size(200,100)");

    const struct
    {
        // The last position is 1001 - page + 1, so 802 for a page of 200, and 900 is cut to that.
        // A page longer than the range leaves only 0; with page 0 even 1001 can be reached.
        int page, position, result;
    } cases[] = {{200, 150, 150}, {200, 900, 802}, {200, -5, 0}, {5000, 300, 0}, {0, 1001, 1001}};
    for (const auto& c : cases) {
        const SCROLLINFO info{sizeof info,
                              SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL,
                              0,
                              1001,
                              static_cast<UINT>(c.page),
                              c.position,
                              0};
        EXPECT_EQ(SetScrollInfo(window, SB_HORZ, &info, true), c.result) << c.page << ' ' << c.position;
    }
    CqDesktop::scroll(window, SB_HORZ, SB_THUMBTRACK, 70000); // more than the message can carry
    // The numbers 1 to 5 are fillers that show which members the call overwrites.
    SCROLLINFO info{sizeof info, SIF_TRACKPOS, 1, 2, 3, 4, 5};
    EXPECT_TRUE(GetScrollInfo(window, SB_HORZ, &info));
    EXPECT_EQ(info.nTrackPos, 70000);
    EXPECT_EQ(info.nPos, 4); // not asked for
}

TEST_F(Desktop, movesAndResizesWindows)
{
    const HWND window = open("", 100, 80);
    // Otherwise the paint that a new window is due would show up in the log at the first
    // UpdateWindow.
    validate(window);
    CqDesktop::moveWindow(window, 30, 40);
    // Two equal points, to show that ScreenToClient converts just the first: 35 - 30 = 5 and 50 -
    // 40 = 10.
    POINT points[] = {{35, 50}, {35, 50}};
    EXPECT_TRUE(ScreenToClient(window, points));
    EXPECT_EQ(points[0].x, 5);
    EXPECT_EQ(points[0].y, 10);
    EXPECT_EQ(points[1].x, 35);
    MapWindowPoints(window, nullptr, points, 1);
    EXPECT_EQ(points[0].x, 35);

    CqDesktop::resizeWindow(window, 100, 80);
    UpdateWindow(window);
    EXPECT_EQ(takeLog(), "");
    // A negative height counts as 0.
    CqDesktop::resizeWindow(window, 120, -1);
    CqDesktop::resizeWindow(window, 120, 90);
    UpdateWindow(window);
    EXPECT_EQ(takeLog(), "size(120,0) size(120,90) paint");
    EXPECT_EQ(cairo_image_surface_get_width(CqDesktop::getPixels(window)), 120);
}

TEST_F(Desktop, survivesWindowsThatDieWhileMessagesWait)
{
    // The handler owns the string and destroys its own window. Reading the string afterwards works
    // only if the handler is kept until it returns.
    const auto dieAtOnce = [text = std::string("kept while it runs")](HWND self, UINT) {
        CqDesktop::destroyWindow(self);
        EXPECT_EQ(text, "kept while it runs");
    };
    const HWND other = open("other.", 50, 50, {50, 0});
    const HWND window = open("", 50, 50, {}, dieAtOnce);
    trackLeave(window);
    SetCapture(window);
    CqDesktop::setFocus(other);
    takeLog();
    SetTimer(window, 1, 1, nullptr);
    CqDesktop::advanceTime(1);
    PostMessageW(window, WM_USER, 0, 0);
    PostMessageW(window, WM_USER, 0, 0);
    PostMessageW(other, WM_USER, 0, 0);
    // The first posted message destroys the window. Its second message, its due timer and its
    // paint are dropped, while `other` still gets its own.
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "user other.user other.paint");

    EXPECT_EQ(GetCapture(), nullptr);
    RECT rect;
    EXPECT_FALSE(PostMessageW(window, WM_USER, 0, 0) || SetTimer(window, 1, 1, nullptr)
                 || UpdateWindow(window) || GetClientRect(window, &rect)
                 || InvalidateRect(window, nullptr, false));
    // If a new window got the dead one's handle, an old copy of that handle would reach the wrong
    // window.
    EXPECT_NE(open("", 1, 1), window);

    // While it is painted, and by its own scroll bar.
    const HWND painted = open("", 50, 50);
    PAINTSTRUCT paint{};
    BeginPaint(painted, &paint);
    CqDesktop::destroyWindow(painted);
    EXPECT_TRUE(EndPaint(painted, &paint));
    // Showing the bar sends a size, whose handler destroys the window in the middle of the call.
    EXPECT_TRUE(ShowScrollBar(open("", 50, 50, {}, dieAtOnce), SB_VERT, true));
}

TEST_F(Desktop, saysWhatAKeyTypes)
{
    // The order of the rows matters: VK_CAPITAL turns Caps Lock on for those after it, where Shift
    // gives a small letter and digits stay as they are.
    const struct
    {
        int key, modifier;
        // `own` is a character given to `pressKey` that replaces the usual one: VK_OEM_PLUS types
        // `=` without it and `+` with it. A `result` of 0 means that nothing is typed.
        char own, result;
    } cases[] = {
        {'A', 0, 0, 'a'},
        {'A', VK_SHIFT, 0, 'A'},
        {'1', VK_SHIFT, 0, '!'},
        {VK_OEM_PLUS, 0, 0, '='},
        {VK_OEM_PLUS, VK_SHIFT, 0, '+'},
        {VK_OEM_PLUS, 0, '+', '+'},
        {VK_OEM_MINUS, 0, 0, '-'},
        {VK_OEM_MINUS, VK_SHIFT, 0, '_'},
        {VK_F1, 0, 0, 0},
        {VK_DECIMAL, 0, 0, '.'},
        {VK_CAPITAL, 0, 0, 0},
        {'A', 0, 0, 'A'}, // Caps Lock is on
        {'A', VK_SHIFT, 0, 'a'},
        {'1', 0, 0, '1'},
    };
    for (const auto& c : cases) {
        if (c.modifier)
            CqDesktop::pressKey(c.modifier);
        CqDesktop::pressKey(c.key, c.own);
        BYTE state[256];
        WORD typed = 0;
        EXPECT_TRUE(GetKeyboardState(state));
        EXPECT_EQ(ToAscii(c.key, MapVirtualKeyW(c.key, MAPVK_VK_TO_VSC), state, &typed, 0), c.result != 0);
        EXPECT_EQ(static_cast<char>(typed), c.result) << c.key << ' ' << c.modifier;
        EXPECT_TRUE(GetAsyncKeyState(c.key));
        CqDesktop::releaseKey(c.key);
        CqDesktop::releaseKey(c.modifier);
        EXPECT_FALSE(GetAsyncKeyState(c.key));
    }
}

TEST_F(Desktop, showsWindowsAndPagesAsPng)
{
    const std::string path = std::filesystem::temp_directory_path() / "cq-desktop-test.png";
    const auto pixel = [&](int x, int y) {
        cairo_surface_t* picture = cairo_image_surface_create_from_png(path.c_str());
        const std::string result = pixelAt(picture, x, y);
        cairo_surface_destroy(picture);
        return result;
    };
    const HWND window = open("", 120, 90);
    // A page of 100 at position 50 in 0 to 199 puts the thumb in the middle of the bar, with track
    // on both sides.
    const SCROLLINFO info{sizeof info, SIF_RANGE | SIF_PAGE | SIF_POS, 0, 199, 100, 50, 0};
    for (const int bar : {SB_HORZ, SB_VERT}) {
        ShowScrollBar(window, bar, true);
        SetScrollInfo(window, bar, &info, true);
    }
    // Fetched after the bars took their room, when the client area is 120 - 17 = 103 by 90 - 17 =
    // 73. Its last pixel is (102,72).
    cairo_t* drawing = cairo_create(CqDesktop::getPixels(window));
    cairo_set_source_rgb(drawing, 1, 0, 0);
    cairo_paint(drawing);
    cairo_destroy(drawing);
    EXPECT_TRUE(CqDesktop::writePng(window, path));
    EXPECT_EQ(pixel(102, 72), "ff0000");
    EXPECT_NE(pixel(60, 81), pixel(10, 81)); // thumb and track
    EXPECT_NE(pixel(111, 40), pixel(111, 10));

    const HDC page = CqDesktop::createPage(60, 40);
    EXPECT_TRUE(CqDesktop::writePng(page, path));
    EXPECT_EQ(pixel(59, 39), "ffffff");
    DeleteDC(page);
    std::filesystem::remove(path);
    EXPECT_FALSE(CqDesktop::writePng(window, "/nowhere/at/all.png"));
}

TEST_F(Desktop, makesACallFailForATest)
{
    const HWND window = open("", 10, 10);
    POINT point{};
    // The function itself says which call is to fail; ScreenToClient goes on working meanwhile.
    CqDesktop::setFailing(GetCursorPos, true);
    EXPECT_FALSE(GetCursorPos(&point));
    EXPECT_TRUE(ScreenToClient(window, &point));
    CqDesktop::setFailing(GetCursorPos, false);
    EXPECT_TRUE(GetCursorPos(&point));
}
