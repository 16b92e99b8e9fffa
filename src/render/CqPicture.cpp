/*
 * Records a paint action into a fresh cairo surface and shares the result among copies of the
 * picture. The action runs during registration and isn't kept.
 */
#include "render/CqPicture.h"

#include "render/CqPictureHelper_CAIRO.h"
#include "render/CqScopedPainter.h"

namespace
{

void record(CqPainterInfo* info, const CqPaintAction& action)
{
    const auto destroy = [](CqPaintConfig* config) { CqPictureHelper_CAIRO().destroyPaintConfig(config); };
    const std::unique_ptr<CqPaintConfig, decltype(destroy)> config(
        CqPictureHelper_CAIRO().createPaintConfig(info));

    // Declared after the configuration, so that the painter ends while the cairo context still
    // exists.
    CqScopedPainter painter(config.get());
    painter->preparePaintConfig();
    action(config.get());
    painter->finishPaintConfig();
}

} // namespace

void CqPicture::registerPaintAction(CqPaintAction action, CqDoubleSize size)
{
    if (!action)
        return;
    // Held here too: the action may record into this picture again.
    const std::shared_ptr<CqPainterInfo> info(
        CqPictureHelper_CAIRO().createPictureData(size),
        [](CqPainterInfo* unused) { CqPictureHelper_CAIRO().freePictureData(unused); });
    // Set before the action runs; a copy made earlier keeps the old recording.
    m_info = info;
    m_size = size;
    if (info)
        record(info.get(), action);
}

CqDoubleSize CqPicture::getSize() const
{
    if (!m_info)
        return {};
    return m_size == CqDoubleSize() ? CqPictureHelper_CAIRO().obtainPictureSize(m_info.get()) : m_size;
}
