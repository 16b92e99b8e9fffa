/*
 * Answers what charts ask from sample sales records that are summed up in advance. show() lists
 * the distinct values of each dimension in m_entries and files the sums in m_groups, keyed by
 * positions in those lists. Value questions reduce a chart's path to such a key and look it up.
 * Links between charts go through Element, which names entries by text, so that providers with
 * different dimensions can find each other's data. Clicks and menu choices end in tell(), which
 * passes a description to the listener.
 */
#include "SampleProvider.h"

#include "chart/CqChartDataPath.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"

#include <algorithm>
#include <cstdio>

namespace
{

// What the label, type and aggregate questions return for a column. traitsOf() indexes the table
// without a check, so a new SalesColumn needs its row at the matching position.
struct ColumnTraits
{
    const char* label;
    CqChartDataType type;
    CqChartAggregateType aggregate;
};

/// In the order of SalesColumn.
constexpr ColumnTraits columnTraits[] = {
    {"Region", CqChartDataType::String, CqChartAggregateType::None},
    {"Country", CqChartDataType::String, CqChartAggregateType::None},
    {"Product", CqChartDataType::String, CqChartAggregateType::None},
    {"Year", CqChartDataType::Date, CqChartAggregateType::Year},
    {"Month", CqChartDataType::Date, CqChartAggregateType::Month},
    {"Day", CqChartDataType::Date, CqChartAggregateType::Day},
    {"Order", CqChartDataType::Number, CqChartAggregateType::None},
};

/// In the order of SalesMeasure.
constexpr const char* measureLabels[] = {"Sales", "Cost", "Target", "Profit"};

const ColumnTraits& traitsOf(SalesColumn column)
{
    return columnTraits[static_cast<std::size_t>(column)];
}

// Searches by halves, so entries must be sorted by the order of SalesValue and contain the value.
// For an absent one the result would be the place to insert it, which may be entries.size().
std::size_t indexOf(const std::vector<SalesValue>& entries, const SalesValue& value)
{
    return std::lower_bound(entries.begin(), entries.end(), value) - entries.begin();
}

// Writes {2, 0} as "[2, 0]" and an empty path as "[]".
std::string text(const CqIndexPath& path)
{
    std::string result;
    for (const auto index : path)
        result += (result.empty() ? "" : ", ") + std::to_string(index);
    return "[" + result + "]";
}

// A path of value data taken apart: an index into m_values and a key into m_groups.
struct ValuePath
{
    std::size_t value;
    CqIndexPath entries;
};

// With two dimensions, {1, 2, 0} gives value 1 and the key {2, 0}, while {1, 2} gives value 1 and
// {2}, the subtotal over the second dimension.
ValuePath splitValuePath(const CqIndexPath& path, std::size_t dimensionCount)
{
    // A lone index is an entry of the first value. An empty path stays empty and so is the key of
    // all records together.
    if (path.size() < 2)
        return {0, path};
    // Indices past the last dimension are cut off, since no group has a longer key. Without
    // dimensions, {1, 0} becomes value 1 with the empty key.
    const std::size_t entryCount = std::min(path.size() - 1, dimensionCount);
    return {path[0], {path.begin() + 1, path.begin() + 1 + entryCount}};
}

} // namespace

SampleProvider::SampleProvider(std::vector<SalesColumn> dimensions, std::vector<SalesMeasure> values,
                               std::size_t recordCount)
{
    show(std::move(dimensions), std::move(values), recordCount);
}

// Can't move to the header: destroying m_menus needs the definition of KeptMenu, which is only
// declared there.
SampleProvider::~SampleProvider() = default;

void SampleProvider::show(std::vector<SalesColumn> dimensions, std::vector<SalesMeasure> values,
                          std::size_t recordCount)
{
    show(std::move(dimensions), std::move(values), salesRecords(recordCount));
}

