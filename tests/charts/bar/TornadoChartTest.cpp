/*
 * Lays out tornado charts from small tables and checks places, scales, figures, labels, titles and
 * tooltips. TornadoPage puts a table into a provider, applies optional settings before the first
 * load, and then runs prepareData, reloadData and layout in that order. Tornado reads the results
 * back, as rects in chart coordinates or as short texts that can be compared whole. Side 0 is the
 * left one with the primary value axis, side 1 the right one with the secondary. After a changed
 * setting a layout is often enough, while a changed table has to be loaded again.
 */
#include "SampleAxisProvider.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartBaseLayer.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqTornadoChartDataView.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqTornadoChartStackedBar.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "foundation/showValues.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <regex>
#include <set>

namespace
{

// Opens what tests need of the chart: it reaches the category axis as a derived class and makes
// two inherited getters public. Its helpers only read, and they show the state of the last layout.
class Tornado : public CqTornadoChart
{
public:
    CqTornadoChartDataView& view(std::size_t side)
    {
        // Both at() and the cast to a reference throw if the side is missing or of another kind,
        // so a test ends here and doesn't go on with a null pointer.
        return dynamic_cast<CqTornadoChartDataView&>(*getAxisChartDataViews().at(side));
    }
    /// From where to where an axis goes.
    std::string range(CqAxisProperty* property)
    {
        // Takes the first axis that belongs to the property. The result reads like "0..20".
        const CqAxis* const axis = obtainAxesByAxisProperty(property).at(0);
        return cqDoubleToString(axis->getMinValue(), 0) + ".." + cqDoubleToString(axis->getMaxValue(), 0);
    }
    // Nodes have different parents, so their own rects can't be compared. This one moves the
    // bounding rect of a node into the coordinates of the chart.
    CqRect place(CqObject& node) { return translateRect(node.getBoundingRect(), &node, this); }
    CqAxisTickLabelView& ticks(CqAxisProperty* property)
    {
        return *obtainAxisTickLabelViewByAxis(obtainAxesByAxisProperty(property).at(0));
    }
    CqRect names() { return place(*obtainAxisTickLabelViewByAxis(m_xAxis)); }
    // Lets tests loop over both sides with a bool: false is the primary value axis, true the
    // secondary.
    CqAxisProperty* side(bool isRight) { return isRight ? getSecondaryYAxisProperty() : getYAxisProperty(); }
    /// "0@-4 8 6 17 ..." of one side, from the middle on.
    std::string figures(bool isRight)
    {
        std::string texts;
        // Children that are no labels, and hidden labels, are left out, so a figure that the chart
        // suppresses is missing from the text.
        for (CqObject* child : ticks(side(isRight)).getChildren())
            if (auto* const label = dynamic_cast<CqChartLabel*>(child); label && label->getVisible())
                texts += label->getText() + "@" + ::show(place(*label)) + " ";
        return texts;
    }
    /// Scales and bars of both sides.
    std::string bars()
    {
        // Begins with the left side. Each side gives its range, then one rect in parentheses for
        // each segment, category by category, and ends with "; ". Equal texts mean equal scales
        // and equal places of all segments.
        std::string text;
        for (const bool isRight : {false, true}) {
            text += range(side(isRight));
            for (const auto& [category, bar] : view(isRight).getStackedBars())
                for (CqStackedBarSegment* segment : bar->getSegments())
                    text += " (" + ::show(place(*segment)) + ")";
            text += "; ";
        }
        return text;
    }

    using CqAxisChartBase::getAxisChartDataViews;
    using CqAxisChartBase::getTitleLayer;
};

/// A chart of 600 by 400.
struct TornadoPage
{
    using Settings = std::function<void(Tornado&)>;

    /// What is set before the first load.
    explicit TornadoPage(SampleAxisTable table, const Settings& set = {}) : provider(std::move(table))
    {
        // Size and settings come before the provider, so the settings meet a chart that has no
        // data yet. The constructor ends with a whole load, after which rects can be read.
        chart->setRect({0, 0, 600, 400});
        if (set)
            set(*chart);
        context.addDiagram(diagram);
        diagram->addChild(chart);
        chart->setDataProvider(&provider);
        reload();
    }
    void reload()
    {
        // The order matters: the layout needs what the two loading steps leave behind. One test
        // sets a property between these two steps, and it has to take effect there as well.
        chart->prepareData();
        chart->reloadData();
        layout();
    }
    // Enough after a setting that doesn't change the data. It doesn't load a changed table.
    void layout() { diagram->layout(); }
    void moveTo(std::size_t side, std::size_t category)
    {
        // Highlights at the centre of a bar, in chart coordinates, as a pointer there would. The
        // bar must exist, since at() throws otherwise.
        CqStackedBar& bar = *chart->view(side).getStackedBars().at(category);
        const CqRect place = chart->place(bar);
        CqEvent event;
        event.setMousePoint({cqMidX(place), cqMidY(place)});
        chart->highlight(event);
    }

    // The chart gets the address of this member. It is declared before the context, so it is
    // destroyed after it and outlives whatever the context still holds.
    SampleAxisProvider provider;
    CqContext context;
    // Handed to the context, as the chart is to the diagram, in the constructor. The page itself
    // deletes neither.
    CqDiagram* diagram = new CqDiagram;
    Tornado* chart = new Tornado;
};

// The outer index is the category, the inner one the group. Categories are counted at the left and
// named c0, c1 and so on, so the right side must bring as many rows.
SampleAxisTable twoValues(std::vector<std::vector<double>> left, std::vector<std::vector<double>> right)
{
    SampleAxisTable table;
    for (std::size_t i = 0; i < left.size(); ++i)
        table.categories.push_back("c" + std::to_string(i));
    table.values = {{"Left", CqAxisChartType::Bar, std::move(left), {}},
                    {"Right", CqAxisChartType::Bar, std::move(right), {}}};
    return table;
}

/// Its figures differ much in length.
SampleAxisTable turnoverAndTax()
{
    SampleAxisTable table;
    table.categories = {"Marketplace", "Wholesale", "Web shop"};
    table.values = {{"Turnover", CqAxisChartType::Bar, {{1934500210}, {48200000}, {731000}}, {}},
                    {"Tax", CqAxisChartType::Bar, {{367555040}, {9158000}, {138890}}, {}}};
    return table;
}

// One category with two groups: 2 and 3 at the left, -1 and 4 at the right. Many expected numbers
// below follow from these four. The last table lists, for each category, the indices of its
// groups.
SampleAxisTable twoGroupedValues()
{
    SampleAxisTable table = twoValues({{2, 3}}, {{-1, 4}});
    table.groups = {"X", "Y"};
    table.groupsOfCategories = {{0, 1}};
    return table;
}

} // namespace

