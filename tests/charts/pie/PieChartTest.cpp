/*
 * Checks a pie chart from its data to its pixels. A provider with canned rows feeds the chart,
 * which groups and colors the values, and most checks then compare one line of text built from the
 * pie's values and the legend's names. Later tests save and load the chart as JSON, copy its
 * settings, or drive a live window with a simulated pointer and read back menus, tooltips and
 * pixels. The live tests share a fixture whose rows and chart are already shown and settled when a
 * test body starts.
 */
#include "charts/pie/CqPieChart.h"

#include "api/general.h"
#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieChartDataProvider.h"
#include "foundation/CqLocalizationInfo.h"
#include "foundation/CqText.h"
#include "foundation/showValues.h"
#include "render/CqLayoutHelper.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <cstring>
#include <limits>
#include <map>

namespace
{

constexpr double nullFigure = 777.0; ///< what a host has for a value that it calls null

/// A row for each value, named "a", "b" and so on.
class Rows : public CqPieChartDataProvider
{
public:
    explicit Rows(std::vector<double> values) : m_values(std::move(values)) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_values.size(); }
    CqChartDataType obtainDimensionDataType(CqChartDataUser*, std::size_t) override { return m_type; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        // Row 0 reads 1000 and row 1 reads 2000, large enough that a number format shows itself by
        // its separator, as in "1,000". With the String type the same rows are "a" and "b".
        return m_type == CqChartDataType::Number ? std::to_string(1000 * (path.at(0) + 1))
                                                 : std::string(1, static_cast<char>('a' + path.at(0)));
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override { return m_values.at(path.at(0)); }
    bool obtainValueDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        // The row still has a figure, 777, so a chart that read the value without asking this
        // first would count it as data.
        return m_values.at(path.at(0)) == nullFigure;
    }
    bool obtainValueDataColor(CqChartDataUser*, CqIndexPath path, CqColor& color) override
    {
        const auto found = m_colors.find(path.at(0));
        if (found != m_colors.end())
            color = found->second;
        // False leaves the color untouched and tells the chart to pick one itself.
        return found != m_colors.end();
    }
    bool obtainDataShouldRightClickAction(CqChartDataUser*, CqChartDataPath*) override { return true; }
    void* obtainDataRightClickContext(CqChartDataUser* user, CqChartDataPath* path) override
    {
        // An empty path stands for the chart as a whole. Requests are appended, so one that came
        // twice would show up as "bb" and fail the comparison.
        m_menus += path->m_indexPath.empty() ? "all" : obtainDimensionData(user, path->m_indexPath);
        return nullptr;
    }

    std::string m_menus; ///< what menus were asked for
    std::vector<double> m_values;
    CqChartDataType m_type = CqChartDataType::String;
    std::map<std::size_t, CqColor> m_colors;
};

CqPie& pieOf(CqPieChart& chart)
{
    // The pie is looked up among the children at each call, and the reference is good only as long
    // as the chart keeps that child.
    for (CqObject* child : chart.getChildren())
        if (auto* const pie = dynamic_cast<CqPie*>(child))
            return *pie;
    throw std::logic_error("a chart without a pie");
}

void show(CqPieChart& chart, CqChartDataProvider& provider)
{
    // The provider is passed by address, so it has to outlive its use by the chart. That is why
    // the tests declare their rows before the chart: locals are destroyed in reverse order.
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
}

/// What the legend calls each slice, with its value.
std::string slices(CqPieChart& chart)
{
    const std::vector<double> values = pieOf(chart).getValues();
    // Pie and legend have to agree on the number of entries, Others included, because the loop
    // below uses one index for both.
    EXPECT_EQ(values.size(), chart.obtainLegendCellSize());
    std::string text;
    // One decimal is kept, so a slice of 0.001 reads "0.0".
    for (std::size_t i = 0; i < values.size(); ++i)
        text += chart.obtainLegendLabel(i) + " " + cqDoubleToString(values[i], 1) + "|";
    return text;
}

/// A donut of 300 pixels, with its names beside it.
class LivePieChart : public LiveDiagramTest
{
protected:
    LivePieChart()
    {
        chart.setShowLabelInsideSlice(false);
        chart.getTitle()->setText("Shares");
        show(chart, rows);
        settle();
    }

