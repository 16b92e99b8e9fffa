/*
 * Arranges labels around a pie of radius 80 and checks what can be seen of the result: labels
 * within the content and clear of each other, and lines that reach them without crossing the pie.
 * Labels turns slice sizes into a setting and wished positions, and runs the placer in its
 * constructor, so that placement is ready to read. Its labels and lines are indexed like the
 * slices. The last test replaces the middle and the label afterwards and arranges again.
 */
#include "charts/pie/CqPieLabelPlacer.h"

#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{

using Placer = CqPieLabelPlacer;

constexpr double center = 200.0, radius = 80.0, reach = 120.0; ///< of the pie, and where labels begin
constexpr CqSize labelSize(50, 20);

/// Labels for slices of these sizes, each where it would stand without the others.
struct Labels
{
    explicit Labels(const std::vector<double>& slices)
    {
        setting.center = {center, center};
        setting.radius = radius;
        // Each part of a line is (120 - 80) / 2 = 20 long, so the line turns at radius 100.
        setting.pathLength = setting.pathLength2 = (reach - radius) / 2.0;
        setting.content = {0, 0, 400, 400};
        setting.labelGap = 1;
        setting.labelHeight = labelSize.height;
        double sum = 0.0, start = 0.0;
        for (const double slice : slices)
            sum += slice;
        for (const double slice : slices) {
            const double mid = (start + slice / 2.0) / sum * 360.0;
            // At the height where its line turns, and from there out to the circle of labels.
            const double height = std::cos(mid * std::numbers::pi / 180.0) * (radius + reach) / 2.0;
            // A single slice has its middle at 180 degrees: height is -100 and extent the root of
            // 120 * 120 - 100 * 100, about 66, which puts the label at (266, 300).
            const double extent = std::sqrt(reach * reach - height * height);
            const int x = cqRoundToInt(mid <= 180.0 ? center + extent : center - extent - labelSize.width);
            // Above the centre, a label stands on the row where its line turns; below, it hangs
            // from that row.
            const int y = cqRoundToInt(center - height) - (height > 0.0 ? labelSize.height : 0);
            placement.labels.push_back({{x, y, labelSize.width, labelSize.height}, true});
            setting.midDegrees.push_back(mid);
            setting.degrees.push_back(slice / sum * 360.0);
            setting.labelWidths.push_back(labelSize.width);
            start += slice;
        }
        placement.lines.resize(slices.size());
        Placer(setting).arrange(placement);
    }

    Placer::Setting setting;
    Placer::Placement placement;
};

double distanceFromCenter(CqPoint point)
{
    return std::hypot(point.x - center, point.y - center);
}

/// How near to the centre a line comes.
double nearest(const Placer::Line& line)
{
    // The points of a line may all lie outside the circle while the stretch between two of them
    // cuts through it, so each stretch is sampled in 101 places. There must be at least one point.
    double least = distanceFromCenter(line.front());
    for (std::size_t i = 1; i < line.size(); ++i)
        for (int step = 0; step <= 100; ++step)
            least = std::min(least,
                             std::hypot(line[i - 1].x + (line[i].x - line[i - 1].x) * step / 100.0 - center,
                                        line[i - 1].y + (line[i].y - line[i - 1].y) * step / 100.0 - center));
    return least;
}

} // namespace

TEST(PieLabelPlacer, findsRoomForLabelsAndLeadsALineToEach)
{
    const struct
    {
        const char* what;
        std::vector<double> slices;
        std::size_t fewest; ///< labels that must show
    } cases[] = {
        {"one", {1}, 1},
        {"far apart", {1, 1, 1, 1, 1}, 5},
        {"small ones side by side", {20, 1, 1, 1, 20, 1, 1, 1}, 8},
        {"at the top", {1, 1, 1, 60, 1, 1}, 6},
        {"close to each other", std::vector<double>(24, 1.0), 20},
        {"more than there is room for", std::vector<double>(100, 1.0), 20},
    };
    for (const auto& c : cases) {
        const Labels labels(c.slices);
        std::vector<CqRect> shown;
        for (std::size_t i = 0; i < c.slices.size(); ++i) {
            const auto& [rect, isVisible] = labels.placement.labels[i];
            if (!isVisible)
                continue;
            EXPECT_TRUE(cqContainsRect(labels.setting.content, rect)) << c.what << ": " << show(rect);
            for (const CqRect other : shown)
                EXPECT_TRUE(cqIsEmptyRect(cqIntersectionRect(rect, other))) << c.what << ": " << show(rect);
            shown.push_back(rect);

            const Placer::Line& line = labels.placement.lines[i];
            // The checks below read both ends of the line, so the test stops here if there are
            // none.
            ASSERT_GE(line.size(), 2u) << c.what;
            EXPECT_NEAR(distanceFromCenter(line.front()), radius, 2.0) << c.what;
            EXPECT_GT(nearest(line), radius - 2.0) << c.what << ": across the pie";
            EXPECT_TRUE(cqPointInRect(line.back(), cqInflateRect(rect, 10, 10)))
                << c.what << ": " << show(rect);
        }
        EXPECT_GE(shown.size(), c.fewest) << c.what;
    }
}

// Their names must not depend on where they stand among small ones.
TEST(PieLabelPlacer, labelsLargeSlicesBeforeSmallOnes)
{
    const std::vector<double> tiny(40, 0.5);
    for (const double size : {6.0, 1.5}) // a tenth, and a thirtieth
        for (const std::size_t place : {0, 10, 20, 30, 40})
            for (const bool isRight : {true, false}) {
                std::vector<double> slices = tiny;
                // The large slice goes in while place still counts tiny ones alone. Putting the
                // slice of 30 before them afterwards shifts it by one, which the index below makes
                // up for.
                slices.insert(slices.begin() + place, size);
                // 30 is more than half of the sum, which is 56 or 51.5. At the end it fills the
                // left side and crowds the others on the right; at the beginning it is the other
                // way round.
                slices.insert(isRight ? slices.end() : slices.begin(), 30.0);
                const std::size_t large = isRight ? place : place + 1;
                const Labels labels(slices);
                EXPECT_TRUE(labels.placement.labels[large].visible)
                    << size << " at " << place << (isRight ? " right" : " left");
                // The large slice must not get its label at the cost of nearly all others.
                EXPECT_GE(std::ranges::count(labels.placement.labels, true, &Placer::LabelRect::visible), 10);
            }
}

TEST(PieLabelPlacer, leadsNoLineThroughTheHole)
{
    for (const double mid : {90.6, 91.2, 268.8, 269.4}) {
        // The constructor has already arranged this one for a middle of 180 degrees and made room
        // for its line, so only the middle and the label are replaced before the second run.
        Labels one({1});
        one.setting.midDegrees = {mid};
        // Either label has its near edge 120 from the centre, 320 - 200 or 200 - (30 + 50), and is
        // level with it, while the middles of the slices point slightly below.
        const int x = mid < 180.0 ? 320 : 30;
        one.placement.labels = {{{x, 190, labelSize.width, labelSize.height}, true}};
        Placer(one.setting).arrange(one.placement);
        EXPECT_GT(nearest(one.placement.lines[0]), radius - 2.0) << mid;
    }
}
