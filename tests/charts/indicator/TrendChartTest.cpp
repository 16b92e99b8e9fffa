/*
 * Feeds a trend chart with short series and checks what it makes of the last two points: the
 * value, the one before, their difference and an arrow. The layOut() helper hands over the data,
 * sets the rect and lays the chart out; texts() and arrowOf() then read the result. Since these
 * three texts and the arrow share one area, further tests check their places, what is dropped when
 * room runs out, and which settings survive JSON and a reset.
 */
#include "charts/indicator/CqTrendChart.h"

#include "IndicatorTestTools.h"
#include "charts/indicator/CqTrendChartDataProvider.h"
#include "foundation/CqGeometry.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{

// Gives the same points for each dimension, with one value per point. The second part of the path
// is the index of the point; an index past the end throws instead of reading beyond the data.
class Series : public CqTrendChartDataProvider
{
public:
    explicit Series(std::vector<double> points, std::size_t dimensions = 1)
        : m_points(std::move(points)), m_dimensions(dimensions)
    {
    }
    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return m_dimensions; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_points.size(); }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override { return m_points.at(path.at(1)); }

private:
    std::vector<double> m_points;
    std::size_t m_dimensions;
};

void layOut(CqTrendChart& chart, std::vector<double> points, std::size_t dimensions = 1,
            CqSize size = {400, 200})
{
    // Lives until this function returns. What the chart shows or paints later has to come from
    // what it took in during the reload and the layout.
    Series series(std::move(points), dimensions);
    // Without padding the whole rect is free for the content, which the pixel numbers of the tests
    // rely on.
    chart.setPadding({});
    chart.setRect({0, 0, size.width, size.height});
    reload(chart, &series);
    chart.layout();
}

// Joins the main value, the previous one and the change in this fixed order. A label that is not
// visible reads "(hidden)", which differs from "--" for a number that cannot be given.
std::string texts(CqTrendChart& chart)
{
    std::string all;
    for (const char* key : {"m_mainLabel", "m_previousLabel", "m_diffLabel"})
        all += shownText(labelOf(chart, key)) + "|";
    return all;
}

CqRect arrowOf(CqTrendChart& chart)
{
    CqRect arrow;
    chart.obtainValue("m_indicatorRect", arrow);
    return arrow;
}

} // namespace

// Earlier points do not matter: 7, 100, 120 compares 120 with 100. The percentage refers to the
// size of the previous value without its sign, so going from -100 to -50 is +50.0% and a rise.
// From 0 there is no percentage, but still a difference of +5.
TEST(TrendChart, comparesTheLastTwoPoints)
{
    // The third colour serves both for no change and for a change that cannot be given as a
    // percentage.
    constexpr CqColor rise{91, 183, 220, 1.0}, fall{247, 162, 51, 1.0}, none{142, 142, 147, 1.0};
    const double noNumber = std::numeric_limits<double>::quiet_NaN();
    const struct
    {
        // Sums may differ in their last binary digits: 0.1 + 0.2 is slightly more than 0.3. Such a
        // rest counts as equal or as zero, measured against the size of the numbers: 0.00001 on
        // 4e9 is no change, 0.01 is a fall, and 2e-13 before 5 is treated as 0.
        std::vector<double> points;
        std::size_t dimensions;
        const char* percentage;
        const char* difference;
        CqColor color;
    } cases[] = {
        {{7, 100, 120}, 1, "120|was 100|+20.0%|", "120|was 100|+20|", rise},
        {{100, 80}, 1, "80|was 100|-20.0%|", "80|was 100|-20|", fall},
        {{100, 100}, 1, "100|was 100|+0.0%|", "100|was 100|+0|", none},
        {{0, 5}, 1, "5|was 0|--|", "5|was 0|+5|", none},
        // Sums of the same amounts, and of what has settled them.
        {{0.1 + 0.2, 0.3}, 1, "0.30|was 0.30|+0.0%|", "0.30|was 0.30|+0|", none},
        {{4e9 + 1e-5, 4e9},
         1,
         "4,000,000,000|was 4,000,000,000.00|+0.0%|",
         "4,000,000,000|was 4,000,000,000.00|+0|",
         none},
        {{4e9 + 0.01, 4e9},
         1,
         "4,000,000,000|was 4,000,000,000.01|-0.0%|",
         "4,000,000,000|was 4,000,000,000.01|-0.01|",
         fall},
        {{2e-13, 5}, 1, "5|was 0|--|", "5|was 0|+5|", none},
        {{-100, -50}, 1, "-50|was -100|+50.0%|", "-50|was -100|+50|", rise},
        {{7}, 1, "7|--|--|", "7|--|--|", none},
        {{7, noNumber}, 1, "--|was 7|--|", "--|was 7|--|", none},
        {{}, 1, "--|--|--|", "--|--|--|", none},
        {{1, 2}, 2, "(hidden)|(hidden)|(hidden)|", "(hidden)|(hidden)|(hidden)|", {}},
    };
    for (const auto& c : cases) {
        CqTrendChart chart;
        chart.setPreviousCaption("was ");
        layOut(chart, c.points, c.dimensions);
        EXPECT_EQ(texts(chart), c.percentage);
        // With two dimensions the labels are hidden, so there is no colour to compare.
        if (c.dimensions == 1) {
            EXPECT_EQ(labelOf(chart, "m_diffLabel").getTextProperty().color, c.color) << c.percentage;
        }
        // The same chart is used again, so this also checks that the display can be switched after
        // a layout. The colours above belong to the percentage.
        chart.setDiffDisplay(CqTrendChartDiffDisplay::Value);
        layOut(chart, c.points, c.dimensions);
        EXPECT_EQ(texts(chart), c.difference);
    }
    CqTrendChart chart;
    chart.getDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    layOut(chart, {100, 80}, 1);
    EXPECT_EQ(texts(chart), "80|100|-20,0%|");
}

