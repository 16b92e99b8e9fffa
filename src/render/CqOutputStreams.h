#pragma once

#include <cstdint>

/// Where an output in memory goes: the caller's two variables. The buffer is
/// allocated with `malloc`; whoever has the variables frees it.
struct CqMemoryOutput
{
    unsigned char** buffer = nullptr;
    std::int64_t* size = nullptr;
};

// What the write callbacks return: cairo's numbers for success and for a write
// error. cairo's callback type names its own enumeration, so hand it a lambda
// that casts the result.

constexpr int cqWriteSuccess = 0;
constexpr int cqWriteError = 11;

/// Writes to the C `FILE*` in `closure`. The file buffers: a full disk may show
/// only when it is flushed or closed.
int writeToFileCallback(void* closure, const unsigned char* data, unsigned int length);

/// Appends to the `CqMemoryOutput` in `closure`. When the buffer can't grow it is
/// freed, and the output is null and 0 afterwards.
int writeToBufferCallback(void* closure, const unsigned char* data, unsigned int length);
