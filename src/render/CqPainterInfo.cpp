/*
 * Wraps a cairo surface in a heap record, and releases the two together.
 */
#include "render/CqPainterInfo.h"

#include <cairo.h>

CqPainterInfo* cqCreatePainterInfo(cairo_surface_t* surface)
{
    // A failed creation yields an error surface, not null, so only the status tells.
    if (cairo_surface_status(surface) != CAIRO_STATUS_SUCCESS) {
        cairo_surface_destroy(surface);
        return nullptr;
    }
    auto* info = new CqPainterInfo;
    info->surface = surface;
    return info;
}

void cqDestroyPainterInfo(CqPainterInfo* info)
{
    if (!info)
        return;
    // cairo's destroy functions ignore null, so unset members need no check.
    cairo_pattern_destroy(info->pattern);
    cairo_destroy(info->context);
    cairo_surface_destroy(info->surface);
    delete info;
}
