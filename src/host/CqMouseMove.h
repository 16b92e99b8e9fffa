#pragma once

#include "platform/win32.h"

/// The last mouse move that was passed on, in whatever window: the platform repeats
/// moves of a pointer that rests.
struct CqMouseMove
{
    UINT message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;

    friend bool operator==(const CqMouseMove&, const CqMouseMove&) = default;
};
extern CqMouseMove cqLastMouseMove;
