#pragma once

#include "host/CqView.h"

// The view for hosts that call no members. Every function needs a living view but for
// those that make or free one. Its window's messages go to `cq_controlHandleMessage`.

extern "C" {

/// The host frees it.
CQ_API CqView* cq_viewCreate();
/// Null is fine. Leaves its context first, as by `cq_contextRemoveControl`.
CQ_API void cq_viewFree(CqView* view);

// Zoom ratios don't count the window's scaling factor. The diagram says what stays in
// place; it is never the point under the cursor.

CQ_API void cq_viewZoomIn(CqView* view);
CQ_API void cq_viewZoomOut(CqView* view);
CQ_API void cq_viewZoomReset(CqView* view);
/// True when the zoom changed.
CQ_API bool cq_viewSetZoomRatio(CqView* view, double zoomRatio);
CQ_API double cq_viewGetZoomRatio(CqView* view);

// Something dragged over the window from another application. `point` is in window
// pixels. Between begin and end, the diagram is in mode 2.

CQ_API void cq_viewBeginExternalDrag(CqView* view);
CQ_API void cq_viewUpdateExternalDrag(CqView* view, CqControlPoint point, bool drop);
CQ_API void cq_viewEndExternalDrag(CqView* view);
}
