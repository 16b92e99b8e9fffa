/*
 * Makes each configuration together with its painter info and takes both apart again.
 */
#include "render/CqPaintConfigController_CAIRO.h"

#include "render/CqPaintConfig.h"
#include "render/CqPaintPass.h"

CqPaintConfig* CqPaintConfigController_CAIRO::createPaintConfig()
{
    auto* config = new CqPaintConfig;
    config->cairo = new CqPainterInfo;
    return config;
}

void CqPaintConfigController_CAIRO::destroyPaintConfig(CqPaintConfig* config)
{
    if (!config)
        return;
    // Comes first, because releasing still works through `config->cairo`.
    cqReleaseSurfaces(*config);
    cqDestroyPainterInfo(config->cairo);
    delete config;
}
