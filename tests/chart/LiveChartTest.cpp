#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"
#include "widgets/CqLegendCell.h"
#include "widgets/LiveDiagramTest.h"

namespace
{

/// Has only a title and a legend with one entry.
class NamingChart : public CqChart, public CqChartDataUser
{
public:
    NamingChart() : CqChart(this), CqChartDataUser(this) {}

    std::size_t obtainLegendCellSize() override { return 1; }
    std::string obtainLegendLabel(std::size_t) override { return "North"; }
    void _customLayout(CqRect rect) override
    {
        plot = rect;
        ++layouts;
    }
    void resetData() override {}
    void customPrepareData(CqChartDataProvider*) override {}
    void customReloadData() override {}

    CqRect plot;
    int layouts = 0;
};

class LiveChart : public LiveDiagramTest
{
protected:
    LiveChart() { settle(); }

    bool showsHint() { return cqGlobalHint.shouldShowForControl(view.get()); }
    /// The tooltip of the entry shows then.
    void pointAtEntry()
    {
        CqDesktop::movePointer(1000, 1000);
        const CqRect legend = chart.translateRectToParent(chart.getChartLegend()->getRect(), diagram);
        CqDesktop::movePointer(legend.x + 5, legend.y + 20); // enters
        CqDesktop::movePointer(legend.x + 6, legend.y + 20);
        ASSERT_TRUE(showsHint());
    }

    NamingChart& chart = add(new NamingChart, {0, 0, 400, 300});
};

} // namespace

TEST_F(LiveChart, hidesItsTooltipsWhenTheirDataGoOrTheWindowMoves)
{
    diagram->setRect({0, 0, 800, 600});
    settle();
    auto* const otherPage = new CqDiagram;
    context.addDiagram(otherPage);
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
        view->setDiagramOrigin({});
        settle();
    }
}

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
}

TEST_F(LiveChart, makesRoomForItsTitleWhenThatNeedsAnother)
{
    CqChartLabel& title = *chart.getTitle();
    const CqRect wholePlot = chart.plot;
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
    EXPECT_LT(heightAfter([&] { title.setDefaultText("Title"); }), plain);
    EXPECT_EQ(heightAfter([&] { title.setVisible(false); }), wholePlot.height);
}
