#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"

#include <functional>
#include <vector>

class CqControl;

/// What an event says. Mind the other numbering of `CqEventResponderType`.
enum class CqEventType : int
{
    None = 0,
    MouseDown = 1,
    MouseMove = 2,
    MouseUp = 3,
    MouseWheel = 4,
    MouseDoubleClick = 5,
    MouseDragging = 6,
    MouseDrop = 7,
    MouseDragEnter = 8,
    MouseDragOver = 9,
    MouseDragLeave = 10,
    KeyDown = 11,
    KeyUp = 12,
    ControlSize = 13,
    ExternalDragging = 14,
    ExternalDrop = 15,
};

/// What a responder answers to. There is no value 0.
enum class CqEventResponderType : int
{
    MouseDown = 1,
    MouseMove = 2,
    MouseUp = 3,
    MouseEnter = 4,
    MouseLeave = 5,
    MouseWheel = 6,
    MouseDoubleClick = 7,
    MouseDragging = 8,
    MouseDrop = 9,
    MouseDragEnter = 10,
    MouseDragOver = 11,
    MouseDragLeave = 12,
    KeyDown = 13,
    KeyUp = 14,
    ControlSize = 15,
    ExternalDragging = 16,
    ExternalDrop = 17,
};

/// Bits of `CqEvent::keys`: modifier keys and mouse buttons that are held.
enum class CqEventKey : int
{
    Shift = 2,
    Ctrl = 4,
    Alt = 8,
    LeftButton = 16,
    RightButton = 32,
    MiddleButton = 64,
};

/// One input event, passed by value. Its point arrives in the coordinates of the
/// object that receives it.
struct CQ_API CqEvent
{
    CqControl* control = nullptr; ///< where it came from; null for events made by hand
    CqEventType type = CqEventType::None;
    int keys = 0;         ///< `CqEventKey` bits
    CqControlPoint point; ///< in window pixels
    CqPoint mousePoint;   ///< counts instead of `point` when `hasMousePoint`
    bool hasMousePoint = false;
    unsigned short virtualKey = 0; ///< of the platform
    int keyCode = 0;               ///< `CqKeyCode`
    short wheelDeltaX = 0;         ///< 120 for one notch
    short wheelDeltaY = 0;
    /// A release or drop that nobody saw, because the pointer or the focus had gone. It ends the press,
    /// but is no click and no wish: its point may be that of the press.
    bool isMadeUp = false;

    CqPoint getMousePoint() const;
    void setMousePoint(CqPoint point);

    bool containsEventKey(CqEventKey key) const { return containsEventKey(keys, key); }
    static bool containsEventKey(int mask, CqEventKey key) { return (mask & static_cast<int>(key)) != 0; }
    /// Exactly these keys are held, no more and no fewer.
    bool containsOnlyEventKeys(const std::vector<CqEventKey>& list) const
    {
        return containsOnlyEventKeys(keys, list);
    }
    static bool containsOnlyEventKeys(int mask, const std::vector<CqEventKey>& list);
    static int eventKeyMask(const std::vector<CqEventKey>& list);

    /// Degrees that the wheel turned: 15 for one notch.
    double getMouseWheelXDegree() const;
    double getMouseWheelYDegree() const;

    // What the control knows, in diagram coordinates; zero without a control.

    CqSize getControlSize() const;
    CqSize getControlDisplaySize() const;
    CqRect getControlDisplayRect() const;

    /// Runs the action after the event has been handled.
    void postAction(const std::function<void()>& action) const;

    bool isDefaultUseCase() const;
    bool containUseCase(int id) const;
    bool containOnlyUseCases(const std::vector<int>& ids) const;
};
