#pragma once

typedef struct _cairo cairo_t;
typedef struct _cairo_surface cairo_surface_t;
typedef struct _cairo_pattern cairo_pattern_t;

/// What the drawing back end knows of one drawable: an image, a recorded
/// picture or the target of a paint configuration. A plain record: whoever made
/// it releases what it points to.
struct CqPainterInfo
{
    int surfaceWidth = 0; ///< of output surfaces; 0 for images and pictures
    int surfaceHeight = 0;
    cairo_t* context = nullptr; ///< draws on `surface`; a picture has one only while it records
    cairo_surface_t* surface = nullptr;
    cairo_pattern_t* pattern = nullptr; ///< the gradient being built
};

/// A record for `surface`, which it takes over; null when cairo could not make it.
CqPainterInfo* cqCreatePainterInfo(cairo_surface_t* surface);

/// Releases the record and all that it points to. Null changes nothing.
void cqDestroyPainterInfo(CqPainterInfo* info);
