/*
 * Checks a chart that draws bars and lines over the same categories: the axis each kind is
 * measured on, the legend, stacking, saved settings, and labels that must neither collide nor
 * become unreadable. The LineBars fixture puts such a chart into a diagram and feeds it from a
 * table that the tests replace or edit in place. New data takes prepareData and reloadData, then
 * layout wherever places matter; many settings need only layout. Results are read from the views,
 * bars at index 0 and lines at index 1, or from painted pixels.
 */
#include "SampleAxisProvider.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqReadableColor.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "render/CqDigits.h"
#include "render/PixelCanvas.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

namespace
{

constexpr auto bar = CqAxisChartType::Bar;
constexpr auto line = CqAxisChartType::Line;

// Makes inherited members public and adds no behaviour, so what the tests see is what
// CqLineBarChart does.
class OpenChart : public CqLineBarChart
{
public:
    using CqAxisChartBase::getAxisChartDataViews;
    using CqAxisChartBase::getTitleLayer;
    using CqAxisChartBase::obtainScrollViews;
    using CqXYAxisChart::m_valueShownList;
};

// A chart of 600 by 400 inside a diagram and a context. The constructor connects these before the
// first show, since show already loads data from the provider and lays the chart out.
struct LineBars
{
    explicit LineBars(const std::vector<CqAxisChartType>& types) : provider(SampleAxisTable{})
    {
        context.addDiagram(diagram);
        diagram->addChild(&chart);
        chart.setRect({0, 0, 600, 400});
        chart.setDataProvider(&provider);
        show(types);
    }
    /// Values 0, 1, ... in three categories.
    void show(const std::vector<CqAxisChartType>& types)
    {
        SampleAxisTable table;
        table.categories = {"North", "East", "South"};
        for (const CqAxisChartType type : types) {
            // The index is also the figure. Of three values the largest is 2, while a stack of
            // them reaches 0 + 1 + 2 = 3; the tests of stacking tell the two apart by that.
            const double value = static_cast<double>(table.values.size());
            table.values.push_back(
                {"Value " + std::to_string(table.values.size()), type, {{value}, {value}, {value}}, {}});
        }
        // Replaces the whole table, so whatever a test changed in it before, its setting included,
        // is gone after show.
        provider.m_table = table;
        chart.prepareData();
        chart.reloadData();
        chart.layout();
    }
    /// "bars left lines right "
    std::string views()
    {
        std::string text;
        const std::vector<CqAxisChartDataView*> views = chart.getAxisChartDataViews();
        // The view of bars is at 0 and that of lines at 1, whatever the order of the values. Both
        // exist even if one has nothing to show, so it is visibility that counts.
        for (std::size_t i = 0; i < 2; ++i) {
            if (!views.at(i)->getVisible())
                continue;
            // A view is on the left if it shares the very property object of the primary axis;
            // otherwise it is taken to be on the right.
            const bool isLeft = views[i]->getYAxisProperty() == chart.getYAxisProperty();
            text += std::string(i == 0 ? "bars " : "lines ") + (isLeft ? "left " : "right ");
        }
        return text;
    }

    // Declared first and so destroyed last: the chart reads from it, and the context that holds
    // the diagram goes before it.
    SampleAxisProvider provider;
    CqContext context;
    CqDiagram* diagram = new CqDiagram;
    OpenChart& chart = *new OpenChart;
};

} // namespace

TEST(LineBarChart, measuresLinesOnTheRightOnlyBesideBars)
{
    // Lines alone use the left axis and move to the right one only when bars take the left. A
    // single value needs no legend, hence 0 entries for one bar.
    const struct
    {
        std::vector<CqAxisChartType> types;
        const char* views;
        std::size_t legendEntries;
    } cases[] = {{{bar, line}, "bars left lines right ", 2},
                 {{bar}, "bars left ", 0},
                 {{line, line}, "lines left ", 2},
                 {{line, bar, bar}, "bars left lines right ", 3}};
    // One chart goes through all rows, so each row also tests the change from the one before, such
    // as bars that vanish and come back.
    LineBars chart({bar});
    for (const auto& row : cases) {
        chart.show(row.types);
        EXPECT_EQ(chart.views(), row.views);
        EXPECT_EQ(chart.chart.obtainLegendCellSize(), row.legendEntries);
    }
    // Bars come first, whatever the provider's order.
    EXPECT_EQ(chart.chart.obtainLegendLabel(0), "Value 1");
    // The last row was line, bar, bar. Its bars, Value 1 and Value 2, take entries 0 and 1, which
    // leaves entry 2 to the line, Value 0.
    EXPECT_EQ(chart.chart.obtainLegendLabel(2), "Value 0");
    EXPECT_EQ(chart.chart.obtainLegendSymbolStyle(1), CqSymbolStyle::Rectangle);
    EXPECT_EQ(chart.chart.obtainLegendSymbolStyle(2), CqSymbolStyle::Line);
    std::vector<CqColor> colors(3);
    for (std::size_t i = 0; i < colors.size(); ++i)
        EXPECT_TRUE(chart.chart.obtainLegendSymbolColor(i, colors[i]));
    // The line must differ from both bars; whether the bars differ from each other is not asked
    // here.
    EXPECT_FALSE(colors[0] == colors[2] || colors[1] == colors[2]);
}

