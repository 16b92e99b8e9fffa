/*
 * Runs a scatter chart against a table held in memory and checks sizes, places, colours, hit
 * testing, labels and painted pixels. A fixture wires provider, context, diagram and chart
 * together. Tests change the provider's table or the chart's properties, then call load() for new
 * data or just layout() for new settings, and read the result from the plot area. Points there are
 * ordered by falling size, not by record, so an index means a rank; records without sizes keep
 * their order. Some tests also host the diagram in a window and move a simulated pointer.
 */
#include "SampleAxisProvider.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartResetType.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/scatter/CqScatterChartDataPath.h"
#include "charts/scatter/CqScatterChartDataView.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "charts/scatter/CqScatterPlotArea.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqColorModels.h"
#include "foundation/CqGeometry.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "host/ViewWindow.h"
#include "scene/CqRetirement.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqSymbol.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace
{

using Record = SampleAxisTable::Record;

// Builds a numeric table with one value column. The size label is set by default; tests clear it
// to get a chart without sizes.
SampleAxisTable tableOf(std::vector<Record> records)
{
    SampleAxisTable table;
    table.type = CqChartDataType::Number;
    table.values = {{"Sales", CqAxisChartType::Scatter, {}, {}}};
    table.xLabel = "Cost";
    table.sizeLabel = "Target";
    // Must run before the records are moved away below. Here strtod turns "" and "n/a" into 0 and
    // "nan" into NaN, while the texts in the records stay as they are.
    for (const Record& record : records)
        table.numbers.push_back(std::strtod(record.x.c_str(), nullptr));
    table.records = std::move(records);
    return table;
}

// Makes the data views callable from outside, as the fixture reaches the plot area through them.
class OpenChart : public CqScatterChart
{
public:
    using CqAxisChartBase::getAxisChartDataViews;
};

// Fixture with a chart of 600 by 400 that is loaded once on construction. Whoever changes
// provider.m_table afterwards has to call load() before looking at the chart.
struct Bubbles
{
    explicit Bubbles(SampleAxisTable table) : provider(std::move(table))
    {
        context.addDiagram(diagram);
        diagram->addChild(&chart);
        chart.setRect({0, 0, 600, 400});
        chart.setDataProvider(&provider);
        load();
    }
    // Fetches the data again and places the bubbles. The layout comes last since it works on what
    // the two calls before it have read.
    void load()
    {
        chart.prepareData();
        chart.reloadData();
        chart.layout();
    }
    // Takes the first data view. It throws where there is none or where it is of another type, so
    // a wrong setup ends the test instead of reading a bad object.
    CqScatterChartDataView& view()
    {
        return dynamic_cast<CqScatterChartDataView&>(*chart.getAxisChartDataViews().at(0));
    }
    CqScatterPlotArea& area() { return *view().getPlotArea(); }
    // The index is the rank by falling size: with sizes 5, 30 and 12, index 2 is the record of
    // size 5. It must be below the number of points, as getPointAtIndex gives null beyond that and
    // the result is dereferenced.
    CqScatterPoint& bubble(std::size_t index) { return *area().getPointAtIndex(index); }
    const CqAxisChartAxisCacheData& x() { return *chart.obtainAxisCacheData(chart.getXAxisProperty()); }
    const CqAxisChartAxisCacheData& y() { return *chart.obtainAxisCacheData(chart.getYAxisProperty()); }
    // Takes a place in the plot area's coordinates and converts it to those of the chart, which
    // highlight() expects. No window or pointer event is involved.
    void hover(CqPoint pointInArea)
    {
        CqEvent event;
        event.setMousePoint(chart.translatePoint(pointInArea, &area(), &chart));
        chart.highlight(event);
    }

    // Declared before the context and thus destroyed after it, as the chart is given its address.
    SampleAxisProvider provider;
    CqContext context;
    // The constructor hands the diagram to the context and the chart to the diagram; this struct
    // deletes neither.
    CqDiagram* diagram = new CqDiagram;
    OpenChart& chart = *new OpenChart;
};

} // namespace

// Bubbles need room at the ends of their axes, which always show 0. An axis never gets
// shorter by that.
TEST(ScatterChart, givesBubblesRoomAlongTheAxes)
{
    // The room is a tenth of the distance from 0 at either end: 9 becomes 9.9, and -4 to 6 becomes
    // -4.4 to 6.6, not -5 to 7. Without sizes the ends stay at the data. In the last row, "nan"
    // and "inf" must not move the range, and "12 kg" is read as 12.
    const struct
    {
        std::vector<std::string> values;
        bool hasSizes;
        double min, max;
    } cases[] = {{{"5", "7", "9"}, true, 0.0, 9.9},
                 {{"-4", "6"}, true, -4.4, 6.6},
                 {{"-4", "6"}, false, -4.0, 6.0},
                 {{"nan", "inf", "12 kg"}, false, 0.0, 12.0}};
    for (const auto& row : cases) {
        std::vector<Record> records;
        for (const std::string& value : row.values)
            records.push_back({value, value, "1"});
        SampleAxisTable table = tableOf(records);
        table.sizeLabel = row.hasSizes ? "Target" : "";
        Bubbles chart(table);
        EXPECT_DOUBLE_EQ(chart.y().m_minValue, row.min) << row.values[0];
        EXPECT_DOUBLE_EQ(chart.y().m_maxValue, row.max) << row.values[0];
    }

    // With a fixed range from 10 to 20, the room is a tenth of that span: 20 + 1 = 21, not 22. The
    // lower end stays at 10, although a record lies on it.
    SampleAxisTable table = tableOf({{"10", "1", "1"}, {"20", "1", "1"}});
    table.setting.m_hasFixedRange = true;
    table.setting.m_minimum = 10.0;
    table.setting.m_maximum = 20.0;
    Bubbles chart(table);
    EXPECT_EQ(chart.x().m_minValue, 10.0);
    EXPECT_EQ(chart.x().m_maxValue, 21.0);
}

