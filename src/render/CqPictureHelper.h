#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqSize.h"

struct CqPaintConfig;
struct CqPainterInfo;

/// The drawing back end of recorded pictures. `cqCreatePictureHelper` returns one.
class CQ_API CqPictureHelper
{
public:
    virtual ~CqPictureHelper() = default;

    /// An empty recording, bounded by `size`; null when there can't be one.
    /// `freePictureData` releases it.
    virtual CqPainterInfo* createPictureData(CqDoubleSize size) = 0;
    virtual void freePictureData(CqPainterInfo* info) = 0;

    /// A configuration that draws into the recording, which must outlive it.
    /// `destroyPaintConfig` ends the drawing and releases the configuration.
    virtual CqPaintConfig* createPaintConfig(CqPainterInfo* info) = 0;
    virtual void destroyPaintConfig(CqPaintConfig* config) = 0;

    /// The extent of what was drawn.
    virtual CqDoubleSize obtainPictureSize(const CqPainterInfo* info) = 0;
};
