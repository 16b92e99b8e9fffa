/*
 * Lets cairo decode PNG bytes into surfaces, which travel in a CqPainterInfo until `freeImageData`
 * takes them back.
 */
#pragma once

#include "render/CqImageHelper.h"

/// Images as cairo image surfaces.
class CQ_API CqImageHelper_CAIRO : public CqImageHelper
{
public:
    CqPainterInfo* createImageData(const unsigned char* data, std::uint64_t size) override;
    void freeImageData(CqPainterInfo* info) override;
    CqSize obtainImageSize(const CqPainterInfo* info) override;
};
