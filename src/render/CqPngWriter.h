#pragma once

#include <iosfwd>

struct CqRasterImage;

/// Appends the image to an in-memory stream as PNG: 24-bit pixels as RGB, others
/// with their palette, where indices beyond it become black. `swapBlueAndRed`
/// is for 24-bit pixels in blue, green, red order. False when it failed.
bool writePngToStream(std::ostream& stream, const CqRasterImage& image, bool swapBlueAndRed);
