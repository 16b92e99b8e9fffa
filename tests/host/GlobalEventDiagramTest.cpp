/*
 * Checks overlays that hear events before a diagram's own objects and either keep them or let them
 * pass. The base fixture sets up a context, a window and a diagram whose responders raise a
 * counter; events go straight to the diagram, and a counter still at zero shows that an overlay
 * kept one. Derived fixtures register the overlays for smooth scrolling and context menus, while
 * other tests register their own or the one for hints. The scrolling tests depend on the simulated
 * clock and on the diagram moving after a turn, so the order of turns, scrolling and pauses
 * matters.
 */
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqGlobalSmoothScrollingEventDiagram.h"
#include "host/CqKeyCode.h"
#include "host/ShowingControl.h"
#include "render/PixelCanvas.h"
#include "scene/SceneTestTools.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqMenu.h"
#include "widgets/CqMenuItem.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqScrollView.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

using Type = CqEventResponderType;

namespace
{

/// A diagram that is larger than its window of 800 x 800, and counts what reaches it.
class GlobalEventDiagramTest : public testing::Test
{
protected:
    GlobalEventDiagramTest()
    {
        // The clock starts at the same value for each test, so pauses don't depend on what ran
        // before.
        CqDesktop::setTime(1'000'000);
        diagram->setRect({0, 0, 1600, 1600});
        context->addDiagram(diagram);
        context->addControl(control.get());
        context->setActiveDiagram(control.get(), diagram);
        // The count is above zero after the increment, so these responders return true. For the
        // wheel that matters: a responder that returns false changes what the overlay does with
        // the next turns.
        for (const Type type : {Type::MouseDown, Type::MouseWheel, Type::KeyDown})
            diagram->registerEventResponder(type, [this](CqEvent) { return ++received > 0; });
        // Drops the marks and log entries of the setup, so that tests find only what they cause
        // themselves.
        diagram->flushDirtyRect();
        control->takeLog();
    }
    // The control goes before the context it was added to, and the host window's state is reset
    // last, when neither can use it any more.
    ~GlobalEventDiagramTest() override
    {
        control.reset();
        context.reset();
        CqHostWindow::reset();
    }

    /// Whether the diagram's own objects get a press there.
    bool press(CqPoint point)
    {
        // Starting from zero makes the answer concern this press alone, whatever the diagram has
        // heard before.
        received = 0;
        diagram->mouseDown(control->eventAt(CqEventType::MouseDown, point));
        return received > 0;
    }

    std::unique_ptr<CqContext> context = std::make_unique<CqContext>();
    std::unique_ptr<ShowingControl> control = std::make_unique<ShowingControl>(800, 800);
    // The fixture's destructor doesn't touch this pointer, since one test deletes the diagram in
    // the middle of a press.
    CqDiagram* diagram = new CqDiagram;
    int received = 0;
};

// Sends wheel turns and scrolls by hand between them. The overlay lets the first turn through and
// keeps those that follow while the diagram goes on moving.
class SmoothScrollingTest : public GlobalEventDiagramTest
{
protected:
    SmoothScrollingTest() { diagram->registerGlobalSmoothScrollingEventDiagram(); }

    /// Whether the diagram's own objects get it. Touchpads send parts of a notch, which have no delta.
    bool turnWheel(int delta = -120)
    {
        received = 0;
        CqEvent event = control->eventAt(CqEventType::MouseWheel, {300, 300});
        event.wheelDeltaY = static_cast<short>(delta);
        diagram->mouseWheel(event);
        return received > 0;
    }
    // Wheel events go straight to the diagram here and not through the window, so the scrolling
    // that a turn would bring is done by hand. Leaving it out after a turn plays the part of a
    // diagram at its edge.
    void scroll() { control->setDiagramOrigin(control->getDiagramOrigin() + CqPoint(0, -10)); }
    void moveBy(int distance)
    {
        CqEvent event = control->eventAt(CqEventType::MouseMove, {300, 300});
        // The distance counts from the last wheel turn in the window's own units, so it stays the
        // same however far the diagram has scrolled beneath the pointer.
        event.point = kept + CqControlPoint(0, distance);
        diagram->mouseMove(event);
    }
    /// A turn, and another one that is kept from the diagram's objects.
    void startScrolling()
    {
        // Ends what an earlier round has left behind; otherwise the first turn might be kept, too.
        diagram->endGlobalEventDiagramActions();
        EXPECT_TRUE(turnWheel());
        scroll();
        // Taken between the first scrolling and the second turn, because that turn happens here.
        // After the next scrolling the same diagram point lies elsewhere in the window, and
        // distances of 15 and 16 would be measured from the wrong spot.
        kept = control->diagramSpaceToControlSpace(CqPoint(300, 300));
        EXPECT_FALSE(turnWheel());
        scroll();
    }

