/*
 * Drives menus with made-up events and compares rows, places, pixels and logs with expected texts.
 * The first tests build entries from short words, let prepareMenu turn their indents into nested
 * sub menus, and send events to a scene's root or call the menu directly. The later ones open the
 * menu through the diagram's CqGlobalContextMenuEventDiagram in simulated windows and read one
 * log, in which rows, page and closing write in the order they happen. Entries belong to their
 * contexts and have to outlive the clicks on their rows. Several tests delete the menu, the view
 * or the page in the middle of a call.
 */
#include "widgets/CqMenu.h"

#include "foundation/CqRounding.h"
#include "foundation/showValues.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqView.h"
#include "render/CqImage.h"
#include "render/CqImageResourceProvider.h"
#include "render/PixelCanvas.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqLabel.h"
#include "widgets/CqMenuItem.h"
#include "widgets/CqMenuItemClickDelegate.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <memory>
#include <sstream>
#include <utility>

namespace
{

using Actions = std::vector<CqChartToolboxMenuContextAction*>;

/// Entries from words of an indent and a label: "0view 1zoom".
std::unique_ptr<CqChartToolboxMenuContext> entries(const std::string& words)
{
    auto context = std::make_unique<CqChartToolboxMenuContext>();
    std::istringstream stream(words);
    for (std::string word; stream >> word;) {
        auto* const action = new CqChartToolboxMenuContextAction;
        // The indent is one digit, so levels go from 0 to 9, and the label begins at the second
        // character. An empty string gives a context without entries.
        action->setIndent(word[0] - '0');
        action->setShowLabel(true);
        action->setLabel(word.substr(1));
        context->addAction(action);
    }
    return context;
}

/// The labels of the rows, each with those of its sub menu behind it.
std::string rowsOf(const CqMenu& menu)
{
    std::string rows;
    for (CqMenuItem* item : menu.getItems()) {
        rows += (rows.empty() ? "" : " ") + item->getLabel()->getText();
        if (const CqMenu* const subMenu = item->getSubMenu())
            rows += "(" + rowsOf(*subMenu) + ")";
    }
    return rows;
}

CqEvent eventAt(CqEventType type, CqPoint point)
{
    CqEvent event;
    event.type = type;
    event.setMousePoint(point);
    return event;
}

/// A menu that stands in a scene at (101, 100).
class Scene
{
public:
    explicit Scene(const std::string& words) : m_entries(entries(words))
    {
        root.setRect({0, 0, 1000, 1000});
        root.addChild(menu);
        menu->setRootMenu(menu);
        // prepareMenu takes the list by reference and removes what it has used, so it gets a copy
        // and the context keeps its entries.
        Actions actions = m_entries->getActions();
        menu->prepareMenu(actions);
        // The point (100, 100) gives (101, 100): the menu starts one to the right of it.
        menu->setShowAt({100, 100}, false, nullptr, false);
    }

    CqMenuItem* item(std::size_t index) { return menu->getItems().at(index); }
    CqChartToolboxMenuContextAction* action(std::size_t index) { return m_entries->getActions().at(index); }

    /// The middle of a row as the scene sees it.
    static CqPoint middleOf(CqMenuItem* item)
    {
        // Half of a row of 140 x 25 is (70, 12), so the first row has its middle at (171, 112).
        const CqRect rect = item->getBoundingRect();
        return item->translatePointToParent({rect.width / 2, rect.height / 2}, nullptr);
    }
    void point(CqMenuItem* item) { root.mouseMove(eventAt(CqEventType::MouseMove, middleOf(item))); }
    void press(CqMenuItem* item) { root.mouseDown(eventAt(CqEventType::MouseDown, middleOf(item))); }

    CqObject root;
    CqMenu* menu = new CqMenu;

private:
    std::unique_ptr<CqChartToolboxMenuContext> m_entries;
};

class ClickLog : public CqMenuItemClickDelegate
{
public:
    void menuItemClick(CqPoint point) override
    {
        log += show(point) + "; ";
        if (react)
            react();
    }
    std::string log;
    std::function<void()> react;
};

/// One image, a blue square.
class BlueProvider : public CqImageResourceProvider
{
public:
    BlueProvider()
    {
        PixelCanvas canvas(12, 12);
        cairo_set_source_rgb(canvas.context(), 0, 0, 1);
        cairo_paint(canvas.context());
        const auto append = [](void* png, const unsigned char* data, unsigned size) {
            static_cast<std::string*>(png)->append(reinterpret_cast<const char*>(data), size);
            return CAIRO_STATUS_SUCCESS;
        };
        cairo_surface_write_to_png_stream(canvas.surface(), append, &m_png);
    }
    std::uint64_t obtainResource(const std::string& name, const unsigned char** data) override
    {
        *data = reinterpret_cast<const unsigned char*>(m_png.data());
        // The pointer leads into m_png and holds as long as the provider lives. A size of 0 says
        // that there is no such image, although the pointer is set.
        return name == "blue" ? m_png.size() : 0;
    }

private:
    std::string m_png;
};

} // namespace

