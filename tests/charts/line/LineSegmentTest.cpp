/*
 * Checks a line segment of a chart by hit tests, by its pixels and by its saved text. Segment lays
 * out the given points in a square of 100 by 100 pixels. Its draw() paints them on a canvas and
 * turns one column of pixels into text, so that an expected picture is a short string such as
 * "49-79". Tests change a segment that is already laid out and draw again; where markers depend on
 * the change, they ask for a new layout first.
 */
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "render/CqScopedPainter.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <climits>

namespace
{

/// Laid out, with points at these places, numbered from 0.
class Segment : public CqLineSegment
{
public:
    explicit Segment(const std::vector<CqPoint>& centers,
                     CqLineOrientation orientation = CqLineOrientation::Vertical)
    {
        setRect({0, 0, 100, 100});
        setColor({255, 0, 0});
        setOrientation(orientation);
        for (const CqPoint center : centers)
            addPoint(center, static_cast<long long>(getPoints().size()));
        layout();
    }

    /// The pixels of a column that have a colour: "20-21 80-99".
    static std::string column(PixelCanvas& canvas, int x)
    {
        std::string text;
        for (int y = 0; y < 100; ++y) {
            // Only the first pixel of a run gets past here: it has a colour, and the one above it
            // has none. With rows 20 and 21 painted, y = 21 is skipped, as the run from 20 has
            // already been followed to its end.
            if (canvas.at(x, y) == "." || (y > 0 && canvas.at(x, y - 1) != "."))
                continue;
            int end = y;
            while (end < 99 && canvas.at(x, end + 1) != ".")
                ++end;
            text += (text.empty() ? "" : " ") + std::to_string(y) + "-" + std::to_string(end);
        }
        return text;
    }
    std::string draw(int x, bool drawLine, bool drawArea)
    {
        PixelCanvas canvas;
        drawSegment(canvas.config(), false, drawLine, drawArea);
        return column(canvas, x);
    }
};

} // namespace

TEST(LineSegment, isHitNearTheLine)
{
    const struct
    {
        // The line goes from 0 to 100. At x = 50 both ends are equally near and the first one
        // wins; at 51 the second is nearer. Four pixels beside the line are still a hit and five
        // are not; beyond its end, three are and five are not.
        CqPoint point;
        int nearest; ///< number of the point, or -1
    } cases[] = {{{50, 4}, 0}, {{51, -4}, 1}, {{50, 5}, -1}, {{103, 0}, 1}, {{105, 0}, -1}, {{107, 0}, -1}};
    for (const auto orientation : {CqLineOrientation::Vertical, CqLineOrientation::Horizontal}) {
        Segment line({{0, 0}, {100, 0}}, orientation);
        for (const auto& [point, nearest] : cases) {
            const bool isUpright = orientation == CqLineOrientation::Vertical;
            // A horizontal segment takes x and y of its points exchanged, so the place has to
            // follow: (50, 4) becomes (4, 50).
            const CqPoint place = isUpright ? point : CqPoint(point.y, point.x);
            std::pair<CqLinePoint*, CqLinePoint*> ends;
            EXPECT_EQ(line.getPointIndex(line.nearestPointOnLine(place, ends)), nearest)
                << place.x << ", " << place.y;
            EXPECT_EQ(line.ptInRect(place), nearest >= 0);
        }
    }
    // Both points in one place: their distance counts, not a direction that isn't there.
    Segment dot({{50, 50}, {50, 50}});
    EXPECT_TRUE(dot.pointOnLine({50, 53}));
    EXPECT_FALSE(dot.pointOnLine({50, 60}));
}

TEST(LineSegment, isHitWithinItsArea)
{
    Segment area({{0, 10}, {20, -10}}); // crosses the base line at (10, 0)
    // From y = 10 the line loses one pixel per pixel. At x = 3 it is at 7, so 4 lies between it
    // and the base line; at x = 12 it is at -2, so 4 lies on the other side.
    const std::pair<CqPoint, bool> cases[] = {{{3, 4}, true}, {{12, 4}, false}, {{17, -4}, true}};
    for (const auto& [point, isHit] : cases) {
        EXPECT_EQ(area.pointOnArea(point), isHit) << point.x;
        EXPECT_EQ(area.hasAreaAt(point), isHit) << point.x;
    }
    EXPECT_FALSE(Segment({}).pointOnArea({0, 0}));
    EXPECT_FALSE(Segment({}).hasAreaAt({0, 0}));

    int distance = 0;
    Segment line({{0, 0}, {20, 0}});
    EXPECT_EQ(line.nearestPointBasedOnXAxis({10, 99}, distance), line.getPointAtIndex(0));
    EXPECT_EQ(distance, 10);
    EXPECT_EQ(line.nearestPointBasedOnXAxis({INT_MAX, 0}, distance), line.getPointAtIndex(1));
}

