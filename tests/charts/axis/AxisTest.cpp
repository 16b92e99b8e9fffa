/*
 * Checks where an axis places values, when it scrolls, what it reports to its delegate and how it
 * reads extra lengths from JSON. Apart from the JSON test, the cases start from an axis 200 pixels
 * long with a maximum of 10, so one unit is 20 pixels until a spacing or an extra length changes
 * that. The test of reports calls layout() after its changes and then compares what the listener
 * has collected.
 */
#include "charts/axis/CqAxis.h"

#include "charts/axis/CqAxisDelegate.h"
#include "foundation/showValues.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{

/// An axis from 0 to 10 that takes up 200 pixels.
struct Axis : CqAxis
{
    // A horizontal direction gets the wide rect and a vertical one the tall rect, so 200 pixels
    // lie along the axis either way.
    explicit Axis(int x = 1, int y = 0)
    {
        setRect(x != 0 ? CqRect(0, 0, 200, 20) : CqRect(0, 0, 20, 200));
        setVectorNotation(x, y);
        setMaxValue(10.0);
    }
};

/// Counts what an axis tells.
struct Listener : CqAxisDelegate
{
    void axisAxisLengthChanged(CqAxis*, double length) override { lengths.push_back(length); }
    void axisVisibleValuesChanged(CqAxis*) override { ++scrolls; }

    std::vector<double> lengths;
    int scrolls = 0;
};

} // namespace

TEST(CqAxis, placesValuesAlongItsDirection)
{
    const struct
    {
        const char* what;
        int x, y;
        double value;
        CqPoint point;
        std::function<void(CqAxis&)> change;
    } cases[] = {
        {"to the right", 1, 0, 5.0, {100, 0}, {}},
        {"upward, the start", 0, 1, 0.0, {0, 200}, {}},
        {"upward, the end", 0, 1, 10.0, {0, 0}, {}},
        {"downward", 0, -1, 1.0, {0, 20}, {}},
        {"to the left", -1, 0, 1.0, {180, 0}, {}},
        {"outside of the range", 1, 0, 12.0, {240, 0}, {}},
        {"longer than the axis", 1, 0, 5.0, {200, 0}, [](CqAxis& a) { a.setValueSpacing(40.0); }},
        {"scrolled",
         1,
         0,
         5.0,
         {100, 0},
         [](CqAxis& a) {
             // Ten units of 40 make a scale of 400 pixels, where 5 lies at 200; the offset of 100
             // brings it back to 100.
             a.setValueSpacing(40.0);
             a.setOffset(100);
         }},
        {"half a slot back",
         1,
         0,
         1.0,
         {13, 0},
         [](CqAxis& a) {
             // One slot is 25 pixels, so the value 1 moves from 25 back to 12.5, expected as 13.
             a.setValueSpacing(25.0);
             a.setShiftHalfValueSpacing(true);
         }},
        {"half a slot back, upward",
         0,
         1,
         10.0,
         {0, 12},
         [](CqAxis& a) {
             // The scale is 250 long and 10 lies at 250 - 12.5 = 237.5 from its start. Counted
             // from the upper end that leaves 12.5, expected as 12 here, not 13 as in the
             // horizontal case.
             a.setValueSpacing(25.0);
             a.setShiftHalfValueSpacing(true);
         }},
        {"room at the end", 0, 1, 10.0, {0, 30}, [](CqAxis& a) { a.setExtraLength("LABEL", 30.0); }},
        {"room at the start",
         0,
         1,
         10.0,
         {0, 0},
         [](CqAxis& a) {
             // With the 30 pixels at the end, 10 stops at y = 30. Moved to the start, they leave
             // 10 at the upper edge, y = 0.
             a.setExtraLength("LABEL", 30.0);
             a.setApplyExtralengthToTheEnd(false);
         }},
        {"no range", 1, 0, 3.0, {0, 0}, [](CqAxis& a) { a.setMaxValue(0.0); }},
        {"padding",
         1,
         0,
         0.0,
         {10, 5},
         [](CqAxis& a) {
             a.setPadding({5, 5, 10, 10});
         }},
    };
    for (const auto& c : cases) {
        Axis axis(c.x, c.y);
        // Measures once before the change, so that a length remembered from here would give a
        // wrong point below.
        axis.obtainAxisLength(); // what changes afterwards has to count, too
        if (c.change)
            c.change(axis);
        EXPECT_EQ(axis.obtainValuePositionInAxis(c.value), c.point) << c.what;
    }
}