TEST(Menu, nestsItsRowsByTheirIndents)
{
    // The first entry sets the level. In 3a 3b 4c 2d it is 3, so 4c goes into a sub menu and 2d
    // ends the menu and stays in the list. In 0a 2b 1c 0d the sub menu is at level 2, and 1c fits
    // neither it nor level 0, so c and d are left.
    const struct
    {
        const char* entries;
        const char* rows;
        std::size_t left;
        const char* rect;
    } cases[] = {
        {"0a 1b 1c 0d", "a(b c) d", 0, "0 0 140 50"},
        {"0a 2b 1c 0d", "a(b)", 2, "0 0 140 25"},
        {"3a 3b 4c 2d", "a b(c)", 1, "0 0 140 50"},
        {"0a 1b 2c 1d 0e 1f", "a(b(c) d) e(f)", 0, "0 0 140 50"},
        {"", "", 0, "0 0 140 50"}, // as it was
    };
    // One menu goes through the cases in turn, so the last one, without entries, finds the size of
    // the case before it.
    CqMenu menu;
    for (const auto& c : cases) {
        const auto context = entries(c.entries);
        Actions actions = context->getActions();
        menu.prepareMenu(actions);
        EXPECT_EQ(rowsOf(menu), c.rows) << c.entries;
        EXPECT_EQ(actions.size(), c.left) << c.entries;
        EXPECT_EQ(show(menu.getRect()), c.rect) << c.entries;
        EXPECT_FALSE(menu.getVisible());
    }
    EXPECT_EQ(menu.getChildrenCount(), 0u);
}

TEST(Menu, givesAllRowsOfALevelTheSameColumns)
{
    const auto context = entries("0a 1b 0a_label_that_needs_more_than_the_least_width");
    context->getActions()[0]->setShowIcon(true);
    Actions actions = context->getActions();
    CqMenu menu;
    menu.prepareMenu(actions);

    const std::vector<CqMenuItem*> items = menu.getItems();
    // The second row keeps room for an icon and an arrow that it doesn't show, since the first row
    // has both. The sub menu counts by itself and has no icon column.
    EXPECT_TRUE(items[1]->getIncludeIcon() && !items[1]->getShowIcon());
    EXPECT_TRUE(items[1]->getIncludeSubMenuIcon() && !items[1]->getShowSubMenuIcon());
    EXPECT_FALSE(items[0]->getSubMenu()->getItems()[0]->getIncludeIcon());
    EXPECT_EQ(menu.getRect().width, cqCeilToInt(items[1]->obtainItemWidth()));
    EXPECT_EQ(show(items[1]->getRect()), "0 25 " + std::to_string(menu.getRect().width) + " 25");

    // The widest label has just the room that it needs.
    PixelCanvas canvas(400, 100);
    menu.setVisible(true);
    menu.paint(canvas.config(), {0, 0, 400, 100});
    const CqRect label = items[1]->getLabel()->getRect();
    EXPECT_EQ(label.x, 12 + 2 * 2 + 14);
    EXPECT_EQ(label.x + label.width, menu.getRect().width - 14 - (5 + 2 * 13));
}

