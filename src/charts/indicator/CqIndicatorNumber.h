#pragma once

#include <limits>

// The numbers of the indicator charts. The largest double stands for one that the host
// hasn't supplied, and so does the smallest.

constexpr double cqMissingNumber = std::numeric_limits<double>::max();

/// False for a missing one, for infinity and for what is no number.
constexpr bool cqIsNumber(double value)
{
    return value > -cqMissingNumber && value < cqMissingNumber;
}

/// What a provider has delivered.
constexpr double cqNumberOrMissing(double value)
{
    return cqIsNumber(value) ? value : cqMissingNumber;
}
