/*
 * Turns what a provider tells of its dimension and values into ranges, averages, shares and
 * samples for the two axes. For Y, `prepareValues` has a `ValueReader` copy each value into a flat
 * `ValueData`, with NaN for missing data, and `addValues` then piles these up by chart type before
 * it derives the statistics. For X, one range comes from the dimension's setting or its numbers. X
 * has to be prepared before Y, because `prepareValues` reads `m_hasFixedRange` from the X data to
 * decide whether the chosen categories get statistics of their own.
 */
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataProvider.h"
#include "charts/axis/CqAxisChartDataUser.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace
{

/// Stands for a datum that isn't there, or with which the host has filled a gap.
constexpr double generated = std::numeric_limits<double>::quiet_NaN();

/// The data of one value, category by category.
struct ValueData
{
    std::size_t value = 0;
    CqAxisChartType type = CqAxisChartType::Unknown;
    // Flat, with the categories one after the other. Its size has to equal the sum of `counts`,
    // because the methods find a category's data by these counts alone.
    std::vector<double> data;
    std::vector<std::size_t> counts; ///< of data in each category

    /// Calls `visit` with the category's position and the datum, for all real data.
    template<class Visit>
    void forEach(Visit visit) const
    {
        // One iterator runs through all categories and also steps over missing data, or later
        // categories would get the wrong ones. Counts {2, 1} with data {5, NaN, 7} give the visits
        // (0, 5) and (1, 7).
        auto datum = data.begin();
        for (std::size_t category = 0; category < counts.size(); ++category)
            for (std::size_t i = 0; i < counts[category]; ++i, ++datum)
                if (!std::isnan(*datum))
                    visit(category, *datum);
    }

    /// As if there were no others.
    ValueData ofCategories(const std::vector<std::size_t>& categories) const
    {
        // Running totals tell where each category's data end: counts {2, 0, 3} give {2, 2, 5}, so
        // category 2 has the elements from 2 up to 5.
        std::vector<std::size_t> ends(counts.size());
        std::partial_sum(counts.begin(), counts.end(), ends.begin());
        ValueData some{value, type, {}, {}};
        for (const std::size_t category : categories) {
            // Values may have fewer categories than the chosen indexes reach. What is kept is
            // numbered anew from 0: the chosen categories {4, 5} become 0 and 1.
            if (category >= counts.size())
                continue;
            const auto end = data.begin() + static_cast<std::ptrdiff_t>(ends[category]);
            some.data.insert(some.data.end(), end - static_cast<std::ptrdiff_t>(counts[category]), end);
            some.counts.push_back(counts[category]);
        }
        return some;
    }
};

/// The data of all values of one chart type, piled up in each category.
struct Piles
{
    std::vector<double> totals;
    std::vector<double> negatives;
    std::vector<double> positives;

    void add(const ValueData& value)
    {
        // Values of one type may differ in their number of categories. The sums only ever grow,
        // and new places start at 0.0.
        if (totals.size() < value.counts.size())
            for (std::vector<double>* sums : {&totals, &negatives, &positives})
                sums->resize(value.counts.size());
        // Both signs are summed apart, so that they don't cancel out in the piles: 5, -3 and 2
        // give the total 4, but the piles -3 and 7.
        value.forEach([this](std::size_t category, double datum) {
            totals[category] += datum;
            (datum < 0.0 ? negatives : positives)[category] += datum;
        });
    }
};

/// Ranges hold 0.0, too: bars begin there.
double lowest(const std::vector<double>& values)
{
    // The check comes first because an empty vector has no smallest element to dereference. {3, 5}
    // gives 0.0, and {-2, 5} gives -2.
    return values.empty() ? 0.0 : std::min(0.0, *std::ranges::min_element(values));
}

double highest(const std::vector<double>& values)
{
    return values.empty() ? 0.0 : std::max(0.0, *std::ranges::max_element(values));
}

std::pair<double, double> obtainSumRange(const ValueData& value)
{
    // Starts as 0.0 to 0.0, which is why the result includes 0.0 even if all sums have the same
    // sign.
    std::pair<double, double> range;
    auto datum = value.data.begin();
    for (const std::size_t count : value.counts) {
        double sum = 0.0;
        // A missing datum adds nothing but is still stepped over. Counts {2, 2} with data {3, -5,
        // 4, NaN} have the sums -2 and 4, so the range is -2 to 4.
        for (const auto end = datum + static_cast<std::ptrdiff_t>(count); datum != end; ++datum)
            sum += std::isnan(*datum) ? 0.0 : *datum;
        range = {std::min(range.first, sum), std::max(range.second, sum)};
    }
    return range;
}

constexpr std::size_t mostSamples = 100;

/// The position of a sample among all data: one in each hundredth, at another place in each. Hosts may mark every fourth
/// datum.
std::size_t obtainSamplePlace(std::size_t sample, std::size_t count)
{
    // With so few data, each one is a sample.
    if (count <= mostSamples)
        return sample;
    constexpr double goldenRatio = 0.6180339887498949; // its multiples don't come near each other
    // The whole part picks the hundredth and the fraction a place within it, so the result stays
    // below `count`. Of 1000 data, sample 1 gives 1.618 and position 16, sample 2 gives 2.236 and
    // position 22.
    const double part =
        static_cast<double>(sample) + std::fmod(static_cast<double>(sample) * goldenRatio, 1.0);
    return static_cast<std::size_t>(part * static_cast<double>(count) / mostSamples);
}

void addStatistics(CqAxisChartDataUserAxisData& axis, const ValueData& value, const Piles& piles)
{
    // `piles` must already hold all values of this type, since shares are parts of the finished
    // totals.
    bool isEmpty = true;
    double min = 0.0;
    double max = 0.0;
    double average = 0.0;
    double minShare = 0.0;
    double maxShare = 100.0;
    // Added even if the value has no data, so that an index means the same value here as in the
    // other vectors of this type.
    std::vector<std::size_t>& samples = axis.m_samples[value.type].emplace_back();
    // Only real data are counted, because `place` below counts only what `forEach` visits.
    const std::size_t count =
        std::ranges::count_if(value.data, [](double datum) { return !std::isnan(datum); });
    std::size_t place = 0;
    std::size_t nextSample = obtainSamplePlace(0, count);
    value.forEach([&](std::size_t category, double datum) {
        // `place` is already that of the next datum when the next sample is sought. Just above 100
        // data, two samples can come out at one position: of 101, samples 56 and 57 both give 57.
        // Without the maximum, the second would never be met and sampling would stop there.
        if (place++ == nextSample && samples.size() < mostSamples) {
            samples.push_back(category);
            nextSample = std::max(place, obtainSamplePlace(samples.size(), count));
        }
        // The first datum replaces the initial 0.0, so {3, 8} has the minimum 3. The 0.0 remains
        // only where there are no data.
        min = isEmpty ? datum : std::min(min, datum);
        max = isEmpty ? datum : std::max(max, datum);
        isEmpty = false;
        // Missing data lower the average, since their categories count too: 4, 6 and a gap give 10
        // / 3, not 5.
        average += datum / static_cast<double>(value.counts.size());
        const double total = piles.totals[category];
        // A total of 0.0 or less can't be divided into shares, and its data count as 0.0. With -5
        // and 25 in one category the total is 20 and the shares are -25 and 125, which widens the
        // range beyond 0 to 100.
        const double share = total > 0.0 ? datum / total * 100.0 : 0.0;
        minShare = std::min(minShare, share);
        maxShare = std::max(maxShare, share);
    });
    // Must start as true, which `operator[]` wouldn't do. A single value with data then makes it
    // false for the whole type.
    bool& isWithoutData = axis.m_isWithoutData.try_emplace(value.type, true).first->second;
    isWithoutData = isWithoutData && isEmpty;
    // These vectors are filled together, one element for each call, and so stay parallel.
    axis.m_valueIndexes[value.type].push_back(value.value);
    axis.m_minValues[value.type].push_back(min);
    axis.m_maxValues[value.type].push_back(max);
    axis.m_averageValues[value.type].push_back(average);
    axis.m_minPercentages[value.type].push_back(minShare);
    axis.m_maxPercentages[value.type].push_back(maxShare);
    axis.m_sumRanges[value.type].push_back(obtainSumRange(value));
    std::size_t& maxCount = axis.m_maxValueCounts[value.type];
    for (const std::size_t count : value.counts)
        maxCount = std::max(maxCount, count);
}

void addValues(CqAxisChartDataUserAxisData& axis, const std::vector<ValueData>& values)
{
    // Two passes are needed: the shares of the first value already depend on the data of the last
    // one.
    std::map<CqAxisChartType, Piles> piles;
    for (const ValueData& value : values)
        piles[value.type].add(value);
    // Values of unknown type get no statistics of their own, though their piles still yield a
    // stacked range below.
    for (const ValueData& value : values)
        if (value.type != CqAxisChartType::Unknown)
            addStatistics(axis, value, piles[value.type]);
    for (const auto& [type, lows] : axis.m_minValues)
        axis.m_minValue[type] = lowest(lows);
    for (const auto& [type, highs] : axis.m_maxValues)
        axis.m_maxValue[type] = highest(highs);
    for (const auto& [type, pile] : piles) {
        axis.m_minStackedValue[type] = lowest(pile.negatives);
        axis.m_maxStackedValue[type] = highest(pile.positives);
    }
}

/// Reads the values of one preparation.
class ValueReader
{
public:
    ValueReader(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider, bool areLines)
        : m_user(user), m_provider(provider), m_areLines(areLines)
    {
    }

    // Fills `counts` and `data` in step. A grouped value may have several data or none in a
    // category, an ungrouped one has exactly one, even if that is missing.
    ValueData read(std::size_t value) const
    {
        ValueData read;
        read.value = value;
        read.type = m_provider.obtainChartTypeForValue(&m_user, value);
        const bool isGrouped = hasGroups(value);
        // Only grouped bars are addressed by a third index, the datum's position within its
        // category.
        const bool areBars = isGrouped && read.type == CqAxisChartType::Bar;
        const std::size_t count = cqDataCount(m_provider.obtainDimensionDataCount(&m_user, value));
        read.counts.reserve(count);
        read.data.reserve(count);
        for (std::size_t category = 0; category < count; ++category) {
            const std::size_t data =
                isGrouped ? cqDataCount(m_provider.obtainGroupDataCount(&m_user, category)) : 1;
            read.counts.push_back(data);
            for (std::size_t i = 0; i < data; ++i)
                read.data.push_back(
                    readDatum(areBars ? CqIndexPath{value, category, i} : CqIndexPath{value, category}));
        }
        return read;
    }

    // `names` is the list of one chart type. An ungrouped value adds its own label and ID, while
    // the first grouped one adds all groups at once, each with its name as both label and ID.
    void addNames(std::size_t value, bool areBars, std::vector<CqAxisChartValueNameInfo>& names) const
    {
        if (!hasGroups(value)) {
            names.push_back(
                {m_provider.obtainValueLabel(&m_user, value), m_provider.obtainValueID(&m_user, value)});
            return;
        }
        if (std::ranges::any_of(names, &CqAxisChartValueNameInfo::m_isGroup))
            return; // values share their groups
        const std::size_t count = cqDataCount(m_provider.obtainUniqueGroupDataCount(&m_user));
        std::vector<CqAxisChartValueNameInfo> groups;
        for (std::size_t group = 0; group < count; ++group) {
            const std::string name = m_provider.obtainUniqueGroupData(&m_user, group, true);
            groups.push_back({name, name, true, static_cast<int>(group)});
        }
        // Bars that aren't split don't show beside them, wherever they stand.
        names.insert(areBars ? names.begin() : names.end(), groups.begin(), groups.end());
    }

private:
    /// Each line is a value of its own, also where groups split the data into lines.
    bool hasGroups(std::size_t value) const { return !m_areLines && m_user.isValueSplit(m_provider, value); }

    // Results are finite or NaN. Infinity counts as missing too, as it would spoil every sum and
    // range, and so the other code need only test for NaN.
    double readDatum(const CqIndexPath& path) const
    {
        if (m_provider.obtainValueDataIsGenerated(&m_user, path))
            return generated;
        if (m_provider.obtainValueDataIsNull(&m_user, path)) // isn't the smallest value
            return generated;
        const double datum = m_user.obtainValueDataForMinMaxValues(&m_provider, path);
        return std::isfinite(datum) ? datum : generated;
    }

    CqAxisChartDataUser& m_user;
    CqAxisChartDataProvider& m_provider;
    bool m_areLines;
};

} // namespace