TEST(TornadoChart, growsToBothSidesOfItsNames)
{
    // The longest bar has 20, and the scale assumed below lets the axis end there, so a value
    // takes value / 20 of the width of its side. At the right, 5 fills a quarter.
    TornadoPage page(twoValues({{20}, {10}}, {{5}, {15}}));
    Tornado& chart = *page.chart;
    for (const CqPosition position : {CqPosition::Center, CqPosition::Left, CqPosition::Right}) {
        chart.getTornadoChartProperty()->setXAxisPosition(position);
        page.layout();
        // Read again after each layout, because moving the names moves both plots.
        const CqRect names = chart.names(), left = chart.place(chart.view(0)),
                     right = chart.place(chart.view(1));
        EXPECT_NEAR(left.width, right.width, 1);
        EXPECT_LE(cqMaxX(left), right.x);
        // With names in the middle both comparisons are false, so this also checks that they then
        // lie beyond neither plot.
        EXPECT_EQ(names.x < left.x, position == CqPosition::Left);
        EXPECT_EQ(names.x > right.x, position == CqPosition::Right);

        // The first bar of the left side ends at the middle, that of the right side begins there.
        const double scale = left.width / 20.0;
        for (std::size_t side : {0, 1}) {
            CqStackedBarSegment& segment = *chart.view(side).getStackedBars().at(0)->getSegments().at(0);
            const CqRect rect = chart.place(segment);
            EXPECT_NEAR(rect.width, segment.getValue() * scale, 2) << "side " << side;
            EXPECT_NEAR(side == 0 ? cqMaxX(rect) : rect.x, side == 0 ? cqMaxX(left) : right.x, 1);
        }
    }
    // Told while the chart doesn't listen.
    chart.prepareData();
    chart.getTornadoChartProperty()->setXAxisPosition(CqPosition::Left);
    chart.reloadData();
    page.layout();
    EXPECT_LT(chart.names().x, chart.place(chart.view(0)).x);

    // Top is no place beside or between the sides. The chart then has no data views at all, and
    // view() would throw.
    chart.getTornadoChartProperty()->setXAxisPosition(CqPosition::Top);
    page.layout();
    EXPECT_TRUE(chart.getAxisChartDataViews().empty());
}

TEST(TornadoChart, givesBothSidesTheRangeOfTheirPiles)
{
    // In the first style each value is counted from the smallest one, -1. The left pile becomes 3
    // + 4 = 7, the right one 0 + 5 = 5, and both axes go to 8.
    TornadoPage page(twoGroupedValues());
    Tornado& chart = *page.chart;
    const auto ranges = [&chart] {
        return chart.range(chart.getYAxisProperty()) + " " + chart.range(chart.getSecondaryYAxisProperty());
    };
    EXPECT_EQ(ranges(), "0..8 0..8");
    // A second load must start from the raw values again. Moving the already moved ones once more
    // would lengthen the piles.
    page.reload();
    EXPECT_EQ(ranges(), "0..8 0..8") << "the smallest value counts once";
    EXPECT_EQ(chart.getTornadoChartProperty()->getStackedBarStyleMinValue(), -1.0);

    // The datum 3 is drawn as 3 - (-1) = 4 but shown as 3. Its share also comes from the shown
    // figures: 3 of 2 + 3 is 60 percent, where the drawn lengths would give 4 of 7.
    const CqStackedBarSegment& segment = *chart.view(0).getStackedBars().at(0)->getSegments().at(1);
    EXPECT_EQ(segment.getValue(), 4.0);
    EXPECT_EQ(segment.getDisplayValue(), 3.0);
    EXPECT_DOUBLE_EQ(segment.getPercentage(), 60.0);

    // Now values count from zero. The left pile reaches 5, the right one goes from -1 to 4, and
    // both sides share a range that holds both.
    chart.getTornadoChartProperty()->setStackedBarStyle(CqTornadoChartStackStyle::StackedBar);
    page.layout();
    EXPECT_EQ(ranges(), "-2..6 -2..6");

    // With a single value left, its two groups are split: 2 goes to the left side, 3 to the right.
    page.provider.m_table.values.pop_back(); // one value: each side has one of its groups
    page.reload();
    EXPECT_EQ(ranges(), "0..3 0..3");
    EXPECT_EQ(chart.view(0).getStackedBars().at(0)->getSegments().at(0)->getValue(), 2.0);
    EXPECT_EQ(chart.view(1).getStackedBars().at(0)->getSegments().at(0)->getValue(), 3.0);
}

TEST(TornadoChart, takesTheSmallestValueFromEachLoadUnlessTheHostSetsOne)
{
    TornadoPage page(twoGroupedValues());
    // Replaces the first datum of the right side, loads, and tells which smallest value the
    // property then has. The other data are 2, 3 and 4, so a negative datum is the smallest.
    const auto smallestWith = [](TornadoPage& shown, double datum) {
        shown.provider.m_table.values[1].data = {{datum, 4}};
        shown.reload();
        return shown.chart->getTornadoChartProperty()->getStackedBarStyleMinValue();
    };
    // The value has to follow the data downwards and upwards again. One that only ever fell would
    // stay at -5 in the next line.
    EXPECT_EQ(smallestWith(page, -5), -5.0);
    EXPECT_EQ(smallestWith(page, -2), -2.0);
    // The text holds no choice of the host, so reading it back must not turn the -2 found in the
    // data into a fixed one.
    page.chart->loadJsonStringProperties(page.chart->obtainJsonStringProperties(), nullptr); // an undo
    EXPECT_EQ(smallestWith(page, -3), -3.0);

    // Another session begins with what was saved, as far as somebody has chosen it.
    TornadoPage next(twoGroupedValues());
    const auto readText = [&] {
        CqJsonObjectFactory factory;
        next.chart->loadJsonString(page.chart->obtainJsonString(), &factory);
    };
    // The saved chart last found -3 by itself. The new one has to find its own -1 and not inherit
    // that.
    readText();
    EXPECT_EQ(smallestWith(next, -1), -1.0);

    // Setting it by key path is a choice: from here on -9 in the data no longer counts, and the
    // choice travels with the text.
    page.chart->updateValue("m_stackedBarStyleMinValue", -7.0);
    EXPECT_EQ(smallestWith(page, -9), -7.0);
    readText();
    EXPECT_EQ(smallestWith(next, -1), -7.0);
    // This special value takes the choice back, and the data decide again.
    next.chart->getTornadoChartProperty()->setStackedBarStyleMinValue(CqTornadoChartProperty::notSet);
    EXPECT_EQ(smallestWith(next, -1), -1.0);
    // A reset from another chart hands on the choice as well, so -9 in the data is passed over for
    // -7.
    next.chart->customResetProperties(CqChartResetType::All, page.chart);
    EXPECT_EQ(smallestWith(next, -9), -7.0);
}

// Bars of one length mean the same number at both sides.
TEST(TornadoChart, sharesTheScaleOfItsLeftSideUntilTheRightOneGetsAnother)
{
    // Touches the left side only. It also runs before the first load, so whatever appears at the
    // right was taken over by the chart.
    const auto setLeft = [](Tornado& chart) {
        chart.getYAxisProperty()->setAutoAxisRange(false);
        chart.getYAxisProperty()->setCustomMaxAxisValue(100);
    };
    TornadoPage page(twoValues({{32}}, {{85}}), setLeft);
    const auto ends = [](TornadoPage& shown) {
        shown.reload();
        // Reads the property and not the axis, so it shows which setting was passed on rather than
        // what a layout made of it.
        const auto endOf = [](const CqAxisProperty* side) {
            return cqDoubleToString(side->getCustomMaxAxisValue(), 0);
        };
        return endOf(shown.chart->getYAxisProperty()) + " " + endOf(shown.chart->getSecondaryYAxisProperty());
    };
    EXPECT_EQ(ends(page), "100 100");
    page.chart->getYAxisProperty()->setCustomMaxAxisValue(200);
    EXPECT_EQ(ends(page), "200 200");
    // From here on the right side has an end of its own. The 300 set at the left afterwards must
    // leave it alone.
    page.chart->getSecondaryYAxisProperty()->setCustomMaxAxisValue(150);
    page.chart->getYAxisProperty()->setCustomMaxAxisValue(300);
    EXPECT_EQ(ends(page), "300 150");

    TornadoPage next(twoValues({{32}}, {{85}}));
    CqJsonObjectFactory factory;
    // The text has to say that the right side stands apart, not just that its end is 150.
    // Otherwise the 400 set next would reach it.
    next.chart->loadJsonString(page.chart->obtainJsonString(), &factory);
    next.chart->getYAxisProperty()->setCustomMaxAxisValue(400);
    EXPECT_EQ(ends(next), "400 150");
}

