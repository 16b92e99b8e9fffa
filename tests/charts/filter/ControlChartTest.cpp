/*
 * Drives a filter chart with simulated pointer, key and window events, and compares its ranges,
 * labels, lists and saved text with what is expected. Tests either hand plain values straight to a
 * chart or connect it to a sample provider, whose listener writes what the host hears into a
 * shared log. A typical test adds a chart, lets the diagram settle, acts, and then takes the log,
 * which empties it for the next step. Helpers find parts by their type and position among the
 * children, so the order of the children matters here.
 */
#include "charts/filter/CqControlChart.h"

#include "SampleChart.h"
#include "SampleControlProvider.h"
#include "api/control.h"
#include "api/view.h"
#include "chart/CqChartLabel.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartRow.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqText.h"
#include "properties/CqPropertyAccessor.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqChartSlider.h"
#include "widgets/CqLegend.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/LiveDiagramTest.h"

#include <limits>
#include <optional>

namespace
{

using enum CqControlChartStyle;

// Not the same as an empty optional: the provider reports NaN as neither null nor blank, its text
// is empty and its number stays NaN, so the chart has to notice it by the value itself.
constexpr double missing = std::numeric_limits<double>::quiet_NaN();
constexpr double blank = std::numeric_limits<double>::infinity(); // the host calls it empty

/// Numbers, or "days" that are their own texts. A missing one has none.
class Entries : public CqControlChartDataProvider
{
public:
    explicit Entries(std::vector<std::optional<double>> values,
                     CqChartDataType type = CqChartDataType::Number)
        : m_values(std::move(values)), m_type(type)
    {
    }

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_values.size(); }
    CqChartDataType obtainDimensionDataType(CqChartDataUser*, std::size_t) override { return m_type; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        // at() throws for an index past the end, which makes a request for an entry that does not
        // exist visible to a test.
        const double value = m_values.at(path.at(0)).value_or(0.0);
        return std::isnan(value) ? "" : value == blank ? "(Blank)" : std::to_string(value);
    }
    bool obtainDimensionDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        return !m_values.at(path.at(0));
    }
    bool obtainDimensionDataIsEmpty(CqChartDataUser*, CqIndexPath path) override
    {
        // An optional without a value compares unequal to a number, so a null entry is not
        // reported as blank as well.
        return m_values.at(path.at(0)) == blank;
    }
    double obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path) override
    {
        const double value = m_values.at(path.at(0)).value_or(0.0);
        // A blank still has a number, and a telling one: a chart that took it without asking
        // whether the entry is blank would begin the range of {blank, 3, 7, blank} at 0.125
        // instead of 3.
        return value == blank ? 0.125 : value;
    }
    bool obtainDateTimeValueFromDateTimeStr(CqChartDataUser*, std::string text, std::uint64_t,
                                            double& value) override
    {
        // atof gives 0 for a text without a number, so "" and "(Blank)" pass here as the moment 0,
        // and the chart has to leave them out on its own. A negative value is the one kind that is
        // refused.
        value = std::atof(text.c_str());
        return value >= 0.0;
    }
    std::string obtainDateTimeStrFromDateTimeValue(CqChartDataUser*, double value, std::uint64_t) override
    {
        return std::to_string(static_cast<int>(value));
    }

private:
    std::vector<std::optional<double>> m_values;
    CqChartDataType m_type;
};

// Looks at direct children and keeps their order, on which callers rely when they pick one by its
// index. Types derived from T are found, too.
template<class T>
std::vector<T*> childrenOf(CqObject& node)
{
    std::vector<T*> found;
    for (CqObject* child : node.getChildren())
        if (auto* const wanted = dynamic_cast<T*>(child))
            found.push_back(wanted);
    return found;
}

class Chart : public CqControlChart
{
public:
    // Without padding the parts begin at the chart's own edges, so expected places can be written
    // as plain numbers.
    Chart() { setPadding({}); }

    // Fills a chart without the fixture's connection to a host. The provider has to be set before
    // prepareData, which is what reads from it.
    void show(CqChartDataProvider& provider)
    {
        setPresentationUseCaseType(0);
        setDataProvider(&provider);
        prepareData();
        reloadData();
    }

    std::string describeRange() const
    {
        // Four characters are enough to tell the cases apart: 3 becomes "3.00" and 12 becomes
        // "12.0".
        return std::to_string(m_dataMin).substr(0, 4) + " to " + std::to_string(m_dataMax).substr(0, 4)
            + (m_isAllNull ? " null" : "");
    }
    // The slider and the box are children in other styles, too, merely not shown, so both can be
    // asked whatever the style is. at() throws if there is none.
    CqChartSlider& slider() { return *childrenOf<CqChartSlider>(*this).at(0); }
    CqControlChartComboBox& comboBox() { return *childrenOf<CqControlChartComboBox>(*this).at(0); }
    std::vector<CqControlChartRow*> rows()
    {
        return childrenOf<CqControlChartRow>(*getCurrentScrollView()->getContentView());
    }
    /// "CqChartSlider 0 22 100 20; ", without the parts that each chart has.
    std::string visibleParts()
    {
        std::string text;
        // The cast brings the legend to the same base type as the child, so that the two pointers
        // can be compared.
        for (CqObject* child : getChildren())
            if (child->getVisible() && child != getTitle()
                && child != static_cast<CqObject*>(getChartLegend()))
                text += child->customSerializeTypeID() + " " + ::show(child->getRect()) + "; ";
        return text;
    }
    /// "20; 80; ": those that show.
    std::string rangeLabels()
    {
        std::string text;
        // The labels of the lower and upper end are the fourth and fifth among the chart's labels.
        // Another label added before them would shift these indexes, and those in the tests that
        // use at(3) and at(4) directly.
        const std::vector<CqChartLabel*> labels = childrenOf<CqChartLabel>(*this);
        for (CqChartLabel* label : {labels.at(3), labels.at(4)})
            if (label->getVisible())
                text += label->getText() + "; ";
        return text;
    }
};

// Holds two connected sample providers and the log they share. Because both write into the one
// log, a test can also see in which order two charts have spoken.
class ControlChart : public LiveDiagramTest
{
protected:
    ControlChart()
    {
        for (SampleControlProvider* provider : {&countries, &orders}) {
            provider->m_offers.toolbox = false;
            // The listener keeps a pointer to the fixture and appends, so several reports between
            // two calls of takeLog stand one after the other, as in "click 31 to 101; click
            // everything; ".
            provider->m_listener = [this](const std::string& what) { log += what + "; "; };
        }
    }

    // Returns once the diagram has settled, so callers can click at places in the chart at once.
    // The diagram holds the chart; a test that deletes it must not use the reference afterwards.
    Chart& addFilter(SampleControlProvider& provider, CqControlChartStyle style, CqRect rect)
    {
        Chart& chart = add(new Chart, rect);
        provider.connect(chart);
        chart.setStyle(style);
        settle();
        return chart;
    }
    void click(int x, int y, bool withCtrl = false)
    {
        CqDesktop::movePointer(x, y);
        if (withCtrl)
            CqDesktop::pressKey(VK_CONTROL);
        CqDesktop::click(VK_LBUTTON);
        // The events run while Ctrl is still down. Released earlier, the key would be up by the
        // time the click is handled, and the choice would replace the others instead of joining
        // them.
        CqDesktop::run();
        CqDesktop::releaseKey(VK_CONTROL);
    }
    void drag(int fromX, int toX, int y)
    {
        CqDesktop::movePointer(fromX, y);
        CqDesktop::press(VK_LBUTTON);
        // The stop halfway gives the chart two moves to follow, and running the events after each
        // lets it handle them one by one, as with a real hand.
        for (const int x : {(fromX + toX) / 2, toX}) {
            CqDesktop::movePointer(x, y);
            CqDesktop::run();
        }
        CqDesktop::release(VK_LBUTTON);
        CqDesktop::run();
    }
    std::string takeLog() { return std::exchange(log, {}); }
    // Open lists are children of the diagram, not of their chart. Hidden ones are dropped here, so
    // this counts what a user would see.
    std::vector<CqControlChartComboBoxScrollView*> openLists()
    {
        auto lists = childrenOf<CqControlChartComboBoxScrollView>(*diagram);
        std::erase_if(lists, [](auto* list) { return !list->getVisible(); });
        return lists;
    }

