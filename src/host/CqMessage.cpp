#include "host/CqMessage.h"

#include "scene/CqEvent.h"

CqMessageRightClickParam::CqMessageRightClickParam(CqEvent* event, void* userData)
    : userData(userData), event(event), point(event->point.x, event->point.y)
{
}
