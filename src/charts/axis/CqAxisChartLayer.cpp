#include "charts/axis/CqAxisChartLayer.h"

#include <algorithm>

CqAxisChartLayer::~CqAxisChartLayer() = default;

void CqAxisChartLayer::customLayout()
{
    const CqRect content = getContentRect();
    for (CqObject* child : getChildren())
        child->setRect(content);
}

bool CqAxisChartLayer::inRect(CqRect rect)
{
    return getVisible() && std::ranges::any_of(getChildren(), [this, rect](CqObject* child) {
               return child->inRect(translateRectToChild(rect, child));
           });
}

bool CqAxisChartLayer::ptInRect(CqPoint point)
{
    return getVisible() && std::ranges::any_of(getChildren(), [this, point](CqObject* child) {
               return child->ptInRect(translatePointToChild(point, child));
           });
}

void CqAxisChartLayer::paint(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
}