    CqControlPoint kept;
};

/// A menu of two rows at (500, 500), in a window that is scrolled and zoomed.
class ContextMenuTest : public GlobalEventDiagramTest
{
protected:
    ContextMenuTest()
    {
        diagram->registerGlobalContextMenuEventDiagram();
        // Zoom and origin differ from their defaults so that a mix-up of window and diagram
        // coordinates would make the presses miss their rows.
        control->setZoomRatio(2.0, false);
        control->setDiagramOrigin({-400, -400});
        std::vector<CqChartToolboxMenuContextAction*> entries{&first, &second};
        menu->setRootMenu(menu.get());
        menu->prepareMenu(entries);
        showMenu({500, 500});
    }

    CqGlobalContextMenuEventDiagram* overlay() { return diagram->getGlobalContextMenuEventDiagram(); }
    void showMenu(CqPoint point)
    {
        overlay()->show(point, control.get(), menu.get(), false, [this](const CqEvent& event) {
            // The closing is noted before the reaction runs, since that may open another menu or
            // delete the diagram. The lambda holds only the fixture, which outlives both.
            closings += show(event.getMousePoint()) + "; ";
            if (onClose)
                onClose();
        });
    }
    // Both are needed: a menu can be hidden and keep its parent, or lose its parent and stay
    // visible.
    bool isOpen() { return menu->getVisible() && menu->getParent(); }
    CqPoint onRow(std::size_t index)
    {
        // Rows are placed relative to the menu, so the menu's corner is added, and then 10 and 5
        // to get inside the row. The menu keeps its rectangle after closing, so this also finds
        // where a row used to be.
        const CqRect row = menu->getItems().at(index)->getRect();
        return CqPoint(menu->getRect().x, menu->getRect().y) + CqPoint(row.x + 10, row.y + 5);
    }

    // Declared before the menu, and so destroyed after it, as the menu is built from pointers to
    // them.
    CqChartToolboxMenuContextAction first, second;
    std::unique_ptr<CqMenu> menu = std::make_unique<CqMenu>();
    std::string closings;
    std::function<void()> onClose;
};

} // namespace

TEST_F(GlobalEventDiagramTest, livesInTheSpaceThatTheControlShows)
{
    class Overlay : public CqGlobalEventDiagram
    {
    public:
        Overlay()
        {
            // Notes the point twice, as the overlay gets it and converted back for the diagram, so
            // one string shows both directions of the conversion.
            registerEventResponder(Type::MouseDown, [this](const CqEvent& event) {
                point = show(event.getMousePoint());
                const CqEvent back = globalDiagramSpaceToDiagramSpace(event);
                point += " for " + show(back.getMousePoint());
                return true;
            });
        }
        std::string point;
    } overlay;
    diagram->registerGlobalEventDiagram(&overlay);
    // Marks the same small overlay area each time and returns what that means for the diagram,
    // over the windows that show it at the moment.
    const auto dirty = [&] {
        context->clearDirtyRect(diagram);
        overlay.addDirtyRect({10, 10, 20, 20});
        return show(context->getDirtyRect(diagram));
    };
    press({100, 40});
    EXPECT_EQ(overlay.point, "100 40 for 100 40");
    EXPECT_EQ(dirty(), "10 10 20 20");

    // A preview, at half the size.
    ShowingControl other(800, 800);
    context->addControl(&other);
    other.setUseCase(3);
    context->setActiveDiagram(&other, diagram);
    diagram->mouseDown(other.eventAt(CqEventType::MouseDown, {100, 40}));
    // The preview shows the diagram at half the size, so the diagram's point (100, 40) is the
    // overlay's (50, 20).
    EXPECT_EQ(overlay.point, "50 20 for 100 40");
    // Both windows count. The first one needs 10 to 30 in each direction, the preview 20 to 60, as
    // its units are twice as large; together that is 10 to 60, a size of 50.
    EXPECT_EQ(dirty(), "10 10 50 50");
    context->setActiveDiagram(control.get(), nullptr);
    // With the first window gone from the diagram, only the preview's part of 20 to 60 is left.
    EXPECT_EQ(dirty(), "20 20 40 40");
}

