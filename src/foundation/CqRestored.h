/*
 * Exchanges a variable's value on construction and moves the former one back on destruction, even
 * when an exception leaves the scope; the variable must outlive the guard.
 */
#pragma once

#include <utility>

/// Gives a variable another value until the scope ends.
template<class T>
class CqRestored
{
public:
    template<class Value>
    CqRestored(T& variable, Value&& value)
        : m_variable(variable), m_former(std::exchange(variable, std::forward<Value>(value)))
    {
    }
    ~CqRestored() { m_variable = std::move(m_former); }
    CqRestored(const CqRestored&) = delete;
    CqRestored& operator=(const CqRestored&) = delete;

private:
    T& m_variable;
    T m_former;
};
template<class T, class Value>
CqRestored(T&, Value&&) -> CqRestored<T>;
