/*
 * Drives two linked charts through a simulated desktop, with pointer moves and turns of the wheel,
 * and checks that highlight, tooltip and scroll position of one reach the other. The fixture puts
 * both charts into one diagram and registers a link whose handlers name the charts to act on;
 * tests replace these handlers to change who is linked. Input takes effect in CqDesktop::run(), so
 * the tests call it before they look at the result. Several tests delete, hide or reload a chart
 * while it is highlighted.
 */
#include "chart/CqChartLinkedActionGlobalEventDiagram.h"
#include "charts/axis/MarksChart.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/ViewWindow.h"
#include "render/PixelCanvas.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqMenu.h"

#include <gtest/gtest.h>

namespace
{

/// Two charts over the same days in a window, each 400 x 300 pixels, linked with each other.
class LinkedAxisCharts : public testing::Test
{
protected:
    LinkedAxisCharts()
    {
        // Clears what an earlier test may have left, before this test's window exists.
        CqHostWindow::reset();
        window = std::make_unique<ViewWindow>(view, 800, 300);
        diagram->setRect({0, 0, 800, 300});
        context.addControl(view);
        context.addDiagram(diagram);
        for (const int i : {0, 1}) {
            charts[i]->setRect({i * 400, 0, 400, 300});
            diagram->addChild(charts[i]);
            charts[i]->load(provider);
        }
        diagram->registerGlobalEventDiagram(&link);
        diagram->registerGlobalControlSpaceEventDiagram();
        // Takes whatever arguments a handler gets and names both charts, the one under the pointer
        // included. The set is built at each call, so it follows changes of `charts`.
        const auto linked = [this](auto&&...) {
            return std::set<CqChartLinkedAction*>{charts[0], charts[1]};
        };
        link.registerObtainLinkedChartsHandler_Highlight(linked);
        link.registerObtainLinkedChartsHandler_Scroll(linked);
        context.setActiveDiagram(view, diagram);
        CqDesktop::run();
    }
    // The diagram must let go of the link here, while both still exist; the link is a member and
    // dies after this body.
    ~LinkedAxisCharts() override { diagram->unregisterGlobalEventDiagram(&link); }

    CqPoint placeOf(std::size_t category)
    {
        // Places are in the coordinates of the data view, the pointer's in those of the diagram,
        // so a point is translated in two steps: view to chart, then chart to diagram. It needs
        // the first chart to be alive.
        return charts[0]->translatePointToParent(
            charts[0]->translatePoint(charts[0]->view->places[category], charts[0]->view, charts[0]),
            diagram);
    }
    /// Over a category of the first chart, `dy` above its axis.
    void moveOver(std::size_t category, int dy)
    {
        const CqPoint place = placeOf(category);
        CqDesktop::movePointer(place.x, place.y - dy);
        CqDesktop::run();
    }

    // Declared first and so destroyed last, after what reads from it.
    SampleAxisProvider provider{SalesColumn::Month};
    CqChartLinkedActionGlobalEventDiagram link;
    CqContext context;
    CqView* view = new CqView;
    std::unique_ptr<ViewWindow> window;
    CqDiagram* diagram = new CqDiagram(&context);
    MarksChart* charts[2] = {new MarksChart, new MarksChart};
};

} // namespace

TEST_F(LinkedAxisCharts, followThePointerOfOneOfThem)
{
    moveOver(2, 10);
    moveOver(2, 20); // the first move only enters
    EXPECT_EQ(charts[0]->view->highlighted, 2);
    EXPECT_EQ(charts[1]->view->highlighted, 2);
    moveOver(4, 20);
    EXPECT_EQ(charts[1]->view->highlighted, 4);
    // The corner is away from the categories, so both highlights have to end.
    CqDesktop::movePointer(2, 2);
    CqDesktop::run();
    EXPECT_EQ(charts[0]->view->highlighted, -1);
    EXPECT_EQ(charts[1]->view->highlighted, -1);

    // Ways for a highlight to end without a normal move off the item. The deletion has to stay
    // last, as charts[0] is not usable after it.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"new data under the pointer",
         [&] {
             charts[0]->load(provider);
             CqDesktop::movePointer(2, 2);
         }},
        {"hidden",
         [&] {
             charts[0]->setVisible(false);
             diagram->repaint();
             charts[0]->setVisible(true);
         }},
        {"deleted",
         [&] {
             delete charts[0];
             diagram->repaint();
         }},
    };
    for (const auto& [name, end] : ends) {
        moveOver(2, 10);
        moveOver(2, 20);
        // Makes sure that there is a highlight to lose; otherwise the check after end() would pass
        // for nothing.
        ASSERT_EQ(charts[1]->view->highlighted, 2) << name;
        end();
        CqDesktop::run();
        EXPECT_EQ(charts[1]->view->highlighted, -1) << name;
    }
}

