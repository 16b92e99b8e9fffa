/*
 * Checks what charts light up and which tooltips show while the pointer rests on them and the host
 * reloads, moves, hides or covers them. The fixture places a bar chart in a live window, drives a
 * simulated pointer, and lets pending work finish before it looks. Results come from the chart's
 * highlight layer, from the global hint, and from a frame around the chart that logs what it
 * hears. A derived fixture adds a context menu, which must keep tooltips away while it is open in
 * the same window.
 */
#include "charts/ShownChart.h"
#include "widgets/LiveDiagramTest.h"

#include <algorithm>

namespace
{

/// A class of the host's own. What it hears of the pointer: e(nter), m(ove), l(eave).
struct Frame : CqObject
{
    bool customMouseEnter(CqEvent event, bool& route) override
    {
        // The comma makes the log and the reaction come first, so the host's reload happens before
        // the base class handles the same event. The other two hooks do likewise.
        return hear('e'), callsBase && CqObject::customMouseEnter(event, route);
    }
    bool customMouseMove(CqEvent event, bool& route) override
    {
        return hear('m'), callsBase && CqObject::customMouseMove(event, route);
    }
    bool customMouseLeave(CqEvent event, bool& route) override
    {
        return hear('l'), callsBase && CqObject::customMouseLeave(event, route);
    }
    void hear(char event)
    {
        // Logged before reacting, so that a reaction sees its own event in the log and can stop
        // itself by the length.
        heard += event;
        if (react)
            react();
    }

    std::string heard;
    std::function<void()> react;
    bool callsBase = true;
};

// Tells whether the bars are highlighted. It asks the first data view, so the chart must have been
// loaded.
struct Bars : CqBarChart
{
    bool isLit() const { return getAxisChartDataViews().front()->getHighlightLayer()->getVisible(); }
};

/// Bars in a window, whose host does things while the pointer rests on them.
class HoveringHost : public LiveDiagramTest
{
protected:
    // Loads the chart before it is on the page; a test decides where to place it, or replaces it
    // first.
    HoveringHost() { load(); }

    void load() { ShownChart::load(*chart, provider); }
    void reload()
    {
        load();
        settle();
    }
    /// Comes there and moves.
    void point(int x, int y)
    {
        // Stops at x - 2, x - 1 and x, and lets the window handle each step. Coming from outside,
        // an object hears an enter and two moves, "emm"; if it already had the pointer, it hears
        // "mmm".
        for (const int distance : {2, 1, 0}) {
            CqDesktop::movePointer(x - distance, y);
            CqDesktop::run();
        }
    }
    bool isLit() const { return chart->isLit(); }

    SampleAxisProvider provider;
    Bars* chart = new Bars; ///< the page's
};

// Covers x from 50 to 350 and y from 50 to 250, with the middle at (200, 150). The other place has
// the same size far below, so the two never overlap.
constexpr CqRect place{50, 50, 300, 200};
constexpr CqRect elsewhere{50, 1000, 300, 200};
constexpr CqPoint middle{200, 150};

} // namespace

TEST_F(HoveringHost, mayLoadWhateverItHears)
{
    auto& frame = add(new Frame, place);
    frame.addChild(chart);
    chart->setRect({0, 0, 300, 200});
    settle();
    for (const bool isPosted : {false, true}) {
        frame.react = [&] {
            // Stops a loop without end, should reloading bring new events that reload again.
            if (frame.heard.size() > 100)
                return;
            // Posted, the reload runs after the event has been handled; otherwise it runs in the
            // middle of it.
            if (isPosted)
                context.postAction(diagram, [&] { reload(); });
            else
                reload();
        };
        frame.heard.clear();
        point(middle.x, middle.y);
        CqDesktop::run(1000);
        // One enter and two moves, just as without any reloading: new bars under a resting pointer
        // must not count as leaving and entering again.
        EXPECT_EQ(frame.heard, "emm") << isPosted;
        EXPECT_TRUE(isLit()) << isPosted;
        // Leaves the frame, which completes the log and lets the second round start from outside.
        point(2, 2);
        EXPECT_EQ(frame.heard, "emml") << isPosted;
    }
}

