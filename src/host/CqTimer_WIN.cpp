/*
 * Runs a timer on a Win32 window, with a token for each start that tells whether that start still
 * counts.
 */
#include "host/CqTimer_WIN.h"

#include "host/CqControl.h"

#include <utility>

CqTimer_WIN::~CqTimer_WIN()
{
    // `KillTimer` needs `m_window`, which is gone once the base destructor runs.
    CqTimer_WIN::stop();
}

void CqTimer_WIN::start(int milliseconds)
{
    stop();
    if (!m_owner)
        return;
    m_owner->registerTimer(m_id, this);
    m_running = std::make_shared<const int>();
    // The weak pointer is a local, so it can be tested even when the timer itself was deleted.
    const std::weak_ptr<const int> start = m_running;
    const HWND window = m_owner->getWin32Handle();
    if (start.expired()) // the host has stopped, restarted or deleted the timer meanwhile
        return;
    m_window = window;
    if (m_window)
        SetTimer(m_window, static_cast<UINT_PTR>(m_id), static_cast<UINT>(milliseconds), nullptr);
}

void CqTimer_WIN::start(int milliseconds, CqControl* owner)
{
    // Comes first, because stopping unregisters the id from the former owner.
    stop();
    setTimerOwner(owner);
    start(milliseconds);
}

void CqTimer_WIN::stop()
{
    if (!std::exchange(m_running, nullptr))
        return;
    if (m_window)
        KillTimer(std::exchange(m_window, nullptr), static_cast<UINT_PTR>(m_id));
    if (m_owner)
        m_owner->unregisterTimer(m_id);
}
