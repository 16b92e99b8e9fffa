#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"

/// Hears of clicks in a menu. Nobody deletes one through this class.
class CQ_API CqMenuItemClickDelegate
{
public:
    /// The menu has closed already. `point` is in the coordinates of its root menu.
    virtual void menuItemClick(CqPoint point) = 0;
};
