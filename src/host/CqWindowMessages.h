#pragma once

#include "foundation/CqExport.h"
#include "platform/win32.h"

class CqControl;

extern "C" {

/// For the host's window procedure: every message of a window that shows the control
/// goes here. Returns 0 when the message was consumed. It returns 1 for a null
/// control, for messages that mean nothing here, for a wheel turned outside of the
/// window, and for focus, key and `WM_USER` messages, although those are handled.
///
/// The control may be deleted while this runs.
CQ_API int cq_controlHandleMessage(CqControl* control, HWND window, UINT message, WPARAM wParam,
                                   LPARAM lParam);
}
