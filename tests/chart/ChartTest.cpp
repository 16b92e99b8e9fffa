/*
 * Tests what the chart base class does for the chart kinds built on it: preparing and reloading
 * data, translating words, sharing out the room between title, legend and plot, and reading and
 * writing settings. A small chart and a small provider write the calls they get into one log, so
 * that the order of calls can be compared as text. Several tests let a callback delete the chart
 * in the midst of a call, which the chart has to survive without touching its members again.
 */
#include "api/general.h"
#include "chart/CqChart.h"
#include "chart/CqChartDataProvider.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartFormatMember.h"
#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqLocalizationInfo.h"
#include "foundation/showValues.h"
#include "render/CqImageResourceProvider.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "serialization/CqFields.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqLegend.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <functional>
#include <memory>
#include <utility>

namespace
{

/// Writes down what it is asked to do.
class NotingChart : public CqChart, public CqChartDataUser
{
public:
    // The chart is its own data user, so it hands itself to both bases. Words are registered here
    // with the member that receives the translation; the third argument is put behind the
    // translated text and is not part of what the host is asked for.
    NotingChart() : CqChart(this), CqChartDataUser(this)
    {
        addWord(total, "Total");
        addWord(caption, "Target", ": ");
    }

    std::string customSerializeTypeID() override { return "NotingChart"; }
    std::size_t obtainLegendCellSize() override { return legendCells; }
    std::string obtainLegendLabel(std::size_t) override { return "Entry"; }

    // Receives the room that title and legend have left, so plot holds the result of the last
    // layout.
    void _customLayout(CqRect rect) override { plot = rect; }
    void beforePrepareData() override { log += "before-prepare "; }
    void beforeReloadData() override { log += "before-reload "; }
    void afterReloadData() override { log += "after-reload "; }
    void reloadChartColors() override { log += "chart-colors "; }
    void resetData() override { log += "reset "; }
    void customPrepareData(CqChartDataProvider*) override { log += "prepare "; }
    void customReloadData() override { log += "reload "; }
    void customReloadColors() override { log += "colors "; }

    // Number of legend entries. With none, the legend takes no room from the plot.
    std::size_t legendCells = 0;
    CqRect plot;
    std::string log;
    std::string total;
    std::string caption;
};

class NotingProvider : public CqChartDataProvider
{
public:
    explicit NotingProvider(std::string& log) : m_log(log) {}
    void beforePrepareData(CqChartDataUser*) override { m_log += "provider-before "; }
    void afterPrepareData(CqChartDataUser*) override { m_log += "provider-after "; }
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 0; }

private:
    // The log belongs to the caller, often to the chart under test, and has to outlive the
    // provider.
    std::string& m_log;
};

} // namespace

TEST(Chart, preparesAndReloadsInTheOrderThatChartKindsRelyOn)
{
    NotingChart chart;
    NotingProvider provider(chart.log);
    chart.prepareData();
    // Without a provider there is nothing to prepare, but old data is still reset. With one, the
    // reset comes after the provider's own preparation and before the chart reads from it.
    EXPECT_EQ(std::exchange(chart.log, {}), "before-prepare reset ");
    chart.setDataProvider(&provider);
    chart.prepareData();
    EXPECT_EQ(std::exchange(chart.log, {}), "before-prepare provider-before reset prepare provider-after ");

    // Laying out first clears the request for a layout, so that the checks below show who asks for
    // a new one: new colours do not, new data does.
    chart.layout();
    chart.reloadColors();
    EXPECT_EQ(std::exchange(chart.log, {}), "colors chart-colors ");
    EXPECT_FALSE(chart.requireLayout());
    // Cleared by hand, so that the flag can only come from reloadData.
    chart.getChartLegend()->setDataUpdated(false);
    chart.reloadData();
    EXPECT_EQ(chart.log, "before-reload reload after-reload colors chart-colors ");
    EXPECT_TRUE(chart.requireLayout() && chart.getTitle()->requireLayout());
    EXPECT_TRUE(chart.getChartLegend()->getDataUpdated());
}