TEST(Menu, opensAndClosesSubMenusUnderThePointer)
{
    Scene scene("0a 1b 2c 0d 1e");
    CqMenuItem* const a = scene.item(0);
    CqMenuItem* const b = a->getSubMenu()->getItems()[0];
    CqMenuItem* const c = b->getSubMenu()->getItems()[0];
    // A star marks a lit row and > an open sub menu, so "*a> b" means that a is lit with its sub
    // menu open, and b is not lit.
    const auto state = [&] {
        std::string text;
        for (CqMenuItem* item : {a, b, c, scene.item(1)})
            text += std::string(item->getIsSelecting() ? "*" : "") + item->getLabel()->getText()
                + (item->getSubMenu() && item->getSubMenu()->getVisible() ? "> " : " ");
        return text;
    };

    scene.point(a);
    EXPECT_EQ(state(), "*a> b c d ");
    EXPECT_EQ(show(a->getSubMenu()->getRect()), "140 0 140 25");
    scene.point(b); // lies outside of the first menu
    scene.point(c);
    EXPECT_EQ(state(), "*a> *b> *c d ");
    // A repaint of its place alone finds the last menu.
    const CqPoint middle = Scene::middleOf(c);
    PixelCanvas canvas(500, 200);
    scene.root.paint(canvas.config(), {middle.x, middle.y, 5, 5});
    EXPECT_NE(canvas.at(middle.x, middle.y), ".");
    scene.press(a); // does nothing: it has a sub menu
    EXPECT_TRUE(scene.menu->getVisible());
    scene.point(scene.item(1));
    EXPECT_EQ(state(), "a b c *d> ");
    scene.menu->hide();
    EXPECT_EQ(state(), "a b c d ");
    EXPECT_FALSE(scene.menu->ptInRect({150, 10}));
}

TEST(Menu, staysWithinWhatTheWindowShows)
{
    CqView view;
    // The view asks its host for the size, and the parameter named size carries the address of the
    // result.
    view.registerCallback(nullptr, [](std::uint64_t, CqMessage message, std::uint64_t size, std::uint64_t) {
        if (message == CqMessage::ControlSize)
            *reinterpret_cast<CqControlSize*>(size) = {800, 600};
    });
    // Without flip a menu that doesn't fit is pushed to the edge: 800 - 140 = 660 and 600 - 50 =
    // 550. With flip it opens on the other side of the point: 700 - 1 - 140 = 559 and 580 - 1 - 50
    // = 529. A scale of 2 leaves 400 x 300 to stand in, so x becomes 400 - 140 = 260.
    const struct
    {
        double scale;
        CqPoint point;
        bool flip;
        const char* rect;
        int subMenuX, nextX; ///< that of the sub menu's own sub menu
    } cases[] = {
        {1, {100, 100}, false, "101 100 140 50", 140, 140},
        {1, {100, 100}, true, "101 101 140 50", 140, 140},
        {1, {700, 580}, false, "660 550 140 50", -140, -140},
        {1, {700, 580}, true, "559 529 140 50", -140, -140},
        {2, {300, 100}, false, "260 100 140 50", -140, 140},
        {4, {100, 100}, true, "60 49 140 50", -60, 60}, // no room on either side
        {1, {-1, 0}, false, "0 0 140 50", 140, 140},
    };
    for (const auto& c : cases) {
        Scene scene("0a 1b 2c 0d");
        view.setScalingFactor(c.scale);
        scene.menu->setShowAt(c.point, false, &view, c.flip);
        EXPECT_EQ(show(scene.menu->getRect()), c.rect);
        CqMenuItem* item = scene.item(0);
        // A sub menu goes on in the direction of its parent while it fits. From 660 the first goes
        // left to 520 and the next left again to 380, although there is room at the right. At a
        // scale of 2 the first stands at 120, and further left would be -20, so the next turns
        // right to 260.
        for (const int x : {c.subMenuX, c.nextX}) {
            CqEvent move = eventAt(CqEventType::MouseMove, Scene::middleOf(item));
            move.control = &view;
            scene.root.mouseMove(move);
            EXPECT_EQ(show(item->getSubMenu()->getRect()), std::to_string(x) + " 0 140 25") << c.rect;
            item = item->getSubMenu()->getItems()[0];
        }
    }
}

TEST(Menu, opensWithinASmallWindow)
{
    CqView view;
    view.registerCallback(nullptr, [](std::uint64_t, CqMessage message, std::uint64_t size, std::uint64_t) {
        if (message == CqMessage::ControlSize)
            *reinterpret_cast<CqControlSize*>(size) = {200, 100};
    });
    Scene scene("0a 0b 0c 1d 1e 1f");
    scene.menu->setShowAt({10, 10}, false, &view, false);
    CqMenuItem* const last = scene.menu->getItems().back();
    CqEvent move = eventAt(CqEventType::MouseMove, Scene::middleOf(last));
    move.control = &view;
    scene.root.mouseMove(move);
    // The menu stands at (11, 10) and the sub menu at (200 - 140, 100 - 75) = (60, 25), which is
    // (49, 15) from the menu.
    EXPECT_EQ(show(last->getSubMenu()->getRect()), "49 15 140 75"); // up to the corner of the window

    Scene longer("0a 0b 0c 0d 0e");
    longer.menu->setShowAt({10, 90}, false, &view, false);
    // Five rows are 125 high in a window of 100. Aligned with the lower edge the menu would start
    // at -25, so it stops at 0.
    EXPECT_EQ(show(longer.menu->getRect()), "11 0 140 125"); // its first rows stay in reach
}

