#pragma once

#include "charts/axis/CqXYAxisChartStructure.h"

/// The grid of a scatter chart, whose Y axis is always upright.
class CQ_API CqScatterChartStructure : public CqXYAxisChartStructure
{
public:
    CqScatterChartStructure() : CqXYAxisChartStructure(true) {}
};
