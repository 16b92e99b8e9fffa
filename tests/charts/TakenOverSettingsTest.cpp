/*
 * Plays chains of steps on a chart and checks which settings last when one type of chart takes
 * over from another. A Step consumes a chart and returns either the same one after a change or a
 * new one that has drawn its settings or its text from it, and after() runs a list of them,
 * beginning with no chart. Most tests are tables of such lists with the legend, its position, the
 * stacking or the axis scales expected at the end. The last one hands over looks directly, without
 * a chain.
 */
#include "SampleAxisProvider.h"
#include "cq.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace
{

using Chart = std::unique_ptr<CqChart>;
using Step = std::function<Chart(Chart)>;

/// As a host does whose user wants to see the data in another way.
template<class Kind>
Chart become(Chart former)
{
    auto chart = std::make_unique<Kind>();
    // The first step of a chain gets null here and leaves the new chart at its defaults. Otherwise
    // the parameter owns the former chart until the function returns, so it's still alive while
    // its settings are read.
    if (former)
        chart->customResetProperties(CqChartResetType::All, former.get());
    return chart;
}

// The new chart knows nothing but the text of the old one, so whatever the text doesn't carry is
// lost here. Kind has to be the type that the chain has reached, or the step would change the type
// as well.
template<class Kind>
Chart open(Chart saved)
{
    auto chart = std::make_unique<Kind>();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart->loadJsonString(saved->obtainJsonString(), &factory));
    return chart;
}

/// Back to what it was before its legend came and went.
Chart undo(Chart chart)
{
    // The text is taken before the legend is toggled. The first setter call writes the opposite of
    // the present value and the second one puts it back, so the flag is the same as before, but
    // somebody has set it. Loading the text has to take that back, too: bars after a pie and this
    // step still get their legend.
    CqJsonObjectFactory factory;
    const std::string text = chart->obtainJsonString();
    const bool isShown = chart->getShowChartLegend();
    chart->setShowChartLegend(!isShown);
    chart->setShowChartLegend(isShown);
    EXPECT_TRUE(chart->loadJsonString(text, &factory));
    return chart;
}

// The flag is a template argument because a Step takes nothing but the chart. This way, each
// instance fits into a list as it is.
template<bool isShown>
Chart showLegend(Chart chart)
{
    chart->setShowChartLegend(isShown);
    return chart;
}

/// By its key path.
template<bool isShown>
Chart writeLegend(Chart chart)
{
    // Goes round the setter, yet the cases expect it to count as a choice of the user just the
    // same.
    CqPropertyAccessor(chart.get()).updateValue("m_showChartLegend", isShown);
    return chart;
}

template<bool isStacked>
Chart stack(Chart chart)
{
    // A cast to a reference throws std::bad_cast if the chain has reached a chart without such
    // axes, so a wrong chain fails instead of passing unnoticed.
    dynamic_cast<CqXYAxisChart&>(*chart).getYAxisProperty()->setIsStacked(isStacked);
    return chart;
}

// The result of each step replaces the chart that it has consumed. As the first step gets null, a
// list must begin with one that creates a chart, such as pie or withTwoScales; undo, stack or load
// would dereference null. An empty list gives null.
Chart after(const std::vector<Step>& steps)
{
    Chart chart;
    for (const Step& step : steps)
        chart = step(std::move(chart));
    return chart;
}

// Pointers to instances of become, which turn into a Step where a case lists them. They can also
// be called directly with an empty chart.
constexpr auto bars = become<CqBarChart>;
constexpr auto lines = become<CqLineChart>;
constexpr auto pie = become<CqPieChart>;
constexpr auto map = become<CqHeatMapChart>;
constexpr auto tornado = become<CqTornadoChart>;
constexpr auto areas = become<CqAreaChart>;
constexpr auto barsWithLines = become<CqLineBarChart>;

/// Title, upper end and unit of an axis.
std::string scaleOf(const CqAxisProperty& axis, const CqChartDataFormat& format)
{
    // A title "Sales", an upper end of 900 and the suffix " €" give "Sales to 900 €".
    return axis.getTitleValue() + " to " + format.formatNumber(axis.getCustomMaxAxisValue());
}

/// "left, right" where there are two.
std::string scalesOf(CqChart& chart)
{
    const auto& axes = dynamic_cast<CqXYAxisChart&>(chart);
    std::string scales = scaleOf(*axes.getYAxisProperty(), *axes.getYAxisDataFormat());
    // This cast asks without throwing: a chart with a single value axis gives null, and the text
    // ends after the left scale.
    if (const auto* const two = dynamic_cast<CqTwoAxisChart*>(&chart))
        scales += ", " + scaleOf(*two->getSecondaryYAxisProperty(), *two->getSecondaryYAxisDataFormat());
    return scales;
}

