#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqFont.h"

/// Orders fonts by all that decides how glyphs look, which the angle doesn't.
struct CQ_API CqFontOrder
{
    bool operator()(const CqFont& a, const CqFont& b) const;
};
