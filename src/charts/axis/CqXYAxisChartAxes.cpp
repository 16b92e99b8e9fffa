/*
 * Turns the value ranges that a data user has gathered into the scale, the ticks and the label
 * texts of a chart's x and y axes. The cache of each axis is the shared state:
 * reloadChartCacheData resets and fills it, updateAxisCacheData works out ends and interval from
 * it, and updateAxesAndTickLabelViews hands these to the axis and reloads the views. The tick
 * label callbacks read the same cache, so it has to be filled and updated in that order before
 * they give useful answers. An axis is either continuous, with calculated steps, or a row of
 * category slots that are each one unit wide, and m_isContinuousAxis decides between the two.
 */
#include "chart/CqCategoryDuration.h"
#include "chart/CqChartDateTimeFormatting.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataProvider.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/axis/CqAxisChartProperty.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqCategoryOrder.h"
#include "charts/axis/CqDateTicks.h"
#include "charts/axis/CqXYAxisChart.h"
#include "foundation/CqRounding.h"
#include "foundation/CqTolerance.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <ranges>
#include <tuple>

namespace
{

constexpr int usualTickCount = 5;

// A type without an entry yields T(), so numbers become 0, flags false and lists empty, and
// callers need no check of their own.
template<class T>
T valueOf(const std::map<CqAxisChartType, T>& values, CqAxisChartType type)
{
    const auto found = values.find(type);
    return found == values.end() ? T() : found->second;
}

// The 100 percent setting counts only while stacking is on.
bool isStackedTo100(const CqAxisProperty& property)
{
    return property.getIsStacked() && property.getIs100PercentStacked();
}

/// In which an axis has round numbers: those of seconds that are told in minutes are 60, 120 and 300. Powers of ten
/// are no matter.
double obtainRoundUnit(const CqChartDataFormat* format)
{
    const double divider = format ? format->getDivider() : 0.0;
    // Written as a negation so that NaN is turned away along with zero and negative dividers; the
    // logarithm below needs a positive, finite number.
    if (!(divider > 0.0) || !std::isfinite(divider))
        return 1.0;
    // Dividing by the power of ten leaves a unit from 1 up to 10: a divider of 60 gives 6, and 1,
    // 2 or 5 times a power of ten times 6 can then be 60, 120 or 300.
    return divider / std::pow(10.0, std::floor(std::log10(divider)));
}

/// Nobody has said how far apart the ticks are, or wants only the ends.
bool hasAutomaticSteps(const CqAxisProperty& property, const CqAxisChartAxisCacheData& cache)
{
    return !(cache.m_fixedTickInterval > 0.0) && property.getAxisPossibleTickCount() > 1;
}

bool isLetter(char byte)
{
    // The high bit marks the bytes of multi-byte UTF-8 characters, which all count as letters. The
    // mask works whether char is signed or not.
    constexpr char firstBeyondAscii = '\x80';
    return (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z') || (byte & firstBeyondAscii) != 0;
}

/// The first end of a range. Both are written alike, so that of several signs the middle one stands between them.
std::string firstEnd(const std::string& range, std::string_view sign)
{
    std::vector<std::size_t> places;
    // Searching on from i + 1 also finds signs that touch or overlap. With "-" as the sign,
    // "-5--1" has places 0, 2 and 3; the middle one is 2, which leaves "-5".
    for (std::size_t i = range.find(sign); i != std::string::npos; i = range.find(sign, i + 1))
        places.push_back(i);
    return places.empty() ? range : range.substr(0, places[places.size() / 2]);
}

} // namespace

// Records.

void CqXYAxisChart::loadCacheData(CqAxisChartAxisCacheData& cache, const CqAxisChartDataUserAxisData& data,
                                  CqAxisChartType type)
{
    // Every field is overwritten, also when the type has no entry, so nothing of a type loaded
    // earlier stays behind.
    cache.m_maxValueCount = valueOf(data.m_maxValueCounts, type);
    cache.m_minValues = valueOf(data.m_minValues, type);
    cache.m_maxValues = valueOf(data.m_maxValues, type);
    cache.m_minPercentages = valueOf(data.m_minPercentages, type);
    cache.m_maxPercentages = valueOf(data.m_maxPercentages, type);
    cache.m_averageValues = valueOf(data.m_averageValues, type);
    cache.m_minValue = valueOf(data.m_minValue, type);
    cache.m_maxValue = valueOf(data.m_maxValue, type);
    cache.m_minStackedValue = valueOf(data.m_minStackedValue, type);
    cache.m_maxStackedValue = valueOf(data.m_maxStackedValue, type);
    cache.m_isWithoutData = valueOf(data.m_isWithoutData, type);
}

/// There is one for all values, kept under the type of one of them.
void CqXYAxisChart::loadScale(CqAxisChartAxisCacheData& x, const CqAxisChartDataUserAxisData& data)
{
    if (!data.m_minValue.empty())
        loadCacheData(x, data, data.m_minValue.begin()->first);
}

// Describes the x axis as categories only. Whether it is continuous is settled later by
// loadContinuousXAxis, which needs the property and the type.
void CqXYAxisChart::loadXAxisCacheData(CqAxisChartAxisCacheData& cache,
                                       const CqAxisChartDataUserAxisData& data)
{
    cache.m_hasFixedRange = data.m_hasFixedRange;
    cache.m_settingFlag2 = data.m_settingFlag2;
    cache.m_settingFlag3 = data.m_settingFlag3;
    cache.m_hasNumberData = data.m_dataType != CqChartDataType::String;
    cache.m_fixedTickInterval = data.m_settingValue;
    // Without a provider the counts and m_isRanking stay as they were.
    if (const CqProviderUse provider{getDataUser()}) {
        cache.m_categoryCount = cqDataCount(provider->obtainDimensionDataCount(getDataUser(), 0));
        cache.m_valueCount = cqDataCount(provider->obtainValueCount(getDataUser()));
        const auto nameOf = [&](std::size_t category) {
            return provider->obtainDimensionData(getDataUser(), {category});
        };
        // The names are looked at only for data that is not text, because the second operand is
        // skipped otherwise. A ranking is told to the tick labels as text in
        // tellTickLabelsTheirMeaning.
        cache.m_isRanking = cache.m_hasNumberData
            && cqAreInAnyOrder(cache.m_categoryCount, nameOf, data.m_dataType,
                               provider->obtainDimensionAggregateType(getDataUser(), 0));
    }
}

void CqXYAxisChart::loadContinuousXAxis(CqAxisChartType type, const CqAxisChartProperty& property,
                                        std::size_t shownValues)
{
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(m_xAxisProperty.get());
    if (!user || !cache)
        return;
    const CqAxisChartDataUserAxisData& data = *user->getXAxisUserData();
    // All three are needed: values that can be measured, a fixed range, and a property that asks
    // for continuous data. Otherwise the x axis keeps its category slots and nothing below is
    // touched.
    cache->m_isContinuousAxis = data.m_dataType != CqChartDataType::String && data.m_hasFixedRange
        && property.getDataStyle() == CqChartDataStyle::Continuous;
    if (!cache->m_isContinuousAxis)
        return;
    loadScale(*cache, data);
    CqAxisChartAxisCacheData* const values = obtainAxisCacheData(m_yAxisProperty.get());
    if (!values)
        return;
    // Null when no value axis data has been singled out; the y cache then keeps what
    // reloadChartCacheData loaded, and the sums come from the data of all y values.
    const CqAxisChartDataUserAxisData* const chosen = user->getChosenYAxisUserData();
    if (chosen)
        loadCacheData(*values, *chosen, type); // no others show
    const auto ranges = valueOf((chosen ? chosen : user->getYAxisUserData())->m_sumRanges, type);
    if (ranges.empty() || !canStack(m_yAxisProperty.get()))
        return;
    // Starting at 0 keeps zero within the range even if all sums lie on one side. With sums from
    // -2 to 5, 0 to 9 and 0 to 20 and two shown values, the result is -2 to 9; the third is left
    // out.
    values->m_minValue = values->m_maxValue = 0.0;
    for (const auto& [low, high] : ranges | std::views::take(shownValues)) {
        values->m_minValue = std::min(values->m_minValue, low);
        values->m_maxValue = std::max(values->m_maxValue, high);
    }
}

void CqXYAxisChart::reloadChartCacheData()
{
    // Resetting comes before the check for a user, so that a chart that has lost its data does not
    // keep the old scale.
    for (CqAxisProperty* property : getAxisProperties())
        *obtainAxisCacheData(property) = {};
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    if (!user)
        return;
    CqAxisChartAxisCacheData* const x = obtainAxisCacheData(m_xAxisProperty.get());
    CqAxisChartAxisCacheData* const y = obtainAxisCacheData(m_yAxisProperty.get());
    if (x && y) {
        const CqAxisChartDataUserAxisData& data = *user->getYAxisUserData();
        // The first type in the index map supplies the y range here; loadContinuousXAxis may
        // replace it with that of another type.
        if (!data.m_valueIndexes.empty())
            loadCacheData(*y, data, data.m_valueIndexes.begin()->first);
        y->m_isContinuousAxis = true;
        y->m_hasNumberData = true;
        loadXAxisCacheData(*x, *user->getXAxisUserData());
    }
    syncValueVisibleMap();
}

/// The next round number, 1, 2 or 5 times a power of ten: the nearest one, or one that is not
/// below the value.
double CqXYAxisChart::_calculateSuitableRange(double value, bool isRounded)
{
    // Needs a value above zero, since the logarithm has no finite result at 0. updateScale sees to
    // that in its round helper. For 250 the power is 100 and the fraction 2.5, which gives 200
    // when rounded and 500 otherwise.
    const double power = std::pow(10.0, std::floor(std::log10(value)));
    const double fraction = value / power;
    if (isRounded)
        return power * (fraction <= 1.5 ? 1.0 : fraction <= 3.0 ? 2.0 : fraction <= 7.0 ? 5.0 : 10.0);
    return power * (fraction <= 1.0 ? 1.0 : fraction <= 2.0 ? 2.0 : fraction <= 5.0 ? 5.0 : 10.0);
}

bool CqXYAxisChart::calculateSuitableMinMaxIfNumberData(CqAxisProperty*)
{
    // The answer does not depend on the property. updateScale uses it to decide on round ends and
    // on counting ticks from zero.
    return true;
}

// True only if the scale has been worked out anew; a cache that is up to date is left alone, so
// repeated calls cost little.
bool CqXYAxisChart::updateAxisCacheData(CqAxisProperty* property, CqAxisChartAxisCacheData* cache)
{
    if (!property || !cache || !cache->m_needsUpdate)
        return false;
    if (cache->m_isContinuousAxis) {
        updateContinuousRange(*property, *cache);
    } else {
        // Category i fills the slot from i to i + 1, so three categories make an axis from 0 to 3
        // with ticks at 1, 2 and 3.
        cache->m_axisTickInterval = 1.0;
        cache->m_axisMinValue = 0.0;
        cache->m_axisMaxValue = static_cast<double>(cache->m_categoryCount);
    }
    cache->m_needsUpdate = false; // not before: the host may have thrown
    return true;
}

void CqXYAxisChart::updateContinuousRange(CqAxisProperty& property, CqAxisChartAxisCacheData& cache)
{
    const bool isStacked = canStack(&property) && property.getIsStacked();
    // With 100 percent stacking the scale is worked out twice. The first pass runs on the real
    // figures, and its interval is saved in m_figureInterval before the second pass overwrites
    // ends and interval with those of the percentages. Otherwise m_figureInterval stays 0.
    updateScale(property, cache, isStacked, false);
    cache.m_figureInterval = 0.0;
    if (isStacked && property.getIs100PercentStacked()) {
        cache.m_figureInterval = cache.m_axisTickInterval;
        updateScale(property, cache, isStacked, true);
    }
}

void CqXYAxisChart::updateScale(CqAxisProperty& property, CqAxisChartAxisCacheData& cache, bool isStacked,
                                bool isPercentage)
{
    // Percentages have the fixed ends 0 and 100, so they never count as automatic, whatever the
    // property says.
    const bool isAuto = property.getAutoAxisRange() && !isPercentage;
    const bool wantsRoundNumbers = calculateSuitableMinMaxIfNumberData(&property);
    const bool isSuitable = isAuto && wantsRoundNumbers;
    const double dataMin = isStacked ? cache.m_minStackedValue : cache.m_minValue;
    const double dataMax = isStacked ? cache.m_maxStackedValue : cache.m_maxValue;
    double min = 0.0;
    double max = 100.0;
    // The property has the last word on the ends; the data extremes are only what it is given to
    // start from.
    if (!isPercentage)
        std::tie(min, max) = property.updateRange(dataMin, dataMax);
    // Ends in reverse order count as a range without length instead of a negative one.
    double range = std::max(max - min, 0.0);
    const CqChartDataFormat* const format = isPercentage ? nullptr : obtainNumberFormat(property);
    const double least = isAuto ? cqTolerance : 0.0; // data may only have what rounding has left
    // Rounds in the unit of the number format and returns to plain values. For 0 to 250 seconds
    // told in minutes, the unit is 6: the range becomes 300, a quarter of it is 75, 75 / 6 = 12.5
    // rounds to 10, and the step is 60.
    const auto round = [least, unit = obtainRoundUnit(format)](double value, bool isRounded) {
        return value > least ? _calculateSuitableRange(value / unit, isRounded) * unit : 0.0;
    };
    // Only the length used for choosing a step is rounded up; min and max keep their exact values
    // until the step is known.
    if (isSuitable)
        range = round(range, false);

    // Concerns ends set by the host with zero between or on them. They must stay where they are,
    // so the ticks are laid out from zero instead of from the first end.
    const bool countsFromZero = !isAuto && wantsRoundNumbers && format && min <= 0.0 && max >= 0.0
        && hasAutomaticSteps(property, cache);
    // Or 0 would stand alone.
    const double longest = countsFromZero ? std::max(-min, max) : std::numeric_limits<double>::infinity();
    // Five ticks enclose four steps, hence the minus one. For ends -5 and 5 with two possible
    // ticks the step would be 10, longer than either side of zero, so half of the side, 2.5, is
    // rounded to 2 instead.
    const auto intervalFor = [=](int tickCount) {
        if (tickCount <= 1)
            return range;
        const double interval = round(range / (tickCount - 1), true);
        return interval > longest ? round(longest / 2.0, true) : interval;
    };
    // Nobody sees more ticks than this, and all of them would be worked out.
    const auto limited = [range, intervalFor](double interval) {
        return range / interval > CqAxisChartAxisCacheData::maxTickCount ? intervalFor(usualTickCount)
                                                                         : interval;
    };
    // A fixed distance from the data goes before the number of ticks that have room.
    double automatic = cache.m_fixedTickInterval > 0.0 ? cache.m_fixedTickInterval
                                                       : intervalFor(property.getAxisPossibleTickCount());
    // A range without length gives the interval 0, and the 1.0 keeps the divisions by the step
    // below from dividing by zero.
    automatic = automatic > least ? limited(automatic) : 1.0;
    if (format && !(cache.m_fixedTickInterval > 0.0)) {
        // Ticks that are closer would read "0, 0, 1".
        const double smallest = format->obtainSmallestStep();
        // With ends of the host the smallest step is capped at the length of the axis. From 0 to
        // 0.5 with a smallest step of 1, the step is 0.5, so that a second tick still fits.
        automatic = std::max(automatic, isSuitable || max <= min ? smallest : std::min(smallest, max - min));
    }
    const double custom = isPercentage ? property.getCustomAxisTickIntervalFor100PercentStacked()
                                       : property.getCustomAxisTickInterval();
    // The host's own interval counts only with automatic ticks switched off and a value above
    // zero. It passes through the same limit on the number of ticks.
    double interval = !property.getAutoAxisTicks() && custom > 0.0 ? limited(custom) : automatic;

    if (isSuitable) {
        // A step beyond the range would leave most of the plot empty.
        const double step = interval <= max - min ? interval : automatic;
        // Moves both ends outwards to whole steps: -12 to 37 with a step of 10 becomes -20 to 40.
        // The tolerance keeps a quotient such as 3.0000000001, which is only a rounding error,
        // from adding an empty step.
        min = std::floor(min / step + cqTolerance) * step;
        max = std::ceil(max / step - cqTolerance) * step;
    }
    // Compared with the ends after rounding, as these may have made room for an interval that was
    // too long for the data.
    if (max > min && interval > (max - min) * (1.0 + cqTolerance))
        interval = automatic; // or only the first tick would lie on the axis
    const bool hasValues = !cache.m_minValues.empty() && !cache.m_isWithoutData;
    // If both ends are 7 and the interval is 1, the axis runs from 7 to 8. Without values the ends
    // stay equal.
    if (min == max && hasValues)
        max = min + interval; // an axis without a length has them all at its far end

    // The results go into fields of their own and leave the data extremes alone, so a second pass
    // for percentages starts from unchanged data.
    cache.m_axisMinValue = min;
    cache.m_axisMaxValue = max;
    cache.m_axisTickInterval = interval;
    // Ends of the host may be any numbers: -5 to 5 would read "-5 -3 -1 1 3 5".
    cache.m_hasTickAtZero = countsFromZero && (property.getAutoAxisTicks() || interval != custom);
}

void CqXYAxisChart::updateAxesAndTickLabelViews(CqAxis* axis, CqAxisTickLabelView* view,
                                                CqAxisProperty* property, CqAxisChartAxisCacheData* cache)
{
    if (!cache || !axis)
        return;
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    // A continuous x axis never holds text, so data that is not a number must be dates or times
    // here.
    const bool hasDates = property && property == m_xAxisProperty.get() && cache->m_isContinuousAxis && user
        && user->getXAxisUserData()->m_dataType != CqChartDataType::Number;
    // A distance given by the data or the host asks for even ticks. m_ticks then stays empty,
    // which is the sign for the tick callbacks to use the interval.
    const bool hasHostsDistance = cache->m_fixedTickInterval > 0.0
        || (hasDates && !property->getAutoAxisTicks() && property->getCustomAxisTickInterval() > 0.0);
    // Here and not with the range: chart kinds of hosts may work that out themselves.
    cache->m_ticks =
        hasDates && !hasHostsDistance ? CqDateTicks(getDataUser(), *cache).obtain() : std::vector<double>();
    axis->setMinValue(cache->m_axisMinValue);
    axis->setMaxValue(cache->m_axisMaxValue);
    // Categories have slots, and stand in the middle of them.
    axis->setShiftHalfValueSpacing(!cache->m_isContinuousAxis);
    if (cache->m_isContinuousAxis) {
        axis->setMinValueSpacing(-1.0);
        axis->setTrailingSpacings(0.0);
    } else {
        spaceCategories(*axis);
    }
    // The reloads come last: ends, spacings and m_ticks have to be in place, because the view's
    // callbacks take count and positions from the cache.
    axis->reloadData();
    if (view)
        view->reloadData();
}

// Ticks.

int CqXYAxisChart::axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView* view)
{
    // Count and axisTickLabelViewObtainTick must choose their source by the same tests in the same
    // order: category slots, distinct x values of the provider, listed ticks, even ticks. If only
    // one of them changes, indexes and positions no longer match.
    CqAxisProperty* const property = view->getAxis()->getAxisProperty();
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(property);
    if (!cache || !obtainPreparedUser())
        return 0;
    if (!cache->m_isContinuousAxis)
        return cqClampToInt(static_cast<long long>(cache->m_categoryCount));
    if (property == m_xAxisProperty.get() && cache->m_settingFlag2) {
        const CqProviderUse use(getDataUser());
        auto* const provider = use.as<CqAxisChartDataProvider>();
        return provider ? cqClampToInt(
                   static_cast<long long>(cqDataCount(provider->obtainUniqueXValueCount(getDataUser()))))
                        : 0;
    }
    return cache->m_ticks.empty() ? cache->obtainEvenTickCount() : static_cast<int>(cache->m_ticks.size());
}

