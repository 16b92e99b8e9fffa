#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqSize.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>

class CqImage;
class CqImageResourceProvider;
struct CqPainterInfo;

/// Makes images of files, of PNG bytes and of the host's resources.
/// `cqCreateImageHelper` returns one for the drawing back end.
class CQ_API CqImageHelper
{
public:
    virtual ~CqImageHelper() = default;

    // What the drawing back end does.

    /// Decodes PNG bytes. Null when they hold no image, or one of more than
    /// `CqRasterImage::maxPixelCount` pixels. `freeImageData` releases the result.
    virtual CqPainterInfo* createImageData(const unsigned char* data, std::uint64_t size) = 0;
    virtual void freeImageData(CqPainterInfo* info) = 0;
    virtual CqSize obtainImageSize(const CqPainterInfo* info) = 0;

    // Files.

    /// Reads a file into PNG bytes and returns their count. The ending of the
    /// UTF-8 path tells its kind: a .png is taken as it stands, a .bmp, .jpg or
    /// .jpeg is converted. 0 for every failure; `buffer` is then left alone.
    /// `freeImageBuffer` releases the bytes.
    virtual std::uint64_t loadImageBufferFromFile(const std::string& path, unsigned char** buffer);
    virtual void freeImageBuffer(unsigned char* buffer);

    // Images.

    /// Null when the file can't be read. The caller owns the image.
    virtual CqImage* imageFromFile(const std::string& path);
    /// Never null, but empty when the bytes are no PNG. The caller owns it.
    virtual CqImage* imageFromBuffer(const unsigned char* data, std::uint64_t size);
    /// The provider's image of that name; null without a provider or when it
    /// has none. It is asked once for each image. The image belongs to the
    /// library, which keeps it as long as the provider lives: don't delete it.
    virtual CqImage* imageFromResource(CqImageResourceProvider* provider, const std::string& name);

    /// Frees the images of a provider, which does that itself when it dies.
    static void forgetProvider(const CqImageResourceProvider* provider);

private:
    using ResourceKey = std::pair<CqImageResourceProvider*, std::string>;

    /// Guarded by a lock of its own: a host may hold the global one while it deletes a provider.
    /// Entries are never replaced.
    static std::map<ResourceKey, std::unique_ptr<CqImage>> s_resourceImages;
};
