/*
 * Drives a view through its whole life in a simulated window: zooming, scrolling, input, painting,
 * and sharing diagrams with other windows. The fixture connects a view, a host window and a
 * context, and clears what that setup has logged, so that each test sees only its own effects.
 * Tests act through CqDesktop or call the view directly, and CqDesktop::run then delivers what was
 * put off, such as painting. Results are read from event logs, from descriptions of the scroll
 * bars and from pixels. Many tests delete objects or throw from within a callback, so the order in
 * which the view calls out matters.
 */
#include "host/CqView.h"

#include "foundation/showValues.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqWindowMessages.h"
#include "host/DoubledDiagram.h"
#include "host/ViewWindow.h"
#include "widgets/CqGlobalHint.h"

#include <gtest/gtest.h>

#include <limits>
#include <memory>
#include <stdexcept>

namespace
{

/// Writes down its events: the type's number, and the keys when there are some.
class EventDiagram : public CqDiagram
{
public:
    // Hands the log over and empties it, so each expectation covers only what came since the last
    // one.
    std::string takeLog() { return std::exchange(m_log, {}); }

    // What it hears of its view: "to 7; at 5; origin; ".
    void originDidChange() override { news += "origin; "; }
    void zoomRatioWillChange(double zoomRatio) override { news += "to " + inWhole(zoomRatio); }
    void zoomRatioDidChange(double zoomRatio) override { news += "at " + inWhole(zoomRatio); }
    std::string news;

    /// Runs with each event.
    std::function<void()> onEvent;

protected:
    void customAfterEvent(CqEvent event) override
    {
        m_log += std::to_string(static_cast<int>(event.type));
        if (event.keys != 0)
            m_log += '/' + std::to_string(event.keys);
        m_log += ' ';
        // Works on a copy, because the reaction may delete this diagram and its onEvent with it.
        // Nothing of the object may be used after the call, so the log is written before.
        if (const auto react = onEvent)
            react();
    }

private:
    static std::string inWhole(double zoomRatio)
    {
        // Cuts off the decimals, so ratios such as 1.25 and 1.0 look the same in the news.
        return std::to_string(static_cast<int>(zoomRatio)) + "; ";
    }

    std::string m_log;
};

CqEvent eventAt(int x, int y, int keys = 0)
{
    // The type stays at its default. Tests that depend on another one set it themselves.
    CqEvent event;
    event.point = {x, y};
    event.keys = keys;
    return event;
}

/// A view in a window of 800 x 600 that shows a diagram of 2000 x 1000.
class ViewTest : public testing::Test
{
protected:
    ViewTest()
    {
        diagram->setRect({0, 0, 2000, 1000});
        context.addDiagram(diagram);
        context.addControl(view.get());
        context.setActiveDiagram(view.get(), diagram);
        // Delivers the messages of the setup first, as they would otherwise arrive in the logs
        // after these have been cleared.
        CqDesktop::run();
        host.takeLog();
        diagram->takeLog();
        diagram->news.clear();
    }
    ~ViewTest() override
    {
        // The view goes while its window, its context and its diagram still exist.
        view.reset();
        CqHostWindow::reset();
    }

    std::unique_ptr<CqView> view = std::make_unique<CqView>();
    ViewWindow host{view.get()};
    CqContext context;
    // The fixture itself never deletes it. Tests that do so go through the context to find out
    // whether it is still there.
    EventDiagram* diagram = new EventDiagram;
};

} // namespace

// Zoom

TEST_F(ViewTest, zoomsInSteps)
{
    // Wider than the limits of 0.3 and 5 that the diagram starts with, so that they don't hide the
    // steps.
    diagram->setMinZoomRatio(0.01);
    diagram->setMaxZoomRatio(100);
    // A ratio between two steps goes to the next one in either direction: 1.1 to 1.25 or 1.0. The
    // ends stay where they are. From beyond them, the way back towards the steps leads to 1.0: in
    // from 0.05, out from 7.0. Two decimals count and the rest is cut off, not rounded: 1.2599 is
    // taken as 1.25, since as 1.26 it would zoom out to 1.25 instead of 1.0.
    const struct
    {
        double from, in, out;
    } cases[] = {
        {1.0, 1.25, 0.75}, {1.1, 1.25, 1.0}, {0.3, 0.5, 0.2},    {0.1, 0.2, 0.1},    {0.05, 1.0, 0.1},
        {5.0, 5.0, 4.0},   {7.0, 5.0, 1.0},  {1.2549, 1.5, 1.0}, {1.2599, 1.5, 1.0}, {0.7599, 1.0, 0.5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.from);
        view->setZoomRatio(c.from, false);
        view->zoomIn(false);
        EXPECT_DOUBLE_EQ(view->getZoomRatio(), c.in);
        // Set again, since zooming in has moved it.
        view->setZoomRatio(c.from, false);
        view->zoomOut(false);
        EXPECT_DOUBLE_EQ(view->getZoomRatio(), c.out);
    }
}

TEST_F(ViewTest, keepsTheZoomWithinItsLimits)
{
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // Shows that the limits apply to the ratio alone: at 5.0 the view draws at 10.0.
    view->setScalingFactor(2.0);
    // Each row starts from the result of the one before. 7.0 is cut to 5.0 and counts as a change,
    // 8.0 is cut to the same 5.0 and doesn't. Zero, negative and infinite values and NaN are
    // refused rather than cut, so infinity leaves 0.3 instead of giving 5.0.
    const struct
    {
        double wanted, result;
        bool isChanged;
    } cases[] = {
        {2.0, 2.0, true},  {2.0, 2.0, false},  {7.0, 5.0, true},  {8.0, 5.0, false},      {nan, 5.0, false},
        {0.0, 5.0, false}, {-1.0, 5.0, false}, {0.01, 0.3, true}, {infinity, 0.3, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.wanted);
        EXPECT_EQ(view->setZoomRatio(c.wanted, false), c.isChanged);
        EXPECT_DOUBLE_EQ(view->getZoomRatio(), c.result);
        EXPECT_DOUBLE_EQ(view->getZoomRatioWithScalingFactor(), c.result * 2);
        EXPECT_EQ(host.takeLog(), c.isChanged ? "8 " : "");
    }

    diagram->setMinZoomRatio(nan);
    diagram->setMaxZoomRatio(0);
    EXPECT_FALSE(view->setZoomRatio(1.0, false)); // nothing could be converted any more
    diagram->setZoomMode(CqZoomMode::Disabled);
    diagram->setMaxZoomRatio(5);
    // The maximum is usable again here, so it is the zoom mode that refuses.
    EXPECT_FALSE(view->setZoomRatio(1.0, false));
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 0.3);

    // Without a diagram the ratio is kept for the next one, and nobody is told.
    context.setActiveDiagram(view.get(), nullptr);
    EXPECT_FALSE(view->setZoomRatio(9.0, false));
    // The call returned false, but the ratio was cut to 5.0 and stored. The same goes for 0.1,
    // which becomes 0.3 although the last diagram no longer has that minimum.
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 5.0);
    view->setZoomRatio(0.1, false);
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 0.3);
    EXPECT_EQ(host.takeLog(), "");
}

