/*
 * Checks the way from raw text to what a chart shows: cqLeadingNumber finds a number at the
 * beginning, cqChartValueText writes a datum according to its type, and the charts keep words as
 * they are where numbers are expected. The last test feeds several charts from one sample table.
 */
#include "SampleAxisProvider.h"
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/pie/CqPieChart.h"
#include "charts/scatter/CqScatterChart.h"

#include <gtest/gtest.h>

#include <cmath>

// What follows the number is ignored, so "1,5" is 1. Hexadecimal counts as well: "-0x.8" is -8/16
// = -0.5. A number too large for a double gives nothing, although "-inf" is accepted.
TEST(ChartValueText, findsTheNumberThatATextBeginsWith)
{
    const struct
    {
        const char* text;
        std::optional<double> number;
    } cases[] = {
        {"12 kg", 12.0},         {" \t-7.5e1x", -75.0}, {"+3", 3.0},
        {"0x1F", 31.0},          {"0x", 0.0},           {"-inf", -INFINITY},
        {"1e999", std::nullopt}, {"abc", std::nullopt}, {"", std::nullopt},
        {"+-1", std::nullopt},   {"1,5", 1.0},          {"-0x.8", -0.5},
    };
    for (const auto& c : cases)
        EXPECT_EQ(cqLeadingNumber(c.text), c.number) << c.text;
    // Stands apart from the table because NaN isn't equal to itself.
    EXPECT_TRUE(std::isnan(*cqLeadingNumber("nan")));
}

// The number is used for the type Number alone. Without one the raw text stays, as with "n/a".
TEST(ChartValueText, writesADatumAsItsTypeWantsIt)
{
    CqChartDataFormat format;
    format.setDatePresetFormat("DD.MM.YY");
    const auto text = [&](const std::string& raw, CqChartDataType type, std::optional<double> number = {}) {
        return cqChartValueText(format, raw, type, CqChartAggregateType::None, number);
    };
    EXPECT_EQ(text("1234.5 EUR", CqChartDataType::Number, 1234.5), "1,234.50");
    EXPECT_EQ(text("n/a", CqChartDataType::Number), "n/a");
    EXPECT_EQ(text("2021-03-04", CqChartDataType::Date), "04.03.21");
    EXPECT_EQ(text("1234.5", CqChartDataType::String, 1234.5), "1234.5");
}

// Hosts give them to what has no name, also where the others are numbers.
TEST(ChartValueText, leavesWordsAmongNumbersAsTheyAreInAllCharts)
{
    SampleAxisTable table;
    table.categories = {"unknown"};
    table.numbers = {0};
    table.type = CqChartDataType::Number;
    table.groups = {"(Blank)"};
    table.groupType = CqChartDataType::Number;
    table.values = {{"Sales", CqAxisChartType::Scatter, {}, {}}};
    table.xLabel = "Cost";
    table.records = {{"1", "2", "3"}};
    SampleAxisProvider provider(table);

    // Makes the method accessible to the test, whatever its access in the base class.
    struct : CqWaterfallChart
    {
        using CqWaterfallChart::obtainFormattedStringForGroup;
    } steps;
    EXPECT_EQ(steps.obtainFormattedStringForGroup(&provider, &steps, "(Blank)"), "(Blank)");
    CqScatterChart bubbles;
    CqPieChart slices;
    // Both read the same table, but the bubbles are named by the group and the slices by the
    // category.
    const std::pair<CqChartDataUser*, const char*> names[] = {{&bubbles, "(Blank)"}, {&slices, "unknown"}};
    for (const auto& [chart, name] : names) {
        // The provider has to be set before the data are prepared from it.
        chart->setDataProvider(&provider);
        chart->prepareData();
        std::string text;
        EXPECT_TRUE(chart->obtainFormattedDataWithSortedIndexPath({0, 0}, text));
        EXPECT_EQ(text, name);
    }
}
