/*
 * Tests the time between neighbouring categories of a chart axis. One part derives it from the
 * names of the categories, the other uses it to round a number of categories up to a step that
 * reads well as time. A duration of zero stands for unknown, and counts are then left as they are.
 * Tables hold the cases, and each row is checked on its own.
 */
#include "chart/CqCategoryDuration.h"

#include <gtest/gtest.h>

#include <sstream>
#include <vector>

using Type = CqChartDataType;
using Aggregate = CqChartAggregateType;

TEST(CqCategoryDuration, goesOnByRoundNumbersOfCategories)
{
    constexpr double hour = 3600, day = 24 * hour;
    const struct
    {
        double seconds;
        long long count;
        // The rounded count may not exceed this. Five quarters of an hour would become 8, but with
        // a limit of 7 they stay 5.
        long long most;
        long long rounded;
    } cases[] = {
        {900, 1, 100, 1},        // 15 minutes
        {900, 3, 100, 4},        // not 45 minutes
        {900, 5, 100, 8},        // nor 75 or 90
        {900, 5, 7, 5},          // two hours would leave a single name
        {900, 49, 200, 96},      // a day
        {1200, 4, 100, 6},       // 20 minutes: two hours
        {hour, 5, 100, 6},       // not at 20 and at 1 o'clock
        {hour, 13, 100, 24},     // each day the same
        {hour, 25, 100, 48},     // days
        {day, 5, 100, 5},        // any number of them
        {7 * day, 5, 100, 5},    // weeks
        {30 * day, 4, 100, 6},   // no third of a year
        {30 * day, 25, 100, 36}, // three years
        {91 * day, 3, 100, 4},   // quarters
        {365 * day, 3, 100, 3},  // years
        {7 * 60, 2, 100, 2},     // 7 minutes are never round
        {0, 5, 100, 5},          // unknown
    };
    // Count times seconds gives the time to round: 3 * 900 is 45 minutes and goes up to an hour,
    // which is 4 categories; 49 * 900 is 12 hours and a quarter and goes up to a day, which is 96.
    for (const auto& c : cases)
        EXPECT_EQ(CqCategoryDuration(c.seconds).roundUp(c.count, c.most), c.rounded)
            << c.count << " of " << c.seconds << " seconds";
}

TEST(CqCategoryDuration, isTheShortestDistanceOfNames)
{
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour, month = 30 * day, unknown = 0;
    const struct
    {
        const char* names; // with a comma between
        Type type;
        Aggregate aggregate;
        // Zero where no duration can be told: with a single name, with equal neighbours, or where
        // jumps back are as frequent as steps. A single jump, or a last name that is no time, does
        // not spoil the result.
        double seconds;
    } cases[] = {
        {"2025-03-31 08:00:00,2025-03-31 08:15:00,2025-03-31 08:30:00", Type::DateTime, Aggregate::None,
         15 * minute},
        {"08:00,08:15,08:30", Type::Time, Aggregate::Minute, 15 * minute},
        {"8:00,8:30,9:00", Type::String, Aggregate::None, 30 * minute},
        {"2025-03-31 23:00,2025-04-01 00:00", Type::String, Aggregate::None, hour},
        {"11,10,9,8", Type::DateTime, Aggregate::HourOfDay, hour},               // the latest first
        {"22:00,23:00,00:00,01:00", Type::Time, Aggregate::None, hour},          // behind midnight
        {"17:00,08:00,09:00,10:00", Type::Time, Aggregate::None, hour},          // a night between
        {"16:00,17:00,08:00,17:00,08:00", Type::Time, Aggregate::None, unknown}, // nights
        {"08:00,09:00,08:00,09:00,08:00", Type::Time, Aggregate::None, unknown},
        {"08:00,08:00,09:00", Type::Time, Aggregate::None, unknown},
        {"08:00,09:00,10:00,Total", Type::Time, Aggregate::None, hour},
        {"2025-01,2025-02,2025-03,2025-04", Type::Date, Aggregate::Month, month}, // 31, 28 and 31 days
        {"2024 Q3,2024 Q4,2025 Q1", Type::Date, Aggregate::Quarter, 3 * month},
        {"10,11,12,1,2", Type::Date, Aggregate::MonthOfYear, month},
        {"Basel,Bern,Chur", Type::String, Aggregate::None, unknown},
        {"4711-081,4711-082,4711-083", Type::String, Aggregate::None, unknown},
        {"1,2,3", Type::Number, Aggregate::None, unknown},
        {"08:00", Type::Time, Aggregate::None, unknown},
    };
    for (const auto& c : cases) {
        std::vector<std::string> names;
        std::istringstream text(c.names);
        for (std::string name; std::getline(text, name, ',');)
            names.push_back(name);
        // at() throws for an index past the end, so a request for a name that does not exist fails
        // the test.
        const auto nameOf = [&names](std::size_t i) { return names.at(i); };
        EXPECT_EQ(CqCategoryDuration::ofNames(names.size(), nameOf, c.type, c.aggregate),
                  CqCategoryDuration(c.seconds))
            << c.names;
    }
}

// Names are fetched through a callback, which may be costly for a long axis. Where the first ones
// are no times, the search has to give up after three calls at most, not after 1000.
TEST(CqCategoryDuration, asksForNoMoreNamesThanItNeeds)
{
    int asked = 0;
    const auto nameOf = [&asked](std::size_t) {
        ++asked;
        return std::string("Basel");
    };
    CqCategoryDuration::ofNames(1000, nameOf, Type::String, Aggregate::None);
    EXPECT_LE(asked, 3);
}
