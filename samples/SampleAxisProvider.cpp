/*
 * Answers a chart's questions about its data from one table, m_table, which is either filled from
 * grouped sales records or handed over ready. Values are found by paths of value, category and
 * place within the category; groupsOfCategories tells which group stands at that place.
 * makeSteps() can turn a filled table into the steps of a waterfall, and the methods for openings,
 * raw values and subtotals live on what it leaves behind. Tables with records describe bubbles
 * instead and use the attribute methods. elementAt() and pathTo() translate between a chart's
 * paths and the categories that linked charts share.
 */
#include "SampleAxisProvider.h"

#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/scatter/CqScatterChartDataPath.h"
#include "foundation/CqText.h"

#include <algorithm>
#include <numeric>

namespace
{

std::vector<SalesColumn> columns(SalesColumn categories, std::optional<SalesColumn> groups)
{
    return groups ? std::vector{categories, *groups} : std::vector{categories};
}

/// The element, or what a new one is. No copy: a value holds all of its data.
template<class T>
const T& at(const std::vector<T>& elements, std::size_t index)
{
    // Static, so that the reference stays valid after the return. Any index past the end leads
    // here, also the largest one that last() gives for an empty path.
    static const T none{};
    return index < elements.size() ? elements[index] : none;
}

/// Where the name stands in the list; a new one is added.
std::size_t indexOf(std::vector<std::string>& names, const std::string& name)
{
    const auto found = std::ranges::find(names, name);
    // Taken before the name is added: for a new name it is the old size, which is just where
    // push_back puts it.
    const std::size_t index = found - names.begin();
    if (found == names.end())
        names.push_back(name);
    return index;
}

/// The first column gives the groups, the second one the sub groups.
SampleAxisTable bubblesOf(const std::vector<SalesColumn>& columns, std::size_t recordCount)
{
    SampleAxisTable table;
    table.type = CqChartDataType::Number;
    table.values = {{"Sales", CqAxisChartType::Scatter, {}, {}}};
    table.xLabel = "Cost";
    table.sizeLabel = "Target";
    table.subGroupLabel = columns[1] == SalesColumn::Country ? "Country" : "Product";
    for (const SalesGroup& sales : groupSales(salesRecords(recordCount), columns)) {
        // Amounts are kept as texts with two decimals. Groups and sub groups are stored as
        // indices, and their names join the lists as they first occur.
        table.records.push_back({cqDoubleToString(sales.cost, 2), cqDoubleToString(sales.sales, 2),
                                 cqDoubleToString(sales.target, 2),
                                 indexOf(table.groups, sales.values[0].text),
                                 indexOf(table.subGroups, sales.values[1].text)});
        // One number and one category for each record, so the same index fits all three lists.
        table.numbers.push_back(sales.cost);
        table.categories.push_back(table.records.back().x);
    }
    return table;
}

/// A chart's path holds those of its items.
const CqChartDataPath& itemOf(const CqChartDataPath& path)
{
    // Goes by the first item; a path without items stands for itself.
    const auto* const axisPath = dynamic_cast<const CqAxisChartDataPath*>(&path);
    return axisPath && !axisPath->m_subPaths.empty() ? *axisPath->m_subPaths.front() : path;
}

/// Of the last index, or none.
std::size_t last(const CqIndexPath& path)
{
    return path.empty() ? ~std::size_t() : path.back();
}

/// The datum of a category, or the only one.
const double* find(const std::vector<std::vector<double>>& data, const CqIndexPath& path)
{
    // Two indices mean the first datum of the category. {0, 2, 1} leads to data[2][1] and {0, 2}
    // to data[2][0]; the value's index is not looked at here. The pointer leads into the table and
    // holds until that changes.
    const std::size_t datum = path.size() > 2 ? path[2] : 0;
    return path.size() > 1 && path[1] < data.size() && datum < data[path[1]].size() ? &data[path[1]][datum]
                                                                                    : nullptr;
}

} // namespace

