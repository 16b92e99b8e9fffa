#pragma once

#include "host/CqDiagram.h"

// The diagram for hosts that call no members. Every function needs a living diagram
// but for those that make or free one.

extern "C" {

/// Does not add the diagram to the context, which may be null. The host frees it, or
/// gives it to a context.
CQ_API CqDiagram* cq_diagramCreate(CqContext* context);
/// Null is fine.
CQ_API void cq_diagramFree(CqDiagram* diagram);
CQ_API CqContext* cq_diagramGetContext(CqDiagram* diagram);

/// Makes the mode the only one; 0 is the default mode, which is none.
CQ_API void cq_diagramSetDiagramMode(CqDiagram* diagram, int mode);
CQ_API void cq_diagramActivateDiagramMode(CqDiagram* diagram, int mode);
CQ_API void cq_diagramDeactivateDiagramMode(CqDiagram* diagram, int mode);
CQ_API void cq_diagramResetDiagramModes(CqDiagram* diagram);
}
