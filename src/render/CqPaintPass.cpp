#include "render/CqPaintPass.h"

#include "render/CqJpegCodec.h"
#include "render/CqPaintConfig.h"
#include "render/CqPngWriter.h"
#include "render/CqSvgIds.h"

#include <cairo-pdf.h>
#include <cairo-svg.h>
#include <cairo.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <utility>

namespace
{

constexpr double defaultLineWidth = 1.0;

void releaseDrawing(CqPainterInfo& drawing)
{
    cairo_destroy(std::exchange(drawing.context, nullptr));
    cairo_surface_destroy(std::exchange(drawing.surface, nullptr));
}

/// Draws on `surface` from here on, which it takes over.
void startDrawing(CqPainterInfo& drawing, cairo_surface_t* surface)
{
    releaseDrawing(drawing);
    drawing.surface = surface;
    drawing.context = cairo_create(surface);
    cairo_set_line_width(drawing.context, defaultLineWidth);
}

/// cairo draws nothing more after an error, so a sound context has drawn all.
bool isSound(const CqPainterInfo& drawing)
{
    return cairo_status(drawing.context) == CAIRO_STATUS_SUCCESS
        && cairo_surface_status(drawing.surface) == CAIRO_STATUS_SUCCESS;
}

// Windows. A pass draws into an image of its own, which then goes through the
// back buffer to the window.

bool isEmpty(const RECT& rect)
{
    return rect.right <= rect.left || rect.bottom <= rect.top;
}

const RECT& repaintRect(const CqPaintTarget& target)
{
    return target.callerContext ? target.clientRect : target.paint.rcPaint;
}

/// Finds what to paint on. False when there is nothing to paint.
bool beginWindowPaint(CqPaintTarget& target)
{
    target.paint = {};
    target.clientRect = {};
    target.targetContext =
        target.callerContext ? target.callerContext : BeginPaint(target.window, &target.paint);
    GetClientRect(target.window, &target.clientRect);
    return target.targetContext && !isEmpty(repaintRect(target));
}

void endWindowPaint(CqPaintTarget& target)
{
    if (target.paint.hdc)
        EndPaint(target.window, &target.paint);
    target.paint.hdc = nullptr;
}

void releaseBackBuffer(CqPaintConfig& config)
{
    CqPaintTarget& target = config.target;
    releaseDrawing(*config.cairo); // draws on the device context
    DeleteDC(std::exchange(target.backBufferContext, nullptr));
    DeleteObject(std::exchange(target.backBufferBitmap, nullptr));
}

void makeBackBuffer(CqPaintConfig& config, int width, int height)
{
    CqPaintTarget& target = config.target;
    releaseBackBuffer(config);
    target.backBufferContext = CreateCompatibleDC(target.targetContext);
    target.backBufferBitmap = CreateCompatibleBitmap(target.targetContext, width, height);
    SelectObject(target.backBufferContext, target.backBufferBitmap);
    startDrawing(*config.cairo, cairo_win32_surface_create(target.backBufferContext));
    config.cairo->surfaceWidth = width;
    config.cairo->surfaceHeight = height;
}

/// It may also be missing, because the configuration has served an image in
/// between, or broken, because there was no memory for it.
bool hasBackBuffer(const CqPainterInfo& drawing, int width, int height)
{
    return drawing.surface && cairo_surface_status(drawing.surface) == CAIRO_STATUS_SUCCESS
        && width <= drawing.surfaceWidth && height <= drawing.surfaceHeight;
}

/// Sets the back buffer aside and draws into an image of the part that is painted, in the
/// window's coordinates.
void startWindowImage(CqPaintConfig& config, CqRect part)
{
    CqPainterInfo& drawing = *config.cairo;
    config.target.savedContext = std::exchange(drawing.context, nullptr);
    config.target.savedSurface = std::exchange(drawing.surface, nullptr);
    cairo_surface_t* const image = cairo_image_surface_create(CAIRO_FORMAT_RGB24, part.width, part.height);
    cairo_surface_set_device_offset(image, -part.x, -part.y);
    startDrawing(drawing, image);
}

/// Drops the image, if there is one, and takes the back buffer up again.
void endWindowImage(CqPaintConfig& config)
{
    if (!config.target.savedSurface)
        return;
    releaseDrawing(*config.cairo);
    config.cairo->context = std::exchange(config.target.savedContext, nullptr);
    config.cairo->surface = std::exchange(config.target.savedSurface, nullptr);
}

void abandonWindowPass(CqPaintConfig& config)
{
    endWindowImage(config);
    endWindowPaint(config.target);
}

void prepareWindow(CqPaintConfig& config)
{
    abandonWindowPass(config); // one that nobody has finished
    config.paintRect = {};
    if (!beginWindowPaint(config.target))
        return;

    const int width = config.target.clientRect.right;
    const int height = config.target.clientRect.bottom;
    if (!hasBackBuffer(*config.cairo, width, height))
        makeBackBuffer(config, width, height);

    const RECT& rect = repaintRect(config.target);
    config.paintRect = {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
    startWindowImage(config, config.paintRect);
    cairo_rectangle(config.cairo->context, rect.left, rect.top, config.paintRect.width,
                    config.paintRect.height);
    cairo_clip(config.cairo->context);
}

/// The back buffer's own context may have a transformation, a clip or an error
/// from drawing outside a pass, so the copy doesn't use it.
bool copyToBackBuffer(const CqPaintConfig& config)
{
    cairo_t* copy = cairo_create(config.target.savedSurface);
    cairo_set_source_surface(copy, config.cairo->surface, 0.0, 0.0);
    const CqRect& rect = config.paintRect;
    cairo_rectangle(copy, rect.x, rect.y, rect.width, rect.height);
    cairo_fill(copy);
    const bool isCopied = cairo_status(copy) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(copy);
    return isCopied;
}

bool showWindowImage(const CqPaintConfig& config)
{
    const CqPaintTarget& target = config.target;
    const CqRect& rect = config.paintRect;
    return copyToBackBuffer(config)
        && BitBlt(target.targetContext, rect.x, rect.y, rect.width, rect.height, target.backBufferContext,
                  rect.x, rect.y, SRCCOPY);
}

/// Each pass is given its window anew.
void forgetWindow(CqPaintTarget& target)
{
    target.window = nullptr;
    target.targetContext = nullptr;
    target.callerContext = nullptr;
}

bool finishWindow(CqPaintConfig& config)
{
    CqPaintTarget& target = config.target;
    bool isShown = true;
    if (target.savedSurface) {
        isShown = isSound(*config.cairo);
        isShown = showWindowImage(config) && isShown; // what there is of it
        endWindowImage(config);
    }
    endWindowPaint(target);
    forgetWindow(target);
    return isShown;
}

// Documents and images

struct Output
{
    cairo_write_func_t write;
    void* closure;
};

cairo_status_t writeToFile(void* closure, const unsigned char* data, unsigned int length)
{
    return static_cast<cairo_status_t>(writeToFileCallback(closure, data, length));
}

cairo_status_t writeToMemory(void* closure, const unsigned char* data, unsigned int length)
{
    return static_cast<cairo_status_t>(writeToBufferCallback(closure, data, length));
}

Output outputOf(CqPaintTarget& target)
{
    if (target.file)
        return {writeToFile, target.file};
    return {writeToMemory, &target.memory};
}

/// A full disk may show only now. cairo forgets a write that fails while it ends a PDF; the file
/// remembers it.
bool flush(std::FILE* file)
{
    return !file || (std::fflush(file) == 0 && !std::ferror(file));
}

/// Destroying the surface writes the end of the document, so it is finished
/// first, while it can still tell whether that went well.
bool finishDocument(CqPaintConfig& config)
{
    const bool isDrawn = isSound(*config.cairo);
    cairo_surface_finish(config.cairo->surface);
    return isDrawn && cairo_surface_status(config.cairo->surface) == CAIRO_STATUS_SUCCESS
        && flush(config.target.file);
}

/// What cairo has written of an SVG, until the ids are put right. Its surface owns it.
struct SvgText
{
    SvgText() = default;
    SvgText(const SvgText&) = delete;
    ~SvgText() { std::free(bytes); }

    unsigned char* bytes = nullptr;
    std::int64_t size = 0;
    CqMemoryOutput output{&bytes, &size};
};

constexpr cairo_user_data_key_t svgTextKey{};

bool finishSvg(CqPaintConfig& config)
{
    if (!finishDocument(config))
        return false;
    const auto* const text =
        static_cast<const SvgText*>(cairo_surface_get_user_data(config.cairo->surface, &svgTextKey));
    const std::string svg = cqGiveSvgItsOwnIds(
        {reinterpret_cast<const char*>(text->bytes), static_cast<std::size_t>(text->size)});
    const Output output = outputOf(config.target);
    return output.write(output.closure, reinterpret_cast<const unsigned char*>(svg.data()),
                        static_cast<unsigned int>(svg.size()))
        == CAIRO_STATUS_SUCCESS
        && flush(config.target.file);
}

bool finishPng(CqPaintConfig& config)
{
    const CqPainterInfo& drawing = *config.cairo;
    if (!isSound(drawing))
        return false;
    cairo_surface_flush(drawing.surface);
    const bool isFile = config.target.file != nullptr;
    return writeDrawingAsPng(cairo_image_surface_get_data(drawing.surface),
                             cairo_image_surface_get_stride(drawing.surface),
                             {drawing.surfaceWidth, drawing.surfaceHeight},
                             isFile ? writeToFileCallback : writeToBufferCallback,
                             isFile ? static_cast<void*>(config.target.file) : &config.target.memory)
        && flush(config.target.file);
}

bool finishJpeg(CqPaintConfig& config)
{
    const CqPainterInfo& drawing = *config.cairo;
    if (!isSound(drawing))
        return false;
    cairo_surface_flush(drawing.surface);
    const unsigned char* pixels = cairo_image_surface_get_data(drawing.surface);
    const CqSize size{drawing.surfaceWidth, drawing.surfaceHeight};
    return config.target.file ? encodeJpegToFile(config.target.file, pixels, size)
                              : encodeJpegToMemory(config.target.memory, pixels, size);
}

cairo_surface_t* createPdf(std::FILE* file, int width, int height)
{
    cairo_surface_t* document = cairo_pdf_surface_create_for_stream(writeToFile, file, width, height);
    cairo_pdf_surface_restrict_to_version(document, CAIRO_PDF_VERSION_1_4); // whatever this cairo's own is
    return document;
}

cairo_surface_t* createSvg(int width, int height)
{
    auto* const text = new SvgText;
    cairo_surface_t* document =
        cairo_svg_surface_create_for_stream(writeToMemory, &text->output, width, height);
    const auto destroy = [](void* data) { delete static_cast<SvgText*>(data); };
    if (cairo_surface_set_user_data(document, &svgTextKey, text, destroy) != CAIRO_STATUS_SUCCESS) {
        cairo_surface_destroy(document); // which may write
        destroy(text);
        return nullptr;
    }
    cairo_svg_surface_set_document_unit(document, CAIRO_SVG_UNIT_PX); // as large as a PNG, not a third larger
    return document;
}

/// Null for destinations that don't exist, and for documents that are too large.
cairo_surface_t* createSurface(CqPaintConfig& config)
{
    const int width = config.cairo->surfaceWidth;
    const int height = config.cairo->surfaceHeight;
    constexpr int longestSide = 8'388'607; // beyond, cairo ends the process when it writes a clipped drawing
    if (std::max(width, height) > longestSide)
        return nullptr;
    switch (config.destination) {
    case CqPaintDestination::Window:
        break;
    case CqPaintDestination::Printer:
        return cairo_win32_printing_surface_create(config.target.targetContext);
    case CqPaintDestination::Pdf:
        return createPdf(config.target.file, width, height);
    case CqPaintDestination::Svg:
        return createSvg(width, height);
    case CqPaintDestination::Png:
    case CqPaintDestination::Jpeg:
        return cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    }
    return nullptr;
}

bool deliver(CqPaintConfig& config)
{
    switch (config.destination) {
    case CqPaintDestination::Window:
        break;
    case CqPaintDestination::Printer:
        return isSound(*config.cairo); // the page goes on: the host ends it
    case CqPaintDestination::Pdf:
        return finishDocument(config);
    case CqPaintDestination::Svg:
        return finishSvg(config);
    case CqPaintDestination::Png:
        return finishPng(config);
    case CqPaintDestination::Jpeg:
        return finishJpeg(config);
    }
    return true;
}

} // namespace

void cqPreparePaintPass(CqPaintConfig& config)
{
    config.hasFailed = false;
    if (config.destination == CqPaintDestination::Window)
        prepareWindow(config);
    else if (cairo_surface_t* surface = createSurface(config))
        startDrawing(*config.cairo, surface);
    else
        config.hasFailed = true;
}

void cqFinishPaintPass(CqPaintConfig& config)
{
    if (config.destination == CqPaintDestination::Window) {
        config.hasFailed = !finishWindow(config);
    } else if (config.cairo->context) {
        config.hasFailed = !deliver(config);
        releaseDrawing(*config.cairo);
    }
}

void cqAbandonPaintPass(CqPaintConfig& config)
{
    if (config.destination == CqPaintDestination::Window) {
        abandonWindowPass(config);
        forgetWindow(config.target);
    } else if (config.cairo->context) {
        config.hasFailed = true; // nobody is to trust the file
        releaseDrawing(*config.cairo);
    }
}

void cqReleaseSurfaces(CqPaintConfig& config)
{
    abandonWindowPass(config);
    releaseBackBuffer(config);
}
