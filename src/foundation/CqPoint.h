#pragma once

#include "foundation/CqTolerance.h"

#include <compare>

/// A point in diagram space. Points order by `x`, then by `y`.
struct CqPoint
{
    int x = 0;
    int y = 0;

    constexpr CqPoint() = default;
    constexpr CqPoint(int x, int y) : x(x), y(y) {}

    friend constexpr auto operator<=>(const CqPoint&, const CqPoint&) = default;

    constexpr CqPoint& operator+=(CqPoint other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    constexpr CqPoint& operator-=(CqPoint other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    friend constexpr CqPoint operator+(CqPoint a, CqPoint b) { return a += b; }
    friend constexpr CqPoint operator-(CqPoint a, CqPoint b) { return a -= b; }
};

/// A point in control space: window pixels. A type of its own, so that the
/// compiler catches a point that was not converted.
struct CqControlPoint
{
    int x = 0;
    int y = 0;

    constexpr CqControlPoint() = default;
    constexpr CqControlPoint(int x, int y) : x(x), y(y) {}

    friend constexpr bool operator==(const CqControlPoint&, const CqControlPoint&) = default;

    constexpr CqControlPoint& operator+=(CqControlPoint other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    constexpr CqControlPoint& operator-=(CqControlPoint other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    friend constexpr CqControlPoint operator+(CqControlPoint a, CqControlPoint b) { return a += b; }
    friend constexpr CqControlPoint operator-(CqControlPoint a, CqControlPoint b) { return a -= b; }
};

/// A point with fractions; equal within `cqTolerance`.
struct CqDoublePoint
{
    double x = 0.0;
    double y = 0.0;

    constexpr CqDoublePoint() = default;
    constexpr CqDoublePoint(double x, double y) : x(x), y(y) {}
    constexpr CqDoublePoint(CqPoint point) : x(point.x), y(point.y) {}

    friend bool operator==(const CqDoublePoint& a, const CqDoublePoint& b)
    {
        return cqNearlyEqual(a.x, b.x) && cqNearlyEqual(a.y, b.y);
    }

    constexpr CqDoublePoint& operator+=(CqDoublePoint other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    constexpr CqDoublePoint& operator-=(CqDoublePoint other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    friend constexpr CqDoublePoint operator+(CqDoublePoint a, CqDoublePoint b) { return a += b; }
    friend constexpr CqDoublePoint operator-(CqDoublePoint a, CqDoublePoint b) { return a -= b; }
};

constexpr CqPoint cqMakePoint(int x, int y)
{
    return {x, y};
}
constexpr CqControlPoint cqMakeControlPoint(int x, int y)
{
    return {x, y};
}
constexpr CqDoublePoint cqMakeDoublePoint(double x, double y)
{
    return {x, y};
}
inline bool cqEqualDoublePoints(CqDoublePoint a, CqDoublePoint b)
{
    return a == b;
}
