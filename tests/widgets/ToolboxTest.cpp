/*
 * Drives the toolbox, a row of buttons that can open menus, from plain layout up to pointer moves
 * in a window. ToolboxTest fills a bare toolbox with entries and sends it events through a root
 * object. ChartToolboxTest lets a Provider supply the entries and menus and presses points in a
 * diagram, while ToolboxInWindow and ToolboxOfChart work with a desktop pointer. Actions and
 * callbacks write to a log, and the tests compare that text to see what ran and in which order.
 * takeLog also empties it, so a later check sees just what came since.
 */
#include "chart/CqChart.h"
#include "chart/CqChartDataProvider.h"
#include "chart/CqChartDataUser.h"
#include "foundation/showValues.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqKeyCode.h"
#include "host/ShowingControl.h"
#include "render/PixelCanvas.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqLabel.h"
#include "widgets/CqMenu.h"
#include "widgets/CqMenuItem.h"
#include "widgets/CqToolboxItem.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <memory>
#include <sstream>

namespace
{

/// Entries that show an icon's room.
CqChartToolboxMenuContextAction* newEntry(std::function<void()> action = {})
{
    auto* const entry = new CqChartToolboxMenuContextAction;
    entry->setShowIcon(true);
    entry->setAction(std::move(action));
    return entry;
}

/// The places of the buttons that show; a highlighted one has a star.
std::string buttonsOf(const CqToolbox& toolbox)
{
    // The places count from the toolbox's left edge, and an empty text means that no button shows.
    std::string buttons;
    for (CqToolboxItem* item : toolbox.getItems())
        if (item->getVisible())
            buttons += (buttons.empty() ? "" : " ") + std::to_string(item->getRect().x)
                + (item->getIsSelecting() ? "*" : "");
    return buttons;
}

CqEvent eventAt(CqEventType type, CqPoint point)
{
    CqEvent event;
    event.type = type;
    event.setMousePoint(point);
    return event;
}

/// Counts what reaches it.
class Counter : public CqObject
{
public:
    // The raised count is at least 1, so it converts to true from the first call on.
    bool customMouseDown(CqEvent, bool&) override { return ++downs; }
    bool customMouseUp(CqEvent, bool&) override { return ++ups; }
    int downs = 0;
    int ups = 0;
};

/// A toolbox over a counter, with three buttons of 26 pixels that end at 200.
class ToolboxTest : public testing::Test
{
protected:
    ToolboxTest()
    {
        root.setRect({0, 0, 200, 200});
        root.addChild(behind);
        // Added after the counter, so the toolbox lies in front and is offered events first.
        root.addChild(toolbox);
        behind->setRect({0, 0, 200, 200});
        toolbox->setRect({0, 0, 200, 25});
        prepare(3);
    }
    // Replaces the entries and builds the buttons anew. It may run from within an action of the
    // entries that it replaces.
    void prepare(int count)
    {
        entries = std::make_unique<CqChartToolboxMenuContext>();
        for (int i = 0; i < count; ++i)
            entries->addAction(newEntry([this, i] {
                log += std::to_string(i);
                // Comes last because it may call prepare, which throws away the entries, this one
                // included. Nothing after it reads the captures.
                if (onAction)
                    onAction();
            }));
        toolbox->prepareToolbox(entries->getActions());
        root.layout();
    }
    void down(int x) { root.mouseDown(eventAt(CqEventType::MouseDown, {x, 10})); }
    void up(int x) { root.mouseUp(eventAt(CqEventType::MouseUp, {x, 10})); }
    void move(int x) { root.mouseMove(eventAt(CqEventType::MouseMove, {x, 10})); }

    CqObject root;
    Counter* behind = new Counter;
    CqToolbox* toolbox = new CqToolbox;
    std::unique_ptr<CqChartToolboxMenuContext> entries;
    std::function<void()> onAction;
    std::string log;
};

} // namespace

