#pragma once

#include <cstdint>

/// A count, as the host's data provider gives it. One that no memory can hold counts as 0:
/// mostly it is a -1 that has lost its sign.
constexpr std::uint64_t cqDataCount(std::uint64_t count)
{
    constexpr std::uint64_t addressableBytes = std::uint64_t{1} << 47;
    return count < addressableBytes ? count : 0;
}
