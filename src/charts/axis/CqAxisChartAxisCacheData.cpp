#include "charts/axis/CqAxisChartAxisCacheData.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <cmath>

CqAxisChartAxisCacheData::~CqAxisChartAxisCacheData() = default;

/// The last one counts also when rounding has put it a little beyond.
int CqAxisChartAxisCacheData::obtainEvenTickCount() const
{
    const double steps = (m_axisMaxValue - m_axisMinValue) / m_axisTickInterval;
    const int count = cqFloorToInt(std::min(steps, maxTickCount) + 1e-6);
    return count >= 1 ? count + 1 : 0;
}

/// Without what rounding leaves: 1.0000000000000002 would read "1.00".
double CqAxisChartAxisCacheData::obtainEvenTick(int index) const
{
    const double interval = m_axisTickInterval;
    const double value = m_axisMinValue + index * interval;
    // Powers of ten are exact only above 1.
    const double digits = 9.0 - std::floor(std::log10(interval));
    const double scale = std::pow(10.0, std::fabs(digits));
    const double rounded =
        digits >= 0.0 ? std::round(value * scale) / scale : std::round(value / scale) * scale;
    return std::fabs(rounded - value) < interval * 1e-12 ? rounded : value;
}
