#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

struct CqTableChartData;

/// What the search for a header's value compares. Subtotals stand apart.
struct CqTableChildKey
{
    const std::string& text;
    bool isNull;
    bool isEmpty;
    bool isSubTotal;

    bool fits(const CqTableChartData& child) const;
    std::uint32_t hash() const;
};

/// The children that got another text since the last search.
class CqTableRenames
{
public:
    /// Before it happens.
    void add(const CqTableChartData& child);

    struct Rename
    {
        const CqTableChartData* child; ///< may have gone since
        std::uint32_t hash;            ///< with the text it had
    };
    std::vector<Rename> takeList() { return std::exchange(m_list, {}); }

private:
    std::vector<Rename> m_list;
};

/// Finds children and records of a `CqTableChartData` without a walk through its lists.
///
/// The host may change those lists behind its back. So what it finds is checked, and a
/// list of another length than expected is read anew.
class CqTableNodeIndex
{
public:
    static constexpr std::size_t npos = static_cast<std::size_t>(-1);

    /// The position of the first such child.
    std::size_t findChild(const std::vector<CqTableChartData*>& children, const CqTableChildKey& key);
    /// Tells of a child that now stands at `position`.
    void childAdded(const std::vector<CqTableChartData*>& children, std::size_t position);

    bool containsRecord(const std::vector<std::uint64_t>& records, std::uint64_t record);
    /// Tells of a record that has just been appended.
    void recordAdded(const std::vector<std::uint64_t>& records);

private:
    /// Small, and in one piece: there may be a million children, and each step to another
    /// place in memory counts.
    struct Slot
    {
        static constexpr std::uint32_t free = static_cast<std::uint32_t>(-1);

        std::uint32_t hash = 0;
        std::uint32_t position = free;
    };

    void readChildren(const std::vector<CqTableChartData*>& children);
    void followRenames(const std::vector<CqTableChartData*>& children);
    Slot& firstSlot(std::uint32_t hash) { return m_slots[hash & (m_slots.size() - 1)]; }
    Slot& nextSlot(Slot& slot) { return &slot == &m_slots.back() ? m_slots.front() : *(&slot + 1); }
    void insert(Slot entry);
    void remove(const Slot& entry);

    std::vector<Slot> m_slots; ///< a power of two, at most half of them in use
    std::shared_ptr<CqTableRenames> m_renames = std::make_shared<CqTableRenames>();
    std::size_t m_childCount = 0;

    // Records mostly come in ascending order: then no set is needed.
    std::size_t m_recordCount = 0;
    bool m_isAscending = true;
    std::unordered_set<std::uint64_t> m_records;
};
