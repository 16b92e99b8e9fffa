/*
 * Answers what the labels, legend and value filter of an XY chart ask of its prepared data.
 * Methods fetch the data user through obtainPreparedUser, open a CqProviderUse on it where they
 * need raw values, and pass what they read through the X axis or group format. syncValueVisibleMap
 * rebuilds the value lists from the data's current value names, and obtainValueVisibility then
 * reads the flags by position. The label, symbol and colour of a legend entry go through
 * findLegendEntry, which turns one running index into a section and a place within it.
 */
#include "chart/CqChartDateTimeFormatting.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataProvider.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChart.h"

#include <algorithm>
#include <set>
#include <utility>

namespace
{

/// Of values that the data lack. One with another name at each load would leave all former ones in the text.
constexpr std::size_t mostMissingValues = 100;

using Keys = std::vector<std::string>;
using KeySet = std::set<std::string_view>;

// The set holds views into the strings of `keys`, so it is valid only while that list is neither
// changed nor destroyed.
KeySet setOf(const Keys& keys)
{
    return {keys.begin(), keys.end()};
}

// `erased` must not view the strings of `keys` itself: they are moved about while the set is still
// being searched.
void eraseAll(Keys& keys, const KeySet& erased)
{
    std::erase_if(keys, [&erased](const std::string& key) { return erased.contains(key); });
}

/// Groups don't count: they have no ids.
bool hasAny(const CqAxisChartDataUser::ValueNames& values, std::string CqAxisChartValueNameInfo::*key,
            const KeySet& keys)
{
    return std::ranges::any_of(values, [&](const auto& valuesOfType) {
        return std::ranges::any_of(valuesOfType.second, [&](const auto& value) {
            return !value.m_isGroup && keys.contains(value.*key);
        });
    });
}

} // namespace

// Null both for a data user of another kind and for one without prepared data, so a single test
// covers both cases.
CqAxisChartDataUser* CqXYAxisChart::obtainPreparedUser() const
{
    auto* const user = dynamic_cast<CqAxisChartDataUser*>(getDataUser());
    return user && user->getPreparedData() ? user : nullptr;
}

// Categories.

void CqXYAxisChart::obtainXAxisRawValue(CqIndexPath path, std::string& text)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse provider(user);
    // Without a provider, `text` keeps what the caller had put in.
    if (provider)
        text = provider->obtainDimensionData(user, path);
}

std::string CqXYAxisChart::obtainDimensionDataLabelForIndexPath(CqIndexPath path)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse provider(user);
    if (!provider)
        return {};
    const CqAxisChartDataUserAxisData& axis = *user->getXAxisUserData();
    // Fixed ranges of numbers or dates are named by their two ends. Strings have no width to add
    // to a start, so they go on to the plain name below.
    if (axis.m_hasFixedRange && axis.m_dataType != CqChartDataType::String)
        return obtainRangeText(axis.m_dataType, path);
    const std::string text = provider->obtainDimensionData(user, path);
    // A null number isn't caught here and still goes through the format, as does a null that the
    // provider reports as generated.
    const bool isMissing = axis.m_dataType != CqChartDataType::Number
        && provider->obtainDimensionDataIsNull(user, path)
        && !provider->obtainDimensionDataIsGenerated(user, path);
    if (isMissing)
        return text; // the host's word for "none", which is no date
    return cqChartNameText(*m_xAxisDataFormat, text, axis.m_dataType,
                           provider->obtainDimensionAggregateType(user, 0));
}

