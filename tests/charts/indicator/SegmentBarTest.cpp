/*
 * Tests how a horizontal bar turns values into segments, and how a chart stacks such bars in rows
 * above a legend. Values go in through addValue(), layout() turns them into rects and colours, and
 * small helpers write these as one line of text for comparison. A bar works in two ways: it
 * divides its length among its values, or it shows a single value within a minimum and maximum.
 * The chart tests add what depends on several parts: colours shared with the legend, selection,
 * the legend's arrangement, loading from JSON and the hint for a name that was cut.
 */
#include "charts/indicator/CqHorizontalBar.h"
#include "charts/indicator/CqHorizontalSegmentBarChart.h"
#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/CqHintDetailsRow.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLegend.h"
#include "widgets/CqRectangle.h"
#include "widgets/LiveDiagramTest.h"

#include <cmath>

namespace
{

// Gives x, y, width and height of the segments in their order, as in "0 0 119 10|120 0 80 10|".
std::string segments(CqHorizontalBar& bar)
{
    std::string all;
    for (CqRectangle* segment : bar.getSegmentedRects())
        all += show(segment->getRect()) + "|";
    return all;
}

// Looks at direct children alone and keeps their order. Children of another type are left out, as
// dynamic_cast gives null for them.
template<class Node>
std::vector<Node*> childrenOf(CqObject& parent)
{
    std::vector<Node*> found;
    for (CqObject* child : parent.getChildren())
        if (auto* const node = dynamic_cast<Node*>(child))
            found.push_back(node);
    return found;
}

/// The red part of each segment's colour, bar by bar in the order of their rows.
std::string colors(CqObject& chart)
{
    std::string all;
    for (CqHorizontalBar* bar : childrenOf<CqHorizontalBar>(chart)) {
        for (CqRectangle* segment : bar->getSegmentedRects())
            all += std::to_string(segment->getColor().R) + " ";
        all += "| ";
    }
    return all;
}

} // namespace

// Segments are one pixel apart. For 30, 20 and 50 the two gaps leave 398 of 400 pixels, so the
// lengths are 119.4, 79.6 and 199. The second segment then starts at 120.4 and ends at 200, which
// becomes "120 0 80 10", and the third runs from 201 to 400.
TEST(HorizontalBar, dividesItsLengthByTheValues)
{
    const double noNumber = std::nan("");
    const struct
    {
        // Zero, negative values and NaN keep a segment of length 0, so that segments still match
        // values by index; in the third case they take no gap either. If the sum is 0 there is
        // nothing to divide by, and the segments stay at length 0.
        std::vector<double> values;
        const char* segments;
    } cases[] = {
        {{30, 20, 50}, "0 0 119 10|120 0 80 10|201 0 199 10|"},
        {{7}, "0 0 400 10|"},
        {{1, 0, noNumber, -5, 1}, "0 0 200 10|200 0 0 10|200 0 0 10|200 0 0 10|201 0 199 10|"},
        {{0, 1, 1, 0}, "0 0 0 10|0 0 200 10|201 0 199 10|400 0 0 10|"},
        {{1000, 1, 1, 1}, "0 0 398 10|398 0 0 10|399 0 1 10|400 0 0 10|"},
        {{0, 0}, "0 0 0 10|0 0 0 10|"},
        {{}, ""},
    };
    for (const auto& c : cases) {
        CqHorizontalBar bar;
        bar.setRect({0, 0, 400, 10});
        for (const double value : c.values)
            bar.addValue(value);
        bar.layout();
        EXPECT_EQ(segments(bar), c.segments);
    }
}