    // The rows are declared before the chart, and both are initialized before the constructor's
    // body shows one in the other.
    Rows rows{{1, 2, 3}};
    CqPieChart& chart = add(new CqPieChart, {0, 0, 400, 300});
};

} // namespace

TEST(PieChart, groupsWhatIsTooMuchOrTooSmall)
{
    using Style = CqPieChartSliceStyle;
    const double missing = std::numeric_limits<double>::quiet_NaN();
    const struct
    {
        const char* what;
        Style style;
        // Goes to both setters below, and the style decides which one counts: a number of slices
        // for NumOfSliceDisplay, a percentage of the total for GroupValueLessThan. For {50, 30,
        // 19, 0.5, 0.5} and 1, the two halves are 0.5% each and merge into Others 1.0. Negative,
        // missing and null values are left out there instead of being added to Others, while
        // Default keeps even 0 and -1.
        double limit;
        std::vector<double> values;
        const char* slices;
    } cases[] = {
        {"each row", Style::Default, 0, {4, 0, -1}, "a 4.0|b 0.0|c -1.0|"},
        {"the first two", Style::NumOfSliceDisplay, 2, {0, 5, 3, 1, 2}, "b 5.0|c 3.0|Others 3.0|"},
        {"no more than there are", Style::NumOfSliceDisplay, 3, {5, 3, 1}, "a 5.0|b 3.0|c 1.0|"},
        {"none", Style::NumOfSliceDisplay, 0, {5, 3, 1}, ""},
        {"small ones",
         Style::GroupValueLessThan,
         1,
         {50, 30, 19, 0.5, 0.5},
         "a 50.0|b 30.0|c 19.0|Others 1.0|"},
        {"not negative ones", Style::GroupValueLessThan, 1, {50, -5, 50}, "a 50.0|c 50.0|"},
        {"nor missing ones",
         Style::GroupValueLessThan,
         10,
         {50, missing, 1, 50},
         "a 50.0|d 50.0|Others 1.0|"},
        {"nor null ones that have a figure",
         Style::GroupValueLessThan,
         10,
         {50, nullFigure, 1, 50},
         "a 50.0|d 50.0|Others 1.0|"},
        {"all", Style::GroupValueLessThan, 100, {1, 2}, "Others 3.0|"},
        {"nothing", Style::GroupValueLessThan, 0, {1, 200}, "a 1.0|b 200.0|"},
        {"no rows", Style::Default, 0, {}, ""},
    };
    for (const auto& c : cases) {
        Rows rows(c.values);
        CqPieChart chart;
        show(chart, rows);
        // The settings change after the data was shown, so each setter has to regroup what the
        // chart already has, without another call to reload.
        chart.setSliceStyle(c.style);
        chart.setNumOfSliceDisplay(static_cast<int>(c.limit));
        chart.setGroupValueLessThan(c.limit);
        EXPECT_EQ(slices(chart), c.slices) << c.what;
        EXPECT_EQ(chart.getChartLegend()->getContainOthers(),
                  std::string(c.slices).find("Others") != std::string::npos)
            << c.what;
    }
}

TEST(PieChart, callsTheRestAsItsHostDoes)
{
    // The callback is global to the process and gets its request as an address packed in an
    // integer. It must be taken back before the test ends, or later tests would read "Andere" too.
    cq_registerCallback([](const char*, std::uint64_t info, std::uint64_t) {
        auto& request = *reinterpret_cast<CqLocalizationInfo*>(info);
        if (std::strcmp(request.text, "Others") == 0)
            std::strcpy(request.localizedText, "Andere");
    });
    Rows rows({50, 1});
    CqPieChart chart;
    // 1 of 51 is about 2%, below the limit of 10, so row "b" becomes the rest.
    chart.setGroupValueLessThan(10);
    show(chart, rows);
    // Taken back before the texts are compared, so the translated name must have been fetched and
    // kept while the data was loaded.
    cq_registerCallback(nullptr);
    EXPECT_EQ(slices(chart), "a 50.0|Andere 1.0|");
}

