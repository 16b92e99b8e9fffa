/*
 * Checks charts with an x and a y axis: where axes, titles and data lie, when parts are built
 * anew, how the chart scrolls, and which values it shows after new data or a saved text. A
 * MarksPage holds a chart and its provider; a test changes the provider's table, loads it, lays
 * the chart out and then reads the chart's parts. Reading a text drops the view until the next
 * layout, so tests reach it through the chart again instead of keeping a pointer. The choice of
 * shown values is followed by id or name, as the order of the values may change between two loads.
 */
#include "chart/CqChartLabel.h"
#include "charts/axis/MarksChart.h"
#include "foundation/showValues.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "scene/CqTreePrinter.h"
#include "widgets/CqScrollBar.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>

namespace
{

// The data repeat after 50 categories, so the values stay between 0 and 49 however many there are.
// With a count of 0, the table still has its value Sales, only without a row.
SampleAxisTable categories(std::size_t count)
{
    SampleAxisTable table;
    SampleAxisTable::Value value{"Sales", CqAxisChartType::Bar, {}, {}};
    for (std::size_t i = 0; i < count; ++i) {
        table.categories.push_back("c" + std::to_string(i));
        value.data.push_back({static_cast<double>(i % 50)});
    }
    table.values = {value};
    return table;
}

CqEvent moveTo(CqPoint point)
{
    CqEvent event;
    event.setMousePoint(point);
    return event;
}

/// Without tick labels: a line for each row of a list, say.
struct SparkPage : MarksPage
{
    // The labels go off once the base has built the page, so a test calls layoutAt before it
    // measures anything.
    SparkPage() : MarksPage(categories(5))
    {
        chart->getXAxisProperty()->setShowTickLabels(false);
        chart->getYAxisProperty()->setShowTickLabels(false);
    }
    void layoutAt(int height)
    {
        chart->setRect({0, 0, 400, height});
        layout();
    }
};

} // namespace

TEST(XYAxisChart, placesAxesAroundTheData)
{
    MarksPage page(categories(5));
    MarksChart& chart = *page.chart;
    // The three parts have different parents, so their rectangles can be compared only in the
    // coordinates of the chart.
    const CqRect data = chart.translateRect(chart.view->getBoundingRect(), chart.view, &chart);
    const CqRect x = chart.translateRect(chart.m_xAxis->getBoundingRect(), chart.m_xAxis, &chart);
    const CqRect y = chart.translateRect(chart.m_yAxis->getBoundingRect(), chart.m_yAxis, &chart);
    // An axis is a line without thickness on the edge of the data: the x axis has height 0 at the
    // bottom, the y axis width 0 at the left. When the y axis is level, the two change roles.
    EXPECT_EQ(show(x), show(CqRect(data.x, cqMaxY(data), data.width, 0)));
    EXPECT_EQ(show(y), show(CqRect(data.x, data.y, 0, data.height)));
    EXPECT_GT(data.width, 250);
    EXPECT_GT(data.height, 180);

    chart.setIsYAxisVertical(false);
    page.layout();
    EXPECT_EQ(chart.m_xAxis->getRect().width, 0);
    EXPECT_EQ(chart.m_yAxis->getRect().height, 0);
}

TEST(XYAxisChart, makesItsPartsAnewOnlyOnRequest)
{
    MarksPage page(categories(5));
    MarksChart& chart = *page.chart;
    const MarksView* const view = chart.view;
    chart.getXAxisProperty()->setShowGridLine(true);
    page.layout();
    // A setting is taken up by the view that is already there.
    EXPECT_EQ(chart.view, view);

    // The axes are gone right after the request and come back only with the next layout. Settings
    // changed in between must neither reach the removed parts nor stop the rebuilding.
    chart.requestUpdateStructure();
    EXPECT_TRUE(chart.obtainAxesByAxisProperty(chart.getXAxisProperty()).empty());
    chart.getYAxisProperty()->setCustomMaxAxisValue(7); // nobody listens, and nobody forgets it
    page.layout();
    EXPECT_EQ(chart.obtainAxesByAxisProperty(chart.getXAxisProperty()).size(), 1u);
    EXPECT_EQ(chart.view->places.size(), 5u);
    // One title for each axis. Four would mean that the former ones had stayed.
    EXPECT_EQ(chart.getTitleLayer()->getChildrenCount(), 2u);
}

