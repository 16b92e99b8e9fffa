/*
 * Runs paint passes for windows, printers, a caller's device context, documents and images, and
 * checks the pixels, bytes and flags they leave. A config carries the state from one pass to the
 * next: a test sets destination and target, runPass prepares, draws and finishes, and the results
 * are read afterwards. Several tests put one config through a failure and then ask the next pass
 * to succeed.
 */
#include "platform/CqDesktop.h"
#include "render/CqImage.h"
#include "render/CqPicture.h"
#include "render/CqPixelCache.h"
#include "render/CqScopedPainter.h"
#include "render/PixelCanvas.h"
#include "scene/CqObject.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>

namespace
{

constexpr CqColor red{255, 0, 0};
constexpr CqColor green{0, 255, 0};

// Being a type and not a function pointer, it lets a Config be made from the raw pointer alone.
struct DestroyConfig
{
    void operator()(CqPaintConfig* config) const { cqDestroyPainterConfig(config); }
};
using Config = std::unique_ptr<CqPaintConfig, DestroyConfig>;

Config newConfig(CqPaintDestination destination = CqPaintDestination::Window)
{
    Config config(cqCreatePainterConfig(nullptr));
    config->destination = destination;
    return config;
}

/// Prepares, fills all with a colour and finishes.
void runPass(CqPaintConfig* config, CqColor color)
{
    CqScopedPainter painter(config);
    painter->preparePaintConfig();
    // A context in an error state reports no useful line width, so only a working one is checked.
    // cairo itself starts with 2.0, so 1.0 must come from the preparation.
    if (painter->isPaintConfigValid() && cairo_status(config->cairo->context) == CAIRO_STATUS_SUCCESS) {
        EXPECT_EQ(cairo_get_line_width(config->cairo->context), 1.0);
    }
    painter->setColor(color);
    // Reaches 49990 in both directions, which covers even the outputs here that are 40000 wide.
    painter->addRectanglePath(-10, -10, 50000, 50000);
    painter->fill();
    painter->finishPaintConfig();
}

struct Window
{
    Window(int width, int height) : handle(CqDesktop::createWindow(width, height)) {}
    // Two copies would destroy the same handle.
    Window(const Window&) = delete;
    ~Window() { CqDesktop::destroyWindow(handle); }
    std::string at(int x, int y) { return pixelAt(CqDesktop::getPixels(handle), x, y); }
    void paint(const Config& config, CqColor color)
    {
        // Has to be set for each pass, because a pass leaves it null.
        config->target.window = handle;
        runPass(config.get(), color);
    }
    HWND handle;
};

/// An image as the output of a pass, in a buffer.
struct ImageOutput
{
    // The config keeps the addresses of `buffer` and `size`, so the object must stay where it is.
    // Its unique_ptr member already forbids copies.
    ImageOutput(CqPaintDestination destination, int width, int height) : config(newConfig(destination))
    {
        config->cairo->surfaceWidth = width;
        config->cairo->surfaceHeight = height;
        config->target.memory = {&buffer, &size};
    }
    ~ImageOutput() { std::free(buffer); }
    std::string text() const
    {
        // The length comes from `size`, since image data may contain zero bytes.
        return {reinterpret_cast<const char*>(buffer), static_cast<std::size_t>(size)};
    }
    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    Config config;
};

} // namespace

