#pragma once

#include "foundation/CqEnums.h"

// At which sides of something else a thing may stand.

constexpr bool cqIsAboveOrBelow(CqPosition position)
{
    return position == CqPosition::Top || position == CqPosition::Bottom;
}

constexpr bool cqIsBeside(CqPosition position)
{
    return position == CqPosition::Left || position == CqPosition::Right;
}
