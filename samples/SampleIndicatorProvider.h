#pragma once

#include "SampleProvider.h"

#include "charts/indicator/CqGaugeChartDataProvider.h"
#include "charts/indicator/CqKpiChartDataProvider.h"
#include "charts/indicator/CqTrendChartDataProvider.h"
#include "charts/indicator/CqValueChartDataProvider.h"

/// Serves all indicators: values without a dimension for value charts and gauges, one value
/// along the months for trends, a value and its target for KPIs.
class SampleIndicatorProvider : public CqValueChartDataProvider,
                                public CqTrendChartDataProvider,
                                public CqGaugeChartDataProvider,
                                public CqKpiChartDataProvider,
                                public SampleProvider
{
public:
    using SampleProvider::SampleProvider;

    std::size_t obtainMaximumValueCount(CqChartDataUser*) override { return 1; }
    double obtainMaximumValueData(CqChartDataUser*, CqIndexPath) override { return m_maximum; }
    std::size_t obtainMinimumValueCount(CqChartDataUser*) override { return 1; }
    double obtainMinimumValueData(CqChartDataUser*, CqIndexPath) override { return 0.0; }

    /// Of the scale of gauges, which starts at 0.
    double m_maximum = 1'000'000.0;
};
