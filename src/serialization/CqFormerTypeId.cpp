/*
 * Maps a type id to the older name in its row of a fixed table, or to an empty string.
 */
#include "serialization/CqFormerTypeId.h"

#include <algorithm>
#include <iterator>

std::string cqFormerTypeId(const std::string& typeId)
{
    static constexpr struct
    {
        const char* typeId;
        const char* former;
    } renamed[] = {
        {"CqCircle", "CqObject"},
        {"CqHorizontalBar", "CqObject"},
        {"CqHorizontalSegmentBarChart", "CqChart"},
        {"CqLayout", "CqObject"},
    };
    // Characters are compared, not addresses, because `typeId` is a std::string.
    const auto* const found = std::ranges::find(renamed, typeId, [](const auto& row) { return row.typeId; });
    return found == std::end(renamed) ? std::string() : found->former;
}
