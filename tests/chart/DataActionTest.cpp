/*
 * Drives two linked charts with simulated pointer moves and clicks and checks what they highlight,
 * paint and report. The fixture puts both into one window and feeds them from one provider, whose
 * messages it collects in log. Input is queued, so a test moves or clicks, calls CqDesktop::run(),
 * and only then reads the highlighted column, the pixels or the log. Some tests delete a chart or
 * the view between these steps, to show that work still waiting copes with that.
 */
#include "SampleChart.h"
#include "SampleProvider.h"
#include "host/ViewWindow.h"

#include <cq.h>
#include <gtest/gtest.h>

namespace
{

/// Two linked charts in a window, each 400 x 300 pixels.
class LinkedCharts : public testing::Test
{
protected:
    LinkedCharts()
    {
        CqHostWindow::reset();
        view = new CqView;
        window = std::make_unique<ViewWindow>(view, 800, 300);
        diagram = new CqDiagram(&context);
        diagram->setRect({0, 0, 800, 300});
        context.addControl(view);
        context.addDiagram(diagram);
        for (SampleChart*& chart : charts) {
            chart = new SampleChart;
            chart->setDataProvider(&provider);
            // prepareData alone leaves the shown columns as they are; reloadData is what replaces
            // them.
            chart->prepareData();
            chart->reloadData();
            diagram->addChild(chart);
        }
        charts[0]->setRect({0, 0, 400, 300});
        charts[1]->setRect({400, 0, 400, 300});
        diagram->registerGlobalEventDiagram(&link);
        diagram->registerGlobalControlSpaceEventDiagram();
        // Whichever chart is pointed at, the answer names both, so a highlight in one reaches the
        // other, and showHint gives the linked chart a tooltip too.
        link.registerObtainLinkedChartsHandler_Highlight([this](CqChartLinkedAction*, bool& showHint) {
            showHint = true;
            return std::set<CqChartLinkedAction*>{charts[0], charts[1]};
        });
        context.setActiveDiagram(view, diagram);
        CqDesktop::run();
        // Set only after the first run, so nothing the provider tells during the set-up gets into
        // log.
        provider.m_listener = [this](const std::string& what) { log += what + "; "; };
    }
    ~LinkedCharts() override { diagram->unregisterGlobalEventDiagram(&link); }

    /// In the middle of a column of the first chart.
    POINT columnAt(std::size_t index)
    {
        // The first chart starts at the window's origin, so the column's coordinates serve as
        // pointer coordinates without an offset. Two pixels above the bottom edge also hits a low
        // column: one with y 200 and height 40 gives 238.
        const CqRect rect = charts[0]->columns()[index]->getRect();
        return {rect.x + rect.width / 2, rect.y + rect.height - 2};
    }

    // Members are destroyed in reverse order, so provider and link, declared ahead of context and
    // window, outlive both.
    SampleProvider provider{{SalesColumn::Region}, {SalesMeasure::Sales}};
    CqChartLinkedActionGlobalEventDiagram link;
    CqContext context;
    CqView* view;
    std::unique_ptr<ViewWindow> window;
    CqDiagram* diagram;
    SampleChart* charts[2];
    std::string log;
};

} // namespace

TEST_F(LinkedCharts, highlightWhatStandsForTheSameData)
{
    const POINT first = columnAt(0), second = columnAt(1);
    CqDesktop::movePointer(first.x, first.y);
    CqDesktop::run();
    EXPECT_EQ(charts[0]->highlightedColumn(), 0);
    EXPECT_EQ(charts[1]->highlightedColumn(), 0);
    CqDesktop::movePointer(second.x, second.y);
    CqDesktop::run();
    EXPECT_EQ(charts[1]->highlightedColumn(), 1);
    // No column lies in this corner, and -1 stands for no highlight.
    CqDesktop::movePointer(2, 2);
    CqDesktop::run();
    EXPECT_EQ(charts[1]->highlightedColumn(), -1);
}

