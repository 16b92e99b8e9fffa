/*
 * Keeps the painted area of a node as an image in window pixels, so that a pass repaints only what
 * has changed. Changes are collected between passes; showing the node finds its place in the
 * window, renews the changed parts and copies the image there. A new place or scale starts a new
 * image with the whole area as its change. Where no image can be used, the dirty part is painted
 * straight into the window.
 */
#include "render/CqPixelCache.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRestored.h"
#include "foundation/CqRounding.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqObject.h"

#include <cairo.h>

#include <algorithm>
#include <utility>

namespace
{

constexpr std::size_t mostChanges = 4; // that are painted one by one

CqRect outerRect(double left, double top, double right, double bottom)
{
    // Rounds outwards, so that partly covered pixels count: 1.2 to 3.5 becomes x = 1 with a width
    // of 3.
    const int x = cqFloorToInt(left), y = cqFloorToInt(top);
    return {x, y, cqCeilToInt(right) - x, cqCeilToInt(bottom) - y};
}

} // namespace

void CqPixelCache::Release::operator()(cairo_surface_t* surface) const
{
    cairo_surface_destroy(surface);
}

CqRect CqPixelCache::Place::toPixels(CqRect rect) const
{
    return outerRect(x + rect.x * scale, y + rect.y * scale, x + cqMaxX(rect) * scale,
                     y + cqMaxY(rect) * scale);
}

// Going to pixels and back may enlarge a rectangle but doesn't cut it. With x = 10 and scale 1.5,
// 3 to 6 covers the pixels 14 to 19, which give 2 to 6.
CqRect CqPixelCache::Place::fromPixels(CqRect rect) const
{
    return outerRect((rect.x - x) / scale, (rect.y - y) / scale, (cqMaxX(rect) - x) / scale,
                     (cqMaxY(rect) - y) / scale);
}

void CqPixelCache::addChange(CqRect rect)
{
    // Without an image there is nothing to mend; the next one is painted whole.
    if (!m_surface)
        return;
    const auto near =
        std::ranges::find_if(m_changes, [rect](CqRect change) { return cqIntersectsRect(change, rect); });
    if (near != m_changes.end())
        *near = cqUnionRect(*near, rect);
    else if (m_changes.size() < mostChanges)
        m_changes.push_back(rect);
    else
        m_changes.back() = cqUnionRect(m_changes.back(), rect);
}

void CqPixelCache::clear()
{
    m_surface.reset();
    m_changes.clear();
}

/// False where pixels would not do.
bool CqPixelCache::findPlace(CqPaintConfig& config, CqObject& node, CqRect area, Place& place)
{
    if (config.destination != CqPaintDestination::Window || !config.isManaged || !config.cairo->context)
        return false;
    // The painter knows where the node lies, and the drawing how large that is.
    const CqScopedPainter painter(&config, &node);
    cairo_t* const drawing = config.cairo->context;
    cairo_matrix_t matrix;
    cairo_get_matrix(drawing, &matrix);
    // Only an even, upright scale will do, and the negated comparison turns away NaN as well.
    if (!(matrix.xx > 0.0) || matrix.xx != matrix.yy || matrix.xy != 0.0 || matrix.yx != 0.0)
        return false;
    double left = 0.0, top = 0.0, right = 0.0, bottom = 0.0;
    cairo_new_path(drawing);
    painter->addRectanglePath(node.getBoundingRect());
    cairo_path_extents(drawing, &left, &top, &right, &bottom);
    cairo_new_path(drawing);

    place.scale = matrix.xx;
    // Path extents are in user space: with a scale of 1.5, an origin of 20 and left = 10, the node
    // starts at pixel 35.
    place.x = matrix.x0 + left * matrix.xx;
    place.y = matrix.y0 + top * matrix.xx;
    place.pixels = place.toPixels(area);
    const RECT& window = config.target.clientRect;
    return !cqIsEmptyRect(place.pixels) && place.pixels.x >= 0 && place.pixels.y >= 0
        && cqMaxX(place.pixels) <= window.right && cqMaxY(place.pixels) <= window.bottom;
}

/// Paints the part as the window would, but on the kept pixels.
void CqPixelCache::renew(CqPaintConfig& config, CqRect change, const Paint& paint)
{
    constexpr int softEdge = 1; // pixels
    const CqRect pixels = cqInflateRect(m_place.toPixels(change), softEdge, softEdge);
    cairo_t* const window = config.cairo->context;
    const std::unique_ptr<cairo_t, void (*)(cairo_t*)> drawing(cairo_create(m_surface.get()), cairo_destroy);
    // Clip and clearing use window pixels, so they come before the window's matrix is set.
    cairo_rectangle(drawing.get(), pixels.x, pixels.y, pixels.width, pixels.height);
    cairo_clip(drawing.get());
    cairo_set_operator(drawing.get(), CAIRO_OPERATOR_CLEAR);
    cairo_paint(drawing.get());
    cairo_set_operator(drawing.get(), CAIRO_OPERATOR_OVER);

    cairo_matrix_t matrix;
    cairo_get_matrix(window, &matrix);
    cairo_set_matrix(drawing.get(), &matrix);
    // A new context has cairo's default width, not the one the window's painter has set.
    cairo_set_line_width(drawing.get(), cairo_get_line_width(window));
    const CqRestored context(config.cairo->context, drawing.get());
    const CqRestored surface(config.cairo->surface, m_surface.get());
    paint(m_place.fromPixels(pixels));
}

void CqPixelCache::renewAll(CqPaintConfig& config, const Paint& paint)
{
    bool isWhole = false;
    const CqFinally ended([&] {
        if (!isWhole) // the host has thrown, and the pixels are half of a picture
            clear();
    });
    // The list is emptied first, so changes reported while painting wait for the next pass.
    for (const CqRect change : std::exchange(m_changes, {}))
        renew(config, change, paint);
    isWhole = true;
}

void CqPixelCache::show(CqPaintConfig* config, CqObject& node, CqRect area, CqRect dirty, const Paint& paint)
{
    Place place;
    if (!findPlace(*config, node, area, place))
        return paint(dirty);
    const CqScopedPainter painter(config, &node); // all that follows happens in the node's space
    if (!m_surface || place != m_place) {
        clear();
        m_place = place;
        m_surface.reset(
            cairo_image_surface_create(CAIRO_FORMAT_ARGB32, place.pixels.width, place.pixels.height));
        // Lets the image be addressed in window pixels: with pixels.x = 30, window column 35 is
        // stored in column 5.
        cairo_surface_set_device_offset(m_surface.get(), -place.pixels.x, -place.pixels.y);
        m_changes = {area};
    }
    if (cairo_surface_status(m_surface.get()) != CAIRO_STATUS_SUCCESS) { // no memory: it would stop the pass
        clear();
        return paint(dirty);
    }
    renewAll(*config, paint);

    cairo_t* const drawing = config->cairo->context;
    cairo_save(drawing);
    // The device offset already puts the image in place, so the node's scale must not apply again.
    cairo_identity_matrix(drawing);
    // Not by way of the drawing's source: one that has failed gives a new one each time, which nobody frees.
    const std::unique_ptr<cairo_pattern_t, void (*)(cairo_pattern_t*)> kept(
        cairo_pattern_create_for_surface(m_surface.get()), cairo_pattern_destroy);
    cairo_pattern_set_filter(kept.get(), CAIRO_FILTER_NEAREST);
    cairo_set_source(drawing, kept.get());
    cairo_paint(drawing);
    cairo_restore(drawing);
}
