#pragma once

#include "foundation/CqSize.h"

#include <cstdio>

struct CqMemoryOutput;
struct CqRasterImage;

/// Decodes an open file into 24-bit pixels: red, green, blue. False when it is
/// no JPEG, has colours that don't convert (CMYK), or is too large; `image` is of
/// no use then.
bool decodeJpegFile(std::FILE* file, CqRasterImage& image);

// Both encoders take the pixels of a cairo 32-bit surface (blue, green, red and
// an ignored byte) in rows of exactly 4 * width bytes. False when there is
// nothing to encode, the size is more than a JPEG can have, or writing failed.

/// What was written before a failure stays in the file. Flushes it, so that a
/// full disk shows here.
bool encodeJpegToFile(std::FILE* file, const unsigned char* pixels, CqSize size);

/// Puts a new buffer into `output`, without a look at what was there; null and 0
/// after a failure.
bool encodeJpegToMemory(const CqMemoryOutput& output, const unsigned char* pixels, CqSize size);
