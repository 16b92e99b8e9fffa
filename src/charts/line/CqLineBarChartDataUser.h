#pragma once

#include "charts/axis/CqAxisChartDataUser.h"

/// The data user of a line-bar chart.
class CQ_API CqLineBarChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqLineBarChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqLineBarChartDataUser() override;
};
