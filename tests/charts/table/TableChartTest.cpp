/*
 * Drives a table chart through sample data sources and checks what it shows: texts, widths,
 * panels, pixels, tooltips and its saved JSON text. The helpers turn a chart's state into short
 * strings or pixel counts, so that most expectations compare one value. Data reach a chart in a
 * fixed order, which load() bundles: set the provider, prepareData(), then reloadData(); some
 * tests stop between the last two on purpose. Widths and visible regions are settled by layout(),
 * so a test lays out before it asks for them. Small provider subclasses bend single answers of
 * SampleTableProvider, and the TableWindow fixture puts a chart into a window to feed it pointer
 * and wheel events.
 */
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"

#include "SampleTableProvider.h"
#include "api/general.h"
#include "charts/scatter/CqScatterChart.h"
#include "foundation/CqLocalizationInfo.h"
#include "foundation/showValues.h"
#include "host/CqDiagram.h"
#include "host/ViewWindow.h"
#include "render/PixelCanvas.h"
#include "scene/CqTreePrinter.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"

#include <gtest/gtest.h>

#include <cstring>
#include <limits>
#include <regex>

namespace
{

using Column = SalesColumn;
using Measure = SalesMeasure;

// Many expected figures below derive from these four records. Sales come before costs, and profit
// is their difference: 10 - 4 = 6, 20 - 5 = 15, 30 - 60 = -30 and 4000.5 - 7 = 3993.5. A changed
// value here changes the expected texts of many tests.
const std::vector<SalesRecord> fourSales{
    {1, "Asia", "India", "Tea", std::chrono::year{2023} / 1 / 5, 10, 4, 0},
    {2, "Asia", "Japan", "Rice", std::chrono::year{2023} / 2 / 6, 20, 5, 0},
    {3, "Asia", "Japan", "Tea", std::chrono::year{2024} / 3 / 7, 30, 60, 0},
    {4, "Europe", "France", "Tea", std::chrono::year{2024} / 4 / 8, 4000.5, 7, 0},
};

// Callers that need the state between prepareData() and reloadData() make these calls themselves.
// It may be called repeatedly on one chart, which is how the tests replace data while the chart
// keeps its settings.
void load(CqTableChart& chart, CqChartDataProvider& provider)
{
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
}

/// All that the user can read, cells between bars.
std::string read(CqTableChart& chart)
{
    std::string text;
    // Levels count from the bottom, level 0 being the row directly above the values, so the loop
    // runs downwards to print the outermost header first. The decrement sits in the condition
    // because the counter is unsigned and could not go below 0.
    for (std::uint64_t level = chart.obtainColumnLevelCount(); level-- > 0;) {
        for (std::uint64_t column = 0; column < chart.getColumnsCount(); ++column)
            text += "|" + chart.obtainColumnHeaderDisplayString(column, level);
        text += "|\n";
    }
    for (std::uint64_t row = 0; row < chart.getRowCount(); ++row) {
        // The header text is asked for with the metric index of its row, because rows of a grouped
        // table belong to different fields: "Asia" to the region, "  India" to the country.
        text += chart.obtainRowHeaderDisplayString(row, chart.obtainRowMetricIndex(row));
        for (std::uint64_t column = 0; column < chart.getColumnsCount(); ++column)
            text += "|" + chart.obtainValueDisplayString(column, row);
        text += "|";
        // The totals follow the last bar, each after a blank, one per value metric. Without row
        // totals the loop does not start, and the line ends with the bar.
        for (std::uint64_t i = 0; chart.hasRowTotal() && i < chart.obtainValueMetricSize(); ++i)
            text += " " + chart.obtainRowTotalDisplayString(row, i);
        text += "\n";
    }
    return text;
}

/// Of the row headers, the row totals and the columns: "150 [120,250] [100,100]".
std::string widthsOf(CqTableChart& chart)
{
    // Widths are fitted during the layout, so the text is taken after it. This makes the helper
    // more than a reader: some tests call it just to lay the chart out.
    chart.layout();
    std::smatch found;
    // Held in a variable because the matches keep iterators into the string, which has to outlive
    // them.
    const std::string text = chart.obtainJsonString();
    // The arrays are matched non-greedily so that each ends at its first closing bracket. The
    // pattern relies on the order of the three keys in the text. If it finds nothing, the groups
    // are empty and the result is two blanks, which fails a comparison plainly.
    std::regex_search(
        text, found,
        std::regex(R"("m_leftPanelWidth":(\d+),"m_rightPanelWidths":(\[.*?\]).*"m_columnWidths":(\[.*?\]))"));
    return found[1].str() + " " + found[2].str() + " " + found[3].str();
}

/// Null when it is hidden.
CqTablePanel* findRegion(CqObject& root, CqTablePanelType type)
{
    // Searches depth first and judges a panel by its own visibility. The pointer still belongs to
    // the tree of the chart. Callers that dereference it without a check depend on the region
    // being shown by the last layout.
    for (CqObject* child : root.getChildren()) {
        auto* const panel = dynamic_cast<CqTablePanel*>(child);
        if (panel && panel->getPanelType() == type)
            return panel->getVisible() ? panel : nullptr;
        if (CqTablePanel* const found = findRegion(*child, type))
            return found;
    }
    return nullptr;
}

} // namespace

// With neither row nor column fields each record becomes a row, with no row headers and no totals
// after the last bar. Decimals appear where a figure has a fraction: 10, but 4,000.50.
TEST(TableChart, showsAList)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({}, {}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    EXPECT_EQ(read(chart),
              "|Order|Region|Country|Product|Day|Sales|\n"
              "|1|Asia|India|Tea|2023-01-05|10|\n"
              "|2|Asia|Japan|Rice|2023-02-06|20|\n"
              "|3|Asia|Japan|Tea|2024-03-07|30|\n"
              "|4|Europe|France|Tea|2024-04-08|4,000.50|\n");
}

// Two fields on each side and two measures give three header rows and indented countries below
// their regions. A region's own row has blank cells but carries totals: Asia sells 10 + 20 + 30 =
// 60 at a profit of 6 + 15 - 30 = -9.
TEST(TableChart, showsAPivotWithAndWithoutSubtotals)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Region, Column::Country}, {Column::Product, Column::Year},
                       {Measure::Sales, Measure::Profit}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    // The format is set after the load, and the texts follow it without another one.
    chart.getDataFormat("field Year")->setDatePresetFormat("YY");
    EXPECT_EQ(read(chart),
              "|Tea|Tea|Tea|Tea|Rice|Rice|\n"
              "|23|23|24|24|23|23|\n"
              "|Sales|Profit|Sales|Profit|Sales|Profit|\n"
              "Asia||||||| 60 -9\n"
              "  India|10|6|0|0|0|0| 10 6\n"
              "  Japan|0|0|30|-30|20|15| 50 -15\n"
              "Europe||||||| 4,000.50 3,993.50\n"
              "  France|0|0|4,000.50|3,993.50|0|0| 4,000.50 3,993.50\n");
    // Row subtotals appear as additional columns, and column subtotals as additional rows. Where
    // both meet, Tea in Asia is 10 + 30 = 40, with a profit of 6 - 30 = -24. A subtotal without
    // any record stays blank, while a plain cell without one shows 0.
    chart.setShowRowSubTotal(true);
    chart.setShowColumnSubTotal(true);
    EXPECT_EQ(read(chart),
              "|Tea|Tea|Tea|Tea|Tea|Tea|Rice|Rice|Rice|Rice|\n"
              "|23|23|24|24|Subtotal|Subtotal|23|23|Subtotal|Subtotal|\n"
              "|Sales|Profit|Sales|Profit|Sales|Profit|Sales|Profit|Sales|Profit|\n"
              "Asia||||||||||| 60 -9\n"
              "  India|10|6|0|0|10|6|0|0||| 10 6\n"
              "  Japan|0|0|30|-30|30|-30|20|15|20|15| 50 -15\n"
              "Subtotal (Total)|10|6|30|-30|40|-24|20|15|20|15| 60 -9\n"
              "Europe||||||||||| 4,000.50 3,993.50\n"
              "  France|0|0|4,000.50|3,993.50|4,000.50|3,993.50|0|0||| 4,000.50 3,993.50\n"
              "Subtotal (Total)|||4,000.50|3,993.50|4,000.50|3,993.50||||| 4,000.50 3,993.50\n");
}

// The year is the outer column field here, so it stands above the subtotals of its products, and
// its short format has to reach those header cells as well.
TEST(TableChart, formatsDatesAboveSubtotalsToo)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Region}, {Column::Year, Column::Product}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    chart.getDataFormat("field Year")->setDatePresetFormat("YY");
    chart.setShowRowSubTotal(true);
    // The 56 characters are 17 of the first header row, 33 of the second and the 6 of "Asia|2",
    // the beginning of the 20 for Rice.
    EXPECT_EQ(read(chart).substr(0, 56), "|23|23|23|24|24|\n|Rice|Tea|Subtotal|Tea|Subtotal|\nAsia|2");
}

/// Its values are counts, of whatever the field holds.
class CountingProvider : public SampleTableProvider
{
public:
    // The type is what the value metric will claim to be; the figures underneath stay the same for
    // each type, so that the tables can be compared as whole texts.
    explicit CountingProvider(CqChartDataType type) : SampleTableProvider({}, {}, {}), m_type(type)
    {
        showTable({Column::Region, Column::Country}, {Column::Year, Column::Product}, {Measure::Sales},
                  fourSales);
    }
    CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
    {
        CqTableMetricInfo info = SampleTableProvider::obtainValueMetric(user, index);
        info.dataType = m_type;
        return info;
    }
    void obtainValueDatas(CqChartDataUser* user, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        SampleTableProvider::obtainValueDatas(user, datas);
        // The first cell gets a word and no number. It belongs to India and the Tea of 2023.
        datas[0][0]->setValueStr("many");
        datas[0][0]->valueNum = cqTableNoNumber;
    }

private:
    CqChartDataType m_type;
};

// Number serves as the reference, and a string or date field must give the very same table, grand
// total and data bars. The metric's type describes the counted field, not the count.
TEST(TableChart, showsCountsOfAnyFieldAsNumbers)
{
    const auto readCounts = [](CqChartDataType type) {
        CountingProvider provider(type);
        CqTableChart chart;
        load(chart, provider);
        chart.setShowRowSubTotal(true);
        chart.setShowColumnSubTotal(true);
        chart.getDatabarInfo("field Sales")->setStyle(CqTableDatabarStyle::LeftToRight);
        chart.setRect({0, 0, 400, 200});
        chart.layout();
        // The layout has to come first, as it decides whether the content region is visible and
        // which columns have bars.
        const bool hasBars =
            findRegion(chart, CqTablePanelType::Content)->getColumnDatabarInfoAtIndex(0).showbar;
        return read(chart) + chart.obtainTotalOfTotalDisplayString(0) + (hasBars ? " with bars" : "");
    };
    const std::string counts = readCounts(CqChartDataType::Number);
    // The word is shown as it is, the missing Rice as 0, and the subtotal beside them still says
    // 10, since the provider's totals were not touched.
    EXPECT_NE(counts.find("  India|many|0|10|"), counts.npos) << counts;
    EXPECT_EQ(readCounts(CqChartDataType::String), counts);
    EXPECT_EQ(readCounts(CqChartDataType::DateTime), counts);
}

/// Divides by 0 here and there, and says so in its own way.
class DividingProvider : public SampleTableProvider
{
public:
    using SampleTableProvider::SampleTableProvider;
    void obtainValueDatas(CqChartDataUser* user, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        SampleTableProvider::obtainValueDatas(user, datas);
        // Replaces the first cell of the first four rows, so the table needs at least four rows of
        // values and one column.
        for (std::size_t i = 0; i < texts.size(); ++i) {
            datas[i][0]->setValueStr(texts[i]);
            datas[i][0]->valueNum = std::numeric_limits<double>::quiet_NaN();
        }
    }

    std::vector<std::string> texts{"-nan", "n/a", "+Inf", "infinite"};
};

