/*
 * Draws with CqPainter on cairo surfaces and checks the outcome in one of three ways: against
 * single pixels listed in a table, against the state read back from the cairo context, or against
 * a second drawing made by another route. A PixelCanvas supplies the config to paint with and the
 * context and pixels to inspect. CqScopedPainter lends a painter for a scope, optionally within an
 * object or a space, and what it changed is undone at the end of that scope, so the braces in
 * these tests matter. Since a cairo context that has failed ignores further drawing, several tests
 * end with an ordinary fill to show that it still works.
 */
#include "foundation/CqSpace.h"
#include "render/CqImage.h"
#include "render/CqPicture.h"
#include "render/CqScopedPainter.h"
#include "render/PixelCanvas.h"
#include "scene/CqObject.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <numbers>
#include <stdexcept>
#include <vector>

#include <cairo-pdf.h>
#include <cairo-svg.h>

namespace
{

constexpr CqColor red{255, 0, 0};
constexpr CqColor green{0, 255, 0};
constexpr CqColor blue{0, 0, 255};

// The action holds copies of the colour and rectangle, so it may outlive this call. It makes its
// own painter for whatever config it gets, which lets it draw directly on a canvas or serve as the
// content of a picture.
CqPaintAction fillWith(CqColor color, CqDoubleRect rect)
{
    return [=](CqPaintConfig* config) {
        CqScopedPainter painter(config);
        painter->setColor(color);
        painter->addRectanglePath(rect);
        painter->fill();
    };
}

// `rect` may be smaller than `size`; the rest of the picture then stays transparent. The masks
// rely on that: {0, 0, 4, 8} in a size of {8, 8} covers just the left half.
CqPicture pictureOf(CqColor color, CqDoubleRect rect, CqDoubleSize size)
{
    CqPicture picture;
    picture.registerPaintAction(fillWith(color, rect), size);
    return picture;
}

/// An image like the picture, made of its PNG bytes.
CqImage imageOf(CqColor color, CqDoubleRect rect, int width, int height)
{
    PixelCanvas canvas(width, height);
    fillWith(color, rect)(canvas.config());
    std::vector<unsigned char> png;
    // cairo hands over the PNG in pieces, so each is added at the end. The lambda captures
    // nothing, as it must to become a plain function pointer; the vector arrives through
    // `closure`.
    const auto append = [](void* closure, const unsigned char* data, unsigned length) {
        auto* bytes = static_cast<std::vector<unsigned char>*>(closure);
        bytes->insert(bytes->end(), data, data + length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(canvas.surface(), append, &png);
    return CqImage(png.data(), png.size());
}

/// A node in `space` at a place in its parent, which owns it.
CqObject* addNode(CqObject& parent, CqRect rect, CqSpace* space)
{
    auto node = std::make_unique<CqObject>();
    node->setRect(rect);
    // Taken before release() empties the unique_ptr. The returned pointer owns nothing and is good
    // only while the parent keeps the node.
    CqObject* added = node.get();
    parent.addChild(node.release());
    added->setSpace(space);
    return added;
}

/// A node whose origin in its space is (30, 20): its grandparent is in another.
struct Scene
{
    Scene()
    {
        // The offset of the root must not count: the node is at 20 + 10 = 30 and 15 + 5 = 20,
        // without the 7 and 9.
        root.setRect({7, 9, 500, 500});
        CqObject* parent = addNode(root, {20, 15, 100, 100}, &space);
        node = addNode(*parent, {10, 5, 50, 50}, &space);
    }
    // Declared before `root`, so it is destroyed after the nodes that refer to it.
    CqSpace space;
    CqObject root;
    CqObject* node;
};

} // namespace

// Draws each case twice: at (12, 14) by a painter for the scene's node and at (42, 34) by one
// without an object. The node's origin is (30, 20), so 12 + 30 = 42 and 14 + 20 = 34, and both
// canvases must be equal. A painter method that takes coordinates needs a case here, or nothing
// shows that it adds the origin.
TEST(Painter, movesEachCoordinateByTheOriginOfItsObject)
{
    CqPicture picture = pictureOf(green, {0, 0, 8, 8}, {8, 8});
    CqPicture mask = pictureOf(red, {0, 0, 4, 8}, {8, 8});
    CqImage image = imageOf(red, {0, 0, 8, 8}, 8, 8);
    CqImage maskImage = imageOf(red, {0, 0, 4, 8}, 8, 8);
    const auto content = fillWith(blue, {0, 0, 8, 8});
    const auto half = fillWith(blue, {0, 0, 4, 8});

    using Draw = std::function<void(CqPainter&, double x, double y)>;
    const struct
    {
        const char* name;
        Draw draw;
    } cases[] = {
        {"rectangle",
         [](CqPainter& p, double x, double y) {
             p.addRectanglePath({x, y, 9, 7});
         }},
        {"four numbers", [](CqPainter& p, double x, double y) { p.addRectanglePath(x, y, 9, 7); }},
        {"triangle",
         [](CqPainter& p, double x, double y) {
             p.setStartPoint(x, y);
             p.addLinePath(x + 9, y);
             // A relative step must not get the origin: it is a distance, not a place.
             p.addRelativeLinePath(0, 9);
             p.closePath();
         }},
        {"lines",
         [](CqPainter& p, double x, double y) {
             p.addLinePath(x, y, x + 9, y + 3);
             // This overload continues from the end of the line before it, at (x + 9, y + 3).
             p.addLinePath(x, y + 9);
         }},
        {"arc", [](CqPainter& p, double x, double y) { p.addCircleArcPath(x, y, 9, 20, 200); }},
        {"joined arc",
         [](CqPainter& p, double x, double y) {
             p.setStartPoint(x, y);
             p.joinCircleArcPath(x, y, 9, 90, -120);
         }},
        {"curve",
         [](CqPainter& p, double x, double y) {
             p.setStartPoint(x, y);
             p.addCubicCurvePath(x + 9, y, x, y + 9, x + 9, y + 9);
         }},
        {"gradient",
         [](CqPainter& p, double x, double y) {
             // The ends of the gradient must move along with the rectangle, or the colours would
             // differ although the shape is right.
             p.beginLinearGradientPattern(x, y, x + 10, y, CqSourceOperator::Over);
             p.addGradientPatternColorStop(red, 0.0);
             p.addGradientPatternColorStop(blue, 1.0);
             p.usePattern();
             // Ends before the fill, so the source chosen by usePattern has to outlast it.
             p.endPattern();
             p.addRectanglePath(x, y, 10, 10);
         }},
        {"text",
         [](CqPainter& p, double x, double y) {
             p.drawText("Text", {x, y, 40, 20}, CqTextProperty());
         }},
        {"text with a result",
         [](CqPainter& p, double x, double y) {
             CqDrawTextResult result;
             result = p.drawText("Text", {x, y, 40, 20}, CqTextProperty(), result);
             result.reset();
         }},
        {"image", [&](CqPainter& p, double x, double y) { p.drawImage(&image, CqDoublePoint(x, y), 0.5); }},
        {"scaled image",
         [&](CqPainter& p, double x, double y) { p.drawImage(&image, CqDoubleRect(x, y, 16, 4), 1.0); }},
        {"picture",
         [&](CqPainter& p, double x, double y) { p.drawPicture(&picture, CqDoublePoint(x, y), 1.0); }},
        {"scaled picture",
         [&](CqPainter& p, double x, double y) { p.drawPicture(&picture, CqDoubleRect(x, y, 16, 4), 1.0); }},
        {"masked",
         [&](CqPainter& p, double x, double y) {
             p.drawMaskedPicture(&picture, &mask, CqDoublePoint(x, y));
         }},
        {"masked and scaled",
         [&](CqPainter& p, double x, double y) {
             p.drawMaskedPicture(&picture, &maskImage, CqDoubleRect(x, y, 16, 16));
         }},
        {"without a mask",
         [&](CqPainter& p, double x, double y) {
             // The method takes pictures as well as images for masks, so a bare nullptr would not
             // tell the compiler which overload is meant.
             p.drawMaskedPicture(&picture, static_cast<CqImage*>(nullptr), CqDoublePoint(x, y));
         }},
        {"masked actions",
         [&](CqPainter& p, double x, double y) {
             p.drawMasked(content, half, {x, y, 8, 8});
         }},
        {"composited actions",
         [&](CqPainter& p, double x, double y) {
             p.drawComposited(content, half, {x, y, 8, 8}, CqCompositionMode::Subtract);
         }},
        {"half of a composition",
         [&](CqPainter& p, double x, double y) {
             // With the first picture missing, the second must still leave something, as an empty
             // canvas fails the last check.
             p.drawCompositedPicture(nullptr, &picture, {x, y, 8, 8}, CqCompositionMode::Subtract);
         }},
        {"translation",
         [](CqPainter& p, double x, double y) {
             // The origin has to be in place before the rotation. Added to the rectangle
             // afterwards, it would be turned by 30 degrees as well.
             p.translate(x, y);
             p.rotate(30);
             p.addRectanglePath(0, 0, 9, 7);
         }},
        {"translation of the path",
         [](CqPainter& p, double x, double y) {
             p.translatePath(x, y);
             // An origin added after this would be stretched too, so it has to go in with the
             // translation.
             p.scalePath(2, 1);
             p.rotatePath(10);
             p.addRectanglePath(0, 0, 9, 7);
         }},
    };
    for (const auto& c : cases) {
        const auto draw = [&](CqPainter& painter, double x, double y) {
            c.draw(painter, x, y);
            // Many cases only build a path, which is painted here, inside and outline. The fill
            // has to keep the path for the stroke.
            painter.fillPreserve();
            painter.stroke();
        };
        Scene scene;
        PixelCanvas ofObject, plain;
        // The temporary painter lives until the end of the statement, so it is there for the whole
        // of `draw`.
        draw(*CqScopedPainter(ofObject.config(), scene.node), 12, 14);
        draw(*CqScopedPainter(plain.config()), 42, 34);
        EXPECT_EQ(ofObject.pixels(), plain.pixels()) << c.name;
        // Two empty canvases would be equal as well, so this makes sure that the case has drawn
        // something.
        EXPECT_NE(ofObject.pixels(), PixelCanvas().pixels()) << c.name;
    }
}

TEST(Painter, findsTheOriginsOfSiblingsAndCousins)
{
    Scene scene;
    CqObject* cousinsParent = addNode(scene.root, {50, 50, 50, 50}, &scene.space);
    // The origins add up along the parents within the space: {1, 2} beside the node gives 20 + 1
    // and 15 + 2, the cousin 50 + 3 and 50 + 4, the node's own child 30 + 1 and 20 + 1. All are
    // asked of one canvas in a row, so an origin found for one object must not be used for
    // another.
    const struct
    {
        CqObject* node;
        CqPoint origin;
    } cases[] = {{scene.node, {30, 20}},
                 {addNode(*scene.node->getParent(), {1, 2, 5, 5}, &scene.space), {21, 17}},
                 {addNode(*cousinsParent, {3, 4, 5, 5}, &scene.space), {53, 54}},
                 {addNode(*scene.node, {1, 1, 5, 5}, &scene.space), {31, 21}},
                 {scene.node->getParent(), {20, 15}}};
    PixelCanvas canvas;
    const auto originOf = [&](CqObject* node) {
        CqScopedPainter painter(canvas.config(), node);
        // The path is only measured, not painted: the top left corner of a rectangle at (0, 0) is
        // the origin itself. It must be dropped afterwards, or the next extents would include it.
        painter->addRectanglePath(0, 0, 1, 1);
        double x, y, right, bottom;
        cairo_path_extents(canvas.context(), &x, &y, &right, &bottom);
        cairo_new_path(canvas.context());
        return CqDoublePoint(x, y);
    };
    for (const auto& c : cases)
        EXPECT_EQ(originOf(c.node), CqDoublePoint(c.origin)) << c.origin.x;

    // Moves the parent by 40, so the node's origin becomes 60 + 10 = 70. The test asks for it only
    // after another pass has been prepared, which leaves painters free to keep origins during a
    // pass.
    scene.node->getParent()->setRect({60, 15, 100, 100});
    CqScopedPainter(canvas.config())->preparePaintConfig();
    EXPECT_EQ(originOf(scene.node), CqDoublePoint(70, 20)) << "in the next pass";
}

TEST(Painter, entersASpaceOnceForAllPaintersInIt)
{
    CqSpace outer, inner;
    outer.setRelativeOrigin({10, 20});
    outer.setXScale(2.0);
    inner.setRelativeOrigin({5, 5});
    inner.setYScale(3.0);

    PixelCanvas canvas;
    // Follows the point (1, 1) to the device, which shows offset and scale together. In `outer` it
    // lands at 10 + 2 * 1 = 12 and 20 + 1 = 21.
    const auto isAt = [&](double x, double y) {
        double atX = 1.0, atY = 1.0;
        cairo_user_to_device(canvas.context(), &atX, &atY);
        return CqDoublePoint(atX, atY) == CqDoublePoint(x, y);
    };
    {
        CqScopedPainter first(canvas.config(), &outer);
        EXPECT_TRUE(isAt(12, 21));
        {
            CqScopedPainter second(canvas.config(), &outer);
            // Entering the space a second time would give 10 + 2 * 12 = 34 instead of 12.
            EXPECT_TRUE(isAt(12, 21));
            CqScopedPainter nested(canvas.config(), &inner);
            // The inner space counts from within the outer one: (1, 1) becomes (5 + 1, 5 + 3) =
            // (6, 8), and that becomes (10 + 2 * 6, 20 + 8) = (22, 28).
            EXPECT_TRUE(isAt(22, 28));
        }
        // The second painter has gone, but the first is still in the space, so it must not have
        // been left.
        EXPECT_TRUE(isAt(12, 21));
        CqSpace copy = outer; // nobody is in it yet
        copy.setRelativeOrigin({0, 0});
        EXPECT_EQ(copy.getRelativeOrigin(), CqPoint(0, 0));
    }
    EXPECT_TRUE(isAt(1, 1));
}

// As a list has them that is zoomed.
TEST(Painter, rectanglesMayHaveAnyLength)
{
    // cairo keeps device coordinates in fixed point with 24 bits before the point, so they end
    // near 8.4 million. At a zoom of 0.5, a length of 1e7 becomes 5e6 and fits, while 1.7e7
    // becomes 8.5e6 and is just beyond. The other values go further.
    for (const double zoom : {0.5, 1.0, 8.0})
        for (const double length : {1e7, 1.7e7, 3e8, 1e12}) {
            PixelCanvas canvas;
            CqScopedPainter painter(canvas.config());
            painter->setColor(red);
            painter->translate(50, 0);
            painter->scale(zoom, zoom);
            // The long side of the first rectangle lies far outside and its near edge on the
            // canvas, at x = 50. Cutting the length down must not move that near edge.
            painter->addRectanglePath(-length, 0, length, 100);
            painter->addRectanglePath(2, -length, 2, 2 * length);
            painter->fill();
            // The second rectangle begins 2 units right of the first one's end: at 51, 52 or 66
            // for the three zooms. The pixels checked are the last of the first rectangle, the
            // last of the gap and the first of the second.
            const int border = 50 + static_cast<int>(2 * zoom);
            EXPECT_EQ(canvas.at(49, 20) + canvas.at(border - 1, 20) + canvas.at(border, 20), "ff0000.ff0000")
                << length << " at " << zoom;
        }
}

TEST(Painter, linesAndCirclesMayHaveAnySize)
{
    for (const double zoom : {0.5, 1.0, 8.0})
        for (const double size : {1e7, 1.7e7, 3e8, 1e12}) {
            SCOPED_TRACE(testing::Message() << size << " at " << zoom);
            PixelCanvas canvas;
            CqScopedPainter painter(canvas.config());
            painter->scale(zoom, zoom);
            painter->setColor(red);
            // Width and start are divided by the zoom, so on the device the line is always 2
            // pixels wide and starts at (50, 50). Only its far end varies.
            painter->setLineWidth(2 / zoom);
            painter->addLinePath(50 / zoom, 50 / zoom, size, 50 / zoom);
            painter->stroke();
            EXPECT_EQ(canvas.at(40, 50) + canvas.at(60, 50), ".ff0000");
            // The radius is so large that the whole canvas lies within the circle, and both pixels
            // must be red.
            painter->addCircleArcPath(50, 50, size, 0, 360);
            painter->fill();
            EXPECT_EQ(canvas.at(10, 10) + canvas.at(90, 20), "ff0000ff0000");
        }
}

TEST(Painter, restoresItsOwnStateWithTheDrawings)
{
    Scene scene;
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config(), scene.node);
    const auto fillAt = [&](double x, double y) {
        painter->addRectanglePath(x, y, 2, 2);
        painter->fill();
    };

    // A painter for an object has to remember whether the current translation already includes the
    // origin, and that must be saved and restored with the rest. Here the outer translation leads
    // to 30 + 10 = 40; adding the origin again would give 70, and forgetting it after the last
    // restore would give 0 instead of 30.
    painter->saveState();
    painter->translate(10, 0);
    painter->setColor(red);
    painter->saveState();
    painter->translate(5, 5);
    painter->setColor(green);
    painter->restoreState();
    // A text call between the restore and the fill has to leave the translation and the colour as
    // they are.
    painter->drawText("", CqDoubleRect(), CqTextProperty());
    fillAt(0, 0); // still moved by the outer translation, which holds the origin
    EXPECT_EQ(canvas.at(40, 20), "ff0000");
    painter->restoreState();
    fillAt(0, 0);
    // Black is the colour from before saveState, and 30 is the plain origin without the
    // translation.
    EXPECT_EQ(canvas.at(30, 20), "000000");
}

// A host may catch that at one chart, and paint the rest of the page.
TEST(Painter, restoresItsStatesWhenTheHostThrows)
{
    PixelCanvas canvas;
    Scene scene;
    scene.space.setRelativeOrigin({5, 5});
    try {
        const CqScopedPainter painter(canvas.config(), scene.node);
        // Leaves two saved states open, each with a clip around the object. The end of the painter
        // has to undo both, even while an exception passes.
        for (int i = 0; i < 2; ++i) {
            painter->saveState();
            painter->addRectanglePath(0, 0, 10, 10);
            painter->clip();
        }
        throw std::runtime_error("no connection");
    } catch (const std::runtime_error&) {
    }
    fillWith(red, {0, 0, 10, 10})(canvas.config());
    // A clip that stayed would keep (0, 0) empty, and a space that stayed would move the square by
    // 5, so that it covered (10, 10).
    EXPECT_EQ(canvas.at(0, 0) + ' ' + canvas.at(10, 10), "ff0000 .");
}

TEST(Painter, keepsItsColourWhenItDrawsImagesAndPictures)
{
    CqImage image = imageOf(green, {0, 0, 10, 10}, 10, 10);
    CqPicture picture = pictureOf(green, {0, 0, 10, 10}, {10, 10});
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    painter->setColor(red);
    // An opacity of 0.2 makes 255 * 0.2 = 51 of the green, which is 33 in hex.
    painter->drawImage(&image, CqDoublePoint(0, 0), 0.2);
    painter->addRectanglePath(5, 0, 10, 10);
    painter->fill();
    painter->drawPicture(&picture, CqDoublePoint(0, 20), 0.2);
    painter->addRectanglePath(5, 20, 10, 10);
    painter->fill();
    // The red square starts at 5 and the drawing ends at 10, so x = 2 shows the drawing alone, 7
    // the overlap and 12 the square alone. The row 5 crosses the image and 25 the picture.
    for (const int y : {5, 25}) {
        EXPECT_EQ(canvas.at(2, y), "003300");
        EXPECT_EQ(canvas.at(7, y), "ff0000");
        EXPECT_EQ(canvas.at(12, y), "ff0000");
    }
}

TEST(Painter, knowsItsStylesByTheirNumbers)
{
    // The index of a row is the number that is cast to each of the style types, so the rows must
    // keep their order. An unknown number falls back to a default, which for the gradient is the
    // source operator and not the first entry. For fill rules this already begins at 2, as cairo
    // has only two.
    const struct
    {
        cairo_fill_rule_t fillRule;
        cairo_antialias_t antialias;
        cairo_line_join_t lineJoin;
        cairo_line_cap_t lineCap;
        cairo_operator_t gradient;
    } styles[] = {{CAIRO_FILL_RULE_WINDING, CAIRO_ANTIALIAS_DEFAULT, CAIRO_LINE_JOIN_MITER,
                   CAIRO_LINE_CAP_BUTT, CAIRO_OPERATOR_CLEAR},
                  {CAIRO_FILL_RULE_EVEN_ODD, CAIRO_ANTIALIAS_NONE, CAIRO_LINE_JOIN_ROUND,
                   CAIRO_LINE_CAP_ROUND, CAIRO_OPERATOR_SOURCE},
                  {CAIRO_FILL_RULE_WINDING, CAIRO_ANTIALIAS_SUBPIXEL, CAIRO_LINE_JOIN_BEVEL,
                   CAIRO_LINE_CAP_SQUARE, CAIRO_OPERATOR_OVER},
                  {CAIRO_FILL_RULE_WINDING, CAIRO_ANTIALIAS_DEFAULT, CAIRO_LINE_JOIN_MITER,
                   CAIRO_LINE_CAP_BUTT, CAIRO_OPERATOR_SOURCE}}; // no such number
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    for (int i = 0; i < static_cast<int>(std::size(styles)); ++i) {
        painter->setFillRule(static_cast<CqFillRule>(i));
        painter->setAntialias(static_cast<CqAntialiasStyle>(i));
        painter->setLineJoin(static_cast<CqLineJoinStyle>(i));
        painter->setLineCap(static_cast<CqLineCapStyle>(i));
        // The operator has to be set as soon as the gradient begins, without waiting for
        // usePattern.
        painter->beginLinearGradientPattern(0, 0, 9, 9, static_cast<CqSourceOperator>(i));
        EXPECT_EQ(cairo_get_fill_rule(canvas.context()), styles[i].fillRule) << i;
        EXPECT_EQ(cairo_get_antialias(canvas.context()), styles[i].antialias) << i;
        EXPECT_EQ(cairo_get_line_join(canvas.context()), styles[i].lineJoin) << i;
        EXPECT_EQ(cairo_get_line_cap(canvas.context()), styles[i].lineCap) << i;
        EXPECT_EQ(cairo_get_operator(canvas.context()), styles[i].gradient) << i;
    }
}

TEST(Painter, takesDashesFromTheLineWidth)
{
    // A dash is four times the line width, 4 * 2.0 = 8.0, and a single length serves for strokes
    // and gaps alike. A dot is as long as the line is wide, with a gap of four widths: 1.5 and 4 *
    // 1.5 = 6.0. At width 0 there must be no dashes, because cairo takes lengths that are all 0 as
    // an error.
    const struct
    {
        CqLineDashStyle style;
        double width;
        std::vector<double> lengths;
    } cases[] = {{CqLineDashStyle::Dash, 2.0, {8.0}},
                 {CqLineDashStyle::Dot, 1.5, {1.5, 6.0}},
                 {CqLineDashStyle::Solid, 2.0, {}},
                 {CqLineDashStyle::Dash, 0.0, {}}};
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    for (const auto& c : cases) {
        // Starts each case with other dashes, so the two cases that expect none show that the old
        // ones were removed.
        painter->setLineDash({1.0, 2.0, 3.0}, 0.5);
        double offset = 0.0;
        cairo_get_dash(canvas.context(), nullptr, &offset);
        EXPECT_EQ(offset, 0.5);
        // The width comes before the style, because the lengths are worked out from it.
        painter->setLineWidth(c.width);
        painter->setLineDash(c.style);
        std::vector<double> lengths(cairo_get_dash_count(canvas.context()));
        cairo_get_dash(canvas.context(), lengths.data(), nullptr);
        EXPECT_EQ(lengths, c.lengths);
    }
    EXPECT_EQ(cairo_status(canvas.context()), CAIRO_STATUS_SUCCESS);
}

TEST(Painter, composesAsItsModesSay)
{
    // The position in the table is the number of the mode, so entries must not be moved. Different
    // modes may share an operator: CAIRO_OPERATOR_DEST_OUT stands at 2 and at 14.
    const cairo_operator_t modes[] = {
        CAIRO_OPERATOR_OVER,       CAIRO_OPERATOR_OVER,       CAIRO_OPERATOR_DEST_OUT,
        CAIRO_OPERATOR_IN,         CAIRO_OPERATOR_XOR,        CAIRO_OPERATOR_CLEAR,
        CAIRO_OPERATOR_SOURCE,     CAIRO_OPERATOR_OVER,       CAIRO_OPERATOR_IN,
        CAIRO_OPERATOR_OUT,        CAIRO_OPERATOR_ATOP,       CAIRO_OPERATOR_DEST,
        CAIRO_OPERATOR_DEST_OVER,  CAIRO_OPERATOR_DEST_IN,    CAIRO_OPERATOR_DEST_OUT,
        CAIRO_OPERATOR_DEST_ATOP,  CAIRO_OPERATOR_XOR,        CAIRO_OPERATOR_ADD,
        CAIRO_OPERATOR_MULTIPLY,   CAIRO_OPERATOR_SCREEN,     CAIRO_OPERATOR_OVERLAY,
        CAIRO_OPERATOR_DARKEN,     CAIRO_OPERATOR_LIGHTEN,    CAIRO_OPERATOR_COLOR_DODGE,
        CAIRO_OPERATOR_COLOR_BURN, CAIRO_OPERATOR_HARD_LIGHT, CAIRO_OPERATOR_SOFT_LIGHT,
        CAIRO_OPERATOR_DIFFERENCE, CAIRO_OPERATOR_EXCLUSION,  CAIRO_OPERATOR_OVER};
    // Both colours are partly transparent and differ in each channel, which helps to tell the
    // operators apart. The squares overlap from 30 to 60, so each colour also appears alone.
    const CqColor below{200, 80, 30, 0.7}, above{40, 160, 250, 0.6};
    for (int i = 0; i < static_cast<int>(std::size(modes)); ++i) {
        PixelCanvas painted, byHand;
        CqScopedPainter painter(painted.config());
        painter->setColor(below);
        painter->addRectanglePath(0, 0, 60, 60);
        painter->fill();
        painter->setCompositionMode(static_cast<CqCompositionMode>(i));
        painter->setColor(above);
        painter->addRectanglePath(30, 30, 60, 60);
        painter->fill();

        cairo_t* context = byHand.context();
        cairo_set_source_rgba(context, 200 / 255.0, 80 / 255.0, 30 / 255.0, 0.7);
        cairo_rectangle(context, 0, 0, 60, 60);
        cairo_fill(context);
        cairo_set_operator(context, modes[i]);
        cairo_set_source_rgba(context, 40 / 255.0, 160 / 255.0, 250 / 255.0, 0.6);
        cairo_rectangle(context, 30, 30, 60, 60);
        cairo_fill(context);
        // All pixels are compared, because operators such as CAIRO_OPERATOR_IN also change what
        // lies outside the shape.
        EXPECT_EQ(painted.pixels(), byHand.pixels()) << "mode " << i;
    }
}

TEST(Painter, sweepsArcsClockwiseAndBack)
{
    // A quarter of a disc fills one of the four squares around its centre.
    const struct
    {
        double start, sweep;
        int x, y;
    } cases[] = {{0, 90, 55, 55},    {0, -90, 55, 45}, {180, 90, 45, 45},
                 {180, -90, 45, 55}, {90, 90, 45, 55}, {3.6e9, 90, 55, 55}};
    for (const auto& c : cases) {
        PixelCanvas canvas;
        CqScopedPainter painter(canvas.config());
        // Starting at the centre makes the joining line a side of the wedge; the fill closes the
        // other side.
        painter->setStartPoint(50, 50);
        painter->joinCircleArcPath(50, 50, 20, c.start, c.sweep);
        painter->fill();
        for (const int x : {45, 55})
            for (const int y : {45, 55})
                EXPECT_EQ(canvas.at(x, y) != ".", x == c.x && y == c.y) << c.start << ' ' << c.sweep;
    }

    // No line leads to an arc of its own.
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    painter->setStartPoint(0, 50);
    // The circle reaches from 30 to 70, so paint at (15, 50) could only come from a line joining
    // the start point to it.
    painter->addCircleArcPath(50, 50, 20, 0, 360);
    painter->stroke();
    EXPECT_EQ(canvas.at(15, 50), ".");
    EXPECT_NE(canvas.at(30, 50), ".");
}

TEST(Painter, leavesTheLinesAsItFoundThem)
{
    PixelCanvas canvas;
    CqScopedPainter outer(canvas.config());
    outer->setLineWidth(5.0);
    {
        CqScopedPainter inner(canvas.config());
        inner->setLineWidth(2.0);
        inner->setLineDash(CqLineDashStyle::Dot);
        inner->setLineCap(CqLineCapStyle::Round);
        inner->setLineJoin(CqLineJoinStyle::Bevel);
    }
    // The outer painter's own width returns, not cairo's default, while the dashes, cap and join
    // it had not touched go back to their initial values.
    EXPECT_EQ(cairo_get_line_width(canvas.context()), 5.0);
    EXPECT_EQ(cairo_get_dash_count(canvas.context()), 0);
    EXPECT_EQ(cairo_get_line_cap(canvas.context()), CAIRO_LINE_CAP_BUTT);
    EXPECT_EQ(cairo_get_line_join(canvas.context()), CAIRO_LINE_JOIN_MITER);
}

TEST(Painter, usesPathsUpOrKeepsThem)
{
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    painter->setColor(red);
    // One path is used three times, in ever thinner layers. Around the edge at x = 10 the green
    // covers 6 to 14 and the blue 9 to 11, so 25 shows the fill, 7 the green and 10 the blue.
    painter->addRectanglePath(10, 10, 30, 30);
    painter->fillPreserve();
    painter->setColor(green);
    painter->setLineWidth(8);
    painter->strokePreserve();
    painter->setColor(blue);
    painter->setLineWidth(2);
    painter->stroke();

    painter->setLineWidth(4);
    painter->setStartPoint(10, 60);
    painter->addLinePath(30, 60);
    painter->addLinePath(30, 80);
    // Draws the slanted side from (30, 80) back to (10, 60), with (20, 70) in its middle.
    painter->closePath();
    // Without this, the joined arc would draw a line from (10, 60) to its start at (80, 70),
    // straight through (45, 65).
    painter->startNewSubPath();
    painter->joinCircleArcPath(70, 70, 10, 0, 360);
    painter->stroke();

    painter->addRectanglePath(60, 10, 30, 30);
    // Keeps the path, so the same rectangle can be filled next.
    painter->clipPreserve();
    painter->fill();
    painter->addRectanglePath(80, 10, 10, 10);
    // Clips add up: only the part common to both rectangles, from (80, 10) to (90, 20), remains
    // for the red. That is why (65, 25) stays blue and (95, 15) empty.
    painter->clip();
    painter->setColor(red);
    painter->addRectanglePath(0, 0, 100, 100);
    painter->fill();
    const struct
    {
        int x, y;
        const char* pixel;
    } cases[] = {{25, 25, "ff0000"}, {7, 25, "00ff00"},  {10, 25, "0000ff"},
                 {20, 70, "0000ff"}, {45, 65, "."},      {80, 70, "0000ff"},
                 {65, 25, "0000ff"}, {85, 15, "ff0000"}, {95, 15, "."}};
    for (const auto& c : cases)
        EXPECT_EQ(canvas.at(c.x, c.y), c.pixel) << c.x << ' ' << c.y;
}

TEST(Painter, scalesImagesAndPicturesIntoRectangles)
{
    CqImage image = imageOf(red, {0, 0, 5, 10}, 10, 10);
    CqPicture picture = pictureOf(green, {0, 0, 5, 10}, {10, 10});
    CqPicture mask = pictureOf(blue, {0, 0, 10, 5}, {10, 10});
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    // Ten by ten becomes 40 by 20, four times as wide and twice as high. The painted half, 5 wide,
    // therefore ends at 20 + 5 * 4 = 40, between the pixels at 37 and 43.
    painter->drawImage(&image, {20, 0, 40, 20}, 0.2);
    painter->drawPicture(&picture, {20, 30, 40, 20}, 0.2);
    // The mask covers the upper half, which ends at 60 + 5 * 2 = 70, so (37, 68) is painted and
    // (22, 72) is not.
    painter->drawMaskedPicture(&picture, &mask, {20, 60, 40, 20});
    // Takes the upper half of the mask from the left half of the picture, which leaves x from 70
    // to 75 and y from 5 to 10. If it were scaled by 2, the rest would reach from 10 to 20 and
    // cover (72, 12).
    painter->drawCompositedPicture(&picture, &mask, {70, 0, 20, 20},
                                   CqCompositionMode::Subtract); // not scaled
    const struct
    {
        int x, y;
        const char* pixel;
    } cases[] = {{18, 10, "."}, {22, 10, "330000"}, {37, 10, "330000"}, {43, 10, "."}, {22, 18, "330000"},
                 {18, 40, "."}, {22, 40, "003300"}, {37, 48, "003300"}, {43, 40, "."}, {22, 52, "."},
                 {18, 65, "."}, {22, 65, "00ff00"}, {37, 68, "00ff00"}, {22, 72, "."}, {72, 7, "00ff00"},
                 {72, 2, "."},  {77, 7, "."},       {72, 12, "."}};
    for (const auto& c : cases)
        EXPECT_EQ(canvas.at(c.x, c.y), c.pixel) << c.x << ' ' << c.y;
    EXPECT_NE(canvas.at(40, 10), ".") << "enlarged images have soft edges";
}

TEST(Painter, drawsNothingWithoutAnAreaAndGoesOn)
{
    CqImage image = imageOf(red, {0, 0, 10, 10}, 10, 10);
    CqPicture picture = pictureOf(red, {0, 0, 10, 10}, {10, 10});
    CqPicture empty;
    CqSpace flat;
    flat.setYScale(0.0);
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    painter->setColor(red);
    // Fitting a picture into such a rectangle means a scale of 0 or nearly 0. cairo treats a scale
    // that cannot be inverted as an error that stays with the context, which would silence all the
    // drawing below.
    for (const CqDoubleRect rect :
         {CqDoubleRect(10, 10, 0, 20), CqDoubleRect(10, 10, 20, 0), CqDoubleRect(10, 10, 1e-9, 20)}) {
        painter->drawImage(&image, rect, 1.0);
        painter->drawPicture(&picture, rect, 1.0);
        painter->drawMaskedPicture(&picture, &image, rect);
        painter->drawCompositedPicture(&picture, &picture, rect, CqCompositionMode::Over);
    }
    painter->drawPicture(&empty, CqDoublePoint(), 1.0);
    painter->drawPicture(nullptr, CqDoublePoint(), 1.0);
    // cairo reports an error for a relative line without a current point, so the painter has to
    // leave it out.
    painter->addRelativeLinePath(5, 5); // from nowhere
    fillWith(red, {0, 0, 50, 50})(canvas.config());
    // The flat space and the flattened circle below must not change anything from here on.
    const auto before = canvas.pixels();
    {
        CqScopedPainter inFlatSpace(canvas.config(), &flat);
        inFlatSpace->setColor(blue);
        inFlatSpace->addRectanglePath(0, 0, 50, 50);
        inFlatSpace->fill();
        inFlatSpace->drawText("text", {0, 0, 50, 50}, CqTextProperty());
    }
    painter->saveState();
    painter->scale(1.0, 0.0); // a circle of no height, filled as an ellipse is
    // cairo does not restore the path with the state, so the circle is still there for the blue
    // fill. It is squeezed to a line by then; a scale that was merely ignored would leave a blue
    // disc on the red square.
    painter->addCircleArcPath(25, 25, 20, 0, 360);
    painter->restoreState();
    painter->setColor(blue);
    painter->fill();
    EXPECT_EQ(canvas.pixels(), before);

    painter->addRectanglePath(60, 60, 10, 10);
    painter->fill();
    EXPECT_EQ(canvas.at(65, 65), "0000ff");
}

// A transformation with NaN or infinity has to switch drawing off until the state is restored, and
// must leave the context without an error. Image, PDF and SVG surfaces are all tried, as each has
// its own way to handle what is drawn.
TEST(Painter, goesOnAfterATurnOrAMoveByNoNumber)
{
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    constexpr double infinite = std::numeric_limits<double>::infinity();
    const std::function<void(CqPainter&)> cases[] = {
        [](CqPainter& painter) { painter.rotate(nan); },
        [](CqPainter& painter) { painter.rotate(-infinite); },
        [](CqPainter& painter) { painter.translate(nan, 0); },
        [](CqPainter& painter) { painter.translate(0, infinite); },
        [](CqPainter& painter) { painter.rotatePath(infinite); },
        [](CqPainter& painter) { painter.translatePath(-infinite, infinite); },
    };
    // Drops the output of the documents, as only the status of their contexts is checked.
    const auto ignore = [](void*, const unsigned char*, unsigned) { return CAIRO_STATUS_SUCCESS; };
    for (const auto& transform : cases)
        for (cairo_surface_t* const surface :
             {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 100, 100),
              cairo_pdf_surface_create_for_stream(ignore, nullptr, 100, 100),
              cairo_svg_surface_create_for_stream(ignore, nullptr, 100, 100)}) {
            PixelCanvas canvas(surface);
            CqScopedPainter painter(canvas.config());
            painter->saveState();
            for (int i = 0; i < 100; ++i) // the slices of a total of 0
                transform(*painter);
            painter->addRectanglePath(0, 0, 50, 50);
            painter->fill();
            painter->addCircleArcPath(25, 25, 20, 0, 360);
            painter->restoreState();
            // The circle was added under the broken transformation, so nothing of it may appear
            // even though the state is restored by now.
            painter->stroke();
            EXPECT_EQ(cairo_status(canvas.context()), CAIRO_STATUS_SUCCESS);
            if (cairo_surface_get_type(surface) != CAIRO_SURFACE_TYPE_IMAGE)
                continue;
            const std::vector<unsigned char> pixels = canvas.pixels();
            // Every byte is 0, alpha included, so neither the rectangle nor the circle has been
            // painted.
            EXPECT_EQ(std::ranges::count(pixels, 0), std::ssize(pixels));
            painter->addRectanglePath(60, 60, 10, 10);
            painter->fill();
            EXPECT_EQ(canvas.at(65, 65), "000000");
        }
}

