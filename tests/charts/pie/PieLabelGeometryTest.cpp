/*
 * Checks the arithmetic beneath the placing of pie labels with small literal inputs: quarters of
 * the circle, rectangles against each other and against lines, merged intervals, and the rows from
 * which a stack of labels goes on.
 */
#include "charts/pie/CqPieLabelGeometry.h"

#include <gtest/gtest.h>

TEST(PieLabelGeometry, countsQuartersClockwise)
{
    // A bound belongs to the quarter that it ends, so 90 is still in the first and 90.1 is in the
    // second.
    const struct
    {
        double angle;
        int quarter;
    } cases[] = {{0, 1}, {90, 1}, {90.1, 2}, {180, 2}, {180.1, 3}, {270, 4}, {360, 4}};
    for (const auto& c : cases)
        EXPECT_EQ(cqPieQuarter(c.angle), c.quarter) << c.angle;
}

TEST(PieLabelGeometry, letsRectanglesTouchButNotOverlap)
{
    EXPECT_FALSE(cqOverlap({0, 0, 10, 10}, {10, 0, 10, 10}));
    EXPECT_TRUE(cqOverlap({0, 0, 10, 10}, {9, 9, 10, 10}));

    const CqRect rect(10, 10, 20, 10);
    const struct
    {
        const char* what;
        CqPoint start, end;
        bool crosses;
    } lines[] = {
        {"through it", {0, 0}, {40, 30}, true},        {"upright through it", {15, 0}, {15, 40}, true},
        {"level through it", {0, 15}, {40, 15}, true}, {"up to its edge", {0, 0}, {10, 15}, false},
        {"above it", {0, 2}, {40, 11}, false},         {"past its corner", {0, 14}, {12, 0}, false},
        {"below it", {28, 30}, {50, 15}, false},
    };
    for (const auto& line : lines)
        EXPECT_EQ(cqLineCrosses(line.start, line.end, rect), line.crosses) << line.what;
}

TEST(PieLabelGeometry, mergesWhatTouches)
{
    using Intervals = std::vector<CqPieInterval>;
    // Both bounds belong to an interval of whole numbers: 4 follows 3 directly, so these three
    // become one, while the free 4 in the next case keeps two apart.
    EXPECT_EQ(cqMergeIntervals({{5, 9}, {0, 3}, {4, 4}}), (Intervals{{0, 9}}));
    EXPECT_EQ(cqMergeIntervals({{0, 3}, {5, 6}}), (Intervals{{0, 3}, {5, 6}}));
    EXPECT_EQ(cqMergeIntervals({{0, 9}, {2, 3}}), (Intervals{{0, 9}}));
}

TEST(PieLabelGeometry, stacksFromTheRowsThatAreFreeNext)
{
    const std::vector<CqRect> down{{0, 10, 5, 20}, {0, 20, 5, 20}}, up{{0, 40, 5, 20}, {0, 30, 5, 20}};
    // Each expected row is a top plus half the height: 10 + 10, then 20 + 10.
    EXPECT_EQ(cqNextStackRows(true, down), (std::vector<int>{20, 30}));
    EXPECT_EQ(cqNextStackRows(false, up), (std::vector<int>{50, 40}));
}
