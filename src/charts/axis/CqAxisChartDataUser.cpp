/*
 * Answers questions about a chart's values, named by type and position, by turning them into the
 * host's column numbers and asking the provider on the spot. A preparation runs the step for the X
 * axis, then that for the Y axis, and then raises `m_preparedData`; until then, whatever goes
 * through `askProvider` gives its fallback. `m_valueIndexes` in the Y axis's data links the two
 * ways of counting. The functions that are handed a provider find out whether groups split bars or
 * lines. Colours of whole values are read on first demand and, but for scatter charts, kept until
 * data or colours are reset.
 */
#include "charts/axis/CqAxisChartDataUser.h"

#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/axis/CqAxisChartDataProvider.h"

#include <algorithm>
#include <cmath>

namespace
{

// Null stays null, which matters for the chosen Y axis data: there it means that no categories are
// singled out.
std::unique_ptr<CqAxisChartDataUserAxisData> copy(const CqAxisChartDataUserAxisData* data)
{
    return data ? std::make_unique<CqAxisChartDataUserAxisData>(*data) : nullptr;
}

} // namespace

// Both axis objects exist from here on, and the methods below dereference them without a check.
// The chosen Y axis data start as null.
CqAxisChartDataUser::CqAxisChartDataUser(CqChart* chart)
    : CqChartDataUser(chart),
      m_yAxisUserData(std::make_unique<CqAxisChartDataUserAxisData>()),
      m_xAxisUserData(std::make_unique<CqAxisChartDataUserAxisData>())
{
}

// Clones the axis data, so that resetting one user leaves the other's alone. `m_commonColors` is
// left out and starts empty: the copy reads its colours when it is first asked.
CqAxisChartDataUser::CqAxisChartDataUser(const CqAxisChartDataUser& other)
    : CqChartDataUser(other),
      m_minZ(other.m_minZ),
      m_maxZ(other.m_maxZ),
      m_valueNames(other.m_valueNames),
      m_yAxisUserData(copy(other.getYAxisUserData())),
      m_xAxisUserData(copy(other.getXAxisUserData())),
      m_preparedData(other.m_preparedData),
      m_chosenYAxisUserData(copy(other.getChosenYAxisUserData()))
{
}

// Assigns the two axis objects in place, so pointers from `getXAxisUserData` and
// `getYAxisUserData` stay valid. The chosen data become a new object or null, so a pointer to
// those has to be fetched again.
CqAxisChartDataUser& CqAxisChartDataUser::operator=(const CqAxisChartDataUser& other)
{
    CqChartDataUser::operator=(other);
    m_minZ = other.m_minZ;
    m_maxZ = other.m_maxZ;
    m_valueNames = other.m_valueNames;
    *m_yAxisUserData = *other.m_yAxisUserData;
    *m_xAxisUserData = *other.m_xAxisUserData;
    m_preparedData = other.m_preparedData;
    m_chosenYAxisUserData = copy(other.getChosenYAxisUserData());
    return *this;
}

CqAxisChartDataUser::~CqAxisChartDataUser() = default;

// Empties the axis objects but keeps them, so pointers to them survive; the chosen data are
// destroyed. Names and the range of Z stay as they were.
void CqAxisChartDataUser::resetData()
{
    m_xAxisUserData->reset();
    m_yAxisUserData->reset();
    m_chosenYAxisUserData.reset();
    m_preparedData = false;
    m_commonColors.clear();
}

void CqAxisChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    // The cast comes first because it also fails on null, which keeps the calls after it off a
    // null provider. Leaving here doesn't touch `m_preparedData`: it is `resetData` that lowers
    // it.
    if (!dynamic_cast<CqAxisChartDataProvider*>(provider)
        || cqDataCount(provider->obtainDimensionCount(this)) == 0
        || cqDataCount(provider->obtainValueCount(this)) == 0
        || cqDataCount(provider->obtainDimensionDataCount(this, 0)) == 0)
        return;
    customPrepareDataForXAxis(provider);
    customPrepareDataForYAxis(provider);
    // Raised last: after a reset, `askProvider` gives its fallbacks throughout both steps, so
    // these have to ask the provider directly.
    m_preparedData = true;
}

