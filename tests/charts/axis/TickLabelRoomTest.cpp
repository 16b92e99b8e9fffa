/*
 * Lays out bar, line, waterfall and tornado charts of given sizes and checks which tick labels
 * show, how they are turned and how much room they leave to the data, titles and legend. Helpers
 * walk the tree of nodes from the chart down: collect() finds the label views in tree order,
 * labelsOf() puts their texts into one string, and placesOf() writes down the whole layout so that
 * two can be compared. The tests mostly set size and properties in a callback of the page and then
 * read the finished layout. FailingBars breaks off at a chosen question to the provider.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxisChartBaseLayer.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "foundation/CqGeometry.h"
#include "widgets/CqLegend.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>

namespace
{

constexpr auto bar = CqAxisChartType::Bar;
constexpr auto line = CqAxisChartType::Line;

void collect(CqObject& node, std::vector<CqAxisTickLabelView*>& views)
{
    // Parents come before their children, and siblings in their order. labelsOf() and the tests
    // that index into views depend on this.
    if (auto* const view = dynamic_cast<CqAxisTickLabelView*>(&node))
        views.push_back(view);
    for (CqObject* const child : node.getChildren())
        collect(*child, views);
}

/// What the labels of one axis after the other read, or "-" where they have no room at all.
std::string labelsOf(CqChart& chart)
{
    std::vector<CqAxisTickLabelView*> views;
    collect(chart, views);
    std::string text;
    for (CqAxisTickLabelView* const view : views) {
        // Axes are parted by "; " and the labels of one axis by a space, so a test that counts
        // spaces needs names without any.
        text += text.empty() ? "" : "; ";
        if (!view->getVisible()) {
            text += "-";
            continue;
        }
        std::string texts;
        for (CqObject* const label : view->getChildren())
            if (label->getVisible())
                texts += (texts.empty() ? "" : " ") + static_cast<CqChartLabel*>(label)->getText();
        text += texts;
    }
    return text;
}

SampleAxisTable sales(const std::vector<std::string>& names)
{
    // Three amounts, so names needs three entries. The largest, 5,000,000, is where the expected
    // value scales end.
    SampleAxisTable data = table({value("Sales", {5e6, 3e6, 1e6})});
    data.categories = names;
    return data;
}

const std::vector<std::string> regions{"Nord", "Ost", "Süd"};

/// How far the labels of the level axis are turned, in degrees.
double slopeOf(CqChart& chart)
{
    std::vector<CqAxisTickLabelView*> views;
    collect(chart, views);
    // Position Top marks the labels that lie below the plot. There must be such a view with a
    // visible label, as the first visible one speaks for the whole axis.
    const auto level = std::ranges::find(views, CqPosition::Top, &CqAxisTickLabelView::getPosition);
    const auto& labels = (*level)->getChildren();
    const auto shown = std::ranges::find_if(labels, &CqObject::getVisible);
    return static_cast<CqChartLabel*>(*shown)->getTextProperty().font.degree;
}

/// A chart whose data come from a database that may not answer.
struct FailingBars : CqBarChart
{
    CqChartDataProvider* beginUseDataProvider() override
    {
        // With 3 the third question throws. The counter goes on below zero after that, so a
        // setting causes one failure, and 0 from the start means none.
        if (--questionsLeft == 0)
            throw std::runtime_error("no connection");
        return CqBarChart::beginUseDataProvider();
    }
    int questionsLeft = 0;
};

struct ScrolledLines : CqLineChart
{
    using CqLineChart::obtainScrollViews;
};

/// Of those below a chart, in its coordinates.
int endOfLabels(CqChart& chart)
{
    std::vector<CqAxisTickLabelView*> views;
    collect(chart, views);
    const auto below = std::ranges::find(views, CqPosition::Top, &CqAxisTickLabelView::getPosition);
    // Stays 0 where no label shows. The rectangles are translated below, because those of labels
    // are relative to their view.
    int end = 0;
    for (CqObject* const label : (*below)->getChildren())
        if (label->getVisible())
            end = std::max(end, cqMaxX(chart.translateRect(label->getRect(), *below, &chart)));
    return end;
}

/// Every node that shows, where it is, how opaque, and what it reads.
std::string placesOf(CqObject& node)
{
    if (!node.getVisible())
        return {};
    // One line for each node, such as "10 20 50 14 255 Nord", so that two layouts can be compared
    // as texts. What a label reads ends its line, which lets a test look for " Title\n".
    const CqRect rect = node.getRect();
    std::string text = std::to_string(rect.x) + " " + std::to_string(rect.y) + " "
        + std::to_string(rect.width) + " " + std::to_string(rect.height) + " "
        + std::to_string(node.getColor().A);
    if (auto* const label = dynamic_cast<CqChartLabel*>(&node))
        text += " " + label->getText();
    text += "\n";
    for (CqObject* const child : node.getChildren())
        text += placesOf(*child);
    return text;
}

} // namespace

TEST(TickLabelRoom, isFollowedByThatOfAScrollBarOnlyWhereOneMayCome)
{
    using enum CqChartDataDensity;
    AxisChartPage<CqBarChart> page(table({value("Sales", {3, 2, 1})}));
    const struct
    {
        const char* what;
        bool isYAxisVertical;
        CqChartDataDensity density;
        int room;
    } changes[] = {
        {"more bars would scroll sideways", true, Medium, 14},
        {"all data show at once", true, Compact, 0},
        {"no longer", true, Loose, 14},
        {"more bars would scroll upward", false, Loose, 0},
    };
    // One page goes through the changes in turn, so a case also shows that the room of the one
    // before is taken back or given again: 14, 0, 14, 0.
    for (const auto& c : changes) {
        page.chart.setIsYAxisVertical(c.isYAxisVertical);
        page.chart.getBarChartProperty()->setDataDensity(c.density);
        page.layout();
        std::vector<CqAxisTickLabelView*> views;
        collect(page.chart, views);
        const auto below = std::ranges::find(views, CqPosition::Top, &CqAxisTickLabelView::getPosition);
        EXPECT_EQ((*below)->getParent()->getRect().height - cqMaxY((*below)->getRect()), c.room) << c.what;
    }
}

TEST(TickLabelRoom, showsFiguresWholeOrNotAtAll)
{
    SampleAxisTable numbers = sales({"1000000", "200", "30000000"});
    // As numbers these names must not be cut: "1000000" without its last digits would read as
    // another amount.
    numbers.type = CqChartDataType::Number;
    const struct
    {
        const char* what;
        CqSize size;
        SampleAxisTable data;
        std::function<void(CqBarChart&)> set;
        // A "-" stands for an axis without labels. That is right for the unit "million": with the
        // unit cut off, 5 million would read as 5. Words behind a full number, such as " Euro in
        // cash", do not prevent the labels.
        const char* labels; ///< of the upright axis, then of the level one
    } cases[] = {
        {"room for all",
         {400, 300},
         sales(regions),
         [](auto&) {},
         "0 1,000,000 2,000,000 3,000,000 4,000,000 5,000,000; Nord Ost Süd"},
        {"room for the digits",
         {230, 300},
         sales(regions),
         [](auto& chart) { chart.getYAxisDataFormat()->setSuffix(" Euro in cash"); },
         "0 Euro in cash 1,000,000 Euro in cash 2,000,000 Euro in cash 3,000,000 Euro in cash 4,000,000 Euro "
         "in cash "
         "5,000,000 Euro in cash; Nord Ost Süd"},
        {"a unit that is a part of the number",
         {130, 300},
         sales(regions),
         [](auto& chart) {
             chart.getYAxisDataFormat()->setDivider(1e6);
             chart.getYAxisDataFormat()->setSuffix(" million");
         },
         "-; Nord Ost Süd"},
        {"numbers as names",
         {160, 140},
         numbers,
         [](auto& chart) { chart.setIsYAxisVertical(false); },
         "200; 0 4,000,000"},
        {"names of which some would be only dots",
         {170, 84},
         sales({"Innere Medizin", "Geriatrie", "Palliativstation"}),
         [](auto& chart) { chart.getYAxisDataFormat()->setDivider(1e6); },
         "0 2 4; Innere Medizin"},
    };
    for (const auto& c : cases) {
        AxisChartPage<CqBarChart> page(c.data, [&c](CqBarChart& chart) {
            chart.setRect({0, 0, c.size.width, c.size.height});
            c.set(chart);
        });
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.what;
    }
}

TEST(TickLabelRoom, namesEachBarOfARankingUntilLettersTouch)
{
    const struct
    {
        const char* what;
        // The names must not contain spaces, as these are counted below.
        std::vector<std::string> names; ///< each other one of ten
        int height;
        // The height decides: at 148 "Egypt" and "Holland" have room one below the other for all
        // ten bars, while at 132 every second name goes. Taller letters are too close already at
        // 148, and "충청북도" gets its ten names at 160.
        int count; ///< of names that show
    } cases[] = {
        {"letters that hang down over high ones", {"Egypt", "Holland"}, 148, 10},
        {"lines that are too close", {"Egypt", "Holland"}, 132, 5},
        {"capitals with marks", {"ÜBERLINGEN", "KÖLN"}, 148, 5},
        {"letters as high as the font", {"충청북도", "東京都"}, 148, 5},
        {"room for those", {"충청북도", "東京都"}, 160, 10},
    };
    for (const auto& c : cases) {
        SampleAxisTable data = table({value("Sales", std::vector<double>(10, 1.0))});
        for (std::size_t i = 0; i < data.categories.size(); ++i)
            data.categories[i] = c.names[i % 2];
        AxisChartPage<CqBarChart> page(data, [&c](CqBarChart& chart) {
            chart.setRect({0, 0, 300, c.height});
            chart.setIsYAxisVertical(false);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        const std::string labels = labelsOf(page.chart);
        // Takes the names' axis up to the ";" and counts the gaps: nine spaces are ten names.
        EXPECT_EQ(std::ranges::count(labels.substr(0, labels.find(';')), ' ') + 1, c.count) << c.what;
    }
}

// It stands a little above the view.
TEST(TickLabelRoom, namesTheFirstOfManyThinBars)
{
    for (const int barWidth : {14, 16}) {
        AxisChartPage<CqBarChart> page(table({value("Sales", std::vector<double>(50, 1.0))}),
                                       [barWidth](CqBarChart& chart) {
                                           chart.setRect({0, 0, 300, 200});
                                           chart.setIsYAxisVertical(false);
                                           chart.getBarChartProperty()->setBarWidth(barWidth);
                                       });
        // 50 bars of at least 14 pixels need 700 in a chart that is 200 high, so just the first
        // ones are in view.
        EXPECT_EQ(labelsOf(page.chart).substr(0, 8), "c0 c1 c2") << barWidth;
    }
}

// The chart's edge moves the first one towards it.
TEST(TickLabelRoom, isRatherThatOfTheFirstNameThanOfTheSecond)
{
    for (std::size_t count = 15; count < 100; ++count) {
        AxisChartPage<CqBarChart> page(
            table({value("Sales", std::vector<double>(count, 1.0))}), [](CqBarChart& chart) {
                chart.setRect({0, 0, 300, 200});
                chart.setIsYAxisVertical(false);
                chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            });
        std::vector<CqAxisTickLabelView*> views;
        collect(page.chart, views);
        // Far enough above the view for the first label to pass the check of the distance.
        int former = -100;
        for (CqObject* const label : views.front()->getChildren()) {
            if (!label->getVisible())
                continue;
            // The middles of neighbouring names have to be at least 10 pixels apart, so the first
            // name may not be kept at the cost of one that overlaps it.
            EXPECT_GE(cqMidY(label->getRect()) - former, 10) << count;
            former = cqMidY(label->getRect());
        }
        EXPECT_EQ(labelsOf(page.chart).substr(0, 3), "c0 ") << count;
    }
}

// The year stands behind the steps that it consists of.
TEST(TickLabelRoom, isThatOfYearsRatherThanOfTheirSteps)
{
    using enum CqChartValueOperation;
    const struct
    {
        int years;
        int groups;
        CqChartValueOperation operation;
        bool isReversed;
        bool isLying;
        // A year comes with its groups as steps and with a bar that bears its own name. Where not
        // all have room, the years stay: the upright charts name none of the steps, and of nine
        // years every second one. The lying charts have room for the middle step, "B", as well;
        // with ChangeFromPrevious no step is named before the first year.
        const char* names;
    } cases[] = {
        {4, 2, Value, false, false, "2001 2002 2003 2004"},
        {4, 2, Value, true, false, "2004 2003 2002 2001"},
        {4, 2, ChangeFromPrevious, false, false, "2001 2002 2003 2004"},
        {4, 5, Value, false, false, "2001 2002 2003 2004"},
        {9, 2, Value, false, false, "2001 2003 2005 2007 2009"},
        {4, 3, Value, false, true, "B 2001 B 2002 B 2003 B 2004"},
        {5, 3, ChangeFromPrevious, false, true, "2001 B 2002 B 2003 B 2004 B 2005"},
    };
    for (const auto& c : cases) {
        SampleAxisTable data = table({value("Sales", std::vector<double>(c.years, 0.0))});
        std::vector<std::size_t> groups(c.groups);
        std::iota(groups.begin(), groups.end(), 0);
        // Group 0 is "A", group 1 "B" and so on; the constructor with a count makes a text of one
        // letter.
        for (const std::size_t group : groups)
            data.groups.emplace_back(1, static_cast<char>('A' + group));
        for (int year = 0; year < c.years; ++year) {
            data.categories[year] = std::to_string(2001 + year);
            data.values[0].data[year].assign(c.groups, 1.0);
            data.groupsOfCategories.push_back(groups);
        }
        data.type = CqChartDataType::Date;
        // This flag turns the order round: the case that sets it expects 2004 first.
        data.setting.m_settingFlag3 = c.isReversed;
        // Comes last, when years, groups and figures are complete, as the steps are made from
        // them.
        data.makeSteps(c.operation);
        AxisChartPage<CqWaterfallChart> page(data, [&c](CqWaterfallChart& chart) {
            chart.setRect({0, 0, 160, 200});
            chart.setIsYAxisVertical(!c.isLying);
            chart.getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        const std::string labels = labelsOf(page.chart);
        const std::size_t end = labels.find("; ");
        // The upright axis is the first part of the text and bears the names where the bars lie;
        // else they are in the part behind "; ".
        EXPECT_EQ(c.isLying ? labels.substr(0, end) : labels.substr(end + 2), c.names)
            << c.years << " years, " << c.groups << " groups";
    }
}

TEST(TickLabelRoom, isOnlyThatOfNamesThatShow)
{
    for (const bool isLying : {false, true}) {
        // The chart is made twice, with a short and with a long name for the first group. As that
        // name is not to show either time, the labels have to take up the same width or height;
        // otherwise a name that nobody sees would take room from the data.
        std::vector<int> lengths;
        for (const char* const hidden : {"A", "Administration and pensions"}) {
            SampleAxisTable data = table({value("Sales", {0, 0, 0, 0})});
            data.categories = {"Year 2001", "Year 2002", "Year 2003", "Year 2004"};
            data.groups = {hidden, "B", "C"};
            data.groupsOfCategories.assign(4, {0, 1, 2});
            data.values[0].data.assign(4, {1, 1, 1});
            data.makeSteps(CqChartValueOperation::Value);
            AxisChartPage<CqWaterfallChart> page(data, [isLying](CqWaterfallChart& chart) {
                chart.setRect({0, 0, 200, 200});
                chart.setIsYAxisVertical(!isLying);
                chart.getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            });
            std::vector<CqAxisTickLabelView*> views;
            collect(page.chart, views);
            // The first view is that of the upright axis, whose labels cost width, the second that
            // of the level one, where they cost height.
            const CqRect size = views[isLying ? 0 : 1]->getRect();
            lengths.push_back(isLying ? size.width : size.height);
        }
        EXPECT_EQ(lengths[0], lengths[1]) << (isLying ? "lying" : "upright");
    }
}

TEST(TickLabelRoom, isGivenToTheDataWhereAValueAxisHasNothingToSay)
{
    const struct
    {
        const char* what;
        int width;
        std::vector<SampleAxisTable::Value> values;
        // An axis without data shows "-", and lines that are alone are read at the left. Where the
        // figures up to 2,000,000 have no room in a width of 110, both value axes lose their
        // labels, also the one with short figures. NAN makes gaps, which leave both without a
        // scale.
        const char* labels; ///< of the categories, at the left and at the right
    } cases[] = {
        {"two axes", 400, {value("a", {2, 1}), value("b", {20, 10}, line)}, "c0 c1; 0 1 2; 0 5 10 15 20"},
        {"only bars", 400, {value("a", {2, 1})}, "c0 c1; 0 1 2; -"},
        {"only lines", 400, {value("b", {20, 10}, line)}, "c0 c1; 0 5 10 15 20; -"},
        {"long figures beside short ones",
         180,
         {value("a", {2, 1}), value("b", {2e6, 1e6}, line)},
         "c0 c1; 0 1 2; 0 500,000 1,000,000 1,500,000 2,000,000"},
        {"too long for both", 110, {value("a", {2, 1}), value("b", {2e6, 1e6}, line)}, "c0 c1; -; -"},
        {"nothing but gaps", 400, {value("a", {NAN, NAN})}, "c0 c1; -; -"},
    };
    for (const auto& c : cases) {
        AxisChartPage<CqLineBarChart> page(table(c.values), [&c](CqLineBarChart& chart) {
            chart.setRect({0, 0, c.width, 300});
            chart.setShowChartLegend(false);
            chart.getYAxisDataFormat()->setDecimals(0);
        });
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.what;
    }
}

// With a scale at one side only, all data are read on that. A title without figures tells less than the legend.
TEST(TickLabelRoom, isThatOfBothValueAxesOrOfNeither)
{
    const struct
    {
        const char* what;
        int width;
        double sales;
        int legendWidth;
        bool hasTitles;
        // Room is given up in steps: at 560 all is there, at 380 the legend shrinks from 200 to
        // 99, and at 314 the titles go and the legend gets 119. Figures as long as those of 2e12
        // do not fit there even so; then both scales go, and the legend is back at 200.
        const char* labels;
    } cases[] = {
        {"room for all", 560, 2e6, 200, true,
         "c0 c1; 0 500,000 1,000,000 1,500,000 2,000,000; 0 10 20 30 40"},
        {"a shorter legend", 380, 2e6, 99, true,
         "c0 c1; 0 500,000 1,000,000 1,500,000 2,000,000; 0 10 20 30 40"},
        {"no titles", 314, 2e6, 119, false, "c0 c1; 0 500,000 1,000,000 1,500,000 2,000,000; 0 10 20 30 40"},
        {"figures too long", 314, 2e12, 200, false, "c0 c1; -; -"},
    };
    for (const auto& c : cases) {
        AxisChartPage<CqLineBarChart> page(
            table({value("Sales of all shops and subsidiaries", {c.sales, 1.0}),
                   value("Margin", {40, 20}, line)}),
            [&c](CqLineBarChart& chart) {
                chart.setRect({0, 0, c.width, 260});
                chart.setChartLegendPosition(CqPosition::Right);
                for (CqAxisProperty* const axis :
                     {chart.getYAxisProperty(), chart.getSecondaryYAxisProperty()}) {
                    axis->setShowTitle(true);
                    axis->setTitleValue("Title");
                }
            });
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.what;
        // placesOf() ends the line of a label with its text, so this finds a visible label that
        // ends with the word "Title".
        EXPECT_EQ(placesOf(page.chart).find(" Title\n") != std::string::npos, c.hasTitles) << c.what;
        EXPECT_EQ(page.chart.getChartLegend()->getRect().width, c.legendWidth) << c.what;
    }
}

// A 0 says nothing about the bars.
TEST(TickLabelRoom, showsMoreThanTheZeroOfShortAxes)
{
    const SampleAxisTable data = table({value("a", {9e6, 3e6, 1e6}), value("b", {4e6, 3e6, 1e6})});
    const struct
    {
        CqSize size;
        // Both sides have one scale, although the second value reaches just 4e6. In the smallest
        // chart a single label is left on each side, and it is the 10,000,000 that stays while the
        // 0 goes.
        const char* labels; ///< of the names, then of both sides
    } cases[] = {
        {{240, 160}, "c0 c1 c2; 0 10,000,000; 0 10,000,000"},
        {{180, 160}, "c0 c1 c2; 0 8,000,000; 0 8,000,000"},
        {{180, 110}, "c0 c1 c2; 10,000,000; 10,000,000"},
    };
    for (const auto& c : cases) {
        AxisChartPage<CqTornadoChart> page(data, [&c](CqTornadoChart& chart) {
            chart.setRect({0, 0, c.size.width, c.size.height});
            chart.setShowChartLegend(false);
        });
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.size.height;
    }
}

// The first end tells where a range begins.
TEST(TickLabelRoom, isThatOfTheFirstEndOfARange)
{
    SampleAxisTable ranges = table({value("Orders", std::vector<double>(8, 1.0))});
    ranges = onScale(ranges);
    // The first range goes from 1,000,000 to 2,000,000, the eighth from 8,000,000 to 9,000,000.
    ranges.rangeWidth = 1e6;
    for (std::size_t i = 0; i < ranges.numbers.size(); ++i)
        ranges.numbers[i] = 1e6 * static_cast<double>(i + 1);
    for (const bool isLying : {true, false}) {
        AxisChartPage<CqBarChart> page(ranges, [isLying](CqBarChart& chart) {
            chart.setRect({0, 0, 240, 260});
            chart.setIsYAxisVertical(!isLying);
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        const std::string labels = labelsOf(page.chart);
        // The search stops behind the dash: the second end may be cut, the first must be whole.
        for (int i = 1; i <= 8; ++i)
            EXPECT_NE(labels.find(std::to_string(i) + ",000,000 - "), std::string::npos) << labels;
    }
}

TEST(TickLabelRoom, endsBeforeTheEntriesOfALegendWhereItScrolls)
{
    // With two entries a label may reach beyond the left edge of the legend; with eight, which the
    // legend has to scroll, the labels have to end before it.
    for (const int entryCount : {2, 8}) {
        std::vector<SampleAxisTable::Value> values;
        for (int i = 0; i < entryCount; ++i)
            values.push_back(value("Branch " + std::to_string(i), std::vector<double>(100, 1.0 + i), line));
        SampleAxisTable data = table(values);
        for (std::size_t i = 0; i < data.categories.size(); ++i)
            data.categories[i] = "2021-01-01 12:" + std::to_string(10 + i % 50);
        data.type = CqChartDataType::DateTime;
        AxisChartPage<ScrolledLines> page(data, [](ScrolledLines& chart) {
            chart.setRect({0, 0, 480, 240});
            chart.setChartLegendPosition(CqPosition::Right);
        });
        const int legend = page.chart.getChartLegend()->getRect().x;
        int farthest = 0;
        for (int offset = 0; offset < 300; offset += 10) {
            page.chart.obtainScrollViews().at(0)->setContentOffsetX(offset);
            page.layout();
            // How far a label sticks out depends on the offset, so the maximum over the sweep
            // counts.
            farthest = std::max(farthest, endOfLabels(page.chart));
        }
        EXPECT_EQ(farthest > legend, entryCount == 2) << entryCount;
    }
}

// Its sides may be laid out twice, and the legend gave way each time.
TEST(TickLabelRoom, isTheSameBesideALegendWhateverSizeATornadoHadBefore)
{
    SampleAxisTable data =
        table({value("Employees of all subsidiaries", {9e6, 3e6, 1e6}), value("Others", {4e6, 3e6, 1e6})});
    data.categories = {"2018-01-01 / 2018-12-31", "2019-01-01 / 2019-12-31", "2020-01-01 / 2020-12-31"};
    for (const int width : {420, 450, 480, 510}) {
        // Both pages get the same settings; they differ in the width that came first, 100 or the
        // final one.
        const auto show = [](CqTornadoChart& chart, int width) {
            chart.setRect({0, 0, width, 200});
            chart.setChartLegendPosition(CqPosition::Right);
            chart.getTornadoChartProperty()->setXAxisPosition(CqPosition::Center);
        };
        AxisChartPage<CqTornadoChart> grown(data, [&](auto& chart) { show(chart, 100); });
        show(grown.chart, width);
        grown.layout();
        AxisChartPage<CqTornadoChart> page(data, [&](auto& chart) { show(chart, width); });
        // Compares the nodes with position, size and text. A legend that had lost width in the
        // narrow layout and did not get it back would show here.
        EXPECT_EQ(placesOf(grown.chart), placesOf(page.chart)) << width;
    }
}

// A title may be longer than its axis.
TEST(TickLabelRoom, isNotThatOfTheTitleOfTheOtherAxis)
{
    struct Bars : CqBarChart
    {
        using CqBarChart::getTitleLayer;
    };
    const auto endOfTitle = [](const std::string& name) {
        SampleAxisTable data = table({value("Sales", std::vector<double>(8, 1.0))});
        std::ranges::fill(data.categories, name);
        AxisChartPage<Bars> page(data, [](Bars& chart) {
            chart.setRect({0, 0, 300, 200});
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            chart.getYAxisProperty()->setShowTickLabels(false);
            chart.getYAxisProperty()->setTitleValue("Sales of all subsidiaries");
        });
        const auto& titles = page.chart.getTitleLayer()->getChildren();
        const auto isOfSales = [](CqObject* title) {
            return static_cast<CqChartLabel*>(title)->getText().starts_with("Sales");
        };
        return cqMaxY((*std::ranges::find_if(titles, isOfSales))->getRect());
    };
    // The longer names take more height below the plot, so the title beside it has to end higher
    // up. A title that did not give way to them would end at the same place in both charts.
    EXPECT_LT(endOfTitle("Middle East and Africa"), endOfTitle("MEA"));
}

// All names are alike, so that one that was cut is smaller.
TEST(TickLabelRoom, isThatOfTheFirstNamesAlsoWithoutFiguresBesideThem)
{
    const struct
    {
        const char* what;
        CqAxisChartType type;
        const char* name;
    } cases[] = {
        {"a value axis without figures", line, "September"},
        {"a value axis at the right", CqAxisChartType::SecondaryLine, "September"},
        {"days", line, "2021-01-01"},
    };
    for (const auto& c : cases) {
        for (int width = 180; width < 700; width += 20) {
            SampleAxisTable data = table({value("Sales", std::vector<double>(12, 1.0), c.type)});
            std::ranges::fill(data.categories, c.name);
            AxisChartPage<CqLineChart> page(data, [&](CqLineChart& chart) {
                chart.setRect({0, 0, width, 260});
                chart.getYAxisProperty()->setShowTickLabels(false);
            });
            std::vector<CqAxisTickLabelView*> views;
            collect(page.chart, views);
            const auto below = std::ranges::find(views, CqPosition::Top, &CqAxisTickLabelView::getPosition);
            const auto& labels = (*below)->getChildren();
            // The last visible label serves as the measure for a whole name; the labels hold the
            // same text, so a narrower one was cut.
            const auto last =
                std::find_if(labels.rbegin(), labels.rend(), std::mem_fn(&CqObject::getVisible));
            const auto isWhole = [&](CqObject* label) {
                return !label->getVisible() || label->getRect().width == (*last)->getRect().width;
            };
            EXPECT_TRUE(labels.front()->getVisible()) << c.what << ", " << width;
            EXPECT_TRUE(std::ranges::all_of(labels, isWhole)) << c.what << ", " << width;
        }
    }
}

TEST(TickLabelRoom, isThatOfFiguresBesideALongLegend)
{
    const std::vector<std::string> seasons{"2018/19", "2019/20", "2020/21"};
    const struct
    {
        int width;
        std::vector<std::string> names;
        bool isYAxisVertical;
        int legendWidth;
        // The figures and names stay whole and the legend pays for it: at 380 it has 200 pixels,
        // at 320 just 172. The ";" at the end belongs to the comparison, so that no further label
        // may follow.
        const char* labels; ///< of the upright axis
    } cases[] = {
        {380, regions, true, 200, "0 1,000,000 2,000,000 3,000,000 4,000,000 5,000,000;"},
        {320, regions, true, 172, "0 1,000,000 2,000,000 3,000,000 4,000,000 5,000,000;"},
        {320, seasons, false, 186, "2018/19 2019/20 2020/21;"},
    };
    for (const auto& c : cases) {
        for (const CqPosition position : {CqPosition::Left, CqPosition::Right}) {
            SampleAxisTable data = sales(c.names);
            // Copied before the labels are set, so both entries have the same figures and the same
            // long text.
            data.values.push_back(data.values[0]);
            data.values[0].label = data.values[1].label = "Sales of all departments and subsidiaries";
            AxisChartPage<CqBarChart> page(data, [&](CqBarChart& chart) {
                chart.setRect({0, 0, c.width, 260});
                chart.setIsYAxisVertical(c.isYAxisVertical);
                chart.setShowChartLegend(true);
                chart.setChartLegendPosition(position);
            });
            EXPECT_EQ(page.chart.getChartLegend()->getRect().width, c.legendWidth) << c.width;
            EXPECT_EQ(labelsOf(page.chart).substr(0, std::string(c.labels).size()), c.labels) << c.width;
        }
    }
}

TEST(TickLabelRoom, keepsTheHighestFigureWhileTheChartGrows)
{
    std::ptrdiff_t former = 0;
    for (int height = 60; height < 300; ++height) {
        AxisChartPage<CqBarChart> page(sales(regions), [height](CqBarChart& chart) {
            chart.setRect({0, 0, 300, height});
            chart.getYAxisProperty()->setTickLabelIntervalMode(CqAxisTickLabelIntervalMode::All);
        });
        const std::string labels = labelsOf(page.chart);
        // The spaces in the part before ";" are one fewer than the labels of the upright axis. The
        // figures have none themselves.
        const std::ptrdiff_t count = std::count(labels.begin(), labels.begin() + labels.find(';'), ' ');
        EXPECT_GE(count, former) << height;
        former = count;
    }
}

TEST(TickLabelRoom, isGivenToTheDataWhereFewerLabelsTellAsMuch)
{
    // Month 13 gives "2001-02-01": 13 / 12 = 1 year on, 13 % 12 = 1, and a zero before the 2.
    const auto month = [](int i) {
        return std::to_string(2000 + i / 12) + (i % 12 < 9 ? "-0" : "-") + std::to_string(i % 12 + 1) + "-01";
    };
    const auto article = [](int i) { return std::to_string(40111000 + i); };
    const auto partedArticle = [](int i) { return "4711-0" + std::to_string(10 + i); };
    // 0 to 37 have the text of day 1; 38 and 39 give days 2 and 3.
    const auto hour = [](int i) { // of one day, and two days more
        return "2000-03-0" + std::to_string(std::max(i - 36, 1)) + " 12:00";
    };
    const auto telephone = [](int i) { return "030-" + std::to_string(900000 - i); };
    const auto year = [](int i) { return std::to_string(1950 + i); };
    // 7 gives "23:30:00" and 8 "0:00:00", so the times start anew within the series.
    const auto halfHour = [](int i) { // from 20:00 on
        return std::to_string((20 + i / 2) % 24) + (i % 2 ? ":30:00" : ":00:00");
    };
    // Adds the zero that hours of one digit lack, from 8 ("00:00:00") to 27 ("09:30:00").
    const auto textOfHalfHour = [&](int i) { return (i > 7 && i < 28 ? "0" : "") + halfHour(i); };
    using enum CqChartDataType;
    const struct
    {
        const char* what;
        // The rankings use i * 7 % 40 and i * 23 % 40, which reach each of the 40 numbers once,
        // but out of order.
        std::function<std::string(int)> name;
        CqChartDataType type;
        int count;
        int height;
        // At 0.0 the names are level and some may be left out, which is enough where a reader can
        // fill in those between: times in their order, or amounts. At -45.0 they are turned,
        // because a missing one could not be guessed, as in a ranking or with article numbers, or
        // because the chart is high or has few names.
        double slope;
    } categories[] = {
        {"months", month, Date, 40, 260, 0.0},
        {"months that come as texts", month, String, 40, 260, 0.0},
        {"amounts", article, Number, 40, 260, 0.0},
        {"neighbours with the same text before two others", hour, Date, 40, 260, 0.0},
        {"so few that each has its label", month, Date, 12, 260, -45.0},
        {"a high chart", month, Date, 40, 600, -45.0},
        {"a ranking of months", [&](int i) { return month(i * 7 % 40); }, Date, 40, 260, -45.0},
        {"times that go on behind midnight", halfHour, Time, 40, 260, 0.0},
        {"the same as texts", textOfHalfHour, String, 40, 260, 0.0},
        {"a ranking of times", [&](int i) { return halfHour(i * 23 % 40); }, Time, 40, 260, -45.0},
        {"short texts", year, String, 40, 150, -45.0},
        {"article numbers", article, String, 40, 260, -45.0},
        {"article numbers with signs", partedArticle, String, 40, 260, -45.0},
        {"telephone numbers", telephone, String, 40, 260, -45.0},
    };
    for (const auto& c : categories) {
        SampleAxisTable data = table({value("Sales", std::vector<double>(c.count, 1.0))});
        data.type = c.type;
        for (int i = 0; i < c.count; ++i)
            data.categories[i] = c.name(i);
        AxisChartPage<CqBarChart> page(data, [&c](CqBarChart& chart) {
            chart.setRect({0, 0, 380, c.height});
            chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        EXPECT_EQ(slopeOf(page.chart), c.slope) << c.what;
    }

    using Rotation = CqAxisTickLabelRotationType;
    const struct
    {
        int width;
        Rotation rotation;
        double slope;
        // At 380 level labels leave three of six figures, and a slope that is asked for shows all
        // six. At 140 the automatic choice turns them to keep three.
        const char* labels;
    } scales[] = {
        {380, Rotation::Auto, 0.0, "0 2,000,000 4,000,000"},
        {380, Rotation::Degrees45, -45.0, "0 1,000,000 2,000,000 3,000,000 4,000,000 5,000,000"},
        {140, Rotation::Auto, -45.0, "0 2,000,000 4,000,000"}, // level, a single one would be left
    };
    for (const auto& c : scales) {
        AxisChartPage<CqBarChart> page(sales(regions), [&c](CqBarChart& chart) {
            chart.setRect({0, 0, c.width, 600});
            // Lying bars put the value axis below, so slopeOf() finds its labels.
            chart.setIsYAxisVertical(false);
            chart.getYAxisProperty()->setTickLabelRotationType(c.rotation);
        });
        EXPECT_EQ(slopeOf(page.chart), c.slope) << c.width;
        EXPECT_EQ(labelsOf(page.chart), std::string("Nord Ost Süd; ") + c.labels) << c.width;
    }
}

TEST(TickLabelRoom, isThatOfTurnedDatesOnlyWhereTheyTellMore)
{
    using enum CqChartAggregateType;
    // 101 less its first digit is "01", so the days have two digits up to "31".
    const auto day = [](int i) { return "2025-01-" + std::to_string(i + 101).substr(1); };
    const auto part = [](int i) { return std::to_string(i + 1); };
    constexpr CqSize tile{250, 160}, small{380, 260}, wide{520, 240};
    const struct
    {
        const char* what;
        CqChartAggregateType aggregate;
        std::function<std::string(int)> name;
        int count;
        const char* format;
        bool areRanges;
        CqSize size;
        // Turning costs height, so it has to bring more names that can be read. "D" gives short
        // ones that fit level, "D MMM" needs the slope at 380 x 260, while in the tile of 250 x
        // 160 the turned text would be cut, and the labels stay level.
        double slope;
    } cases[] = {
        {"as many have room when level", Day, day, 31, "D", false, small, 0.0},
        {"fewer have room", Day, day, 31, "D MMM", false, small, -45.0},
        {"they would read '31 J…'", Day, day, 31, "D MMM", false, tile, 0.0},
        {"'Wedn…' can be read", DayOfWeek, part, 7, "WD", false, tile, -45.0},
        {"all months", MonthOfYear, part, 12, "MMMM", false, small, -45.0},
        {"ranges, of which three are whole", Day, day, 24, "DD.MM.YYYY", true, wide, 0.0},
        {"ranges, of which two are whole", Day, day, 8, "DD.MM.YYYY", true, small, -45.0},
    };
    for (const auto& c : cases) {
        SampleAxisTable data = table({value("Sales", std::vector<double>(c.count, 1.0), line)});
        data.type = CqChartDataType::Date;
        data.aggregate = c.aggregate;
        data.setting.m_hasFixedRange = c.areRanges;
        data.rangeWidth = 2.0; // days: a single one has one name
        for (int i = 0; i < c.count; ++i) {
            data.categories[i] = c.name(i);
            data.numbers.push_back(i);
        }
        AxisChartPage<CqLineChart> page(data, [&c](CqLineChart& chart) {
            chart.setRect({0, 0, c.size.width, c.size.height});
            chart.getTitle()->setText("Sales");
            chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
            chart.getXAxisDataFormat()->setCustomDateTimeFormat(c.format);
        });
        EXPECT_EQ(slopeOf(page.chart), c.slope) << c.what;
    }
}

TEST(TickLabelRoom, isTheSameAfterAHostThatDidNotAnswer)
{
    const SampleAxisTable data = sales({"Innere Medizin", "Geriatrie", "Palliativstation"});
    const auto narrow = [](FailingBars& chart) { chart.setRect({0, 0, 300, 200}); };
    // The page is a temporary and lives until the end of the statement, which suffices, as
    // placesOf() returns a text of its own.
    const std::string expected = placesOf(AxisChartPage<FailingBars>(data, narrow).chart);
    const struct
    {
        const char* what;
        std::function<void(AxisChartPage<FailingBars>&)> act;
    } cases[] = {
        {"layout", [](auto& page) { page.layout(); }},
        {"load", [](auto& page) { page.load(); }},
    };
    for (const auto& c : cases) {
        bool hasFailed = true;
        // Lets the first question fail, then the second, and so on. The loop ends when act gets
        // through without a failure, so by then each of its questions has failed once.
        for (int question = 1; hasFailed; ++question) {
            AxisChartPage<FailingBars> page(data, narrow);
            // The chart is loaded with another opacity of its grid lines and then gets 0.6, so the
            // act that follows has something to change. If a failure left that half done and the
            // next run did not make up for it, the opacity in placesOf() would differ from the
            // expected one.
            page.chart.setGridLineOpacity(0.1);
            page.chart.reloadData();
            page.chart.setGridLineOpacity(0.6);
            page.chart.questionsLeft = question;
            hasFailed = false;
            try {
                c.act(page);
            } catch (const std::runtime_error&) {
                hasFailed = true;
            }
            // 0 turns the failures off, so this second run has to complete and lead to the layout
            // of a chart that had no failure.
            page.chart.questionsLeft = 0;
            c.act(page);
            ASSERT_EQ(placesOf(page.chart), expected) << c.what << ", question " << question;
        }
    }
}
