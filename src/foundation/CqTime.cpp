/*
 * UTC minutes, seconds and milliseconds, so readings span 0 to 3599999.
 */
#include "foundation/CqTime.h"

#include "platform/win32.h"

long long cqGetCurrentTime()
{
    SYSTEMTIME time;
    GetSystemTime(&time);
    return (time.wMinute * 60 + time.wSecond) * 1000 + time.wMilliseconds;
}
