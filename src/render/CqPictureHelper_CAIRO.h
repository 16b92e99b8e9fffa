/*
 * Declares the cairo version of the picture back end. It has no fields, so a temporary object will
 * do for each call.
 */
#pragma once

#include "render/CqPictureHelper.h"

/// Pictures as cairo recording surfaces.
class CQ_API CqPictureHelper_CAIRO : public CqPictureHelper
{
public:
    CqPainterInfo* createPictureData(CqDoubleSize size) override;
    void freePictureData(CqPainterInfo* info) override;
    CqPaintConfig* createPaintConfig(CqPainterInfo* info) override;
    void destroyPaintConfig(CqPaintConfig* config) override;
    CqDoubleSize obtainPictureSize(const CqPainterInfo* info) override;
};