// Each way ends with 10 to 200 at the left, and the right side has to show the same. With data of
// 79 and 81, a range found automatically would be another one, so the expected text can come from
// the settings alone.
TEST(TornadoChart, hasOneScaleInWhicheverWayTheHostSetsIt)
{
    const auto setEnds = [](CqAxisProperty& axis) {
        axis.setCustomMinAxisValue(10);
        axis.setCustomMaxAxisValue(200);
    };
    const struct
    {
        const char* what;
        TornadoPage::Settings set;
    } cases[] = {
        {"its ends first",
         [&](Tornado& chart) {
             // The ends are set while the range is still automatic. They must be kept and count as
             // soon as it no longer is.
             setEnds(*chart.side(false));
             chart.side(false)->setAutoAxisRange(false);
         }},
        {"off and on again",
         [&](Tornado& chart) {
             chart.side(false)->setAutoAxisRange(false);
             setEnds(*chart.side(false));
             // A detour by way of the automatic range must not lose the ends that were set before.
             chart.side(false)->setAutoAxisRange(true);
             chart.side(false)->setAutoAxisRange(false);
         }},
        {"and something else by key path",
         [&](Tornado& chart) {
             chart.side(false)->setAutoAxisRange(false);
             setEnds(*chart.side(false));
             // A key path that has nothing to do with axes must not disturb the scale on its way
             // through the properties.
             chart.updateValue("m_useAllBarSelection", true);
         }},
        {"by key path",
         [](Tornado& chart) {
             chart.updateValue("m_customMinAxisValue_YAXIS", 10);
             chart.updateValue("m_customMaxAxisValue_YAXIS", 200);
             chart.updateValue("m_customAxisRange_YAXIS", true);
         }},
        {"beside other ticks at the right",
         [&](Tornado& chart) {
             // A setting that the right side has for itself, here its number of ticks, doesn't cut
             // it off from the range of the left.
             chart.updateValue("m_axisPossibleTickCount_YAXIS_SECONDARY", 4);
             chart.updateValue("m_customAxisRange_YAXIS", true);
             setEnds(*chart.side(false));
         }},
        {"by a text of bars",
         [&](Tornado& chart) {
             CqBarChart bars;
             // A bar chart has one value axis, so its text says nothing of a right side. Both
             // sides have to take the ends from it.
             setEnds(*bars.getYAxisProperty());
             CqJsonObjectFactory factory;
             chart.loadJsonString(bars.obtainJsonString(), &factory);
             chart.side(false)->setAutoAxisRange(false);
         }},
        {"before it takes over looks",
         [&](Tornado& chart) {
             chart.side(false)->setAutoAxisRange(false);
             setEnds(*chart.side(false));
             CqBarChart bars;
             // Taking over looks replaces colours and the like from a chart whose own range is
             // automatic. The range set here has to survive that.
             chart.customResetProperties(CqChartResetType::Looks, &bars);
         }},
    };
    for (const auto& way : cases) {
        // The same calls run twice: before the first load, and on a chart that already shows data.
        // The second gets just a layout afterwards, no new load.
        TornadoPage early(twoValues({{79}}, {{81}}), way.set);
        TornadoPage late(twoValues({{79}}, {{81}}));
        way.set(*late.chart);
        late.layout();
        for (TornadoPage* page : {&early, &late})
            for (const bool isRight : {false, true})
                EXPECT_EQ(page->chart->range(page->chart->side(isRight)), "10..200")
                    << way.what << (page == &early ? ", before the data" : "");
    }
}

// Whoever sets the left side doesn't mean it, nor does a saved page forget it.
TEST(TornadoChart, keepsApartWhatTheHostHasSetApartAtItsRightSide)
{
    const auto setRange = [](CqAxisProperty& axis, double max) {
        axis.setAutoAxisRange(false);
        axis.setCustomMinAxisValue(0);
        axis.setCustomMaxAxisValue(max);
    };
    constexpr CqColor red(255, 0, 0);
    // The third column is what the right side shows at the end, after the left has been moved on
    // to 300.
    const struct
    {
        const char* what;
        TornadoPage::Settings set; ///< with 0..200 at both sides
        const char* right;
    } cases[] = {
        {"a range", [&](Tornado& chart) { setRange(*chart.side(true), 150); }, "0..150"},
        {"its upper end", [](Tornado& chart) { chart.side(true)->setCustomMaxAxisValue(150); }, "0..150"},
        {"by key path",
         [](Tornado& chart) { chart.updateValue("m_customMaxAxisValue_YAXIS_SECONDARY", 150); }, "0..150"},
        {"automatic again", [](Tornado& chart) { chart.side(true)->setAutoAxisRange(true); }, "0..100"},
    };
    for (const auto& c : cases) {
        // Sets 0 to 200 at the left first, which the right side takes over. What the case sets at
        // the right then makes the difference.
        const TornadoPage::Settings setBoth = [&](Tornado& chart) {
            setRange(*chart.side(false), 200);
            c.set(chart);
            chart.side(true)->setAxisAndTickLabelColor(red);
        };
        // Four charts take four paths to the same state: settings before the data, settings after
        // them, a text read into a chart with data, and a text without defaults read before the
        // first load.
        TornadoPage early(twoValues({{79}}, {{81}}), setBoth), late(twoValues({{79}}, {{81}}));
        setBoth(*late.chart);
        // Must come after setBoth on the late chart. The settings of the last page run within its
        // constructor and save that chart there and then.
        TornadoPage read(twoValues({{79}}, {{81}})), opened(twoValues({{79}}, {{81}}), [&](Tornado&chart) {
            CqJsonObjectFactory factory;
            chart.loadJsonString(late.chart->obtainJsonStringNoDefaults(), &factory);
        });
        CqJsonObjectFactory factory;
        read.chart->loadJsonString(late.chart->obtainJsonString(), &factory);
        // Saved while the sides differ. Reading it back has to restore not only the numbers but
        // also the knowledge that the right side was set apart.
        const std::string text = early.chart->obtainJsonString();
        setRange(*early.chart->side(true), 200); // before the undo, both agree
        early.chart->loadJsonString(text, &factory);
        for (TornadoPage* page : {&early, &late, &read, &opened}) {
            // Range and colour are now changed at the left alone. Were the right side still tied
            // to it, it would end at 300 and turn blue.
            page->chart->updateValue("m_customMaxAxisValue_YAXIS", 300.0);
            page->chart->updateValue("m_axisAndLabelsColor_YAXIS", CqColor(0, 0, 255));
            page->reload();
            EXPECT_EQ(page->chart->range(page->chart->side(false)), "0..300") << c.what;
            EXPECT_EQ(page->chart->range(page->chart->side(true)), c.right) << c.what;
            EXPECT_EQ(page->chart->side(true)->getAxisAndTickLabelColor(), red) << c.what;
        }
    }
    // The counterpart: a right side that nobody has touched takes the colour of the left.
    TornadoPage plain(twoValues({{79}}, {{81}}));
    plain.chart->updateValue("m_axisAndLabelsColor_YAXIS", red);
    EXPECT_EQ(plain.chart->side(true)->getAxisAndTickLabelColor(), red);
}