TEST(Menu, survivesWhatTheHostDeletesWhenItIsAsked)
{
    for (const bool isOfButton : {false, true})
        for (const bool deletesMenu : {false, true}) {
            Scene scene("0a");
            auto view = std::make_unique<CqView>();
            std::function<void()> react = [&] { deletesMenu ? delete scene.menu : view.reset(); };
            // The reaction comes with whatever message the view sends, so the menu or the view is
            // gone before the question for the size is answered.
            view->registerCallback(&react, [](std::uint64_t react, CqMessage, std::uint64_t, std::uint64_t) {
                (*reinterpret_cast<std::function<void()>*>(react))();
            });
            if (isOfButton)
                scene.menu->setShowBelow({200, 80, 20, 20}, view.get());
            else
                scene.menu->setShowAt({200, 100}, false, view.get(), false);
            // Without the view no size limits the menu, and both calls lead to one place: 80 + 20
            // = 100 is the lower edge of the button, and 200 + 1 the x.
            if (!deletesMenu) { // there is room everywhere
                EXPECT_EQ(show(scene.menu->getRect()), "201 100 140 25");
            }
        }
}

// An overlay asks the host for sizes when something in it changes.
TEST(Menu, mayBeFilledOrDeletedWhileItIsFilled)
{
    struct Overlay : CqObject
    {
        void addDirtyRect(CqRect) override
        {
            // The count reaches 0 once and goes on below it, so the fill inside react doesn't
            // start another one. From its initial 0 the first fill passes without a reaction.
            if (--callsLeft == 0)
                react();
        }
        int callsLeft = 0;
        std::function<void()> react;
    };
    const auto context = entries("0a 1b 2c 0d");
    for (const bool isDeleted : {false, true})
        for (int call = 1; call <= 4; ++call) {
            Overlay overlay;
            const CqAlive<CqMenu> menu(new CqMenu);
            overlay.addChild(menu.get());
            const auto fill = [&] {
                Actions actions = context->getActions();
                menu->prepareMenu(actions);
            };
            fill();
            menu->setVisible(true);
            menu->menuItemMouseEnter(menu->getItems()[0], {}); // opens its sub menu
            overlay.callsLeft = call;
            overlay.react = [&] { isDeleted ? delete menu.get() : fill(); };
            fill();
            // A deleted menu counts as right. One that lives must have its full rows, although one
            // fill ran inside the other.
            EXPECT_EQ(menu ? rowsOf(*menu.get()) : "a(b(c)) d", "a(b(c)) d") << call;
        }
}

// It stays the caller's.
TEST(Menu, outlivesAPageThatItsHostDeletesWhileItCloses)
{
    struct Page : CqDiagram
    {
        void addDirtyRect(CqRect) override
        {
            // The function leaves the member before it runs. It deletes the page and with it the
            // member, so it would otherwise be destroyed during its own call, and a repaint
            // request from the destructor would start it again.
            std::exchange(react, [] {})();
        }
        std::function<void()> react = [] {};
    };
    auto* const page = new Page;
    page->registerGlobalContextMenuEventDiagram();
    const CqAlive<CqMenu> menu(new CqMenu);
    page->getGlobalContextMenuEventDiagram()->show({}, nullptr, menu.get(), false, {});
    // Set after show, so that the page goes when the menu closes and not when it opens.
    page->react = [page] { delete page; };
    page->getGlobalContextMenuEventDiagram()->hide();
    ASSERT_TRUE(menu);
    EXPECT_FALSE(menu->getVisible());
    delete menu.get();
}

TEST(Menu, keepsTheWheelFromWhatItCovers)
{
    struct Covered : CqObject
    {
        bool customMouseWheel(CqEvent event, bool& route) override
        {
            ++count;
            return CqObject::customMouseWheel(event, route);
        }
        int count = 0;
    };
    Scene scene("0a 1b");
    auto* const covered = new Covered;
    covered->setRect(scene.root.getRect());
    // Index 0 puts it below the menu, which was added first.
    scene.root.addChild(covered, 0);
    const CqEvent wheel = eventAt(CqEventType::MouseWheel, Scene::middleOf(scene.item(0)));
    scene.root.mouseWheel(wheel);
    EXPECT_EQ(covered->count, 0);
    scene.menu->hide();
    scene.root.mouseWheel(wheel);
    EXPECT_EQ(covered->count, 1);
}