// Country and product give exactly four rows of values, one for each text of the provider.
// Spellings of not-a-number and infinity must vanish, whereas words that merely resemble them are
// the host's own and are shown.
TEST(TableChart, showsNoNumberThatIsNone)
{
    DividingProvider provider({}, {}, {});
    provider.showTable({Column::Country, Column::Product}, {}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    const std::string text = read(chart);
    // The search minds capitals: "Inf" does not match the "infinite" that is expected to stay.
    for (const char* word : {"nan", "Inf"})
        EXPECT_EQ(text.find(word), text.npos) << text;
    for (const char* word : {"|n/a|", "|infinite|"})
        EXPECT_NE(text.find(word), text.npos) << text;
}

// Cost is in both tables, Sales leaves and Profit arrives. The settings of Cost must survive, in
// the same object, because a host may hold the pointer from before the reload.
TEST(TableChart, keepsTheFormatsOfFieldsThatStay)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50);
    CqTableChart chart;
    load(chart, provider);
    CqTableDatabarInfo* const cost = chart.getDatabarInfo("field Cost");
    cost->setMaxValue(1.0);
    // Setting one limit leaves the other at 0.
    EXPECT_EQ(cost->getMinValue(), 0.0);
    chart.getDataFormat("field Cost")->setPrefix("$");
    provider.showTable({Column::Region}, {}, {Measure::Cost, Measure::Profit}, salesRecords(50));
    load(chart, provider);
    EXPECT_EQ(chart.getDatabarInfo("field Cost"), cost);
    EXPECT_EQ(cost->getMaxValue(), 1.0);
    EXPECT_EQ(chart.getDataFormat("field Cost")->getPrefix(), "$");
    // A field that the table does not show has neither a format nor a data bar to hand out.
    EXPECT_EQ(chart.getDataFormat("field Sales"), nullptr);
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), nullptr);
    std::map<std::string, CqJsonObject*> formats;
    chart.getDataFormat(formats);
    // The fields now shown are Region, Cost and Profit.
    EXPECT_EQ(formats.size(), 3);
}

// Unlike a field that stays, a measure that leaves loses its visible data bar object, but its
// style must be found again on return. The memory has to pass through the properties text, as for
// an undo, and through the complete text into another chart.
TEST(TableChart, keepsTheDataBarsOfMeasuresThatAreAway)
{
    SampleTableProvider provider({}, {}, {});
    CqTableChart chart, opened;
    const auto show = [&provider](CqTableChart& shown, Measure measure) {
        provider.showTable({Column::Region}, {}, {measure}, fourSales);
        load(shown, provider);
    };
    show(chart, Measure::Sales);
    chart.getDatabarInfo("field Sales")->setStyle(CqTableDatabarStyle::RightToLeft);
    show(chart, Measure::Cost);
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), nullptr);
    chart.loadJsonStringProperties(chart.obtainJsonStringProperties(), nullptr); // an undo
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), nullptr);
    // This chart receives the text before it has any data, so the style must wait for a field that
    // it does not know yet.
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    for (CqTableChart* shown : {&chart, &opened}) {
        // Two other measures come and go in between, so remembering just the previous table would
        // not be enough.
        show(*shown, Measure::Cost);
        show(*shown, Measure::Profit);
        provider.showTable({Column::Region}, {}, {Measure::Sales}, fourSales);
        // Stops after preparing: the restored data bar must exist at this point already, and
        // reloading must not replace its style.
        shown->prepareData();
        ASSERT_TRUE(shown->getDatabarInfo("field Sales")) << "hosts may change it from now on";
        shown->reloadData();
        EXPECT_EQ(shown->getDatabarInfo("field Sales")->getStyle(), CqTableDatabarStyle::RightToLeft);
    }
    EXPECT_EQ(chart.obtainJsonString().find("field Cost"), std::string::npos)
        << "nobody has set anything there";
}

// The format object belongs to a place, such as the rows, while its settings belong to the field
// that stands there. Month and Day take turns in the rows and columns, and each must bring its own
// date format along.
TEST(TableChart, keepsTheFormatOfEachFieldWhereverItStands)
{
    SampleTableProvider provider({}, {}, {});
    CqTableChart chart;
    const auto show = [&](CqTableChart& shown, const std::vector<Column>& rows,
                          const std::vector<Column>& columns) {
        // A single record, of 5 January 2023 with sales of 10, keeps each expected table to one
        // row of values.
        provider.showTable(rows, columns, {Measure::Sales}, {fourSales.front()});
        load(shown, provider);
        return read(shown);
    };
    show(chart, {Column::Month}, {Column::Region});
    CqChartDataFormat* const first = chart.getDataFormat("field Month");
    first->setDatePresetFormat("MMMM YYYY");
    EXPECT_EQ(show(chart, {Column::Month}, {}), "|Sales|\nJanuary 2023|10| 10\n");
    // Day takes the place that Month had, but not its format: it shows the plain date.
    EXPECT_EQ(show(chart, {Column::Day}, {}), "|Sales|\n2023-01-05|10| 10\n");
    // The same object now speaks for Day, so the next call through the old pointer changes Day and
    // leaves Month alone.
    EXPECT_EQ(chart.getDataFormat("field Day"), first) << "hosts keep it";
    first->setDatePresetFormat("D.M.");
    EXPECT_EQ(show(chart, {Column::Month}, {Column::Day}), "|5.1.|\nJanuary 2023|10| 10\n");
    EXPECT_EQ(show(chart, {Column::Day}, {Column::Month}), "|January 2023|\n5.1.|10| 10\n");
    EXPECT_EQ(show(chart, {}, {Column::Day}), "|5.1.|\n|10| 10\n");
    // Changed while Day is a column field and expected when it is a row field: there is one
    // setting per field, not one per side.
    chart.getDataFormat("field Day")->setDatePresetFormat("D/M");
    EXPECT_EQ(show(chart, {Column::Day}, {}), "|Sales|\n5/1|10| 10\n");
    EXPECT_EQ(show(chart, {Column::Region, Column::Month}, {Column::Year, Column::Day}),
              "|2023------|\n|5/1|\nAsia|| 10\n  January 2023|10| 10\n");
    chart.getDataFormat("field Month")->setDatePresetFormat("MM/YY");
    EXPECT_EQ(show(chart, {Column::Month}, {}), "|Sales|\n01/23|10| 10\n");

    // A new chart gets the settings from the text alone. Month is not in the table when the text
    // is written in its last state of Day, nor is Day when Month is shown, so both must be stored
    // by field.
    CqTableChart opened;
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    EXPECT_EQ(show(opened, {Column::Month}, {}), "|Sales|\n01/23|10| 10\n");
    EXPECT_EQ(show(opened, {Column::Day}, {}), "|Sales|\n5/1|10| 10\n");
    // An unrelated property is changed first; it must not disturb the formats that are waiting for
    // their fields.
    opened.updateValue("m_fontSize", 13);
    // The path names the place and not a field, so it applies to the field standing in the rows at
    // this moment. That is Day, which turns to "05" while Month keeps "01/23".
    opened.updateValue("m_rowDataFormat.m_datePresetFormat", std::string("DD"));
    EXPECT_EQ(show(opened, {Column::Month}, {}), "|Sales|\n01/23|10| 10\n");
    EXPECT_EQ(show(opened, {Column::Day}, {}), "|Sales|\n05|10| 10\n");
    // This text has a row format but says nothing of a field. It goes to the field that is loaded
    // next into the rows: "YY" makes 23 of January 2023.
    opened.loadJsonString(R"({"m_rowDataFormat":{"m_datePresetFormat":"YY"},"m_columnDataFormat":{}})",
                          nullptr);
    EXPECT_EQ(show(opened, {Column::Month}, {}), "|Sales|\n23|10| 10\n") << "whichever comes first";
}

// An undo restores the text first and the data afterwards, so for a while the text speaks of
// another field than the table shows. The table must keep reading correctly in that time and be
// right again once the data follow.
TEST(TableChart, keepsTheFormatOfEachFieldThroughAnUndo)
{
    SampleTableProvider provider({}, {}, {});
    CqTableChart chart;
    const auto show = [&](Column rows) {
        provider.showTable({rows}, {}, {Measure::Sales}, {fourSales.front()});
        load(chart, provider);
        return read(chart);
    };
    const std::string month = "|Sales|\nJanuary 2023|10| 10\n", day = "|Sales|\n5.1.|10| 10\n";
    show(Column::Month);
    chart.getDataFormat("field Month")->setDatePresetFormat("MMMM YYYY");
    const std::string before = chart.obtainJsonString();
    // Loading its own text back must not tie the Month format to whatever field comes next, as the
    // plain date of Day then shows.
    chart.loadJsonString(before, nullptr);
    EXPECT_EQ(show(Column::Day), "|Sales|\n2023-01-05|10| 10\n");
    chart.getDataFormat("field Day")->setDatePresetFormat("D.M.");
    const std::string after = chart.obtainJsonString();

    // The texts come before the data that they belong to.
    chart.loadJsonString(before, nullptr);
    // The text was written for Month, but the table still holds Day, which keeps its own format
    // until the data change.
    EXPECT_EQ(read(chart), day);
    EXPECT_EQ(show(Column::Month), month);
    chart.loadJsonString(after, nullptr);
    EXPECT_EQ(read(chart), month);
    EXPECT_EQ(show(Column::Day), day);
    // Writing the properties and reading them back at once must change neither the shown field nor
    // the remembered one.
    chart.loadJsonStringProperties(chart.obtainJsonStringProperties(), nullptr);
    EXPECT_EQ(read(chart), day);
    EXPECT_EQ(show(Column::Month), month);
}

// A host may set formats as soon as it has handed over its data.
TEST(TableChart, takesFormatsForTheFieldsOfItsNewData)
{
    // Gives each test step a hook that runs at the end of the preparation, before reloadData() is
    // called.
    class FormattingProvider : public SampleTableProvider
    {
    public:
        using SampleTableProvider::SampleTableProvider;
        void afterPrepareData(CqChartDataUser* user) override
        {
            // The base class finishes first, so that the hook meets the provider in its completed
            // state.
            SampleTableProvider::afterPrepareData(user);
            onPrepared();
        }
        // Starts as an empty function rather than as no function, because calling an empty
        // std::function would throw.
        std::function<void()> onPrepared = [] {};
    } provider({}, {}, {});
    CqTableChart chart;
    const auto show = [&](Column rows, const std::function<void()>& onPrepared) {
        provider.onPrepared = onPrepared;
        provider.showTable({rows}, {}, {Measure::Sales}, {fourSales.front()});
        load(chart, provider);
        return read(chart);
    };
    const auto format = [&](const char* field, const char* preset) {
        // The field and preset are captured by copy, as the parameters are gone when the hook
        // runs. The chart is captured by reference and outlives the call.
        return [&chart, field, preset] { chart.getDataFormat(field)->setDatePresetFormat(preset); };
    };
    const auto formatLater = [] {};
    EXPECT_EQ(show(Column::Month, format("field Month", "MMMM YYYY")), "|Sales|\nJanuary 2023|10| 10\n");
    EXPECT_EQ(show(Column::Day, format("field Day", "D.M.")), "|Sales|\n5.1.|10| 10\n");
    // From here on nothing sets the formats again, so they have to come from what the chart
    // remembered of each field.
    EXPECT_EQ(show(Column::Month, formatLater), "|Sales|\nJanuary 2023|10| 10\n");
    // During the preparation the chart must already answer with the format of the new field and
    // not with that of the Month it showed before.
    EXPECT_EQ(show(Column::Day,
                   [&] { EXPECT_EQ(chart.getDataFormat("field Day")->getDatePresetFormat(), "D.M."); }),
              "|Sales|\n5.1.|10| 10\n");
}