// Whatever has moved under the pointer in between.
TEST_F(HoveringHost, hearsOfEachEnterAndLeave)
{
    auto& frame = add(new Frame, place);
    frame.addChild(chart);
    chart->setRect({0, 0, 300, 200});
    settle();
    point(middle.x, middle.y);
    ASSERT_TRUE(isLit());

    // The steps build on one another: the frame stays where one step leaves it. Its leave is heard
    // with the first pointer move after it has gone, and if it is back before that move, it hears
    // neither leave nor enter, just "mmm".
    const struct
    {
        const char* name;
        std::function<void()> change;
        const char* heard;
        bool isLit;
    } steps[] = {
        {"scrolled away", [&] { frame.setRect(elsewhere); }, "l", false},
        {"back again", [&] { frame.setRect(place); }, "emm", true},
        {"hidden and shown", [&] { frame.setVisible(false), settle(), frame.setVisible(true); }, "mmm", true},
        {"away and back", [&] { frame.setRect(elsewhere), settle(), frame.setRect(place); }, "mmm", true},
    };
    for (const auto& step : steps) {
        frame.heard.clear();
        step.change();
        settle();
        // The change alone brings no events; they wait for the pointer to move.
        EXPECT_EQ(frame.heard, "") << step.name;
        point(middle.x, middle.y);
        EXPECT_EQ(frame.heard, step.heard) << step.name;
        EXPECT_EQ(isLit(), step.isLit) << step.name;
    }
}

// Its menu or dialog comes in the middle of a click, and hands tremble.
TEST_F(HoveringHost, mayTakeThePointerAwayDuringAClick)
{
    add(chart, place);
    settle();
    const auto press = [this] {
        point(middle.x, middle.y);
        ASSERT_TRUE(isLit());
        CqDesktop::press();
        CqDesktop::movePointer(middle.x + 1, middle.y);
    };
    // Handles what is pending first, as the bars may go dark and the tooltip may go only then.
    const auto showsNothing = [this] {
        CqDesktop::run();
        return !isLit() && !cqGlobalHint.getLastShowingControl();
    };
    for (const auto type : {CqEventResponderType::MouseUp, CqEventResponderType::MouseDrop}) {
        // Moves the pointer far off while the release is still being handled, as a dialog that
        // opens there would.
        chart->registerEventResponder(type, [](CqEvent) {
            CqDesktop::movePointer(1000, 1000);
            return true;
        });
        press();
        CqDesktop::release();
        EXPECT_TRUE(showsNothing());
        // Takes the responder away again, so that it doesn't act in the presses that follow.
        chart->registerEventResponder(type, {});
    }

    // The platform drags something into a window above.
    press();
    // While a window has captured the mouse, Windows sends it the pointer's moves even outside its
    // area. Giving that up lets the next move and the release go to the window above, so the
    // chart's window hears of neither.
    ReleaseCapture();
    const HWND above = CqDesktop::createWindow(400, 300);
    CqDesktop::movePointer(middle.x + 10, middle.y);
    CqDesktop::release();
    CqDesktop::setFocus(above);
    EXPECT_TRUE(showsNothing());
    CqDesktop::destroyWindow(above);
}

namespace
{

/// Its page has a menu.
class HostWithMenu : public HoveringHost
{
protected:
    HostWithMenu()
    {
        add(chart, place);
        diagram->registerGlobalContextMenuEventDiagram();
        settle();
        // Rests on the chart, so the tests begin with bars lit and a tooltip shown.
        point(middle.x, middle.y);
    }
    // Runs before the menu below is destroyed, so the overlay is gone by the time its menu goes.
    ~HostWithMenu() override { diagram->unregisterGlobalContextMenuEventDiagram(); }

    void open(CqControl* window, std::vector<CqChartToolboxMenuContextAction*> entries)
    {
        menu.prepareMenu(entries);
        // No completion is given, so closing the menu tells nobody.
        diagram->getGlobalContextMenuEventDiagram()->show({}, window, &menu, false, {});
        settle();
    }
    static bool hasTooltip() { return cqGlobalHint.getLastShowingControl(); }