void CqAxisChartDataUser::customPrepareDataForXAxis(CqChartDataProvider* dataProvider)
{
    // Null also if the provider is of another kind. This and the other early returns leave the
    // axis data as they were.
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    if (!provider || cqDataCount(provider->obtainDimensionCount(this)) == 0
        || cqDataCount(provider->obtainValueCount(this)) == 0)
        return;
    const std::size_t count = cqDataCount(provider->obtainDimensionDataCount(this, 0));
    if (count == 0)
        return;

    CqAxisChartDataUserAxisData& axis = *m_xAxisUserData;
    axis.m_dataType = provider->obtainDimensionDataType(this, 0);
    // `reset()` keeps this value, so it has to be cleared here, or a text axis would carry on with
    // an earlier one.
    axis.m_settingValue = 0.0;
    if (axis.m_dataType == CqChartDataType::String)
        return;
    const CqChartDataProviderDimensionSetting setting = provider->obtainDimensionSetting(this, 0);
    axis.m_hasFixedRange = setting.m_hasFixedRange;
    axis.m_settingFlag2 = setting.m_settingFlag2;
    axis.m_settingFlag3 = setting.m_settingFlag3;
    axis.m_settingValue = setting.m_settingValue;

    // A fixed range is taken as it is, without a look at the data, and the average stays 0.0.
    double min = setting.m_minimum;
    double max = setting.m_maximum;
    double average = 0.0;
    if (!setting.m_hasFixedRange) {
        // Starting at 0.0 keeps 0.0 in the range: the numbers 20 and 50 give 0 to 50.
        min = max = 0.0;
        for (std::size_t category = 0; category < count; ++category) {
            const CqIndexPath path{0, category};
            if (provider->obtainDimensionDataIsNull(this, path))
                continue;
            const double number = provider->obtainDimensionDataAsNumber(this, path);
            if (!std::isfinite(number))
                continue;
            min = std::min(min, number);
            max = std::max(max, number);
            average += number;
        }
        // Skipped categories count as well: 10, a null and 20 give 10. `count` can't be 0 here.
        average /= static_cast<double>(count);
    }

    const CqAxisChartType type = provider->obtainChartTypeForValue(this, findFirstShownValue(*provider));
    axis.m_minStackedValue[type] = min;
    axis.m_maxStackedValue[type] = max;
    // Without a known type only the stacked range is stored, unless the setting fixes the range.
    if (type == CqAxisChartType::Unknown && !setting.m_hasFixedRange)
        return;
    axis.m_valueIndexes[type] = {0};
    axis.m_minValues[type] = {min};
    axis.m_maxValues[type] = {max};
    axis.m_averageValues[type] = {average};
    axis.m_minValue[type] = min;
    axis.m_maxValue[type] = max;
}

