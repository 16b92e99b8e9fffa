#pragma once

#include "chart/CqChartDataUser.h"

#include <cstddef>
#include <string>
#include <vector>

/// The data side of a KPI chart.
class CQ_API CqKpiChartDataUser : public CqChartDataUser
{
public:
    explicit CqKpiChartDataUser(CqChart* chart) : CqChartDataUser(chart) {}

    void resetData() override;
    /// Takes a `CqKpiChartDataProvider`.
    void customPrepareData(CqChartDataProvider* provider) override;

protected:
    std::size_t m_valueCount = 0; ///< of the provider; 0: there is nothing to show
    // One for each row, `cqMissingNumber` where there is none.
    std::vector<std::string> m_groups; ///< empty when the rows have no names
    std::vector<double> m_values;
    std::vector<double> m_targetValues; ///< empty when the provider has no targets
};