    CqChartToolboxMenuContextAction entry;
    CqMenu menu;
};

} // namespace

// They would cover it.
TEST_F(HostWithMenu, readsNoTooltipsWhileThatIsOpen)
{
    ASSERT_TRUE(hasTooltip());
    open(view.get(), {&entry});
    EXPECT_FALSE(hasTooltip());
    point(middle.x + 1, middle.y);
    EXPECT_FALSE(hasTooltip());
    reload();
    EXPECT_FALSE(hasTooltip());
    // The key goes to the window with the focus, so that must be this one for Escape to close the
    // menu.
    CqDesktop::setFocus(host.window);
    CqDesktop::pressKey(VK_ESCAPE);
    // The tooltip returns with the next move, not with the closing itself.
    CqDesktop::movePointer(middle.x, middle.y);
    EXPECT_TRUE(hasTooltip());

    open(view.get(), {});
    point(middle.x + 1, middle.y);
    EXPECT_TRUE(hasTooltip()) << "there is nothing to cover";
    // A menu that is open in another window doesn't hold back tooltips in this one.
    CqView other;
    open(&other, {&entry});
    point(middle.x, middle.y);
    EXPECT_TRUE(hasTooltip()) << "in this window";
}

// Its page knows of the menu until the next press.
TEST_F(HostWithMenu, readsTooltipsWhenThatNoLongerShows)
{
    // Hides the constant of the same name. It becomes the menu's new parent in the last case.
    CqRectangle elsewhere;
    const std::function<void()> ends[] = {
        [this] { menu.hide(); }, // as a choice does
        [this] { menu.getParent()->removeChild(&menu); },
        [&] { elsewhere.addChild(&menu); },
    };
    for (const auto& end : ends) {
        open(view.get(), {&entry});
        end();
        settle();
        point(middle.x, middle.y);
        // The reload has to bring the tooltip back without a pointer event, although the overlay
        // hasn't been told that the menu is gone.
        reload();
        EXPECT_TRUE(isLit());
        EXPECT_TRUE(hasTooltip()) << &end - ends;
    }
    // The overlay leaves the menu alone, as it is now the child of another object.
    diagram->getGlobalContextMenuEventDiagram()->hide();
    EXPECT_TRUE(menu.getVisible()) << "somebody else shows it now";
    // The rectangle is destroyed at the end of this test and the menu later, with the fixture, so
    // they have to part here.
    elsewhere.removeChild(&menu);
}

// Overlays hear of the pointer before their page.
TEST_F(HoveringHost, keepsNoMarkThatNoEventHasBrought)
{
    // Looks at the object and, by calling itself, at everything below it. It must be a
    // std::function with a name, since a lambda can't refer to itself.
    const std::function<bool(CqObject*)> isMarked = [&](CqObject* node) {
        return node->isPointedAt() || std::ranges::any_of(node->getChildren(), isMarked);
    };
    CqGlobalEventDiagram overlay;
    diagram->registerGlobalEventDiagram(&overlay);
    add(chart, place);
    settle();
    point(middle.x, middle.y);
    // Moves the chart by 60 to the left under a resting pointer. A mark set for the new bar would
    // have no enter behind it, and so no leave would clear it.
    chart->setRect({place.x - 60, place.y, place.width, place.height}); // brings another bar
    settle();
    point(2, 2);
    EXPECT_FALSE(isMarked(chart));
    // The overlay is local and must be off the diagram before it is destroyed.
    diagram->unregisterGlobalEventDiagram(&overlay);
}