void CqAxisChartDataUser::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    if (auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider))
        prepareValues(*provider, cqDataCount(provider->obtainValueCount(this)), false);
}

void CqAxisChartDataUser::prepareValues(CqAxisChartDataProvider& provider, std::size_t valueCount,
                                        bool areLines)
{
    // Returns before anything is cleared, so names and statistics stay as they are.
    if (cqDataCount(provider.obtainDimensionCount(this)) == 0 || valueCount == 0)
        return;
    const ValueReader reader(*this, provider, areLines);
    std::vector<ValueData> values;
    m_valueNames.clear();
    for (std::size_t value = 0; value < valueCount; ++value) {
        // The reference holds only until the next `emplace_back`, which may move the elements.
        const ValueData& read = values.emplace_back(reader.read(value));
        if (read.type != CqAxisChartType::Unknown)
            reader.addNames(value, read.type == CqAxisChartType::Bar, m_valueNames[read.type]);
    }
    // Statistics are appended, so indexes match the values read here only if the object was empty
    // before.
    addValues(*m_yAxisUserData, values);

    const CqChartDataProviderDimensionSetting setting = provider.obtainDimensionSetting(this, 0);
    if (!m_xAxisUserData->m_hasFixedRange || !setting.m_restrictToRange)
        return;
    const std::vector<std::size_t> chosen =
        provider.obtainDimensionDataAsIndexRange(this, setting.m_minimum, setting.m_maximum);
    // Replaces the full data, which is possible only because their statistics are already stored.
    // The second set goes into a new object, as `addValues` would otherwise append to the first.
    for (ValueData& value : values)
        value = value.ofCategories(chosen);
    m_chosenYAxisUserData = std::make_unique<CqAxisChartDataUserAxisData>();
    addValues(*m_chosenYAxisUserData, values);
}
