#include "foundation/CqTime.h"

#include "platform/CqDesktop.h"
#include "platform/win32.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>

TEST(Time, countsTheMillisecondsOfTheHour)
{
    constexpr long long hour = 3'600'000;
    CqDesktop::setTime(500'000 * hour - 10);
    EXPECT_EQ(cqGetCurrentTime(), 3'599'990);
    CqDesktop::advanceTime(15);
    EXPECT_EQ(cqGetCurrentTime(), 5);

    CqDesktop::followRealTime();
    using namespace std::chrono;
    const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    EXPECT_NEAR(CqDesktop::getTime(), now, 60'000);
}

TEST(Time, theSystemTimeIsACalendarDate)
{
    CqDesktop::setTime(1'709'210'096'789);
    SYSTEMTIME time;
    GetSystemTime(&time);
    CqDesktop::followRealTime();
    const int fields[] = {time.wYear, time.wMonth,  time.wDay,    time.wDayOfWeek,
                          time.wHour, time.wMinute, time.wSecond, time.wMilliseconds};
    const int expected[] = {2024, 2, 29, 4, 12, 34, 56, 789};
    EXPECT_TRUE(std::ranges::equal(fields, expected)) << testing::PrintToString(fields);
}
