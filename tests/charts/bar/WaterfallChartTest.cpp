/*
 * Checks how a waterfall chart turns a table of steps into bars, an axis range, connecting lines,
 * colours, a legend and figures. A table comes from steps or groupedSteps, gets its openings from
 * makeSteps or by hand, and goes into a WaterfallPage, which takes the chart through preparing,
 * reloading and layout. After that a test changes settings, size or data on the live chart and
 * lays it out again, or reloads it. The helpers bars and legend flatten the result to text, so
 * that a whole chart can be compared with one string. The later tests sweep through widths,
 * because the pixels decide which figures find room.
 */
#include "SampleAxisProvider.h"
#include "api/general.h"
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartResetType.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartDataView.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "foundation/showValues.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "render/CqDigits.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdio>

namespace
{

// Makes the two axes public for the tests and gives the data view in its own type.
class Waterfall : public CqWaterfallChart
{
public:
    // Takes the first view of the chart. With no view, at throws, and with one of another kind the
    // cast to a reference throws std::bad_cast, so a test stops here instead of going on with a
    // wrong object.
    CqWaterfallChartDataView& view()
    {
        return dynamic_cast<CqWaterfallChartDataView&>(*getAxisChartDataViews().at(0));
    }
    using CqXYAxisChart::m_xAxis;
    using CqXYAxisChart::m_yAxis;
};

/// A chart of 600 by 400.
struct WaterfallPage
{
    // Takes the table by value and moves it on. A test that changes the data later has to do so in
    // provider.m_table, as its own table no longer has any effect on the chart.
    explicit WaterfallPage(SampleAxisTable table) : provider(std::move(table))
    {
        context.addDiagram(diagram);
        diagram->addChild(chart);
        chart->setRect({0, 0, 600, 400});
        chart->setDataProvider(&provider);
        reload();
    }
    // Goes the whole way from the data to the rectangles. Where only a size, a title or a colour
    // has changed, the tests below get by with layout alone.
    void reload()
    {
        chart->prepareData();
        chart->reloadData();
        chart->layout();
    }

    // Declared before the context, and so destroyed after it, because members go in reverse order
    // and the chart was given the address of this one.
    SampleAxisProvider provider;
    CqContext context;
    CqDiagram* diagram = new CqDiagram;
    Waterfall* chart = new Waterfall;
};

// Takes one inner row for each category, with a number for each group or a single one without
// groups. The names run from a to z and begin again, so index 26 is another a. Where each step
// begins is left to makeSteps or to the test.
SampleAxisTable steps(std::vector<std::vector<double>> data)
{
    SampleAxisTable table;
    for (std::size_t i = 0; i < data.size(); ++i)
        table.categories.push_back(std::string(1, static_cast<char>('a' + i % 26)));
    table.values = {{"Sum", CqAxisChartType::Bar, std::move(data), {}}};
    return table;
}

/// Two groups in each of three categories, but Y not in the second one.
SampleAxisTable groupedSteps(CqChartValueOperation operation)
{
    SampleAxisTable table = steps({{10, 20}, {5}, {-4, 8}});
    table.groups = {"X", "Y"};
    // Runs side by side with the rows of the data: the row {5} goes with {0}, so the 5 belongs to
    // X, and Y has no number there.
    table.groupsOfCategories = {{0, 1}, {0}, {0, 1}};
    table.makeSteps(operation);
    return table;
}

/// Each bar by its tooltip's title, from where to where, and the tooltip's rows.
std::string bars(Waterfall& chart)
{
    std::string text;
    for (const auto& [slot, bar] : chart.view().getStackedBars()) {
        text += bar->getHintInfo().title + ":";
        for (const CqStackedBarSegment* segment : bar->getSegments()) {
            // The offset counts from the bar's open value, and the segment's value keeps its sign,
            // so a fall reads downwards: 100 with offset 0 and value -30 gives 100..70. A bar
            // without segments leaves just its title and the colon.
            const double start = bar->getOpenValue() + segment->getOpenOffset();
            text +=
                " " + cqDoubleToString(start, 0) + ".." + cqDoubleToString(start + segment->getValue(), 0);
        }
        for (const CqHintRowInfo& row : bar->getHintInfo().rowInfos)
            text += " [" + row.category + " " + row.value + "]";
        text += "\n";
    }
    return text;
}

// Writes only the red part of each colour, so colours that a test wants to tell apart must differ
// in red.
std::string legend(Waterfall& chart)
{
    std::string text;
    for (std::size_t i = 0; i < chart.obtainLegendCellSize(); ++i) {
        CqColor color;
        EXPECT_TRUE(chart.obtainLegendSymbolColor(i, color));
        text += chart.obtainLegendLabel(i) + " " + std::to_string(color.R) + ", ";
    }
    return text;
}

} // namespace

