/*
 * Checks how a bar is divided among values: how many rectangles show, how wide they are, where
 * dots stand, and how the legend, hints and presses go with them. widths() forces a layout and
 * writes the visible rectangles as text, which the tests compare. The chart keeps its parts as
 * children from one layout to the next, so several tests lay it out again, give it other values or
 * labels, or load its own JSON text, to see that nothing is doubled or keeps a stale colour.
 */
#include "charts/strip/CqUniquenessChart.h"

#include "charts/strip/CqStripHint.h"
#include "charts/strip/CqUniquenessChartEllipsis.h"
#include "charts/strip/CqUniquenessChartHintLayer.h"
#include "render/CqLayoutHelper.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"
#include "widgets/CqRectangle.h"
#include "widgets/LiveDiagramTest.h"

#include <limits>
#include <set>

namespace
{

/// Its bar is 300 pixels wide.
struct Chart : CqUniquenessChart
{
    explicit Chart(std::vector<double> values = {}, int width = 325)
    {
        setPadding({});
        setRect({0, 0, width, 150});
        // Has to run before the values are moved away. The longest list here has 30 values, whose
        // labels run from 'a' to '~'.
        for (std::size_t i = 0; i < values.size(); ++i)
            addLabel(std::string(1, static_cast<char>('a' + i)));
        setValues(std::move(values));
    }

    template<class Part>
    std::vector<Part*> visible()
    {
        std::vector<Part*> parts;
        for (CqObject* child : getChildren())
            if (auto* const wanted = dynamic_cast<Part*>(child); wanted && wanted->getVisible())
                parts.push_back(wanted);
        return parts;
    }
    /// The widths of the rectangles, and where the dots are: "30 10 ... 10 ".
    std::string widths()
    {
        setRequireToVerifyLayout(true);
        layout();
        std::string text;
        const auto dots = visible<CqUniquenessChartEllipsis>();
        bool hasDots = false;
        for (CqRectangle* bar : visible<CqRectangle>()) {
            // The dots are written before the first rectangle to their right. When they stand
            // behind the last one they are missing from the text, so the diverse chart below
            // checks for them separately.
            if (!hasDots && !dots.empty() && bar->getRect().x > dots[0]->getRect().x) {
                text += "... ";
                hasDots = true;
            }
            text += std::to_string(bar->getRect().width) + " ";
        }
        return text;
    }
};

std::string times(int count, const std::string& text)
{
    std::string all;
    for (int i = 0; i < count; ++i)
        all += text;
    return all;
}

class UniquenessChart : public LiveDiagramTest
{
};

} // namespace

TEST_F(UniquenessChart, showsTheMoreValuesTheMoreTheyAreAlike)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const std::string tail = "... 10 10 10 10 10 ";
    // Rectangles share the 300 pixels less 1 between neighbours, cut to whole pixels: 520 of 1000
    // gets 299 * 0.52 = 155.48, so 155, and six equal ones get 295 / 6, so 49. Small values are
    // widened to 10. The deviations are divided by the number of values, 8. As they grow, fewer
    // rectangles stand before the dots: five at 3.8, three at 19.4, two at 130.7.
    const struct
    {
        const char* what;
        std::vector<double> values;
        std::string widths;
    } cases[] = {
        {"equal ones", std::vector<double>(30, 5.0), times(19, "10 ") + tail},
        {"no more than there are", std::vector<double>(6, 5.0), times(6, "49 ")},
        {"without a size", std::vector<double>(6, 0.0), times(6, "10 ")},
        {"a deviation of 19.4", {60, 20, 5, 1, 1, 1, 1, 1}, "138 52 20 " + tail},
        {"of 3.8", {12, 7, 3, 1, 1, 1, 1, 1}, "97 60 31 10 10 ... 10 10 10 "},
        {"of 130.7", {400, 30, 5, 1, 1, 1, 1, 1}, "189 23 " + tail},
        {"few", {520, 480}, "155 143 "},
        {"one of them hardly ever", {90, 30, 1}, "215 71 10 "},
        {"five very different answers", {900, 500, 200, 90, 10}, "152 84 33 14 10 "},
        {"missing ones", {nan, nan}, "10 10 "},
        {"none", {}, ""},
    };
    for (const auto& c : cases) {
        Chart chart(c.values);
        EXPECT_EQ(chart.widths(), c.widths) << c.what;
        EXPECT_EQ(chart.widths(), c.widths) << "again";
    }
    Chart diverse({12, 7, 3, 1, 1, 1, 1, 1});
    diverse.setMode(CqUniquenessChartMode::Diverse);
    EXPECT_EQ(diverse.widths(), "127 78 39 10 10 ");
    EXPECT_EQ(diverse.visible<CqUniquenessChartEllipsis>().size(), 1u);
    diverse.setValues({3, 1});
    EXPECT_EQ(diverse.widths(), "224 74 ");
    EXPECT_TRUE(diverse.visible<CqUniquenessChartEllipsis>().empty()) << "nothing is left out";
    // Nothing is compared here: with so little room, the layout just has to finish.
    Chart narrow({12, 7, 3}, 60);
    narrow.widths();
}

