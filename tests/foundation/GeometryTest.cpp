/*
 * Checks rounding to integers and the rectangle functions in their int, control and double
 * variants. Most tests run a table of inputs through the variants and compare the results as text,
 * where show writes a rectangle as x, y, width and height. The variants agree on ordinary input
 * but differ on flat rectangles, and the double ones ignore tiny differences when they compare
 * positions.
 */
#include "foundation/CqGeometry.h"

#include "foundation/showValues.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

TEST(CqRounding, holdsWhatAnIntCannot)
{
    // Results beyond the range of int stop at its limits, and NAN gives 0. Halves round away from
    // zero, so 2.5 becomes 3 and -2.5 becomes -3. For 2147483646.5 rounding up lands exactly on
    // INT_MAX, while floor and truncation stay one below.
    const struct
    {
        double value;
        int floor, ceil, truncated, rounded;
    } cases[] = {
        {2.5, 2, 3, 2, 3},
        {-2.5, -3, -2, -2, -3},
        {-0.4, -1, 0, 0, 0},
        {1e300, INT_MAX, INT_MAX, INT_MAX, INT_MAX},
        {-INFINITY, INT_MIN, INT_MIN, INT_MIN, INT_MIN},
        {2147483646.5, 2147483646, INT_MAX, 2147483646, INT_MAX},
        {NAN, 0, 0, 0, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(cqFloorToInt(c.value), c.floor) << c.value;
        EXPECT_EQ(cqCeilToInt(c.value), c.ceil) << c.value;
        EXPECT_EQ(cqTruncToInt(c.value), c.truncated) << c.value;
        EXPECT_EQ(cqRoundToInt(c.value), c.rounded) << c.value;
    }
    // The largest one is no double: the nearest lies beyond.
    for (const auto& [value, whole] :
         {std::pair(0x1p63, LLONG_MAX), {-0x1p70, LLONG_MIN}, {1e15 + 0.5, 1'000'000'000'000'001}})
        EXPECT_EQ(cqCeilToInt64(value), whole);
    // A plain cast would typically keep the low 32 bits, which are all zero here, and give 0.
    EXPECT_EQ(cqClampToInt(1LL << 40), INT_MAX);
}

TEST(CqGeometry, edgesAndCentres)
{
    // The negative x and odd width tell ways of halving apart: the middle is -1.5, which truncates
    // to -1, while adding the halved width, -3 + 3 / 2, would give -2.
    const CqRect r(-3, 7, 3, 4);
    EXPECT_EQ(cqMaxX(r), 0);
    EXPECT_EQ(cqMaxY(r), 11);
    EXPECT_EQ(cqMidX(r), -1); // toward zero, not down
    EXPECT_EQ(cqMidY(r), 9);

    // The same rectangle as doubles keeps the half that the int version drops.
    const CqDoubleRect d(r);
    EXPECT_EQ(cqMaxDoubleX(d), 0.0);
    EXPECT_EQ(cqMaxDoubleY(d), 11.0);
    EXPECT_EQ(cqMidDoubleX(d), -1.5);
    EXPECT_EQ(cqMidDoubleY(d), 9.0);
}

TEST(CqGeometry, functionsThatGiveARectangle)
{
    const CqRect r(10, 20, 30, 40);
    const CqControlRect c(10, 20, 30, 40);
    const CqDoubleRect d(0.5, 20, 30, 40);
    // With four amounts, inflating takes them in the order top, bottom, left, right. For 1, 2, 3,
    // 4 the rectangle 10 20 30 40 moves to x 10 - 3 and y 20 - 1, and grows to a width of 30 + 3 +
    // 4 and a height of 40 + 1 + 2.
    const struct
    {
        // Names the row in a failure message, since the table has already evaluated the call and
        // the inputs are gone by then.
        const char* what;
        // Joining skips an empty rectangle, so its position does not stretch the result. An int
        // rectangle without height is empty, but a double one is not: the flat one at 0 0 still
        // pulls the union to 0 0 7 7.
        std::string result;
        // Rectangles that only touch have a common part of zero width that keeps its position, "10
        // 0 0 5", while those apart give all zeros. Bounding cuts the size first and then moves:
        // 90 -5 20 200 within 0 0 100 100 is cut to a height of 100 and shifted to 80 0.
        const char* expected;
    } cases[] = {
        {"make", show(cqMakeRect(RECT{1, 2, 11, 22})), "1 2 10 20"},
        {"make control", show(cqMakeControlRect(RECT{1, 2, 11, 22})), "1 2 10 20"},
        {"offset", show(cqOffsetRect(r, 1, -2)), "11 18 30 40"},
        {"offset control", show(cqOffsetControlRect(c, 1, -2)), "11 18 30 40"},
        {"offset double", show(cqOffsetDoubleRect(d, 1, -2)), "1.5 18 30 40"},
        {"inset", show(cqInsetRect(r, 3, 2)), "13 22 24 36"},
        {"inset control", show(cqInsetControlRect(c, 1, 2)), "11 22 28 36"},
        {"inset double", show(cqInsetDoubleRect(d, 1, 2)), "1.5 22 28 36"},
        {"inflate", show(cqInflateRect(r, 1, 2)), "9 18 32 44"},
        {"inflate edges", show(cqInflateRect(r, 1, 2, 3, 4)), "7 19 37 43"},
        {"inflate double by int", show(cqInflateDoubleRect(d, 1, 2)), "-0.5 18 32 44"},
        {"inflate double", show(cqInflateDoubleRect(d, 0.25, 2.5)), "0.25 17.5 30.5 45"},
        {"inflate double edges by int", show(cqInflateDoubleRect(d, 1, 2, 3, 4)), "-2.5 19 37 43"},
        {"inflate double edges", show(cqInflateDoubleRect(d, 0.5, 2.0, 3.0, 4.0)), "-2.5 19.5 37 42.5"},
        {"integral", show(cqIntegralRect(r)), "10 20 30 40"},
        {"integral, no width", show(cqIntegralRect({1, 2, 0, 5})), "0 0 0 0"},
        {"integral, negative height", show(cqIntegralRect({1, 2, 5, -1})), "0 0 0 0"},
        {"integral double, no height", show(cqIntegralDoubleRect({0.5, 0.5, 2.25, 0.0})), "0.5 0.5 2.25 0"},
        {"integral double, no width", show(cqIntegralDoubleRect({0.5, 0.5, 0.0, 1.0})), "0 0 0 0"},
        {"flip", show(cqFlipRect({10, 20, -3, -4})), "7 16 3 4"},
        {"flip double", show(cqFlipDoubleRect({10, 20, -2.5, 0.5})), "7.5 20 2.5 0.5"},
        {"union", show(cqUnionRect(r, {5, 50, 10, 20})), "5 20 35 50"},
        {"union control", show(cqUnionControlRect(c, {5, 50, 10, 20})), "5 20 35 50"},
        {"union, first empty", show(cqUnionRect({0, 0, 0, 10}, {5, 5, 2, 2})), "5 5 2 2"},
        {"union, second empty", show(cqUnionRect({5, 5, 2, 2}, {0, 0, 10, 0})), "5 5 2 2"},
        {"union, both empty", show(cqUnionRect({1, 1, 0, 9}, {2, 2, 9, -1})), "0 0 0 0"},
        {"union double counts a flat one", show(cqUnionDoubleRect({0, 0, 0.5, 0}, {5, 5, 2, 2})), "0 0 7 7"},
        {"union double, first empty", show(cqUnionDoubleRect({0, 0, NAN, 9}, {5, 5, 2, 2})), "5 5 2 2"},
        {"common", show(cqIntersectionRect(r, {5, 50, 10, 20})), "10 50 5 10"},
        {"common, touching", show(cqIntersectionRect({0, 0, 10, 10}, {10, 0, 5, 5})), "10 0 0 5"},
        {"common, apart", show(cqIntersectionRect({0, 0, 10, 10}, {11, 0, 5, 5})), "0 0 0 0"},
        {"common control", show(cqIntersectionControlRect(c, {5, 50, 10, 20})), "10 50 5 10"},
        {"common double", show(cqIntersectionDoubleRect(d, {0, 50, 10.5, 20})), "0.5 50 10 10"},
        {"common double, apart", show(cqIntersectionDoubleRect(d, {31, 50, 10.5, 20})), "0 0 0 0"},
        {"bound, too high", show(cqShiftAndBoundInRect({0, 0, 100, 100}, {90, -5, 20, 200})), "80 0 20 100"},
        {"bound, inside", show(cqShiftAndBoundInRect({0, 0, 100, 100}, r)), "10 20 30 40"},
        {"bound, before", show(cqShiftAndBoundInRect({50, 60, 100, 100}, r)), "50 60 30 40"},
    };
    for (const auto& row : cases)
        EXPECT_EQ(row.result, row.expected) << row.what;
}

TEST(CqGeometry, divideCutsAStripOffAnEdge)
{
    // The amount is limited to the size of the rectangle, so 130 taken off a width of 100 gives
    // the whole rectangle and a remainder of zero width. That remainder lies at the edge opposite
    // the one cut from. An edge outside the enum leaves both outputs as they were.
    const struct
    {
        CqRectEdge edge;
        int amount;
        const char* slice;
        const char* remainder;
    } cases[] = {
        {CqRectEdge::MinXEdge, 30, "1 2 30 50", "31 2 70 50"},
        {CqRectEdge::MinYEdge, 30, "1 2 100 30", "1 32 100 20"},
        {CqRectEdge::MaxXEdge, 30, "71 2 30 50", "1 2 70 50"},
        {CqRectEdge::MaxYEdge, 30, "1 22 100 30", "1 2 100 20"},
        {CqRectEdge::MinXEdge, 130, "1 2 100 50", "101 2 0 50"},
        {CqRectEdge::MinYEdge, 130, "1 2 100 50", "1 52 100 0"},
        {CqRectEdge::MaxXEdge, 130, "1 2 100 50", "1 2 0 50"},
        {CqRectEdge::MaxYEdge, 130, "1 2 100 50", "1 2 100 0"},
        {static_cast<CqRectEdge>(4), 30, "9 9 9 9", "9 9 9 9"},
    };
    for (const auto& c : cases) {
        // Both outputs start with numbers that no valid edge produces, which shows whether the
        // call wrote them.
        CqRect slice(9, 9, 9, 9);
        CqRect remainder = slice;
        cqDivideRect({1, 2, 100, 50}, c.amount, c.edge, slice, remainder);
        EXPECT_EQ(show(slice), c.slice) << CqEnum::toString(c.edge) << ' ' << c.amount;
        EXPECT_EQ(show(remainder), c.remainder) << CqEnum::toString(c.edge) << ' ' << c.amount;

        // An empty rectangle sets both outputs to zero even for the unknown edge, so emptiness is
        // decided before the edge is looked at.
        cqDivideRect({1, 2, 0, 50}, c.amount, c.edge, slice, remainder);
        EXPECT_EQ(show(slice) + ", " + show(remainder), "0 0 0 0, 0 0 0 0");
    }
}

TEST(CqGeometry, emptyRectangles)
{
    const struct
    {
        // The sizes are whole numbers, so truncating them for the int variants loses nothing. A
        // height of 0 empties an int rectangle but not a double one, whereas a width of 0 empties
        // both.
        double width, height;
        bool isEmpty, isDoubleEmpty;
    } cases[] = {{1, 1, false, false}, {0, 1, true, true}, {1, 0, true, false}, {-1, 1, true, true}};
    for (const auto& c : cases) {
        const int width = cqTruncToInt(c.width);
        const int height = cqTruncToInt(c.height);
        EXPECT_EQ(cqIsEmptyRect({0, 0, width, height}), c.isEmpty) << c.width << ' ' << c.height;
        EXPECT_EQ(cqIsEmptyControlRect({0, 0, width, height}), c.isEmpty) << c.width << ' ' << c.height;
        EXPECT_EQ(cqIsEmptyDoubleRect({0, 0, c.width, c.height}), c.isDoubleEmpty)
            << c.width << ' ' << c.height;
    }
    // NAN fails every ordinary comparison, so a bare test for a width of at most 0 would let it
    // through.
    EXPECT_TRUE(cqIsEmptyDoubleRect({0, 0, NAN, 1}));
}

TEST(CqGeometry, pointsOnTheLeftAndTopEdgesAreInside)
{
    constexpr double less = 1e-9; // than counts as different
    const struct
    {
        double x, y;
        bool isInside;
    } cases[] = {{0, 0, true}, {9, 9, true}, {10, 5, false}, {5, 10, false}, {-1, 5, false}, {5, -1, false}};
    for (const auto& c : cases) {
        const int x = cqTruncToInt(c.x);
        const int y = cqTruncToInt(c.y);
        EXPECT_EQ(cqPointInRect({x, y}, {0, 0, 10, 10}), c.isInside) << x << ' ' << y;
        EXPECT_EQ(cqControlPointInControlRect({x, y}, {0, 0, 10, 10}), c.isInside) << x << ' ' << y;
        // Exact comparison would reverse the results on the edges: -1e-9 would fall outside and 10
        // - 1e-9 inside. Within the tolerance they count as 0 and 10.
        EXPECT_EQ(cqPointInDoubleRect({c.x - less, c.y - less}, {0, 0, 10, 10}), c.isInside) << x << ' ' << y;
    }
}

TEST(CqGeometry, rectanglesThatMeetOrHoldAnother)
{
    const CqRect r(0, 0, 10, 10);
    // Here, unlike for points, the right and bottom edges belong to the rectangle: one that starts
    // at x 10 still meets it, and one of no size at 10 10 is even held. One that starts at 11 is
    // apart.
    const struct
    {
        CqRect other;
        bool meets, holds;
    } cases[] = {
        {{0, 0, 10, 10}, true, true},  {{10, 10, 0, 0}, true, true},  {{10, 0, 5, 5}, true, false},
        {{0, -5, 5, 5}, true, false},  {{11, 0, 5, 5}, false, false}, {{0, 11, 5, 5}, false, false},
        {{-6, 0, 5, 5}, false, false}, {{0, -6, 5, 5}, false, false}, {{2, 2, 9, 5}, true, false},
        {{2, 2, 5, 9}, true, false},
    };
    // Rebuilds the rectangle from its four numbers, so that the control variants can run on the
    // same table.
    const auto toControl = [](CqRect rect) { return CqControlRect(rect.x, rect.y, rect.width, rect.height); };
    for (const auto& c : cases) {
        const std::string other = show(c.other);
        EXPECT_EQ(cqIntersectsRect(r, c.other), c.meets) << other;
        EXPECT_EQ(cqIntersectsControlRect(toControl(r), toControl(c.other)), c.meets) << other;
        EXPECT_EQ(cqContainsRect(r, c.other), c.holds) << other;
        EXPECT_EQ(cqContainsControlRect(toControl(r), toControl(c.other)), c.holds) << other;
        // A hair's breadth decides nothing.
        const CqDoubleRect moved(c.other.x + 1e-9, c.other.y - 1e-9, c.other.width, c.other.height);
        EXPECT_EQ(cqIntersectsDoubleRect(r, moved), c.meets) << other;
        EXPECT_EQ(cqContainsDoubleRect(r, moved), c.holds) << other;
    }
}
