#pragma once

/// Distances from the four edges of a rectangle. Mind the order: top, bottom,
/// left, right, not clockwise.
struct CqMargin
{
    int top = 0;
    int bottom = 0;
    int left = 0;
    int right = 0;

    constexpr CqMargin() = default;
    constexpr CqMargin(int top, int bottom, int left, int right)
        : top(top), bottom(bottom), left(left), right(right)
    {
    }

    friend constexpr bool operator==(const CqMargin&, const CqMargin&) = default;
};

/// The same distances, kept free inside an object instead of around it.
struct CqPadding
{
    int top = 0;
    int bottom = 0;
    int left = 0;
    int right = 0;

    constexpr CqPadding() = default;
    constexpr CqPadding(int top, int bottom, int left, int right)
        : top(top), bottom(bottom), left(left), right(right)
    {
    }

    friend constexpr bool operator==(const CqPadding&, const CqPadding&) = default;
};
