/*
 * Checks how cqTypedNumber reads a number that a person types or pastes, given the format that
 * writes the labels. The separators, prefix, suffix and divider of the format decide what the text
 * means, and the range of the data settles whether a dot groups digits. Results are compared
 * exactly, and an empty optional stands for a text that isn't a number.
 */
#include "chart/CqTypedNumber.h"

#include "chart/CqChartDataFormat.h"

#include <gtest/gtest.h>

// Separators are those of the labels, and groups must have three digits. With commas as groups
// "12,7" gives nothing rather than 12. No-break spaces group whatever the format says, and then a
// comma can be the decimal sign.
TEST(TypedNumber, isReadAsTheLabelsAreWrittenWhereAPlainOneWouldBeCut)
{
    using Group = CqChartDataFormatThousandsSeparator;
    using Decimal = CqChartDataFormatDecimalSeparator;
    const struct
    {
        const char* text;
        Group group;
        Decimal decimal;
        std::optional<double> number;
    } cases[] = {
        {" 12.7kg", Group::Comma, Decimal::Dot, 12.7},
        {"12.7", Group::Dot, Decimal::Comma, 12.7},
        {"12,7", Group::None, Decimal::Comma, 12.7},
        {"12,7 kg", Group::Comma, Decimal::Comma, 12.7},
        {"1,234.5", Group::Comma, Decimal::Dot, 1234.5},
        {"-1.234.567,5", Group::Dot, Decimal::Comma, -1234567.5},
        {"1 234,5e2", Group::Space, Decimal::Comma, 123450.0},
        {"12,7", Group::Comma, Decimal::Dot, {}},
        {"1234,567.8", Group::Comma, Decimal::Dot, {}},
        {"12,34,5", Group::None, Decimal::Comma, {}},
        {"1 2", Group::Comma, Decimal::Dot, {}},
        // As spreadsheets copy them.
        {"12\u00A0096,50", Group::Space, Decimal::Comma, 12096.5},
        {"12\u00A0096,50", Group::Comma, Decimal::Dot, 12096.5},
        {"-1\u202F234\u202F567.5\u00A0kg", Group::Dot, Decimal::Comma, -1234567.5},
        {"\u00A012\u00A0096", Group::None, Decimal::Dot, 12096.0},
        {"12,5\u00A0%", Group::Dot, Decimal::Comma, 12.5},
        {"12,5\u00A0%", Group::Comma, Decimal::Dot, {}},
        {"12\u00A034", Group::Space, Decimal::Dot, {}},
        {"kg", Group::Comma, Decimal::Dot, {}},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        format.setThousandsSeparator(c.group);
        format.setDecimalSeparator(c.decimal);
        EXPECT_EQ(cqTypedNumber(c.text, format), c.number) << c.text;
    }
}

// "1.500" means 1500 as long as that lies in the range. Up to 1999, "2.000" is 2, because 2000 is
// outside; up to 1 both are outside, and it is 2000 again. "0.125", "1500.125" and "1.25" can't be
// groups at all.
TEST(TypedNumber, meansGroupsWhereTheLabelsHaveThem)
{
    const struct
    {
        const char* text;
        double max;
        double number;
    } cases[] = {
        {"1.500", 5000, 1500},      {"-1.500 kg", 5000, -1500},
        {"2.000", 1999, 2},         {"2.000", 1, 2000},
        {"1.500.000", 5000, 1.5e6}, {"0.125", 3, 0.125},
        {"0.125", 5000, 0.125},     {"1500.125", 5000, 1500.125},
        {"1.25", 5000, 1.25},       {"inf", 5000, std::numeric_limits<double>::infinity()},
    };
    CqChartDataFormat format;
    format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
    // The answers are the same for both decimal signs, even where the dot is also the group sign.
    for (const CqChartDataFormatDecimalSeparator decimal :
         {CqChartDataFormatDecimalSeparator::Comma, CqChartDataFormatDecimalSeparator::Dot}) {
        format.setDecimalSeparator(decimal);
        for (const auto& c : cases)
            EXPECT_EQ(cqTypedNumber(c.text, format, -5000, c.max), c.number) << c.text << " up to " << c.max;
    }
}

// With the unit behind it a number is multiplied by the divider: "50,000万円" is 50,000 × 10,000 =
// 5e8. If the unit is missing or another one, the number counts as typed. A divider of 0 changes
// nothing.
TEST(TypedNumber, isInTheUnitThatTheLabelsWriteBehindIt)
{
    using Negative = CqChartDataFormatNegative;
    const struct
    {
        const char* text;
        const char* prefix;
        double divider;
        const char* suffix;
        std::optional<double> number;
        // Brackets mean a minus just where the labels write it so; otherwise "(5K)" is no number.
        Negative negative = Negative::Dash;
    } cases[] = {
        {"50,000万円", "", 1e4, "万円", 5e8},
        {"10 Mio. € ", "", 1e6, " Mio. €", 1e7},
        {"-1.5Mio.\u00A0€", "", 1e6, " Mio. €", -1.5e6},
        {"7 %", "", 0.01, " %", 0.07}, // and no 0.07000000000000001
        {"$1,234K", "$", 1e3, "K", 1234000.0},
        {"-T€ 5", "T€ ", 1e3, "", -5000.0},
        {"(5K)", "", 1e3, "K", -5000.0, Negative::RoundBrackets},
        {"(5K)", "", 1e3, "K", {}},
        {"12 kg", "", 0.0, " kg", 12.0},
        // Plain numbers and other units are as they were.
        {"50000", "", 1e4, "万円", 50000.0},
        {"$50", "$", 1e3, "K", 50.0},
        {"10 €", "", 1e6, " Mio. €", 10.0},
        {"K", "", 1e3, "K", {}},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        format.setPrefix(c.prefix);
        format.setDivider(c.divider);
        format.setSuffix(c.suffix);
        format.setNegative(c.negative);
        EXPECT_EQ(cqTypedNumber(c.text, format), c.number) << c.text;
    }

    // "1.500 T€" are groups, as long as that lies within the data.
    CqChartDataFormat format;
    format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
    format.setDivider(1e3);
    format.setSuffix(" T€");
    // As groups it is 1500 × 1000 = 1.5e6, within 2e6. With the limit of 2e3 below, it is 1.5 ×
    // 1000 = 1500.
    EXPECT_EQ(cqTypedNumber("1.500 T€", format, 0.0, 2e6), 1.5e6);
    EXPECT_EQ(cqTypedNumber("1.500 T€", format, 0.0, 2e3), 1500.0);
}
