/*
 * Paints pairs of charts and compares them: one has lived through a change, such as a setting, a
 * size or an undo, and the other was made in the final state from the start. The settings to try
 * are not listed here but read from the JSON text that a chart writes of itself, so a new one is
 * tried without being entered; the two tables name those that are left out. Other tests compare
 * saved texts instead of pixels. Each test runs once for each kind of kinds(), and its charts
 * share the provider of the fixture.
 */
#include "charts/ShownChart.h"
#include "foundation/storedEnumerations.h"
#include "scene/CqTreePrinter.h"
#include "serialization/documents.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <regex>
#include <set>

using rapidjson::Document;
using rapidjson::Value;

namespace
{

/// What a live chart shows otherwise than a new one, on purpose.
constexpr struct
{
    std::string_view key;
    const char* reason;
} exceptions[] = {
    {"m_rect", "whoever moves a node repaints both places"},
    {"m_align", "whoever moves a node repaints both places"},
    {"m_visible", "whoever hides a node repaints its place"},
    {"m_useAllBarSelection", "acts once, at the next reload"},
};

bool isException(std::string_view key)
{
    return std::ranges::any_of(exceptions, [key](const auto& row) { return row.key == key; });
}

/// What a chart keeps when it takes over the settings of another one. Those of axes stand here without
/// their ending.
constexpr struct
{
    // Empty for a row that holds for each kind; otherwise the name from kinds(), spelled alike.
    std::string_view kind;
    // Each name has a space on both sides, also the first and the last of a row, because isKept
    // searches for the name with its spaces. Without them m_min would be found within m_minZ.
    std::string_view keys;
} keptSettings[] = {
    {"",
     " m_name m_rect m_align m_visible m_autoResize m_highlightable m_highlighted m_selectable m_selected "},
    {"", " m_color m_remarks m_titleDefaultValue m_axisDefaultTitleValue m_hintInfo m_isYAxisVertical "},
    {"", " m_gridLineOpacity m_isContinuous m_isCustomizedIsContinuous "},
    {"", " m_useAllBarSelection m_resetAllBarSelection "},
    {"LineBar", " m_isStacked "},
    {"Scatter", " m_minZ m_maxZ "},
    {"Pie", " m_isDonut m_minRadius m_groupDefaultTitleValue "},
    {"HeatMap", " m_customMinMaxValue m_customMaxValue m_customMinValue m_rowTitleValue m_columnTitleValue "},
    {"Table", " m_leftPanelWidth "},
    {"Kpi", " m_targetFontSize m_offsetY "},
    {"Trend", " m_percentageChange m_indicatorRect "},
    {"Filter", " m_sliderLineColor m_customSliderRange m_sliderMin m_sliderMax m_min m_max "},
    {"Timestamp", " m_showYLabels "},
};

bool isKept(std::string_view kind, std::string_view key)
{
    // find gives npos, the largest number, when an ending is missing, so the smaller result is
    // where the name stops, and substr takes the whole key if neither is there.
    // m_axisTitleValue_XAXIS becomes " m_axisTitleValue ", and m_isDonut stays whole.
    const std::string name =
        ' ' + std::string(key.substr(0, std::min(key.find("_XAXIS"), key.find("_YAXIS")))) + ' ';
    return std::ranges::any_of(keptSettings, [&](const auto& row) {
        return (row.kind.empty() || row.kind == kind) && row.keys.find(name) != row.keys.npos;
    });
}

/// Makes it another value of the same type, different enough to be seen.
void change(Value& value, Document::AllocatorType& allocator)
{
    if (value.IsBool()) {
        value.SetBool(!value.GetBool());
    } else if (value.IsInt()) {
        // This branch comes before IsNumber, which is true of integers too. 12 becomes 6, while 5
        // becomes 7 and 0 becomes 2: halving would leave a 0 as it is.
        value.SetInt(value.GetInt() > 5 ? value.GetInt() / 2 : value.GetInt() + 2);
    } else if (value.IsNumber()) {
        // Half of 0 would be 0 again, hence the 5. Integers too large for an int also come here
        // and turn into doubles.
        value.SetDouble(value.GetDouble() == 0.0 ? 5.0 : value.GetDouble() / 2);
    } else if (value.IsString()) {
        value.SetString((value.GetString() + std::string("x")).c_str(), allocator);
    } else if (value.IsArray()) {
        for (Value& element : value.GetArray())
            change(element, allocator);
    } else if (value.IsObject() && value.HasMember("R")) {
        // Half way round the circle of 256 values: 200 becomes 72 and 0 becomes 128, so each part
        // differs by 128 and stays within its range.
        for (const char* part : {"R", "G", "B"})
            value[part].SetInt((value[part].GetInt() + 128) % 256);
        value["A"].SetDouble(1.0);
    } else if (value.IsObject()) {
        for (auto& member : value.GetObject())
            change(member.value, allocator);
    }
}

/// Other values for a setting. Which enumeration a name is from, only the chart knows; others change nothing.
std::set<std::string> otherValues(const Value& value)
{
    std::set<std::string> others;
    // Names of an enumeration are tried one by one, each in quotes as JSON needs it. A string for
    // which otherNames gives nothing is taken as free text and gets an x at its end below.
    if (value.IsString())
        for (const std::string& name : otherNames(value.GetString()))
            others.insert('"' + name + '"');
    if (others.empty()) {
        Document other = copyOf(value);
        change(other, other.GetAllocator());
        others.insert(textOf(other));
    }
    return others;
}

/// "" for the chart itself, and the keys of its data formats.
std::vector<std::string> partsWithSettings(ShownChart& chart)
{
    // The chart comes first, under the empty key that ShownChart::part understands as the chart
    // itself. A format that is null has no settings and is left out.
    std::vector<std::string> keys{""};
    const Document text = parse(chart.part("").obtainJsonString());
    for (const auto& member : text.GetObject())
        if (std::string_view(member.name.GetString()).ends_with("DataFormat") && member.value.IsObject())
            keys.push_back(member.name.GetString());
    return keys;
}

class LiveSettings : public testing::TestWithParam<Kind>
{
protected:
    LiveSettings() { CqHostWindow::reset(); }

