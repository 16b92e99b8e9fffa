/*
 * Implements device contexts, bitmaps and copying between them on top of cairo. A context from
 * `CreateCompatibleDC` can't be drawn on until `SelectObject` gives it a bitmap's surface, while
 * one from `createDeviceContext` starts with the surface it is handed. `BitBlt` copies between two
 * contexts that have surfaces, and the `cairo_win32` functions hand a context's surface to callers
 * that draw with cairo.
 */
#include "platform/CqDesktopState.h"

#include <cairo.h>

#include <utility>

// Device contexts and bitmaps share cairo surfaces. Each holds a reference of
// its own, so they may go in any order.

struct HBITMAP__
{
    cairo_surface_t* pixels;
};

struct HDC__
{
    cairo_surface_t* surface = nullptr; ///< null until there is something to draw on
    HGDIOBJ selected = nullptr;
};

namespace
{

// The caller owns the result and has to destroy it. Failure never shows as null but as a surface
// whose status is an error, so callers have to check `cairo_surface_status`.
cairo_surface_t* shareSurface(HDC context, bool isFailing)
{
    if (context && context->surface && !isFailing)
        return cairo_surface_reference(context->surface);
    return cairo_image_surface_create(CAIRO_FORMAT_INVALID, 0, 0); // cairo's way to say no
}

} // namespace

HDC CqDesktop::createDeviceContext(cairo_surface_t* surface)
{
    return new HDC__{cairo_surface_reference(surface)};
}

HDC CqDesktop::createPage(int width, int height)
{
    const CqSurfaceOwner page(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height));
    cairo_t* drawing = cairo_create(page.get());
    cairo_set_source_rgb(drawing, 1, 1, 1);
    cairo_paint(drawing);
    cairo_destroy(drawing);
    // The context takes its own reference, so the page outlives the owner above.
    return createDeviceContext(page.get());
}

bool CqDesktop::writePng(HDC context, const std::string& path)
{
    return context && context->surface
        && cairo_surface_write_to_png(context->surface, path.c_str()) == CAIRO_STATUS_SUCCESS;
}

HDC CreateCompatibleDC(HDC context)
{
    return context && !cqIsFailing(CreateCompatibleDC) ? new HDC__ : nullptr;
}

BOOL DeleteDC(HDC context)
{
    if (!context)
        return false;
    // Cairo ignores null here, so a context that never got a surface can be deleted too. The
    // selected bitmap is not deleted with it.
    cairo_surface_destroy(context->surface);
    delete context;
    return true;
}

HBITMAP CreateCompatibleBitmap(HDC context, int width, int height)
{
    if (!context || cqIsFailing(CreateCompatibleBitmap))
        return nullptr;
    cairo_surface_t* pixels = cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height);
    // Cairo reports a failure, such as a negative width, through the status and not with null.
    if (cairo_surface_status(pixels) == CAIRO_STATUS_SUCCESS)
        return new HBITMAP__{pixels};
    cairo_surface_destroy(pixels);
    return nullptr;
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object)
{
    if (!context || !object || cqIsFailing(SelectObject))
        return nullptr;
    cairo_surface_destroy(context->surface);
    // Selecting the same bitmap again is harmless: the bitmap's own reference keeps the surface
    // alive after the line above. The first selection returns null, since nothing was selected
    // before.
    context->surface = cairo_surface_reference(static_cast<HBITMAP>(object)->pixels);
    return std::exchange(context->selected, object);
}

BOOL DeleteObject(HGDIOBJ object)
{
    if (!object)
        return false;
    // Bitmaps are the only objects made here, so the handle is cast without a check.
    const auto bitmap = static_cast<HBITMAP>(object);
    cairo_surface_destroy(bitmap->pixels);
    delete bitmap;
    return true;
}

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation)
{
    if (!target || !target->surface || !source || !source->surface || operation != SRCCOPY
        || cqIsFailing(BitBlt))
        return false;
    cairo_t* drawing = cairo_create(target->surface);
    cairo_set_operator(drawing, CAIRO_OPERATOR_SOURCE);
    // Places the source's origin so that its point (`sourceX`, `sourceY`) lands on (`x`, `y`).
    // With `x` 10 and `sourceX` 4 its left edge is at 6, and its column 4 at 10.
    cairo_set_source_surface(drawing, source->surface, x - sourceX, y - sourceY);
    cairo_rectangle(drawing, x, y, width, height);
    cairo_fill(drawing);
    // A cairo context keeps its first error, so one check covers all the calls above; it has to
    // come before the context is destroyed.
    const bool isCopied = cairo_status(drawing) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(drawing);
    return isCopied;
}

cairo_surface_t* cairo_win32_surface_create(HDC context)
{
    return shareSurface(context, cqIsFailing(cairo_win32_surface_create));
}

cairo_surface_t* cairo_win32_printing_surface_create(HDC context)
{
    return shareSurface(context, cqIsFailing(cairo_win32_printing_surface_create));
}
