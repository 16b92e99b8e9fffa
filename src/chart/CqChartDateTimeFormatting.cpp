#include "chart/CqChartDateTimeFormatting.h"

#include "chart/CqCalendarWords.h"
#include "chart/CqCategoryDuration.h"
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartMoment.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <string_view>

namespace
{

// What a value carries.

enum Part : unsigned
{
    Year = 1 << 0,
    Quarter = 1 << 1,
    Month = 1 << 2,
    Weekday = 1 << 3,
    Week = 1 << 4,
    Day = 1 << 5,
    Hour = 1 << 6,
    Minute = 1 << 7,
    Second = 1 << 8,

    DateParts = Year | Quarter | Month | Weekday | Week | Day,
    TimeParts = Hour | Minute | Second,
};

constexpr struct
{
    CqChartAggregateType type;
    unsigned parts;
} aggregateParts[] = {
    {CqChartAggregateType::Year, Year},
    {CqChartAggregateType::Quarter, Year | Quarter},
    {CqChartAggregateType::Month, Year | Quarter | Month},
    {CqChartAggregateType::Week, Year | Week},
    {CqChartAggregateType::Day, DateParts},
    {CqChartAggregateType::Hour, DateParts | Hour},
    {CqChartAggregateType::Minute, DateParts | Hour | Minute},
    {CqChartAggregateType::Second, DateParts | Hour | Minute | Second},
    {CqChartAggregateType::YearOnly, Year},
    {CqChartAggregateType::QuarterOfYear, Quarter},
    {CqChartAggregateType::MonthOfYear, Month},
    {CqChartAggregateType::WeekOfYear, Week},
    {CqChartAggregateType::DayOfWeek, Weekday},
    {CqChartAggregateType::DayOfMonth, Day},
    {CqChartAggregateType::HourOfDay, Hour},
    {CqChartAggregateType::MinuteOfHour, Minute},
    {CqChartAggregateType::SecondOfMinute, Second},
};

unsigned dataTypeParts(CqChartDataType dataType)
{
    switch (dataType) {
    case CqChartDataType::Date:
        return DateParts;
    case CqChartDataType::Time:
        return TimeParts;
    case CqChartDataType::DateTime:
        return DateParts | TimeParts;
    case CqChartDataType::String:
    case CqChartDataType::Number:
        break;
    }
    return 0;
}

/// 0 for an aggregate that is no part of a date or time.
unsigned partsOf(CqChartAggregateType aggregateType)
{
    const auto row =
        std::ranges::find(aggregateParts, aggregateType, [](const auto& row) { return row.type; });
    return row == std::end(aggregateParts) ? 0 : row->parts;
}

CqChartAggregateType defaultAggregateType(CqChartDataType dataType)
{
    return dataType == CqChartDataType::Date ? CqChartAggregateType::Day : CqChartAggregateType::Second;
}

// The calendar.

std::chrono::sys_days calendarDay(const CqChartMoment& moment)
{
    // Counted from the first of the month: 30 February is the 2nd of March then.
    const auto month = std::chrono::year(moment.year.value_or(1900)) / moment.month.value_or(1);
    return std::chrono::sys_days(month / 1) + std::chrono::days(moment.day.value_or(0) - 1);
}

/// From Sunday, which is 0.
int weekdayOf(std::chrono::sys_days day)
{
    return static_cast<int>(std::chrono::weekday(day).c_encoding());
}

/// Weeks begin on Monday; the days before the first one are week 0.
int weekOfYear(std::chrono::sys_days day)
{
    const auto year = std::chrono::year_month_day(day).year();
    const auto dayOfYear = (day - std::chrono::sys_days(year / 1 / 1)).count();
    const int daysSinceMonday = static_cast<int>(std::chrono::weekday(day).iso_encoding()) - 1;
    return static_cast<int>(dayOfYear + 7 - daysSinceMonday) / 7;
}

/// Of a date without a day, the number among its like. Some years have one week more.
int countUnits(const CqChartMoment& moment)
{
    constexpr int months = 12, quarters = 4, weeks = 52;
    const int year = moment.year.value_or(0);
    if (moment.month)
        return year * months + *moment.month;
    if (moment.minute)
        return year * quarters + *moment.minute;
    return moment.second ? year * weeks + *moment.second : year;
}

/// A date without a time of day is its midnight.
void countMissingAsZero(CqChartMoment& moment)
{
    for (std::optional<int>* part : {&moment.day, &moment.hour, &moment.minute, &moment.second})
        *part = part->value_or(0);
}

// Filling the pattern.

/// A pattern with tokens in it. Tokens have no marks around them, so a filled in
/// "March" would be taken for a month token: no token begins in filled text.
class Pattern
{
public:
    explicit Pattern(std::string text) : m_text(std::move(text)), m_origins(m_text.size(), fromPattern) {}

