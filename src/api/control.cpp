/*
 * Opens views and printers to hosts through plain functions with C linkage that forward to
 * `CqControl`. Points, sizes and rectangles come back through a `result` pointer, and overloaded
 * members get one function name for each type. The host's answers to a request for input, of one
 * to four texts, meet in one template, which passes them on as a single list.
 */
#include "api/control.h"

#include <string>

namespace
{

// Gathers the texts in the order of the arguments. `userData` stands before them because a
// parameter pack can be deduced only at the end.
template<class... Texts>
void receive(CqControl* control, CqInputDelegate* delegate, void* userData, Texts... values)
{
    // Tests every pointer before the first string is made, since a `std::string` must not be built
    // from null. One null drops the whole answer: with "a" and null, the delegate hears nothing,
    // not even of "a". An empty text is not null and gets through.
    if ((values && ...))
        control->receiveInputValue(delegate, std::vector<std::string>{values...}, userData);
}

} // namespace

// `userData` is handed over together with the function; the 1 is fixed and tells nothing about the
// callback.
int cq_controlRegisterCallback(CqControl* control, void* userData, CqHostCallback callback)
{
    control->registerCallback(userData, callback);
    return 1;
}

CqContext* cq_controlGetContext(CqControl* control)
{
    return control->getContext();
}

CqDiagram* cq_controlGetActiveDiagram(CqControl* control)
{
    return control->getActiveDiagram();
}

// `result` is written without a test, so it must point to an object of the host, here and in the
// other functions that have it. The type of `point` picks the overload.
void cq_controlSpaceToDiagramSpacePoint(CqControl* control, CqControlPoint point, CqPoint* result)
{
    *result = control->controlSpaceToDiagramSpace(point);
}

void cq_controlSpaceToDiagramSpaceSize(CqControl* control, CqControlSize size, CqSize* result)
{
    *result = control->controlSpaceToDiagramSpace(size);
}

void cq_controlSpaceToDiagramSpaceRect(CqControl* control, CqControlRect rect, CqRect* result)
{
    *result = control->controlSpaceToDiagramSpace(rect);
}

// The way back: a `CqPoint` of the diagram goes in, a `CqControlPoint` in the control's pixels
// comes out.
void cq_controlDiagramSpaceToControlSpacePoint(CqControl* control, CqPoint point, CqControlPoint* result)
{
    *result = control->diagramSpaceToControlSpace(point);
}

void cq_controlDiagramSpaceToControlSpaceSize(CqControl* control, CqSize size, CqControlSize* result)
{
    *result = control->diagramSpaceToControlSpace(size);
}

void cq_controlDiagramSpaceToControlSpaceRect(CqControl* control, CqRect rect, CqControlRect* result)
{
    *result = control->diagramSpaceToControlSpace(rect);
}

void cq_controlScrollToVisible(CqControl* control, CqRect rect, bool center)
{
    control->scrollToVisible(rect, center);
}

void cq_controlGetControlSize(CqControl* control, CqControlSize* result)
{
    *result = control->getControlSize();
}

void cq_controlGetControlRect(CqControl* control, CqControlRect* result)
{
    *result = control->getControlRect();
}

void cq_controlGetDiagramRectInControlSpace(CqControl* control, CqControlRect* result)
{
    *result = control->getDiagramRectInControlSpace();
}

bool cq_controlSetDiagramOrigin(CqControl* control, CqPoint origin)
{
    return control->setDiagramOrigin(origin);
}

void cq_controlGetDiagramOrigin(CqControl* control, CqPoint* result)
{
    *result = control->getDiagramOrigin();
}

bool cq_controlSetDiagramOriginInControlSpace(CqControl* control, CqControlPoint origin)
{
    return control->setDiagramOriginInControlSpace(origin);
}

void cq_controlGetDiagramOriginInControlSpace(CqControl* control, CqControlPoint* result)
{
    *result = control->getDiagramOriginInControlSpace();
}

void cq_controlSetUseCase(CqControl* control, int id)
{
    control->setUseCase(id);
}

void cq_controlActivateUseCase(CqControl* control, int id)
{
    control->activateUseCase(id);
}

void cq_controlDeactivateUseCase(CqControl* control, int id)
{
    control->deactivateUseCase(id);
}

void cq_controlResetUseCases(CqControl* control)
{
    control->resetUseCases();
}

double cq_controlGetScalingFactor(CqControl* control)
{
    return control->getScalingFactor();
}

void cq_controlSetScalingFactor(CqControl* control, double factor)
{
    control->setScalingFactor(factor);
}

// The variants with more texts carry their number in the name, as C linkage allows no overloads.
void cq_controlReceiveInputValue(CqControl* control, CqInputDelegate* delegate, const char* value,
                                 void* userData)
{
    receive(control, delegate, userData, value);
}

void cq_controlReceiveInputValue2(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                  const char* value2, void* userData)
{
    receive(control, delegate, userData, value1, value2);
}

void cq_controlReceiveInputValue3(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                  const char* value2, const char* value3, void* userData)
{
    receive(control, delegate, userData, value1, value2, value3);
}

// The template would take more texts; another variant needs just one more function that passes
// them on.
void cq_controlReceiveInputValue4(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                  const char* value2, const char* value3, const char* value4, void* userData)
{
    receive(control, delegate, userData, value1, value2, value3, value4);
}