    SampleControlProvider countries{{SalesColumn::Country}};
    // The 101 entries run from 1 to 101. On a slider 320 wide the centres of the thumbs, 20 wide,
    // travel from 10 to 310, so 3 pixels make a step of 1: the thumb at 70 stands for 1 + 60 / 3 =
    // 21.
    SampleControlProvider orders{{SalesColumn::Order}, {SalesMeasure::Sales}, 101};
    std::string log;
};

} // namespace

TEST_F(ControlChart, takesTheRangeFromTheEndsOfTheData)
{
    using enum CqChartDataType;
    // The data come sorted, upwards or downwards, and the range is taken from the first and last
    // entries that can be used: {12, 7, 3} gives 3 to 12, and nulls, NaN and blanks at the ends
    // are passed over. No entries at all are told apart from entries without a value: "(N/A)"
    // against "(Null)". A text chooses the list instead of a range.
    const struct
    {
        std::vector<std::optional<double>> values;
        CqChartDataType type;
        const char* range;
        CqControlChartStyle style;
        const char* labels;
    } cases[] = {
        {{{}, 3, 7, 12, {}}, Number, "3.00 to 12.0", Range, "3; 12; "},
        {{12, 7, 3}, Number, "3.00 to 12.0", Range, "3; 12; "},
        {{missing, 3, 7, missing}, Number, "3.00 to 7.00", Range, "3; 7; "},
        {{{}, {}}, Number, "0.00 to 0.00 null", Range, "(Null); (Null); "},
        {{}, Number, "0.00 to 0.00", Range, "(N/A); (N/A); "},
        {{5}, Number, "5.00 to 5.00", Range, "5; 5; "},
        {{blank, 3, 7, blank}, Number, "3.00 to 7.00", Range, "3; 7; "},
        {{5, 9}, Time, "5.00 to 9.00", Range, nullptr},
        {{-5, 9}, Date, "0.00 to 0.00", Range, nullptr}, // nobody can read the first one
        {{blank, 5, 9, missing}, Date, "5.00 to 9.00", Range, nullptr},
        {{missing, 5, 9, blank, {}}, DateTime, "5.00 to 9.00", Range, nullptr},
        {{missing, blank}, Date, "0.00 to 0.00 null", Range, "(Null); (Null); "},
        {{3, 7}, String, "0.00 to 0.00", List, ""},
    };
    for (const auto& c : cases) {
        Entries entries(c.values, c.type);
        Chart chart;
        chart.setRect({0, 0, 300, 100});
        chart.reloadData(); // there is nothing yet by which to choose a style
        chart.show(entries);
        EXPECT_EQ(chart.describeRange(), c.range);
        EXPECT_EQ(chart.getStyle(), c.style);
        // The labels are placed, shown or hidden by the layout, so it has to come before they are
        // read.
        chart.layout();
        // A case without expected labels is compared with itself, which leaves the wording of
        // dates and times open.
        EXPECT_EQ(chart.rangeLabels(), c.labels ? c.labels : chart.rangeLabels());
    }
}

TEST_F(ControlChart, showsTheWidgetOfItsStyle)
{
    // The second provider has numbers for values but calls them strings, so the chart must go by
    // the declared type and not by what the text looks like.
    Entries numbers({0, 100}), texts({1, 2}, CqChartDataType::String);
    Chart chart;
    // Sets the style before the size and lays out last, so that the returned parts belong to both.
    const auto partsAt = [&](CqControlChartStyle style, int height) {
        chart.setStyle(style);
        chart.setRect({0, 0, 200, height});
        chart.layout();
        return chart.visibleParts();
    };
    EXPECT_EQ(partsAt(Range, 100), "") << "nobody knows yet what the data will be";
    chart.show(numbers);
    // The height comes from the font, so it is measured instead of written down. The range needs
    // it, a gap of 5 and the slider's 20: one pixel less than labelHeight + 25 shows nothing at
    // all.
    const int labelHeight = childrenOf<CqChartLabel>(chart).at(3)->getRect().height;
    EXPECT_EQ(partsAt(Default, 100), "CqVirtualScrollView 0 0 200 100; ");
    EXPECT_EQ(partsAt(Combo, 100), "CqControlChartComboBox 0 0 200 25; ");
    EXPECT_EQ(partsAt(Combo, 20), "CqControlChartComboBox 0 0 200 20; ");
    EXPECT_EQ(partsAt(Range, labelHeight + 24), "");
    EXPECT_NE(partsAt(Range, labelHeight + 25)
                  .find("CqChartSlider 0 " + std::to_string(labelHeight + 5) + " 200 20; "),
              std::string::npos);
    chart.show(texts);
    const std::string message = partsAt(Range, 100);
    EXPECT_EQ(message.find("Slider"), std::string::npos);
    // visibleParts ends each part with a semicolon, so two of them mean two visible parts: the
    // message that stands in for a slider when the entries are texts.
    EXPECT_EQ(std::ranges::count(message, ';'), 2) << message;
    // The message has to stay within the chart in narrow, low and wide sizes alike. Hidden labels
    // may keep any old place.
    for (const CqSize size : {CqSize(200, 100), CqSize(120, 90), CqSize(60, 40), CqSize(600, 200)}) {
        chart.setRect({0, 0, size.width, size.height});
        chart.layout();
        for (CqChartLabel* label : childrenOf<CqChartLabel>(chart))
            EXPECT_TRUE(!label->getVisible() || cqContainsRect(chart.getRect(), label->getRect()))
                << size.width << ": " << ::show(label->getRect());
    }
}

// In a low strip, whoever filters needs something to choose from, and not its title alone.
TEST_F(ControlChart, givesItsTitleUpForALineOfTheRest)
{
    Entries numbers({0, 100}), texts({1, 2}, CqChartDataType::String);
    // The heights stand in pairs on both sides of a threshold. For a range of numbers, 44 is too
    // low for slider and labels even alone, so the title stays; from 45 to 70 they take its place;
    // from 71 there is room for both. Lists, boxes and messages show something even at 30.
    const struct
    {
        CqControlChartStyle style;
        Entries* entries;
        int height;
        bool showsTitle, showsRest;
    } cases[] = {
        {List, &texts, 30, false, true},    {List, &texts, 65, false, true},
        {List, &texts, 66, true, true},     {Combo, &texts, 30, false, true},
        {Combo, &texts, 54, false, true},   {Combo, &texts, 55, true, true},
        {Range, &texts, 30, false, true},   {Range, &texts, 60, false, true},
        {Range, &texts, 61, true, true},    {Range, &numbers, 44, true, false},
        {Range, &numbers, 45, false, true}, {Range, &numbers, 70, false, true},
        {Range, &numbers, 71, true, true},
    };
    for (const auto& c : cases) {
        Chart chart;
        chart.getTitle()->setText("Countries");
        chart.setStyle(c.style);
        chart.setRect({0, 0, 200, c.height});
        // The title is given up by an empty rectangle, not by hiding it, so that is what is asked.
        // The layout has to run first, as the style, the size or the data have just changed.
        const auto showsTitle = [&chart] {
            chart.layout();
            return !cqIsEmptyRect(chart.getTitle()->getRect());
        };
        // A box is there before any data come and may already have taken the title's place, so it
        // is excepted.
        EXPECT_TRUE(showsTitle() || c.style == Combo) << "there is nothing else yet";
        chart.show(*c.entries);
        EXPECT_EQ(showsTitle(), c.showsTitle) << c.height;
        EXPECT_EQ(!chart.visibleParts().empty(), c.showsRest) << c.height;
    }
}

TEST_F(ControlChart, tellsItsEntriesApart)
{
    // With two decimals the last two would both read 1.03 and the first one as well, so three
    // entries would look alike. The third keeps its short form, without a trailing zero.
    Entries densities({1.026, 1.027, 1.03});
    Chart chart;
    chart.show(densities);
    for (const auto& [entry, text] : {std::pair(0, "1.026"), {1, "1.027"}, {2, "1.03"}})
        EXPECT_EQ(chart.obtainFormattedString(entry), text);
}

