/*
 * Works out the time between neighbouring categories from their names, and which multiples of it
 * are round. `ofNames` turns names into moments, moments into seconds with `cqSecondsOf`, and
 * takes the shortest distance if at most one other differs. Distances are compared as
 * `CqCategoryDuration`, which rounds to whole seconds or, from 28 days on, to whole months, so
 * that months of unequal length count as the same. `roundUp` searches for a round count with the
 * help of `isRoundOnScale`.
 */
#include "chart/CqCategoryDuration.h"

#include "chart/CqChartMoment.h"
#include "foundation/CqRounding.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

namespace
{

constexpr long long minute = 60; // seconds
constexpr long long hour = 60 * minute;
constexpr long long day = 24 * hour;
constexpr double month = 365.2425 / 12.0 * day; // on average
constexpr long long year = 12;                  // months

using Part = std::optional<int> CqChartMoment::*;

// Aggregates that start over, such as the hour of a day: the number times `seconds` is the place
// of a moment. Types without a row go through `obtainSeconds`.
constexpr struct
{
    CqChartAggregateType type;
    double seconds;
    Part part; ///< where the number is, unless it is all of the text
} parts[] = {
    {CqChartAggregateType::QuarterOfYear, 3 * month, &CqChartMoment::minute},
    {CqChartAggregateType::MonthOfYear, month, &CqChartMoment::month},
    {CqChartAggregateType::WeekOfYear, 7 * day, &CqChartMoment::second},
    {CqChartAggregateType::DayOfWeek, day, &CqChartMoment::day},
    {CqChartAggregateType::DayOfMonth, day, &CqChartMoment::day},
    {CqChartAggregateType::HourOfDay, hour, &CqChartMoment::hour},
    {CqChartAggregateType::MinuteOfHour, minute, &CqChartMoment::minute},
    {CqChartAggregateType::SecondOfMinute, 1, &CqChartMoment::second},
};

const auto* findPart(CqChartAggregateType type)
{
    const auto* const part = std::ranges::find(parts, type, [](const auto& row) { return row.type; });
    return part == std::end(parts) ? nullptr : part;
}

/// Whether a duration is a part of the next larger unit, and consists of whole smaller ones.
bool isPartOfUnit(long long seconds)
{
    constexpr long long units[] = {1, minute, hour, day};
    // 900 s are whole minutes and a quarter of an hour, so they pass; 5400 s are more than an hour
    // but no whole hours, so they fail. Zero must not come here, as it would be a divisor;
    // `isRoundOnScale` answers for it before.
    for (std::size_t i = 1; i < std::size(units); ++i)
        if (seconds % units[i - 1] == 0 && units[i] % seconds == 0)
            return true;
    return false;
}

/// Quarters and weeks stand where a moment has minutes and seconds.
long long obtainSeconds(const CqChartMoment& moment, CqChartAggregateType aggregate)
{
    using namespace std::chrono;
    const bool isQuarter = aggregate == CqChartAggregateType::Quarter && moment.minute && !moment.month;
    const bool isWeek = aggregate == CqChartAggregateType::Week && moment.second && !moment.month;
    // Quarter 3 begins in month 3 * 3 - 2 = 7. Missing parts fall back to January 1, 1970, so a
    // plain time counts from 0.
    const int firstMonth = isQuarter ? *moment.minute * 3 - 2 : moment.month.value_or(1);
    const sys_days date = std::chrono::year(moment.year.value_or(1970)) / firstMonth / moment.day.value_or(1);
    const long long days = date.time_since_epoch().count();
    if (isQuarter || isWeek)
        return (days + (isWeek ? *moment.second * 7 : 0)) * day;
    const long long seconds =
        moment.hour.value_or(0) * hour + moment.minute.value_or(0) * minute + moment.second.value_or(0);
    // The sign belongs to the time alone: a negative 1:30 without a date gives -5400.
    return days * day + (moment.isNegative ? -seconds : seconds);
}

/// Hosts may have dates and times as plain texts.
CqChartDataType findTypeOfText(const std::string& name)
{
    const CqChartMoment moment = cqReadMoment(name, CqChartDataType::DateTime, CqChartAggregateType::None);
    return moment.year && !moment.isNone() ? CqChartDataType::DateTime : CqChartDataType::Time;
}

/// From each moment to the next, in seconds; infinity where one of both is none. Of a clock, times go on behind
/// midnight.
std::vector<double> listDistances(const std::vector<CqChartMoment>& moments,
                                  CqChartAggregateType aggregateType)
{
    std::vector<double> distances;
    for (std::size_t i = 1; i < moments.size(); ++i) {
        const CqChartMoment &first = moments[i - 1], &second = moments[i];
        double distance = cqSecondsOf(second, aggregateType) - cqSecondsOf(first, aggregateType);
        // From 23:00 to 1:00 is -22 hours, which rounds to -1 day; taking that off gives 2 hours.
        if (!first.year && std::abs(distance) < day)
            distance -= std::round(distance / day) * day;
        const bool isKnown = !first.isNone() && !second.isNone();
        distances.push_back(isKnown ? distance : std::numeric_limits<double>::infinity());
    }
    return distances;
}

} // namespace

