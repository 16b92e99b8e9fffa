/*
 * Checks that menus, toolbox menus and filter lists left open on a page are closed when the page
 * returns to a window, unless it never left or another window still holds them. The fixture puts a
 * chart and a filter on one page beside an empty second page; tests open something, switch pages
 * through the context, and read what is still open as a short text.
 */
#include "SampleChart.h"
#include "SampleControlProvider.h"
#include "charts/filter/CqControlChart.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "output/CqPrinter.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqMenu.h"
#include "widgets/CqToolboxItem.h"
#include "widgets/LiveDiagramTest.h"

namespace
{

/// A page that goes while something is open on it, beside an empty one.
class ReturningPage : public LiveDiagramTest
{
protected:
    ReturningPage()
    {
        context.addDiagram(other);
        diagram->registerGlobalContextMenuEventDiagram();
        provider.connect(filter);
        // This style gives the filter a list that opens.
        filter.setStyle(CqControlChartStyle::Combo);
        chart.setDataProvider(&provider);
        chart.prepareData();
        chart.reloadData();
        std::vector<CqChartToolboxMenuContextAction*> entries{&entry};
        menu.prepareMenu(entries);
        settle();
    }
    // The second view is destroyed before the context, which belongs to the base class, so it is
    // taken out here.
    ~ReturningPage() override { context.removeControl(&second); }

    void show(CqView* window, CqDiagram* page) { context.setActiveDiagram(window, page); }
    void leaveAndReturn(CqView* window)
    {
        show(window, other);
        show(window, diagram);
    }
    void openMenu(CqView* window)
    {
        diagram->getGlobalContextMenuEventDiagram()->show({10, 100}, window, &menu, false, [this](CqEvent) {
            // Empties the reaction before running it, so it runs once even if it opens or closes a
            // menu itself.
            if (const auto react = std::exchange(onClose, {}))
                react();
        });
    }
    /// Of the chart, whose last button has one.
    void openToolboxMenu()
    {
        // Approaches the button in the top right corner in steps; the chart ends at x 400.
        for (const int x : {380, 390, 391})
            CqDesktop::movePointer(x, 15);
        CqDesktop::click();
    }
    std::string describeOpen()
    {
        // Closing may still be pending, so that is carried out first. What has a parent counts as
        // open.
        CqDesktop::run();
        std::string open = menu.getParent() ? "menu " : "";
        if (chart.getToolbox()->getMenu()->getParent() || chart.getToolbox()->getPinToolbox())
            open += "toolbox ";
        return open + (filter.getCurrentScrollView()->getParent() ? "list " : "");
    }

    CqDiagram* other = new CqDiagram;
    SampleControlProvider provider{{SalesColumn::Country}};
    CqChartToolboxMenuContextAction entry;
    CqMenu menu;
    std::function<void()> onClose;
    SampleChart& chart = add(new SampleChart, {200, 0, 200, 200});
    CqControlChart& filter = add(new CqControlChart, {0, 0, 150, 60});
    CqView second;
    // Declared after the view it shows, and so destroyed before it.
    ViewWindow secondHost{&second, 400, 300, {500, 0}};
};

} // namespace

TEST_F(ReturningPage, hasNothingOpenThatCoversItsCharts)
{
    CqContext elsewhere;
    elsewhere.addControl(&second);
    std::unique_ptr<ViewWindow> next;
    // The first way is the counterexample: showing a page where it is already shown must close
    // nothing.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"stays", [this] { show(view.get(), diagram); }},
        {"another page", [this] { leaveAndReturn(view.get()); }},
        {"no page",
         [this] {
             show(view.get(), nullptr);
             show(view.get(), diagram);
         }},
        {"window closed",
         [this] {
             context.removeControl(view.get());
             context.addControl(view.get());
             show(view.get(), diagram);
         }},
        {"taken out",
         [this] {
             context.removeDiagram(diagram);
             context.addDiagram(diagram);
             show(view.get(), diagram);
         }},
        {"another context",
         [&] {
             // Adding the page to another context moves it there; the loop below brings it back
             // for the next round.
             elsewhere.addDiagram(diagram);
             elsewhere.setActiveDiagram(&second, diagram);
         }},
        {"window deleted",
         [&] {
             // Destroys the old view while it still shows the page.
             view = std::make_unique<CqView>();
             next = std::make_unique<ViewWindow>(view.get(), 400, 300);
             context.addControl(view.get());
             show(view.get(), diagram);
         }},
    };
    for (const auto& [name, goAndReturn] : ways) {
        const bool stays = std::string(name) == "stays";
        for (const bool isToolbox : {false, true}) {
            if (diagram->getContext() != &context)
                context.addDiagram(diagram);
            show(view.get(), diagram);
            if (isToolbox) {
                openToolboxMenu();
            } else {
                openMenu(view.get());
                filter.openPopup(nullptr);
            }
            const std::string open = isToolbox ? "toolbox " : "menu list ";
            // Makes sure that something was open, or the check after the return would prove
            // nothing.
            EXPECT_EQ(describeOpen(), open) << name;
            goAndReturn();
            EXPECT_EQ(describeOpen(), stays ? open : "") << name;
            diagram->endGlobalEventDiagramActions();
        }
    }
}

TEST_F(ReturningPage, keepsWhatAnotherWindowShows)
{
    context.addControl(&second);
    show(&second, diagram);
    const struct
    {
        // The page stays in the second window while the first one leaves it. The menu closes only
        // if the first window opened it; with no window named, it stays. The list stays in each
        // case.
        CqView* opener;
        const char* open;
    } cases[] = {{view.get(), "list "}, {&second, "menu list "}, {nullptr, "menu list "}};
    for (const auto& c : cases) {
        openMenu(c.opener);
        filter.openPopup(nullptr);
        leaveAndReturn(view.get());
        EXPECT_EQ(describeOpen(), c.open);
        diagram->endGlobalEventDiagramActions();
    }
}

// A printer is no window: what is open stays until one shows the page, and isn't kept for the printer.
TEST_F(ReturningPage, isPrintedAsItIs)
{
    show(view.get(), other);
    openMenu(view.get());
    CqPrinter printer(CqPaintDestination::Printer);
    context.addControl(&printer);
    context.setActiveDiagram(&printer, diagram);
    EXPECT_EQ(describeOpen(), "menu ");
    show(view.get(), diagram);
    EXPECT_EQ(describeOpen(), "");
    // The printer is local, so the context must let go of it before it is destroyed.
    context.removeControl(&printer);
}

TEST_F(ReturningPage, letsTheHostDoAnythingWhenItsMenuCloses)
{
    CqDiagram* const third = new CqDiagram;
    context.addDiagram(third);
    const struct
    {
        const char* name;
        std::function<void()> act;
        // The page that the window shows in the end. The outer call wins over whatever page the
        // reaction shows meanwhile, unless its own page was deleted.
        CqDiagram* shown;
    } cases[] = {
        {"another page", [&] { show(view.get(), third); }, diagram},
        {"the same page", [&] { show(view.get(), diagram); }, diagram},
        {"the next menu", [&] { openMenu(view.get()); }, diagram},
        {"that page has gone", [&] { delete std::exchange(other, nullptr); }, diagram},
        {"this page has gone", [&] { delete diagram; }, nullptr},
    };
    for (const auto& c : cases) {
        openMenu(view.get());
        show(view.get(), other);
        // Set after the page has gone, so it runs only if the menu closes on the return, in the
        // middle of the call below.
        onClose = c.act;
        show(view.get(), diagram);
        EXPECT_EQ(context.getActiveDiagram(view.get()), c.shown) << c.name;
    }
}
