#include "platform/CqDesktop.h"

#include <chrono>
#include <optional>

namespace
{

/// Empty while the clock follows the machine's.
constinit std::optional<long long> standingTime;

} // namespace

long long CqDesktop::getTime()
{
    using namespace std::chrono;
    if (standingTime)
        return *standingTime;
    return floor<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void CqDesktop::setTime(long long milliseconds)
{
    standingTime = milliseconds;
}

void CqDesktop::advanceTime(long long milliseconds)
{
    standingTime = getTime() + milliseconds;
}

void CqDesktop::followRealTime()
{
    standingTime.reset();
}