TEST(XYAxisChart, leavesHiddenWhatItsHostHides)
{
    MarksPage page(categories(5));
    CqAxis& axis = *page.chart->m_yAxis;
    // Reads the visibility after a layout, since that is where the chart itself hides or shows the
    // axis.
    const auto isShownAt = [&](int height) {
        page.chart->setRect({0, 0, 400, height});
        page.layout();
        return axis.getVisible();
    };
    // Two reasons to hide an axis have to be kept apart: the host's wish and a lack of room. At 5
    // both apply, and at 300 only the wish is left, which must still hold.
    axis.setVisible(false);
    EXPECT_FALSE(isShownAt(5)) << "without room for it";
    EXPECT_FALSE(isShownAt(300));

    // Here the host wants the axis and only the room is missing, so it has to come back by itself
    // at 300, even after several low heights in a row.
    for (const int height : {2, 3, 4, 5, 6}) {
        axis.setVisible(true);
        EXPECT_FALSE(isShownAt(height));
    }
    EXPECT_TRUE(isShownAt(300));
    axis.setVisible(false);
    // A height of 301 differs from the 300 before, so this layout has a new size to work with.
    EXPECT_FALSE(isShownAt(301));
}

TEST(XYAxisChart, leavesLowChartsAllOfTheirHeight)
{
    SparkPage page;
    MarksChart& chart = *page.chart;
    // A hidden parent counts as height 0, whatever rectangle the view may still have.
    const auto dataHeightAt = [&](int height) {
        page.layoutAt(height);
        return chart.view->getParent()->getVisible() ? chart.view->getRect().height : 0;
    };
    // What the chart needs besides the data, measured once at a comfortable height. It must be the
    // same at all heights: if it were 10, a chart of 30 would have 20 left for its data.
    const int rest = 300 - dataHeightAt(300);
    // The heights go down past the point where nothing is left and then up again to 40, so that a
    // chart that was too low also has to recover. At rest + 1 the data have one pixel and the x
    // axis is visible, at rest neither.
    for (const int height : {60, 39, 30, 20, rest + 1, rest, rest - 5, 40}) {
        EXPECT_EQ(dataHeightAt(height), std::max(height - rest, 0)) << height;
        EXPECT_EQ(chart.m_xAxis->getVisible(), height > rest) << height;
    }
}

// They would be a grey area behind a low line.
TEST(XYAxisChart, drawsNoGridLinesSideBySide)
{
    SparkPage page;
    MarksChart& chart = *page.chart;
    // Paints the chart and goes down one column of pixels, 3 from the right edge of the data,
    // counting those that are not blank. It counts pixels, so a line two pixels thick would count
    // twice. The last two rows are left out, as the x axis runs along the lower edge.
    const auto countLinesAt = [&](int height) {
        page.layoutAt(height);
        PixelCanvas canvas(400, height);
        chart.paint(canvas.config(), chart.getBoundingRect());
        const CqPoint place =
            chart.view->translatePointToParent({chart.view->getRect().width - 3, 0}, &chart);
        int lines = 0;
        for (int y = place.y; y < place.y + chart.view->getRect().height - 2; ++y)
            lines += canvas.at(place.x, y) != ".";
        return lines;
    };
    EXPECT_GT(countLinesAt(300), 2);
    // At this height there must be none at all, not just fewer.
    EXPECT_EQ(countLinesAt(30), 0);
}

TEST(XYAxisChart, hidesItsContentWithoutData)
{
    MarksPage page(categories(0));
    // A value without rows counts as no data, and the content has to appear as soon as a load
    // brings some.
    EXPECT_FALSE(page.chart->getContentLayer()->getVisible());
    page.provider.m_table = categories(3);
    page.chart->load(page.provider);
    EXPECT_TRUE(page.chart->getContentLayer()->getVisible());

    // The view stays the same through a load, so its counter goes on. One load may change several
    // settings of the scale but must tell the view once.
    const int scaleChanges = page.chart->view->scaleChanges;
    page.provider.m_table = categories(5);
    page.chart->load(page.provider);
    EXPECT_EQ(page.chart->view->scaleChanges, scaleChanges + 1) << "for all settings that are told again";
}

