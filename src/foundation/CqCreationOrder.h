#pragma once

#include "foundation/CqExport.h"

/// Says which of two objects is the older one. Sets that are walked sort by it:
/// addresses would give another order in every run. A copy is a new object.
class CQ_API CqCreationOrder
{
public:
    CqCreationOrder();
    CqCreationOrder(const CqCreationOrder&) : CqCreationOrder() {}
    CqCreationOrder& operator=(const CqCreationOrder&) { return *this; }

    friend bool operator<(const CqCreationOrder& a, const CqCreationOrder& b)
    {
        return a.m_number < b.m_number;
    }

private:
    long long m_number;
};

/// Sorts pointers to living objects that have a `creationOrder()`.
struct CqOlderFirst
{
    template<class T>
    bool operator()(const T* a, const T* b) const
    {
        // A host may look for null in a set; it comes before everybody.
        if (!a || !b)
            return !a && b;
        return a->creationOrder() < b->creationOrder();
    }
};