double CqXYAxisChart::axisTickLabelViewObtainTick(CqAxisTickLabelView* view, int index)
{
    CqAxisProperty* const property = view->getAxis()->getAxisProperty();
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(property);
    if (!cache || !obtainPreparedUser())
        return 0.0;
    // Index 0 gives 1.0, and axisTickLabelViewObtainTickLabel subtracts that 1 again to find the
    // category.
    if (!cache->m_isContinuousAxis)
        return index + 1.0; // the end of the category's slot
    if (property == m_xAxisProperty.get() && cache->m_settingFlag2) {
        const CqProviderUse use(getDataUser());
        auto* const provider = use.as<CqAxisChartDataProvider>();
        return provider ? provider->obtainUniqueXValueLabel(getDataUser(), index) : 0.0;
    }
    // A negative index becomes a huge number here and so falls through to the even ticks, as does
    // any index when m_ticks is empty.
    const auto place = static_cast<std::size_t>(index);
    return place < cache->m_ticks.size() ? cache->m_ticks[place] : cache->obtainEvenTick(index);
}

CqAxisProperty* CqXYAxisChart::obtainStackingProperty(CqAxisProperty* valueAxisProperty)
{
    // The value axis answers for its own stacking. The label text asks through this method, so the
    // 100 percent setting is read from the property returned here.
    return valueAxisProperty;
}

