#pragma once

#include "foundation/CqExport.h"

#include <atomic>
#include <functional>

class CqControl;

/// Ticks on the window of the control that owns it, through the host's message
/// loop, until it is stopped. `cqCreateTimer` makes one.
class CQ_API CqTimer
{
public:
    CqTimer();
    CqTimer(const CqTimer&) = delete;
    CqTimer& operator=(const CqTimer&) = delete;
    virtual ~CqTimer();

    /// Starts again when it is running. Does nothing without an owner.
    virtual void start(int milliseconds) = 0;
    /// The same on another control, which becomes the owner. Null only stops it.
    virtual void start(int milliseconds, CqControl* owner) = 0;
    virtual void stop() = 0;

    /// Stop a running timer first.
    void setTimerOwner(CqControl* control);
    CqControl* getTimerOwner() const { return m_owner; }
    /// For an owner that dies: it is not told.
    void resetTimerOwner() { m_owner = nullptr; }
    /// What each tick calls. It may stop, restart or delete the timer.
    void setTimerFunc(std::function<void(CqTimer*)> function);
    void run();

    /// Unique in the process, also the id of the window's timer.
    long long getId() const { return m_id; }

protected:
    CqControl* m_owner = nullptr;
    const long long m_id;
    std::function<void(CqTimer*)> m_function;

private:
    static std::atomic<long long> s_lastId; ///< timers may be made on any thread
};

CQ_API CqTimer* cqCreateTimer();