TEST(HorizontalBar, givesEqualValuesTheSameLength)
{
    CqHorizontalBar bar;
    bar.setRect({0, 0, 480, 10});
    for (int month = 0; month < 12; ++month)
        bar.addValue(7);
    bar.layout();
    // Edges fall on whole pixels, so widths from 37 to 39 pass.
    for (CqRectangle* segment : bar.getSegmentedRects())
        EXPECT_NEAR(segment->getRect().width, 38, 1);
    // The rounding must not add up along the bar: the last segment still ends exactly at its end.
    EXPECT_EQ(cqMaxX(bar.getSegmentedRects().back()->getRect()), 480);
}

// Without a chart around it a bar has to find a colour by itself. White counts as no colour chosen
// and is replaced by the first default colour. A chosen colour is used if the bar has a range;
// without one, the default colour is taken even then.
TEST(HorizontalBar, canBeSeenOnItsOwn)
{
    const std::vector<CqColor> colors = CqHorizontalSegmentBarChart().getDefaultColorSeries();
    const CqColor own(1, 2, 3);
    for (const bool hasRange : {false, true})
        for (const CqColor color : {CqColor(255, 255, 255), own}) {
            CqHorizontalBar bar;
            bar.setRect({0, 0, 100, 10});
            bar.setColor(color);
            if (hasRange) {
                bar.setMinValue(0);
                bar.setMaxValue(2);
            }
            // Casting to a reference throws if the segment has another type, so the test cannot go
            // on with a null pointer.
            auto& segment = dynamic_cast<CqRectangle&>(*bar.addValue(1));
            bar.layout();
            EXPECT_EQ(segment.getColor(), hasRange && color == own ? own : colors[0]) << hasRange;
        }
}

// The segment starts at zero if the range contains it: from -50 to 50 zero is at 100, and 25 gives
// 100 to 150. If the range lies on one side of zero, the segment starts at the end nearest to
// zero: 40 in 20 to 60 fills the left half, -40 in -60 to -20 the right half.
TEST(HorizontalBar, showsASingleValueWithinItsRange)
{
    const struct
    {
        // 150 in 0 to 100 stops at the full 200 pixels. For 29 the exact length is 58, but 29 /
        // 100.0 * 200 comes out slightly below it in binary, so cutting off the fraction would
        // give 57. A value at zero, a range without width and NaN give an empty rect, without even
        // a height.
        double minimum, maximum, value;
        const char* segment;
    } cases[] = {
        {-50, 50, 25, "100 0 50 10|"},      {-50, 50, -25, "50 0 50 10|"},  {-50, 50, 0, "0 0 0 0|"},
        {0, 100, 150, "0 0 200 10|"},       {-100, 0, -25, "150 0 50 10|"}, {20, 60, 40, "0 0 100 10|"},
        {-60, -20, -40, "100 0 100 10|"},   {0, 100, 29, "0 0 58 10|"},     {7, 7, 7, "0 0 0 0|"},
        {0, 100, std::nan(""), "0 0 0 0|"},
    };
    for (const auto& c : cases) {
        CqHorizontalBar bar;
        bar.setRect({0, 0, 200, 10});
        bar.setMinValue(c.minimum);
        bar.setMaxValue(c.maximum);
        bar.addValue(c.value);
        bar.layout();
        EXPECT_EQ(segments(bar), c.segment) << c.value << " in " << c.minimum << " to " << c.maximum;
    }
}

// The colour index does not start again with a new row, and it wraps after the last colour: with
// three labels and one label, the first row takes 3, 4, 0 and the second goes on with 1.
TEST(HorizontalSegmentBarChart, goesOnInItsColorsFromRowToRow)
{
    const struct
    {
        int first, second; ///< how many labels the rows have
        const char* colors;
    } cases[] = {{3, 0, "3 4 0 | "}, {2, 1, "2 3 | 4 | "}, {3, 1, "3 4 0 | 1 | "}};
    for (const auto& c : cases) {
        CqHorizontalSegmentBarChart chart;
        chart.setColorSeries({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}});
        // The rows are numbered -1 and 0. A count of 0 adds nothing to its row, and no bar is
        // expected for it.
        for (int row = -1; const int count : {c.first, c.second}) {
            for (int i = 0; i < count; ++i) {
                chart.addLabel(row, "x");
                chart.addValue(row, 1);
            }
            ++row;
        }
        chart.setRect({0, 0, 100, 100});
        chart.layout();
        EXPECT_EQ(colors(chart), c.colors);
    }
}