    // The two charts differ only in order: one gets data, is painted and then gets the setting,
    // the other gets the setting before its data. The live one isn't loaded again, so the setting
    // alone must bring about whatever layout and painting it needs.
    void compare(const std::string& part, const std::string& setting)
    {
        ShownChart live(GetParam());
        live.load(*provider);
        live.paint();
        live.part(part).loadJsonStringProperties(setting, nullptr);
        live.paint();

        ShownChart anew(GetParam());
        anew.part(part).loadJsonStringProperties(setting, nullptr);
        anew.load(*provider);
        anew.paint();

        EXPECT_LE(live.differenceTo(anew), trace) << part << " " << setting;
    }

    static constexpr int trace = 16; ///< that letters may lose at the edge of what is painted

    // The charts get its bare address. They are local to the tests, so they are gone before the
    // fixture frees it.
    const std::unique_ptr<CqChartDataProvider> provider = GetParam().provide();
};

} // namespace

// Each setting is changed by itself, in a chart that shows its data and in one that gets them afterwards.
TEST_P(LiveSettings, lookLikeThoseOfANewChart)
{
    ShownChart chart(GetParam());
    chart.load(*provider);
    for (const std::string& part : partsWithSettings(chart)) {
        const Document settings = parse(chart.part(part).obtainJsonStringProperties());
        for (const auto& setting : settings.GetObject()) {
            const std::string key = setting.name.GetString();
            if (key.starts_with("_") || isException(key))
                continue;
            for (const std::string& value : otherValues(setting.value))
                compare(part, "{\"" + key + "\":" + value + "}");
        }
    }
}

// Nothing is left of the sizes before.
TEST_P(LiveSettings, fitEachSizeAsInANewChart)
{
    ShownChart live(GetParam());
    live.load(*provider);
    live.paint();
    // Widths and heights go up and down separately: from 300 x 100 to 100 x 145 one shrinks while
    // the other grows. All fit into the window of 360 x 260 with its border of 5.
    const CqSize sizes[] = {{300, 100}, {100, 145}, {150, 100}, {125, 155}, {340, 240}};
    for (const CqSize size : sizes) {
        live.resize(size);
        live.paint();
        ShownChart anew(GetParam());
        anew.load(*provider);
        anew.resize(size);
        anew.paint();
        EXPECT_LE(live.differenceTo(anew), trace) << size.width << " x " << size.height;
    }
}

// Such as one that its user has folded down to the title.
TEST_P(LiveSettings, stayWithinTheirTile)
{
    ShownChart chart(GetParam());
    for (const char* const density : {"Medium", "Compact"}) {
        chart.part("").loadJsonStringProperties(
            R"({"m_axisTitleValue_XAXIS":"Countries","m_axisTitleValue_YAXIS":"Sales in thousands","m_dataDensity":")"
                + std::string(density) + "\"}",
            nullptr);
        chart.load(*provider);
        for (const int width : {60, 300, 350})
            for (int height = 4; height < 80; height += 4) {
                chart.resize({width, height});
                chart.paint();
                // The rectangle must be the one that resize gives the chart, 5 from the left and
                // the top. A failure prints the first painted place outside of it.
                EXPECT_EQ(chart.findBeside({5, 5, width, height}), "")
                    << width << " x " << height << ", " << density;
            }
    }
}