TEST_F(ViewTest, showsADiagramThatRefusesToZoomAtItsOwnRatio)
{
    auto* const fixed = new CqDiagram;
    fixed->setZoomMode(CqZoomMode::Disabled);
    context.addDiagram(fixed);
    view->setZoomRatio(2.0, false);
    context.setActiveDiagram(view.get(), fixed);
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 1.0);
    EXPECT_EQ(fixed->getZoomMode(), CqZoomMode::Disabled);
    context.setActiveDiagram(view.get(), diagram);
    // The 1.0 of the fixed diagram was not stored over the view's own ratio, which returns with a
    // diagram that can zoom.
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 2.0);
}

TEST_F(ViewTest, tellsTheDiagramHowItIsShown)
{
    view->setZoomRatio(7.0, false);
    view->setZoomRatio(6.0, false);
    view->setDiagramOrigin({-10, -10});
    // The announcement gives the ratio that was asked for, the report the one that came out: 7 and
    // then 5. The second call announces 6, but nothing follows, because the ratio stays at 5.
    EXPECT_EQ(diagram->news, "to 7; at 5; to 6; origin; ");
}

TEST_F(ViewTest, keepsTheAnchorInPlaceWhileItZooms)
{
    CqDesktop::movePointer(100, 200);
    // The origin is in units of the diagram. For the centre, 783 / 2 = 391.5 pixels show the unit
    // 691.5 at first. At 2.0 the same place is 195.75 units in, so the origin becomes 195.75 -
    // 691.5 = -495.75, rounded to -496. For the pointer at 100, 200 the unit is 400, 300, and the
    // origin 50 - 400 = -350 and 100 - 300 = -200.
    const struct
    {
        CqZoomMode mode;
        bool atCursor;
        const char* origin;
    } cases[] = {
        {CqZoomMode::KeepOrigin, true, "-300 -100"},
        // The window shows 783 x 583 beside its scroll bars.
        {CqZoomMode::KeepCenter, true, "-496 -246"},
        {CqZoomMode::KeepCursor, false, "-496 -246"},
        {CqZoomMode::KeepCursor, true, "-350 -200"},
    };
    for (const auto& c : cases) {
        diagram->setZoomMode(c.mode);
        view->setZoomRatio(1.0, false);
        view->setDiagramOrigin({-300, -100});
        EXPECT_TRUE(view->setZoomRatio(2.0, c.atCursor));
        EXPECT_EQ(show(view->getDiagramOrigin()), c.origin);
    }

    // A pointer that cannot be found or is elsewhere counts as none.
    for (const bool isFailing : {true, false}) {
        CqDesktop::setFailing(ScreenToClient, isFailing);
        CqDesktop::movePointer(isFailing ? 100 : 900, 200);
        view->setZoomRatio(1.0, false);
        view->setDiagramOrigin({-300, -100});
        view->setZoomRatio(2.0, true);
        EXPECT_EQ(show(view->getDiagramOrigin()), "-496 -246");
    }

    CqDesktop::movePointer(100, 200);
    view->setScalingFactor(2.0);
    view->setZoomRatio(1.0, false);
    view->setDiagramOrigin({-300, -100});
    view->setZoomRatio(2.0, true);
    // The scaling factor halves what the pointer's pixels mean: 100, 200 is first 50, 100 units
    // into the window and then 25, 50. The unit 350, 200 stays below it, which gives 25 - 350 =
    // -325 and 50 - 200 = -150.
    EXPECT_EQ(show(view->getDiagramOrigin()), "-325 -150");
}

// They came out 6 pixels away, each time.
TEST_F(ViewTest, comesBackToItsPlaceWhenItZoomsInAndOut)
{
    diagram->setZoomMode(CqZoomMode::KeepCursor);
    view->setDiagramOrigin({-300, -100});
    // At 1.25 the pointer at 101 is 80.8 units in. If the origin lost that fraction at each zoom,
    // the error could grow with every round, hence twenty of them and a pointer that moves on.
    for (int i = 0; i < 20; ++i) {
        CqDesktop::movePointer(101 + i, 203);
        view->zoomIn(true);
        view->zoomOut(true);
    }
    EXPECT_EQ(show(view->getDiagramOrigin()), "-300 -100");
}

// Scrolling

TEST_F(ViewTest, showsTheScrollBarsThatItNeeds)
{
    // The rows depend on their order, because each starts with the bars that the one before left.
    // A description gives the length of the content, the length that is visible, and the position.
    // A bar is 17 pixels wide: 800 - 17 = 783. In the last row the height of 590 would fit into
    // 600, but not into the 583 that the horizontal bar leaves.
    const struct
    {
        CqSize size;
        const char* bars;
    } cases[] = {
        {{500, 500}, ""},
        {{801, 601}, ""}, // a pixel too much is no reason
        {{802, 500}, "horizontal 802/800 at 0; "},
        {{500, 602}, "vertical 602/600 at 0; "},
        {{500, 500}, ""},
        {{2000, 1000}, "horizontal 2000/783 at 0; vertical 1000/583 at 0; "},
        {{500, 500}, ""},
        // Each of the two bars takes only the room that the other one needs.
        {{2000, 1000}, "horizontal 2000/783 at 0; vertical 1000/583 at 0; "},
        {{790, 590}, ""},
        // One bar takes the room that the other direction needs.
        {{802, 590}, "horizontal 802/783 at 0; vertical 590/583 at 0; "},
    };
    for (const auto& c : cases) {
        diagram->setRect({0, 0, c.size.width, c.size.height});
        // The new rectangle alone is not enough here; the view is told directly and chooses its
        // bars at once, without a run of the messages.
        view->notifyDiagramSizeChanged();
        EXPECT_EQ(host.describeScrollBars(), c.bars) << show(c.size);
        EXPECT_EQ(view->getCanScrollDiagram(), c.bars[0] != 0);
    }

    // The diagram is still too large for the window, so the bars vanish only because of this
    // switch. Both zoomReset and zoomIn turn it on again.
    view->setRequireScroller(false);
    EXPECT_EQ(host.describeScrollBars(), "");
    view->zoomReset();
    EXPECT_TRUE(view->getRequireScroller());
    view->setRequireScroller(false);
    view->zoomIn(false);
    EXPECT_TRUE(view->getRequireScroller());
}

TEST_F(ViewTest, settlesWhenABarTakesTheRoomThatMadeItNecessary)
{
    diagram->setAlign(CqAlign::Client);
    view->setZoomRatio(3.0, false);
    CqDesktop::resizeWindow(host.window, 100, 10);
    CqDesktop::resizeWindow(host.window, 10, 100);
    CqDesktop::resizeWindow(host.window, 300, 200);
    // The diagram fills what the bars leave, 300 - 17 = 283 and 200 - 17 = 183, and is not divided
    // by the zoom. At 3.0 its content is therefore 849 x 549, so both bars are needed and stay.
    EXPECT_EQ(host.describeScrollBars(), "horizontal 849/283 at 0; vertical 549/183 at 0; ");
}