// Follows the colours through three states of one chart. Segments without a colour follow the
// default series when it changes from 1, 2, 3 to 4, 5, 6, while the one set to 9 keeps its place
// in the order. A series set by setColorSeries() goes before that 9 too, but the row added with
// index 0 still shows the default 4.
TEST(HorizontalSegmentBarChart, colorsSegmentsThatHaveNoColor)
{
    CqHorizontalSegmentBarChart chart;
    chart.setRect({0, 0, 100, 100});
    chart.setSelectable(true);
    chart.setDefaultColorSeries({{1, 0, 0}, {2, 0, 0}, {3, 0, 0}});
    chart.addValue(1);
    auto& own = dynamic_cast<CqRectangle&>(*chart.addValue(1));
    own.setColor({9, 0, 0});
    chart.addValue(1);
    chart.addValue(0, 1);
    CqLegend& legend = *childrenOf<CqLegend>(chart).back();
    // Lists the bars first and then the three legend cells. The flag is needed because colours
    // change between the calls, but no values and no rect.
    const auto layOut = [&] {
        chart.setRequireToVerifyLayout(true);
        chart.layout();
        std::string all = colors(chart);
        for (std::size_t i = 0; i < 3; ++i)
            all += std::to_string(legend.obtainLegendCellColor(i).R) + " ";
        return all;
    };
    EXPECT_EQ(layOut(), "1 9 3 | 1 | 1 9 3 ") << "the first one is selected";
    // The colour for the selected state shows in the bar alone; the legend cell keeps the normal
    // colour, 9 and later 7.
    own.setSelectedColor({8, 0, 0});
    own.setSelected(true);
    chart.setDefaultColorSeries({{4, 0, 0}, {5, 0, 0}, {6, 0, 0}});
    EXPECT_EQ(layOut(), "4 8 6 | 4 | 4 9 6 ");
    chart.setColorSeries({{7, 0, 0}});
    EXPECT_EQ(layOut(), "7 8 7 | 4 | 7 7 7 ");
}

