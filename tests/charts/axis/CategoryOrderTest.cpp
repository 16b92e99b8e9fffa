/*
 * Checks whether a list of category names is recognised as already sorted, given its data type and
 * aggregate type. Names are read as numbers, dates or times and not compared as texts, and times
 * may run past midnight. Each list is tried forwards and backwards with the same expected answer.
 */
#include "charts/axis/CqCategoryOrder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

TEST(CategoryOrder, isThatOfNumbersDatesAndTimes)
{
    using enum CqChartDataType;
    using enum CqChartAggregateType;
    // As texts, "10" would come before "9", and "2021-9-10" before "2021-9-9"; these cases hold
    // only if the names are parsed. In the clock lists that count as ordered, no step is longer
    // than 12 hours, such as 8.5 from 00:30 to 9:00, while 18:00 to 11:00 would take 17.
    const struct
    {
        std::vector<std::string> names;
        CqChartDataType type;
        CqChartAggregateType aggregateType;
        bool areInOrder;
    } cases[] = {
        {{"9", "10", "11"}, Number, None, true},
        {{"9", "11", "10"}, Number, None, false},
        {{"2021-9-1", "2021-9-9", "2021-9-10", "2021-10-1"}, Date, None, true},
        {{"2021-09-09", "2021-09-01", "2021-09-10"}, Date, None, false},
        {{"2021 Q3", "2021 Q4", "2022 Q1"}, Date, Quarter, true},
        {{"2021 Q3", "2021 Q1", "2022 Q4"}, Date, Quarter, false},
        {{"2021 W9", "2021 W10"}, Date, Week, true},
        {{"2021-03-04 23:30", "2021-03-05 00:00", "2021-03-05 9:00"}, DateTime, None, true},
        {{"2021-03-04 23:30", "2021-03-04 9:00", "2021-03-04 12:00"}, DateTime, None, false},

        // On a clock.
        {{"22:00", "23:30", "00:30", "9:00"}, Time, None, true},
        {{"00:00", "12:00", "00:00", "12:00"}, Time, None, true},
        {{"18:00", "00:00", "06:00", "12:00", "18:00", "00:00"}, Time, None, true},
        {{"12:00", "18:00", "11:00", "17:00"}, Time, None, false},
        {{"22", "23", "0", "1"}, Time, HourOfDay, true},
        {{"22", "23", "0", "1"}, DateTime, HourOfDay, true},
        {{"12", "18", "11", "17"}, DateTime, HourOfDay, false},
        {{"10:20:30.25", "10:20:30.5", "10:20:30.125"}, Time, None, false},
        {{"30:00:00", "36:00:00", "12:00:00"}, Time, None, false}, // durations

        // No moments, or only parts of them.
        {{"Jan 2021", "Mar 2021", "Feb 2021"}, Date, None, false},
        {{"3/2/2021", "3/14/2021", "3/20/2021"}, Date, None, false},
        {{"Monday", "Friday", "Sunday"}, Date, DayOfWeek, false},
        {{"45", "3", "27"}, Time, MinuteOfHour, false},
        {{"11", "12", "1", "2"}, Date, MonthOfYear, false},
    };
    for (const auto& c : cases) {
        std::vector<std::string> names = c.names;
        // The second pass reverses the copy, not the case itself, so a descending list has to
        // count as ordered just like an ascending one.
        for (const bool isBackwards : {false, true}) {
            if (isBackwards)
                std::ranges::reverse(names);
            const auto nameOf = [&names](std::size_t i) { return names.at(i); };
            // The function answers true where it finds no order, hence the negation.
            EXPECT_EQ(cqAreInAnyOrder(names.size(), nameOf, c.type, c.aggregateType), !c.areInOrder)
                << c.names.front() << ", backwards: " << isBackwards;
        }
    }
}
