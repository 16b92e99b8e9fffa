#pragma once

#include "foundation/CqGeometry.h"

#include <algorithm>

constexpr int cqMostSpareOfLine = 4; // pixels: large letters need more air

/// How much of a line of text is spare above its digits, and below them.
constexpr int cqSpareOfLine(int height)
{
    return std::min(height / 4, cqMostSpareOfLine);
}

/// Where the digits of a line of text stand, which are little more than half as high.
inline CqRect cqDigitsOf(CqRect line)
{
    return cqInsetRect(line, 0, cqSpareOfLine(line.height));
}
