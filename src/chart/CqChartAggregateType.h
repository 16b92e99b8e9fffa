#pragma once

/// How the host's provider has aggregated a field. The numbers are the
/// provider's; any other int may come too and means no aggregation that the
/// library knows.
enum class CqChartAggregateType : int
{
    None = 0,

    // The result is a number, whatever the field holds. Which aggregation it
    // was, only the provider knows.
    Number1 = 1,
    Number2 = 2,
    Number5 = 5, ///< what a provider reports for values unless it says otherwise
    Number6 = 6,

    // A point in time, cut behind this part: `Month` has year and month.
    Year = 10,
    Quarter = 11,
    Month = 12,
    Week = 13,
    Day = 14,
    Hour = 15,
    Minute = 16,
    Second = 17,

    // One part alone, which comes again and again.
    YearOnly = 18,
    QuarterOfYear = 19,
    MonthOfYear = 20,
    WeekOfYear = 21,
    DayOfWeek = 22, ///< 0 is Sunday, and 7 has no name
    DayOfMonth = 23,
    HourOfDay = 24,
    MinuteOfHour = 25,
    SecondOfMinute = 26,
};
