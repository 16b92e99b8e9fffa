/*
 * Checks that BMP, JPEG and PNG images load with the right pixels, that damaged ones are refused,
 * and how copies and resources share an image. The input is made here: bmp() joins a file byte by
 * byte, jpeg() uses libjpeg and png() the library's own writer. The bytes reach an image through a
 * file in the folder of the fixture, from memory or through Provider; then its size or the result
 * of pixelsOf() is compared. bmpRow() and colorAt() must choose the same palette index for a
 * pixel, or the BMP tests expect colours that the file doesn't hold.
 */
#include "render/CqImage.h"

#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "render/CqImageHelper_CAIRO.h"
#include "render/CqImageResourceProvider.h"
#include "render/CqPainterInfo.h"
#include "render/CqPngWriter.h"
#include "render/CqRasterImage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <optional>
#include <sstream>
#include <sys/resource.h>
#include <unistd.h>
#include <utility>
#include <vector>

#include <cairo.h>
#include <jpeglib.h>

namespace
{

using Pixels = std::vector<std::uint32_t>; // 0xRRGGBB from the top left on

// Gives an empty list for an invalid image, so that a comparison fails instead of reading through
// a missing surface.
Pixels pixelsOf(const CqImage& image)
{
    Pixels pixels;
    if (!image.isValid())
        return pixels;
    cairo_surface_t* surface = image.getPainterInfo()->surface;
    const auto [width, height] = image.getSize();
    for (int y = 0; y < height; ++y) {
        // Rows are found by the stride, which may be larger than the width times four. Each pixel
        // is a 32-bit number in the machine's byte order, and the mask below drops its top byte,
        // which holds alpha or nothing.
        const unsigned char* row =
            cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        for (int x = 0; x < width; ++x)
            pixels.push_back(reinterpret_cast<const std::uint32_t*>(row)[x] & 0xffffff);
    }
    return pixels;
}

/// Each test writes its files into a folder of its own.
class ImageFile : public testing::Test
{
protected:
    ImageFile() { std::filesystem::create_directories(m_folder); }
    ~ImageFile() override { std::filesystem::remove_all(m_folder); }

    std::string write(const std::string& name, const std::string& bytes) const
    {
        const std::filesystem::path path = m_folder / name;
        // A name may contain folders, such as "a.b/c.bmp".
        std::filesystem::create_directories(path.parent_path());
        // The temporary stream is closed at the end of this statement, so the bytes are in the
        // file before its path is returned.
        std::ofstream(path, std::ios::binary) << bytes;
        return path.string();
    }