TEST(LineBarChart, showsTheColorOfLossesInTheLegendWhereAllBarsAreSome)
{
    const CqColor loss = CqBarChartProperty().getBarColorForNegativeValue();
    // The legend takes the color of losses if there is one column of bars, none of them is above
    // zero and at least one is below. A single 2 among them, a second column or nothing but zeros
    // keeps the usual color.
    const struct
    {
        std::vector<double> bars;
        std::size_t columns;
        bool isLoss;
    } cases[] = {
        {{-3, 0, -1}, 1, true}, {{-3, 2, -1}, 1, false}, {{-3, 0, -1}, 2, false}, {{0, 0, 0}, 1, false}};
    LineBars page({bar});
    for (const auto& row : cases) {
        SampleAxisTable table = page.provider.m_table;
        SampleAxisTable::Value bars{"Result", bar, {}, {}};
        for (const double value : row.bars)
            bars.data.push_back({value});
        // Throws out the values of the row before, its line too, and puts in as many equal columns
        // as the row asks for. The categories stay.
        table.values.assign(row.columns, bars);
        table.values.push_back({"Staff", line, {{1}, {2}, {3}}, {}});
        page.provider.m_table = table;
        page.chart.prepareData();
        page.chart.reloadData();
        CqColor color;
        EXPECT_TRUE(page.chart.obtainLegendSymbolColor(0, color));
        EXPECT_EQ(color == loss, row.isLoss) << row.bars[1] << " in " << row.columns;
    }
}

// Else 7.2 degrees would read "7.20 trips".
TEST(LineBarChart, leavesLinesWithoutBarsOnAnAxisThatSaysWhatTheyAre)
{
    using Set = void (*)(CqLineBarChart & chart);
    // A title, a range of its own or a unit on the secondary axis says what the lines measure and
    // keeps them on the right without bars. A decimal separator says nothing of that kind, nor
    // does a unit on the primary axis, so there the lines go left.
    const struct
    {
        const char* what;
        Set set;
        Set unset;
        const char* views;
    } cases[] = {
        {"a title",
         [](CqLineBarChart& chart) { chart.getSecondaryYAxisProperty()->setTitleValue("Degrees"); },
         [](CqLineBarChart& chart) { chart.getSecondaryYAxisProperty()->setTitleValue(""); }, "lines right "},
        {"a range", [](CqLineBarChart& chart) { chart.getSecondaryYAxisProperty()->setAutoAxisRange(false); },
         [](CqLineBarChart& chart) { chart.getSecondaryYAxisProperty()->setAutoAxisRange(true); },
         "lines right "},
        {"a unit", [](CqLineBarChart& chart) { chart.getSecondaryYAxisDataFormat()->setSuffix(" °C"); },
         [](CqLineBarChart& chart) { chart.getSecondaryYAxisDataFormat()->setSuffix(""); }, "lines right "},
        {"figures as everywhere",
         [](CqLineBarChart& chart) {
             chart.getSecondaryYAxisDataFormat()->setDecimalSeparator(
                 CqChartDataFormatDecimalSeparator::Comma);
         },
         [](CqLineBarChart&) {}, "lines left "},
        {"a unit of the bars", [](CqLineBarChart& chart) { chart.getYAxisDataFormat()->setSuffix(" trips"); },
         [](CqLineBarChart&) {}, "lines left "},
    };
    for (const auto& row : cases) {
        // The first chart gets the setting while it has bars and then loses them; the second has
        // only lines from the start and gets the setting afterwards. Both must arrive at the same
        // axis.
        LineBars chart({bar, line}), live({line});
        row.set(chart.chart);
        chart.show({line});
        EXPECT_EQ(chart.views(), row.views) << row.what;
        row.set(live.chart);
        // No data is loaded again here, so the choice of the axis has to follow the settings at
        // layout.
        live.chart.layout();
        EXPECT_EQ(live.views(), row.views) << row.what << " that comes later";
        // Saved while the setting is in force, so that loading it after unset has something to
        // bring back. Where unset does nothing, the lines are on the left all the time.
        const std::string text = live.chart.obtainJsonString();
        row.unset(live.chart);
        live.chart.layout();
        EXPECT_EQ(live.views(), "lines left ") << row.what << " that is gone";
        CqJsonObjectFactory factory;
        live.chart.loadJsonString(text, &factory);
        live.chart.layout();
        EXPECT_EQ(live.views(), row.views) << row.what << " that an undo brings back";
    }
}

// The other one is there, without values.
TEST(LineBarChart, givesTitleAndGridLinesToTheAxisInUse)
{
    LineBars page({bar, line});
    CqAxisProperty& left = *page.chart.getYAxisProperty();
    CqAxisProperty& right = *page.chart.getSecondaryYAxisProperty();
    left.setTitleValue("Trips");
    right.setTitleValue("Degrees");
    // Joins the visible titles in the order of the layer, each with a space after it. The space at
    // the front of the expected texts comes from a visible title without text.
    const auto titles = [&page] {
        page.chart.layout();
        std::string shown;
        for (CqObject* const title : page.chart.getTitleLayer()->getChildren())
            if (title->getVisible())
                shown += dynamic_cast<CqChartLabel&>(*title).getText() + " ";
        return shown;
    };
    EXPECT_EQ(titles(), " Trips Degrees ");
    page.show({bar});
    EXPECT_EQ(titles(), " Trips ");
    page.show({line, line});
    // The lines stay on the right without bars because that axis has a title, and so the title of
    // the left axis goes.
    EXPECT_EQ(titles(), " Degrees ");

    const auto drawLeftHalf =
        [&](bool hasGridLines) { // beside the bars' axis, there are only marks at the right
            right.setShowGridLine(hasGridLines);
            page.chart.layout();
            // Half as wide as the chart, so the marks at the right axis are outside the picture,
            // and only grid lines that run across the plot can change a pixel.
            PixelCanvas canvas(300, 400);
            page.chart.paint(canvas.config(), {0, 0, 300, 400});
            return canvas.pixels();
        };
    // With lines alone, the right axis is the one in use and draws the grid, so its switch must
    // show in the left half. Once bars are back, the same switch must change nothing there.
    EXPECT_NE(drawLeftHalf(true), drawLeftHalf(false));
    page.show({bar, line});
    EXPECT_EQ(drawLeftHalf(true), drawLeftHalf(false));
}

