#pragma once

#include "charts/axis/CqAxisChartDataUser.h"

/// The data user of a bar chart.
class CQ_API CqBarChartDataUser : public CqAxisChartDataUser
{
public:
    explicit CqBarChartDataUser(CqChart* chart) : CqAxisChartDataUser(chart) {}
    ~CqBarChartDataUser() override;
};