TEST(WaterfallChart, makesABarOfEachStep)
{
    // The steps add up: 0 + 100, then 100 - 30 = 70, then 70 + 50 = 120, which is also the total.
    SampleAxisTable plain = steps({{100}, {-30}, {50}});
    plain.makeSteps();
    SampleAxisTable changes = plain;
    // Here the data are levels, and the steps are their differences: 7 - 0 = 7, 9 - 7 = 2 and 4 -
    // 9 = -5. The total is the last level, 4, and not the sum of the levels, 20.
    changes.values[0].data = {{7}, {9}, {4}};
    changes.makeSteps(CqChartValueOperation::ChangeFromPrevious);
    // Both this table and the next one lack the third category, given as value 0 and category 2.
    // Its 50 still stands in the data, yet the total has to be 70, and the slot keeps its title
    // without a bar.
    SampleAxisTable gap = plain;
    gap.gaps = {{0, 2}}; // filled by the host: the total is what the step before has left
    SampleAxisTable missing = plain;
    missing.nulls = {{0, 2}};
    // With groups, a subtotal closes each category and no total follows. As plain values, the
    // missing Y leaves an empty slot in b. As changes, the first category has nothing before it
    // and shows only its subtotal of 30, while the missing Y counts as 0: it falls by 20, from 25
    // to 5, and rises by 8 in c, from -4 to 4.
    const struct
    {
        SampleAxisTable table;
        const char* bars;
    } cases[] = {
        {plain,
         "a: 0..100 [Sum +100]\nb: 100..70 [Sum -30]\nc: 70..120 [Sum +50]\nTotal: 0..120 [Sum 120]\n"},
        {gap, "a: 0..100 [Sum +100]\nb: 100..70 [Sum -30]\nc:\nTotal: 0..70 [Sum 70]\n"},
        {missing, "a: 0..100 [Sum +100]\nb: 100..70 [Sum -30]\nc:\nTotal: 0..70 [Sum 70]\n"},
        {changes,
         "a: 0..7 [Sum (a) 7] [Sum change +7]\n"
         "b: 7..9 [Sum (a) 7] [Sum (b) 9] [Sum change +2]\n"
         "c: 9..4 [Sum (b) 9] [Sum (c) 4] [Sum change -5]\nTotal: 0..4 [Sum 4]\n"},
        {groupedSteps(CqChartValueOperation::Value),
         "X (a): 0..10 [Sum +10]\nY (a): 10..30 [Sum +20]\na: 0..30 [Sum 30]\n"
         "X (b): 30..35 [Sum +5]\nY (b):\nb: 0..35 [Sum 35]\n"
         "X (c): 35..31 [Sum -4]\nY (c): 31..39 [Sum +8]\nc: 0..39 [Sum 39]\n"},
        {groupedSteps(CqChartValueOperation::ChangeFromPrevious),
         "a: 0..30 [Sum 30]\n"
         "X (b): 30..25 [Sum (a) 10] [Sum (b) 5] [Sum change -5]\n"
         "Y (b): 25..5 [Sum (a) 20] [Sum (b) 0] [Sum change -20]\nb: 0..5 [Sum 5]\n"
         "X (c): 5..-4 [Sum (b) 5] [Sum (c) -4] [Sum change -9]\n"
         "Y (c): -4..4 [Sum (b) 0] [Sum (c) 8] [Sum change +8]\nc: 0..4 [Sum 4]\n"},
    };
    for (const auto& c : cases) {
        WaterfallPage page(c.table);
        EXPECT_EQ(bars(*page.chart), c.bars);
    }
}

// The value's name would be taken for that of a category, but where there is only one.
TEST(WaterfallChart, namesNoCategoryAfterItsValueBesideOthers)
{
    // The only category, being nameless, gets the title Sum from its value. Beside the category a,
    // the nameless one keeps its empty title, so its line begins with the colon.
    SampleAxisTable one = steps({{100}}), several = steps({{100}, {-30}});
    one.categories = {""};
    several.categories = {"a", ""};
    for (SampleAxisTable* table : {&one, &several})
        table->makeSteps();
    EXPECT_EQ(bars(*WaterfallPage(one).chart), "Sum: 0..100 [Sum +100]\nTotal: 0..100 [Sum 100]\n");
    EXPECT_EQ(bars(*WaterfallPage(several).chart),
              "a: 0..100 [Sum +100]\n: 100..70 [Sum -30]\nTotal: 0..70 [Sum 70]\n");
}

TEST(WaterfallChart, showsEachStepWhole)
{
    // The openings are set by hand, one for each number of the data: 100 - 20 = 80, then 80 - 10 =
    // 70. No end is higher than 80, so an axis made from the ends alone would cut off the first
    // step.
    SampleAxisTable balance = steps({{-20}, {-10}});
    balance.values[0].openings = {{100}, {80}};
    SampleAxisTable reversed = balance;
    reversed.type = CqChartDataType::Number;
    reversed.setting.m_settingFlag3 = true;
    // These openings fit steps that run from the last row to the first: 100 - 10 = 90, then 90 -
    // 20 = 70. The axis must come out the same as for balance.
    reversed.values[0].openings = {{90}, {100}};
    SampleAxisTable debts = balance;
    // The mirror image below zero: -100 + 20 = -80, then -80 + 10 = -70. The lowest point is again
    // the first opening and not an end.
    debts.values[0].data = {{20}, {10}};
    debts.values[0].openings = {{-100}, {-80}};
    SampleAxisTable grouped = groupedSteps(CqChartValueOperation::Value);
    // X now falls from 110 to 100, and Y goes from 30 to 50. The highest point is an opening
    // within a group, so the axis has to reach beyond 110, which it does with 150.
    grouped.values[0].data[0] = {-10, 20};
    grouped.values[0].openings[0] = {110, 30};
    SampleAxisTable prices = balance; // each day opens where it wants
    prices.values[0].data = {{20}, {-162}};
    // The first step goes from 60 to 80, the second from 200 to 38. As no end is above 80, the 200
    // on the axis can only come from an opening.
    prices.values[0].openings = {{60}, {200}};
    const struct
    {
        SampleAxisTable table;
        double lowest;
        double highest;
    } cases[] = {
        {balance, 0, 100}, {reversed, 0, 100}, {debts, -100, 0}, {grouped, 0, 150}, {prices, 0, 200}};
    for (const auto& c : cases) {
        WaterfallPage page(c.table);
        EXPECT_EQ(page.chart->m_yAxis->getMinValue(), c.lowest);
        EXPECT_EQ(page.chart->m_yAxis->getMaxValue(), c.highest);
    }
}

