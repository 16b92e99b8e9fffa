#pragma once

#include <cmath>

/// Doubles closer than this count as equal, everywhere in the library.
constexpr double cqTolerance = 1e-8;

inline bool cqNearlyEqual(double a, double b)
{
    return std::fabs(a - b) < cqTolerance;
}