TEST(Chart, followsTheHostsLanguageAtEachPreparation)
{
    // The callback is a plain function pointer and its lambda can capture nothing, so what it
    // shares with the test has to be static.
    static std::string language = " (de)";
    static NotingChart* doomed = nullptr;
    cq_registerCallback([](const char*, std::uint64_t request, std::uint64_t) {
        // The request is the address of a CqLocalizationInfo, which brings the word and takes the
        // translation in a buffer of fixed size.
        auto& word = *reinterpret_cast<CqLocalizationInfo*>(request);
        std::snprintf(word.localizedText, sizeof word.localizedText, "%s%s", word.text, language.c_str());
        // The pointer is cleared before the chart is deleted, so a further question cannot delete
        // it twice.
        delete std::exchange(doomed, nullptr);
    });
    auto* const chart = new NotingChart;
    EXPECT_EQ(chart->total + "|" + chart->caption, "Total (de)|Target (de): ");
    language = " (fr)";
    chart->prepareData();
    EXPECT_EQ(chart->total + "|" + chart->caption, "Total (fr)|Target (fr): ");
    // A member that no longer holds the last translation has been set by the host and is left
    // alone from then on. The other word goes on following the language.
    chart->caption = "Goal: ";
    language = " (it)";
    chart->prepareData();
    EXPECT_EQ(chart->total + "|" + chart->caption, "Total (it)|Goal: ") << "the caption is the host's own";

    std::string log;
    NotingProvider provider(log);
    chart->setDataProvider(&provider);
    // The first question of this preparation deletes the chart. prepareData has to notice and
    // return before it calls the provider, whose log is the test's own and outlives the chart.
    doomed = chart;
    chart->prepareData();
    EXPECT_EQ(log, "") << "the chart is gone";
    // The callback is shared by the whole process and would otherwise answer the charts of later
    // tests.
    cq_registerCallback(nullptr);
}

// Words asked for on creation have to be asked for again, in the same order, when data is
// prepared. A chart kind that fetches a word just once would keep the old language after a switch.
TEST(Chart, asksForTheSameWordsAgainWhateverItsKind)
{
    static std::vector<std::string> words;
    cq_registerCallback([](const char*, std::uint64_t request, std::uint64_t) {
        words.push_back(reinterpret_cast<CqLocalizationInfo*>(request)->text);
    });
    for (const CqObjectType& type : cqObjectTypes()) {
        words.clear();
        const std::unique_ptr<CqJsonObject> object(type.create());
        auto* const chart = dynamic_cast<CqChart*>(object.get());
        // The registry also creates objects that are no charts, and charts without a data user
        // have nothing to prepare.
        if (!chart || !chart->getDataUser())
            continue;
        const std::vector<std::string> first = std::exchange(words, {});
        chart->getDataUser()->prepareData();
        EXPECT_EQ(words, first) << type.typeId;
    }
    cq_registerCallback(nullptr);
}

TEST(Chart, givesThePlotWhatTitleAndLegendLeave)
{
    using enum CqPosition;
    // A title of one line is 26 pixels high, the words of a legend 18 and its scroll bar 10.
    const struct
    {
        CqSize size; // of the content
        const char* title;
        CqPosition titlePosition;
        std::size_t entries;
        CqPosition legendPosition;
        // As x, y, width and height. With the title on top and the legend below, 26 for the title
        // and a gap of 15 put the plot at y = 1 + 41 = 42; the legend takes 36 of the 218 pixels,
        // which leaves 218 - 41 - 36 = 141. Ninety entries need the scroll bar: 18 + 10 = 28, so
        // the plot starts at 29.
        const char* plot;
    } cases[] = {
        {{400, 200}, "", Center, 1, Center, "1 1 400 200"},
        {{400, 200}, "", Top, 0, Top, "1 1 400 200"},
        {{400, 99}, "", Top, 1, Top, "1 1 400 99"},
        {{299, 200}, "", Top, 1, Left, "1 1 299 200"},
        {{300, 200}, "", Top, 1, Left, "80 1 221 200"},
        {{300, 200}, "", Top, 1, Right, "1 1 221 200"},
        {{700, 200}, "", Top, 1, Right, "1 1 585 200"},
        {{400, 336}, "", Top, 1, Top, "1 57 400 280"},
        {{400, 218}, "", Top, 1, Top, "1 37 400 182"},
        {{400, 218}, "Title", Top, 1, Bottom, "1 42 400 141"},
        {{400, 100}, "", Top, 1, Top, "1 25 400 76"},
        {{400, 100}, "", Top, 1, Bottom, "1 1 400 82"},
        {{400, 100}, "", Top, 90, Top, "1 29 400 72"},
        {{0, 0}, "", Top, 0, Top, "1 1 0 0"},
    };
    for (const auto& c : cases) {
        NotingChart chart;
        // One pixel on each side lies outside the content, hence the 2 more and the plots that
        // start at 1. The limits are tested from both sides: a legend at the side needs a width of
        // 300, one on top a height of 100.
        chart.setRect({0, 0, c.size.width + 2, c.size.height + 2});
        chart.getTitle()->setText(c.title);
        chart.setTitlePosition(c.titlePosition);
        chart.legendCells = c.entries;
        chart.setChartLegendPosition(c.legendPosition);
        chart.layout();
        EXPECT_EQ(show(chart.plot), c.plot);
    }
}