TEST(ScatterChart, growsBubblesWithTheirSizesAndPutsSmallOnesOnTop)
{
    // Neither "abc" nor "" is a number, so the expected range of sizes is 0 to 30.
    Bubbles chart(tableOf({{"1", "1", "abc"}, {"5", "5", "30"}, {"9", "9", ""}, {"3", "3", "15"}}));
    EXPECT_EQ(chart.chart.getMinZ(), 0.0);
    EXPECT_EQ(chart.chart.getMaxZ(), 30.0);
    const int side = std::min(chart.view().getRect().width, chart.view().getRect().height);
    // The largest diameter is 16 pixels plus 84 for every 300 of the plot's shorter side, rounded
    // up. A side of 300 gives 100.
    const int largest = static_cast<int>(std::ceil(84.0 * side / 300.0)) + 16;
    // Children are painted in order, so the largest comes first and small ones end up on top of
    // it.
    const std::vector<CqObject*>& children = chart.area().getChildren();
    ASSERT_EQ(children.size(), 4u);
    EXPECT_EQ(children[0]->getRect().width, largest);
    // The diameter, not the area, grows evenly with the size: 15 is half of 30 and gets half of
    // what is added to 16. With a largest of 100 that is 84 / 2 + 16 = 58. One pixel is left for
    // rounding.
    EXPECT_NEAR(children[1]->getRect().width, (largest - 16) / 2 + 16, 1);
    EXPECT_EQ(children[2]->getRect().width, 16);

    // Where all sizes are the same, none is large.
    chart.provider.m_table = tableOf({{"1", "1", "8"}, {"5", "5", "8"}});
    chart.load();
    EXPECT_EQ(chart.bubble(0).getRect().width, 16);
}

/// `count` records all over the axes.
SampleAxisTable spread(int count, int groups, bool hasSizes)
{
    std::vector<Record> records;
    for (int i = 0; i < count; ++i)
        records.push_back({std::to_string(i * 37 % 101), std::to_string(i * 53 % 97), std::to_string(i % 11),
                           static_cast<std::size_t>(i % groups)});
    SampleAxisTable table = tableOf(records);
    table.sizeLabel = hasSizes ? "Target" : "";
    for (int i = 0; i < groups; ++i)
        table.groups.push_back(std::to_string(i));
    return table;
}

// Else hundreds are one blob.
TEST(ScatterChart, shrinksTheSmallestOfManyBubbles)
{
    // The number of records per group matters, not just the total: 3000 in two groups get 7 pixels
    // where one group gets 6. It is the same with and without sizes.
    const struct
    {
        int count, groups, smallest;
    } cases[] = {{40, 1, 16}, {400, 1, 10}, {3000, 1, 6}, {3000, 2, 7}};
    for (const auto& row : cases)
        for (const bool hasSizes : {false, true}) {
            Bubbles chart(spread(row.count, row.groups, hasSizes));
            // The last index has the lowest rank and so the smallest diameter.
            EXPECT_EQ(chart.bubble(row.count - 1).getRect().width, row.smallest) << row.count;
            // Shrinking must not stick: with 20 records left, the same chart goes back to 16
            // pixels.
            chart.provider.m_table.records.resize(20);
            chart.load();
            EXPECT_EQ(chart.bubble(19).getRect().width, 16) << row.count;
        }

    // Those that nobody sees don't count.
    Bubbles chart(spread(3000, 1, false));
    // Up to 10 on both axes, roughly 3000 * 11/101 * 11/97, or 37 bubbles, remain in sight.
    for (CqAxisProperty* axis : {chart.chart.getXAxisProperty(), chart.chart.getYAxisProperty()}) {
        axis->setCustomMaxAxisValue(10.0);
        axis->setAutoAxisRange(false);
    }
    // No new data is read here: the layout alone has to count the visible bubbles again and
    // enlarge them.
    chart.chart.layout();
    EXPECT_GT(chart.bubble(0).getRect().width, 6);
    // Records without a y have no place and must not count either, which leaves at most 20.
    for (std::size_t i = 20; i < 3000; ++i)
        chart.provider.m_table.records[i].y.clear();
    chart.load();
    EXPECT_EQ(chart.bubble(0).getRect().width, 16);
}