TEST(TornadoChart, fillsTheGapBetweenTheMiddleAndAPile)
{
    TornadoPage page(twoGroupedValues());
    // Tells the grey rect of the first bar of a side. The numbers below show that it is measured
    // from the start of the plot, not of the chart.
    const auto grayRect = [&page](std::size_t side) {
        auto* const bar = page.chart->view(side).getStackedBars().at(0);
        return dynamic_cast<CqTornadoChartStackedBar&>(*bar).getGrayRect();
    };
    EXPECT_TRUE(cqIsEmptyDoubleRect(grayRect(0))) << "differences begin at the middle";
    page.chart->getTornadoChartProperty()->setStackedBarStyle(CqTornadoChartStackStyle::StackedBar);
    page.layout();
    // The axes go from -2 to 6. On the right, a segment of -1 takes half of the gap.
    const double width = page.chart->view(0).getRect().width;
    EXPECT_NEAR(grayRect(0).width, width / 4, 1);
    EXPECT_NEAR(cqMaxDoubleX(grayRect(0)), width, 1);
    EXPECT_NEAR(grayRect(1).width, width / 8, 1);
    EXPECT_NEAR(grayRect(1).x, 0.0, 1);

    // Takes both data of the left side away, and with them its segments. Without a pile there is
    // no gap to fill.
    page.provider.m_table.gaps = {{0, 0, 0}, {0, 0, 1}};
    page.reload();
    EXPECT_TRUE(cqIsEmptyDoubleRect(grayRect(0))) << "a bar without segments";
}

TEST(TornadoChart, fillsTheGapOfThinPiles)
{
    // A hundred categories share less than 400 pixels of height, so a pile has under 4 pixels. The
    // -20 at the right pulls the common range below zero, which opens a gap at the left, too.
    SampleAxisTable data = twoValues(std::vector<std::vector<double>>(100, {20, 30}),
                                     std::vector<std::vector<double>>(100, {-20, 40}));
    data.groups = {"X", "Y"};
    data.groupsOfCategories.assign(100, {0, 1});
    TornadoPage page(data);
    page.chart->getTornadoChartProperty()->setStackedBarStyle(CqTornadoChartStackStyle::StackedBar);
    // A colour that is easy to recognise: the pixel read below has to be exactly this one.
    page.chart->getTornadoChartProperty()->setStackedGrayBarColor({9, 9, 9});
    page.chart->getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    page.layout();
    PixelCanvas canvas(600, 400);
    CqTornadoChartDataView& left = page.chart->view(0);
    left.paint(canvas.config(), left.getBoundingRect());
    const CqRect bar = page.chart->place(*left.getStackedBars().at(50));
    // Bars of the left side end at the middle, where their grey lies. Three pixels inside that
    // end, the canvas must show it.
    EXPECT_EQ(canvas.at(cqMaxX(bar) - 3, cqMidY(bar)), "090909");
}

TEST(TornadoChart, labelsNoValueBelowTheRangeOfItsSide)
{
    TornadoPage page(twoValues({{20}, {10}, {5}}, {{5}, {15}, {10}}));
    for (CqAxisProperty* property :
         {page.chart->getYAxisProperty(), page.chart->getSecondaryYAxisProperty()}) {
        // The range of 10 to 30 is set at each side by itself and cuts off the two values of 5.
        property->setAutoAxisRange(false);
        property->setCustomMinAxisValue(10);
        property->setCustomMaxAxisValue(30);
    }
    page.chart->updateValue("m_useAllBarSelection", true);
    page.reload();
    std::string texts;
    for (const std::size_t side : {0, 1})
        for (CqChartLabel* label : page.chart->view(side).getLabels())
            texts += label->getText() + " ";
    // Left 20 and 10, right 15 and 10. A value right on the lower end keeps its label, the 5 of
    // either side has none.
    EXPECT_EQ(texts, "20 10 15 10 ");
}

TEST(TornadoChart, labelsItsLongestBarsInATile)
{
    // Ten bars at each side, from one that nearly fills its plot down to a short one. In a chart
    // of 300 by 220 each must still have a label, wherever it finds room.
    TornadoPage page(twoValues({{98}, {50}, {20}, {10}, {9}, {8}, {7}, {6}, {5}, {4}},
                               {{97}, {50}, {20}, {10}, {9}, {8}, {7}, {6}, {5}, {4}}));
    page.chart->setRect({0, 0, 300, 220});
    page.chart->getTornadoChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    page.chart->updateValue("m_useAllBarSelection", true);
    page.reload();
    for (const std::size_t side : {0, 1})
        EXPECT_EQ(page.chart->view(side).getLabels().size(), 10u);
}

// Beyond those of middle length there is no room, nor within them. White on white, digits would be lost.
TEST(TornadoChart, labelsBarsOfAnyLength)
{
    const std::vector<std::vector<double>> values{{400000}, {300000}, {230000}, {210000}, {150000}, {90000}};
    TornadoPage page(twoValues(values, values));
    page.chart->updateValue("m_useAllBarSelection", true);
    page.reload();
    // Lengths on screen change with the width, so figures pass from fitting within a bar to
    // standing beside it. Each step has to find a place for all six labels.
    for (int width = 250; width < 450; width += 10) {
        page.chart->setRect({0, 0, width, 220});
        page.chart->layout();
        for (const std::size_t side : {0, 1}) {
            CqTornadoChartDataView& view = page.chart->view(side);
            // Must stop the test, because the loop below uses the index of the value for the
            // labels.
            ASSERT_EQ(view.getLabels().size(), values.size()) << width;
            for (std::size_t i = 0; i < values.size(); ++i) {
                CqChartLabel& label = *view.getLabels()[i];
                const CqRect figure = page.chart->place(label), plot = page.chart->place(view);
                // A figure may leave its bar but not the plot of its side, neither over the names
                // nor over the outer edge.
                EXPECT_GE(figure.x, plot.x) << width;
                EXPECT_LE(cqMaxX(figure), cqMaxX(plot)) << width;

                const CqRect bar = page.chart->place(*view.getStackedBars().at(i)->getSegments()[0]);
                // Pixels that figure and bar have in common. A figure from 100 to 140 and a bar
                // from 60 to 120 share 20: that is neither nothing nor the whole width of 40, so
                // digits would cross the edge and need a background behind them.
                const int onBar = std::min(cqMaxX(figure), cqMaxX(bar)) - std::max(figure.x, bar.x);
                EXPECT_TRUE(onBar <= 0 || onBar == figure.width || label.getBackgroundColor().A > 0.0)
                    << label.getText() << " at " << width;
            }
        }
    }
}

// In a tile, where the scales of both sides end before their plots.
TEST(TornadoChart, labelsBarsThatAreShorterThanTheirFigures)
{
    // Run with the fourth value positive and then negative. The negative one makes the scale begin
    // below zero, which shortens the room for the other bars. In both runs all five need a label.
    for (const double smallest : {2775593.0, -2775593.0}) {
        const std::vector<std::vector<double>> values{{9206772}, {8187715}, {5271235}, {smallest}, {780179}};
        TornadoPage page(twoValues(values, values));
        page.chart->updateValue("m_useAllBarSelection", true);
        page.reload();
        for (int width = 250; width < 350; width += 10) {
            page.chart->setRect({0, 0, width, 230});
            page.chart->layout();
            for (const std::size_t side : {0, 1})
                EXPECT_EQ(page.chart->view(side).getLabels().size(), values.size())
                    << smallest << " at " << width;
        }
    }
}