// Also to one that comes later.
TEST(Chart, givesATitleThatWrapsTheRoomOfAllItsLines)
{
    using enum CqPosition;
    const std::string text = "Sales of all subsidiaries by quarter and region";
    for (const CqPosition position : {Top, Bottom, Left, Right}) {
        NotingChart chart;
        chart.setRect({0, 0, 302, 302});
        chart.setTitlePosition(position);
        CqChartLabel& title = *chart.getTitle();
        title.getTextProperty().textOption = CqTextOption::MultiLineWordWrap;
        // A short title is laid out first, so that a height kept from its single line would show
        // once the long text is in place.
        title.setText("Sales");
        chart.layout();
        title.setText(text);
        chart.layout();
        const CqRect place = title.getRect();
        const double height =
            cqSharedLayoutHelper().getTextSize(text, title.getTextProperty(), place.width).height;
        // Makes sure that the text does wrap at this width; in one line, the checks below would
        // prove little.
        EXPECT_GT(height, 2 * title.getTextProperty().font.fontSize);
        EXPECT_GE(place.height, height) << show(place);
        EXPECT_TRUE(cqIsEmptyRect(cqIntersectionRect(place, chart.plot))) << show(place) << show(chart.plot);
    }
}

// In a low one, the lines would take the room of the data.
TEST(Chart, showsATitleThatWrapsInOneLineWhereItWouldTakeMoreThanHalfOfTheHeight)
{
    using enum CqTextOption;
    // The last row repeats the first: both charts are used for the whole table, and a title cut to
    // one line in a low chart has to wrap again when there is room.
    const struct
    {
        CqPosition position;
        int height;
        bool isInOneLine;
    } cases[] = {
        {CqPosition::Top, 120, false},   {CqPosition::Top, 90, true},   {CqPosition::Bottom, 90, true},
        {CqPosition::Right, 130, false}, {CqPosition::Right, 60, true}, {CqPosition::Top, 120, false},
    };
    NotingChart wrapping, shortened;
    for (const auto& c : cases) {
        std::vector<unsigned char> looks[2];
        for (const CqTextOption option : {MultiLineWordWrap, SingleLineEllipsis}) {
            NotingChart& chart = option == MultiLineWordWrap ? wrapping : shortened;
            chart.getTitle()->getTextProperty().textOption = option;
            chart.getTitle()->setText("Sales of all subsidiaries by region");
            chart.setTitlePosition(c.position);
            chart.setRect({0, 0, 240, c.height});
            chart.layout();
            PixelCanvas canvas(240, c.height);
            chart.paint(canvas.config(), chart.getRect());
            // Index 1 holds the wrapping chart and index 0 the one with an ellipsis. Equal pixels
            // mean that the wrapping title was drawn as a single shortened line, though its
            // setting stays as it was.
            looks[option == MultiLineWordWrap] = canvas.pixels();
            EXPECT_EQ(chart.getTitle()->getTextProperty().textOption, option) << "it is a setting";
        }
        EXPECT_EQ(looks[0] == looks[1], c.isInOneLine) << c.height;
        // On the right, the title takes width and not height, so the plot is the same however many
        // lines there are.
        EXPECT_EQ(wrapping.plot == shortened.plot, c.isInOneLine || c.position == CqPosition::Right);
    }
}