// Rooms and stars have few sizes: all would lie below the largest ones.
TEST(ScatterChart, shrinksLargeBubblesWhereManyWouldCoverThePlot)
{
    // Gives the largest diameter and the share of the plot that the bubbles cover beyond what they
    // would at the smallest diameter. It adds up squares of diameters, so overlaps count twice and
    // the corners around the circles count as covered.
    const auto sizesOf = [](int count, auto sizeOf) {
        SampleAxisTable table = spread(count, 1, true);
        for (int i = 0; i < count; ++i)
            table.records[i].size = std::to_string(sizeOf(i));
        Bubbles chart(table);
        const CqRect plot = chart.view().getRect();
        const int smallest = chart.bubble(count - 1).getRect().width;
        double more = 0.0; // than bubbles of the smallest size cover
        for (int i = 0; i < count; ++i)
            more += std::pow(chart.bubble(i).getRect().width, 2) - smallest * smallest;
        return std::pair(chart.bubble(0).getRect().width, more / plot.width / plot.height);
    };
    // With sizes 0 to 3 in turn, a quarter of the records has the largest one. At 40 records
    // nothing shrinks yet, so this is the reference for the checks below.
    const auto few = sizesOf(40, [](int i) { return i % 4; });
    EXPECT_GT(few.first, 100) << "as large as ever";
    // Adds one record at a time. The largest diameter may never grow again and may lose less than
    // 5 % per step, so there is no count at which the chart suddenly looks different.
    for (int count = 41, before = few.first; count <= 90; ++count) {
        const int largest = sizesOf(count, [](int i) { return i % 4; }).first;
        EXPECT_LE(largest, before) << count;
        EXPECT_GT(largest, 0.95 * before) << "no single bubble shrinks all others: " << count;
        before = largest;
    }
    for (const int count : {80, 400, 3000}) {
        const auto [largest, more] = sizesOf(count, [](int i) { return i % 4; });
        EXPECT_LT(largest, few.first) << count;
        // Where bubbles do shrink, the extra cover has to end up just below the limit of 0.6. The
        // lower bound catches shrinking them too much.
        EXPECT_TRUE(more > 0.5 && more <= 0.6) << count << ": " << more;
    }
    // Beside a size of 1000, sizes up to 3 add at most 0.3 % of the extra diameter. The extra
    // cover comes from one bubble alone, so that one keeps its full diameter among 400 records.
    EXPECT_EQ(sizesOf(400, [](int i) { return i == 0 ? 1000 : i % 4; }).first, few.first) << "a single one";
}

// An undo leaves the chart its present data.
TEST(ScatterChart, sizesBubblesByItsDataWhateverTextItReads)
{
    Bubbles chart(tableOf({{"1", "1", "0"}, {"5", "5", "1000"}}));
    // The text is written while the largest size is 1000. If loading it brought that maximum back,
    // the record of 30 would get just 3 % of the extra diameter.
    const std::string text = chart.chart.obtainJsonString();
    chart.provider.m_table = tableOf({{"1", "1", "0"}, {"5", "5", "30"}});
    chart.load();
    const int largest = chart.bubble(0).getRect().width;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.chart.loadJsonString(text, &factory));
    chart.chart.layout();
    EXPECT_EQ(chart.bubble(0).getRect().width, largest);
}

TEST(ScatterChart, showsAsManyRecordsAsTheDataVolumeSays)
{
    SampleAxisTable table = tableOf(std::vector<Record>(120, Record{"1", "1", "1"}));
    Bubbles chart(table);
    EXPECT_EQ(chart.view().getMetadata().dataVolume, 120u);
    // Takes effect at once, without load() or layout().
    chart.chart.getScatterChartProperty()->setDataVolume(50);
    EXPECT_EQ(chart.area().getNumberOfPoints(), 50u);

    // Categories have them all, each over its own.
    table.type = CqChartDataType::String;
    table.categories = {"North", "South"};
    table.numbers.clear();
    // Without sizes, record 0 is also bubble 0, which lets the test find it below.
    table.records[0].category = 1;
    table.sizeLabel.clear();
    chart.provider.m_table = table;
    chart.load();
    ASSERT_EQ(chart.area().getNumberOfPoints(), 120u);
    // Over categories, the x value is the index plus one. Each of the two takes half of the width,
    // so the middle of the second one is at 3/4.
    EXPECT_EQ(chart.bubble(0).getPlotData().m_xValue, 2.0);
    EXPECT_NEAR(cqMidX(chart.bubble(0).getRect()), chart.view().getRect().width * 3 / 4, 2);
}

TEST(ScatterChart, colorsBubblesByTheirGroup)
{
    // The sizes fall as the groups rise, so that the index of a bubble equals its group.
    SampleAxisTable table = tableOf({{"1", "1", "3", 0}, {"2", "2", "2", 1}, {"3", "3", "1", 2}});
    table.groups = {"Europe", "Asia", "Africa"};
    Bubbles chart(table);
    EXPECT_EQ(chart.chart.obtainLegendCellSize(), 3u);
    for (std::size_t group = 0; group < 3; ++group) {
        CqColor color;
        EXPECT_TRUE(chart.chart.obtainLegendSymbolColor(group, color));
        EXPECT_EQ(color, chart.chart.getDefaultColorSeries()[group]);
        // Legend symbols are opaque, while bubbles have the same colour with an alpha of 0.7 to
        // let those below show through.
        color.A = 0.7;
        EXPECT_EQ(chart.bubble(group).getColor(), color);
    }
    EXPECT_EQ(chart.chart.obtainLegendLabel(1), "Asia");
    EXPECT_EQ(chart.chart.obtainLegendSymbolStyle(1), CqSymbolStyle::Circle);

    // One colour for three groups: group 1 has to get it too, although the list has no entry of
    // its own for it.
    chart.provider.m_colors = {{200, 100, 50}};
    chart.load();
    EXPECT_EQ(chart.bubble(1).getColor(), CqColor(200, 100, 50, 0.7));
    CqColor color;
    EXPECT_TRUE(chart.chart.obtainLegendSymbolColor(1, color));
    EXPECT_EQ(color, CqColor(200, 100, 50));
    // A single group needs no legend, so the cells disappear.
    chart.provider.m_table.groups = {"Europe"};
    chart.load();
    EXPECT_EQ(chart.chart.obtainLegendCellSize(), 0u);
}

