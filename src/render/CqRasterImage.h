#pragma once

#include <memory>

/// Decoded pixels on their way from a BMP or JPEG file to PNG.
struct CqRasterImage
{
    /// Larger images are refused: the headers of small hostile files can ask for any
    /// amount of memory and time.
    static constexpr long long maxPixelCount = 100'000'000;

    int width = 0;
    int height = 0;
    int bitsPerPixel = 0; ///< 1, 4, 8 or 24
    int paletteCount = 0; ///< 0 for 24 bits
    bool topDown = false; ///< the first row in memory is the top one
    int dataSize = 0;     ///< in bytes: rows lie back to back, each in whole bytes

    std::unique_ptr<unsigned char[]> palette; ///< red, green, blue for each entry
    std::unique_ptr<unsigned char*[]> rows;   ///< from the top of the picture to its bottom
    std::unique_ptr<unsigned char[]> pixels;

    /// Allocates what the first five members ask for and points the rows into it.
    /// False when there is nothing to hold, or too much.
    bool allocate();
};

/// In bytes, without padding; 64 bits, as the arguments may come from a file.
constexpr long long cqRasterRowLength(long long width, int bitsPerPixel)
{
    return (width * bitsPerPixel + 7) / 8;
}
