/*
 * Stands in for a host's data source in tests of charts with axes: a plain table holds everything,
 * and the provider answers a chart's queries by looking into it. Datum paths run from the value
 * through the category to the group's datum, and queries about categories use only the last index
 * of a path. The table is public, so a test can replace it, but a chart sees new data only when it
 * asks again. Lookups mostly go through at(), so lists that don't match in length throw instead of
 * reading beyond their end.
 */
#pragma once

#include "charts/axis/CqAxisChartDataProvider.h"

#include <set>
#include <string>
#include <vector>

/// The data of a chart with axes, as a table.
struct AxisTable
{
    // One series of the chart, with a type of its own, so that a table can mix types.
    struct Value
    {
        std::string label;
        CqAxisChartType type = CqAxisChartType::Bar;
        /// Of each category: one datum, or one for each of the category's groups.
        std::vector<std::vector<double>> data;
        std::vector<double> openings; ///< where steps begin; may be shorter
    };

    // Categories: their texts, or the numbers that they stand for. With a width they are ranges.

    CqChartDataType type = CqChartDataType::String;
    CqChartAggregateType aggregate = CqChartAggregateType::None;
    std::vector<std::string> categories;
    std::vector<double> numbers;
    // The same for all categories; the number of a category is where its range starts.
    double rangeWidth = 0.0;
    CqChartDataProviderDimensionSetting setting;

    std::vector<Value> values;

    std::vector<std::string> groups; ///< empty: nothing is split
    CqChartDataType groupType = CqChartDataType::String;
    // One list per category, as long as that category's data, since a datum finds its group by its
    // position.
    std::vector<std::vector<std::size_t>> groupsOfCategories; ///< indexes in `groups`

    // Missing data, by their paths. Those of categories have one index.

    std::set<CqIndexPath> nulls;
    // Holds paths of data only, such as {0, 2} for the third category of the first value.
    std::set<CqIndexPath> gaps; ///< filled by the host
};

/// Serves one table to all charts with axes. It takes paths of categories with and without the
/// dimension before the category.
class AxisTableProvider : public CqAxisChartDataProvider
{
public:
    explicit AxisTableProvider(AxisTable table = {}) : table(std::move(table)) {}

    AxisTable table;

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}

    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    CqChartDataProviderDimensionSetting obtainDimensionSetting(CqChartDataUser*, std::size_t) override
    {
        return table.setting;
    }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override
    {
        // A table may give texts, numbers or both, so the longer list decides.
        return std::max(table.categories.size(), table.numbers.size());
    }
    CqChartDataType obtainDimensionDataType(CqChartDataUser*, std::size_t) override { return table.type; }
    CqChartAggregateType obtainDimensionAggregateType(CqChartDataUser*, std::size_t) override
    {
        return table.aggregate;
    }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        // Without a text the number is written by std::to_string, with six decimals: 10 becomes
        // "10.000000".
        return path.back() < table.categories.size() ? table.categories[path.back()]
                                                     : std::to_string(table.numbers.at(path.back()));
    }
    std::vector<std::size_t> obtainDimensionDataAsIndexRange(CqChartDataUser*, double from,
                                                             double to) override;
    bool obtainDimensionDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        // The last index is the category whether or not the dimension comes before it: {2} and {0,
        // 2} both look for {2}.
        return table.nulls.contains({path.back()});
    }
    double obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path) override
    {
        return table.numbers.at(path.back());
    }
    double obtainDimensionDataAsRangeDifference(CqChartDataUser*, CqIndexPath) override
    {
        return table.rangeWidth;
    }
    /// Days from the start of 2021.
    std::string obtainDimensionDataAsDateTime(CqChartDataUser*, double number) override;

    std::size_t obtainValueCount(CqChartDataUser*) override { return table.values.size(); }
    std::string obtainValueLabel(CqChartDataUser*, std::size_t value) override
    {
        return table.values.at(value).label;
    }
    bool obtainValueDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        // The full path is compared here. It has at least two indexes, so it can't be mistaken for
        // the one-index path of a missing category.
        return table.nulls.contains(path);
    }
    bool obtainValueDataIsGenerated(CqChartDataUser*, CqIndexPath path) override
    {
        return table.gaps.contains(path);
    }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override;
    double obtainValueDataOpen(CqChartDataUser*, CqIndexPath path) override;

    CqAxisChartType obtainChartTypeForValue(CqChartDataUser*, std::size_t value) override
    {
        // An index past the last value gets the type of the first one, which requires a table with
        // at least one value.
        return value < table.values.size() ? table.values[value].type : table.values.front().type;
    }

    bool obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t) override
    {
        // Groups split all values of the table or none.
        return !table.groups.empty();
    }
    std::size_t obtainGroupCount(CqChartDataUser*) override { return table.groups.empty() ? 0 : 1; }
    CqChartDataType obtainGroupDataType(CqChartDataUser*, std::size_t) override { return table.groupType; }
    std::size_t obtainGroupDataCount(CqChartDataUser*, std::size_t category) override
    {
        return table.groupsOfCategories.at(category).size();
    }
    std::string obtainGroupData(CqChartDataUser*, CqIndexPath path, bool) override
    {
        // The path counts within the category, so it is first translated into an index of the
        // table's groups.
        return table.groups.at(uniqueGroup(path));
    }
    std::size_t obtainUniqueGroupDataCount(CqChartDataUser*) override { return table.groups.size(); }
    std::string obtainUniqueGroupData(CqChartDataUser*, std::size_t group, bool) override
    {
        return table.groups.at(group);
    }
    bool obtainUniqueGroupDataIsNull(CqChartDataUser*, std::size_t) override { return false; }
    bool obtainUniqueGroupDataIsEmpty(CqChartDataUser*, std::size_t group) override
    {
        // Empty means a group whose text is empty, which is not the same as a missing one.
        return table.groups.at(group).empty();
    }
    int obtainUniqueGroupDataIndex(CqChartDataUser*, CqIndexPath path) override
    {
        return static_cast<int>(uniqueGroup(path));
    }

    std::size_t obtainUniqueXValueCount(CqChartDataUser*) override { return table.numbers.size(); }
    double obtainUniqueXValueLabel(CqChartDataUser*, std::size_t index) override
    {
        return table.numbers.at(index);
    }

private:
    /// Of a datum {value, category, datum}.
    std::size_t uniqueGroup(const CqIndexPath& path) const
    {
        // With groupsOfCategories {{0, 1}, {2}} the path {0, 1, 0} leads to group 2: the first
        // datum of the second category. The value's index plays no part, so all values share the
        // groups of a category.
        return table.groupsOfCategories.at(path.at(1)).at(path.at(2));
    }
};