TEST(XYAxisChart, movesTheDataWithItsScrollBar)
{
    MarksPage page(categories(100));
    MarksChart& chart = *page.chart;
    CqVirtualScrollView* const scrollView = chart.obtainScrollView(chart.m_xAxis);
    ASSERT_TRUE(chart.m_xAxis->isScrollable());
    // A copy, as the places are worked out anew when the chart scrolls.
    const CqPoint before = chart.view->places[50];

    scrollView->setContentOffsetX(100);
    page.layout();
    EXPECT_EQ(chart.view->places[50].x, before.x - 100);

    // The first number is the share of the way that can be scrolled, so 1.0 is the end. The last
    // category must then lie near the right edge, within 12 pixels of 10 before it.
    chart.linkedScroll(1.0, false);
    chart.layout(); // once, as an export does
    EXPECT_NEAR(chart.view->places[99].x, chart.view->getRect().width - 10, 12);
    EXPECT_GE(chart.view->places[99].x, 0);

    MarksPage few(categories(5));
    const CqPoint place = few.chart->view->places[0];
    // With 5 categories all fit, so an offset from outside must not push the data away.
    few.chart->obtainScrollView(few.chart->m_xAxis)->setContentOffsetX(100);
    few.layout();
    EXPECT_EQ(few.chart->view->places[0].x, place.x) << "nothing to scroll";
}

// In a closed tab, say. Its lengths are those of former data then.
TEST(XYAxisChart, catchesUpWithLinkedChartsWhenItIsShown)
{
    // 5 categories fit and could not scroll, 60 could. In both cases the chart has lengths that
    // are wrong for the 100 that it is given while hidden.
    for (const std::size_t formerCount : {5, 60})
        for (const double ratio : {0.5, 1.0}) {
            MarksPage page(categories(formerCount));
            MarksChart& chart = *page.chart;
            // Follows a linked chart, then shows this one and lays it out. In its first call the
            // chart is still hidden when it is told where to go, in the later ones it is visible,
            // and the offsets are compared.
            const auto offsetAt = [&](double followed) {
                chart.linkedScroll(followed, false);
                chart.setVisible(true);
                page.layout();
                return chart.m_xAxis->getOffset();
            };
            chart.setVisible(false);
            page.provider.m_table = categories(100);
            chart.load(page.provider);
            const long long offset = offsetAt(ratio);
            CqEvent wheel;
            // Far more than the whole length, so the scroll bar stops at its end and gives a value
            // to compare 1.0 with.
            wheel.wheelDeltaY = -30'000;
            chart.obtainScrollView(chart.m_xAxis)->getHorizontalScrollBar()->mouseWheel(wheel);
            const long long end = chart.m_xAxis->getOffset();
            // Starts from the end that the wheel has reached, so the right offset cannot be a
            // leftover of the first call.
            EXPECT_EQ(offset, offsetAt(ratio)) << formerCount << " at " << ratio;
            EXPECT_EQ(end, offsetAt(1.0)) << formerCount << " at " << ratio;
            // Two offsets of 0 would be equal as well, without any catching up.
            EXPECT_GT(offset, 0);
        }
}

TEST(XYAxisChart, catchesUpInItsNewSizeUnlessTheHostHasScrolledIt)
{
    MarksPage page(categories(100));
    MarksChart& chart = *page.chart;
    CqVirtualScrollView& view = *chart.obtainScrollView(chart.m_xAxis);
    // The change comes after the linked scroll and before the chart is shown, and there is just
    // one layout. The place has to be right in that first one.
    const auto showAfter = [&](const std::function<void()>& change) {
        chart.setVisible(false);
        chart.linkedScroll(1.0, false);
        change();
        chart.setVisible(true);
        chart.layout();
    };
    showAfter([&] { chart.setRect({0, 0, 250, 300}); });
    // The share is kept and not the number of pixels: in a chart of 250 the end lies farther along
    // than in the former size.
    EXPECT_EQ(view.getContentOffsetXPercentage(), 1.0);
    const int last = chart.view->places[99].x;
    page.layout();
    EXPECT_EQ(last, chart.view->places[99].x) << "in its first picture";
    // The host's own offset is later than the linked one and replaces it, so the chart must not go
    // to the end when it is shown.
    showAfter([&] { view.setContentOffsetX(40); });
    EXPECT_EQ(chart.m_xAxis->getOffset(), 40);
}

