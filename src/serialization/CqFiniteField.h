#pragma once

#include <cmath>

/// The setter of a row in `CqFields` for a number that has a place on a scale: a text's
/// infinity and not-a-number change nothing.
///
///     {"m_value", &CqVerticalBar::m_value, cqSetFinite(&CqVerticalBar::m_value)},
template<class T>
auto cqSetFinite(double T::*member)
{
    return [member](T& object, double value) {
        if (std::isfinite(value))
            object.*member = value;
    };
}