TEST(Menu, closesAndTellsTheClickBeforeItActs)
{
    ClickLog clicks;
    Scene scene("0a 1b 0c");
    scene.menu->setDelegate(&clicks);
    Actions actions{scene.action(0), scene.action(1), scene.action(2)};
    // The scene built its sub menu before there was a delegate, so the rows are built once more.
    scene.menu->prepareMenu(actions); // sub menus take the delegate over
    scene.action(1)->setAction([&] { clicks.log += scene.menu->getVisible() ? "open" : "closed"; });

    for (CqMenu* const root : {scene.menu, static_cast<CqMenu*>(nullptr)}) { // the same without a word
        scene.menu->setRootMenu(root);
        scene.menu->setVisible(true);
        scene.point(scene.item(0));
        scene.press(scene.item(0)->getSubMenu()->getItems()[0]);
        // The delegate is told first, with the point counted from the menu's corner: 140 + 70 =
        // 210. The action follows and already finds the menu closed.
        EXPECT_EQ(std::exchange(clicks.log, {}), "210 12; closed");
        EXPECT_FALSE(scene.item(0)->getSubMenu()->getVisible());
    }
}

// The delegate is a part of the chart that a click may reload.
TEST(Menu, survivesWhatAClickDeletes)
{
    for (const bool deletesAll : {false, true}) {
        auto clicks = std::make_unique<ClickLog>();
        Scene scene("0a 0b");
        scene.menu->setDelegate(clicks.get());
        bool hasActed = false;
        scene.action(1)->setAction([&] { hasActed = true; });
        // The rows go first, among them the one whose click is being handled, then perhaps the
        // menu, and last the function of the entry.
        clicks->react = [&] {
            Actions none;
            scene.menu->prepareMenu(none);
            if (deletesAll)
                delete scene.menu;
            scene.action(1)->setAction({});
        };
        scene.press(scene.item(1));
        // The function has to be taken from the entry before the delegate is told, because react
        // empties it there.
        EXPECT_TRUE(hasActed);
    }
}

TEST(Menu, showsTheProvidersImageOrATick)
{
    const auto context = entries("0a 0b 1c");
    for (CqChartToolboxMenuContextAction* action : context->getActions()) {
        action->setShowIcon(true);
        action->setResourceID("blue");
    }
    context->getActions()[1]->setResourceID("unknown");

    for (int i = 0; i < 2; ++i) { // the first menu has left nothing behind
        CqMenu menu;
        Actions actions = context->getActions();
        {
            // The provider ends before the painting, so the menu must have taken what it needs for
            // its images in prepareMenu.
            BlueProvider provider;
            menu.setImageResourceProvider(&provider);
            menu.prepareMenu(actions);
        }
        menu.setVisible(true);
        PixelCanvas canvas(200, 50);
        menu.paint(canvas.config(), {0, 0, 200, 50});
        EXPECT_EQ(canvas.at(6, 12), "0000ff");
        EXPECT_NE(menu.getItems()[1]->getSubMenu()->getItems()[0]->getIcon(), nullptr);
        EXPECT_NE(canvas.at(13, 25 + 16), "ffffff");  // the lower end of the tick
        EXPECT_NE(canvas.at(126, 25 + 12), "ffffff"); // the end of the arrow
    }

    CqMenuItem item; // deletes what it was given
    item.setIcon(new CqImage);
    item.setSubMenuIcon(new CqImage);
}

TEST(Menu, givesItsColoursToTheWholeTree)
{
    Scene scene("0a 1b");
    scene.menu->setItemFontColor({1, 2, 3});
    scene.menu->setItemSelectingBackgroundColor({4, 5, 6});
    scene.menu->setItemOriginalBackgroundColor({10, 11, 12});
    scene.menu->setItemArrowColor({13, 14, 15});
    scene.menu->setItemTickColor({16, 17, 18});
    scene.menu->setBorderColor({7, 8, 9});
    // The tree was built before the setters ran. This call carries the colours down to the sub
    // menu and its rows.
    scene.menu->applyColorSetting();
    CqMenu* const subMenu = scene.item(0)->getSubMenu();
    EXPECT_EQ(subMenu->getBorderColor(), CqColor(7, 8, 9));
    const CqMenuItem& item = *subMenu->getItems()[0];
    EXPECT_EQ(item.getLabel()->getTextProperty().color, CqColor(1, 2, 3));
    EXPECT_EQ(item.getSelectingBackgroundColor(), CqColor(4, 5, 6));
    EXPECT_EQ(item.getOriginalBackgroundColor(), CqColor(10, 11, 12));
    EXPECT_EQ(item.getArrowColor(), CqColor(13, 14, 15));
    EXPECT_EQ(item.getTickColor(), CqColor(16, 17, 18));
}