    const std::string& text() const { return m_text; }

    void fill(std::string_view token, std::string_view value)
    {
        Pattern filled;
        std::size_t copied = 0;
        for (std::size_t found = m_text.find(token); found != std::string::npos;) {
            if (m_origins[found] == fromValue) {
                found = m_text.find(token, found + 1);
                continue;
            }
            filled.append(*this, copied, found);
            filled.m_text += value;
            filled.m_origins.append(value.size(), fromValue);
            copied = found + token.size();
            found = m_text.find(token, copied);
        }
        if (copied == 0)
            return;
        filled.append(*this, copied, m_text.size());
        *this = std::move(filled);
    }

    bool has(std::string_view token) const
    {
        std::size_t found = m_text.find(token);
        while (found != std::string::npos && m_origins[found] == fromValue)
            found = m_text.find(token, found + 1);
        return found != std::string::npos;
    }

    /// Puts a minus before the first of these letters.
    void putMinusBefore(std::string_view letters)
    {
        const std::size_t found = m_text.find_first_of(letters);
        if (found == std::string::npos)
            return;
        m_text.insert(found, 1, '-');
        m_origins.insert(found, 1, fromValue);
    }

private:
    static constexpr char fromPattern = 'p';
    static constexpr char fromValue = 'v';

    Pattern() = default;

    void append(const Pattern& other, std::size_t begin, std::size_t end)
    {
        m_text.append(other.m_text, begin, end - begin);
        m_origins.append(other.m_origins, begin, end - begin);
    }

    std::string m_text;
    std::string m_origins; ///< of each character of the text
};

/// With two digits at least; a minus comes before them.
std::string twoDigits(int number)
{
    std::string text = std::to_string(number);
    if (number > -10 && number < 10)
        text.insert(number < 0, 1, '0');
    return text;
}

/// Counted from `first`; empty for a number without a name.
template<class Text, std::size_t count>
std::string_view nameOf(const std::array<Text, count>& names, int number, int first)
{
    const bool hasName = number >= first && number - first < static_cast<int>(count);
    return hasName ? names[number - first] : std::string_view();
}

/// Without its first `count` characters: what stands in for a year may have some
/// of several bytes.
std::string_view withoutStart(std::string_view text, int count)
{
    const auto isFirstByte = [](char byte) { return (byte & 0xC0) != 0x80; };
    std::size_t length = 0;
    while (length < text.size() && (count > 0 || !isFirstByte(text[length])))
        count -= isFirstByte(text[length++]);
    return text.substr(length);
}

/// As a provider would tell it. Counts as `cqSecondsOf` does.
std::string tellSecond(double number)
{
    const std::chrono::sys_seconds second(std::chrono::seconds(std::llround(number)));
    const auto day = std::chrono::floor<std::chrono::days>(second);
    const std::chrono::year_month_day date = day;
    const std::chrono::hh_mm_ss time(second - day);
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u %02d:%02d:%02d", int(date.year()),
                  unsigned(date.month()), unsigned(date.day()), int(time.hours().count()),
                  int(time.minutes().count()), int(time.seconds().count()));
    return text;
}

void fillYear(Pattern& pattern, const CqChartMoment& moment)
{
    const std::string year = moment.year ? std::to_string(*moment.year) : moment.text;
    pattern.fill("YYYY", year);
    pattern.fill("YY", withoutStart(year, 2));
}

void fillQuarter(Pattern& pattern, int quarter)
{
    constexpr std::array<std::string_view, 4> names{"Q1", "Q2", "Q3", "Q4"};
    const std::string_view name = nameOf(names, quarter, 1);
    pattern.fill("QQ", name);
    pattern.fill("q", name.empty() ? name : name.substr(1));
}

void fillMonth(Pattern& pattern, int month, const CqCalendarWords& words)
{
    const std::string_view name = nameOf(words.months, month, 1);
    pattern.fill("MMMM", name);
    pattern.fill("MMM", nameOf(words.shortMonths, month, 1));
    pattern.fill("MM", name.empty() ? std::string() : twoDigits(month));
    pattern.fill("M", name.empty() ? std::string() : std::to_string(month));
}

