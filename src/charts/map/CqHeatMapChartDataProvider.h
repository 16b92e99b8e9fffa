#pragma once

#include "chart/CqChartDataProvider.h"

#include <cstddef>
#include <string>

/// What a heat map asks its host for: rows, columns, and the values where they meet.
///
/// The dimensions are the rows, their details the columns. A row or column is named by {dimension,
/// entry}; where there are several dimensions, their entries follow each other.
///
/// Besides the pure functions, the chart needs `obtainDimensionDataCount`, `obtainDimensionData`
/// and an `obtainValueCount` of 1.
class CQ_API CqHeatMapChartDataProvider : public virtual CqChartDataProvider
{
public:
    virtual std::string obtainRowTitle() = 0;
    /// Where it is empty, tooltips don't name the column. So it is with rows and their title.
    virtual std::string obtainColumnTitle() = 0;
    virtual std::string obtainValueTitle() = 0;

    // Columns.

    virtual std::size_t obtainDimensionDetailCount(CqChartDataUser* user) = 0;
    virtual std::size_t obtainDimensionDetailDataCount(CqChartDataUser* user, std::size_t dimension) = 0;
    virtual std::string obtainDimensionDetailData(CqChartDataUser* user, CqIndexPath path) = 0;
    virtual double obtainDimensionDetailDataNumber(CqChartDataUser* user, CqIndexPath path) = 0;
    /// Asked once, with {0}: it goes for all columns, like the next one.
    virtual CqChartDataType obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath path) = 0;
    virtual CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser* user,
                                                                    CqIndexPath path) = 0;
    virtual bool obtainDimensionDetailDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainDimensionDetailDataIsEmpty(CqChartDataUser* user, CqIndexPath path);

    // Values. They show only when `obtainValueCount` is 1.

    /// How many cells have a value.
    virtual std::size_t obtainValueDataCount(CqChartDataUser* user, std::size_t value) = 0;
    /// Column, row and value of one of them.
    virtual void obtainValueDataAtIndex(CqChartDataUser* user, std::size_t index, std::size_t& x,
                                        std::size_t& y, double& value) = 0;

    // Kept with the data, but not drawn: the legend shows the colour scale.

    virtual std::size_t obtainLegendDataCount(CqChartDataUser* user) = 0;
    virtual std::string obtainLegendDataLabel(CqChartDataUser* user, std::size_t index) = 0;
    virtual double obtainLegendData(CqChartDataUser* user, std::size_t index);

    /// For the host's own use.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);
};
