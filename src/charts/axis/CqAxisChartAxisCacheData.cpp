#include "charts/axis/CqAxisChartAxisCacheData.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr double trace = 1e-6; // of a step, as far as rounding may have put a tick beyond the end

} // namespace

CqAxisChartAxisCacheData::~CqAxisChartAxisCacheData() = default;

int CqAxisChartAxisCacheData::obtainEvenTickCount() const
{
    const auto countStepsFrom = [this](double start) {
        const double steps = (m_axisMaxValue - start) / m_axisTickInterval;
        return cqFloorToInt(std::min(steps, maxTickCount) + trace);
    };
    return countStepsFrom(m_axisMinValue) >= 1 ? countStepsFrom(obtainFirstTick()) + 1 : 0;
}

double CqAxisChartAxisCacheData::obtainFirstTick() const
{
    return m_hasTickAtZero ? std::ceil(m_axisMinValue / m_axisTickInterval - trace) * m_axisTickInterval
                           : m_axisMinValue;
}

/// Without what rounding leaves: 1.0000000000000002 would read "1.00".
double CqAxisChartAxisCacheData::obtainEvenTick(int index) const
{
    const double interval = m_axisTickInterval;
    const double value = obtainFirstTick() + index * interval;
    // Powers of ten are exact only above 1.
    const double digits = 9.0 - std::floor(std::log10(interval));
    const double scale = std::pow(10.0, std::fabs(digits));
    const double rounded =
        digits >= 0.0 ? std::round(value * scale) / scale : std::round(value / scale) * scale;
    return std::fabs(rounded - value) < interval * 1e-12 ? rounded : value;
}