// The arrow must use the same idea of equality as the text, or it would point down beside "+0.0%".
// It is therefore tested on the painted picture.
TEST(TrendChart, pointsNowhereBetweenEqualSums)
{
    const auto hasArrowDown = [](double before, double now) {
        CqTrendChart chart;
        layOut(chart, {before, now});
        PixelCanvas image(400, 200);
        chart.paint(image.config(), chart.getRect());
        const CqRect arrow = arrowOf(chart);
        // Looks just below the middle of the arrow's top edge, which the arrow down fills and the
        // mark for no change leaves unpainted.
        return image.at(arrow.x + arrow.width / 2, arrow.y + 2) != ".";
    };
    EXPECT_TRUE(hasArrowDown(0.4, 0.3));
    EXPECT_FALSE(hasArrowDown(0.1 + 0.2, 0.3));
}

TEST(TrendChart, placesTheChangeBesideTheValues)
{
    // The three bits of the counter switch the three parts, so all 8 combinations occur: 6 is
    // difference and arrow without the previous value, 7 is everything.
    for (int shown = 0; shown < 8; ++shown) {
        const bool previous = shown & 1, difference = shown & 2, arrow = shown & 4;
        CqTrendChart chart;
        chart.setShowPreviousValue(previous);
        chart.setShowDifference(difference);
        chart.setShowIndicator(arrow);
        layOut(chart, {1000, 1200});
        const CqRect main = labelOf(chart, "m_mainLabel").getRect();
        const CqRect below = labelOf(chart, "m_previousLabel").getRect();
        const CqRect change = labelOf(chart, "m_diffLabel").getRect();
        const CqRect mark = arrowOf(chart);
        const auto middle = [](CqRect rect) { return rect.y + rect.height / 2; };
        if (previous) {
            EXPECT_EQ(below.y, main.y + main.height + 9) << shown;
        }
        if (difference) {
            EXPECT_GE(change.x, main.x + main.width + 18) << shown;
        }
        if (arrow) {
            EXPECT_GE(mark.x, main.x + main.width + 18) << shown;
            // Three quarters of the height of the main value, rounded up: a height of 41 gives
            // (123 + 3) / 4 = 31.
            EXPECT_EQ(mark.width, (main.height * 3 + 3) / 4) << shown;
            EXPECT_NEAR(mark.height, mark.width * 21 / 36.0, 1) << shown;
        }
        // The arrow is level with the main value unless it has to share that room with the change
        // alone, as for 6.
        if (arrow && (shown == 7 || !difference)) {
            EXPECT_NEAR(middle(mark), middle(main), 1) << shown;
        }
        // Has to come before the next branch, whose condition holds for 7 as well. With everything
        // shown, the change stands in the line of the previous value; without that line it moves
        // directly below the arrow.
        if (shown == 7) {
            EXPECT_EQ(change.y, below.y);
        } else if (arrow && difference) {
            EXPECT_EQ(change.y, mark.y + mark.height + 9) << shown;
        } else if (difference) {
            EXPECT_NEAR(middle(change), middle(main), 1) << shown;
        }
    }
}