// In a window as narrow as a bar, the bar leaves nothing to scroll. Its size messages lay out the source of
// a preview, of which the window hears later.
TEST_F(ViewTest, choosesItsBarsOnceForASize)
{
    diagram->setAlign(CqAlign::Client);
    view->activateUseCase(3); // a preview
    context.setActiveDiagram(view.get(), diagram);
    view->setZoomRatio(4.9, false);
    // 15 is less than the 17 pixels of a bar, across, down and both ways.
    for (const CqSize size : {CqSize(15, 101), CqSize(101, 15), CqSize(15, 15)}) {
        CqDesktop::resizeWindow(host.window, size.width, size.height);
        CqDesktop::run();
        const std::string bars = host.describeScrollBars();
        // Asks once more without any change. If the choice depended on the bars that are already
        // there, it could turn out differently now.
        view->notifyDiagramSizeChanged();
        CqDesktop::run();
        EXPECT_EQ(host.describeScrollBars(), bars) << show(size);
    }
    view->setZoomRatio(1.0, false);
    CqDesktop::resizeWindow(host.window, 300, 200);
    CqDesktop::run();
    EXPECT_EQ(host.describeScrollBars(), "");
}

TEST_F(ViewTest, scrollsWithItsBarsAndResizesWithItsWindow)
{
    CqDesktop::scroll(host.window, SB_VERT, SB_LINEDOWN);
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 -50");
    EXPECT_EQ(host.describeScrollBars(), "horizontal 2000/783 at 0; vertical 1000/583 at 50; ");
    CqDesktop::scroll(host.window, SB_HORZ, SB_RIGHT);
    // The far right end is 2000 - 783 = 1217. The vertical position from the line before is kept.
    EXPECT_EQ(show(view->getDiagramOrigin()), "-1217 -50");
    CqDesktop::scroll(host.window, SB_HORZ, SB_LEFT);
    CqDesktop::resizeWindow(host.window, 900, 1017);
    // The horizontal bar leaves 1017 - 17 = 1000 pixels, exactly the height of the diagram, so the
    // vertical bar goes and the origin returns from -50 to 0.
    EXPECT_EQ(host.describeScrollBars(), "horizontal 2000/900 at 0; ");
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 0");

    view->setScalingFactor(1.5);
    diagram->setAlign(CqAlign::Client);
    // An aligned diagram gets the size of the window in units: 900 / 1.5 = 600 and 1017 / 1.5 =
    // 678. Below, 500 / 1.5 is cut down to 333, which never makes it larger than the window.
    EXPECT_EQ(show(diagram->getRect()), "0 0 600 678");
    CqDesktop::resizeWindow(host.window, 500, 400);
    EXPECT_EQ(show(diagram->getRect()), "0 0 333 266");
    EXPECT_EQ(host.describeScrollBars(), "");
}

TEST_F(ViewTest, zoomsAndScrollsWithTheWheel)
{
    constexpr int shift = 2, ctrl = 4, leftButton = 16;
    // The rows build on each other. Shift swaps the directions: a vertical turn of -120 moves the
    // origin sideways. Ctrl zooms only when no button is down with it, and only once enough
    // turning has come together: 111 does nothing, one more makes 112 and zooms a step. Any plain
    // scrolling in between clears that sum, so the -60 before it is lost and two more are needed
    // for the step back.
    const struct
    {
        int keys, dx, dy;
        double zoomRatio;
        const char* origin;
    } cases[] = {
        {0, -120, -240, 1.0, "-120 -240"}, {shift, 0, -120, 1.0, "-240 -240"},
        {shift, 10, 0, 1.0, "-240 -230"},  {ctrl | leftButton, 0, 110, 1.0, "-240 -120"},
        {ctrl, 0, 111, 1.0, "-240 -120"},  {ctrl, 0, 1, 1.25, "-240 -120"}, // 14 degrees
        {ctrl, 0, -60, 1.25, "-240 -120"}, {0, 0, -1, 1.25, "-240 -121"},
        {ctrl, 0, -60, 1.25, "-240 -121"}, // scrolling has forgotten the first half
        {ctrl, 0, -60, 1.0, "-240 -121"},
    };
    const auto turn = [this](int keys, int dx, int dy) {
        CqEvent event = eventAt(1, 1, keys);
        event.type = CqEventType::MouseWheel;
        event.wheelDeltaX = static_cast<short>(dx);
        event.wheelDeltaY = static_cast<short>(dy);
        view->mouseWheel(event);
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(i);
        turn(cases[i].keys, cases[i].dx, cases[i].dy);
        EXPECT_DOUBLE_EQ(view->getZoomRatio(), cases[i].zoomRatio);
        EXPECT_EQ(show(view->getDiagramOrigin()), cases[i].origin);
    }

    // An object that uses the wheel keeps it.
    diagram->registerEventResponder(CqEventResponderType::MouseWheel, [](CqEvent) { return false; });
    turn(0, 0, -120);
    turn(ctrl, 0, 120);
    EXPECT_EQ(show(view->getDiagramOrigin()), "-240 -121");
    EXPECT_DOUBLE_EQ(view->getZoomRatio(), 1.0);

    // Unless an overlay keeps it from the object.
    CqGlobalEventDiagram overlay;
    // Forwarding is switched off only when the event arrives. The view therefore has to judge
    // after the overlay has run, not before, and then scrolls itself by 120, from -121 to -241.
    overlay.registerEventHandler(CqEventType::MouseWheel, [&] { overlay.setForwardToActiveDiagram(false); });
    diagram->registerGlobalEventDiagram(&overlay);
    turn(0, 0, -120);
    EXPECT_EQ(show(view->getDiagramOrigin()), "-240 -241");

    diagram->unregisterGlobalEventDiagram(&overlay);
    auto* const doubled = new DoubledDiagram(&context, diagram);
    doubled->setRect({0, 0, 2000, 1000});
    context.addDiagram(doubled);
    // The doubled diagram passes the wheel on to its source, whose responder is still registered,
    // so the view stays at the origin here as well.
    context.setActiveDiagram(view.get(), doubled);
    turn(0, 0, -120);
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 0");
}

// Input