void CqAxisChartDataUser::customReloadData() {}

void CqAxisChartDataUser::customReloadColors()
{
    m_commonColors.clear();
}

// Takes a path in the provider's numbers and ignores `m_preparedData`, unlike `obtainValueData`,
// so it can be used during a preparation.
double CqAxisChartDataUser::obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider,
                                                           CqIndexPath path)
{
    return provider->obtainValueData(this, std::move(path));
}

// What others ask.

CqIndexPath CqAxisChartDataUser::obtainProviderPath(CqAxisChartType type, CqIndexPath path) const
{
    const auto indexes = m_yAxisUserData->m_valueIndexes.find(type);
    // Changes the first index alone: with bars in columns 1 and 2, {0, 5} becomes {1, 5}.
    // Translate a path once, since a second pass would make that {2, 5}.
    if (indexes != m_yAxisUserData->m_valueIndexes.end() && !path.empty()
        && path.front() < indexes->second.size())
        path.front() = indexes->second[path.front()];
    return path;
}

std::size_t CqAxisChartDataUser::findFirstShownValue(CqAxisChartDataProvider& provider)
{
    const std::size_t count = cqDataCount(provider.obtainValueCount(this));
    for (std::size_t value = 0; value < count; ++value)
        if (provider.obtainChartTypeForValue(this, value) != CqAxisChartType::Unknown)
            return value;
    // Also the answer where there are no columns, so 0 doesn't prove that column 0 shows.
    return 0;
}

bool CqAxisChartDataUser::isValueSplit(CqAxisChartDataProvider& provider, std::size_t value)
{
    return cqDataCount(provider.obtainGroupCount(this)) != 0
        && provider.obtainIsGroupAppliedForValue(this, value);
}

std::optional<std::size_t> CqAxisChartDataUser::findSplitBar(CqAxisChartDataProvider& provider)
{
    if (cqDataCount(provider.obtainGroupCount(this)) == 0)
        return {}; // asked first: legends come here for each of their entries
    const std::size_t count = obtainValueCount(CqAxisChartType::Bar);
    // Counts positions among the bars but asks with the host's column. With bars in columns 0 and
    // 2, of which the latter is split, the result is 1.
    for (std::size_t bar = 0; bar < count; ++bar)
        if (provider.obtainIsGroupAppliedForValue(this,
                                                  obtainProviderPath(CqAxisChartType::Bar, {bar}).front()))
            return bar;
    return {};
}

std::optional<std::size_t> CqAxisChartDataUser::findGroupedBar(CqAxisChartDataProvider& provider)
{
    if (obtainValueCount(CqAxisChartType::Bar) == 0 || cqDataCount(provider.obtainGroupCount(this)) == 0)
        return {};
    if (const std::optional<std::size_t> split = findSplitBar(provider))
        return split;
    // Reached when groups exist but no bar is split. If a line's column is, bars get no groups; if
    // no column is, the first bar stands in.
    return isAnyValueSplit(provider) ? std::nullopt : std::optional<std::size_t>(0);
}

// Asks about column 0 first, so a no there spares the search for a column that shows. If column 0
// is split but hidden, and column 1 shows and isn't split, the result is false.
bool CqAxisChartDataUser::areLinesSplit(CqAxisChartDataProvider& provider)
{
    return provider.obtainIsGroupAppliedForValue(this, 0)
        && (cqDataCount(provider.obtainGroupCount(this)) != 0
            || cqDataCount(provider.obtainUniqueGroupDataCount(this)) != 0)
        && provider.obtainIsGroupAppliedForValue(this, findFirstShownValue(provider));
}