// A host may name them anew at each load, and format them then.
TEST(TableChart, forgetsTheFormatsOfFieldsThatNeverComeBack)
{
    class NamingProvider : public SampleTableProvider
    {
    public:
        using SampleTableProvider::SampleTableProvider;
        CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
        {
            CqTableMetricInfo info = SampleTableProvider::obtainValueMetric(user, index);
            // The field's identity changes with the counter, so for the chart each load brings a
            // field it has not met.
            info.chartFieldUUID = std::to_string(loadCount);
            return info;
        }
        // Starts at 1000 so that all names in this test, 1001 to 1300, have four digits. Texts
        // with equally many remembered fields are then equally long.
        int loadCount = 1000;
    } provider({Column::Region}, {}, {Measure::Sales}, 9);
    CqTableChart chart;
    const auto refresh = [&](int times) {
        for (int i = 0; i < times; ++i) {
            ++provider.loadCount;
            load(chart, provider);
            // A format that was never changed might not be stored at all, so each new field gets a
            // setting worth remembering.
            chart.getDataFormat(std::to_string(provider.loadCount))->setDecimals(1);
        }
        return chart.obtainJsonStringProperties().size();
    };
    // After 250 fields the memory must have reached its limit: 50 more leave the length of the
    // text as it is, old fields making room for new ones.
    const std::size_t size = refresh(250);
    EXPECT_EQ(refresh(50), size);
}

/// The text of a table of 100 x 27 pixel cells with two columns and four rows.
constexpr char narrowColumns[] =
    R"({"m_showRowTotal":false,"m_showColumnTotal":false,"m_leftPanelWidth":150,
        "m_columnLabels":["\"field Sales\"","\"field Cost\""],"m_columnWidths":[100,100]})";

// Follows the scroll view through sizes around the point where the table just fits. Its natural
// size is 150 + 100 + 100 = 350 pixels by five rows, the header and four regions.
TEST(TableChart, placesItsPanelsAndScrollBars)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50);
    CqTableChart chart;
    load(chart, provider);
    // Comes after the data, and its labels match the fields shown, so the widths apply to the
    // present columns.
    chart.loadJsonString(narrowColumns, nullptr);
    chart.setPadding({0, 0, 0, 0});
    const int row = chart.getCellHeight("Wp");
    const auto layOut = [&](int width, int height) {
        chart.setRect({0, 0, width, height});
        chart.layout();
        const std::string tree = CqTreePrinter::print(chart);
        // Cuts the one line of the printed tree that describes the scroll view, beginning at the
        // last place where the name occurs.
        const std::size_t view = tree.rfind("CqVirtualScrollView");
        return tree.substr(view, tree.find('\n', view) - view);
    };
    EXPECT_EQ(layOut(1000, 800), "CqVirtualScrollView 0 0 350 " + std::to_string(5 * row));
    EXPECT_FALSE(chart.requireScrollBarVertical() || chart.requireScrollBarHorizontal());
    EXPECT_EQ(layOut(300, 100), "CqVirtualScrollView 0 0 300 100");
    EXPECT_TRUE(chart.requireScrollBarVertical() && chart.requireScrollBarHorizontal());
    // The table is 350 wide, so the 10 pixels on the side are enough for the vertical bar and no
    // horizontal one is needed.
    EXPECT_EQ(layOut(360, 100), "CqVirtualScrollView 0 0 360 100") << "only rows lack room";
    EXPECT_FALSE(chart.requireScrollBarHorizontal());
    layOut(350, 5 * row);
    EXPECT_FALSE(chart.requireScrollBarVertical() || chart.requireScrollBarHorizontal()) << "it just fits";
    // One pixel of height is missing. The vertical bar this calls for takes width from a table
    // that had none to spare, so a horizontal bar has to follow.
    layOut(350, 5 * row - 1);
    EXPECT_TRUE(chart.requireScrollBarVertical() && chart.requireScrollBarHorizontal())
        << "one bar takes the room of the other side";
    // Nothing is expected of this size except that the layout copes with having no room.
    layOut(1, 1);

    provider.showTable({Column::Region}, {}, {}, {});
    load(chart, provider);
    // Without values and records the view is hidden, and its rectangle is still that of the 1 x 1
    // layout before.
    EXPECT_EQ(layOut(300, 100), "CqVirtualScrollView 0 0 1 1 hidden");
}

// The height of 50 leaves no complete row beside the header and the scroll bar. The range of
// visible rows must still contain one, here the last, instead of being empty or reversed.
TEST(TableChart, fillsOneRowWhereNoneHasRoom)
{
    SampleTableProvider provider({Column::Day}, {}, {Measure::Sales}, 300);
    CqTableChart chart;
    load(chart, provider);
    chart.setRect({0, 0, 400, 50});
    chart.layout();
    // Far beyond the end; the layout that follows has to bring the offset back into range.
    chart.setOffsetY(1'000'000); // the end
    chart.layout();
    const CqTablePanel* const values = findRegion(chart, CqTablePanelType::Content);
    EXPECT_EQ(values->getYIndexStart(), chart.getRowCount() - 1);
    EXPECT_EQ(values->getYIndexEnd(), chart.getRowCount() - 1);
}

// Widths grow when figures need it and do not shrink when figures get smaller. A change of font or
// format is different: it starts the fitting anew, and the result must equal that of a chart that
// never knew the earlier state.
TEST(TableChart, widensItsColumnsForLargerFigures)
{
    SampleTableProvider provider({}, {}, {});
    const auto show = [&](CqTableChart& chart, double factor) {
        std::vector<SalesRecord> records = fourSales;
        for (SalesRecord& record : records)
            record.sales *= factor;
        provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales}, records);
        load(chart, provider);
        return widthsOf(chart);
    };
    const auto widthsOfNewChart = [&](double factor, int fontSize, const char* prefix) {
        CqTableChart chart;
        // This chart only serves to put the scaled records into the provider, from which the fresh
        // one then loads.
        show(chart, factor);
        CqTableChart fresh;
        fresh.setFontSize(fontSize);
        load(fresh, provider);
        fresh.getDataFormat("field Sales")->setPrefix(prefix);
        return widthsOf(fresh);
    };
    CqTableChart chart;
    const std::string narrow = show(chart, 1.0);
    // 100 pixels is the usual width of the row headers, the totals and the columns when the
    // contents need no more.
    EXPECT_EQ(narrow, "100 [100] [100,100]");
    const std::string wide = show(chart, 1e6);
    EXPECT_EQ(wide, widthsOfNewChart(1e6, 12, ""));
    EXPECT_EQ(show(chart, 1.0), wide) << "a table that reloads each second must hold still";
    chart.setFontSize(24);
    // The new font alone is not relied on to renew the layout; this asks for it. The changes of
    // the prefix below need no such call, because a format reports them to its chart.
    chart.setRequireToVerifyLayout(true);
    EXPECT_EQ(widthsOf(chart), widthsOfNewChart(1.0, 24, ""));
    chart.setFontSize(12);
    chart.getDataFormat("field Sales")->setPrefix("about ");
    EXPECT_EQ(widthsOf(chart), widthsOfNewChart(1.0, 12, "about "));

    // From a text: they stay where the figures fit.
    chart.getDataFormat("field Sales")->setPrefix("");
    // Called for its layout: the chart returns to the empty prefix before the text with other
    // widths arrives.
    widthsOf(chart);
    chart.loadJsonString(R"({"m_leftPanelWidth":60,"m_rightPanelWidths":[70],
                             "m_columnLabels":["\"2023\"","\"2024\""],"m_columnWidths":[65,30]})",
                         nullptr);
    // 2023 holds at most 30, which fits into 65. 2024 holds 4,000.50, which does not fit into 30,
    // so this column goes to the usual 100. The row headers and totals keep their 60 and 70.
    EXPECT_EQ(widthsOf(chart), "60 [70] [65,100]");
}

// Figures are multiplied by the unit and the format divides by it again, so both tables show the
// same texts. Measuring the raw numbers would make the first one wider.
TEST(TableChart, makesItsColumnsAsWideAsTheirFiguresAreInTheirUnit)
{
    SampleTableProvider provider({}, {}, {});
    const auto widthsIn = [&provider](double unit) {
        std::vector<SalesRecord> records = fourSales;
        for (SalesRecord& record : records)
            record.sales *= unit;
        provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales}, records);
        CqTableChart chart;
        load(chart, provider);
        CqChartDataFormat& format = *chart.getDataFormat("field Sales");
        format.setDivider(unit);
        format.setSuffix(" M€");
        return widthsOf(chart);
    };
    EXPECT_EQ(widthsIn(1e6), widthsIn(1.0));
}

// Widths are remembered by field. Country and Sales need more than the usual room, Region and Cost
// do not, and switching between them must bring back the right widths in either direction.
TEST(TableChart, fitsItsWidthsToOtherFields)
{
    std::vector<SalesRecord> records = fourSales;
    records[0].country = "India and all of its islands";
    records[0].sales = 1e15;
    SampleTableProvider provider({}, {}, {});
    const auto show = [&provider](CqTableChart& chart, Column rows, Measure measure,
                                  const std::vector<SalesRecord>& shown) {
        provider.showTable({rows}, {Column::Year}, {measure}, shown);
        load(chart, provider);
        return widthsOf(chart);
    };
    const std::string narrow = "100 [100] [100,100]";
    CqTableChart chart, opened;
    const std::string wide = show(chart, Column::Country, Measure::Sales, records);
    EXPECT_NE(wide, narrow);
    EXPECT_EQ(show(chart, Column::Country, Measure::Sales, fourSales), wide)
        << "the same field never shrinks";
    // The widened columns travel with the text, and the smaller figures loaded afterwards do not
    // reduce them.
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    EXPECT_EQ(show(opened, Column::Country, Measure::Sales, fourSales), wide);
    // The same records with the long name and the large figure, but neither is shown by these
    // fields.
    EXPECT_EQ(show(chart, Column::Region, Measure::Cost, records), narrow);
    EXPECT_EQ(show(chart, Column::Country, Measure::Sales, records), wide);
}

// Such as "Stock at 10:31", or a field that is made anew for each load.
TEST(TableChart, keepsItsWidthsWhileACaptionOrAFieldIsTheSame)
{
    class NamingProvider : public SampleTableProvider
    {
    public:
        using SampleTableProvider::SampleTableProvider;
        CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
        {
            CqTableMetricInfo info = SampleTableProvider::obtainValueMetric(user, index);
            // The identity and the caption are set separately, so the test can change one while
            // the other stays.
            info.chartFieldUUID = field;
            info.displayName = caption;
            return info;
        }
        const char *field = "1", *caption = "10:31";
    } provider({}, {}, {});
    std::vector<SalesRecord> large = fourSales;
    large[0].sales = 1e15;
    CqTableChart chart;
    const auto show = [&](const char* field, const char* caption, const std::vector<SalesRecord>& records) {
        provider.field = field;
        provider.caption = caption;
        provider.showTable({Column::Country}, {Column::Year}, {Measure::Sales}, records);
        load(chart, provider);
        return widthsOf(chart);
    };
    // Widened by a figure of 1e15; the later loads have small figures, so a width that remains was
    // recognised and not measured again.
    const std::string wide = show("1", "10:31", large);
    EXPECT_EQ(show("1", "10:32", fourSales), wide);
    // The field is new, but its caption was seen in the load before, and one of the two is enough.
    // In the next line both differ and the widths return to the usual ones.
    EXPECT_EQ(show("2", "10:32", fourSales), wide);
    EXPECT_EQ(show("3", "10:33", fourSales), "100 [100] [100,100]") << "another field";
}

/// Its texts have decimals that no format shows.
class VerboseProvider : public SampleTableProvider
{
public:
    using SampleTableProvider::SampleTableProvider;
    void obtainValueDatas(CqChartDataUser* user, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        // Replaces the texts of the cells but leaves their numbers as the base class has set them.
        SampleTableProvider::obtainValueDatas(user, datas);
        for (const auto& row : datas)
            for (CqTableChartData* cell : row)
                cell->setValueStr("109.000000");
    }
};

