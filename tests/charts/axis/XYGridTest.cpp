/*
 * Checks where the axes, their labels and titles go in the grid of an x/y chart, and which rows of
 * pixels its grid lines take. The first two tests ask a CqXYAxisChartStructure for its answers,
 * case by case, and compare them as short texts or enum values; nothing is painted there. The last
 * one lays out an axis together with a grid layer and reads the lines back from a canvas.
 */
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChartStructure.h"
#include "charts/axis/CqXYAxisGridLayer.h"
#include "charts/axis/LabelledAxis.h"
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

namespace
{

// Vertical differences are turned round, so a second number of 1 means an axis that ends at a
// smaller y than it starts. The leading colons make the lookup begin in the global namespace; a
// plain show would find this overload first.
std::string show(const CqAxisChartGridAxisInfo& axis)
{
    const CqPoint direction{axis.endPoint.x - axis.startPoint.x, axis.startPoint.y - axis.endPoint.y};
    return ::show(direction) + " labels " + ::show(axis.tickLabelCell)
        + (axis.hasScrollView ? " scrolls " + ::show(axis.scrollViewCell) : "");
}

} // namespace

TEST(CqXYAxisChartStructure, putsTheAxesWhereTheOrientationWantsThem)
{
    const struct
    {
        bool isYAxisVertical, isXAxisReversed;
        const char* x;
        const char* y;
    } cases[] = {
        {true, false, "1 0 labels 1 1 1 1 scrolls 1 0 1 2", "0 1 labels 0 0 1 1"},
        {true, true, "-1 0 labels 1 1 1 1 scrolls 1 0 1 2", "0 1 labels 0 0 1 1"},
        {false, false, "0 -1 labels 0 0 1 1 scrolls 0 0 2 1", "1 0 labels 1 1 1 1"},
        {false, true, "0 1 labels 0 0 1 1 scrolls 0 0 2 1", "1 0 labels 1 1 1 1"},
    };
    CqAxisProperty x, y;
    for (const auto& c : cases) {
        CqXYAxisChartStructure structure(c.isYAxisVertical);
        structure.setIsXAxisReversed(c.isXAxisReversed);
        structure.setXAxisProperty(&x);
        structure.setYAxisProperty(&y);
        const auto axes = structure.obtainAxisVectorInGrid();
        ASSERT_EQ(axes.size(), 2);
        EXPECT_EQ(axes[0].axisProperty, c.isYAxisVertical ? &y : &x);
        // The flag serves as an index. The upright axis comes first in the list, so with a
        // vertical y axis x is at 1 and y at 0, and the other way round otherwise.
        EXPECT_EQ(show(axes[c.isYAxisVertical]), c.x);
        EXPECT_EQ(show(axes[!c.isYAxisVertical]), c.y);
    }
}

TEST(CqXYAxisChartStructure, putsTitlesBesideAnAxisOrAtItsEnd)
{
    using enum CqPosition;
    const struct
    {
        bool isYAxisVertical, isX, isAtEnd;
        CqPosition position;
    } cases[] = {
        {true, true, false, Bottom},   {true, true, true, Right},   {true, false, false, Left},
        {true, false, true, Top},      {false, true, false, Left},  {false, true, true, Top},
        {false, false, false, Bottom}, {false, false, true, Right},
    };
    for (const auto& c : cases) {
        CqAxisProperty x, y;
        CqXYAxisChartStructure structure(c.isYAxisVertical);
        structure.setXAxisProperty(&x);
        structure.setYAxisProperty(&y);
        CqAxisProperty& property = c.isX ? x : y;
        property.setShowTitleAtEndOfAxis(c.isAtEnd);
        // No case expects Center, so a call that leaves the position alone fails.
        CqPosition position = Center;
        bool isRotated = false;
        EXPECT_TRUE(structure.obtainTitlePosition(&property, position, isRotated));
        EXPECT_EQ(position, c.position);
        EXPECT_EQ(isRotated, position == Left);
    }
}

TEST(CqXYAxisGridLayer, drawsLinesAtAllTicksButAlongTheOtherAxis)
{
    LabelledAxis y(
        {0, 0, 10, 100}, 4, [](double value) { return std::to_string(value); }, 0, 1);
    CqAxisProperty property;
    property.setShowGridLine(true);
    y.axis.setAxisProperty(&property);
    y.axis.setColor({255, 0, 0});
    y.view.setShowTickLabels(false); // they would take room
    auto& grid = *new CqXYAxisGridLayer;
    grid.setRect({10, 0, 60, 100});
    y.addChild(&grid);

    // Each call lays out again and paints on a fresh canvas, so no line stays from an earlier
    // call. The canvas is one row higher than the grid, which makes a line at row 100 visible too.
    const auto rowsWithLines = [&](int x) {
        y.setRequireToVerifyLayout(true, true);
        y.layout();
        PixelCanvas canvas(100, 101);
        grid.paint(canvas.config(), grid.getBoundingRect());
        std::string rows;
        for (int row = 0; row <= 100; ++row)
            if (canvas.at(x, row) != ".")
                rows += std::to_string(row) + " ";
        return rows;
    };
    // The ticks lie at 75, 50, 25 and 0.
    grid.setYAxis(&y.axis);
    grid.setYAxisTickLabelView(&y.view);
    EXPECT_EQ(rowsWithLines(20), "0 25 50 75 ");
    property.setShowGridLine(false);
    EXPECT_EQ(rowsWithLines(20), "");
    property.setShowGridLine(true);

    // A secondary axis has marks at the far edge, at all its ticks.
    grid.setSecondaryYAxis(&y.axis);
    grid.setSecondaryYAxisTickLabelView(&y.view);
    EXPECT_EQ(rowsWithLines(65), "0 25 50 75 ");
    EXPECT_EQ(rowsWithLines(20), "0 25 50 75 ");

    // The other axis runs where this one begins.
    grid.setSecondaryYAxis(nullptr);
    y.first = 0;
    y.view.reloadData();
    // Row 100 is looked at as well, so a line along the other axis would show up in this text.
    EXPECT_EQ(rowsWithLines(20), "25 50 75 ");
}
