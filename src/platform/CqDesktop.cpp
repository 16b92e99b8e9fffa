/*
 * Holds the desktop's single state and the functions that merely look something up in it or change
 * it: finding windows, resetting, marking functions as failing, and the clock. While
 * `standingTime` is empty the clock reads the system's; a value there is the time until it is
 * changed or cleared.
 */
#include "platform/CqDesktop.h"

#include "platform/CqDesktopState.h"

#include <algorithm>
#include <chrono>

CqDesktopState& CqDesktopState::get()
{
    // Never destroyed: other static objects may still call the platform while the process ends.
    static CqDesktopState& state = *new CqDesktopState;
    return state;
}

CqWindow* CqDesktopState::find(HWND window)
{
    const auto found = std::ranges::find(windows, window, [](const auto& w) { return w->handle; });
    return found == windows.end() ? nullptr : found->get();
}

void CqDesktop::reset()
{
    CqDesktopState& state = CqDesktopState::get();
    const auto lastHandle = state.lastHandle;
    state = {};
    // Without this, handles from before the reset could be given out again.
    state.lastHandle = lastHandle;
}

void CqDesktop::setFailing(void (*function)(), bool isFailing)
{
    auto& failing = CqDesktopState::get().failing;
    if (isFailing)
        failing.insert(function);
    else
        failing.erase(function);
}

long long CqDesktop::getTime()
{
    using namespace std::chrono;
    if (const auto& standingTime = CqDesktopState::get().standingTime)
        return *standingTime;
    return floor<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void CqDesktop::setTime(long long milliseconds)
{
    CqDesktopState::get().standingTime = milliseconds;
}

void CqDesktop::advanceTime(long long milliseconds)
{
    // A clock standing at 1000 that advances by 250 then stands at 1250.
    setTime(getTime() + milliseconds);
}

void CqDesktop::followRealTime()
{
    CqDesktopState::get().standingTime.reset();
}