// It has none, where piles begin at the grey that fills their gap: no figure could be read on that.
TEST(TornadoChart, labelsASideWithoutGroupsBesideItsBars)
{
    struct : SampleAxisProvider
    {
        using SampleAxisProvider::SampleAxisProvider;
        // Groups apply to the first value only. The left side has piles, while the right one has a
        // plain bar for each category in the same chart.
        bool obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t value) override { return value == 0; }
    } provider(twoValues({{300e3, 400e3}, {200e3, 100e3}, {50e3, 60e3}, {40e3, 50e3}},
                         {{709068}, {806715}, {-946349}, {552353}}));
    provider.m_table.groups = {"X", "Y"};
    provider.m_table.groupsOfCategories.assign(4, {0, 1});
    TornadoPage page(provider.m_table);
    // The page began with a provider of its own that holds a copy of the table. This one replaces
    // it, so everything has to be loaded again. It is declared before the page and outlives it.
    page.chart->setDataProvider(&provider);
    page.chart->getTornadoChartProperty()->setStackedBarStyle(CqTornadoChartStackStyle::StackedBar);
    page.reload();
    page.chart->loadJsonStringProperties(R"({"m_valueShownList": [false, false, true]})", nullptr);
    CqTornadoChartDataView& plain = page.chart->view(1);
    for (int width = 440; width < 600; width += 10) {
        page.chart->setRect({0, 0, width, 220});
        page.chart->layout();
        ASSERT_EQ(plain.getLabels().size(), 4u) << width;
        for (const auto& [category, bar] : plain.getStackedBars()) {
            const CqDoubleRect grey = dynamic_cast<CqTornadoChartStackedBar&>(*bar).getGrayRect();
            // At the right, the grey begins where the bar does, so a label must start behind it.
            // The grey has a fractional width and the label whole pixels, hence the floor: 12.7
            // allows a label from 12 on.
            EXPECT_GE(plain.getLabels()[category]->getRect().x, bar->getRect().x + std::floor(grey.width))
                << category << " at " << width;
        }
    }
    page.chart->loadJsonStringProperties(R"({"m_valueShownList": [true, true, true]})", nullptr);
    // With shares only, the piles at the left keep their labels and the plain bars lose theirs.
    page.chart->getBarChartProperty()->setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    page.chart->setRect({0, 0, 1000, 220}); // groups need room
    page.chart->layout();
    EXPECT_FALSE(page.chart->view(0).getLabels().empty());
    EXPECT_TRUE(plain.getLabels().empty()) << "beside shares of groups, 100 % would be one, too";
}

TEST(TornadoChart, keepsTheTitlesOfItsSidesApart)
{
    for (const CqPosition names : {CqPosition::Left, CqPosition::Center, CqPosition::Right}) {
        TornadoPage page(twoValues({{1}, {2}}, {{3}, {4}}));
        page.chart->getTornadoChartProperty()->setXAxisPosition(names);
        page.chart->getXAxisProperty()->setTitleValue("Age");
        // Sixty wide letters for each side, more than a half can hold. The titles have to be
        // shortened or confined rather than overlap.
        page.chart->getYAxisProperty()->setTitleValue(std::string(60, 'n'));
        page.chart->getSecondaryYAxisProperty()->setTitleValue(std::string(60, 'n'));
        page.reload();
        std::vector<CqRect> titles;
        for (CqObject* title : page.chart->getTitleLayer()->getChildren())
            titles.push_back(title->getRect());
        // The title of the names comes first, then that of the left side, then that of the right.
        // The indices below depend on this order.
        ASSERT_EQ(titles.size(), 3u);
        EXPECT_LE(cqMaxX(titles[1]), titles[2].x);
        if (names == CqPosition::Center) {
            EXPECT_LE(cqMaxX(titles[1]), titles[0].x);
            EXPECT_LE(cqMaxX(titles[0]), titles[2].x);
        }
    }
}

TEST(TornadoChart, hasTheTitleOfItsNamesAboveThemOnlyInTheMiddle)
{
    for (const bool isAtEnd : {false, true}) { // of the axis, as other chart kinds want it
        TornadoPage page(twoValues({{1}, {2}}, {{3}, {4}}), [isAtEnd](Tornado& chart) {
            chart.getXAxisProperty()->setTitleValue("Age");
            chart.getXAxisProperty()->setShowTitleAtEndOfAxis(isAtEnd);
        });
        // The position changes on one chart, so a place left over from the position before would
        // show.
        for (const CqPosition names : {CqPosition::Left, CqPosition::Center, CqPosition::Right}) {
            page.chart->getTornadoChartProperty()->setXAxisPosition(names);
            page.layout();
            const CqRect title = page.chart->place(*page.chart->getTitleLayer()->getChild(0));
            const CqRect labels = page.chart->names();
            // Above means that it ends before the names begin and that both centres agree within a
            // pixel. Either alone could hold by chance with names at the side.
            const bool isAbove = cqMaxY(title) <= labels.y && std::abs(cqMidX(title) - cqMidX(labels)) <= 1;
            EXPECT_EQ(isAbove, names == CqPosition::Center) << show(title) << ", " << show(labels);
            // The chart places the title its own way without rewriting the setting, which another
            // chart kind may take over later.
            EXPECT_EQ(page.chart->getXAxisProperty()->getShowTitleAtEndOfAxis(), isAtEnd);
        }
    }
}

TEST(TornadoChart, placesTheTitleOfHiddenNamesWhateverItsFormerSize)
{
    // Gathers where the title begins at the same final size. Two former widths must leave a single
    // entry, since a set drops duplicates.
    std::set<int> places;
    for (const int formerWidth : {600, 900}) {
        TornadoPage page(twoValues({{1}, {2}}, {{3}, {4}}));
        page.chart->getXAxisProperty()->setTitleValue("Age");
        // First the former size, then one only 50 pixels high. Each former width gets a new page,
        // so it is the one thing that differs.
        for (const CqSize size : {CqSize(formerWidth, 400), CqSize(340, 50)}) {
            page.chart->setRect({0, 0, size.width, size.height});
            page.layout();
        }
        places.insert(page.chart->getTitleLayer()->getChild(0)->getRect().x);
    }
    EXPECT_EQ(places.size(), 1u);
}

// Both sides keep the same room at their ends. That of the one may have turned the labels of the other.
TEST(TornadoChart, keepsNoRoomAboveLevelTickLabels)
{
    TornadoPage page(twoGroupedValues());
    Tornado& chart = *page.chart;
    for (CqAxisProperty* property : {chart.getYAxisProperty(), chart.getSecondaryYAxisProperty()}) {
        // Shares give both sides the same scale, and so the same figures at their ends.
        property->setIsStacked(true);
        property->setIs100PercentStacked(true);
    }
    // Goes on pixel by pixel, so the widths at which labels just begin or cease to fit are among
    // them.
    for (int width = 300; width < 500; ++width) {
        chart.setRect({0, 0, width, 300});
        page.layout();
        for (CqAxisProperty* property : {chart.getYAxisProperty(), chart.getSecondaryYAxisProperty()}) {
            CqAxisTickLabelView& ticks = chart.ticks(property);
            // The height of the view has to be exactly what its labels need, with nothing added
            // above them.
            EXPECT_EQ(ticks.getRect().height, ticks.obtainLabelLength()) << width;
        }
    }
}

TEST(TornadoChart, namesTheSideInItsTooltip)
{
    TornadoPage page(twoValues({{20}}, {{5}}));
    page.chart->getYAxisProperty()->setTitleValue("2021");
    // A default title names the side just as one set by the host does.
    page.chart->getSecondaryYAxisProperty()->setDefaultTitleValue("2022");
    page.layout();
    EXPECT_EQ(page.chart->view(0).getStackedBars().at(0)->getHintInfo().title, "c0 (2021)");
    EXPECT_EQ(page.chart->view(1).getStackedBars().at(0)->getHintInfo().title, "c0 (2022)");
}

TEST(TornadoChart, keepsItsTooltipAcrossTheMiddle)
{
    TornadoPage page(twoValues({{20}, {10}}, {{5}, {15}}));
    page.moveTo(0, 0);
    // Makes sure that the left side was highlighted at all; otherwise the next check would prove
    // nothing.
    ASSERT_TRUE(page.chart->view(0).getHighlightLayer()->getVisible());
    // Same category, other side. The highlight has to go over, and the tooltip must then hold the
    // row of the right side alone.
    page.moveTo(1, 0);
    EXPECT_FALSE(page.chart->view(0).getHighlightLayer()->getVisible());
    EXPECT_TRUE(page.chart->view(1).getHighlightLayer()->getVisible());
    ASSERT_EQ(page.chart->getHintInfo().rowInfos.size(), 1u);
    EXPECT_EQ(page.chart->getHintInfo().rowInfos[0].category, "Right");
}