// Which load while the pointer rests: the others hear of it with its next move.
TEST_F(LinkedCharts, keepTheirTooltipsOverNewData)
{
    const POINT first = columnAt(0);
    CqDesktop::movePointer(first.x, first.y);
    CqDesktop::run();
    ASSERT_TRUE(cqGlobalHint.isShownWithin(charts[0]));
    for (SampleChart* chart : charts)
        chart->reloadData();
    diagram->repaint();
    CqDesktop::run();
    EXPECT_TRUE(cqGlobalHint.isShownWithin(charts[0]));
    EXPECT_EQ(charts[0]->highlightedColumn(), 0);
    // One pixel to the right is a new move within the same column, enough to bring the second
    // chart up to date.
    CqDesktop::movePointer(first.x + 1, first.y);
    CqDesktop::run();
    EXPECT_EQ(charts[1]->highlightedColumn(), 0);
}

TEST_F(LinkedCharts, mayDieWhileTheyAreHighlighted)
{
    const POINT first = columnAt(0);
    CqDesktop::movePointer(first.x, first.y); // the highlight itself waits in the queue
    // Deleted before run(), so the waiting highlight must cope with a missing chart. Below, the
    // first chart goes while the pointer's leaving still waits. Nothing is expected explicitly;
    // the test passes by reaching its end.
    delete charts[1];
    CqDesktop::run();
    CqDesktop::movePointer(2, 2);
    delete charts[0];
    CqDesktop::run();
}

TEST_F(LinkedCharts, takeTheirTooltipsAlongWhenTheyLeaveThePage)
{
    const POINT first = columnAt(0);
    CqDesktop::movePointer(first.x, first.y);
    CqDesktop::run();
    // The removed chart stays alive and belongs to the test from here on, hence the delete at the
    // end.
    diagram->removeChild(charts[1]);
    CqDesktop::movePointer(2, 2);
    diagram->repaint();
    CqDesktop::run();
    // Counts the pixels in the second chart's half, x from 400 to 799, that are not white. Zero
    // means that neither the chart nor its tooltip was left behind.
    int left = 0;
    for (int y = 0; y < 300; ++y)
        for (int x = 400; x < 800; ++x)
            left += window->pixelAt(x, y) != "ffffff";
    EXPECT_EQ(left, 0);
    delete charts[1];
}

TEST_F(LinkedCharts, hideTheirTooltipsWhenTheirDataGo)
{
    const auto paintedOverSecond = [this] {
        int painted = 0;
        for (int y = 0; y < 300; ++y)
            for (int x = 400; x < 800; ++x)
                painted += window->pixelAt(x, y) == "b3b3b3"; // the tooltip's border
        return painted;
    };
    const POINT first = columnAt(0);
    CqDesktop::movePointer(first.x, first.y);
    CqDesktop::run();
    EXPECT_GT(paintedOverSecond(), 50);
    // The pointer does not move here. Unlike the chart under the pointer, which keeps its tooltip
    // over new data, the linked one has to drop its own.
    charts[1]->reloadData();
    diagram->repaint();
    CqDesktop::run();
    EXPECT_LT(paintedOverSecond(), 50);
}

TEST_F(LinkedCharts, tellOfNewDataOnlyWhenTheyShowThem)
{
    SampleProvider others{{SalesColumn::Country}, {SalesMeasure::Sales}};
    SampleChart& chart = *charts[0];
    const std::string name = chart.obtainLegendLabel(0);
    chart.setDataProvider(&others);
    chart.prepareData();
    // The new provider is set and prepared, yet legend and columns must still agree on the old
    // data until reloadData.
    EXPECT_EQ(chart.obtainLegendCellSize(), chart.columns().size());
    EXPECT_EQ(chart.obtainLegendLabel(0), name);
    for (int i = 0; i < 2; ++i) { // a second time without new data
        chart.reloadData();
        EXPECT_EQ(chart.columns().size(), others.obtainDimensionDataCount(&chart, 0));
        EXPECT_EQ(chart.obtainLegendLabel(0), others.obtainDimensionData(&chart, {0}));
    }
}