TEST_F(HoveringHost, keepsThePointerFromWhatLiesBehind)
{
    add(chart, place);
    auto& card = add(new CqRectangle, place);
    // Hidden at first, so that the chart can light up before the card covers it.
    card.setVisible(false);
    settle();
    point(middle.x, middle.y);
    ASSERT_TRUE(isLit());

    // Returning false keeps the move from the chart behind the card.
    card.registerEventResponder(CqEventResponderType::MouseMove, [](CqEvent) { return false; });
    card.setVisible(true);
    point(2, 2);
    point(middle.x, middle.y);
    ASSERT_FALSE(isLit());
    // Reloading must ask what lies in front at the pointer, and not just whether the pointer is
    // within the chart.
    reload();
    EXPECT_FALSE(isLit());
}

// Its hook keeps the toolbox from showing, but the bars light up.
TEST_F(HoveringHost, hidesOnlyWhatItsBaseWouldShow)
{
    struct Plain : Bars
    {
        // Neither hook calls the base class, which would show the toolbox. The bars light up all
        // the same, so the highlight doesn't depend on these hooks.
        bool customMouseEnter(CqEvent, bool&) override { return false; }
        bool customMouseMove(CqEvent, bool&) override { return false; }
    };
    // The first chart isn't on the page yet, so it is deleted here. The new one has no data until
    // it is loaded.
    delete std::exchange(chart, new Plain);
    load();
    add(chart, place);
    settle();
    point(middle.x, middle.y);
    ASSERT_TRUE(isLit());
    ASSERT_FALSE(chart->getToolbox()->getVisible());
    reload();
    EXPECT_TRUE(isLit());
    EXPECT_FALSE(chart->getToolbox()->getVisible());
}

TEST_F(HoveringHost, readsTooltipsOfWhatLiesThere)
{
    add(chart, place);
    settle();
    point(middle.x, middle.y);
    ASSERT_TRUE(cqGlobalHint.getLastShowingControl());
    chart->setRect(elsewhere);
    settle();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());

    // One that was shown since the object has moved is the host's business.
    auto& thing = add(new CqLegendCell, place);
    thing.registerEventResponder(CqEventResponderType::MouseDragging, [&](CqEvent event) {
        // Moves the thing before showing its hint. Points with an x of 218, 219 and 220 leave
        // remainders of 1, 2 and 3 and put it at 51, 52 and 53. The hint belongs to the new place,
        // so this move must not take it away, whereas the one to elsewhere does.
        thing.setRect({place.x + event.getMousePoint().x % 7, place.y, place.width, place.height});
        CqHintInfo hint(true);
        hint.addRow("x", "163");
        thing.showHint(event.getMousePoint(), &event, &hint);
        return true;
    });
    CqDesktop::movePointer(middle.x, middle.y);
    CqDesktop::press();
    // The button is still down, so these moves arrive as dragging.
    point(middle.x + 20, middle.y);
    EXPECT_TRUE(cqGlobalHint.getLastShowingControl());
    thing.setRect(elsewhere);
    settle();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
    CqDesktop::release();
}

// The plot has no room, and shows nothing.
TEST_F(HoveringHost, readsNoTooltipsInVeryLowCharts)
{
    add(chart, place);
    chart->getTitle()->setText("Sales");
    settle();
    chart->setRect({place.x, place.y, place.width, 20});
    settle();
    // Goes down the whole chart, which lies between 50 and 70, in steps of two.
    for (int y = 50; y < 70; y += 2) {
        point(middle.x, y);
        EXPECT_FALSE(cqGlobalHint.getLastShowingControl()) << y;
    }
}

// A kind of its own with a line under the pointer lays out in the move that shows its tooltip.
TEST_F(HoveringHost, movesItsOwnThingsBesideTheirTooltips)
{
    struct Crosshair : CqChart, CqHintDelegate
    {
        Crosshair() : CqChart(nullptr), CqHintDelegate(this) {}
        void _customLayout(CqRect) override {}
        bool customMouseMove(CqEvent event, bool&) override
        {
            CqHintInfo hint(true);
            hint.addRow("x", std::to_string(event.getMousePoint().x));
            setHintVisible(event.getMousePoint(), &event, &hint);
            // Asks for a layout right after the hint was set. The hint has to outlive this one,
            // while a layout that is asked for outside a move takes it away.
            setRequireToVerifyLayout(true);
            return true;
        }
    };
    auto& crosshair = add(new Crosshair, place);
    settle();
    point(middle.x, middle.y);
    EXPECT_TRUE(cqGlobalHint.isShownWithin(&crosshair));
    crosshair.setRequireToVerifyLayout(true); // by now, it may say something else there
    settle();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
    crosshair.setRequireToVerifyLayout(true);
    CqDesktop::movePointer(middle.x + 1, middle.y); // too early for what it will say
    CqDesktop::run();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
    point(middle.x, middle.y);
    EXPECT_TRUE(cqGlobalHint.isShownWithin(&crosshair));
}