TEST(TornadoChart, tellsOfBothSidesWhenItIsLinked)
{
    TornadoPage page(twoValues({{20}, {10}}, {{5}, {15}}));
    // Plays a selection that comes from another chart: a path whose one part carries the name of
    // the category. The hint is then written as its title and its rows, each as category and
    // value.
    const auto tell = [&page](const char* category) {
        CqAxisChartDataPath path;
        auto* const element = new CqAxisChartDataPath;
        element->m_rawValue = category;
        path.m_subPaths = {element};
        page.chart->linkedHighlight(&path, false, nullptr);
        const CqHintInfo hint = page.chart->getHintInfo();
        std::string text = hint.title;
        for (const CqHintRowInfo& row : hint.rowInfos)
            text += "; " + row.category + " " + row.value;
        return text;
    };
    EXPECT_EQ(tell("c1"), "c1; Left 10; Right 15");
    page.chart->getYAxisProperty()->setTitleValue("2021");
    page.chart->getSecondaryYAxisProperty()->setTitleValue("2022");
    page.layout();
    // With titles, the sides no longer share one heading. The left one becomes the title of the
    // hint, the right one a row without a value, hence the space before the semicolon.
    EXPECT_EQ(tell("c0"), "c0 (2021); Left 20; c0 (2022) ; Right 5");
}

// Bars that stand alone at their side count as stacked, and have no shares.
TEST(TornadoChart, leavesStackingAsTheHostWantsIt)
{
    TornadoPage page(twoValues({{20}, {10}}, {{5}, {15}}));
    // Bars lie, so their thickness is a height. Were the sides placed next to each other as
    // unstacked series, it would shrink.
    const auto thickness = [&page] {
        return page.chart->view(1).getStackedBars().at(0)->getSegments().at(0)->getRect().height;
    };
    const int whole = thickness();
    CqAxisProperty* const properties[] = {page.chart->getYAxisProperty(),
                                          page.chart->getSecondaryYAxisProperty()};
    for (const bool isStacked : {false, true}) {
        for (CqAxisProperty* property : properties) {
            property->setIsStacked(isStacked);
            property->setIs100PercentStacked(true);
        }
        page.reload();
        // In shares, the axis would go to 100. Single bars keep the scale of their data, whatever
        // the property says.
        EXPECT_EQ(page.chart->range(properties[0]), "0..20");
        EXPECT_EQ(thickness(), whole);
        for (CqAxisProperty* property : properties) {
            std::string text;
            // The figure at 20 is asked for directly: it has to be a plain number, not a
            // percentage.
            page.chart->axisTickLabelViewObtainTickLabel(&page.chart->ticks(property), 20, text);
            EXPECT_EQ(text, "20");
            // The chart sets stacking aside for its drawing alone. The properties must still say
            // what the host has set.
            EXPECT_EQ(property->getIsStacked(), isStacked);
            EXPECT_TRUE(property->getIs100PercentStacked());
        }
    }
    // The same setting, still on, comes into force once the data have groups.
    page.provider.m_table = twoGroupedValues();
    page.reload();
    EXPECT_EQ(page.chart->range(properties[1]), "0..100") << "groups have shares";
}

TEST(TornadoChart, colorsAValueByTheFigureThatItShows)
{
    TornadoPage page(twoGroupedValues());
    // With -5 as the smallest value, the datum -1 is drawn as -1 - (-5) = 4. Length and figure
    // then differ in sign.
    page.chart->getTornadoChartProperty()->setStackedBarStyleMinValue(-5.0);
    page.chart->getBarChartProperty()->setUseCustomizeDataLabelColor(true);
    page.reload();
    CqStackedBar& bar = *page.chart->view(1).getStackedBars().at(0);
    ASSERT_EQ(bar.getSegments().at(0)->getDisplayValue(), -1.0);
    ASSERT_EQ(bar.getSegments().at(0)->getValue(), 4.0);
    // The colour follows the shown -1, so it is the one for negative figures although the bar has
    // a positive length.
    EXPECT_EQ(bar.getHintInfo().rowInfos.at(0).valueProperty.color,
              page.chart->getBarChartProperty()->getDataLabelNegativeColor());
}

TEST(TornadoChart, keepsTheSettingsOfItsRightSide)
{
    TornadoPage saved(twoValues({{20}}, {{5}}));
    CqAxisProperty& right = *saved.chart->getSecondaryYAxisProperty();
    right.setAutoAxisRange(false);
    right.setCustomMinAxisValue(2);
    right.setCustomMaxAxisValue(8);
    right.setShowGridLine(false);
    right.setTickLabelRotationType(CqAxisTickLabelRotationType::Vertical);
    const std::string text = saved.chart->obtainJsonString();
    // First and last occurrence agree, so the key is written once. With two, the order of reading
    // would decide.
    EXPECT_EQ(text.find("m_axisTitleValue_YAXIS_SECONDARY"), text.rfind("m_axisTitleValue_YAXIS_SECONDARY"));
    // Older texts have the titles only.
    const std::string older = std::regex_replace(
        text, std::regex(R"re("m_(?!axisTitleValue|axisDefaultTitleValue)\w+_YAXIS_SECONDARY(_\w+)?":)re"),
        "\"unknown\":");

    for (const std::string& read : {text, older}) {
        TornadoPage live(twoValues({{20}}, {{5}}));
        CqJsonObjectFactory factory;
        EXPECT_TRUE(live.chart->loadJsonString(read, &factory));
        live.reload();
        CqAxisProperty* const property = live.chart->getSecondaryYAxisProperty();
        // With the full text the right side has its own 2 to 8. With the older one it falls back
        // to the common scale, which the 20 at the left sets.
        EXPECT_EQ(live.chart->range(property), read == text ? "2..8" : "0..20");
        EXPECT_EQ(property->getShowGridLine(), read != text);
        EXPECT_EQ(property->getTickLabelRotationType() == CqAxisTickLabelRotationType::Vertical,
                  read == text);
        // The range of the right side must not reach back to the left.
        EXPECT_EQ(live.chart->range(live.chart->getYAxisProperty()), "0..20");
    }
}

// They have one value axis, whose maximum follows the data here.
TEST(TornadoChart, measuresBothSidesAlikeAfterATextOfBars)
{
    CqBarChart bars;
    bars.getYAxisProperty()->setAutoAxisRange(false);
    bars.getYAxisProperty()->setCustomMinAxisValue(2);
    // Leaves a maximum of 10 behind in the property. It was found and not chosen, so the tornado
    // must not treat it as fixed.
    bars.getYAxisProperty()->updateRange(0, 10); // as with its data
    TornadoPage page(twoValues({{20}}, {{5}}));
    page.chart->loadJsonStringProperties(bars.obtainJsonStringProperties(), nullptr);
    // The lower end of 2 stays at both sides while the upper one goes from 20 to 90 with the data.
    // The first load must not pin it either.
    for (const double datum : {20.0, 90.0}) {
        page.provider.m_table = twoValues({{datum}}, {{5}});
        page.reload();
        for (const bool isRight : {false, true})
            EXPECT_EQ(page.chart->range(page.chart->side(isRight)), "2.." + cqDoubleToString(datum, 0));
    }
}

TEST(TornadoChart, writesTheSameFiguresAtBothSides)
{
    TornadoPage page(twoValues({{310}, {820}, {560}}, {{400}, {760}, {630}}));
    const auto texts = [&page](bool isRight) {
        // Cuts out the places, which differ between the sides, and keeps the figures. The first
        // number may be negative and so is matched more loosely.
        return std::regex_replace(page.chart->figures(isRight), std::regex("@\\S+( \\d+){3}"), "");
    };
    // The sides have different data, and their labels may need different room. If one drops
    // figures for want of it, the other has to drop the same.
    for (int width = 240; width < 600; width += 20) {
        page.chart->setRect({0, 0, width, 160});
        page.layout();
        EXPECT_EQ(texts(false), texts(true)) << width;
    }
}