// Doesn't look at the count of groups, unlike `isValueSplit`, so a host's outdated yes counts
// here. `findGroupedBar` rules out a lack of groups before it calls this.
bool CqAxisChartDataUser::isAnyValueSplit(CqAxisChartDataProvider& provider)
{
    const std::size_t count = cqDataCount(provider.obtainValueCount(this));
    for (std::size_t value = 0; value < count; ++value)
        if (provider.obtainIsGroupAppliedForValue(this, value))
            return true;
    return false;
}

// `T` is deduced from `none`, so the fallback also sets the result type: 0 instead of 0.0 would
// cut values down to integers.
template<class T, class Ask>
T CqAxisChartDataUser::askProvider(CqAxisChartType type, CqIndexPath path, T none, Ask ask)
{
    // Checks the first index alone, against the count of the type. Categories and group data
    // further along the path reach the provider unchecked.
    if (!m_preparedData || path.empty() || path.front() >= obtainValueCount(type))
        return none;
    // Has to outlive the call of `ask`, which works with the provider taken from it.
    const CqProviderUse use(this);
    auto* const provider = use.as<CqAxisChartDataProvider>();
    if (!provider)
        return none;
    return ask(*provider, obtainProviderPath(type, std::move(path)));
}

bool CqAxisChartDataUser::supportValueVisibilitySetting(CqAxisChartType type)
{
    return type != CqAxisChartType::Scatter;
}

std::size_t CqAxisChartDataUser::obtainValueCount(CqAxisChartType type)
{
    const auto indexes = m_yAxisUserData->m_valueIndexes.find(type);
    if (type == CqAxisChartType::Unknown || indexes == m_yAxisUserData->m_valueIndexes.end())
        return 0;
    return indexes->second.size();
}

// Names lie in the map's order of types, so the sizes of the types before are added up: after a
// type with 2 names, index 1 gives 3. The index isn't compared with the count of names; a type
// without an entry gives -1.
int CqAxisChartDataUser::obtainRealValueIndex(CqAxisChartType type, std::size_t index)
{
    if (!supportValueVisibilitySetting(type))
        return -1;
    std::size_t before = 0;
    for (const auto& [nameType, names] : m_valueNames) {
        if (nameType == type)
            return static_cast<int>(before + index);
        before += names.size();
    }
    return -1;
}

double CqAxisChartDataUser::obtainValueData(CqAxisChartType type, CqIndexPath path)
{
    return askProvider(type, std::move(path), 0.0,
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           return provider.obtainValueData(this, path);
                       });
}

bool CqAxisChartDataUser::obtainValueColor(CqAxisChartType type, CqIndexPath path, CqColor& color)
{
    return askProvider(type, std::move(path), false,
                       [this, &color](CqAxisChartDataProvider& provider, CqIndexPath path) {
                           const bool hasDatum = path.size() > 1
                               && path[1] < cqDataCount(provider.obtainDimensionDataCount(this, path[0]));
                           // Drops the group datum, and also a category beyond the count: {2, 5,
                           // 1} becomes {2, 5}, or {2} where there are just 4 categories.
                           path.resize(hasDatum ? 2 : 1);
                           return provider.obtainValueDataColor(this, path, color);
                       });
}

std::optional<CqColor> CqAxisChartDataUser::obtainCommonColor(CqAxisChartType type, std::size_t index)
{
    if (type == CqAxisChartType::Scatter) // a group: of records, there are thousands
        return readCommonColor(type, index);
    // All are read together, since whether a line keeps its colour depends on the other values.
    if (m_commonColors.empty())
        m_commonColors = readCommonColors();
    const auto colors = m_commonColors.find(type);
    return colors != m_commonColors.end() && index < colors->second.size() ? colors->second[index]
                                                                           : std::nullopt;
}

