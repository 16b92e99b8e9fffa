#pragma once

#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"
#include "platform/win32.h"
#include "render/CqOutputStreams.h"
#include "render/CqPaintTypes.h"
#include "render/CqPainterInfo.h"

#include <cstdio>
#include <unordered_map>

class CqControl;

/// The window or the output of a paint configuration.
struct CqPaintTarget
{
    // Given by the owner of the pass.

    HWND window = nullptr;       ///< for a window; each pass forgets it
    HDC callerContext = nullptr; ///< in place of `BeginPaint`: all of the window; each pass forgets it
    HDC targetContext = nullptr; ///< of a printer; a window pass finds its own
    std::FILE* file = nullptr;   ///< for documents and images; not closed here
    CqMemoryOutput memory;       ///< for SVG and images without a file

    // Of a window pass.

    RECT clientRect{};
    PAINTSTRUCT paint{};
    HDC backBufferContext = nullptr; ///< this and what follows survive the pass
    HBITMAP backBufferBitmap = nullptr;
    /// The drawing of the back buffer, set aside while a pass draws into an
    /// image of its own.
    cairo_t* savedContext = nullptr;
    cairo_surface_t* savedSurface = nullptr;
};

/// Where the nodes lie that have painted children: what their origin is in
/// their own space. Valid for one pass. Nodes are known by their handles, since
/// a node made while painting may lie where another one has just died.
struct CqOriginCache
{
    std::unordered_map<long long, CqPoint> origins;
    long long lastNode = 0; ///< the node asked for last: siblings ask for the same one
    CqPoint lastOrigin;
};

/// What painters draw into, pass after pass. Made by `cqCreatePainterConfig`,
/// or by a picture that records.
struct CqPaintConfig
{
    /// The owner's own record of where the diagram lies on the surface, and how
    /// large. Painters don't apply it.
    CqPoint offset;
    double scale = 1.0;

    /// For a window: the part to repaint, in window pixels; empty when there is
    /// nothing to do. Set by `CqPainter::preparePaintConfig`.
    CqRect paintRect;
    CqOriginCache originCache;
    CqPaintDestination destination = CqPaintDestination::Window;
    CqPaintTarget target;

    /// The drawing and its surface. Owned, except that a picture lends its own
    /// one to the configuration that records it. The owner of a pass sets the
    /// size for documents and images; for a window it is that of the back buffer.
    CqPainterInfo* cairo = nullptr;

    /// False for a picture's configuration: it comes ready to draw, and painters
    /// neither prepare nor finish it.
    bool isManaged = true;
    CqControl* control = nullptr; ///< the control that is painted, if any; not owned

    /// Whether the last pass could not draw or deliver all: a surface too large,
    /// a full disk, a failed encoder. Each pass starts anew.
    bool hasFailed = false;

    /// Whether a window shows what is painted. Only there belongs what the pointer has lit or
    /// brought up, and what waits for it, such as toolboxes.
    bool isForWindow() const { return destination == CqPaintDestination::Window; }
};
