/*
 * Carries points, sizes, rectangles and lengths between an object and the pixels of a control. The
 * way out goes from the object to its nearest diagram, from that diagram's space to diagram space,
 * and then to the control; the way back takes the same steps in reverse. Two templates hold these
 * paths for all four kinds of value, and the public functions only choose the kind.
 */
#include "host/CqSpaceConversions.h"

#include "foundation/CqSpace.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"

namespace
{

// Each kind of value from one space to another. Null is diagram space.

CqPoint changeSpace(CqPoint point, const CqSpace* from, const CqSpace* to)
{
    return CqSpace::translatePointToTarget(point, from, to);
}

CqRect changeSpace(CqRect rect, const CqSpace* from, const CqSpace* to)
{
    return CqSpace::translateRectToTarget(rect, from, to);
}

// Sent through as a rectangle at the origin, of which only the extent is kept, so a shift between
// the spaces doesn't enter the size.
CqSize changeSpace(CqSize size, const CqSpace* from, const CqSpace* to)
{
    const CqRect rect = changeSpace(CqRect(0, 0, size.width, size.height), from, to);
    return {rect.width, rect.height};
}

double changeSpace(double length, const CqSpace* from, const CqSpace* to)
{
    return CqSpace::translateDimensionToTarget(length, from, to);
}

// The member function of `CqObject` that moves one kind of value up to, or down from, `relative`.
template<class Value>
using Translation = Value (CqObject::*)(Value value, CqObject* relative);

// The result is the control's own type for the kind of value, hence `auto`. `control` must not be
// null.
template<class Value>
auto toControlSpace(CqObject* object, Value value, CqControl* control, Translation<Value> translateToParent)
{
    // The two steps can't be swapped: the diagram's space applies only to values that are already
    // in the diagram's coordinates.
    if (CqDiagram* const diagram = cqDiagramAround(object))
        value = changeSpace((object->*translateToParent)(value, diagram), diagram->getSpace(), nullptr);
    return control->diagramSpaceToControlSpace(value);
}

template<class Value>
Value fromDiagramSpace(Value value, CqObject* object, Translation<Value> translateToChild)
{
    CqDiagram* const diagram = cqDiagramAround(object);
    // Here the space comes first, and the diagram then hands the value down to the object. Without
    // a diagram, the value stays in diagram space.
    return diagram ? (diagram->*translateToChild)(changeSpace(value, nullptr, diagram->getSpace()), object)
                   : value;
}

} // namespace

CqDiagram* cqDiagramAround(CqObject* object)
{
    // Begins with the object itself, so a diagram finds itself, and one nested in another finds
    // the inner one. Null gives null.
    for (; object; object = object->getParent())
        if (auto* const diagram = dynamic_cast<CqDiagram*>(object))
            return diagram;
    return nullptr;
}

CqControlPoint cqObjectToControlSpacePoint(CqObject* object, CqPoint point, CqControl* control)
{
    return toControlSpace(object, point, control, &CqObject::translatePointToParent);
}

CqControlSize cqObjectToControlSpaceSize(CqObject* object, CqSize size, CqControl* control)
{
    return toControlSpace(object, size, control, &CqObject::translateSizeToParent);
}

CqControlRect cqObjectToControlSpaceRect(CqObject* object, CqRect rect, CqControl* control)
{
    return toControlSpace(object, rect, control, &CqObject::translateRectToParent);
}

double cqObjectToControlSpaceDimension(CqObject* object, double length, CqControl* control)
{
    return toControlSpace(object, length, control, &CqObject::translateDimensionToParent);
}

CqPoint cqControlSpaceToObjectPoint(CqControl* control, CqControlPoint point, CqObject* object)
{
    // The control's conversion comes first, as its result is what the diagram can take further;
    // `control` must not be null here either.
    return fromDiagramSpace(control->controlSpaceToDiagramSpace(point), object,
                            &CqObject::translatePointToChild);
}

CqSize cqControlSpaceToObjectSize(CqControl* control, CqControlSize size, CqObject* object)
{
    return fromDiagramSpace(control->controlSpaceToDiagramSpace(size), object,
                            &CqObject::translateSizeToChild);
}

CqRect cqControlSpaceToObjectRect(CqControl* control, CqControlRect rect, CqObject* object)
{
    return fromDiagramSpace(control->controlSpaceToDiagramSpace(rect), object,
                            &CqObject::translateRectToChild);
}

double cqControlSpaceToObjectDimension(CqControl* control, double length, CqObject* object)
{
    return fromDiagramSpace(control->controlSpaceToDiagramSpace(length), object,
                            &CqObject::translateDimensionToChild);
}