void fillWeekday(Pattern& pattern, int weekday, const CqCalendarWords& words)
{
    const std::string_view name = nameOf(words.weekdays, weekday, 0);
    pattern.fill("WD", name);
    pattern.fill("Wd", nameOf(words.shortWeekdays, weekday, 0));
    pattern.fill("wd", name.substr(0, name.size() - withoutStart(name, 1).size()));
}

void fillNumber(Pattern& pattern, std::string_view longToken, std::string_view shortToken, int number,
                const std::string& suffix = {})
{
    pattern.fill(longToken, twoDigits(number) + suffix);
    pattern.fill(shortToken, std::to_string(number) + suffix);
}

void fillWeek(Pattern& pattern, int week)
{
    fillNumber(pattern, "ww", "w", week);
    pattern.fill("WW", "W" + twoDigits(week));
}

/// The order decides which of two tokens gets a letter that both could take.
void fillDate(Pattern& pattern, CqChartMoment& moment, unsigned parts, const CqCalendarWords& words)
{
    if (parts & Year)
        fillYear(pattern, moment);
    if (parts & Quarter) {
        const int quarterOfMonth = (moment.month.value_or(1) - 1) / 3 + 1;
        fillQuarter(pattern,
                    parts & Month || moment.month ? quarterOfMonth : moment.valueOf(moment.minute, 1));
    }
    if (parts & Month)
        fillMonth(pattern, moment.valueOf(moment.month, 1), words);
    if (parts & Weekday) {
        const bool isRead = moment.year && moment.month && moment.day;
        fillWeekday(pattern, isRead ? weekdayOf(calendarDay(moment)) : moment.valueOf({}, 0), words);
    }
    const bool isWholeDate = (parts & DateParts) == DateParts || moment.day;
    if (isWholeDate)
        countMissingAsZero(moment);
    if (parts & Week)
        fillWeek(pattern, isWholeDate ? weekOfYear(calendarDay(moment)) : moment.valueOf(moment.second, 0));
    if (parts & Day)
        fillNumber(pattern, "DD", "D", moment.valueOf(moment.day, 1));
}

/// The minus of a duration stands before the first part that shows, whichever that is.
void fillMinus(Pattern& pattern, unsigned parts)
{
    std::string letters;
    if (parts & Hour)
        letters += "hH";
    if (parts & Minute)
        letters += 'm';
    if (parts & Second)
        letters += 'S';
    pattern.putMinusBefore(letters);
}

void fillTime(Pattern& pattern, const CqChartMoment& moment, unsigned parts)
{
    if (moment.isNegative)
        fillMinus(pattern, parts);
    int hour = moment.valueOf(moment.hour, 0);
    // A night may be counted on: "24:30" is half past midnight. Without a half of the day, it's a duration.
    if (hour >= 24 && !moment.isNegative && pattern.has("p"))
        hour %= 24;
    if (parts & Hour) {
        fillNumber(pattern, "hh", "h", hour > 12 && !moment.isNegative ? hour - 12 : hour);
        fillNumber(pattern, "HH", "H", hour);
    }
    if (parts & Minute)
        fillNumber(pattern, "mm", "m", moment.valueOf(moment.minute, 0));
    if (parts & Second)
        fillNumber(pattern, "SS", "S", moment.valueOf(moment.second, 0),
                   moment.fraction.empty() ? "" : "." + moment.fraction);
    if (parts & Hour)
        pattern.fill("p", hour < 12 || moment.isNegative ? "AM" : "PM");
}

void fillRest(Pattern& pattern)
{
    for (const std::string_view token :
         {"YYYY", "YY", "QQ", "q",  "MMMM", "MMM", "MM", "M",  "WD", "Wd", "wd", "WW", "ww",
          "w",    "DD", "D",  "hh", "h",    "HH",  "H",  "mm", "m",  "SS", "S",  "p"})
        pattern.fill(token, "--");
}

/// Whether the pattern wants more of a whole date than was read: "2016" is no "2016-00-00".
bool lacksPart(const CqChartMoment& moment, unsigned parts, std::string_view pattern)
{
    const auto has = [pattern](const char* letters) {
        return pattern.find_first_of(letters) != pattern.npos;
    };
    return (parts & DateParts) == DateParts && ((!moment.month && has("M")) || (!moment.day && has("Dd")));
}

