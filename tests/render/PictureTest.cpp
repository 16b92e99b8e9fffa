/*
 * Checks recorded pictures in two ways. Some tests replay a recording on a pixel canvas and ask
 * whether single pixels are covered. The others draw into an SVG or PDF held in a string and
 * search its text for marks of images, masks, groups and blend modes. Both kinds of surface are
 * driven through a PixelCanvas, so a painter sees the same configuration whichever it draws on.
 */
#include "render/CqPicture.h"

#include "render/CqImage.h"
#include "render/CqPictureHelper_CAIRO.h"
#include "render/CqScopedPainter.h"
#include "render/PixelCanvas.h"

#include <cairo-pdf.h>
#include <cairo-svg.h>
#include <gtest/gtest.h>

namespace
{

// The numbers are captured by value, so the action can be kept and run after this call has
// returned. No colour is set: a new cairo context paints in opaque black, which PixelCanvas reads
// as "000000" and not as ".".
std::function<void(CqPaintConfig*)> fillRect(double x, double y, double width, double height)
{
    return [=](CqPaintConfig* config) {
        cairo_rectangle(config->cairo->context, x, y, width, height);
        cairo_fill(config->cairo->context);
    };
}

/// Whether the replayed recording covers the pixel.
bool covers(const CqPicture& picture, int x, int y)
{
    // The canvas is transparent and 100 x 100, and at() checks no bounds, so x and y must lie
    // between 0 and 99.
    PixelCanvas canvas;
    cairo_set_source_surface(canvas.context(), picture.getPainterInfo()->surface, 0, 0);
    cairo_paint(canvas.context());
    return canvas.at(x, y) != ".";
}

// Cairo hands over its output in pieces, so each one is added behind the last. The length is
// passed on because the bytes of a PNG or PDF may contain zeros.
cairo_status_t append(void* text, const unsigned char* data, unsigned int length)
{
    static_cast<std::string*>(text)->append(reinterpret_cast<const char*>(data), length);
    return CAIRO_STATUS_SUCCESS;
}

/// What a document of 300 x 200 says of a drawing.
std::string documentOf(decltype(cairo_svg_surface_create_for_stream)* create,
                       const std::function<void(CqPainter&)>& draw)
{
    // Declared before the document, so it is destroyed after it: the surface keeps a pointer to
    // this string for as long as it lives.
    std::string text;
    PixelCanvas document(create(append, &text, 300, 200));
    // The scoped painter is a temporary that ends with this statement, before the surface is
    // finished.
    draw(*CqScopedPainter(document.config()));
    // Cairo writes the rest of a document only when its surface is finished. Without this, the
    // text returned would be incomplete.
    cairo_surface_finish(document.surface());
    return text;
}

int countOf(const std::string& mark, const std::string& document)
{
    int found = 0;
    // The search goes on one character behind the start of the last match, so overlapping marks
    // count too: "aa" is found twice in "aaa".
    for (std::size_t at = document.find(mark); at != document.npos; at = document.find(mark, at + 1))
        ++found;
    return found;
}

/// A black one.
CqImage makeImage(int size)
{
    std::string png;
    PixelCanvas pixels(size, size);
    fillRect(0, 0, size, size)(pixels.config());
    cairo_surface_write_to_png_stream(pixels.surface(), append, &png);
    return {reinterpret_cast<const unsigned char*>(png.data()), png.size()};
}

} // namespace

// What a document says of opacity reaches as far as the page, in the units of the image itself: a large one
// that is drawn small would be cut off.
TEST(Picture, showsTranslucentImagesWholeInSvgs)
{
    // Both ways show 1000 pixels at a twentieth, 50 units wide: one through the target rectangle,
    // the other through the painter's scale. A mask of 300 x 200 in units of the image would cover
    // only 15 x 10 of that.
    CqImage image = makeImage(1000);
    const std::function<void(CqPainter&)> ways[] = {[&](CqPainter& painter) {
                                                        painter.drawImage(&image, {10, 10, 50, 50}, 0.5);
                                                    },
                                                    [&](CqPainter& painter) {
                                                        painter.scale(0.05, 0.05);
                                                        painter.drawImage(&image, CqDoublePoint(10, 10), 0.5);
                                                    }};
    for (const auto& draw : ways) {
        const std::string svg = documentOf(cairo_svg_surface_create_for_stream, draw);
        EXPECT_NE(svg.find("<image"), std::string::npos);
        EXPECT_EQ(svg.find("mask="), std::string::npos);
    }
}

// A hundred watermarks would be a hundred images.
TEST(Picture, storesTranslucentImagesOnceForEachOpacity)
{
    CqImage image = makeImage(30);
    const auto draw = [&image](CqPainter& painter) {
        for (const double opacity : {0.5, 0.25, 0.5})
            painter.drawImage(&image, CqDoublePoint(), opacity);
    };
    // Three recordings with the same content, each in a picture that dies at the end of its pass,
    // before the document is finished. Equal images have to be recognised across recordings, not
    // just within one.
    const auto drawRecorded = [&draw](CqPainter& painter) {
        for (int i = 0; i < 3; ++i) {
            CqPicture picture;
            picture.registerPaintAction([&](CqPaintConfig* config) { draw(*CqScopedPainter(config)); },
                                        {30, 30});
            painter.drawPicture(&picture, CqDoublePoint(), 1.0);
        }
    };
    // Three drawings but two different opacities: the second 0.5 has to refer to the image stored
    // for the first.
    EXPECT_EQ(countOf("<image", documentOf(cairo_svg_surface_create_for_stream, draw)), 2);
    // Each with its mask.
    EXPECT_EQ(countOf("/Subtype /Image", documentOf(cairo_pdf_surface_create_for_stream, drawRecorded)), 4);
}

