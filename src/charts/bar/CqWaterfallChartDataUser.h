#pragma once

#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/bar/CqWaterfallSlots.h"

/// The data user of a waterfall: a datum counts for the values at which its step begins and ends.
class CQ_API CqWaterfallChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqWaterfallChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqWaterfallChartDataUser() override;

    double obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider, CqIndexPath path) override;
    void customPrepareDataForYAxis(CqChartDataProvider* provider) override;

protected:
    /// Of the prepared data; the total is the chart's business.
    CqWaterfallSlots obtainSlots(CqAxisChartDataProvider& provider);

private:
    void countOpenings(CqAxisChartDataProvider& provider, const CqWaterfallSlots& slots, std::size_t value);
};