/// Whether the pattern has a token for what tells the values of this aggregate apart. The year doesn't do that for
/// quarters, weeks and weekdays.
bool tellsApart(std::string_view pattern, unsigned parts)
{
    constexpr struct
    {
        unsigned part;
        std::array<std::string_view, 3> tokens;
    } tokensOfParts[] = {
        {Year, {"YY"}},      {Quarter, {"QQ", "q"}}, {Month, {"M"}},     {Weekday, {"WD", "Wd", "wd"}},
        {Week, {"w", "WW"}}, {Day, {"D"}},           {Hour, {"h", "H"}}, {Minute, {"m"}},
        {Second, {"S"}},
    };
    const unsigned telling = parts & Month || parts == Year ? parts : parts & ~Year;
    return std::ranges::any_of(tokensOfParts, [&](const auto& row) {
        return telling & row.part && std::ranges::any_of(row.tokens, [pattern](std::string_view token) {
                   return !token.empty() && pattern.find(token) != pattern.npos;
               });
    });
}

} // namespace

std::string cqFormatDateTime(std::string text, CqChartDataType dataType, CqChartAggregateType aggregateType,
                             std::string patternText, const CqCalendarWords& words)
{
    if (partsOf(aggregateType) == 0) // the latest date, say: a provider counts that as numeric
        aggregateType = defaultAggregateType(dataType);
    const unsigned parts = partsOf(aggregateType) & dataTypeParts(dataType);
    CqChartMoment moment = cqReadMoment(text, dataType, aggregateType);
    if (dataTypeParts(dataType) != 0 && (moment.isNone() || lacksPart(moment, parts, patternText)))
        return text;

    Pattern pattern(patternText);
    fillDate(pattern, moment, parts, words);
    fillTime(pattern, moment, parts);
    fillRest(pattern);
    // All quarters of a year would have one name, "2022------". Who asks for just one part, as with "MMM", is told that
    // there is none.
    const bool hasGaps = pattern.text().find("--") != std::string::npos && pattern.text() != "--";
    return parts != 0 && hasGaps && !tellsApart(patternText, parts) ? text : pattern.text();
}

std::string cqFormatMoment(const CqChartDataFormat& format, const std::string& moment,
                           CqChartDataType dataType, CqChartAggregateType aggregateType)
{
    const bool isWeek = aggregateType == CqChartAggregateType::Week;
    if (isWeek && cqReadMoment(moment, dataType, CqChartAggregateType::None).day)
        return format.formatDateTime(moment, dataType, CqChartAggregateType::None);
    const std::string text = format.formatDateTime(moment, dataType, aggregateType);
    return isWeek && text.find("--") != std::string::npos ? moment : text;
}

bool cqHasOneName(const CqChartDataFormat& format, const std::string& start, const std::string& end,
                  CqChartDataType dataType, CqChartAggregateType aggregateType)
{
    const CqChartMoment first = cqReadMoment(start, dataType, aggregateType);
    const CqChartMoment next = cqReadMoment(end, dataType, aggregateType);
    if (!first.year || !next.year || first.isMisread || next.isMisread)
        return false;
    if (!first.day || !next.day)
        return countUnits(next) - countUnits(first) <= 1;
    constexpr double day = 24.0 * 60.0 * 60.0;
    const double firstSecond = cqSecondsOf(first, aggregateType);
    const double nextSecond = cqSecondsOf(next, aggregateType);
    const double length = nextSecond - firstSecond;
    const auto textOf = [&](double second) {
        return cqFormatMoment(format, tellSecond(second), dataType, aggregateType);
    };
    // The host may know only where categories begin, so that it can't be asked for the last second.
    const auto hasOneBefore = [&](double second) { return textOf(second - length) == textOf(second - 1.0); };
    // A week over the turn of the year has two numbers, but the one before it tells whether weeks have names.
    const bool isWeek = aggregateType == CqChartAggregateType::Week;
    return length >= day && (hasOneBefore(nextSecond) || (isWeek && hasOneBefore(firstSecond)));
}

double cqWrapIntoCycle(double part, CqChartAggregateType aggregateType, double end)
{
    constexpr struct
    {
        CqChartAggregateType type;
        int first;
        int leastCount;
    } cycles[] = {
        {CqChartAggregateType::QuarterOfYear, 1, 4}, {CqChartAggregateType::MonthOfYear, 1, 12},
        {CqChartAggregateType::WeekOfYear, 1, 52},   {CqChartAggregateType::DayOfWeek, 0, 7},
        {CqChartAggregateType::DayOfMonth, 1, 28},   {CqChartAggregateType::HourOfDay, 0, 24},
        {CqChartAggregateType::MinuteOfHour, 0, 60}, {CqChartAggregateType::SecondOfMinute, 0, 60},
    };
    for (const auto& [type, first, leastCount] : cycles) {
        const double behindLast = std::max<double>(end, first + leastCount);
        if (type == aggregateType && part >= behindLast)
            return part - behindLast + first;
    }
    return part;
}