TEST(PaintPass, repaintsOnlyWhatIsInvalid)
{
    Window window(200, 100);
    const Config config = newConfig();
    window.paint(config, red);
    EXPECT_EQ(config->paintRect, CqRect(0, 0, 200, 100));

    // RECT holds edges while CqRect holds a corner and a size: 110 - 10 = 100 wide and 70 - 20 =
    // 50 high.
    const RECT part{10, 20, 110, 70};
    InvalidateRect(window.handle, &part, false);
    window.paint(config, green);
    EXPECT_EQ(config->paintRect, CqRect(10, 20, 100, 50));
    // The first two points are the first and last pixel inside the part; the other four lie one
    // pixel beyond each side. The right and bottom edges, 110 and 70, are already outside.
    const struct
    {
        int x, y;
        const char* pixel;
    } cases[] = {{10, 20, "00ff00"}, {109, 69, "00ff00"}, {9, 40, "ff0000"},
                 {50, 19, "ff0000"}, {110, 40, "ff0000"}, {50, 70, "ff0000"}};
    for (const auto& c : cases)
        EXPECT_EQ(window.at(c.x, c.y), c.pixel) << c.x << ' ' << c.y;

    EXPECT_EQ(config->target.window, nullptr);
    window.paint(config, red); // nothing is invalid
    EXPECT_EQ(config->paintRect, CqRect());
    EXPECT_EQ(window.at(50, 50), "00ff00");

    InvalidateRect(window.handle, &part, false);
    // With an alpha of 0 the fill leaves no trace, so the green of the earlier pass would still
    // show if the pass did not clear the invalid part.
    window.paint(config, {0, 0, 0, 0.0});
    EXPECT_EQ(window.at(50, 50), "000000") << "what nobody paints is black";
}

TEST(PaintPass, growsTheBackBufferWithTheWindow)
{
    Window window(300, 200);
    const Config config = newConfig();
    // A buffer that is large enough stays, as at 250 by 150. One that is too small in either
    // direction gives way to one of exactly the window's size: at 400 by 150 the height falls from
    // 200 to 150.
    const struct
    {
        int width, height;
        CqSize buffer;
    } cases[] = {
        {300, 200, {300, 200}}, {250, 150, {300, 200}}, {400, 150, {400, 150}}, {400, 160, {400, 160}}};
    for (const auto& c : cases) {
        CqDesktop::resizeWindow(window.handle, c.width, c.height);
        window.paint(config, red);
        EXPECT_EQ(CqSize(config->cairo->surfaceWidth, config->cairo->surfaceHeight), c.buffer);
        EXPECT_EQ(window.at(c.width - 1, c.height - 1), "ff0000");
    }
}

TEST(PaintPass, recoversWhateverHappenedToTheDrawing)
{
    Window window(100, 100);
    const Config config = newConfig();
    // Paints two colours in turn, so that pixels left from an earlier pass cannot pass for
    // success. It ends with green, which makes the red of the next call a change again.
    const auto isPainted = [&] {
        InvalidateRect(window.handle, nullptr, false);
        window.paint(config, red);
        const bool isRed = window.at(50, 50) == "ff0000" && !config->hasFailed;
        InvalidateRect(window.handle, nullptr, false);
        window.paint(config, green);
        return isRed && window.at(50, 50) == "00ff00";
    };
    EXPECT_TRUE(isPainted());

    // Between the passes, drawing reaches the back buffer.
    cairo_scale(config->cairo->context, 0.5, 0.5);
    cairo_rectangle(config->cairo->context, 0, 0, 1, 1);
    // At half scale this clip is half a pixel wide, so (50, 50) changes only if the next pass
    // drops the clip.
    cairo_clip(config->cairo->context);
    EXPECT_TRUE(isPainted());
    // cairo rejects a scale of 0, and a context keeps its first error for good. The next pass can
    // succeed only with a new context.
    cairo_scale(config->cairo->context, 0.0, 0.0);
    EXPECT_TRUE(isPainted());

    // An error while painting, and a window that no memory can hold.
    config->target.window = window.handle;
    InvalidateRect(window.handle, nullptr, false);
    // Lives to the end of the test, so other passes on the same config run while it exists, and it
    // must still work after the context it began with has failed.
    CqScopedPainter painter(config.get());
    painter->preparePaintConfig();
    painter->setColor(red);
    painter->addRectanglePath(0, 0, 100, 100);
    painter->fill();
    // The error comes after the fill, so finishing has red pixels to show as well as a failure to
    // report.
    cairo_scale(config->cairo->context, 0.0, 0.0);
    painter->finishPaintConfig();
    EXPECT_TRUE(config->hasFailed);
    EXPECT_EQ(window.at(50, 50), "ff0000") << "what was drawn before is shown";
    EXPECT_TRUE(isPainted());
    // A side of a cairo image surface may have at most 32767 pixels; the width is the obstacle
    // here, not the amount of memory.
    CqDesktop::resizeWindow(window.handle, 40000, 10);
    window.paint(config, red);
    EXPECT_TRUE(config->hasFailed);
    // If the failed size were remembered as that of the buffer, 100 by 100 would seem to fit into
    // it.
    CqDesktop::resizeWindow(window.handle, 100, 100);
    EXPECT_TRUE(isPainted());

    // A pass that nobody finished, and one for an image in between.
    config->target.window = window.handle;
    InvalidateRect(window.handle, nullptr, false);
    painter->preparePaintConfig();
    EXPECT_TRUE(isPainted());
    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    // The same config now serves an image and then the window again, so nothing of the image may
    // be taken for the window's back buffer.
    config->destination = CqPaintDestination::Png;
    config->target.memory = {&buffer, &size};
    runPass(config.get(), red);
    std::free(buffer);
    config->destination = CqPaintDestination::Window;
    EXPECT_TRUE(isPainted());
}

