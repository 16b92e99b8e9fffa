/*
 * Encodes decoded raster images and premultiplied 32-bit drawings as PNG through libpng, into a
 * stream or a write callback. The two functions outside the namespace own the libpng structs and
 * destroy them after success and failure alike; in between, a helper sets the jump target and does
 * the encoding. An error of libpng, or an output that refuses data, ends in `pngErrorExit`, which
 * jumps back into that helper, and false is returned. What was written before the error stays in
 * the output.
 */
#include "render/CqPngWriter.h"

#include "render/CqOutputStreams.h"
#include "render/CqRasterImage.h"

#include <cstdint>
#include <cstring>
#include <memory>
#include <new>
#include <ostream>

#include <png.h>

namespace
{

// libpng requires that its error handler doesn't return. The jump lands at the `setjmp` of
// `writePng` or `writeDrawing`, which must still be running then.
[[noreturn]] void pngErrorExit(png_structp png, png_const_charp)
{
    png_longjmp(png, 1);
}

void ignorePngWarning(png_structp, png_const_charp) {}

void pngWriteCallback(png_structp png, png_bytep data, std::size_t length)
{
    auto* stream = static_cast<std::ostream*>(png_get_io_ptr(png));
    if (!stream->write(reinterpret_cast<const char*>(data), length))
        png_error(png, "no memory");
}

void pngFlushCallback(png_structp png)
{
    static_cast<std::ostream*>(png_get_io_ptr(png))->flush();
}

void setPalette(png_structp png, png_infop info, const CqRasterImage& image)
{
    // This also keeps the loop below inside the array: 8 bits can name just its 256 colours.
    if (image.paletteCount > 1 << image.bitsPerPixel)
        png_error(png, "too many colours");
    // A pixel may name any of the colours that its bits can, so all of them exist.
    png_color colors[256] = {};
    for (int i = 0; i < image.paletteCount; ++i) {
        const unsigned char* entry = &image.palette[3 * i];
        colors[i] = {entry[0], entry[1], entry[2]};
    }
    // With 4 bits and 10 colours, 16 entries are written: the 10 copied ones and 6 that are still
    // black.
    png_set_PLTE(png, info, colors, 1 << image.bitsPerPixel);
}

/// Errors of libpng jump back into this function: nothing here, or in what it
/// calls, may need its destructor.
bool writePng(png_structp png, png_infop info, const CqRasterImage& image, bool swapBlueAndRed)
{
    // Gives 0 when it is set up, and something else when an error jumps back here.
    if (setjmp(png_jmpbuf(png)))
        return false;
    const bool hasPalette = image.bitsPerPixel != 24;
    if (hasPalette && image.paletteCount == 0)
        return false;
    // A palette image keeps its bits per pixel as the depth; 24 bits are three channels of 8.
    png_set_IHDR(png, info, image.width, image.height, hasPalette ? image.bitsPerPixel : 8,
                 hasPalette ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    if (hasPalette)
        setPalette(png, info, image);
    else if (swapBlueAndRed)
        png_set_bgr(png);
    png_write_info(png, info);
    png_write_image(png, image.rows.get());
    png_write_end(png, info);
    return true;
}

// Drawings

struct DrawingOutput
{
    int (*write)(void* closure, const unsigned char* data, unsigned int length);
    void* closure;
};

void writeDrawingData(png_structp png, png_bytep data, std::size_t length)
{
    const auto& output = *static_cast<DrawingOutput*>(png_get_io_ptr(png));
    if (output.write(output.closure, data, static_cast<unsigned int>(length)) != cqWriteSuccess)
        png_error(png, "can't write");
}

/// As red, green, blue and alpha, which PNG keeps apart.
void takeApart(const unsigned char* pixels, int width, unsigned char* row)
{
    for (int i = 0; i < width; ++i, row += 4) {
        std::uint32_t pixel;
        // Read as a number in the machine's own byte order, so alpha is at the top on each
        // platform. Copying also works for pixels that are not aligned.
        std::memcpy(&pixel, pixels + 4 * i, sizeof pixel);
        const std::uint32_t alpha = pixel >> 24;
        const auto channel = [&](int shift) -> unsigned char {
            const std::uint32_t value = pixel >> shift & 0xFF;
            // Undoes the multiplication by alpha and rounds to the nearest: value 64 with alpha
            // 128 gives (16320 + 64) / 128 = 128. Alpha 0 has to be caught before the division.
            return alpha == 0xFF ? value : alpha == 0 ? 0 : (value * 0xFF + alpha / 2) / alpha;
        };
        row[0] = channel(16);
        row[1] = channel(8);
        row[2] = channel(0);
        row[3] = static_cast<unsigned char>(alpha);
    }
}

/// The same rule as for `writePng` above.
bool writeDrawing(png_structp png, png_infop info, const unsigned char* pixels, int bytesPerRow, CqSize size,
                  unsigned char* row)
{
    if (setjmp(png_jmpbuf(png)))
        return false;
    png_set_IHDR(png, info, size.width, size.height, 8, PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    // To try all of them for each row takes longer than to compress it, and charts are mostly flat.
    png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_FILTER_UP);
    png_write_info(png, info);
    for (int y = 0; y < size.height; ++y) {
        // One buffer does for all rows, as libpng is done with it when `png_write_row` returns.
        takeApart(pixels + static_cast<std::ptrdiff_t>(y) * bytesPerRow, size.width, row);
        png_write_row(png, row);
    }
    png_write_end(png, info);
    return true;
}

} // namespace

bool writeDrawingAsPng(const unsigned char* pixels, int bytesPerRow, CqSize size,
                       int (*write)(void* closure, const unsigned char* data, unsigned int length),
                       void* closure)
{
    // Owned here and not in `writeDrawing`, where a jump would pass over its destructor. Null when
    // memory is short, which is checked only below, so that the structs are destroyed then too.
    const std::unique_ptr<unsigned char[]> row(new (std::nothrow) unsigned char[4 * std::size_t(size.width)]);
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, pngErrorExit, ignorePngWarning);
    if (!png)
        return false;
    DrawingOutput output{write, closure};
    png_set_write_fn(png, &output, writeDrawingData, nullptr);
    png_infop info = png_create_info_struct(png);
    const bool isWritten = row && info && writeDrawing(png, info, pixels, bytesPerRow, size, row.get());
    png_destroy_write_struct(&png, &info);
    return isWritten;
}

bool writePngToStream(std::ostream& stream, const CqRasterImage& image, bool swapBlueAndRed)
{
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, pngErrorExit, ignorePngWarning);
    if (!png)
        return false;
    png_set_write_fn(png, &stream, pngWriteCallback, pngFlushCallback);
    png_infop info = png_create_info_struct(png);
    const bool isWritten = info && writePng(png, info, image, swapBlueAndRed);
    png_destroy_write_struct(&png, &info);
    return isWritten;
}
