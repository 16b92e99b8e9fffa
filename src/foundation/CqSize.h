#pragma once

#include "foundation/CqTolerance.h"

#include <compare>

/// An extent in diagram space. Nothing keeps it positive. Sizes order by
/// `width`, then by `height`.
struct CqSize
{
    int width = 0;
    int height = 0;

    constexpr CqSize() = default;
    constexpr CqSize(int width, int height) : width(width), height(height) {}

    friend constexpr auto operator<=>(const CqSize&, const CqSize&) = default;
};

/// An extent in control space: window pixels.
struct CqControlSize
{
    int width = 0;
    int height = 0;

    constexpr CqControlSize() = default;
    constexpr CqControlSize(int width, int height) : width(width), height(height) {}

    friend constexpr bool operator==(const CqControlSize&, const CqControlSize&) = default;
};

/// An extent with fractions; equal within `cqTolerance`.
struct CqDoubleSize
{
    double width = 0.0;
    double height = 0.0;

    constexpr CqDoubleSize() = default;
    constexpr CqDoubleSize(double width, double height) : width(width), height(height) {}
    constexpr CqDoubleSize(CqSize size) : width(size.width), height(size.height) {}

    friend bool operator==(const CqDoubleSize& a, const CqDoubleSize& b)
    {
        return cqNearlyEqual(a.width, b.width) && cqNearlyEqual(a.height, b.height);
    }
};

constexpr CqSize cqMakeSize(int width, int height)
{
    return {width, height};
}
constexpr CqControlSize cqMakeControlSize(int width, int height)
{
    return {width, height};
}
constexpr CqDoubleSize cqMakeDoubleSize(double width, double height)
{
    return {width, height};
}
inline bool cqEqualDoubleSizes(CqDoubleSize a, CqDoubleSize b)
{
    return a == b;
}
