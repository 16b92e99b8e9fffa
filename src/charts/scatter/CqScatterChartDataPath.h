#pragma once

#include "chart/CqChartDataPath.h"

/// Names a bubble of a scatter chart.
class CQ_API CqScatterChartDataPath : public CqChartDataPath
{
public:
    CqScatterChartDataPath() = default;
    CqScatterChartDataPath(const CqScatterChartDataPath&) = default;
    CqScatterChartDataPath(CqScatterChartDataPath&&) = default;
    CqScatterChartDataPath& operator=(const CqScatterChartDataPath&) = default;
    CqScatterChartDataPath& operator=(CqScatterChartDataPath&&) = default;
    ~CqScatterChartDataPath() override;

    long long m_rawIndex = 0;     ///< the provider's number of the record
    CqIndexPath m_groupIndexPath; ///< as `obtainAttributeGroupIndex` has given it
    CqIndexPath m_subGroupIndexPath;
};