TEST(WaterfallChart, doesNotStackAfterAChartThatDid)
{
    CqBarChart former;
    former.getYAxisProperty()->setIsStacked(true);
    former.getYAxisProperty()->setIs100PercentStacked(true);
    SampleAxisTable table = steps({{1000}, {-300}});
    table.makeSteps();
    WaterfallPage page(table);
    // Resetting with All hands on the settings of the former chart, stacking included. The reload
    // that follows builds axis and bars under these settings, which this kind of chart has to
    // disregard.
    page.chart->customResetProperties(CqChartResetType::All, &former);
    page.reload();
    EXPECT_EQ(page.chart->m_yAxis->getMaxValue(), 1000.0);
    const auto& bars = page.chart->view().getStackedBars();
    // The steps are 300 and 1000 high, so ten times the one height equals three times the other.
    // The tolerance of 20 amounts to 2 pixels in the lower bar.
    EXPECT_NEAR(bars.at(1)->getSegments().at(0)->getRect().height * 10, bars.at(0)->getRect().height * 3, 20);
    std::string text;
    // The tick labels have to disregard the setting too: a share would be written differently from
    // the plain 200.
    page.chart->axisTickLabelViewObtainTickLabel(page.chart->view().getYAxisTickLabelView(), 200, text);
    EXPECT_EQ(text, "200");
    EXPECT_TRUE(page.chart->getYAxisProperty()->getIs100PercentStacked()) << "for the next chart kind";
}

TEST(WaterfallChart, connectsEachEndWithTheNextStep)
{
    // The levels after the steps are 10, 10, 20 and 20. A step of zero does not break a line: the
    // one at 10 runs from the first bar to the end of the third, which starts there, and the one
    // at 20 from the third to the fourth. A line for each pair of neighbours would make three.
    SampleAxisTable table = steps({{10}, {0}, {10}, {0}});
    table.makeSteps();
    WaterfallPage page(table);
    // The total would be a fifth bar and prolong the line at 20.
    page.chart->getWaterfallChartProperty()->setShowTotalBar(false);
    for (const bool isVertical : {true, false}) {
        page.chart->setIsYAxisVertical(isVertical);
        page.chart->layout();
        CqWaterfallChartDataView& view = page.chart->view();
        std::vector<double> starts, ends;
        for (const auto& [slot, bar] : view.getStackedBars()) {
            const CqDoubleRect rect = bar->getActualRect();
            // The categories run along x if the Y axis is vertical and along y if not, so each
            // bar's start and end are taken in that direction.
            starts.push_back(isVertical ? rect.x : rect.y);
            ends.push_back(starts.back() + (isVertical ? rect.width : rect.height));
        }
        const auto& lines = view.getConnectLines();
        ASSERT_EQ(starts.size(), 4u);
        ASSERT_EQ(lines.size(), 2u) << "one for each level";
        EXPECT_DOUBLE_EQ(lines[0].start, starts[0]);
        EXPECT_DOUBLE_EQ(lines[0].end, ends[2]);
        EXPECT_DOUBLE_EQ(lines[1].start, starts[2]);
        EXPECT_DOUBLE_EQ(lines[1].end, ends[3]);
        const CqDoubleRect first = view.getStackedBars().at(0)->getSegments().at(0)->getActualRect();
        const CqRect bar = view.getStackedBars().at(0)->getRect();
        // The segment's rectangle is relative to its bar, so both positions are added. The first
        // step ends at the upper edge of its segment, or at the right edge when the bars lie,
        // which is why the width is added only there.
        EXPECT_NEAR(lines[0].level, isVertical ? bar.y + first.y : bar.x + first.x + first.width, 1e-6);
    }
}

TEST(WaterfallChart, endsItsLinesAtThePlot)
{
    // The levels are 100, 70, 10 and 90, the last one leading to the total. With an axis from 50
    // to 80, two of them lie above the plot and one below.
    SampleAxisTable table = steps({{100}, {-30}, {-60}, {80}});
    table.makeSteps();
    WaterfallPage page(table);
    page.chart->getYAxisProperty()->setAutoAxisRange(false);
    page.chart->getYAxisProperty()->setCustomMinAxisValue(50);
    page.chart->getYAxisProperty()->setCustomMaxAxisValue(80);
    for (const bool isVertical : {true, false}) {
        page.chart->setIsYAxisVertical(isVertical);
        page.chart->layout();
        const auto& lines = page.chart->view().getConnectLines();
        ASSERT_EQ(lines.size(), 1u) << "only 70 lies in the range";
        const CqRect view = page.chart->view().getRect();
        // The level is measured within the view. Both comparisons are strict, so a line on the
        // very edge would fail as well.
        EXPECT_GT(lines[0].level, 0.0);
        EXPECT_LT(lines[0].level, isVertical ? view.height : view.width);
    }
}

