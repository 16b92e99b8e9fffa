#pragma once

#include "host/CqControl.h"
#include "host/CqWindowMessages.h" // cq_controlHandleMessage

// Views and printers for hosts that call no members. Every function needs a living
// control; only `cq_controlHandleMessage` takes null, too. So a view is freed after its
// window's last message. Results come back through `result`.

extern "C" {

/// Returns 1, also when a null function turns the callback off.
CQ_API int cq_controlRegisterCallback(CqControl* control, void* userData, CqHostCallback callback);

CQ_API CqContext* cq_controlGetContext(CqControl* control);
/// Null when the control shows none.
CQ_API CqDiagram* cq_controlGetActiveDiagram(CqControl* control);

// Between the control's pixels and the diagram that it shows.

CQ_API void cq_controlSpaceToDiagramSpacePoint(CqControl* control, CqControlPoint point, CqPoint* result);
CQ_API void cq_controlSpaceToDiagramSpaceSize(CqControl* control, CqControlSize size, CqSize* result);
CQ_API void cq_controlSpaceToDiagramSpaceRect(CqControl* control, CqControlRect rect, CqRect* result);
CQ_API void cq_controlDiagramSpaceToControlSpacePoint(CqControl* control, CqPoint point,
                                                      CqControlPoint* result);
CQ_API void cq_controlDiagramSpaceToControlSpaceSize(CqControl* control, CqSize size, CqControlSize* result);
CQ_API void cq_controlDiagramSpaceToControlSpaceRect(CqControl* control, CqRect rect, CqControlRect* result);

/// Scrolls as little as needed, or so that the rectangle stands in the middle.
CQ_API void cq_controlScrollToVisible(CqControl* control, CqRect rect, bool center);

/// What the host's callback says; zero without one.
CQ_API void cq_controlGetControlSize(CqControl* control, CqControlSize* result);
CQ_API void cq_controlGetControlRect(CqControl* control, CqControlRect* result);
CQ_API void cq_controlGetDiagramRectInControlSpace(CqControl* control, CqControlRect* result);

// Where the diagram lies in the control. The setters keep it in view and return
// whether it moved.

CQ_API bool cq_controlSetDiagramOrigin(CqControl* control, CqPoint origin);
CQ_API void cq_controlGetDiagramOrigin(CqControl* control, CqPoint* result);
CQ_API bool cq_controlSetDiagramOriginInControlSpace(CqControl* control, CqControlPoint origin);
CQ_API void cq_controlGetDiagramOriginInControlSpace(CqControl* control, CqControlPoint* result);

CQ_API void cq_controlSetUseCase(CqControl* control, int id);
CQ_API void cq_controlActivateUseCase(CqControl* control, int id);
CQ_API void cq_controlDeactivateUseCase(CqControl* control, int id);
CQ_API void cq_controlResetUseCases(CqControl* control);

CQ_API double cq_controlGetScalingFactor(CqControl* control);
/// Ignores what is not finite or below 1e-8. Only stores the factor: hand `WM_SIZE` to
/// `cq_controlHandleMessage` afterwards, and the view fits the page, the scroll bars and its pixels to it.
CQ_API void cq_controlSetScalingFactor(CqControl* control, double factor);

// The host's answer to `CqMessage::InputValue`, with the delegate and the user data
// that came with it. Texts are UTF-8; when one is null nothing happens.

CQ_API void cq_controlReceiveInputValue(CqControl* control, CqInputDelegate* delegate, const char* value,
                                        void* userData);
CQ_API void cq_controlReceiveInputValue2(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                         const char* value2, void* userData);
CQ_API void cq_controlReceiveInputValue3(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                         const char* value2, const char* value3, void* userData);
CQ_API void cq_controlReceiveInputValue4(CqControl* control, CqInputDelegate* delegate, const char* value1,
                                         const char* value2, const char* value3, const char* value4,
                                         void* userData);
}
