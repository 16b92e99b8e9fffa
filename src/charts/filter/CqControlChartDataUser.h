#pragma once

#include "chart/CqChartAggregateType.h"
#include "chart/CqChartDataUser.h"
#include "foundation/CqEnums.h"

#include <cstdint>
#include <optional>
#include <vector>

class CqControlChartDataProvider;

/// What a control chart knows of the dimension that it filters by. It asks for the
/// entries themselves when it shows them.
class CQ_API CqControlChartDataUser : public CqChartDataUser
{
public:
    explicit CqControlChartDataUser(CqChart* chart) : CqChartDataUser(chart) {}

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;

    /// Whether the entries are dates or times.
    virtual bool supportDateTimeRange();
    /// The same for numbers, too.
    virtual bool supportRange();

protected:
    std::uint64_t m_dataCount = 0;
    double m_dataMin = 0.0; ///< both 0 where there is no range
    double m_dataMax = 0.0;
    CqChartDataType m_dataType = CqChartDataType::String;
    CqChartAggregateType m_aggregateType{};
    bool m_isAllNull = false;  ///< known only of what has a range
    int m_decimals = 0;        ///< of the number that has most
    bool m_isPrepared = false; ///< before the first data, the type says nothing
    /// Numbers that aren't quite what their texts say, as hosts compute them: 38 * 0.1 is 3.8000000000000003.
    std::vector<double> m_inexactNumbers;

private:
    void prepareRange(CqControlChartDataProvider& provider);
    bool isMissing(CqControlChartDataProvider& provider, std::uint64_t entry);
    void readDecimals(CqControlChartDataProvider& provider);
    std::optional<double> obtainNumber(CqControlChartDataProvider& provider, std::uint64_t entry);
};