TEST_F(ControlChart, makesRowsOnlyForWhatIsInView)
{
    std::vector<std::optional<double>> values(1000, 1.0);
    Entries many(values), few({1, 2, 3});
    Chart chart;
    chart.setStyle(List);
    chart.setRect({0, 0, 200, 100});
    chart.show(many);
    chart.layout();
    // Rows are 25 high, so four fill a height of 100. Scrolled by 10, the first one still shows
    // its lower part from -10 on, and a fifth begins at 90.
    EXPECT_EQ(chart.rows().size(), 4u);
    chart.getCurrentScrollView()->setContentOffsetY(10);
    ASSERT_EQ(chart.rows().size(), 5u);
    EXPECT_EQ(chart.rows()[0]->getRect().y, -10);
    chart.getCurrentScrollView()->setContentOffsetY(25 * 500);
    EXPECT_EQ(chart.rows()[0]->getIndex(), 500);
    // The list is still scrolled to 12500 when its data shrink to three rows, 75 high. Unless the
    // offset comes back with them, there would be no row in view.
    chart.show(few);
    chart.layout();
    EXPECT_EQ(chart.rows().size(), 3u);
}

TEST_F(ControlChart, hasItsScrollBarAgainWhenItComesBackUnderThePointer)
{
    Chart& chart = addFilter(orders, List, {0, 0, 200, 200});
    const auto showsBar = [&chart] {
        // A bar that has faded out can still be a visible child, so its opacity tells whether a
        // user sees it.
        return std::ranges::any_of(childrenOf<CqScrollBar>(*chart.getCurrentScrollView()),
                                   [](CqScrollBar* bar) { return bar->getBackgroundColor().A > 0.0; });
    };
    // Both ways take the list out from under a resting pointer, or make it too low, and bring it
    // back. The steps between have to settle, or the two changes would cancel out before the chart
    // notices.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"hidden and shown",
         [&] {
             chart.setVisible(false);
             settle();
             chart.setVisible(true);
         }},
        {"resized",
         [&] {
             chart.setRect({0, 0, 200, 50});
             settle();
             chart.setRect({0, 0, 200, 200});
         }},
    };
    for (const auto& [name, change] : ways) {
        for (const int y : {100, 101})
            CqDesktop::movePointer(100, y);
        ASSERT_TRUE(showsBar()) << name;
        change();
        settle();
        CqDesktop::movePointer(100, 110);
        CqDesktop::run(100);
        EXPECT_TRUE(showsBar()) << name;
    }

    // It was a range for a while, and the pointer leaves at once.
    chart.setStyle(Range);
    settle();
    // This move goes to the slider, as the list is away. The list has to show its bar on its
    // return without another move, and has to notice when the pointer leaves right after, or the
    // bar would stay for good.
    CqDesktop::movePointer(100, 111);
    chart.setStyle(List);
    settle();
    EXPECT_TRUE(showsBar());
    CqDesktop::movePointer(1000, 1000);
    // The longer run leaves the bar the time it takes to disappear.
    CqDesktop::run(1000);
    EXPECT_FALSE(showsBar());
}

TEST_F(ControlChart, handsChoicesInTheListToTheHost)
{
    Chart& chart = addFilter(countries, List, {0, 0, 200, 200});
    // The steps build on each other. A plain click replaces the choice, with Ctrl it adds or
    // removes one, and a plain click on the only chosen row clears the choice, which the host
    // hears as "everything". Several are named in the order of the rows: Canada before Egypt,
    // though Egypt was chosen first.
    const struct
    {
        int row;
        bool withCtrl;
        const char* heard;
        const char* comboText;
    } clicks[] = {
        {0, false, "click Brazil; ", "Brazil"},         {2, false, "click Egypt; ", "Egypt"},
        {1, true, "click Canada, Egypt; ", "Multiple"}, {1, true, "click Egypt; ", "Egypt"},
        {2, false, "click everything; ", "All"},
    };
    for (const auto& c : clicks) {
        // Rows are 25 high, so 12 below its upper edge is the middle of a row: row 2 is clicked at
        // 62.
        click(20, c.row * 25 + 12, c.withCtrl);
        EXPECT_EQ(takeLog(), c.heard);
        // The box follows the choice although the list is what shows, so it has the right text
        // when the style changes.
        EXPECT_EQ(chart.comboBox().getText(), c.comboText);
    }

    // A double click comes after a single one, and undoes it.
    CqDesktop::movePointer(100, 12);
    CqDesktop::doubleClick(VK_LBUTTON);
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "click Brazil; click everything; ");

    // In this use case a click on a row reaches no host. It is set back for the steps that follow.
    view->setUseCase(2);
    click(20, 12);
    EXPECT_EQ(takeLog(), "");
    view->setUseCase(0);

    // The host may reload the chart in its action, and so drop the choice.
    countries.m_listener = [&](const std::string& what) {
        log += what + "; ";
        chart.prepareData();
        chart.reloadData();
    };
    click(20, 37);
    EXPECT_EQ(takeLog(), "click Canada; ");
    EXPECT_EQ(chart.comboBox().getText(), "All");
    settle();
    EXPECT_FALSE(chart.rows().at(1)->getChecked());
}

TEST_F(ControlChart, handsADraggedRangeToTheHost)
{
    Chart& chart = addFilter(orders, Range, {0, 0, 320, 80});
    // The slider is 20 high, so this is the middle of its thumbs.
    const int y = chart.slider().getRect().y + 10;
    // The lower thumb goes 60 pixels to the right, and 60 / 3 = 20 steps lead from 1 to 21.
    drag(10, 70, y);
    EXPECT_EQ(takeLog(), "click 21 to 101; ");
    EXPECT_EQ(chart.rangeLabels(), "21; 101; ");
    // The upper thumb is drawn far past the lower one but stops at it, so the range shrinks to the
    // single value 21 and does not turn round.
    drag(310, 20, y);
    EXPECT_EQ(takeLog(), "click 21 to 21; ");
    EXPECT_EQ(chart.rangeLabels(), "21; ") << "one label for both thumbs";
    chart.setPresentationUseCaseType(1);
    drag(40, 100, y);
    EXPECT_EQ(takeLog(), "");
}

// Hosts take no clicks while they load.
TEST_F(ControlChart, asksAtEachClickWhetherItsHostWantsIt)
{
    countries.m_offers.leftClick = orders.m_offers.leftClick = false;
    Chart& range = addFilter(orders, Range, {0, 0, 320, 80});
    addFilter(countries, List, {0, 100, 200, 100});
    const int y = range.slider().getRect().y + 10;
    // Starts at wherever the lower thumb is now, since a drag the host does not want still moves
    // it. The click then goes to the first row of the list, which begins at 100.
    const auto choose = [&](int x) {
        drag(range.slider().getThumbRect(CqChartSliderThumbType::MinThumb).x + 10, x, y);
        click(20, 112);
        return takeLog();
    };
    EXPECT_EQ(choose(70), "");
    countries.m_offers.leftClick = orders.m_offers.leftClick = true;
    // The lower thumb at 100 stands for 1 + 90 / 3 = 31. The first row was ticked by the earlier
    // click, unheard, so this click clears it, and the host hears "everything".
    EXPECT_EQ(choose(100), "click 31 to 101; click everything; ");
    countries.m_offers.leftClick = orders.m_offers.leftClick = false;
    EXPECT_EQ(choose(70), "");
}

TEST_F(ControlChart, handsOverTheRangeOfADoubleClick)
{
    Chart& chart = addFilter(orders, Range, {0, 0, 320, 80});
    const int y = chart.slider().getRect().y + 10;
    CqDesktop::movePointer(100, y);
    CqDesktop::click();
    // The 2 marks the press as the second of a double click. The button stays down, so that the
    // pointer can move before it is released.
    CqDesktop::press(VK_LBUTTON, 2);
    CqDesktop::run();
    // Drops what the first click has reported, so that the next check hears the double click
    // alone.
    takeLog();
    CqDesktop::movePointer(102, y + 3); // a hand that trembles
    CqDesktop::release();
    CqDesktop::run();
    // Reads the thumbs at the time of the call, so the expected text is what the slider shows just
    // then, not a range worked out in advance.
    const auto shown = [&] {
        const auto value = [&chart](CqChartSliderThumbType type) {
            return cqDoubleToString(chart.slider().getThumbVal(type), 0);
        };
        return "click " + value(CqChartSliderThumbType::MinThumb) + " to "
            + value(CqChartSliderThumbType::MaxThumb) + "; ";
    };
    EXPECT_EQ(takeLog(), shown());

    CqDesktop::click();
    CqDesktop::press(VK_LBUTTON, 2);
    CqDesktop::movePointer(200, y); // a drag
    CqDesktop::release();
    CqDesktop::run();
    // The single click before may have reported a range as well, so just the end of the log is
    // compared: the last word the host hears must be the range in view.
    EXPECT_TRUE(takeLog().ends_with(shown()));

    chart.setPresentationUseCaseType(1);
    CqDesktop::doubleClick();
    CqDesktop::run();
    EXPECT_EQ(takeLog(), "");
}

