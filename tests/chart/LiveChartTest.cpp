/*
 * Runs a small chart in a live window and checks when the tooltip of its legend entry shows, goes
 * and comes back, and when its title causes a new layout. A test typically moves the pointer onto
 * the entry with pointAtEntry(), changes something, calls settle() and asks showsHint(). Where
 * settle() is left out, the change itself has to have the effect. The global hint and the pointer
 * are shared state, so loops clean up before the next round.
 */
#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"
#include "widgets/CqLegendCell.h"
#include "widgets/CqMenu.h"
#include "widgets/LiveDiagramTest.h"

namespace
{

/// Has only a title and a legend with one entry.
class NamingChart : public CqChart, public CqChartDataUser
{
public:
    // One object is both the chart and the user of its data, so it hands itself to both bases.
    NamingChart() : CqChart(this), CqChartDataUser(this) {}

    std::size_t obtainLegendCellSize() override { return 1; }
    std::string obtainLegendLabel(std::size_t) override { return "North"; }
    // Gets what the title and the legend leave over. The tests read the room from it and count the
    // layouts, so both are recorded on each call.
    void _customLayout(CqRect rect) override
    {
        plot = rect;
        ++layouts;
    }
    // There are no data of its own to reset, prepare or reload. What a reload does to the tooltip
    // comes from the base classes alone.
    void resetData() override {}
    void customPrepareData(CqChartDataProvider*) override {}
    void customReloadData() override {}

    CqRect plot;
    int layouts = 0;
};

class LiveChart : public LiveDiagramTest
{
protected:
    // The chart is already added here, because members are initialized before the body of the
    // constructor runs.
    LiveChart() { settle(); }

    bool showsHint() { return cqGlobalHint.shouldShowForControl(view.get()); }
    /// The tooltip of the entry shows then.
    void pointAtEntry()
    {
        // First far outside the chart, so that the next move enters it wherever the pointer was
        // before.
        CqDesktop::movePointer(1000, 1000);
        // The legend knows its place within the chart, but the pointer moves in the coordinates of
        // the diagram.
        const CqRect legend = chart.translateRectToParent(chart.getChartLegend()->getRect(), diagram);
        CqDesktop::movePointer(legend.x + 5, legend.y + 20); // enters
        CqDesktop::movePointer(legend.x + 6, legend.y + 20);
        // Ends just this helper when it fails, not the test that called it.
        ASSERT_TRUE(showsHint());
    }

    NamingChart& chart = add(new NamingChart, {0, 0, 400, 300});
};

} // namespace

// There is no settle() between the change and the check: the tooltip has to go at once and not
// with the next paint.
TEST_F(LiveChart, hidesItsTooltipsWhenTheirDataGoOrTheWindowMoves)
{
    diagram->setRect({0, 0, 800, 600});
    settle();
    auto* const otherPage = new CqDiagram;
    context.addDiagram(otherPage);
    // The change of the page has to stay the last one, as the loop doesn't switch back to the
    // first page.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"reload", [&] { chart.reloadData(); }},
        {"scroll",
         [&] {
             view->setDiagramOrigin({0, -5});
         }},
        {"zoom", [&] { view->setZoomRatio(1.25, false); }},
        {"another page", [&] { context.setActiveDiagram(view.get(), otherPage); }},
    };
    for (const auto& [name, change] : ways) {
        pointAtEntry();
        change();
        EXPECT_FALSE(showsHint()) << name;
        // Undoes the scrolling, so that the pointer finds the entry in the next round.
        view->setDiagramOrigin({});
        settle();
    }
}

// After a layout the tooltip stays if the entry is still under the resting pointer, and goes if
// the legend or the whole chart has moved away from it.
TEST_F(LiveChart, looksAgainWhatIsUnderThePointerAfterALayout)
{
    pointAtEntry();
    chart.setChartLegendHorizontalAlign(CqPosition::Left); // where it is already
    chart.setRequireToVerifyLayout(true);
    settle();
    EXPECT_TRUE(showsHint());
    chart.setChartLegendPosition(CqPosition::Bottom);
    settle();
    EXPECT_FALSE(showsHint());
    chart.setChartLegendPosition(CqPosition::Top);
    settle();

    pointAtEntry();
    chart.setRect({0, 150, 400, 300}); // as where a page closes a gap
    settle();
    EXPECT_FALSE(showsHint());
    chart.setRect({0, 0, 400, 300});
}