TEST(ScatterChart, highlightsTheTopmostBubbleAndNamesIt)
{
    // All three share one centre. Sorted, they are 30, 12 and 5, so record 0 is bubble 2 and lies
    // on top. It belongs to group 0, Europe, and subgroup 1, Coffee.
    SampleAxisTable table = tableOf({{"5", "5", "5", 0, 1}, {"5", "5", "30", 1}, {"5", "5", "12"}});
    table.groups = {"Europe", "Asia"};
    table.subGroups = {"Tea", "Coffee"};
    table.subGroupLabel = "Product";
    Bubbles chart(table);
    const CqRect place = chart.bubble(2).getRect();
    chart.hover({place.x, place.y}); // its corner, which counts as hit
    CqScatterPoint* const point = chart.area().getHighlightedPoint();
    // Stops the test on a mismatch, since the pointer is dereferenced from here on.
    ASSERT_EQ(point, &chart.bubble(2));
    EXPECT_TRUE(point->getSymbol()->getShowBorder());

    const CqHintInfo hint = chart.chart.getHintInfo();
    EXPECT_EQ(hint.title, "Europe");
    std::string rows;
    for (const CqHintRowInfo& row : hint.rowInfos)
        rows += row.category + "=" + row.value + " ";
    // The title has the group already, so the rows begin with the subgroup and then give x, y and
    // size under their labels.
    EXPECT_EQ(rows, "Product=Coffee Cost=5 Sales=5 Target=5 ");

    // The caller owns the path that createDataPath returns.
    const std::unique_ptr<CqChartDataPath> path(point->createDataPath());
    const auto& bubble = dynamic_cast<CqScatterChartDataPath&>(*path);
    // The path names the record in the table, which is 0, and not the rank of the bubble, which is
    // 2.
    EXPECT_EQ(bubble.m_rawIndex, 0);
    EXPECT_EQ(bubble.m_groupIndexPath, CqIndexPath({0, 0}));
    EXPECT_EQ(bubble.m_subGroupIndexPath, CqIndexPath({0, 1}));

    // Moving to the right end of the largest bubble's rectangle must clear the highlight as well
    // as the border of the point that was lit before.
    chart.hover({cqMaxX(chart.bubble(0).getRect()), 0});
    EXPECT_FALSE(chart.area().getHighlightedPoint());
    EXPECT_FALSE(point->getSymbol()->getShowBorder());
}

/// Names the record whose menu opens.
class Menus : public SampleAxisProvider
{
public:
    using SampleAxisProvider::SampleAxisProvider;

    // Notes the record on which a right click landed. A path of another type, or none, gives -1,
    // since the cast then yields null.
    void* obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        const auto* const bubble = dynamic_cast<CqScatterChartDataPath*>(path);
        told = bubble ? bubble->m_rawIndex : -1; // that of the chart
        return nullptr;
    }

    long long told = -1;
};

// Also beside it, as long as no other one is nearer. The last records lie on top.
TEST(ScatterChart, findsSmallBubblesAsEasilyAsOthers)
{
    // Nearly all records share one far corner. They are there to make the bubbles small and stay
    // out of the way of records 0 and 1, which lie side by side at half the range.
    SampleAxisTable table = tableOf(std::vector<Record>(2000, {"100", "100", ""}));
    table.sizeLabel.clear();
    table.records[0] = {"50", "50", ""};
    table.records[1] = {"51", "50", ""};
    Bubbles page(table);
    Menus provider(table);
    page.chart.setDataProvider(&provider);
    page.load();
    // From here on the diagram is shown in a window, so that pointer moves and clicks take the way
    // of real events instead of calling highlight() directly.
    page.diagram->setRect({0, 0, 600, 400});
    CqView view;
    const ViewWindow host(&view, 600, 400);
    page.context.addControl(&view);
    page.context.setActiveDiagram(&view, page.diagram);
    CqDesktop::run();

    const int y = cqMidY(page.bubble(0).getRect());
    const int left = cqMidX(page.bubble(0).getRect()), right = cqMidX(page.bubble(1).getRect());
    // The cases rely on this gap: below 8 pixels, the centre of one bubble is within reach of the
    // other as well, and only the nearer one may win.
    ASSERT_TRUE(right - left > 3 && right - left < 8) << right - left;
    // Up to 7 pixels from a centre still finds the bubble, 9 pixels find none. At the left centre,
    // record 0 has to win although record 1 lies above it.
    const struct
    {
        int x, y;
        long long record;
    } cases[] = {{right, y, 1},    {left, y, 0},      {right + 3, y, 1}, {right + 7, y, 1}, {left - 7, y, 0},
                 {left, y - 7, 0}, {right, y + 7, 1}, {left - 9, y, -1}, {right, y + 9, -1}};
    for (const auto& row : cases) {
        const CqPoint place = page.chart.translatePoint({row.x, row.y}, &page.area(), &page.chart);
        for (const int x : {place.x - 1, place.x}) // the first move is an enter
            CqDesktop::movePointer(x, place.y);
        // Highlight and menu have to agree on the record, so both are checked at the same place.
        CqScatterPoint* const lit = page.area().getHighlightedPoint();
        EXPECT_EQ(lit ? lit->getPlotData().m_rawIndex : -1, row.record) << row.x - left << ", " << row.y - y;
        // Reset before each click, or a click that asks for no menu would pass with the record of
        // the previous case.
        provider.told = -1;
        CqDesktop::press(VK_RBUTTON);
        CqDesktop::release(VK_RBUTTON);
        EXPECT_EQ(provider.told, row.record) << row.x - left << ", " << row.y - y;
    }
}