TEST(Menu, comesBackFromItsText)
{
    // In the first two cases a level with sub menus has one for each of its rows: two for the
    // outer rows, and one for b in the second case. In the last there is one for two rows, so
    // neither gets it.
    const struct
    {
        const char* entries;
        const char* rows;
    } cases[] = {
        {"0a 1b 0c 1d", "a(b) c(d)"},
        {"0a 1b 2c 0d 1e", "a(b(c)) d(e)"},
        {"0a 1b 0c", "a c"}, // the text doesn't say whose the sub menu is
    };
    for (const auto& c : cases) {
        Scene source(c.entries);
        Scene target("0x 1y 0z"); // its rows have the same ids, or none
        CqJsonObjectFactory factory;
        EXPECT_TRUE(target.menu->loadJsonString(source.menu->obtainJsonString(), &factory));
        EXPECT_EQ(rowsOf(*target.menu), c.rows);
        EXPECT_EQ(show(target.menu->getRect()), "101 100 140 50");
        for (CqMenuItem* item : target.menu->getItems())
            EXPECT_EQ(item->getParentMenu(), target.menu);
        // Follows the first row down as deep as there are sub menus. Nested ones have to name the
        // outermost menu and not the one they hang from.
        for (CqMenu* menu = target.menu; menu; menu = menu->getItems()[0]->getSubMenu())
            EXPECT_EQ(menu->getRootMenu(), target.menu);

        target.menu->setVisible(true);
        target.press(target.item(0)); // no entry is left that it could act for
        Actions none;
        target.menu->prepareMenu(none);
        EXPECT_EQ(target.menu->getChildrenCount(), 0u);
    }
}

TEST(Menu, listsOnlyRowsOfItsOwn)
{
    Scene source("0a 0b");
    std::string text = source.menu->obtainJsonString();
    const std::size_t list = text.find("\"m_items\":[");
    // The first object of the list goes from its { to the next }, which holds as long as it has no
    // other object in it.
    const std::size_t start = text.find('{', list), end = text.find('}', start) + 1;
    text.insert(end, "," + text.substr(start, end - start)); // the first row once more

    CqMenu menu;
    CqJsonObjectFactory factory;
    menu.loadJsonString(text, &factory);
    // The repeated row is taken once. If it stood in the list twice, the delete below would leave
    // a pointer to a deleted row.
    EXPECT_EQ(rowsOf(menu), "a b");
    delete menu.getItems()[0];
    EXPECT_EQ(rowsOf(menu), "b");
}

TEST(MenuContext, deletesEachEntryOnce)
{
    // A local class can't use the automatic variables of its function, so the count is static. It
    // gets its 0 in a statement of its own, because an initial value would count only in the first
    // run.
    static int living;
    living = 0;
    struct Entry : CqChartToolboxMenuContextAction
    {
        Entry() { ++living; }
        ~Entry() override { --living; }
    };
    auto* const entry = new Entry;
    auto first = std::make_unique<CqChartToolboxMenuContext>();
    first->addActions({entry, nullptr, new Entry, entry});
    auto second = std::make_unique<CqChartToolboxMenuContext>();
    second->addAction(entry);
    auto copy = std::make_unique<CqChartToolboxMenuContext>(*second);
    EXPECT_EQ(copy->getActions(), Actions{entry});

    first.reset();
    // The other new entry was held by the first context alone and is gone. The shared one lives on
    // through the two that are left.
    EXPECT_EQ(living, 1);
    second.reset();
    EXPECT_EQ(living, 1);
    copy.reset();
    EXPECT_EQ(living, 0);
}

namespace
{

/// A menu with coloured rows above a page that is larger than its window of 400 x 300.
class OpenMenu : public LiveDiagramTest
{
protected:
    OpenMenu()
    {
        diagram->setRect({0, 0, 900, 900});
        diagram->registerGlobalContextMenuEventDiagram();
        menu.setItemOriginalBackgroundColor({1, 2, 3});
        diagram->registerEventHandler(CqEventType::MouseWheel, [this] { log += "page "; });
    }
    // The menu is a member here and goes before the diagram of the base class, so it is taken off
    // while it and the log that its closing writes to still exist.
    ~OpenMenu() override { diagram->getGlobalContextMenuEventDiagram()->hide(); }