// What the table draws is the formatted number, so the column must be fitted to that and keep the
// usual 100, whatever text the host supplied beside it.
TEST(TableChart, measuresNumbersAndNotTheTextsOfItsHost)
{
    VerboseProvider provider({Column::Region}, {}, {Measure::Sales}, {});
    provider.showTable({Column::Region}, {}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    EXPECT_EQ(widthsOf(chart), "100 [100] [100]");
}

// Labels alone cannot tell the two Sales columns apart, so widths of equal labels are assigned in
// their order: the first 110 and the second 120. Cost is not in the text and gets the usual 100.
TEST(TableChart, keepsAWidthForEachOfTwoColumnsOfOneField)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Sales, Measure::Cost}, 9);
    CqTableChart chart;
    load(chart, provider);
    // A label is itself a quoted name, so its quotes are escaped once more to stand within a JSON
    // string.
    const std::string sales = "\"\\\"field Sales\\\"\"";
    chart.loadJsonString(R"({"m_columnLabels":[)" + sales + "," + sales + R"(],"m_columnWidths":[110,120]})",
                         nullptr);
    EXPECT_NE(widthsOf(chart).find("[110,120,100]"), std::string::npos) << widthsOf(chart);
}

// Lays the chart out between preparing and reloading, when the figures of the new field are
// measured without its format. These provisional widths must not survive the reload: the columns
// have to match those of a chart that loaded normally.
TEST(TableChart, measuresFiguresThatItHasShownWithoutTheirFormat)
{
    std::vector<SalesRecord> records = fourSales;
    records[0].cost = 1e15;
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales}, 9);
    CqTableChart chart, fresh;
    load(chart, provider);
    provider.showTable({Column::Region}, {}, {Measure::Cost}, records);
    chart.prepareData();
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    chart.reloadData();
    load(fresh, provider);
    // Compares the last bracket only, that of the columns.
    const std::string widths = widthsOf(fresh), columns = widths.substr(widths.rfind('['));
    EXPECT_TRUE(widthsOf(chart).ends_with(columns)) << widthsOf(chart) << " in place of " << columns;
}

/// Its regions are dates, and the same again as a value.
class DatesProvider : public SampleTableProvider
{
public:
    // The type and aggregation given here are claimed for the region field alone, whether it
    // stands in the rows or among the values.
    DatesProvider(CqChartDataType type, CqChartAggregateType aggregate)
        : SampleTableProvider({}, {}, {}), m_type(type), m_aggregate(aggregate)
    {
    }
    CqTableMetricInfo obtainRowMetric(CqChartDataUser* user, std::uint64_t index) override
    {
        return asDates(SampleTableProvider::obtainRowMetric(user, index));
    }
    CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
    {
        return asDates(SampleTableProvider::obtainValueMetric(user, index));
    }

private:
    CqTableMetricInfo asDates(CqTableMetricInfo info) const
    {
        // Other metrics, such as Cost, pass unchanged.
        if (info.name != "Region")
            return info;
        info.dataType = m_type;
        info.aggregateType = m_aggregate;
        return info;
    }

    CqChartDataType m_type;
    CqChartAggregateType m_aggregate;
};

// Each case names the dates, their format and the longest text that results. The width must exceed
// that text, so a fit that measured another date, the raw date or the English weekday would fail.
TEST(TableChart, hasRoomForItsLongestDate)
{
    using enum CqChartDataType;
    using enum CqChartAggregateType;
    // The second argument carries the address of a structure as an integer. The callback replaces
    // two weekdays and leaves other words untouched, so they remain in English.
    const CqNamedCallback inRussian = [](const char*, std::uint64_t info, std::uint64_t) {
        auto& word = *reinterpret_cast<CqLocalizationInfo*>(info);
        for (const auto& [english, russian] : {std::pair("Wednesday", "среда"), {"Sunday", "воскресенье"}})
            if (std::strcmp(word.text, english) == 0)
                std::strcpy(word.localizedText, russian);
    };
    // The longest text is not the longest input: of the months 5, 9 and 3, "September" needs the
    // most room. 19 September 2021 was a Sunday and the 22nd a Wednesday, which explains the
    // expected weekdays.
    const struct
    {
        CqChartDataType type;
        CqChartAggregateType aggregate;
        std::vector<std::string> dates;
        const char *format, *longest;
        CqNamedCallback host = nullptr;
    } cases[] = {
        {Date, Day, {"2021-9-19"}, "WD", "воскресенье", inRussian},
        {Date, MonthOfYear, {"5", "9", "3"}, "MMMM", "September"},
        {Date, Month, {"2021-5", "2021-9"}, "MMMM YYYY", "September 2021"},
        {Date, Day, {"2021-5-3", "2021-9-22"}, "WD, D MMMM YYYY", "Wednesday, 22 September 2021"},
        {DateTime,
         Second,
         {"2021-5-3 7:06:05", "2021-9-22 17:06:05"},
         "WD, D MMMM YYYY",
         "Wednesday, 22 September 2021 17:06:05"},
    };
    for (const auto& [type, aggregate, dates, format, longest, host] : cases) {
        // Set for each case, so a case without a host clears the callback of the one before.
        cq_registerCallback(host);
        std::vector<SalesRecord> records;
        for (const std::string& date : dates)
            records.push_back({1, date, date, date, {}, 1, 1, 1});
        DatesProvider provider(type, aggregate);
        CqTableChart chart;
        chart.setFontSize(24);
        // Measured with the text properties of the chart after its font size is set, so both sides
        // of the comparison use the same font.
        const int room = CqTableTextRuler().width(longest, chart.getTextProperty());
        for (const std::vector<Column>& rows : {std::vector<Column>{}, {Column::Region}}) {
            provider.showTable(rows, {}, {Measure::Cost}, records);
            load(chart, provider);
            chart.getDataFormat("field Region")->setDatePresetFormat(format);
            // Wide enough for any of these columns, so that the left panel is not shortened to
            // leave room for the values.
            chart.setRect({0, 0, 3000, 600});
            chart.layout();
            const CqTablePanel* const values = findRegion(chart, CqTablePanelType::Content);
            const long long width = rows.empty()
                ? values->getGridLineXPositionAtIndex(2) - values->getGridLineXPositionAtIndex(1)
                : findRegion(chart, CqTablePanelType::Left)->getRect().width;
            EXPECT_GT(width, room) << longest;
        }
    }
    // The callback is global and would otherwise go on translating in later tests.
    cq_registerCallback(nullptr);
}

TEST(TableChart, fitsAColumnToTheDataOfItsLastReload)
{
    // Makes the method public so that the test can fit a column without a double click on its
    // edge.
    class Table : public CqTableChart
    {
    public:
        using CqTableChart::autoResizeColumn;
    } chart;
    std::vector<SalesRecord> records = fourSales;
    records[0].sales = 1e15;
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Region}, {}, {Measure::Sales}, records);
    load(chart, provider);
    // The layout widens the column for 1e15, and the reload below does not narrow it. Only an
    // explicit fit does, and it must measure the new records, not the ones that caused the width.
    widthsOf(chart);
    provider.showTable({Column::Region}, {}, {Measure::Sales}, fourSales);
    load(chart, provider);
    chart.autoResizeColumn(CqTablePanelType::Top, 0);
    const std::string widths = widthsOf(chart);
    EXPECT_TRUE(widths.ends_with(" [100]")) << widths;
}

// Needs two header rows, one row of values and one of totals, plus 10 pixels for the horizontal
// bar. With one pixel less the totals give way, and the values keep their row in both cases.
TEST(TableChart, hidesTheTotalsBelowItsValuesWhereTheyLeaveNoRow)
{
    SampleTableProvider provider({Column::Region}, {Column::Year, Column::Product}, {Measure::Sales}, 50);
    CqTableChart chart;
    load(chart, provider);
    chart.setPadding({0, 0, 0, 0});
    const int row = chart.getCellHeight("Wp"), bar = 10;
    for (const int height : {4 * row + bar - 1, 4 * row + bar}) {
        chart.setRect({0, 0, 300, height});
        chart.layout();
        const bool hasRoom = height == 4 * row + bar;
        EXPECT_EQ(findRegion(chart, CqTablePanelType::Bottom) != nullptr, hasRoom);
        EXPECT_GE(findRegion(chart, CqTablePanelType::Content)->getRect().height, row);
    }
}

// The totals and headers share what the values leave. At 290 pixels, 100 go to the totals and 100
// to the values, which leaves 90 for headers that want 250. At 230 only 30 would be left, so the
// totals are hidden and the headers get 130.
TEST(TableChart, leavesRoomForItsValues)
{
    using Region = CqTablePanelType;
    SampleTableProvider provider({Column::Country}, {}, {}, 50);
    CqTableChart chart;
    chart.setPadding({0, 0, 0, 0});
    const struct
    {
        int width, headers;                    // of the chart and, in the text, of the row headers
        std::size_t valueCount;                // also of the totals
        int shownHeaders, shownValues, totals; // of 100 pixels each
    } cases[] = {
        {900, 250, 1, 250, 100, 100}, {290, 250, 1, 90, 100, 100}, {290, 950, 1, 90, 100, 100},
        {230, 250, 1, 130, 100, 0},   {390, 100, 3, 100, 290, 0},  {490, 100, 3, 90, 100, 300},
        {80, 100, 1, 0, 80, 0},
    };
    for (const auto& c : cases) {
        provider.showTable({Column::Region}, {}, std::vector(c.valueCount, Measure::Sales), fourSales);
        load(chart, provider);
        // Sets the wish for the row headers and leaves everything else as loaded.
        chart.loadJsonString("{\"m_leftPanelWidth\":" + std::to_string(c.headers) + "}", nullptr);
        chart.setRect({0, 0, c.width, 300});
        chart.layout();
        const auto widthOf = [&](Region type) {
            CqTablePanel* const panel = findRegion(chart, type);
            // A hidden region counts as 0 pixels wide.
            return panel ? panel->getRect().width : 0;
        };
        EXPECT_EQ(widthOf(Region::Left), c.shownHeaders) << c.width;
        EXPECT_EQ(widthOf(Region::Content), c.shownValues) << c.width;
        EXPECT_EQ(widthOf(Region::Right), c.totals) << c.width;
        // Being shown narrower must not alter the stored width. The wanted widths all have three
        // digits, so the first three characters are the complete number.
        EXPECT_EQ(widthsOf(chart).substr(0, 3), std::to_string(c.headers)) << "the text keeps it";
    }
}

namespace
{

// The Top region must be visible and be a column header panel, as the result of the cast is used
// directly. The list is that of the last layout.
std::vector<CqTableColumnHeaderInfo> headersOf(CqTableChart& chart)
{
    return dynamic_cast<CqTableColumnHeaderPanel*>(findRegion(chart, CqTablePanelType::Top))
        ->getTableColumnInfo();
}

// The offset takes effect on the panels with the layout, so both steps belong together.
void scrollTo(CqTableChart& chart, long long offset)
{
    chart.setOffsetX(offset);
    chart.layout();
}

} // namespace

// A cell much wider than the view is painted at two offsets. In a window the words move along with
// the column, so the pictures differ. In an exported picture the cell shows its beginning at both
// offsets, so they agree.
TEST(TableChart, scrollsLongWordsWithTheirColumn)
{
    std::vector<SalesRecord> records = fourSales;
    for (int i = 0; i < 30; ++i)
        records[0].product += "word " + std::to_string(i * i) + " ";
    SampleTableProvider provider({}, {}, {});
    provider.showTable({}, {}, {Measure::Sales}, records);
    CqTableChart chart;
    load(chart, provider);
    chart.setRect({0, 0, 300, 200});
    for (const CqPaintDestination destination : {CqPaintDestination::Window, CqPaintDestination::Png}) {
        PixelCanvas before(300, 200), after(300, 200);
        for (const auto& [offset, canvas] : {std::pair(400, &before), std::pair(600, &after)}) {
            scrollTo(chart, offset);
            CqTablePanel* const values = findRegion(chart, CqTablePanelType::Content);
            // Both offsets must lie inside the product column, index 3. Otherwise a picture could
            // differ merely because another column came into view.
            ASSERT_EQ(values->getXIndexStart(), 3) << "only the products are in sight";
            ASSERT_EQ(values->getXIndexEnd(), 3);
            canvas->config()->destination = destination;
            values->getParent()->paint(canvas->config(), values->getParent()->getBoundingRect());
        }
        const bool isScrolled = largestDifference(before.surface(), after.surface()) > 100;
        EXPECT_EQ(isScrolled, destination == CqPaintDestination::Window) << "paper shows their beginning";
    }
}