TEST(LineBarChart, showsBarsOfRangesAlsoBesideLines)
{
    LineBars chart({bar, line});
    // A reference, so the edits reach the provider's own table, and the values that show put there
    // stay.
    SampleAxisTable& table = chart.provider.m_table;
    table.type = CqChartDataType::Number;
    table.numbers = {0, 10, 20};
    // Three ranges of 10 on an axis that ends at 30 give each bar about a third of the plot. That
    // is more than 100 of the chart's 600, even after the axes have taken their room.
    table.rangeWidth = 10;
    table.setting.m_hasFixedRange = true;
    table.setting.m_maximum = 30;
    chart.chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
    chart.chart.prepareData();
    chart.chart.reloadData();
    chart.chart.layout();
    auto& bars = dynamic_cast<CqBarChartDataView&>(*chart.chart.getAxisChartDataViews().at(0));
    ASSERT_EQ(bars.getStackedBars().size(), 3u);
    for (const auto& [category, stacked] : bars.getStackedBars())
        EXPECT_GT(stacked->getActualRect().width, 100.0) << category;
}

TEST(LineBarChart, beginsWithTheLastCategoryWhereTheHostWantsThat)
{
    LineBars page({bar, line});
    page.provider.m_table.type = CqChartDataType::Number;
    page.provider.m_table.numbers = {2024, 2025, 2026};
    // Reversed first and then not, so the second round also shows that the order turns back on the
    // same chart.
    for (const bool isReversed : {true, false}) {
        page.provider.m_table.setting.m_settingFlag3 = isReversed;
        page.chart.prepareData();
        page.chart.reloadData();
        page.chart.layout();
        const std::vector<CqAxisChartDataView*> views = page.chart.getAxisChartDataViews();
        // Keyed by the index of the category, so 0 and 2 mean the first and the last one wherever
        // they stand on the screen.
        const auto& bars = dynamic_cast<const CqBarChartDataView&>(*views.at(0)).getStackedBars();
        const CqLineSegment& points =
            *dynamic_cast<const CqLineChartDataView&>(*views.at(1)).getLines()->getLineSegmentAtIndex(0);
        // The way from the first category to the last, negative if the last stands at the left.
        // Bars and points are checked separately, as a line that kept its direction would belong
        // to the wrong bars.
        const double barsRun = bars.at(2)->getActualRect().x - bars.at(0)->getActualRect().x;
        const int pointsRun = points.getPointAtIndex(2)->getRect().x - points.getPointAtIndex(0)->getRect().x;
        EXPECT_EQ(barsRun < 0.0, isReversed);
        EXPECT_EQ(pointsRun < 0, isReversed);
    }
}

// A target of 59 would stand below the 55 of its bar.
TEST(LineBarChart, showsNoFigureOfALineOnTheWrongSideOfThatOfItsBar)
{
    LineBars chart({bar, line});
    // One flag for each value, so the figures of both the bars and the line are on.
    chart.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
    int both = 0;
    // Moves the target of the middle category past its bar of 55 in steps of 1, from 30 to 79, so
    // that it also comes so close that the two labels compete for one place.
    for (int target = 30; target < 80; ++target) {
        SampleAxisTable& table = chart.provider.m_table;
        table.values[0].data = {{80}, {55}, {80}};
        table.values[1].data = {{80}, {static_cast<double>(target)}, {20}};
        chart.chart.prepareData();
        chart.chart.reloadData();
        chart.chart.layout();
        const auto& bars = dynamic_cast<CqBarChartDataView&>(*chart.chart.getAxisChartDataViews().at(0));
        const auto& lines = dynamic_cast<CqLineChartDataView&>(*chart.chart.getAxisChartDataViews().at(1));
        CqLinePoint& point = *lines.getLines()->getLineSegmentAtIndex(0)->getPointAtIndex(1);
        // Looked up by its text, since the label may be missing where there was no room for it.
        const auto ofBar = std::ranges::find(bars.getLabels(), "55", &CqLabel::getText);
        // Without both labels there is nothing to compare, and a target of 55 has no right side.
        if (ofBar == bars.getLabels().end() || !point.getLabel()->getVisible() || target == 55)
            continue;
        ++both;
        const auto heightOf = [&chart](CqLabel& label) {
            // The labels have different parents, so both heights are taken in the coordinates of
            // the chart. There y grows downwards, and the smaller one stands higher.
            return label.translatePointToParent({}, &chart.chart).y;
        };
        EXPECT_EQ(heightOf(*point.getLabel()) < heightOf(**ofBar), target > 55) << target;
    }
    // Of the 49 targets other than 55, more than 30 must show both labels. Otherwise hiding one of
    // them each time would pass.
    EXPECT_GT(both, 30);
}