bool CqXYAxisChart::canStack(const CqAxisProperty*)
{
    return true;
}

void CqXYAxisChart::axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                                     std::string& text)
{
    CqAxisProperty* const property = view->getAxis()->getAxisProperty();
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(property);
    if (!cache || !obtainPreparedUser())
        return;
    // A value axis without a format leaves the text as it came in, unless it shows percentages.
    if (property != m_xAxisProperty.get()) {
        const CqChartDataFormat* const format = obtainAxisDataFormats(property);
        if (canStack(property) && isStackedTo100(*obtainStackingProperty(property)))
            text = formatPercentage(value, format);
        else if (format)
            text = format->formatNumberInSteps(value, cache->m_axisTickInterval, cache->obtainFirstTick());
    } else if (cache->m_isContinuousAxis) {
        text = obtainContinuousXTickText(*cache, value);
    } else if (value >= 1.0 && value <= static_cast<double>(cache->m_categoryCount)) {
        text = obtainDimensionDataLabelForIndexPath({static_cast<std::size_t>(std::floor(value - 1.0))});
    }
}

std::size_t CqXYAxisChart::axisTickLabelViewObtainCoreLength(CqAxisTickLabelView* view, double value,
                                                             const std::string& text)
{
    const std::size_t firstLetter = CqAxisChart::axisTickLabelViewObtainCoreLength(view, value, text);
    CqAxisProperty* const property = view->getAxis()->getAxisProperty();
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(property);
    const CqChartDataFormat* const format = obtainAxisDataFormats(property);
    // Number data counts as a figure even if its text holds letters, such as a unit; other text
    // only if it has none.
    const bool isFigure = cache && (cache->m_hasNumberData || std::ranges::none_of(text, isLetter));
    if (!isFigure || !format)
        return firstLetter;
    // The cache is not null here, since isFigure is false without one. Categories of number data
    // with a fixed range are labelled with two ends, and measuring the whole text would count both
    // as one figure.
    const bool isRange = property == m_xAxisProperty.get() && cache->m_hasNumberData && cache->m_hasFixedRange
        && !cache->m_isContinuousAxis;
    return std::max(firstLetter, format->obtainFigureLength(isRange ? firstEnd(text, rangeSign) : text));
}