// Which may go on within the same element.
TEST_F(LinkedAxisCharts, shineAgainAfterNewDataOnceThePointerMoves)
{
    moveOver(2, 10);
    moveOver(2, 20);
    // The pointer has to move in each round, but only upwards: the view looks at x alone, so it
    // stays on category 2. The first chart thus finds nothing new in its own highlight, and the
    // second one must shine again all the same.
    for (const int dy : {30, 40}) {
        charts[1]->load(provider);
        CqDesktop::run();
        ASSERT_EQ(charts[1]->view->highlighted, -1);
        moveOver(2, dy);
        EXPECT_EQ(charts[1]->view->highlighted, 2);
    }
}

// Which ends the highlight of the chart under the pointer, too.
TEST_F(LinkedAxisCharts, loseTheirTooltipWithTheItemAlsoAfterATurnOfTheWheel)
{
    // Without linked charts to scroll, the turn of the wheel can only clear highlights, which the
    // handler below does for both charts.
    link.registerObtainLinkedChartsHandler_Scroll({});
    link.registerObtainLinkedChartsHandler_HighlightClear([this] {
        return std::set<CqChartLinkedAction*>{charts[0], charts[1]};
    });
    moveOver(2, 10);
    moveOver(2, 20);
    CqDesktop::turnWheel(120); // the chart is at its start: it doesn't scroll
    CqDesktop::run();
    EXPECT_EQ(charts[1]->view->highlighted, -1);
    EXPECT_TRUE(cqGlobalHint.isShownWithin(charts[0])) << "the item is still under the pointer";
    const CqPoint place = placeOf(2);
    // A category takes the pointer up to less than 5 pixels from its place, and places are at
    // least 20 apart. 8 pixels aside is therefore off this one and still 12 or more from the next.
    CqDesktop::movePointer(place.x + 8, place.y - 20);
    CqDesktop::run();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
}

namespace
{

/// The second one has a tooltip for the pointer in the first.
class LinkedTooltips : public LinkedAxisCharts
{
protected:
    LinkedTooltips()
    {
        // Names only the second chart and asks for its hint, so a tooltip in the control space can
        // come only from the link.
        link.registerObtainLinkedChartsHandler_Highlight([this](auto&&, bool& showHint) {
            showHint = true;
            return std::set<CqChartLinkedAction*>{charts[1]};
        });
        moveOver(2, 10);
        moveOver(2, 20);
    }
    bool hasTooltip()
    {
        PixelCanvas canvas(800, 300);
        // Paints nothing but the control space and compares it with an untouched canvas: one
        // differing pixel means that there is a tooltip.
        diagram->getGlobalControlSpaceEventDiagram()->paint(canvas.config(), {0, 0, 800, 300});
        return canvas.pixels() != PixelCanvas(800, 300).pixels();
    }
};

} // namespace

// Where charts overlap, the pointer has been in both.
TEST_F(LinkedTooltips, goAlsoWithoutAHighlight)
{
    EXPECT_TRUE(hasTooltip());
    // Ends the highlight but not the tooltip's cause. When the pointer leaves, the tooltip has to
    // go although there is no highlight left to clear.
    charts[1]->clearHighlight(CqEvent());
    CqDesktop::movePointer(2, 2);
    CqDesktop::run();
    EXPECT_FALSE(hasTooltip());
}