TEST(CqAxis, scrollsWhenItsScaleIsLongerThanItself)
{
    Axis axis;
    EXPECT_FALSE(axis.isScrollable());
    // The 200 pixels alone would give 20 per unit. The minimum of 30 wins, and 10 * 30 = 300 is
    // longer than the axis.
    axis.setMinValueSpacing(30.0);
    EXPECT_EQ(axis.obtainAxisLength(), 300.0);
    EXPECT_TRUE(axis.isScrollable());

    axis.setValueSpacing(40.0);
    axis.setOffset(100);
    // The window covers pixels 100 to 300 of the scale: 100 / 40 = 2.5 and 300 / 40 = 7.5.
    EXPECT_EQ(axis.obtainCurrentFirstLastValues(), std::pair(2.5, 7.5));

    // Room for labels makes the scale longer, or where that isn't given, the spacing less.
    axis.setValueSpacing(20.0);
    axis.setExtraLength("LABEL", 15.0);
    EXPECT_EQ(axis.obtainAxisLength(), 215.0);
    axis.setValueSpacing(0.0);
    axis.setMinValueSpacing(0.0);
    // Without a given spacing the labels' 15 pixels come out of the axis: (200 - 15) / 10 = 18.5,
    // and the length stays 200.
    EXPECT_EQ(axis.obtainCurrentValueSpacing(), 18.5);
    EXPECT_EQ(axis.obtainAxisLength(), 200.0);
}

TEST(CqAxis, tellsItsChartOnceOfWhatHasChanged)
{
    Axis axis;
    Listener listener;
    axis.setDelegate(&listener);
    axis.layout();
    axis.layout();
    EXPECT_EQ(listener.lengths, std::vector{200.0});
    EXPECT_EQ(listener.scrolls, 1);

    axis.setOffset(5);
    axis.layout();
    // The same offset again must not count as a scroll, so the total stays at 2: one from the
    // first layout, one from the new offset.
    axis.setOffset(5);
    axis.layout();
    EXPECT_EQ(listener.scrolls, 2);

    axis.setMaxValue(10.0); // no other value
    axis.layout();
    EXPECT_EQ(listener.lengths.size(), 1);
    // Even a difference of a billionth is another maximum and is reported, so values are not
    // compared with a tolerance.
    axis.setMaxValue(10.0 + 1e-9);
    axis.layout();
    EXPECT_EQ(listener.lengths.size(), 2);
    // The listener is declared after the axis and is destroyed before it, so the axis must not
    // keep pointing at it.
    axis.setDelegate(nullptr);
}

// Keys and values are paired by position: 1 and 2 add up to 3. Two keys with a single value don't
// fit together, and the 7 set before stays. JSON without any extra lengths leaves 0, not the old
// 7.
TEST(CqAxis, readsExtraLengthsOnlyInPairs)
{
    const struct
    {
        const char* text;
        double length;
    } cases[] = {
        {R"({"m_extraLengths_key":["A","B"],"m_extraLengths_value":[{"_VALUE_":1.0},{"_VALUE_":2.0}]})", 3.0},
        {R"({"m_extraLengths_key":["A","B"],"m_extraLengths_value":[{"_VALUE_":1.0}]})", 7.0},
        {R"({"m_offset":5})", 0.0},
    };
    for (const auto& c : cases) {
        CqAxis axis;
        axis.setExtraLength("OLD", 7.0);
        axis.loadJsonString(c.text, nullptr);
        EXPECT_EQ(axis.obtainTotalExtraLength(), c.length) << c.text;
    }
}
