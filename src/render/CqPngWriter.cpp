#include "render/CqPngWriter.h"

#include "render/CqRasterImage.h"

#include <ostream>

#include <png.h>

namespace
{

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
    if (image.paletteCount > 1 << image.bitsPerPixel)
        png_error(png, "too many colours");
    // A pixel may name any of the colours that its bits can, so all of them exist.
    png_color colors[256] = {};
    for (int i = 0; i < image.paletteCount; ++i) {
        const unsigned char* entry = &image.palette[3 * i];
        colors[i] = {entry[0], entry[1], entry[2]};
    }
    png_set_PLTE(png, info, colors, 1 << image.bitsPerPixel);
}

/// Errors of libpng jump back into this function: nothing here, or in what it
/// calls, may need its destructor.
bool writePng(png_structp png, png_infop info, const CqRasterImage& image, bool swapBlueAndRed)
{
    if (setjmp(png_jmpbuf(png)))
        return false;
    const bool hasPalette = image.bitsPerPixel != 24;
    if (hasPalette && image.paletteCount == 0)
        return false;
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

} // namespace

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