TEST(ScatterChart, writesValuesAsTheTicksBesideThem)
{
    Bubbles chart(tableOf({{"0.012", "0.006", "1"}}));
    // A reference into the point: the layouts below rewrite its texts in place, and no load()
    // comes in between that could replace the points.
    const CqScatterPlotData& data = chart.bubble(0).getPlotData();
    EXPECT_EQ(data.m_xStrValue + " " + data.m_yStrValue, "0.012 0.006");
    chart.chart.getYAxisProperty()->setAutoAxisTicks(false);
    // Ticks 0.01 apart starting at 0 need two decimals, so 0.006 is written as 0.01.
    chart.chart.getYAxisProperty()->setCustomAxisTickInterval(0.01);
    chart.chart.getYAxisProperty()->setAutoAxisRange(false);
    chart.chart.getYAxisProperty()->setCustomMaxAxisValue(0.1);
    chart.chart.layout();
    EXPECT_EQ(data.m_yStrValue, "0.01");
    // Starting at 0.005, the ticks are 0.005, 0.015 and so on. They need a third decimal, which
    // brings back 0.006.
    chart.chart.getYAxisProperty()->setCustomMinAxisValue(0.005);
    chart.chart.layout();
    EXPECT_EQ(data.m_yStrValue, "0.006");
}

// Thousands of bubbles have no label until somebody wants to see it.
TEST(ScatterChart, makesLabelsWhenTheyAreShown)
{
    Bubbles chart(tableOf({{"1", "1", "1234567"}, {"5", "5", "99999999"}}));
    // The single child is the symbol; the label would be a second one.
    EXPECT_EQ(chart.bubble(1).getChildrenCount(), 1u);
    chart.chart.getScatterChartProperty()->setShowValue(true);
    chart.chart.layout();
    // Bubble 1 is the record of 1234567, the smaller size. At about 1 % of the largest, it hardly
    // exceeds the minimum of 16 pixels.
    CqScatterPoint& point = chart.bubble(1);
    ASSERT_EQ(point.getChildrenCount(), 2u);
    EXPECT_TRUE(point.getLabel()->getVisible());
    EXPECT_EQ(point.getLabel()->getText(), "1,234,567");
    EXPECT_EQ(point.getLabel()->getRect(), CqRect()) << "it has no room in 16 pixels";
    const CqRect place = chart.bubble(0).getLabel()->getRect();
    EXPECT_GT(place.width, 0);
    // The label's rectangle is relative to its bubble, so its middle is compared with half of the
    // bubble's width.
    EXPECT_NEAR(cqMidX(place), chart.bubble(0).getRect().width / 2, 1);

    chart.chart.getScatterChartProperty()->setShowValue(false);
    chart.chart.layout();
    // Once made, the label stays and is merely hidden.
    EXPECT_FALSE(point.getLabel()->getVisible());
}

