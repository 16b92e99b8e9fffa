#pragma once

#pragma GCC visibility push(default)

/// The desktop in memory behind the functions of win32.h, as a host or a test
/// sees it. There is one in a process, for the thread of the user interface.
class CqDesktop
{
public:
    // The clock: milliseconds since 1970, UTC. It follows the machine's until
    // somebody sets or advances it; from then on it stands between the calls.

    static long long getTime();
    static void setTime(long long milliseconds);
    static void advanceTime(long long milliseconds);
    static void followRealTime();
};

#pragma GCC visibility pop
