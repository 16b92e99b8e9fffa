#pragma once

#include <cstdio>

struct CqRasterImage;

/// Reads an uncompressed BMP of 1, 4, 8, 24 or 32 bits from the stream's position
/// on; 32-bit pixels lose their fourth byte. False for anything else and for a
/// file that ends too early; `image` is of no use then. The stream must be able
/// to seek: no more memory is taken than its length justifies.
bool readBmpStream(std::FILE* stream, CqRasterImage& image);