TEST_F(ViewTest, turnsMovesIntoDragsAndReleasesIntoDrops)
{
    const auto move = [&] { view->mouseMove(eventAt(2, 2)); };
    const auto press = [&] {
        CqEvent event = eventAt(1, 1, 16);
        event.type = CqEventType::MouseDown;
        view->mouseDown(event);
    };
    // Takes the handler as a pointer to a member, so that one helper can send releases, double
    // clicks, focus changes and keys with no button held.
    const auto pass = [&](void (CqView::*handler)(CqEvent), CqEventType type) {
        CqEvent event = eventAt(3, 3);
        event.type = type;
        (view.get()->*handler)(event);
    };
    // The logs show the order. After a drag, the release (3) comes before the drop (7), but when
    // the focus is lost the drop comes first and then a release that still carries the button of
    // the press, 3/16. Gaining the focus ends a drag without a drop. Losing it without a press
    // sends nothing. Each row must leave the view idle, because the next one goes on with the same
    // view.
    const struct
    {
        std::function<void()> act;
        const char* log;
    } cases[] = {
        {[&] { press(), pass(&CqView::mouseUp, CqEventType::MouseUp), move(); }, "1/16 3 0 "},
        {[&] { press(), move(), move(), pass(&CqView::mouseUp, CqEventType::MouseUp); }, "1/16 6 6 3 7 "},
        {[&] { press(), move(), pass(&CqView::mouseDoubleClick, CqEventType::MouseDoubleClick); },
         "1/16 6 5 7 "},
        {[&] { press(), move(), pass(&CqView::lostFocus, CqEventType::None), move(); }, "1/16 6 7 3/16 0 "},
        {[&] { press(), pass(&CqView::lostFocus, CqEventType::None); }, "1/16 3/16 "},
        {[&] { press(), move(), pass(&CqView::gainedFocus, CqEventType::None), move(); }, "1/16 6 0 "},
        {[&] { pass(&CqView::lostFocus, CqEventType::None); }, ""},
        {[&] { pass(&CqView::keyDown, CqEventType::KeyDown); }, "11 "},
    };
    for (const auto& c : cases) {
        c.act();
        EXPECT_EQ(diagram->takeLog(), c.log);
    }
}

// As when a host shows another page while something is dragged over its tab.
TEST_F(ViewTest, dropsOnAnotherPageWhatIsDraggedThere)
{
    struct Dragged : CqObject
    {
        // Counts the drop and returns false, all in one expression.
        bool customMouseDrop(CqEvent, bool&) override { return ++drops, false; }
        int drops = 0;
    };
    auto* const other = new CqDiagram;
    other->setRect(diagram->getRect());
    context.addDiagram(other);
    auto* const dragged = new Dragged;
    dragged->setRect({0, 0, 100, 100});
    diagram->addChild(dragged);
    CqEvent press = eventAt(1, 1);
    press.type = CqEventType::MouseDown;
    view->mouseDown(press);
    view->mouseMove(eventAt(2, 2));
    // The object changes its page in the middle of the drag. The view has to remember the object
    // itself, since the page on which the press began no longer holds it.
    diagram->removeChild(dragged);
    other->addChild(dragged);
    context.setActiveDiagram(view.get(), other);
    view->mouseMove(eventAt(3, 3));
    view->mouseUp(eventAt(3, 3));
    EXPECT_EQ(dragged->drops, 1);
}

// Each takes the focus, and the release: a drop that asks something, or a press that does.
TEST_F(ViewTest, endsAPressOnceWhenItsHandlerOpensADialog)
{
    std::string log;
    // Stands for a modal dialog: it takes the focus, gets the release and a click of its own, and
    // gives the focus back. Each of these could make the view end the same press again while the
    // handler is still running.
    const auto openDialog = [&](const CqEvent& event) {
        log += std::to_string(static_cast<int>(event.type)) + (event.isMadeUp ? " made up; " : "; ");
        const HWND dialog = CqDesktop::createWindow(800, 600);
        CqDesktop::setFocus(dialog);
        CqDesktop::release();
        CqDesktop::click();
        CqDesktop::destroyWindow(dialog);
        CqDesktop::setFocus(host.window);
        return true;
    };
    const auto drag = [&] {
        CqDesktop::movePointer(10, 10);
        CqDesktop::press();
        CqDesktop::movePointer(30, 10);
        CqDesktop::movePointer(50, 10);
    };
    diagram->registerEventResponder(CqEventResponderType::MouseDrop, openDialog);
    drag();
    CqDesktop::release();
    EXPECT_EQ(std::exchange(log, {}), "7; ");
    drag();
    // Losing the focus ends the drag with a made up drop. The real release that follows must not
    // add a second one.
    CqDesktop::setFocus(nullptr);
    CqDesktop::release();
    EXPECT_EQ(std::exchange(log, {}), "7 made up; ");

    // The platform drags something out of the page: nobody loses the focus, but the capture.
    drag();
    ReleaseCapture();
    const HWND other = CqDesktop::createWindow(800, 600);
    CqDesktop::release();
    CqDesktop::destroyWindow(other);
    // Emptied just before the move, so what is found afterwards was caused by it. The view missed
    // the release, which went to another window, and makes up the drop and the release when the
    // pointer comes back.
    diagram->takeLog();
    CqDesktop::movePointer(60, 10);
    EXPECT_EQ(std::exchange(log, {}), "7 made up; ");
    EXPECT_EQ(diagram->takeLog(), "7 3/16 2 ");

    // The next click is one again, whether the pointer moves before it or not.
    diagram->registerEventResponder(CqEventResponderType::MouseDown, openDialog);
    for (const int x : {60, 60, 61}) {
        CqDesktop::movePointer(x, 10);
        CqDesktop::click();
        EXPECT_EQ(std::exchange(log, {}), "1; ");
    }
}

TEST_F(ViewTest, endsAnExternalDragWhereItBegan)
{
    auto* const other = new EventDiagram;
    context.addDiagram(other);
    // Without a beginning, an update and an end reach nobody.
    view->updateExternalDrag({10, 20}, false);
    view->endExternalDrag();
    EXPECT_EQ(diagram->takeLog(), "");

    view->setZoomRatio(2.0, false);
    std::string place;
    diagram->registerEventResponder(CqEventResponderType::ExternalDrop, [&](CqEvent event) {
        place = show(event.point) + " shows " + show(event.getMousePoint());
        return true;
    });
    view->beginExternalDrag();
    EXPECT_TRUE(diagram->isLayoutingWithFPSControl());
    view->updateExternalDrag({10, 20}, false);
    view->updateExternalDrag({10, 20}, true);
    EXPECT_EQ(diagram->takeLog(), "14 15 ");
    // The event has the pixel in the window, 10 20, while its mouse point is in units of the
    // diagram, half of that at a zoom of 2.0.
    EXPECT_EQ(place, "10 20 shows 5 10");

    context.setActiveDiagram(view.get(), other);
    other->takeLog();
    view->updateExternalDrag({10, 20}, true);
    view->endExternalDrag();
    EXPECT_EQ(other->takeLog(), "");
    // The page has changed during the drag, but it is the diagram where the drag began that must
    // leave its special mode. The new page hears nothing, not even of a drop.
    EXPECT_FALSE(diagram->isLayoutingWithFPSControl());
    EXPECT_TRUE(diagram->isDefaultDiagramMode());
}