// m_entries is rebuilt before m_groups, because the keys of the groups are positions in it.
// m_menus is left as it is, since charts may still point into it.
void SampleProvider::show(std::vector<SalesColumn> dimensions, std::vector<SalesMeasure> values,
                          const std::vector<SalesRecord>& records)
{
    m_dimensions = std::move(dimensions);
    m_values = std::move(values);
    m_entries.clear();
    // Grouping by one column gives a group for each distinct value, with that value as values[0].
    // The groups have to come sorted, as indexOf() relies on it.
    for (const SalesColumn column : m_dimensions) {
        auto& entries = m_entries.emplace_back();
        for (const SalesGroup& group : groupSales(records, {column}))
            entries.push_back(group.values[0]);
    }
    m_groups.clear();
    // Each depth adds one more leading dimension, starting with none. Region and Product thus file
    // keys like {}, {2} and {2, 0}, and a shorter path finds its subtotal without any adding up.
    for (std::size_t depth = 0; depth <= m_dimensions.size(); ++depth) {
        for (SalesGroup& group : groupSales(records, {m_dimensions.begin(), m_dimensions.begin() + depth})) {
            // The key is built from group.values, so this has to be done before the group is moved
            // into the map.
            CqIndexPath entries;
            for (std::size_t i = 0; i < depth; ++i)
                entries.push_back(indexOf(m_entries[i], group.values[i]));
            m_groups.emplace(std::move(entries), std::move(group));
        }
    }
}

// What the columns hold.

std::size_t SampleProvider::entryCount(std::size_t dimension) const
{
    // 0 for an unknown dimension lets callers loop or compare without a check of their own.
    return dimension < m_entries.size() ? m_entries[dimension].size() : 0;
}

// One comparison covers both indices: an unknown dimension has 0 entries, no index is below that,
// and m_entries isn't touched.
SalesValue SampleProvider::entry(std::size_t dimension, std::size_t index) const
{
    return index < entryCount(dimension) ? m_entries[dimension][index] : SalesValue{};
}

// The key has to match exactly. The pointer leads into m_groups and holds until the next show().
const SalesGroup* SampleProvider::group(const CqIndexPath& entries) const
{
    const auto found = m_groups.find(entries);
    return found == m_groups.end() ? nullptr : &found->second;
}

// 0 may be a real sum or a missing group. Who has to tell them apart asks group().
double SampleProvider::total(std::size_t value, const CqIndexPath& entries) const
{
    const SalesGroup* const records = group(entries);
    return records && value < m_values.size() ? records->total(m_values[value]) : 0.0;
}

// Links between charts.

SampleProvider::Element SampleProvider::elementAt(const CqChartDataPath& path) const
{
    // Index i of the path belongs to dimension i. Indices that are out of range or beyond the
    // dimensions are left out, so the element may name fewer columns than the path has indices.
    Element element;
    for (std::size_t i = 0; i < std::min(path.m_indexPath.size(), m_dimensions.size()); ++i)
        if (path.m_indexPath[i] < entryCount(i))
            element[m_dimensions[i]] = entry(i, path.m_indexPath[i]).text;
    return element;
}

std::unique_ptr<CqChartDataPath> SampleProvider::pathTo(const Element& element) const
{
    auto path = std::make_unique<CqChartDataPath>();
    for (std::size_t i = 0; i < m_dimensions.size(); ++i) {
        const auto wanted = element.find(m_dimensions[i]);
        // A path can't skip a dimension, so it ends at the first one that the element lacks. With
        // Region and Product shown here, an element with only a product gives null, one with only
        // a region gives a path of one index.
        if (wanted == element.end())
            break;
        const auto found = std::ranges::find(m_entries[i], wanted->second, &SalesValue::text);
        // The column is shown here but not this entry. A shorter path would point to more data
        // than was meant, so there is none.
        if (found == m_entries[i].end())
            return nullptr;
        path->m_indexPath.push_back(found - m_entries[i].begin());
    }
    return path->m_indexPath.empty() ? nullptr : std::move(path);
}

std::string SampleProvider::describe(const CqChartDataPath* path) const
{
    if (!path)
        return "the chart";
    std::string result = text(path->m_indexPath);
    if (!path->m_identifier.empty())
        result = path->m_identifier + " " + result;
    const char* separator = " ";
    // An Element is a map, so the names come in the order of SalesColumn, whatever the order of
    // the dimensions. The first follows a blank, the others a comma, as in "[2, 0] Asia, Tea".
    for (const auto& [column, name] : elementAt(*path)) {
        result += separator + name;
        separator = ", ";
    }
    return result;
}

// Dimensions.

void SampleProvider::beforePrepareData(CqChartDataUser*) {}

void SampleProvider::afterPrepareData(CqChartDataUser*) {}

std::size_t SampleProvider::obtainDimensionCount(CqChartDataUser*)
{
    return m_dimensions.size();
}

