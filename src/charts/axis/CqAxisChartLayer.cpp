/*
 * Gives each child the whole content rectangle at layout and leaves painting to `CqObject::paint`.
 */
#include "charts/axis/CqAxisChartLayer.h"

CqAxisChartLayer::~CqAxisChartLayer() = default;

void CqAxisChartLayer::customLayout()
{
    const CqRect content = getContentRect();
    for (CqObject* child : getChildren())
        child->setRect(content);
}

void CqAxisChartLayer::paint(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
}