// Layouts are limited meanwhile, and the pointer may rest.
TEST_F(ViewTest, showsWhatHasChangedDuringAnExternalDrag)
{
    // Takes its colour only in a layout, so a pixel tells whether one has taken place.
    struct Painted : CqObject
    {
        CqColor wanted;
        void customLayout() override { setBackgroundColor(wanted); }
    };
    CqDesktop::setTime(1'000'000);
    auto* const part = new Painted;
    part->setRect({0, 0, 20, 20});
    diagram->addChild(part);
    const auto change = [&](CqColor color) {
        part->wanted = color;
        part->setRequireToVerifyLayout(true);
        diagram->repaint();
        CqDesktop::run();
    };
    view->beginExternalDrag();
    change({255, 0, 0});
    change({0, 255, 0});
    // The first change is laid out at once. The second comes too soon after it and has to wait,
    // until 40 milliseconds later it appears without any move of the pointer.
    EXPECT_EQ(host.pixelAt(5, 5), "ff0000");
    CqDesktop::run(40);
    EXPECT_EQ(host.pixelAt(5, 5), "00ff00");
    change({0, 0, 255});
    // The end of the drag lifts the limit, so the last change is shown without any time passing.
    view->endExternalDrag();
    CqDesktop::run();
    EXPECT_EQ(host.pixelAt(5, 5), "0000ff");
}

TEST_F(ViewTest, survivesAHostThatDeletesItOrItsDiagram)
{
    const std::function<void()> deletions[] = {[this] { view.reset(); }, [this] { delete diagram; }};
    const std::function<void()> actions[] = {
        [this] { view->setZoomRatio(2.0, true); },
        [this] { view->mouseDown(eventAt(1, 1)); },
        [this] {
            CqEvent event = eventAt(1, 1);
            event.wheelDeltaY = 120;
            view->mouseWheel(event);
        },
        [this] { view->controlSize(eventAt(-1, -1)); },
        [this] {
            // Losing the focus sends something only when a press is pending, so the state is set
            // by hand to make the view call out. The cases below do likewise.
            view->setMousePressed(true);
            view->setDragging(true);
            view->lostFocus(eventAt(1, 1));
        },
        [this] {
            view->setDragging(true);
            view->mouseUp(eventAt(1, 1));
        },
        [this] {
            view->setMousePressed(true);
            context.removeControl(view.get());
        },
    };
    // Runs each action with each deletion. Both the diagram's events and the window's messages can
    // trigger it, so the object may go at whichever callback comes first.
    for (const auto& deletion : deletions)
        for (const auto& action : actions) {
            view = std::make_unique<CqView>();
            ViewWindow window(view.get());
            context.addControl(view.get());
            // The round before may have deleted the diagram. The old pointer is only looked up in
            // the context here, not followed.
            if (context.indexOfDiagram(diagram) < 0)
                context.addDiagram(diagram = new EventDiagram);
            context.setActiveDiagram(view.get(), diagram);
            int deletionCount = 0;
            const auto deleteOnce = [&] {
                // Only the first call deletes, as further events may follow from the same action.
                // The count also proves below that the action has called out at all; otherwise the
                // round would show nothing.
                if (deletionCount++ == 0)
                    deletion();
            };
            diagram->onEvent = deleteOnce;
            window.onMessage = deleteOnce;
            action();
            EXPECT_GT(deletionCount, 0);
            // The reaction refers to variables of this round, so a diagram that survives must let
            // go of it before they end.
            if (context.indexOfDiagram(diagram) >= 0)
                diagram->onEvent = {};
        }
}

TEST_F(ViewTest, tellsTheHostWhereAMenuWasAskedFor)
{
    view->setZoomRatio(2.0, false);
    host.takeLog();
    CqEvent event;
    CqMessageRightClickParam param(&event, nullptr);
    param.point = {7, 7};
    // Without a place, the point that the caller has set stays. With one, it is converted from
    // units of the diagram to pixels: 10, 20 at a zoom of 2.0 is 20, 40. The host gets a message
    // both times.
    view->notifyRightClickMenu(&param, {});
    EXPECT_EQ(show(param.point), "7 7");
    view->notifyRightClickMenu(&param, {10, 20});
    EXPECT_EQ(show(param.point), "20 40");
    EXPECT_EQ(host.takeLog(), "9 9 ");
}

// Painting

TEST_F(ViewTest, paintsTheDiagramUnderItsZoomAndOriginWithOverlaysAbove)
{
    diagram->setRect({0, 0, 200, 100});
    diagram->setBackgroundColor({0, 0, 255});
    CqObject part;
    part.setRect({100, 50, 10, 10});
    part.setBackgroundColor({255, 0, 0});
    diagram->addChild(&part);
    CqGlobalEventDiagram overlay;
    overlay.setRect({0, 0, 1000, 1000});
    CqObject sign;
    sign.setRect({105, 50, 10, 10});
    sign.setBackgroundColor({0, 255, 0});
    overlay.addChild(&sign);
    diagram->registerGlobalEventDiagram(&overlay);

    view->setZoomRatio(2.0, false);
    view->setScalingFactor(1.5);
    view->notifyDiagramSizeChanged();
    CqDesktop::run();
    // The part covers the pixels 300 to 330 and the sign 315 to 345, so 316 lies in both and shows
    // that the overlay is painted last. The diagram ends at 200 * 3 = 600.
    EXPECT_EQ(host.pixelAt(299, 160), "0000ff"); // both scales: 3 pixels for each unit
    EXPECT_EQ(host.pixelAt(301, 160), "ff0000");
    EXPECT_EQ(host.pixelAt(316, 160), "00ff00");
    EXPECT_EQ(host.pixelAt(601, 160), "ffffff");

    // Somebody else's picture of the window has all of it.
    PixelCanvas canvas(800, 600);
    const HDC picture = CqDesktop::createDeviceContext(canvas.surface());
    // The picture gets the area around the diagram as well, as its last pixel shows, not only what
    // was due for repainting.
    cq_controlHandleMessage(view.get(), host.window, WM_PRINT, reinterpret_cast<WPARAM>(picture), 0);
    DeleteDC(picture);
    EXPECT_EQ(canvas.at(301, 160), "ff0000");
    EXPECT_EQ(canvas.at(799, 599), "ffffff");

    // The colour around the diagram; all zero stands for none.
    const struct
    {
        CqColor color;
        const char* pixel;
    } cases[] = {{{0, 0, 0, 1.0}, "000000"}, {{10, 20, 30}, "0a141e"}, {{0, 0, 0, 0.0}, "ffffff"}};
    for (const auto& c : cases) {
        diagram->setOuterBackgroundColor(c.color);
        view->repaint();
        EXPECT_EQ(host.pixelAt(700, 500), c.pixel);
    }

    context.setActiveDiagram(view.get(), nullptr);
    CqDesktop::run();
    EXPECT_EQ(host.pixelAt(301, 160), "ffffff");
    // Both objects are local, so they are taken out before they are destroyed.
    diagram->removeChild(&part);
    overlay.removeChild(&sign);
}