template<class Kind>
Chart withTwoScales(Chart)
{
    // Begins a chain, so the chart that it gets is ignored. Title, end and unit all differ between
    // the two axes, which lets scalesOf show where each of them has gone.
    auto chart = std::make_unique<Kind>();
    const auto set = [](CqAxisProperty& axis, CqChartDataFormat& format, const char* title, double max,
                        const char* unit) {
        axis.setTitleValue(title);
        axis.setAutoAxisRange(false);
        axis.setCustomMaxAxisValue(max);
        format.setSuffix(unit);
    };
    set(*chart->getYAxisProperty(), *chart->getYAxisDataFormat(), "Sales", 900, " €");
    set(*chart->getSecondaryYAxisProperty(), *chart->getSecondaryYAxisDataFormat(), "Visits", 70, " guests");
    return chart;
}

/// Only of this type.
template<CqAxisChartType type>
Chart load(Chart chart)
{
    // Static, since the chart may go on using the pointer to it after this function has returned.
    // Each instance of load has a provider of its own, whose table is filled anew at each call.
    static SampleAxisProvider provider{SampleAxisTable{}};
    provider.m_table.categories = {"Monday", "Tuesday"};
    // A single value with 12 for Monday and 35 for Tuesday, all of one type. In a chart for bars
    // and lines, the other type is thereby left without data.
    provider.m_table.values = {{"Visits", type, {{12}, {35}}, {}}};
    auto& user = dynamic_cast<CqChartDataUser&>(*chart);
    user.setDataProvider(&provider);
    user.prepareData();
    user.reloadData();
    return chart;
}

} // namespace

