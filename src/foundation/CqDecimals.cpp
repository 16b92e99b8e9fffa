#include "foundation/CqDecimals.h"

#include <algorithm>
#include <cmath>

int cqCountDecimals(double value, double trace, int most)
{
    int decimals = 0;
    for (double scale = 1.0; decimals < most; scale *= 10.0, ++decimals)
        if (std::fabs(value * scale - std::round(value * scale)) <= trace * scale)
            break;
    return decimals;
}

double cqTraceOf(double min, double max)
{
    constexpr double share = 1e-12;
    return std::max(std::fabs(min), std::fabs(max)) * share;
}

double cqRoundToDecimals(double value, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    const double rounded = std::round(value * scale) / scale;
    return std::isfinite(rounded) ? rounded : value; // too large to have any
}
