#pragma once

#include "chart/CqChartAggregateType.h"
#include "chart/CqChartDataUser.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <string>

/// The data side of a value chart.
class CQ_API CqValueChartDataUser : public CqChartDataUser
{
public:
    explicit CqValueChartDataUser(CqChart* chart);

    void resetData() override;
    /// Takes a `CqValueChartDataProvider`.
    void customPrepareData(CqChartDataProvider* provider) override;

protected:
    // As `resetData` leaves them until there is a value.

    std::size_t m_valueCount; ///< the chart shows something only when it is 1
    CqChartDataType m_valueDataType;
    CqChartAggregateType m_valueAggregateType;
    bool m_valueIsNull;
    double m_valueNumber; ///< `cqMissingNumber` when there is none
    std::string m_valueString;
};