TEST_F(ControlChart, handsOverARangeWhoseWindowCloses)
{
    Chart& chart = addFilter(orders, Range, {0, 0, 320, 80});
    const int y = chart.slider().getRect().y + 10;
    // Hides the fixture's drag on purpose for what follows: it neither releases the button nor
    // runs the events, so the drag is still going on when the window closes.
    const auto drag = [&](int fromX, int toX, int atY) {
        CqDesktop::movePointer(fromX, atY);
        CqDesktop::press();
        CqDesktop::movePointer(toX, atY);
    };
    drag(10, 70, y);
    // Removing the view ends the drag, and the range has to be handed over at that moment. The
    // release below comes when nobody is dragging any more.
    context.removeControl(view.get());
    EXPECT_EQ(takeLog(), "click 21 to 101; ");
    CqDesktop::release();

    context.addControl(view.get());
    // A view that was added again needs its diagram again, too, before events can reach the chart.
    context.setActiveDiagram(view.get(), diagram);
    drag(10, 200, 200); // beside it
    CqDesktop::release();
    EXPECT_EQ(chart.rangeLabels(), "21; 101; ");
    drag(70, 10, y);
    // release() gives up the fixture's ownership, because cq_viewFree ends the view; otherwise it
    // would be freed twice. The lower thumb, back from 70 to 10, stands at 1 again.
    cq_viewFree(view.release());
    EXPECT_EQ(takeLog(), "click 1 to 101; ");
}

// The label says just what filters, or rows would be missing that look as if they were within.
TEST_F(ControlChart, dragsToAsManyDecimalsAsTheEntriesHave)
{
    // decimals is how finely a dragged value may be told: as many as the entries have, two for
    // those without an end, and no more than the labels show. A divider shifts that: two decimals
    // of thousands are steps of 10, hence -1, and whole hundredths are two decimals.
    const struct
    {
        std::vector<std::optional<double>> values;
        int decimals;
        std::optional<double> ownMin{}, ownMax{};
        int shownDecimals = -1;
        double divider = 1.0;
    } cases[] = {
        {{1, {}, missing, 4}, 0},
        {{1, 1.5, 2}, 1},
        {{99.95, 0.1 + 0.2, 110}, 2},
        {{0.001, 0.009}, 3},
        {{1.0 / 3.0, 200.0 / 3.0}, 2}, // which have no end
        {{0, 1}, 1, 0.5, 0.9},
        {{0, 0.001, 0.876}, 1, {}, {}, 1},
        {{0, 1, 1234}, -1, {}, {}, -1, 1000}, // 0.49 thousands
        {{0, 0.001, 1}, 2, {}, {}, 0, 0.01},  // such as 41 %
        {{0, 1, 100}, 0, {}, {}, -1, 7},      // tells each of them
    };
    for (const auto& c : cases) {
        Entries entries(c.values);
        Chart& chart = add(new Chart, {0, 0, 320, 80});
        chart.updateValue("m_sliderMax", c.ownMax.value_or(0.0));
        chart.updateValue("m_sliderMin", c.ownMin.value_or(0.0));
        chart.setCustomSliderRange(c.ownMin.has_value());
        chart.getDataFormat()->setDecimals(c.shownDecimals);
        chart.getDataFormat()->setDivider(c.divider);
        chart.show(entries);
        settle();
        // 120 of the 300 pixels are 40 % of the range, so {1, 1.5, 2} gives 1.4.
        drag(10, 130, chart.slider().getRect().y + 10);
        const double min = chart.slider().getThumbVal(CqChartSliderThumbType::MinThumb);
        // Strictly between the ends, so that the checks below do not pass merely because the thumb
        // has not moved.
        EXPECT_GT(min, c.ownMin.value_or(*c.values.front()));
        EXPECT_LT(min, c.ownMax.value_or(*c.values.back()));
        EXPECT_EQ(min, cqRoundToDecimals(min, c.decimals));
        // stod stops at the semicolon after the first label, which is the lower one. Times the
        // divider, it has to be the thumb's value.
        const double told = std::stod(chart.rangeLabels()) * c.divider;
        // Sevenths have no end in decimals. A label with two decimals is off by at most 0.005,
        // which is 0.005 * 7 in the units of the data.
        EXPECT_NEAR(min, told, c.divider == 7 ? 0.005 * 7 : 1e-12) << chart.rangeLabels();
        // Back to the end, which is what the data have.
        drag(310, 250, chart.slider().getRect().y + 10);
        // 400 is beyond the slider, so the thumb stops at the end, and there it must have the
        // entry itself, not a rounded one: 200 / 3 stays 200 / 3.
        drag(chart.slider().getThumbRect(CqChartSliderThumbType::MaxThumb).x + 10, 400,
             chart.slider().getRect().y + 10);
        EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb),
                  c.ownMax.value_or(*c.values.back()));
        // The next chart takes the same place, and the entries of this one end with this turn of
        // the loop.
        delete &chart;
    }
}

// 38 * 0.1 is a trace more than the 3.8 that the label tells: the row would be missing from all charts.
TEST_F(ControlChart, letsEntriesThroughThatItsLabelsName)
{
    // In doubles this is a trace less than 1, the counterpart to 38 * 0.1: here the lower bound
    // has to give way.
    const double belowOne = 1.0 / 49.0 * 49.0;
    // from and to are what the data path gets. A bound moves to an entry that differs from it by a
    // rounding trace, as 3.8 does to 38 * 0.1, and stays as typed without such an entry. Whole
    // neighbours are not traces, not even beyond 2 to the power of 53, where doubles are 2 apart
    // and the neighbours are the very next ones.
    const struct
    {
        std::vector<std::optional<double>> values;
        const char* typed;
        double from, to;
    } cases[] = {
        {{0, 37 * 0.1, 38 * 0.1, 5}, "3.8", 3.8, 38 * 0.1},
        {{0, belowOne, 1.1, 5}, "1", belowOne, 1},
        {{0, 3.7, 3.9, 5}, "3.8", 3.8, 3.8},
        // Large entries leave larger traces, but no others are let through for that.
        {{0, 12.29, 12.3, 12.34, 1e11}, "12.3", 12.3, 12.3},
        {{0, 4006381333931, 4006381333932, 4006381333933}, "4006381333932", 4006381333932, 4006381333932},
        {{0, 9007199254740994, 9007199254740996, 9007199254740998},
         "9007199254740996",
         9007199254740996,
         9007199254740996},
    };
    for (const auto& c : cases) {
        Entries entries(c.values);
        Chart chart;
        chart.setStyle(Range);
        chart.show(entries);
        // The same text for both bounds makes the narrowest range, so an entry gets through by its
        // trace alone or not at all.
        chart.receivedInputValue({c.typed, c.typed}, nullptr);
        // The thumb keeps the typed number. The wider bound goes to the data path and not to the
        // slider or its label.
        EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), std::stod(c.typed));
        Chart reopened; // whose data are still to come
        CqJsonObjectFactory factory;
        // The reopened chart has no entries to compare with, so what it needs for the same bounds
        // has to come from the text.
        reopened.loadJsonString(chart.obtainJsonString(), &factory);
        for (Chart* const each : {&chart, &reopened}) {
            std::pair<double, double> heard;
            each->setCreateDataPathHandler([&heard](const auto&, const auto& ranges) {
                // The ranges come as a set, and a chart with one slider puts one pair of bounds
                // into it.
                heard = *ranges.begin();
                return new CqChartDataPath;
            });
            // The handler makes the path with new and createDataPath passes it on, so it is
            // deleted here.
            delete each->createDataPath();
            EXPECT_EQ(heard, std::pair(c.from, c.to)) << c.typed;
        }
    }
}