// What the user wants for bars stays, and is saved, while there are only lines.
TEST(LineBarChart, keepsTheStackingOfBarsWhileThereAreOnlyLines)
{
    LineBars chart({line, line, line});
    CqAxisProperty& axis = *chart.chart.getYAxisProperty();
    // The top of the axis tells whether the values were stacked: 2 is the largest of them, 3 their
    // sum.
    const auto height = [&chart, &axis] { return chart.chart.obtainAxisCacheData(&axis)->m_axisMaxValue; };
    EXPECT_EQ(height(), 2.0);
    axis.setIsStacked(true);
    chart.chart.layout();
    // The property still says stacked, though the axis of the lines ignores it. Clearing it there
    // would lose what was set for bars.
    EXPECT_TRUE(axis.getIsStacked());
    EXPECT_EQ(height(), 2.0);
    chart.show({bar, bar, bar});
    // The setting acts as soon as there are bars, without being made again.
    EXPECT_EQ(height(), 3.0);
    chart.show({line, line, line});
    EXPECT_TRUE(axis.getIsStacked());
    EXPECT_EQ(height(), 2.0);
}

TEST(LineBarChart, neverStacksLines)
{
    // The bar has 0 and the lines have 1 and 2, so the right axis ends at 2 unless the lines are
    // added up to 3.
    LineBars chart({bar, line, line});
    CqAxisProperty& axis = *chart.chart.getSecondaryYAxisProperty();
    axis.setIsStacked(true);
    // Shares of 100 percent are a second way to stack and would give the axis another top, so both
    // are tried.
    for (const bool is100Percent : {false, true}) {
        axis.setIs100PercentStacked(is100Percent);
        chart.chart.layout();
        EXPECT_EQ(chart.chart.obtainAxisCacheData(&axis)->m_axisMaxValue, 2.0);
    }
    chart.show({bar, line, line});
    // New data must not clear the setting either, even though it has no effect on lines.
    EXPECT_TRUE(axis.getIsStacked());
}

TEST(LineBarChart, showsOrHidesTheLabelsOfAllBarsOnce)
{
    LineBars chart({bar, line, bar});
    const auto shownAfter = [&chart](const std::string& text) {
        // Loads single properties into the chart as it is, so each call below starts from the list
        // that the one before left.
        chart.chart.loadJsonStringProperties(text, nullptr);
        chart.chart.reloadData();
        return chart.chart.m_valueShownList;
    };
    // The list follows the order of the chart, bars first. For bar, line, bar the entries 0 and 1
    // are the bars and entry 2 is the line, which stays off.
    EXPECT_EQ(shownAfter(R"({"m_useAllBarSelection": true})"), std::vector<bool>({true, true, false}));
    // The choice for all bars has done its work and must not act again, or the second bar, off in
    // this list, would come back on.
    EXPECT_EQ(shownAfter(R"({"m_valueShownList": [true, false, true]})"),
              std::vector<bool>({true, false, true}));
    // With the reset, both bars go off, while the line keeps the flag from the list before.
    EXPECT_EQ(shownAfter(R"({"m_useAllBarSelection": true, "m_resetAllBarSelection": true})"),
              std::vector<bool>({false, false, true}));
}

TEST(LineBarChart, givesLinesTheSettingsOfBars)
{
    LineBars chart({bar, line});
    chart.chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    // Set for the bars alone, but the lines must follow, since both share the same categories.
    EXPECT_EQ(chart.chart.getLineChartProperty()->getDataDensity(), CqChartDataDensity::Compact);
    EXPECT_EQ(chart.chart.getXAxisProperty()->getTickLabelIntervalMode(), CqAxisTickLabelIntervalMode::Auto);
    chart.chart.loadJsonStringProperties(
        R"({"m_dataLabelPositiveColor": {"R": 1, "G": 2, "B": 3, "A": 1.0}})", nullptr);
    EXPECT_EQ(chart.chart.getLineChartProperty()->getDataLabelPositiveColor(), CqColor(1, 2, 3));

    // What the lines got themselves stays, whenever that was.
    chart.chart.getLineChartProperty()->setDataLabelPositiveColor({4, 5, 6});
    // Loads the data anew, which must not copy the color of the bars over the one that the lines
    // got themselves.
    chart.show({bar, line});
    EXPECT_EQ(chart.chart.getLineChartProperty()->getDataLabelPositiveColor(), CqColor(4, 5, 6));
    // Here the lines get a color before there is a provider or any data. The first load must still
    // tell it from what they take over from the bars, such as the density.
    CqLineBarChart early;
    early.getLineChartProperty()->setDataLabelNegativeColor({7, 8, 9});
    early.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    early.setDataProvider(&chart.provider);
    early.prepareData();
    early.reloadData();
    EXPECT_EQ(early.getLineChartProperty()->getDataLabelNegativeColor(), CqColor(7, 8, 9));
    EXPECT_EQ(early.getLineChartProperty()->getDataDensity(), CqChartDataDensity::Compact);
}

TEST(LineBarChart, showsNewColorsOfTheValuesOfLines)
{
    LineBars chart({bar, line});
    CqLineChartProperty& property = *chart.chart.getLineChartProperty();
    // Runs only layout before it reads the color, so a new one has to reach the existing points
    // without loading data again.
    const auto color = [&chart] {
        chart.chart.layout();
        auto& lines = dynamic_cast<CqLineChartDataView&>(*chart.chart.getAxisChartDataViews().at(1));
        return lines.getLines()->getLineSegmentAtIndex(0)->getPointAtIndex(0)->getLabelColor();
    };
    property.setUseCustomizeDataLabelColor(true);
    EXPECT_EQ(color(), property.getDataLabelPositiveColor());
    property.setDataLabelPositiveColor({1, 2, 3});
    EXPECT_EQ(color(), CqColor(1, 2, 3));
}