// Also a chart that was saved without room for what it shows.
TEST_P(LiveSettings, unfoldWithAllThatTheyShowed)
{
    ShownChart live(GetParam()), anew(GetParam()), opened(GetParam());
    for (ShownChart* chart : {&live, &anew}) {
        chart->load(*provider);
        chart->paint();
    }
    live.resize({300, 30});
    live.paint();
    CqJsonObjectFactory factory;
    // The text is written while the chart is only 30 high, so opened starts folded and has not
    // been painted in full size before.
    opened.chart().loadJsonString(live.chart().obtainJsonString(), &factory);
    opened.load(*provider);
    opened.paint();
    for (ShownChart* chart : {&live, &anew, &opened}) {
        chart->resize({340, 240});
        chart->paint();
    }
    EXPECT_LE(live.differenceTo(anew), trace);
    EXPECT_LE(opened.differenceTo(anew), trace);
}

// A text has no node for each datum: layout makes them anew. Older texts had them.
TEST_P(LiveSettings, areUndoneWhateverNodesTheTextHas)
{
    ShownChart live(GetParam()), anew(GetParam());
    for (ShownChart* chart : {&live, &anew}) {
        chart->load(*provider);
        chart->paint();
    }
    const std::string text = live.chart().obtainJsonString();
    const std::string older =
        live.chart().obtainJsonStringFromTemplate(CqJsonObjectUseCase::Properties, "", false, false);
    const auto count = [](const std::string& where, const char* type) {
        // The quotes belong to the pattern, so a type counts only by its whole name: CqTile
        // doesn't count a longer name that begins so.
        const std::regex typeId("\"_typeID_\":\"" + std::string(type) + '"');
        return std::distance(std::sregex_iterator(where.begin(), where.end(), typeId), {});
    };
    constexpr const char* nodes[] = {"Cq(Tornado|)(Chart|)StackedBar\\w*", "CqLine(Segment|Point)",
                                     "CqScatterPoint", "CqKpiPanel"};
    for (const char* type : nodes)
        EXPECT_EQ(count(text, type), 0) << type;
    EXPECT_LE(count(text, "CqTile"), 1);
    std::set<std::string> savedAgain;
    for (const std::string& saved : {older, text}) {
        CqJsonObjectFactory factory;
        // Read into the chart that is already showing. Its data are not loaded again, so it must
        // fill the nodes from what it has.
        EXPECT_TRUE(live.chart().loadJsonString(saved, &factory));
        live.paint();
        EXPECT_LE(live.differenceTo(anew), trace);
        savedAgain.insert(live.chart().obtainJsonStringNoObjectIDs());
    }
    EXPECT_EQ(savedAgain.size(), 1u);
}

// Hosts ask that way whether a page has changed since it was saved.
TEST_P(LiveSettings, haveTheSameTextToCompareAfterAnUndo)
{
    ShownChart live(GetParam());
    live.load(*provider);
    live.paint();
    const std::string text = live.page().obtainJsonStringNoObjectIDs();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.page().loadJsonString(live.page().obtainJsonString(), &factory));
    live.paint();
    EXPECT_EQ(live.page().obtainJsonStringNoObjectIDs(), text);
}

// Whoever adds a setting decides whether it goes along, or says above that it doesn't.
TEST_P(LiveSettings, areTakenOverByAnotherChart)
{
    ShownChart source(GetParam()), target(GetParam());
    const Document settings = parse(source.part("").obtainJsonStringProperties());
    for (const auto& setting : settings.GetObject()) {
        const std::string key = setting.name.GetString();
        // Changes pile up in the source here, unlike in compare. Of several names the last in
        // alphabetical order stays, as the set is sorted. Settings that are kept stay untouched in
        // both charts, so the comparison below can go through all keys.
        if (!key.starts_with("_") && !isKept(GetParam().name, key))
            for (const std::string& value : otherValues(setting.value))
                source.part("").loadJsonStringProperties("{\"" + key + "\":" + value + "}", nullptr);
    }
    dynamic_cast<CqChart&>(target.part(""))
        .customResetProperties(CqChartResetType::All, dynamic_cast<CqChart*>(&source.part("")));

    const Document wanted = parse(source.part("").obtainJsonStringProperties());
    const Document taken = parse(target.part("").obtainJsonStringProperties());
    for (const auto& setting : wanted.GetObject())
        EXPECT_EQ(textOf(taken[setting.name]), textOf(setting.value)) << setting.name.GetString();
}