    /// Rows with the indents of these digits. Each writes its number down when it is clicked.
    void open(const std::string& indents, CqPoint point, CqControl* control)
    {
        // The entries of the last opening end here, so prepareMenu below has to replace the rows
        // before one is clicked.
        m_entries = entries("");
        for (const char indent : indents) {
            auto* const action = new CqChartToolboxMenuContextAction;
            action->setIndent(indent - '0');
            action->setAction(
                [this, row = m_entries->getActions().size()] { log += std::to_string(row) + ' '; });
            m_entries->addAction(action);
        }
        Actions actions = m_entries->getActions();
        menu.prepareMenu(actions);
        menu.applyColorSetting();
        diagram->getGlobalContextMenuEventDiagram()->show(point, control, &menu, false,
                                                          [this](CqEvent) { log += "closed "; });
        settle();
    }
    static void turn(int notches, int key = 0)
    {
        if (key != 0)
            CqDesktop::pressKey(key);
        for (int i = 0; i < std::abs(notches); ++i)
            CqDesktop::turnWheel(notches > 0 ? 120 : -120);
        if (key != 0)
            CqDesktop::releaseKey(key);
        CqDesktop::run();
    }
    static std::string litRows(const CqMenu& menu)
    {
        std::string rows;
        const std::vector<CqMenuItem*> items = menu.getItems();
        for (std::size_t i = 0; i < items.size(); ++i)
            if (items[i]->getIsSelecting())
                rows += std::to_string(i) + ' ';
        return rows;
    }
    std::string takeLog() { return std::exchange(log, {}); }

    CqMenu menu;
    std::string log;

private:
    std::unique_ptr<CqChartToolboxMenuContext> m_entries;
};

} // namespace

TEST_F(OpenMenu, bringsAllItsRowsIntoReachWithTheWheel)
{
    // 33 rows are 825 high, and 283 of the window's 300 are free of the scroll bar. At the end the
    // menu stands at 283 - 825 = -542, and (190 + 542) / 25 gives row 29; at the start 190 / 25
    // gives row 7. With a ratio of 0.5 the window shows 566 and the pointer is at 380, so the rows
    // are 25 and 15.
    const struct
    {
        double zoomRatio;
        CqPoint origin;
        const char* litAtEnd;
        const char* litAtStart;
    } cases[] = {{1.0, {}, "29 ", "7 "},
                 {1.0, {-300, -500}, "29 ", "7 "},
                 {0.5, {}, "25 ", "15 "},
                 {2.0, {-50, -70}, "31 ", "3 "}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.zoomRatio);
        view->setZoomRatio(c.zoomRatio, false);
        view->setDiagramOrigin(c.origin);
        open(std::string(33, '0'), CqPoint() - view->getDiagramOrigin(), view.get());
        CqDesktop::movePointer(50, 190);
        turn(-40);
        EXPECT_EQ(litRows(menu), c.litAtEnd);
        turn(40);
        EXPECT_EQ(litRows(menu), c.litAtStart);
        turn(-40);
        CqDesktop::movePointer(390, 190);
        EXPECT_EQ(litRows(menu), "");
        CqDesktop::movePointer(50, 280);
        CqDesktop::click();
        // A click on a row closes the menu without a call of the closing handler, so the log has
        // the row alone.
        EXPECT_EQ(takeLog(), "32 ");
    }
}

TEST_F(OpenMenu, movesTheSubMenuThatIsUnderThePointer)
{
    open("00" + std::string(20, '1'), {10, 10}, view.get());
    CqDesktop::movePointer(50, 50);
    CqMenu& subMenu = *menu.getItems()[1]->getSubMenu();
    EXPECT_EQ(show(subMenu.getRect()), "140 -10 140 500");
    CqDesktop::movePointer(200, 50);
    turn(-1);
    EXPECT_LT(subMenu.getRect().y, -10);
    turn(-20);
    // The menu stands at y = 10, so the sub menu goes from -217 to 283, where the scroll bar
    // begins.
    EXPECT_EQ(show(subMenu.getRect()), "140 -227 140 500");
    EXPECT_EQ(show(menu.getRect()), "11 10 140 50") << "it has room";
    EXPECT_EQ(litRows(menu), "1 ");
}

