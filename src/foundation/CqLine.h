#pragma once

#include "foundation/CqPoint.h"

#include <compare>

/// A line between two points in diagram space. Adding or subtracting lines
/// works on all four numbers.
struct CqLine
{
    CqPoint start;
    CqPoint end;

    constexpr CqLine() = default;
    constexpr CqLine(CqPoint start, CqPoint end) : start(start), end(end) {}

    friend constexpr auto operator<=>(const CqLine&, const CqLine&) = default;

    constexpr CqLine& operator+=(const CqLine& other)
    {
        start += other.start;
        end += other.end;
        return *this;
    }
    constexpr CqLine& operator-=(const CqLine& other)
    {
        start -= other.start;
        end -= other.end;
        return *this;
    }
    friend constexpr CqLine operator+(CqLine a, const CqLine& b) { return a += b; }
    friend constexpr CqLine operator-(CqLine a, const CqLine& b) { return a -= b; }
};
