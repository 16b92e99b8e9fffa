/*
 * Lays out density charts and checks which bins their values fall into, how the strip and the two
 * labels below it share the height, and which node gets a mouse press. The local chart drops its
 * padding, so that strip pixels follow from the rectangle alone, and finds its parts by type. Its
 * bins() forces a layout before it reads the panel, and the tests in a live diagram also call it
 * to bring new values to the screen. A value gets an event node from addValue(), while setValues()
 * brings bare numbers and discards the former nodes.
 */
#include "charts/strip/CqDensityChart.h"

#include "charts/strip/CqDensityChartBottomLabels.h"
#include "charts/strip/CqDensityChartPanel.h"
#include "foundation/CqAlive.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLabel.h"
#include "widgets/LiveDiagramTest.h"

#include <limits>

namespace
{

struct Chart : CqDensityChart
{
    Chart() { setPadding({}); }

    template<class Part>
    Part& part()
    {
        for (CqObject* child : getChildren())
            if (auto* const wanted = dynamic_cast<Part*>(child))
                return *wanted;
        throw std::logic_error("a part is missing");
    }
    /// "7: 2 first; ": each bin that holds something.
    std::string bins()
    {
        setRequireToVerifyLayout(true);
        layout();
        std::string text;
        const auto& data = part<CqDensityChartPanel>().getFrequency();
        for (std::size_t i = 0; i < data.size(); ++i)
            if (data[i].m_frequency > 0)
                text += std::to_string(i) + ": " + std::to_string(data[i].m_frequency) + " "
                    + data[i].m_description + "; ";
        return text;
    }
};

class DensityChart : public LiveDiagramTest
{
};

} // namespace

TEST_F(DensityChart, findsTheBinsOfItsValues)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    // The maximum belongs to the last bin, so 100 lands in 99, while 100.1 and -0.1 are counted
    // nowhere. The case of 0.7 is about rounding: bins are 0.1 wide, and 0.7 / 0.1 is slightly
    // less than 7 in doubles, so cutting off the fraction would give bin 6.
    const struct
    {
        const char* what;
        // Ranges without an extent still start at min: with 50 and 10, the value 149 is expected
        // in bin 99, as if bins of width 1 began at 50. With 5 and 5, the value 5 goes to bin 99
        // and 4 is left out.
        double min, max;
        std::vector<double> values;
        const char* bins;
    } cases[] = {
        {"the ends", 0, 100, {0, 100, 100.1, -0.1}, "0: 1 a; 99: 1 b; "},
        {"a narrow range", 0, 0.01, {0, 0.01, 0.5}, "0: 1 a; 99: 1 b; "},
        {"numbers too large for fractions", 0, 1e17, {0, 1e17}, "0: 1 a; 99: 1 b; "},
        {"several, the first without a name", 0, 100, {50, 50.9, nan}, "50: 2 a; "},
        {"by their summed bounds", 0, 10, {0.7}, "7: 1 a; "},
        {"ends in the wrong order", 50, 10, {50, 149}, "0: 1 a; 99: 1 b; "},
        {"one place", 5, 5, {5, 4}, "99: 1 a; "},
    };
    for (const auto& c : cases) {
        Chart chart;
        chart.setRect({0, 0, 100, 50});
        chart.setMinValue(c.min);
        chart.setMaxValue(c.max);
        chart.setValues(c.values);
        chart.setValueDescription({"a", "b", "c"});
        EXPECT_EQ(chart.bins(), c.bins) << c.what;
    }
}

TEST_F(DensityChart, standsAboveItsLabels)
{
    Chart chart;
    chart.setRect({0, 0, 300, 200});
    chart.setChartHeight(120);
    chart.setLeftLabel("from");
    chart.setRightLabel("to");
    chart.layout();
    EXPECT_EQ(show(chart.part<CqDensityChartPanel>().getRect()), "0 0 300 120");
    auto& labels = chart.part<CqDensityChartBottomLabels>();
    EXPECT_EQ(show(labels.getRect()), "0 120 300 50");
    const CqRect right = labels.getChild(1)->getRect();
    EXPECT_EQ(right.x + right.width, 300);
    EXPECT_EQ(dynamic_cast<CqLabel&>(*labels.getChild(0)).getText(), "from");
}

TEST_F(DensityChart, sharesItsHeightWithItsLabels)
{
    const std::string longText = "a name that is much too long for such a small chart, and for others";
    const struct
    {
        const char* what;
        std::string left, right;
        int height;
        // A label counts as cut when it takes at least half of the width, 150 / 2 = 75.
        bool showsLabels, cutsLeft, cutsRight;
    } cases[] = {{"short", "from", "to", 100, true, false, false},
                 {"one", "", "to", 100, true, false, false},
                 {"none", "", "", 100, false, false, false},
                 {"the left one long", longText, "to", 100, true, true, false},
                 {"the right one long", "from", longText, 100, true, false, true},
                 {"both long", longText, longText, 100, true, true, true},
                 {"too low", "from", "to", 20, false, false, false}};
    for (const auto& c : cases) {
        Chart chart;
        chart.setRect({0, 0, 150, c.height});
        chart.setLeftLabel(c.left);
        chart.setRightLabel(c.right);
        chart.layout();
        const CqRect strip = chart.part<CqDensityChartPanel>().getRect();
        auto& labels = chart.part<CqDensityChartBottomLabels>();
        EXPECT_EQ(strip.height < c.height, c.showsLabels) << c.what;
        // This holds without labels too: their part then has a height of 0 and the strip takes the
        // whole chart.
        EXPECT_EQ(strip.height + labels.getRect().height, c.height) << c.what;
        if (!c.showsLabels)
            continue;
        const CqRect left = labels.getChild(0)->getRect(), right = labels.getChild(1)->getRect();
        EXPECT_LE(left.y + left.height, labels.getRect().height) << c.what;
        EXPECT_LE(left.x + left.width, right.x) << c.what;
        EXPECT_EQ(right.x + right.width, 150) << c.what;
        EXPECT_EQ(left.width >= 75, c.cutsLeft) << c.what;
        EXPECT_EQ(right.width >= 75, c.cutsRight) << c.what;
    }
}