TEST(LineSegment, breaksAtMissingPoints)
{
    Segment line({{10, 50}, {30, 50}, {50, 50}, {70, 50}, {90, 50}, {95, 50}});
    line.setZeroReference(80);
    // Without points 1 and 3, three runs remain: 0 alone, 2 alone, and 4 with 5. Just the last one
    // has a line to draw: column 20 stays empty, and column 92 gets two pixels around y = 50, from
    // which the area goes on to the zero reference at 80.
    line.getPointAtIndex(1)->setIsValid(false);
    line.getPointAtIndex(3)->setIsValid(false);
    EXPECT_EQ(line.draw(20, true, false), "");
    EXPECT_EQ(line.draw(92, true, false), "49-50");
    EXPECT_EQ(line.draw(92, true, true), "49-79");
    EXPECT_EQ(line.draw(60, false, true), "");

    // A point on its own shows by its marker, though the others hide theirs.
    Segment single({{50, 20}});
    for (Segment* segment : {&line, &single}) {
        segment->setAutoHideMarkers(true);
        segment->setRequireToVerifyLayout(true);
        segment->layout();
    }
    EXPECT_FALSE(line.getPointAtIndex(2)->getAutoHideMarker());
    EXPECT_TRUE(line.getPointAtIndex(4)->getAutoHideMarker());

    EXPECT_FALSE(single.getPointAtIndex(0)->getAutoHideMarker());
    single.setZeroReference(80);
    EXPECT_EQ(single.draw(50, false, true), "20-79");
    single.getPointAtIndex(0)->setIsValid(false);
    EXPECT_EQ(single.draw(50, false, true), "");
}

TEST(LineSegment, drawsLinesToFarPointsInTheRightDirection)
{
    // Cairo itself would start anew beyond 8.4 million pixels.
    Segment up({{0, 50}, {40, INT_MIN}, {80, 50}});
    up.setZeroReference(50);
    EXPECT_EQ(up.draw(40, false, true), "0-49");
    EXPECT_EQ(up.draw(90, false, true), "");
    Segment slanted({{0, 50}, {20'000'000, 50 + 20'000'000}});
    // The line is at 70 where column 20 begins and at 71 where it ends. A width of two pixels at
    // 45 degrees reaches 1.41 up and down, which makes 68.59 to 72.41 and touches the rows 68 to
    // 72.
    EXPECT_EQ(slanted.draw(20, true, false), "68-72");
}

// Most of them share their column of pixels with others.
TEST(LineSegment, drawsThousandsOfPointsAsIfOneByOne)
{
    std::vector<CqPoint> noise;
    // Fifty points in a row share an x, and every third one is at y = 10, because i % 3 is 0
    // there. The others reach 10 + 82 * 2 / 2 = 92 at most.
    for (int i = 0; i < 5000; ++i)
        noise.emplace_back(i / 50, 10 + i * 7919 % 83 * (i % 3) / 2);
    Segment line(noise);
    PixelCanvas ours, byHand;
    line.drawSegment(ours.config(), false, true, false);
    cairo_set_source_rgb(byHand.context(), 1.0, 0.0, 0.0);
    cairo_set_line_width(byHand.context(), 2.0);
    // The first cairo_line_to finds no current point and so acts as a move; the loop needs no
    // special start.
    for (const CqPoint point : noise)
        cairo_line_to(byHand.context(), point.x, point.y);
    cairo_stroke(byHand.context());
    EXPECT_EQ(ours.pixels(), byHand.pixels());
}

TEST(LineSegment, labelsThePointsThatItsOptionNames)
{
    Segment line({{0, 0}, {10, 0}, {20, 0}, {30, 0}, {40, 0}});
    const double values[] = {1, 3, 2, 2, -5};
    CqLinePoint* previous = nullptr;
    for (std::size_t i = 0; i < 5; ++i) {
        CqLinePoint* const point = line.getPointAtIndex(i);
        point->setValue(values[i]);
        // A turning point is told by its neighbours: 3 is above both 1 and 2, while the two equal
        // values after it don't turn.
        point->setPreviousPoint(previous);
        if (previous)
            previous->setNextPoint(point);
        previous = point;
    }
    line.getMinValues() = {-5};
    line.getMaxValues() = {3};
    line.setShowPointLabel(true);
    const struct
    {
        CqAxisChartValueOption option;
        std::string shown;
    } cases[] = {
        {CqAxisChartValueOption::All, "11111"},          {CqAxisChartValueOption::LineEnds, "10001"},
        {CqAxisChartValueOption::MinOnly, "00001"},      {CqAxisChartValueOption::MaxOnly, "01000"},
        {CqAxisChartValueOption::MinMax, "01001"},       {CqAxisChartValueOption::PositiveOnly, "11110"},
        {CqAxisChartValueOption::NegativeOnly, "00001"}, {CqAxisChartValueOption::TurningPoint, "01000"}};
    for (const bool showsLabels : {true, false}) {
        line.setShowPointLabel(showsLabels);
        for (const auto& [option, shown] : cases) {
            line.setValueOption(option);
            line.updateValueOption();
            std::string labels;
            for (const CqLinePoint* point : line.getPoints())
                labels += point->getShowLabel() ? '1' : '0';
            EXPECT_EQ(labels, showsLabels ? shown : "00000") << static_cast<int>(option);
        }
    }
}

TEST(LineSegment, readsItsPointsBack)
{
    Segment saved({{10, 20}, {30, 40}}, CqLineOrientation::Horizontal);
    saved.getPointAtIndex(1)->setColor({1, 2, 3});
    CqLineSegment read;
    // This point has to go when the text is read, from the list of points as well as from the
    // children.
    read.addPoint({0, 0}, 7);
    CqJsonObjectFactory factory;
    read.loadJsonString(saved.obtainJsonString(), &factory);
    ASSERT_EQ(read.getPoints().size(), 2u);
    EXPECT_EQ(read.getChildrenCount(), 2u);
    EXPECT_EQ(read.lookUpPoint(7), nullptr);
    EXPECT_EQ(read.lookUpPoint(1)->getCenter(), CqPoint(30, 40));
    EXPECT_EQ(read.lookUpPoint(1)->getColor(), CqColor(1, 2, 3));
}