TEST(PieChart, colorsSlicesAndLegendAlike)
{
    Rows rows({5, 4, 3, 0.001});
    rows.m_colors[1] = {1, 2, 3};
    CqPieChart chart;
    chart.setDefaultColorSeries({{10, 0, 0}, {20, 0, 0}});
    show(chart, rows);
    // The host's color for row 1 still uses up its place in the series: row 2 takes entry 2 % 2 =
    // 0, which is 10, and not the skipped 20. Row 3 is 0.001 of 12.001, falls into Others and has
    // no entry here.
    const std::vector<CqColor> colors{{10, 0, 0}, {1, 2, 3}, {10, 0, 0}};
    EXPECT_EQ(chart.obtainColors(), colors);
    EXPECT_EQ(pieOf(chart).getColorSeries(), colors);
    for (std::size_t i = 0; i < colors.size(); ++i)
        EXPECT_EQ(chart.getChartLegend()->obtainLegendCellColor(i), colors[i]);
    EXPECT_EQ(chart.getChartLegend()->obtainLegendCellColor(3), pieOf(chart).getOthersColor());

    // With an empty series there is nothing to cycle through, so the default color steps in.
    chart.setDefaultColorSeries({});
    chart.reloadColors();
    EXPECT_EQ(chart.obtainColors().front(), chart.getDefaultColor());
}

// They stand side by side.
TEST(PieChart, neverGivesTheLastSliceTheColorOfTheFirst)
{
    const struct
    {
        const char* what;
        std::vector<double> values;
        std::map<std::size_t, int> given;
        // The red parts, from a series of 1, 2, 3. Four slices would wrap to 1, 2, 3, 1 and put
        // two 1s together where the circle closes, so the last one moves on to 2. If its other
        // neighbour already has 2, it moves on to 3. A color from the host is kept even when it
        // clashes.
        std::vector<int> colors;
    } cases[] = {
        {"the next one", {1, 1, 1, 1}, {}, {1, 2, 3, 2}},
        {"the next that its other neighbour lacks", {1, 1, 1, 1}, {{2, 2}}, {1, 2, 2, 3}},
        {"the host's own stays", {1, 1, 1, 1}, {{0, 1}, {2, 2}, {3, 1}}, {1, 2, 2, 1}},
        {"behind it, one without a slice", {1, 1, 1, 1, 0}, {}, {1, 2, 3, 2, 2}},
        {"others stand between them", {500, 500, 500, 500, 1}, {}, {1, 2, 3, 1}},
    };
    for (const auto& c : cases) {
        Rows rows(c.values);
        for (const auto& [row, red] : c.given)
            rows.m_colors[row] = {red, 0, 0};
        CqPieChart chart;
        chart.setDefaultColorSeries({{1, 0, 0}, {2, 0, 0}, {3, 0, 0}});
        // The case that ends in 0 needs a limit of 0, so that its empty row stays an entry of its
        // own. With 1, the quarters of 25% stay, and 1 of 2001 goes to Others, which then
        // separates the last slice from the first.
        chart.setGroupValueLessThan(c.values.back() == 0 ? 0 : 1);
        show(chart, rows);
        std::vector<int> reds;
        for (const CqColor color : chart.obtainColors())
            reds.push_back(color.R);
        EXPECT_EQ(reds, c.colors) << c.what;
    }

    Rows rows({1, 1});
    CqPieChart chart;
    show(chart, rows);
    // The loaded index lies far beyond the two rows, so choosing colors must not use it unchecked
    // to look up a value.
    chart.loadJsonStringProperties(R"({"m_labelIndexes":[0,1000000]})", nullptr);
    EXPECT_EQ(chart.obtainColors().size(), 2u) << "a row of a text that has no value here";
}