TEST(XYAxisChart, tellsLinkedChartsOnlyOfAnotherItem)
{
    MarksPage page(categories(5));
    MarksChart& chart = *page.chart;
    int links = 0;
    // The condition counts its calls and answers false, which keeps the highlight from being
    // passed on.
    chart.registerLinkedHighlightActionTriggerCondition([&links] {
        ++links;
        return false;
    });
    // Points to a place dy pixels above the mark of a category. The place is translated first, as
    // an event has the coordinates of the chart and not those of the view.
    const auto moveOver = [&](std::size_t category, int dy) {
        const CqPoint place = chart.translatePoint(chart.view->places[category], chart.view, &chart);
        chart.highlight(moveTo({place.x, place.y - dy}));
    };
    moveOver(1, 10);
    // Another point over the same category is no news for linked charts, so the count stays at 1
    // until category 2 is reached.
    moveOver(1, 20);
    EXPECT_EQ(links, 1);
    moveOver(2, 20);
    EXPECT_EQ(links, 2);
    EXPECT_TRUE(chart.getDataPaths().empty()) << "also when a condition has kept them from being used";
    chart.clearHighlight(moveTo({0, 0}));
    // -1 stands for no highlighted category.
    EXPECT_EQ(chart.view->highlighted, -1);
}

TEST(XYAxisChart, keepsWhichValuesAreShownWhenTheDataChange)
{
    SampleAxisTable table = categories(2);
    table.values.push_back({"Cost", CqAxisChartType::Bar, {{1}, {2}}, {}});
    MarksPage page(table);
    MarksChart& chart = *page.chart;
    EXPECT_FALSE(chart.obtainValueVisibility(CqAxisChartType::Bar, 1)) << "until the host says so";

    // Without ids, the values can be matched only by their names. Cost is the one shown here;
    // after the swap it comes first, and its choice has to move from index 1 to 0.
    chart.m_valueIDList.clear(); // as texts had it before there were ids
    chart.m_valueShownList = {false, true};
    std::swap(page.provider.m_table.values[0], page.provider.m_table.values[1]);
    chart.load(page.provider);
    EXPECT_TRUE(chart.obtainValueVisibility(CqAxisChartType::Bar, 0));
    EXPECT_FALSE(chart.obtainValueVisibility(CqAxisChartType::Bar, 1));
    // The load fills in the missing ids, which are the names with this provider, in the new order.
    EXPECT_EQ(chart.m_valueIDList, (std::vector<std::string>{"Cost", "Sales"}));
}

// A host may give the chart its text first, or the data that this is about.
TEST(XYAxisChart, showsTheValuesThatATextNamesAlsoWithTheNextData)
{
    const auto dataOf = [](const char* first, const char* second) {
        SampleAxisTable table = categories(2);
        table.values = {{first, CqAxisChartType::Bar, {{1}, {2}}, {}},
                        {second, CqAxisChartType::Bar, {{1}, {2}}, {}}};
        return table;
    };
    MarksPage saved(dataOf("Cost", "Sales"));
    saved.chart->m_valueShownList = {true, false};
    const std::string text = saved.chart->obtainJsonString();
    // Returns four flags: the two right after the text has been read, for Sales and Hours, and the
    // two after the next data, for Cost and Sales. The text shows only Cost, which the first table
    // does not have, so the first two are false.
    const auto shownAfter = [&](const std::string& written) {
        MarksPage page(dataOf("Sales", "Hours"));
        CqJsonObjectFactory factory;
        page.chart->loadJsonString(text, &factory);
        std::vector<bool> shown = page.chart->m_valueShownList;
        // Choices written now are about Sales and Hours, the values present at this moment.
        if (!written.empty())
            page.chart->loadJsonStringProperties(written, nullptr);
        page.provider.m_table = dataOf("Cost", "Sales");
        page.chart->load(page.provider);
        shown.insert(shown.end(), page.chart->m_valueShownList.begin(), page.chart->m_valueShownList.end());
        return shown;
    };
    EXPECT_EQ(shownAfter(""), std::vector<bool>({false, false, true, false}));
    // The host turns on Sales, and Cost still comes from the text, so both are shown. A choice
    // among present values must not wipe out what is remembered of absent ones.
    EXPECT_EQ(shownAfter(R"({"m_valueShownList": [true, false]})"),
              std::vector<bool>({false, false, true, true}))
        << "the host has chosen since, among others";
}

TEST(XYAxisChart, showsTheValuesThatTheHostHasChosenBeforeTheFirstData)
{
    SampleAxisTable table = categories(2);
    table.values.push_back({"Cost", CqAxisChartType::Bar, {{1}, {2}}, {}});
    table.values.push_back({"Hours", CqAxisChartType::Bar, {{1}, {2}}, {}});
    MarksPage page(categories(0));
    MarksChart& chart = *page.chart;
    // There are no values yet, so the flags can be held only by position. They have to survive a
    // load without rows as well as a text written and read again.
    chart.loadJsonStringProperties(R"({"m_valueShownList": [false, true]})", nullptr);
    chart.load(page.provider); // still no row
    CqJsonObjectFactory factory;
    chart.loadJsonString(chart.obtainJsonString(), &factory);
    page.provider.m_table = table;
    chart.load(page.provider);
    // Two flags meet three values: Sales and Cost take theirs, and Hours, which has none, stays
    // off.
    EXPECT_EQ(chart.m_valueShownList, std::vector<bool>({false, true, false}));
    // From here on, it goes with the values.
    std::swap(page.provider.m_table.values[0], page.provider.m_table.values[1]);
    chart.load(page.provider);
    // Cost had the second flag and stands first after the swap, so the flag is now bound to the
    // value and no longer to the position.
    EXPECT_EQ(chart.m_valueShownList, std::vector<bool>({true, false, false}));
}

