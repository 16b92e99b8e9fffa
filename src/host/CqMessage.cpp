/*
 * Checks at compile time the offsets that hosts rely on, and fills the right click message from
 * its event.
 */
#include "host/CqMessage.h"

#include "scene/CqEvent.h"

#include <cstddef>

// Hosts read these in place.
static_assert(offsetof(CqMessageRightClickParam, userData) == 8
              && offsetof(CqMessageRightClickParam, event) == 16
              && offsetof(CqMessageRightClickParam, point) == 24);
static_assert(offsetof(CqPrintReadyParam, pageCount) == 8 && offsetof(CqPrintReadyParam, orientation) == 12);

// `event` must not be null: its point is copied here.
CqMessageRightClickParam::CqMessageRightClickParam(CqEvent* event, void* userData)
    : userData(userData), event(event), point(event->point.x, event->point.y)
{
}
