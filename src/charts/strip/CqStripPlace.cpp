/*
 * Takes the left edge from the title or, when that is beside, from the room.
 */
#include "charts/strip/CqStripPlace.h"

#include "chart/CqChart.h"
#include "chart/CqChartLabel.h"
#include "foundation/CqSide.h"

int cqStripLeft(const CqChart& chart, CqRect room)
{
    return cqIsBeside(chart.getTitlePosition()) ? room.x : chart.getTitle()->getRect().x;
}
