/*
 * Declares the controller that makes and destroys configurations for drawing with cairo.
 */
#pragma once

#include "render/CqPaintConfigController.h"

class CQ_API CqPaintConfigController_CAIRO : public CqPaintConfigController
{
public:
    CqPaintConfig* createPaintConfig() override;
    void destroyPaintConfig(CqPaintConfig* config) override;
};
