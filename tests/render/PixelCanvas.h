#pragma once

#include "render/CqPaintConfig.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>
#include <vector>

#include <cairo.h>

/// A colour's pixels as text: "ff0000" for opaque red, "." where nothing is.
inline std::string pixelAt(cairo_surface_t* surface, int x, int y)
{
    cairo_surface_flush(surface);
    const unsigned char* row =
        cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
    const std::uint32_t pixel = reinterpret_cast<const std::uint32_t*>(row)[x];
    if (cairo_image_surface_get_format(surface) == CAIRO_FORMAT_ARGB32 && pixel == 0)
        return ".";
    char text[8];
    std::snprintf(text, sizeof text, "%06x", pixel & 0xffffff);
    return text;
}

/// Of a channel of a pixel, 0 to 255. Both surfaces have the same size.
inline int largestDifference(cairo_surface_t* a, cairo_surface_t* b)
{
    cairo_surface_flush(a);
    cairo_surface_flush(b);
    const int length = cairo_image_surface_get_stride(a) * cairo_image_surface_get_height(a);
    int largest = 0;
    for (int i = 0; i < length; ++i)
        if (i % 4 != 3)
            largest = std::max(
                largest, std::abs(cairo_image_surface_get_data(a)[i] - cairo_image_surface_get_data(b)[i]));
    return largest;
}

/// A surface with a configuration that draws on it: a small transparent image
/// unless another one is handed over.
class PixelCanvas
{
public:
    explicit PixelCanvas(int width = 100, int height = 100)
        : PixelCanvas(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height))
    {
    }
    explicit PixelCanvas(cairo_surface_t* surface) : m_surface(surface)
    {
        m_info.context = cairo_create(m_surface);
        m_config.cairo = &m_info;
        m_config.isManaged = false;
    }
    PixelCanvas(const PixelCanvas&) = delete;
    ~PixelCanvas()
    {
        cairo_pattern_destroy(m_info.pattern);
        cairo_destroy(m_info.context);
        cairo_surface_destroy(m_surface);
    }

    CqPaintConfig* config() { return &m_config; }
    cairo_t* context() { return m_info.context; }
    cairo_surface_t* surface() { return m_surface; }

    std::string at(int x, int y) { return pixelAt(m_surface, x, y); }

    /// All pixels, to compare two drawings.
    std::vector<unsigned char> pixels()
    {
        cairo_surface_flush(m_surface);
        const unsigned char* data = cairo_image_surface_get_data(m_surface);
        return {data,
                data + cairo_image_surface_get_stride(m_surface) * cairo_image_surface_get_height(m_surface)};
    }

private:
    cairo_surface_t* m_surface;
    CqPainterInfo m_info;
    CqPaintConfig m_config;
};
