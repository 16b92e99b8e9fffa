#pragma once

#include <exception>
#include <utility>

/// Does something when the scope ends, also when an exception of the host passes through it:
///
///     const CqFinally ended([&] { endJob(); });
///
/// That may call the host, too. When it throws again, it only gets its first exception.
template<class Action>
class CqFinally
{
public:
    explicit CqFinally(Action action) : m_action(std::move(action)) {}
    ~CqFinally() noexcept(false)
    {
        if (std::uncaught_exceptions() == m_exceptions) {
            m_action();
            return;
        }
        try {
            m_action();
        } catch (...) {
        }
    }
    CqFinally(const CqFinally&) = delete;
    CqFinally& operator=(const CqFinally&) = delete;

private:
    Action m_action;
    int m_exceptions = std::uncaught_exceptions();
};
