#pragma once

#include "foundation/CqExport.h"

class CqAxis;

/// What an axis tells its chart.
class CQ_API CqAxisDelegate
{
public:
    CqAxisDelegate() = default;
    virtual ~CqAxisDelegate();

    /// The length that the whole range needs, also where only a part of it is visible.
    virtual void axisAxisLengthChanged(CqAxis* axis, double length);
    /// The axis was scrolled, or a value takes another length.
    virtual void axisVisibleValuesChanged(CqAxis* axis);
};
