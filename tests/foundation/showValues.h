#pragma once

#include <sstream>
#include <string>

/// The numbers of a rectangle, point or size of any kind, to compare as text.
template<class Value>
std::string show(const Value& value)
{
    std::ostringstream text;
    const char* gap = "";
    if constexpr (requires { value.x; }) {
        text << value.x << ' ' << value.y;
        gap = " ";
    }
    if constexpr (requires { value.width; })
        text << gap << value.width << ' ' << value.height;
    return text.str();
}