// Or the way to its last rows would end at the first one with a sub menu.
TEST_F(OpenMenu, movesALongMenuAlsoWhereAShortSubMenuCoversIt)
{
    view->setZoomRatio(2.0, false);
    open("01" + std::string(32, '0'), {}, view.get());
    // At a ratio of 2 this is (125, 10) on the page, in row 0. The window shows less than 200 in
    // width there, so the sub menu can't stand beside the 140 of the menu and covers the pointer.
    CqDesktop::movePointer(250, 20);
    ASSERT_TRUE(menu.getItems()[0]->getSubMenu()->getVisible());
    turn(-1);
    EXPECT_LT(menu.getRect().y, 0);
    EXPECT_EQ(litRows(menu), "3 ");
    EXPECT_EQ(takeLog(), "");
}

TEST_F(OpenMenu, keepsTheWheelAndClosesWhereItTurnsElsewhere)
{
    open("00", {10, 10}, view.get());
    CqDesktop::movePointer(50, 20);
    turn(-1);
    // The menu has no way to go, yet the turn stays with it: the page isn't scrolled and, with the
    // control key, not zoomed.
    turn(1, VK_CONTROL);
    EXPECT_EQ(takeLog(), "");
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 0");
    EXPECT_EQ(view->getZoomRatio(), 1.0);
    EXPECT_EQ(litRows(menu), "0 ");
    CqDesktop::movePointer(300, 200);
    turn(-1);
    // The menu closes first, and the same turn still reaches the page and scrolls it by 120.
    EXPECT_EQ(takeLog(), "closed page ");
    EXPECT_EQ(show(view->getDiagramOrigin()), "0 -120");
    EXPECT_FALSE(menu.getVisible());
}

TEST_F(OpenMenu, showsInTheWindowThatItWasOpenedIn)
{
    CqView other, preview;
    ViewWindow otherHost(&other, 400, 300, {1000, 0}), previewHost(&preview, 400, 300, {2000, 0});
    preview.setUseCase(3);
    for (CqView* shown : {&other, &preview}) {
        context.addControl(shown);
        context.setActiveDiagram(shown, diagram);
    }
    const auto showsMenu = [](const ViewWindow& window) {
        for (int y = 0; y < 280; y += 5) // without the scroll bars
            for (int x = 0; x < 380; x += 5)
                if (window.pixelAt(x, y) == "010203")
                    return '1';
        return '0';
    };
    const auto shownIn = [&] {
        CqDesktop::run();
        return std::string{showsMenu(host), showsMenu(otherHost), showsMenu(previewHost)};
    };
    open("00", {10, 10}, nullptr);
    EXPECT_EQ(shownIn(), "111") << "its host names no window";
    open("00", {10, 10}, view.get());
    EXPECT_EQ(shownIn(), "100");
    open("00", {10, 10}, &preview);
    EXPECT_EQ(shownIn(), "001");

    // What lies at its place in another window is none of its rows.
    open("00", {10, 10}, &other);
    EXPECT_EQ(shownIn(), "010");
    CqDesktop::movePointer(50, 20);
    EXPECT_EQ(litRows(menu), "");
    CqDesktop::click();
    // The log has one closing although the menu was opened four times: opening it again in another
    // window isn't reported.
    EXPECT_EQ(takeLog(), "closed ");
    open("00", {10, 10}, &other);
    turn(-1);
    EXPECT_EQ(takeLog(), "closed page ");
    open("00", {10, 10}, &other);
    // The second window begins at x = 1000 on the desktop, so this is (50, 20) in it, on row 0.
    CqDesktop::movePointer(1050, 20);
    CqDesktop::click();
    EXPECT_EQ(takeLog(), "0 ");
    // The context outlives these views, so they are taken out of it before they end with this
    // function.
    for (CqView* shown : {&other, &preview})
        context.removeControl(shown);
}

TEST_F(OpenMenu, closesWithItsWindow)
{
    auto other = std::make_unique<CqView>();
    context.addControl(other.get());
    context.setActiveDiagram(other.get(), diagram);
    open("00", {10, 10}, other.get());
    CqDesktop::movePointer(50, 20);
    EXPECT_EQ(takeLog(), "");
    // The view goes without being taken out of the context first. By the next move in the window
    // that is left, the menu has to be closed.
    other.reset();
    CqDesktop::movePointer(51, 20);
    EXPECT_EQ(takeLog(), "closed ");
}
