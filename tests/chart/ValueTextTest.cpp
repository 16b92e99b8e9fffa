#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"

#include <gtest/gtest.h>

#include <cmath>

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
    EXPECT_TRUE(std::isnan(*cqLeadingNumber("nan")));
}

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
