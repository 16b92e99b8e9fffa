#pragma once

#include "SampleProvider.h"

#include "charts/axis/CqAxisChartDataProvider.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

/// What a chart with axes shows, as a table.
struct SampleAxisTable
{
    struct Value
    {
        std::string label;
        CqAxisChartType type = CqAxisChartType::Bar;
        /// Of each category: one datum, or one for each of the category's groups.
        std::vector<std::vector<double>> data;
        std::vector<std::vector<double>> openings; ///< where steps of a waterfall begin, like `data`
        std::vector<double> subtotals = {};        ///< of a waterfall with groups, each category's
        std::vector<std::vector<double>> raw = {}; ///< what changes were made of, like `data`
    };
    /// A bubble of a scatter chart. An empty text is a missing value.
    struct Record
    {
        std::string x;
        std::string y;
        std::string size;
        std::size_t group = 0;
        std::size_t subGroup = 0;
        std::size_t category = 0; ///< counts instead of the number `x` where the type is no number
    };

    // Categories: their texts, and the numbers that they stand for. With a width, they are
    // ranges that begin there.

    CqChartDataType type = CqChartDataType::String;
    CqChartAggregateType aggregate = CqChartAggregateType::None;
    std::vector<std::string> categories;
    std::vector<double> numbers;
    double rangeWidth = 0.0;
    CqChartDataProviderDimensionSetting setting;

    std::vector<Value> values;
    CqChartValueOperation operation = CqChartValueOperation::Value;

    std::vector<std::string> groups; ///< without any, nothing is split
    CqChartDataType groupType = CqChartDataType::String;
    std::vector<std::vector<std::size_t>> groupsOfCategories; ///< indices of `groups`

    // Scatter charts. Values that have no label don't exist.

    std::vector<Record> records;
    std::string xLabel;
    std::string sizeLabel;
    std::vector<std::string> subGroups;
    std::string subGroupLabel;

    // Missing data by their paths. That of a category has one index.

    std::set<CqIndexPath> nulls;
    std::set<CqIndexPath> gaps; ///< filled by the host

    /// Makes the data the steps of a waterfall, which begin where the one before ends. With
    /// `ChangeFromPrevious`, a step is how a datum differs from that of the category before. All
    /// groups get their place in every category.
    void makeSteps(CqChartValueOperation steps = CqChartValueOperation::Value);
};

/// A bubble for each product in each country, or for each order, by cost, sales and target. The
/// regions are its groups.
SampleAxisTable bubblesOfProducts();
SampleAxisTable bubblesOfOrders(std::size_t count);

/// Serves all charts with axes, from the sample records or from a table made by hand. Change
/// `m_table` at any time, then let the charts prepare and reload their data.
///
/// Paths of categories may be {category} or {0, category}.
class SampleAxisProvider : public CqAxisChartDataProvider, public SampleProvider
{
public:
    /// With `groups`, each category's data are split by a second column.
    explicit SampleAxisProvider(SalesColumn categories = SalesColumn::Region,
                                const std::vector<SalesMeasure>& values = {SalesMeasure::Sales},
                                std::optional<SalesColumn> groups = {}, std::size_t recordCount = 1000);
    explicit SampleAxisProvider(SampleAxisTable table);

    SampleAxisTable m_table;

    /// The category by its text: charts with axes name elements by that.
    Element elementAt(const CqChartDataPath& path) const override;
    std::unique_ptr<CqChartDataPath> pathTo(const Element& element) const override;
    std::string describe(const CqChartDataPath* path) const override;