TEST_F(HoveringHost, hidesChartsBehindOthers)
{
    add(chart, place);
    auto* const front = new CqBarChart;
    ShownChart::load(*front, provider);
    // The panel begins at x 180 and the chart in front fills it from y 50 to 250, so the two
    // charts overlap from 180 to 350. The middle at (200, 150) lies in that part.
    auto& panel = add(new CqPanel, {180, 0, 220, 300});
    panel.addChild(front);
    front->setRect({0, 50, 220, 200});
    std::string heard;
    for (CqObject* node :
         {static_cast<CqObject*>(chart), static_cast<CqObject*>(&add(new CqRectangle, place))})
        for (const auto type : {CqEventResponderType::MouseDown, CqEventResponderType::MouseEnter,
                                CqEventResponderType::MouseWheel, CqEventResponderType::MouseDoubleClick})
            node->registerEventResponder(type, [&heard, node, this](CqEvent) {
                heard += node == chart ? 'c' : 'r';
                return true;
            });
    // The rectangle was added after the panel and would otherwise lie above it.
    diagram->bringChildToFront(&panel);
    for (const bool isOpaque : {false, true}) {
        front->setBackgroundColor({255, 255, 255, isOpaque ? 1.0 : 0.5});
        settle();
        heard.clear();
        point(middle.x, middle.y);
        CqDesktop::turnWheel(-120);
        CqDesktop::click();
        // Enter, wheel and press are heard in turn, first by the rectangle and then by the chart
        // behind it. An opaque chart in front takes them from the chart only; the rectangle is
        // covered just as much and hears them still.
        EXPECT_EQ(heard, isOpaque ? "rrr" : "rcrcrc");
        EXPECT_EQ(isLit(), !isOpaque);
        // Leaves, so that the next round hears an enter again.
        point(2, 2);
    }
    point(150, 150); // beside the one in front
    EXPECT_TRUE(isLit());
}

// The buttons of its toolbox lie behind that one, too, and keep nothing from it there.
TEST_F(HoveringHost, leavesAChartForOneInFrontOfItsToolbox)
{
    add(chart, place);
    auto& front = add(new CqBarChart, {250, 0, 150, 300});
    front.setBackgroundColor({255, 255, 255});
    settle();
    const int y = place.y + 15;
    // Left of the front chart, which begins at 250, and 15 below the top edge.
    point(240, y);
    ASSERT_TRUE(isLit());
    // A single move into the shared part, from 250 to 350, must be enough to put out the bars and
    // the tooltip.
    CqDesktop::movePointer(320, y);
    CqDesktop::run();
    EXPECT_FALSE(isLit());
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
}

// Like all other settings.
TEST_F(HoveringHost, hidesAChartWithoutRepaintingThePage)
{
    add(chart, place);
    settle();
    // Compares the window with a fresh painting of the page; small differences up to 16 are
    // tolerated.
    const auto isThere = [&] { return host.differenceToPaintingAnew(*diagram) > 16; };
    ASSERT_FALSE(isThere());
    // The host only hides the chart and asks for no repainting. The click falls on the empty page
    // at (2, 2), so the chart itself takes no part in it.
    diagram->registerEventHandler(CqEventType::MouseDown, [&] { chart->setVisible(false); });
    CqDesktop::movePointer(2, 2);
    CqDesktop::click();
    CqDesktop::run(100);
    EXPECT_FALSE(isThere());
}
