#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqSize.h"

#include <cstdint>
#include <memory>
#include <string>

struct CqPainterInfo;

/// A raster image that the painter can draw. Copies are cheap: they share the
/// decoded pixels, which go with the last of them.
class CQ_API CqImage
{
public:
    CqImage() = default;
    /// From a PNG, BMP or JPEG file, see `loadFromFile`.
    explicit CqImage(const std::string& path);
    /// From PNG bytes, which are not kept.
    CqImage(const unsigned char* data, std::uint64_t size);
    virtual ~CqImage() = default;

    CqImage(const CqImage&) = default;
    CqImage& operator=(const CqImage&) = default;

    /// Replaces the image; a failure leaves it empty. The UTF-8 path's ending
    /// tells the kind of file. True when the file could be read, even if a PNG
    /// then held no image: `isValid` tells.
    bool loadFromFile(const std::string& path);
    /// The same for PNG bytes; false only when there are none.
    bool loadFromBuffer(const unsigned char* data, std::uint64_t size);

    /// In pixels; {0, 0} for an empty image.
    CqSize getSize() const;
    bool isValid() const;

    /// For painters; null for an empty image. Stays the image's.
    CqPainterInfo* getPainterInfo() const { return m_info.get(); }

private:
    std::shared_ptr<CqPainterInfo> m_info;
};