// A pie names its slices, and does without.
TEST(TakenOverSettings, giveALegendToWhateverFollowsAPie)
{
    // Two things are told apart here: a flag that is merely the default of a type, and one that
    // somebody has set. The pie's default is dropped on the way to bars, even by way of a heat
    // map, a text or an undo. A flag set by showLegend or writeLegend goes along through all later
    // types, and the last one set counts: hidden and then shown again gives bars with a legend.
    const struct
    {
        const char* what;
        std::vector<Step> steps;
        bool isShown;
    } cases[] = {
        {"a pie alone", {pie}, false},
        {"another pie", {pie, pie}, false},
        {"bars", {pie, bars}, true},
        {"bars after two pies", {pie, pie, bars}, true},
        {"bars after a saved pie", {pie, open<CqPieChart>, bars}, true},
        {"bars after an undo", {pie, undo, bars}, true},
        {"bars after a heat map", {pie, map, bars}, true},
        {"bars after a saved heat map", {pie, map, open<CqHeatMapChart>, bars}, true},
        {"a pie whose legend was hidden", {pie, showLegend<false>, bars}, false},
        {"the same, saved", {pie, writeLegend<false>, open<CqPieChart>, undo, pie, map, bars}, false},
        {"a legend that came again", {pie, showLegend<false>, writeLegend<true>, bars}, true},
        {"bars without a legend", {bars, showLegend<false>, pie, open<CqPieChart>, lines}, false},
        {"bars with one", {bars, pie, undo, lines}, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(after(c.steps)->getShowChartLegend(), c.isShown) << c.what;
}

TEST(TakenOverSettings, placeALegendWhereSomebodyHasPutIt)
{
    constexpr auto table = become<CqTableChart>;
    constexpr auto right = CqPosition::Right;
    const Step putOnTop = [](Chart chart) {
        chart->setChartLegendPosition(CqPosition::Top);
        return chart;
    };
    // Bars have their legend on the right, a heat map at the bottom and a table on top, and
    // without a choice each type uses its own place. After putOnTop, bars that follow a table are
    // still expected to have it on top, while bars that follow an untouched table have it on the
    // right. Both tables say Top, so the position alone can't tell whether it was chosen, and the
    // saved text has to carry the difference.
    const struct
    {
        const char* what;
        std::vector<Step> steps;
        CqPosition position;
    } cases[] = {
        {"a table becomes bars", {table, bars}, right},
        {"bars after a table and a heat map", {bars, table, map, bars}, right},
        {"a heat map after bars", {bars, map}, CqPosition::Bottom},
        {"one on top of bars", {bars, putOnTop, lines}, CqPosition::Top},
        {"the same after a table, where all are on top", {bars, putOnTop, table, bars}, CqPosition::Top},
        {"the same, saved", {bars, putOnTop, table, undo, open<CqTableChart>, bars}, CqPosition::Top},
    };
    for (const auto& c : cases)
        EXPECT_EQ(after(c.steps)->getChartLegendPosition(), c.position) << c.what;
}

// A tornado piles up its values by default, and others don't.
TEST(TakenOverSettings, pileUpOnlyWhatSomebodyHasPiledUp)
{
    // The tornado has to remember what came before it. Bars, tornado, bars ends side by side, but
    // with a stack step after the first bars it ends piled up, though the tornado in the middle is
    // stacked both times. An explicit change at the tornado overrules what it remembers, and its
    // text must keep the memory as well as the fact that its own pile is only a default.
    const struct
    {
        const char* what;
        std::vector<Step> steps;
        bool isStacked;
    } cases[] = {
        {"a tornado alone", {tornado}, true},
        {"another tornado", {tornado, tornado}, true},
        {"bars", {tornado, bars}, false},
        {"back from bars", {tornado, bars, tornado}, true},
        {"bars after lines", {tornado, lines, bars}, false},
        {"bars side by side", {bars, tornado, bars}, false},
        {"a pile of bars", {bars, stack<true>, tornado, bars}, true},
        {"the same, saved", {bars, stack<true>, tornado, open<CqTornadoChart>, undo, tornado, bars}, true},
        {"piles that the user has undone", {bars, stack<true>, tornado, stack<false>, bars}, false},
        {"a text of another tornado", {tornado, open<CqTornadoChart>, bars}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(dynamic_cast<CqXYAxisChart&>(*after(c.steps)).getYAxisProperty()->getIsStacked(),
                  c.isStacked)
            << c.what;
}

TEST(TakenOverSettings, keepWhatEachAxisMeasures)
{
    constexpr auto twoLines = withTwoScales<CqLineChart>;
    constexpr auto barsAndLines = withTwoScales<CqLineBarChart>;
    constexpr auto onlyLines = load<CqAxisChartType::Line>;
    constexpr auto onlyBars = load<CqAxisChartType::Bar>;
    constexpr const char* both = "Sales to 900 €, Visits to 70 guests";
    // For lines or areas that follow a chart of bars and lines whose data had only lines: both
    // axes take the scale of the lines. The scale of the bars isn't lost, as a next chart with
    // bars shows Sales on the left again.
    constexpr const char* visits = "Visits to 70 guests, Visits to 70 guests";
    const struct
    {
        const char* what;
        std::vector<Step> steps;
        const char* scales;
    } cases[] = {
        {"lines, areas", {twoLines, areas}, both},
        {"lines, areas, bars with lines, lines", {twoLines, areas, barsWithLines, lines}, both},
        {"bars with lines, bars", {barsAndLines, bars}, "Sales to 900 €"},
        // There, the left axis measures lines.
        {"lines without their bars, lines", {barsAndLines, onlyLines, lines}, visits},
        {"lines without their bars, areas", {barsAndLines, onlyLines, areas}, visits},
        {"lines without their bars, lines with bars", {barsAndLines, onlyLines, barsWithLines}, both},
        {"lines without their bars, bars", {barsAndLines, onlyLines, bars}, "Sales to 900 €"},
        {"bars without their lines, lines", {barsAndLines, onlyBars, lines}, both},
    };
    for (const auto& c : cases)
        EXPECT_EQ(scalesOf(*after(c.steps)), c.scales) << c.what;
}

TEST(TakenOverSettings, keepTheColorsOfAnAxis)
{
    // The step is called with no former chart and gives plain bars. They must stay alive while the
    // axis is used, since the reference points into them.
    const Chart former = bars({});
    CqAxisProperty& axis = *dynamic_cast<CqXYAxisChart&>(*former).getXAxisProperty();
    axis.setAxisColor({1, 2, 3});
    axis.setTickLabelFontColor({4, 5, 6});
    CqLineChart chart;
    // Takes over the looks alone, not everything as become does, and both colors have to come
    // along even so.
    chart.customResetProperties(CqChartResetType::Looks, former.get());
    EXPECT_EQ(chart.getXAxisProperty()->getAxisColor(), CqColor(1, 2, 3));
    EXPECT_EQ(chart.getXAxisProperty()->getTickLabelFontColor(), CqColor(4, 5, 6));
}