std::string SampleProvider::obtainDimensionLabel(CqChartDataUser*, std::size_t dimension)
{
    return dimension < m_dimensions.size() ? traitsOf(m_dimensions[dimension]).label : "";
}

// The single entry without dimensions is only counted: m_entries is empty then, so its text is ""
// and its number 0.
std::size_t SampleProvider::obtainDimensionDataCount(CqChartDataUser*, std::size_t dimension)
{
    return m_dimensions.empty() && dimension == 0 ? 1 : entryCount(dimension);
}

CqChartDataType SampleProvider::obtainDimensionDataType(CqChartDataUser*, std::size_t dimension)
{
    return dimension < m_dimensions.size() ? traitsOf(m_dimensions[dimension]).type : CqChartDataType::String;
}

CqChartAggregateType SampleProvider::obtainDimensionAggregateType(CqChartDataUser*, std::size_t dimension)
{
    return dimension < m_dimensions.size() ? traitsOf(m_dimensions[dimension]).aggregate
                                           : CqChartAggregateType::None;
}

// Indices after the second are ignored.
std::string SampleProvider::obtainDimensionData(CqChartDataUser*, CqIndexPath path)
{
    return path.empty() ? "" : entry(path.size() > 1 ? path[0] : 0, path.size() > 1 ? path[1] : path[0]).text;
}

double SampleProvider::obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path)
{
    return path.empty() ? 0.0
                        : entry(path.size() > 1 ? path[0] : 0, path.size() > 1 ? path[1] : path[0]).number;
}

// Searches the first dimension only and includes both bounds. If from is above to, the list is
// empty.
std::vector<std::size_t> SampleProvider::obtainDimensionDataAsIndexRange(CqChartDataUser*, double from,
                                                                         double to)
{
    std::vector<std::size_t> indices;
    for (std::size_t i = 0; i < entryCount(0); ++i)
        if (m_entries[0][i].number >= from && m_entries[0][i].number <= to)
            indices.push_back(i);
    return indices;
}

std::string SampleProvider::obtainDimensionDataAsDateTime(CqChartDataUser*, double number)
{
    return salesDayText(number);
}

// Values.

std::size_t SampleProvider::obtainValueCount(CqChartDataUser*)
{
    return m_values.size();
}

std::string SampleProvider::obtainValueLabel(CqChartDataUser*, std::size_t value)
{
    return value < m_values.size() ? measureLabels[static_cast<std::size_t>(m_values[value])] : "";
}

// The value index plays no part: a combination has records or not, whatever the measure.
bool SampleProvider::obtainValueDataIsNull(CqChartDataUser*, CqIndexPath path)
{
    return !group(splitValuePath(path, m_dimensions.size()).entries);
}

double SampleProvider::obtainValueData(CqChartDataUser*, CqIndexPath path)
{
    const ValuePath parts = splitValuePath(path, m_dimensions.size());
    return total(parts.value, parts.entries);
}

std::string SampleProvider::obtainValueDataString(CqChartDataUser* user, CqIndexPath path)
{
    // Without this question a missing combination would read "0.00", like a real sum of 0.
    if (obtainValueDataIsNull(user, path))
        return "";
    // The largest double has 309 digits before the point; with sign, point, two decimals and the
    // final zero that makes 314 characters.
    char digits[400];
    std::snprintf(digits, sizeof digits, "%.2f", obtainValueData(user, path));
    return digits;
}

// With two values, {1, 3} takes the colour of value 1; with one value, {0, 3} takes that of entry
// 3.
bool SampleProvider::obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color)
{
    if (path.empty())
        return false;
    return obtainValueDataColorForGroup(user, obtainValueCount(user) > 1 ? path.front() : path.back(), color);
}

// Without colours, color stays untouched. Otherwise they repeat: of three colours, group 4 takes
// the one at index 1.
bool SampleProvider::obtainValueDataColorForGroup(CqChartDataUser*, std::size_t group, CqColor& color)
{
    if (m_colors.empty())
        return false;
    color = m_colors[group % m_colors.size()];
    return true;
}

// Actions.

void SampleProvider::tell(const std::string& what) const
{
    // Calling an empty std::function would throw.
    if (m_listener)
        m_listener(what);
}

