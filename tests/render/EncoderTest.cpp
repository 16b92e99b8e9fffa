/*
 * Checks the callbacks that write to a file or to growing memory, and the JPEG encoder on both
 * kinds of output. The callbacks answer 0 for success and 11 for failure. Encoder tests make a
 * picture of two flat colours, encode it, decode it again and compare two opposite corners with
 * some tolerance, because JPEG is lossy. Outputs that fail come from /dev/full and from a stream
 * with a write function of its own, which needs Linux and glibc.
 */
#include "render/CqJpegCodec.h"
#include "render/CqOutputStreams.h"
#include "render/CqRasterImage.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <limits>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace
{

/// An output in memory with the two variables that it fills.
struct Memory
{
    // The buffer has to come from the malloc family. After a failed write it is null, which free()
    // accepts.
    ~Memory() { std::free(buffer); }

    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    // Holds the addresses of the two members above, so a Memory must not be copied or moved: the
    // output of the copy would still fill the original.
    CqMemoryOutput output{&buffer, &size};
};

const unsigned char* bytes(const char* text)
{
    return reinterpret_cast<const unsigned char*>(text);
}

/// Two halves, so that rows and columns can't change places: blue above red.
std::vector<unsigned char> twoColors(CqSize size)
{
    std::vector<unsigned char> pixels;
    for (int i = 0; i < size.width * size.height; ++i) {
        const bool isUpper = i < size.width * size.height / 2;
        // The bytes run blue, green, red, alpha. An upper pixel is 255, 0, 0, 255 and comes back
        // from the decoder as red, green, blue, close to 0, 0, 255.
        pixels.insert(pixels.end(),
                      {static_cast<unsigned char>(isUpper ? 255 : 0), 0,
                       static_cast<unsigned char>(isUpper ? 0 : 255), 255});
    }
    return pixels;
}

void expectTwoColors(std::FILE* file, CqSize size)
{
    CqRasterImage image;
    ASSERT_TRUE(file && decodeJpegFile(file, image));
    EXPECT_EQ(CqSize(image.width, image.height), size);
    const unsigned char* blue = image.rows[0];
    // The last pixel of the last row, at three bytes each: for a width of 16 it starts at byte 45.
    const unsigned char* red = image.rows[size.height - 1] + 3 * (size.width - 1);
    EXPECT_TRUE(blue[0] < 10 && blue[1] < 10 && blue[2] > 245);
    EXPECT_TRUE(red[0] > 245 && red[1] < 10 && red[2] < 10);
}

} // namespace

TEST(OutputStream, memoryKeepsThePiecesInOrder)
{
    Memory memory;
    // Empty pieces must succeed too, even as the very first, while there is no buffer yet.
    for (const char* piece : {"", "01234", "", "5678901"})
        EXPECT_EQ(writeToBufferCallback(&memory.output, bytes(piece), std::string(piece).size()), 0);
    EXPECT_EQ(std::string(memory.buffer, memory.buffer + memory.size), "012345678901");
    EXPECT_EQ(writeToBufferCallback(nullptr, bytes("a"), 1), 11);
}

TEST(OutputStream, memoryThatCannotGrowIsFreed)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the address sanitizer ends the process when too much is asked for";
#endif
    Memory memory;
    ASSERT_EQ(writeToBufferCallback(&memory.output, bytes("a"), 1), 0);
    // One more byte gives exactly the largest 64-bit value. That doesn't overflow, but no
    // allocation of this size can succeed, so the failure path runs with a real block to free.
    memory.size = std::numeric_limits<long long>::max() - 1;
    EXPECT_EQ(writeToBufferCallback(&memory.output, bytes("a"), 1), 11);
    EXPECT_EQ(memory.buffer, nullptr);
    EXPECT_EQ(memory.size, 0);
}