TEST(LineBarChart, savesTheLabelColorsOfLines)
{
    const auto colorsOf = [](const CqLineBarChart& chart) {
        const CqLineChartProperty& lines = *chart.getLineChartProperty();
        EXPECT_TRUE(lines.getUseCustomizeDataLabelColor());
        return std::pair(lines.getDataLabelPositiveColor(), lines.getDataLabelNegativeColor());
    };
    LineBars saved({bar, line});
    // Set for the bars only. The lines take over this switch and the negative color, while their
    // positive color is their own.
    saved.chart.getBarChartProperty()->setUseCustomizeDataLabelColor(true);
    saved.chart.getBarChartProperty()->setDataLabelPositiveColor({1, 2, 3});
    saved.chart.getBarChartProperty()->setDataLabelNegativeColor({1, 2, 3});
    saved.chart.getLineChartProperty()->setDataLabelPositiveColor({4, 5, 6});
    std::string text = saved.chart.obtainJsonString();

    CqJsonObjectFactory factory;
    // Starts without values, so the settings are loaded before there is any line to use them and
    // must last until show brings data.
    LineBars read({});
    EXPECT_TRUE(read.chart.loadJsonString(text, &factory));
    read.show({bar, line});
    // The positive color is the lines' own, the negative one that of the bars.
    EXPECT_EQ(colorsOf(read.chart), std::pair(CqColor(4, 5, 6), CqColor(1, 2, 3)));

    // Older texts know only the bars.
    for (const std::string key : {"m_lineUseCustomize", "m_lineDataLabelPositive", "m_lineDataLabelNegative"})
        text.replace(text.find(key), 6, "m_once");
    // With "m_once" for "m_line", the three keys of the lines are unknown, and the colors must
    // come from the bars, even though this chart had (4, 5, 6) from the text before. If a key were
    // not in the text at all, replace would throw and the test would fail.
    EXPECT_TRUE(read.chart.loadJsonString(text, &factory));
    EXPECT_EQ(colorsOf(read.chart), std::pair(CqColor(1, 2, 3), CqColor(1, 2, 3)));
}

// Bars have their places first. Only a highlight, which the pointer soon takes along, hides one of theirs.
TEST(LineBarChart, putsNoLabelOfALineOverThatOfABar)
{
    LineBars chart({line, bar});
    chart.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
    chart.chart.layout();
    const std::vector<CqAxisChartDataView*> views = chart.chart.getAxisChartDataViews();
    auto& bars = dynamic_cast<CqBarChartDataView&>(*views.at(0));
    CqLines& lines = *dynamic_cast<CqLineChartDataView&>(*views.at(1)).getLines();
    CqLinePoint& point = *lines.getLineSegmentAtIndex(0)->getPointAtIndex(1);
    CqLabel& ofLine = *point.getLabel();
    CqLabel& ofBar = *bars.getLabels().at(1);
    // Lays the chart out first, as that is where labels that collide are hidden or shown again,
    // and then tells which of the two is left.
    const auto shown = [&] {
        chart.chart.layout();
        return std::string(ofBar.getVisible() ? "bar " : "") + (ofLine.getVisible() ? "line" : "");
    };
    EXPECT_EQ(shown(), "bar line");
    // The label of the bar is put exactly where that of the line is. The two have different
    // parents, so the rectangle is first turned into the coordinates of the bars.
    ofBar.setRect(bars.translateRect(ofLine.getRect(), &point, &bars)); // as if only the bars had changed
    EXPECT_EQ(shown(), "bar ");
    // A highlight turns the order round: the label of the point is shown and that of the bar gives
    // way. Taking it off must bring the bar's label back.
    lines.setHighlightedForPoint(&point, true);
    EXPECT_EQ(shown(), "line");
    lines.setHighlightedForPoint(&point, false);
    EXPECT_EQ(shown(), "bar ");
}

// Those of bars may stand so close that their lines of text overlap.
TEST(LineBarChart, putsNoLabelOfALineOverThoseOfCrowdedBars)
{
    LineBars chart({bar, line});
    chart.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
    SampleAxisTable& table = chart.provider.m_table;
    table.categories = {"a", "b", "c", "d", "e", "f", "g", "h", "i"};
    table.values[0].data = {{126.15}, {3201.49}, {690.67}, {56.3},  {304.53},
                            {723.03}, {992.17},  {35.8},   {494.52}};
    table.values[1].data = {{3.8}, {185.45}, {39.71}, {6.55}, {11.53}, {58.99}, {112.88}, {2.7}, {10.36}};
    chart.chart.prepareData();
    chart.chart.reloadData();
    const std::vector<CqAxisChartDataView*> views = chart.chart.getAxisChartDataViews();
    auto& bars = dynamic_cast<CqBarChartDataView&>(*views.at(0));
    const CqLines& lines = *dynamic_cast<CqLineChartDataView&>(*views.at(1)).getLines();
    // Goes through 36 heights from 120 to 295 without loading data again. Each one moves the
    // labels against each other, so a collision that shows at a single height is found too.
    for (int height = 120; height < 300; height += 5) {
        chart.chart.setRect({0, 0, 300, height});
        chart.chart.layout();
        for (CqLinePoint* const point : lines.getLineSegmentAtIndex(0)->getPoints()) {
            CqLabel& ofLine = *point->getLabel();
            // Compares only the space of the digits, since the rectangles of two labels may
            // overlap while their figures do not touch. Both have to be in the coordinates of the
            // bars for that.
            const CqRect digits = cqDigitsOf(bars.translateRect(ofLine.getRect(), point, &bars));
            for (CqLabel* const ofBar : bars.getLabels())
                EXPECT_FALSE(ofLine.getVisible() && cqIntersectsRect(digits, cqDigitsOf(ofBar->getRect())))
                    << ofLine.getText() << " over " << ofBar->getText() << " at " << height;
        }
    }
}