TEST(PieChart, placesItsTitleBelowThePieWhereThereIsRoom)
{
    const struct
    {
        bool isShown;
        int height;
        // With 100 the pie needs all 200 pixels of the height, so the title has to give way.
        int minRadius;
        bool hasTitle;
        const char* text = "Sales";
    } cases[] = {
        {true, 200, -1, true},   {false, 200, -1, false},
        {true, 26, -1, false},   {true, 40, -1, false},
        {true, 200, 100, false}, {true, 200, -1, true, "Sales of all subsidiaries by quarter and region"}};
    for (const auto& c : cases) {
        CqPieChart chart;
        // Without padding the sums below can use the full 300 pixels of width and the full height.
        chart.setPadding({});
        chart.setRect({0, 0, 300, c.height});
        chart.getGroupTitle()->getTextProperty().textOption = CqTextOption::MultiLineWordWrap;
        chart.setGroupTitleValue(c.text);
        chart.setShowGroupTitle(c.isShown);
        chart.setMinRadius(c.minRadius);
        chart.layout();
        const CqRect title = chart.getGroupTitle()->getRect();
        const CqRect pie = pieOf(chart).getRect();
        EXPECT_EQ(pie.width, 300);
        EXPECT_EQ(title.height > 0, c.hasTitle);
        const CqTextProperty& looks = chart.getGroupTitle()->getTextProperty();
        // Measured at the width the title really got, so that a long text which wraps must be
        // given room for all its lines.
        const double lines = cqSharedLayoutHelper().getTextSize(c.text, looks, title.width).height;
        EXPECT_GE(title.height, c.hasTitle ? lines : 0) << c.text;
        // A title that fits takes its own height plus a gap of 8 from the pie and sits on the
        // bottom edge. One that does not fit gets no height, and the pie keeps everything.
        EXPECT_EQ(pie.height, c.hasTitle ? c.height - title.height - 8 : c.height);
        EXPECT_EQ(title.y, c.hasTitle ? c.height - title.height : 0);
    }
}

TEST(PieChart, showsWhatIsSetWhileItShows)
{
    Rows rows({5, 4});
    CqPieChart chart;
    chart.setRect({0, 0, 400, 300});
    show(chart, rows);
    chart.layout();
    const auto labelColor = [&] {
        // The label is fetched anew at each call, so the check does not depend on the same label
        // object surviving a change. The cast to a reference throws if the first child is no
        // label.
        return dynamic_cast<CqLabel&>(*pieOf(chart).getChild(0)).getTextProperty().color;
    };
    EXPECT_EQ(labelColor(), chart.getDefaultInnerLabelColor());
    chart.setShowLabelInsideSlice(false);
    chart.layout();
    EXPECT_EQ(labelColor(), chart.getDefaultOuterCatalogLabelColor());

    const int height = pieOf(chart).getRect().height;
    chart.setShowGroupTitle(true);
    chart.layout();
    // The pie gives up height as soon as the title is switched on, before the test gives it a
    // text.
    EXPECT_LT(pieOf(chart).getRect().height, height);
    chart.setGroupTitleValue("Sales");
    chart.layout();
    EXPECT_GT(chart.getGroupTitle()->getRect().height, 0);
}

TEST(PieChart, writesItsTextsInTheFormatsThatItOwns)
{
    Rows rows({5, 4});
    rows.m_type = CqChartDataType::Number;
    CqPieChart chart;
    show(chart, rows);
    EXPECT_EQ(slices(chart), "1,000 5.0|2,000 4.0|");
    // Changes the format object in place. The names have to follow without a reload.
    chart.getLabelDataFormat()->setPrefix("No. ");
    EXPECT_EQ(slices(chart), "No. 1,000 5.0|No. 2,000 4.0|");

    // The chart does not delete a format that is replaced, so the test takes over the old one
    // here. The new one is left to the chart, and passing null keeps the present format.
    const std::unique_ptr<CqChartDataFormat> former(chart.getLabelDataFormat());
    auto* const format = new CqChartDataFormat;
    chart.setLabelDataFormat(format);
    chart.setLabelDataFormat(nullptr);
    EXPECT_EQ(chart.getLabelDataFormat(), format);
    EXPECT_EQ(slices(chart), "1,000 5.0|2,000 4.0|");
    std::string text;
    EXPECT_TRUE(chart.obtainFormattedDataWithSortedIndexPath({1}, text));
    EXPECT_EQ(text, "2,000");
}

