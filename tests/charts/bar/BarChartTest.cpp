/*
 * Builds bar charts from small tables and compares what comes out: the values of the bars, the
 * texts and places of their labels, hints, menus and painted pixels. A test hands its table and
 * often a set-up function to a BarPage, then reads the views that the layout has made. After a
 * change of the provider's table a test calls load(), after a change of properties or size
 * layout(). Labels are missing until showLabels() gives the command for them. Many tests repeat
 * this over a range of widths, since the room for a figure changes with every few pixels, and
 * count what they saw, so that they cannot pass on charts that show nothing.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqRounding.h"
#include "host/ViewWindow.h"
#include "render/CqDigits.h"
#include "render/PixelCanvas.h"
#include "scene/CqTreePrinter.h"
#include "widgets/CqLegend.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <map>
#include <numeric>
#include <optional>
#include <regex>
#include <set>
#include <sstream>

namespace
{

// Adds no state. The using declarations make these inherited members public, since BarPage and the
// tests reach past the chart for its data view, its scroll views and its titles.
class OpenBarChart : public CqBarChart
{
public:
    using CqBarChart::getTitleLayer;
    using CqBarChart::m_barDataView;
    using CqBarChart::obtainScrollViews;
};

// Puts the bars and labels of the chart into short texts that a test can compare in one line. They
// are read from the views, so they tell what the last layout built and not what the table holds
// now.
class BarPage : public AxisChartPage<OpenBarChart>
{
public:
    using AxisChartPage::AxisChartPage;

    CqBarChartDataView& view() { return *chart.m_barDataView; }
    /// What each bar is made of, in values of the axis, and from which to which pixel: "3/-1 ".
    std::string bars()
    {
        // The separator is empty before the first segment of a bar and a slash from then on, and a
        // blank ends each bar. Bars come in the order of their categories. A missing value has no
        // segment, so it leaves no mark in the text: 3 and 4 around a gap give "3/4 ".
        std::ostringstream text;
        for (const auto& [category, bar] : view().getStackedBars()) {
            std::string separator;
            for (const CqStackedBarSegment* segment : bar->getSegments()) {
                text << separator << segment->getValue();
                separator = "/";
            }
            text << ' ';
        }
        return text.str();
    }
    // A blank follows each label, also the last one, so expected texts end with a blank and a
    // chart without labels gives an empty text.
    std::string labels()
    {
        std::string text;
        for (CqChartLabel* label : view().getLabels())
            text += label->getText() + ' ';
        return text;
    }
    // The command comes first and the load after it, so labels can be read as soon as this
    // returns. The load also takes over what a test has changed in the provider's table before.
    void showLabels()
    {
        chart.updateValue("m_useAllBarSelection", true);
        load();
    }
};

/// Which categories have their name on show.
std::set<std::size_t> namedCategories(CqBarChartDataView& view)
{
    // Category names are a letter and a number, such as "c12", so the number after the first
    // character is the category. Hidden labels stay among the children and have to be skipped. A
    // child that is no CqChartLabel would throw here.
    std::set<std::size_t> categories;
    for (CqObject* label : view.getXAxisTickLabelView()->getChildren())
        if (label->getVisible())
            categories.insert(std::stoul(dynamic_cast<CqChartLabel&>(*label).getText().substr(1)));
    return categories;
}

// A function with the signature of a set-up, so it can be given to a BarPage as it is or called
// inside a longer set-up.
void stack(OpenBarChart& chart)
{
    chart.getYAxisProperty()->setIsStacked(true);
}

/// As a canvas names it.
std::string show(CqColor color)
{
    // Six hexadecimal digits and the final zero need seven characters. Opacity is left out: {220,
    // 40, 40} becomes "dc2828" whatever its A is.
    char text[8];
    std::snprintf(text, sizeof text, "%02x%02x%02x", color.R, color.G, color.B);
    return text;
}

} // namespace

TEST(BarChart, hasABarForEachCategoryAndASegmentForEachValue)
{
    // The third value of a is not a number, and the list of nulls is emptied below, so NAN alone
    // has to keep the segment away. The third bar is therefore "5 " with nothing before it.
    SampleAxisTable data = table({value("a", {3, 1, NAN}), value("b", {-1, 2, 5})});
    data.nulls = {};
    BarPage page(data);
    EXPECT_EQ(page.bars(), "3/-1 1/2 5 ");
    EXPECT_EQ(page.chart.obtainLegendCellSize(), 2u);
    EXPECT_EQ(page.chart.obtainLegendLabel(1), "b");

    // With two values the legend has a cell for each; after this load only one is left.
    page.provider.m_table = table({value("a", {3, 1})});
    page.load();
    EXPECT_EQ(page.bars(), "3 1 ");
    EXPECT_EQ(page.chart.obtainLegendCellSize(), 0u) << "one series explains itself";
}

// Here the segments of a bar come from groups, not from several values. The groups are numbered in
// the order of their names, and the legend uses the same numbers.
TEST(BarChart, splitsBarsByGroups)
{
    SampleAxisTable data = table({value("Sales", {0, 0})});
    data.groups = {"Tea", "Rice", "Milk"};
    // Each list names the groups that a category has, and the numbers below stand in the same
    // order. The first category has 4 for Tea and 6 for Milk, the second only 5 for Rice. The
    // zeros above just set the number of categories.
    data.groupsOfCategories = {{0, 2}, {1}};
    data.values[0].data = {{4, 6}, {5}};
    BarPage page(data, stack);
    EXPECT_EQ(page.bars(), "4/6 5 ");
    EXPECT_EQ(page.chart.obtainLegendCellSize(), 3u);
    EXPECT_EQ(page.chart.obtainLegendLabel(2), "Milk");

    // A bar has the colour that the legend tells.
    CqColor color;
    EXPECT_TRUE(page.chart.obtainLegendSymbolColor(2, color));
    // Milk is group 2 but the second segment of its bar, at index 1. A colour chosen by the place
    // in the bar would be that of Rice.
    EXPECT_EQ(page.view().getStackedBars().at(0)->getSegments()[1]->getColor(), color);

    const CqHintInfo& hint = page.view().getStackedBars().at(0)->getHintInfo();
    // Two rows for the segments and one for their sum, 4 + 6 = 10.
    ASSERT_EQ(hint.rowInfos.size(), 3u);
    EXPECT_EQ(hint.rowInfos[1].category, "Milk");
    EXPECT_EQ(hint.rowInfos[2].value, "Total: 10");
}

// The same gap is made in two ways, by a null among several values and by a null among groups, and
// both tables must give the same bars, hints and labels.
TEST(BarChart, leavesAGapForAMissingValue)
{
    SampleAxisTable values = table({value("a", {3, 1}), value("b", {2, 5}), value("c", {4, 6})});
    // The pair names value 1 and category 0, which takes away the 2 of b. In the table of groups
    // below, a third number names the place within the category, which takes away the 2 of Rice.
    values.nulls = {{1, 0}};
    SampleAxisTable groups = table({value("Sales", {0, 0})});
    groups.groups = {"Tea", "Rice", "Milk"};
    groups.groupsOfCategories = {{0, 1, 2}, {0, 1, 2}};
    groups.values[0].data = {{3, 2, 4}, {1, 5, 6}};
    groups.nulls = {{0, 0, 1}};
    for (const SampleAxisTable& data : {values, groups}) {
        BarPage page(data);
        EXPECT_EQ(page.bars(), "3/4 1/5/6 ");
        const auto& bars = page.view().getStackedBars();
        EXPECT_EQ(bars.at(0)->getHintInfo().rowInfos.size(), bars.at(1)->getHintInfo().rowInfos.size() - 1);
        // The first bar has built only two segments, so its index 1 is the third value, which has
        // index 2 in the complete bar. Segments count their x from their own bar, so both numbers
        // can be compared directly.
        EXPECT_NEAR(bars.at(0)->getSegments()[1]->getRect().x, bars.at(1)->getSegments()[2]->getRect().x, 1)
            << "the others stay in their places";
        page.showLabels();
        EXPECT_EQ(page.labels(), "3 4 1 5 6 ");
    }
}

// Each value equals the number of its category. A bar that is taken over for another category
// after scrolling but keeps its old value is found by that.
TEST(BarChart, buildsOnlyTheBarsOnShow)
{
    std::vector<double> numbers(10000);
    for (std::size_t i = 0; i < numbers.size(); ++i)
        numbers[i] = static_cast<double>(i);
    BarPage page(table({value("a", numbers)}));
    const std::size_t count = page.view().getStackedBars().size();
    EXPECT_LT(count, 40u);
    // Kept over the scrolling. If bars were thrown away and made anew, this one would have no
    // parent afterwards.
    CqStackedBar* const last = page.view().getStackedBars().rbegin()->second;

    CqVirtualScrollView* const scrollView = page.chart.obtainScrollViews().at(0);
    // Far more than a small step, so that none of the first categories stays in view. The number
    // of bars may differ by one, as a bar can be cut at either edge.
    scrollView->setContentOffsetX(100'000);
    page.layout();
    EXPECT_NEAR(page.view().getStackedBars().size(), count, 1);
    const auto& [category, bar] = *page.view().getStackedBars().rbegin();
    EXPECT_GT(category, 4000u);
    EXPECT_EQ(bar->getSegments().at(0)->getValue(), static_cast<double>(category));
    EXPECT_TRUE(last->getParent()) << "bars are used again";
}

// 30,000 bars share a few hundred pixels, so each is much thinner than a pixel. The canvas is
// asked at a tenth, the middle and nine tenths of the row of bars, each time close to the foot,
// where a bar of any height should have left colour.
TEST(BarChart, showsAnyNumberOfBarsAtOnce)
{
    for (const bool isVertical : {true, false}) {
        BarPage page(table({value("a", std::vector<double>(30'000, 5))}), [&](OpenBarChart& chart) {
            chart.setIsYAxisVertical(isVertical);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        PixelCanvas canvas(400, 300);
        const CqRect place =
            page.view().translateRect(page.view().getBoundingRect(), &page.view(), &page.chart);
        page.chart.paint(canvas.config(), {0, 0, 400, 300});
        for (const double part : {0.1, 0.5, 0.9}) {
            const auto x = place.x + static_cast<int>(place.width * (isVertical ? part : 0.1));
            const auto y = place.y + static_cast<int>(place.height * (isVertical ? 0.9 : part));
            EXPECT_NE(canvas.at(x, y), ".") << part;
        }
    }
}

// 3,000 categories share fewer than 100 pixels. The value a is 2 and b is 1 everywhere but in
// category 1500, where a is 8, and that one bar must show in exactly one row or column of pixels.
// Side by side, b covers the foot of a, so a usual column reads "ba..." and the special one
// "baaa.". Stacked, b lies from 2 to 3, or from 8 to 9 on the long bar, which gives "aab.." and
// "aaaab".
TEST(BarChart, showsTheLongestOfTheBarsThatShareAPixel)
{
    const struct
    {
        bool isVertical;
        bool isStacked;
        bool isOnScale;
        double sign;
        const char* middle; ///< which value shows at 0.5, 1.5, 2.5, 5 and 8.5
        const char* others;
    } cases[] = {{true, false, false, 1.0, "baaa.", "ba..."},
                 {false, false, false, -1.0, "baaa.", "ba..."},
                 {true, true, false, -1.0, "aaaab", "aab.."},
                 {false, true, false, 1.0, "aaaab", "aab.."},
                 {true, true, true, 1.0, "aaaab", "aab.."}};
    for (const auto& c : cases) {
        std::vector<double> a(3000, 2.0 * c.sign), b(3000, c.sign);
        a[1500] = 8.0 * c.sign;
        SampleAxisTable data = table({value("a", a), value("b", b)});
        if (c.isOnScale)
            data = onScale(data);
        BarPage page(data, [&c](OpenBarChart& chart) {
            chart.setRect({0, 0, 100, 100});
            chart.setIsYAxisVertical(c.isVertical);
            chart.getXAxisProperty()->setShowTickLabels(false); // they may need room behind the last bar
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            if (c.isOnScale)
                chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
            chart.getYAxisProperty()->setIsStacked(c.isStacked);
            // A fixed range from -10 to 10 puts zero in the middle of the plot, and valueAt relies
            // on it.
            chart.getYAxisProperty()->setAutoAxisRange(false);
            chart.getYAxisProperty()->setCustomMinAxisValue(-10.0);
            chart.getYAxisProperty()->setCustomMaxAxisValue(10.0);
        });
        PixelCanvas canvas;
        page.view().paint(canvas.config(), page.view().getBoundingRect());
        const CqRect place =
            page.view().translateRect(page.view().getBoundingRect(), &page.view(), &page.chart);
        const auto valueAt = [&](int across, double height) {
            // Turns a height into a share of the plot: 5 with sign 1 gives 0.5 + 5 / 20 = 0.75,
            // with sign -1 it gives 0.25. Rows count from the top, so a standing chart takes 1 -
            // share.
            const double share = 0.5 + height * c.sign / 20.0;
            const std::string pixel = c.isVertical
                ? canvas.at(place.x + across, place.y + static_cast<int>(place.height * (1.0 - share)))
                : canvas.at(place.x + static_cast<int>(place.width * share), place.y + across);
            // The colours of the first bar stand for all bars. A pixel that is neither blank nor
            // one of these colours becomes a question mark and so fits no expected text.
            for (CqStackedBarSegment* segment : page.view().getStackedBars().at(0)->getSegments())
                if (pixel == show(segment->getColor()))
                    return segment->getValueIndex() == 0 ? 'a' : 'b';
            return pixel == "." ? '.' : '?';
        };
        std::map<std::string, int> counts;
        const int count = c.isVertical ? place.width : place.height;
        for (int i = 0; i < count; ++i) {
            std::string values;
            for (const double height : {0.5, 1.5, 2.5, 5.0, 8.5})
                values += valueAt(i, height);
            // Counts how often each reading occurs along the axis. One long bar and count - 1
            // usual ones leave no room for a third reading.
            ++counts[values];
        }
        EXPECT_EQ(counts[c.middle], 1) << c.middle;
        EXPECT_EQ(counts[c.others], count - 1) << c.others;
    }
}

// On a scale, a bar begins at its value on the axis, and neighbours leave half a pixel between
// them. Only the first value of the table is shown there, so b is missing from the text until the
// chart goes back to categories.
TEST(BarChart, placesBarsOnAScale)
{
    SampleAxisTable data = table({value("a", {3, 1, 2}), value("b", {1, 1, 1})});
    data = onScale(data);
    // The scale ends in the middle of the last bar, so that one is expected at half the width of
    // the others.
    data.setting.m_maximum = 25;
    BarPage page(data, [](OpenBarChart& chart) {
        chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
    });
    EXPECT_EQ(page.bars(), "3 1 2 ") << "there is no room beside the first value";
    const auto& bars = page.view().getStackedBars();
    const double width = bars.at(0)->getActualRect().width;
    EXPECT_NEAR(bars.at(1)->getActualRect().x - bars.at(0)->getActualRect().x, width + 0.5, 1e-6);
    EXPECT_NEAR(bars.at(2)->getActualRect().width, width / 2, 0.5) << "cut off at the end of the axis";

    // Now the scale begins within the first bar. It has to stay, cut off, instead of vanishing
    // with its beginning.
    page.provider.m_table.setting.m_minimum = 5;
    page.load();
    EXPECT_EQ(page.bars(), "3 1 2 ") << "one is cut off at the beginning";
    page.provider.m_table.setting.m_minimum = 0;
    page.load();

    // Lying, labels ask for room at the end of the scale, and that settles.
    page.chart.setIsYAxisVertical(false);
    page.layout();
    const auto& lying = page.view().getStackedBars();
    // All bars have to be equally high, and a second layout must not move them: the room for the
    // labels changes the scale, which in turn could change that room.
    const double height = lying.at(0)->getActualRect().height;
    EXPECT_NEAR(lying.at(1)->getActualRect().height, height, 1e-6);
    page.layout();
    EXPECT_NEAR(lying.at(0)->getActualRect().height, height, 1e-6);

    // Back to categories, without a reload.
    page.chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Discrete);
    page.layout();
    EXPECT_EQ(page.bars(), "3/1 1/1 2/1 ");
}

// On the scale the chart shows one value and needs no legend; stacking or going back to categories
// brings the second one. Changing a living chart must lead to the same legend as building one with
// the change in it, so both trees are printed and compared.
TEST(BarChart, hasALegendAsSoonAsItShowsMoreThanOneValue)
{
    const SampleAxisTable data = onScale(table({value("a", {3, 1}), value("b", {1, 2})}));
    const auto placeOnScale = [](OpenBarChart& chart) {
        chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
    };
    const auto separate = [](OpenBarChart& chart) {
        chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Discrete);
    };
    for (const auto& change : {std::function(stack), std::function<void(OpenBarChart&)>(separate)}) {
        BarPage live(data, placeOnScale);
        change(live.chart);
        live.layout();
        BarPage anew(data, [&](OpenBarChart& chart) {
            placeOnScale(chart);
            change(chart);
        });
        EXPECT_EQ(CqTreePrinter::print(*live.chart.getChartLegend()),
                  CqTreePrinter::print(*anew.chart.getChartLegend()));
    }
}

// One page goes through several states: no command yet, labels side by side, stacked, another
// table, another decimal sign and at last the command that takes labels away.
TEST(BarChart, showsLabelsWhereTheyFit)
{
    BarPage page(table({value("a", {10, -4, 0.1})}));
    EXPECT_EQ(page.labels(), "") << "until the user wants them";
    page.showLabels();
    EXPECT_EQ(page.labels(), "10 -4 0.10 ");
    page.chart.getBarChartProperty()->setShowDataLabelPercentages(true);
    page.layout();
    EXPECT_EQ(page.labels(), "10 -4 0.10 ") << "each has all of its bar";

    page.chart.getYAxisProperty()->setIsStacked(true);
    page.layout();
    EXPECT_EQ(page.labels(), "10 -4 ") << "the last segment is lower than its text";
    // 3 of 8 are 37.5 %, written with a comma after the change below. The value b comes with this
    // table, after the command for labels, and no label is expected for it.
    page.provider.m_table = table({value("a", {3}), value("b", {5})});
    page.load();
    page.chart.getYAxisDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    page.layout();
    EXPECT_EQ(page.labels(), "3 (37,5%) ");

    page.chart.updateValue("m_resetAllBarSelection", true);
    page.load();
    EXPECT_EQ(page.labels(), "");
}

// "843 (91%)" of 760 would tell nothing.
TEST(BarChart, tellsSharesBesideValuesOnlyWhereThereAreSome)
{
    using enum CqAxisChartLabelDisplayOption;
    // The first category has 60 and 20 of 80, so 75 % and 25 %. In the second the signs differ:
    // the plain sum is 40, and 60 would be 150 % of it. The third has only one value, as the other
    // is missing.
    const SampleAxisTable some = table({value("a", {60, 60, 60}), value("b", {20, -20, NAN})});
    const struct
    {
        // Values with different signs have shares only where the bars are stacked to 100 percent
        // or where percentages are all that is written. Then the sizes count without their signs:
        // 60 and 20 of 80. A value that stands alone gets no share beside it, but "100%" where
        // nothing else would be written.
        bool isStacked, is100Percent;
        CqAxisChartLabelDisplayOption contents;
        const char* labels;
    } cases[] = {{false, false, ValueAndPercentage, "60 (75%) 20 (25%) 60 -20 60 "},
                 {true, false, ValueAndPercentage, "60 (75%) 20 (25%) 60 -20 60 "},
                 {true, true, ValueAndPercentage, "60 (75%) 20 (25%) 60 (75%) -20 (25%) 60 "},
                 {true, false, PercentageOnly, "75% 25% 75% -25% 100% "}};
    for (const auto& c : cases) {
        BarPage page(some, [&](OpenBarChart& chart) {
            chart.setRect({0, 0, 600, 400});
            chart.getYAxisProperty()->setIsStacked(c.isStacked);
            chart.getYAxisProperty()->setIs100PercentStacked(c.is100Percent);
            chart.getBarChartProperty()->setLabelContains(c.contents);
        });
        page.showLabels();
        EXPECT_EQ(page.labels(), c.labels);
    }
}

// The same chart at two widths. At 130 pixels the share gives way and the value stays; at 400 both
// are written. Labels come category by category, so the first two belong to a pile of 100 made of
// 50 and 50.
TEST(BarChart, leavesOutTheShareWhereOnlyTheValueHasRoom)
{
    BarPage page(table({value("a", {50, 40}), value("b", {50, 60})}), [](OpenBarChart& chart) {
        stack(chart);
        chart.setRect({0, 0, 130, 200});
        chart.setIsYAxisVertical(false);
        chart.getBarChartProperty()->setLabelContains(CqAxisChartLabelDisplayOption::ValueAndPercentage);
    });
    page.showLabels();
    EXPECT_EQ(page.labels(), "50 50 40 60 ");
    page.chart.setRect({0, 0, 400, 200});
    page.layout();
    EXPECT_EQ(page.labels(), "50 (50%) 50 (50%) 40 (40%) 60 (60%) ");
}

// Writing shares must not cost a single figure. Each size is built twice, with shares and with
// values only, and after the shares are taken out, both texts have to be the same.
TEST(BarChart, writesNoShareInTheRoomOfAnotherValue)
{
    using enum CqAxisChartLabelDisplayOption;
    const SampleAxisTable data = table(
        {value("a", {5758, 3579, 7752, 5413, 4940, 8469}), value("b", {9184, 6676, 1552, 2777, 1193, 6413})});
    std::size_t shares = 0;
    for (const bool isStacked : {false, true})
        for (int width = 250; width < 600; width += 25) {
            const auto labelsWith = [&](CqAxisChartLabelDisplayOption contents) {
                BarPage page(data, [&](OpenBarChart& chart) {
                    chart.setRect({0, 0, width, 260});
                    chart.getYAxisProperty()->setIsStacked(isStacked);
                    chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                    chart.getBarChartProperty()->setLabelContains(contents);
                });
                page.showLabels();
                return page.labels();
            };
            const std::string labels = labelsWith(ValueAndPercentage);
            shares += std::ranges::count(labels, '%');
            // The pattern takes a blank and the parenthesis behind it, so "50 (40%) " becomes "50
            // ".
            EXPECT_EQ(std::regex_replace(labels, std::regex(" \\([^)]*\\)"), ""), labelsWith(ValueOnly))
                << width;
        }
    // Without any share the comparison above would hold by itself, so a number of them must have
    // been seen over all sizes.
    EXPECT_GT(shares, 50u);
}

// It may reach over the end of its bar, but there stands that of the next one.
TEST(BarChart, writesNoShareOverTheFigureOfANeighbor)
{
    // The chart is only 90 pixels high while the figures have seven digits, so labels of
    // neighbours come close at many of the widths tried.
    std::size_t shares = 0;
    for (int width = 150; width < 600; width += 5) {
        BarPage page(table({value("a", {6186965, 3501651, 3423385, 2567522, 1739817, 1497412}),
                            value("b", {6012340, 3012340, 2912340, 2012340, 1512340, 1412340})}),
                     [&](OpenBarChart& chart) {
                         chart.setRect({0, 0, width, 90});
                         chart.getBarChartProperty()->setLabelContains(
                             CqAxisChartLabelDisplayOption::ValueAndPercentage);
                     });
        page.showLabels();
        std::vector<CqRect> places;
        for (CqChartLabel* const label : page.view().getLabels()) {
            // Compares the area of the digits, not the whole label, and takes two pixels off on
            // each side, so that digits which merely touch are allowed. Each label is checked
            // against all those before it, which covers every pair once.
            const CqRect place = cqInsetRect(cqDigitsOf(label->getRect()), 2, 2);
            for (const CqRect other : places)
                EXPECT_FALSE(cqIntersectsRect(place, other)) << width << ": " << page.labels();
            places.push_back(place);
        }
        shares += std::ranges::count(page.labels(), '%');
    }
    EXPECT_GT(shares, 10u);
}

// A share of 23.1 % may be a loss.
TEST(BarChart, tellsLossesAlsoByTheirShares)
{
    // Sizes count without signs here: 30 and 10 make 40, so the shares are 75 % and 25 %, and the
    // second one carries the minus of its value.
    BarPage page(table({value("a", {30}), value("b", {-10})}), [](OpenBarChart& chart) {
        stack(chart);
        chart.getYAxisProperty()->setIs100PercentStacked(true);
        chart.getBarChartProperty()->setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    });
    page.showLabels();
    EXPECT_EQ(page.labels(), "75% -25% ");
}

// A filter takes it away for a while.
TEST(BarChart, labelsAValueAgainThatComesBack)
{
    // The table with only a stands for the filtered state, the one with both for the time before
    // and after it.
    const SampleAxisTable all = table({value("a", {3}), value("b", {5})}), some = table({value("a", {3})});
    BarPage page(all);
    page.showLabels();
    const auto labelsOf = [&page](const SampleAxisTable& data) {
        page.provider.m_table = data;
        page.load();
        return page.labels();
    };
    EXPECT_EQ(labelsOf(some), "3 ");
    // Loaded a second time, because the choice of b has to outlast more than one load without it.
    EXPECT_EQ(labelsOf(some), "3 ");
    CqJsonObjectFactory factory;
    // The chart also reads its own state back while b is away, so that state has to include the
    // label of a value which is not in the table.
    page.chart.loadJsonString(page.chart.obtainJsonString(), &factory); // as an undo does
    EXPECT_EQ(labelsOf(all), "3 5 ");

    labelsOf(some);
    // Given while b is away, this has to reach b as well; otherwise its label would come back with
    // the full table.
    page.chart.updateValue("m_resetAllBarSelection", true);
    EXPECT_EQ(labelsOf(some), "");
    EXPECT_EQ(labelsOf(all), "");

    // Commands wait while a search has no hits.
    labelsOf({});
    // Both commands arrive while the table is empty, and nothing can be labelled yet. They have to
    // be kept and carried out in their order, so that the later one decides as soon as values are
    // there.
    page.chart.updateValue("m_resetAllBarSelection", true);
    page.chart.updateValue("m_useAllBarSelection", true);
    EXPECT_EQ(labelsOf({}), "");
    EXPECT_EQ(labelsOf(all), "3 5 ");
}

// Its row is empty at the other side of zero.
TEST(BarChart, writesFiguresAtTheFootOfABarWhoseEndHasNoRoom)
{
    // Standing and lying charts, each with two large bars on one side of zero and two small ones
    // on the other. With the signs turned, the small ones are the gains.
    for (const bool isVertical : {true, false})
        for (const double sign : {1.0, -1.0}) {
            BarPage page(table({value("a", {90000 * sign, 70000 * sign, -6184 * sign, -5000 * sign})}),
                         [&](OpenBarChart& chart) { chart.setIsYAxisVertical(isVertical); });
            page.chart.setRect({0, 0, 300, 110});
            page.showLabels();
            const std::vector<CqChartLabel*>& labels = page.view().getLabels();
            ASSERT_EQ(labels.size(), 4u) << page.labels();
            CqStackedBar& bar = *page.view().getStackedBars().at(2);
            // A segment counts from its bar and a label from the view, so the segment is moved by
            // the place of its bar before both are compared.
            const CqRect foot =
                cqOffsetRect(bar.getSegments()[0]->getRect(), bar.getRect().x, bar.getRect().y);
            const CqRect figure = labels[2]->getRect();
            // With sign 1, category 2 is -6184 and its bar lies below zero. The figure then has to
            // stand on the other side of the foot: above it in a standing chart, to the right of
            // it in a lying one. With sign -1 both turn round.
            const bool isLoss = sign > 0.0; // beside gains
            if (isVertical)
                EXPECT_TRUE(isLoss ? cqMidY(figure) < foot.y : cqMidY(figure) > cqMaxY(foot)) << isLoss;
            else
                EXPECT_TRUE(isLoss ? figure.x > cqMaxX(foot) : cqMaxX(figure) < foot.x) << isLoss;
        }
}

// Their digits have room there, also where a line of text has none.
TEST(BarChart, showsTheFiguresThatReadersLookForInATile)
{
    // Ten values fill a chart of 300 by 220 pixels in a lying ranking, so each row is only a few
    // pixels high, yet all ten figures are expected. The piles have two figures to a row.
    const std::vector<double> ranking{96, 91, 85, 80, 72, 66, 51, 43, 30, 24};
    const std::vector<double> half{48, 45, 43, 40, 36, 33, 25, 22, 15, 12};
    const std::string halves = "48 48 45 45 43 43 40 40 36 36 33 33 25 25 22 22 15 15 12 12 ";
    // Ten standing bars are too narrow for ten figures of this length. Of those that are written,
    // the highest, 99,500, and the last, 79,000, must be among them; the losses have the same
    // sizes with a minus, which takes more room.
    const std::vector<double> gains{70100, 71200, 72300, 73400, 99500, 75600, 76700, 77800, 78900, 79000};
    std::vector<double> losses;
    for (const double gain : gains)
        losses.push_back(-gain);
    const struct
    {
        const char* name;
        bool isVertical, isStacked;
        std::vector<std::vector<double>> values;
        std::string labels;
    } cases[] = {
        {"a ranking", false, false, {ranking}, "96 91 85 80 72 66 51 43 30 24 "},
        {"piles", false, true, {half, half}, halves},
        {"two to a name", false, false, {{98, 80, 60, 40}, {20, 30, 40, 55}}, "98 20 80 30 60 40 40 55 "},
        {"the highest and the last", true, false, {gains}, "70,100 73,400 99,500 76,700 79,000 "},
        {"the greatest loss", true, false, {losses}, "-70,100 -99,500 -76,700 -79,000 "},
        {"low segments", true, true, {{80, 60}, {12, 11}}, "80 12 60 11 "},
    };
    for (const auto& c : cases) {
        std::vector<SampleAxisTable::Value> values;
        for (const std::vector<double>& numbers : c.values)
            values.push_back(value(values.empty() ? "a" : "b", numbers));
        BarPage page(table(values), [&c](OpenBarChart& chart) {
            chart.setRect({0, 0, 300, 220});
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            chart.setIsYAxisVertical(c.isVertical);
            chart.getYAxisProperty()->setIsStacked(c.isStacked);
        });
        page.showLabels();
        EXPECT_EQ(page.labels(), c.labels) << c.name;
        // Only lying charts are checked for grounds: there a figure has to do without one, as the
        // ground would cover parts of the thin rows.
        for (CqChartLabel* label : page.view().getLabels())
            EXPECT_TRUE(c.isVertical || label->getBackgroundColor().A == 0.0) << "grey over " << c.name;
    }
}

// Nearly as high as the largest one, it has no room above itself. Its figure is wider than three bars, but stands over
// lower ones.
TEST(BarChart, tellsPeaksThatEndCloseToTheEndOfTheAxis)
{
    // The bar of 48,813 stands next to this neighbour and almost reaches the largest one, 49,787.
    // With 20,100 beside it, the figure may spread over lower bars and is told. With 48,100 that
    // room is taken, and the figure has to be left out.
    for (const double neighbor : {20100.0, 48100.0}) {
        std::vector<double> values(14, 20400.0);
        values[1] = 49787.0;
        values[7] = neighbor;
        values[8] = 48813.0;
        BarPage page(table({value("a", values)}), [](OpenBarChart& chart) {
            chart.setRect({0, 0, 220, 200});
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.showLabels();
        const bool isTold = page.labels().find("48,813") != std::string::npos;
        EXPECT_EQ(isTold, neighbor < 48000.0) << page.labels();
    }
}

// Not all have room. Colours tell those of a group apart.
TEST(BarChart, tellsTheHighestBarOfEachGroup)
{
    // The highest of each group is b with 70,300, except in the third, where a has 90,400. So one
    // figure for each of the five groups is expected, and none for the lower bars beside them.
    BarPage page(table({value("a", {70100, 70100, 90400, 70100, 70100}),
                        value("b", {70300, 70300, 70300, 70300, 70300}),
                        value("c", {70200, 70200, 70200, 70200, 70200})}),
                 [](OpenBarChart& chart) {
                     chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                 });
    page.showLabels();
    EXPECT_EQ(page.labels(), "70,300 70,300 90,400 70,300 70,300 ");
}

// It may be wide there: its neighbours go on above it and below.
TEST(BarChart, tellsTheLargestPartOfItsPiles)
{
    constexpr std::size_t count = 14;
    // The largest part moves from pile 2 to pile 11, so two piles are left on either side of it
    // and its figure is not pushed by the edges of the plot.
    for (std::size_t largest = 2; largest + 2 < count; ++largest) {
        std::vector<double> lower(count), upper(count);
        for (std::size_t i = 0; i < count; ++i) {
            // The remainders spread the heights unevenly but the same way on each run. The lower
            // parts reach at most 410,200 + 4 * 90,000 = 770,200 and the upper ones 390,100 + 6 *
            // 60,000 = 750,100, so 987,600 is the largest in any case.
            lower[i] = 410200.0 + static_cast<double>(i * 7 % 5) * 90000;
            upper[i] = 390100.0 + static_cast<double>(i * 3 % 7) * 60000;
        }
        upper[largest] = 987600;
        BarPage page(table({value("a", lower), value("b", upper)}), [](OpenBarChart& chart) {
            chart.setRect({0, 0, 300, 220});
            stack(chart);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.showLabels();
        ASSERT_EQ(page.labels(), "987,600 ") << largest;
        const CqRect ground = page.view().getLabels()[0]->getRect();
        for (const auto& [category, bar] : page.view().getStackedBars()) {
            const CqRect part =
                cqOffsetRect(bar->getSegments()[1]->getRect(), bar->getRect().x, bar->getRect().y);
            // True for piles that share columns with the ground of the figure. The upper part of
            // such a pile has to begin above the ground or end below it, since a part within the
            // ground could not be seen at all.
            const bool isBehind = part.x < cqMaxX(ground) && ground.x < cqMaxX(part);
            EXPECT_TRUE(!isBehind || part.y < ground.y || cqMaxY(ground) < part.y)
                << category << " at " << largest;
            // The figure must not reach down into the lower part of its own pile, whose value it
            // would seem to tell.
            EXPECT_TRUE(category != largest || cqMaxY(ground) <= cqMaxY(part)) << largest;
        }
    }
}

// It is the last one. Where a legend stands behind it, its figure may come close to that, but not where the chart ends.
TEST(BarChart, tellsTheLargestPileBeforeALegend)
{
    constexpr std::size_t count = 12;
    std::vector<double> lower(count), upper(count);
    for (std::size_t i = 0; i < count; ++i) {
        lower[i] = 410200.0 + static_cast<double>(i) * 9000;
        // Both parts rise from pile to pile, so the last one is the largest: 390,100 + 11 * 50,000
        // = 940,100.
        upper[i] = 390100.0 + static_cast<double>(i) * 50000;
    }
    for (const CqPosition legend : {CqPosition::Right, CqPosition::Top})
        for (int width = 250; width < 420; width += 10) {
            BarPage page(table({value("a", lower), value("b", upper)}), [&](OpenBarChart& chart) {
                chart.setRect({0, 0, width, 220});
                stack(chart);
                chart.setChartLegendPosition(legend);
                chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            });
            page.showLabels();
            const CqRect shown = page.chart.getChartLegend()->getRect();
            // At the right a narrow chart may have no legend, which shows as a width of 0. Only
            // where it is there must the largest figure be written, as only then is there
            // something other than the edge of the chart behind the last pile.
            const bool hasLegend = legend == CqPosition::Right && shown.width > 0;
            EXPECT_TRUE(!hasLegend || page.labels().find("940,100") != std::string::npos) << width;
            // No figure may reach further than this, the beginning of the legend or else the end
            // of the chart. Labels are translated to the chart first, because the legend is placed
            // in it and not in the view of the bars.
            const int end = hasLegend ? shown.x : width;
            for (CqChartLabel* const label : page.view().getLabels())
                EXPECT_LE(cqMaxX(page.view().translateRectToParent(label->getRect(), &page.chart)), end)
                    << label->getText() << " " << width;
        }
}

// That may stand before the legend.
TEST(BarChart, keepsFiguresOffTheTitleAtTheEndOfTheAxis)
{
    // Losses of similar size beside tiny gains, with a suffix that makes their figures long. The
    // title stands at the end of the axis and may meet the figures near it.
    std::vector<double> years(18), shares(18, 1.02);
    for (std::size_t i = 0; i < years.size(); ++i)
        years[i] = -5038.0 + static_cast<double>(i);
    for (int width = 300; width < 560; width += 10) {
        BarPage page(table({value("a", years), value("b", shares)}), [&](OpenBarChart& chart) {
            chart.setRect({0, 0, width, 260});
            chart.getXAxisProperty()->setTitleValue("Store or month");
            chart.getXAxisProperty()->setShowTitleAtEndOfAxis(true);
            chart.getYAxisDataFormat()->setSuffix(" EUR");
            chart.setChartLegendPosition(CqPosition::Right);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.showLabels();
        for (CqObject* const title : page.chart.getTitleLayer()->getChildren())
            for (CqChartLabel* const label : page.view().getLabels()) {
                const CqRect place = page.view().translateRectToParent(label->getRect(), &page.chart);
                // Titles and labels live in different views, so both are brought into the
                // coordinates of the chart. Each title is checked against each label.
                const CqRect words = title->translateRectToParent(title->getBoundingRect(), &page.chart);
                EXPECT_FALSE(cqIntersectsRect(place, words)) << label->getText() << " " << width;
            }
    }
}

// The next bar beyond the edge is larger, and shows nothing.
TEST(BarChart, tellsTheLargestBarInView)
{
    for (const std::size_t largest : {6, 7, 8}) {
        BarPage page(table({value("a", std::vector<double>(60, 70100))}), [](OpenBarChart& chart) {
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Medium);
        });
        // The last bar that was built may already be out of sight. It gets the greatest value of
        // all, while the one that counts for the reader is smaller and further inside. The
        // assertion below keeps at least one bar between the two.
        const std::size_t beyond = page.view().getStackedBars().rbegin()->first;
        ASSERT_GT(beyond, largest + 1);
        page.provider.m_table.values[0].data[largest] = {70900};
        page.provider.m_table.values[0].data[beyond] = {79900};
        // Both new values are loaded together with the command for labels.
        page.showLabels();
        EXPECT_NE(page.labels().find("70,900"), std::string::npos) << page.labels();
    }
}

// It is the last one there, and its figure wider than itself.
TEST(BarChart, tellsTheLargestBarAtTheEdgeOfTheView)
{
    // The values rise by 1 from 70,100 to 70,159, so the last bar in view is also the largest in
    // view, and a larger one follows right after it.
    std::vector<double> rising(60);
    std::iota(rising.begin(), rising.end(), 70100);
    BarPage page(table({value("a", rising)}));
    page.showLabels();
    for (int width = 300; width < 340; ++width) {
        page.chart.setRect({0, 0, width, 300});
        page.layout();
        const int end = page.view().getBoundingRect().width;
        double largest = 0.0;
        for (const auto& [category, bar] : page.view().getStackedBars())
            if (CqStackedBarSegment* const segment = bar->getSegments().at(0);
                bar->getRect().x + cqMaxX(segment->getRect()) <= end + 1) // rounded
                largest = std::max(largest, segment->getValue());
        // 70,107 becomes "70," and "107". This works without filling up zeros, as the last part
        // lies between 100 and 159.
        const std::string figure = "70," + std::to_string(static_cast<int>(largest) - 70000);
        EXPECT_NE(page.labels().find(figure), std::string::npos) << width << ": " << page.labels();
    }
}

// Goes through three tables: figures wider than their bars, a first figure that the edge pushes
// over its neighbour, and a scrolled chart with figures at both edges.
TEST(BarChart, keepsAllDigitsOfItsLabels)
{
    // Each label is wider than its bar, and the next bar is higher.
    BarPage page(
        table({value("a", {1210400, 2310400, 2410400, 2510400, 2610400, 2710400, 100})}),
        [](OpenBarChart& chart) { chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Medium); });
    page.showLabels();
    const CqTextProperty text = page.chart.getBarChartProperty()->getLabelTextProperty();
    const std::vector<CqChartLabel*>& labels = page.view().getLabels();
    ASSERT_GE(labels.size(), 2u);
    // The first figure spreads over the higher bar beside it, so it has a ground and keeps the
    // colour of the text property. The last visible one stands over a low bar, on the page itself,
    // and has no ground and another colour.
    EXPECT_EQ(labels.front()->getTextProperty().color, text.color);
    EXPECT_GT(labels.front()->getBackgroundColor().A, 0.0);
    EXPECT_NE(labels.back()->getTextProperty().color, text.color) << "above its own bar";
    EXPECT_EQ(labels.back()->getBackgroundColor().A, 0.0);

    // The first one moves into the plot, and by that over the next bar.
    page.provider.m_table = table({value("a", {2210400, 3000000, 100, 100, 100})});
    page.load();
    for (int width = 230; width < 500; width += 10) {
        page.chart.setRect({0, 0, width, 300});
        page.layout();
        CqChartLabel& first = *page.view().getLabels().at(0);
        const CqRect next = page.view().getStackedBars().at(1)->getRect();
        // Without a ground the figure has to end before the second bar begins. With one it may go
        // on over it, as it can be read there.
        EXPECT_TRUE(first.getBackgroundColor().A > 0.0 || cqMaxX(first.getRect()) <= next.x) << width;
    }

    // Those at the edges of a scrolled chart are shown whole or not at all.
    page.provider.m_table = table({value("a", std::vector<double>(100, 2210400))});
    page.load();
    // Offsets in steps of 7 let the edges cut the bars at different places, so both a whole and a
    // cut label come up at each side.
    for (int offset = 0; offset < 60; offset += 7) {
        page.chart.obtainScrollViews().at(0)->setContentOffsetX(offset);
        page.layout();
        EXPECT_FALSE(page.view().getLabels().empty());
        for (CqChartLabel* label : page.view().getLabels()) {
            EXPECT_GE(label->getRect().x, 0) << offset;
            EXPECT_LE(cqMaxX(label->getRect()), page.view().getRect().width) << offset;
        }
    }
}

// A long unit makes figures wider than the plot of a tile.
TEST(BarChart, writesNoFigureThatItWouldHaveToCut)
{
    // With two decimals and the suffix, the largest figure reads "12,544,000.00 pieces". The
    // widths below begin far under the length of that.
    BarPage page(table({value("a", {9100000, 12544000, 8400000})}));
    page.chart.getYAxisDataFormat()->setDecimals(2);
    page.chart.getYAxisDataFormat()->setSuffix(" pieces");
    page.showLabels();
    std::size_t shown = 0;
    for (int width = 60; width < 300; width += 5) {
        page.chart.setRect({0, 0, width, 180});
        page.layout();
        // A label narrower than its text would lose characters, so each label that exists must
        // have the full width of its text.
        for (CqChartLabel* const label : page.view().getLabels())
            EXPECT_GE(label->getRect().width, label->obtainTextSize().width) << width;
        shown += page.view().getLabels().size();
    }
    EXPECT_GT(shown, 10u);
}

// "Ohio 112" would be Indiana's, whose name was left out.
TEST(BarChart, writesFiguresBetweenNamesOnlyWhereTheseHaveTheirs)
{
    for (const std::size_t count : {26, 30, 34, 40}) {
        // The values fall by 20 from 990, so a figure leads back to its category: 930 gives (990 -
        // 930) / 20 = 3. They stay below 1,000 and so have no separator that would stop the
        // conversion early.
        std::vector<double> falling;
        for (std::size_t i = 0; i < count; ++i)
            falling.push_back(990.0 - 20.0 * static_cast<double>(i));
        BarPage page(table({value("a", falling)}), [](OpenBarChart& chart) {
            chart.setIsYAxisVertical(false);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.showLabels();
        const std::set<std::size_t> named = namedCategories(page.view());
        // The test is about names that were left out, so it needs charts where some are.
        ASSERT_LT(named.size(), count);
        std::set<std::size_t> told;
        for (CqChartLabel* label : page.view().getLabels())
            told.insert((990 - std::stoul(label->getText())) / 20);
        EXPECT_GT(told.size(), named.size() / 2) << count;
        for (const std::size_t category : told) {
            if (named.contains(category))
                continue;
            // Category is not among the names here, so this finds the nearest name behind it, and
            // the one before that is the nearest in front. Both need figures of their own, or a
            // reader would give them the one in between. At either end there may be no such name.
            const auto next = named.upper_bound(category);
            EXPECT_TRUE(next == named.end() || told.contains(*next)) << category << " of " << count;
            EXPECT_TRUE(next == named.begin() || told.contains(*std::prev(next)))
                << category << " of " << count;
        }
    }
}

// On grey, all figures look alike.
TEST(BarChart, writesFiguresOnAGroundOnlyOverTheirOwnBars)
{
    // All six values begin with different digits, so the beginning of a label tells which bar it
    // belongs to, also when a share follows.
    BarPage page(table({value("a", {50, 42}), value("b", {80, 44}), value("c", {71, 33})}),
                 [](OpenBarChart& chart) {
                     chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                     chart.getBarChartProperty()->setShowDataLabelPercentages(true);
                 });
    page.showLabels();
    std::size_t grounds = 0;
    for (int width = 200; width < 600; width += 10) {
        page.chart.setRect({0, 0, width, 300});
        page.layout();
        for (CqChartLabel* label : page.view().getLabels()) {
            // Labels without a ground are not the matter here. The counter shows at the end that
            // some with a ground were met.
            if (label->getBackgroundColor().A == 0.0)
                continue;
            ++grounds;
            for (const auto& [category, bar] : page.view().getStackedBars())
                for (CqStackedBarSegment* segment : bar->getSegments()) {
                    const CqRect place = cqOffsetRect(segment->getRect(), bar->getRect().x, 0);
                    const int middle = cqMidX(label->getRect());
                    // Either the label begins with the value of this bar, or its middle lies
                    // outside the columns of the bar. The last column is left out, since
                    // neighbours may meet there after rounding.
                    EXPECT_TRUE(label->getText().starts_with(std::to_string(std::lround(segment->getValue())))
                                || middle <= place.x || middle >= cqMaxX(place) - 1)
                        << label->getText() << " at " << segment->getValue() << ", " << width;
                }
        }
    }
    EXPECT_GT(grounds, 0u);
}

TEST(BarChart, writesTheLastFigureOverItsBarAndRepaintsIt)
{
    // The last bar is the lowest, and "9,000" is wider than it. Centred over the bar, the figure
    // has to go beyond the right edge of the view, which the two checks of its place confirm
    // before anything is painted.
    BarPage page(table({value("a", {94000, 81000, 70100, 60100, 50100, 40100, 30100, 20100, 10100, 9000})}),
                 [](OpenBarChart& chart) {
                     chart.setRect({0, 0, 300, 220});
                     chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                 });
    page.showLabels();
    CqBarChartDataView& view = page.view();
    CqChartLabel& last = *view.getLabels().back();
    ASSERT_EQ(last.getText(), "9,000");
    EXPECT_NEAR(cqMidX(last.getRect()), cqMidX(view.getStackedBars().rbegin()->second->getRect()), 1);
    ASSERT_GT(cqMaxX(last.getRect()), view.getRect().width);

    const CqRect place = view.translateRect(last.getRect(), &view, &page.chart);
    // The column of the chart where the view of the bars ends. Only the part of the figure behind
    // it is of interest, since a repaint that stops at the view would leave it out.
    const int beyond = view.translatePoint(CqPoint(view.getRect().width, 0), &view, &page.chart).x;
    PixelCanvas whole(300, 220), part(300, 220);
    page.chart.paint(whole.config(), page.chart.getBoundingRect());
    // Asks for nothing but the strip behind the view. It must get the same pixels as a whole
    // painting, and some of them must be letters, or two empty strips would be equal as well.
    page.chart.paint(part.config(), {beyond, place.y, cqMaxX(place) - beyond, place.height});
    std::size_t letters = 0;
    for (int x = beyond; x < cqMaxX(place); ++x)
        for (int y = place.y; y < cqMaxY(place); ++y) {
            letters += whole.at(x, y) != ".";
            EXPECT_EQ(part.at(x, y), whole.at(x, y));
        }
    EXPECT_GT(letters, 0u);
}

// White on white, a row of pixels beside the bar would be lost.
TEST(BarChart, writesFiguresInTheMiddleOfThinBars)
{
    // Between 16 and 20 rows are tried, because the height of a row is then seldom a whole number
    // of pixels and the rounding falls differently from bar to bar.
    for (const std::size_t count : {16, 18, 20}) {
        const std::vector<double> numbers(count, 5000);
        BarPage page(table({value("a", numbers), value("b", numbers)}), [](OpenBarChart& chart) {
            stack(chart);
            chart.setIsYAxisVertical(false);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.showLabels();
        const std::vector<CqChartLabel*>& labels = page.view().getLabels();
        ASSERT_EQ(labels.size(), 2 * count);
        for (std::size_t i = 0; i < count; ++i) {
            const CqDoubleRect bar = page.view().getStackedBars().at(i)->getActualRect();
            // Each bar has two labels, so that of its first segment is at twice its index.
            const CqRect line = labels[2 * i]->getRect();
            // For a line from y = 10 with a height of 12 this gives 16.5. The comparison uses the
            // exact place of the bar and not the rounded one, and allows half a pixel.
            const double digits = line.y + line.height * 0.5 + 0.5; // they stand below the middle of a line
            EXPECT_NEAR(digits, bar.y + bar.height * 0.5, 0.5) << i << " of " << count;
        }
    }
}

// 900 groups in each of three categories are more than the plot has pixels. Wherever they are
// aligned, the first one has to begin in the first half of the plot and not before it.
TEST(BarChart, beginsWithBarsHoweverManyStandSideBySide)
{
    SampleAxisTable data = table({value("Sales", {0, 0, 0})});
    // Replaces the zeros of the table: three categories with 900 fives each, and below the same
    // list of groups for each of them.
    data.values[0].data.assign(3, std::vector<double>(900, 5));
    data.groupsOfCategories.resize(3);
    for (std::size_t i = 0; i < 900; ++i) {
        data.groups.push_back("g" + std::to_string(i));
        for (std::vector<std::size_t>& groups : data.groupsOfCategories)
            groups.push_back(i);
    }
    for (const bool isVertical : {true, false})
        for (const bool alignsToRight : {true, false}) {
            BarPage page(data, [&](OpenBarChart& chart) {
                chart.setIsYAxisVertical(isVertical);
                chart.getBarChartProperty()->setBarAlignToRight(alignsToRight);
            });
            const CqRect plot = page.view().getBoundingRect();
            CqStackedBar& bar = *page.view().getStackedBars().at(0);
            const CqRect first =
                cqOffsetRect(bar.getSegments()[0]->getRect(), bar.getRect().x, bar.getRect().y);
            EXPECT_GE(isVertical ? first.x : first.y, 0);
            // One pixel more than half is allowed for rounding.
            EXPECT_LE(isVertical ? first.x : first.y, (isVertical ? plot.width : plot.height) / 2 + 1);
        }
}

// 1,107 and 1,144 would read 1,1071,144, also in two colours, and where one stands a little higher.
TEST(BarChart, keepsFiguresOfOneHeightApart)
{
    // Equal figures and figures of slightly different height, each with one common colour and with
    // the colours of the bars. Neither difference is reason enough to let two figures touch.
    for (const bool haveOneColor : {true, false})
        for (const double other : {1107, 1125}) {
            BarPage page(
                table({value("a", std::vector<double>(5, 1107)), value("b", std::vector<double>(5, other))}),
                [&](OpenBarChart& chart) {
                    chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                    chart.getBarChartProperty()->setUseCustomizeDataLabelColor(haveOneColor);
                });
            page.showLabels();
            // Every single width is tried, since a gap of two pixels can get lost by rounding at
            // one width and be there at the next. At least two pixels must be free between each
            // label and the one before.
            for (int width = 300; width < 600; ++width) {
                page.chart.setRect({0, 0, width, 300});
                page.layout();
                const std::vector<CqChartLabel*>& labels = page.view().getLabels();
                ASSERT_GT(labels.size(), 2u);
                for (std::size_t i = 1; i < labels.size(); ++i)
                    EXPECT_GE(labels[i]->getRect().x, cqMaxX(labels[i - 1]->getRect()) + 2) << width;
            }
        }
}

// Both have room as soon as they are no wider than the way between their bars: one steps aside.
TEST(BarChart, tellsBothFiguresThatWouldTouch)
{
    // The figures have the same number of digits, so the width of the first label stands for both.
    BarPage page(table({value("a", {1125, 1107})}));
    page.showLabels();
    int touching = 0;
    for (int width = 100; width < 200; ++width) {
        page.chart.setRect({0, 0, width, 300});
        page.layout();
        const std::vector<CqChartLabel*>& labels = page.view().getLabels();
        ASSERT_FALSE(labels.empty()) << width;
        const auto& bars = page.view().getStackedBars();
        // What is left of the step from bar to bar after a figure. Below 0 one of them may be
        // missing. At 0 or 1 they would touch if both stood centred, for example with bars 40
        // pixels apart and 39 for the figure, and yet both have to be there.
        const int way = bars.at(1)->getRect().x - bars.at(0)->getRect().x - labels[0]->getRect().width;
        if (way < 0)
            continue;
        touching += way < 2;
        EXPECT_EQ(labels.size(), 2u) << width;
    }
    // Makes sure that the narrow case did occur at one of the widths.
    EXPECT_GT(touching, 0);
}

TEST(BarChart, hidesNoNeighborsBehindTheGroundsOfLabels)
{
    for (const std::size_t count : {9, 40}) {
        std::vector<double> falling;
        // Bars fall evenly to the right: with 9 of them, 2,210,400 is followed by 1,964,800. The
        // figure of each one therefore stands beside a higher neighbour, where a ground may be
        // needed.
        for (std::size_t i = 0; i < count; ++i)
            falling.push_back(
                std::round(2210400.0 * static_cast<double>(count - i) / static_cast<double>(count)));
        BarPage page(table({value("a", falling)}), [](OpenBarChart& chart) {
            CqBarChartProperty& property = *chart.getBarChartProperty();
            property.setDataDensity(CqChartDataDensity::Compact);
            property.setUseCustomizeDataLabelColor(true);
            property.setDataLabelPositiveColor({255, 0, 0, 1.0});
        });
        page.showLabels();
        const double width = page.view().getStackedBars().at(0)->getActualRect().width;
        std::size_t grounds = 0;
        for (CqChartLabel* label : page.view().getLabels()) {
            const bool hasGround = label->getBackgroundColor().A > 0.0;
            grounds += hasGround;
            // A ground wider than three bars would hide its neighbours. Nine bars are broad enough
            // to have some grounds, forty are so thin that no figure may have one.
            EXPECT_TRUE(!hasGround || label->getRect().width <= 3.0 * width) << count;
            // The custom red is used only on the page itself; on a ground the text is white.
            EXPECT_EQ(show(label->getTextProperty().color), hasGround ? "ffffff" : "ff0000") << "red on grey";
        }
        EXPECT_EQ(grounds > 0, count == 9);
    }
}

// A tooltip goes away there, say.
TEST(BarChart, repaintsWhatReachesBeyondItsViewOfLabels)
{
    std::vector<double> numbers(24, 1.0); // in rows that are lower than digits
    numbers[0] = 10.0;
    // 24 rows share a chart 300 pixels high, so a label is higher than its row. That of the first
    // row begins above the view, at a negative y, and this is the part to be repainted.
    BarPage page(table({value("a", numbers)}), [](OpenBarChart& chart) {
        chart.setIsYAxisVertical(false);
        chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    });
    page.showLabels();
    const CqRect label = page.view().getLabels().at(0)->getRect();
    ASSERT_LT(label.y, 0);
    ASSERT_GT(page.view().getLabels().at(0)->getBackgroundColor().A, 0.0);
    const CqPoint top =
        page.view().translatePoint(CqPoint(cqMidX(label), label.y), &page.view(), &page.chart);
    PixelCanvas whole(400, 300), part(400, 300);
    page.chart.paint(whole.config(), page.chart.getBoundingRect());
    // A strip one pixel high, at the upper edge of the label and outside the view of the bars. The
    // ground must be painted there too, as in the whole picture.
    page.chart.paint(part.config(), {0, top.y, 400, 1});
    EXPECT_EQ(part.at(top.x, top.y), whole.at(top.x, top.y));
}

// The length of the chart comes close to the largest 32-bit int, 2,147,483,647, so adding two such
// coordinates in int would overflow. The labels must be the same as at a usual size.
TEST(BarChart, labelsItsBarsHoweverLargeAHostMakesIt)
{
    for (const bool isVertical : {true, false}) {
        BarPage page(table({value("a", {1, 900}), value("b", {2, 800})}),
                     [&](OpenBarChart& chart) { chart.setIsYAxisVertical(isVertical); });
        page.chart.setRect(isVertical ? CqRect(0, 0, 2'000'000'000, 300) : CqRect(0, 0, 300, 2'000'000'000));
        page.showLabels();
        EXPECT_EQ(page.labels(), "1 2 900 800 ");
    }
}

TEST(BarChart, writesValuesInColorsThatCanBeRead)
{
    for (const bool isStacked : {false, true}) {
        // The third colour is yellow.
        BarPage page(table({value("a", {5}), value("b", {5}), value("c", {5})}),
                     [&](OpenBarChart& chart) { chart.getYAxisProperty()->setIsStacked(isStacked); });
        page.showLabels();
        const auto contrastOfLast = [&] {
            const CqColor bar = page.view().getStackedBars().at(0)->getSegments().at(2)->getColor();
            CqChartLabel* const label = page.view().getLabels().at(2);
            // In a pile the figure stands on its segment, side by side it stands over the bar on
            // the white page, so the contrast is measured against a different colour.
            return cqContrast(label->obtainPaintedColor(), isStacked ? bar : CqColor(255, 255, 255));
        };
        EXPECT_GT(contrastOfLast(), 3.0);

        // The host wants it so.
        CqBarChartProperty& property = *page.chart.getBarChartProperty();
        // A colour that the host sets is kept although it is hard to read; the low contrast proves
        // that nothing has replaced it.
        property.setUseCustomizeDataLabelColor(true);
        property.setDataLabelPositiveColor({255, 240, 100});
        page.layout();
        EXPECT_LT(contrastOfLast(), 1.3);
    }
}

// Those of an even paler one were dark.
TEST(BarChart, writesFiguresInTheColorOfAGreySeriesAsDarkAsOthers)
{
    // From a middle grey to a pale one, each written on white. The second bar is the lower one, so
    // its figure has the page above it.
    for (const int grey : {170, 195, 210}) {
        BarPage page(table({value("a", {5, 3})}));
        // The colours belong to the provider, so the chart is loaded again before they count.
        page.provider.m_colors = {{grey, grey, grey}};
        page.load();
        page.showLabels();
        EXPECT_GT(cqContrast(page.view().getLabels().at(1)->obtainPaintedColor(), {255, 255, 255}), 3.0)
            << grey;
    }
}

// The figure of the highest bar may have its feet in it. On a dark page, no colour can be read on both.
TEST(BarChart, writesNoFigureAcrossTheEndOfItsBarThatCannotBeRead)
{
    BarPage page(table({value("a", {58e6, 62.6e6, 70e6, 55.7e6, 85e6, 83.5e6, 94.8e6, 66.3e6})}),
                 [](OpenBarChart& chart) {
                     chart.setRect({0, 0, 300, 220});
                     chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                 });
    page.showLabels();
    PixelCanvas canvas;
    // Says whether the figure of 94.8 million has a ground. If there is no such label, the result
    // is empty, which equals neither true nor false, so the comparisons below fail in that case
    // too.
    const auto highestHasGround = [&page] {
        const std::vector<CqChartLabel*>& labels = page.view().getLabels();
        const auto highest = std::ranges::find_if(
            labels, [](CqChartLabel* label) { return label->getText().starts_with("94"); });
        return highest != labels.end() ? std::optional((*highest)->getBackgroundColor().A > 0.0)
                                       : std::nullopt;
    };
    // The way back to white is tried as well, so a ground that was made for the dark page has to
    // go away again.
    for (const bool isDark : {false, true, false}) {
        page.diagram().setBackgroundColor(isDark ? CqColor(35, 35, 40) : CqColor(255, 255, 255));
        // Only painting follows the change, no layout by the test. The labels have to find out
        // about the new background on this way.
        page.diagram().paint(canvas.config(), page.diagram().getRect()); // nothing needs a layout
        EXPECT_EQ(highestHasGround(), isDark) << page.labels();
    }
    page.chart.setDefaultColorSeries({{144, 61, 133}}); // a figure that can be read on that is pale beside it
    page.load();
    page.layout();
    EXPECT_EQ(highestHasGround(), false) << page.labels();
}

// A host may choose red for losses, and for their bars.
TEST(BarChart, writesFiguresInTheColorOfTheirBarOnAGround)
{
    // {220, 40, 40} is dc2828 in the texts below.
    constexpr CqColor red{220, 40, 40};
    for (const bool isStacked : {false, true}) {
        BarPage page(table({value("a", {104, -161, 171})}), [&](OpenBarChart& chart) {
            CqBarChartProperty& property = *chart.getBarChartProperty();
            property.setUseCustomizeDataLabelColor(true);
            property.setDataLabelNegativeColor(red);
            property.setBarColorForNegativeValue(red);
            chart.setRect({0, 0, 250, 200});
            chart.setIsYAxisVertical(false);
            chart.getYAxisProperty()->setIsStacked(isStacked);
        });
        page.showLabels();
        CqChartLabel& loss = *page.view().getLabels().at(1);
        // Beside other bars the loss gets a ground and white text, as red on red could not be
        // read. With stacking switched on it has no ground and keeps the red that the host chose.
        EXPECT_EQ(loss.getBackgroundColor().A > 0.0, !isStacked);
        EXPECT_EQ(show(loss.obtainPaintedColor()), isStacked ? "dc2828" : "ffffff");
    }
}

TEST(BarChart, tellsItsLargestValueInAnyPlot)
{
    // One month stands out with 91,000. In the second chart a third value of 90,000 comes close to
    // it and competes for the same room.
    std::vector<double> months(12, 50100);
    months[1] = 91000;
    const struct
    {
        const char* name;
        std::vector<SampleAxisTable::Value> values;
        CqChartDataDensity density;
        bool isVertical;
    } cases[] = {
        {"scrolled",
         {value("a", months), value("b", std::vector<double>(12, 48000))},
         CqChartDataDensity::Loose,
         true},
        {"side by side",
         {value("a", months), value("b", std::vector<double>(12, 48000)),
          value("c", std::vector<double>(12, 90000))},
         CqChartDataDensity::Compact,
         false},
    };
    for (const auto& c : cases) {
        BarPage page(table(c.values), [&c](OpenBarChart& chart) {
            chart.setRect({0, 0, 300, 220});
            chart.setIsYAxisVertical(c.isVertical);
            chart.getBarChartProperty()->setDataDensity(c.density);
        });
        page.showLabels();
        const std::vector<CqChartLabel*>& labels = page.view().getLabels();
        // Compares the texts of the labels through the projection, so the whole figure must match
        // and not only a part of it.
        const auto largest = std::ranges::find(labels, "91,000", &CqChartLabel::getText);
        ASSERT_NE(largest, labels.end()) << c.name << ": " << page.labels();
        EXPECT_TRUE(!c.isVertical || (*largest)->getBackgroundColor().A == 0.0);
    }
}

// The first bar stands at the right then, and the edge moves its figure to the left.
TEST(BarChart, writesNoFigureAtTheNextBarOfAReversedAxis)
{
    // The flag, together with the type Number, turns the axis round, so category 0 stands at the
    // right and category 1 to the left of it. Both have long figures of nearly the same size.
    SampleAxisTable data = table({value("a", {2210400, 2110400, 100, 3000000, 100})});
    data.type = CqChartDataType::Number;
    data.setting.m_settingFlag3 = true;
    BarPage page(data, [](OpenBarChart& chart) {
        chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    });
    page.showLabels();
    for (int width = 160; width < 400; width += 10) {
        page.chart.setRect({0, 0, width, 300});
        page.layout();
        // The distance between the middles of a label and of a bar. The first figure may be moved
        // by the edge, but not so far that it comes closer to the second bar than to its own.
        // Where it is left out, nothing is checked.
        const auto distance = [&](CqChartLabel* label, std::size_t category) {
            return std::abs(cqMidX(label->getRect())
                            - cqMidX(page.view().getStackedBars().at(category)->getRect()));
        };
        for (CqChartLabel* label : page.view().getLabels())
            EXPECT_TRUE(label->getText() != "2,210,400" || distance(label, 0) <= distance(label, 1)) << width;
    }
}

// With the alignment switched on, a bar begins at the place of its category instead of lying
// around it, so the one at the far end is in danger of leaving the plot. It is checked standing
// and lying, in both directions, and in a chart that has to be scrolled.
TEST(BarChart, keepsAllBarsInThePlotThatBeginAtTheirPlaces)
{
    const struct
    {
        bool isVertical;
        bool isReversed;
        std::size_t count;
    } cases[] = {{true, false, 5}, {true, true, 5}, {false, false, 5}, {false, true, 5}, {true, false, 60}};
    for (const auto& c : cases) {
        SampleAxisTable data = table({value("a", std::vector<double>(c.count, 5))});
        if (c.isReversed) {
            data.type = CqChartDataType::Number;
            data.setting.m_settingFlag3 = true;
        }
        BarPage page(data, [&c](OpenBarChart& chart) { chart.setIsYAxisVertical(c.isVertical); });
        page.chart.getBarChartProperty()->setBarAlignToRight(true);
        page.layout();
        // Goes to the end of the chart where it scrolls, as the bar in question is built only when
        // it is in view.
        for (CqVirtualScrollView* scrollView : page.chart.obtainScrollViews())
            scrollView->setContentOffsetX(100'000);
        page.layout();
        const CqRect view = page.view().getBoundingRect();
        const auto& bars = page.view().getStackedBars();
        // The category at the far end: the first one on a reversed axis, otherwise the last.
        for (const std::size_t category : {c.isReversed ? std::size_t() : c.count - 1}) {
            ASSERT_TRUE(bars.contains(category));
            const CqDoubleRect bar = bars.at(category)->getActualRect();
            EXPECT_LE(c.isVertical ? cqMaxDoubleX(bar) : cqMaxDoubleY(bar),
                      c.isVertical ? view.width : view.height);
        }
    }
}

TEST(BarChart, paintsTheGroundsOfThinBarsBehindAllBars)
{
    // Bars of 1 beside a first one of 10 leave most of their columns empty, so the background
    // colour has to be seen above them. 80 bars still have pixels of their own, 2,000 have to
    // share them.
    for (const std::size_t count : {80, 2000}) {
        std::vector<double> numbers(count, 1.0);
        numbers[0] = 10.0;
        BarPage page(table({value("a", numbers)}), [](OpenBarChart& chart) {
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            chart.getBarChartProperty()->setBarBackgroundColor({0, 0, 200, 1.0});
        });
        PixelCanvas canvas(400, 300);
        CqBarChartDataView& view = page.view();
        view.paint(canvas.config(), view.getBoundingRect());
        const CqPoint origin = view.translatePoint(CqPoint(), &view, &page.chart);
        const CqDoubleRect bar = view.getStackedBars().at(count / 2)->getActualRect();
        // The middle of a bar from the centre of the chart, one of the low ones, in the
        // coordinates of the canvas.
        const int x = origin.x + static_cast<int>(bar.x + bar.width * 0.5);
        // Twenty pixels below the top lies the ground, {0, 0, 200} or 0000c8. Five above the
        // bottom the bar itself must be on top of it.
        EXPECT_EQ(canvas.at(x, origin.y + 20), "0000c8") << count;
        EXPECT_EQ(canvas.at(x, origin.y + view.getRect().height - 5),
                  show(view.getStackedBars().at(0)->getSegments()[0]->getColor()))
            << count;
    }
}

// A title, the title of the axis and maybe a scroll bar need more height than these tiles have.
// Each height from 30 to 69 is tried, and a column in the middle must stay blank from the end of
// the tile to the end of the canvas.
TEST(BarChart, paintsNothingBelowASmallTile)
{
    for (const std::size_t count : {3, 60}) { // without and with a scroll bar
        for (int height = 30; height < 70; ++height) {
            BarPage page(table({value("a", std::vector<double>(count, 1.0))}), [height](OpenBarChart& chart) {
                chart.setRect({0, 0, 300, height});
                chart.getTitle()->setText("Sales");
                chart.getXAxisProperty()->setTitleValue("Region");
            });
            PixelCanvas canvas(300, 100);
            page.chart.paint(canvas.config(), {0, 0, 300, 100});
            for (int y = height; y < 100; ++y)
                ASSERT_EQ(canvas.at(150, y), ".") << count << " bars, " << height << " high";
        }
    }
}

TEST(BarChart, highlightsTheCategoryUnderThePointer)
{
    BarPage page(table({value("a", {3, 1}), value("b", {1, 1})}), stack);
    CqBarChartDataView& view = page.view();
    const CqRect first = view.getStackedBars().at(0)->getRect();
    // The first point is three pixels left of the bar but still in the room of its category. The
    // second is close to the foot, where the first value of the pile lies.
    const CqPoint beside{first.x - 3, 5}, inside{first.x + 3, first.y + first.height - 3};

    EXPECT_EQ(view.highlight(at(beside)), CqHighlightResult::Highlighted);
    EXPECT_EQ(page.chart.getHintInfo().title, "c0");
    EXPECT_EQ(page.chart.getDataPaths().size(), 1u);
    EXPECT_EQ(view.highlight(at(inside)), CqHighlightResult::Highlighted);
    // Pointing from the category to its bar must not add a second path.
    EXPECT_EQ(page.chart.getDataPaths().size(), 1u) << "the same bar";
    EXPECT_EQ(page.chart.getHintInfo().highlightedRow, 0);
    // 3 of 3 + 1 is 75 %.
    EXPECT_EQ(page.chart.getHintInfo().rowInfos[0].value, "3 (75.00%)");
    page.chart.getYAxisDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    page.layout();
    // The hint is made when the pointer is there, so it has to be asked for again after the change
    // of the decimal sign.
    view.highlight(at(inside));
    EXPECT_EQ(page.chart.getHintInfo().rowInfos[0].value, "3 (75,00%)");
    // A point outside the view takes the highlight away and says so once; clearing again finds
    // nothing to do.
    EXPECT_EQ(view.highlight(at({-1, 5})), CqHighlightResult::Cleared);
    EXPECT_EQ(view.clearHighlights(), CqHighlightResult::Unchanged);
}

// Most begin and end within a pixel.
TEST(BarChart, hasTheTooltipAndTheMenuOfTheBarThatFillsMostOfThePixel)
{
    // The numbers of bars range from some that are many pixels wide to some that take two or
    // three, so that edges fall into the middle of pixels at many places.
    const struct
    {
        bool isOnScale;
        std::size_t count;
    } cases[] = {{true, 20}, {true, 180}, {false, 40}, {false, 150}};
    for (const auto& c : cases) {
        for (const bool isVertical : {true, false}) {
            const SampleAxisTable data = table({value("a", std::vector<double>(c.count, 5))});
            BarPage page(c.isOnScale ? onScale(data) : data, [&c, isVertical](OpenBarChart& chart) {
                chart.setIsYAxisVertical(isVertical);
                chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                if (c.isOnScale)
                    chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
            });
            CqView window;
            const ViewWindow host(&window, 400, 300);
            page.addView(window);
            // A reference to the text that later presses change, so it is read anew in each round
            // and must not be copied here.
            const std::string& menu = page.noteMenus();
            const CqRect plot =
                page.view().translateRect(page.view().getBoundingRect(), &page.view(), &page.chart);
            std::string faults;
            for (const auto& [category, bar] : page.view().getStackedBars()) {
                const CqDoubleRect rect = bar->getActualRect();
                const double start = isVertical ? rect.x : rect.y;
                const double end = start + (isVertical ? rect.width : rect.height);
                // Pixel p belongs to the bar that covers its middle, p + 0.5. A bar from 10.3 to
                // 12.6 has the pixels from ceil(9.801) = 10 to floor(12.099) = 12. The thousandths
                // at both ends keep a middle that lies right on an edge out of the test, and the
                // last pixel must be within the plot.
                const int last =
                    std::min(cqFloorToInt(end - 0.501), (isVertical ? plot.width : plot.height) - 1);
                for (int pixel = cqCeilToInt(start - 0.499); pixel <= last; ++pixel) { // it has their middle
                    const CqPoint place = isVertical ? CqPoint(plot.x + pixel, cqMaxY(plot) - 9)
                                                     : CqPoint(plot.x + 9, plot.y + pixel);
                    page.chart.highlight(at(place));
                    const std::string tooltip = page.chart.getHintInfo().title;
                    CqDesktop::movePointer(place.x, place.y);
                    CqDesktop::press(VK_RBUTTON);
                    CqDesktop::release(VK_RBUTTON);
                    // Tooltip and menu are found in different ways, by a highlight and by a press
                    // of the right button, and both must name this category. Wrong pixels are
                    // collected, so that one message shows them all.
                    if (tooltip != bar->getHintInfo().title
                        || !menu.ends_with(" c" + std::to_string(category)))
                        faults += std::to_string(pixel) + ' ';
                }
            }
            EXPECT_EQ(faults, "") << c.count << " bars" << (c.isOnScale ? " over a scale" : "")
                                  << (isVertical ? "" : ", lying");
        }
    }
}

// The ticks of percentages say nothing of the decimals that figures need.
TEST(BarChart, writesSmallFiguresAlikeStackedAndStackedTo100)
{
    // 0.003 of 0.009 is 33.33 %. The figure must keep its three decimals whether the axis shows
    // values or percentages, also after switching back.
    BarPage page(table({value("a", {0.003}), value("b", {0.006})}), stack);
    const auto figure = [&page](bool is100Percent) {
        page.chart.getYAxisProperty()->setIs100PercentStacked(is100Percent);
        page.layout();
        const CqRect bar = page.view().getStackedBars().at(0)->getRect();
        page.view().highlight(at({bar.x + 3, bar.y + bar.height - 3}));
        return page.chart.getHintInfo().rowInfos.at(0).value;
    };
    for (const bool is100Percent : {false, true, false})
        EXPECT_EQ(figure(is100Percent), "0.003 (33.33%)");
}

TEST(BarChart, readsItselfBack)
{
    // The saved chart differs from the other one in stacking, bar width and labels, and in its
    // table. The settings have to come over, the table must not.
    BarPage saved(table({value("a", {3, 1}), value("b", {1, 1})}), [](OpenBarChart& chart) {
        stack(chart);
        chart.getBarChartProperty()->setBarWidth(7);
        chart.getBarChartProperty()->setShowDataLabels(false);
        chart.getBarChartProperty()->setShowDataLabelPercentages(false);
    });
    BarPage live(table({value("x", {1, 2, 3})}));
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.chart.loadJsonString(saved.chart.obtainJsonString(), &factory));
    live.layout();
    EXPECT_EQ(live.bars(), "1 2 3 ") << "data are the provider's";
    EXPECT_TRUE(live.chart.getYAxisProperty()->getIsStacked());
    EXPECT_EQ(live.chart.getBarChartProperty()->getBarWidth(), 7);
    EXPECT_FALSE(live.chart.getBarChartProperty()->getShowDataLabels());
    EXPECT_FALSE(live.chart.getBarChartProperty()->getShowDataLabelPercentages());
    // A new chart has nothing but its defaults. It reads the shorter text, so whatever that leaves
    // out has to agree with those defaults.
    CqBarChart fresh;
    fresh.loadJsonString(saved.chart.obtainJsonStringNoDefaults(), &factory);
    EXPECT_FALSE(fresh.getBarChartProperty()->getShowDataLabelPercentages());

    // Setting what labels contain by its name has to change the older switch for percentages too,
    // which was false until here.
    live.chart.updateValue("m_barLabelContains", std::string("PercentageOnly"));
    EXPECT_TRUE(live.chart.getBarChartProperty()->getShowDataLabelPercentages());
}

// Elsewhere all categories show, and the highest would be cut.
TEST(BarChart, fitsItsValuesToARestrictedRangeOnlyOnAScaleOfNumbers)
{
    // On the scale, the 90 lies before the minimum of 10 and is out of range, so the axis needs to
    // reach only 20. As categories, all three bars are there, and 90 leads to an axis up to 100.
    SampleAxisTable data = table({value("a", {90, 10, 20})});
    data = onScale(data);
    data.setting.m_minimum = 10;
    data.setting.m_restrictToRange = true;
    BarPage page(data);
    const auto highest = [&page](CqChartDataStyle style) {
        page.chart.getBarChartProperty()->setDataStyle(style);
        page.layout();
        return page.chart.obtainAxisCacheData(page.chart.getYAxisProperty())->m_axisMaxValue;
    };
    EXPECT_EQ(highest(CqChartDataStyle::Discrete), 100.0);
    EXPECT_EQ(highest(CqChartDataStyle::Continuous), 20.0);
    // Back to categories, the narrower range must not remain from the round before.
    EXPECT_EQ(highest(CqChartDataStyle::Discrete), 100.0);
    // Without a fixed range there is nothing to restrict to, so the 90 counts on the scale as well
    // and the axis goes up to 100 again.
    page.provider.m_table.setting.m_hasFixedRange = false;
    page.load();
    EXPECT_EQ(highest(CqChartDataStyle::Continuous), 100.0);
}
