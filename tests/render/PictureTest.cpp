#include "render/CqPicture.h"

#include "render/CqPictureHelper_CAIRO.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

namespace
{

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
    PixelCanvas canvas;
    cairo_set_source_surface(canvas.context(), picture.getPainterInfo()->surface, 0, 0);
    cairo_paint(canvas.context());
    return canvas.at(x, y) != ".";
}

} // namespace

TEST(Picture, keepsOnlyItsLastRecording)
{
    CqPicture picture;
    EXPECT_EQ(picture.getSize(), CqDoubleSize());
    picture.registerPaintAction(fillRect(0, 0, 10, 10), {120, 40});
    EXPECT_EQ(picture.getSize(), CqDoubleSize(120, 40));
    EXPECT_TRUE(covers(picture, 5, 5));

    picture.registerPaintAction(fillRect(20, 0, 10, 10), {60, 30});
    const CqPicture copy = picture;
    picture.registerPaintAction({}, {1, 1});
    EXPECT_EQ(picture.getSize(), CqDoubleSize(60, 30));
    EXPECT_FALSE(covers(picture, 5, 5));
    EXPECT_TRUE(covers(picture, 25, 5));

    picture = CqPicture();
    EXPECT_TRUE(covers(copy, 25, 5));
}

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
