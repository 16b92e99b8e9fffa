#pragma once

#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/bar/CqWaterfallSlots.h"

/// The data user of a waterfall: a datum counts for the value at which its step ends. The first step
/// on show also counts for that at which it begins.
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
    void countFirstOpening(CqAxisChartDataProvider& provider, const CqWaterfallSlots& slots,
                           std::size_t value);
};