CqCategoryDuration::CqCategoryDuration(double seconds)
{
    constexpr double shortestMonth = 28.0 * day;
    if (!std::isfinite(seconds))
        return;
    // 28 to 31 days are 0.92 to 1.02 average months and all round to 1, while 365 days give 12.
    if (seconds >= shortestMonth)
        m_months = cqRoundToInt(seconds / month);
    else
        m_seconds = cqRoundToInt(std::max(seconds, 0.0));
}

CqCategoryDuration CqCategoryDuration::ofNames(std::size_t count,
                                               const std::function<std::string(std::size_t)>& nameOf,
                                               CqChartDataType type, CqChartAggregateType aggregateType)
{
    constexpr std::size_t enough = 50; // each is a question to the host
    if (type == CqChartDataType::Number || count < 2)
        return {};
    // The first name decides for all.
    if (type == CqChartDataType::String)
        type = findTypeOfText(nameOf(0));
    std::vector<CqChartMoment> moments;
    int otherNames = 0;
    for (std::size_t i = 0; i < std::min(count, enough); ++i) {
        moments.push_back(cqReadMoment(nameOf(i), type, aggregateType));
        otherNames += moments.back().isNone();
        if (otherNames > 1) // more than a total: the others would tell nothing
            return {};
    }

    const std::vector<double> distances = listDistances(moments, aggregateType);
    // There are at least two moments here, so the list isn't empty. The sign is kept: in falling
    // order the shortest distance is negative, and the others are turned round with it below. A
    // step against the order then ends up negative and counts as 0 seconds.
    const double shortest =
        *std::ranges::min_element(distances, {}, [](double distance) { return std::abs(distance); });
    const CqCategoryDuration duration(std::abs(shortest));
    const auto others = std::ranges::count_if(distances, [&](double distance) {
        return CqCategoryDuration(shortest < 0.0 ? -distance : distance) != duration;
    });
    // One exception is allowed, such as a total at the end, whose distance is infinite. In the
    // middle, a name without a moment spoils two distances, and the duration stays unknown.
    return others > 1 ? CqCategoryDuration() : duration;
}

double CqCategoryDuration::seconds() const
{
    return static_cast<double>(m_seconds) + static_cast<double>(m_months) * month;
}

CqCategoryDuration CqCategoryDuration::times(long long count) const
{
    CqCategoryDuration all;
    all.m_seconds = m_seconds * count;
    all.m_months = m_months * count;
    return all;
}

long long CqCategoryDuration::roundUp(long long count, long long most) const
{
    // For ten-minute categories and a count of 4, 40 and 50 minutes don't divide an hour but 60
    // do, so the result is 6 if `most` allows it. Any whole number of years will do here, even 3,
    // which `isRoundOnScale` refuses. Without a hit, the count stays as it was.
    const auto isRound = [this](long long number) {
        return isRoundOnScale(number) || (m_months > 0 && number * m_months % year == 0);
    };
    for (long long number = count; isKnown() && number <= std::min(2 * count, most); ++number)
        if (isRound(number))
            return number;
    return count;
}

bool CqCategoryDuration::isRoundOnScale(long long count) const
{
    if (m_months == 0) {
        const long long seconds = count * m_seconds;
        return seconds % day == 0 || isPartOfUnit(seconds);
    }
    const long long months = count * m_months;
    if (months % year != 0)
        return year / 2 % months == 0; // a quarter of a year, but no third
    long long years = months / year;
    // Drops the zeros: 20 years become 2 and pass, 25 stay and fail.
    while (years % 10 == 0)
        years /= 10;
    return years == 1 || years == 2 || years == 5;
}

double cqSecondsOf(const CqChartMoment& moment, CqChartAggregateType aggregateType)
{
    if (const auto* const part = findPart(aggregateType))
        return moment.valueOf(moment.*part->part, 0) * part->seconds;
    return static_cast<double>(obtainSeconds(moment, aggregateType));
}

double cqSecondsOfPart(CqChartAggregateType aggregateType)
{
    // Types without a row in `parts` give 0.
    const auto* const part = findPart(aggregateType);
    return part ? part->seconds : 0.0;
}