// The first pass fills the cache, then a part is marked as changed and its repainting throws. The
// exception also skips finishPaintConfig, so the last pass follows an unfinished one. It must
// paint the changed part again, in which (30, 30) lies.
TEST(PaintPass, keepsNoPixelsOfAPictureInWhichTheHostHasThrown)
{
    Window window(100, 100);
    const Config config = newConfig();
    CqObject node;
    node.setRect({0, 0, 100, 100});
    CqPixelCache pixels;
    const auto show = [&](bool isThrowing) {
        config->target.window = window.handle;
        InvalidateRect(window.handle, nullptr, false);
        const CqScopedPainter painter(config.get());
        painter->preparePaintConfig();
        pixels.show(config.get(), node, node.getRect(), node.getRect(), [&](CqRect dirty) {
            if (isThrowing)
                throw std::runtime_error("no connection");
            painter->setColor(red);
            painter->addRectanglePath(dirty);
            painter->fill();
        });
        painter->finishPaintConfig();
    };
    show(false);
    pixels.addChange({10, 10, 50, 50});
    EXPECT_THROW(show(true), std::runtime_error);
    show(false);
    EXPECT_EQ(window.at(30, 30), "ff0000");
}

// The window is 50 by 40, so (49, 39) is its last pixel, and (50, 39) must stay untouched although
// the fill goes far beyond it.
TEST(PaintPass, paintsAllOfTheWindowIntoTheCallersContext)
{
    Window window(50, 40);
    PixelCanvas canvas(100, 100);
    const HDC context = CqDesktop::createDeviceContext(canvas.surface());
    const Config config = newConfig();
    config->target.callerContext = context;
    window.paint(config, red);
    // The pass only clears `callerContext`; deleting the context remains the caller's task.
    DeleteDC(context);
    EXPECT_EQ(canvas.at(49, 39), "ff0000");
    EXPECT_EQ(canvas.at(50, 39), ".");
    EXPECT_EQ(config->target.callerContext, nullptr);

    EXPECT_EQ(window.at(5, 5), "000000"); // its own paint is still to come
    window.paint(config, green);
    EXPECT_EQ(window.at(5, 5), "00ff00");
}

TEST(PaintPass, drawsOnThePageOfAPrinter)
{
    PixelCanvas page;
    const HDC printer = CqDesktop::createDeviceContext(page.surface());
    const Config config = newConfig(CqPaintDestination::Printer);
    // Unlike ImageOutput, this sets no surface size, so the pass has to do without one.
    config->target.targetContext = printer;
    runPass(config.get(), red);
    EXPECT_FALSE(config->hasFailed);
    DeleteDC(printer);
    EXPECT_EQ(page.at(99, 99), "ff0000");
}