TEST_F(ToolboxTest, linesItsButtonsUpFromTheRight)
{
    // Each button is 26 wide and the last one ends at 200: 200 - 26 = 174, then 148 and 122.
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");
    toolbox->setRect({0, 0, 60, 25});
    root.layout();
    // In a width of 60 the last two buttons start at 34 and 8. The first would start at -18, so it
    // is hidden.
    EXPECT_EQ(buttonsOf(*toolbox), "8 34");
    // One pixel more than the toolbox has. The last button is placed first, and when it finds no
    // room, the ones to its left do not show either.
    toolbox->getItems()[2]->setIconWidth(61);
    // Raised by hand so that the next layout counts the changed icon width.
    toolbox->setRequireToVerifyLayout(true);
    root.layout();
    EXPECT_EQ(buttonsOf(*toolbox), "");

    CqChartToolboxMenuContextAction entry;
    entry.setShowLabel(true);
    entry.setLabel("8");
    toolbox->setFontColor({1, 2, 3});
    // A null entry still gets an item, of width 0, so the items keep the same indices as the
    // entries. No layout has run yet, which is why both stand at x 0.
    toolbox->prepareToolbox({&entry, nullptr});
    EXPECT_EQ(show(toolbox->getItems()[0]->getRect()), "0 0 17 25");
    EXPECT_EQ(show(toolbox->getItems()[1]->getRect()), "0 0 0 25");
    EXPECT_EQ(toolbox->getItems()[0]->getLabel()->getTextProperty().color, CqColor(1, 2, 3));
}

TEST_F(ToolboxTest, followsThePointerAndRunsWhatIsPressed)
{
    move(130);
    EXPECT_EQ(buttonsOf(*toolbox), "122* 148 174");
    toolbox->setPinToolbox(true);
    move(50);
    // 50 is left of all buttons. While the toolbox is pinned, leaving them keeps the highlight,
    // but reaching another button moves it.
    EXPECT_EQ(buttonsOf(*toolbox), "122* 148 174");
    move(150);
    EXPECT_EQ(buttonsOf(*toolbox), "122 148* 174");
    toolbox->setPinToolbox(false);
    move(50);
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");

    onAction = [this] { prepare(1); }; // while the button still handles the press
    down(150);
    EXPECT_EQ(log, "1");
    // A press that runs an action hides the toolbox, here even though the action has replaced its
    // buttons in the meantime.
    EXPECT_FALSE(toolbox->getVisible());
    EXPECT_EQ(toolbox->getItems().size(), 1);
}

TEST_F(ToolboxTest, comesBackFromATextWithItsButtons)
{
    const std::string text = toolbox->obtainJsonString();
    // Seven buttons and a pin are there to be undone: reading the text must leave three children,
    // not ten, and no pin.
    prepare(7);
    toolbox->setPinToolbox(true);
    CqJsonObjectFactory factory;
    EXPECT_TRUE(toolbox->loadJsonString(text, &factory));
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");
    EXPECT_EQ(toolbox->getChildrenCount(), 3);
    EXPECT_FALSE(toolbox->getPinToolbox());
    // Shows that the buttons made from the text answer the pointer like the former ones.
    move(150);
    EXPECT_EQ(buttonsOf(*toolbox), "122 148* 174");
}

TEST_F(ToolboxTest, keepsFromOthersOnlyWhatHitsAButton)
{
    down(150);
    EXPECT_EQ(behind->downs, 0);
    // The press on a button has hidden the toolbox, and a hidden one would not take the release.
    toolbox->setVisible(true);
    up(150);
    // 50 lies within the toolbox but on none of its buttons, so the press goes through to the
    // counter.
    down(50);
    EXPECT_EQ(behind->downs, 1);
    up(150);
    EXPECT_EQ(behind->ups, 1);
}