// At a width of 480 a row shows 8 of the 12 names whole, so a column is better once the height has
// room for all 12. At 800 the row holds all of them, and the legend stays a row although it is 320
// high.
TEST(HorizontalSegmentBarChart, laysItsLegendInARowWhereThatShowsMoreNames)
{
    const struct
    {
        CqSize size;
        CqArrangement arrangement;
        std::size_t wholeNames;
    } cases[] = {{{480, 100}, CqArrangement::Horizontal, 8},  {{480, 52}, CqArrangement::Horizontal, 8},
                 {{480, 420}, CqArrangement::Vertical, 12},   {{480, 320}, CqArrangement::Vertical, 12},
                 {{800, 320}, CqArrangement::Horizontal, 12}, {{120, 200}, CqArrangement::Vertical, 6}};
    for (const auto& c : cases) {
        CqHorizontalSegmentBarChart chart;
        for (const char* month :
             {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"}) {
            chart.addLabel(month);
            chart.addValue(1);
        }
        chart.setRect({0, 0, c.size.width, c.size.height});
        chart.layout();
        CqLegend& legend = *childrenOf<CqLegend>(chart).back();
        EXPECT_EQ(legend.getArrangement(), c.arrangement) << c.size.width;
        EXPECT_EQ(legend.obtainWholeCount(c.arrangement), c.wholeNames) << c.size.width;
    }
}

TEST(HorizontalSegmentBarChart, placesRowsAndLegendBelowEachOther)
{
    CqHorizontalSegmentBarChart chart;
    chart.setPadding({});
    chart.setRect({0, 0, 300, 200});
    chart.addValue(4, 1.0);
    chart.layout();
    // Reads the children anew at each call, because adding values creates further bars. They come
    // in the order of their creation: bars()[0] belongs to the value added with row 4, although it
    // ends up below bars()[1].
    const auto bars = [&] { return childrenOf<CqHorizontalBar>(chart); };
    CqLegend& legend = *childrenOf<CqLegend>(chart).back();
    EXPECT_EQ(show(bars()[0]->getRect()), "0 0 0 0") << "there is no first row";

    chart.setSelectable(true);
    chart.addLabel("Yes");
    auto& yes = dynamic_cast<CqRectangle&>(*chart.addValue(2.0));
    auto& no = dynamic_cast<CqRectangle&>(*chart.addValue(1.0));
    chart.layout();
    EXPECT_EQ(show(bars()[1]->getRect()), "0 0 300 10");
    // The first bar is 10 high and 5 pixels stay free, hence 15. The legend follows at 25 without
    // a gap and takes the remaining 175 of 200.
    EXPECT_EQ(show(bars()[0]->getRect()), "0 15 300 10");
    EXPECT_EQ(show(legend.getRect()), "0 25 300 175");
    EXPECT_EQ(legend.getDelegate()->obtainLegendCellSize(), 2u);
    EXPECT_EQ(legend.getDelegate()->obtainLegendLabel(0), "Yes");
    EXPECT_TRUE(yes.getSelected() && !no.getSelected());

    // Adding values selected the first segment. A layout without new values must leave the choice
    // of the user alone, even if it selects nothing.
    yes.setSelected(false);
    chart.setMinBarWidth(500);
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    EXPECT_EQ(bars()[1]->getRect().width, 500);
    EXPECT_FALSE(yes.getSelected()) << "only after new values";

    // A text has no data, and leaves those of the host alone.
    CqHorizontalSegmentBarChart other;
    for (int i = 0; i < 5; ++i)
        other.addValue(1.0);
    CqJsonObjectFactory factory;
    chart.loadJsonString(other.obtainJsonString(), &factory);
    EXPECT_EQ(bars().size(), 2u);
    EXPECT_EQ(childrenOf<CqLegend>(chart).back(), &legend);
    // Both segments still hang in the same bar, with no others beside them: the 5 values of the
    // other chart did not come along.
    EXPECT_TRUE(yes.getParent() && yes.getParent() == no.getParent());
    EXPECT_EQ(yes.getParent()->getChildrenCount(), 2u);
}

class SegmentBarPage : public LiveDiagramTest
{
};

TEST_F(SegmentBarPage, tellsANameThatItsLegendCuts)
{
    const std::string name = "Neither satisfied nor dissatisfied with the service";
    auto& chart = add(new CqHorizontalSegmentBarChart, {0, 0, 150, 100});
    chart.addLabel(name);
    chart.addValue(1.0);
    std::string older = chart.obtainJsonString();
    const std::string told = "\"m_showHint\":true";
    // The replacement no longer contains the searched text, so looking again from the same place
    // moves on to the next match.
    for (std::size_t at = 0; (at = older.find(told, at)) != std::string::npos;)
        older.replace(at, told.size(), "\"m_showHint\":false");
    CqJsonObjectFactory factory;
    ASSERT_TRUE(chart.loadJsonString(older, &factory));
    settle();
    for (const int x : {60, 61}) {
        CqDesktop::movePointer(x, 30);
        CqDesktop::run();
    }
    // Ends the test if no hint is showing, since the next lines look into its rows.
    ASSERT_TRUE(cqGlobalHint.getLastShowingControl());
    // The hint has to give the full name, even though the loaded text had switched off every
    // m_showHint.
    EXPECT_EQ(childrenOf<CqHintDetailsRow>(*cqGlobalHint.getHint()).at(0)->getCategoryLabel()->getText(),
              name);
}
