#pragma once

#include "foundation/CqExport.h"

/// Base of everything that others may still point at when it dies.
///
/// Each object gets a handle when somebody first asks for one. A handle is
/// never 0 and never given out twice in a process, so it names this object or
/// nothing. `CqAlive` keeps one beside a pointer.
class CQ_API CqLiving
{
public:
    CqLiving() = default;
    /// A copy is another object: it never shares the handle of its source.
    CqLiving(const CqLiving&) {}
    CqLiving& operator=(const CqLiving&) { return *this; }
    virtual ~CqLiving();

    long long obtainObjectHandle() const;

    /// Null for 0, for a dead object and for a number that was never given out.
    static CqLiving* obtainLivingByHandle(long long handle);

protected:
    /// From here on the object counts as dead for everybody who kept a handle,
    /// although its memory lives on for the calls that still run in it.
    void withdrawObjectHandle();

private:
    mutable long long m_objectHandle = 0;
};