TEST(WaterfallChart, explainsItsColors)
{
    SampleAxisTable one = steps({{100}, {-30}});
    SampleAxisTable two = one;
    // The second value has the same name and data, so in the legend only the colour tells the two
    // apart.
    two.values.push_back(two.values[0]);
    one.makeSteps();
    two.makeSteps();
    const SampleAxisTable grouped = groupedSteps(CqChartValueOperation::Value);
    // A single value without colours by sign has nothing to explain, so its legend is empty even
    // though the total shows. With groups the entry is called Subtotal, and it stays when the
    // total bar is turned off.
    const struct
    {
        const SampleAxisTable& table;
        bool usesSigns;
        bool hasTotal;
        const char* legend;
    } cases[] = {
        {one, true, true, "Increase 51, Decrease 255, Total 207, "},
        {one, true, false, "Increase 51, Decrease 255, "},
        {one, false, true, ""},
        {two, false, true, "Sum 1, Sum 2, Total 207, "},
        {grouped, true, false, "Increase 51, Decrease 255, Subtotal 207, "},
        {grouped, false, true, "X 1, Y 2, Subtotal 207, "},
    };
    for (const auto& c : cases) {
        WaterfallPage page(c.table);
        // Red 1 and 2 mark the first and the second value or group; the other numbers expected are
        // the chart's own colours. No reload follows, so the legend has to answer from the current
        // settings.
        page.provider.m_colors = {{1, 1, 1, 1.0}, {2, 2, 2, 1.0}};
        page.chart->getWaterfallChartProperty()->setUsePositiveNegativeColor(c.usesSigns);
        page.chart->getWaterfallChartProperty()->setShowTotalBar(c.hasTotal);
        EXPECT_EQ(legend(*page.chart), c.legend);
    }
}

TEST(WaterfallChart, hasAColorForEachValueOrGroupWhereTheHostGivesNone)
{
    SampleAxisTable one = steps({{100}, {-30}});
    SampleAxisTable two = one;
    two.values.push_back(two.values[0]);
    one.makeSteps();
    two.makeSteps();
    const auto colorOf = [](WaterfallPage& page, std::size_t slot, std::size_t segment) {
        return page.chart->view().getStackedBars().at(slot)->getSegments().at(segment)->getColor();
    };
    // Two values share a slot as its segments 0 and 1, and their fall is in slot 1. Groups have
    // slots of their own: 0 is X (a) and 1 is Y (a). With the subtotals in 2 and 5 and the empty Y
    // (b) in 4, the fall of X by 4 comes in slot 6.
    const struct
    {
        // A reference is enough even for the table made on the spot below: bound in the braces of
        // an aggregate, it lives as long as the array.
        const SampleAxisTable& table;
        std::size_t secondSlot; ///< of the second value or group
        std::size_t secondSegment;
        std::size_t decrease; ///< a slot of the first one
    } cases[] = {{two, 0, 1, 1}, {groupedSteps(CqChartValueOperation::Value), 1, 0, 6}};
    for (const auto& c : cases) {
        WaterfallPage page(c.table);
        page.chart->getWaterfallChartProperty()->setUsePositiveNegativeColor(false);
        page.reload();
        CqColor first, second;
        EXPECT_TRUE(page.chart->obtainLegendSymbolColor(0, first));
        EXPECT_TRUE(page.chart->obtainLegendSymbolColor(1, second));
        // The provider has no colours here, so the chart has to find two different ones itself and
        // use them alike in legend and bars. A falling step keeps the colour of its value or
        // group.
        EXPECT_NE(first, second);
        EXPECT_EQ(colorOf(page, 0, 0), first);
        EXPECT_EQ(colorOf(page, c.decrease, 0), first);
        EXPECT_EQ(colorOf(page, c.secondSlot, c.secondSegment), second);
    }
    // With one value there is nothing to tell apart, so a fall takes the negative colour even with
    // colours by sign turned off.
    WaterfallPage page(one);
    page.chart->getWaterfallChartProperty()->setUsePositiveNegativeColor(false);
    page.reload();
    EXPECT_EQ(colorOf(page, 1, 0), page.chart->getWaterfallChartProperty()->getBarColorForNegativeValue());
}

TEST(WaterfallChart, followsItsSettings)
{
    SampleAxisTable table = steps({{100}, {-30}});
    table.makeSteps();
    WaterfallPage page(table);
    CqWaterfallChartProperty& property = *page.chart->getWaterfallChartProperty();
    // Lays out before it reads, so that a setting just changed has reached the bars. Colours and
    // titles need no reload.
    const auto color = [&](std::size_t slot) {
        page.chart->layout();
        return page.chart->view().getStackedBars().at(slot)->getSegments().at(0)->getColor().R;
    };
    property.setBarTitleForTotal("Rest");
    property.setBarColorForTotal({9, 9, 9, 1.0});
    // Slot 2 is the total, after the two steps.
    EXPECT_EQ(color(2), 9);
    EXPECT_EQ(page.chart->view().getStackedBars().at(2)->getHintInfo().title, "Rest");
    page.provider.m_colors = {{1, 1, 1, 1.0}};
    property.setUsePositiveNegativeColor(false);
    EXPECT_EQ(color(0), 1);

    // Changes the setting by its key instead of its setter. The total loses its slot, which leaves
    // the two steps.
    page.chart->updateValue("m_showTotalBar", false);
    page.chart->layout();
    EXPECT_EQ(page.chart->view().getStackedBars().size(), 2u);
}

