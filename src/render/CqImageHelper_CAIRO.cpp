/*
 * Decodes PNG bytes from memory into a cairo surface wrapped in a CqPainterInfo. The size stated
 * in the header is checked before cairo sees the data; cairo then pulls the bytes through a
 * callback that moves a PngBytes forward.
 */
#include "render/CqImageHelper_CAIRO.h"

#include "render/CqPainterInfo.h"
#include "render/CqRasterImage.h"

#include <cstring>

#include <cairo.h>

namespace
{

struct PngBytes
{
    const unsigned char* data;
    std::uint64_t size;
};

cairo_status_t readPngFromMemory(void* closure, unsigned char* data, unsigned int length)
{
    auto& bytes = *static_cast<PngBytes*>(closure);
    // Cairo asks for exact amounts, so a request beyond the end means a truncated PNG and makes
    // the decoding fail.
    if (length > bytes.size)
        return CAIRO_STATUS_READ_ERROR;
    std::memcpy(data, bytes.data, length);
    bytes.data += length;
    bytes.size -= length;
    return CAIRO_STATUS_SUCCESS;
}

long long bigEndian(const unsigned char* bytes)
{
    // The first byte is widened before the shift: 80 00 00 00 gives 2147483648, not a negative
    // int.
    return static_cast<long long>(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

/// Some versions of cairo allocate whatever size the header states. It is the
/// first chunk, behind the 8 bytes that mark a PNG.
bool hasAcceptableHeader(PngBytes png)
{
    constexpr int typeOffset = 12, widthOffset = 16, heightOffset = 20, headerEnd = 24;
    if (png.size < headerEnd || std::memcmp(png.data + typeOffset, "IHDR", 4) != 0)
        return false;
    const long long width = bigEndian(png.data + widthOffset);
    const long long height = bigEndian(png.data + heightOffset);
    // Divides because the product of two 32-bit sizes can exceed a long long. The test for height
    // comes first, as it also prevents a division by zero.
    return height > 0 && width <= CqRasterImage::maxPixelCount / height;
}

} // namespace

CqPainterInfo* CqImageHelper_CAIRO::createImageData(const unsigned char* data, std::uint64_t size)
{
    PngBytes png{data, size};
    if (!data || !hasAcceptableHeader(png))
        return nullptr;
    return cqCreatePainterInfo(cairo_image_surface_create_from_png_stream(readPngFromMemory, &png));
}

void CqImageHelper_CAIRO::freeImageData(CqPainterInfo* info)
{
    cqDestroyPainterInfo(info);
}

CqSize CqImageHelper_CAIRO::obtainImageSize(const CqPainterInfo* info)
{
    if (!info || !info->surface)
        return {};
    return {cairo_image_surface_get_width(info->surface), cairo_image_surface_get_height(info->surface)};
}
