/*
 * Draws random values from one seeded generator. The other draws all come down to below(), which
 * takes one number at a time, so a run repeats only if the same calls are made in the same order;
 * one draw more or less shifts all that follow.
 */
#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqRect.h"

#include <iterator>
#include <limits>
#include <random>

/// Chance that a seed repeats: the same on every machine.
class Dice
{
public:
    explicit Dice(unsigned long long seed) : m_engine(seed) {}

    // The count must not be 0, as a remainder by 0 is undefined.
    int below(std::size_t count) { return static_cast<int>(m_engine() % count); }
    int between(int low, int high) { return low + below(high - low + 1); }
    bool oneIn(int count) { return below(count) == 0; }
    template<class Range>
    auto& pick(Range& range)
    {
        return std::begin(range)[below(std::size(range))];
    }
    template<class Enum>
    Enum upTo(Enum last)
    {
        // Needs values that run from 0 to last without gaps.
        return static_cast<Enum>(below(static_cast<int>(last) + 1));
    }

    /// Mostly what fits a window, now and then what fits nothing.
    int length()
    {
        constexpr int strange[] = {0, -1, 1, 40000, 0x7fffffff, -0x7fffffff - 1};
        return oneIn(100) ? pick(strange) : between(-20, 300);
    }
    double ratio()
    {
        constexpr double infinity = std::numeric_limits<double>::infinity();
        constexpr double nan = std::numeric_limits<double>::quiet_NaN();
        constexpr double strange[] = {0.0, -1.0, 1e-300, 50.0, infinity, nan};
        // Otherwise 0.05 to 5.0.
        return oneIn(50) ? pick(strange) : 0.05 * between(1, 100);
    }
    // Braces keep the order of the calls.
    CqPoint point() { return CqPoint{length(), length()}; }
    CqRect rect() { return CqRect{length(), length(), length(), length()}; }
    CqColor color() { return CqColor{below(256), below(256), below(256), 0.25 * below(5)}; }

private:
    std::mt19937_64 m_engine;
};