TEST_F(GlobalEventDiagramTest, namesNoWindowThatTheHostClosesWhenAsked)
{
    CqGlobalEventDiagram overlay;
    // Starts with a real window, so that null at the end proves both that the responder ran and
    // that it got no window.
    CqControl* sender = control.get();
    overlay.registerEventResponder(Type::MouseDown, [&](const CqEvent& event) {
        sender = event.control;
        return true;
    });
    diagram->registerGlobalEventDiagram(&overlay);

    auto preview = std::make_unique<ShowingControl>(800, 800);
    context->addControl(preview.get());
    preview->setUseCase(3);
    context->setActiveDiagram(preview.get(), diagram);
    CqEvent event = preview->eventAt(CqEventType::MouseDown, {100, 40});
    event.setMousePoint({100, 40});
    // The callback destroys the window in the middle of the event. It captures nothing, so the
    // address of the owning pointer travels as a number and is cast back.
    preview->registerCallback(
        &preview, [](std::uint64_t owner, auto...) { reinterpret_cast<decltype(preview)*>(owner)->reset(); });
    diagram->mouseDown(event);
    EXPECT_FALSE(preview);
    EXPECT_EQ(sender, nullptr);
}

TEST_F(SmoothScrollingTest, keepsTheWheelWhileTheDiagramMoves)
{
    const struct
    {
        const char* name;
        std::function<void()> act;
        bool isKept;
    } cases[] = {
        {"nothing", [] {}, true},
        {"parts of a notch",
         [this] {
             // Parts of a notch prolong the scrolling: two pauses of 790 make 1580 together, far
             // more than the 810 that end it when nothing comes in between.
             EXPECT_FALSE(turnWheel(0));
             CqDesktop::run(790);
             EXPECT_FALSE(turnWheel(0));
             CqDesktop::run(790);
         },
         true},
        {"a short pause", [] { CqDesktop::run(790); }, true},
        {"a long pause", [] { CqDesktop::run(810); }, false},
        {"a small move", [this] { moveBy(15); }, true},
        {"a move", [this] { moveBy(-16); }, false},
        {"a press",
         [this] {
             press({300, 300});
         },
         false},
        {"the end of all", [this] { diagram->endGlobalEventDiagramActions(); }, false},
        {"the diagram's edge",
         [this] {
             // No scrolling follows this turn, so the diagram stands still and the next event goes
             // through to its objects, even a part of a notch.
             turnWheel(); // it can't scroll any more
             EXPECT_TRUE(turnWheel(0));
         },
         false},
    };
    for (const auto& row : cases) {
        // Each row begins with a fresh pair of turns, so the rows don't depend on one another.
        startScrolling();
        row.act();
        EXPECT_EQ(!turnWheel(), row.isKept) << row.name;
    }
}

// One notch, and later another one over a table.
TEST_F(SmoothScrollingTest, endsAfterASingleTurnToo)
{
    const std::function<void()> ends[] = {[] { CqDesktop::run(810); }, [this] { moveBy(16); }};
    for (const auto& end : ends)
        for (const int next : {0, -120}) {
            diagram->endGlobalEventDiagramActions();
            // Set by hand, since startScrolling would already send the second turn. Nothing has
            // scrolled yet, so this is where the first turn happens.
            kept = control->diagramSpaceToControlSpace(CqPoint(300, 300));
            EXPECT_TRUE(turnWheel());
            scroll();
            end();
            EXPECT_TRUE(turnWheel(next));
        }
}