TEST_F(ViewTest, paintsHintsAboveAllElse)
{
    CqHintInfo red, blue;
    red.title = blue.title = "Sales";
    red.backgroundColor = {255, 0, 0};
    blue.backgroundColor = {0, 0, 255};
    const CqPoint spot(200, 300);
    // Hides an earlier hint first, so that the new setting applies to one that is shown afresh.
    const auto showShared = [&](bool isZoomed) {
        cqGlobalHint.hide(true);
        cqGlobalHint.setIsDiagramZoomedHint(isZoomed);
        cqGlobalHint.show(spot, view.get(), true, &red, true, {});
    };
    const auto seen = [&] {
        CqDesktop::run();
        return host.pixelAt(200, 294); // in the tail
    };
    showShared(true);
    EXPECT_EQ(seen(), "ff0000");
    diagram->registerGlobalControlSpaceEventDiagram();
    diagram->getGlobalControlSpaceEventDiagram()->showHint(&blue, diagram, spot, {0, 0, 800, 600},
                                                           view.get());
    // The diagram's own hint covers a shared one that is shown as part of the zoomed diagram. A
    // shared hint that is not zoomed is painted above both.
    EXPECT_EQ(seen(), "0000ff");
    showShared(false);
    EXPECT_EQ(seen(), "ff0000");
    context.removeControl(view.get());
    // The shared hint outlives the view, so it must not keep a pointer to a control that has left.
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
}

// A flush tells all windows, but it finds nothing to do when somebody else has laid out.
TEST_F(ViewTest, showsWhatAnotherWindowHasLaidOut)
{
    CqView other;
    ViewWindow otherHost(&other);
    context.addControl(&other);
    context.setActiveDiagram(&other, diagram);
    // Scrolled away, so that the case that shrinks the diagram has to bring this window back as
    // well.
    other.setDiagramOrigin({-500, -300});
    CqDesktop::run();
    // In each case the other window or the diagram itself does the layout, and the first window
    // must still show the new part. The last case changes the colour of a part that is already
    // painted, from yellow to black, inside a bracket for the other window, and expects black.
    const struct
    {
        CqColor color;
        const char* pixel;
        std::function<void()> layOut;
    } cases[] = {
        {{255, 0, 0}, "ff0000", [&] { CqDesktop::resizeWindow(otherHost.window, 500, 400); }},
        {{0, 255, 0}, "00ff00", [&] { diagram->layout(); }}, // like a printer
        {{0, 0, 255},
         "0000ff",
         [&] {
             context.beginUpdate(&other);
             diagram->setRect({0, 0, 200, 100});
             context.endUpdate(&other);
         }},
        {{255, 255, 0},
         "000000",
         [&] {
             diagram->flushDirtyRect();
             context.beginUpdate(&other);
             diagram->getChildren().back()->setBackgroundColor({0, 0, 0});
             diagram->flushDirtyRect();
             context.endUpdate(&other);
         }},
    };
    for (const auto& c : cases) {
        auto* const part = new CqObject;
        part->setRect({0, 0, 20, 20});
        part->setBackgroundColor(c.color);
        diagram->addChild(part);
        c.layOut();
        CqDesktop::run();
        EXPECT_EQ(host.pixelAt(5, 5), c.pixel);
    }
    EXPECT_EQ(host.describeScrollBars(), "");
    EXPECT_EQ(show(other.getDiagramOrigin()), "0 0"); // nothing is left to scroll
}

TEST_F(ViewTest, staysWithinADiagramThatAnExportHasLaidOut)
{
    diagram->setBackgroundColor({0, 0, 255});
    view->setDiagramOrigin({-500, -300});
    // Smaller than the window, so nothing is left to scroll. The view is not told here, and the
    // layout for the export must not keep the news from it.
    diagram->setRect({0, 0, 400, 300});
    const std::string path = testing::TempDir() + "exported.png";
    EXPECT_TRUE(context.printPNG(diagram, path));
    CqDesktop::run();
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 0");
    EXPECT_EQ(host.describeScrollBars(), "");
    EXPECT_EQ(host.pixelAt(399, 299), "0000ff");
}

// Its own scroll bars change the size of a window, too, but that is no wish.
TEST_F(ViewTest, letsTheLastOfSeveralWindowsDecideOnTheSizeOfADiagram)
{
    CqView other;
    ViewWindow otherHost(&other, 300, 200);
    context.addControl(&other);
    // The rows build on each other, and the last window that showed the diagram or was resized
    // decides. At 600 x 500 the other window needs both bars, which narrow it to 283 x 183; if
    // that counted as a resize, the diagram would shrink to it. Taking the alignment away and
    // giving it back keeps the decision. Zooming changes no size, but at 0.5 the 900 units take
    // only 450 pixels and the bar goes.
    const struct
    {
        const char* what;
        std::function<void()> act;
        const char* size;
        const char* bars; ///< of the first window, then of the other
    } cases[] = {
        {"follow", [&] { diagram->setAlign(CqAlign::Client); }, "0 0 800 600", "|"},
        {"show", [&] { context.setActiveDiagram(&other, diagram); }, "0 0 300 200", "|"},
        {"resize", [&] { CqDesktop::resizeWindow(host.window, 600, 500); }, "0 0 600 500",
         "|horizontal 600/283 at 0; vertical 500/183 at 0; "},
        {"lay out",
         [&] {
             diagram->setRequireToVerifyLayout(true);
             diagram->flushDirtyRect();
         },
         "0 0 600 500", "|horizontal 600/283 at 0; vertical 500/183 at 0; "},
        {"align again",
         [&] {
             diagram->setAlign(CqAlign::Custom);
             diagram->setRect({0, 0, 50, 50});
             diagram->setAlign(CqAlign::Client);
         },
         "0 0 600 500", "|horizontal 600/283 at 0; vertical 500/183 at 0; "},
        {"resize the other", [&] { CqDesktop::resizeWindow(otherHost.window, 900, 400); }, "0 0 900 400",
         "horizontal 900/600 at 0; |"},
        {"zoom", [&] { view->setZoomRatio(0.5, false); }, "0 0 900 400", "|"},
    };
    for (const auto& c : cases) {
        c.act();
        CqDesktop::run();
        EXPECT_EQ(show(diagram->getRect()), c.size) << c.what;
        EXPECT_EQ(host.describeScrollBars() + '|' + otherHost.describeScrollBars(), c.bars) << c.what;
    }
}

TEST_F(ViewTest, givesADiagramTheSizeOfTheNextWindowWhenTheOneThatDecidedLeavesIt)
{
    diagram->setAlign(CqAlign::Client);
    auto* const page = new CqDiagram;
    context.addDiagram(page);
    const struct
    {
        const char* what;
        std::function<void(std::unique_ptr<CqView>&)> leave;
    } cases[] = {
        {"another page", [&](auto& other) { context.setActiveDiagram(other.get(), page); }},
        {"a preview",
         [&](auto& other) {
             other->setUseCase(3);
             context.setActiveDiagram(other.get(), diagram);
         }},
        {"removal", [&](auto& other) { context.removeControl(other.get()); }},
        {"death", [](auto& other) { other.reset(); }},
    };
    for (const auto& c : cases) {
        auto other = std::make_unique<CqView>();
        ViewWindow otherHost(other.get(), 300, 200);
        context.addControl(other.get());
        context.setActiveDiagram(other.get(), diagram);
        // The window that showed it last decides. Once it leaves, in whichever way, the size of
        // the first window is back at once, without a run of the messages.
        EXPECT_EQ(show(diagram->getRect()), "0 0 300 200") << c.what;
        c.leave(other);
        EXPECT_EQ(show(diagram->getRect()), "0 0 800 600") << c.what;
    }
}

