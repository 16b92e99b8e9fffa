#pragma once

#include "charts/axis/CqXYAxisChartStructure.h"

/// The grid of a bar chart.
class CQ_API CqBarChartStructure : public CqXYAxisChartStructure
{
public:
    using CqXYAxisChartStructure::CqXYAxisChartStructure;
};
