#include "chart/CqChartMoment.h"

#include "foundation/CqText.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <string_view>

namespace
{

constexpr std::string_view digits = "0123456789";
constexpr std::string_view blanks = " \t\n\v\f\r";

void skipBlanks(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
}

void skipSign(std::string_view& text)
{
    text.remove_prefix(text.starts_with('+') || text.starts_with('-'));
}

/// The number that `text` begins with, after blanks and a sign; `fallback` when
/// there is none or it is no int.
int leadingInt(std::string_view text, int fallback)
{
    skipBlanks(text);
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    int number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    return read.ec == std::errc() ? number : fallback;
}

std::string_view leadingDigits(std::string_view text)
{
    return text.substr(0, text.find_first_not_of(digits));
}

/// What a letter after a percent sign reads.
constexpr struct
{
    char letter;
    std::optional<int> CqChartMoment::*part;
    int min;
    int max;
    std::size_t maxLength;
    std::size_t minLength = 1;
} conversions[] = {
    {'Y', &CqChartMoment::year, 0, 9999, 4, 4}, // "28-12-26" begins with a day
    {'m', &CqChartMoment::month, 1, 12, 2},     {'d', &CqChartMoment::day, 1, 31, 2},
    {'H', &CqChartMoment::hour, 0, 23, 2},      {'M', &CqChartMoment::minute, 0, 59, 2},
    {'S', &CqChartMoment::second, 0, 60, 2},
};

/// Takes a number off the text. False when none within the limits comes next.
bool readPart(std::string_view& text, char letter, CqChartMoment& moment)
{
    const auto conversion =
        std::ranges::find(conversions, letter, [](const auto& row) { return row.letter; });
    const std::string_view number = leadingDigits(text.substr(0, conversion->maxLength));
    const int value = leadingInt(number, -1);
    if (number.size() < conversion->minLength || value < conversion->min || value > conversion->max)
        return false;
    moment.*conversion->part = value;
    text.remove_prefix(number.size());
    return true;
}

/// Takes this character off the text, a capital also in its small form.
bool skip(std::string_view& text, char expected)
{
    const bool isCapital = expected >= 'A' && expected <= 'Z';
    const bool isNext = text.starts_with(expected)
        || (isCapital && text.starts_with(static_cast<char>(expected - 'A' + 'a')));
    text.remove_prefix(isNext);
    return isNext;
}

/// Reads as `std::get_time` does, but without a stream for each label: it stops
/// at the first mismatch and keeps what it has read until then. Returns what is left
/// of the text.
std::string_view readByPattern(std::string_view text, std::string_view pattern, CqChartMoment& moment)
{
    skipBlanks(text);
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == ' ') {
            const std::size_t length = text.size();
            skipBlanks(text);
            skip(text, 'T'); // "2021-03-04T17:06:07", as other programs write it
            if (text.size() == length && !leadingDigits(text).empty())
                break; // the same number goes on: "31-12-2016"
        } else if (pattern[i] == '%' ? !readPart(text, pattern[++i], moment) : !skip(text, pattern[i]))
            break;
    }
    return text;
}

bool isCutBehindDay(CqChartAggregateType aggregateType)
{
    return aggregateType >= CqChartAggregateType::Year && aggregateType <= CqChartAggregateType::Day;
}

// Other forms.

/// Zeros tell nothing: "2016.0" is a year.
bool hasNumber(std::string_view text)
{
    return text.find_first_of("123456789") != std::string_view::npos;
}

/// "11" for November, and whatever else comes without a year around it.
bool isPartAlone(std::string_view text, CqChartAggregateType aggregateType)
{
    const bool isPart = aggregateType == CqChartAggregateType::Year
        || (aggregateType >= CqChartAggregateType::YearOnly
            && aggregateType <= CqChartAggregateType::SecondOfMinute);
    skipBlanks(text);
    skipSign(text);
    text.remove_prefix(leadingDigits(text).size());
    return isPart && !hasNumber(text);
}

/// Whether it has no more than the year, or a month in place of the week: "2026-05".
bool lacksOwnPart(const CqChartMoment& moment, CqChartAggregateType aggregateType)
{
    switch (aggregateType) {
    case CqChartAggregateType::Quarter:
        return !moment.minute && !moment.month;
    case CqChartAggregateType::Month:
        return !moment.month;
    case CqChartAggregateType::Week:
        return !moment.second && !moment.day;
    default:
        return false;
    }
}