TEST(WaterfallChart, asksOnceWhereEachStepBeginsToPrepareItsData)
{
    struct CountingProvider : SampleAxisProvider
    {
        using SampleAxisProvider::SampleAxisProvider;
        // Counts and then answers as the base does, so the chart sees the same data as with a
        // plain provider.
        double obtainValueDataOpen(CqChartDataUser* user, CqIndexPath path) override
        {
            ++questions;
            return SampleAxisProvider::obtainValueDataOpen(user, path);
        }
        int questions = 0;
    };
    SampleAxisTable plain = steps({{100}, {-30}, {50}});
    plain.makeSteps();
    plain.values[0].openings[1] = {200}; // beyond all ends
    // The plain table has three steps and the grouped one 2 + 1 + 2 = 5: neither the missing Y nor
    // a subtotal may cost a question. Asking in a second pass, for example for the axis, would
    // double the count.
    for (const auto& [table, steps] :
         {std::pair{plain, 3}, {groupedSteps(CqChartValueOperation::Value), 5}}) {
        // A new provider and a chart without a page, so that only the questions of a single
        // prepareData are counted.
        CountingProvider provider(table);
        CqWaterfallChart chart;
        chart.setDataProvider(&provider);
        chart.prepareData();
        EXPECT_EQ(provider.questions, steps);
    }
}

/// The host may delete a chart that asks.
TEST(WaterfallChart, asksForNoWordsWhileItLaysOut)
{
    WaterfallPage page(groupedSteps(CqChartValueOperation::ChangeFromPrevious));
    page.reload();
    // Static, because the callback captures nothing and still has to reach it. The assignment sets
    // it back, as a static keeps its value if the test is repeated in the same process.
    static int questions;
    questions = 0;
    cq_registerCallback([](const char* name, std::uint64_t, std::uint64_t) {
        questions += std::string(name) == "cqLocalizeString";
    });
    // The texts are dropped. The calls are there to make the chart give out its titles, rows and
    // legend labels while the callback listens.
    bars(*page.chart);
    legend(*page.chart);
    // Otherwise the callback would stay in place and count on during the tests that follow.
    cq_registerCallback(nullptr);
    EXPECT_EQ(questions, 0);
}

TEST(WaterfallChart, buildsAStepBeyondEachEndOfTheView)
{
    // So many steps do not fit into 600 pixels, which the assertion on the scrolling makes sure
    // of. Without it, no step would lie beyond the view.
    std::vector<std::vector<double>> data(200, {1.0});
    SampleAxisTable table = steps(data);
    table.makeSteps();
    WaterfallPage page(table);
    ASSERT_TRUE(page.chart->m_xAxis->isScrollable());
    // From the middle there are steps to be found on both sides, and the first tick is large
    // enough to take 1 from it.
    page.chart->linkedScroll(0.5, false);
    page.chart->layout();
    page.chart->layout();
    const std::vector<double> ticks = page.chart->view().obtainVisibleXTicks();
    // Filled by the host, the last step but one at each side is passed over.
    page.provider.m_table.gaps = {{0, static_cast<std::size_t>(ticks.front()) - 1},
                                  {0, static_cast<std::size_t>(ticks.back()) - 1}};
    // Asked again without a reload or layout, so the gaps must be seen at once. For the two steps
    // passed over, one more comes in at each side: the ends move out by 1 and the count stays the
    // same.
    const std::vector<double> widened = page.chart->view().obtainVisibleXTicks();
    EXPECT_EQ(widened.front(), ticks.front() - 1);
    EXPECT_EQ(widened.back(), ticks.back() + 1);
    EXPECT_EQ(widened.size(), ticks.size());
}

TEST(WaterfallChart, highlightsTheCategoryOfALinkedChart)
{
    SampleAxisTable table = steps({{100}, {-30}});
    table.makeSteps();
    table.categories[1] = ""; // as nameless as the total
    WaterfallPage page(table);
    // An empty region fits the second category and, by its name, the total as well. The highlight
    // has to be at slot 1 and not at slot 2.
    const auto path = page.provider.pathTo({{SalesColumn::Region, ""}});
    ASSERT_EQ(page.chart->view().linkedHighLight(path.get()), CqHighlightResult::Highlighted);
    const CqDoubleRect second = page.chart->view().getStackedBars().at(1)->getActualRect();
    const CqDoubleRect rect = page.chart->view().obtainHighlightRect();
    // Compares the middles, so the width of the highlight does not matter.
    EXPECT_NEAR(rect.x + rect.width / 2, second.x + second.width / 2, 1.0);
}

TEST(WaterfallChartProperty, takesOverTheLooksOrAllOfAnotherOne)
{
    CqWaterfallChartProperty source;
    source.setBarWidth(33);
    source.setUsePositiveNegativeColor(false);
    source.setShowTotalBar(false);
    source.setBarTitleForTotal("Rest");
    // All takes over every setting made above, the other type only the bar width and the choice of
    // colours. The total then keeps its defaults: it is shown, and its title is empty.
    for (const CqChartResetType type : {CqChartResetType::All, static_cast<CqChartResetType>(1)}) {
        const bool takesAll = type == CqChartResetType::All;
        CqWaterfallChartProperty property;
        std::string keys;
        // Gathers the keys as they are told. Source and target have the same colour for the total,
        // so its key must not be among them.
        property.setUpdatedEvent([&keys](const std::string& key) { keys += key + " "; });
        property.customResetProperties(type, &source);
        EXPECT_EQ(property.getBarWidth(), 33);
        EXPECT_FALSE(property.getUsePositiveNegativeColor());
        EXPECT_EQ(property.getShowTotalBar(), !takesAll);
        EXPECT_EQ(property.getBarTitleForTotal(), takesAll ? "Rest" : "");
        EXPECT_EQ(keys.find("m_barColorForTotal"), std::string::npos) << "only real changes are told";
    }
}