// Half of a figure is another one.
TEST(ScatterChart, showsAFigureWholeOrNotAtAll)
{
    // Requests a layout before running it, as callers may have changed nothing but a colour, and
    // whether a figure is covered must be decided anew. An empty rectangle means that the figure
    // is not shown.
    const auto showsLargest = [](Bubbles& chart) {
        chart.chart.setRequireToVerifyLayout(true, true);
        chart.chart.layout();
        return !cqIsEmptyRect(chart.bubble(0).getLabel()->getRect());
    };
    // Both axes end at 110, as 100 gets a tenth more. The figure is wider than high, so a bubble
    // beside it has to be further away: x = 54 still covers it and 60 does not, while y = 57 is
    // enough above it.
    const struct
    {
        const char *x, *y; ///< of a small bubble beside or over the figure in the middle
        bool isShown;
    } cases[] = {{"50", "50", false}, {"54", "50", false}, {"50", "46", false},
                 {"60", "50", true},  {"50", "57", true},  {"53", "56", true}};
    for (const auto& row : cases) {
        // The record of 3000 is bubble 0 and the one of 90 is bubble 1, lying in front. The third
        // only stretches the axes to the same length in each case.
        Bubbles chart(tableOf({{"50", "50", "3000"}, {row.x, row.y, "90"}, {"100", "100", "0"}}));
        chart.chart.getScatterChartProperty()->setShowValue(true);
        SCOPED_TRACE(std::string(row.x) + ", " + row.y);
        EXPECT_EQ(showsLargest(chart), row.isShown);
        EXPECT_FALSE(cqIsEmptyRect(chart.bubble(1).getLabel()->getRect())) << "the one in front";
        // With an alpha of 0 the bubble hides nothing, so the figure below has to come back.
        chart.bubble(1).setColor({0, 0, 0, 0.0});
        EXPECT_TRUE(showsLargest(chart)) << "through a transparent one";
    }

    // One without a figure may touch it: the digits can be read all the same.
    Bubbles touched(tableOf({{"50", "50", "3000"}, {"57", "50", "12.34"}, {"100", "100", "0"}}));
    touched.chart.getScatterChartProperty()->setShowValue(true);
    EXPECT_TRUE(showsLargest(touched));

    // The host's range may cut it, too.
    Bubbles chart(tableOf({{"50", "50", "3000"}, {"10", "10", "0"}}));
    chart.chart.getScatterChartProperty()->setShowValue(true);
    chart.chart.getXAxisProperty()->setAutoAxisRange(false);
    // With a maximum of 55 the centre at 50 is well inside. With 49.5 it is just beyond the edge,
    // where the figure would be cut in the middle.
    for (const double max : {55.0, 49.5}) {
        chart.chart.getXAxisProperty()->setCustomMaxAxisValue(max);
        EXPECT_EQ(showsLargest(chart), max > 50.0) << max;
    }
}

// They lie over the axes then, but never over the title, nor from outside of the host's range.
TEST(ScatterChart, cutsNoBubbleAtTheEndsOfItsAxes)
{
    // Equal sizes keep their order, so bubble 1 is the record at 0, 0 and bubble 2 the one at 9,
    // 9.
    Bubbles chart(tableOf({{"5", "5", "9"}, {"0", "0", "3"}, {"9", "9", "3"}, {"9", "0", "0"}}));
    chart.chart.getTitle()->setText("Costs and sales");
    chart.chart.setRequireToVerifyLayout(true);
    chart.chart.layout();
    const int bottom = chart.view().getRect().height;
    CqScatterPoint& first = chart.bubble(1);
    CqScatterPoint& last = chart.bubble(2);
    EXPECT_EQ(first.obtainSeenRect(), first.getRect());
    // This place is left of and below the plot but inside the bubble. Painting and hit testing
    // have to reach equally far.
    EXPECT_EQ(chart.area().findPoint({-10, bottom + 10}), &first);
    EXPECT_TRUE(chart.view().getParent()->getParent()->ptInRect({-10, bottom + 10})) << "events get there";

    // The record at 0, 0 is now outside of the range and gets cut at the plot's edge. The one at
    // 9, 9 lies exactly on the maximum, which still counts as inside, so it may stick out.
    for (CqAxisProperty* axis : {chart.chart.getXAxisProperty(), chart.chart.getYAxisProperty()}) {
        axis->setCustomMinAxisValue(0.5);
        axis->setCustomMaxAxisValue(9.0);
        axis->setAutoAxisRange(false);
    }
    chart.chart.layout();
    EXPECT_EQ(first.obtainSeenRect(), cqIntersectionRect(first.getRect(), chart.view().getBoundingRect()));
    EXPECT_EQ(chart.area().findPoint({-5, bottom + 5}), nullptr);
    EXPECT_GT(cqMaxX(last.obtainSeenRect()), chart.view().getRect().width);
    // At the top, they have the gap below the title.
    const CqRect place = chart.chart.translateRect(last.getRect(), &chart.area(), &chart.chart);
    // The title's rectangle is in the chart's coordinates, so the bubble's are converted before
    // the comparison.
    const CqRect seen = chart.chart.translateRect(last.obtainSeenRect(), &chart.area(), &chart.chart);
    EXPECT_EQ(seen.y, std::max(place.y, cqMaxY(chart.chart.getTitle()->getRect())));
    EXPECT_LT(last.obtainSeenRect().y, -10);
}