TEST(TornadoChart, hasTheSameRoomBehindItsSidesWhateverSizeItHadBefore)
{
    // Two charts reach the same size, one directly and one by way of 260 by 130. The room kept
    // behind the ends of the axes has to be equal, so nothing may linger from the smaller layout.
    for (const int width : {293, 299, 305}) {
        std::string rooms[2];
        for (const bool wasSmall : {false, true}) {
            TornadoPage page(turnoverAndTax());
            if (wasSmall) {
                page.chart->setRect({0, 0, 260, 130});
                page.layout();
            }
            page.chart->setRect({0, 0, width, 120 + width / 4});
            page.layout();
            // The flag is used as an index: rooms[0] is for the chart that was never small,
            // rooms[1] for the other.
            for (CqAxisProperty* side :
                 {page.chart->getYAxisProperty(), page.chart->getSecondaryYAxisProperty()})
                rooms[wasSmall] +=
                    cqDoubleToString(page.chart->ticks(side).getAxis()->obtainTotalExtraLength(), 1) + " ";
        }
        EXPECT_EQ(rooms[0], rooms[1]) << width;
    }
}

// Without data it has no names in the middle, and so other figures.
TEST(TornadoChart, hasRoomForItsFiguresAlsoWhenDataComeLate)
{
    for (const auto& [width, highest] : {std::pair(175, 1e6), {180, 1e6}, {230, 1e9}}) {
        // An empty table: the constructor loads and lays out a chart without names or bars, with a
        // right side that has few but long figures.
        TornadoPage page({}, [width, highest](Tornado& chart) {
            chart.setRect({0, 0, width, 200});
            CqAxisProperty& right = *chart.side(true);
            right.setAutoAxisRange(false);
            right.setAutoAxisTicks(false);
            right.setCustomMaxAxisValue(highest);
            right.setCustomAxisTickInterval(highest);
        });
        const auto look = [&page] {
            page.layout();
            return page.chart->figures(false) + page.chart->figures(true) + page.chart->bars();
        };
        page.provider.m_table = twoValues({{20}, {1}}, {{1}, {0}});
        // Not reload(), which would already lay out once. The text has to come from the very first
        // layout with data.
        page.chart->prepareData();
        page.chart->reloadData();
        const std::string first = look();
        // Forces a second layout with nothing changed. If it moved anything, the first had worked
        // with the room of the empty chart.
        page.chart->setRequireToVerifyLayout(true, true);
        EXPECT_EQ(first, look()) << width;
    }
}

TEST(TornadoChart, hasOneFigureForBothSidesWhereTheyTouch)
{
    // Where both sides begin with the same number, the left one writes it for both. Where they
    // differ, neither is written: with 0 and -10, the left loses its 0 and the right its -10.
    const struct
    {
        double left, right; ///< where the sides begin
        const char* leftFigures;
        const char* rightFigures;
    } cases[] = {
        {0, 0, "0 10 20 ", "10 20 "},
        {0, -10, "10 20 ", "0 10 20 "},
        {0, 10, "10 20 ", "20 "},
        {-10, 0, "0 10 20 ", "10 20 "},
    };
    TornadoPage page(twoValues({{20}}, {{5}}));
    Tornado& chart = *page.chart;
    chart.getTornadoChartProperty()->setXAxisPosition(CqPosition::Left);
    // Fixes begin, end and step, so that figures stand at each 10 and just the one in the middle
    // is in question.
    const auto begin = [&chart](bool isRight, double value) {
        CqAxisProperty& property = *chart.side(isRight);
        property.setAutoAxisRange(false);
        property.setAutoAxisTicks(false);
        property.setCustomAxisTickInterval(10);
        property.setCustomMinAxisValue(value);
        property.setCustomMaxAxisValue(20);
    };
    const auto texts = [&chart](bool isRight) {
        return std::regex_replace(chart.figures(isRight), std::regex("@\\S+ \\S+ \\S+ \\S+"), "");
    };
    for (const auto& row : cases) {
        begin(false, row.left);
        begin(true, row.right);
        page.layout();
        EXPECT_EQ(texts(false), row.leftFigures) << row.left << " and " << row.right;
        EXPECT_EQ(texts(true), row.rightFigures) << row.left << " and " << row.right;
    }
    // With names in the middle, each side has its own.
    chart.getTornadoChartProperty()->setXAxisPosition(CqPosition::Center);
    page.layout();
    EXPECT_EQ(texts(false) + texts(true), "-10 0 10 20 0 10 20 ");
}

TEST(TornadoChart, pilesUpAlikeAtBothSidesAndAtAnyTime)
{
    using Set = void (CqAxisProperty::*)(bool);
    const struct
    {
        Set set;
        bool value;
    } cases[] = {{&CqAxisProperty::setIsStacked, false}, {&CqAxisProperty::setIs100PercentStacked, true}};
    for (const auto& row : cases) {
        const TornadoPage::Settings setBoth = [&row](Tornado& chart) {
            for (const bool isRight : {false, true})
                (chart.side(isRight)->*row.set)(row.value);
        };
        // The measure for the rest: both sides set before the first load. Setting either side
        // alone, before or after the load, has to give the same bars.
        TornadoPage anew(twoGroupedValues(), setBoth);
        for (const bool isRight : {false, true}) {
            const TornadoPage::Settings setOne = [&row, isRight](Tornado& chart) {
                (chart.side(isRight)->*row.set)(row.value);
            };
            TornadoPage live(twoGroupedValues());
            setOne(*live.chart);
            live.layout();
            EXPECT_EQ(live.chart->bars(), anew.chart->bars()) << "at the right: " << isRight;

            TornadoPage early(twoGroupedValues(), setOne);
            EXPECT_EQ(early.chart->bars(), anew.chart->bars()) << "at the right: " << isRight;
        }
        TornadoPage read(twoGroupedValues());
        CqJsonObjectFactory factory;
        read.chart->loadJsonString(anew.chart->obtainJsonString(), &factory);
        read.layout();
        EXPECT_EQ(read.chart->bars(), anew.chart->bars());
        // Puts both settings back through the left side. The chart must then equal one that was
        // never changed, so nothing may stick to the right.
        read.chart->updateValue("m_isStacked_YAXIS", true);
        read.chart->updateValue("m_is100PercentStacked_YAXIS", false);
        read.layout();
        EXPECT_EQ(read.chart->bars(), TornadoPage(twoGroupedValues()).chart->bars());
    }
}

// On show, both sides tell of each setting that they take over, changed or not.
TEST(TornadoChart, takesOverStackingFromBarsAndOtherTornados)
{
    for (const bool is100Percent : {false, true}) {
        // Set at the right alone, where a chart that reads just its left side would miss it.
        const TornadoPage::Settings setOne = [is100Percent](Tornado& chart) {
            chart.side(true)->setIs100PercentStacked(is100Percent);
        };
        TornadoPage anew(twoGroupedValues(), setOne);
        CqBarChart former;
        former.getYAxisProperty()->setIsStacked(true);
        former.getYAxisProperty()->setIs100PercentStacked(is100Percent);
        Tornado early;
        setOne(early);
        // Three sources of the same setting: a bar chart, a tornado that never had data, and one
        // on show. The casts give the list a single type.
        for (CqChart* source : {static_cast<CqChart*>(&former), static_cast<CqChart*>(&early),
                                static_cast<CqChart*>(anew.chart)}) {
            // Begins with the opposite setting, so equal bars can't come from what the chart had
            // before.
            TornadoPage live(twoGroupedValues(), [=](Tornado& chart) {
                chart.side(true)->setIs100PercentStacked(!is100Percent);
            });
            live.chart->customResetProperties(CqChartResetType::All, source);
            live.layout();
            EXPECT_EQ(live.chart->bars(), anew.chart->bars()) << is100Percent;
        }
        // Its right side alone has been set.
        Tornado unloaded;
        // Bars have one value axis, and it has to get a setting that the tornado was given at its
        // second one.
        setOne(unloaded);
        former.customResetProperties(CqChartResetType::All, &unloaded);
        EXPECT_EQ(former.getYAxisProperty()->getIs100PercentStacked(), is100Percent);
        Tornado saved, read;
        setOne(saved);
        // The same by way of a text: what was set at the right arrives at the left of the reader.
        read.loadJsonStringProperties(saved.obtainJsonStringProperties(), nullptr);
        EXPECT_EQ(read.side(false)->getIs100PercentStacked(), is100Percent);
    }
}

