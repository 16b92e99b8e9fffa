#include "foundation/CqLiving.h"

#include <cstdint>
#include <limits>
#include <mutex>
#include <vector>

namespace
{

/// The living objects that have a handle. A handle is a slot's number and how
/// often the slot was used, so looking one up is one step.
class HandleTable
{
public:
    long long enter(CqLiving* object)
    {
        const std::lock_guard lock(m_mutex);
        if (m_free.empty()) {
            m_free.push_back(static_cast<std::uint32_t>(m_slots.size()));
            m_slots.push_back({});
        }
        const std::uint32_t index = m_free.back();
        m_free.pop_back();
        Slot& slot = m_slots[index];
        slot.object = object;
        ++slot.uses;
        return static_cast<long long>(slot.uses) << 32 | index;
    }

    CqLiving* find(long long handle)
    {
        const std::lock_guard lock(m_mutex);
        const Slot* slot = slotOf(handle);
        return slot ? slot->object : nullptr;
    }

    void remove(long long handle)
    {
        const std::lock_guard lock(m_mutex);
        Slot* slot = slotOf(handle);
        if (!slot)
            return;
        slot->object = nullptr;
        // A slot whose count is used up retires, or a handle would come again.
        if (slot->uses < std::numeric_limits<std::int32_t>::max())
            m_free.push_back(static_cast<std::uint32_t>(handle));
    }

private:
    struct Slot
    {
        CqLiving* object = nullptr;
        std::int32_t uses = 0;
    };

    Slot* slotOf(long long handle)
    {
        const auto index = static_cast<std::uint32_t>(handle);
        if (index >= m_slots.size())
            return nullptr;
        Slot& slot = m_slots[index];
        return slot.object && slot.uses == handle >> 32 ? &slot : nullptr;
    }

    std::mutex m_mutex;
    std::vector<Slot> m_slots;
    std::vector<std::uint32_t> m_free;
};

/// Never destroyed: globals that die while the library unloads still withdraw
/// their handles.
HandleTable& handleTable()
{
    static auto* const table = new HandleTable;
    return *table;
}

} // namespace

CqLiving::~CqLiving()
{
    if (m_objectHandle != 0)
        handleTable().remove(m_objectHandle);
}

long long CqLiving::obtainObjectHandle() const
{
    if (m_objectHandle == 0)
        m_objectHandle = handleTable().enter(const_cast<CqLiving*>(this));
    return m_objectHandle;
}

CqLiving* CqLiving::obtainLivingByHandle(long long handle)
{
    return handle > 0 ? handleTable().find(handle) : nullptr;
}

void CqLiving::withdrawObjectHandle()
{
    // An object without a handle gets one first: a withdrawn object must not
    // come back to life for whoever asks it next.
    handleTable().remove(obtainObjectHandle());
}
