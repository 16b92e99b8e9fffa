/*
 * Ties a timer to the control that owns it and calls its function on a tick.
 */
#include "host/CqTimer.h"

#include "host/CqControl.h"
#include "host/CqTimer_WIN.h"

#include <utility>

CqTimer::CqTimer() : m_id(++s_lastId) {}

CqTimer::~CqTimer()
{
    setTimerOwner(nullptr);
}

void CqTimer::setTimerOwner(CqControl* control)
{
    // Both registrations go: the one by id, which a start makes, and the one by pointer, made
    // below for the new owner.
    if (m_owner) {
        m_owner->unregisterTimer(m_id);
        m_owner->unregisterTimer(this);
    }
    m_owner = control;
    if (m_owner)
        m_owner->registerTimer(this);
}

void CqTimer::setTimerFunc(std::function<void(CqTimer*)> function)
{
    m_function = std::move(function);
}

void CqTimer::run()
{
    // A copy: the function may delete the timer or give it another function.
    if (const auto function = m_function)
        function(this);
}

CqTimer* cqCreateTimer()
{
    return new CqTimer_WIN;
}