TEST(PieChart, keepsSavedDataUntilAProviderHasOthers)
{
    Rows rows({5, 4, 3, 0.001}), others({1, 2});
    CqPieChart source;
    source.setRect({0, 0, 300, 300});
    source.setIsDonut(false);
    source.setGroupTitleValue("Sales");
    show(source, rows);
    source.layout();
    const std::string text = source.obtainJsonString();

    CqPieChart chart;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(text, &factory));
    // No provider is set yet, so names, values and grouping all come from the text. The last row,
    // 0.001, rounds to 0.0.
    EXPECT_EQ(slices(chart), "a 5.0|b 4.0|c 3.0|Others 0.0|");
    EXPECT_FALSE(chart.getIsDonut());
    EXPECT_EQ(chart.getGroupTitle()->getText(), "Sales");
    chart.layout();
    // At 50% a regrouping would merge everything, since even the 5 is only about 42% of the total.
    // Without a provider the saved slices must stay as they are.
    chart.updateValue("m_groupValueLessThan", 50.0);
    EXPECT_EQ(slices(chart), "a 5.0|b 4.0|c 3.0|Others 0.0|") << "nothing to read anew";

    show(chart, others);
    // The limit of 50 set above applies now: 1 of 3 is 33% and is grouped, 2 of 3 is 67% and
    // stays.
    EXPECT_EQ(slices(chart), "b 2.0|Others 1.0|");
    CqJsonObjectFactory again;
    EXPECT_TRUE(chart.loadJsonString(text, &again));
    // The text brings back the source's lower limit, so 33% is a slice again, but its saved rows
    // do not replace those of the provider.
    EXPECT_EQ(slices(chart), "a 1.0|b 2.0|") << "the live data, grouped as the text says";
}

TEST(PieChart, keepsTheNamesOfASavedPieAsTheyRead)
{
    Rows rows({5, 0, 4});
    rows.m_type = CqChartDataType::Number;
    CqPieChart source;
    source.setRect({0, 0, 300, 300});
    source.setSliceStyle(CqPieChartSliceStyle::Default);
    show(source, rows);
    source.layout();
    std::string text = source.obtainJsonString();
    for (int i = 0; i < 2; ++i) { // the second one has never had a provider
        CqPieChart chart;
        CqJsonObjectFactory factory;
        EXPECT_TRUE(chart.loadJsonString(text, &factory));
        chart.layout();
        // The saved names are already formatted, so they must not be formatted again, not even
        // after a second round of saving and loading.
        EXPECT_EQ(slices(chart), "1,000 5.0|2,000 0.0|3,000 4.0|");
        // Saved before a provider is attached, so the next round starts from a text written by a
        // chart that had only loaded data.
        text = chart.obtainJsonString();
        rows.m_type = CqChartDataType::String;
        show(chart, rows);
        EXPECT_EQ(slices(chart), "a 5.0|b 0.0|c 4.0|");
    }
}

TEST(PieChart, takesOverTheSettingsOfAnother)
{
    Rows rows({5, 4, 3});
    CqPieChart source, chart;
    show(chart, rows);
    source.setSliceStyle(CqPieChartSliceStyle::NumOfSliceDisplay);
    source.setNumOfSliceDisplay(1);
    source.setShowLabelInsideSlice(false);
    source.setGroupTitleValue("Sales");
    source.getValueDataFormat()->setSuffix(" EUR");
    // Only settings are taken over. The chart keeps its own rows and regroups them: one slice is
    // kept, and 4 + 3 make Others 7.0.
    chart.customResetProperties(CqChartResetType::All, &source);
    EXPECT_EQ(slices(chart), "a 5.0|Others 7.0|");
    EXPECT_FALSE(chart.getShowLabelInsideSlice());
    EXPECT_EQ(chart.getGroupTitle()->getText(), "Sales");
    EXPECT_EQ(chart.getValueDataFormat()->getSuffix(), " EUR");
}

TEST_F(LivePieChart, offersMenusForItsSlicesAndForAllOfIt)
{
    // Moved away from the origin and made narrower, so that chart and window coordinates differ
    // and (399, 0) lies outside the chart.
    chart.setRect({0, 10, 390, 290});
    settle();
    CqPie& pie = pieOf(chart);
    const auto middleOf = [this](CqObject& node) {
        const CqRect rect = node.translateRectToParent(node.getBoundingRect(), diagram);
        return CqPoint(rect.x + rect.width / 2, rect.y + rect.height / 2);
    };
    const CqPoint hole = middleOf(pie), name = middleOf(*pie.getChild(0));
    const CqPoint right(hole.x + 60, hole.y), left(hole.x - 60, hole.y);
    const CqPoint corner(pie.translateRectToParent(pie.getBoundingRect(), diagram).x + 3, 295);
    const struct
    {
        const char* what;
        // A menu is asked for only when press and release hit the same target. Moving one pixel
        // within a slice still counts; ending on another slice, in the hole or outside does not.
        CqPoint press, release;
        const char* menu;
    } cases[] = {
        {"a slice", right, {right.x + 1, right.y}, "b"},
        {"the hole", hole, hole, "all"},
        {"a corner", corner, corner, "all"},
        {"a name", name, name, "all"},
        {"from a slice to another one", right, left, ""},
        {"from a slice to the hole", right, hole, ""},
        {"from the hole to a slice", hole, left, ""},
        {"from the hole to beside the chart", hole, {399, 0}, ""},
    };
    for (const auto& c : cases) {
        CqDesktop::movePointer(c.press.x, c.press.y);
        CqDesktop::press(VK_RBUTTON);
        CqDesktop::movePointer(c.release.x, c.release.y);
        CqDesktop::release(VK_RBUTTON);
        CqDesktop::run();
        // Reads the log and empties it in one step, so that each case starts from nothing.
        EXPECT_EQ(std::exchange(rows.m_menus, {}), c.menu) << c.what;
    }
}