namespace
{

/// Has a toolbox of three buttons: one with an action, and two with menus.
class Provider : public CqChartDataProvider
{
public:
    Provider()
    {
        for (CqChartDataPath& path : paths) {
            auto* const entry = newEntry();
            // The entry carries the address of its own path. The provider gets this pointer back
            // with a question about a menu and finds the index as path - paths.
            entry->setDataPath(&path);
            toolbox.addAction(entry);
        }
        toolbox.getActions()[0]->setAction([this] { log += "direct; "; });
        // Menu 1 gets one row and menu 2 gets two, so the height of an open menu tells which it
        // is. Menu 0 stays empty because the first button has an action instead.
        for (const int menu : {1, 2})
            for (int row = 0; row < menu; ++row)
                menus[menu].addAction(
                    newEntry([this, menu] { log += "row of " + std::to_string(menu) + "; "; }));
    }
    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 0; }
    // Hands out whatever shown points to, so a test can exchange the entries without changing the
    // provider.
    CqChartToolboxMenuContext* obtainDataToolboxContext(CqChartDataUser*, CqChartDataPath*) override
    {
        return shown;
    }
    bool obtainDataShouldShowToolbox(CqChartDataUser*, CqChartDataPath*) override { return offersToolbox; }
    bool obtainDataShouldDropDownMenu(CqChartDataUser*, CqChartDataPath*) override
    {
        if (onQuestion)
            onQuestion();
        return true;
    }
    CqChartToolboxMenuContext* obtainDataDropDownMenuContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        // May delete the toolbox that is asking, but not this provider, whose log and menus are
        // used right after it.
        if (onQuestion)
            onQuestion();
        log += "asked for " + std::to_string(path - paths) + "; ";
        return &menus[path - paths];
    }

    CqChartDataPath paths[3];
    CqChartToolboxMenuContext toolbox;
    CqChartToolboxMenuContext menus[3];
    CqChartToolboxMenuContext* shown = &toolbox;
    bool offersToolbox = true;
    std::string log;
    /// Runs before it says anything about a menu.
    std::function<void()> onQuestion;
};

class User : public CqChartDataUser
{
public:
    User() : CqChartDataUser(nullptr) {}
    void resetData() override {}
    void customPrepareData(CqChartDataProvider*) override {}
    void customReloadData() override {}
};

/// The toolbox lies at (100, 50) in a diagram that a window shows. Its buttons start at 122,
/// 148 and 174.
class ChartToolboxTest : public testing::Test
{
protected:
    ChartToolboxTest()
    {
        diagram->setRect({0, 0, 800, 800});
        context->addDiagram(diagram);
        context->addControl(control.get());
        context->setActiveDiagram(control.get(), diagram);
        diagram->registerGlobalContextMenuEventDiagram();
        user.setDataProvider(&provider);
        diagram->addChild(toolbox);
        toolbox->setRect({100, 50, 200, 25});
        toolbox->setDataUser(&user);
        toolbox->setAfterCloseMenuEvent(
            [this](CqPoint point) { provider.log += "closed at " + show(point) + "; "; });
        toolbox->prepare();
        diagram->layout();
    }
    // The window goes first, then the context with its diagram. The provider and the user are
    // members and are destroyed after this body, so whatever the toolbox does with them during the
    // teardown still finds them.
    ~ChartToolboxTest() override
    {
        control.reset();
        context.reset();
        CqHostWindow::reset();
    }

    void press(CqPoint point) { diagram->mouseDown(control->eventAt(CqEventType::MouseDown, point)); }
    void move(CqPoint point) { diagram->mouseMove(control->eventAt(CqEventType::MouseMove, point)); }
    // A point inside the button: the first starts at 100 + 122 = 222, so 230 is 8 pixels into it,
    // and each further one is 26 to the right.
    CqPoint button(int index) { return {230 + 26 * index, 60}; }
    // A closed menu may still exist, so it counts as open only when it is visible and has a
    // parent.
    bool isOpen() { return toolbox->getMenu()->getVisible() && toolbox->getMenu()->getParent(); }
    std::string takeLog() { return std::exchange(provider.log, {}); }

    Provider provider;
    User user;
    std::unique_ptr<CqContext> context = std::make_unique<CqContext>();
    std::unique_ptr<ShowingControl> control = std::make_unique<ShowingControl>(800, 800);
    CqDiagram* diagram = new CqDiagram;
    CqChartToolbox* toolbox = new CqChartToolbox;
};

} // namespace

TEST_F(ChartToolboxTest, opensMenusUnderItsButtons)
{
    press(button(1));
    EXPECT_EQ(takeLog(), "asked for 1; ");
    // The button starts at 100 + 148 = 248 and the menu one pixel further right. It begins at 50 +
    // 25 = 75, the toolbox's lower edge, and is 25 high for its single row.
    EXPECT_EQ(show(toolbox->getMenu()->getRect()), "249 75 140 25");
    EXPECT_TRUE(toolbox->getPinToolbox());
    move(button(1)); // the same menu
    EXPECT_EQ(takeLog(), "");
    move(button(2));
    // While a menu is open, moving to another button that has one is enough to change menus. No
    // press is needed.
    EXPECT_EQ(takeLog(), "asked for 2; ");
    EXPECT_EQ(show(toolbox->getMenu()->getRect()), "275 75 140 50");
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174*");

    press({300, 90});
    // The point is reported from the toolbox's corner: 300 - 100 and 90 - 50. The close event
    // comes before the row's action, so the menu is already being put away when the action runs.
    EXPECT_EQ(takeLog(), "closed at 200 40; row of 2; ");
    EXPECT_FALSE(toolbox->getPinToolbox());
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");
    EXPECT_FALSE(isOpen());
}