// Bands, rulers, lit elements and scroll bars that come with the pointer belong to the window.
TEST_P(LiveSettings, showInFilesNothingOfThePointer)
{
    ShownChart chart(GetParam());
    chart.part("").loadJsonStringProperties(R"({"m_highlightable":true})", nullptr);
    chart.load(*provider);
    chart.paint();
    const std::string untouched = chart.obtainPng();
    for (int x = 30; x < 350; x += 40)
        for (int y = 20; y < 250; y += 40) {
            chart.hover(x, y);
            // The window is painted with the pointer on the chart, then the page is exported, then
            // the window is painted again: the export must neither contain what the pointer brings
            // nor take it away from the window.
            const std::string shown = chart.obtainPixels();
            ASSERT_TRUE(chart.obtainPng() == untouched) << x << ", " << y;
            ASSERT_TRUE(chart.obtainPixels() == shown) << x << ", " << y;
        }
}

// An editor compares texts to know whether there is anything to save.
TEST_P(LiveSettings, areWrittenAloneWhereverThePointerHasBeen)
{
    dynamic_cast<SampleProvider&>(*provider).m_offers.toolbox = false; // it may be open on purpose
    CqDesktop::setTime(1'000'000);                                     // it stands still
    ShownChart chart(GetParam());
    chart.load(*provider);
    chart.paint();
    chart.hover(1, 1);
    CqDesktop::run(1000); // scroll bars fade
    const std::string untouched = chart.chart().obtainJsonString();
    for (int x = 30; x < 350; x += 40)
        for (int y = 20; y < 250; y += 40) {
            chart.hover(x, y);
            chart.hover(x + 1, y);
            chart.hover(1, 1);
            CqDesktop::run(1000);
            ASSERT_EQ(chart.chart().obtainJsonString(), untouched) << x << ", " << y;
        }
}

// Pasted by its text, a chart has all ids of the one that it was copied from.
TEST_P(LiveSettings, areReadForACopyOnTheSamePage)
{
    ShownChart shown(GetParam());
    CqDiagram& page = shown.page();
    CqJsonObjectFactory factory;
    auto* const copy = GetParam().create();
    shown.load(*provider);
    shown.paint();
    copy->loadJsonString(page.getChild(0)->obtainJsonString(), &factory);
    page.addChild(copy);
    shown.load(*copy, *provider);
    shown.paint();
    const std::string saved = page.obtainJsonString();

    CqDiagram opened;
    EXPECT_TRUE(opened.loadJsonString(saved, &factory));
    std::vector<std::string> trees;
    for (CqObject* child : opened.getChildren()) {
        ShownChart::load(dynamic_cast<CqChart&>(*child), *provider);
        opened.layout();
        trees.push_back(CqTreePrinter::print(*child));
    }
    ASSERT_EQ(trees.size(), 2u);
    EXPECT_EQ(trees[0], trees[1]);

    // The copy moves to index 0 and reading the text must bring it back to 1, as the same object:
    // the pointer is compared, not the content.
    copy->bringToBack();
    EXPECT_TRUE(page.loadJsonString(saved, &factory)); // as an undo does
    ASSERT_EQ(page.getChildrenCount(), 2u);
    EXPECT_EQ(page.getChild(1), copy);
}

// Half the data are none.
TEST_P(LiveSettings, showNoDataThatBreakOff)
{
    ShownChart empty(GetParam()), full(GetParam()), live(GetParam());
    empty.paint();
    full.load(*provider);
    full.paint();
    bool isLost = true;
    // Goes 0, 1, 2, 4, 7, 11, 17 and so on, in growing steps, until a load needs no more questions
    // than it is given. With 0 the first question fails.
    for (int questions = 0; isLost; questions += 1 + questions / 2) {
        questionsLeft = questions;
        try {
            live.load(*provider);
            isLost = false;
        } catch (const Lost&) {
            // The chart had all its data from the round before, or none in the first round. Either
            // way it must look empty now, not half filled.
            live.paint();
            EXPECT_LE(live.differenceTo(empty), trace) << "after question " << questions;
        }
        questionsLeft.reset();
        live.load(*provider);
        live.paint();
        EXPECT_LE(live.differenceTo(full), trace) << "after question " << questions;
    }
}

INSTANTIATE_TEST_SUITE_P(All, LiveSettings, testing::ValuesIn(kinds()),
                         [](const testing::TestParamInfo<Kind>& row) { return std::string(row.param.name); });
