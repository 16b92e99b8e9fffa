#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <unordered_set>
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
    std::size_t hash() const;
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
    void readChildren(const std::vector<CqTableChartData*>& children);

    std::unordered_map<std::size_t, std::size_t> m_childPositions; ///< by hash
    std::size_t m_childCount = 0;

    // Records mostly come in ascending order: then no set is needed.
    std::size_t m_recordCount = 0;
    bool m_isAscending = true;
    std::unordered_set<std::uint64_t> m_records;
};