TEST_F(ViewTest, decidesOnTheSizeOfADiagramAlsoWhenItsHostHasThrownOverAScrollBar)
{
    diagram->registerEventResponder(CqEventResponderType::ControlSize,
                                    [](CqEvent) -> bool { throw std::runtime_error("no connection"); });
    // Hiding the bars changes the size that is visible, which calls the responder, and it throws
    // in the middle. If the view went on believing that its own bars were at work, it would take
    // the resize below for their doing and not decide on the size.
    EXPECT_THROW(view->setRequireScroller(false), std::runtime_error);
    diagram->registerEventResponder(CqEventResponderType::ControlSize, [](CqEvent) { return true; });
    diagram->setAlign(CqAlign::Client);
    CqView other;
    ViewWindow otherHost(&other, 300, 200);
    context.addControl(&other);
    context.setActiveDiagram(&other, diagram);
    CqDesktop::resizeWindow(host.window, 600, 500);
    EXPECT_EQ(show(diagram->getRect()), "0 0 600 500");
}

// It is asked, and lays out, while another one is told what to show.
TEST_F(ViewTest, survivesTheHostOfTheNextWindow)
{
    struct Part : CqObject
    {
        void customLayout() override
        {
            // Takes the reaction out before running it, so it happens once, and so that it lives
            // on in a local variable if it deletes this part.
            if (const auto react = std::exchange(onLayout, nullptr))
                react();
        }
        std::function<void()> onLayout;
    };
    auto other = std::make_unique<CqView>();
    auto nextContext = std::make_unique<CqContext>();
    CqDiagram *former = nullptr, *next = nullptr;
    const struct
    {
        const char* what;
        std::function<void()> react;
    } cases[] = {
        {"throws", [] { throw std::runtime_error("no connection"); }},
        {"deletes the diagram", [&] { delete former; }},
        {"deletes its window", [&] { view.reset(); }},
        {"deletes the other window", [&] { other.reset(); }},
        {"deletes the context", [&] { nextContext.reset(); }},
    };
    for (const auto& c : cases)
        for (const bool isRemoved : {false, true}) {
            SCOPED_TRACE(c.what);
            nextContext = std::make_unique<CqContext>();
            view = std::make_unique<CqView>();
            other = std::make_unique<CqView>();
            ViewWindow window(view.get(), 800, 600), otherWindow(other.get(), 300, 200);
            nextContext->addDiagram(former = new CqDiagram);
            nextContext->addDiagram(next = new CqDiagram);
            former->setAlign(CqAlign::Client);
            // The other window comes last and decides on 300 x 200. When it leaves, the diagram is
            // laid out for the 800 x 600 of the first window, and that layout triggers the
            // reaction.
            for (CqView* each : {view.get(), other.get()}) {
                nextContext->addControl(each);
                nextContext->setActiveDiagram(each, former);
            }
            auto* const part = new Part;
            former->addChild(part);
            // Laid out before the reaction is set, so that it strikes during the switch or the
            // removal, not during the setup.
            former->layout();
            int changes = 0;
            nextContext->registerCallback(
                &changes, [](std::uint64_t changes, auto...) { ++*reinterpret_cast<int*>(changes); });
            part->onLayout = c.react;
            part->setRequireToVerifyLayout(true);
            try {
                if (isRemoved)
                    nextContext->removeControl(other.get());
                else
                    nextContext->setActiveDiagram(other.get(), next);
            } catch (const std::runtime_error&) {
                // The new size is in place even though the layout threw.
                EXPECT_EQ(show(former->getRect()), "0 0 800 600");
            }
            // A switch is reported exactly once and a removal not at all, whatever the reaction
            // has deleted or thrown.
            EXPECT_EQ(changes, !isRemoved);
        }
}

// It is still in other windows, in previews, and in pictures that are written meanwhile.
TEST_F(ViewTest, leavesThePageOfAMinimisedWindowAsItIs)
{
    diagram->setAlign(CqAlign::Client);
    view->setZoomRatio(2.0, false);
    view->setDiagramOrigin({-100, -50});
    const auto look = [&] {
        return show(diagram->getRect()) + " from " + show(view->getDiagramOrigin()) + ' '
            + host.describeScrollBars();
    };
    const std::string before = look();
    // One side of zero is enough to count as not visible. The last size is the old one, after
    // which nothing may have moved either.
    for (const CqSize size : {CqSize(0, 0), CqSize(0, 600), CqSize(800, 600)}) {
        CqDesktop::resizeWindow(host.window, size.width, size.height);
        EXPECT_EQ(look(), before) << show(size);
    }
}

// An undo, after the window got another size.
TEST_F(ViewTest, isStillFilledByAPageThatReadsItsText)
{
    diagram->setAlign(CqAlign::Client);
    const std::string text = diagram->obtainJsonString();
    CqDesktop::resizeWindow(host.window, 900, 700);
    CqJsonObjectFactory factory;
    diagram->loadJsonString(text, &factory);
    // The text says 800 x 600, but the window that shows the diagram has the last word.
    EXPECT_EQ(show(diagram->getRect()), "0 0 900 700");

    CqDiagram page; // in no window
    page.setRect({0, 0, 50, 50});
    page.setAlign(CqAlign::Client);
    page.loadJsonString(text, &factory);
    // With no window to ask, the size from the text is kept in spite of the alignment.
    EXPECT_EQ(show(page.getRect()), "0 0 800 600");
}

// Or a pane that is folded away.
TEST_F(ViewTest, leavesTheSizeOfADiagramToWindowsThatShowIt)
{
    CqView folded, other;
    const ViewWindow foldedHost(&folded, 300, 200), otherHost(&other, 500, 400);
    for (CqView* each : {&folded, &other}) {
        context.addControl(each);
        context.setActiveDiagram(each, diagram);
    }
    CqDesktop::resizeWindow(foldedHost.window, 0, 200);
    diagram->setAlign(CqAlign::Client);
    EXPECT_EQ(show(diagram->getRect()), "0 0 500 400");
    context.removeControl(&other);
    // The folded window showed the diagram later than the first one did, but it has no width and
    // is passed over.
    EXPECT_EQ(show(diagram->getRect()), "0 0 800 600");
}

