/*
 * Checks how points, rectangles and lengths are carried between nested coordinate spaces, each
 * with an origin and scales relative to its parent. A null space stands for the root. The chain of
 * parents leads from source to target, and a target that cannot be reached gives -1 throughout.
 */
#include "foundation/CqSpace.h"

#include "foundation/showValues.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{

CqSpace makeSpace(CqSpace* parent, CqPoint origin, double xScale, double yScale)
{
    CqSpace space;
    // The parent is linked by address, so it has to outlive the space that is returned.
    space.setParent(parent);
    space.setRelativeOrigin(origin);
    space.setXScale(xScale);
    space.setYScale(yScale);
    return space;
}

} // namespace

TEST(CqSpace, translatesAlongTheChainOfParents)
{
    // Leaving a space multiplies by its scale and adds its origin. From inner to the root, x -1
    // becomes 8, then 12, then 34. The y of -0.5 is rounded down to -1 before the next step, which
    // ends at 17.
    CqSpace outer = makeSpace(nullptr, {10, 20}, 2.0, 3.0);
    CqSpace middle = makeSpace(&outer, {4, 0}, 1.0, 1.0);
    CqSpace inner = makeSpace(&middle, {10, 0}, 2.0, 0.5);
    CqSpace stranger = makeSpace(nullptr, {0, 0}, 1.0, 1.0);
    // Dividing by a scale of 0 gives infinities, which stop at the limits of int, and 0 / 0 gives
    // 0.
    CqSpace flat = makeSpace(nullptr, {0, 0}, 0.0, 0.0);

    const struct
    {
        const char* way;
        const CqSpace* source;
        // On the way in from outer, inner is undone before middle: (14 - 10) / 2 is 2, and 2 - 4
        // is -2. The other order would give 0.
        const CqSpace* target;
        CqRect rect;
        const char* expected;
        // A length takes only the x scales, without origins or rounding.
        double lengthOf12;
    } cases[] = {
        {"stays", &inner, &inner, {1, 2, 3, 4}, "1 2 3 4", 12.0},
        {"stays at the root", nullptr, nullptr, {1, 2, 3, 4}, "1 2 3 4", 12.0},
        {"out of one", &outer, nullptr, {1, 1, 3, 3}, "12 23 6 9", 24.0},
        {"out of all, rounding down in each", &inner, nullptr, {-1, -1, 3, 3}, "34 17 12 3", 48.0},
        {"out up to the target only", &inner, &outer, {1, 2, 3, 4}, "16 1 6 2", 24.0},
        {"in from the root, by one space only", nullptr, &inner, {9, 1, 5, 5}, "-1 2 2 10", 6.0},
        {"in by two, innermost first", &outer, &inner, {14, 1, 5, 5}, "-2 2 2 10", 6.0},
        {"no way", &inner, &stranger, {1, 2, 3, 4}, "-1 -1 -1 -1", -1.0},
        {"into a scale of zero",
         nullptr,
         &flat,
         {5, -5, 0, 1},
         "2147483647 -2147483648 0 2147483647",
         std::numeric_limits<double>::infinity()},
    };
    for (const auto& c : cases) {
        const CqPoint point = CqSpace::translatePointToTarget({c.rect.x, c.rect.y}, c.source, c.target);
        const CqRect rect = CqSpace::translateRectToTarget(c.rect, c.source, c.target);
        EXPECT_EQ(show(rect), c.expected) << c.way;
        EXPECT_EQ(show(point), show(CqPoint(rect.x, rect.y))) << c.way;
        EXPECT_EQ(CqSpace::translateDimensionToTarget(12.0, c.source, c.target), c.lengthOf12) << c.way;
    }
}

TEST(CqSpace, readsAnOriginThatASubclassComputes)
{
    struct Moving : CqSpace
    {
        // A new space has scales of 1, so only this origin moves the point. Translation has to ask
        // this method instead of reading a stored origin.
        CqPoint getRelativeOrigin() const override { return {7, 8}; }
    } space;
    EXPECT_EQ(show(CqSpace::translatePointToTarget({1, 1}, &space, nullptr)), "8 9");
}

TEST(CqSpace, keepsItsOriginWhileAPainterIsInside)
{
    struct Entered : CqSpace
    {
        bool isInside = false;
        bool isInitialized() const override { return isInside; }
    } space;
    space.setRelativeOrigin({1, 2});
    // From here on the setter ignores new origins.
    space.isInside = true;
    space.setRelativeOrigin({3, 4});
    EXPECT_EQ(show(space.getRelativeOrigin()), "1 2");
}
