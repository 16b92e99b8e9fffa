/*
 * Brings files and resources into the one form that images are made from, PNG bytes. The ending of
 * a path selects the reader; BMP and JPEG pass through a CqRasterImage and the PNG writer, while a
 * PNG file is handed on unchecked until it is decoded. Images from files belong to the caller,
 * whereas those from resources stay in a static map under `resourceMutex` until their provider is
 * forgotten.
 */
#include "render/CqImageHelper.h"

#include "foundation/CqFile.h"
#include "foundation/CqGlobals.h"
#include "foundation/CqText.h"
#include "render/CqBmpReader.h"
#include "render/CqImage.h"
#include "render/CqImageResourceProvider.h"
#include "render/CqInputFile.h"
#include "render/CqJpegCodec.h"
#include "render/CqPngWriter.h"
#include "render/CqRasterImage.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <sstream>

namespace
{

enum class ImageKind
{
    Unknown,
    Png,
    Bmp,
    Jpeg
};

struct CloseFile
{
    void operator()(std::FILE* file) const { std::fclose(file); }
};

struct FreeBuffer
{
    void operator()(unsigned char* buffer) const { std::free(buffer); }
};
using Buffer = std::unique_ptr<unsigned char, FreeBuffer>;

ImageKind obtainImageKindFromPath(const std::string& path)
{
    constexpr struct
    {
        std::string_view ending;
        ImageKind kind;
    } kinds[] = {{"png", ImageKind::Png},
                 {"bmp", ImageKind::Bmp},
                 {"jpg", ImageKind::Jpeg},
                 {"jpeg", ImageKind::Jpeg}};

    // A dot in a directory name does no harm: "a.jpg/b" yields the ending "jpg/b", which matches
    // no row.
    const std::size_t dot = path.rfind('.');
    if (dot == std::string::npos)
        return ImageKind::Unknown;
    const std::string ending = cqToLower(path.substr(dot + 1));
    for (const auto& row : kinds) {
        if (row.ending == ending)
            return row.kind;
    }
    return ImageKind::Unknown;
}

// Uses malloc because the bytes leave through a plain pointer and `freeImageBuffer` releases them
// with free.
Buffer allocateBuffer(std::size_t size)
{
    return Buffer(static_cast<unsigned char*>(std::malloc(size)));
}

// Held for looking up, inserting and erasing, but not while a provider is asked.
std::mutex resourceMutex;

std::uint64_t readWholeFile(std::FILE* file, unsigned char** buffer)
{
    const std::size_t size = cqGetRemainingLength(file);
    // The buffer keeps ownership until everything has been read, so a short read frees the bytes
    // and leaves the caller's pointer untouched.
    Buffer bytes = size > 0 ? allocateBuffer(size) : nullptr;
    if (!bytes || std::fread(bytes.get(), 1, size, file) != size)
        return 0;
    *buffer = bytes.release();
    return size;
}

// The PNG is completed in a stream first, since its size isn't known before; then it is copied
// into a buffer that `freeImageBuffer` can release.
std::uint64_t convertToPng(const CqRasterImage& image, bool swapBlueAndRed, unsigned char** buffer)
{
    std::ostringstream stream;
    if (!writePngToStream(stream, image, swapBlueAndRed))
        return 0;
    const std::string_view png = stream.view();
    Buffer bytes = allocateBuffer(png.size());
    if (!bytes)
        return 0;
    std::memcpy(bytes.get(), png.data(), png.size());
    *buffer = bytes.release();
    return png.size();
}

} // namespace

std::uint64_t CqImageHelper::loadImageBufferFromFile(const std::string& path, unsigned char** buffer)
{
    const ImageKind kind = obtainImageKindFromPath(path);
    if (!buffer || kind == ImageKind::Unknown)
        return 0;
    const std::unique_ptr<std::FILE, CloseFile> file(cqOpenFile(path, "rb"));
    if (!file)
        return 0;

    CqRasterImage image;
    switch (kind) {
    case ImageKind::Unknown:
        break;
    case ImageKind::Png:
        return readWholeFile(file.get(), buffer);
    case ImageKind::Bmp:
        // Bitmap pixels are still blue, green, red and need the swap; the JPEG decoder delivers
        // red first.
        return readBmpStream(file.get(), image) ? convertToPng(image, true, buffer) : 0;
    case ImageKind::Jpeg:
        return decodeJpegFile(file.get(), image) ? convertToPng(image, false, buffer) : 0;
    }
    return 0;
}

void CqImageHelper::freeImageBuffer(unsigned char* buffer)
{
    std::free(buffer);
}

CqImage* CqImageHelper::imageFromFile(const std::string& path)
{
    unsigned char* buffer = nullptr;
    const std::uint64_t size = loadImageBufferFromFile(path, &buffer);
    // The image decodes the bytes in its constructor, so they can be freed right after.
    CqImage* image = buffer && size > 0 ? imageFromBuffer(buffer, size) : nullptr;
    freeImageBuffer(buffer);
    return image;
}

CqImage* CqImageHelper::imageFromBuffer(const unsigned char* data, std::uint64_t size)
{
    return new CqImage(data, size);
}

// Looks in the map, asks the provider on a miss and stores what it decoded. A missing resource
// isn't remembered, so the next call asks again; bytes that hold no image are remembered as an
// empty image.
CqImage* CqImageHelper::imageFromResource(CqImageResourceProvider* provider, const std::string& name)
{
    if (!provider)
        return nullptr;
    const ResourceKey key(provider, name);
    {
        const std::lock_guard lock(resourceMutex);
        const auto known = s_resourceImages.find(key);
        if (known != s_resourceImages.end())
            return known->second.get();
    }

    // Without the lock: the provider is the host's code and may need it itself.
    const unsigned char* data = nullptr;
    const std::uint64_t size = provider->obtainResource(name, &data);
    if (!data || size == 0)
        return nullptr;
    auto image = std::make_unique<CqImage>(data, size);

    // An entry that was made meanwhile stays: somebody may hold its image.
    const std::lock_guard lock(resourceMutex);
    // If another thread was faster, its image is returned and the one made here is deleted on
    // return. The pointer stays good while the map grows, as the image is held through a
    // unique_ptr.
    return s_resourceImages.try_emplace(key, std::move(image)).first->second.get();
}

// Compares the address only and doesn't call the provider, so it can run from the provider's
// destructor. Pointers that `imageFromResource` returned for it are invalid afterwards.
void CqImageHelper::forgetProvider(const CqImageResourceProvider* provider)
{
    const std::lock_guard lock(resourceMutex);
    std::erase_if(s_resourceImages, [provider](const auto& entry) { return entry.first.first == provider; });
}
