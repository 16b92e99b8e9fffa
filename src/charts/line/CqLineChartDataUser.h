#pragma once

#include "charts/axis/CqAxisChartDataUser.h"

/// Reads data as lines are drawn: one datum for each category, and where groups split the
/// data, a line for each group. The provider then counts groups where it else counts
/// values.
class CQ_API CqLineChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqLineChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqLineChartDataUser() override;

    void customPrepareDataForYAxis(CqChartDataProvider* provider) override;
};