TEST_F(ChartToolboxTest, closesItsMenuForGood)
{
    CqEvent escape = control->eventAt(CqEventType::KeyDown, button(1));
    escape.keyCode = static_cast<int>(CqKeyCode::Escape);
    // Ways to close the menu, each with the log that it leaves. A press on one of the toolbox's
    // buttons and a read close it without a close event. The other ways report a point less the
    // toolbox's corner, such as 10 - 100 = -90 and 10 - 50 = -40.
    const struct
    {
        const char* name;
        std::function<void()> close;
        const char* log;
    } cases[] = {
        {"a press on its button", [&] { press(button(1)); }, ""},
        {"a press on a button with an action", [&] { press(button(0)); }, "direct; "},
        {"a press elsewhere",
         [&] {
             press({10, 10});
         },
         "closed at -90 -40; "},
        {"Escape over a button", [&] { diagram->keyDown(escape); }, "closed at 156 10; "},
        {"the end of all actions", [&] { diagram->endGlobalEventDiagramActions(); },
         "closed at -1000100 -1000050; "},
        {"a read",
         [&] {
             CqJsonObjectFactory factory;
             toolbox->loadJsonString(CqChartToolbox().obtainJsonString(), &factory);
             toolbox->prepare();
             diagram->layout();
         },
         ""},
    };
    for (const auto& c : cases) {
        // Relies on the case before having closed the menu, since a press on the button of an open
        // menu closes it.
        press(button(1));
        EXPECT_TRUE(isOpen()) << c.name;
        // Drops the "asked for 1; " of the opening, so that the next check sees just what closing
        // writes.
        takeLog();
        c.close();
        EXPECT_EQ(takeLog(), c.log) << c.name;
        EXPECT_FALSE(isOpen()) << c.name;
        EXPECT_FALSE(toolbox->getPinToolbox()) << c.name;
    }

    // A row's action deletes the toolbox, whose menu is still handling the click.
    provider.menus[1].getActions()[0]->setAction([&] { delete toolbox; });
    press(button(1));
    press({300, 90});
    // Lands where the menu was, to show that nothing of it is left to answer. There is no check
    // because passing means getting through the clicks. The fixture's pointer is stale by now, so
    // nothing below may use it.
    press({300, 90});
}

TEST_F(ChartToolboxTest, showsInWindowsOnly)
{
    // Gives the buttons a fill of their own, so one pixel inside the first button shows whether
    // the toolbox was painted.
    toolbox->setItemOriginalBackgroundColor({255, 0, 0, 1.0});
    const struct
    {
        CqPaintDestination destination;
        const char* pixel;
    } cases[] = {{CqPaintDestination::Window, "ff0000"},
                 {CqPaintDestination::Png, "."},
                 {CqPaintDestination::Svg, "."},
                 {CqPaintDestination::Printer, "."}};
    for (const auto& c : cases) {
        PixelCanvas canvas(300, 100);
        canvas.config()->destination = c.destination;
        toolbox->paint(canvas.config(), {0, 0, 200, 25});
        EXPECT_EQ(canvas.at(button(0).x, button(0).y), c.pixel) << static_cast<int>(c.destination);
    }
}

TEST_F(ChartToolboxTest, isNotPinnedWithoutAMenu)
{
    // Without the registration the menu cannot open. A pin set anyway would have no menu whose
    // closing could take it back.
    diagram->unregisterGlobalContextMenuEventDiagram();
    press(button(1));
    EXPECT_FALSE(toolbox->getPinToolbox());
}

