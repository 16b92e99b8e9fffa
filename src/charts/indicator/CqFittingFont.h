#pragma once

#include "foundation/CqFont.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <numeric>

constexpr int cqSmallestFontSize = 9;
/// Where a value would get smaller than this one, the other texts give way.
constexpr int cqReadableFontSize = 13;

/// Of one line of a value in the smallest font that `cqShrinkFont` gives it. A title that leaves less goes.
inline int cqLeastValueHeight(const std::string& fontName, int fontSize)
{
    CqTextProperty property;
    property.font = CqFont(fontName, std::min(fontSize, cqSmallestFontSize));
    return cqCeilToInt(cqLineHeight(property));
}

/// Gives a font the largest size up to its own at which `fits` is content, but none below
/// `smallest`. Sizes that are smaller already stay as they are.
///
/// `roomHeight` spares the sizes at which no text can fit: a host's text may bring any.
template<class Fits>
void cqShrinkFont(CqFont& font, int roomHeight, Fits fits, int smallest = cqSmallestFontSize)
{
    if (font.fontSize < smallest)
        return;
    const long long limit = std::max<long long>(smallest, 2LL * roomHeight);
    const int largest = static_cast<int>(std::min<long long>(font.fontSize, limit));
    const auto fitsAt = [&](int size) {
        font.fontSize = size;
        return fits();
    };
    if (fitsAt(largest))
        return;
    // Texts grow with their font. A first measurement in a new size is dear, so few of them.
    int fitting = smallest, tooLarge = largest;
    while (tooLarge - fitting > 1) {
        const int middle = std::midpoint(fitting, tooLarge);
        (fitsAt(middle) ? fitting : tooLarge) = middle;
    }
    font.fontSize = fitting;
}
