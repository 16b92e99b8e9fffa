#pragma once

#include "host/CqTimer.h"
#include "platform/win32.h"

#include <memory>

/// A timer of the window that its owner's host names. Without a window it counts as
/// running and never ticks.
class CQ_API CqTimer_WIN : public CqTimer
{
public:
    CqTimer_WIN() = default;
    ~CqTimer_WIN() override;

    void start(int milliseconds) override;
    void start(int milliseconds, CqControl* owner) override;
    void stop() override;

private:
    /// Of this start alone; null while the timer is stopped.
    std::shared_ptr<const int> m_running;
    /// Where it ticks. Kept, because an owner that dies asks its host nothing.
    HWND m_window = nullptr;
};
