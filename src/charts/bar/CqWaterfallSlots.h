#pragma once

#include "foundation/CqExport.h"

#include <cstddef>
#include <cstdint>

/// What stands where along the X axis of a waterfall. Slot 0 is the first one.
///
/// Without groups, each category has a slot, and the total may have one behind them. With
/// groups, a category has a slot for each of them, and one for its subtotal behind these. The
/// first category on show only has its subtotal where steps are changes: there is nothing
/// that it could have changed from.
struct CQ_API CqWaterfallSlots
{
    struct Place
    {
        std::size_t category;
        std::int64_t group; ///< -1: the category's own slot or its subtotal
        std::size_t rest;   ///< slots between this one and the subtotal; behind that, the number of groups
        /// False for the total, whose category is the last one on show.
        bool isCategory;
    };

    std::size_t count() const;
    /// A slot that there isn't is no category.
    Place placeOf(std::size_t slot) const;
    /// With a group that has no slot there: that of the subtotal.
    std::size_t slotOf(std::size_t category, std::int64_t group) const;
    /// The category on show before this one. False for the first.
    bool findPrevious(std::size_t category, std::size_t& previous) const;

    std::size_t categoryCount = 0;
    std::size_t groupCount = 0; ///< 0 unless grouped
    bool isGrouped = false;
    bool isReversed = false; ///< the last category comes first
    bool areChanges = false;
    bool hasTotal = false; ///< counts only without groups
    std::size_t value = 0; ///< whose groups these are, by its position among the bars

private:
    std::size_t missingSlots() const { return areChanges ? groupCount : 0; }
    std::size_t lastCategory() const;
};
