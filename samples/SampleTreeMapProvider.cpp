/*
 * Translates between two ways of counting: a tree map's path counts only the members that occur
 * below its parent, while the base class counts the entries of a whole column. `membersBelow`
 * lists the entries that occur, `entriesOf` walks a path down through these lists, and `pathTo`
 * turns entries back into positions. The data methods convert their path first and then ask the
 * base for texts, numbers or totals. Groups and details share one list of dimensions, groups
 * first.
 */
#include "SampleTreeMapProvider.h"

#include "chart/CqChartDataPath.h"

#include <algorithm>

namespace
{

std::vector<SalesColumn> joined(std::vector<SalesColumn> columns, const std::vector<SalesColumn>& others)
{
    columns.insert(columns.end(), others.begin(), others.end());
    return columns;
}

} // namespace

// `m_groupColumns` marks where the groups end in the joined dimensions and the details begin.
SampleTreeMapProvider::SampleTreeMapProvider(const std::vector<SalesColumn>& groups,
                                             const std::vector<SalesColumn>& details, SalesMeasure value,
                                             std::size_t recordCount)
    : SampleProvider(joined(groups, details), {value}, recordCount), m_groupColumns(groups.size())
{
}

// Paths.

CqIndexPath SampleTreeMapProvider::membersBelow(const CqIndexPath& entries) const
{
    // The position in this list is the tree map's index, the value is the entry. If only entries 1
    // and 3 occur below, the list is {1, 3}, and index 1 means entry 3.
    CqIndexPath members;
    CqIndexPath path = entries;
    path.push_back(0);
    for (; path.back() < entryCount(entries.size()); ++path.back())
        if (group(path))
            members.push_back(path.back());
    return members;
}

CqIndexPath SampleTreeMapProvider::entriesOf(const CqIndexPath& path) const
{
    CqIndexPath entries;
    for (const auto index : path) {
        const CqIndexPath members = membersBelow(entries);
        // An index past the members ends the walk, so the result can be shorter than the path.
        if (index >= members.size())
            break;
        entries.push_back(members[index]);
    }
    return entries;
}

// The number of entries picks the column, the last entry picks the value in it. An empty path
// gives a default value.
SalesValue SampleTreeMapProvider::member(const CqIndexPath& path) const
{
    const CqIndexPath entries = entriesOf(path);
    return entries.empty() ? SalesValue{} : entry(entries.size() - 1, entries.back());
}

SampleProvider::Element SampleTreeMapProvider::elementAt(const CqChartDataPath& path) const
{
    CqChartDataPath entries;
    entries.m_indexPath = entriesOf(path.m_indexPath);
    return SampleProvider::elementAt(entries);
}

std::unique_ptr<CqChartDataPath> SampleTreeMapProvider::pathTo(const Element& element) const
{
    std::unique_ptr<CqChartDataPath> path = SampleProvider::pathTo(element);
    if (!path)
        return nullptr;
    CqIndexPath entries;
    for (auto& index : path->m_indexPath) {
        const CqIndexPath members = membersBelow(entries);
        // Kept before `index` is overwritten: the next level is looked up by entries, not by
        // positions.
        entries.push_back(index);
        const auto found = std::ranges::find(members, index);
        if (found == members.end())
            return nullptr;
        index = found - members.begin();
    }
    return path;
}

// Groups.

std::size_t SampleTreeMapProvider::obtainDimensionCount(CqChartDataUser*)
{
    return m_groupColumns;
}

std::uint64_t SampleTreeMapProvider::obtainDimensionDataCount(CqChartDataUser*, CqIndexPath path)
{
    return membersBelow(entriesOf(path)).size();
}

std::string SampleTreeMapProvider::obtainDimensionData(CqChartDataUser*, CqIndexPath path)
{
    return member(path).text;
}

double SampleTreeMapProvider::obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path)
{
    return member(path).number;
}

// Details.

std::uint64_t SampleTreeMapProvider::obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath path)
{
    return membersBelow(entriesOf(path)).size();
}

std::string SampleTreeMapProvider::obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path)
{
    return member(path).text;
}

double SampleTreeMapProvider::obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath path)
{
    return member(path).number;
}

CqChartDataType SampleTreeMapProvider::obtainDimensionDetailDataType(CqChartDataUser* user, CqIndexPath level)
{
    // With two group columns, detail level 0 is dimension 2. `at` throws when the level is empty.
    return obtainDimensionDataType(user, m_groupColumns + level.at(0));
}

CqChartAggregateType SampleTreeMapProvider::obtainDimensionDetailAggregateType(CqChartDataUser* user,
                                                                               CqIndexPath level)
{
    return obtainDimensionAggregateType(user, m_groupColumns + level.at(0));
}

// Values.

double SampleTreeMapProvider::obtainValueData(CqChartDataUser*, CqIndexPath path)
{
    // 0 is the single value that the constructor hands to the base.
    return total(0, entriesOf(path));
}
