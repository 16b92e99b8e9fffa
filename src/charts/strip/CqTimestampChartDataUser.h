#pragma once

#include "chart/CqChartDataUser.h"

#include <string>
#include <vector>

/// The values of a timestamp chart as its provider has them.
class CQ_API CqTimestampChartDataUser : public CqChartDataUser
{
public:
    explicit CqTimestampChartDataUser(CqChart* chart) : CqChartDataUser(chart) {}

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;

protected:
    std::vector<std::vector<double>> m_valueRows; ///< one for each value field; the first one shows
    std::vector<std::string> m_labels;            ///< one for each value of a row
    // Of the field that shows.
    double m_maxValue = 0.0;
    double m_minValue = 0.0;

private:
    void findRange();
};