/// Pixels of this colour in a row of values.
long barLength(CqTableChart& chart, int row, const std::string& color)
{
    CqTablePanel* const values = findRegion(chart, CqTablePanelType::Content);
    PixelCanvas canvas(400, 200);
    values->getParent()->paint(canvas.config(), values->getParent()->getBoundingRect());
    const int y = values->getRect().y + static_cast<int>(values->getGridLineYPositionAtIndex(row)) + 5;
    long length = 0;
    for (int x = 0; x < 400; ++x)
        length += canvas.at(x, y) == color;
    return length;
}

// Sales stands between two other measures, so the view can cut its column on either side. A bar
// has to be scaled to the visible part, or the ratio between two bars would be lost.
TEST(TableChart, fitsBarsIntoWhatShowsOfTheirColumn)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Country}, {}, {Measure::Target, Measure::Sales, Measure::Cost}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    chart.setShowRightTotal(false);
    CqTableDatabarInfo& bars = *chart.getDatabarInfo("field Sales");
    bars.setShowBarOnly(true);
    // Fixes the range at 0 to 50. India with 10 fills a fifth of the room, and Japan with 20 + 30
    // = 50 fills all of it.
    bars.setCustomMinMaxValues(true);
    bars.setMinValue(0.0);
    bars.setMaxValue(50.0);
    bars.setPositiveBarColor({255, 0, 0});
    for (const auto style : {CqTableDatabarStyle::LeftToRight, CqTableDatabarStyle::RightToLeft})
        for (const auto& [width, offset] : {std::pair(400, 0), {250, 0}, {250, 130}}) {
            bars.setStyle(style);
            chart.setRect({0, 0, width, 200});
            scrollTo(chart, offset);
            const long india = barLength(chart, 1, "ff0000"), japan = barLength(chart, 2, "ff0000");
            EXPECT_GT(india, 5) << width;
            // The tolerance is 5 because a rounding of India's bar by one pixel counts five times
            // here.
            EXPECT_NEAR(japan, 5 * india, 5) << "50 and 10 at " << width;
        }
}

/// Whether texts on dark grounds have become light ones, in the region of this type.
bool hasLightTexts(CqTableChart& chart, CqTablePanelType type)
{
    // Asks for a new layout, so that colours and settings changed just before are taken into
    // account.
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    CqTablePanel* const region = findRegion(chart, type);
    PixelCanvas canvas(400, 200);
    region->getParent()->paint(canvas.config(), region->getParent()->getBoundingRect());
    const CqRect rect = region->getRect();
    // Looks only inside the first cell: 17 lines of pixels, and 90 columns of a cell that is 100
    // wide. This keeps grid lines and neighbours out of the result.
    for (int y = rect.y + 5; y < rect.y + 22; ++y) // the first row, without its lines
        for (int x = rect.x + 5; x < rect.x + 95; ++x)
            if (std::stoi(canvas.at(x, y).substr(0, 2), nullptr, 16) > 90)
                return true;
    return false;
}

TEST(TableChart, writesWhatCanBeReadOnDarkCellsAndBars)
{
    SampleTableProvider provider({Column::Country}, {}, {Measure::Sales}, 50);
    CqTableChart chart;
    load(chart, provider);
    // Vertical lines could be lighter than the limit and be taken for text.
    chart.setShowVerticalGridLine(false);
    chart.setRect({0, 0, 400, 200});
    chart.setDefaultColor({20, 20, 60});
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::LeftTop));
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::Top));
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::Content));
    // Differs from the usual 48, 48, 48 by a single step, which suffices to make it a colour
    // chosen by the host. Such a colour is not replaced, however dark the ground is.
    chart.setFontColor({49, 48, 48});
    EXPECT_FALSE(hasLightTexts(chart, CqTablePanelType::Content)) << "the host's own colour stays";

    chart.setFontColor({48, 48, 48});
    chart.setDefaultColor({88, 120, 120}); // on which these can be read
    EXPECT_FALSE(hasLightTexts(chart, CqTablePanelType::Content));
    CqTableDatabarInfo& bars = *chart.getDatabarInfo("field Sales");
    bars.setStyle(CqTableDatabarStyle::LeftToRight);
    bars.setCustomMinMaxValues(true);
    // With a range of 0 to 1, sales above 1 fill their cell, so the text stands on the dark bar
    // although the cell itself has a readable ground.
    bars.setMinValue(0.0);
    bars.setMaxValue(1.0);
    bars.setPositiveBarColor({20, 20, 60});
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::Content));
}

TEST(TableChart, hearsOfAssignedSettingsButNotOfTheirCopies)
{
    SampleTableProvider provider({Column::Country}, {}, {Measure::Sales}, 50);
    // On the heap, so that the chart can be destroyed before the copies of its settings at the
    // end.
    auto chart = std::make_unique<CqTableChart>();
    load(*chart, provider);
    // Lays out first, which clears the request for a new layout. What is returned afterwards
    // therefore comes from the change alone.
    const auto isToldOf = [&](const auto& change) {
        chart->setRect({0, 0, 400, 200});
        chart->layout();
        change();
        return chart->getRequireToVerifyLayout();
    };
    CqChartDataFormat& format = *chart->getDataFormat("field Sales");
    CqTableDatabarInfo& bars = *chart->getDatabarInfo("field Sales");
    CqChartDataFormat formatCopy = format;
    CqTableDatabarInfo barsCopy = bars;
    // A copy has the values of the original but not its connection: changing it must not make the
    // chart lay out again.
    EXPECT_FALSE(isToldOf([&] { formatCopy.updateValue("m_prefix", "$"); }));
    EXPECT_FALSE(isToldOf([&] { barsCopy.updateValue("m_showBarOnly", true); }));
    // Assigning to the chart's own object is a change and is reported, while the original keeps
    // its connection. Assigning equal values once more changes nothing and is not.
    EXPECT_TRUE(isToldOf([&] { format = formatCopy; }));
    EXPECT_FALSE(isToldOf([&] { format = formatCopy; }));
    EXPECT_TRUE(isToldOf([&] { bars = barsCopy; }));
    EXPECT_FALSE(isToldOf([&] { bars = barsCopy; }));
    EXPECT_TRUE(isToldOf([&] { format.setSuffix("K"); }));
    EXPECT_TRUE(isToldOf([&] { bars.updateValue("m_showBarOnly", false); }));
    // The prefix came with the assigned copy and the suffix was set on the original, so both show
    // up in the formatted total.
    EXPECT_EQ(chart->obtainTotalDisplayString(0, 5), "$5K");

    // The copies outlive the chart. Changing them now must not reach for a chart that is gone.
    chart.reset();
    formatCopy.setPrefix("a");
    barsCopy.updateValue("m_showBarOnly", false);
}

// The highlight changes the ground of a row, so the text colour must be chosen for the highlighted
// ground and not for the plain one.
TEST(TableChart, writesWhatCanBeReadOnTheRowUnderThePointer)
{
    SampleTableProvider provider({Column::Country}, {}, {Measure::Sales}, 50);
    CqTableChart chart;
    load(chart, provider);
    chart.setShowVerticalGridLine(false);
    chart.setRect({0, 0, 400, 200});
    chart.setDefaultColor({88, 120, 120}); // on which the usual colour can be read
    chart.layout();
    EXPECT_FALSE(hasLightTexts(chart, CqTablePanelType::Content));
    // Row 0 is the one that hasLightTexts() samples. Pointing at a value marks the row headers
    // too, so both regions are checked.
    chart.contentCellMouseOver(CqTablePanelType::Content, 0, true);
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::Content));
    EXPECT_TRUE(hasLightTexts(chart, CqTablePanelType::Left));
    chart.setFontColor({49, 48, 48});
    EXPECT_FALSE(hasLightTexts(chart, CqTablePanelType::Content)) << "the host's own colour stays";
}

// As in a dialog with a live preview.
TEST(TableChart, drawsInItsPresentFontAfterHundredsOfOthers)
{
    SampleTableProvider provider({Column::Country}, {}, {Measure::Sales}, 50);
    // Draws the complete chart on a canvas of its own, with a layout forced after the change of
    // font.
    const auto paint = [](CqTableChart& chart, const std::string& font, int size) {
        auto canvas = std::make_unique<PixelCanvas>(400, 200);
        chart.setFontName(font);
        chart.setFontSize(size);
        chart.setRequireToVerifyLayout(true);
        chart.layout();
        chart.paint(canvas->config(), chart.getBoundingRect());
        return canvas;
    };
    CqTableChart chart, fresh;
    for (CqTableChart* table : {&chart, &fresh}) {
        load(*table, provider);
        table->setRect({0, 0, 400, 200});
    }
    // 140 font names in turn, enough to exceed a modest store of prepared fonts. The chart must
    // then draw exactly like one that has seen no other font.
    for (int i = 0; i < 140; ++i)
        paint(chart, "font " + std::to_string(i), 12);
    EXPECT_EQ(largestDifference(paint(chart, "Arial", 16)->surface(), paint(fresh, "Arial", 16)->surface()),
              0);
}

// With the left part of the headers scrolled away, a group is only half visible beside the
// subtotal of its year. The line between region and product must end at that group and not run on
// into the subtotal, whose cell spans both header rows.
TEST(TableChart, drawsNoLineThroughASubtotalBesideAScrolledGroup)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Country}, {Column::Year, Column::Region, Column::Product}, {Measure::Sales},
                       fourSales);
    CqTableChart chart;
    load(chart, provider);
    chart.setShowRowSubTotal(true);
    chart.setRect({0, 0, 600, 200});
    scrollTo(chart, 260); // the last region of the first year is half in sight
    CqTablePanel* const headers = findRegion(chart, CqTablePanelType::Top);
    PixelCanvas canvas(600, 200);
    headers->getParent()->paint(canvas.config(), headers->getParent()->getBoundingRect());
    const std::vector<CqTableColumnHeaderInfo> cells = headersOf(chart);
    // Level 0 from below is the product and level 1 the region, so this is the subtotal that
    // belongs to a year.
    const auto subTotal = std::ranges::find_if(cells, [](const CqTableColumnHeaderInfo& cell) {
        return cell.infoType == CqTableColumnHeaderInfoType::SubTotal && cell.levelFromBelow == 1;
    });
    ASSERT_NE(subTotal, cells.end());
    const int x = headers->getRect().x + static_cast<int>(subTotal->xPost) + 5; // beside the word
    const int row = chart.getCellHeight("Wp");
    // Walks down from the second header row to the end of the third, 3 pixels clear of the outer
    // lines. With rows of 27 pixels that is 30 to 77. Each pixel must have the colour of the
    // first.
    for (int y = row + 3; y < 3 * row - 3; ++y)
        EXPECT_EQ(canvas.at(x, y), canvas.at(x, row + 3)) << y;
}

// The caption of a product stands above both of its measures and needs a hint only if it is cut.
// What counts is the visible part: at 400 both columns are in sight, at 220 the view cuts into
// them.
TEST(TableChart, tellsCaptionsThatItsViewCuts)
{
    SampleTableProvider provider({Column::Region}, {Column::Product}, {Measure::Sales, Measure::Cost}, {});
    provider.showTable({Column::Region}, {Column::Product}, {Measure::Sales, Measure::Cost},
                       {{1, "Asia", "India", "Something for breakfast", {}, 1, 1, 0}});
    CqTableChart chart;
    load(chart, provider);
    chart.setShowRightTotal(false);
    chart.setRect({0, 0, 400, 200});
    chart.layout();
    EXPECT_FALSE(headersOf(chart).back().showHint) << "there is room above both columns";
    chart.setRect({0, 0, 220, 200});
    chart.layout();
    EXPECT_TRUE(headersOf(chart).back().showHint);
}

