#pragma once

#include "chart/CqChartDataUser.h"

#include <cstddef>

/// The data side of a gauge chart.
class CQ_API CqGaugeChartDataUser : public CqChartDataUser
{
public:
    explicit CqGaugeChartDataUser(CqChart* chart);

    void resetData() override;
    /// Takes a `CqGaugeChartDataProvider`.
    void customPrepareData(CqChartDataProvider* provider) override;

protected:
    // `cqMissingNumber` when there is none; for the maximum, the negative one.

    double m_value;
    double m_targetValue;
    double m_maxValue;
    double m_minValue;

    std::size_t m_valueCount; ///< of the provider; 0: there is nothing to show
};
