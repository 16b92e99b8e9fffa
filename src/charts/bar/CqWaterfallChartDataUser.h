#pragma once

#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/bar/CqWaterfallSlots.h"

#include <cstdint>
#include <vector>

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
    struct Opening
    {
        std::size_t value;
        std::size_t category;
        std::int64_t group; ///< -1: none
        double number;
    };

    void countOpenings(const std::vector<Opening>& openings, const CqWaterfallSlots& slots);

    std::vector<Opening>* m_openings = nullptr; ///< all that are asked for while data are prepared
};
