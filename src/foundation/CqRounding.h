#pragma once

#include <cmath>
#include <limits>

// From double to int, and to the 64 bits of scrolled lengths. A value that is too
// large or too small becomes the nearest integer, and NaN becomes 0; a plain cast
// of these is undefined.

/// Toward zero. The limits are compared as doubles, which the largest 64-bit integer
/// is not: there it is the first value beyond.
template<class Int>
constexpr Int cqTruncTo(double value)
{
    using Limits = std::numeric_limits<Int>;
    if (value != value)
        return 0;
    if (value <= static_cast<double>(Limits::min()))
        return Limits::min();
    if (value >= static_cast<double>(Limits::max()))
        return Limits::max();
    return static_cast<Int>(value);
}

constexpr int cqTruncToInt(double value)
{
    return cqTruncTo<int>(value);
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

constexpr long long cqTruncToInt64(double value)
{
    return cqTruncTo<long long>(value);
}

inline long long cqFloorToInt64(double value)
{
    return cqTruncToInt64(std::floor(value));
}

inline long long cqCeilToInt64(double value)
{
    return cqTruncToInt64(std::ceil(value));
}

inline long long cqRoundToInt64(double value)
{
    return cqTruncToInt64(std::round(value));
}

/// The nearest int of a longer integer.
constexpr int cqClampToInt(long long value)
{
    using Limits = std::numeric_limits<int>;
    return value < Limits::min() ? Limits::min()
        : value > Limits::max()  ? Limits::max()
                                 : static_cast<int>(value);
}
