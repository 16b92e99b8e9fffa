/*
 * Converts between slots along the X axis and the category and group that stand in them. Both
 * directions count as if no slot were missing and then shift by `missingSlots`, so they must
 * change together. Without groups a category is one slot long and counts as its own subtotal.
 */
#include "charts/bar/CqWaterfallSlots.h"

std::size_t CqWaterfallSlots::count() const
{
    // Without categories there is no total either, and the subtraction below would wrap around.
    if (categoryCount == 0)
        return 0;
    return isGrouped ? (groupCount + 1) * categoryCount - missingSlots() : categoryCount + hasTotal;
}

std::size_t CqWaterfallSlots::lastCategory() const
{
    return isReversed || categoryCount == 0 ? 0 : categoryCount - 1;
}

CqWaterfallSlots::Place CqWaterfallSlots::placeOf(std::size_t slot) const
{
    const std::size_t length = groupCount + 1; // of a whole category
    // With 3 categories, 2 groups and changes, slot 0 becomes position 2, the first subtotal, and
    // slot 1 becomes position 3, the first group of the second category.
    const std::size_t position = slot + missingSlots();
    const std::size_t order = position / length;
    if (order >= categoryCount)
        return {lastCategory(), -1, 0, false};
    const std::size_t group = position % length;
    const bool isSubtotal = group == groupCount;
    return {isReversed ? categoryCount - 1 - order : order,
            isSubtotal ? -1 : static_cast<std::int64_t>(group),
            isSubtotal ? groupCount : groupCount - 1 - group, true};
}

std::size_t CqWaterfallSlots::slotOf(std::size_t category, std::int64_t group) const
{
    const std::size_t order = isReversed ? categoryCount - 1 - category : category;
    // In the same example, category 1 has its subtotal in slot 3 * 2 - 2 - 1 = 3 and its group 0
    // in slot 1.
    const std::size_t subtotal = (groupCount + 1) * (order + 1) - missingSlots() - 1;
    // A subtotal below `groupCount` has no room for groups before it: that is the first category
    // where steps are changes.
    return group < 0 || subtotal < groupCount ? subtotal
                                              : subtotal - groupCount + static_cast<std::size_t>(group);
}

bool CqWaterfallSlots::findPrevious(std::size_t category, std::size_t& previous) const
{
    if (isReversed ? category + 1 >= categoryCount : category == 0)
        return false;
    previous = isReversed ? category + 1 : category - 1;
    return true;
}