namespace
{

/// Letters that lines cover, and those that stand before one.
struct Letters
{
    // Both fields count pixels, not characters.
    int covered = 0;
    int inFront = 0;
};

// Paints the page twice, with the lines and without them, and compares the pixels at the labels of
// the bars. There is no layout in between, so the labels stand at the same place in both pictures
// and any difference comes from the lines.
Letters compareWithLines(LineBars& page)
{
    constexpr CqRect all{0, 0, 600, 400};
    const std::vector<CqAxisChartDataView*> views = page.chart.getAxisChartDataViews();
    PixelCanvas withLines(all.width, all.height), without(all.width, all.height);
    page.chart.paint(withLines.config(), all);
    views.at(1)->setVisible(false);
    page.chart.paint(without.config(), all);
    // Visible again, so that the page leaves as it came.
    views.at(1)->setVisible(true);

    Letters letters;
    for (CqLabel* const label : dynamic_cast<CqBarChartDataView&>(*views.at(0)).getLabels()) {
        const CqRect place = cqDigitsOf(views.at(0)->translateRectToParent(label->getRect(), &page.chart));
        const CqColor color = label->obtainPaintedColor();
        // The canvas gives a pixel as six hex digits, so the color is written the same way; red
        // 255, green 128 and blue 0 make "ff8000".
        char letter[8];
        std::snprintf(letter, sizeof letter, "%02x%02x%02x", color.R, color.G, color.B);
        for (int y = place.y; y < cqMaxY(place); ++y)
            for (int x = std::max(place.x, 1); x < std::min(cqMaxX(place), all.width - 1); ++x) {
                // Only pixels in the full color of the text count as letters. Ground and blended
                // edges are skipped, as lines may well change those.
                if (without.at(x, y) != letter)
                    continue;
                letters.covered += withLines.at(x, y) != letter;
                // The letter itself is unchanged here but a pixel next to it is not, so a line
                // passes behind it. This reads x - 1 and x + 1, which is why the loop leaves out
                // the first and the last column.
                letters.inFront += withLines.at(x - 1, y) != without.at(x - 1, y)
                    || withLines.at(x + 1, y) != without.at(x + 1, y);
            }
    }
    return letters;
}

} // namespace

// A marker would hide a digit.
TEST(LineBarChart, writesTheFiguresOfBarsInFrontOfItsLines)
{
    // Few categories fit the plot, 80 are scrolled by 95, and 150 stand close together with
    // compact density.
    const struct
    {
        const char* name;
        int categories;
        CqChartDataDensity density;
        int offset;
    } cases[] = {{"few", 6, CqChartDataDensity::Medium, 0},
                 {"scrolled", 80, CqChartDataDensity::Medium, 95},
                 {"thin", 150, CqChartDataDensity::Compact, 0}};
    for (const auto& row : cases) {
        LineBars page({bar, line});
        page.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
        page.chart.getBarChartProperty()->setDataDensity(row.density);
        SampleAxisTable& table = page.provider.m_table;
        table.categories.clear();
        table.values[0].data.clear();
        table.values[1].data.clear();
        for (int i = 0; i < row.categories; ++i) {
            table.categories.push_back("c" + std::to_string(i));
            // Multiplication and remainder go first: for i = 8 this is 40 + 56 % 50 = 46. The line
            // lies 2 above each bar, so that it runs where the figures of the bars stand.
            table.values[0].data.push_back({40.0 + i * 7 % 50});
            table.values[1].data.push_back({42.0 + i * 7 % 50});
        }
        page.chart.prepareData();
        page.chart.reloadData();
        page.chart.layout();
        // Set between two layouts, so that the second one places the labels for the part that is
        // now in view.
        page.chart.obtainScrollViews().at(0)->setContentOffsetX(row.offset);
        page.chart.layout();
        const Letters letters = compareWithLines(page);
        EXPECT_EQ(letters.covered, 0) << row.name;
        // Proves that lines do pass behind figures. Without it, no covered letter could also mean
        // that the two never met.
        EXPECT_GT(letters.inFront, 10) << row.name;
    }
}

