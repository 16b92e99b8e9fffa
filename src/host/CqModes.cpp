/*
 * Keeps lists of active numbers without duplicates, where an empty list means that mode 0 holds.
 */
#include "host/CqModes.h"

#include <algorithm>

void cqActivateMode(std::vector<int>& active, int mode)
{
    if (mode == 0)
        active.clear();
    else if (!cqContainsMode(active, mode))
        active.push_back(mode);
}

bool cqContainsMode(const std::vector<int>& active, int mode)
{
    return active.empty() ? mode == 0 : std::ranges::find(active, mode) != active.end();
}

bool cqContainsModes(const std::vector<int>& active, const std::vector<int>& modes)
{
    // Only exactly {0} counts as the default: {0, 3} is not contained in an active {3}, as 0 fails
    // there.
    const bool isDefaultWanted = modes.empty() || modes == std::vector<int>{0};
    if (active.empty() || isDefaultWanted)
        return active.empty() && isDefaultWanted;
    return std::ranges::all_of(modes, [&](int mode) { return cqContainsMode(active, mode); });
}