/// One colour for all tells nothing: lines would be taken for each other. For some, it does: hosts make lines grey
/// beside the one that they mark. Bars have the colours of their data.
CqAxisChartDataUser::CommonColors CqAxisChartDataUser::readCommonColors()
{
    CommonColors colors;
    std::vector<std::optional<CqColor>> all;
    for (const auto& [type, values] : m_yAxisUserData->m_valueIndexes)
        for (std::size_t index = 0; index < values.size(); ++index)
            all.push_back(colors[type].emplace_back(readCommonColor(type, index)));
    const auto isFirst = [&all](const std::optional<CqColor>& color) { return color == all.front(); };
    // Bars take part in the comparison but keep their colour: of a red bar and a red line, the
    // line alone loses it. A single value has nothing to be mistaken for and keeps its own.
    if (all.size() > 1 && std::ranges::all_of(all, isFirst))
        for (auto& [type, values] : colors)
            if (type != CqAxisChartType::Bar)
                std::ranges::fill(values, std::nullopt);
    return colors;
}

std::optional<CqColor> CqAxisChartDataUser::readCommonColor(CqAxisChartType type, std::size_t index)
{
    std::vector<std::size_t> categories;
    if (const auto samples = m_yAxisUserData->m_samples.find(type);
        samples != m_yAxisUserData->m_samples.end() && index < samples->second.size())
        categories = samples->second[index];
    // Without samples, the first category speaks for the whole value.
    if (categories.empty())
        categories = {0};
    std::vector<std::optional<CqColor>> colors;
    std::optional<CqColor> common; // if any is, it outweighs all others
    int weight = 0;
    for (const std::size_t category : categories) {
        CqColor color;
        const bool hasColor = obtainValueColor(type, {index, category}, color);
        colors.push_back(hasColor ? std::optional(color) : std::nullopt);
        // A majority vote in one pass: equal colours add to the weight, others take from it, and
        // at 0 the next one becomes the candidate. Red, blue, red ends with red. Having no colour
        // is a candidate like the others.
        if (weight == 0)
            common = colors.back();
        weight += colors.back() == common ? 1 : -1;
    }
    // The vote yields a candidate even without a majority: red, blue, green ends with green, which
    // this recount rejects, as 1 * 2 isn't more than 3. An even split, 2 of 4, fails too.
    const auto count = static_cast<std::size_t>(std::ranges::count(colors, common));
    return count * 2 > colors.size() ? common : std::nullopt;
}

bool CqAxisChartDataUser::obtainValueIsNull(CqAxisChartType type, CqIndexPath path)
{
    return askProvider(type, std::move(path), false,
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           return provider.obtainValueDataIsNull(this, path);
                       });
}

bool CqAxisChartDataUser::obtainValueIsGenerated(CqAxisChartType type, CqIndexPath path)
{
    return askProvider(type, std::move(path), false,
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           // Null is tested before the number is read, so a null datum counts as
                           // generated just when the host marks it so.
                           return provider.obtainValueDataIsGenerated(this, path)
                               || (!provider.obtainValueDataIsNull(this, path)
                                   && !std::isfinite(provider.obtainValueData(this, path)));
                       });
}

bool CqAxisChartDataUser::obtainValueIsMissing(CqAxisChartType type, CqIndexPath path)
{
    return askProvider(type, std::move(path), false,
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           // The host's mark makes the difference to `obtainValueIsGenerated`: a
                           // NaN without it is both missing and generated, a NaN with it is
                           // generated but not missing. A null datum is missing either way.
                           return provider.obtainValueDataIsNull(this, path)
                               || (!provider.obtainValueDataIsGenerated(this, path)
                                   && !std::isfinite(provider.obtainValueData(this, path)));
                       });
}

std::string CqAxisChartDataUser::obtainValueLabel(CqAxisChartType type, std::size_t index)
{
    return askProvider(type, {index}, std::string(),
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           return provider.obtainValueLabel(this, path.front());
                       });
}

std::string CqAxisChartDataUser::obtainValueID(CqAxisChartType type, std::size_t index)
{
    return askProvider(type, {index}, std::string(),
                       [this](CqAxisChartDataProvider& provider, const CqIndexPath& path) {
                           return provider.obtainValueID(this, path.front());
                       });
}