TEST(WaterfallChart, showsEveryStepHoweverLow)
{
    WaterfallPage page(steps(std::vector<std::vector<double>>(100, {1})));
    // Changed within the page, so makeSteps and a reload have to follow. 1000 and 99 steps of 1
    // make 1099, and on 400 pixels a step of 1 would be less than half a pixel high.
    page.provider.m_table.values[0].data[0] = {1000};
    page.provider.m_table.makeSteps();
    page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    // A figure could cover the column of pixels that is read below.
    page.chart->getWaterfallChartProperty()->setShowDataLabels(false);
    page.reload();
    PixelCanvas canvas(600, 400);
    CqWaterfallChartDataView& view = page.chart->view();
    view.paint(canvas.config(), view.getBoundingRect());
    // The bars' rectangles are relative to the view, but the canvas is read in the chart's
    // coordinates, so the view's origin has to be added.
    const CqPoint origin = view.translatePoint(CqPoint(), &view, page.chart);
    for (const auto& [slot, bar] : view.getStackedBars()) {
        const int x = origin.x + bar->getRect().x + bar->getRect().width / 2;
        int pixels = 0;
        // Goes down the middle of each bar and counts the pixels of its colour: that of a rise for
        // the slots 0 to 99, that of the total for slot 100.
        for (int y = 0; y < 400; ++y)
            pixels += canvas.at(x, y) == (slot < 100 ? "33d9d0" : "cfc7ff");
        EXPECT_GT(pixels, 0) << slot;
    }
}

// In a tile, on grey: all figures look alike there.
TEST(WaterfallChart, writesEachFigureAtItsOwnStep)
{
    // The total is 121,000. All eight figures differ, so a number belongs to one slot only.
    SampleAxisTable table = steps({{420e3}, {135e3}, {-190e3}, {-148e3}, {-61e3}, {12e3}, {-47e3}});
    table.makeSteps();
    WaterfallPage page(table);
    for (int width = 300; width < 600; width += 10) {
        page.chart->setRect({0, 0, width, 260});
        page.chart->layout();
        for (CqChartLabel* label : page.chart->view().getLabels()) {
            std::string digits = label->getText();
            // std::stod stops at a comma and would read 420,000 as 420.
            std::erase(digits, ',');
            const int middle = cqMidX(label->getRect());
            for (const auto& [slot, bar] : page.chart->view().getStackedBars()) {
                // A figure is at a bar if its middle lies between the bar's sides, whatever its
                // height. One with a transparent background is let through; any other must be the
                // bar's own.
                const bool isThere = bar->getRect().x < middle && middle < cqMaxX(bar->getRect()) - 1;
                EXPECT_TRUE(!isThere || label->getBackgroundColor().A == 0.0
                            || std::stod(digits) == bar->getTotalValue())
                    << digits << " at slot " << slot << ", " << width;
            }
        }
    }
}

// Right after the total and the opening: subtotals, which are larger than any step, wait.
TEST(WaterfallChart, tellsItsLargestStepFirst)
{
    // The total is 600,000. Of the steps after the opening, 35,000 is the largest.
    SampleAxisTable plain = steps({{500e3}, {21e3}, {22e3}, {35e3}, {23e3}, {-21e3}, {20e3}});
    plain.makeSteps();
    SampleAxisTable grouped = steps(std::vector<std::vector<double>>(9, {21e3, 22e3}));
    // This is Y in the fifth category. The subtotals run from 43,000 to 400,000, and none of them
    // contains the text 35,000, so the search below cannot hit one by mistake.
    grouped.values[0].data[4][1] = 35e3;
    grouped.groups = {"X", "Y"};
    grouped.groupsOfCategories.assign(9, {0, 1});
    grouped.makeSteps();
    const struct
    {
        SampleAxisTable table;
        int width;
    } cases[] = {{plain, 300}, {grouped, 800}};
    for (const auto& c : cases) {
        WaterfallPage page(c.table);
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        for (int width = c.width; width < c.width + 300; width += 10) {
            page.chart->setRect({0, 0, width, 260});
            page.chart->layout();
            std::string figures;
            for (CqChartLabel* label : page.chart->view().getLabels())
                figures += label->getText() + " ";
            // With fewer than three figures, the total and the opening may have used up the room,
            // so the largest step need not be there.
            EXPECT_TRUE(figures.find("35,000") != std::string::npos
                        || page.chart->view().getLabels().size() < 3)
                << figures << width;
        }
    }
}

// Between falls, it has room at a corner: below its end, where no other step is. The total has some beside its column.
TEST(WaterfallChart, tellsItsLargestStepAndItsTotalAmongOthers)
{
    // Adds up to 241,000. Of the steps after the opening, the fall by 128,000 is the largest.
    SampleAxisTable table =
        steps({{420e3}, {60e3}, {-45e3}, {-70e3}, {-128e3}, {-66e3}, {-20e3}, {80e3}, {60e3}, {-50e3}});
    table.makeSteps();
    WaterfallPage page(table);
    page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    // Makes each figure wider, and so the room scarcer.
    page.chart->getYAxisDataFormat()->setSuffix(" €");
    for (int width = 320; width < 500; width += 10) {
        page.chart->setRect({0, 0, width, 260});
        page.chart->layout();
        std::string figures;
        for (CqChartLabel* label : page.chart->view().getLabels())
            figures += label->getText() + "; ";
        EXPECT_NE(figures.find("-128,000 €"), std::string::npos) << width << ": " << figures;
        EXPECT_NE(figures.find("241,000 €"), std::string::npos) << width << ": " << figures;
    }
}

