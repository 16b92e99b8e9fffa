#pragma once

#include "charts/bar/CqBarChartStructure.h"

/// The grid of a waterfall. Its X axis always runs forward: the chart puts the categories
/// themselves into reverse order.
class CQ_API CqWaterfallChartStructure : public CqBarChartStructure
{
public:
    using CqBarChartStructure::CqBarChartStructure;
};
