#pragma once

#include "SampleProvider.h"

#include "charts/map/CqTreeMapChartDataProvider.h"

#include <memory>
#include <string>
#include <vector>

/// Serves tree maps from the sample records: groups by one or more columns, and below them a level of
/// details for each further column.
///
/// The paths of a tree map count only the members that occur below the path before them: country 0 of
/// Asia is another one than country 0 of Europe.
class SampleTreeMapProvider : public CqTreeMapChartDataProvider, public SampleProvider
{
public:
    explicit SampleTreeMapProvider(const std::vector<SalesColumn>& groups = {SalesColumn::Region},
                                   const std::vector<SalesColumn>& details = {},
                                   SalesMeasure value = SalesMeasure::Sales, std::size_t recordCount = 1000);

    Element elementAt(const CqChartDataPath& path) const override;
    std::unique_ptr<CqChartDataPath> pathTo(const Element& element) const override;

    std::size_t obtainDimensionCount(CqChartDataUser* user) override;
    using SampleProvider::obtainDimensionDataCount;
    std::uint64_t obtainDimensionDataCount(CqChartDataUser* user, CqIndexPath path) override;
    std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path) override;
    double obtainDimensionDataAsNumber(CqChartDataUser* user, CqIndexPath path) override;
    std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser* user, CqIndexPath path) override;
    std::string obtainDimensionDetailData(CqChartDataUser* user, CqIndexPath path) override;
    double obtainDimensionDetailDataNumber(CqChartDataUser* user, CqIndexPath path) override;
    CqChartDataType obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath level) override;
    CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser* user,
                                                            CqIndexPath level) override;
    double obtainValueData(CqChartDataUser* user, CqIndexPath path) override;

private:
    /// The entries of the next column that occur below these.
    CqIndexPath membersBelow(const CqIndexPath& entries) const;
    CqIndexPath entriesOf(const CqIndexPath& path) const;
    SalesValue member(const CqIndexPath& path) const;

    std::size_t m_groupColumns;
};