// The host is asked whether there is a menu, and which.
TEST(ChartToolbox, survivesWhatAHostDeletesWhenItIsAsked)
{
    // A fixture that the test makes itself. All of the setup is in the constructor, so no test
    // runner is needed, and TestBody is overridden because it is pure in the base.
    struct Scene : ChartToolboxTest
    {
        void TestBody() override {}
        bool opensAMenu(int question, const std::function<void(Scene&)>& react)
        {
            // Tells after the press whether the toolbox still exists, since its pointer alone
            // cannot.
            const CqAlive<CqChartToolbox> alive = toolbox;
            // The count lives in the lambda and lasts across calls, so react runs exactly once, at
            // the question with the given number.
            provider.onQuestion = [&, count = 0]() mutable {
                if (++count == question)
                    react(*this);
            };
            press(button(1));
            // The order matters: the toolbox is touched only if it is still alive.
            return alive && (toolbox->getPinToolbox() || isOpen());
        }
        void deleteToolbox() { delete toolbox; }
        void rebuildToolbox() { toolbox->prepare(); }
        void closeWindow() { control.reset(); }
    };
    // The reactions destroy parts of the scene, so each of the six pairs gets a new one.
    for (const auto react : {&Scene::deleteToolbox, &Scene::rebuildToolbox, &Scene::closeWindow})
        for (const int question : {1, 2})
            EXPECT_FALSE(Scene().opensAMenu(question, react)) << question;
}

namespace
{

/// The same toolbox in a window that paints.
class ToolboxInWindow : public LiveDiagramTest
{
protected:
    ToolboxInWindow()
    {
        diagram->registerGlobalContextMenuEventDiagram();
        user.setDataProvider(&provider);
        toolbox.setDataUser(&user);
        toolbox.prepare();
        // Gives the menu a colour that the tests can tell from the white page.
        toolbox.getMenu()->setItemOriginalBackgroundColor({1, 2, 3});
        settle();
    }

    Provider provider;
    User user;
    CqChartToolbox& toolbox = add(new CqChartToolbox, {100, 50, 200, 25});
};

} // namespace

TEST_F(ToolboxInWindow, leavesNothingOfAMenuThatClosesForAButtonWithoutOne)
{
    CqDesktop::movePointer(256, 60);
    CqDesktop::click();
    CqDesktop::run();
    // The point lies in the menu's only row, which covers 249 to 388 across and 75 to 99 down.
    EXPECT_EQ(host.pixelAt(330, 90), "010203");
    CqDesktop::movePointer(230, 60);
    CqDesktop::run();
    // White again: the first button has no menu, so the open one closes, and the area under it
    // must be repainted.
    EXPECT_EQ(host.pixelAt(330, 90), "ffffff");
}

// Or the second click would choose an entry.
TEST_F(ToolboxInWindow, leavesItsButtonFreeOfTheMenu)
{
    // The third button covers 274 to 299. Below it a menu would start at 275, but 275 + 140 passes
    // the window's 400, so it moves left to 260. With the toolbox at 250 there is no room below in
    // a height of 300, so the menu stands above it, at 250 - 50 = 200. In the lowest window, above
    // would mean -10, so the menu goes beside the button and ends at 134 + 140 = 274, the button's
    // left edge.
    const struct
    {
        int y;
        int windowHeight;
        double zoomRatio;
        CqPoint origin;
        const char* menu;
    } cases[] = {
        {50, 300, 1.0, {}, "260 75 140 50"},
        {250, 300, 1.0, {}, "260 200 140 50"},
        {250, 300, 2.0, {-200, -150}, "252 200 140 50"},
        {250, 300, 0.5, {}, "275 275 140 50"}, // there is room beside the page
        {40, 120, 1.0, {}, "134 53 140 50"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.menu);
        CqDesktop::resizeWindow(host.window, 400, c.windowHeight);
        view->setZoomRatio(c.zoomRatio, false);
        view->setDiagramOrigin(c.origin);
        toolbox.setRect({100, c.y, 200, 25});
        settle();
        // The pointer needs window coordinates, which depend on zoom and origin, while 287 is a
        // place in the diagram.
        const CqControlPoint button = view->diagramSpaceToControlSpace(CqPoint(287, c.y + 10));
        CqDesktop::movePointer(button.x, button.y);
        CqDesktop::click();
        EXPECT_TRUE(toolbox.getPinToolbox());
        EXPECT_EQ(show(toolbox.getMenu()->getRect()), c.menu);
        CqDesktop::click();
        EXPECT_FALSE(toolbox.getPinToolbox());
        // Asked once for two clicks: the second one closed the menu and chose no row.
        EXPECT_EQ(std::exchange(provider.log, {}), "asked for 2; ");
    }
}

