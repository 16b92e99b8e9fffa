#pragma once

#include "foundation/CqTolerance.h"

#include <tuple>

/// Red, green and blue from 0 to 255 and an opacity from 0.0 to 1.0, by
/// convention: nothing is clamped. The default is transparent black.
struct CqColor
{
    int R = 0;
    int G = 0;
    int B = 0;
    double A = 0.0;

    constexpr CqColor() = default;
    constexpr CqColor(int red, int green, int blue, double alpha = 1.0) : R(red), G(green), B(blue), A(alpha)
    {
    }

    friend bool operator==(const CqColor& a, const CqColor& b)
    {
        return a.R == b.R && a.G == b.G && a.B == b.B && cqNearlyEqual(a.A, b.A);
    }
    /// Opacity takes no part in the order.
    friend constexpr bool operator<(const CqColor& a, const CqColor& b)
    {
        return std::tie(a.R, a.G, a.B) < std::tie(b.R, b.G, b.B);
    }
};
