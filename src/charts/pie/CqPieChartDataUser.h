#pragma once

#include "chart/CqChartDataUser.h"

/// The data side of a pie chart, which reads its provider when it reloads and prepares
/// nothing before.
class CQ_API CqPieChartDataUser : public CqChartDataUser
{
public:
    explicit CqPieChartDataUser(CqChart* chart) : CqChartDataUser(chart) {}

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;
};