// One chart has been laid out before the change and the other has not. Both have to end with the
// same plot, or the first still uses a legend size it measured earlier.
TEST(Chart, makesRoomForTheNewLooksOfALegendOnThePage)
{
    const std::function<void(CqLegend&)> changes[] = {
        [](CqLegend& legend) {
            CqTextProperty property = legend.getTextProperty();
            property.font.fontSize = 30;
            legend.setTextProperty(property);
            legend.setRequireToVerifyLayout(true);
        },
        [](CqLegend& legend) {
            // No request for a layout is made here, unlike in the change above: the new padding
            // alone has to reach the plot.
            legend.setPadding({20, 20, 20, 20});
        },
    };
    for (const auto& change : changes)
        for (const CqPosition position : {CqPosition::Top, CqPosition::Right}) {
            NotingChart live, fresh;
            for (NotingChart* chart : {&live, &fresh}) {
                chart->setRect({0, 0, 402, 102});
                chart->legendCells = 1;
                chart->setChartLegendPosition(position);
            }
            live.layout();
            const CqRect before = live.plot;
            for (NotingChart* chart : {&live, &fresh}) {
                change(*chart->getChartLegend());
                chart->layout();
            }
            EXPECT_EQ(live.plot, fresh.plot);
            // Guards against a change without effect, with which the comparison above would hold
            // in any case.
            EXPECT_NE(live.plot, before);
        }
}

TEST(Chart, keepsTitleAndLegendOnTheirSides)
{
    NotingChart chart;
    chart.setRect({0, 0, 502, 402});
    chart.getTitle()->setText("Title");
    chart.legendCells = 1;
    CqLabel& title = *chart.getTitle();
    // Gives the title its natural size, which the expected places below are built from. The
    // content reaches from 1 to 501 across and from 1 to 401 down, with gaps of 15 between the
    // parts.
    title.autoResize();
    const int width = title.getRect().width, height = title.getRect().height;
    const int legendHeight = static_cast<int>(chart.getChartLegend()->obtainLegendHeight());

    chart.layout();
    EXPECT_EQ(title.getRect(), CqRect(1, 1, 500, height));
    EXPECT_EQ(chart.getChartLegend()->getRect(), CqRect(1, 1 + height + 15, 500, legendHeight));
    EXPECT_EQ(chart.plot.y, 1 + height + 15 + legendHeight + 15);
    EXPECT_EQ(chart.plot.y + chart.plot.height, 401);
    // The toolbox lies over the title and takes no room from the other parts.
    EXPECT_EQ(chart.getToolbox()->getRect(), CqRect(2, 2, 498, 25));

    chart.setTitlePosition(CqPosition::Right);
    chart.setTitleVerticalAlign(CqPosition::Bottom);
    chart.setChartLegendPosition(CqPosition::Bottom);
    chart.layout();
    EXPECT_EQ(title.getRect(), CqRect(501 - width, 401 - height, width, height));
    // The title is placed first, so a legend at the bottom gets just the width that the title on
    // the right leaves: 500 - width - 15.
    EXPECT_EQ(chart.getChartLegend()->getRect(),
              CqRect(1, 401 - legendHeight, 500 - width - 15, legendHeight));
    EXPECT_EQ(chart.plot, CqRect(1, 1, 500 - width - 15, 400 - legendHeight - 15));
}

TEST(Chart, readsATextIntoAChartInUse)
{
    NotingChart saved, live;
    saved.getTitle()->setText("Sales");
    saved.setTitlePosition(CqPosition::Bottom);
    saved.setChartLegendPosition(CqPosition::Right);
    saved.setDefaultColorSeries({{1, 2, 3}});
    saved.setShowChartLegend(false);
    // Title and legend have to remain the same objects when a text is read, as a host may hold
    // pointers to them. The legend also keeps this chart as its delegate, not the one that was
    // saved.
    CqChartLabel* const title = live.getTitle();
    CqLegend* const legend = live.getChartLegend();
    live.legendCells = 1;

    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    EXPECT_EQ(live.getTitle(), title);
    EXPECT_EQ(live.getChartLegend(), legend);
    EXPECT_EQ(legend->getDelegate(), &live);
    // Title, legend and toolbox; reading fills these and adds no second set.
    EXPECT_EQ(live.getChildrenCount(), 3u);
    EXPECT_EQ(live.getTitle()->getText(), "Sales");
    EXPECT_EQ(live.getDefaultColorSeries(), saved.getDefaultColorSeries());
    // Follows from the position on the right, which was read with the other settings.
    EXPECT_EQ(legend->getArrangement(), CqArrangement::Vertical);
    EXPECT_FALSE(legend->getVisible());
}