SampleAxisTable bubblesOfProducts()
{
    // At most 12 countries with 8 products each, so up to 96 bubbles.
    return bubblesOf({SalesColumn::Region, SalesColumn::Country, SalesColumn::Product}, 1000);
}

SampleAxisTable bubblesOfOrders(std::size_t count)
{
    // An order is a group of its own, which gives as many bubbles as there are orders.
    return bubblesOf({SalesColumn::Region, SalesColumn::Product, SalesColumn::Order}, count);
}

// Turns sizes into steps that each start where the one before ended. It runs once on a filled
// table: a second call would take the steps for sizes. With groups, groupsOfCategories needs an
// entry for each category; without them, a category has at most one datum, as there is one opening
// for it.
void SampleAxisTable::makeSteps(CqChartValueOperation steps)
{
    operation = steps;
    const std::vector<std::vector<std::size_t>> known = groupsOfCategories;
    // One place for each group, or a single one without groups, so the loops below serve both
    // cases.
    std::vector<std::size_t> all(std::max<std::size_t>(groups.size(), 1));
    std::iota(all.begin(), all.end(), 0);
    for (std::size_t value = 0; value < values.size(); ++value) {
        Value& shown = values[value];
        shown.raw.assign(shown.data.size(), std::vector<double>(all.size()));
        shown.openings = shown.raw;
        shown.subtotals.assign(shown.data.size(), 0.0);
        for (std::size_t category = 0; category < shown.data.size(); ++category) {
            if (groups.empty())
                shown.raw[category] = shown.data[category];
            else
                for (std::size_t i = 0; i < known[category].size(); ++i)
                    shown.raw[category][known[category][i]] = shown.data[category][i];
        }
        // From here on data turns into steps, while raw keeps the sizes for the changes and for
        // findRawValue().
        shown.data = shown.raw;
        // Starts anew for each value but runs on through all of its categories.
        double total = 0.0;
        for (std::size_t order = 0; order < shown.data.size(); ++order) {
            const bool isReversed = setting.m_settingFlag3;
            const std::size_t category = isReversed ? shown.data.size() - 1 - order : order;
            for (std::size_t group = 0; group < shown.data[category].size(); ++group) {
                double& step = shown.data[category][group];
                // Compares with raw, because the neighbour's data has already become a step. The
                // category that comes first has no neighbour and keeps its full size.
                if (operation == CqChartValueOperation::ChangeFromPrevious && order > 0)
                    step -= shown.raw[isReversed ? category + 1 : category - 1][group];
                // A group without a step here, be it absent or unchanged, is remembered for
                // obtainValueDataIsGenerated().
                if (!groups.empty() && step == 0.0)
                    gaps.insert({value, category, group});
                // Taken before the step is added. As changes, {5, 0, 7} and then {6, 2, 7} give
                // the steps {5, 0, 7} and {1, 2, 0}, the openings {0, 5, 5} and {12, 13, 15}, and
                // the subtotals 12 and 15.
                shown.openings[category][group] = total;
                total += step;
            }
            shown.subtotals[category] = total;
        }
    }
    // The data now has a place for each group in each category, and the lists of groups must say
    // the same, or uniqueGroup() would name the wrong ones.
    if (!groups.empty())
        groupsOfCategories.assign(categories.size(), all);
}

// The base class groups the records first; the table can only be filled from it after that.
SampleAxisProvider::SampleAxisProvider(SalesColumn categories, const std::vector<SalesMeasure>& values,
                                       std::optional<SalesColumn> groups, std::size_t recordCount)
    : SampleProvider(columns(categories, groups), values, recordCount)
{
    takeRecords();
}

// Asks the base class for 0 records, as the data comes from the table alone.
SampleAxisProvider::SampleAxisProvider(SampleAxisTable table)
    : SampleProvider({SalesColumn::Region}, {SalesMeasure::Sales}, 0), m_table(std::move(table))
{
}