double CqXYAxisChart::axisTickLabelViewObtainSecondsPerTick(CqAxisTickLabelView* view)
{
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(m_xAxisProperty.get());
    CqChartDataUser* const user = obtainPreparedUser();
    const CqProviderUse provider(user);
    // Zero stands for no duration: on other axes, without a provider, and when several categories
    // are grouped under one label, where a tick no longer matches one category.
    if (view->getAxis()->getAxisProperty() != m_xAxisProperty.get() || !cache || !provider
        || cache->m_groupLength > 1)
        return 0.0;
    // Each branch yields a name for place i: a continuous axis converts the tick's position to a
    // date and time, categories with a fixed range convert their number, and the rest already have
    // a name.
    const auto nameOf = [&](std::size_t i) {
        if (cache->m_isContinuousAxis)
            return provider->obtainDimensionDataAsDateTime(user, axisTickLabelViewObtainTick(view, i));
        if (cache->m_hasNumberData && cache->m_hasFixedRange)
            return provider->obtainDimensionDataAsDateTime(user,
                                                           provider->obtainDimensionDataAsNumber(user, {i}));
        return provider->obtainDimensionData(user, {i});
    };
    // Has to fit the branch used by nameOf: ticks on a continuous axis, categories otherwise.
    const std::size_t count = cache->m_isContinuousAxis
        ? axisTickLabelViewObtainTickLabelCount(view)
        : cqDataCount(provider->obtainDimensionDataCount(user, 0));
    return CqCategoryDuration::ofNames(count, nameOf, provider->obtainDimensionDataType(user, 0),
                                       provider->obtainDimensionAggregateType(user, 0))
        .seconds();
}