bool SampleProvider::obtainDataShouldRightClickAction(CqChartDataUser*, CqChartDataPath*)
{
    return m_offers.rightClick;
}

// Returns the address of the member itself, so the next call changes the text behind a pointer
// handed out before.
void* SampleProvider::obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath* path)
{
    m_rightClicked = describe(path);
    tell("right click " + m_rightClicked);
    return &m_rightClicked;
}

bool SampleProvider::obtainDataShouldLeftClickAction(CqChartDataUser*, CqChartDataPath*)
{
    return m_offers.leftClick;
}

// The action captures this and must not run after the provider is gone.
std::function<void()> SampleProvider::obtainDataLeftClickAction(CqChartDataUser*, CqChartDataPath* path)
{
    // Described now: the path is gone when the action runs.
    return [this, what = "click " + describe(path)] { tell(what); };
}

bool SampleProvider::obtainDataShouldLinkedHighlightAction(CqChartDataUser*, CqChartDataPath*)
{
    return m_offers.linkedHighlight;
}

// Translates by content, not by position: entry 2 here may be entry 0 there. A target that is no
// SampleProvider, or null, gives null. After release() the path belongs to the caller.
CqChartDataPath* SampleProvider::obtainDataLinkedHighlightTargetPath(CqChartDataUser*, CqChartDataPath* path,
                                                                     CqChartDataProvider* target)
{
    const auto* const other = dynamic_cast<SampleProvider*>(target);
    return path && other ? other->pathTo(elementAt(*path)).release() : nullptr;
}

// Menus.

struct SampleProvider::MenuEntry
{
    // Also part of what the listener hears, as "Ascending" in "menu Ascending [2] Asia".
    const char* label;
    int indent = 0;
    bool isTicked = false;
    bool hasAction = true;
};

// The context and its actions hold plain pointers to path, so path is declared first and destroyed
// last.
struct SampleProvider::KeptMenu
{
    std::unique_ptr<CqChartDataPath> path;
    CqChartToolboxMenuContext context;
};

/// Made once for each element, since any chart may still show the one it got before.
CqChartToolboxMenuContext* SampleProvider::keptMenu(const std::string& name, const CqChartDataPath* path,
                                                    const std::vector<MenuEntry>& entries)
{
    const std::string element = describe(path);
    auto& menu = m_menus[name + " " + element];
    // The key is the menu's name and the element's description. Entries aren't compared, so a
    // later call with others still gets the first menu.
    if (menu)
        return &menu->context;
    menu = std::make_unique<KeptMenu>();
    // Copied, since the menu outlives the call. For the whole chart the path stays null.
    if (path)
        menu->path = std::make_unique<CqChartDataPath>(*path);
    menu->context.setDataPath(menu->path.get());
    for (const MenuEntry& entry : entries) {
        auto* const action = new CqChartToolboxMenuContextAction;
        action->setShowLabel(true);
        action->setLabel(entry.label);
        action->setIndent(entry.indent);
        action->setShowIcon(entry.isTicked);
        action->setDataPath(menu->path.get());
        // The words are put together now and kept in the action, which needs neither path nor
        // entries later.
        if (entry.hasAction)
            action->setAction([this, what = name + " " + entry.label + " " + element] { tell(what); });
        menu->context.addAction(action);
    }
    return &menu->context;
}

bool SampleProvider::obtainDataShouldShowToolbox(CqChartDataUser*, CqChartDataPath*)
{
    return m_offers.toolbox;
}

CqChartToolboxMenuContext* SampleProvider::obtainDataToolboxContext(CqChartDataUser*, CqChartDataPath* path)
{
    return keptMenu("toolbox", path, {{.label = "Export"}, {.label = "Options", .hasAction = false}});
}

bool SampleProvider::obtainDataShouldDropDownMenu(CqChartDataUser*, CqChartDataPath*)
{
    return m_offers.dropDownMenu;
}

// Between them, these entries use each field of MenuEntry.
CqChartToolboxMenuContext* SampleProvider::obtainDataDropDownMenuContext(CqChartDataUser*,
                                                                         CqChartDataPath* path)
{
    return keptMenu("menu", path,
                    {{.label = "Sort", .hasAction = false},
                     {.label = "Ascending", .indent = 1},
                     {.label = "Descending", .indent = 1},
                     {.label = "Show values", .isTicked = true},
                     {.label = "Details"}});
}
