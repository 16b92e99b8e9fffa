#pragma once

#include "foundation/CqSize.h"

#include <iosfwd>

struct CqRasterImage;

/// Appends the image to an in-memory stream as PNG: 24-bit pixels as RGB, others
/// with their palette, where indices beyond it become black. `swapBlueAndRed`
/// is for 24-bit pixels in blue, green, red order. False when it failed.
bool writePngToStream(std::ostream& stream, const CqRasterImage& image, bool swapBlueAndRed);

/// The same for a drawing, whose pixels hold alpha, red, green and blue in 32 bits, the colours
/// multiplied by alpha. `write` is one of the callbacks of CqOutputStreams.h.
bool writeDrawingAsPng(const unsigned char* pixels, int bytesPerRow, CqSize size,
                       int (*write)(void* closure, const unsigned char* data, unsigned int length),
                       void* closure);
