#include "charts/axis/CqDateTicks.h"

#include "chart/CqChartMoment.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "foundation/CqRounding.h"

#include <algorithm>
#include <cmath>

namespace
{

/// By which part of their width categories may differ that count as equally wide, such as months.
constexpr double widthTolerance = 0.15;

} // namespace

CqDateTicks::CqDateTicks(CqChartDataUser* user, const CqAxisChartAxisCacheData& axis) : m_axis(axis)
{
    const CqAxisChartDataSource data(user);
    if (!data)
        return;
    readCategories(data);
    if (!m_categories.empty())
        measureCategories();
    if (m_commonWidth > 0.0)
        measureDuration(data);
}

std::vector<double> CqDateTicks::obtain()
{
    m_ticks.clear();
    if (m_categories.empty())
        return {};
    if (m_commonWidth > 0.0)
        addInSteps();
    else
        addAtEqualDistances();
    moveFirstIntoView();
    return m_ticks;
}

/// Those in view, as the host knows them.
void CqDateTicks::readCategories(const CqAxisChartDataSource& data)
{
    for (const std::size_t index :
         data->obtainDimensionDataAsIndexRange(data.user(), m_axis.m_axisMinValue, m_axis.m_axisMaxValue)) {
        const Category category{data->obtainDimensionDataAsNumber(data.user(), {index}),
                                data->obtainDimensionDataAsRangeDifference(data.user(), {index})};
        if (std::isfinite(category.start) && category.width > 0.0)
            m_categories.push_back(category);
    }
    std::ranges::sort(m_categories, {}, &Category::start);
}

void CqDateTicks::measureCategories()
{
    const auto [least, most] = std::ranges::minmax(m_categories, {}, &Category::width);
    if (most.width > least.width * (1.0 + widthTolerance))
        return;
    double sum = 0.0;
    for (const Category& category : m_categories)
        sum += category.width;
    m_commonWidth = sum / static_cast<double>(m_categories.size());
    m_widest = most.width;
}

/// Hosts count in days, seconds or whatever they like: only the dates tell.
void CqDateTicks::measureDuration(const CqAxisChartDataSource& data)
{
    const CqChartDataType type = data->obtainDimensionDataType(data.user(), 0);
    const CqChartAggregateType aggregate = data->obtainDimensionAggregateType(data.user(), 0);
    const auto secondsAt = [&](double place) {
        const std::string text = data->obtainDimensionDataAsDateTime(data.user(), place);
        return cqSecondsOf(cqReadMoment(text, type, aggregate), aggregate);
    };
    const auto [start, width] = m_categories.front();
    const double part = cqSecondsOfPart(aggregate); // of these, hosts give nothing but the number
    m_duration = CqCategoryDuration(part > 0.0 ? part * width : secondsAt(start + width) - secondsAt(start));
}

/// From one tick to the next, in categories: the round number that is nearest to what the axis wants.
double CqDateTicks::obtainStep() const
{
    constexpr double most = 1e6;
    const double wanted = std::max(m_axis.m_axisTickInterval / m_commonWidth, 1.0);
    if (!m_duration.isKnown() || !(wanted < most))
        return std::round(wanted);
    auto below = static_cast<long long>(std::floor(wanted));
    while (below > 0 && !m_duration.isRoundOnScale(below))
        --below;
    const auto farthest = static_cast<long long>(wanted * 3.0);
    auto above = static_cast<long long>(std::ceil(wanted));
    while (above <= farthest && !m_duration.isRoundOnScale(above))
        ++above;
    if (above > farthest)
        return below > 0 ? static_cast<double>(below) : std::round(wanted);
    const bool isBelowNearer =
        below > 0 && wanted - static_cast<double>(below) < static_cast<double>(above) - wanted;
    return static_cast<double>(isBelowNearer ? below : above);
}

/// Of the category there. Where several in a row are missing, their beginnings are a guess: too early, they would
/// have the name of the one before.
double CqDateTicks::findBeginning(double place) const
{
    const double trace = m_axis.m_axisTickInterval * 1e-6; // as far as rounding may have missed
    const double reached = place + trace;
    const auto next = std::ranges::upper_bound(m_categories, reached, {}, &Category::start);
    if (next == m_categories.begin())
        return place;
    const auto [start, width] = next[-1];
    const double end = start + width;
    const double missing = std::max(width, m_widest);
    const double beginning = reached < end ? start : end + std::floor((reached - end) / missing) * missing;
    return beginning <= reached ? beginning : place; // what the host says may be beyond all bounds
}

void CqDateTicks::addInSteps()
{
    const double count = obtainStep();
    const double end = m_axis.m_axisMaxValue - m_commonWidth * widthTolerance;
    double tick = findBeginning(m_axis.m_axisMinValue);
    while (tick < end && add(tick)) {
        const double next = tick + (count + 0.5) * m_commonWidth; // within the nearest one
        tick = next < m_categories.front().start ? tick + count * m_widest : findBeginning(next);
    }
}

void CqDateTicks::addAtEqualDistances()
{
    for (int i = 0; i < m_axis.obtainEvenTickCount(); ++i)
        add(findBeginning(m_axis.obtainEvenTick(i)));
}

/// False when there is one already.
bool CqDateTicks::add(double tick)
{
    const bool isNew = m_ticks.empty() || tick > m_ticks.back();
    if (isNew)
        m_ticks.push_back(tick);
    return isNew;
}

/// Of a category that the scale cuts, it is at the beginning of the scale, unless the next one is close there.
void CqDateTicks::moveFirstIntoView()
{
    if (m_ticks.empty() || m_ticks.front() >= m_axis.m_axisMinValue)
        return;
    m_ticks.front() = m_axis.m_axisMinValue;
    if (m_ticks.size() > 1 && m_ticks[1] - m_ticks[0] < m_axis.m_axisTickInterval * 0.5)
        m_ticks.erase(m_ticks.begin());
}