void SampleAxisProvider::takeRecords()
{
    // Named with the base class on purpose: the overrides in this class would answer from the
    // table that is just being filled.
    m_table.type = SampleProvider::obtainDimensionDataType(nullptr, 0);
    m_table.aggregate = SampleProvider::obtainDimensionAggregateType(nullptr, 0);
    for (std::size_t category = 0; category < entryCount(0); ++category) {
        m_table.categories.push_back(entry(0, category).text);
        m_table.numbers.push_back(entry(0, category).number);
    }
    for (std::size_t index = 0; index < entryCount(1); ++index)
        m_table.groups.push_back(entry(1, index).text);

    // Lists for each category the groups that occur in it, in rising order. A category may lack
    // some.
    for (std::size_t category = 0; category < entryCount(0); ++category) {
        std::vector<std::size_t>& groups = m_table.groupsOfCategories.emplace_back();
        for (std::size_t index = 0; index < entryCount(1); ++index) {
            if (group({category, index}))
                groups.push_back(index);
        }
    }
    for (std::size_t value = 0; value < values().size(); ++value) {
        SampleAxisTable::Value& shown = m_table.values.emplace_back();
        shown.label = SampleProvider::obtainValueLabel(nullptr, value);
        for (std::size_t category = 0; category < entryCount(0); ++category) {
            std::vector<double>& data = shown.data.emplace_back();
            // Keeps data parallel to the list of groups: for the groups {0, 2} it holds two
            // totals, the second one for group 2.
            for (const std::size_t index : m_table.groupsOfCategories[category])
                data.push_back(total(value, {category, index}));
            if (m_table.groups.empty())
                data.push_back(total(value, {category}));
        }
    }
}

// Links between charts.

SampleProvider::Element SampleAxisProvider::elementAt(const CqChartDataPath& path) const
{
    const CqChartDataPath& item = itemOf(path);
    if (const auto* const bubble = dynamic_cast<const CqScatterChartDataPath*>(&item))
        return {{dimensions().front(), at(m_table.groups, last(bubble->m_groupIndexPath))}};
    const auto* const column = dynamic_cast<const CqAxisChartDataPath*>(&item);
    const std::string category = column && !column->m_rawValue.empty()
        ? column->m_rawValue
        : at(m_table.categories, last(item.m_indexPath));
    return category.empty() ? Element() : Element{{dimensions().front(), category}};
}

std::string SampleAxisProvider::describe(const CqChartDataPath* path) const
{
    return SampleProvider::describe(path ? &itemOf(*path) : nullptr);
}

// The way back from elementAt(): the bar becomes the first sub path, which itemOf() picks, and its
// raw value names the category. A category that this table lacks gives no path.
std::unique_ptr<CqChartDataPath> SampleAxisProvider::pathTo(const Element& element) const
{
    const auto category = element.find(dimensions().front());
    if (category == element.end() || !std::ranges::count(m_table.categories, category->second))
        return nullptr;
    auto bar = std::make_unique<CqAxisChartDataPath>();
    bar->m_rawValue = category->second;
    auto path = std::make_unique<CqAxisChartDataPath>();
    // After release() the list holds the only pointer to the bar.
    path->m_subPaths.push_back(bar.release());
    return path;
}

// Categories.

std::size_t SampleAxisProvider::obtainDimensionCount(CqChartDataUser*)
{
    return 1;
}

CqChartDataProviderDimensionSetting SampleAxisProvider::obtainDimensionSetting(CqChartDataUser*, std::size_t)
{
    return m_table.setting;
}

/// A chart may also ask how many categories a value has.
std::size_t SampleAxisProvider::obtainDimensionDataCount(CqChartDataUser*, std::size_t)
{
    // A table may have filled just one of the two lists.
    return std::max(m_table.categories.size(), m_table.numbers.size());
}

CqChartDataType SampleAxisProvider::obtainDimensionDataType(CqChartDataUser*, std::size_t)
{
    return m_table.type;
}

CqChartAggregateType SampleAxisProvider::obtainDimensionAggregateType(CqChartDataUser*, std::size_t)
{
    return m_table.aggregate;
}

std::string SampleAxisProvider::obtainDimensionData(CqChartDataUser*, CqIndexPath path)
{
    return at(m_table.categories, last(path));
}