    std::size_t obtainDimensionCount(CqChartDataUser* user) override;
    CqChartDataProviderDimensionSetting obtainDimensionSetting(CqChartDataUser* user,
                                                               std::size_t dimension) override;
    std::size_t obtainDimensionDataCount(CqChartDataUser* user, std::size_t dimension) override;
    CqChartDataType obtainDimensionDataType(CqChartDataUser* user, std::size_t dimension) override;
    CqChartAggregateType obtainDimensionAggregateType(CqChartDataUser* user, std::size_t dimension) override;
    std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path) override;
    std::vector<std::size_t> obtainDimensionDataAsIndexRange(CqChartDataUser* user, double from,
                                                             double to) override;
    bool obtainDimensionDataIsNull(CqChartDataUser* user, CqIndexPath path) override;
    double obtainDimensionDataAsNumber(CqChartDataUser* user, CqIndexPath path) override;
    double obtainDimensionDataAsRangeDifference(CqChartDataUser* user, CqIndexPath path) override;

    CqAxisChartType obtainChartTypeForValue(CqChartDataUser* user, std::size_t value) override;
    std::size_t obtainValueCount(CqChartDataUser* user) override;
    std::string obtainValueLabel(CqChartDataUser* user, std::size_t value) override;
    bool obtainValueDataIsNull(CqChartDataUser* user, CqIndexPath path) override;
    bool obtainValueDataIsGenerated(CqChartDataUser* user, CqIndexPath path) override;
    double obtainValueData(CqChartDataUser* user, CqIndexPath path) override;
    double obtainValueDataOpen(CqChartDataUser* user, CqIndexPath path) override;
    double obtainRawValueData(CqChartDataUser* user, CqIndexPath path, bool ofPrevious) override;
    bool obtainRawValueDataIsNull(CqChartDataUser* user, CqIndexPath path, bool ofPrevious) override;
    CqChartValueOperation obtainValueOperation(CqChartDataUser* user) override;

    bool obtainIsGroupAppliedForValue(CqChartDataUser* user, std::size_t value) override;
    std::size_t obtainGroupCount(CqChartDataUser* user) override;
    std::string obtainGroupLabel(CqChartDataUser* user, std::size_t group) override;
    CqChartDataType obtainGroupDataType(CqChartDataUser* user, std::size_t group) override;
    std::size_t obtainGroupDataCount(CqChartDataUser* user, std::size_t category) override;
    std::string obtainGroupData(CqChartDataUser* user, CqIndexPath path, bool isFormatted) override;
    std::size_t obtainUniqueGroupDataCount(CqChartDataUser* user) override;
    std::string obtainUniqueGroupData(CqChartDataUser* user, std::size_t group, bool isFormatted) override;
    bool obtainUniqueGroupDataIsNull(CqChartDataUser* user, std::size_t group) override;
    bool obtainUniqueGroupDataIsEmpty(CqChartDataUser* user, std::size_t group) override;
    int obtainUniqueGroupDataIndex(CqChartDataUser* user, CqIndexPath path) override;

    std::size_t obtainSubGroupCount(CqChartDataUser* user) override;
    std::size_t obtainSubGroupDataCount(CqChartDataUser* user, std::size_t index) override;
    std::string obtainSubGroupLabel(CqChartDataUser* user, std::size_t index) override;
    std::string obtainSubGroupData(CqChartDataUser* user, CqIndexPath path, bool isFormatted) override;

    std::size_t obtainXValueCount(CqChartDataUser* user) override;
    std::string obtainXValueLabel(CqChartDataUser* user, std::size_t index) override;
    std::size_t obtainZValueCount(CqChartDataUser* user) override;
    std::string obtainZValueLabel(CqChartDataUser* user, std::size_t index) override;
    std::size_t obtainAttributeCount(CqChartDataUser* user) override;
    bool obtainAttributeIsValid(CqChartDataUser* user, std::size_t record) override;
    std::string obtainAttributeX(CqChartDataUser* user, std::size_t record, bool isFormatted) override;
    bool obtainAttributeXIsNull(CqChartDataUser* user, std::size_t record) override;
    std::string obtainAttributeY(CqChartDataUser* user, std::size_t record, bool isFormatted) override;
    bool obtainAttributeYIsNull(CqChartDataUser* user, std::size_t record) override;
    std::string obtainAttributeZ(CqChartDataUser* user, std::size_t record, bool isFormatted) override;
    bool obtainAttributeZIsNull(CqChartDataUser* user, std::size_t record) override;
    CqIndexPath obtainAttributeGroupIndex(CqChartDataUser* user, std::size_t record) override;
    CqIndexPath obtainAttributeSubGroupIndex(CqChartDataUser* user, std::size_t record) override;
    CqIndexPath obtainAttributeXValueIndexIfString(CqChartDataUser* user, std::size_t record) override;

    std::size_t obtainUniqueXValueCount(CqChartDataUser* user) override;
    double obtainUniqueXValueLabel(CqChartDataUser* user, std::size_t index) override;

private:
    void takeRecords();
    /// Charts of lines have one for each group, and name its data {group, category}.
    bool areGroupsLines() const;
    const double* findDatum(const CqIndexPath& path) const;
    const double* findRawValue(CqIndexPath path, bool ofPrevious) const;
    /// Of a datum {value, category, datum}; -1 for none.
    int uniqueGroup(const CqIndexPath& path) const;
};