TEST(XYAxisChart, readsATextWhileItIsInUse)
{
    MarksPage source(categories(5));
    source.chart->setIsYAxisVertical(false);
    source.chart->getYAxisProperty()->setTitleValue("Amount");
    source.chart->getYAxisProperty()->setCustomMaxAxisValue(500);
    source.chart->getYAxisProperty()->setAutoAxisRange(false);
    source.layout();

    MarksPage target(categories(5));
    MarksChart& chart = *target.chart;
    CqJsonObjectFactory factory;
    chart.loadJsonString(source.chart->obtainJsonString(), &factory);
    // Reading removes the view and the data views at once. They are built anew by the layout, and
    // until then the pointer is null.
    EXPECT_EQ(chart.view, nullptr);
    EXPECT_TRUE(chart.getAxisChartDataViews().empty());
    target.layout();
    // The whole printed trees are compared, so any part that takes its setting from the wrong
    // place or is left over shows up.
    EXPECT_EQ(CqTreePrinter::print(chart), CqTreePrinter::print(*source.chart));

    // A single setting leaves the parts alone.
    const MarksView* const view = chart.view;
    // The name ends in the axis that it belongs to. Only the size changes, and the rest of the
    // font stays as it was.
    chart.updateValue("m_axisTitleFontSize_XAXIS", 24);
    EXPECT_EQ(chart.getXAxisProperty()->getTitleProperty().font.fontSize, 24);
    EXPECT_EQ(chart.getXAxisProperty()->getTitleProperty().font.fontName, "Segoe UI");
    EXPECT_EQ(chart.view, view);
}

// An undo. Its second text gives the axes ids, with which a read takes them away by itself.
TEST(XYAxisChart, staysWhereItWasScrolledWhenItReadsItsText)
{
    MarksPage page(categories(100));
    MarksChart& chart = *page.chart;
    CqJsonObjectFactory factory;
    for (const bool isYAxisVertical : {true, false})
        for (const double share : {0.3, 1.0}) {
            chart.setIsYAxisVertical(isYAxisVertical);
            page.layout();
            // The second argument is true when the x axis runs vertically, as the categories then
            // scroll up and down.
            chart.linkedScroll(share, !isYAxisVertical);
            page.layout();
            // Goes through the chart each time, because view and axis are replaced when a text is
            // read. One text holds both a place and the offset, so a chart that remembers its
            // offset but draws elsewhere fails too.
            const auto look = [&chart] {
                return show(chart.view->places[50]) + " at " + std::to_string(chart.m_xAxis->getOffset());
            };
            const std::string scrolled = look();
            for (const std::string way : {"without ids", "with ids", "without data for a while"}) {
                if (way == "with ids")
                    chart.obtainJsonStringProperties();
                chart.loadJsonString(chart.obtainJsonString(), &factory);
                // With no rows there is nothing to scroll, and the layout in between must not turn
                // the remembered place into 0.
                if (way == "without data for a while") {
                    page.provider.m_table = categories(0);
                    chart.load(page.provider);
                    chart.layout();
                    page.provider.m_table = categories(100);
                }
                chart.load(page.provider);
                chart.layout();
                EXPECT_EQ(look(), scrolled) << isYAxisVertical << way;
            }
            chart.loadJsonString(chart.obtainJsonString(), &factory);
            chart.load(page.provider);
            // The remembered place is still waiting for the next layout here. A scroll by the host
            // comes later and has to win, even if it goes to the start.
            chart.linkedScroll(0.0, !isYAxisVertical);
            chart.layout();
            EXPECT_EQ(chart.m_xAxis->getOffset(), 0) << "the host has scrolled it";
        }
}