/// "2026-12-28 - 2027-01-03"
bool isRangeOfDates(std::string_view text)
{
    constexpr int hyphens = 4;
    if (std::ranges::count(text, '-') < hyphens)
        return false;
    int dates = 0;
    for (std::size_t start = 0; dates < 2 && start != text.npos; start = text.find_first_of(digits)) {
        text.remove_prefix(start);
        CqChartMoment date;
        const std::string_view rest = readByPattern(text, "%Y-%m-%d", date);
        dates += date.day.has_value();
        text = date.day ? rest : text.substr(leadingDigits(text).size());
    }
    return dates == 2;
}

bool isLetter(char character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

/// "6:05 PM", "6:05:07.250 p.m."
bool hasHalfOfDay(std::string_view text)
{
    for (std::size_t last = text.find_first_of("mM"); last != text.npos;
         last = text.find_first_of("mM", last + 1)) {
        std::string_view before = text.substr(0, last);
        if (before.ends_with('.'))
            before.remove_suffix(1);
        const bool isHalf = !before.empty() && std::string_view("apAP").find(before.back()) != text.npos;
        const bool isWhole = isHalf && (before.size() < 2 || !isLetter(before[before.size() - 2]))
            && (last + 1 == text.size() || !isLetter(text[last + 1]));
        if (isWhole)
            return true;
    }
    return false;
}

bool tellsHour(CqChartAggregateType aggregateType)
{
    const bool isPart = aggregateType >= CqChartAggregateType::YearOnly
        && aggregateType <= CqChartAggregateType::SecondOfMinute;
    return !isPart || aggregateType == CqChartAggregateType::HourOfDay;
}

/// Whether what was read makes another date or time than the text, of which numbers are left.
bool isOtherMoment(const CqChartMoment& moment, std::string_view rest, CqChartDataType dataType)
{
    const bool endsInNumber = !leadingDigits(rest).empty();               // "31-12-2016": not the 20th
    const bool lacksSeconds = !moment.second && !moment.fraction.empty(); // "2021-03-04 17.06"
    if (endsInNumber || lacksSeconds)
        return true;
    const bool isWhole =
        dataType == CqChartDataType::Date ? moment.day.has_value() : moment.minute.has_value();
    const bool isTimeZone = moment.day && (rest.starts_with('+') || rest.starts_with('-'));
    return !isWhole && !isTimeZone && hasNumber(rest);
}

/// The `count` numbers that the text begins with, with colons between.
std::optional<std::array<int, 3>> leadingClock(std::string_view text, std::size_t count)
{
    std::array<int, 3> numbers{};
    for (std::size_t i = 0; i < count; ++i) {
        if (i > 0 && !skip(text, ':'))
            return std::nullopt;
        const std::size_t length = leadingDigits(text).size();
        if (length == 0)
            return std::nullopt;
        numbers[i] = leadingInt(text, 0);
        text.remove_prefix(length);
    }
    return numbers;
}

std::size_t clockLength(CqChartAggregateType aggregateType)
{
    if (aggregateType == CqChartAggregateType::Hour)
        return 1;
    return aggregateType == CqChartAggregateType::Minute ? 2 : 3;
}

/// Durations too: "36:15:00", "-5:30:00". The first match of `count` numbers counts, wherever it stands; parts
/// behind them are 0. Returns where it begins, with its sign.
std::optional<std::size_t> readClock(std::size_t count, CqChartMoment& moment)
{
    const std::string_view text = moment.text;
    std::size_t start = text.find_first_of(digits);
    while (start != std::string_view::npos) {
        if (const auto clock = leadingClock(text.substr(start), count)) {
            moment.hour = (*clock)[0];
            moment.minute = (*clock)[1];
            moment.second = (*clock)[2];
            moment.isNegative = start > 0 && text[start - 1] == '-';
            return start - moment.isNegative;
        }
        // Never again inside the same number: what comes behind it stays the same.
        start = text.find_first_of(digits, text.find_first_not_of(digits, start));
    }
    return std::nullopt;
}

/// Anything but numbers and the time zone "Z".
bool isWord(std::string_view text)
{
    return !text.empty() && text != "Z" && text.find_first_of(digits) == std::string_view::npos;
}

/// "-18:00" behind "17:06" ends a range, which has the form of its start. Behind "17:06:07", it is a time zone.
bool isEndOfRange(std::string_view start, std::string_view text)
{
    return text.starts_with("\u2013")
        || (text.starts_with('-') && std::ranges::count(text, ':') >= std::ranges::count(start, ':'));
}

/// Whether what stands beside the clock that begins at `start` makes it another one: "5:06 PM", "17:06-18:00",
/// "1 day, 2:30:00", "1.02:30:00.5". A date before it doesn't.
bool hasMoreThanClock(std::string_view text, std::size_t start)
{
    std::string_view before = text.substr(0, start);
    before = before.substr(0, before.find_last_not_of(blanks) + 1);
    before.remove_prefix(before.find_last_of(blanks) + 1);

    std::string_view behind = text.substr(start);
    skipSign(behind);
    const std::string_view clock = behind.substr(0, behind.find_first_not_of(":.0123456789"));
    behind.remove_prefix(clock.size());
    skipBlanks(behind);
    behind = behind.substr(0, behind.find_first_of(blanks));
    return isWord(before) || before.ends_with('.') || isWord(behind) || isEndOfRange(clock, behind);
}

/// "1 02:30:00", as databases write durations. A longer number is a date, and no days are none.
bool beginsWithDays(std::string_view text)
{
    constexpr std::size_t longest = 4;
    skipBlanks(text);
    const bool isNegative = text.starts_with('-');
    skipSign(text);
    const std::string_view days = leadingDigits(text);
    text.remove_prefix(days.size());
    const std::size_t length = text.size();
    skipBlanks(text);
    skipSign(text);
    return days.size() <= longest && (isNegative || hasNumber(days)) && text.size() < length
        && leadingClock(text, 2);
}

void splitFraction(CqChartMoment& moment)
{
    const std::size_t dot = moment.text.rfind('.');
    if (dot == std::string::npos)
        return;
    moment.fraction = leadingDigits(std::string_view(moment.text).substr(dot + 1)); // a time zone may follow
    moment.fraction.erase(moment.fraction.find_last_not_of('0') + 1);
    moment.text.erase(dot);
}

CqChartMoment readTime(const std::string& text, CqChartAggregateType aggregateType)
{
    CqChartMoment moment;
    moment.text = text;
    splitFraction(moment);
    const std::size_t count = clockLength(aggregateType);
    std::optional<std::size_t> start = readClock(count, moment);
    if (!start && count > 2) // without seconds
        start = readClock(2, moment);
    // A number alone may be the minute of an hour, say, but no time of day.
    const bool isNone = !start && !isPartAlone(moment.text, aggregateType);
    moment.isMisread = isNone || hasMoreThanClock(text, start.value_or(0)) || beginsWithDays(text);
    return moment;
}

} // namespace