// Bubbles of any colour may lie over them, where grey is hard to read.
TEST(ScatterChart, writesDarkFiguresOnBubblesBesideThePlot)
{
    Bubbles chart(tableOf({{"0", "0", "9"}, {"50", "50", "1"}, {"100", "100", "1"}}));
    // Searches the tree depth first and takes the first label with this text. The label has to
    // exist, as the result is dereferenced at once.
    const auto colorOf = [&chart](const std::string& text) {
        const auto find = [&text](auto& self, CqObject& node) -> CqChartLabel* {
            if (auto* const label = dynamic_cast<CqChartLabel*>(&node); label && label->getText() == text)
                return label;
            for (CqObject* const child : node.getChildren())
                if (CqChartLabel* const found = self(self, *child))
                    return found;
            return nullptr;
        };
        return find(find, chart.chart)->obtainPaintedColor();
    };
    // The largest bubble lies at the origin and reaches over the 0 beside the plot, but not over
    // the 50.
    EXPECT_EQ(colorOf("0"), cqTitleColor);
    EXPECT_EQ(colorOf("50"), cqCaptionColor);
    // Dark text would be lost on black, so white is expected. Painting alone has to find that out.
    chart.diagram->setBackgroundColor({0, 0, 0});
    PixelCanvas canvas(600, 400); // no layout comes before it
    chart.chart.paint(canvas.config(), {0, 0, 600, 400});
    EXPECT_EQ(colorOf("0"), CqColor(255, 255, 255));

    // Moves the large bubble off the origin, after which the 0 must have the same colour as its
    // neighbours again.
    chart.provider.m_table.records[0] = {"50", "50", "9"};
    chart.load();
    EXPECT_EQ(colorOf("0"), colorOf("50"));
    for (CqAxisProperty* const axis : {chart.chart.getXAxisProperty(), chart.chart.getYAxisProperty()})
        axis->setAxisAndTickLabelColor({0, 200, 0});
    chart.provider.m_table.records[0] = {"0", "0", "9"};
    chart.load();
    // A colour chosen by the host wins even where a bubble lies over the label.
    EXPECT_EQ(colorOf("0"), CqColor(0, 200, 0)) << "the host's own";

    // Slanted names reach below their neighbours.
    SampleAxisTable& table = chart.provider.m_table;
    table.type = CqChartDataType::String;
    table.numbers.clear();
    for (int i = 0; i < 12; ++i)
        table.categories.push_back("Category " + std::to_string(i));
    // The last field is the category. The large bubble sits on the axis at category 5; small ones
    // sit on it at 2 and slightly above it at 9, and category 8 has none. The record of 100 keeps
    // the y axis long.
    table.records = {
        {"", "0", "9", 0, 0, 5}, {"", "5", "1", 0, 0, 9}, {"", "0", "1", 0, 0, 2}, {"", "100", "1", 0, 0, 0}};
    // Setting the default grey again counts as no choice by the host, so covered labels change
    // their colour once more.
    for (CqAxisProperty* const axis : {chart.chart.getXAxisProperty(), chart.chart.getYAxisProperty()})
        axis->setAxisAndTickLabelColor(cqCaptionColor);
    chart.load();
    EXPECT_EQ(colorOf("Category 5"), CqColor(255, 255, 255));
    // The first one is below a small bubble.
    for (const char* const name : {"Category 2", "Category 8", "Category 9"})
        EXPECT_NE(colorOf(name), CqColor(255, 255, 255)) << name;
}

// With a range that the host has set, a record may lie further away than pixels can be counted.
TEST(ScatterChart, skipsBubblesFarOutside)
{
    // Sorted by size, the record at y = -1e12 is bubble 0, the one at x = 1e300 is bubble 1 and
    // the normal one is bubble 2. C++ leaves the conversion of such a double to int undefined, so
    // they have to be hidden instead of placed.
    Bubbles chart(tableOf({{"1", "1", "1"}, {"1e300", "1", "2"}, {"1", "-1e12", "3"}}));
    for (CqAxisProperty* axis : {chart.chart.getXAxisProperty(), chart.chart.getYAxisProperty()}) {
        axis->setCustomMinAxisValue(0.0);
        axis->setCustomMaxAxisValue(2.0);
        axis->setAutoAxisRange(false);
    }
    chart.chart.layout();
    EXPECT_FALSE(chart.bubble(0).getVisible());
    EXPECT_FALSE(chart.bubble(1).getVisible());
    EXPECT_TRUE(chart.bubble(2).getVisible());
}

// A missing number is no 0. Over categories, the index alone gives the place along them.
TEST(ScatterChart, hidesBubblesWithoutAPlace)
{
    SampleAxisTable table = tableOf({{"1", "1", "1"}, {"", "1", "1"}, {"1", "", "1"}, {"n/a", "1", "1"}});
    table.sizeLabel.clear();
    Bubbles chart(table);
    // One digit per point, 1 if it is visible. Without sizes, the digits are in the order of the
    // records.
    const auto shown = [&chart] {
        std::string text;
        for (std::size_t i = 0; i < chart.area().getNumberOfPoints(); ++i)
            text += chart.bubble(i).getVisible() ? '1' : '0';
        return text;
    };
    EXPECT_EQ(shown(), "1000");
    table.type = CqChartDataType::String;
    table.categories = {"North"};
    table.numbers.clear();
    chart.provider.m_table = table;
    chart.load();
    // Over a category the x texts no longer matter, so "" and "n/a" appear. The third record still
    // lacks its y and stays hidden.
    EXPECT_EQ(shown(), "1101");
}

TEST(ScatterChart, takesOverSettingsOfAnotherChart)
{
    CqScatterChart source, looks, all;
    source.getScatterChartProperty()->setShowValue(true);
    source.getScatterChartProperty()->setDataVolume(7);
    looks.customResetProperties(CqChartResetType::Looks, &source);
    all.customResetProperties(CqChartResetType::All, &source);
    EXPECT_TRUE(looks.getScatterChartProperty()->getShowValue());
    // The data volume is not a matter of looks, so it keeps its default of 9000 here and is copied
    // only with All.
    EXPECT_EQ(looks.getScatterChartProperty()->getDataVolume(), 9000u);
    EXPECT_EQ(all.getScatterChartProperty()->getDataVolume(), 7u);
}

