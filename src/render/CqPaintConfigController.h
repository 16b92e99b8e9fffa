#pragma once

#include "foundation/CqExport.h"

struct CqPaintConfig;

/// Makes the paint configurations of a drawing back end. `cqCreatePainterConfig`
/// uses the right one.
class CQ_API CqPaintConfigController
{
public:
    virtual ~CqPaintConfigController();

    virtual CqPaintConfig* createPaintConfig() = 0;
    /// Also ends a pass that is still under way. Null is fine.
    virtual void destroyPaintConfig(CqPaintConfig* config) = 0;
};
