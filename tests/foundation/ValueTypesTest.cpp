#include "foundation/CqDrawTextResult.h"
#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqLine.h"
#include "foundation/CqLocalizationInfo.h"
#include "foundation/CqMessageInputParam.h"
#include "foundation/CqPrintConfig.h"
#include "foundation/CqRect.h"
#include "foundation/CqRestored.h"
#include "foundation/showValues.h"

#include <gtest/gtest.h>

#include <climits>
#include <cstddef>
#include <functional>

// Hosts read and fill these in place.
static_assert(offsetof(CqMessageInputParam, count) == 32 && offsetof(CqMessageInputParam, labels) == 40
              && offsetof(CqMessageInputParam, values) == 72 && offsetof(CqMessageInputParam, option) == 104);
static_assert(offsetof(CqPrintConfig_WIN, hdc) == 8 && offsetof(CqPrintConfig_WIN, printableWidth) == 16
              && offsetof(CqPrintConfig_WIN, horizontalMargins) == 24
              && offsetof(CqPrintConfig_WIN, page) == 56 && sizeof(CqPrintConfig_WIN) == 64);
static_assert(offsetof(CqLocalizationInfo, localizedText) == 8 && sizeof(CqLocalizationInfo) == 1032);

TEST(CqValueTypes, fractionsAreEqualWithinTheTolerance)
{
    const CqDoubleRect r(0, 0, 10, 10);
    const struct
    {
        double difference;
        bool isEqual;
    } cases[] = {{5e-9, true}, {-5e-9, true}, {1e-8, false}, {-2e-8, false}};
    for (const auto& [d, isEqual] : cases) {
        EXPECT_EQ(r == CqDoubleRect(d, 0, 10, 10), isEqual) << d;
        EXPECT_EQ(CqDoublePoint() == CqDoublePoint(0, d), isEqual) << d;
        EXPECT_EQ(CqDoubleSize() == CqDoubleSize(d, 0), isEqual) << d;
        EXPECT_EQ(CqColor(1, 2, 3, 0.0) == CqColor(1, 2, 3, d), isEqual) << d;
    }
}

TEST(CqValueTypes, orderGoesByOneFieldAfterTheOther)
{
    EXPECT_LT(CqPoint(-1, 9), CqPoint(0, 0));
    EXPECT_LT(CqSize(1, 2), CqSize(1, 3));
    EXPECT_LT(CqRect(1, 1, 1, 9), CqRect(1, 1, 2, 0));
    EXPECT_LT(CqLine({1, 1}, {1, 9}), CqLine({1, 1}, {2, 0}));
    EXPECT_LT(CqColor(1, 2, 3, 1.0), CqColor(1, 2, 4, 0.0));
    EXPECT_FALSE(CqColor(1, 2, 3, 0.2) < CqColor(1, 2, 3, 0.9));
}

TEST(CqValueTypes, integersWrap)
{
    EXPECT_EQ(show(CqPoint(INT_MAX, 1) + CqPoint(1, 2)), "-2147483648 3");
    EXPECT_EQ(show(CqControlPoint(INT_MIN, 1) - CqControlPoint(1, 2)), "2147483647 -1");
    const CqLine line = CqLine({1, 2}, {3, 4}) - CqLine({4, 3}, {2, 1});
    EXPECT_EQ(show(line.start) + ", " + show(line.end), "-3 -1, 1 3");
}

TEST(CqRect, movedEndsKeepTheExtentPositive)
{
    const struct
    {
        CqPoint corner;
        const char* expected;
    } cases[] = {{{20, 30}, "10 10 10 20"}, {{10, 4}, "10 4 0 6"}, {{4, 10}, "4 10 6 0"}};
    for (const auto& c : cases) {
        CqRect r(10, 10, 5, 5);
        r.setBottomRight(c.corner);
        EXPECT_EQ(show(r), c.expected);
    }
}

TEST(CqTextProperty, takesTheDefaultFontOfItsTime)
{
    const CqTextProperty before;
    const CqRestored name(cqDefaultFontName, "Other");
    const CqRestored size(cqDefaultFontSize, 20);
    const CqTextProperty after;
    const CqHintRowInfo row;

    EXPECT_EQ(before.font, CqFont("Arial", 12));
    EXPECT_EQ(after.font, CqFont("Other", 20));
    EXPECT_EQ(row.categoryProperty.font, CqFont("Other", 20));
    EXPECT_EQ(row.valueProperty.font, CqFont("Arial", 20, true, false, 0.0));
}

TEST(CqTextProperty, orderDecidesByTheFirstDifference)
{
    // From the strongest field to the weakest: each outweighs all that follow.
    const std::function<void(CqTextProperty&)> raises[] = {
        [](CqTextProperty& t) { t.font.fontName = "Aria\xC3\xA9"; },
        [](CqTextProperty& t) { t.font.fontSize = 13; },
        [](CqTextProperty& t) { t.font.isBold = true; },
        [](CqTextProperty& t) { t.font.isItalic = true; },
        [](CqTextProperty& t) { t.font.degree = 0.5; },
        [](CqTextProperty& t) { t.textAlign = CqTextAlign::Right; },
        [](CqTextProperty& t) { t.lineMargin = 1; },
        [](CqTextProperty& t) { t.textOption = CqTextOption::MultiLineWordWrap; },
        [](CqTextProperty& t) { t.color.R = 1; },
        [](CqTextProperty& t) { t.color.G = 1; },
        [](CqTextProperty& t) { t.color.B = 1; },
    };
    CqTextProperty weaker;
    for (std::size_t i = std::size(raises); i-- > 0;) {
        CqTextProperty stronger;
        raises[i](stronger);
        EXPECT_TRUE(weaker < stronger) << i;
        EXPECT_FALSE(stronger < weaker) << i;
        raises[i](weaker);
    }

    CqTextProperty faint;
    faint.color.A = 0.5;
    EXPECT_FALSE(faint < CqTextProperty() || CqTextProperty() < faint);
    EXPECT_NE(faint, CqTextProperty());
}

