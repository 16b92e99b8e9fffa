/*
 * Checks the circle, rectangle and symbol widgets in two ways: by asking their mouse and key
 * filters about single points, and by painting them into a PixelCanvas and reading pixels back.
 * eventAt makes the events, whose points count from the shape's own corner, while painted pixels
 * count in the parent's coordinates. The symbol tables build a fresh symbol for each case, so no
 * setting carries over from one row to the next.
 */
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"
#include "widgets/CqCircle.h"
#include "widgets/CqRectangle.h"
#include "widgets/CqSymbol.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

const CqColor red{255, 0, 0, 1.0};
const CqColor blue{0, 0, 255, 1.0};

CqEvent eventAt(CqPoint point)
{
    CqEvent event;
    event.setMousePoint(point);
    return event;
}

// Fill and border differ in colour so that a single pixel tells which of the two was drawn.
void setUp(CqObject& shape, CqRect rect, bool showBorder)
{
    shape.setRect(rect);
    shape.setColor(red);
    shape.setBorderColor(blue);
    shape.setShowBorder(showBorder);
}

} // namespace

TEST(Circle, liesInItsMiddleOrOnACanvas)
{
    // Handed to the circle by address, so it is declared first and outlives the circle.
    CqRect canvas{100, 20, 5, 5};
    CqCircle circle;
    circle.setRect({10, 10, 21, 9});
    circle.setTransformRatioX(0.5);
    circle.setTransformRatioY(0.5);
    // Half of 21 is 10.5 and half of 9 is 4.5, both cut to whole numbers. The rect's own corner at
    // 10, 10 is not added.
    EXPECT_EQ(show(circle.getCenter()), "10 4");
    circle.setDrawOnRectRef(true); // there is no canvas yet
    EXPECT_EQ(show(circle.getCenter()), "10 4");
    circle.setCanvasRectRef(&canvas);
    // Now the point counts from the canvas: 100 + 2 and 20 + 3.
    EXPECT_EQ(show(circle.getCenter()), "102 23");
    // A copy that lost the canvas or the flag would answer 10 4 again.
    EXPECT_EQ(show(CqCircle(circle).getCenter()), "102 23");
}

// The canvas counts in the parent's coordinates, the mouse and the painter in the
// circle's own.
TEST(Circle, isFoundWhereItIsSeen)
{
    CqRect canvas{40, 40, 20, 20};
    CqObject parent;
    auto* const circle = new CqCircle;
    parent.addChild(circle);
    setUp(*circle, {35, 30, 9, 9}, false);
    circle->setCanvasRectRef(&canvas);
    circle->setDrawOnRectRef(true);
    circle->setRadius(5.0);

    // Takes a point in the parent's coordinates. The rect is read anew at each call because
    // painting moves the circle: 60, 40 is 25, 10 in the circle's own coordinates before painting
    // and 5, 5 after it.
    const auto isHit = [&](CqPoint point) {
        const CqRect rect = circle->getRect();
        return circle->shouldTriggerMouseMove(eventAt({point.x - rect.x, point.y - rect.y}));
    };
    for (const char* when : {"before painting", "after painting"}) {
        EXPECT_TRUE(isHit({60, 40})) << when;
        EXPECT_TRUE(isHit({64, 40})) << when;
        // The middle lies at 60, 40, the top right corner of the canvas. So 64 is 4 away and
        // within the radius of 5, while 65 is exactly 5 away and already outside.
        EXPECT_FALSE(isHit({65, 40})) << when;
        PixelCanvas image;
        circle->paint(image.config(), {});
        EXPECT_EQ(image.at(60, 40), "ff0000");
        EXPECT_EQ(image.at(66, 40), ".");
        // This is the middle less the radius, 60 - 5 and 40 - 5. The second round paints again and
        // must not move it further.
        EXPECT_EQ(show(circle->getRect()), "55 35 9 9");
    }
}

TEST(Rectangle, showsNoBorder)
{
    CqRectangle rectangle;
    setUp(rectangle, {10, 10, 20, 20}, true);
    PixelCanvas image;
    rectangle.paint(image.config(), {});
    EXPECT_EQ(image.at(10, 10), "ff0000");
    // setUp asked for a border, yet the pixel just outside the corner stays empty.
    EXPECT_EQ(image.at(9, 9), ".");
}