// Those of bars that end just below a target have its markers behind them, also where a click changes the page.
TEST(LineBarChart, writesFiguresOfBarsThatCanBeReadOnMarkers)
{
    constexpr CqRect all{0, 0, 600, 400};
    constexpr CqColor light{255, 255, 255}, dark{20, 24, 30};
    // Lays the page out on the first background, changes to the second and returns the colors of
    // the bars' labels. With laysOut, a new layout is also asked for explicitly after the change.
    const auto colorsOn = [&](CqColor first, CqColor second, bool laysOut) {
        LineBars page({bar, line});
        page.diagram->setRect(all);
        page.chart.setBackgroundColor(first);
        page.chart.loadJsonString(R"({"m_valueShownList":[true,false]})", nullptr);
        // Both axes end at 10, so bars and targets can be compared by their figures: 6.9 is just
        // below 7.4 and 7.1 just below 7.6, which puts those markers behind the labels.
        page.chart.getSecondaryYAxisProperty()->setAutoAxisRange(false);
        page.chart.getSecondaryYAxisProperty()->setCustomMaxAxisValue(10.0);
        page.chart.getYAxisProperty()->setAutoAxisRange(false);
        page.chart.getYAxisProperty()->setCustomMaxAxisValue(10.0);
        SampleAxisTable& table = page.provider.m_table;
        table.values[0].data = {{6.9}, {7.1}, {3.0}};
        table.values[1].data = {{7.4}, {7.6}, {7.5}};
        page.chart.prepareData();
        page.chart.reloadData();
        page.chart.layout();
        page.chart.setBackgroundColor(second);
        if (laysOut)
            page.chart.setRequireToVerifyLayout(true);
        page.chart.layout();
        PixelCanvas canvas(all.width, all.height);
        page.chart.paint(canvas.config(), all);

        const std::vector<CqAxisChartDataView*> views = page.chart.getAxisChartDataViews();
        const CqLines& lines = *dynamic_cast<CqLineChartDataView&>(*views.at(1)).getLines();
        const CqColor marker = lines.getLineSegmentAtIndex(0)->getPoints().at(0)->getColor();
        std::string colors;
        for (CqChartLabel* const label : dynamic_cast<CqBarChartDataView&>(*views.at(0)).getLabels()) {
            const CqColor color = label->obtainPaintedColor();
            // The bar of 3 ends far below its target of 7.5, so its label has only the page behind
            // it.
            const bool hasMarker = label->getText() != "3";
            // On a dark page, no light blue can be read on light green, too.
            EXPECT_TRUE(!hasMarker || second == dark || cqStandsOut(color, marker)) << label->getText();
            EXPECT_TRUE(cqStandsOut(color, second)) << label->getText();
            // Red and green are enough to tell whether two runs chose the same colors.
            colors += std::to_string(color.R) + " " + std::to_string(color.G) + ", ";
        }
        return colors;
    };
    // At least one label must be there, or all the comparisons below would hold for empty texts.
    EXPECT_NE(colorsOn(light, light, false), "");
    // Whichever background came first, the colors must be those of a page that had the final one
    // from the start, with and without the extra layout.
    for (const CqColor page : {light, dark})
        for (const bool laysOut : {false, true})
            EXPECT_EQ(colorsOn(page == light ? dark : light, page, laysOut), colorsOn(page, page, false));
}

// Half on a light bar and half on a dark page, no colour can be read. Where another place is free, the end of a bar
// shows.
TEST(LineBarChart, writesFiguresOfLinesThatCanBeReadOnDarkPages)
{
    LineBars page({bar, line});
    page.diagram->setBackgroundColor({20, 24, 30});
    page.chart.loadJsonString(R"({"m_valueShownList":[false,true]})", nullptr);
    SampleAxisTable& table = page.provider.m_table;
    table.categories.clear();
    table.values[0].data.clear();
    table.values[1].data.clear();
    for (int i = 0; i < 16; ++i) {
        table.categories.push_back("c" + std::to_string(i));
        table.values[0].data.push_back({500.0 + i * 7 % 50});
        // Remainder first, then times 110: i = 1 gives 1000 + 13 * 110 = 2430. As 13 and 16 share
        // no factor, each of the 16 steps from 1000 to 2650 comes once, and neighbours differ a
        // lot.
        table.values[1].data.push_back({1000.0 + i * 13 % 16 * 110});
    }
    page.chart.prepareData();
    page.chart.reloadData();
    page.chart.layout();
    PixelCanvas canvas(600, 400);
    page.diagram->setRect({0, 0, 600, 400});
    // Painted from the diagram, as the dark background is set there and not on the chart.
    page.diagram->paint(canvas.config(), {0, 0, 600, 400});

    const std::vector<CqAxisChartDataView*> views = page.chart.getAxisChartDataViews();
    const CqLines& lines = *dynamic_cast<CqLineChartDataView&>(*views.at(1)).getLines();
    int onBars = 0;
    for (CqLinePoint* const point : lines.getLineSegmentAtIndex(0)->getPoints()) {
        CqLabel& label = *point->getLabel();
        if (!label.getVisible())
            continue;
        // In the coordinates of the diagram, which are those of the canvas.
        const CqRect digits = cqDigitsOf(point->translateRectToParent(label.getRect(), page.diagram));
        // Counts how often each color occurs behind and in the figure, to find out what it is
        // really written on.
        std::map<std::string, int> colors;
        for (int x = digits.x; x < cqMaxX(digits); ++x)
            for (int y = digits.y; y < cqMaxY(digits); ++y)
                ++colors[canvas.at(x, y)];
        const CqColor text = label.obtainPaintedColor();
        for (const auto& [name, count] : colors) {
            // Takes the six hex digits apart again: "ff8000" gives 255, 128 and 0.
            const int rgb = std::stoi(name, nullptr, 16);
            const CqColor ground(rgb >> 16, rgb >> 8 & 255, rgb & 255);
            // A color counts as ground if it fills more than a sixth of the place and is not that
            // of the text. In a place of 30 by 10 that is more than 50 pixels, so thin lines and
            // blended edges do not count.
            const bool isGround = 6 * count > digits.width * digits.height && ground != text;
            EXPECT_TRUE(!isGround || cqStandsOut(text, ground)) << label.getText() << " on " << name;
        }
        onBars += cqIntersectsRect(
            digits, views.at(0)->translateRectToParent(views.at(0)->getBoundingRect(), page.diagram));
    }
    // More than half of the 16 labels have to meet the rectangle of the bars' view, else the test
    // would say little about figures on bars.
    EXPECT_GT(onBars, 8);
}

