#pragma once

#include "foundation/CqExport.h"

class CqControl;
class CqImageHelper;
class CqLayoutHelper;
class CqObject;
class CqPainter;
class CqPictureHelper;
class CqSpace;
struct CqPaintConfig;

// The only way to the drawing back end. Everything made here belongs to the
// caller; what is passed in is not taken over.

/// `control` is the one that will be painted; null for all other output.
CQ_API CqPaintConfig* cqCreatePainterConfig(CqControl* control);
/// Null is fine.
CQ_API void cqDestroyPainterConfig(CqPaintConfig* config);

CQ_API CqPainter* cqCreatePainter(CqPaintConfig* config);
/// Takes the object's own coordinates and enters its space.
CQ_API CqPainter* cqCreatePainterWithObject(CqPaintConfig* config, CqObject* object);
/// Takes the coordinates of `space` and enters it.
CQ_API CqPainter* cqCreatePainterWithSpace(CqPaintConfig* config, CqSpace* space);
/// Leaves the painter's space and deletes the painter. Whoever has called
/// `finalizeSpace` deletes it plainly instead. Null is fine.
CQ_API void cqDestroyPainter(CqPainter* painter);

// For measuring texts, and for the data of images and pictures.

CQ_API CqLayoutHelper* cqCreateLayoutHelper();
CQ_API CqImageHelper* cqCreateImageHelper();
CQ_API CqPictureHelper* cqCreatePictureHelper();