TEST_F(UniquenessChart, explainsItsColours)
{
    Chart chart({12, 7, 3, 1, 1, 1, 1, 1});
    chart.widths();
    std::vector<CqLegend*> legends = chart.visible<CqLegend>();
    // The chart's general legend is taken out, which leaves the one whose first four cells repeat
    // the colours of the first four rectangles.
    std::erase(legends, chart.getChartLegend());
    ASSERT_EQ(legends.size(), 1u);
    const std::vector<CqRectangle*> bars = chart.visible<CqRectangle>();
    for (std::size_t i = 0; i < 4; ++i)
        EXPECT_EQ(legends[0]->obtainLegendCellColor(i), bars[i]->getColor());
    EXPECT_EQ(legends[0]->getDelegate()->obtainLegendCellSize(), 4u);
    EXPECT_EQ(legends[0]->getDelegate()->obtainLegendLabel(1), "b");
    EXPECT_EQ(legends[0]->getArrangement(), CqArrangement::Horizontal);
    EXPECT_EQ(legends[0]->getRect().y + legends[0]->getRect().height, 150);

    // Long names stand one below the other.
    const std::vector<std::string> names = chart.getLabels();
    chart.setLabels(std::vector<std::string>(8, "an entry with a long name"));
    chart.widths();
    // Asks the legend found before the labels changed, so a new layout has to keep that object.
    EXPECT_EQ(legends[0]->getArrangement(), CqArrangement::Vertical);
    chart.setLabels(names);

    // Other values have the colours that they have in a new chart.
    Chart fresh({3, 12, 7, 1, 1, 1, 1, 1});
    fresh.widths();
    // Other values are laid out first, so that colours left over from them could be noticed in the
    // comparison with the fresh chart.
    chart.setValues({12, 7, 3, 1, 1, 1, 1, 1});
    chart.widths();
    chart.setValues(fresh.getValues());
    chart.widths();
    EXPECT_EQ(chart.visible<CqRectangle>()[0]->getColor(), fresh.visible<CqRectangle>()[0]->getColor());
    chart.setValues({12, 7, 3, 1, 1, 1, 1, 1});

    // A text brings rectangles and a legend of its own.
    const std::string text = chart.obtainJsonString();
    CqJsonObjectFactory factory;
    chart.loadJsonString(text, &factory);
    EXPECT_EQ(chart.widths(), "97 60 31 10 10 ... 10 10 10 ");
    // The general legend and the chart's own: the parts read from the text have to replace the
    // present ones, not join them.
    EXPECT_EQ(chart.visible<CqLegend>().size(), 2u);
    EXPECT_EQ(chart.visible<CqUniquenessChartHintLayer>().size(), 1u);
}

TEST_F(UniquenessChart, tellsCountsOfAnySize)
{
    Chart chart({4.1e9, 3});
    chart.widths();
    // Above the signed 32-bit range, the count still has to appear with its digits in full.
    EXPECT_EQ(chart.visible<CqUniquenessChartHintLayer>().at(0)->getBarRects().at(0).m_value, "4100000000");
}

TEST_F(UniquenessChart, passesPressesToItsValues)
{
    Chart& chart = add(new Chart, {0, 100, 325, 150});
    std::string log;
    for (const char* name : {"a", "b", "c", "d", "e", "f"}) {
        chart.addLabel("one of several"); // which they may share
        chart.addValue(1)->registerEventHandler(CqEventType::MouseDown, [&log, name] { log += name; });
    }
    settle();
    const auto pressAt = [&](int x, int y) {
        CqDesktop::movePointer(x, y);
        CqDesktop::run();
        CqDesktop::movePointer(x, y + 1);
        CqDesktop::run();
        const bool isHintShown = cqGlobalHint.getLastShowingControl() != nullptr;
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
        return std::exchange(log, {}) + (isHintShown ? "!" : "");
    };
    // Rectangles are 49 wide with 1 pixel between them, so x 30 is in the first and x 90 in the
    // second. Their labels are equal, so the press has to find its node by the value's place.
    EXPECT_EQ(pressAt(30, 130), "a!");
    EXPECT_EQ(pressAt(90, 130), "b!");
    EXPECT_EQ(pressAt(30, 105), "") << "above the bar";
}

TEST(StripHint, showsANameWithLineBreaksBesideItsValue)
{
    const CqHintRowInfo row = cqStripHint("Roads\r\nand\nbridges", "7").rowInfos.front();
    CqLayoutHelper& measurer = cqSharedLayoutHelper();
    // The name has three lines and the value one, so equal heights mean that the line breaks no
    // longer count.
    EXPECT_EQ(measurer.getTextSize(row.category, row.categoryProperty).height,
              measurer.getTextSize(row.value, row.valueProperty).height);
}

TEST(UniquenessChartEllipsis, showsOnADarkPage)
{
    CqObject page;
    page.setBackgroundColor({0, 0, 0});
    page.setRect({0, 0, 60, 10});
    auto* const dots = new CqUniquenessChartEllipsis;
    dots->setRect(page.getRect());
    page.addChild(dots);
    PixelCanvas canvas;
    page.paint(canvas.config(), page.getRect());
    std::set<std::string> colors;
    for (int x = 0; x < 60; ++x)
        colors.insert(canvas.at(x, 5));
    // The row crosses the whole page. Dots in the black of the ground would leave a single colour
    // in the set.
    EXPECT_GT(colors.size(), 1u);
}
