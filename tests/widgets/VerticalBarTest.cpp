/*
 * Checks where a vertical bar draws its value and which presses it takes, by laying out a bar and
 * reading its value rectangle or its mouse filter.
 */
#include "foundation/showValues.h"
#include "widgets/CqRectangle.h"
#include "widgets/CqVerticalBar.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(VerticalBar, standsOnTheZeroLineOfItsScale)
{
    // The height of 120 is shared out over the scale: 25 of 100 gives 30 pixels, so the top is at
    // 90. With -20 the scale runs from -20 to 100, zero lies at 100 and the bar hangs 20 below it.
    // An empty scale or a value that is no number gives height 0.
    const struct
    {
        double min;
        double max;
        double value;
        const char* rect;
    } bars[] = {
        {0, 100, 25, "0 90 20 30"},   {0, 100, 150, "0 0 20 120"}, // raises the top of the scale
        {0, 100, -20, "0 100 20 20"},                              // and lowers its bottom
        {0, 100, 0, "0 120 20 0"},    {-100, 0, -25, "0 0 20 30"}, {-50, 50, 50, "0 0 20 60"},
        {-50, 50, -25, "0 60 20 30"}, {20, 60, 40, "0 60 20 60"}, // without 0: from the nearer end
        {-60, -20, -40, "0 0 20 60"}, {7, 7, 7, "0 120 20 0"},     {0, 100, std::nan(""), "0 120 20 0"},
    };
    for (const auto& row : bars) {
        CqVerticalBar bar;
        bar.setRect({0, 0, 20, 120});
        bar.setMinValue(row.min);
        bar.setMaxValue(row.max);
        bar.setValue(row.value);
        bar.layout();
        EXPECT_EQ(show(bar.getValueRectangle()->getRect()), row.rect)
            << row.value << " in " << row.min << " to " << row.max;
    }
}

TEST(VerticalBar, takesThePressesOnALowBarWithSomeRoomAbove)
{
    CqVerticalBar bar;
    bar.setRect({0, 0, 20, 100});
    bar.setValue(4.0);
    bar.layout();
    const auto isHit = [&](int y) {
        CqEvent event;
        event.setMousePoint({10, y});
        return bar.shouldTriggerMouseDown(event);
    };
    // Rows 85 to 99 answer.
    EXPECT_FALSE(isHit(84));
    EXPECT_TRUE(isHit(85));
    EXPECT_TRUE(isHit(99));
    EXPECT_FALSE(isHit(100));
}