// Labels in millions can't tell these apart.
TEST_F(ControlChart, dragsAsTheEntriesAreWhereItsLabelsTellTooFewOfThemApart)
{
    // One decimal of millions is a step of 100,000, more than the whole range. Rounded to that, a
    // thumb could stand nowhere between the ends. Halfway, at 160, it should be near 10 + 92,990 /
    // 2 = 46,505.
    Entries entries({10, 40'000, 93'000});
    Chart& chart = add(new Chart, {0, 0, 320, 80});
    chart.getDataFormat()->setDivider(1e6);
    chart.getDataFormat()->setDecimals(1);
    chart.show(entries);
    settle();
    drag(310, 160, chart.slider().getRect().y + 10);
    EXPECT_NEAR(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), 46'505, 500);
}

TEST_F(ControlChart, showsTheLabelsOfARangeBesideEachOther)
{
    Entries moments({1'234'567, 7'654'321});
    Chart chart;
    chart.getDataFormat()->setPrefix("2024-05-06 07:");
    chart.show(moments);
    // The size to start from. As the chart gets narrower, two labels may shrink but not grow, down
    // to 9 at the least; a single label for both ends is free to be larger again.
    int former = 14;
    for (const int width : {400, 250, 200, 160, 120, 90, 40}) {
        chart.setRect({0, 0, width, 60});
        chart.layout();
        std::vector<CqChartLabel*> shown = childrenOf<CqChartLabel>(chart);
        // An empty label takes no room that a user could see, so it does not count as shown.
        std::erase_if(shown,
                      [](CqChartLabel* label) { return !label->getVisible() || label->getText().empty(); });
        for (CqChartLabel* label : shown) {
            const CqRect place = label->getRect();
            const int fontSize = label->getTextProperty().font.fontSize;
            EXPECT_TRUE(place.x >= 0 && cqMaxX(place) <= width) << width << ": " << ::show(place);
            EXPECT_TRUE(fontSize >= 9 && (fontSize <= former || shown.size() == 1)) << width;
            former = fontSize;
        }
        // Two labels down to 250, a joint one down to 120, and none below, rather than one that is
        // cut off or too small to read.
        EXPECT_EQ(shown.size(), width >= 250 ? 2u : width >= 120 ? 1u : 0u) << width;
        if (shown.size() == 2) {
            EXPECT_LT(cqMaxX(shown[0]->getRect()), shown[1]->getRect().x) << width;
        }
    }
}

TEST_F(ControlChart, takesTypedBoundsAsFarAsTheyAreSound)
{
    Chart& chart = addFilter(orders, Range, {0, 0, 320, 80});
    // A bound beyond the data is taken for their end, so -5 becomes 1 and 5000 becomes 101, but a
    // range that lies wholly outside, such as 102 to 5000, changes nothing. Blanks before a number
    // and letters after it are forgiven. Bounds in the wrong order, texts without a number and NaN
    // are refused without a word to the host.
    const struct
    {
        const char* min;
        const char* max;
        const char* heard;
    } answers[] = {
        {"20", "80", "click 20 to 80; "},
        {"-5", "50", "click 1 to 50; "},
        {"60", "5000", "click 60 to 101; "},
        {"102", "5000", ""},
        {"-5", "0", ""},
        {"90", "95", "click 90 to 95; "},
        {"10", "20", "click 10 to 20; "},
        {" 12.7kg", "20", "click 12 to 20; "},
        {"70", "60", ""},
        {"abc", "5", ""},
        {"nan", "50", ""},
        {"12,5", "20", ""}, // the labels have a decimal dot
        {"12.5.1", "20", ""},
    };
    for (const auto& answer : answers) {
        cq_controlReceiveInputValue2(view.get(), &chart, answer.min, answer.max, nullptr);
        EXPECT_EQ(takeLog(), answer.heard) << answer.min;
    }
    // A single value can't be a range, so the answer to a question for one is ignored.
    cq_controlReceiveInputValue(view.get(), &chart, "5", nullptr);
    EXPECT_EQ(takeLog(), "");

    // Forgets what the host was asked so far, so that the search below finds what this click on
    // the label of the upper end brings about.
    host.takeLog();
    click(childrenOf<CqChartLabel>(chart).at(4)->getRect().x + 3, 5);
    EXPECT_NE(host.takeLog().find("15 "), std::string::npos) << "the host is asked for both bounds";
    // Converted while the chart still lives. The host answers when the chart is gone, and the
    // answer has to be dropped without touching what the pointer once led to.
    CqInputDelegate* const asked = &chart;
    delete &chart;
    cq_controlReceiveInputValue2(view.get(), asked, "1", "2", nullptr);
}

// As hosts fill in fields for numbers: labels that group with dots would mean 1,125 by it.
TEST_F(ControlChart, leavesABoundAloneThatComesBackAsItWasFilledIn)
{
    Entries entries({0, 1.125, 3000});
    Chart& chart = add(new Chart, {0, 0, 320, 80});
    chart.getDataFormat()->setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
    chart.getDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    chart.show(entries);
    settle();
    // Three decimals tell 1.125 from 1125, which is the mistake that could be made here.
    const auto answer = [&](const char* min, const char* max) {
        cq_controlReceiveInputValue2(view.get(), &chart, min, max, nullptr);
        return cqDoubleToString(chart.slider().getThumbVal(CqChartSliderThumbType::MinThumb), 3) + " to "
            + cqDoubleToString(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), 3);
    };
    // The labels' own way: the comma is the decimal sign and the dot groups, so "1.500" is 1500.
    EXPECT_EQ(answer("1,125", "1.500"), "1.125 to 1500.000");
    // By the labels "1.125" would be 1125. But the lower bound is 1.125 now, and this is how a
    // field for numbers shows it, so it is left as it is.
    EXPECT_EQ(answer("1.125", "900"), "1.125 to 900.000");
    // "0.125" is read as a fraction although no bound has that value, while "1.125,5" has both
    // signs and is 1125.5.
    EXPECT_EQ(answer("0.125", "1.125,5"), "0.125 to 1125.500");
}

TEST_F(ControlChart, takesALabelOfAnEndForThatEnd)
{
    Entries entries({1088, 50000, 98764});
    Chart& chart = add(new Chart, {0, 0, 320, 80});
    chart.getDataFormat()->setDivider(1000);
    chart.getDataFormat()->setSuffix("K");
    chart.show(entries);
    settle();
    ASSERT_EQ(chart.rangeLabels(), "1.09K; 98.76K; ");
    // Labels are rounded: 1088 reads "1.09K". As a lower bound that means 1088, since 1090 would
    // shut out the first entry, and "98.76K" as an upper bound means 98764. On the other side the
    // same texts are plain numbers: 1090 as an upper bound, 98760 as a lower one.
    const struct
    {
        const char* min;
        const char* max;
        double from, to;
    } answers[] = {
        {"2K", "50K", 2000, 50000},
        {"1.09K", "98.76K ", 1088, 98764},
        {"98.76K", "98.76K", 98760, 98764},
        {"1.09K", "1.09K", 1088, 1090},
    };
    for (const auto& answer : answers) {
        cq_controlReceiveInputValue2(view.get(), &chart, answer.min, answer.max, nullptr);
        EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MinThumb), answer.from) << answer.min;
        EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), answer.to) << answer.max;
    }
}

