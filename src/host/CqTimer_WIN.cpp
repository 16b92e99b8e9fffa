#include "host/CqTimer_WIN.h"

#include "host/CqControl.h"

CqTimer_WIN::~CqTimer_WIN()
{
    CqTimer_WIN::stop();
}

void CqTimer_WIN::start(int milliseconds)
{
    stop();
    if (!m_owner)
        return;
    m_owner->registerTimer(m_id, this);
    m_isRunning = true;
    m_window = m_owner->getWin32Handle();
    if (m_window)
        SetTimer(m_window, static_cast<UINT_PTR>(m_id), static_cast<UINT>(milliseconds), nullptr);
}

void CqTimer_WIN::start(int milliseconds, CqControl* owner)
{
    stop();
    setTimerOwner(owner);
    start(milliseconds);
}

void CqTimer_WIN::stop()
{
    if (!m_isRunning)
        return;
    m_isRunning = false;
    if (m_window)
        KillTimer(m_window, static_cast<UINT_PTR>(m_id));
    if (m_owner)
        m_owner->unregisterTimer(m_id);
}
