/*
 * Answers questions about one input event from its own fields or from the control that it came
 * from. Sizes and rectangles asked of the control are converted to diagram coordinates on the way
 * back. Questions for the control have a fallback, so that events without one can be handled too.
 */
#include "scene/CqEvent.h"

#include "host/CqControl.h"
#include "host/CqRestingPointer.h"

namespace
{

constexpr double wheelUnitsPerNotch = 120.0;
constexpr double degreesPerNotch = 15.0;

/// Asks the host, which may close the window meanwhile.
template<class Answer>
auto inDiagramSpace(CqControl* control, Answer (CqControl::*ask)())
{
    using Result = decltype(control->controlSpaceToDiagramSpace(Answer()));
    // Watches the control across the call, so that the conversion below doesn't run on one that
    // died in it.
    const CqAlive<CqControl> asked = control;
    const Answer answer = control ? (control->*ask)() : Answer();
    return asked ? asked->controlSpaceToDiagramSpace(answer) : Result();
}

} // namespace

CqPoint CqEvent::getMousePoint() const
{
    if (hasMousePoint)
        return mousePoint;
    // Without a control, window pixels pass unchanged as diagram units.
    return control ? control->controlSpaceToDiagramSpace(point) : CqPoint(point.x, point.y);
}

void CqEvent::setMousePoint(CqPoint point)
{
    mousePoint = point;
    hasMousePoint = true;
}

bool CqEvent::containsOnlyEventKeys(int mask, const std::vector<CqEventKey>& list)
{
    // Held mouse buttons count too: Shift with the left button gives 2 | 16 = 18, which doesn't
    // match a list of Shift alone.
    return mask == eventKeyMask(list);
}

int CqEvent::eventKeyMask(const std::vector<CqEventKey>& list)
{
    int mask = 0;
    for (const CqEventKey key : list)
        mask |= static_cast<int>(key);
    return mask;
}

double CqEvent::getMouseWheelXDegree() const
{
    // Dividing by a double keeps parts of a notch: a delta of 60 is 0.5 notches, so 7.5 degrees.
    return wheelDeltaX / wheelUnitsPerNotch * degreesPerNotch;
}

double CqEvent::getMouseWheelYDegree() const
{
    return wheelDeltaY / wheelUnitsPerNotch * degreesPerNotch;
}

// What the control knows.

CqSize CqEvent::getControlSize() const
{
    return inDiagramSpace(control, &CqControl::getControlSize);
}

CqSize CqEvent::getControlDisplaySize() const
{
    return inDiagramSpace(control, &CqControl::getDisplaySize);
}

CqRect CqEvent::getControlDisplayRect() const
{
    return inDiagramSpace(control, &CqControl::getDisplayRect);
}

void CqEvent::postAction(const std::function<void()>& action) const
{
    if (control)
        control->postAction(action);
    else if (cqRestingPointer.isQuiet())
        cqRestingPointer.postAction(action);
}

bool CqEvent::isDefaultUseCase() const
{
    return !control || control->isDefaultUseCase();
}

bool CqEvent::containUseCase(int id) const
{
    return control ? control->containUseCase(id) : id == 0;
}

bool CqEvent::containOnlyUseCases(const std::vector<int>& ids) const
{
    // Without a control the only use case is 0, so an empty list and {0} pass, while {0, 1} fails.
    return control ? control->containOnlyUseCases(ids) : ids.empty() || ids == std::vector<int>{0};
}