// Scrolling can show a wide figure completely only if the view is at least as wide as that figure.
// The values therefore take precedence, the row headers keep at least 50 pixels, and the totals
// appear only at the largest width.
TEST(TableChart, letsItsWidestFigureBeScrolledIntoSight)
{
    std::vector<SalesRecord> records = fourSales;
    records[0].country = "The United Kingdom of Great Britain and Northern Ireland";
    records[0].sales = 1'234'567'890.12;
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Country}, {Column::Year}, {Measure::Sales}, records);
    CqTableChart chart;
    load(chart, provider);
    chart.getDataFormat("field Sales")->setSuffix(" €");
    chart.setPadding({0, 0, 0, 0});
    CqTextProperty bold = chart.getTextProperty();
    bold.font.isBold = true;                                                     // the total's
    // Totals are drawn bold and need more room than plain figures, so the bold font is measured.
    const int figure = CqTableTextRuler().width("1,234,567,940.12 €", bold) + 8; // and a margin
    const auto widthOf = [&](CqTablePanelType type) {
        CqTablePanel* const panel = findRegion(chart, type);
        return panel ? panel->getRect().width : 0;
    };
    for (const int width : {200, 300, 400}) {
        chart.setRect({0, 0, width, 300});
        chart.layout();
        EXPECT_GE(widthOf(CqTablePanelType::Content), figure) << width;
        EXPECT_GE(widthOf(CqTablePanelType::Left), 50) << width;
        EXPECT_EQ(widthOf(CqTablePanelType::Right) > 0, width == 400) << width;
    }
}

// Without a column field there is a single header row, which the word for the total fills, leaving
// one caption. With the year there are two rows, and the two measures fit below the word: 1 + 2 =
// 3.
TEST(TableChart, drawsNoCaptionsThatTheWordTotalCovers)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Cost}, 9);
    CqTableChart chart;
    chart.setRect({0, 0, 900, 300});
    const auto countCaptions = [&] {
        load(chart, provider);
        chart.layout();
        const auto* const headers =
            dynamic_cast<CqTableColumnHeaderPanel*>(findRegion(chart, CqTablePanelType::RightTop));
        return headers->getTableColumnInfo().size();
    };
    EXPECT_EQ(countCaptions(), 1);
    provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales, Measure::Cost}, fourSales);
    EXPECT_EQ(countCaptions(), 3);
}

/// Has less to say than it announces.
class SilentProvider : public SampleTableProvider
{
public:
    using SampleTableProvider::SampleTableProvider;
    // These three leave whatever the chart passed in untouched, although the counts that the base
    // class reports promise contents.
    void obtainColumnHeaderData(CqChartDataUser*, CqTableChartData*) override {}
    void obtainRowHeaderData(CqChartDataUser*, CqTableChartData*) override {}
    void obtainCellMappings(CqChartDataUser*, std::vector<std::vector<CqTableCellMapping>>&) override {}
    void obtainRowTotals(CqChartDataUser*, std::vector<std::vector<double>>& totals) override
    {
        // One row without a single total, where the table expects several rows of two.
        totals = {{}};
    }
    void obtainColumnTotals(CqChartDataUser*, std::vector<double>& totals) override
    {
        totals = {std::numeric_limits<double>::quiet_NaN()};
    }
};

// Names with line breaks must be drawn pixel for pixel like the same names with blanks. The pair
// of carriage return and line feed counts as one break, so it becomes one blank and not two.
TEST(TableChart, drawsNamesWithLineBreaksInOneLine)
{
    const auto paint = [](PixelCanvas& canvas, const std::string& name) {
        std::vector<SalesRecord> sales = fourSales;
        // The name is used once as a row header and once as a column header, since the two are
        // drawn by different panels.
        sales[1].region = sales[2].country = name;
        SampleTableProvider provider({}, {}, {});
        provider.showTable({Column::Region}, {Column::Country}, {Measure::Sales}, sales);
        CqTableChart chart;
        load(chart, provider);
        chart.setRect({0, 0, 400, 300});
        chart.layout();
        chart.paint(canvas.config(), chart.getBoundingRect());
    };
    PixelCanvas broken(400, 300), plain(400, 300);
    paint(broken, "Far\r\nEast\nand");
    paint(plain, "Far East and");
    EXPECT_EQ(largestDifference(broken.surface(), plain.surface()), 0);
}

TEST(TableChart, drawsWhatAHostForgetsAsMissing)
{
    const std::vector<Column> none, one{Column::Region}, two{Column::Region, Column::Year};
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 400, 300));
    // Nine combinations of no, one and two fields in the rows and columns. There is no
    // expectation: the test passes if the layout and the painting get through with the data
    // missing.
    for (const auto& rows : {none, one, two})
        for (const auto& columns : {none, one, two}) {
            SilentProvider provider(rows, columns, {Measure::Sales, Measure::Cost}, 9);
            CqTableChart chart;
            load(chart, provider);
            chart.setShowRowSubTotal(true);
            chart.setRect({0, 0, 400, 300});
            chart.layout();
            chart.paint(canvas.config(), chart.getBoundingRect());
        }
}

// The default colour is the ground of the cells in a table but the colour of a series in a scatter
// chart. Copying looks between the two kinds must leave it alone in both directions, while one
// table does take it from another.
TEST(TableChart, keepsTheGroundOfItsCellsApartFromTheColoursOfSeries)
{
    CqTableChart table, other;
    CqScatterChart bubbles;
    bubbles.setDefaultColor({1, 2, 3});
    table.setDefaultColor({4, 5, 6});
    other.customResetProperties(CqChartResetType::All, &bubbles);
    EXPECT_EQ(other.getDefaultColor(), CqColor(255, 255, 255));
    bubbles.customResetProperties(CqChartResetType::Looks, &table);
    EXPECT_EQ(bubbles.getDefaultColor(), CqColor(1, 2, 3));
    other.customResetProperties(CqChartResetType::Looks, &table);
    EXPECT_EQ(other.getDefaultColor(), CqColor(4, 5, 6));
}

// Hosts can reach a format through the general lookup by name as well, and must get the very
// object that getDataFormat() returns, not a copy.
TEST(TableChart, givesTheFormatsOfItsFirstFieldsByTheirNames)
{
    SampleTableProvider provider({Column::Month}, {Column::Year}, {Measure::Sales}, 50);
    CqTableChart chart;
    load(chart, provider);
    for (const char* field : {"field Month", "field Year", "field Sales"}) {
        CqJsonObject* format = nullptr;
        EXPECT_TRUE(chart.obtainObject(field, &format)) << field;
        EXPECT_EQ(format, chart.getDataFormat(field)) << field;
    }
}

// A text that carries the old version has one width for all totals and plain labels. Reading it
// turns the width into a list and puts quotes around the label.
TEST(TableChart, readsWidthsOfOlderTexts)
{
    CqTableChart chart;
    chart.loadJsonString(
        R"({"_VER_":"1.0","m_rightPanelWidth":120,"m_columnLabels":["A"],"m_columnWidths":[70]})", nullptr);
    std::string text = chart.obtainJsonString();
    EXPECT_NE(text.find(R"("m_rightPanelWidths":[120])"), text.npos);
    EXPECT_NE(text.find(R"("m_columnLabels":["\"A\""])"), text.npos);
    // Without the version the old key for the width is ignored, so 120 remains, and the label is
    // taken as it stands.
    chart.loadJsonString(R"({"m_rightPanelWidth":5,"m_columnLabels":["B"],"m_columnWidths":[70]})", nullptr);
    text = chart.obtainJsonString();
    EXPECT_NE(text.find(R"("m_rightPanelWidths":[120])"), text.npos);
    EXPECT_NE(text.find(R"("m_columnLabels":["B"])"), text.npos);
}

// Reading a text must fill the existing setting objects instead of replacing them, even with a
// factory at hand that could create new ones.
TEST(TableChart, readsAnotherTablesTextInPlace)
{
    SampleTableProvider provider({Column::Region}, {Column::Year}, {Measure::Sales}, 50);
    CqTableChart source, chart;
    load(source, provider);
    load(chart, provider);
    source.getDatabarInfo("field Sales")->setStyle(CqTableDatabarStyle::RightToLeft);
    source.getDataFormat("field Sales")->setSuffix(" kg");
    source.setRect({0, 0, 500, 300});
    source.layout();
    const CqTableDatabarInfo* const bars = chart.getDatabarInfo("field Sales");
    const std::string text = source.obtainJsonString();
    CqJsonObjectFactory factory;
    chart.loadJsonString(text, &factory);
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), bars);
    EXPECT_EQ(bars->getStyle(), CqTableDatabarStyle::RightToLeft);
    EXPECT_EQ(chart.getDataFormat("field Sales")->getSuffix(), " kg");
    chart.layout();
    // The second chart never got a rectangle of its own, so its size comes from the text as well.
    // Equal trees show that nothing else of the layout is missing.
    EXPECT_EQ(CqTreePrinter::print(chart), CqTreePrinter::print(source));
}

namespace
{

/// A table in a window, and what its host hears of the cursor.
class TableWindow : public testing::Test
{
protected:
    // The chart is loaded and sized before it enters the diagram. The first run handles what the
    // opening has queued, and the log is emptied so that tests see just the cursor changes they
    // cause.
    TableWindow()
    {
        load(chart, provider);
        chart.loadJsonString(narrowColumns, nullptr);
        chart.setPadding({0, 0, 0, 0});
        chart.setRect({0, 0, 300, 100});
        context.addDiagram(diagram);
        diagram->setRect({0, 0, 800, 600});
        diagram->addChild(&chart);
        context.addControl(view);
        context.setActiveDiagram(view, diagram);
        CqDesktop::run();
        window.takeLog();
    }
    // The chart is a member of the fixture, so it leaves the diagram before the members are
    // destroyed.
    ~TableWindow() override { diagram->removeChild(&chart); }

    /// Presses the left button at the first place and drags it to the other. Returns all widths.
    std::string drag(int from, int to)
    {
        // Approaches the place from beside it, so the chart learns what lies under the pointer
        // before the button goes down.
        CqDesktop::movePointer(from - 1, 60);
        CqDesktop::movePointer(from, 60);
        CqDesktop::press();
        // Moves pixel by pixel like a hand would. The last position is reached by the call after
        // the loop, which also covers a drag to the same place.
        for (int x = from; x != to; x += from < to ? 1 : -1)
            CqDesktop::movePointer(x, 60);
        CqDesktop::movePointer(to, 60);
        CqDesktop::release();
        CqDesktop::run();
        return widthsOf(chart);
    }