// They are children of the hidden view, and stay there until bars come back.
TEST(LineBarChart, writesNoFiguresOfBarsThatHaveGone)
{
    LineBars former({bar, line}), other({line});
    // The labels of the bars must have been laid out once, or there would be nothing left behind
    // after the bars have gone.
    former.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
    former.chart.layout();
    former.show({line});
    const auto draw = [](LineBars& page) {
        // Only one value is left, the line, so the list has one flag. Both pages get it, so they
        // differ only in what they showed before.
        page.chart.loadJsonString(R"({"m_valueShownList":[true]})", nullptr);
        page.chart.layout();
        PixelCanvas canvas(600, 400);
        page.chart.paint(canvas.config(), {0, 0, 600, 400});
        return canvas.pixels();
    };
    // Compares every pixel: a figure left over from the former bars would make the pictures
    // differ.
    EXPECT_EQ(draw(former), draw(other));
}

// In a scrolled plot, its top is kept for those of lines.
TEST(LineBarChart, tellsItsLargestBarWhereNoLineHasFigures)
{
    LineBars page({bar, line});
    SampleAxisTable& table = page.provider.m_table;
    table.categories.assign(80, "c");
    table.values[0].data.assign(80, {700e6});
    table.values[1].data.assign(80, {500e6});
    // One bar stands out from 79 equal ones, so its label is easily told by its text.
    table.values[0].data[5] = {990e6};
    page.chart.prepareData();
    page.chart.reloadData();
    page.chart.layout();
    const auto tellsLargest = [&page](const char* shownValues) {
        page.chart.loadJsonString(shownValues, nullptr);
        page.chart.layout();
        auto& bars = dynamic_cast<CqBarChartDataView&>(*page.chart.getAxisChartDataViews().at(0));
        // Exactly one label must have this text; none means that it had to give way.
        return std::ranges::count(bars.getLabels(), "990,000,000", &CqChartLabel::getText) == 1;
    };
    EXPECT_TRUE(tellsLargest(R"({"m_valueShownList":[true,false]})"));
    EXPECT_FALSE(tellsLargest(R"({"m_valueShownList":[true,true]})"));
    // Once the figures of the line are off again, the label has to come back without new data.
    EXPECT_TRUE(tellsLargest(R"({"m_valueShownList":[true,false]})"));
}

// On its ground, that of a peak would take their place.
TEST(LineBarChart, tellsPeaksWhereNoLineHasFigures)
{
    LineBars page({bar, line});
    page.chart.setRect({0, 0, 300, 200});
    page.chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    SampleAxisTable& table = page.provider.m_table;
    table.categories.assign(14, "c");
    table.values[0].data.assign(14, {20400.0});
    table.values[1].data.assign(14, {45000.0});
    // Two peaks among bars of 20,400. The smaller one, 48,813, is looked for below, as it is not
    // the largest bar and so cannot be shown for that reason.
    table.values[0].data[1] = {49787.0};
    table.values[0].data[8] = {48813.0};
    page.chart.prepareData();
    page.chart.reloadData();
    for (const bool haveLinesFigures : {false, true}) {
        page.chart.loadJsonString(haveLinesFigures ? R"({"m_valueShownList":[true,true]})"
                                                   : R"({"m_valueShownList":[true,false]})",
                                  nullptr);
        page.chart.layout();
        auto& bars = dynamic_cast<CqBarChartDataView&>(*page.chart.getAxisChartDataViews().at(0));
        // The negated flag counts as a number here: one label without figures of the line, none
        // with them.
        EXPECT_EQ(std::ranges::count(bars.getLabels(), "48,813", &CqChartLabel::getText), !haveLinesFigures);
    }
}

// The figures of bars have the places beside its points.
TEST(LineBarChart, tellsTheOnlyFigureOfALineBesideThoseOfARanking)
{
    using enum CqAxisChartValueOption;
    LineBars page({bar, line});
    page.chart.setRect({0, 0, 480, 320});
    page.chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
    SampleAxisTable& table = page.provider.m_table;
    table.categories.assign(5, "c");
    table.values[0].data = {{801}, {761}, {447}, {413}, {225}};
    table.values[1].data = {{648}, {631}, {531}, {351}, {182}};
    page.chart.prepareData();
    page.chart.reloadData();
    // Lists the visible figures of the line in the order of its points, so the maximum at the
    // first point comes before the minimum at the last.
    const auto tell = [&page](CqAxisChartValueOption option) {
        page.chart.getLineChartProperty()->setValueOption(option);
        page.chart.layout();
        auto& lines = dynamic_cast<CqLineChartDataView&>(*page.chart.getAxisChartDataViews().at(1));
        std::string told;
        for (CqLinePoint* const point : lines.getLines()->getLineSegmentAtIndex(0)->getPoints())
            told += point->getLabel()->getVisible() ? point->getLabel()->getText() + ' ' : "";
        return told;
    };
    EXPECT_EQ(tell(MinOnly), "182 ");
    EXPECT_EQ(tell(MaxOnly), "648 ");
    EXPECT_EQ(tell(MinMax), "648 182 ");
    // Now the last two points share the minimum of 182. The table belongs to the provider, so the
    // chart learns of this only when the data is prepared and loaded again.
    table.values[1].data = {{648}, {631}, {531}, {182}, {182}};
    page.chart.prepareData();
    page.chart.reloadData();
    EXPECT_EQ(tell(MinOnly), "182 ") << "once is enough";
}
