#pragma once

#include "foundation/CqPoint.h"

class CqControl;
class CqDiagram;

/// How one control looks at one diagram. Owns neither.
struct CqCoordinateMap
{
    CqControl* control = nullptr;
    CqDiagram* diagram = nullptr;
    CqPoint diagramOrigin;
    double zoomRatio = 1.0;
};
