#pragma once

#include "foundation/CqDrawTextResult.h"
#include "foundation/CqExport.h"

#include <memory>

typedef struct _PangoLayout PangoLayout;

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
};
