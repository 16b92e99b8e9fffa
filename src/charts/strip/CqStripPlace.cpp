#include "charts/strip/CqStripPlace.h"

#include "chart/CqChart.h"
#include "chart/CqChartLabel.h"

int cqStripLeft(const CqChart& chart, CqRect room)
{
    const CqPosition position = chart.getTitlePosition();
    const bool isBeside = position == CqPosition::Left || position == CqPosition::Right;
    return isBeside ? room.x : chart.getTitle()->getRect().x;
}
