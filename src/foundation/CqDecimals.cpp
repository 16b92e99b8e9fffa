#include "foundation/CqDecimals.h"

#include "foundation/CqText.h"

#include <algorithm>
#include <cmath>

namespace
{

/// Whether `cqDoubleToString` rounds an exact half down. It does so behind an even digit: 0.125 becomes "0.12", 0.375
/// becomes "0.38". With two decimals, only odd numbers of eighths are exact halves, and behind an even digit stand
/// one, five, nine of them.
bool isHalfRoundedDown(double value, int decimals)
{
    return std::fmod(std::ldexp(std::fabs(value), decimals + 1), 4.0) == 1.0;
}

} // namespace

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

bool cqIsWhole(double value)
{
    const double whole = std::round(value);
    return value == whole || (whole != 0.0 && std::fabs(value - whole) < cqSumTrace);
}

double cqRoundToDecimals(double value, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    const double rounded = std::round(value * scale) / scale;
    return std::isfinite(rounded) ? rounded : value; // too large to have any
}

std::string cqFigureText(double value, int decimals)
{
    std::string text = cqDoubleToString(value, decimals);
    if (isHalfRoundedDown(value, decimals))
        ++text.back();
    return text;
}

std::string cqShortFigureText(double value, int most)
{
    std::string text = cqFigureText(value, most);
    if (text.find('.') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.'))
            text.pop_back();
    }
    return text;
}
