/*
 * Holds decoded pixels in a shared CqPainterInfo and leaves reading, decoding and measuring to
 * short-lived CqImageHelper_CAIRO objects. Files are first turned into PNG bytes, so both ways of
 * loading end in `loadFromBuffer`.
 */
#include "render/CqImage.h"

#include "render/CqImageHelper_CAIRO.h"

namespace
{

std::shared_ptr<CqPainterInfo> decode(const unsigned char* data, std::uint64_t size)
{
    // The deleter makes a helper of its own, as this one is gone by then. It also runs for a null
    // result.
    return {CqImageHelper_CAIRO().createImageData(data, size),
            [](CqPainterInfo* info) { CqImageHelper_CAIRO().freeImageData(info); }};
}

} // namespace

CqImage::CqImage(const std::string& path)
{
    loadFromFile(path);
}

CqImage::CqImage(const unsigned char* data, std::uint64_t size)
{
    loadFromBuffer(data, size);
}

bool CqImage::loadFromFile(const std::string& path)
{
    CqImageHelper_CAIRO helper;
    unsigned char* buffer = nullptr;
    const std::uint64_t size = helper.loadImageBufferFromFile(path, &buffer);
    // After a failed read the buffer is still null, which empties the image and gives false.
    const bool isLoaded = loadFromBuffer(buffer, size);
    helper.freeImageBuffer(buffer);
    return isLoaded;
}

bool CqImage::loadFromBuffer(const unsigned char* data, std::uint64_t size)
{
    m_info.reset();
    if (!data || size == 0)
        return false;
    m_info = decode(data, size);
    return true;
}

CqSize CqImage::getSize() const
{
    return CqImageHelper_CAIRO().obtainImageSize(m_info.get());
}

bool CqImage::isValid() const
{
    return getSize() != CqSize();
}
