#include "scene/CqEvent.h"

namespace
{

constexpr double wheelUnitsPerNotch = 120.0;
constexpr double degreesPerNotch = 15.0;

} // namespace

CqPoint CqEvent::getMousePoint() const
{
    return hasMousePoint ? mousePoint : CqPoint(point.x, point.y);
}

void CqEvent::setMousePoint(CqPoint point)
{
    mousePoint = point;
    hasMousePoint = true;
}

bool CqEvent::containsOnlyEventKeys(int mask, const std::vector<CqEventKey>& list)
{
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
    return wheelDeltaX / wheelUnitsPerNotch * degreesPerNotch;
}

double CqEvent::getMouseWheelYDegree() const
{
    return wheelDeltaY / wheelUnitsPerNotch * degreesPerNotch;
}

CqSize CqEvent::getControlSize() const
{
    return {};
}

CqSize CqEvent::getControlDisplaySize() const
{
    return {};
}

CqRect CqEvent::getControlDisplayRect() const
{
    return {};
}

void CqEvent::postAction(const std::function<void()>&) const {}

bool CqEvent::isDefaultUseCase() const
{
    return true;
}

bool CqEvent::containUseCase(int id) const
{
    return id == 0;
}

bool CqEvent::containOnlyUseCases(const std::vector<int>& ids) const
{
    return ids.empty() || ids == std::vector<int>{0};
}
