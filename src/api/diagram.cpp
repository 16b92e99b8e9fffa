/*
 * Lets hosts make and free diagrams and switch their modes through plain functions that forward to
 * `CqDiagram`.
 */
#include "api/diagram.h"

CqDiagram* cq_diagramCreate(CqContext* context)
{
    return new CqDiagram(context);
}

// Only for a diagram that the host owns: a context deletes its own, and would delete this one
// again.
void cq_diagramFree(CqDiagram* diagram)
{
    delete diagram;
}

CqContext* cq_diagramGetContext(CqDiagram* diagram)
{
    return diagram->getContext();
}

void cq_diagramSetDiagramMode(CqDiagram* diagram, int mode)
{
    diagram->setDiagramMode(mode);
}

void cq_diagramActivateDiagramMode(CqDiagram* diagram, int mode)
{
    diagram->activateDiagramMode(mode);
}

void cq_diagramDeactivateDiagramMode(CqDiagram* diagram, int mode)
{
    diagram->deactivateDiagramMode(mode);
}

void cq_diagramResetDiagramModes(CqDiagram* diagram)
{
    diagram->resetDiagramModes();
}
