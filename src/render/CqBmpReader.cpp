/*
 * Turns an uncompressed bitmap into a CqRasterImage. The header is decoded into a BmpHeader first,
 * and the length of the file is checked against it before the image allocates its pixels. Palette
 * and pixel rows follow in file order, and each step relies on the one before having left the
 * stream right behind what it read. Rows keep the file's order and its blue, green, red bytes;
 * `topDown` tells which way they run.
 */
#include "render/CqBmpReader.h"

#include "render/CqInputFile.h"
#include "render/CqRasterImage.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <new>

namespace
{

constexpr int fileHeaderSize = 14;
constexpr int startSize = fileHeaderSize + 4; // with the size of the information header
constexpr unsigned int coreHeaderSize = 12;
constexpr unsigned int largestHeaderSize = 124;

struct BmpHeader
{
    long long width = 0;
    long long height = 0;
    int bitsPerPixel = 0;
    bool topDown = false;
    int paletteEntrySize = 0;
    long long gap = 0; ///< from the header to the pixels: the palette and whatever else
};

bool readBytes(std::FILE* stream, unsigned char* bytes, std::size_t count)
{
    return std::fread(bytes, 1, count, stream) == count;
}

// Assembles the value unsigned, low byte first, and converts it at the end, so that a signed T
// gets its sign back: FE FF FF FF becomes 0xFFFFFFFE and, as int32_t, -2. T may have 4 bytes at
// most.
template<class T>
T littleEndian(const unsigned char* bytes)
{
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < sizeof(T); ++i)
        value |= static_cast<std::uint32_t>(bytes[i]) << (8 * i);
    return static_cast<T>(value);
}

// Each try takes 18 bytes. Without the mark in the first block, the second is read and dropped as
// the rest of the foreign header, and the third must carry the mark. On success the stream stands
// behind the header's size field, where `readHeader` goes on.
bool readStart(std::FILE* stream, unsigned char* bytes)
{
    const auto readsMark = [&] {
        return readBytes(stream, bytes, startSize) && std::memcmp(bytes, "BM", 2) == 0;
    };
    // Some files have a foreign header of twice this size in front.
    return readsMark() || (readBytes(stream, bytes, startSize) && readsMark());
}

void takeSize(const unsigned char* bytes, bool isCore, BmpHeader& header)
{
    if (isCore) {
        header.width = littleEndian<std::uint16_t>(bytes + 18);
        header.height = littleEndian<std::uint16_t>(bytes + 20);
        return;
    }
    // Widened before std::abs, because the smallest 32-bit value has no positive counterpart in 32
    // bits. A stored -2 means 2 rows, top down.
    const long long height = littleEndian<std::int32_t>(bytes + 22);
    header.width = littleEndian<std::int32_t>(bytes + 18);
    header.height = std::abs(height);
    header.topDown = height < 0;
}

bool readHeader(std::FILE* stream, BmpHeader& header)
{
    unsigned char bytes[fileHeaderSize + largestHeaderSize] = {}; // what a short header lacks is 0
    if (!readStart(stream, bytes))
        return false;
    const auto pixelOffset = littleEndian<std::uint32_t>(bytes + 10);
    const auto size = littleEndian<std::uint32_t>(bytes + 14);
    // The upper limit keeps the next read inside `bytes`; the check of the offset keeps the
    // unsigned subtraction for `gap` from wrapping.
    if (size < coreHeaderSize || size > largestHeaderSize || pixelOffset < size + fileHeaderSize)
        return false;
    if (!readBytes(stream, bytes + startSize, size - 4))
        return false;

    const bool isCore = size == coreHeaderSize;
    takeSize(bytes, isCore, header);
    header.bitsPerPixel = littleEndian<std::uint16_t>(bytes + (isCore ? 24 : 28));
    header.paletteEntrySize = isCore ? 3 : 4;
    // With a 40-byte header and pixels at 1078, the gap is 1078 - 14 - 40 = 1024 bytes: room for
    // 256 entries of 4 bytes.
    header.gap = pixelOffset - fileHeaderSize - size;
    const bool isCompressed = !isCore && littleEndian<std::uint32_t>(bytes + 30) != 0;
    constexpr int depths[] = {1, 4, 8, 24, 32};
    return header.width > 0 && header.height > 0 && header.height <= CqRasterImage::maxPixelCount
        && !isCompressed && std::ranges::find(depths, header.bitsPerPixel) != std::end(depths);
}

/// In the file, where each row is padded to a multiple of 4 bytes.
long long fileRowLength(const BmpHeader& header)
{
    // A row of 15 bytes takes (15 + 3) / 4 * 4 = 16 in the file; one of 16 stays 16.
    return (cqRasterRowLength(header.width, header.bitsPerPixel) + 3) / 4 * 4;
}

bool isWholeFileThere(std::FILE* stream, const BmpHeader& header)
{
    const long long pixelBytes = cqGetRemainingLength(stream) - header.gap;
    // Dividing avoids the product of two sizes that the file merely claims. If the file ends
    // within the gap, the quotient is 0 or less and the test fails, as the height is at least 1.
    return pixelBytes / fileRowLength(header) >= header.height;
}

/// Reads up to the pixels.
bool readPalette(std::FILE* stream, const BmpHeader& header, CqRasterImage& image)
{
    for (int i = 0; i < image.paletteCount; ++i) {
        unsigned char entry[4];
        if (!readBytes(stream, entry, header.paletteEntrySize))
            return false;
        // Entries are stored blue, green, red and kept red, green, blue; a fourth byte is dropped.
        std::reverse_copy(entry, entry + 3, &image.palette[3 * i]);
    }
    // Not negative, since `readBmpStream` limits the count to what fits into the gap. A 4-bit
    // image with a gap of 1024 reads 16 * 4 = 64 bytes and skips 960.
    const long long rest = header.gap - static_cast<long long>(image.paletteCount) * header.paletteEntrySize;
    return std::fseek(stream, rest, SEEK_CUR) == 0;
}

bool readPixels(std::FILE* stream, const BmpHeader& header, CqRasterImage& image)
{
    const long long fileLength = fileRowLength(header);
    const long long length = cqRasterRowLength(image.width, image.bitsPerPixel);
    const std::unique_ptr<unsigned char[]> row(new (std::nothrow) unsigned char[fileLength]);
    if (!row)
        return false;
    unsigned char* target = image.pixels.get();
    for (int y = 0; y < image.height; ++y, target += length) {
        if (!readBytes(stream, row.get(), fileLength))
            return false;
        // Only the padding is cut off here. 32-bit rows have to be packed pixel by pixel, because
        // the image holds them with 24 bits.
        if (header.bitsPerPixel != 32) {
            std::memcpy(target, row.get(), length);
            continue;
        }
        for (long long x = 0; x < image.width; ++x)
            std::memcpy(target + 3 * x, row.get() + 4 * x, 3);
    }
    return true;
}

} // namespace

bool readBmpStream(std::FILE* stream, CqRasterImage& image)
{
    image = {};
    BmpHeader header;
    if (!readHeader(stream, header) || !isWholeFileThere(stream, header))
        return false;
    image.width = static_cast<int>(header.width);
    image.height = static_cast<int>(header.height);
    image.bitsPerPixel = std::min(header.bitsPerPixel, 24);
    image.topDown = header.topDown;
    if (image.bitsPerPixel < 24)
        image.paletteCount =
            static_cast<int>(std::min(header.gap / header.paletteEntrySize, 1ll << header.bitsPerPixel));
    return image.allocate() && readPalette(stream, header, image) && readPixels(stream, header, image);
}