/// Of a category that is a range: both ends, in the order in which they stand on the axis. A month has one name.
std::string CqXYAxisChart::obtainRangeText(CqChartDataType type, const CqIndexPath& path)
{
    // The caller must have found both a prepared user and a provider. Neither is tested again
    // here.
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse provider(user);
    const bool isNumber = type == CqChartDataType::Number;
    const double width = provider->obtainDimensionDataAsRangeDifference(user, path);
    const double start = provider->obtainDimensionDataAsNumber(user, path);
    const CqChartDataFormat& format = *m_xAxisDataFormat;
    std::string low, high;
    if (isNumber) {
        // A start of 20 and a width of 10 give the ends 20 and 30. Both calls get the same width
        // and start, so the two ends are formatted on the same terms.
        low = format.formatNumberInSteps(start, width, start);
        high = format.formatNumberInSteps(start + width, width, start);
    } else {
        const CqChartAggregateType aggregate = provider->obtainDimensionAggregateType(user, 0);
        const auto& ends = user->getXAxisUserData()->m_maxValue; // of the type of the first value
        const double end = ends.empty() ? 0.0 : ends.begin()->second;
        const auto momentAt = [&](double place) {
            return provider->obtainDimensionDataAsDateTime(user, cqWrapIntoCycle(place, aggregate, end));
        };
        const std::string first = momentAt(start), next = momentAt(start + width);
        low = cqFormatMoment(format, first, type, aggregate);
        // This goes by the order of the enumeration: whatever stands from QuarterOfYear to
        // DayOfMonth counts as part of a cycle, and so would a new enumerator put between them.
        const bool isPartOfCycle =
            aggregate >= CqChartAggregateType::QuarterOfYear && aggregate <= CqChartAggregateType::DayOfMonth;
        // Part of a cycle with a width of 1 is a single quarter, month or the like and gets one
        // name. With a start of 2 and a width of 3, the places 2 and 5 are both named. Other dates
        // leave the choice to cqHasOneName.
        if (isPartOfCycle ? width <= 1.0 : cqHasOneName(format, first, next, type, aggregate))
            return low;
        high = cqFormatMoment(format, next, type, aggregate);
    }
    // With m_settingFlag3 set, the ends change places, except for numbers on a chart whose Y axis
    // is level: those stay low to high.
    if (user->getXAxisUserData()->m_settingFlag3 && (m_isYAxisVertical || !isNumber))
        std::swap(low, high);
    return low.append(rangeSign) + high;
}

// Groups.

std::string CqXYAxisChart::obtainGroupText(CqAxisChartDataProvider& provider, std::size_t uniqueGroup,
                                           std::string name)
{
    CqChartDataUser* const user = getDataUser();
    // A null or empty group keeps its given name, so the group format is applied only to groups
    // that have a value.
    if (provider.obtainUniqueGroupDataIsNull(user, uniqueGroup)
        || provider.obtainUniqueGroupDataIsEmpty(user, uniqueGroup))
        return name;
    return cqChartNameText(*getGroupDataFormat(), name, provider.obtainGroupDataType(user, 0),
                           provider.obtainGroupAggregateType(user, 0));
}

bool CqXYAxisChart::obtainGroupPaths(bool hasGroups, std::vector<CqIndexPath>& paths)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    if (!user)
        return false;
    // Without a prepared user the caller's paths stay as they were. From here on they are emptied,
    // even if the answer is still false.
    paths.clear();
    const CqProviderUse use(user);
    auto* const provider = use.as<CqAxisChartDataProvider>();
    if (!provider || !hasGroups)
        return false;
    const std::size_t count = cqDataCount(provider->obtainUniqueGroupDataCount(user));
    // Three groups give {0, 0}, {0, 1} and {0, 2}. The second number is the unique group that
    // obtainGroupOrCategoryText reads back from path[1].
    for (std::size_t group = 0; group < count; ++group)
        paths.push_back({0, group});
    return true;
}

// False means that there is no provider or that the path has fewer than two steps, and `text` is
// untouched then. A null or empty category still counts as answered, with the provider's text as
// it is.
bool CqXYAxisChart::obtainGroupOrCategoryText(bool hasGroups, const CqIndexPath& path, std::string& text)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse use(user);
    auto* const provider = use.as<CqAxisChartDataProvider>();
    if (!provider || path.size() < 2)
        return false;
    if (hasGroups) {
        text = obtainGroupText(*provider, path[1], provider->obtainUniqueGroupData(user, path[1], true));
        return true;
    }
    text = provider->obtainDimensionData(user, path);
    if (provider->obtainDimensionDataIsNull(user, path) || provider->obtainDimensionDataIsEmpty(user, path))
        return true;
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(m_xAxisProperty.get());
    // Off a continuous axis, the category's own data type and aggregate decide the format. On one,
    // the text is read as a number.
    if (!cache || !cache->m_isContinuousAxis) {
        text = cqChartValueText(*m_xAxisDataFormat, text, provider->obtainDimensionDataType(user, path[0]),
                                provider->obtainDimensionAggregateType(user, path[0]), std::nullopt);
        return true;
    }
    // Text that doesn't begin with a number stays as the provider gave it.
    const std::optional<double> number = cqLeadingNumber(text);
    const bool isPercentage = m_xAxisProperty->getIsStacked() && m_xAxisProperty->getIs100PercentStacked();
    if (number)
        text = isPercentage ? formatPercentage(*number, m_xAxisDataFormat)
                            : m_xAxisDataFormat->formatNumber(*number);
    return true;
}

