#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"

class CqControl;
class CqDiagram;
class CqObject;

// For hosts: from the coordinates of an object, however deep it lies in its
// diagram, to the pixels of a control that shows the diagram, and back. What an
// object in no diagram gives or gets is taken for diagram space.

CQ_API CqControlPoint cqObjectToControlSpacePoint(CqObject* object, CqPoint point, CqControl* control);
CQ_API CqControlSize cqObjectToControlSpaceSize(CqObject* object, CqSize size, CqControl* control);
CQ_API CqControlRect cqObjectToControlSpaceRect(CqObject* object, CqRect rect, CqControl* control);
CQ_API double cqObjectToControlSpaceDimension(CqObject* object, double length, CqControl* control);

CQ_API CqPoint cqControlSpaceToObjectPoint(CqControl* control, CqControlPoint point, CqObject* object);
CQ_API CqSize cqControlSpaceToObjectSize(CqControl* control, CqControlSize size, CqObject* object);
CQ_API CqRect cqControlSpaceToObjectRect(CqControl* control, CqControlRect rect, CqObject* object);
CQ_API double cqControlSpaceToObjectDimension(CqControl* control, double length, CqObject* object);

/// For the library itself. The object or the nearest diagram around it; null when there
/// is none.
CqDiagram* cqDiagramAround(CqObject* object);