TEST(PaintPass, writesDocumentsAndImages)
{
    // Each format is known by its first bytes. In the PNG case the hex escape ends before the P,
    // which is no hex digit.
    const struct
    {
        CqPaintDestination destination;
        const char* start;
    } cases[] = {{CqPaintDestination::Pdf, "%PDF"},
                 {CqPaintDestination::Png, "\x89PNG"},
                 {CqPaintDestination::Svg, "<?xml"},
                 {CqPaintDestination::Jpeg, "\xff\xd8"}};
    for (const auto& c : cases) {
        ImageOutput output(c.destination, 30, 20);
        std::string written(5, ' ');
        // Captures by reference, so it also judges the text assigned to `written` later.
        const auto startsRight = [&] { return written.starts_with(c.start); };

        output.config->target.file = std::tmpfile();
        runPass(output.config.get(), red);
        EXPECT_FALSE(output.config->hasFailed) << c.start;
        // The pass must leave the file open, because the test reads it back and closes it.
        std::rewind(output.config->target.file);
        EXPECT_EQ(std::fread(written.data(), 1, 5, output.config->target.file), 5u);
        EXPECT_TRUE(startsRight()) << c.start;
        std::fclose(output.config->target.file);

        // Writes to this device fail for lack of space. stdio may hold back so little data until a
        // flush, so the flush must be covered too: `hasFailed` is read before fclose.
        output.config->target.file = std::fopen("/dev/full", "wb");
        // A null file would select the buffer, as in the next pass, so going on would test
        // something else.
        ASSERT_TRUE(output.config->target.file);
        runPass(output.config.get(), red);
        EXPECT_TRUE(output.config->hasFailed) << c.start;
        std::fclose(output.config->target.file);

        output.config->target.file = nullptr;
        runPass(output.config.get(), red);
        // Without a file the output goes to the buffer, which works for all of these formats but
        // Pdf.
        EXPECT_EQ(output.config->hasFailed, c.destination == CqPaintDestination::Pdf) << c.start;
        if (!output.config->hasFailed) {
            written = output.text();
            EXPECT_TRUE(startsRight()) << c.start;
        }
    }
}

TEST(PaintPass, tellsThatAnImageIsTooLarge)
{
    for (const auto destination : {CqPaintDestination::Png, CqPaintDestination::Jpeg}) {
        ImageOutput output(destination, 40000, 10);
        runPass(output.config.get(), red);
        EXPECT_TRUE(output.config->hasFailed);
        EXPECT_EQ(output.size, 0);
        // Only the width changes, so an error kept from the failed pass would show here.
        output.config->cairo->surfaceWidth = 40;
        runPass(output.config.get(), red);
        EXPECT_FALSE(output.config->hasFailed);
        EXPECT_GT(output.size, 0);
    }
}

TEST(PaintPass, finishesDocumentsWhateverTheyShow)
{
    for (const auto destination : {CqPaintDestination::Pdf, CqPaintDestination::Svg}) {
        ImageOutput output(destination, 200, 100);
        output.config->target.file = std::tmpfile();
        CqPicture picture;
        picture.registerPaintAction(
            [](CqPaintConfig* config) {
                CqScopedPainter painter(config);
                painter->addRectanglePath(0, 0, 10, 10);
                painter->fill();
            },
            {10, 10});
        {
            CqScopedPainter painter(output.config.get());
            painter->preparePaintConfig();
            // The byte e9 alone is not valid UTF-8, and the last three bytes encode U+FFFF, which
            // XML does not allow in a document.
            painter->drawText("caf\xe9 \xef\xbf\xbf", {0, 0, 200, 50}, CqTextProperty());
            // Shrinks a width of 10 to 1e-9, a scale of 1e-10 that is almost, but not quite, zero.
            painter->drawPicture(&picture, CqDoubleRect(0, 50, 1e-9, 10), 1.0);
            painter->finishPaintConfig();
        }
        EXPECT_FALSE(output.config->hasFailed);
        std::fclose(output.config->target.file);
    }
}
