#pragma once

#include "SampleProvider.h"

#include "charts/map/CqHeatMapChartDataProvider.h"

#include <string>
#include <vector>

/// Serves heat maps from the sample records: a row for each entry of one column, a column for each of
/// another. Only the combinations that occur have a value.
class SampleHeatMapProvider : public CqHeatMapChartDataProvider, public SampleProvider
{
public:
    explicit SampleHeatMapProvider(SalesColumn rows = SalesColumn::Region,
                                   SalesColumn columns = SalesColumn::Product,
                                   SalesMeasure value = SalesMeasure::Sales, std::size_t recordCount = 1000);

    std::size_t obtainDimensionCount(CqChartDataUser* user) override;
    std::string obtainRowTitle() override;
    std::string obtainColumnTitle() override;
    std::string obtainValueTitle() override;
    std::size_t obtainDimensionDetailCount(CqChartDataUser* user) override;
    std::size_t obtainDimensionDetailDataCount(CqChartDataUser* user, std::size_t dimension) override;
    std::string obtainDimensionDetailData(CqChartDataUser* user, CqIndexPath path) override;
    double obtainDimensionDetailDataNumber(CqChartDataUser* user, CqIndexPath path) override;
    CqChartDataType obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath path) override;
    CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser* user, CqIndexPath path) override;
    std::size_t obtainValueDataCount(CqChartDataUser* user, std::size_t value) override;
    void obtainValueDataAtIndex(CqChartDataUser* user, std::size_t index, std::size_t& x, std::size_t& y,
                                double& value) override;
    std::size_t obtainLegendDataCount(CqChartDataUser* user) override;
    std::string obtainLegendDataLabel(CqChartDataUser* user, std::size_t index) override;

private:
    std::vector<CqIndexPath> m_cells; ///< {row, column} of those with a value
};
