/*
 * Creates and releases the recording surfaces, and lends each a cairo context while a
 * configuration draws into it.
 */
#include "render/CqPictureHelper_CAIRO.h"

#include "render/CqPaintConfig.h"
#include "render/CqPainterInfo.h"

#include <cairo.h>

CqPainterInfo* CqPictureHelper_CAIRO::createPictureData(CqDoubleSize size)
{
    const cairo_rectangle_t extents{0.0, 0.0, size.width, size.height};
    return cqCreatePainterInfo(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &extents));
}

void CqPictureHelper_CAIRO::freePictureData(CqPainterInfo* info)
{
    cqDestroyPainterInfo(info);
}

CqPaintConfig* CqPictureHelper_CAIRO::createPaintConfig(CqPainterInfo* info)
{
    // The context is kept in the recording, so only one configuration at a time may draw into it.
    info->context = cairo_create(info->surface);
    auto* config = new CqPaintConfig;
    config->cairo = info;
    // CqPixelCache keeps pixels only for managed configurations, so nodes are painted directly
    // into a picture.
    config->isManaged = false;
    return config;
}

void CqPictureHelper_CAIRO::destroyPaintConfig(CqPaintConfig* config)
{
    if (!config)
        return;
    if (config->cairo) {
        cairo_destroy(config->cairo->context);
        // The recording lives on and must not point to the released context.
        config->cairo->context = nullptr;
    }
    delete config;
}

CqDoubleSize CqPictureHelper_CAIRO::obtainPictureSize(const CqPainterInfo* info)
{
    if (!info || !info->surface)
        return {};
    double x = 0.0, y = 0.0;
    CqDoubleSize size;
    cairo_recording_surface_ink_extents(info->surface, &x, &y, &size.width, &size.height);
    return size;
}