    // The order of the members matters: the window needs the view when it is created, and the
    // chart, declared last, is destroyed before the provider that it reads from.
    SampleTableProvider provider{{Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50};
    CqContext context;
    CqDiagram* diagram = new CqDiagram;
    CqView* view = new CqView;
    ViewWindow window{view, 800, 600};
    CqTableChart chart;
};

} // namespace

TEST_F(TableWindow, dragsTheEdgesOfColumns)
{
    // The widths of the totals are stored as the right edges of their columns, counted from the
    // left of the panel. 100 and 200 mean two columns of 100 pixels.
    const std::string totals = " [100,200] ";
    EXPECT_EQ(drag(150, 120), "120" + totals + "[100,100]");
    EXPECT_EQ(window.takeLog(), "7 ") << "the host hears of the cursor once";
    // The edge is at 120 + 100 = 220, and moving it to 225 makes the column 105 wide.
    EXPECT_EQ(drag(220, 225), "120" + totals + "[105,100]");
    // The column would be 121 - 120 = 1 pixel wide; 8 is the least that a drag leaves, so that its
    // edge can still be caught. The row headers stop at 8 in the same way.
    EXPECT_EQ(drag(225, 121), "120" + totals + "[8,100]");
    EXPECT_EQ(drag(120, 3), "8" + totals + "[8,100]");
    EXPECT_EQ(drag(60, 200), "8" + totals + "[8,100]") << "no edge there";
    load(chart, provider);
    EXPECT_EQ(widthsOf(chart), "8" + totals + "[8,100]") << "what the user wants, stays";
    // The row headers now end at 8. A double click on that edge gives up the dragged width and
    // fits them to their contents again.
    CqDesktop::movePointer(8, 10);
    CqDesktop::doubleClick();
    CqDesktop::run();
    EXPECT_EQ(widthsOf(chart), "100" + totals + "[8,100]");
    window.takeLog();
    CqDesktop::movePointer(700, 500);
    EXPECT_EQ(window.takeLog(), "7 ") << "the cursor is given back";
}

// A finger comes without a move that could change the cursor.
TEST_F(TableWindow, dragsTheEdgeThatIsPressedFirst)
{
    // The pointer arrives directly on the edge, without the move from beside it that drag() makes
    // first. The press itself has to recognise the edge.
    CqDesktop::movePointer(150, 60);
    CqDesktop::press();
    CqDesktop::movePointer(120, 60);
    CqDesktop::release();
    CqDesktop::run();
    EXPECT_EQ(widthsOf(chart), "120 [100,200] [100,100]");
}

// A width chosen by hand may be smaller than the words need, must pass through the saved text
// unchanged and yields only when a figure would no longer fit.
TEST_F(TableWindow, keepsDraggedWidthsInItsText)
{
    provider.showTable({Column::Country}, {}, {Measure::Sales, Measure::Cost},
                       {{1, "", "Bosnia and Herzegovina", "", {}, 4000, 5, 0},
                        {2, "", "Chad", "", {}, 4000, 5, 0},
                        {3, "", "Chile", "", {}, 4000, 5, 0}});
    load(chart, provider);
    chart.setShowRightTotal(true);
    chart.setRect({0, 0, 800, 300});
    chart.layout();
    // Asked of the layout, because the width depends on how long the country names are in the
    // present font.
    const int headers = findRegion(chart, CqTablePanelType::Left)->getRect().width;
    drag(headers, 60); // less than its words need
    EXPECT_EQ(drag(160, 310), "60 [100,200] [250,100]");
    // The totals begin at 60 + 250 + 100 = 410, so their first edge is at 510. At 580 it stands at
    // 170, while the last edge stays at 200 and the second column shrinks to 30.
    EXPECT_EQ(drag(510, 580), "60 [170,200] [250,100]") << "the next column gives the room";

    CqTableChart opened;
    load(opened, provider);
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    EXPECT_EQ(widthsOf(opened), "60 [170,200] [250,100]");
    CqChartDataFormat& format = *opened.getDataFormat("field Sales");
    // One decimal more still fits into the columns, so a change of format alone does not undo what
    // was dragged.
    format.setDecimals(1);
    EXPECT_EQ(widthsOf(opened), "60 [170,200] [250,100]");
    format.setPrefix("about a hundred or a hundred and fifty pixels more than ");
    const std::string widths = widthsOf(opened);
    // With the long prefix the figures need more than the 250 that were dragged, so the column
    // grows beyond its chosen width.
    EXPECT_GT(std::stoi(widths.substr(widths.rfind('[') + 1)), 300) << "a figure is never cut";
}

// A dragged column remembers how wide its figures were at that time. As long as new figures are no
// wider, it stays as narrow as the user made it, even if it cuts them.
TEST_F(TableWindow, keepsColumnsAsNarrowAsTheirUserWantsThem)
{
    chart.setRect({0, 0, 800, 300});
    const auto show = [this](CqTableChart& shown, double factor) {
        std::vector<SalesRecord> records = fourSales;
        for (SalesRecord& record : records) {
            record.sales *= factor;
            record.cost *= factor;
        }
        provider.showTable({Column::Region}, {}, {Measure::Sales, Measure::Cost}, records);
        load(shown, provider);
        const std::string widths = widthsOf(shown);
        return widths.substr(widths.rfind('['));
    };
    show(chart, 1000.0);
    // The first column shrinks to the least width of 8 and then ends at 158. The second therefore
    // ends at 258, and dragging it to 188 leaves 30.
    drag(250, 150);
    drag(257, 188);
    EXPECT_EQ(show(chart, 1.0), "[8,30]");
    EXPECT_EQ(show(chart, 1000.0), "[8,30]") << "figures as wide as when they were dragged";
    CqTableChart opened;
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    EXPECT_EQ(show(opened, 1000.0), "[8,30]");
    // Wider figures than at the time of the drag: the second column grows from 30 to 95, while the
    // first, drawn to the least width, stays at 8.
    EXPECT_EQ(show(opened, 1e9), "[8,95]") << "a figure is never cut by itself";
    EXPECT_EQ(show(chart, 1e9), "[8,95]");
    // The edge of the first column, at 150 + 8. The double click fits it to 135 and leaves its
    // neighbour at 95.
    CqDesktop::movePointer(158, 10);
    CqDesktop::doubleClick();
    CqDesktop::run();
    EXPECT_EQ(widthsOf(chart), "150 [135,253] [135,95]");
}

/// All its columns show the same field.
class OneFieldProvider : public SampleTableProvider
{
public:
    using SampleTableProvider::SampleTableProvider;
    CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
    {
        CqTableMetricInfo info = SampleTableProvider::obtainValueMetric(user, index);
        info.chartFieldUUID = "field";
        return info;
    }
};

// All five columns have the same label, so a dragged width must be kept by label and position
// together. A text that names just the label, without saying which column, applies to all of them.
TEST_F(TableWindow, knowsWhichOfItsColumnsWithOneLabelWereDragged)
{
    OneFieldProvider list({}, {}, {});
    list.showTable({}, {}, {}, fourSales); // orders, regions, countries, products and days
    const std::string label = R"("\"field\"")", labels = label + "," + label + "," + label + "," + label;
    chart.loadJsonString("{\"m_columnLabels\":[" + labels + "," + label + R"(],
                           "m_columnWidths":[30,31,32,33,100],"m_draggedWidths":["m_columnWidths.\"field\""]})",
                         nullptr);
    load(chart, list);
    chart.setRect({0, 0, 800, 300});
    const std::string before = "150 [100,200] ";
    EXPECT_EQ(widthsOf(chart), before + "[30,31,32,33,100]") << "a name means all of them";
    // A list has no row headers, so the columns start at 0 and the second ends at 30 + 31 = 61.
    // Fitting it makes it an ordinary column again, while the other four remain as dragged.
    CqDesktop::movePointer(61, 10);
    CqDesktop::doubleClick();
    CqDesktop::run();
    const std::string fitted = before + "[30,100,32,33,100]";
    EXPECT_EQ(widthsOf(chart), fitted);
    load(chart, list);
    EXPECT_EQ(widthsOf(chart), fitted);

    std::vector<SalesRecord> longNames = fourSales;
    longNames[0].region = longNames[0].country = "Bosnia and Herzegovina";
    list.showTable({}, {}, {}, longNames);
    CqTableChart opened;
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    load(opened, list);
    const std::string widths = widthsOf(opened);
    // Skips the part before the columns and the four characters "[30," to reach the width of the
    // second column. It may grow for the long region, but the third, with the same long text,
    // keeps its dragged 32.
    EXPECT_GT(std::stoi(widths.substr(before.size() + 4)), 100) << widths;
    EXPECT_TRUE(widths.ends_with(",32,33,100]")) << widths;
}

// A dragged width must outlive a load in which its column is missing, whether because of a filter,
// another measure or a state between two loads.
TEST_F(TableWindow, remembersDraggedColumnsThatAFilterHides)
{
    chart.setRect({0, 0, 800, 300});
    // The last two records, both of 2024, so the column of 2023 disappears.
    const std::vector<SalesRecord> filtered(fourSales.begin() + 2, fourSales.end());
    const auto show = [this](CqTableChart& shown, const std::vector<Column>& columns,
                             const std::vector<Measure>& values, const std::vector<SalesRecord>& records) {
        provider.showTable({Column::Region}, columns, values, records);
        load(shown, provider);
        const std::string widths = widthsOf(shown);
        return widths.substr(widths.rfind('['));
    };
    show(chart, {Column::Year}, {Measure::Sales}, fourSales);
    // The column of 2023 reaches from 150 to 250 and is dragged to a width of 140. While it is
    // hidden, 2024 must not inherit this width.
    drag(250, 290);
    EXPECT_EQ(show(chart, {Column::Year}, {Measure::Sales}, filtered), "[100]");
    CqTableChart opened;
    opened.loadJsonString(chart.obtainJsonString(), nullptr);
    for (CqTableChart* shown : {&chart, &opened})
        EXPECT_EQ(show(*shown, {Column::Year}, {Measure::Sales}, fourSales), "[140,100]");

    const std::vector<Measure> twice{Measure::Sales, Measure::Sales};
    show(chart, {}, twice, fourSales);
    // Drags the second of two columns with the same label. When both return, the width must go to
    // the second again.
    drag(349, 370);
    EXPECT_EQ(show(chart, {}, {Measure::Cost}, fourSales), "[100]");
    EXPECT_EQ(show(chart, {}, twice, fourSales), "[100,120]");

    show(chart, {}, {Measure::Sales}, fourSales);
    chart.getDataFormat("field Sales")->setDivider(1e6);
    drag(249, 180);
    show(chart, {}, {Measure::Cost}, fourSales);
    provider.showTable({Column::Region}, {}, {Measure::Sales}, fourSales);
    // Lays out before the reload, when the divider does not apply yet and the figures look longer
    // than they are. The 30 pixels must not be given up for them.
    chart.prepareData();
    chart.setRequireToVerifyLayout(true);
    widthsOf(chart); // while its long figures have no format
    EXPECT_EQ(show(chart, {}, {Measure::Sales}, fourSales), "[30]");
}

// The drag follows a column by what it shows, not by its index. 2024 is grabbed as the only
// column, and becomes the second when 2023 appears before it.
TEST_F(TableWindow, goesOnWithTheColumnThatIsDraggedWhenOthersCome)
{
    chart.setRect({0, 0, 800, 300});
    const auto show = [this](const std::vector<SalesRecord>& records) {
        provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales}, records);
        load(chart, provider);
        diagram->repaint();
    };
    const std::vector<SalesRecord> earlier(fourSales.begin(), fourSales.begin() + 2);
    const std::vector<SalesRecord> later(fourSales.begin() + 2, fourSales.end());
    const auto dragTo = [this](int x) {
        CqDesktop::movePointer(x, 60);
        CqDesktop::run();
        const std::string widths = widthsOf(chart);
        return widths.substr(widths.rfind('['));
    };
    show(later);
    // Two moves onto the edge near 250, so it is recognised before the press.
    dragTo(248);
    dragTo(249);
    CqDesktop::press();
    dragTo(250);
    EXPECT_EQ(dragTo(270), "[120]");
    show(fourSales);
    // The column has moved, but its width goes on from where it was: 20 more pixels of the pointer
    // turn 120 into 140.
    EXPECT_EQ(dragTo(290), "[100,140]");
    show(earlier);
    EXPECT_EQ(dragTo(320), "[100]") << "it has gone";
    show(fourSales);
    // The move to 320 found the column missing, which ended the drag. The column returns with its
    // 140, and further moves with the button down no longer change it.
    EXPECT_EQ(dragTo(340), "[100,140]");
    CqDesktop::release();
}

// The data change between the press and the first move. The width is reckoned from the place that
// the column had when it was pressed: it began at 150, so 270 gives 120, although it now begins at
// 250.
TEST_F(TableWindow, dragsFromWhereItsColumnStoodAtThePress)
{
    chart.setRect({0, 0, 800, 300});
    const auto show = [this](const std::vector<SalesRecord>& records) {
        provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales}, records);
        load(chart, provider);
        diagram->repaint();
    };
    show({fourSales.begin() + 2, fourSales.end()});
    CqDesktop::movePointer(248, 60);
    CqDesktop::movePointer(249, 60);
    CqDesktop::press();
    show(fourSales); // with another column before it
    for (const int x : {250, 270}) {
        CqDesktop::movePointer(x, 60);
        CqDesktop::run();
    }
    CqDesktop::release();
    EXPECT_EQ(widthsOf(chart), "150 [100] [100,120]");
}