TEST(Symbol, answersTheMouseWhereItsShapeIs)
{
    using enum CqSymbolStyle;
    // The rect spans 0 to 19, so 20 is outside. For the circle, 0, 10 is 10 away from the middle
    // and still counts, while 2, 2 is about 11.3 away. The line, area and dots take no hit even in
    // the middle.
    const struct
    {
        CqSymbolStyle style;
        CqPoint point;
        bool isHit;
    } cases[] = {
        {Rectangle, {0, 0}, true}, {Rectangle, {20, 5}, false},
        {Circle, {10, 10}, true},  {Circle, {0, 10}, true},
        {Circle, {2, 2}, false},   {Line, {10, 10}, false},
        {Area, {10, 10}, false},   {ThreeVerticalDots, {10, 10}, false},
    };
    for (const auto& c : cases) {
        CqSymbol symbol;
        symbol.setRect({0, 0, 20, 20});
        symbol.setSymbolStyle(c.style);
        EXPECT_EQ(symbol.ptInShape(c.point), c.isHit) << int(c.style) << " at " << show(c.point);
        using S = CqSymbol;
        for (const auto filter :
             {&S::shouldTriggerMouseDown, &S::shouldTriggerMouseMove, &S::shouldTriggerMouseUp,
              &S::shouldTriggerMouseEnter, &S::shouldTriggerMouseWheel, &S::shouldTriggerMouseDoubleClick,
              &S::shouldTriggerMouseDragging, &S::shouldTriggerMouseDrop, &S::shouldTriggerMouseDragEnter,
              &S::shouldTriggerMouseDragOver, &S::shouldTriggerKeyDown, &S::shouldTriggerKeyUp})
            EXPECT_EQ((symbol.*filter)(eventAt(c.point)), c.isHit);
        // Leaving is the reverse: the event passes when the point is off the shape.
        for (const auto filter : {&S::shouldTriggerMouseLeave, &S::shouldTriggerMouseDragLeave})
            EXPECT_EQ((symbol.*filter)(eventAt(c.point)), !c.isHit);
    }
}

TEST(Symbol, showsItsShapeWithAndWithoutBorder)
{
    using enum CqSymbolStyle;
    // The rect covers 10 to 49. Row 9 lies just above it, so only the border reaches there, as 80
    // in hex, or 128 of 255, of blue. For the circle, 12, 12 is about 25 from the middle, beyond
    // its radius of 20.
    const struct
    {
        CqSymbolStyle style;
        CqPoint point;
        const char* plain;
        const char* bordered;
    } cases[] = {
        {Rectangle, {30, 30}, "ff0000", "ff0000"},
        {Rectangle, {30, 9}, ".", "000080"},
        {Circle, {30, 30}, "ff0000", "ff0000"},
        {Circle, {12, 12}, ".", "."},
        {ThreeVerticalDots, {30, 17}, "ff0000", "ff0000"},
        {ThreeVerticalDots, {35, 23}, ".", "."}, // a line from dot to dot would pass here
        {Line, {16, 40}, "ff0000", "ff0000"},
        {Line, {30, 45}, ".", "."},
        {Area, {30, 45}, "ff0000", "ff0000"},
        {LineLeft, {10, 30}, "ff0000", "ff0000"},
        {LineLeft, {49, 20}, ".", "."},
        {LineRight, {49, 20}, "ff0000", "ff0000"},
        {AreaLeft, {30, 42}, "ff0000", "ff0000"},
        {AreaRight, {30, 42}, "ff0000", "ff0000"}, // below the line
        {AreaRight, {30, 33}, ".", "."},           // above it
    };
    for (const auto& c : cases)
        for (const bool isBordered : {false, true}) {
            CqSymbol symbol;
            setUp(symbol, {10, 10, 40, 40}, isBordered);
            symbol.setSymbolStyle(c.style);
            PixelCanvas image;
            symbol.paint(image.config(), {});
            EXPECT_EQ(image.at(c.point.x, c.point.y), isBordered ? c.bordered : c.plain)
                << int(c.style) << " at " << show(c.point) << (isBordered ? " with border" : "");
        }
}

TEST(Symbol, staysVisibleInLittleRoom)
{
    // The numbers 0 to 8 are cast to styles, so a tenth style would need a higher bound to be
    // drawn here.
    for (int style = 0; style < 9; ++style) {
        CqSymbol symbol;
        setUp(symbol, {10, 10, 8, 8}, false);
        symbol.setSymbolStyle(CqSymbolStyle(style));
        PixelCanvas image;
        // Taken before painting, as the reference: one changed pixel is enough to pass.
        const std::vector<unsigned char> empty = image.pixels();
        symbol.paint(image.config(), {});
        EXPECT_NE(image.pixels(), empty) << style;
    }
}

// Copies are made of settings only: the tree stays as it is.
TEST(Symbol, copiesItsSettings)
{
    CqObject parent;
    auto* const symbol = new CqSymbol;
    parent.addChild(symbol);
    setUp(*symbol, {10, 10, 40, 40}, true);
    symbol->setSymbolStyle(CqSymbolStyle::Circle);
    symbol->setShowBorderWhenSelected(true);
    // The source now has both a parent and a child, neither of which may reach the copies.
    symbol->addChild(new CqObject);

    const CqSymbol copy(*symbol);
    CqSymbol assigned;
    assigned.addChild(new CqObject);
    assigned = copy;
    EXPECT_EQ(assigned.getParent(), nullptr);
    EXPECT_EQ(copy.getChildren().size(), 0u);
    EXPECT_EQ(assigned.getChildrenCount(), 1u);
    EXPECT_EQ(assigned.getSymbolStyle(), CqSymbolStyle::Circle);
    EXPECT_EQ(assigned.getColor(), red);
    EXPECT_TRUE(assigned.getShowBorderWhenSelected());
    EXPECT_EQ(show(assigned.getRect()), "10 10 40 40");
}
