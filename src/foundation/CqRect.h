#pragma once

#include "foundation/CqPoint.h"
#include "foundation/CqSize.h"

#include <compare>

/// An origin and an extent in diagram space; the right and bottom edges lie
/// just outside. Nothing keeps the extent positive.
struct CqRect
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    constexpr CqRect() = default;
    constexpr CqRect(int x, int y, int width, int height) : x(x), y(y), width(width), height(height) {}

    friend constexpr auto operator<=>(const CqRect&, const CqRect&) = default;

    /// Moves the bottom edge. One that would stand above the top edge becomes
    /// the top edge instead, so the extent stays positive.
    constexpr void setBottom(int bottom) { moveEnd(y, height, bottom); }
    /// The same for the right edge.
    constexpr void setRight(int right) { moveEnd(x, width, right); }
    constexpr void setBottomRight(CqPoint corner)
    {
        setBottom(corner.y);
        setRight(corner.x);
    }
    constexpr CqPoint getBottomRight() const { return {x + width, y + height}; }

private:
    static constexpr void moveEnd(int& start, int& extent, int end)
    {
        extent = end - start;
        if (extent >= 0)
            return;
        start = end;
        extent = -extent;
    }
};

/// A rectangle in control space: window pixels.
struct CqControlRect
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    constexpr CqControlRect() = default;
    constexpr CqControlRect(int x, int y, int width, int height) : x(x), y(y), width(width), height(height) {}

    friend constexpr bool operator==(const CqControlRect&, const CqControlRect&) = default;
};

/// A rectangle with fractions; equal within `cqTolerance`.
struct CqDoubleRect
{
    double x = 0.0;
    double y = 0.0;
    double width = 0.0;
    double height = 0.0;

    constexpr CqDoubleRect() = default;
    constexpr CqDoubleRect(double x, double y, double width, double height)
        : x(x), y(y), width(width), height(height)
    {
    }
    constexpr CqDoubleRect(CqRect rect) : x(rect.x), y(rect.y), width(rect.width), height(rect.height) {}

    friend bool operator==(const CqDoubleRect& a, const CqDoubleRect& b)
    {
        return cqNearlyEqual(a.x, b.x) && cqNearlyEqual(a.y, b.y) && cqNearlyEqual(a.width, b.width)
            && cqNearlyEqual(a.height, b.height);
    }
};

constexpr CqRect cqMakeRect(int x, int y, int width, int height)
{
    return {x, y, width, height};
}
constexpr CqControlRect cqMakeControlRect(int x, int y, int width, int height)
{
    return {x, y, width, height};
}
constexpr CqDoubleRect cqMakeDoubleRect(double x, double y, double width, double height)
{
    return {x, y, width, height};
}
