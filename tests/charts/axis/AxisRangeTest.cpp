/*
 * Checks the range and the tick labels that an axis ends up with, given the data, the settings of
 * the host and the number format. The tests typically build a page over a small table, change
 * properties of the axis, lay the chart out and compare ends or labels with what a table of cases
 * expects. One such table, hostsRanges, is shared: a test applies it to a live chart, another
 * sends the same settings through saved texts and copies and expects the same ranges. Its
 * expectations rest on one fixed sequence of loads, which RangePage replays and then undoes.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartResetType.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/MarksChart.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBarSegment.h"

#include <gtest/gtest.h>

#include <cmath>
#include <optional>
#include <regex>
#include <sstream>

namespace
{

// One bar value with a single datum in each of two categories, so the extent of the data is just
// the two numbers given.
SampleAxisTable twoValues(double first, double second)
{
    SampleAxisTable table;
    table.categories = {"a", "b"};
    table.values = {{"v", CqAxisChartType::Bar, {{first}, {second}}, {}}};
    return table;
}

/// All tick labels of an axis.
std::string labelsOf(MarksChart& chart, CqAxis* axis)
{
    CqAxisTickLabelView* const view = chart.obtainAxisTickLabelViewByAxis(axis);
    const int count = chart.axisTickLabelViewObtainTickLabelCount(view);
    std::string labels;
    for (int i = 0; i < count; ++i) {
        std::string label;
        chart.axisTickLabelViewObtainTickLabel(view, chart.axisTickLabelViewObtainTick(view, i), label);
        // The separator has a space after its comma, while thousands separators have none, so
        // "200,000" still reads as one label.
        labels += (i > 0 ? ", " : "") + label;
    }
    return labels;
}

/// Bars that the host goes on loading.
class RangePage : public AxisChartPage<CqBarChart>
{
public:
    RangePage() : AxisChartPage(table({value("v", {60})})) {}

    CqAxisProperty& axis() { return *chart.getYAxisProperty(); }
    // Replaces the whole table and then loads it. The base class must be named, because this
    // overload hides its load().
    void load(double datum)
    {
        provider.m_table = table({value("v", {datum})});
        AxisChartPage::load();
    }
    /// "0..60 "
    std::string range()
    {
        // The record is read only after a layout, so that it reflects data and settings changed
        // since the last one.
        layout();
        const CqAxisChartAxisCacheData& record = *chart.obtainAxisCacheData(&axis());
        std::ostringstream text;
        // The space at the end lets ranges() string the results together; expected texts therefore
        // end with a space too.
        text << record.m_axisMinValue << ".." << record.m_axisMaxValue << ' ';
        return text.str();
    }
    /// With the present data, lower ones and higher ones.
    std::string ranges()
    {
        std::string text = range();
        // One datum below the initial 60 and one above it tell a fixed end from one that follows:
        // a minimum of 20 gives "20..60 20..30 20..900 ".
        for (const double datum : {30.0, 900.0}) {
            load(datum);
            text += range();
        }
        // Back to the first datum, so that a second call starts from the same data and must give
        // the same text.
        load(60);
        return text;
    }
};

// Walks the tree depth first, a node before its children, and writes the value of each stacked
// segment with a space after it.
void listValues(CqObject& node, std::ostream& values)
{
    if (const auto* const segment = dynamic_cast<CqStackedBarSegment*>(&node))
        values << segment->getValue() << ' ';
    for (CqObject* const child : node.getChildren())
        listValues(*child, values);
}

// An end without a value is not touched at all, which differs from passing 0: the setter is then
// never called.
void setEnds(RangePage& page, std::optional<double> min, std::optional<double> max)
{
    page.axis().setAutoAxisRange(false);
    if (min)
        page.axis().setCustomMinAxisValue(*min);
    if (max)
        page.axis().setCustomMaxAxisValue(*max);
}

/// What a host may do with the range of a live chart.
const struct
{
    // The order of the rows matters: a later test picks rows 0 and 6 by index, as the states that
    // a chart had before.
    const char* what;
    std::function<void(RangePage&)> set;
    // What ranges() gives with the data 60, 30 and 900. While the range is automatic, 900 is
    // rounded up to 1000; once the host has typed an end, the free one is the exact 900. An end
    // counts only while it leaves a range: a minimum of 100 waits until 900 is loaded, and 50 with
    // 10 gives way to the data. A maximum of 0 beside a minimum of 20 counts as not set.
    const char* ranges;
} hostsRanges[] = {
    {"nothing", [](auto&) {}, "0..60 0..30 0..1000 "},
    {"switches it off", [](auto& page) { setEnds(page, {}, {}); }, "0..60 0..60 0..60 "},
    {"types a minimum", [](auto& page) { setEnds(page, 20, {}); }, "20..60 20..30 20..900 "},
    {"types one that shows already", [](auto& page) { setEnds(page, 0, {}); }, "0..60 0..30 0..900 "},
    {"types one beyond the data", [](auto& page) { setEnds(page, 100, {}); }, "0..60 0..30 100..900 "},
    {"types a maximum", [](auto& page) { setEnds(page, {}, 50); }, "0..50 0..50 0..50 "},
    {"types both", [](auto& page) { setEnds(page, 10, 50); }, "10..50 10..50 10..50 "},
    {"types both, beyond the data", [](auto& page) { setEnds(page, 5000, 6000); },
     "5000..6000 5000..6000 5000..6000 "},
    {"types none that are a range", [](auto& page) { setEnds(page, 50, 10); }, "0..60 0..30 0..900 "},
    {"passes on two zeros", [](auto& page) { setEnds(page, 0, 0); }, "0..60 0..30 0..900 "},
    {"passes on one", [](auto& page) { setEnds(page, 20, 0); }, "20..60 20..30 20..900 "},
    {"writes a minimum by key path",
     [](auto& page) {
         // The same settings as in the row that types a minimum of 20, but without the setters, so
         // the ranges have to match that row.
         page.chart.updateValue("m_autoAxisRange_YAXIS", false);
         page.chart.updateValue("m_customMinAxisValue_YAXIS", 20.0);
     },
     "20..60 20..30 20..900 "},
};

/// An end that the host doesn't set follows the data.
void setRange(CqAxisProperty& property, std::optional<double> min, std::optional<double> max)
{
    // Does for a bare property what setEnds does for a page, in the same order: automatic off
    // first, then the ends given.
    property.setAutoAxisRange(false);
    if (min)
        property.setCustomMinAxisValue(*min);
    if (max)
        property.setCustomMaxAxisValue(*max);
}

} // namespace

TEST(AxisRange, endsAtNiceNumbersAndShowsAllOfThem)
{
    const struct
    {
        double first;
        double second;
        // Runs after the page is built and before the layout whose labels are compared.
        std::function<void(CqAxisProperty&)> set;
        // An automatic range is widened to whole steps: 3 and 87 with a step of 20 give 0 to 100.
        // Labels share the decimals that the step needs, as in 0.005 and 0.010. Data of zeros
        // alone still get an axis from 0 to 1, and missing data get no labels.
        const char* labels;
    } cases[] = {
        {3, 87, [](auto&) {}, "0, 20, 40, 60, 80, 100"},
        {-13, 42, [](auto&) {}, "-20, 0, 20, 40, 60"},
        {-0.1, 0.9, [](auto&) {}, "-0.20, 0, 0.20, 0.40, 0.60, 0.80, 1"},
        {9e14, 1e15, [](auto&) {},
         "0, 200,000,000,000,000, 400,000,000,000,000, 600,000,000,000,000, "
         "800,000,000,000,000, 1,000,000,000,000,000"},
        {0, 0.015, [](auto&) {}, "0.000, 0.005, 0.010, 0.015"},
        {0, 0, [](auto&) {}, "0, 1"},
        {NAN, NAN, [](auto&) {}, ""},
        {0, 0, [](auto& y) { y.setAutoAxisRange(false); }, "0, 1"},
        {0, 0,
         [](auto& y) {
             // Zeros alone have no extent, so the interval supplies the upper end: one step, from
             // 0 to 30.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(30);
         },
         "0, 30"},
        {3, 87, [](auto& y) { y.setAxisPossibleTickCount(1); }, "0, 100"},
        {3, 87, [](auto& y) { y.setAxisPossibleTickCount(2000000000); }, "0, 20, 40, 60, 80, 100"},
        {3, 87,
         [](auto& y) {
             // The end is rounded up to a whole number of the host's steps: 87 needs two of 50,
             // hence 100.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(50);
         },
         "0, 50, 100"},
        {-33, 42,
         [](auto& y) {
             // Both ends move outward to multiples of the interval: -33 to -60 and 42 to 60, with
             // 0 among the ticks.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(30);
         },
         "-60, -30, 0, 30, 60"},
        {0, 0.9,
         [](auto& y) {
             // Three steps of 0.3 reach 0.9 although neither number is exact in binary. A rounding
             // error must neither drop the last tick nor add one at 1.20.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(0.3);
         },
         "0, 0.30, 0.60, 0.90"},
        {3, 87,
         [](auto& y) {
             // An interval longer than the axis would leave no second tick, so the automatic step
             // of 20 is expected instead.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(200);
         },
         "0, 20, 40, 60, 80, 100"},
        {3, 87,
         [](auto& y) {
             // The host's maximum makes the axis 50 long, and an interval of 60 does not fit into
             // it; the labels go by an automatic 10.
             y.setAutoAxisRange(false);
             y.setCustomMaxAxisValue(50);
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(60);
         },
         "0, 10, 20, 30, 40, 50"},
        {3, 87,
         [](auto& y) {
             // Percentages have an interval property of their own. 150 is more than the whole
             // 100%, so it is passed over as well.
             y.setIsStacked(true);
             y.setIs100PercentStacked(true);
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickIntervalFor100PercentStacked(150);
         },
         "0%, 20%, 40%, 60%, 80%, 100%"},
        {3, 87,
         [](auto& y) {
             // This would ask for about 870 million ticks between 0 and 87; the automatic ones are
             // expected.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(1e-7);
         },
         "0, 20, 40, 60, 80, 100"},
        {3, 87,
         [](auto& y) {
             // Both ends are the host's and cut through the data, which reach from 3 to 87.
             y.setAutoAxisRange(false);
             y.setCustomMinAxisValue(10);
             y.setCustomMaxAxisValue(30);
         },
         "10, 15, 20, 25, 30"},
        {0.99, 1,
         [](auto& y) {
             // A range without 0 is counted from its lower end in steps of 0.01, which takes three
             // decimals because 0.985 has them.
             y.setAutoAxisRange(false);
             y.setCustomMinAxisValue(0.985);
             y.setCustomMaxAxisValue(1.025);
         },
         "0.985, 0.995, 1.005, 1.015, 1.025"},
        {0, 87,
         [](auto& y) {
             // 10 to 5 is no range, so the ends come from the data. With the automatic range off,
             // 87 is not rounded up to 100, and the last tick is 80.
             y.setAutoAxisRange(false);
             y.setCustomMinAxisValue(10);
             y.setCustomMaxAxisValue(5);
         },
         "0, 20, 40, 60, 80"},
        {3, 87,
         [](auto& y) {
             // The axis shows shares here, so the ends are 0% and 100% whatever the data are.
             y.setIsStacked(true);
             y.setIs100PercentStacked(true);
         },
         "0%, 20%, 40%, 60%, 80%, 100%"},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(c.first, c.second));
        c.set(*page.chart->getYAxisProperty());
        page.layout();
        EXPECT_EQ(labelsOf(*page.chart, page.chart->m_yAxis), c.labels);
    }
}

TEST(AxisRange, countsFromZeroWhereTheHostsRangeHasIt)
{
    // A step of the host is counted from the lower end, not from 0: -5, -3, -1 and so on.
    const auto everyTwo = [](auto& y) {
        y.setAutoAxisTicks(false);
        y.setCustomAxisTickInterval(2);
    };
    // 20 is more than the 10 between -5 and 5, so the ticks have to come out as if no interval
    // were set.
    const auto tooLong = [](auto& y) {
        y.setAutoAxisTicks(false);
        y.setCustomAxisTickInterval(20);
    };
    const struct
    {
        const char* what;
        std::optional<double> min;
        std::optional<double> max;
        // Where the range contains 0, automatic ticks are multiples of the step: -5 to 5 gives -4,
        // -2, 0, 2, 4, and the ends themselves have no tick. From 1 to 9 there is no 0, so
        // counting starts at 1. With a possible count of 1, just the two ends remain.
        const char* labels;
        // Rows that give no function leave the ticks automatic.
        std::function<void(CqAxisProperty&)> set = [](auto&) {};
    } cases[] = {
        {"both ends", -5, 5, "-4, -2, 0, 2, 4"},
        {"the lower one follows the data", {}, 1, "-3, -2, -1, 0, 1"},
        {"the upper one does", -50, {}, "-50, 0, 50"},
        {"0 is the upper one", -7, 0, "-6, -4, -2, 0"},
        {"the lower one", 0, 7, "0, 2, 4, 6"},
        {"a narrow range", -0.0005, 0.0007, "-0.0004, -0.0002, 0.0000, 0.0002, 0.0004, 0.0006"},
        {"without 0", 1, 9, "1, 3, 5, 7, 9"},
        {"a step of the host", -5, 5, "-5, -3, -1, 1, 3, 5", everyTwo},
        {"one beyond the range", -5, 5, "-4, -2, 0, 2, 4", tooLong},
        {"few", -4, 4, "-4, -2, 0, 2, 4", [](auto& y) { y.setAxisPossibleTickCount(3); }},
        {"only the ends", -3, 4, "-3, 4", [](auto& y) { y.setAxisPossibleTickCount(1); }},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(-3.15, 87));
        CqAxisProperty& property = *page.chart->getYAxisProperty();
        setRange(property, c.min, c.max);
        c.set(property);
        page.layout();
        EXPECT_EQ(labelsOf(*page.chart, page.chart->m_yAxis), c.labels) << c.what;
        // The ends are checked apart from the ticks: one that the host left open is exactly that
        // of the data, -3.15 or 87, with no rounding to a step.
        EXPECT_EQ(page.chart->m_yAxis->getMinValue(), c.min.value_or(-3.15)) << c.what;
        EXPECT_EQ(page.chart->m_yAxis->getMaxValue(), c.max.value_or(87)) << c.what;
    }

    SampleAxisTable ranges = onScale(table({value("v", {1, 2, 3})}));
    // These limits belong to the data's own scale and not to the axis property. Although 0 lies
    // between them, the first tick has to be at -15.
    ranges.setting.m_minimum = -15;
    ranges.setting.m_maximum = 15;
    AxisChartPage<CqBarChart> page(ranges, [](CqBarChart& chart) {
        chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
        chart.getXAxisProperty()->setAutoAxisRange(false);
    });
    EXPECT_EQ(page.chart.obtainAxisCacheData(page.chart.getXAxisProperty())->obtainEvenTick(0), -15)
        << "where the first bar begins";
}

TEST(AxisRange, isRoundInTheUnitThatShows)
{
    const struct
    {
        double most;
        // Steps are chosen after dividing: 400 seconds are 6.67 minutes, so the axis ends at 8
        // minutes, which is 480 seconds. Rounding the raw 400 first would give ticks at odd
        // fractions of a minute.
        double divider;
        const char* labels;
    } cases[] = {
        {400, 60, "0, 2, 4, 6, 8"},            // seconds in minutes
        {80000, 3600, "0, 10, 20, 30"},        // in hours
        {0.42, 0.01, "0, 10, 20, 30, 40, 50"}, // shares in percent
        {4200, 1000, "0, 1, 2, 3, 4, 5"},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(0, c.most));
        page.chart->getYAxisDataFormat()->setDivider(c.divider);
        page.layout();
        EXPECT_EQ(labelsOf(*page.chart, page.chart->m_yAxis), c.labels);
    }
}

TEST(AxisRange, mayBeAsSmallAsTheHostWantsIt)
{
    // At this size any fixed tolerance, say 1e-9, in the range or position arithmetic would make
    // all the values equal.
    constexpr double pico = 1e-12;
    MarksPage page(twoValues(pico, 4 * pico));
    CqAxis& axis = *page.chart->m_yAxis;
    page.chart->getYAxisDataFormat()->setDivider(pico);
    page.chart->getYAxisProperty()->setAutoAxisRange(false);
    page.chart->getYAxisProperty()->setCustomMaxAxisValue(4 * pico);
    page.layout();
    EXPECT_EQ(labelsOf(*page.chart, &axis), "0, 1, 2, 3, 4");
    const auto placeOf = [&axis](double value) { return axis.obtainDoubleValuePositionInAxis(value).y; };
    // Equal differences of value must be equal distances on the axis.
    EXPECT_NEAR(placeOf(pico) - placeOf(2 * pico), placeOf(2 * pico) - placeOf(3 * pico), 0.01);
    // The distance is also a real one, and positive: y shrinks as values grow.
    EXPECT_GT(placeOf(pico) - placeOf(2 * pico), 10.0);
}

// There is no room for others beside them.
TEST(AxisRange, fitsTheOneBarOfEachRange)
{
    const SampleAxisTable::Value whole = value("a", {10, 20}), other = value("b", {5, 500});
    SampleAxisTable::Value split = whole, otherSplit = other;
    // Split data, whose parts add up to one bar per category: 10 + 20 = 30 and 5 - 1 + 30 = 34.
    split.data = {{10, 20}, {5, -1, 30}};
    // Far larger than the first value. If it had a part in the scale, the axis would reach beyond
    // 900 instead of 40.
    otherSplit.data = {{400, 500}, {1, 1, 1}};
    const struct
    {
        std::vector<SampleAxisTable::Value> values;
        // The values of the segments in drawing order, then the ends of the scale. Only the first
        // value of the table shows up in either.
        const char* bars;
    } cases[] = {
        {{whole, other}, "10 20 of 0..20"},
        {{split}, "30 34 of 0..40"},
        {{split, otherSplit}, "30 34 of 0..40"},
    };
    for (const auto& c : cases) {
        SampleAxisTable data = onScale(table(c.values));
        // Data with several numbers per category need groups. The index lists have the lengths of
        // the data, two and three.
        if (c.values[0].data[0].size() > 1) {
            data.groups = {"x", "y", "z"};
            data.groupsOfCategories = {{0, 1}, {0, 1, 2}};
        }
        AxisChartPage<CqBarChart> page(data, [](CqBarChart& chart) {
            chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
        });
        const CqAxisChartAxisCacheData& scale =
            *page.chart.obtainAxisCacheData(page.chart.getYAxisProperty());
        std::ostringstream bars;
        listValues(page.chart, bars);
        bars << "of " << scale.m_axisMinValue << ".." << scale.m_axisMaxValue;
        EXPECT_EQ(bars.str(), c.bars);
    }
}

TEST(AxisRange, writesValuesAsTheTicksBesideThem)
{
    // The ticks go 0.000, 0.005, 0.010, 0.015, so a value on its own takes their three decimals.
    MarksPage page(twoValues(0, 0.015));
    EXPECT_EQ(page.chart->view->formatValue(0.005), "0.005");
    // Decimals set by the host win over those of the ticks, even though 0.005 then reads as 0.0.
    page.chart->getYAxisDataFormat()->setDecimals(1);
    page.layout();
    EXPECT_EQ(page.chart->view->formatValue(0.005), "0.0");
}

TEST(AxisRange, hasNoTicksThatReadTheSame)
{
    const struct
    {
        const char* what;
        double most;
        int decimals;
        // 0 and -5 are no usable dividers; the labels are expected as if the data were not
        // divided.
        double divider;
        std::function<void(CqAxisProperty&)> set;
        // The step may not be finer than the decimals can show: 200 in thousands with one decimal
        // goes by 0.1, and 3000 in millions with none by a whole 1.
        const char* labels;
    } cases[] = {
        {"things to count", 2, 0, 0.0, [](auto&) {}, "0, 1, 2"},
        {"less than one", 0.4, 0, -5.0, [](auto&) {}, "0, 1"},
        {"in thousands", 200, 1, 1000.0, [](auto&) {}, "0.0, 0.1, 0.2"},
        {"in millions", 3000, 0, 1e6, [](auto&) {}, "0, 1"},
        {"a narrow range of the host", 2, 0, 0.0,
         [](auto& y) {
             y.setAutoAxisRange(false);
             y.setCustomMinAxisValue(1);
             y.setCustomMaxAxisValue(1.5);
         },
         "1, 2"},
        {"an interval of the host", 2, 0, 0.0,
         [](auto& y) {
             // An interval of the host is kept even so: 0, 0.5, 1, 1.5 and 2 without decimals read
             // 0, 1, 1, 2, 2.
             y.setAutoAxisTicks(false);
             y.setCustomAxisTickInterval(0.5);
         },
         "0, 1, 1, 2, 2"},
        {"percentages", 2, 0, 1e6,
         [](auto& y) {
             // Percentages ignore both the divider of a million and the decimals.
             y.setIsStacked(true);
             y.setIs100PercentStacked(true);
         },
         "0%, 20%, 40%, 60%, 80%, 100%"},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(0, c.most));
        c.set(*page.chart->getYAxisProperty());
        page.chart->getYAxisDataFormat()->setDecimals(c.decimals);
        page.chart->getYAxisDataFormat()->setDivider(c.divider);
        page.layout();
        EXPECT_EQ(labelsOf(*page.chart, page.chart->m_yAxis), c.labels) << c.what;
    }
}

TEST(AxisRange, writesPercentagesInTheFormatOfItsAxis)
{
    MarksPage page(twoValues(3, 87));
    CqAxisProperty& property = *page.chart->getYAxisProperty();
    property.setIsStacked(true);
    property.setIs100PercentStacked(true);
    page.chart->getYAxisDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    page.layout();
    // Percentages get three significant digits: 0.0625 keeps four decimals, 99.96 becomes 100.
    // 31.25 is exact in binary and rounds up to 31.3, where rounding half to even would give 31.2.
    const std::pair<double, const char*> cases[] = {{37.5, "37,5%"}, {31.25, "31,3%"},
                                                    {99.96, "100%"}, {0.0625, "0,0625%"},
                                                    {0, "0%"},       {1e-4 / 3, "0,0000333%"}};
    for (const auto& [value, text] : cases) {
        std::string label;
        // The label is asked for directly with a value, so that numbers can be tested which are no
        // ticks of this axis.
        page.chart->axisTickLabelViewObtainTickLabel(
            page.chart->obtainAxisTickLabelViewByAxis(page.chart->m_yAxis), value, label);
        EXPECT_EQ(label, text);
    }
}

TEST(AxisRange, namesCategoriesByTheirType)
{
    // Each table below starts as a copy of an earlier one, so a change to one also reaches those
    // copied from it further down.
    SampleAxisTable texts = twoValues(1, 2);
    SampleAxisTable numbers = texts;
    numbers.type = CqChartDataType::Number;
    // The label takes the number at the start of the text and formats it, so the unit is gone; a
    // text without a number is shown as it is.
    numbers.categories = {"1234.5 pieces", "many"};
    numbers.numbers = {1234.5, 0};
    SampleAxisTable shares = numbers;
    // The numbers copied along are still 1234.5 and 0. Labels of 0.005 and 0.01 show that the
    // texts count here.
    shares.categories = {"0.005", "0.0100000001"};
    SampleAxisTable ranges = numbers;
    ranges.numbers = {10, 15};
    // A range runs from its number to that number plus the width: 10 to 15, then 15 to 20.
    ranges.rangeWidth = 5;
    ranges.setting.m_hasFixedRange = true;
    SampleAxisTable narrow = ranges;
    narrow.numbers = {0, 0.005};
    narrow.rangeWidth = 0.005;
    SampleAxisTable between = ranges;
    // The width of 0.01 alone would need two decimals; the starts at 0.005 need three.
    between.numbers = {0.005, 0.015};
    between.rangeWidth = 0.01;
    SampleAxisTable reversed = ranges;
    // Swaps the two ends within each label, while the categories stay in their order.
    reversed.setting.m_settingFlag3 = true;
    SampleAxisTable dates = numbers;
    dates.type = CqChartDataType::Date;
    dates.categories = {"2021-03-04", "(none)"};
    // The path of the second category, which has a text but no date.
    dates.nulls = {{1}};
    SampleAxisTable dateRanges = ranges;
    dateRanges.type = CqChartDataType::Date;
    // Days counted from the start of 1970: day 31 is 1 February, and 31 days on is 4 March.
    dateRanges.numbers = {0, 31};
    dateRanges.rangeWidth = 31;

    const struct
    {
        SampleAxisTable table;
        const char* labels;
    } cases[] = {
        {texts, "a, b"},
        {numbers, "1,234.50, many"},
        {shares, "0.005, 0.01"},
        {ranges, "10 - 15, 15 - 20"},
        {narrow, "0.000 - 0.005, 0.005 - 0.010"},
        {between, "0.005 - 0.015, 0.015 - 0.025"},
        {reversed, "15 - 10, 20 - 15"},
        {dates, "2021-03-04, (none)"},
        {dateRanges, "1970-01-01 - 1970-02-01, 1970-02-01 - 1970-03-04"},
    };
    for (const auto& c : cases) {
        MarksPage page(c.table);
        EXPECT_EQ(labelsOf(*page.chart, page.chart->m_xAxis), c.labels);
    }
}

TEST(AxisRange, keepsTheEndsThatTheHostHasSetBeforeTheFirstLoad)
{
    const struct
    {
        const char* what;
        std::optional<double> min;
        std::optional<double> max;
        // With the data -3 to 87. A minimum of 500 lies above all of them and is left out for now.
        double range[2];
        // The host's end is remembered meanwhile: with data up to 870 the minimum of 500 applies.
        double nextRange[2]; ///< with ten times the data
    } cases[] = {
        {"a minimum", 50, {}, {50, 87}, {50, 870}},
        {"a negative minimum", -100, {}, {-100, 87}, {-100, 870}},
        {"a maximum", {}, 100, {-3, 100}, {-30, 100}},
        {"both", 10, 20, {10, 20}, {10, 20}},
        {"a minimum, and the 0 that a saved text has for the other end", 50, 0, {50, 87}, {50, 870}},
        {"the same of a maximum", 0, -1, {-3, -1}, {-30, -1}},
        {"the 0 that a saved text has for both", 0, 0, {-3, 87}, {-30, 870}},
        {"a minimum beyond the data", 500, {}, {-3, 87}, {500, 870}},
        {"the same of a saved text", 500, 0, {-3, 87}, {500, 870}},
        {"nothing", {}, {}, {-3, 87}, {-30, 870}},
    };
    for (const auto& c : cases) {
        // The chart has no data yet when the ends are set, so nothing but the property can keep
        // them until the load.
        MarksPage page(SampleAxisTable{});
        CqAxisProperty& property = *page.chart->getYAxisProperty();
        setRange(property, c.min, c.max);
        for (const auto& [factor, range] : {std::pair{1.0, c.range}, {10.0, c.nextRange}}) {
            page.provider.m_table = twoValues(-3 * factor, 87 * factor);
            page.chart->load(page.provider);
            page.layout();
            EXPECT_EQ(page.chart->m_yAxis->getMinValue(), range[0]) << c.what;
            EXPECT_EQ(page.chart->m_yAxis->getMaxValue(), range[1]) << c.what;
        }
    }
}

// As a filter does.
TEST(AxisRange, returnsToTheHostsEndAfterDataBeyondIt)
{
    const struct
    {
        const char* what;
        // It mirrors data and ends alike, so one set of lengths serves both directions.
        double sign; ///< -1: the host has set the upper end
        double beyond;
        double length; ///< of the axis
    } cases[] = {
        {"one small value", 1, 40, 40},
        {"a large negative one", -1, 40, 40},
        {"only missing ones", 1, NAN, 0},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(1420 * c.sign, 800 * c.sign));
        CqAxisProperty& property = *page.chart->getYAxisProperty();
        property.setAutoAxisRange(false);
        c.sign > 0 ? property.setCustomMinAxisValue(500) : property.setCustomMaxAxisValue(-500);
        // The length of the axis after loading two values; with the end at 500 and data up to 1420
        // it is 920.
        const auto lengthWith = [&](double first, double second) {
            page.provider.m_table = twoValues(first * c.sign, second * c.sign);
            page.chart->load(page.provider);
            page.layout();
            return page.chart->m_yAxis->getMaxValue() - page.chart->m_yAxis->getMinValue();
        };
        EXPECT_EQ(lengthWith(1420, 800), 920) << c.what;
        // With 40 alone the end of 500 is out of play and the axis runs from 0 to 40; with missing
        // data it has no length.
        EXPECT_EQ(lengthWith(c.beyond, c.beyond), c.length) << c.what;
        // The property keeps the host's 500 and, at the other end, the 1420 of the earlier data,
        // not the ends shown just now.
        EXPECT_EQ(property.getCustomMinAxisValue(), c.sign > 0 ? 500 : -1420) << c.what;
        EXPECT_EQ(property.getCustomMaxAxisValue(), c.sign > 0 ? 1420 : -500) << c.what;
        // The host's end is back in force: 1500 - 500.
        EXPECT_EQ(lengthWith(1500, 800), 1000) << c.what;
    }
}

TEST(AxisRange, keepsTheRangeOfTheDataForWhoeverSwitchesItOff)
{
    // Two sources for texts and settings; only the second has an end of the host, 7.
    MarksPage other(twoValues(1, 2)), typed(twoValues(1, 2));
    typed.chart->getYAxisProperty()->setCustomMaxAxisValue(7);
    const auto read = [](MarksChart& chart, const MarksPage& from) {
        CqJsonObjectFactory factory;
        chart.loadJsonString(from.chart->obtainJsonString(), &factory);
    };
    const auto readSettings = [](MarksChart& chart, const MarksPage& from) {
        chart.loadJsonStringProperties(from.chart->obtainJsonStringProperties(), nullptr);
    };
    const struct
    {
        const char* what;
        std::function<void(MarksChart&)> change;
        // The upper end once the data have grown to 8700 and the automatic range is off. An end
        // that nobody typed is that of the latest data.
        double max;
    } cases[] = {
        {"automatic", [](auto&) {}, 8700},
        {"set by the host", [](auto& chart) { chart.getYAxisProperty()->setCustomMaxAxisValue(87); }, 87},
        {"set by key path", [](auto& chart) { chart.updateValue("m_customMaxAxisValue_YAXIS", 50.0); }, 50},
        {"of a text", [&](auto& chart) { read(chart, other); }, 8700},
        {"of a text with settings alone", [&](auto& chart) { readSettings(chart, other); }, 8700},
        {"set by the host of a text", [&](auto& chart) { read(chart, typed); }, 7},
        {"the same with settings alone", [&](auto& chart) { readSettings(chart, typed); }, 7},
        {"set, and undone with something else",
         [&](auto& chart) {
             // 87 is also the maximum of the data, yet the host has typed it, so it must outlast
             // both the undoing and the next load.
             chart.getYAxisProperty()->setCustomMaxAxisValue(87);
             const std::string text = chart.obtainJsonString();
             chart.getYAxisProperty()->setShowTitle(false);
             CqJsonObjectFactory factory;
             chart.loadJsonString(text, &factory);
         },
         87},
        {"of another chart",
         [&](auto& chart) {
             // Resetting the axis from one with a typed 7 does not bring the 7 along.
             chart.getYAxisProperty()->customResetProperties(CqChartResetType::All,
                                                             typed.chart->getYAxisProperty());
         },
         8700},
        {"switched off before", [](auto& chart) { chart.getYAxisProperty()->setAutoAxisRange(false); }, 87},
    };
    for (const auto& c : cases) {
        MarksPage page(twoValues(3, 87));
        c.change(*page.chart);
        page.provider.m_table = twoValues(300, 8700);
        page.chart->load(page.provider);
        // The switch comes after the second load. In the last row it came before as well, which
        // froze the end at 87.
        page.chart->getYAxisProperty()->setAutoAxisRange(false);
        page.layout();
        // Bars start at 0, so the lower end is 0 although the smallest datum is 300.
        EXPECT_EQ(page.chart->getYAxisProperty()->getCustomMinAxisValue(), 0.0) << c.what;
        EXPECT_EQ(page.chart->m_yAxis->getMaxValue(), c.max) << c.what;
    }
}

TEST(AxisRange, followsTheDataOnlyWithTheEndsThatAreNotTheHosts)
{
    for (const auto& host : hostsRanges) {
        RangePage page;
        host.set(page);
        EXPECT_EQ(page.ranges(), host.ranges) << host.what;
        // The second round shows that following the data has not turned a free end into one of the
        // host's.
        EXPECT_EQ(page.ranges(), host.ranges) << host.what << ", loaded again";
    }
}

// A dialog passes on both ends whenever the user has typed one of them.
TEST(AxisRange, keepsATypedEndUntilTheOtherOneIsTyped)
{
    RangePage page;
    // The other end is passed on as read, below 100. The two make no range, so the axis keeps
    // following the data.
    setEnds(page, 100, page.axis().getCustomMaxAxisValue());
    EXPECT_EQ(page.range(), "0..60 ");
    page.load(60);
    // The getter still has the typed 100 here, although the axis shows 0; together with 200 it
    // makes a range.
    setEnds(page, page.axis().getCustomMinAxisValue(), 200);
    EXPECT_EQ(page.range(), "100..200 ");
}

TEST(AxisRange, knowsWhoseItsEndsAreWhicheverWayTheyCame)
{
    const struct
    {
        const char* what;
        // Brings the settings of one chart into another that may have settings of its own.
        std::function<void(RangePage& from, RangePage& to)> pass;
    } ways[] = {
        {"a text",
         [](auto& from, auto& to) {
             CqJsonObjectFactory factory;
             to.chart.loadJsonString(from.chart.obtainJsonString(), &factory);
         }},
        {"a text with settings alone",
         [](auto& from, auto& to) {
             to.chart.loadJsonStringProperties(from.chart.obtainJsonStringProperties(), nullptr);
         }},
        {"another chart",
         [](auto& from, auto& to) { to.chart.customResetProperties(CqChartResetType::All, &from.chart); }},
        {"a text of the axis",
         [](auto& from, auto& to) { to.axis().loadJsonString(from.axis().obtainJsonString(), nullptr); }},
        {"a copy of the axis",
         [](auto& from, auto& to) {
             to.axis() = CqAxisProperty(from.axis());
             // A plain assignment to the property does not reach the chart, so a load makes it
             // look at the ends again.
             to.load(60); // nobody has told the chart
         }},
    };
    // Such a text leaves out what has its default value, so it is read only into new objects,
    // where the defaults still hold.
    const auto passToNew = [](CqJsonObject& from, CqJsonObject& to) {
        CqJsonObjectFactory factory;
        to.loadJsonString(from.obtainJsonStringNoDefaults(), &factory);
    };
    for (const auto& host : hostsRanges) {
        RangePage from;
        host.set(from);
        from.layout();
        for (const auto& way : ways) {
            // The target is either untouched or has both ends typed, 10 and 50. Nothing of these
            // may survive, so the expected ranges do not depend on the former state.
            for (const auto& former : {hostsRanges[0], hostsRanges[6]}) {
                RangePage to;
                former.set(to);
                to.layout();
                way.pass(from, to);
                EXPECT_EQ(to.ranges(), host.ranges)
                    << host.what << " by " << way.what << " after " << former.what;
            }
        }
        RangePage ofChart, ofAxis;
        passToNew(from.chart, ofChart.chart);
        passToNew(from.axis(), ofAxis.axis());
        EXPECT_EQ(ofChart.ranges(), host.ranges) << host.what << " by a text without defaults";
        EXPECT_EQ(ofAxis.ranges(), host.ranges) << host.what << " by one of the axis";
    }
}

TEST(AxisRange, takesBothEndsOfAnOldTextForTheHosts)
{
    RangePage saved;
    setEnds(saved, 20, {});
    saved.layout();
    // Renames the key that tells whose the ends are, which gives a text that lacks this
    // information.
    const std::string older = std::regex_replace(saved.chart.obtainJsonString(),
                                                 std::regex(R"("m_hostAxisEnds_YAXIS":)"), R"("unknown":)");
    // Makes sure that the key was found; otherwise the rest would test an ordinary text.
    EXPECT_NE(older, saved.chart.obtainJsonString());
    RangePage read;
    CqJsonObjectFactory factory;
    read.chart.loadJsonString(older, &factory);
    // Without the key the 60 counts as typed too and no longer follows the data; with it the
    // ranges would be "20..60 20..30 20..900 ".
    EXPECT_EQ(read.ranges(), "20..60 20..60 20..60 ");
}
