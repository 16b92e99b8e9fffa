#pragma once

#include "charts/axis/CqAxisChartDataUser.h"

/// The data user of a scatter chart. It reads records instead of values: the Y axis spans those of
/// all records, and bubbles grow from the smallest size to the largest.
class CQ_API CqScatterChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqScatterChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqScatterChartDataUser() override;

    void customPrepareData(CqChartDataProvider* provider) override;
    void customPrepareDataForYAxis(CqChartDataProvider* provider) override;
    /// Of a group: bubbles take the colour of theirs.
    bool obtainValueColor(CqAxisChartType type, CqIndexPath path, CqColor& color) override;

    /// Of the last preparation that found records. A missing size counts as 0.0.
    double getMinZ() const { return m_minZ; }
    double getMaxZ() const { return m_maxZ; }

private:
    void measureSizes(CqAxisChartDataProvider& provider);
};
