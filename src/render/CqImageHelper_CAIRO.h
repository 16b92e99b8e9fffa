#pragma once

#include "render/CqImageHelper.h"

/// Images as cairo image surfaces.
class CQ_API CqImageHelper_CAIRO : public CqImageHelper
{
public:
    CqPainterInfo* createImageData(const unsigned char* data, unsigned long long size) override;
    void freeImageData(CqPainterInfo* info) override;
    CqSize obtainImageSize(const CqPainterInfo* info) override;
};
