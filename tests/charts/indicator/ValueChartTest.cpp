/*
 * Feeds a value chart one made-up value at a time and checks what its label then shows: text, font
 * size, place and color. A Source answers the chart's questions from one Value, and layOut takes
 * the chart through rectangle, reload and layout before the tests read the label. The last test
 * also carries settings from one chart to others, by JSON and by reset.
 */
#include "charts/indicator/CqValueChart.h"

#include "IndicatorTestTools.h"
#include "charts/indicator/CqValueChartDataProvider.h"
#include "serialization/CqJsonObjectFactory.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{

struct Value
{
    CqChartDataType type = CqChartDataType::Number;
    double number = 0.0;
    std::string text{};
    bool isNull = false;
    // One value and no dimension is the shape the chart shows; one dimension or two values give
    // "(hidden)" below.
    std::size_t dimensions = 0, values = 1;
};

// Gives the same answer for whichever index path is asked, as there is a single value.
class Source : public CqValueChartDataProvider
{
public:
    explicit Source(Value value) : m_value(std::move(value)) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return m_value.dimensions; }
    std::size_t obtainValueCount(CqChartDataUser*) override { return m_value.values; }
    CqChartDataType obtainValueDataType(CqChartDataUser*, CqIndexPath) override { return m_value.type; }
    bool obtainValueDataIsNull(CqChartDataUser*, CqIndexPath) override { return m_value.isNull; }
    double obtainValueData(CqChartDataUser*, CqIndexPath) override { return m_value.number; }
    std::string obtainValueDataString(CqChartDataUser*, CqIndexPath) override { return m_value.text; }

private:
    Value m_value;
};

constexpr CqRect frame{0, 0, 302, 102}; // with a padding of 1

// The source lives only during this call, so other data needs another call of layOut. The label
// belongs to the chart and must not be used after it.
CqLabel& layOut(CqValueChart& chart, const Value& value)
{
    Source source(value);
    chart.setRect(frame);
    reload(chart, &source);
    chart.layout();
    return labelOf(chart, "m_valueLabel");
}

} // namespace

TEST(ValueChart, writesEachKindOfValue)
{
    using enum CqChartDataType;
    // A null value shows its text as it stands: the DateTime row keeps "2024-03-05", while the
    // Date row that is not null becomes "05/03/24". Without a text, null gives "--", even where
    // the number is 0.
    const struct
    {
        Value value;
        const char* text;
    } cases[] = {
        {{.number = 1234.5}, "1,234.50"},
        {{.number = -5}, "-5"},
        {{.number = std::nan("")}, "--"},
        {{.text = "none", .isNull = true}, "none"},
        {{.number = std::nan(""), .text = "none", .isNull = true}, "none"},
        {{.number = std::nan(""), .isNull = true}, "--"},
        {{.number = 0, .isNull = true}, "--"},
        {{.type = Date, .isNull = true}, "--"},
        {{.type = String, .text = "Tea"}, "Tea"},
        {{.type = Date, .text = "2024-03-05"}, "05/03/24"},
        {{.type = DateTime, .text = "2024-03-05", .isNull = true}, "2024-03-05"},
        {{.dimensions = 1}, "(hidden)"},
        {{.values = 2}, "(hidden)"},
    };
    for (const auto& c : cases) {
        CqValueChart chart;
        chart.getDataFormat()->setDatePresetFormat("DD/MM/YY");
        EXPECT_EQ(shownText(layOut(chart, c.value)), c.text);
    }
}

TEST(ValueChart, shrinksTheFontUntilTheValueFits)
{
    const struct
    {
        const char* text;
        // The wanted font size, then the bounds for the size the label ends up with.
        int size, least, most;
    } cases[] = {
        {"Tea", 36, 36, 36},
        {"Tea", 2'000'000'000, 60, 99}, // as high as the frame
        {"A text that is far too long for its size", 36, 10, 35},
        {"A text that is longer than the frame in any size that can be read without a magnifying glass by "
         "anybody",
         36, 9, 9},
        {"A text that is longer than the frame in any size that can be read without a magnifying glass by "
         "anybody",
         8, 8, 8},
    };
    for (const auto& c : cases) {
        CqValueChart chart;
        chart.setFontSize(c.size);
        chart.setMainLabelAlign(CqTextAlign::Right);
        CqLabel& label = layOut(chart, {.type = CqChartDataType::String, .text = c.text});
        const int size = label.getTextProperty().font.fontSize;
        EXPECT_TRUE(size >= c.least && size <= c.most) << size;
        // The padding of 1 leaves 300 of the 302, from 1 to 301.
        EXPECT_EQ(label.getRect().x + label.getRect().width, 301) << "stands at the right";
        EXPECT_LE(label.getRect().width, 300);
        // Shrinking from 36 stops at 9, and only then is the text cut. A wanted 8 is not raised to
        // 9.
        EXPECT_EQ(label.getText().ends_with("..."), size <= 9);
    }
}

TEST(ValueChart, comesBackFromATextAndSetsNegativeNumbersOff)
{
    const Value value{.number = -5};
    CqValueChart saved, live;
    saved.setFontName("Liberation Serif");
    saved.setNegativeFontColor({1, 2, 3});
    saved.getDataFormat()->setPrefix("EUR ");
    layOut(saved, value);
    CqLabel& label = layOut(live, value);

    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    // Loading must keep the label object, as the reference is read again below.
    EXPECT_EQ(&layOut(live, value), &label) << "the same label as before";
    EXPECT_EQ(label.getText(), "-EUR 5");
    EXPECT_EQ(label.getTextProperty().color, CqColor(1, 2, 3));
    // So small an amount is written as zero, so it must not get the color of negative numbers.
    EXPECT_EQ(layOut(live, {.number = -2e-13}).getTextProperty().color, live.getFontColor())
        << "a settled account";

    // All takes the data format along, Looks leaves it and takes the font.
    CqValueChart all, looks;
    all.customResetProperties(CqChartResetType::All, &saved);
    looks.customResetProperties(CqChartResetType::Looks, &saved);
    EXPECT_EQ(all.getDataFormat()->getPrefix(), "EUR ");
    EXPECT_EQ(looks.getDataFormat()->getPrefix(), "");
    EXPECT_EQ(looks.getFontName(), "Liberation Serif");
}