namespace
{

class BareChart : public CqChart, public CqChartDataUser
{
public:
    // CqChart is the first base, so the data user whose address it receives is not constructed yet
    // at that moment. The address may be stored there but not used.
    BareChart() : CqChart(this), CqChartDataUser(this) {}
    void _customLayout(CqRect) override {}
    void resetData() override {}
    void customPrepareData(CqChartDataProvider*) override {}
    void customReloadData() override {}
};

/// That of a chart at the corner of its page.
class ToolboxOfChart : public LiveDiagramTest
{
protected:
    ToolboxOfChart()
    {
        diagram->registerGlobalContextMenuEventDiagram();
        chart.setDataProvider(provider.get());
        settle();
    }
    void point(int x, int y)
    {
        for (const int distance : {2, 1, 0}) // comes there and moves
            CqDesktop::movePointer(x - distance, y);
        settle();
    }
    // The chart's right edge is at 300, like that of the toolbox in the fixtures above, so the
    // same x values hit the buttons.
    void pointAtButton(int index) { point(230 + 26 * index, 15); }
    void click()
    {
        CqDesktop::click();
        settle();
    }
    bool isMenuOpen() { return chart.getToolbox()->getMenu()->getParent(); }
    std::string takeLog() { return std::exchange(provider->log, {}); }

    /// The former one goes, with all that it has handed out.
    void changeProvider()
    {
        auto next = std::make_unique<Provider>();
        // The chart gets the new provider before the former one is destroyed in the next
        // statement. The other way round it would hold a dangling pointer in between. An action of
        // the former provider may call this, but must do nothing afterwards.
        chart.setDataProvider(next.get());
        provider = std::move(next);
    }

    std::unique_ptr<Provider> provider = std::make_unique<Provider>();
    BareChart& chart = add(new BareChart, {0, 0, 300, 200});
};

} // namespace

TEST_F(ToolboxOfChart, hasNothingOfAFormerProvider)
{
    pointAtButton(0);
    changeProvider();
    click();
    // The former button no longer answers, and the new provider's entries are not there before the
    // data are loaded again.
    EXPECT_EQ(takeLog(), "");
    pointAtButton(0);
    changeProvider();
    chart.reloadData();
    settle();
    click(); // the new one's button has come under the pointer
    EXPECT_EQ(takeLog(), "direct; ");

    pointAtButton(1);
    click();
    EXPECT_TRUE(isMenuOpen());
    changeProvider();
    settle();
    EXPECT_FALSE(isMenuOpen());
    EXPECT_TRUE(chart.getToolbox()->getMenu()->getItems().empty());
}

TEST_F(ToolboxOfChart, letsAClickChangeTheProvider)
{
    provider->toolbox.getActions()[0]->setAction([this] { changeProvider(); });
    pointAtButton(0);
    click();
    // The click has already exchanged the provider, so this sets the action on the second one.
    // Choosing the row then brings in a third, whose log starts empty.
    provider->menus[1].getActions()[0]->setAction([this] { changeProvider(); });
    pointAtButton(1);
    click();
    point(260, 40);
    click();
    EXPECT_FALSE(isMenuOpen());
    EXPECT_EQ(takeLog(), "");
    pointAtButton(0);
    click();
    EXPECT_EQ(takeLog(), "direct; ");
}

// Right clicks are for the menus of the chart.
TEST_F(ToolboxOfChart, answersOnlyTheLeftButton)
{
    for (const int button : {VK_RBUTTON, VK_MBUTTON}) {
        for (const int index : {0, 1}) {
            pointAtButton(index);
            CqDesktop::click(button);
            EXPECT_EQ(takeLog(), "") << button;
        }
        // The pointer still rests on the button with index 1, where the loop has ended, so a left
        // click opens its menu.
        click();
        EXPECT_TRUE(isMenuOpen());
        CqDesktop::click(button);
        EXPECT_FALSE(isMenuOpen() || chart.getToolbox()->getPinToolbox()) << button;
        // Removes the "asked for 1; " of the left click before the next mouse button is tried.
        takeLog();
    }
}