// Which values are shown.

void CqXYAxisChart::syncValueVisibleMap()
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    if (!user)
        return;
    // A choice from before the first data goes by position.
    if (m_valueIDList.empty() && m_valueNameList.empty() && !m_valueShownList.empty()) {
        // Flags without keys are paired with ids in the order of the value names. With the flags
        // {true, false} and the values a, b and c, the ids become {a, b}: a stays shown and b
        // hidden. As c has no flag, it is hidden too, unless m_missingValues holds its id or name.
        for (const auto& [type, names] : user->getValueNames())
            for (const CqAxisChartValueNameInfo& name : names)
                if (m_valueIDList.size() < m_valueShownList.size())
                    m_valueIDList.push_back(name.m_id);
        if (m_valueIDList.empty())
            return; // there are still none
    }
    // Texts from before values had ids know only the names. Names also count where the host has given all values
    // other ids since.
    const bool goesByNames = m_valueIDList.empty()
        || (!hasAny(user->getValueNames(), &CqAxisChartValueNameInfo::m_id, setOf(m_valueIDList))
            && hasAny(user->getValueNames(), &CqAxisChartValueNameInfo::m_name, setOf(m_valueNameList)));
    // Both references must pick the same kind, since the keys that are shown move from the one
    // list to the other.
    const Keys& keys = goesByNames ? m_valueNameList : m_valueIDList;
    Keys& wanted = goesByNames ? m_missingValues.names : m_missingValues.ids;
    // A filter may hide all but one of a large table.
    const std::size_t mostMissing = std::max({mostMissingValues, wanted.size(), keys.size()});
    eraseAll(wanted, setOf(keys)); // of others, the lists say nothing
    // The lists may differ in length. A key without a flag is not wanted, and a flag without a key
    // is ignored.
    for (std::size_t i = 0; i < keys.size() && i < m_valueShownList.size(); ++i) {
        if (m_valueShownList[i])
            wanted.push_back(keys[i]);
    }

    // `keys` refers to one of these lists and is empty from here on, so the shown keys had to be
    // carried over to `wanted` first.
    m_valueIDList.clear();
    m_valueNameList.clear();
    m_valueDisplayNameList.clear();
    m_valueShownList.clear();
    // Both sets view strings in m_missingValues, which must therefore stay unchanged until the
    // loop below is done.
    const KeySet wantedIDs = setOf(m_missingValues.ids);
    const KeySet wantedNames = setOf(m_missingValues.names);
    const CqProviderUse use(user);
    auto* const provider = use.as<CqAxisChartDataProvider>();
    for (const auto& [type, names] : user->getValueNames()) {
        for (const CqAxisChartValueNameInfo& name : names) {
            // Nothing has been added for this value yet if the host throws, so the four lists keep
            // equal lengths and one index still fits them all.
            m_valueDisplayNameList.push_back(provider && name.m_isGroup
                                                 ? obtainGroupText(*provider, name.m_groupIndex, name.m_name)
                                                 : name.m_name); // first: the host may throw
            m_valueIDList.push_back(name.m_id);
            m_valueNameList.push_back(name.m_name);
            // Either key is enough, so a value remembered by name is found again even though its
            // id is new.
            m_valueShownList.push_back(wantedIDs.contains(name.m_id) || wantedNames.contains(name.m_name));
        }
    }
    // Values that the data have again are now recorded by their flags. Left in the store, they
    // would be shown again after the user had hidden them.
    eraseAll(m_missingValues.ids, setOf(m_valueIDList));
    eraseAll(m_missingValues.names, setOf(m_valueNameList));
    // Newly wanted keys are at the back, so those kept longest go first. If 80 keys were stored,
    // and 50 other shown ones join them and the data have none of these, the limit is 100 and the
    // first 30 go.
    if (wanted.size() > mostMissing)
        wanted.erase(wanted.begin(), wanted.end() - static_cast<std::ptrdiff_t>(mostMissing));
    updateVisibleValueMap();
}