TEST_F(LinkedTooltips, areNoEmptyBoxes)
{
    // An empty name makes an empty row in the hint. The category is still found and highlighted,
    // as it is the one with that raw value, but no box may show.
    provider.m_table.categories[4].clear();
    charts[1]->load(provider);
    CqDesktop::run();
    for (const std::size_t category : {2, 4}) {
        CqAxisChartDataPath path;
        auto* const item = new CqAxisChartDataPath;
        item->m_rawValue = provider.m_table.categories[category];
        // The view reads the item from the first sub path, so a path without one would not do.
        path.m_subPaths.push_back(item);
        charts[1]->linkedHighlight(&path, true, view);
        EXPECT_EQ(charts[1]->view->highlighted, static_cast<int>(category));
        EXPECT_EQ(hasTooltip(), category == 2);
    }
}

TEST_F(LinkedTooltips, coverNoMenu)
{
    diagram->registerGlobalContextMenuEventDiagram();
    CqChartToolboxMenuContextAction entry;
    std::vector<CqChartToolboxMenuContextAction*> entries{&entry};
    CqMenu menu;
    menu.prepareMenu(entries);
    diagram->getGlobalContextMenuEventDiagram()->show({600, 10}, view, &menu, false, {});
    EXPECT_FALSE(hasTooltip());
    // Another category would normally bring a new tooltip, but not while the menu is open.
    moveOver(4, 20);
    EXPECT_FALSE(hasTooltip());
    diagram->getGlobalContextMenuEventDiagram()->hide();
    // Back to category 2, again a change, which now may show a tooltip.
    moveOver(2, 20);
    EXPECT_TRUE(hasTooltip());
}

TEST_F(LinkedAxisCharts, mayDieWhileTheHostSaysWhichAreLinked)
{
    const auto deleting = [this](auto&&...) {
        // The set is filled before the deletion and so still names the chart that has just died;
        // the link has to notice this. The exchange leaves null behind, so a second call deletes
        // nothing.
        const std::set<CqChartLinkedAction*> linked{charts[0], charts[1]};
        delete std::exchange(charts[0], nullptr);
        return linked;
    };
    link.registerObtainLinkedChartsHandler_Highlight(deleting);
    link.registerObtainLinkedChartsHandler_Scroll(deleting);
    // Taken once beforehand, as moveOver() would ask charts[0] for the place after it was deleted.
    const CqPoint place = placeOf(2);
    for (const int dy : {10, 20}) {
        CqDesktop::movePointer(place.x, place.y - dy);
        CqDesktop::run();
    }
    EXPECT_EQ(diagram->getChildrenCount(), 1u);
    EXPECT_EQ(charts[1]->view->highlighted, -1);

    // Makes the surviving chart the next to be deleted, this time while the wheel is handled. The
    // single move before that only enters the chart.
    std::swap(charts[0], charts[1]);
    moveOver(2, 10);
    CqDesktop::turnWheel(-120);
    CqDesktop::run();
    EXPECT_EQ(diagram->getChildrenCount(), 0u);
}

TEST_F(LinkedAxisCharts, scrollTogether)
{
    // Both charts show the same months at the same size, so one number serves as the start for
    // both.
    const int before = charts[1]->view->places[20].x;
    moveOver(2, 10);
    CqDesktop::turnWheel(-120);
    CqDesktop::run();
    EXPECT_LT(charts[0]->view->places[20].x, before);
    EXPECT_EQ(charts[1]->view->places[20].x, charts[0]->view->places[20].x);

    // Whichever of the page's links names them.
    CqChartLinkedActionGlobalEventDiagram other;
    // The first link names no chart any more, so the second chart can move only through the other
    // link.
    link.registerObtainLinkedChartsHandler_Scroll({});
    other.registerObtainLinkedChartsHandler_Scroll(
        [this](auto&&...) { return std::set<CqChartLinkedAction*>{charts[1]}; });
    diagram->registerGlobalEventDiagram(&other);
    const int scrolled = charts[1]->view->places[20].x;
    CqDesktop::turnWheel(-120);
    CqDesktop::run();
    EXPECT_LT(charts[1]->view->places[20].x, scrolled);
    // That link is local and has to be taken out before it goes out of scope.
    diagram->unregisterGlobalEventDiagram(&other);
}