void CqXYAxisChart::tellTickLabelsTheirMeaning()
{
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    for (const auto& [axis, view] : obtainAxesAndAxisTickLabelViews()) {
        const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(axis->getAxisProperty());
        if (!view || !cache || !user)
            continue;
        // Value axes always carry numbers. On the x axis a ranking or grouped categories are
        // passed on as text, so that their labels are not taken for points on a number or time
        // scale.
        CqChartDataType type = CqChartDataType::Number;
        if (axis->getAxisProperty() == m_xAxisProperty.get())
            type = cache->m_isRanking || cache->m_groupLength > 1 ? CqChartDataType::String
                                                                  : user->getXAxisUserData()->m_dataType;
        const bool areRanges = cache->m_hasFixedRange && !cache->m_isContinuousAxis;
        view->setMeaning(type, cache->m_isContinuousAxis, areRanges);
        view->setGroups(cache->m_firstGroupEnd, cache->m_groupLength);
    }
}

/// Null for dates and times.
const CqChartDataFormat* CqXYAxisChart::obtainNumberFormat(CqAxisProperty& property) const
{
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    // Without a number format updateScale uses 1 as its unit, sets no smallest step and does not
    // count from zero.
    const bool hasNumbers = &property != m_xAxisProperty.get()
        || (user && user->getXAxisUserData()->m_dataType == CqChartDataType::Number);
    return hasNumbers ? obtainAxisDataFormats(&property) : nullptr;
}

