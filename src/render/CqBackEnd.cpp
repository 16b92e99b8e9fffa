/*
 * Ties the general painter, config and helper types to their CAIRO implementations: callers create
 * a config, pass it to a painter, and hand both back to the matching destroy functions here.
 */
#include "render/CqBackEnd.h"

#include "render/CqImageHelper_CAIRO.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqPaintConfig.h"
#include "render/CqPaintConfigController_CAIRO.h"
#include "render/CqPainter_CAIRO.h"
#include "render/CqPictureHelper_CAIRO.h"

CqPaintConfig* cqCreatePainterConfig(CqControl* control)
{
    // The controller is a temporary that is gone after this statement, so the config outlives it
    // and is later destroyed through another one.
    CqPaintConfig* config = CqPaintConfigController_CAIRO().createPaintConfig();
    config->control = control;
    return config;
}

void cqDestroyPainterConfig(CqPaintConfig* config)
{
    CqPaintConfigController_CAIRO().destroyPaintConfig(config);
}

CqPainter* cqCreatePainter(CqPaintConfig* config)
{
    return new CqPainter_CAIRO(config);
}

CqPainter* cqCreatePainterWithObject(CqPaintConfig* config, CqObject* object)
{
    auto* painter = new CqPainter_CAIRO(config, object);
    // Runs after construction because the space set up here is the counterpart of `finalizeSpace`
    // in `cqDestroyPainter`; plain `cqCreatePainter` leaves this step out.
    painter->initializeSpace();
    return painter;
}

CqPainter* cqCreatePainterWithSpace(CqPaintConfig* config, CqSpace* space)
{
    auto* painter = new CqPainter_CAIRO(config, space);
    painter->initializeSpace();
    return painter;
}

void cqDestroyPainter(CqPainter* painter)
{
    // Null is accepted and does nothing.
    if (!painter)
        return;
    // Must come before the delete, since it still needs the live painter.
    painter->finalizeSpace();
    delete painter;
}

CqLayoutHelper* cqCreateLayoutHelper()
{
    return new CqLayoutHelper_CAIRO;
}

CqImageHelper* cqCreateImageHelper()
{
    return new CqImageHelper_CAIRO;
}

CqPictureHelper* cqCreatePictureHelper()
{
    return new CqPictureHelper_CAIRO;
}