TEST(Chart, leavesItsOpenToolboxAloneWhileSettingsAreWritten)
{
    class ToolboxProvider : public NotingProvider
    {
    public:
        using NotingProvider::NotingProvider;
        bool obtainDataShouldShowToolbox(CqChartDataUser*, CqChartDataPath*) override
        {
            // Both hooks run in the midst of a call from the chart. The tests below use them to
            // delete the chart at that moment.
            if (onQuestion)
                onQuestion();
            return true;
        }
        CqChartToolboxMenuContext* obtainDataToolboxContext(CqChartDataUser*, CqChartDataPath*) override
        {
            ++builds;
            if (onBuild)
                onBuild();
            return nullptr;
        }
        int builds = 0;
        std::function<void()> onBuild, onQuestion;
    };
    NotingChart chart;
    ToolboxProvider provider(chart.log);
    chart.setDataProvider(&provider);
    chart.getToolbox()->setVisible(true);
    chart.mouseEnter(CqEvent());

    CqJsonObjectFactory factory;
    // False, as the text holds just one of the chart's fields; that one is taken over
    // nevertheless. It does not touch the toolbox, so no menu is built.
    EXPECT_FALSE(chart.loadJsonString(R"({"m_remarks": "new"})", &factory));
    EXPECT_EQ(chart.getRemarks(), "new");
    EXPECT_EQ(provider.builds, 0);
    const std::string text = chart.obtainJsonString();
    chart.loadJsonString(text, &factory);
    // A full text brings the toolbox too, and its menu is built once for the whole text, not once
    // for each setting.
    EXPECT_EQ(provider.builds, 1);
    EXPECT_TRUE(chart.getToolbox()->getVisible());

    // The pointer is over this one, and not over its copy.
    auto copy = std::make_unique<NotingChart>();
    copy->setDataProvider(&provider);
    copy->loadJsonString(text, &factory);
    EXPECT_FALSE(copy->getToolbox()->getVisible());

    copy->mouseEnter(CqEvent());
    // The chart is now deleted while it reads a text. After the provider returns, loadJsonString
    // may not use its members any more. The null pointer shows that the hook did run.
    provider.onBuild = [&copy] { copy.reset(); };
    copy->loadJsonString(text, &factory);
    EXPECT_EQ(copy, nullptr);

    copy = std::make_unique<NotingChart>();
    copy->setDataProvider(&provider);
    // The same during a mouse move, where the chart asks whether to show the toolbox at all.
    provider.onQuestion = [&copy] { copy.reset(); };
    copy->mouseMove(CqEvent());
    EXPECT_EQ(copy, nullptr);
}

TEST(Chart, takesOverWhatTheUserCanSet)
{
    NotingChart source, all, looks;
    source.getTitle()->setText("Sales");
    source.setDefaultColor({1, 2, 3});
    source.setRemarks("source");
    // All includes content such as the title's text, while Looks takes colours and leaves the text
    // alone. Remarks are not taken over even with All.
    all.customResetProperties(CqChartResetType::All, &source);
    looks.customResetProperties(CqChartResetType::Looks, &source);
    EXPECT_EQ(all.getTitle()->getText(), "Sales");
    EXPECT_EQ(looks.getTitle()->getText(), "");
    EXPECT_EQ(looks.getDefaultColor(), CqColor(1, 2, 3));
    EXPECT_EQ(all.getRemarks(), "");
}

// A host that has one of its own sets it again after each opening.
TEST(Chart, leavesNoToolboxesBehindInTexts)
{
    std::string text;
    // Each round reads the text of the round before, so a toolbox left behind in it would raise
    // the count from one round to the next.
    for (int i = 0; i < 3; ++i) {
        NotingChart chart;
        CqJsonObjectFactory factory;
        chart.loadJsonString(text, &factory);
        auto* const toolbox = new CqChartToolbox;
        chart.addChild(toolbox);
        chart.setToolbox(toolbox);
        // The former toolbox is still a child after setToolbox. Reading a text removes it and
        // keeps the host's own, which leaves three.
        EXPECT_EQ(chart.getChildrenCount(), 4u) << "title, legend, and the former one";
        text = chart.obtainJsonString();
        EXPECT_TRUE(chart.loadJsonString(text, &factory));
        EXPECT_EQ(chart.getToolbox(), toolbox);
        EXPECT_EQ(chart.getChildrenCount(), 3u);
    }
}