// Where the second step goes on from the opening, a figure at its start stands beside that column. It would be taken for
// the one that the opening lacks.
TEST(WaterfallChart, writesNoFigureOfAStepAtAnOpeningWithoutItsOwn)
{
    // In the first two cases, neither the opening nor the second step may be told. In the third,
    // the second step is larger than the opening, 58 against 45 million, and both are told.
    const struct
    {
        std::vector<std::vector<double>> data;
        std::string told; ///< of the first two
    } cases[] = {
        {{{85e6}, {84e6}, {77e6}, {72e6}, {45e6}, {20e6}, {9e6}}, ""},
        {{{-85e6}, {-84e6}, {-77e6}, {-72e6}, {-45e6}, {-20e6}, {-9e6}}, ""},
        {{{-45e6}, {-58e6}, {20e6}, {-44e6}, {14e6}, {33e6}, {43e6}, {46e6}, {12e6}},
         "-45,000,000 -58,000,000 "},
    };
    for (const auto& c : cases) {
        SampleAxisTable table = steps(c.data);
        table.makeSteps();
        WaterfallPage page(table);
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        for (int width = 350; width < 450; width += 10) {
            page.chart->setRect({0, 0, width, 220});
            page.chart->layout();
            std::string told;
            for (CqChartLabel* label : page.chart->view().getLabels()) {
                std::string digits = label->getText();
                std::erase(digits, ',');
                // Picks the figures of the first two steps by their numbers. No later step or
                // total is equal to them; the first case, for one, adds up to 392 million.
                if (std::stod(digits) == c.data[0][0] || std::stod(digits) == c.data[1][0])
                    told += label->getText() + " ";
            }
            EXPECT_EQ(told, c.told) << width;
        }
    }
}

// With a scroll bar, the second step may be the largest that shows.
TEST(WaterfallChart, tellsItsLargestStepBeforeItsOpening)
{
    // In the first case only one of the two is told, and it has to be the second step, as it is
    // larger than the opening. In the second case both are told.
    const struct
    {
        std::vector<std::vector<double>> data;
        std::string told;
    } cases[] = {
        {{{4279.1}, {4627.9}}, "4,627.90 "},
        {{{234'289}, {259'426}}, "234,289 259,426 "},
    };
    for (const auto& c : cases) {
        std::vector<std::vector<double>> data = c.data;
        // Fills up with steps that are larger still, 1.5 * 4,627.9 = 6,941.85 in the first case.
        // They have to lie beyond the 180 pixels, for a figure of theirs would turn up in the
        // text.
        data.resize(15, {1.5 * data[1][0]});
        SampleAxisTable table = steps(data);
        table.makeSteps();
        WaterfallPage page(table);
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Loose);
        page.chart->setRect({0, 0, 180, 130});
        page.chart->layout();
        std::string told;
        for (CqChartLabel* label : page.chart->view().getLabels())
            told += label->getText() + " ";
        EXPECT_EQ(told, c.told);
    }
}

// The largest step may begin or end at zero, where its corner is among them.
TEST(WaterfallChart, writesNoFigureOnTheNames)
{
    // In thousands, with s for the start, the levels are 22, s, s + 20, s + 21, s + 6, s, s + 24
    // and so on. The second step ends at s and the largest, 24, begins there. The loop lifts this
    // point from zero to 8.5 in steps of 0.5.
    for (double start = 0.0; start < 9e3; start += 500.0) {
        SampleAxisTable table = steps({{22e3},
                                       {start - 22e3},
                                       {20e3},
                                       {1e3},
                                       {-15e3},
                                       {-6e3},
                                       {24e3},
                                       {22e3},
                                       {12e3},
                                       {300},
                                       {-400},
                                       {200}});
        for (std::string& name : table.categories)
            name = "Name " + name;
        table.makeSteps();
        WaterfallPage page(table);
        page.chart->setRect({0, 0, 300, 220});
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        page.chart->layout();
        // What cqDigitsOf leaves of a label's rectangle may touch the lower end of the view, but
        // not pass it.
        const int end = page.chart->view().getRect().height;
        for (CqChartLabel* const label : page.chart->view().getLabels())
            EXPECT_LE(cqMaxY(cqDigitsOf(label->getRect())), end) << label->getText() << " from " << start;
    }
}

// In the red, it leaves the place on the other side of zero empty, and the steps before it are all around its end.
TEST(WaterfallChart, tellsATotalInTheRed)
{
    // The last two steps go from 457,431 down to -2,527,760 and up again to -1,801,552. The total
    // reaches from zero to that level, right beside the end of the last step.
    SampleAxisTable table = steps({{-140508},
                                   {2018175},
                                   {2691741},
                                   {-2535453},
                                   {2825943},
                                   {-3204544},
                                   {-1553556},
                                   {1540134},
                                   {-2485034},
                                   {425130},
                                   {875403},
                                   {-2985191},
                                   {726208}});
    table.makeSteps();
    WaterfallPage page(table);
    page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    for (int width = 360; width < 600; width += 20) {
        page.chart->setRect({0, 0, width, 260});
        page.chart->layout();
        ASSERT_FALSE(page.chart->view().getLabels().empty());
        // The labels come in the order of the slots, so the last one is the total's. If the total
        // had none, the figure of a step would stand here, and the comparison would fail.
        EXPECT_EQ(page.chart->view().getLabels().back()->getText(), "-1,801,552") << width;
    }
}

// Alone in its bar, each step is 100 % of it.
TEST(WaterfallChart, writesNoPercentages)
{
    SampleAxisTable table = steps({{100}, {-30}});
    table.makeSteps();
    WaterfallPage page(table);
    // The three figures are those of the two steps and the total. The second has to stay a plain
    // -30, without a share beside it.
    page.chart->getWaterfallChartProperty()->setShowDataLabelPercentages(true);
    page.chart->layout();
    ASSERT_EQ(page.chart->view().getLabels().size(), 3u);
    EXPECT_EQ(page.chart->view().getLabels()[1]->getText(), "-30");
}

