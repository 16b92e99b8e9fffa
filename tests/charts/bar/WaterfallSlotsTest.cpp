/*
 * Checks how the slots of a waterfall chart map to categories, their groups and the total, in both
 * directions. placeOf turns a slot into a place, and slotOf leads back from category and group to
 * the slot. A negative group stands for the category's own slot, which follows those of its
 * groups.
 */
#include "charts/bar/CqWaterfallSlots.h"

#include <gtest/gtest.h>

#include <string>

namespace
{

/// Each slot as "category", "category.group" or "total".
std::string list(const CqWaterfallSlots& slots)
{
    std::string text;
    for (std::size_t slot = 0; slot < slots.count(); ++slot) {
        const CqWaterfallSlots::Place place = slots.placeOf(slot);
        text += place.isCategory ? std::to_string(place.category) : "total";
        text += place.group < 0 ? " " : "." + std::to_string(place.group) + " ";
    }
    return text;
}

} // namespace

TEST(WaterfallSlots, standInTheOrderOfTheAxis)
{
    const struct
    {
        // With groups and changes together, the first category on the axis stands without its
        // groups: category 0, or category 1 of two when reversed. Without categories there is no
        // total either.
        CqWaterfallSlots slots; // categories, groups, grouped, reversed, changes, total
        const char* places;
    } cases[] = {
        {{4, 0, false, false, false, true}, "0 1 2 3 total "},
        {{3, 0, false, true, true, false}, "2 1 0 "},
        {{3, 2, true, false, false, true}, "0.0 0.1 0 1.0 1.1 1 2.0 2.1 2 "},
        {{3, 2, true, false, true, true}, "0 1.0 1.1 1 2.0 2.1 2 "},
        {{2, 2, true, true, true, false}, "1 0.0 0.1 0 "},
        {{0, 2, true, false, true, true}, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(list(c.slots), c.places);
}

TEST(WaterfallSlots, leadToTheirPlacesAndBack)
{
    for (int flags = 0; flags < 16; ++flags) {
        const bool isGrouped = flags & 1;
        const CqWaterfallSlots slots{
            5, isGrouped ? 3u : 0u, isGrouped, (flags & 2) != 0, (flags & 4) != 0, (flags & 8) != 0};
        for (std::size_t slot = 0; slot < slots.count(); ++slot) {
            const CqWaterfallSlots::Place place = slots.placeOf(slot);
            if (!place.isCategory)
                continue;
            EXPECT_EQ(slots.slotOf(place.category, place.group), slot) << "flags " << flags;
            // rest counts the groups still to follow: in "0.0 0.1 0" the first has 1, so its
            // category stands 1 + 1 slots further on.
            const std::size_t behind = place.group < 0 ? 0 : place.rest + 1;
            EXPECT_EQ(slots.slotOf(place.category, -1), slot + behind) << "flags " << flags;
        }
        EXPECT_FALSE(slots.placeOf(slots.count()).isCategory);
    }
}
