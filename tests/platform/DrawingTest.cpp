/*
 * Copies pixels between device contexts and reads them back, then checks which rectangle a window
 * reports as due for painting. There is no fixture here, so each test frees its own contexts or
 * window.
 */
#include "platform/CqDesktop.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

TEST(DeviceContext, copiesABlockToItsPlace)
{
    PixelCanvas from(20, 20), to(20, 20);
    cairo_set_source_rgb(from.context(), 1, 0, 0);
    cairo_rectangle(from.context(), 5, 6, 2, 2);
    cairo_fill(from.context());
    const HDC source = CqDesktop::createDeviceContext(from.surface());
    const HDC target = CqDesktop::createDeviceContext(to.surface());
    // The red square is 2 by 2, but only its left column is copied, to (10,12) and (10,13).
    EXPECT_TRUE(BitBlt(target, 10, 12, 1, 2, source, 5, 6, SRCCOPY));
    EXPECT_EQ(to.at(10, 13), "ff0000");
    EXPECT_EQ(to.at(11, 13), "."); // beside the block
    EXPECT_EQ(to.at(9, 13), ".");

    const HDC empty = CreateCompatibleDC(target);
    EXPECT_FALSE(BitBlt(target, 0, 0, 5, 5, empty, 0, 0, SRCCOPY));
    // Cairo images can be at most 32767 pixels wide.
    EXPECT_EQ(CreateCompatibleBitmap(target, 40000, 1), nullptr);
    for (const HDC context : {source, target, empty})
        DeleteDC(context);
}

TEST(Window, collectsWhatIsInvalidInsideIt)
{
    const HWND window = CqDesktop::createWindow(100, 80);
    const auto paint = [&] {
        PAINTSTRUCT paint{};
        EXPECT_TRUE(BeginPaint(window, &paint));
        EndPaint(window, &paint);
        const RECT& r = paint.rcPaint;
        return std::to_string(r.left) + ' ' + std::to_string(r.top) + ' ' + std::to_string(r.right) + ' '
            + std::to_string(r.bottom);
    };
    EXPECT_EQ(paint(), "0 0 100 80");
    // The first painting left nothing invalid.
    EXPECT_EQ(paint(), "0 0 0 0");
    for (const RECT& rect : {RECT{10, 10, 20, 20}, RECT{50, 5, 60, 12}, RECT{200, 200, 300, 300}})
        InvalidateRect(window, &rect, false);
    // One rectangle around both: the smallest left and top, the largest right and bottom. The
    // third lies outside the window and adds nothing.
    EXPECT_EQ(paint(), "10 5 60 20");
    const RECT beyond{-5, 70, 300, 300};
    InvalidateRect(window, &beyond, false);
    EXPECT_EQ(paint(), "0 70 100 80");
    CqDesktop::destroyWindow(window);

    EXPECT_EQ(BeginPaint(nullptr, nullptr), nullptr);
}
