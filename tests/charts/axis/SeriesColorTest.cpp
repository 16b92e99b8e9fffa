/*
 * Checks when a line, a bar series and their legend symbols take the colour that the host gives
 * for single data, and when they keep the chart's own. MarkingProvider turns a string of letters
 * into these colours, and load() brings a chart up with it. The tests then read the colour of the
 * line that is found in the tree, or that of the legend.
 */
#include "charts/axis/AxisChartPage.h"
#include "charts/bar/CqBarChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLineSegment.h"

#include <gtest/gtest.h>

namespace
{

constexpr CqColor own(1, 2, 3);

CqLineSegment* findLine(CqObject& node)
{
    if (auto* const line = dynamic_cast<CqLineSegment*>(&node))
        return line;
    for (CqObject* const child : node.getChildren())
        if (CqLineSegment* const line = findLine(*child))
            return line;
    return nullptr;
}

/// Colours each datum by its letter: red, green or blue. "." has none, and "-" is missing.
struct MarkingProvider : SampleAxisProvider
{
    MarkingProvider(const std::string& marks, CqAxisChartType type, std::size_t valueCount = 1)
        : SampleAxisProvider(
            table(std::vector(valueCount, value("a", std::vector(marks.size(), 1.0), type)))),
          m_marks(marks)
    {
        // Copies of one value make up the table, but missing data are entered just for the first
        // of them, index 0.
        for (std::size_t i = 0; i < marks.size(); ++i)
            if (marks[i] == '-')
                m_table.nulls.insert({0, i});
    }
    bool obtainValueDataColor(CqChartDataUser*, CqIndexPath path, CqColor& color) override
    {
        const char mark = m_marks.at(path.at(1));
        // A "." still leaves black in color; the return value tells whether it counts.
        color = {mark == 'r' ? 255 : 0, mark == 'g' ? 255 : 0, mark == 'b' ? 255 : 0};
        return mark != '.';
    }
    std::string m_marks;
};

std::string repeat(const std::string& marks, int count)
{
    std::string all;
    for (int i = 0; i < count; ++i)
        all += marks;
    return all;
}

template<class Chart>
void load(Chart& chart, MarkingProvider& provider)
{
    chart.setRect({0, 0, 400, 300});
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.layout();
}

} // namespace

// A host marks one club, or an alarm.
TEST(SeriesColor, isNotThatOfASingleDatum)
{
    constexpr CqColor red(255, 0, 0);
    const struct
    {
        std::string marks;
        // The host's colour holds for the series where more than half of the data have it: "rr."
        // has 2 of 3, "rr.." just 2 of 4. Missing data do not count, so "-rr." is 2 of 3 and
        // "--r-" 1 of 1. In the last case the 99 marks at the start must not speak for the 900
        // data behind them.
        CqColor color;
    } cases[] = {
        {"r...", own},
        {".r..", own},
        {"..r", own},
        {"r.", own},
        {"rrr", red},
        {"rr.", red},
        {"r.r", red},
        {"grr", red},
        {"rgb", own},
        {"r", red},
        {".", own},
        {"-r..", own},
        {"-rr.", red},
        {"--r-", red},
        {"rrr...", own},
        {"rr..", own},
        {"rrr..", red},
        {repeat("r...", 999), own},
        {repeat("..r.", 999), own},
        {repeat("rrrg", 999), red},
        {std::string(99, 'r') + std::string(900, '.'), own},
    };
    for (const auto& c : cases) {
        MarkingProvider lineData(c.marks, CqAxisChartType::Line);
        CqLineChart lines;
        lines.getLineChartProperty()->setLineColorSeries({own});
        load(lines, lineData);
        EXPECT_EQ(findLine(lines)->getColor(), c.color) << c.marks;

        MarkingProvider barData(c.marks, CqAxisChartType::Bar);
        CqBarChart bars;
        bars.setDefaultColorSeries({own});
        load(bars, barData);
        // Both charts are seen through their common base, as a braced list needs one type.
        for (CqXYAxisChart* chart :
             {static_cast<CqXYAxisChart*>(&lines), static_cast<CqXYAxisChart*>(&bars)}) {
            CqColor symbol;
            EXPECT_TRUE(chart->obtainLegendSymbolColor(0, symbol));
            EXPECT_EQ(symbol, c.color) << c.marks;
        }
    }
}

// With all in order, a host that colours by value would make them all green.
TEST(SeriesColor, tellsLinesApart)
{
    const struct
    {
        std::size_t valueCount;
        CqAxisChartType type;
        bool isHosts;
    } cases[] = {
        {1, CqAxisChartType::Line, true},
        {2, CqAxisChartType::Line, false},
        {2, CqAxisChartType::Bar, true}, // the bars have it
    };
    for (const auto& c : cases) {
        MarkingProvider provider("ggg", c.type, c.valueCount);
        CqLineBarChart chart;
        load(chart, provider);
        CqColor color;
        // Asks for the last value. Two lines that are both green could not be told apart, so the
        // second must not be green.
        EXPECT_TRUE(chart.obtainLegendSymbolColor(c.valueCount - 1, color));
        EXPECT_EQ(color == CqColor(0, 255, 0), c.isHosts) << c.valueCount;
    }
}

// A host marks one line, and makes the others grey. Bars count, too.
TEST(SeriesColor, isTheHostsForSeveralLinesWhereItTellsSomething)
{
    struct ColoredLines : MarkingProvider
    {
        using MarkingProvider::MarkingProvider;

        bool obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color) override
        {
            // The path is {value, category}. The value's number is handed on as the category, so
            // letter i colours the whole of value i.
            return MarkingProvider::obtainValueDataColor(user, {0, path.front()}, color);
        }
    };
    for (const CqAxisChartType first : {CqAxisChartType::Line, CqAxisChartType::Bar})
        for (const std::string marks : {"rbb", "bbr", "bb.", "rgb", "bbb"}) {
            ColoredLines provider(marks, CqAxisChartType::Line, marks.size());
            provider.m_table.values.front().type = first;
            CqLineBarChart chart;
            load(chart, provider);
            // Starts at 1, since the first value may be a bar.
            for (std::size_t line = 1; line < marks.size(); ++line) {
                CqColor color, expected;
                EXPECT_TRUE(chart.obtainLegendSymbolColor(line, color));
                // With "bbb" the lines would be alike, so the chart keeps its own colours. In
                // "bb." the last value has none from the host, and the chart's must differ from
                // the black left in expected.
                const bool isHosts =
                    provider.obtainValueDataColor(nullptr, {line}, expected) && marks != "bbb";
                EXPECT_EQ(color == expected, isHosts) << marks << line;
            }
        }
}