TEST_F(SmoothScrollingTest, leavesTheWheelToWhoeverTakesIt)
{
    // With the fixture's responder the second of these turns would be kept, as in startScrolling.
    // Here the responder returns false, and three turns in a row arrive although the diagram moves
    // after each.
    diagram->registerEventResponder(Type::MouseWheel, [this](CqEvent) {
        ++received;
        return false; // a list that scrolls by itself
    });
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(turnWheel());
        scroll();
    }
}

TEST_F(ContextMenuTest, closesOnAClickElsewhereAndOnEscape)
{
    const auto pressKey = [this](CqKeyCode key) {
        CqEvent event = control->eventAt(CqEventType::KeyDown, {7, 8});
        event.keyCode = static_cast<int>(key);
        diagram->keyDown(event);
    };
    // Other keys leave the menu open.
    pressKey(CqKeyCode::Enter);
    EXPECT_TRUE(isOpen());
    // The point lies left of the menu, which begins at 500. The click closes it and still reaches
    // the diagram's objects.
    EXPECT_TRUE(press({450, 510}));
    EXPECT_FALSE(isOpen());
    press({450, 510}); // once only
    EXPECT_EQ(std::exchange(closings, {}), "450 510; ");

    showMenu({500, 500});
    pressKey(CqKeyCode::Escape);
    EXPECT_FALSE(isOpen());
    // The completion gets the point of the key event, and (0, 0) when no event has caused the
    // closing, as further below.
    EXPECT_EQ(std::exchange(closings, {}), "7 8; ");

    showMenu({500, 500});
    diagram->endGlobalEventDiagramActions();
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(std::exchange(closings, {}), "0 0; ");

    showMenu({500, 500});
    showMenu({510, 500}); // takes the place of the first, which nobody closed
    // Neither being replaced nor hiding by call runs a completion, so the log stays empty.
    overlay()->hide();
    EXPECT_EQ(closings, "");
}

TEST_F(ContextMenuTest, keepsClicksOnItsRows)
{
    int clicks = 0;
    first.setAction([&] { ++clicks; });
    // This choice removes the overlay while the overlay is still handling the press.
    second.setAction([&] { diagram->unregisterGlobalContextMenuEventDiagram(); });
    EXPECT_FALSE(press(onRow(0)));
    EXPECT_EQ(clicks, 1);
    // A choice isn't reported as a closing; the row's own action is the only answer.
    EXPECT_EQ(closings, "");

    showMenu({500, 500});
    EXPECT_FALSE(press(onRow(1))); // although the overlay has gone over it
    EXPECT_EQ(overlay(), nullptr);
    EXPECT_EQ(menu->getParent(), nullptr);
    EXPECT_EQ(menu->getItems().size(), 2u);
    // The same spot now belongs to the diagram again. The menu has survived with both rows, as the
    // fixture owns it.
    EXPECT_TRUE(press(onRow(1)));
}

TEST_F(ContextMenuTest, letsTheCompletionDoAnything)
{
    onClose = [this] { showMenu({600, 600}); };
    press({450, 510});
    EXPECT_TRUE(isOpen());
    // One entry only: the press that closed the first menu doesn't close the one opened in its
    // completion.
    EXPECT_EQ(closings, "450 510; ");

    // The diagram goes while its own mouseDown is running. The menu is at (600, 600) by now, so
    // the next press lies outside it and closes it; press then reads nothing but the fixture's
    // counter.
    onClose = [this] { delete diagram; };
    press({450, 510});
    EXPECT_EQ(menu->getParent(), nullptr);
    EXPECT_EQ(menu->getItems().size(), 2u);
}

