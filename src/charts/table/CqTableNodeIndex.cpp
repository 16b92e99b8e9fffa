/*
 * Finds a child by its key and a record by its number without walking the whole list. Children
 * stand in a hash table with linear probing, whose slots hold a hash and a position in the
 * caller's vector. Renamed children queue up in `m_renames` and are moved to their new slots at
 * the next search. Records are searched in the list itself while it ascends, and in a set after
 * that. Both parts compare a stored count with the list they are given and start anew when it
 * differs.
 */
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

// The flags give each combination its own number, such as 5 for a null subtotal, so equal texts of
// different kinds rarely share a hash. Collisions are harmless, as `fits` compares everything.
std::uint32_t CqTableChildKey::hash() const
{
    const std::size_t flags = isNull + 2 * isEmpty + 4 * isSubTotal;
    return static_cast<std::uint32_t>(std::hash<std::string>()(text) + flags * 0x9E3779B9);
}

// Has to run before the text changes, because the stored hash must be the one under which the
// index knows the child.
void CqTableRenames::add(const CqTableChartData& child)
{
    if (m_list.empty() || m_list.back().child != &child) // an index knows only the first text
        m_list.push_back({&child, hashOf(child)});
}

std::size_t CqTableNodeIndex::findChild(const std::vector<CqTableChartData*>& children,
                                        const CqTableChildKey& key)
{
    const std::uint32_t hash = key.hash();
    if (m_childCount != children.size())
        readChildren(children);
    followRenames(children);
    std::size_t found = npos;
    for (Slot* slot = &firstSlot(hash); slot->position != Slot::free; slot = &nextSlot(*slot)) {
        if (slot->hash != hash)
            continue;
        const CqTableChartData& child = *children[slot->position];
        if (key.fits(child)) {
            // Equal children may stand in any order among the slots, so the search goes on and
            // keeps the lowest position.
            found = std::min<std::size_t>(found, slot->position);
        } else if (hashOf(child) != hash) {
            readChildren(children); // the host has sorted them
            // Recurs once at most: after reading anew, every slot has the hash of its child.
            return findChild(children, key);
        }
    }
    return found;
}

void CqTableNodeIndex::followRenames(const std::vector<CqTableChartData*>& children)
{
    for (const auto& [child, hash] : m_renames->takeList()) {
        Slot* slot = &firstSlot(hash);
        while (slot->position != Slot::free && (slot->hash != hash || children[slot->position] != child))
            slot = &nextSlot(*slot);
        if (slot->position == Slot::free)
            return readChildren(children); // it stands elsewhere now
        // Saved first, as `remove` may move another entry into this slot.
        const std::uint32_t position = slot->position;
        remove(*slot);
        insert({hashOf(*children[position]), position});
    }
}

// The child must already be in `children`. Those behind it have moved by one, so their slots are
// found under the old position: after an insertion at 1, the slot that said 1 now says 2.
void CqTableNodeIndex::childAdded(const std::vector<CqTableChartData*>& children, std::size_t position)
{
    if (m_slots.empty() || m_childCount + 1 != children.size()) {
        m_childCount = npos; // read anew at the next search
        return;
    }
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
    children[position]->m_renames = m_renames;
}

// Keeps the table at most half full, so that each search meets a free slot. `m_childCount` must
// already include the new child: a fifth one in 8 slots gives 10 > 8, and the table grows to 16.
// The nested calls find enough room and don't grow it again.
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

/// Those behind it move up: a search ends at the first free slot.
void CqTableNodeIndex::remove(const Slot& entry)
{
    const std::size_t mask = m_slots.size() - 1;
    std::size_t gap = static_cast<std::size_t>(&entry - m_slots.data());
    for (std::size_t i = (gap + 1) & mask; m_slots[i].position != Slot::free; i = (i + 1) & mask) {
        const std::size_t first = m_slots[i].hash & mask;
        // Distances wrap around the end of the table. With 8 slots and the gap at 3, an entry at 4
        // whose first slot is 4 stays, while one at 5 whose first slot is 3 moves into the gap,
        // which is then at 5.
        if (((i - first) & mask) < ((i - gap) & mask))
            continue; // it would stand before its first slot
        m_slots[gap] = m_slots[i];
        gap = i;
    }
    m_slots[gap] = {};
}

void CqTableNodeIndex::readChildren(const std::vector<CqTableChartData*>& children)
{
    m_childCount = children.size();
    // A power of two, as the mask needs, and at least one slot, so that a search among no children
    // ends too.
    m_slots.assign(std::bit_ceil(std::max<std::size_t>(m_childCount * 2, 1)), {});
    for (std::size_t i = 0; i < children.size(); ++i) {
        insert({hashOf(*children[i]), static_cast<std::uint32_t>(i)});
        children[i]->m_renames = m_renames;
    }
    // The texts just read include these renames, whose old hashes are no longer in the table.
    m_renames->takeList();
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
        // The missing record may be appended next, and being below the last it would break the
        // order. With 2, 5 and 9, asking for 7 ends the binary searches, while 12 was answered
        // above and would keep the list ascending.
        m_isAscending = false;
    }
    if (m_records.empty())
        m_records.insert(records.begin(), records.end());
    return m_records.contains(record);
}

// Call it after appending, as it takes the last record. It doesn't check the order, but relies on
// `containsRecord` having been asked for that record before.
void CqTableNodeIndex::recordAdded(const std::vector<std::uint64_t>& records)
{
    ++m_recordCount;
    if (!m_isAscending)
        m_records.insert(records.back());
}