// As when a tab is torn off.
TEST_F(ViewTest, goesOnInAnotherWindow)
{
    CqDesktop::movePointer(10, 10);
    CqDesktop::click(VK_RBUTTON); // the host's menu does it
    std::string log;
    diagram->registerEventResponder(CqEventResponderType::MouseLeave, [&](CqEvent) {
        log += "left; ";
        return true;
    });
    const ViewWindow next(view.get(), 500, 400);
    // The pointer was over the page in the old window, so the diagram is told that it has left
    // when the view moves.
    EXPECT_EQ(log, "left; ");
    EXPECT_EQ(next.describeScrollBars(), "horizontal 2000/483 at 0; vertical 1000/383 at 0; ");

    CqDesktop::movePointer(20, 20);
    diagram->registerEventResponder(CqEventResponderType::MouseLeave,
                                    [](CqEvent) -> bool { throw std::runtime_error("no connection"); });
    EXPECT_THROW(ViewWindow(view.get(), 300, 200), std::runtime_error);
    // The host threw while the view was leaving its old window. The view then belongs to no
    // window, and a repaint must cope with that.
    EXPECT_EQ(view->getOwner(), nullptr);
    view->repaint();
}

// Whatever becomes of the window that a bracket was opened for.
TEST_F(ViewTest, showsWhatTheBracketOfAnotherWindowHeldBack)
{
    auto* const page = new CqDiagram;
    context.addDiagram(page);
    const struct
    {
        const char* what;
        bool isPreview; ///< both windows show one
        bool isWhole;   ///< the bracket is one around the whole context
        std::function<void(std::unique_ptr<CqView>&)> end;
    } cases[] = {
        {"end", false, false, [&](auto& other) { context.endUpdate(other.get()); }},
        {"end of a preview", true, false, [&](auto& other) { context.endUpdate(other.get()); }},
        {"switch", false, false,
         [&](auto& other) {
             context.setActiveDiagram(other.get(), page);
             context.endUpdate(other.get());
         }},
        {"switch of a preview", true, false,
         [&](auto& other) {
             context.setActiveDiagram(other.get(), page);
             context.endUpdate(other.get());
         }},
        {"removal", false, false, [&](auto& other) { context.removeControl(other.get()); }},
        {"death", false, false, [](auto& other) { other.reset(); }},
        {"whole", true, true, [&](auto&) { context.endUpdate(static_cast<CqControl*>(nullptr)); }},
    };
    int count = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        auto other = std::make_unique<CqView>();
        const ViewWindow otherHost(other.get());
        context.addControl(other.get());
        for (CqView* each : {view.get(), other.get()}) {
            each->setUseCase(c.isPreview ? 3 : 0);
            context.setActiveDiagram(each, diagram);
        }
        CqDesktop::run();
        // A null control opens the bracket for the whole context.
        context.beginUpdate(c.isWhole ? nullptr : other.get());
        // Each case gets a green of its own, so that a pixel left from the case before is noticed.
        // The expected text has room for one digit, which is enough for up to nine cases.
        diagram->setBackgroundColor(CqColor(0, ++count, 0));
        diagram->invalidate();
        // Uses up the paint messages while the bracket is open. What was held back must be asked
        // for again when it ends, or the window would keep the old colour.
        CqDesktop::run();
        c.end(other);
        CqDesktop::run();
        EXPECT_EQ(host.pixelAt(400, 300), "000" + std::to_string(count) + "00");
    }
}

TEST_F(ViewTest, paintsAgainWhenTheDiagramOfABracketHasGone)
{
    diagram->setBackgroundColor({255, 0, 0});
    CqDesktop::run();
    context.beginUpdate(diagram);
    context.removeDiagram(diagram);
    delete diagram;
    CqDesktop::run();
    // The bracket was opened for the diagram and is never closed. It must end with the diagram, or
    // the view would stay frozen.
    EXPECT_FALSE(context.isUpdating(view.get()));
    EXPECT_EQ(host.pixelAt(5, 5), "ffffff");
}

TEST_F(ViewTest, exportsAPreviewAsItsWindowShowsIt)
{
    diagram->setBackgroundColor({0, 0, 255});
    view->setUseCase(3);
    context.setActiveDiagram(view.get(), diagram);
    const std::string path = testing::TempDir() + "preview.png";
    EXPECT_TRUE(context.printPNG(context.getActiveDiagram(view.get()), path));
    CqDesktop::run();
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> picture(
        cairo_image_surface_create_from_png(path.c_str()), cairo_surface_destroy);
    // 2000 x 1000 fits into 800 x 600 at 0.4 and covers the rows 100 to 500. The points are near
    // two opposite corners, in the middle, and in the empty strip above.
    for (const CqPoint point : {CqPoint(1, 105), CqPoint(798, 495), CqPoint(400, 300), CqPoint(400, 50)})
        EXPECT_EQ(pixelAt(picture.get(), point.x, point.y), host.pixelAt(point.x, point.y)) << show(point);
}

// Far longer than any window, as a wide list is when it is zoomed.
TEST_F(ViewTest, repaintsObjectsOfAnyLength)
{
    // At a zoom of 5.0 this is 7.5 billion pixels, more than a 32-bit integer holds, so lengths
    // and positions must be cut to the window before they are turned into such numbers.
    diagram->setRect({0, 0, 1'500'000'000, 1000});
    view->setZoomRatio(5.0, false);
    view->setDiagramOrigin({-1'000'000'000, 0});
    CqDesktop::run();
    auto* const row = new CqObject;
    row->setRect({10, 0, 1'400'000'000, 100});
    diagram->addChild(row);
    // Settles the new row first, so that the second flush has only the change of colour to bring
    // to the window.
    diagram->flushDirtyRect();
    CqDesktop::run();
    row->setBackgroundColor({255, 0, 0});
    row->invalidate();
    diagram->flushDirtyRect();
    CqDesktop::run();
    EXPECT_EQ(host.pixelAt(700, 400), "ff0000");
}

// One chart has lost its database; the page goes on.
TEST_F(ViewTest, showsWhatElseHasChangedWhenTheHostThrowsInALayout)
{
    struct Failing : CqObject
    {
        void customLayout() override { throw std::runtime_error("no connection"); }
    };
    diagram->addChild(new Failing);
    for (const CqColor color : {CqColor(255, 0, 0), CqColor(0, 0, 255)}) {
        diagram->setBackgroundColor(color);
        diagram->invalidate();
        // The exception reaches the caller, but the area that was due for repainting must have
        // been passed to the window all the same. The second colour shows that the flush works
        // again after a failure.
        EXPECT_THROW(diagram->flushDirtyRect(), std::runtime_error);
        CqDesktop::run();
        EXPECT_EQ(host.pixelAt(5, 5), color.R ? "ff0000" : "0000ff");
    }
}

TEST_F(ViewTest, endsPaintMessagesInAnUpdateBracketWithoutPainting)
{
    diagram->setBackgroundColor({255, 0, 0});
    view->repaint();
    context.beginUpdate(view.get());
    diagram->setBackgroundColor({0, 0, 255});
    view->repaint();
    CqDesktop::run(); // returns: the message does not come for ever
    EXPECT_EQ(host.pixelAt(5, 5), "ff0000");
    // The end of the bracket brings the new colour without another call to repaint.
    context.endUpdate(view.get());
    CqDesktop::run();
    EXPECT_EQ(host.pixelAt(5, 5), "0000ff");
}