// Only a group has an opacity in a PDF, and a picture was stored without one.
TEST(Picture, isAsFaintInAPdfAfterItWasDrawnWhole)
{
    CqPicture picture;
    picture.registerPaintAction(fillRect(0, 0, 40, 40), {72, 36});
    const auto countGroups = [&picture](const std::vector<double>& opacities) {
        return countOf("/S /Transparency",
                       documentOf(cairo_pdf_surface_create_for_stream, [&](CqPainter& painter) {
                           for (const double opacity : opacities)
                               painter.drawPicture(&picture, CqDoublePoint(), opacity);
                       }));
    };
    // Drawing at 1.0 needs no group of its own, and it must not leave behind a stored picture that
    // the drawing at 0.5 then uses without its group. Either mistake would make the counts differ.
    EXPECT_EQ(countGroups({1.0, 0.5}), countGroups({0.5}));
}

// Readers of PDFs blend a part with all of the page, and what lies beside it gets lost.
TEST(Picture, isComposedOfPixelsInPdfs)
{
    CqPicture below, above;
    below.registerPaintAction(fillRect(0, 0, 40, 40), {72, 36});
    above.registerPaintAction(fillRect(20, 0, 40, 40), {72, 36});
    const auto compose = [&](double zoom) {
        return documentOf(cairo_pdf_surface_create_for_stream, [&](CqPainter& painter) {
            painter.scale(zoom, zoom);
            painter.drawCompositedPicture(&below, &above, {0, 0, 72, 36}, CqCompositionMode::Screen);
        });
    };
    // With the blend mode absent from the document, the blending must have been done before the
    // result was stored.
    EXPECT_EQ(compose(1.0).find("/Screen"), std::string::npos);
    // 72 points are an inch, so the picture becomes 300 pixels wide at zoom 1 and 600 at zoom 2,
    // where it covers 144 points. At zoom 10 it would cover 720 points of a page that has 300.
    EXPECT_NE(compose(1.0).find("/Width 300"), std::string::npos) << "of an inch";
    EXPECT_NE(compose(2.0).find("/Width 600"), std::string::npos);
    EXPECT_NE(compose(10.0).find("/Subtype /Image"), std::string::npos) << "only what is on the page";
}

TEST(Picture, keepsOnlyItsLastRecording)
{
    CqPicture picture;
    EXPECT_EQ(picture.getSize(), CqDoubleSize());
    picture.registerPaintAction(fillRect(0, 0, 10, 10), {120, 40});
    EXPECT_EQ(picture.getSize(), CqDoubleSize(120, 40));
    EXPECT_TRUE(covers(picture, 5, 5));

    picture.registerPaintAction(fillRect(20, 0, 10, 10), {60, 30});
    const CqPicture copy = picture;
    // An empty action records nothing: size and content of the recording before it stay, and {1,
    // 1} is ignored.
    picture.registerPaintAction({}, {1, 1});
    EXPECT_EQ(picture.getSize(), CqDoubleSize(60, 30));
    EXPECT_FALSE(covers(picture, 5, 5));
    EXPECT_TRUE(covers(picture, 25, 5));

    // The copy has to keep the recording alive by itself once the picture it came from is
    // replaced.
    picture = CqPicture();
    EXPECT_TRUE(covers(copy, 25, 5));
}

// The size asked for and the extent of what was drawn are separate answers. The rectangle spans 3
// to 23 across and 4 to 14 down: a size of 100 x 100 leaves it whole at 20 x 10, a width of 13
// cuts it to 10 x 10, and an empty size leaves nothing.
TEST(Picture, holdsNothingOutsideItsSize)
{
    const struct
    {
        CqDoubleSize size;
        CqDoubleSize drawn;
    } cases[] = {{{100, 100}, {20, 10}}, {{13, 100}, {10, 10}}, {{}, {}}};
    for (const auto& c : cases) {
        CqPicture picture;
        picture.registerPaintAction(fillRect(3, 4, 20, 10), c.size);
        EXPECT_EQ(picture.getSize(), c.size);
        EXPECT_EQ(CqPictureHelper_CAIRO().obtainPictureSize(picture.getPainterInfo()), c.drawn);
    }
}

// The inner recording is complete before the outer one, yet it is the one that stays. The outer
// action goes on drawing afterwards, so its configuration must remain usable although the picture
// already holds something else.
TEST(Picture, mayBeRecordedAgainWhileItRecords)
{
    CqPicture picture;
    picture.registerPaintAction(
        [&](CqPaintConfig* config) {
            picture.registerPaintAction(fillRect(0, 0, 5, 5), {50, 50});
            fillRect(10, 10, 5, 5)(config);
        },
        {20, 20});
    EXPECT_EQ(picture.getSize(), CqDoubleSize(50, 50));
    EXPECT_TRUE(covers(picture, 2, 2));
    EXPECT_FALSE(covers(picture, 12, 12));
}