// Charts share a provider, and the deletion of the last one that has it deletes it as well. The
// host must not delete it too.
TEST(Chart, deletesAnImageProviderWithTheLastChartThatHasIt)
{
    struct Provider : CqImageResourceProvider
    {
        explicit Provider(bool& isDead) : m_isDead(isDead) {}
        ~Provider() override { m_isDead = true; }
        std::uint64_t obtainResource(const std::string&, const unsigned char**) override { return 0; }
        bool& m_isDead;
    };
    bool isDead = false;
    auto* const provider = new Provider(isDead);
    auto first = std::make_unique<NotingChart>();
    auto second = std::make_unique<NotingChart>();
    first->setImageResourceProvider(provider);
    second->setImageResourceProvider(provider);
    first.reset();
    EXPECT_FALSE(isDead);
    second->setImageResourceProvider(nullptr);
    // No chart has the provider at this point and it still lives. Setting it again hands it back
    // to the charts, so that the end of the second one deletes it.
    EXPECT_FALSE(isDead) << "a setter deletes nothing";
    second->setImageResourceProvider(provider);
    second.reset();
    EXPECT_TRUE(isDead);
}

namespace
{

class FormattingChart : public NotingChart
{
public:
    void customSerialize() override
    {
        NotingChart::customSerialize();
        fields().serialize(*this, *this);
    }
    bool customDeserialize() override
    {
        bool isComplete = NotingChart::customDeserialize();
        // The operator &= evaluates its right side even if the base class has reported a missing
        // field, so the format is read in any case.
        isComplete &= fields().deserialize(*this, *this);
        log += "read ";
        return isComplete;
    }

    // Calls the function when the format changes. The function reads the member itself, which is
    // fine as it does not run before the member is complete.
    CqChartFormatMember format{this, [this] { log += "format " + format->getPrefix() + ' '; }};

private:
    static const CqFields<FormattingChart>& fields()
    {
        // Built on first use and shared by the charts of this class.
        static const CqFields<FormattingChart> rows{{"m_format", &FormattingChart::format}};
        return rows;
    }
};

} // namespace

TEST(ChartFormatMember, tellsTheChartOnceItHasReadEverything)
{
    FormattingChart saved, live;
    saved.format->setPrefix("EUR");
    saved.format->setSuffix("-");
    CqChartDataFormat* const format = live.format;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    // Prefix and suffix both change, yet the chart is told once, and after "read ", when its other
    // fields are in place too. Outside of reading, a change is told at once, as with USD below.
    EXPECT_EQ(std::exchange(live.log, {}), "read format EUR ");
    EXPECT_EQ(live.format.get(), format);

    live.loadJsonString("{\"m_remarks\":\"x\"}", &factory);
    EXPECT_EQ(std::exchange(live.log, {}), "read ") << "the text brings no format";
    live.format->setPrefix("USD");
    EXPECT_EQ(std::exchange(live.log, {}), "format USD ");
}

TEST(ChartFormatMember, handsAReplacedFormatToTheCaller)
{
    auto chart = std::make_unique<FormattingChart>();
    // Owned by the test from here on, though the chart uses it until set(next). Both calls before
    // that are refused and must not delete it.
    const std::unique_ptr<CqChartDataFormat> old(chart->format.get());
    auto* const next = new CqChartDataFormat;
    EXPECT_FALSE(chart->format.set(nullptr));
    EXPECT_FALSE(chart->format.set(old.get()));
    // True means that the old format now belongs to the caller and the new one to the chart. The
    // swap itself is not reported; the log gets its first entry from setPrefix.
    EXPECT_TRUE(chart->format.set(next));
    next->setPrefix("new");
    EXPECT_EQ(chart->log, "format new ");
    chart.reset();
    // The chart is gone, so a connection left in the old format would call into deleted memory
    // here.
    old->setPrefix("reaches nobody");
}
