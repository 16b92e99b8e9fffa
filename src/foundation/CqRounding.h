#pragma once

#include <cmath>
#include <limits>

// From double to int. A value that is too large or too small becomes the
// nearest int, and NaN becomes 0; a plain cast of these is undefined.

/// Toward zero.
constexpr int cqTruncToInt(double value)
{
    using Int = std::numeric_limits<int>;
    if (value != value)
        return 0;
    if (value <= Int::min())
        return Int::min();
    if (value >= Int::max())
        return Int::max();
    return static_cast<int>(value);
}

inline int cqFloorToInt(double value)
{
    return cqTruncToInt(std::floor(value));
}

inline int cqCeilToInt(double value)
{
    return cqTruncToInt(std::ceil(value));
}

/// Halves go away from zero.
inline int cqRoundToInt(double value)
{
    return cqTruncToInt(std::round(value));
}