// Finds the categories whose span from start to start + rangeWidth touches the range. With a width
// of 5 and a range from 10 to 20, a start of 6 counts, as it reaches 11, while 5 ends right at 10
// and doesn't. The test against `from` itself is needed for a width of 0.
std::vector<std::size_t> SampleAxisProvider::obtainDimensionDataAsIndexRange(CqChartDataUser*, double from,
                                                                             double to)
{
    std::vector<std::size_t> categories;
    for (std::size_t i = 0; i < m_table.numbers.size(); ++i) {
        const double start = m_table.numbers[i];
        if (start <= to && (start >= from || start + m_table.rangeWidth > from))
            categories.push_back(i);
    }
    return categories;
}

bool SampleAxisProvider::obtainDimensionDataIsNull(CqChartDataUser*, CqIndexPath path)
{
    // Nulls of categories and of data share one set; a path with a single index means a category.
    return m_table.nulls.contains({last(path)});
}

double SampleAxisProvider::obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path)
{
    return at(m_table.numbers, last(path));
}

double SampleAxisProvider::obtainDimensionDataAsRangeDifference(CqChartDataUser*, CqIndexPath)
{
    return m_table.rangeWidth;
}

std::size_t SampleAxisProvider::obtainUniqueXValueCount(CqChartDataUser*)
{
    return m_table.numbers.size();
}

double SampleAxisProvider::obtainUniqueXValueLabel(CqChartDataUser*, std::size_t index)
{
    return at(m_table.numbers, index);
}

// Values.

/// Charts of lines that groups have split ask for each line, whatever the number of values.
CqAxisChartType SampleAxisProvider::obtainChartTypeForValue(CqChartDataUser*, std::size_t value)
{
    if (m_table.values.empty())
        return CqAxisChartType::Unknown;
    return m_table.values[std::min(value, m_table.values.size() - 1)].type;
}

std::size_t SampleAxisProvider::obtainValueCount(CqChartDataUser*)
{
    return m_table.values.size();
}

// True when there are groups but neither bars nor records. The first index of a path then means a
// group instead of a value, which findDatum() and obtainValueLabel() have to respect.
bool SampleAxisProvider::areGroupsLines() const
{
    return !m_table.groups.empty() && !m_table.values.empty() && m_table.records.empty()
        && std::ranges::find(m_table.values, CqAxisChartType::Bar, &SampleAxisTable::Value::type)
        == m_table.values.end();
}

const double* SampleAxisProvider::findDatum(const CqIndexPath& path) const
{
    if (path.size() < 2)
        return nullptr;
    // Lines of groups all come from the first value.
    const std::size_t value = areGroupsLines() ? 0 : path[0];
    if (value >= m_table.values.size() || path[1] >= m_table.values[value].data.size())
        return nullptr;
    std::size_t datum = path.size() > 2 ? path[2] : 0;
    if (areGroupsLines()) {
        const std::vector<std::size_t> groups = at(m_table.groupsOfCategories, path[1]);
        // Searches the group's place within the category. If category 1 has the groups {0, 2},
        // path {2, 1} gives place 1; {1, 1} gives 2, which is past the end, so find() returns null
        // and the line has no point there.
        datum = std::ranges::find(groups, path[0]) - groups.begin();
    }
    return find(m_table.values[value].data, {value, path[1], datum});
}

std::string SampleAxisProvider::obtainValueLabel(CqChartDataUser*, std::size_t value)
{
    return areGroupsLines() ? at(m_table.groups, value) : at(m_table.values, value).label;
}

bool SampleAxisProvider::obtainValueDataIsNull(CqChartDataUser*, CqIndexPath path)
{
    return m_table.nulls.contains(path) || !findDatum(path);
}

bool SampleAxisProvider::obtainValueDataIsGenerated(CqChartDataUser*, CqIndexPath path)
{
    return m_table.gaps.contains(path);
}