TEST_F(LivePieChart, mayBeDeletedWhileItsTooltipGoes)
{
    struct Host : CqHostWindow
    {
        using CqHostWindow::CqHostWindow;
        bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
        {
            // Runs for every message the window gets, so the chart is deleted at the first one
            // that arrives once no hint is showing. Later messages find the pointer cleared and
            // delete null, which does nothing.
            if (!cqGlobalHint.getLastShowingControl())
                delete doomed.get();
            return CqHostWindow::answer(message, wParam, lParam);
        }
        CqAlive<CqPieChart> doomed;
    } window(view.get(), 400, 300);
    // The fixture's chart covers the same area, so it is hidden to leave the pointer to the new
    // one.
    chart.setVisible(false);
    const std::pair<const char*, void (*)()> ways[] = {
        {"the pointer leaves it", [] { CqDesktop::movePointer(2, 2); }},
        {"a right click", [] { CqDesktop::press(VK_RBUTTON); }},
    };
    for (const auto& [name, act] : ways) {
        auto& pie = add(new CqPieChart, {0, 0, 400, 300});
        pie.setHighlightable(true);
        show(pie, rows);
        settle();
        for (const int x : {299, 300})
            CqDesktop::movePointer(x, 160);
        ASSERT_TRUE(cqGlobalHint.isShownWithin(&pie)) << name;
        // Set only once the tooltip is up. Before that, any message would already delete the
        // chart.
        window.doomed = &pie;
        act();
        // No messages are run in between, so the chart has to be gone when the act returns. Code
        // that hides the tooltip must therefore not touch the chart afterwards.
        EXPECT_FALSE(window.doomed) << name;
    }
}

TEST_F(LivePieChart, showsNothingBelowItsTitleWhenItIsFoldedDownToThat)
{
    for (const bool isInside : {false, true}) {
        chart.setShowLabelInsideSlice(isInside);
        chart.setRect({0, 0, 400, 300});
        settle();
        // Shrinks a chart that was already drawn in full, so anything left over from the larger
        // picture is counted as well as anything newly drawn outside its 30 pixels.
        chart.setRect({0, 0, 400, 30});
        settle();
        int left = 0;
        for (int y = 30; y < 300; ++y)
            for (int x = 0; x < 400; ++x)
                left += host.pixelAt(x, y) != "ffffff";
        EXPECT_EQ(left, 0) << isInside;
    }
    chart.setRect({0, 0, 400, 300});
    settle();
    EXPECT_TRUE(pieOf(chart).getChild(0)->getVisible()) << "names come back with the pie";

    const CqPadding padding = chart.getPadding();
    const auto readsTooltip = [this] {
        // The new padding has to be laid out before the pointer sweeps across the chart in steps
        // of 10 pixels.
        settle();
        bool hasTooltip = false;
        for (int x = 0; x < 400; x += 10) {
            CqDesktop::movePointer(x, 170);
            hasTooltip |= cqGlobalHint.getLastShowingControl() != nullptr;
        }
        return hasTooltip;
    };
    EXPECT_TRUE(readsTooltip());
    // More than the chart's 400 by 300 pixels can give, so no room is left for the pie, and slices
    // that are not shown must not answer the pointer.
    chart.setPadding({0, 0, 0, 500});
    EXPECT_FALSE(readsTooltip());
    chart.setPadding(padding);
    EXPECT_TRUE(readsTooltip());
}