/// Where the columns move under the pointer that drags them.
TEST_F(TableWindow, dragsTheEdgesOfATableThatIsWiderThanItsView)
{
    chart.loadJsonString(R"({"m_showRowTotal":true,"m_rightPanelWidths":[120,250],"m_columnWidths":[300,300],
                             "m_columnLabels":["\"field Sales\"","\"field Cost\""]})",
                         nullptr);
    chart.setRect({0, 0, 600, 400});
    chart.layout();
    // The totals are 250 wide and begin at 350, so the pointer at 609 makes them 259. They then
    // begin at 600 - 259 = 341, which puts their inner edge at 341 + 120 = 461 for the next drag.
    EXPECT_EQ(drag(599, 609), "150 [120,259] [300,300]");
    EXPECT_EQ(drag(461, 441), "150 [100,259] [300,300]");
    // The first total stops at 259 - 8 = 251, leaving the second its least width instead of
    // pushing it away.
    EXPECT_EQ(drag(441, 799), "150 [251,259] [300,300]") << "the next column keeps a little";
    CqDesktop::movePointer(200, 50);
    // Scrolls to the far right, so that the edge of the last column lies where the totals begin,
    // at 341.
    CqDesktop::tiltWheel(12000);
    CqDesktop::run();
    EXPECT_EQ(drag(341, 321), "150 [251,259] [300,280]");
    // Of 600 pixels the row headers keep 50 and the values 100, so the totals may take 450 at
    // most.
    EXPECT_EQ(drag(599, 799), "150 [251,450] [300,280]") << "wider ones would hide";
    // The row headers are shown 50 wide by now, and that is where their edge is caught. The stored
    // width becomes 700, but they still show only 50.
    EXPECT_EQ(drag(50, 700), "700 [251,450] [300,280]");
    EXPECT_EQ(findRegion(chart, CqTablePanelType::Left)->getRect().width, 50) << "its edge can be reached";
}

namespace
{

/// "Region: Asia, Sales: 30", or nothing while no tooltip shows.
std::string tooltip()
{
    if (!cqGlobalHint.getLastShowingControl())
        return {};
    // The hint is read from its printed tree, where its texts stand in quotes. The tree and the
    // pattern are named variables because the iterator refers to both while it runs.
    const std::string tree = CqTreePrinter::print(*cqGlobalHint.getHint());
    const std::regex quoted("\"(.+)\"");
    std::string text;
    bool isCaption = true;
    for (std::sregex_iterator found(tree.begin(), tree.end(), quoted), end; found != end; ++found) {
        // The texts alternate between a caption and its value, starting with a caption. A caption
        // is joined with a comma, except the first, and a value with a colon.
        text += (text.empty() ? "" : isCaption ? ", " : ": ") + (*found)[1].str();
        isCaption = !isCaption;
    }
    return text;
}

} // namespace

// A cell's tooltip lists its column fields, its row fields and then the figure. For a subtotal the
// list ends at the level that is summed up, so the fields below it are left out.
TEST_F(TableWindow, namesEachDimensionInItsTooltips)
{
    provider.showTable({Column::Region, Column::Country, Column::Product},
                       {Column::Year, Column::Region, Column::Product}, {Measure::Sales}, fourSales);
    chart.setShowRowSubTotal(true);
    chart.setShowColumnSubTotal(true);
    chart.setShowRightTotal(false);
    chart.setRect({0, 0, 800, 600});
    load(chart, provider);
    chart.getDataFormat("field Year")->setDatePresetFormat("YYYY");
    CqDesktop::run();
    const int height = chart.getCellHeight("Wp");
    CqTablePanel& values = *findRegion(chart, CqTablePanelType::Content);
    const struct
    {
        // Indices into the table with its subtotals. Rows 0 to 3 are Asia, India, its Tea and its
        // subtotal; Japan takes 4 to 7, and row 8 is the subtotal of Asia. Columns 2 and 3 are the
        // subtotals of a region and of a year.
        std::uint64_t column;
        int row;
        const char* tooltip;
    } cases[] = {
        {0, 1, ""}, // of a country
        {0, 2,
         "Year: 2023, Region: Asia, Product: Tea, Region: Asia, Country: India, Product:   Tea, Sales: 10"},
        // Subtotals: of the products of a country, of the countries of a region, and the same of columns.
        {0, 3,
         "Year: 2023, Region: Asia, Product: Tea, Region: Asia, Country: India, Product: Subtotal (Total), "
         "Sales: 10"},
        {0, 8, "Year: 2023, Region: Asia, Product: Tea, Region: Asia, Country: Subtotal (Total), Sales: 10"},
        {2, 2,
         "Year: 2023, Region: Asia, Product: Subtotal, Region: Asia, Country: India, Product:   Tea, Sales: "
         "10"},
        {3, 2, "Year: 2023, Region: Subtotal, Region: Asia, Country: India, Product:   Tea, Sales: 10"},
    };
    for (const auto& c : cases) {
        const int x = values.getRect().x + static_cast<int>(values.getGridLineXPositionAtIndex(c.column)) + 9;
        const int y = (3 + c.row) * height + height / 2; // below three header rows
        CqDesktop::movePointer(x, y);
        CqDesktop::movePointer(x + 1, y);
        EXPECT_EQ(tooltip(), c.tooltip);
    }
}

// The wheel moves the rows while the pointer rests, so the tooltip has to change without any move
// of the pointer.
TEST_F(TableWindow, scrollsAndHighlightsARow)
{
    CqDesktop::movePointer(200, 50);
    CqDesktop::movePointer(201, 50);
    EXPECT_EQ(tooltip(), "Region: Africa, Sales: 2,284.65");
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(tooltip(), "Region: Asia, Sales: 8,320.43") << "the row that has come under the pointer";
    CqDesktop::run();
    EXPECT_EQ(chart.getOffsetY(), 40);
    // A place in the same row but away from the pointer, to show that the highlight covers more
    // than the spot that is pointed at. It must turn white again when the pointer leaves the
    // table.
    EXPECT_EQ(window.pixelAt(160, 52), "cde8ff");
    CqDesktop::movePointer(700, 500);
    CqDesktop::run();
    EXPECT_EQ(window.pixelAt(160, 52), "ffffff");
}

// After a layout other rows may lie under a resting pointer, so the highlight and tooltip have to
// be looked up again. A row lit by the host, with no pointer on the table, must stay lit.
TEST_F(TableWindow, looksAgainWhatIsUnderThePointerAfterALayout)
{
    provider.showTable({Column::Region, Column::Country}, {}, {Measure::Sales}, fourSales);
    load(chart, provider);
    chart.setRect({0, 0, 600, 400});
    chart.layout();
    const auto layOut = [&](int fontSize) {
        chart.setFontSize(fontSize);
        chart.setRequireToVerifyLayout(true);
        diagram->repaint();
    };
    CqTablePanel* const values = findRegion(chart, CqTablePanelType::Content);
    chart.contentCellMouseOver(CqTablePanelType::Content, 1, true);
    layOut(12);
    EXPECT_TRUE(values->getMouseOver()) << "its host has lit the row";

    const int row = chart.getCellHeight("Wp");
    // Below one header row this is the row with index 4, France. With the larger font the rows are
    // taller, and the same height falls into row 2, Japan.
    CqDesktop::movePointer(190, 5 * row + 5);
    CqDesktop::movePointer(191, 5 * row + 5);
    EXPECT_EQ(tooltip(), "Region: Europe, Country:   France, Sales: 4,000.50");
    EXPECT_EQ(values->getMouseOverIndex(), 4);
    layOut(20);
    EXPECT_EQ(tooltip(), "Region: Asia, Country:   Japan, Sales: 50");
    EXPECT_EQ(values->getMouseOverIndex(), 2);
    load(chart, provider);
    diagram->repaint();
    EXPECT_EQ(tooltip(), "Region: Asia, Country:   Japan, Sales: 50") << "the same of the new data";
    layOut(100);
    EXPECT_EQ(tooltip(), "") << "the values have no room";
    // Once the tooltip has been closed for lack of a cell, a layout that brings the cells back
    // does not open it by itself.
    layOut(20);
    EXPECT_EQ(tooltip(), "") << "there was none";
}

// The panel with the totals appears after the pointer has marked a row. It must take over the mark
// and the index from the values, and lose them together with the values when the pointer leaves.
TEST_F(TableWindow, marksTheRowUnderThePointerInTotalsThatComeLater)
{
    provider.showTable({Column::Region}, {Column::Year}, {Measure::Sales}, fourSales);
    load(chart, provider);
    chart.setShowRightTotal(false);
    chart.setRect({0, 0, 800, 200});
    CqDesktop::run();
    CqDesktop::movePointer(200, 70);
    CqDesktop::movePointer(201, 70);
    chart.setShowRightTotal(true);
    chart.setRequireToVerifyLayout(true);
    diagram->repaint();
    const auto* const totals = findRegion(chart, CqTablePanelType::Right);
    const auto* const values = findRegion(chart, CqTablePanelType::Content);
    ASSERT_TRUE(totals && values && values->getMouseOver());
    EXPECT_TRUE(totals->getMouseOver());
    EXPECT_EQ(totals->getMouseOverIndex(), values->getMouseOverIndex());
    CqDesktop::movePointer(700, 500);
    EXPECT_FALSE(totals->getMouseOver());
}

// The wheel must add to the offset that the host has set, here about 150 to 1000, instead of
// starting from a position of its own. The horizontal offset is not affected.
TEST_F(TableWindow, scrollsOnFromWhereItsHostHasPutIt)
{
    provider.showTable({Column::Day}, {}, {Measure::Sales, Measure::Cost}, salesRecords(200));
    load(chart, provider);
    chart.setOffsetX(60);
    chart.setOffsetY(1000);
    chart.layout();
    CqDesktop::movePointer(200, 50);
    CqDesktop::turnWheel(-120);
    EXPECT_NEAR(static_cast<double>(chart.getOffsetY()), 1150.0, 5.0);
    EXPECT_EQ(chart.getOffsetX(), 60);
}

// Offsets set before the first layout, when nothing is known yet of the size of the contents, must
// be kept at once and still be there after that layout.
TEST(TableChart, opensWhereItsHostHasPutIt)
{
    SampleTableProvider provider({Column::Day}, {}, {Measure::Sales, Measure::Cost, Measure::Profit}, 200);
    CqTableChart chart;
    load(chart, provider);
    chart.setRect({0, 0, 300, 200});
    chart.setOffsetX(60);
    chart.setOffsetY(1000);
    for (const char* when : {"before", "after"}) {
        EXPECT_EQ(chart.getOffsetX(), 60) << when;
        EXPECT_EQ(chart.getOffsetY(), 1000) << when;
        chart.layout();
    }
}

/// A host may prepare new data and be interrupted by its user before it reloads them.
TEST_F(TableWindow, scrollsOverDataThatAreNotShownYet)
{
    // The first table has a column for each country and year and is scrolled far to the right. The
    // second has fewer columns and rows, so the old position can lie outside of it.
    const std::vector<SalesRecord> records = salesRecords(50);
    provider.showTable({Column::Region}, {Column::Year, Column::Country}, {Measure::Sales, Measure::Cost},
                       records);
    load(chart, provider);
    CqDesktop::run();
    CqDesktop::movePointer(200, 50);
    CqDesktop::tiltWheel(600);
    provider.showTable({Column::Region}, {Column::Year, Column::Region}, {Measure::Sales, Measure::Cost},
                       fourSales);
    // From here until the reload the provider already speaks of the new data while the panels
    // still show the old. Both wheel events fall into this time and must not reach for cells that
    // no longer exist.
    chart.prepareData();
    CqDesktop::tiltWheel(240);
    CqDesktop::turnWheel(-120);
    chart.reloadData();
    chart.layout();
    EXPECT_EQ(chart.getOffsetY(), 40) << "the end of the shorter table";
}
