#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"

#include <cstdint>

struct CqEvent;
class CqDiagram;

/// What the library asks or tells its host. Messages are sent synchronously; a
/// pointer in one is valid only during the call. Questions are answered by writing
/// into what `wParam` points at.
enum class CqMessage : int
{
    ControlSize = 0,  ///< question: `CqControlSize*`, the window's client size
    DisplaySize = 1,  ///< question: `CqControlSize*`, mostly the same; zooms keep its middle
    Win32Handle = 5,  ///< question: `HWND*`
    CursorChange = 7, ///< `lParam`: the cursor's number, whose meaning is the host's
    ZoomChanged = 8,
    RightClickMenu = 9,        ///< `wParam`: `CqMessageRightClickParam*`
    ActiveDiagramChanged = 10, ///< the only one that a context sends
    PrintSettings = 12,        ///< question: `CqPrintConfig_WIN*`
    PrintReady = 13,           ///< `wParam`: the `CqPrinter*`, `lParam`: `CqPrintReadyParam*`
    InputValue = 15,           ///< `wParam`: `CqMessageInputParam*`; answered later
};

/// A pointer as a message carries it.
inline std::uint64_t cqToParameter(const void* pointer)
{
    return reinterpret_cast<std::uintptr_t>(pointer);
}

/// A control's or a context's way to its host.
using CqHostCallback = void (*)(std::uint64_t userData, CqMessage message, std::uint64_t wParam,
                                std::uint64_t lParam);

/// With `CqMessage::RightClickMenu`. The layout is fixed: hosts read it.
struct CQ_API CqMessageRightClickParam
{
    CqMessageRightClickParam(CqEvent* event, void* userData);

    int kind = 0; ///< chart elements send 1
    void* userData;
    CqEvent* event;
    CqPoint point;
};

/// With `CqMessage::PrintReady`. The layout is fixed: hosts read it.
struct CqPrintReadyParam
{
    CqDiagram* diagram;
    int pageCount;
    CqPaperOrientation orientation;
};
