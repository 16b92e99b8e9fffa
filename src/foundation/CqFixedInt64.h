#pragma once

#include <concepts>
#include <type_traits>

/// The type behind `std::int64_t` or `std::uint64_t` where that is not `long long`: the
/// compiler takes a reference to one for none to the other.
template<class T>
concept CqFixedInt64 = std::integral<T> && sizeof(T) == sizeof(long long)
    && !std::same_as<T, long long> && !std::same_as<T, unsigned long long>;

/// The same number as the `long long` with or without a sign.
template<CqFixedInt64 T>
constexpr auto cqToLongLong(T value)
{
    return static_cast<std::conditional_t<std::is_signed_v<T>, long long, unsigned long long>>(value);
}

/// Hands `value` to a reader that wants a `long long`.
template<CqFixedInt64 T, class Read>
bool cqReadAsLongLong(T& value, Read read)
{
    auto number = cqToLongLong(value);
    const bool isRead = read(number);
    value = static_cast<T>(number);
    return isRead;
}