    // The process number keeps test runs apart that go on at the same time. As a member it is
    // ready before the constructor's body creates the folder.
    const std::filesystem::path m_folder =
        std::filesystem::path(testing::TempDir()) / ("cq_image_test_" + std::to_string(getpid()));
};

// BMP files

constexpr std::uint32_t colors[] = {0x102030, 0xff0000, 0x00ff00, 0x0000ff, 0xffffff, 0x405060};
// Three pixels don't fill a multiple of four bytes at 24 bits or fewer, so that the padding of
// rows is tested as well.
constexpr int width = 3, height = 2;

struct BmpForm
{
    int bits;
    // 12 selects the old core header, which has sizes of two bytes and palette entries of three.
    // Other lengths use four bytes for both.
    int headerSize = 40;
    bool topDown = false;
    int foreignBytes = 0;  ///< in front
    int gap = 0;           ///< between the palette and the pixels
    int paletteCount = -1; ///< as many as the bits can name
};

// Lowest byte first, as BMP files want it: number(0x1234, 2) gives 0x34, 0x12. A negative height
// arrives as its two's complement, -2 as 0xfffffffe. More than four bytes would shift too far.
std::string number(std::uint32_t value, int bytes)
{
    std::string text;
    for (int i = 0; i < bytes; ++i)
        text += static_cast<char>(value >> (8 * i));
    return text;
}

// Below 24 bits the pixels count through the colours that the bits can name, at most six. With 1
// bit, pixel 5 gets 5 % 2 = 1 and so 0xff0000; with 4 or 8 bits each pixel has a colour of its
// own.
std::uint32_t colorAt(const BmpForm& form, int pixel)
{
    return colors[form.bits < 24 ? pixel % std::min(6, 1 << form.bits) : pixel];
}

std::string bmpRow(const BmpForm& form, int y)
{
    std::string row;
    unsigned int packed = 0, packedBits = 0;
    for (int pixel = y * width; pixel < (y + 1) * width; ++pixel) {
        if (form.bits >= 24) {
            // The lowest byte of the colour is blue, so number() gives blue, green, red. At 32
            // bits a fourth byte follows that must not influence the pixel.
            row += number(colorAt(form, pixel), 3) + std::string(form.bits == 32, '\x77');
            continue;
        }
        // The first pixel ends up in the highest bits. With 4 bits, row 0 has the indices 0, 1, 2
        // and becomes 0x01, 0x20.
        packed = packed << form.bits | pixel % std::min(6, 1 << form.bits);
        packedBits += form.bits;
        if (packedBits == 8 || pixel + 1 == (y + 1) * width) {
            // A byte begun at the end of the row is filled up with zeros from the right. With 1
            // bit, row 1 has the indices 1, 0, 1, and 101 shifted by 8 - 3 = 5 gives 0xa0. For a
            // full byte the shift is 0.
            row += static_cast<char>(packed << (8 - packedBits));
            packed = packedBits = 0;
        }
    }
    // Rows are padded to a multiple of four bytes: 9 bytes at 24 bits become 12, while 12 bytes at
    // 32 bits stay as they are.
    row.resize((row.size() + 3) / 4 * 4, '\x55');
    return row;
}

/// The same 3 x 2 pixels in any form; fewer bits have fewer colours.
std::string bmp(const BmpForm& form)
{
    const bool isCore = form.headerSize == 12;
    std::string palette;
    // True colours need no palette. Otherwise a negative count stands for every index that the
    // bits can name, so 8 bits give 256 entries.
    const int count = form.bits >= 24 ? 0 : form.paletteCount < 0 ? 1 << form.bits : form.paletteCount;
    // No pixel refers to an entry from 6 on, so their grey never belongs in a result.
    for (int i = 0; i < count; ++i)
        palette += number(i < 6 ? colors[i] : 0x999999, isCore ? 3 : 4);
    palette += std::string(form.gap, '\x66');

    std::string info = number(form.headerSize, 4);
    const int sizeBytes = isCore ? 2 : 4;
    info += number(width, sizeBytes) + number(form.topDown ? -height : height, sizeBytes);
    info += number(1, 2) + number(form.bits, 2);
    // Fills the rest of the header with zeros, which includes the field for compression: zero
    // means none. Of 40 bytes 16 are written so far, and the core header is already complete with
    // its 12.
    info.resize(form.headerSize);

    // The place of the pixels is counted from "BM", not from foreign bytes in front. It includes
    // the gap, which was appended to the palette: a plain 24-bit file gives 14 + 40 = 54.
    std::string file =
        "BM" + std::string(8, '\0') + number(14 + form.headerSize + palette.size(), 4) + info + palette;
    // BMP files hold the lowest row first, unless the height is negative.
    file += form.topDown ? bmpRow(form, 0) + bmpRow(form, 1) : bmpRow(form, 1) + bmpRow(form, 0);
    return std::string(form.foreignBytes, 'x') + file;
}

// JPEG files

std::string jpeg(J_COLOR_SPACE space, int components, int edge, unsigned char value)
{
    jpeg_compress_struct encoder;
    jpeg_error_mgr errors;
    // Has to be set before the encoder is created, since creating it can already report an error.
    encoder.err = jpeg_std_error(&errors);
    jpeg_create_compress(&encoder);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // libjpeg allocates the buffer itself, as none is given, and leaves freeing it to the caller.
    jpeg_mem_dest(&encoder, &bytes, &size);
    encoder.image_width = encoder.image_height = edge;
    encoder.input_components = components;
    encoder.in_color_space = space;
    // Derives its settings from the colour space, which therefore has to be set before.
    jpeg_set_defaults(&encoder);
    jpeg_start_compress(&encoder, TRUE);
    std::vector<unsigned char> row(edge * components, value);
    for (int y = 0; y < edge; ++y) {
        unsigned char* start = row.data();
        jpeg_write_scanlines(&encoder, &start, 1);
    }
    // Only now are the pointer and the size of the result final, so they must not be read earlier.
    jpeg_finish_compress(&encoder);
    jpeg_destroy_compress(&encoder);
    const std::string text(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return text;
}

// PNG bytes

/// One bit for each pixel, all of the first colour. Larger ones than the library itself makes:
/// all rows are the same.
std::string png(int width, int height, std::uint32_t color = 0)
{
    CqRasterImage image;
    image.width = width;
    image.height = height;
    image.bitsPerPixel = 1;
    image.paletteCount = 1;
    image.palette = std::make_unique<unsigned char[]>(3);
    // make_unique sets the bytes to zero, so each pixel has index 0, the only palette entry. All
    // row pointers lead to this single row, which keeps even huge pictures small in memory.
    image.pixels = std::make_unique<unsigned char[]>(cqRasterRowLength(width, 1));
    image.rows = std::make_unique<unsigned char*[]>(height);
    std::fill_n(image.rows.get(), height, image.pixels.get());
    // Red first: 0x123456 is shifted by 16, 8 and 0 and gives 0x12, 0x34, 0x56.
    for (int i = 0; i < 3; ++i)
        image.palette[i] = static_cast<unsigned char>(color >> (16 - 8 * i));
    std::ostringstream stream;
    EXPECT_TRUE(writePngToStream(stream, image, false));
    return stream.str();
}

// Points into the text itself, so the text must outlive the pointer and stay unchanged.
const unsigned char* bytesOf(const std::string& text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

// A resource provider that serves the same bytes for any name and counts how often it is asked.
// The data stays in its own string, so this must not change while the library reads it. Empty
// bytes stand for a resource without content.
class Provider : public CqImageResourceProvider
{
public:
    std::uint64_t obtainResource(const std::string&, const unsigned char** data) override
    {
        ++calls;
        // Emptied before it is called, so that a request from within the callback doesn't start it
        // again without end.
        if (meanwhile)
            std::exchange(meanwhile, nullptr)();
        *data = bytesOf(bytes);
        return bytes.size();
    }

    std::string bytes;
    std::function<void()> meanwhile;
    int calls = 0;
};

} // namespace

TEST_F(ImageFile, bmpPixelsKeepTheirPlaceAndColorInEveryForm)
{
    const BmpForm forms[] = {
        {.bits = 24},
        {.bits = 24, .topDown = true},
        {.bits = 24, .headerSize = 12},
        {.bits = 24, .headerSize = 124, .foreignBytes = 36, .gap = 7},
        {.bits = 32},
        {.bits = 32, .topDown = true},
        {.bits = 8},
        {.bits = 8, .headerSize = 12, .gap = 2},
        {.bits = 8, .gap = 1000}, // a palette of more colours than pixels can name
        {.bits = 4, .topDown = true},
        {.bits = 4, .paletteCount = 6},
        {.bits = 1},
    };
    for (const BmpForm& form : forms) {
        Pixels expected;
        for (int i = 0; i < width * height; ++i)
            expected.push_back(colorAt(form, i));
        // The same file is written anew for each form, so the path can't tell the forms apart and
        // the loader has to read it each time.
        EXPECT_EQ(pixelsOf(CqImage(write("a.bmp", bmp(form)))), expected)
            << form.bits << " bits, header " << form.headerSize << (form.topDown ? ", top down" : "");
    }
}

TEST_F(ImageFile, bmpPixelsBeyondThePaletteAreBlack)
{
    // The pixels use the indices 0 to 5, but the palette ends at 3, so the last two pixels have no
    // entry.
    const std::string file = bmp({.bits = 8, .paletteCount = 4});
    EXPECT_EQ(pixelsOf(CqImage(write("a.bmp", file))),
              (Pixels{colors[0], colors[1], colors[2], colors[3], 0, 0}));
}

TEST_F(ImageFile, damagedAndHostileFilesGiveNothing)
{
    // The first file has 54 + 2 * 12 = 78 bytes. Cutting off five takes the three padding bytes of
    // the last row and two bytes of its last pixel. The second has a palette of 1024 bytes, so 200
    // bytes end within it.
    const std::string good = bmp({.bits = 24}), palette = bmp({.bits = 8});
    const std::string photo = jpeg(JCS_GRAYSCALE, 1, 4, 90);
    const auto patched = [](std::string file, std::size_t offset, const std::string& bytes) {
        // Replaces as many bytes as it inserts, so the length and all later offsets stay the same.
        // The file is taken by value, which leaves the original intact for other cases.
        return file.replace(offset, bytes.size(), bytes);
    };
    // Height and width start five bytes on, behind the marker, a length and the precision. The
    // case below sets them to 21862 and 65500: at three bytes for each pixel that is 4295883000,
    // just 915704 above what 32 bits can hold.
    const std::size_t frame = photo.find("\xff\xc0"); // holds height and width, high byte first
    // Offsets in the BMP cases follow bmp(): 10 is the place of the pixels, 14 the header length,
    // 18 the width, 22 the height, 28 the bits and 30 the compression. 1100000 pixels of one bit
    // need 137500 bytes, so the 140000 added ones make sure that this file isn't refused for being
    // too short.
    const struct
    {
        const char* what;
        std::string name;
        std::string bytes;
    } cases[] = {
        {"empty", "a.bmp", ""},
        {"no mark", "a.bmp", std::string(500, 'x')},
        {"cut in the header", "a.bmp", good.substr(0, 30)},
        {"cut in the palette", "a.bmp", palette.substr(0, 200)},
        {"cut in the last row", "a.bmp", good.substr(0, good.size() - 5)},
        {"pixels inside the header", "a.bmp", patched(good, 10, number(53, 4))},
        {"pixels behind the end", "a.bmp", patched(good, 10, number(0xffffffff, 4))},
        {"header too short", "a.bmp", patched(good, 14, number(11, 4))},
        {"header too long", "a.bmp", bmp({.bits = 24, .headerSize = 125})},
        {"no width", "a.bmp", patched(good, 18, number(0, 4))},
        {"huge width", "a.bmp", patched(good, 18, number(0x7fffffff, 4))},
        {"huge height", "a.bmp", patched(good, 22, number(0x7fffffff, 4))},
        {"height without a positive form", "a.bmp", patched(good, 22, number(0x80000000, 4))},
        {"16 bits", "a.bmp", patched(good, 28, number(16, 2))},
        {"compressed", "a.bmp", patched(palette, 30, number(1, 4))},
        {"wider than a PNG", "a.bmp",
         patched(bmp({.bits = 1}), 18, number(1100000, 4) + number(1, 4)) + std::string(140000, 'x')},
        {"no palette", "a.bmp", bmp({.bits = 8, .paletteCount = 0})},
        {"empty", "a.jpg", ""},
        {"no JPEG", "a.jpg", good},
        {"four inks", "a.jpg", jpeg(JCS_CMYK, 4, 4, 90)},
        {"4 GB and a little, which 32 bits take for little", "a.jpg",
         patched(photo, frame + 5, "\x55\x66\xff\xdc")},
        {"empty", "a.png", ""},
    };
    CqImageHelper_CAIRO helper;
    for (const auto& c : cases) {
        unsigned char untouched = 0;
        unsigned char* buffer = &untouched;
        testing::internal::CaptureStderr();
        EXPECT_EQ(helper.loadImageBufferFromFile(write(c.name, c.bytes), &buffer), 0u)
            << c.name << ": " << c.what;
        // A failure must give 0 and also leave the caller's pointer alone.
        EXPECT_EQ(buffer, &untouched) << c.name << ": " << c.what;
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << c.name << ": " << c.what;
    }
}

TEST_F(ImageFile, theEndingTellsTheKindOfFile)
{
    const std::string bitmap = bmp({.bits = 24}), photo = jpeg(JCS_GRAYSCALE, 1, 4, 90), drawing = png(5, 6);
    // An empty size means that nothing loads. Upper case doesn't matter, and only a dot in the
    // last part of the path counts: "a.png/picture" has no ending. A PNG named "a.bmp" fails
    // because the ending, not the content, chooses the decoder.
    const struct
    {
        const char* name;
        const std::string& bytes;
        CqSize size;
    } cases[] = {
        {"a.PNG", drawing, {5, 6}},     {"a.b/c.bmp", bitmap, {3, 2}}, {"\u20AC.JpEg", photo, {4, 4}},
        {"a.jpg", photo, {4, 4}},       {"a.gif", drawing, {}},        {"png", drawing, {}},
        {"a.png/picture", drawing, {}}, {"a.bmp", drawing, {}},
    };
    for (const auto& c : cases) {
        const std::string path = write(c.name, c.bytes);
        EXPECT_EQ(CqImage(path).getSize(), c.size) << c.name;
        const std::unique_ptr<CqImage> image(CqImageHelper_CAIRO().imageFromFile(path));
        // A null image counts as the empty size.
        EXPECT_EQ(image ? image->getSize() : CqSize(), c.size) << c.name;
        std::filesystem::remove_all(path);
        // On Linux a folder can be opened like a file for reading, and only the reading itself
        // fails. So each name is tried again as a folder.
        std::filesystem::create_directory(path);
        EXPECT_FALSE(CqImage().loadFromFile(path)) << c.name << " is a folder";
        std::filesystem::remove_all(path);
    }
    EXPECT_FALSE(CqImage().loadFromFile(""));
    EXPECT_FALSE(CqImage().loadFromFile((m_folder / "missing.png").string()));
}

TEST_F(ImageFile, greyJpegsBecomeColors)
{
    const std::string photo = jpeg(JCS_GRAYSCALE, 1, 4, 0x5a);
    EXPECT_EQ(pixelsOf(CqImage(write("a.jpg", photo))), Pixels(16, 0x5a5a5a));

    // What is there of a photo is shown; libjpeg's complaint is not the host's business.
    testing::internal::CaptureStderr();
    // The last two bytes are the mark that ends a JPEG; all pixels come before it.
    EXPECT_EQ(CqImage(write("a.jpg", photo.substr(0, photo.size() - 2))).getSize(), CqSize(4, 4));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST(Image, takesOnlyWholePngs)
{
    const std::string whole = png(5, 6, 0x123456);
    const CqImage image(bytesOf(whole), whole.size());
    EXPECT_EQ(pixelsOf(image), Pixels(30, 0x123456));

    const std::string cases[] = {whole.substr(0, whole.size() / 2), whole.substr(0, 10), "no PNG"};
    for (const std::string& bytes : cases) {
        // On the heap and without a terminator, so that a read too far shows.
        const std::vector<unsigned char> exact(bytes.begin(), bytes.end());
        // Starts as a valid image, so the checks show that loading broken bytes takes the old
        // picture away. The returned true doesn't tell whether decoding has worked; only isValid()
        // does.
        CqImage broken = image;
        EXPECT_TRUE(broken.loadFromBuffer(exact.data(), exact.size()));
        EXPECT_FALSE(broken.isValid()) << bytes.size() << " bytes";
        EXPECT_FALSE(broken.getPainterInfo());
    }
}

TEST(Image, hugePngsAreRefusedBeforeTheyTakeMemory)
{
    const auto peak = [] {
        // The highest memory use of the process so far. It never falls, so only its growth counts.
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss; // kilobytes
    };
    // At four bytes each, these 536887295 pixels would take more than 2 GB.
    const std::string bytes = png(32767, 16385); // 64 KB that stand for more than 500 million pixels
    const long before = peak();
    EXPECT_FALSE(CqImage(bytesOf(bytes), bytes.size()).isValid());
    // The difference is in kilobytes, so the limit is 1 GB.
    EXPECT_LT(peak() - before, 1 << 20);
}

TEST(Image, copiesShareTheirPixelsUntilOneIsReloaded)
{
    const std::string bytes = png(5, 6);
    CqImage copy;
    {
        CqImage image(bytesOf(bytes), bytes.size());
        copy = image;
        // Equal pointers show that the copy shares the picture instead of holding one of its own.
        EXPECT_EQ(copy.getPainterInfo(), image.getPainterInfo());
        // The failed load empties this image only. The copy has to survive that and also the end
        // of this scope.
        EXPECT_FALSE(image.loadFromBuffer(nullptr, 7));
        EXPECT_FALSE(image.isValid());
    }
    EXPECT_EQ(copy.getSize(), CqSize(5, 6));
}

TEST(Image, resourcesAreAskedForOnceAndKept)
{
    CqImageHelper_CAIRO helper;
    // An optional can destroy its provider and build a new one in the same place, which the end of
    // this test needs.
    std::optional<Provider> owned(std::in_place);
    Provider& provider = *owned;
    EXPECT_FALSE(helper.imageFromResource(nullptr, "a"));
    // The provider has no bytes yet. This failure must not be kept, or the request below would
    // find no image either.
    EXPECT_FALSE(helper.imageFromResource(&provider, "a"));
    provider.bytes = png(5, 6);

    // The host may take the library's lock, and even ask for the same image.
    CqImage* inner = nullptr;
    provider.meanwhile = [&] {
        ASSERT_TRUE(cqGlobalMutex.try_lock());
        cqUnlock();
        // Runs while the outer request is still waiting for its bytes. The inner one finishes
        // first, and the outer one must then return the same image instead of a second one.
        inner = helper.imageFromResource(&provider, "a");
    };
    CqImage* image = helper.imageFromResource(&provider, "a");
    ASSERT_TRUE(image);
    EXPECT_EQ(image, inner);
    EXPECT_EQ(image->getSize(), CqSize(5, 6));

    provider.calls = 0;
    // Another helper finds the image without asking the provider, so images are kept beyond a
    // single helper.
    EXPECT_EQ(CqImageHelper_CAIRO().imageFromResource(&provider, "a"), image);
    EXPECT_EQ(provider.calls, 0);
    // The name is part of the key: equal bytes under another name give an image of their own.
    EXPECT_NE(helper.imageFromResource(&provider, "b"), image);

    // What was kept for the destroyed provider must not be found again through its address, or the
    // size below would still be 5 x 6.
    owned.emplace().bytes = png(7, 8); // at the same address
    EXPECT_EQ(helper.imageFromResource(&provider, "a")->getSize(), CqSize(7, 8));
}