TEST_F(ToolboxOfChart, actsOnTheDataThatShow)
{
    CqChartToolboxMenuContext others;
    others.addAction(newEntry([this] { provider->log += "other; "; }));
    // Exchanges the entries under the same provider, as when a chart gets other data.
    const auto reload = [&] {
        provider->shown = &others;
        chart.reloadData();
    };
    pointAtButton(2);
    reload();
    settle();
    EXPECT_EQ(buttonsOf(*chart.getToolbox()), "270*") << "the pointer rests on it";
    click();
    EXPECT_EQ(takeLog(), "other; ");

    provider->shown = &provider->toolbox;
    chart.reloadData();
    pointAtButton(1);
    click();
    reload();
    settle();
    EXPECT_TRUE(isMenuOpen()) << "it stays until the user closes it";
    click();
    // From here on the provider offers no toolbox, so the pointer's next move over the chart hides
    // it.
    provider->offersToolbox = false;
    point(100, 100);
    EXPECT_FALSE(chart.getToolbox()->getVisible()) << "there is nothing to do with these data";

    // Filled and shown by hand instead of by the chart. Such a toolbox stays, although the
    // provider still offers none.
    chart.getToolbox()->prepareToolbox(others.getActions());
    chart.getToolbox()->setVisible(true);
    reload();
    point(101, 100);
    EXPECT_TRUE(chart.getToolbox()->getVisible()) << "the host has made it";
}

// As where a copy is pasted.
TEST_F(ToolboxOfChart, hidesThatOfAChartBehind)
{
    for (const int distance : {0, 10}) {
        // Declared before the copy and used by it, so the copy is deleted at the end of each
        // round, before this goes out of scope.
        Provider ofCopy;
        auto& copy = add(new BareChart, {distance, distance, 300, 200});
        copy.setDataProvider(&ofCopy);
        settle();
        point(150, 100);
        EXPECT_TRUE(chart.getToolbox()->getVisible() && copy.getToolbox()->getVisible());
        pointAtButton(0);
        // A point on the first button of the copy at either distance: that button covers 222 to
        // 247 or, moved by 10, 232 to 257.
        point(240, 20);
        EXPECT_FALSE(chart.getToolbox()->getVisible()) << distance;
        click();
        EXPECT_EQ(ofCopy.log, "direct; ") << distance;
        EXPECT_EQ(takeLog(), "") << distance;
        delete &copy;
    }
}

TEST_F(ToolboxOfChart, staysForNoButtonThatHasNothingJustNow)
{
    // An empty action leaves the button with nothing to run. A click on it must not pin the
    // toolbox, or it would still show after the pointer has left the chart.
    provider->toolbox.getActions()[0]->setAction({});
    pointAtButton(0);
    click();
    point(350, 250);
    EXPECT_FALSE(chart.getToolbox()->getVisible());

    pointAtButton(1);
    click();
    pointAtButton(0); // on the way to the next menu
    pointAtButton(2);
    // Two rows show that the menu of the third button is open, although the way there led over a
    // button without a menu.
    EXPECT_EQ(chart.getToolbox()->getMenu()->getItems().size(), 2u);
    point(350, 250);
    EXPECT_TRUE(chart.getToolbox()->getVisible());
}

TEST_F(ToolboxOfChart, goesWithItsMenuWhenTheHostEndsAllActions)
{
    pointAtButton(1);
    click();
    diagram->endGlobalEventDiagramActions();
    EXPECT_FALSE(chart.getToolbox()->getVisible());
}

// An editor that compares texts would ask whether to save them.
TEST_F(ToolboxOfChart, leavesNothingInTexts)
{
    // Taken before the pointer touches the chart. Hovering, pinning and opening a menu must all
    // leave the text as it was.
    const std::string text = chart.obtainJsonString();
    for (const bool goesAstray : {false, true}) {
        pointAtButton(1);
        click();
        if (goesAstray)
            point(350, 250);
        point(260, 40);
        click();
        EXPECT_EQ(takeLog(), "asked for 1; row of 1; ");
        point(350, 250);
        // Compared within EXPECT_TRUE, so that a failure does not print both long texts.
        EXPECT_TRUE(chart.obtainJsonString() == text) << goesAstray;
    }
}
