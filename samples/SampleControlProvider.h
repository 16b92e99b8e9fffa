#pragma once

#include "SampleProvider.h"

#include "charts/filter/CqControlChartDataProvider.h"

#include <cstdint>

class CqControlChart;

/// Offers the entries of its first column to a filter, and hears what the user chooses:
/// "click Asia, Europe", "click 2023-03-01 to 2023-11-01".
class SampleControlProvider : public CqControlChartDataProvider, public SampleProvider
{
public:
    using SampleProvider::SampleProvider;

    /// Fills the chart, which then gives its choices to this provider.
    void connect(CqControlChart& chart);

    std::string describe(const CqChartDataPath* path) const override;

    // Dates and times count days since 1970.

    bool obtainDateTimeValueFromDateTimeStr(CqChartDataUser* user, std::string text, std::uint64_t index,
                                            double& value) override;
    std::string obtainDateTimeStrFromDateTimeValue(CqChartDataUser* user, double value,
                                                   std::uint64_t index) override;
    std::int64_t obtainRoundTimestamp(CqChartDataUser* user, std::int64_t value, CqChartDataType type,
                                      CqChartAggregateType aggregate) override;

private:
    std::string dateText(double value) const;
};