// Bars may have been stacked to 100 %, also when they were lines in between.
TEST(ScatterChart, stacksNothing)
{
    // Values of 70 and 900 would give a different axis if they were stacked or turned into
    // percentages.
    Bubbles bubbles(tableOf({{"5", "70", "1"}, {"7", "900", "1"}}));
    const double max = bubbles.y().m_axisMaxValue;
    CqScatterChart stacked;
    stacked.getYAxisProperty()->setIsStacked(true);
    stacked.getYAxisProperty()->setIs100PercentStacked(true);
    bubbles.chart.customResetProperties(CqChartResetType::All, &stacked);
    bubbles.load();
    EXPECT_EQ(bubbles.y().m_axisMaxValue, max);
    // The flag itself is taken over and kept; the chart just must not act on it.
    EXPECT_TRUE(bubbles.chart.getYAxisProperty()->getIsStacked());
}

TEST(ScatterPlotArea, sortsByFallingSize)
{
    CqScatterPlotArea area;
    // NaN compares false with everything, so a plain comparison would give the sort no valid
    // order. It has to be treated separately and come last.
    for (const double size : {5.0, std::nan(""), 30.0, 12.0}) {
        CqScatterPlotData data;
        data.m_sizeValue = size;
        area.addPointWithPlotData(data);
    }
    area.sortPointsBySizeValue();
    std::vector<double> sizes;
    for (CqObject* child : area.getChildren())
        sizes.push_back(dynamic_cast<CqScatterPoint&>(*child).getPlotData().m_sizeValue);
    // Only the first three are compared, as NaN does not even equal itself.
    EXPECT_EQ(std::vector<double>(sizes.begin(), sizes.begin() + 3), std::vector<double>({30.0, 12.0, 5.0}));
    // Four points have the indices 0 to 3; the next one gives null instead of failing.
    EXPECT_EQ(area.getPointAtIndex(4), nullptr);
}

// Many bubbles are kept as pixels, of which a move renews only a part.
TEST(ScatterPlotArea, showsManyBubblesAsIfPaintedAnew)
{
    constexpr int width = 600, height = 400;
    std::vector<Record> records;
    // The pair of x and y repeats only after 900 records, so the 700 bubbles all have different
    // places, though many overlap.
    for (int i = 0; i < 700; ++i)
        records.push_back(
            {std::to_string(i * 37 % 100), std::to_string(i * 53 % 90), std::to_string(i % 11)});
    Bubbles page(tableOf(records));
    page.diagram->setRect({0, 0, width, height});
    page.chart.setShowHint(false);
    CqView view;
    const ViewWindow host(&view, width, height);
    page.context.addControl(&view);
    page.context.setActiveDiagram(&view, page.diagram);
    CqDesktop::run();

    // Brings the window up to date through the usual partial repainting, then compares its pixels
    // with a complete new painting. Up to 4 steps of difference are allowed.
    const auto compare = [&](const std::string& when) {
        page.diagram->layout();
        page.diagram->flushDirtyRect();
        CqDesktop::run();
        EXPECT_LE(host.differenceToPaintingAnew(*page.diagram), 4) << when; // blended in another order
    };
    compare("at first");
    for (const std::size_t index : {3, 650, 300}) {
        const CqRect bubble =
            page.chart.translateRect(page.bubble(index).getRect(), &page.area(), &page.chart);
        for (const int x : {cqMidX(bubble) - 1, cqMidX(bubble)}) { // the first move is an enter
            CqDesktop::movePointer(x, cqMidY(bubble));
            CqDesktop::run();
        }
        // Some bubble has to be lit, or the comparison would prove nothing. It need not be the one
        // at this index, as another may lie over its centre.
        ASSERT_NE(page.area().getHighlightedPoint(), nullptr);
        compare("over bubble " + std::to_string(index));
    }
    page.chart.getScatterChartProperty()->setShowValue(true);
    compare("with labels");
    page.chart.getScatterChartProperty()->setDataVolume(650);
    compare("with less data");
    page.bubble(5).setColor({0, 0, 0, 1.0});
    compare("with another colour");
    // Fewer than the data volume of 650 set above, so now the table is the limit.
    page.provider.m_table.records.resize(600);
    page.load();
    compare("with fewer records");
    page.chart.setRect({20, 10, 500, 300});
    page.diagram->layout();
    page.diagram->invalidate();
    compare("with another size");
}

TEST(ScatterPoint, hasADarkerBorder)
{
    CqScatterPoint point;
    point.setColor({200, 100, 50, 0.7});
    EXPECT_EQ(point.getSymbol()->getColor(), CqColor(200, 100, 50, 0.7));
    // 200, 100, 50 has the hue 60 * (100 - 50) / 150 = 20, the saturation 150 / 200 = 0.75 and the
    // value 200 / 255. The border keeps the first two and lowers the value by 0.2.
    EXPECT_EQ(point.getSymbol()->getBorderColor(), cqHSVToColor(20.0, 0.75, 200 / 255.0 - 0.2));
    point.setColor({40, 0, 0, 0.7});
    // The value 40 / 255 is about 0.16, less than the 0.2 taken off, so it has to stop at 0. The
    // border is black and opaque, although the fill is not.
    EXPECT_EQ(point.getSymbol()->getBorderColor(), CqColor(0, 0, 0, 1.0));
}
