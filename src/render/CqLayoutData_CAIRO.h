#pragma once

#include "foundation/CqDrawTextResult.h"
#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"

#include <memory>
#include <vector>

typedef struct _PangoLayout PangoLayout;
typedef struct _PangoLayoutLine PangoLayoutLine;

struct CQ_API CqReleasePangoLayout
{
    void operator()(PangoLayout* layout) const;
};

/// Owns one reference.
using CqPangoLayout = std::unique_ptr<PangoLayout, CqReleasePangoLayout>;

/// What a `CqDrawTextResult` keeps of a drawn text.
class CqLayoutData_CAIRO : public CqLayoutData
{
public:
    CqPangoLayout layout; ///< null until the text has been drawn
    int surfaceType = 0;  ///< cairo's name for the kind of target that `layout` is made for

    struct Line
    {
        PangoLayoutLine* line; ///< the layout's
        CqDoublePoint start;   ///< on the baseline, from the corner of the layout
    };
    std::vector<Line> lines; ///< pango finds them out anew each time
    unsigned serial = 0;     ///< its number for the state of `layout` that `lines` are of
};