TEST(OutputStream, filesTellWhenTheyAreFull)
{
    EXPECT_EQ(writeToFileCallback(nullptr, bytes("a"), 1), 11);
    // Opening this device works, but writing to it fails for want of space.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> full(std::fopen("/dev/full", "wb"), std::fclose);
    ASSERT_TRUE(full);
    EXPECT_EQ(writeToFileCallback(full.get(), bytes(""), 0), 0);
    // One megabyte exceeds the buffer of the stream, so the device is reached within the call
    // itself. The empty write before never gets that far.
    const std::vector<unsigned char> much(1 << 20);
    EXPECT_EQ(writeToFileCallback(full.get(), much.data(), much.size()), 11);

    // Small enough for the file's own buffer: only flushing finds out.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> small(std::fopen("/dev/full", "wb"), std::fclose);
    EXPECT_FALSE(encodeJpegToFile(small.get(), twoColors({16, 32}).data(), {16, 32}));

    // Full only for a moment: flushing finds nothing, but a part is missing.
    bool hasFailed = false;
    const auto failOnce = [](void* hasFailed, const char*, std::size_t size) {
        // The old value of the flag decides: the first call gives 0, which stdio takes for an
        // error, and later ones claim to have written everything.
        return std::exchange(*static_cast<bool*>(hasFailed), true) ? static_cast<ssize_t>(size) : 0;
    };
    // Declared after the flag, so the stream is closed while the flag still exists; closing may
    // write once more.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> crowded(
        fopencookie(&hasFailed, "wb",
                    {.read = nullptr, .write = failOnce, .seek = nullptr, .close = nullptr}),
        std::fclose);
    EXPECT_FALSE(encodeJpegToFile(crowded.get(), twoColors({2001, 1600}).data(), {2001, 1600}));
}

TEST(JpegEncoder, keepsColorsAndPlacesInFilesAndMemory)
{
    // The larger one takes more than one buffer.
    for (const CqSize size : {CqSize(16, 32), CqSize(2001, 1600)}) {
        const std::vector<unsigned char> pixels = twoColors(size);
        std::FILE* file = std::tmpfile();
        EXPECT_TRUE(encodeJpegToFile(file, pixels.data(), size));
        // A stream needs repositioning between writing and reading.
        std::rewind(file);
        expectTwoColors(file, size);
        std::fclose(file);

        Memory memory;
        memory.size = 77; // what stood there doesn't matter
        EXPECT_TRUE(encodeJpegToMemory(memory.output, pixels.data(), size));
        const std::string start(memory.buffer, memory.buffer + 100);
        // The length is given because the pattern holds zero bytes; without it the search text
        // would end after two.
        EXPECT_NE(start.find({"\xff\xdb\0\x43\0\x08", 6}), std::string::npos) << "of another quality than 75";
        file = fmemopen(memory.buffer, memory.size, "rb");
        expectTwoColors(file, size);
        std::fclose(file);
    }
}

TEST(JpegEncoder, saysWhatItCannotEncode)
{
    // Enough for 70000 x 1 pixels of four bytes, so that the refusal is due to the size, which
    // exceeds the 65535 a JPEG can state, and not to missing data.
    const std::vector<unsigned char> pixels(4 * 70000);
    const struct
    {
        const unsigned char* pixels;
        CqSize size;
    } cases[] = {
        {pixels.data(), {0, 5}},     {pixels.data(), {5, 0}}, {pixels.data(), {-1, 5}},
        {pixels.data(), {70000, 1}}, {nullptr, {5, 5}},
    };
    for (const auto& c : cases) {
        Memory memory;
        // libjpeg by default prints its errors to stderr. One capture covers both encodings.
        testing::internal::CaptureStderr();
        EXPECT_FALSE(encodeJpegToMemory(memory.output, c.pixels, c.size))
            << c.size.width << " x " << c.size.height;
        EXPECT_FALSE(encodeJpegToFile(stdout, c.pixels, c.size));
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
        EXPECT_FALSE(memory.buffer);
        EXPECT_EQ(memory.size, 0);
    }
}