TEST(Painter, keepsOneGradientAtATime)
{
    PixelCanvas canvas;
    CqScopedPainter painter(canvas.config());
    painter->usePattern(); // none yet
    painter->addGradientPatternColorStop(red, 0.0);
    for (const CqColor color : {red, blue}) { // the leak check sees the first one if it stays
        // The second round begins a gradient while the first is still open, so the painter must
        // release the old one and go on with the new one, whose blue appears below.
        painter->beginLinearGradientPattern(0, 0, 10, 0, CqSourceOperator::Source);
        painter->addGradientPatternColorStop(color, 0.0);
    }
    painter->usePattern();
    painter->endPattern();
    // Ending again, with no gradient left, must do nothing.
    painter->endPattern();
    painter->addRectanglePath(0, 0, 10, 10);
    painter->fill();
    EXPECT_EQ(canvas.at(5, 5), "0000ff");
}

TEST(Painter, ignoresDrawingWithoutATarget)
{
    std::unique_ptr<CqPaintConfig, void (*)(CqPaintConfig*)> unprepared(cqCreatePainterConfig(nullptr),
                                                                        cqDestroyPainterConfig);
    CqPicture picture = pictureOf(red, {0, 0, 10, 10}, {10, 10});
    // Tries no config at all and then one that was never prepared. With no target there are no
    // pixels to compare, so beyond the validity the test only asks that each call returns, even
    // with a scale of 0.
    for (CqPaintConfig* config : {static_cast<CqPaintConfig*>(nullptr), unprepared.get()}) {
        CqScopedPainter painter(config);
        EXPECT_FALSE(painter->isPaintConfigValid());
        painter->beginLinearGradientPattern(0, 0, 10, 0, CqSourceOperator::Source);
        painter->addGradientPatternColorStop(red, 0.0);
        painter->usePattern();
        painter->addRectanglePath(0, 0, 10, 10);
        painter->fill();
        painter->scale(0.0, 0.0);
        painter->drawPicture(&picture, CqDoubleRect(0, 0, 5, 5), 1.0);
        painter->drawText("text", {0, 0, 50, 50}, CqTextProperty());
    }
}