bool CqXYAxisChart::obtainValueVisibility(CqAxisChartType type, std::size_t index)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const int realIndex = user ? user->obtainRealValueIndex(type, index) : -1;
    // A value counts as hidden without prepared data, without a real index, or where the flags are
    // too few.
    return realIndex >= 0 && static_cast<std::size_t>(realIndex) < m_valueShownList.size()
        && m_valueShownList[realIndex];
}

void CqXYAxisChart::updateVisibleValueMap()
{
    setRequireToVerifyLayout(true);
    requestDataViewLayout();
}

// Legend.

std::vector<CqAxisChartLegendSection> CqXYAxisChart::obtainLegendSections()
{
    return {};
}

std::size_t CqXYAxisChart::obtainLegendCellSize()
{
    std::size_t count = 0;
    if (obtainPreparedUser())
        for (const CqAxisChartLegendSection& section : obtainLegendSections())
            count += section.count;
    // One entry alone makes no legend: sections of 1 and 2 entries give 3, but a single entry
    // gives 0.
    return count == 1 ? 0 : count;
}

bool CqXYAxisChart::findLegendEntry(std::size_t index, LegendEntry& entry)
{
    if (!obtainPreparedUser())
        return false;
    for (const CqAxisChartLegendSection& section : obtainLegendSections()) {
        // With sections of 3 and 2 entries, index 4 is past the first, becomes 1 and is the second
        // entry of the second. Index 5 becomes 2, then 0, and the loop ends with `entry`
        // unchanged.
        if (index < section.count) {
            entry = {section, index};
            return true;
        }
        index -= section.count;
    }
    return false;
}

std::string CqXYAxisChart::obtainLegendLabel(std::size_t index)
{
    LegendEntry entry;
    if (!findLegendEntry(index, entry))
        return {};
    // A section's own entries take precedence over both value labels and group names.
    if (!entry.section.ownEntries.empty())
        return entry.section.ownEntries[entry.index].label;
    // No test for null is needed, as findLegendEntry succeeds only with a prepared user.
    CqAxisChartDataUser* const user = obtainPreparedUser();
    if (!entry.section.hasGroupNames)
        return user->obtainValueLabel(entry.section.type, entry.index);
    // A list of groups maps the entry to its group: with {4, 1}, entry 1 asks for the path {0, 1}.
    // Without a list, the entry's index is the group.
    const std::vector<std::size_t>& groups = entry.section.groups;
    std::string name;
    user->obtainFormattedDataWithSortedIndexPath({0, groups.empty() ? entry.index : groups[entry.index]},
                                                 name);
    return name;
}

CqSymbolStyle CqXYAxisChart::obtainLegendSymbolStyle(std::size_t index)
{
    LegendEntry entry;
    return findLegendEntry(index, entry) ? entry.section.symbolStyle : CqSymbolStyle::Rectangle;
}

bool CqXYAxisChart::obtainLegendSymbolColor(std::size_t index, CqColor& color)
{
    LegendEntry entry;
    if (!findLegendEntry(index, entry))
        return false;
    CqAxisChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse provider(user);
    const CqAxisChartLegendSection& section = entry.section;
    // The order matters: own entries first, then the colour of the value, then that of the group.
    // If the provider has none for the group, the default series fills in.
    if (!section.ownEntries.empty())
        color = section.ownEntries[entry.index].color;
    else if (!section.hasGroupColors)
        color = obtainColorOfValue(section.type, entry.index);
    else if (!provider || !provider->obtainValueDataColorForGroup(user, entry.index, color))
        color = obtainSeriesColor(section.type, entry.index);
    return true;
}

CqColor CqXYAxisChart::obtainColorOfValue(CqAxisChartType type, std::size_t index)
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    // A colour that the data user reports for the whole value wins over the default series.
    const std::optional<CqColor> color = user ? user->obtainCommonColor(type, index) : std::nullopt;
    return color ? *color : obtainSeriesColor(type, index);
}

CqColor CqXYAxisChart::obtainSeriesColor(CqAxisChartType, std::size_t index)
{
    const std::vector<CqColor> colors = getDefaultColorSeries();
    // The series repeats: with five colours, index 7 takes the one at 2. The chart type plays no
    // part, so equal indexes of two types get equal colours.
    return colors.empty() ? getDefaultColor() : colors[index % colors.size()];
}
