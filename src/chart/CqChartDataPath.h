#pragma once

#include "foundation/CqExport.h"

#include <cstdint>
#include <string>
#include <vector>

/// The position of a datum in the provider's tree of data: an index for each
/// level, from the outermost.
using CqIndexPath = std::vector<std::uint64_t>;

/// Names one element of a chart (a bar, a slice, a row of check boxes), so that
/// the provider can be asked about it and linked charts be told. The class that
/// makes the path chooses what stands in which index path.
///
/// Paths live on the heap and are deleted through this class.
class CQ_API CqChartDataPath
{
public:
    CqChartDataPath() = default;
    CqChartDataPath(const CqChartDataPath&) = default;
    CqChartDataPath& operator=(const CqChartDataPath&) = default;
    virtual ~CqChartDataPath();

    std::string m_identifier;
    CqIndexPath m_indexPath;
    CqIndexPath m_secondaryIndexPath;
};