std::string CqXYAxisChart::obtainContinuousXTickText(const CqAxisChartAxisCacheData& cache, double value)
{
    // Percentages are settled before the provider is asked, so they have a text even without one;
    // the other cases return an empty text then.
    if (isStackedTo100(*m_xAxisProperty))
        return formatPercentage(value, m_xAxisDataFormat);
    CqChartDataUser* const user = getDataUser();
    const CqProviderUse provider(user);
    if (!provider)
        return {};
    const CqChartDataType type = provider->obtainDimensionDataType(user, 0);
    const CqChartAggregateType aggregate = provider->obtainDimensionAggregateType(user, 0);
    // Numbers leave here, so the aggregate below matters for dates and times only. The interval
    // and the first tick go along because the text is formatted for the whole row of steps, not
    // for one value alone.
    if (type == CqChartDataType::Number)
        return m_xAxisDataFormat->formatNumberInSteps(value, cache.m_axisTickInterval,
                                                      cache.obtainFirstTick());
    // Relies on the order of the enumeration: the aggregates for parts of a cycle have to stay in
    // one block between these two.
    if (aggregate >= CqChartAggregateType::QuarterOfYear
        && aggregate <= CqChartAggregateType::SecondOfMinute) {
        // The tick is a part number and not a moment, so it is wrapped into its cycle and cut to a
        // whole number before it is formatted; 3.7 within the cycle reads as part 3.
        const int part = cqTruncToInt(cqWrapIntoCycle(value, aggregate, cache.m_maxValue));
        return m_xAxisDataFormat->formatDateTime(std::to_string(part), type, aggregate);
    }
    return cqFormatMoment(*m_xAxisDataFormat, provider->obtainDimensionDataAsDateTime(user, value), type,
                          aggregate);
}
