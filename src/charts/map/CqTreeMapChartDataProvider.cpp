/*
 * Answers for a host that overrides nothing: no members below a path and no details, so
 * `customPrepareData` finds nothing to add and the tree stays at its root.
 */
#include "charts/map/CqTreeMapChartDataProvider.h"

std::uint64_t CqTreeMapChartDataProvider::obtainDimensionDataCount(CqChartDataUser*, CqIndexPath)
{
    return 0;
}

std::uint64_t CqTreeMapChartDataProvider::obtainDimensionDetailCount(CqChartDataUser*)
{
    return 0;
}

std::uint64_t CqTreeMapChartDataProvider::obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath)
{
    // With 0 everywhere, branches end at the last dimension and `customPrepareData` builds no
    // detail nodes; the methods below matter once a host returns more here.
    return 0;
}

std::string CqTreeMapChartDataProvider::obtainDimensionDetailData(CqChartDataUser*, CqIndexPath)
{
    return {};
}

double CqTreeMapChartDataProvider::obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath)
{
    return 0.0;
}

bool CqTreeMapChartDataProvider::obtainDimensionDetailDataIsNull(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqTreeMapChartDataProvider::obtainDimensionDetailDataIsEmpty(CqChartDataUser*, CqIndexPath)
{
    return false;
}

CqChartDataType CqTreeMapChartDataProvider::obtainDimensionDetailDataType(CqChartDataUser*, CqIndexPath)
{
    return CqChartDataType::String;
}

CqChartAggregateType CqTreeMapChartDataProvider::obtainDimensionDetailAggregateType(CqChartDataUser*,
                                                                                    CqIndexPath)
{
    return {};
}