// A layout may bring the tooltip back while the pointer rests, but not after a press, a menu or a
// hide. Those hold until the pointer moves.
TEST_F(LiveChart, bringsNoTooltipBackBeforeThePointerMovesAgain)
{
    CqMenu menu;
    diagram->registerGlobalContextMenuEventDiagram();
    const struct
    {
        const char* name;
        std::function<void()> act;
        bool comesBack;
    } cases[] = {
        {"nothing", [] {}, true},
        {"a press", [] { CqDesktop::press(); }, false},
        {"a click", [] { CqDesktop::click(); }, false},
        {"a menu",
         [&] {
             cqGlobalHint.hide(true);
             diagram->getGlobalContextMenuEventDiagram()->show({200, 200}, view.get(), &menu, false, {});
         },
         false},
        {"hidden by the host", [] { cqGlobalHint.hide(true); }, false},
        {"hidden by the host with the old data",
         [&] {
             // The reload has hidden the tooltip by then, so the host hides one that doesn't show.
             // That still has to prevent its return.
             chart.reloadData();
             cqGlobalHint.hide(true);
         },
         false},
        {"all ended", [&] { diagram->endGlobalEventDiagramActions(); }, false},
    };
    for (const auto& [name, act, comesBack] : cases)
        for (const bool areDataNew : {true, false}) {
            pointAtEntry();
            act();
            if (areDataNew)
                chart.reloadData();
            chart.setRequireToVerifyLayout(true);
            settle();
            EXPECT_EQ(showsHint(), comesBack) << name << ", new data: " << areDataNew;
            // Lets go of the button that "a press" holds down, and then ends an open menu, before
            // the next round points again.
            CqDesktop::release();
            diagram->endGlobalEventDiagramActions();
            settle();
        }
}

// No settle() follows the change. The end of the update bracket and the new size of the window
// have to look for the tooltip themselves.
TEST_F(LiveChart, looksAgainHoweverItsWindowComesToPaint)
{
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"an update bracket",
         [&] {
             context.beginUpdate(view.get());
             chart.reloadData();
             context.endUpdate(view.get());
         }},
        {"another size of the window",
         [&] {
             chart.reloadData();
             CqDesktop::resizeWindow(host.window, 500, 350);
         }},
    };
    for (const auto& [name, change] : ways) {
        pointAtEntry();
        change();
        EXPECT_TRUE(showsHint()) << name;
    }
}

// Else a host that answers with a layout hears of the next move at once, and so on for ever.
TEST_F(LiveChart, tellsNoHostOfAPointerThatRests)
{
    int heard = 0;
    const auto respond = [&heard](CqEvent) {
        ++heard;
        return true;
    };
    for (const auto type : {CqEventResponderType::MouseMove, CqEventResponderType::MouseEnter,
                            CqEventResponderType::MouseLeave})
        chart.registerEventResponder(type, respond);
    chart.registerEventHandler(CqEventType::MouseMove, [&] {
        ++heard;
        // The layout is requested later and not within the event. If it made another move event,
        // the two would call each other without end.
        context.postAction(diagram, [&] {
            chart.setRequireToVerifyLayout(true);
            diagram->repaint();
        });
    });
    pointAtEntry();
    settle();
    // Forgets the real moves of pointAtEntry(), so that what is counted from here can't come from
    // the pointer.
    heard = 0;
    const int layouts = chart.layouts;
    chart.reloadData();
    settle();
    EXPECT_EQ(heard, 0);
    // Exactly one layout, that of the reload. Another one would mean that the handler was called.
    EXPECT_EQ(chart.layouts, layouts + 1);
    EXPECT_TRUE(showsHint());
}

// The check is the assertion in pointAtEntry(): the tooltip has to show although each move asks
// for a layout, with or without new data.
TEST_F(LiveChart, hasTooltipsWhenTheHostAnswersEachMoveWithALayout)
{
    for (const bool reloads : {false, true}) {
        chart.registerEventHandler(CqEventType::MouseMove, [&] {
            if (reloads)
                chart.reloadData();
            chart.setRequireToVerifyLayout(true);
            diagram->repaint();
        });
        pointAtEntry();
    }
}

TEST_F(LiveChart, leavesTheTooltipOfItsHostAlone)
{
    // Has to outlive the responder's calls, which pass its address to the hint.
    CqHintInfo info;
    info.addRow("North", "1,234");
    chart.registerEventResponder(CqEventResponderType::MouseMove, [&info](CqEvent event) {
        cqGlobalHint.show({200, 200}, event.control, false, &info, true, {});
        return true;
    });
    pointAtEntry();
    chart.reloadData();
    settle();
    EXPECT_TRUE(showsHint());
    // The hint that still shows is the one of the host and not one that the chart put in its
    // place.
    EXPECT_FALSE(cqGlobalHint.isShownWithin(&chart));
}

// The plot is laid out again if the title needs another height, and not for each new text.
TEST_F(LiveChart, makesRoomForItsTitleWhenThatNeedsAnother)
{
    CqChartLabel& title = *chart.getTitle();
    const CqRect wholePlot = chart.plot;
    // Makes the change, lets the layout happen and gives the height that is left for the plot.
    const auto heightAfter = [&](auto change) {
        change();
        settle();
        return chart.plot.height;
    };
    const int plain = heightAfter([&] { title.setText("Sales"); });
    EXPECT_LT(plain, wholePlot.height);

    const int layouts = chart.layouts;
    EXPECT_EQ(heightAfter([&] { title.setText("Sales by region"); }), plain);
    EXPECT_EQ(chart.layouts, layouts) << "it has the room already";
    CqTextProperty large = title.getTextProperty();
    large.font.fontSize = 40;
    EXPECT_LT(heightAfter([&] { title.setTextProperty(large); }), plain);
    EXPECT_EQ(heightAfter([&] { title.setText(""); }), wholePlot.height);
    // The default text stands in for the empty one and takes room like it would.
    EXPECT_LT(heightAfter([&] { title.setDefaultText("Title"); }), plain);
    EXPECT_EQ(heightAfter([&] { title.setVisible(false); }), wholePlot.height);
}
