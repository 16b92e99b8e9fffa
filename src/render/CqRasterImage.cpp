/*
 * Checks the dimensions of a decoded image, allocates its buffers and points its rows from top to
 * bottom, however they lie in memory.
 */
#include "render/CqRasterImage.h"

#include <new>

bool CqRasterImage::allocate()
{
    if (width <= 0 || height <= 0)
        return false;
    // A division, as the product of two ints could overflow. 100'000'000 pixels of 3 bytes still
    // fit into `dataSize`.
    if (width > maxPixelCount / height)
        return false;
    const long long rowLength = cqRasterRowLength(width, bitsPerPixel);
    dataSize = static_cast<int>(rowLength * height);

    // Without `make_unique`: it clears what is about to be overwritten, and throws.
    palette.reset(new (std::nothrow) unsigned char[3 * paletteCount]);
    rows.reset(new (std::nothrow) unsigned char*[height]);
    pixels.reset(new (std::nothrow) unsigned char[dataSize]);
    if (!palette || !rows || !pixels)
        return false;

    for (int i = 0; i < height; ++i)
        rows[i] = pixels.get() + rowLength * (topDown ? i : height - 1 - i);
    return true;
}
