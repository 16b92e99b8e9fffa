#include "widgets/CqEqualRows.h"

#include "foundation/CqRounding.h"

#include <algorithm>

CqEqualRows::Range CqEqualRows::obtainInView(long long offset, int viewLength) const
{
    if (height < 1 || viewLength < 1 || count < 1)
        return {};
    // Counted from the start of the first row, and cut there: division rounds toward zero.
    const long long start = std::max(offset - margin, 0LL);
    const long long end = std::max(offset - margin + viewLength, 0LL);
    const long long first = std::min(start / height, count);
    return {first, std::clamp((end + height - 1) / height, first, count)};
}

int CqEqualRows::obtainTop(long long row, long long offset) const
{
    return cqClampToInt(margin + row * height - offset);
}
