/*
 * Clips the base class's painting to the content rectangle; saving and restoring the painter's
 * state keeps that clip from reaching what is painted afterwards.
 */
#include "charts/map/CqHeatMapPanel.h"

#include "render/CqScopedPainter.h"

std::string CqHeatMapPanel::customSerializeTypeID()
{
    return "CqHeatMapPanel";
}

void CqHeatMapPanel::giveSpace(CqObject* child)
{
    CqObject::giveSpace(child);
}

void CqHeatMapPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(getContentRect());
    painter->clip();
    CqPanel::paint(config, dirty);
    painter->restoreState();
}
