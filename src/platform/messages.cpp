/*
 * Delivers messages to window procedures and moves time on until the next is due. A round takes
 * one thing at a time, a posted message before a leave, a due timer before a paint, and starts
 * again at the first after each. CqDesktop::run goes from round to round by the next timer, while
 * cqHandlePostedMessages leaves timers and paint alone. The queue, the timers and the tracked
 * window live in CqDesktopState, and a procedure may change them while it runs.
 */
#include "platform/CqDesktopState.h"

#include <algorithm>
#include <chrono>
#include <limits>
#include <thread>
#include <utility>

// Posted messages wait in a queue. Leave, timer and paint messages don't: each is
// made when its turn comes, so none is ever stale or doubled.

namespace
{

bool handlePosted()
{
    auto& messages = CqDesktopState::get().messages;
    if (messages.empty())
        return false;
    // Copied and taken out before it is sent, since the procedure may post more or handle the
    // queue itself.
    const CqPostedMessage message = messages.front();
    messages.pop_front();
    cqSendMessage(message.window, message.message, message.wParam, message.lParam);
    return true;
}

bool handleLeave()
{
    HWND& tracked = CqDesktopState::get().tracked;
    if (!tracked || tracked == cqMouseWindow())
        return false;
    // Cleared before the message goes out, so that the procedure can ask to be tracked again.
    cqSendMessage(std::exchange(tracked, nullptr), WM_MOUSELEAVE, 0, 0);
    return true;
}

bool handleTimer(long long now)
{
    auto& timers = CqDesktopState::get().timers;
    const auto next = std::ranges::min_element(timers, {}, &CqWindowTimer::due);
    if (next == timers.end() || next->due > now)
        return false;
    // Set before the procedure runs, which may add or kill timers and so leave `next` dangling.
    // The period is at least 1, so the new time lies after `now` and the round can end.
    next->due = CqDesktop::getTime() + next->period;
    cqSendMessage(next->window, WM_TIMER, next->id, 0);
    return true;
}

/// A window that is still invalid after its paint message joins `waiting`, and its
/// next one comes at another moment: otherwise it could keep us here for ever.
bool handlePaint(std::vector<HWND>& waiting)
{
    CqDesktopState& state = CqDesktopState::get();
    const auto next = std::ranges::find_if(state.windows, [&](const auto& window) {
        return window->isInvalid() && std::ranges::find(waiting, window->handle) == waiting.end();
    });
    if (next == state.windows.end())
        return false;
    const HWND handle = (*next)->handle;
    cqSendMessage(handle, WM_PAINT, 0, 0);
    if (const CqWindow* window = state.find(handle); window && window->isInvalid())
        waiting.push_back(handle);
    return true;
}

void handleAllOfThisMoment()
{
    const long long now = CqDesktop::getTime();
    std::vector<HWND> waiting;
    while (handlePosted() || handleLeave() || handleTimer(now) || handlePaint(waiting)) {
    }
}

// The largest number when there are no timers; run then waits for its own end.
long long nextTimer()
{
    long long due = std::numeric_limits<long long>::max();
    for (const CqWindowTimer& timer : CqDesktopState::get().timers)
        due = std::min(due, timer.due);
    return due;
}

void waitUntil(long long time)
{
    if (CqDesktopState::get().standingTime)
        CqDesktop::setTime(std::max(time, CqDesktop::getTime())); // a handler may have moved it on
    else
        std::this_thread::sleep_for(std::chrono::milliseconds(time - CqDesktop::getTime()));
}

bool eraseTimer(HWND window, UINT_PTR id)
{
    return std::erase_if(CqDesktopState::get().timers, [=](const CqWindowTimer& timer) {
        return timer.window == window && timer.id == id;
    });
}

} // namespace

// Handles what is due even for 0 milliseconds. With a standing clock at 0, a timer of 30 and
// `run(100)`, the rounds come at 0, 30, 60, 90 and 100.
void CqDesktop::run(long long milliseconds)
{
    const long long end = getTime() + milliseconds;
    handleAllOfThisMoment();
    while (getTime() < end) {
        waitUntil(std::min(nextTimer(), end));
        handleAllOfThisMoment();
    }
}

void cqSendMessage(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    const CqWindow* window = CqDesktopState::get().find(handle);
    if (!window || !*window->procedure)
        return;
    // This share keeps the function alive when it destroys its own window.
    const auto procedure = window->procedure;
    (*procedure)(handle, message, wParam, lParam);
}

void cqHandlePostedMessages()
{
    while (handlePosted() || handleLeave()) {
    }
}

// Both numbers keep their low 16 bits: (-1, 2) gives 0x2FFFF. The upper one is widened before the
// shift, so it doesn't reach the sign.
LPARAM cqPack(int low, int high)
{
    return static_cast<WORD>(low) | static_cast<LPARAM>(static_cast<WORD>(high)) << 16;
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (!cqWindowFor(PostMessageW, window))
        return false;
    CqDesktopState::get().messages.push_back({window, message, wParam, lParam});
    return true;
}

UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, void*)
{
    if (!cqWindowFor(SetTimer, window))
        return 0;
    // Dropping the old one keeps a pair of window and id unique.
    eraseTimer(window, id);
    const long long period = std::max(milliseconds, 1u); // time has to pass in between
    CqDesktopState::get().timers.push_back({window, id, period, CqDesktop::getTime() + period});
    return id;
}

BOOL KillTimer(HWND window, UINT_PTR id)
{
    return !cqIsFailing(KillTimer) && eraseTimer(window, id);
}
