#pragma once

#include "charts/axis/CqAxisChartDataUser.h"

/// The data user of a waterfall: a datum counts for the value at which its step ends.
class CQ_API CqWaterfallChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqWaterfallChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqWaterfallChartDataUser() override;

    double obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider, CqIndexPath path) override;
};
