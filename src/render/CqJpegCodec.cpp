/*
 * Reads and writes JPEG through libjpeg, whose errors are turned into a false result. Each codec
 * run sits inside `runGuarded`, and an error reported in it jumps back there; the codec is
 * destroyed afterwards in either case. Encoding collects bytes in a JpegDestination and passes
 * them to a write callback, which is all that differs between files and memory.
 */
#include "render/CqJpegCodec.h"

#include "render/CqOutputStreams.h"
#include "render/CqRasterImage.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

#include <jerror.h>
#include <jpeglib.h>

namespace
{

// Derived from libjpeg's struct, so that `jpegErrorExit` can get from the codec's error pointer to
// the jump buffer.
struct JpegErrors : jpeg_error_mgr
{
    std::jmp_buf jump;
};

[[noreturn]] void jpegErrorExit(j_common_ptr codec)
{
    std::longjmp(static_cast<JpegErrors*>(codec->err)->jump, 1);
}

/// The library's own handling would end the process and write to the host's
/// error stream.
jpeg_error_mgr* initialize(JpegErrors& errors)
{
    jpeg_std_error(&errors);
    errors.error_exit = jpegErrorExit;
    errors.output_message = [](j_common_ptr) {};
    return &errors;
}

/// The result of `steps`, false when libjpeg reports an error in them. They end
/// with a jump then: nothing in them may need its destructor.
template<class Steps>
bool runGuarded(JpegErrors& errors, const Steps& steps)
{
    // Stays in the function that calls the steps, because a jump is valid only while the frame
    // that called setjmp is alive. The codec structs belong to the caller and thus keep their
    // contents over the jump.
    if (setjmp(errors.jump))
        return false;
    return steps();
}

/// Sends the compressed bytes through a write callback, so that files and memory
/// take the same way. (libjpeg's own memory destination loses its buffer after
/// an error.)
struct JpegDestination : jpeg_destination_mgr
{
    int (*write)(void* closure, const unsigned char* data, unsigned int length);
    void* closure;
    JOCTET bytes[16 * 1024];
};

JpegDestination& destinationOf(j_compress_ptr encoder)
{
    return *static_cast<JpegDestination*>(encoder->dest);
}

void startBuffer(j_compress_ptr encoder)
{
    JpegDestination& destination = destinationOf(encoder);
    destination.next_output_byte = destination.bytes;
    destination.free_in_buffer = sizeof destination.bytes;
}

void writeBytes(j_compress_ptr encoder, std::size_t count)
{
    JpegDestination& destination = destinationOf(encoder);
    // ERREXIT ends in `jpegErrorExit`, so a failed write abandons the whole encoding. This may run
    // only within `runGuarded`.
    if (destination.write(destination.closure, destination.bytes, count) != cqWriteSuccess)
        ERREXIT(encoder, JERR_FILE_WRITE);
}

boolean writeFullBuffer(j_compress_ptr encoder)
{
    // All of it: libjpeg leaves the counters of a full buffer as they were.
    writeBytes(encoder, sizeof destinationOf(encoder).bytes);
    startBuffer(encoder);
    return TRUE;
}

void writeLastBuffer(j_compress_ptr encoder)
{
    // Only the used part: with 6384 of 16384 bytes free, 10000 are written.
    writeBytes(encoder, sizeof destinationOf(encoder).bytes - destinationOf(encoder).free_in_buffer);
}

void setParameters(j_compress_ptr encoder, CqSize size)
{
    constexpr int quality = 75; // percent
    encoder->image_width = size.width;
    encoder->image_height = size.height;
    encoder->input_components = 4;
    encoder->in_color_space = JCS_EXT_BGRA;
    // Derives the colour space of the JPEG from `in_color_space`, which must be set before. It
    // also resets quality and `optimize_coding`, so those come after it.
    jpeg_set_defaults(encoder);
    jpeg_set_quality(encoder, quality, TRUE);
    encoder->optimize_coding = TRUE;
}

bool encodeJpeg(JpegDestination& destination, const unsigned char* pixels, CqSize size)
{
    if (!pixels || size.width <= 0 || size.height <= 0)
        return false;
    destination.init_destination = startBuffer;
    destination.empty_output_buffer = writeFullBuffer;
    destination.term_destination = writeLastBuffer;

    JpegErrors errors;
    // Zeroed, so that `jpeg_destroy_compress` finds nothing to release if creating the encoder
    // already fails.
    jpeg_compress_struct encoder{};
    encoder.err = initialize(errors);
    const bool isEncoded = runGuarded(errors, [&] {
        jpeg_create_compress(&encoder);
        // Not earlier, because `jpeg_create_compress` clears the struct except for a few fields
        // such as `err`.
        encoder.dest = &destination;
        setParameters(&encoder, size);
        jpeg_start_compress(&encoder, TRUE);
        while (encoder.next_scanline < encoder.image_height) {
            // The 4ll makes the offset 64 bits wide, as large images need. At a width of 100, row
            // 2 starts at byte 800. libjpeg only reads the row, though its type isn't const.
            auto* row = const_cast<JSAMPROW>(pixels + 4ll * size.width * encoder.next_scanline);
            jpeg_write_scanlines(&encoder, &row, 1);
        }
        jpeg_finish_compress(&encoder);
        return true;
    });
    jpeg_destroy_compress(&encoder);
    return isEncoded;
}

} // namespace

bool decodeJpegFile(std::FILE* file, CqRasterImage& image)
{
    image = {};
    JpegErrors errors;
    jpeg_decompress_struct decoder{};
    decoder.err = initialize(errors);
    const bool isDecoded = runGuarded(errors, [&] {
        jpeg_create_decompress(&decoder);
        jpeg_stdio_src(&decoder, file);
        jpeg_read_header(&decoder, TRUE);
        decoder.out_color_space = JCS_RGB;

        // Before the start, where libjpeg allocates buffers for the whole image.
        image.width = decoder.image_width;
        image.height = decoder.image_height;
        image.bitsPerPixel = 24;
        // Memory for the pixels belongs to the caller's `image`, so a later jump doesn't leak it.
        // A failure here returns normally, without a jump.
        if (!image.allocate())
            return false;

        jpeg_start_decompress(&decoder);
        // `output_scanline` advances with each row read, and no scaling is set, so `output_height`
        // equals the height allocated above.
        while (decoder.output_scanline < decoder.output_height)
            jpeg_read_scanlines(&decoder, &image.rows[decoder.output_scanline], 1);
        jpeg_finish_decompress(&decoder);
        return true;
    });
    jpeg_destroy_decompress(&decoder);
    return isDecoded;
}

bool encodeJpegToFile(std::FILE* file, const unsigned char* pixels, CqSize size)
{
    JpegDestination destination;
    destination.write = writeToFileCallback;
    destination.closure = file;
    return encodeJpeg(destination, pixels, size) && std::fflush(file) == 0;
}

bool encodeJpegToMemory(const CqMemoryOutput& output, const unsigned char* pixels, CqSize size)
{
    if (!output.buffer || !output.size)
        return false;
    *output.buffer = nullptr;
    *output.size = 0;
    JpegDestination destination;
    destination.write = writeToBufferCallback;
    destination.closure = const_cast<CqMemoryOutput*>(&output);
    if (encodeJpeg(destination, pixels, size))
        return true;

    // Releases what the callback had stored before the failure. The pointer was set to null at the
    // start, so this can't free a buffer the caller had there.
    std::free(*output.buffer);
    *output.buffer = nullptr;
    *output.size = 0;
    return false;
}
