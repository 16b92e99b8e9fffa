#include "charts/axis/CqCategoryOrder.h"

#include "chart/CqChartMoment.h"
#include "chart/CqChartValueText.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

namespace
{

constexpr double hour = 3600.0; // seconds
constexpr double day = 24.0 * hour;

/// Year, month and day, and the seconds of the day.
using Moment = std::pair<std::array<int, 3>, double>;

template<class Name>
bool isSortedEitherWay(const std::vector<Name>& names)
{
    return std::ranges::is_sorted(names) || std::ranges::is_sorted(names, std::ranges::greater());
}

/// Nothing where one of the names is none, or a number alone, such as a minute of the hour.
std::optional<std::vector<Moment>> readMoments(const std::vector<std::string>& names, CqChartDataType type,
                                               CqChartAggregateType aggregateType)
{
    std::vector<Moment> moments;
    for (const std::string& name : names) {
        const CqChartMoment read = cqReadMoment(name, type, aggregateType);
        const bool isHour = aggregateType == CqChartAggregateType::HourOfDay;
        if (read.isNone() || (!isHour && !read.year && !read.hour))
            return std::nullopt;
        if (isHour) {
            moments.push_back({{}, read.valueOf(read.hour, 0) * hour});
            continue;
        }
        // Quarters and weeks stand where minutes and seconds do.
        const double time = read.hour.value_or(0) * hour + read.minute.value_or(0) * 60.0
            + read.second.value_or(0) + cqLeadingFiniteNumber("0." + read.fraction).value_or(0.0);
        moments.push_back({{read.year.value_or(0), read.month.value_or(0), read.day.value_or(0)},
                           read.isNegative ? -time : time});
    }
    return moments;
}

/// Each at most half a day after the one before it, as on a clock: a forecast may pass midnight several times. The
/// latest may also come first.
bool goOnBehindMidnight(const std::vector<Moment>& times)
{
    const auto isOfDay = [](const Moment& time) { return time.second >= 0.0 && time.second <= day; };
    if (!std::ranges::all_of(times, isOfDay)) // durations
        return false;
    return std::ranges::any_of(std::array{1.0, -1.0}, [&times](double direction) {
        const auto isTooFar = [direction](const Moment& former, const Moment& next) {
            const double step = (next.second - former.second) * direction;
            return step - std::floor(step / day) * day > day / 2.0;
        };
        return std::ranges::adjacent_find(times, isTooFar) == times.end();
    });
}

} // namespace

bool cqAreInAnyOrder(std::size_t count, const std::function<std::string(std::size_t)>& nameOf,
                     CqChartDataType type, CqChartAggregateType aggregateType)
{
    constexpr std::size_t few = 10;
    std::vector<std::string> names;
    for (std::size_t i = 0; i < std::min(count, few); ++i)
        names.push_back(nameOf(i));
    const bool areMoments = type != CqChartDataType::String && type != CqChartDataType::Number;
    if (const auto moments = areMoments ? readMoments(names, type, aggregateType) : std::nullopt) {
        const bool areTimes =
            type == CqChartDataType::Time || aggregateType == CqChartAggregateType::HourOfDay;
        return !isSortedEitherWay(*moments) && !(areTimes && goOnBehindMidnight(*moments));
    }
    std::vector<std::pair<double, std::string>> texts; // names of a year begin with the same number
    for (const std::string& name : names)
        texts.emplace_back(cqLeadingFiniteNumber(name).value_or(0.0), name);
    return !isSortedEitherWay(texts);
}