TEST(XYAxisChart, takesTheLaterOfTwoKeysThatDisagree)
{
    MarksChart chart;
    CqJsonObjectFactory factory;
    // The two kinds of keys are opposites of one setting. For the y axis, auto comes first and
    // custom second, so custom counts and the automatic range is off. The lone key for ticks turns
    // off automatic ticks and leaves the range of the x axis alone.
    chart.loadJsonString(R"({"m_autoAxisRange_YAXIS": true, "m_customAxisRange_YAXIS": true,
                             "m_customAxisTicks_XAXIS": true})",
                         &factory);
    EXPECT_FALSE(chart.getYAxisProperty()->getAutoAxisRange());
    EXPECT_FALSE(chart.getXAxisProperty()->getAutoAxisTicks());
    EXPECT_TRUE(chart.getXAxisProperty()->getAutoAxisRange());
}

TEST(XYAxisChart, drawsLabelsAndLinesInTheirColours)
{
    constexpr CqColor red{255, 0, 0, 1.0}, green{0, 255, 0, 1.0}, blue{0, 0, 255, 0.5};
    const struct
    {
        const char* what;
        std::function<void(CqAxisProperty&)> set;
        CqColor label;
        CqColor line;
    } cases[] = {
        {"common", [&](auto& x) { x.setAxisAndTickLabelColor(red); }, red, {255, 0, 0, 0.6}},
        {"labels", [&](auto& x) { x.setTickLabelFontColor(green); }, green, {120, 120, 120, 0.6}},
        {"lines", [&](auto& x) { x.setAxisColor(blue); }, {120, 120, 120, 1.0}, blue},
        {"both, and a common one",
         [&](auto& x) {
             x.setTickLabelFontColor(green);
             x.setAxisColor(blue);
             x.setAxisAndTickLabelColor(red);
         },
         green, blue},
    };
    SampleAxisTable table = categories(3);
    table.categories.assign(3, std::string(30, 'n')); // too long for the chart
    // Finds label and axis anew for each check, as a load may come in between. The cast relies on
    // the children of this view being chart labels.
    const auto expectColors = [](MarksPage& page, const auto& c, const char* when) {
        MarksChart& chart = *page.chart;
        const CqObject* const label = chart.obtainAxisTickLabelViewByAxis(chart.m_xAxis)->getChild(0);
        EXPECT_EQ(static_cast<const CqChartLabel*>(label)->getTextProperty().color, c.label)
            << c.what << when;
        EXPECT_EQ(chart.m_xAxis->getColor(), c.line) << c.what << when;
    };
    for (const auto& c : cases) {
        // The colours change on a chart that has already been laid out, so its existing parts have
        // to take them up.
        MarksPage live(table);
        live.chart->setRect({0, 0, 300, 200});
        live.layout();
        c.set(*live.chart->getXAxisProperty());
        live.layout();
        expectColors(live, c, ", live");

        // Braces, because with parentheses this would declare a function. The colours are set
        // while there are no labels yet and must hold for those made by the first load and by the
        // second.
        MarksPage early{SampleAxisTable()};
        c.set(*early.chart->getXAxisProperty());
        for (const char* when : {", before the data", ", loaded again"}) {
            early.provider.m_table = table;
            early.chart->load(early.provider);
            early.layout();
            expectColors(early, c, when);
        }
    }
}

TEST(XYAxisChart, leavesRoomBesideLongTitles)
{
    // Titles of 80 letters are longer than a chart of 300 by 200. In a corner the y title has to
    // be cut to the length of its axis, while alone, with 26 letters, it may be longer than the
    // axis.
    const struct
    {
        const char* what;
        bool isXAtEnd;
        int xLength; ///< letters
        int yLength;
        bool isYCut;
    } cases[] = {
        {"at the end of a level axis", true, 80, 0, false},
        {"in a corner", false, 80, 80, true},
        {"alone", false, 0, 26, false},
    };
    for (const auto& c : cases) {
        MarksPage page(categories(3));
        MarksChart& chart = *page.chart;
        chart.setRect({0, 0, 300, 200});
        chart.getXAxisProperty()->setTitleValue(std::string(c.xLength, 'x'));
        chart.getXAxisProperty()->setShowTitleAtEndOfAxis(c.isXAtEnd);
        chart.getYAxisProperty()->setTitleValue(std::string(c.yLength, 'y'));
        page.layout();
        EXPECT_GE(chart.m_xAxis->getRect().width, 100) << c.what;
        // The title layer holds the title of the y axis first and that of the x axis second.
        const CqRect x = chart.getTitleLayer()->getChild(1)->getRect();
        const CqRect y = chart.getTitleLayer()->getChild(0)->getRect();
        EXPECT_TRUE(cqIsEmptyRect(cqIntersectionRect(x, y))) << c.what << show(x) << show(y);
        // A title without letters has no length worth comparing.
        if (c.yLength > 0) {
            EXPECT_EQ(y.height <= chart.m_yAxis->getRect().height, c.isYCut) << c.what;
        }
    }
}

