#include "charts/table/CqTableNodeIndex.h"

#include "charts/table/CqTableChartData.h"

#include <algorithm>
#include <functional>

namespace
{

std::size_t hashOf(const CqTableChartData& node)
{
    return CqTableChildKey{node.valueStr, node.isNull, node.isEmpty, node.isSubTotal}.hash();
}

} // namespace

bool CqTableChildKey::fits(const CqTableChartData& child) const
{
    return child.isSubTotal == isSubTotal && child.isNull == isNull && child.isEmpty == isEmpty
        && child.valueStr == text;
}

std::size_t CqTableChildKey::hash() const
{
    const std::size_t flags = isNull + 2 * isEmpty + 4 * isSubTotal;
    return std::hash<std::string>()(text) ^ (flags * 0x9E3779B97F4A7C15ULL);
}

std::size_t CqTableNodeIndex::findChild(const std::vector<CqTableChartData*>& children,
                                        const CqTableChildKey& key)
{
    for (bool isFresh = false;; isFresh = true) {
        if (isFresh || m_childCount != children.size())
            readChildren(children);
        const auto found = m_childPositions.find(key.hash());
        if (found == m_childPositions.end())
            return npos;
        if (found->second < children.size() && key.fits(*children[found->second]))
            return found->second;
        if (isFresh) // two keys with one hash
            break;
    }
    const auto found = std::ranges::find_if(children, [&](const auto* child) { return key.fits(*child); });
    return found == children.end() ? npos : static_cast<std::size_t>(found - children.begin());
}

void CqTableNodeIndex::childAdded(const std::vector<CqTableChartData*>& children, std::size_t position)
{
    if (m_childCount + 1 != children.size())
        return; // read anew at the next search
    ++m_childCount;
    m_childPositions.emplace(hashOf(*children[position]), position);
    for (std::size_t i = position + 1; i < children.size(); ++i) {
        const auto moved = m_childPositions.find(hashOf(*children[i]));
        if (moved != m_childPositions.end() && moved->second == i - 1)
            moved->second = i;
    }
}

void CqTableNodeIndex::readChildren(const std::vector<CqTableChartData*>& children)
{
    m_childPositions.clear();
    for (std::size_t i = 0; i < children.size(); ++i)
        m_childPositions.emplace(hashOf(*children[i]), i);
    m_childCount = children.size();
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