TEST(CqHintInfo, buildsRowsInItsOwnStyle)
{
    const CqColor red(255, 0, 0);
    const CqColor blue(0, 0, 255);
    for (const bool isChartStyle : {false, true}) {
        CqHintInfo hint(isChartStyle);
        hint.addRow(CqHintRowInfo("as", "is"));
        hint.addRow("category", "value");
        hint.addRow(red, CqSymbolStyle::Circle, "category", "value");
        hint.addRow(red, blue, CqSymbolStyle::Circle, "category", "value");
        const CqHintRowInfo& last = hint.addRow(7);
        EXPECT_EQ(&last, &hint.rowInfos.back());

        ASSERT_EQ(hint.rowInfos.size(), 5u);
        EXPECT_EQ(hint.rowInfos[0], CqHintRowInfo("as", "is"));
        EXPECT_FALSE(hint.rowInfos[1].showSymbol);
        EXPECT_TRUE(hint.rowInfos[2].showSymbol);
        EXPECT_FALSE(hint.rowInfos[2].showSymbolBorder);
        EXPECT_TRUE(hint.rowInfos[3].showSymbolBorder);
        EXPECT_EQ(hint.rowInfos[3].symbolColor, red);
        EXPECT_EQ(hint.rowInfos[3].symbolBorderColor, blue);
        EXPECT_EQ(hint.rowInfos[3].symbolStyle, CqSymbolStyle::Circle);
        EXPECT_EQ(hint.rowInfos[4].customHeight, 7);
        for (std::size_t i = 1; i < hint.rowInfos.size(); ++i) {
            const CqHintRowInfo& row = hint.rowInfos[i];
            EXPECT_EQ(row.category, i < 4 ? "category" : "");
            EXPECT_EQ(row.value, i < 4 ? "value" : "");
            EXPECT_EQ(row.categoryProperty.font,
                      CqFont(isChartStyle ? "Segoe UI" : "Arial", isChartStyle ? 13 : 12));
            EXPECT_EQ(row.categoryProperty.color,
                      isChartStyle ? CqColor(72, 72, 72) : CqColor(225, 225, 225));
            EXPECT_TRUE(row.valueProperty.font.isBold);
            EXPECT_EQ(row.valueProperty.textAlign, isChartStyle ? CqTextAlign::Right : CqTextAlign::Left);
        }
    }
}

TEST(CqHintInfo, chartStyleIsLight)
{
    EXPECT_EQ(CqHintInfo(false), CqHintInfo());

    const CqHintInfo hint(true);
    EXPECT_TRUE(hint.chartStyle);
    EXPECT_EQ(hint.titleProperty.font, CqFont("Segoe UI", 13, true, false, 0.0));
    EXPECT_EQ(hint.titleProperty.textOption, CqTextOption::SingleLine);
    EXPECT_EQ(hint.titleProperty.color, CqColor(72, 72, 72));
    EXPECT_EQ(hint.footerProperty, hint.titleProperty);
    EXPECT_EQ(hint.backgroundColor, CqColor(255, 255, 255, 0.9));
    EXPECT_EQ(hint.borderColor, CqColor(179, 179, 179));
    EXPECT_FALSE(hint.showTail || hint.roundCorner);

    CqHintRowInfo row;
    std::swap(row.categoryProperty.font.isBold, row.valueProperty.font.isBold);
    row.applyChartStyle();
    EXPECT_TRUE(row.valueProperty.font.isBold && !row.categoryProperty.font.isBold);
}

TEST(CqHintRowInfo, equalityIgnoresOnlyWhetherItMayBeSkipped)
{
    const CqHintRowInfo row("category", "value");
    CqHintRowInfo other = row;
    other.isSkippable = true;
    EXPECT_EQ(other, row);
    other.customHeight = 3;
    EXPECT_NE(other, row);
}

TEST(CqDrawTextResult, copiesShareALayoutThatOnlyResetDeletes)
{
    struct Layout : CqLayoutData
    {
        explicit Layout(int& deaths) : deaths(deaths) {}
        ~Layout() override { ++deaths; }
        int& deaths;
    };
    int deaths = 0;
    CqDrawTextResult result;
    result.isMeasured = true;
    result.baseline = 1024;
    result.textSize = {3.5, 4.5};
    result.layoutData = new Layout(deaths);
    {
        const CqDrawTextResult copy = result;
        EXPECT_EQ(copy.layoutData, result.layoutData);
    }
    EXPECT_EQ(deaths, 0);

    result.reset();
    result.reset();
    EXPECT_EQ(deaths, 1);
    EXPECT_FALSE(result.isMeasured || result.baseline || result.layoutData);
    EXPECT_EQ(show(result.textSize), "0 0");
}