TEST(WaterfallChart, paintsNoLineOverAFigure)
{
    SampleAxisTable table = steps({{990e3}, {-20e3}, {15e3}, {-30e3}, {10e3}});
    table.makeSteps();
    WaterfallPage page(table);
    page.chart->setRect({0, 0, 300, 220});
    page.chart->layout();
    CqWaterfallChartDataView& view = page.chart->view();
    // Paints the chart with its lines in the given colour and counts the pixels of the figure's
    // colour in the area of the first figure, the opening's. A line across the digits would take
    // some of them away.
    const auto paintOpening = [&](CqColor lines) {
        page.chart->getWaterfallChartProperty()->setWaterfallConnectLineColor(lines);
        PixelCanvas canvas(300, 220);
        view.paint(canvas.config(), view.getBoundingRect());
        const CqRect figure =
            view.translateRect(cqDigitsOf(view.getLabels().front()->getRect()), &view, page.chart);
        const CqColor color = view.getLabels().front()->obtainPaintedColor();
        // Holds six hexadecimal digits and the closing zero, in the form in which the canvas tells
        // its pixels.
        char text[8];
        std::snprintf(text, sizeof text, "%02x%02x%02x", color.R, color.G, color.B);
        int pixels = 0;
        for (int x = figure.x; x < cqMaxX(figure); ++x)
            for (int y = figure.y; y < cqMaxY(figure); ++y)
                pixels += canvas.at(x, y) == text;
        return pixels;
    };
    // Lines with an alpha of 0 do not show, so their count is the measure: red lines must leave as
    // many pixels of the figure.
    EXPECT_EQ(paintOpening({255, 0, 0}), paintOpening({255, 0, 0, 0.0}));
}

// The edge of the plot pushes it over the next bar, whose figure would have another colour. Where that bar goes up from
// it, or down to the total, there is room within.
TEST(WaterfallChart, tellsItsOpeningAndItsTotal)
{
    // The totals are 715,000, 564,000 and 534,000.
    const std::vector<std::vector<double>> cases[] = {
        {{200e3}, {-30e3}, {-20e3}, {-10e3}, {600e3}, {-20e3}, {10e3}, {-15e3}},
        {{540e3}, {45e3}, {38e3}, {19e3}, {6e3}, {-3e3}, {-36e3}, {-45e3}},
        {{540e3}, {1e3}, {-38e3}, {19e3}, {6e3}, {-3e3}, {-36e3}, {45e3}},
    };
    for (const auto& data : cases) {
        SampleAxisTable table = steps(data);
        table.makeSteps();
        double total = 0.0;
        for (const std::vector<double>& step : data)
            total += step.front();
        WaterfallPage page(table);
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        for (int width = 280; width < 500; width += 10) {
            page.chart->setRect({0, 0, width, 260});
            page.chart->layout();
            const std::vector<CqChartLabel*>& labels = page.chart->view().getLabels();
            ASSERT_GE(labels.size(), 2u);
            // Good for whole thousands below a million, as it writes one comma only: 715000 gives
            // 715 and then 715,000.
            const auto thousands = [](double value) {
                return std::to_string(std::lround(value / 1000)) + ",000";
            };
            EXPECT_EQ(labels.front()->getText(), thousands(data.front().front())) << width;
            EXPECT_EQ(labels.back()->getText(), thousands(total)) << width;
        }
    }
}

// With groups, it is the last subtotal. Where its figure has room only between two of them, it would be that of either.
TEST(WaterfallChart, tellsTheResultOfItsGroups)
{
    // The first two cases add up to 950,000 and -950,000. In the third, the result of 185,000,000
    // is left out at 300 pixels, so the last figure is that of a step, X in the second category.
    const struct
    {
        std::vector<std::vector<double>> data;
        std::string last;
        int widest;
    } cases[] = {
        {{{950e3, 620e3}, {-80e3, -140e3}, {-210e3, -190e3}}, "950,000", 700},
        {{{-950e3, -620e3}, {80e3, 140e3}, {210e3, 190e3}}, "-950,000", 700},
        {{{61e6, 76e6, -46e6, 61e6}, {47e6, 28e6, -40e6, -2e6}}, "28,000,000", 300},
    };
    for (const auto& c : cases) {
        SampleAxisTable table = steps(c.data);
        table.groups = {"W", "X", "Y", "Z"};
        // Cuts the four names to the numbers in a row, two or four. The list of each category is
        // cut alike below, so that every number has its group.
        table.groups.resize(c.data[0].size());
        table.groupsOfCategories.assign(c.data.size(), {0, 1, 2, 3});
        for (std::vector<std::size_t>& groups : table.groupsOfCategories)
            groups.resize(table.groups.size());
        table.makeSteps();
        WaterfallPage page(table);
        page.chart->getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        for (int width = 300; width <= c.widest; width += 20) {
            page.chart->setRect({0, 0, width, 260});
            page.chart->layout();
            std::string figures;
            for (CqChartLabel* label : page.chart->view().getLabels())
                figures += label->getText() + "; ";
            // Looks at the end only, since 950,000 is also the first step of the first case:
            // finding it somewhere in the text would not show that the result is told.
            EXPECT_TRUE(figures.ends_with(c.last + "; ")) << width << ": " << figures;
        }
    }
}