TEST(TornadoChart, handsOnItsPilesOfSharesAndNotItsHiddenLine)
{
    // A chart kind derived from this one, with a type name of its own. Taking over must not depend
    // on that name being the same.
    struct OwnKind : Tornado
    {
        std::string customSerializeTypeID() override { return "OwnKind"; }
    };
    TornadoPage page(twoGroupedValues());
    CqBarChart bars;
    bars.customResetProperties(CqChartResetType::All, page.chart);
    // Stacking that is merely how a tornado begins must not turn ordinary bars into piles, nor may
    // the axis line that it hides vanish from them.
    EXPECT_FALSE(bars.getYAxisProperty()->getIsStacked()) << "piles are its default";
    EXPECT_TRUE(bars.getXAxisProperty()->getShowAxis());
    // Shares are a choice, so from here on the piles go along with them.
    page.chart->side(false)->setIs100PercentStacked(true);
    bars.customResetProperties(CqChartResetType::All, page.chart);
    EXPECT_TRUE(bars.getYAxisProperty()->getIsStacked());

    OwnKind own;
    own.customResetProperties(CqChartResetType::All, page.chart);
    // Between tornados, default and choice needn't be told apart: piles and the hidden line both
    // stay.
    EXPECT_TRUE(own.side(false)->getIsStacked());
    EXPECT_FALSE(own.getXAxisProperty()->getShowAxis());
}

// The legend has the names of the groups.
TEST(TornadoChart, namesTheValueOfEachSideWithPiles)
{
    // Joins the visible titles, in the order names, left, right. Where the text is empty, the
    // default stands in.
    const auto titles = [](TornadoPage& page) {
        std::string text;
        for (CqObject* const child : page.chart->getTitleLayer()->getChildren())
            if (auto* const title = dynamic_cast<CqChartLabel*>(child); title && title->getVisible())
                text += (title->getText().empty() ? title->getDefaultText() : title->getText()) + ", ";
        return text;
    };
    TornadoPage page(twoGroupedValues());
    EXPECT_EQ(titles(page), ", Left, Right, ");
    page.chart->side(true)->setTitleValue("Own");
    page.layout();
    EXPECT_EQ(titles(page), ", Left, Own, ");
    // The names of the values are put into the title labels and not into the property, so they
    // aren't saved as if they were settings.
    EXPECT_EQ(page.chart->side(false)->getDefaultTitleValue(), "") << "texts would keep it";
    page.chart->side(true)->setTitleValue("");
    page.chart->setRect({0, 0, 240, 110});
    page.layout();
    // In 240 by 110 pixels the names of the values give way to the bars.
    EXPECT_EQ(titles(page), ", , , ") << "rows come first";
    TornadoPage plain(twoValues({{1}}, {{2}}));
    // Without groups, the sides get no names above them.
    EXPECT_EQ(titles(plain), ", , , ");
}

// The third has no side.
TEST(TornadoChart, countsOnlyTheGroupsThatItShows)
{
    // The second value serves only to build the table and is removed at once. The first one is
    // then split by its groups, X to the left and Y to the right.
    SampleAxisTable data = twoValues({{20, 30, 900}}, {{0}});
    data.values.pop_back();
    data.groups = {"X", "Y", "Z"};
    data.groupsOfCategories = {{0, 1, 2}};
    TornadoPage page(data);
    EXPECT_EQ(page.chart->obtainLegendCellSize(), 2u);
    // The 900 belongs to the group that isn't drawn. If it counted, both axes would run far beyond
    // 50.
    for (const bool isRight : {false, true})
        EXPECT_LT(page.chart->side(isRight)->getCustomMaxAxisValue(), 50.0);
}

TEST(TornadoChart, keepsALongTitleOfItsNamesInsideOrHidesIt)
{
    // From a size with ample room to ones that are too low, too narrow or both, each with and
    // without titles at the sides that compete for the place.
    for (const CqSize size : {CqSize(600, 400), {340, 50}, {140, 300}, {90, 300}, {60, 60}}) {
        for (const bool haveSidesTitles : {false, true}) {
            TornadoPage page(twoValues({{1}, {2}}, {{3}, {4}}), [&](Tornado& chart) {
                chart.getXAxisProperty()->setTitleValue("Age of all that were asked in the last year");
                for (const bool isRight : {false, true})
                    chart.side(isRight)->setTitleValue(haveSidesTitles ? "People" : "");
            });
            page.chart->setRect({0, 0, size.width, size.height});
            page.layout();
            CqObject& title = *page.chart->getTitleLayer()->getChild(0);
            const CqRect room = page.chart->getTitleLayer()->getContentRect();
            const CqRect place = title.getRect();
            // A visible title has a rect with an area, a hidden one has none. No title may be
            // shown with nothing to draw, nor keep room while hidden.
            EXPECT_EQ(title.getVisible(), !cqIsEmptyRect(place)) << show(size) << ": " << show(place);
            // Cutting the rect at the edges of the layer must not change it, so it lies inside
            // completely.
            EXPECT_EQ(show(cqIntersectionRect(place, room)), show(place)) << show(size);
        }
    }
}

TEST(TornadoChart, readsTheSettingsOfOneValueAxisForBoth)
{
    Tornado chart;
    CqJsonObjectFactory factory;
    // Stacking has a key for the left side alone and applies to both. Titles have a key for each.
    // The turned tick labels stay with the left, and the right keeps Auto.
    chart.loadJsonString(R"({"m_isStacked_YAXIS": false, "m_axisTitleValue_YAXIS": "a",
                             "m_axisTitleValue_YAXIS_SECONDARY": "b", "m_xAxisPosition": "Left",
                             "m_axisTickLabelRotationType_YAXIS": "Vertical"})",
                         &factory);
    CqAxisProperty& first = *chart.getYAxisProperty();
    CqAxisProperty& second = *chart.getSecondaryYAxisProperty();
    EXPECT_FALSE(first.getIsStacked());
    EXPECT_FALSE(second.getIsStacked());
    EXPECT_EQ(first.getTitleValue(), "a");
    EXPECT_EQ(second.getTitleValue(), "b");
    EXPECT_EQ(first.getTickLabelRotationType(), CqAxisTickLabelRotationType::Vertical);
    EXPECT_EQ(second.getTickLabelRotationType(), CqAxisTickLabelRotationType::Auto);
    EXPECT_EQ(chart.getTornadoChartProperty()->getXAxisPosition(), CqPosition::Left);

    CqBarChart former;
    former.getYAxisProperty()->setShowGridLine(false);
    former.getYAxisProperty()->setTitleValue("c");
    // A bar chart has one title and one setting for grid lines. The grid lines go to both sides,
    // the title to the first, and the "b" read before stays at the second.
    chart.customResetProperties(CqChartResetType::All, &former);
    EXPECT_FALSE(second.getShowGridLine());
    EXPECT_EQ(first.getTitleValue(), "c");
    EXPECT_EQ(second.getTitleValue(), "b");
}
