#include "foundation/CqGlobals.h"
#include "foundation/CqGlobalState.h"

void cqLock()
{
    cqGlobalMutex.lock();
}

void cqUnlock()
{
    cqGlobalMutex.unlock();
}

void cqDebugExActivate()
{
    cqDebugExActivated = true;
}

bool cqDebugExIsActivated()
{
    return cqDebugExActivated;
}

void cqAssert(bool) {}