int CqChartMoment::valueOf(std::optional<int> part, int fallback) const
{
    return part ? *part : leadingInt(text, fallback);
}

bool CqChartMoment::isNone() const
{
    if (isMisread)
        return true;
    std::string_view start = text;
    skipBlanks(start);
    skipSign(start);
    return leadingDigits(start).empty() && !year && !month && !day && !hour && !minute && !second;
}

CqChartMoment cqReadMoment(std::string text, CqChartDataType dataType, CqChartAggregateType aggregateType)
{
    if (dataType == CqChartDataType::Time)
        return readTime(text, aggregateType);
    if (dataType == CqChartDataType::DateTime && isCutBehindDay(aggregateType))
        dataType = CqChartDataType::Date; // whatever form the time has
    const bool isOther = isRangeOfDates(text)
        || (dataType == CqChartDataType::DateTime && tellsHour(aggregateType) && hasHalfOfDay(text));
    CqChartMoment moment;
    moment.text = std::move(text);
    if (dataType == CqChartDataType::DateTime)
        splitFraction(moment);
    std::string_view rest;
    if (aggregateType == CqChartAggregateType::Quarter) {
        // Two digits, as minutes have. The text that stands in for the year shows it too.
        moment.text = cqReplaceString(moment.text, "Q", "Q0");
        rest = readByPattern(moment.text, "%Y Q%M", moment);
    } else if (aggregateType == CqChartAggregateType::Week) {
        rest = readByPattern(moment.text, "%Y W%S", moment);
    }
    // Quarters and weeks may come as their first day.
    if (!moment.minute && !moment.second)
        rest = readByPattern(moment.text,
                             dataType == CqChartDataType::Date ? "%Y-%m-%d" : "%Y-%m-%d %H:%M:%S", moment);
    const bool isKnown = isPartAlone(moment.text, aggregateType)
        || (!isOtherMoment(moment, rest, dataType) && !lacksOwnPart(moment, aggregateType));
    moment.isMisread = isOther || !isKnown;
    return moment;
}
