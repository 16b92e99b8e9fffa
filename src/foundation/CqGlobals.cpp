#include "foundation/CqGlobals.h"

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
