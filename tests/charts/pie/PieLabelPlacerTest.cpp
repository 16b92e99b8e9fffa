#include "charts/pie/CqPieLabelPlacer.h"
#include "foundation/showValues.h"

#include <gtest/gtest.h>

namespace
{

using Placer = CqPieLabelPlacer;

/// A pie of radius 50 around (150, 150) with one label for a slice with that middle.
Placer placerFor(double mid)
{
    Placer::Setting setting;
    setting.center = {150.0, 150.0};
    setting.radius = 50.0;
    setting.pathLength = 20.0;
    setting.pathLength2 = 20.0;
    setting.content = {0, 0, 300, 300};
    setting.labelGap = 1;
    setting.labelHeight = 20.0;
    setting.midDegrees = {mid};
    setting.labelWidths = {40.0};
    return Placer(setting);
}

std::string showLine(const Placer::Line& line)
{
    std::string text;
    for (const CqPoint point : line)
        text += show(point) + "|";
    return text;
}

} // namespace

TEST(PieLabelPlacer, countsSectionsClockwise)
{
    const struct
    {
        double angle;
        int section;
    } cases[] = {{0, 1}, {90, 1}, {90.1, 2}, {180, 2}, {180.1, 3}, {270, 4}, {360, 4}};
    for (const auto& c : cases)
        EXPECT_EQ(Placer::obtainSeciton(c.angle), c.section) << c.angle;
}

TEST(PieLabelPlacer, letsRectanglesTouchButNotOverlap)
{
    EXPECT_FALSE(Placer::isIntersectRect({0, 0, 10, 10}, {10, 0, 10, 10}));
    EXPECT_TRUE(Placer::isIntersectRect({0, 0, 10, 10}, {9, 9, 10, 10}));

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
        EXPECT_EQ(Placer::isLineIntersectRect(line.start, line.end, rect), line.crosses) << line.what;
}

TEST(PieLabelPlacer, mergesWhatTouches)
{
    using Intervals = std::vector<Placer::Interval>;
    EXPECT_EQ(Placer::mergeIntervals({{5, 9}, {0, 3}, {4, 4}}), (Intervals{{0, 9}}));
    EXPECT_EQ(Placer::mergeIntervals({{0, 3}, {5, 6}}), (Intervals{{0, 3}, {5, 6}}));
    EXPECT_EQ(Placer::mergeIntervals({{0, 9}, {2, 3}}), (Intervals{{0, 9}}));
}

TEST(PieLabelPlacer, stacksFromTheRowsThatAreFreeNext)
{
    const std::vector<CqRect> down{{0, 10, 5, 20}, {0, 20, 5, 20}}, up{{0, 40, 5, 20}, {0, 30, 5, 20}};
    EXPECT_EQ(Placer::obtainSortedStartingYs(true, down), (std::vector<int>{20, 30}));
    EXPECT_EQ(Placer::obtainSortedStartingYs(false, up), (std::vector<int>{50, 40}));
}

TEST(PieLabelPlacer, leadsLinesAwayFromThePie)
{
    const struct
    {
        const char* what;
        double mid;
        bool isRight;
        CqRect label;
        const char* line;
    } cases[] = {
        {"beyond the slice: out, then along the row", 45, true, {230, 80, 40, 20}, "186 115|209 90|222 90|"},
        {"the same on the left", 315, false, {30, 80, 40, 20}, "115 115|90 90|78 90|"},
        {"beside the slice: straight to it", 70, true, {205, 125, 40, 20}, "197 133|197 132|"},
        {"nearer to the centre line: with a bend",
         20,
         true,
         {240, 130, 40, 20},
         "168 104|176 104|219 140|232 140|"},
        {"behind the pie: none", 170, true, {160, 20, 40, 20}, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(showLine(placerFor(c.mid).obtainLinePoints(c.isRight, 0, c.label)), c.line) << c.what;
}