// In a grouped waterfall, a path without a third index asks for the subtotal: {0, 1} gives the
// running total after category 1, {0, 1, 0} the step of its first group. Without makeSteps() there
// are no subtotals, and the path leads to a datum.
double SampleAxisProvider::obtainValueData(CqChartDataUser*, CqIndexPath path)
{
    if (path.size() == 2 && !m_table.groups.empty() && path[0] < m_table.values.size()
        && path[1] < m_table.values[path[0]].subtotals.size())
        return m_table.values[path[0]].subtotals[path[1]];
    const double* const datum = findDatum(path);
    return datum ? *datum : 0.0;
}

// Subtotals start at 0, steps where the one before ended. Tables without openings give 0 as well.
double SampleAxisProvider::obtainValueDataOpen(CqChartDataUser*, CqIndexPath path)
{
    if (path.size() < 2 || path[0] >= m_table.values.size())
        return 0.0;
    const bool isSubtotal = path.size() == 2 && !m_table.groups.empty();
    const double* const opening = isSubtotal ? nullptr : find(m_table.values[path[0]].openings, path);
    return opening ? *opening : 0.0;
}

// Looks in the sizes from before makeSteps() and finds nothing if that never ran. The path is a
// copy, so it can be moved to the neighbour.
const double* SampleAxisProvider::findRawValue(CqIndexPath path, bool ofPrevious) const
{
    if (path.size() < 2 || path[0] >= m_table.values.size())
        return nullptr;
    if (ofPrevious)
        path[1] += m_table.setting.m_settingFlag3 ? 1 : -1; // none before the first one
    return find(m_table.values[path[0]].raw, path);
}

// A missing value also gives 0; obtainRawValueDataIsNull() tells the two apart.
double SampleAxisProvider::obtainRawValueData(CqChartDataUser*, CqIndexPath path, bool ofPrevious)
{
    const double* const value = findRawValue(path, ofPrevious);
    return value ? *value : 0.0;
}

bool SampleAxisProvider::obtainRawValueDataIsNull(CqChartDataUser*, CqIndexPath path, bool ofPrevious)
{
    return !findRawValue(path, ofPrevious);
}

CqChartValueOperation SampleAxisProvider::obtainValueOperation(CqChartDataUser*)
{
    return m_table.operation;
}

// Groups.

int SampleAxisProvider::uniqueGroup(const CqIndexPath& path) const
{
    if (path.size() < 3 || path[1] >= m_table.groupsOfCategories.size())
        return -1;
    const std::vector<std::size_t>& groups = m_table.groupsOfCategories[path[1]];
    return path[2] < groups.size() ? static_cast<int>(groups[path[2]]) : -1;
}

/// Lines over bars are not split.
bool SampleAxisProvider::obtainIsGroupAppliedForValue(CqChartDataUser* user, std::size_t value)
{
    return !m_table.groups.empty()
        && (areGroupsLines() || obtainChartTypeForValue(user, value) == CqAxisChartType::Bar);
}

// Counts the columns that split the data, not the groups in them; those come from
// obtainUniqueGroupDataCount().
std::size_t SampleAxisProvider::obtainGroupCount(CqChartDataUser*)
{
    return m_table.groups.empty() ? 0 : 1;
}

std::string SampleAxisProvider::obtainGroupLabel(CqChartDataUser*, std::size_t)
{
    return SampleProvider::obtainDimensionLabel(nullptr, 1);
}

CqChartDataType SampleAxisProvider::obtainGroupDataType(CqChartDataUser*, std::size_t)
{
    return m_table.groupType;
}

// Records aren't listed by category, so for bubbles all groups count.
std::size_t SampleAxisProvider::obtainGroupDataCount(CqChartDataUser*, std::size_t category)
{
    return m_table.records.empty() ? at(m_table.groupsOfCategories, category).size() : m_table.groups.size();
}

std::string SampleAxisProvider::obtainGroupData(CqChartDataUser*, CqIndexPath path, bool)
{
    // The -1 of uniqueGroup() becomes the largest index here, for which at() gives an empty name.
    return at(m_table.groups, m_table.records.empty() ? uniqueGroup(path) : last(path));
}

std::size_t SampleAxisProvider::obtainUniqueGroupDataCount(CqChartDataUser*)
{
    return m_table.groups.size();
}

