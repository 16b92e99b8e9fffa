#pragma once

#include "foundation/CqRect.h"

#include <functional>
#include <memory>
#include <vector>

class CqObject;
struct CqPaintConfig;
typedef struct _cairo cairo_t;
typedef struct _cairo_surface cairo_surface_t;

/// The pixels that a node has painted in a window. The next time, only what has changed since is
/// painted again.
///
/// For nodes with thousands of children: a tooltip that moves over them asks for a repaint of all
/// that it has covered. The node tells of each change below it, in its own coordinates.
class CqPixelCache
{
public:
    using Paint = std::function<void(CqRect dirty)>;

    /// Shows the node, which paints within `area`. `paint` paints a part of it on the same
    /// configuration. Where the pixels would not do, it just paints `dirty`: in documents and on
    /// printers, and where the area reaches beyond the window.
    void show(CqPaintConfig* config, CqObject& node, CqRect area, CqRect dirty, const Paint& paint);
    void addChange(CqRect rect);
    /// Everything has changed.
    void clear();

private:
    /// From the node to the window's pixels.
    struct Place
    {
        double x = 0.0;
        double y = 0.0;
        double scale = 1.0;
        CqRect pixels; ///< that the area touches

        bool operator==(const Place&) const = default;
        CqRect toPixels(CqRect rect) const;
        CqRect fromPixels(CqRect rect) const;
    };
    struct Release
    {
        void operator()(cairo_surface_t* surface) const;
    };

    static bool findPlace(CqPaintConfig& config, CqObject& node, CqRect area, Place& place);
    void renew(CqPaintConfig& config, CqRect change, const Paint& paint);
    void renewAll(CqPaintConfig& config, const Paint& paint);

    std::unique_ptr<cairo_surface_t, Release> m_surface; ///< null: nothing is known
    Place m_place;
    std::vector<CqRect> m_changes;
};
