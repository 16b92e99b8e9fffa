#pragma once

#include "chart/CqChartDataUser.h"

#include <cstddef>

/// The data side of a trend chart.
class CQ_API CqTrendChartDataUser : public CqChartDataUser
{
public:
    explicit CqTrendChartDataUser(CqChart* chart);

    void resetData() override;
    /// Takes a `CqTrendChartDataProvider`.
    void customPrepareData(CqChartDataProvider* provider) override;

protected:
    /// False when the provider has data of another shape: there is nothing to show.
    bool hasSeries() const { return m_dimensionCount == 1 && m_valueCount == 1; }

    // As `resetData` leaves them until there are data.

    std::size_t m_dimensionCount;
    std::size_t m_valueCount;
    double m_currentValue;  ///< of the last point; `cqMissingNumber` when there is none
    double m_previousValue; ///< of the one before it
};