// Room is saved in steps. The caption is shortened or dropped before its number, a number is
// hidden rather than cut, and the main value goes last. In the fourth case the change would be
// about 48,650,000,000%, which finds no room, while the previous value stays.
TEST(TrendChart, leavesOutWhatHasNoRoom)
{
    const struct
    {
        CqSize size;
        std::vector<double> points;
        const char* texts;
    } cases[] = {
        {{300, 200}, {41200, 48650}, "48,650|In the month befor... 41,200|+18.1%|"},
        {{150, 100}, {41200, 48650}, "48,650|41,200|+18.1%|"},
        {{150, 100}, {123456789012, 48650}, "48,650|(hidden)|-100.0%|"},
        {{150, 100}, {0.0001, 48650}, "48,650|In the... 0.00|(hidden)|"},
        {{150, 35}, {41200, 48650}, "48,650|(hidden)|(hidden)|"},
        {{110, 70}, {41200, 48650}, "48,650|41,200|+18.1%|"},
        {{100, 70}, {41200, 48650}, "48,650|41,200|(hidden)|"}, // else its letters would be tiny
        {{45, 100}, {41200, 48650}, "48,650|(hidden)|(hidden)|"},
        {{150, 12}, {41200, 48650}, "48,650|(hidden)|(hidden)|"},
        {{25, 100}, {41200, 48650}, "(hidden)|(hidden)|(hidden)|"},
        {{150, 8}, {41200, 48650}, "(hidden)|(hidden)|(hidden)|"},
    };
    for (const auto& c : cases) {
        CqTrendChart chart;
        chart.setPreviousCaption("In the month before the last one: ");
        layOut(chart, c.points, 1, c.size);
        EXPECT_EQ(texts(chart), c.texts);
        const auto fontSizeOf = [&](const char* key) {
            return labelOf(chart, key).getTextProperty().font.fontSize;
        };
        const CqRect bounds(0, 0, c.size.width, c.size.height);
        // Holds for the arrow even in the sizes where the texts are hidden: it may not stick out
        // of the chart.
        EXPECT_TRUE(cqContainsRect(bounds, arrowOf(chart))) << c.texts;
        for (const char* key : {"m_mainLabel", "m_previousLabel", "m_diffLabel"}) {
            CqLabel& label = labelOf(chart, key);
            EXPECT_TRUE(!label.getVisible() || cqContainsRect(bounds, label.getRect())) << c.texts << key;
            // However small the chart gets, no other visible text may be larger than the main
            // value.
            EXPECT_TRUE(!label.getVisible() || fontSizeOf(key) <= fontSizeOf("m_mainLabel"))
                << c.texts << key;
        }
    }
}

// Loading brings caption, display and suffix into a chart that is already laid out. Its points are
// given again afterwards, as 5 and 7.
TEST(TrendChart, comesBackFromAText)
{
    CqTrendChart saved, live;
    saved.setPreviousCaption("was ");
    saved.setDiffDisplay(CqTrendChartDiffDisplay::Value);
    saved.getDataFormat()->setSuffix(" pcs");
    layOut(saved, {1, 2});
    layOut(live, {1, 2});
    // Taken before loading, to show that the chart keeps its label object instead of replacing it;
    // pointers to it stay valid.
    const CqLabel* const label = &labelOf(live, "m_diffLabel");
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    layOut(live, {5, 7});
    EXPECT_EQ(texts(live), "7 pcs|was 5 pcs|+2 pcs|");
    EXPECT_EQ(&labelOf(live, "m_diffLabel"), label);

    CqTrendChart looks;
    // Of the three settings of the other chart, the display alone comes along: the change reads +2
    // and not +40.0%, but there is no "was " and no " pcs".
    looks.customResetProperties(CqChartResetType::Looks, &saved);
    layOut(looks, {5, 7});
    EXPECT_EQ(texts(looks), "7|5|+2|");
}
