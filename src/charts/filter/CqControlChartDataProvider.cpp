/*
 * Supplies defaults for a host without dates of its own: no text is a date, no date has a text,
 * and each value rounds to 0.
 */
#include "charts/filter/CqControlChartDataProvider.h"

bool CqControlChartDataProvider::obtainDateTimeValueFromDateTimeStr(CqChartDataUser*, std::string,
                                                                    std::uint64_t, double&)
{
    // The value stays as it was: callers go by the result.
    return false;
}

std::string CqControlChartDataProvider::obtainDateTimeStrFromDateTimeValue(CqChartDataUser*, double,
                                                                           std::uint64_t)
{
    return {};
}

std::int64_t CqControlChartDataProvider::obtainRoundTimestamp(CqChartDataUser*, std::int64_t, CqChartDataType,
                                                              CqChartAggregateType)
{
    return 0;
}