TEST_F(LinkedCharts, replaceTheColumnsOfAText)
{
    SampleProvider others{{SalesColumn::Product}, {SalesMeasure::Sales}};
    charts[1]->setDataProvider(&others);
    charts[1]->prepareData();
    charts[1]->reloadData();
    CqJsonObjectFactory factory;
    // The text comes from the chart with regions, but the provider stays the one with products.
    // Columns left from before the load would push the count of rectangles above the number of
    // products.
    charts[1]->loadJsonString(charts[0]->obtainJsonString(), &factory);
    CqDesktop::run();
    std::size_t shown = 0;
    for (CqObject* child : charts[1]->getChildren())
        shown += dynamic_cast<CqRectangle*>(child) != nullptr;
    EXPECT_EQ(shown, others.obtainDimensionDataCount(charts[1], 0));
}

TEST_F(LinkedCharts, tellTheHostOfClicks)
{
    const POINT second = columnAt(1);
    CqDesktop::movePointer(second.x, second.y);
    CqDesktop::click();
    CqDesktop::run();
    // Taking the log with std::exchange also empties it, so the next check sees only what follows.
    EXPECT_EQ(std::exchange(log, {}), "click [1] Americas; ");
    window->takeLog();
    CqDesktop::click(VK_RBUTTON);
    CqDesktop::run();
    EXPECT_EQ(window->takeLog(), "9 ");
    EXPECT_EQ(std::exchange(log, {}), "right click [1] Americas; ");

    for (const int button : {VK_LBUTTON, VK_RBUTTON}) {
        // Pressed over a column of the first chart and released at x 410, inside the second, which
        // starts at 400. That is no click for either button.
        CqDesktop::press(button);
        CqDesktop::movePointer(401, 290); // takes the press back
        CqDesktop::movePointer(410, 290);
        CqDesktop::release(button);
        CqDesktop::run();
        EXPECT_EQ(log, "") << button;
        CqDesktop::movePointer(second.x, second.y);
    }

    auto* const panel = new CqObject; // of the chart kind, added later than the toolbox
    panel->setRect({0, 0, 400, 30});
    // Were the panel painted over the toolbox, the pixel read below would be red.
    panel->setBackgroundColor({255, 0, 0, 1.0});
    charts[0]->addChild(panel);
    const CqRect button = charts[0]->getToolbox()->getItems().back()->getRect();
    CqDesktop::movePointer(button.x + 10, button.y + 10);
    CqDesktop::click();
    CqDesktop::run();
    EXPECT_EQ(log, "") << "the click was the toolbox's";
    EXPECT_EQ(window->pixelAt(button.x + 4, button.y + 4), "ececec") << "the toolbox shows over the panel";

    CqDesktop::movePointer(second.x, second.y);
    // The same click was reported at the start of the test; a condition that returns false
    // silences it.
    charts[0]->registerLeftClickActionTriggerCondition([] { return false; });
    CqDesktop::click();
    CqDesktop::run();
    EXPECT_EQ(log, "");
}

TEST(ClickedChart, mayLoseItsWindowWhileTheHostIsAsked)
{
    struct Provider : SampleProvider
    {
        void* obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath*) override
        {
            // The comma operator closes the window first and returns afterwards, so the chart gets
            // its answer when its view is already gone.
            return closeWindow(), nullptr;
        }
        std::function<void()> obtainDataLeftClickAction(CqChartDataUser*, CqChartDataPath*) override
        {
            return closeWindow(), [] {};
        }
        std::function<void()> closeWindow;
    };
    struct Scene : LinkedCharts
    {
        // testing::Test leaves TestBody pure virtual, so a fixture created by hand has to define
        // it.
        void TestBody() override {}
        bool losesWindow(int button)
        {
            // Turns false once the view is deleted, which the plain pointer could not tell. The
            // result is therefore true only if the provider was really asked.
            const CqAlive<CqView> open = view;
            Provider closing;
            closing.closeWindow = [this] { delete view; };
            charts[0]->setDataProvider(&closing);
            const POINT first = columnAt(0);
            CqDesktop::movePointer(first.x, first.y);
            CqDesktop::click(button);
            CqDesktop::run();
            // closing ends with this function but the chart does not, so it gets the fixture's
            // provider back.
            charts[0]->setDataProvider(&provider);
            return !open;
        }
    };
    // A new Scene for each button, because the view of the former one is gone.
    for (const int button : {VK_LBUTTON, VK_RBUTTON})
        EXPECT_TRUE(Scene().losesWindow(button)) << button;
}