std::string SampleAxisProvider::obtainUniqueGroupData(CqChartDataUser*, std::size_t group, bool)
{
    return at(m_table.groups, group);
}

bool SampleAxisProvider::obtainUniqueGroupDataIsNull(CqChartDataUser*, std::size_t group)
{
    return group >= m_table.groups.size();
}

// Also true past the end, where at() gives an empty text.
bool SampleAxisProvider::obtainUniqueGroupDataIsEmpty(CqChartDataUser*, std::size_t group)
{
    return at(m_table.groups, group).empty();
}

int SampleAxisProvider::obtainUniqueGroupDataIndex(CqChartDataUser*, CqIndexPath path)
{
    return uniqueGroup(path);
}

std::size_t SampleAxisProvider::obtainSubGroupCount(CqChartDataUser*)
{
    return m_table.subGroups.empty() ? 0 : 1;
}

std::size_t SampleAxisProvider::obtainSubGroupDataCount(CqChartDataUser*, std::size_t)
{
    return m_table.subGroups.size();
}

std::string SampleAxisProvider::obtainSubGroupLabel(CqChartDataUser*, std::size_t)
{
    return m_table.subGroupLabel;
}

// The last index counts, as there is at most one column of sub groups.
std::string SampleAxisProvider::obtainSubGroupData(CqChartDataUser*, CqIndexPath path, bool)
{
    return at(m_table.subGroups, last(path));
}

// Records.

std::size_t SampleAxisProvider::obtainXValueCount(CqChartDataUser*)
{
    return m_table.xLabel.empty() ? 0 : 1;
}

std::string SampleAxisProvider::obtainXValueLabel(CqChartDataUser*, std::size_t)
{
    return m_table.xLabel;
}

std::size_t SampleAxisProvider::obtainZValueCount(CqChartDataUser*)
{
    return m_table.sizeLabel.empty() ? 0 : 1;
}

std::string SampleAxisProvider::obtainZValueLabel(CqChartDataUser*, std::size_t)
{
    return m_table.sizeLabel;
}

std::size_t SampleAxisProvider::obtainAttributeCount(CqChartDataUser*)
{
    return m_table.records.size();
}

bool SampleAxisProvider::obtainAttributeIsValid(CqChartDataUser*, std::size_t record)
{
    return record < m_table.records.size();
}

std::string SampleAxisProvider::obtainAttributeX(CqChartDataUser*, std::size_t record, bool)
{
    return at(m_table.records, record).x;
}

// An empty text means null, which covers records past the end too. The same holds for y and z.
bool SampleAxisProvider::obtainAttributeXIsNull(CqChartDataUser*, std::size_t record)
{
    return at(m_table.records, record).x.empty();
}

std::string SampleAxisProvider::obtainAttributeY(CqChartDataUser*, std::size_t record, bool)
{
    return at(m_table.records, record).y;
}

bool SampleAxisProvider::obtainAttributeYIsNull(CqChartDataUser*, std::size_t record)
{
    return at(m_table.records, record).y.empty();
}

std::string SampleAxisProvider::obtainAttributeZ(CqChartDataUser*, std::size_t record, bool)
{
    return at(m_table.records, record).size;
}

bool SampleAxisProvider::obtainAttributeZIsNull(CqChartDataUser*, std::size_t record)
{
    return at(m_table.records, record).size.empty();
}

// The leading 0 is the only column of groups, the second index the name's place in the list that
// indexOf() filled.
CqIndexPath SampleAxisProvider::obtainAttributeGroupIndex(CqChartDataUser*, std::size_t record)
{
    return {0, at(m_table.records, record).group};
}

CqIndexPath SampleAxisProvider::obtainAttributeSubGroupIndex(CqChartDataUser*, std::size_t record)
{
    return {0, at(m_table.records, record).subGroup};
}

// bubblesOf() doesn't set this index, as its x values are numbers written as text.
CqIndexPath SampleAxisProvider::obtainAttributeXValueIndexIfString(CqChartDataUser*, std::size_t record)
{
    return {0, at(m_table.records, record).category};
}