TEST_F(ControlChart, opensItsListOverThePage)
{
    Chart& chart = addFilter(countries, Combo, {10, 10, 120, 25});
    EXPECT_TRUE(chart.getCurrentScrollView());
    Chart& low = addFilter(countries, Combo, {200, 260, 120, 25});
    click(20, 20);
    ASSERT_EQ(openLists().size(), 1u);
    // Right below the box, at 10 + 25, as wide as the box and high enough for the eight rows of
    // 25.
    EXPECT_EQ(show(openLists()[0]->getRect()), "10 35 120 200");
    // One point lies within the open list and the other beside it. Equal colours mean that a
    // picture of the page is painted without the list.
    PixelCanvas file(400, 300);
    file.config()->destination = CqPaintDestination::Png;
    diagram->paint(file.config(), diagram->getBoundingRect());
    EXPECT_EQ(file.at(60, 150), file.at(160, 150)) << "an open list is no part of the page";
    // The list begins at 35, so 72 is in its second row and 47 in its first. With Ctrl the list
    // stays open for more choices.
    click(30, 72);
    click(30, 47, true);
    EXPECT_EQ(takeLog(), "click Canada; click Brazil, Canada; ");
    EXPECT_EQ(chart.comboBox().getText(), "Multiple");
    EXPECT_EQ(openLists().size(), 1u);
    chart.reloadData();
    settle();
    EXPECT_EQ(chart.rows().size(), 8u) << "still filled";

    click(20, 20);
    EXPECT_EQ(openLists().size(), 0u) << "closed by its box";
    click(20, 20);
    click(210, 270);
    ASSERT_EQ(openLists().size(), 1u) << "a click on another box closes one and opens the other";
    // The lower box begins at 260, and 260 - 200 = 60.
    EXPECT_EQ(show(openLists()[0]->getRect()), "200 60 120 200") << "above, for want of room";
    click(390, 10);
    EXPECT_EQ(openLists().size(), 0u);

    // Opening twice neither closes the list nor adds a second one.
    low.openPopup(nullptr);
    low.openPopup(nullptr);
    ASSERT_EQ(openLists().size(), 1u);
    // Without an event there is no view whose room could be measured, so the list goes below the
    // box, at 260 + 25, where the click above had put it over the box.
    EXPECT_EQ(openLists()[0]->getRect().y, 285);
    diagram->endGlobalEventDiagramActions();
    EXPECT_EQ(openLists().size(), 0u);
}

TEST_F(ControlChart, cutsItsListToTheRoomInItsWindow)
{
    // The list goes below if it fits there, else above, else to the side with more room: a box at
    // 150 in 300 leaves 125 below and 150 above. It is never lower than one row of 25 and moves up
    // for that, as at 17 in 60, where it begins at 60 - 25 = 35.
    const struct
    {
        int windowHeight, boxY;
        const char* place;
    } cases[] = {
        {240, 10, "10 35 120 200"}, {200, 10, "10 35 120 165"}, {290, 240, "10 40 120 200"},
        {300, 150, "10 0 120 150"}, {60, 10, "10 35 120 25"},   {60, 17, "10 35 120 25"},
        {60, 20, "10 0 120 25"},    {20, 0, "10 0 120 25"},
    };
    for (const auto& c : cases) {
        Chart& chart = addFilter(orders, Combo, {10, c.boxY, 120, 25});
        CqView low;
        ViewWindow window(&low, 450, c.windowHeight, {500, 0}); // without a horizontal scroll bar
        context.addControl(&low);
        context.setActiveDiagram(&low, diagram);
        CqEvent event;
        // The event names the second view, so the room is measured in that window and not in the
        // fixture's.
        event.control = &low;
        chart.openPopup(&event);
        CqDesktop::run();
        ASSERT_EQ(openLists().size(), 1u);
        EXPECT_EQ(show(openLists()[0]->getRect()), c.place) << c.windowHeight << ", " << c.boxY;
        // Far more than there is to scroll, so the list stops at its end. The last of the 101 rows
        // has to be wholly in view even where the list was cut, or nobody could reach it.
        openLists()[0]->setContentOffsetY(1'000'000);
        settle();
        EXPECT_EQ(chart.rows().back()->getIndex(), 100) << c.windowHeight << ", " << c.boxY;
        EXPECT_LE(cqMaxY(chart.rows().back()->getRect()), openLists()[0]->getRect().height);
        // The local view ends with this turn of the loop, so the context must let go of it before.
        context.removeControl(&low);
        delete &chart;
    }
}

TEST_F(ControlChart, keepsItsListOverCharts)
{
    addFilter(countries, Combo, {10, 10, 120, 25});
    click(20, 20);
    // Wraps a child into a painted panel. Applied twice, it puts a chart two levels deep, where
    // looking at direct children would miss it.
    const auto createPanel = [](CqObject* child) {
        auto* const panel = new CqObject;
        panel->setBackgroundColor({200, 200, 200, 1.0});
        panel->addChild(child);
        child->setRect({0, 0, 50, 50});
        return panel;
    };
    // liesBelow says whether the new node has to end up before the list among the diagram's
    // children, and so under it. That holds for charts that would cover the list, also within
    // panels; a chart beside it and a message without a chart keep their place on top.
    const struct
    {
        const char* what;
        CqObject* node;
        CqRect rect;
        bool liesBelow;
    } cases[] = {
        {"a chart beside it", new SampleChart, {200, 40, 100, 100}, false},
        {"a chart made anew", new SampleChart, {0, 40, 300, 200}, true},
        {"a panel with one", createPanel(createPanel(new SampleChart)), {0, 40, 300, 200}, true},
        {"a message", createPanel(new CqChartLabel), {0, 200, 300, 90}, false},
    };
    for (const auto& c : cases) {
        add(c.node, c.rect);
        settle();
        const std::vector<CqObject*>& order = diagram->getChildren();
        EXPECT_EQ(std::ranges::find(order, c.node) < std::ranges::find(order, openLists().at(0)), c.liesBelow)
            << c.what;
    }
    // The first row lies where the new charts were put as well, so the click shows that the list,
    // and not one of them, gets it.
    click(30, 47);
    EXPECT_EQ(takeLog(), "click Brazil; ");
}

TEST_F(ControlChart, writesItsListInReadableColors)
{
    constexpr CqColor white(255, 255, 255), night(20, 22, 30), blue(0, 0, 160);
    Chart& chart = addFilter(countries, Combo, {10, 10, 120, 25});
    chart.setTextColor(white);
    chart.openPopup(nullptr);
    settle();
    // Asks for the colour that is painted, not the one that was set, since the two differ where
    // the set one would be hard to read.
    const auto paintedColor = [&chart] {
        return childrenOf<CqChartLabel>(*chart.rows().at(0)).at(0)->obtainPaintedColor();
    };
    // The text is to be white, but so light a ground does not bear it, so another colour is
    // painted. On the dark ground below, white stays as it is, and blue is the one that has to
    // give way.
    EXPECT_GT(cqContrast(paintedColor(), white), 3.0);
    chart.setPopUpBackgroundColor(night);
    EXPECT_EQ(paintedColor(), white);
    chart.setTextColor(blue);
    EXPECT_GT(cqContrast(paintedColor(), night), 3.0);
    chart.closePopUp(nullptr);
    chart.setTextColor(white);
    chart.setStyle(List);
    settle();
    EXPECT_EQ(paintedColor(), white) << "a list stands on the host's own ground";

    // The colours of the list are saved without it.
    EXPECT_EQ(Chart().obtainJsonString().find("m_popUp"), std::string::npos);
    chart.setScrollBarColor(blue);
    chart.setScrollBarSliderColor(white);
    Chart opened;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(opened.loadJsonString(chart.obtainJsonString(), &factory));
    opened.setStyle(Combo);
    EXPECT_EQ(opened.getPopUpBackgroundColor(), night);
    EXPECT_EQ(opened.getCurrentScrollView()->getBackgroundColor(), night);
    CqScrollBar& bar = *opened.getCurrentScrollView()->getVerticalScrollBar();
    // The bar's colour is transparent until the bar is shown, so it is brought up before the
    // colours are compared.
    bar.setVisible(true);
    bar.showScrollBar();
    EXPECT_EQ(bar.getBackgroundColor(), blue);
    EXPECT_EQ(bar.getSlider()->getColor(), white);
}

