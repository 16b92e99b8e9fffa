#include "charts/table/CqTableNodeIndex.h"

#include "charts/table/CqTableChartData.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <utility>

namespace
{

std::uint32_t hashOf(const CqTableChartData& node)
{
    return CqTableChildKey{node.valueStr, node.isNull, node.isEmpty, node.isSubTotal}.hash();
}

} // namespace

bool CqTableChildKey::fits(const CqTableChartData& child) const
{
    return child.isSubTotal == isSubTotal && child.isNull == isNull && child.isEmpty == isEmpty
        && child.valueStr == text;
}

std::uint32_t CqTableChildKey::hash() const
{
    const std::size_t flags = isNull + 2 * isEmpty + 4 * isSubTotal;
    return static_cast<std::uint32_t>(std::hash<std::string>()(text) + flags * 0x9E3779B9);
}

std::size_t CqTableNodeIndex::findChild(const std::vector<CqTableChartData*>& children,
                                        const CqTableChildKey& key)
{
    const std::uint32_t hash = key.hash();
    if (m_childCount != children.size())
        readChildren(children);
    for (Slot* slot = &firstSlot(hash); slot->position != Slot::free;) {
        if (slot->hash != hash) {
            slot = &nextSlot(*slot);
        } else if (key.fits(*children[slot->position])) {
            return slot->position;
        } else if (hashOf(*children[slot->position]) == hash) {
            slot = &nextSlot(*slot); // two keys with one hash
        } else {
            readChildren(children); // the host has sorted them
            slot = &firstSlot(hash);
        }
    }
    return npos;
}

void CqTableNodeIndex::childAdded(const std::vector<CqTableChartData*>& children, std::size_t position)
{
    if (m_slots.empty() || m_childCount + 1 != children.size())
        return; // read anew at the next search
    ++m_childCount;
    for (std::size_t i = position + 1; i < children.size(); ++i) {
        const std::uint64_t hash = hashOf(*children[i]);
        Slot* slot = &firstSlot(hash);
        while (slot->position != Slot::free && (slot->hash != hash || slot->position != i - 1))
            slot = &nextSlot(*slot);
        if (slot->position != Slot::free)
            slot->position = static_cast<std::uint32_t>(i);
    }
    insert({hashOf(*children[position]), static_cast<std::uint32_t>(position)});
}

void CqTableNodeIndex::insert(Slot entry)
{
    if (m_childCount * 2 > m_slots.size()) {
        const std::vector<Slot> slots = std::exchange(m_slots, std::vector<Slot>(m_slots.size() * 2));
        for (const Slot& slot : slots)
            if (slot.position != Slot::free)
                insert(slot);
    }
    Slot* slot = &firstSlot(entry.hash);
    while (slot->position != Slot::free)
        slot = &nextSlot(*slot);
    *slot = entry;
}

void CqTableNodeIndex::readChildren(const std::vector<CqTableChartData*>& children)
{
    m_childCount = children.size();
    m_slots.assign(std::bit_ceil(std::max<std::size_t>(m_childCount * 2, 1)), {});
    for (std::size_t i = 0; i < children.size(); ++i)
        insert({hashOf(*children[i]), static_cast<std::uint32_t>(i)});
}

bool CqTableNodeIndex::containsRecord(const std::vector<std::uint64_t>& records, std::uint64_t record)
{
    if (m_recordCount != records.size()) {
        m_records.clear();
        m_isAscending = std::ranges::is_sorted(records);
        m_recordCount = records.size();
    }
    if (m_isAscending) {
        if (records.empty() || record > records.back())
            return false;
        if (std::ranges::binary_search(records, record))
            return true;
        m_isAscending = false;
    }
    if (m_records.empty())
        m_records.insert(records.begin(), records.end());
    return m_records.contains(record);
}

void CqTableNodeIndex::recordAdded(const std::vector<std::uint64_t>& records)
{
    ++m_recordCount;
    if (!m_isAscending)
        m_records.insert(records.back());
}