TEST(XYAxisChart, leavesRoomForAllLinesOfItsTitles)
{
    const std::string text = "Sales of all subsidiaries by quarter and region";
    for (const bool isAtEnd : {false, true}) {
        MarksPage page(categories(3));
        MarksChart& chart = *page.chart;
        chart.setRect({0, 0, 500, 400});
        for (CqAxisProperty* axis : {chart.getXAxisProperty(), chart.getYAxisProperty()}) {
            // A copy, which takes effect only when it is handed back to the axis.
            CqTextProperty looks = axis->getTitleProperty();
            looks.textOption = CqTextOption::MultiLineWordWrap;
            axis->setTitleProperty(looks);
            axis->setTitleValue(text);
            axis->setShowTitleAtEndOfAxis(isAtEnd);
        }
        page.layout();
        const CqRect data = chart.getAxisLayer()->getRect();
        for (CqObject* const child : chart.getTitleLayer()->getChildren()) {
            auto& title = static_cast<CqChartLabel&>(*child);
            const CqRect place = title.getRect();
            CqTextProperty looks = title.getTextProperty();
            // Takes off the angle and remembers whether there was one. The text is then measured
            // as if level, with the side along which it runs as the width to wrap at: the height
            // of the place for a turned title, the width for a level one.
            const bool isTurned = std::exchange(looks.font.degree, 0.0) != 0.0;
            const int length = isTurned ? place.height : place.width;
            const double lines = cqSharedLayoutHelper().getTextSize(text, looks, length).height;
            // Makes sure that the text really wraps; on a single line the next check would say
            // little.
            EXPECT_GT(lines, 2 * looks.font.fontSize);
            // The other side of the place has to hold all the lines, and the title may not reach
            // into the data.
            EXPECT_GE(isTurned ? place.width : place.height, lines) << isAtEnd << ": " << show(place);
            EXPECT_TRUE(cqIsEmptyRect(cqIntersectionRect(place, data))) << isAtEnd << ": " << show(place);
        }
    }
}

namespace
{

/// With an axis whose settings lie before those of the others in memory.
class ThreeAxesChart : public MarksChart
{
public:
    ThreeAxesChart() { s_third.emplace(); }
    std::map<CqAxisProperty*, CqChartDataFormat*> obtainAxisPropertiesWithLinkedDataFormats() override
    {
        auto axes = MarksChart::obtainAxisPropertiesWithLinkedDataFormats();
        // A null format stands for an axis without one linked to it.
        axes[&*s_third] = nullptr;
        return axes;
    }

    static inline std::optional<CqAxisProperty> s_third;
};

} // namespace

TEST(XYAxisChart, goesThroughItsAxesByAge)
{
    ThreeAxesChart chart;
    chart.init();
    const std::vector<CqAxisProperty*> axes{chart.getXAxisProperty(), chart.getYAxisProperty(),
                                            &*ThreeAxesChart::s_third};
    // The map is sorted by pointer, which is the order in memory. The expected list is the order
    // of making, so it cannot be had by just walking the map.
    EXPECT_EQ(chart.getAxisProperties(), axes);
}

TEST(XYAxisChart, showsTheFiguresAgainOfAValueThatAFilterHidWhenItsTextWasWritten)
{
    const SampleAxisTable filtered = categories(2);
    SampleAxisTable whole = filtered;
    whole.values.push_back({"Cost", CqAxisChartType::Bar, {{1}, {2}}, {}});
    MarksPage saved(whole);
    // Written before anything is chosen, for the comparison at the end.
    const std::string text = saved.chart->obtainJsonString();
    for (const bool hasIDs : {true, false}) { // texts from before values had ids know only names
        saved.chart->m_valueShownList = {true, true};
        // With the ids gone, only the name is left to recognise Cost when it returns.
        if (!hasIDs)
            saved.chart->m_valueIDList.clear();
        saved.provider.m_table = filtered;
        saved.chart->load(saved.provider);

        // This page has never had Cost in its data and can know of it only from the text.
        MarksPage read(filtered);
        CqJsonObjectFactory factory;
        read.chart->loadJsonString(saved.chart->obtainJsonString(), &factory);
        // The hidden value is remembered apart from the names, so a menu does not offer what the
        // data do not have.
        EXPECT_EQ(read.chart->m_valueNameList, std::vector<std::string>{"Sales"}) << "for menus of the host";
        for (MarksPage* page : {&saved, &read}) {
            page->provider.m_table = whole;
            page->chart->load(page->provider);
            EXPECT_EQ(page->chart->m_valueShownList, std::vector<bool>({true, true})) << hasIDs;
        }
    }
    // The whole table is loaded again and the flags are back at their first state. The text must
    // then be the same as at the start, with no traces of the filter.
    saved.chart->m_valueShownList = {false, false};
    EXPECT_EQ(saved.chart->obtainJsonString(), text) << "where nothing is missing";
}

