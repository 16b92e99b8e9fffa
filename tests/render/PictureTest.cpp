#include "render/CqPicture.h"

#include "render/CqPaintConfig.h"
#include "render/CqPictureHelper_CAIRO.h"

#include <gtest/gtest.h>

#include <cstdint>

#include <cairo.h>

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
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 1, 1);
    cairo_t* context = cairo_create(surface);
    cairo_set_source_surface(context, picture.getPainterInfo()->surface, -x, -y);
    cairo_paint(context);
    cairo_destroy(context);
    cairo_surface_flush(surface);
    const bool isCovered =
        *reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface)) != 0;
    cairo_surface_destroy(surface);
    return isCovered;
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