// As links and undo steps are, in the action of a choice.
TEST_F(ControlChart, leavesNoListInAPageThatWasSavedWhileItWasOpen)
{
    Chart& chart = addFilter(countries, Combo, {10, 10, 120, 25});
    click(20, 20);
    const std::string text = diagram->obtainJsonString();
    // Counts hidden lists, too, unlike openLists, so 0 means that no list is left in the page at
    // all.
    const auto countListsIn = [](CqDiagram& page) {
        return childrenOf<CqControlChartComboBoxScrollView>(page).size();
    };
    CqDiagram opened;
    CqJsonObjectFactory factory, undo, undoClosed;
    EXPECT_TRUE(opened.loadJsonString(text, &factory));
    // Loaded into another page, the text brings no list along, though it was written while one was
    // open.
    EXPECT_EQ(countListsIn(opened), 0u);

    // Loaded into the page itself, the same text must not leave two lists, nor lose the one in
    // use: it stays open, filled and tied to its box, which can still close it.
    EXPECT_TRUE(diagram->loadJsonString(text, &undo));
    settle();
    EXPECT_EQ(countListsIn(*diagram), 1u) << "still open";
    EXPECT_EQ(chart.rows().size(), 8u);
    click(20, 20);
    EXPECT_EQ(countListsIn(*diagram), 0u);
    // Once the list is closed, an old text from when it was open must not bring it back. A click
    // still opens a single one.
    EXPECT_TRUE(diagram->loadJsonString(text, &undoClosed));
    settle();
    EXPECT_EQ(countListsIn(*diagram), 0u);
    click(20, 20);
    EXPECT_EQ(countListsIn(*diagram), 1u);
}

TEST_F(ControlChart, keepsAListThatIsReadAlone)
{
    // The pointer turns false when the list is gone, so the test can ask for it without touching a
    // deleted object.
    const CqAlive<CqControlChartComboBoxScrollView> list(
        &add(new CqControlChartComboBoxScrollView, {0, 0, 100, 100})); // a host's own
    CqPropertyAccessor accessor(list.get());
    // Hiding a list by its property, or reading its text into it, must not delete it: this one
    // stands for itself and was not opened by a chart.
    accessor.updateValue("m_visible", false);
    ASSERT_TRUE(list);
    EXPECT_FALSE(list->getVisible());

    CqJsonObjectFactory factory;
    list->loadJsonString(list->obtainJsonString(), &factory);
    EXPECT_TRUE(list);
}

TEST_F(ControlChart, closesItsListWhenItsBoxLeaves)
{
    CqObject& panel = add(new CqObject, {0, 0, 300, 280});
    // An open list stands on the page and not in its chart, so it would stay behind when the box
    // moves, grows, changes its style or hides, be it with its panel. Ticking, reloading and
    // laying out leave the box where it is, and so the list open.
    const struct
    {
        const char* what;
        std::function<void(Chart&)> change;
        bool staysOpen;
    } cases[] = {
        {"ticked", [this](Chart&) { click(20, 60); }, true},
        {"reloaded", [](Chart& chart) { chart.reloadData(); }, true},
        {"laid out", [](Chart& chart) { chart.setRequireToVerifyLayout(true, true); }, true},
        {"moved",
         [](Chart& chart) {
             chart.setRect({20, 10, 120, 60});
         },
         false},
        {"moved with its panel",
         [&](Chart&) {
             panel.setRect({0, 9, 300, 280});
         },
         false},
        {"higher",
         [](Chart& chart) {
             chart.setRect({10, 10, 120, 70});
         },
         false},
        {"another style", [](Chart& chart) { chart.setStyle(List); }, false},
        {"hidden", [](Chart& chart) { chart.setVisible(false); }, false},
        {"hidden with its panel", [&](Chart&) { panel.setVisible(false); }, false},
    };
    for (const auto& c : cases) {
        // Earlier cases have moved or hidden the panel, so it is put back before the next chart
        // goes into it.
        panel.setRect({0, 0, 300, 280});
        panel.setVisible(true);
        auto* const chart = new Chart;
        panel.addChild(chart);
        chart->setRect({10, 10, 120, 60});
        chart->setStyle(Combo);
        chart->show(countries);
        chart->openPopup(nullptr);
        settle();
        EXPECT_EQ(openLists().size(), 1u) << c.what;
        c.change(*chart);
        settle();
        EXPECT_EQ(openLists().size(), c.staysOpen ? 1u : 0u) << c.what;
        delete chart;
    }
}

TEST_F(ControlChart, survivesTheEndOfItsPageChartOrList)
{
    Chart* chart = &addFilter(countries, Combo, {10, 10, 120, 25});
    click(20, 20);
    // The list is deleted behind the chart's back. The next click must not reach for the old one
    // but make another.
    delete openLists().at(0);
    click(20, 20);
    EXPECT_EQ(openLists().size(), 1u) << "a new list";

    // The page comes back with the list as it was saved, which belongs to nobody.
    const std::string page = diagram->obtainJsonString();
    CqDiagram other;
    CqJsonObjectFactory factory;
    other.loadJsonString(page, &factory);
    for (auto* list : childrenOf<CqControlChartComboBoxScrollView>(other))
        EXPECT_FALSE(list->getVisible());

    CqDesktop::movePointer(20, 20);
    CqDesktop::press(VK_LBUTTON); // asks for an end that comes too late
    // The chart goes between press and release, with its list open. The release then has no chart
    // to go to, and the list must not outlive it on the page.
    delete chart;
    CqDesktop::release(VK_LBUTTON);
    CqDesktop::run();
    EXPECT_EQ(openLists().size(), 0u);

    addFilter(countries, Combo, {10, 10, 120, 25});
    click(20, 20);
    // Takes the page away while a list is open, and then runs what may still be waiting for it.
    context.removeDiagram(diagram);
    CqDesktop::run();
}

// One key path after the other, as an editor writes them.
TEST_F(ControlChart, takesEndsInAnyOrder)
{
    Chart chart;
    chart.setCustomSliderRange(true);
    // Sets one key and tells the ends of the slider, then those of its thumbs, as "10..90 30..40".
    const auto ends = [&chart](const char* key, double value) {
        chart.updateValue(key, value);
        const auto thumb = [&chart](CqChartSliderThumbType type) {
            return cqDoubleToString(chart.slider().getThumbVal(type), 0);
        };
        return cqDoubleToString(chart.slider().getMin(), 0) + ".."
            + cqDoubleToString(chart.slider().getMax(), 0) + " " + thumb(CqChartSliderThumbType::MinThumb)
            + ".." + thumb(CqChartSliderThumbType::MaxThumb);
    };
    // The upper end is still below 500 and is taken along, as the lower one is when the upper goes
    // down to 90. So each key can be set alone, in whatever order, and the ends never cross.
    EXPECT_EQ(ends("m_sliderMin", 500), "500..500 500..500");
    EXPECT_EQ(ends("m_sliderMax", 600), "500..600 500..600");
    EXPECT_EQ(ends("m_sliderMax", 90), "90..90 90..90");
    EXPECT_EQ(ends("m_sliderMin", 10), "10..90 10..90");
    // Both ends in one text, but the wrong way round: they are dropped, and 10..90 remains, as the
    // next line shows.
    chart.loadJsonStringProperties(R"({"m_sliderMin":50.0,"m_sliderMax":40.0})", nullptr);
    EXPECT_EQ(ends("m_max", 20), "10..90 10..20");
    // The thumbs take each other along as well: a lower one at 30 pulls the upper one up from 20.
    // A value outside the slider, such as 95, moves neither.
    EXPECT_EQ(ends("m_min", 30), "10..90 30..30");
    EXPECT_EQ(ends("m_max", 40), "10..90 30..40");
    EXPECT_EQ(ends("m_min", 95), "10..90 30..40") << "outside";

    // A page that was saved before it had data.
    Chart designed;
    designed.setCustomSliderRange(true);
    CqJsonObjectFactory factory;
    chart.loadJsonString(designed.obtainJsonString(), &factory);
    EXPECT_EQ(ends("m_min", 0), "0..100 0..100");
}

TEST_F(ControlChart, greysTheLabelsOfARangeWithoutALength)
{
    // live has its data before the ends change, anew gets them afterwards. Both have to look the
    // same, so the colour can't depend on the order.
    Entries entries({0, 100});
    Chart live;
    live.show(entries);
    const auto colorOf = [](Chart& chart) {
        return childrenOf<CqChartLabel>(chart).at(3)->getTextProperty().color;
    };
    const CqColor usual = colorOf(live);
    // First ends of no length, 50 to 50, then 50 to 60. The second turn shows that live gets its
    // usual colour back.
    for (const double end : {50.0, 60.0}) {
        Chart anew;
        for (Chart* chart : {&live, &anew}) {
            chart->setCustomSliderRange(true);
            chart->updateValue("m_sliderMin", 50.0);
            chart->updateValue("m_sliderMax", end);
        }
        anew.show(entries);
        EXPECT_EQ(colorOf(live) == usual, end > 50.0);
        EXPECT_EQ(colorOf(live), colorOf(anew));
    }
}

