/*
 * Write callbacks for cairo, one for a file and one for a buffer that grows, which report failure
 * by their return value.
 */
#include "render/CqOutputStreams.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

int writeToFileCallback(void* closure, const unsigned char* data, unsigned int length)
{
    auto* file = static_cast<std::FILE*>(closure);
    // A write that is cut short counts as a failure, and so does a null file.
    return file && std::fwrite(data, 1, length, file) == length ? cqWriteSuccess : cqWriteError;
}

int writeToBufferCallback(void* closure, const unsigned char* data, unsigned int length)
{
    const auto* output = static_cast<const CqMemoryOutput*>(closure);
    if (!output || !output->buffer || !output->size)
        return cqWriteError;
    if (length == 0) // `realloc` to nothing would free the buffer
        return cqWriteSuccess;

    // A failed `realloc` leaves the old block allocated, so the output keeps its pointer until the
    // result is known.
    void* grown = std::realloc(*output->buffer, *output->size + length);
    if (!grown) {
        std::free(*output->buffer);
        *output->buffer = nullptr;
        *output->size = 0;
        return cqWriteError;
    }
    *output->buffer = static_cast<unsigned char*>(grown);
    std::memcpy(*output->buffer + *output->size, data, length);
    *output->size += length;
    return cqWriteSuccess;
}