TEST_F(GlobalEventDiagramTest, showsTheLatestHintInFront)
{
    diagram->registerGlobalControlSpaceEventDiagram();
    CqGlobalControlSpaceEventDiagram* const overlay = diagram->getGlobalControlSpaceEventDiagram();
    CqObject* const bar = newNamed("bar");
    bar->setRect({100, 200, 300, 300});
    diagram->addChild(bar);
    CqHintInfo red, blue;
    red.title = blue.title = "Sales";
    red.backgroundColor = {255, 0, 0, 1.0};
    blue.backgroundColor = {0, 0, 255, 1.0};
    const auto showHint = [&](CqHintInfo& info) {
        overlay->showHint(&info, bar, {100, 100}, {0, 0, 300, 300}, control.get());
    };
    const auto seen = [&](CqControl* which) {
        PixelCanvas canvas(800, 800);
        // The overlay paints the hints of the window that is named here, so a second window shows
        // none of them.
        canvas.config()->control = which;
        overlay->paint(canvas.config(), {0, 0, 800, 800});
        // The spot is (100, 100) within the bar at (100, 200), which makes (200, 300) on the
        // diagram; this looks six pixels above it.
        return canvas.at(200, 294); // in the tail, just above the spot
    };
    showHint(red);
    showHint(blue);
    EXPECT_EQ(seen(control.get()), "0000ff");
    showHint(red);
    EXPECT_EQ(seen(control.get()), "ff0000");
    ShowingControl other;
    EXPECT_EQ(seen(&other), ".");

    // Hints are told apart by the address of their info, not by their text, which is the same for
    // both. Hiding one that has already gone does nothing.
    overlay->hideHint(&red, nullptr);
    overlay->hideHint(&red, nullptr);
    EXPECT_EQ(seen(control.get()), "0000ff");
    control->takeLog();
    overlay->endActions();
    EXPECT_EQ(control->takeLog(), "paint; ");
    EXPECT_EQ(seen(control.get()), ".");

    showHint(red);
    control->takeLog();
    // Removing the overlay with a hint still open must repaint the window, or the hint would stay
    // on the screen.
    diagram->unregisterGlobalControlSpaceEventDiagram();
    EXPECT_EQ(control->takeLog(), "paint; ");
}

// The host changes the page while the pointer rests somewhere else.
TEST_F(GlobalEventDiagramTest, showsHintsOnlyWhereTheirObjectsAre)
{
    diagram->registerGlobalControlSpaceEventDiagram();
    CqGlobalControlSpaceEventDiagram* const overlay = diagram->getGlobalControlSpaceEventDiagram();
    auto* const list = new CqScrollView;
    list->setRect({100, 100, 400, 400});
    diagram->addChild(list);
    CqObject* chart = nullptr;
    CqHintInfo info;
    info.title = "Output 67";
    // Pending changes are carried out first, as a hint may go only then. Anything that differs
    // from an empty canvas counts as a hint.
    const auto isSeen = [&] {
        diagram->flushDirtyRect();
        PixelCanvas canvas(800, 800);
        overlay->paint(canvas.config(), {0, 0, 800, 800});
        return canvas.pixels() != PixelCanvas(800, 800).pixels();
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"hidden", [&] { chart->setVisible(false); }},
        {"in a closed tab", [&] { list->setVisible(false); }},
        {"moved",
         [&] {
             // Still in view, but 100 higher than when the hint was shown, so the hint would point
             // at the wrong place.
             chart->setRect({0, 100, 300, 100});
         }},
        {"scrolled away",
         [&] {
             // The list is 400 high, so a chart that begins at 600 lies below its visible part.
             chart->setRect({0, 600, 300, 100});
         }},
        {"taken from the page", [&] { list->getContentView()->removeChild(chart); }},
        {"deleted", [&] { delete std::exchange(chart, nullptr); }},
    };
    for (const auto& [name, change] : changes) {
        list->setVisible(true);
        // Makes the new chart before deleting the old one. The pointer is null in the first round,
        // where the deletion does nothing.
        delete std::exchange(chart, newNamed("chart"));
        chart->setRect({0, 200, 300, 100});
        list->getContentView()->addChild(chart);
        const auto show = [&] {
            overlay->showHint(&info, chart, {150, 50}, {0, 0, 300, 100}, control.get());
        };
        show();
        EXPECT_TRUE(isSeen());
        change();
        EXPECT_FALSE(isSeen()) << name;
        // A hint asked for after the change must not show either. The moved chart is left out,
        // being in view at its new place, and so is the deleted one.
        if (chart && std::string(name) != "moved") {
            show();
            EXPECT_FALSE(isSeen()) << name;
        }
    }
}