TEST_F(ControlChart, comesBackFromItsText)
{
    Chart source;
    source.updateValue("m_sliderMax", 20.0);
    source.updateValue("m_sliderMin", 10.0);
    source.updateValue("m_customSliderRange", true);
    source.updateValue("m_min", 12.0);
    // Beyond the slider's end of 20, and so read back as 20.
    source.updateValue("m_max", 30.0);
    const std::string text = source.obtainJsonString();
    // The text keeps that no style was chosen, while the property answers with the style that
    // results. Were "List" saved, the chart could no longer go by its data.
    EXPECT_NE(text.find("\"m_style\":\"Default\""), std::string::npos);
    std::string style;
    EXPECT_TRUE(source.obtainValue("m_style", style));
    EXPECT_EQ(style, "List");

    Chart& chart = addFilter(orders, List, {0, 0, 200, 200});
    CqVirtualScrollView* const list = chart.getCurrentScrollView();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(text, &factory));
    EXPECT_EQ(chart.slider().getMin(), 10.0);
    EXPECT_EQ(chart.slider().getMax(), 20.0);
    EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MinThumb), 12.0);
    EXPECT_EQ(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), 20.0);
    // Loading has to fill the list that is there. A new one would leave the pointers of others on
    // an old one.
    EXPECT_EQ(chart.getCurrentScrollView(), list);

    // A box shows its own text, whatever its label brings.
    const char* const labelOnly = R"({"m_children":[{"m_text":"Egypt","_ID_":1,"_typeID_":"CqChartLabel"}]})";
    CqControlChartComboBox box;
    box.setText("All");
    CqJsonObjectFactory boxFactory;
    box.loadJsonString(labelOnly, &boxFactory);
    EXPECT_EQ(childrenOf<CqChartLabel>(box).at(0)->getText(), box.getText());

    // The box names what filters, once there is something to filter.
    source.comboBox().setText("Egypt");
    Chart fresh;
    for (Chart* target : {&fresh, &chart}) {
        CqJsonObjectFactory reader;
        EXPECT_TRUE(target->loadJsonString(source.obtainJsonString(), &reader));
        // The fresh chart has no data and believes the saved text. The other one has data of which
        // nothing is chosen, so it says "All".
        EXPECT_EQ(target->comboBox().getText(), target == &fresh ? "Egypt" : "All");
    }
    // A reload without a provider still brings nothing to filter, so the saved name stays. With a
    // provider, even one without entries, it gives way.
    fresh.reloadData();
    EXPECT_EQ(fresh.comboBox().getText(), "Egypt");
    Entries none({});
    fresh.show(none);
    EXPECT_EQ(fresh.comboBox().getText(), "All");

    // Rows that a text has made hand out choices, too.
    chart.setRect({0, 0, 200, 200});
    settle();
    // Saved with its rows in it, so that loading makes rows from the text. They need the same
    // connection to the chart as those it makes itself, or the click would go unheard.
    const std::string withRows = chart.obtainJsonString();
    CqJsonObjectFactory again;
    EXPECT_TRUE(chart.loadJsonString(withRows, &again));
    settle();
    click(20, 12);
    EXPECT_EQ(takeLog(), "click 1; ");
}

// With that, the host filters what it loads.
TEST_F(ControlChart, tellsTheRangeOfASavedPageUntilThereAreData)
{
    Chart& saved = addFilter(orders, Range, {0, 0, 320, 80});
    saved.updateValue("m_max", 80.0);
    saved.updateValue("m_min", 20.0);
    std::string text = saved.obtainJsonString();
    // Asks for the range both as properties and by the data path and expects the same pair. The
    // path is made here, so it is deleted here.
    const auto rangeOf = [](Chart& chart) {
        double min = 0.0, max = 0.0;
        EXPECT_TRUE(chart.obtainValue("m_min", min) && chart.obtainValue("m_max", max));
        chart.setCreateDataPathHandler([=](auto, const std::set<std::pair<double, double>>& ranges) {
            EXPECT_EQ(ranges.count({min, max}), 1u);
            return new CqChartDataPath;
        });
        delete chart.createDataPath();
        return cqDoubleToString(min, 0) + " to " + cqDoubleToString(max, 0);
    };
    for (int times = 0; times < 2; ++times) { // saved again without having been filled
        Chart& chart = add(new Chart, {});
        CqJsonObjectFactory factory;
        EXPECT_TRUE(chart.loadJsonString(text, &factory));
        chart.reloadData();
        settle();
        EXPECT_EQ(rangeOf(chart), "20 to 80");
        // Saved before the provider is connected, because with data the range becomes theirs, 1 to
        // 101, and the second turn is to start from 20 to 80.
        text = chart.obtainJsonString();
        orders.connect(chart);
        EXPECT_EQ(rangeOf(chart), "1 to 101");
    }
}

TEST_F(ControlChart, takesEndsBeyondTheDataForTheirs)
{
    Entries entries({1, 1088});
    Chart chart;
    chart.show(entries);
    const auto rangeAfter = [&chart](const char* key, double value) {
        chart.updateValue(key, value);
        return cqDoubleToString(chart.slider().getThumbVal(CqChartSliderThumbType::MinThumb), 0) + " to "
            + cqDoubleToString(chart.slider().getThumbVal(CqChartSliderThumbType::MaxThumb), 0);
    };
    EXPECT_EQ(rangeAfter("m_max", 300), "1 to 300");
    EXPECT_EQ(rangeAfter("m_min", 100), "100 to 300");
    // 0 is below the first entry and means it, 1, just as 5000 means 1088. A lower end above the
    // data, such as 2000, would leave nothing, so it is ignored.
    EXPECT_EQ(rangeAfter("m_min", 0), "1 to 300");
    EXPECT_EQ(rangeAfter("m_max", 5000), "1 to 1088");
    EXPECT_EQ(rangeAfter("m_min", 2000), "1 to 1088");
}

// An undo brings back the rows of a longer list.
TEST_F(ControlChart, asksForNoEntryThatTheDataNoLongerHave)
{
    Entries before({1, 2, 3}, CqChartDataType::String), now({1}, CqChartDataType::String);
    Chart& chart = add(new Chart, {0, 0, 200, 200});
    chart.show(before);
    settle();
    // This text holds three rows, while the data have one entry when it is read back. A row that
    // asked for the second would make the provider's at() throw.
    const std::string text = chart.obtainJsonString();
    chart.show(now);
    CqJsonObjectFactory factory;
    EXPECT_NO_THROW(chart.loadJsonString(text, &factory));
}

// Hosts that are asked may close the page that asks.
TEST_F(ControlChart, endsAClickForWhichItsHostDeletesIt)
{
    struct Closing : Entries
    {
        using Entries::Entries;
        bool obtainDataShouldLeftClickAction(CqChartDataUser*, CqChartDataPath*) override
        {
            // The chart is deleted in the middle of its own question. Leaving a null pointer makes
            // a further call harmless and lets the test see that it happened.
            delete std::exchange(chart, nullptr);
            // Yes, the click is wanted: a chart that went on from here would ask for the action
            // next, and that counts as a failure.
            return true;
        }
        std::function<void()> obtainDataLeftClickAction(CqChartDataUser*, CqChartDataPath*) override
        {
            ADD_FAILURE() << "there is no chart to ask for";
            return {};
        }
        Chart* chart = nullptr;
    };
    for (const CqControlChartStyle style : {List, Range, Combo}) {
        Closing entries({0, 50, 100});
        entries.chart = &add(new Chart, {0, 0, 320, 80});
        entries.chart->show(entries);
        entries.chart->setStyle(style);
        settle();
        if (style == Range) {
            // The slider's place is read before the drag begins, while there is still a chart. The
            // rest of the gesture goes on after its end.
            drag(310, 160, entries.chart->slider().getRect().y + 10);
        } else {
            click(20, 12);
            // In a box the first click opens the list and this one chooses from it. In a list the
            // first click has already ended the chart, so this one meets an empty place.
            click(20, 40);
        }
        EXPECT_EQ(entries.chart, nullptr);
        settle();
    }
}
