#include "charts/filter/CqControlChartDataProvider.h"

bool CqControlChartDataProvider::obtainDateTimeValueFromDateTimeStr(CqChartDataUser*, std::string,
                                                                    std::uint64_t, double&)
{
    return false;
}

std::string CqControlChartDataProvider::obtainDateTimeStrFromDateTimeValue(CqChartDataUser*, double,
                                                                           std::uint64_t)
{
    return {};
}

long long CqControlChartDataProvider::obtainRoundTimestamp(CqChartDataUser*, long long, CqChartDataType,
                                                           CqChartAggregateType)
{
    return 0;
}