TEST(XYAxisChart, keepsTheFiguresOfItsTextWhenTheHostGivesOtherIDs)
{
    struct ProviderOfIDs : SampleAxisProvider
    {
        using SampleAxisProvider::SampleAxisProvider;
        // The id depends only on the position, so a test changes an id by replacing an entry of
        // the list.
        std::string obtainValueID(CqChartDataUser*, std::size_t value) override { return ids[value]; }
        std::vector<std::string> ids{"Sales", "Cost"};
    };
    SampleAxisTable table = categories(2);
    table.values.push_back({"Cost", CqAxisChartType::Bar, {{1}, {2}}, {}});
    SampleAxisTable grouped = table; // groups have no ids, and are always the same
    grouped.groups = {"Tea"};
    grouped.groupsOfCategories = {{0}, {0}};
    grouped.values[1].type = CqAxisChartType::Line;
    for (const SampleAxisTable& data : {grouped, table}) {
        MarksPage saved(data); // names are the ids of a host without any
        saved.chart->m_valueShownList = {false, true};

        MarksPage page(data);
        CqJsonObjectFactory factory;
        page.chart->loadJsonString(saved.chart->obtainJsonString(), &factory);
        ProviderOfIDs provider(data);
        // None of the ids in the text, Sales and Cost, is known to this host, so the names decide
        // and Cost stays shown.
        provider.ids = {"1", "2"};
        page.chart->load(provider);
        EXPECT_EQ(page.chart->m_valueShownList, std::vector<bool>({false, true}));

        provider.ids = {"1", "3"};
        page.chart->load(provider);
        // Now Sales still has its id 1 while Cost has changed from 2 to 3. With one known id the
        // ids can be relied on, so 3 is a new column and starts hidden. In the grouped table the
        // flag stays.
        EXPECT_EQ(page.chart->m_valueShownList, std::vector<bool>({false, !data.groups.empty()}))
            << "another column of that name, where its neighbour is the same as before";
    }
}

TEST(XYAxisChart, forgetsTheFormerNamesOfAValue)
{
    SampleAxisTable table = categories(2);
    MarksPage page(table);
    MarksChart& chart = *page.chart;
    // Replaces all values by count copies of the first, each with its index after the name, and
    // loads them. Inside this test, the name hides the function that writes out rectangles.
    const auto show = [&](const std::string& name, std::size_t count) {
        page.provider.m_table.values.assign(count, table.values[0]);
        for (std::size_t value = 0; value < count; ++value)
            page.provider.m_table.values[value].label = name + std::to_string(value);
        chart.load(page.provider);
    };
    // Comes after a load, which sets the length of the list, and turns on each value in it.
    const auto showFigures = [&] { chart.m_valueShownList.assign(chart.m_valueShownList.size(), true); };
    for (int load = 0; load < 1000; ++load) {
        // The colon ends the number, so a search for one name cannot hit a longer number that
        // begins the same way.
        show("Until " + std::to_string(load) + ":", 1);
        showFigures();
    }
    const std::string text = chart.obtainJsonString();
    // Former names must not pile up in the text of a page that loads for days. At the end, the
    // name from 199 loads ago is gone and the one from 49 loads ago is still there.
    EXPECT_EQ(text.find("Until 800:"), std::string::npos);
    EXPECT_NE(text.find("Until 950:"), std::string::npos);

    show("Country ", 200);
    showFigures();
    // 199 countries are absent at once, and a second load with the same filter must not drop them.
    // A plain limit that forgets the 199th former name above would lose one of them here, so the
    // limit has to allow for the size of the table.
    show("Country ", 1); // a filter, and the timer of a live page
    show("Country ", 1);
    show("Country ", 200);
    EXPECT_EQ(chart.m_valueShownList, std::vector<bool>(200, true)) << "all of a large table come back";
}
