/*
 * Supplies the defaults of the provider interface and the tests for whether a value is numeric.
 */
#include "charts/table/CqTableChartDataProvider.h"

CqTableChartDataProvider::~CqTableChartDataProvider() = default;

void CqTableChartDataProvider::reserved(CqChartDataUser*) {}

CqChartDataProviderHintData CqTableChartDataProvider::obtainHintData(CqChartDataUser*, CqIndexPath)
{
    return {};
}

bool CqTableChartDataProvider::aggregateIsNumber(CqChartAggregateType aggregateType)
{
    switch (aggregateType) {
    case CqChartAggregateType::Number1:
    case CqChartAggregateType::Number2:
    case CqChartAggregateType::Number5:
    case CqChartAggregateType::Number6:
        return true;
    default:
        return false;
    }
}

// Either condition is enough: a field that holds no numbers still gives one under an aggregation
// listed above.
bool CqTableChartDataProvider::dataIsNumber(CqChartDataType dataType, CqChartAggregateType aggregateType)
{
    return dataType == CqChartDataType::Number || aggregateIsNumber(aggregateType);
}
