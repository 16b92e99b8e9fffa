#pragma once

#include "chart/CqChartDataProvider.h"

#include <cstdint>
#include <string>

/// What a tree map asks its host for: a hierarchy of dimensions, and of details below them.
///
/// An index path holds the member's index at each level, from the outermost; each index counts
/// among the members below the path before it. A path with an index for each dimension is a
/// group of the map, longer ones are its details. The same paths name labels and values; only
/// colours are asked for by {position among the groups that show}.
///
/// Besides the pure functions, the chart needs `obtainDimensionDataCount` in the overload with a path (it is blank
/// without), `obtainDimensionData`, `obtainValueCount` and `obtainValueData`, also that of the empty path: the total.
///
/// `obtainValueDataIsNull` is asked only for members of a single dimension that have no details. The value of any other
/// that is missing is not a number. Shares are those of the total: leave out of it what is null.
class CQ_API CqTreeMapChartDataProvider : public virtual CqChartDataProvider
{
public:
    using CqChartDataProvider::obtainDimensionDataCount;
    /// How many members the next dimension has below `path`.
    virtual std::uint64_t obtainDimensionDataCount(CqChartDataUser* user, CqIndexPath path);

    /// For the host's own use: the chart asks for details until there are none.
    virtual std::uint64_t obtainDimensionDetailCount(CqChartDataUser* user);
    /// How many details stand right below `path`; 0 ends the branch.
    virtual std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser* user, CqIndexPath path);
    virtual std::string obtainDimensionDetailData(CqChartDataUser* user, CqIndexPath path);
    virtual double obtainDimensionDetailDataNumber(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainDimensionDetailDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainDimensionDetailDataIsEmpty(CqChartDataUser* user, CqIndexPath path);

    // Of a level of details: {0} is the first one.

    virtual CqChartDataType obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath level);
    virtual CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser* user, CqIndexPath level);
};