TEST_F(DensityChart, passesPressesToItsValues)
{
    Chart& chart = add(new Chart, {20, 100, 100, 50});
    std::string log;
    const auto addValue = [&](double value, const std::string& name) {
        chart.addValue(value)->registerEventHandler(CqEventType::MouseDown, [&log, name] { log += name; });
        chart.addValueDescription(name);
    };
    chart.setMaxValue(100.0);
    chart.setHighlightable(true);
    addValue(10, "a");
    addValue(30, "b");
    settle();
    // The chart begins at x 20 and shows 100 units on 100 pixels, so a value v lies at 20 + v: 30
    // at x 50, 10 at x 30. The result is what the handlers logged, then "!" if a hint was showing.
    const auto pressAt = [&](int x) {
        CqDesktop::movePointer(x, 120);
        CqDesktop::run();
        CqDesktop::movePointer(x, 121);
        CqDesktop::run();
        // Read before the click, because a handler may delete the chart, as the last one of this
        // test does.
        const bool isHintShown = cqGlobalHint.getLastShowingControl() != nullptr;
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
        return std::exchange(log, {}) + (isHintShown ? "!" : "");
    };
    EXPECT_EQ(pressAt(50), "b!");
    EXPECT_EQ(pressAt(51), "");
    EXPECT_EQ(pressAt(30), "a!");
    // The first record shares its name with the value 10, so a press has to find its node without
    // relying on the description.
    const std::pair<const char*, const char*> records[] = {{"a", "1"}, {"", "2"}, {"", "3"}};
    for (int i = 0; i < 3; ++i) { // that look alike
        chart.addValue(50 + 10 * i)->registerEventHandler(CqEventType::MouseDown, [&log, &records, i] {
            log += records[i].second;
        });
        chart.addValueDescription(records[i].first);
    }
    chart.bins();
    EXPECT_EQ(pressAt(70) + pressAt(80) + pressAt(90), "1!23") << "two have nothing to tell";

    chart.setValues({10}); // has no node
    settle();
    chart.bins();
    EXPECT_EQ(pressAt(30), "!");
    CqObject* const node = chart.addValue(60);
    chart.setValueDescription({"a", "c"});
    // Deletes the chart while one of its nodes handles the press. The click has to survive that,
    // and since the reference dangles afterwards, the test asks the diagram whether the chart has
    // left.
    node->registerEventHandler(CqEventType::MouseDown, [&chart] { delete &chart; });
    chart.bins();
    pressAt(80);
    EXPECT_EQ(diagram->getChildrenCount(), 0u);
}

// As with live data: each refresh brings new values.
TEST_F(DensityChart, letsTheNodesOfFormerValuesGo)
{
    Chart& chart = add(new Chart, {0, 0, 100, 50});
    chart.setMaxValue(100.0);
    const auto addValues = [&chart] {
        const CqAlive<CqObject> first = chart.addValue(10);
        chart.addValue(20);
        return first;
    };
    const CqAlive<CqObject> former = addValues();
    chart.bins();
    chart.setValues({});
    EXPECT_FALSE(former);
    const CqAlive<CqObject> next = addValues();
    int presses = 0;
    next.get()->registerEventHandler(CqEventType::MouseDown, [&presses] { ++presses; });
    // The value 10 lies at x 10. The new node exists already, but until the next layout the strip
    // still shows the former bins, so the click must not reach it.
    CqDesktop::movePointer(10, 10);
    CqDesktop::click(VK_LBUTTON);
    EXPECT_EQ(presses, 0) << "the former value still shows";
    chart.bins();
    CqDesktop::click(VK_LBUTTON);
    EXPECT_EQ(presses, 1);
    // Emptying the vector directly bypasses setValues(), so the next addValue() has to drop the
    // nodes left over and keep the new ones.
    chart.getValues().clear();
    EXPECT_TRUE(addValues());
    EXPECT_FALSE(next);
}

TEST_F(DensityChart, showsANewColourAtOnce)
{
    Chart& chart = add(new Chart, {0, 0, 100, 50});
    chart.setMaxValue(100.0);
    chart.setValues({10});
    settle();
    CqPropertyAccessor(&chart).updateValue("m_color", CqColor(1, 2, 3));
    settle();
    EXPECT_EQ(host.pixelAt(10, 10), "010203");
}
