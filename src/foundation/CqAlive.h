#pragma once

#include "foundation/CqLiving.h"

#include <type_traits>

/// A pointer that knows whether its object still lives. Keep one instead of a
/// bare pointer wherever the pointer outlives the call.
///
/// T may also be an interface that such an object mixes in. A host's own object
/// without a handle counts as alive for ever: its owner is asked to outlive us.
template<class T>
class CqAlive
{
public:
    CqAlive() = default;
    CqAlive(T* object) : m_object(object), m_handle(handleOf(object)) {}

    /// The object, or null when it has died (or there never was one).
    T* get() const { return isAlive() ? m_object : nullptr; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return isAlive(); }

    /// Same object, dead or alive.
    friend bool operator==(const CqAlive& a, const CqAlive& b)
    {
        return a.m_object == b.m_object && a.m_handle == b.m_handle;
    }

private:
    static constexpr long long noHandle = 0;

    static long long handleOf(T* object)
    {
        if (!object)
            return noHandle;
        if constexpr (std::is_base_of_v<CqLiving, T>) {
            return object->obtainObjectHandle();
        } else {
            const auto* living = dynamic_cast<const CqLiving*>(object);
            return living ? living->obtainObjectHandle() : noHandle;
        }
    }

    bool isAlive() const
    {
        return m_object && (m_handle == noHandle || CqLiving::obtainLivingByHandle(m_handle));
    }

    T* m_object = nullptr;
    long long m_handle = noHandle;
};
