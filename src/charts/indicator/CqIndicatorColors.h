#pragma once

#include "foundation/CqColor.h"

// The colours of the indicators' figures until the host sets others.

inline constexpr CqColor cqFigureColor{64, 64, 64};
/// Of values below 0.
inline constexpr CqColor cqNegativeFigureColor{255, 110, 110};
/// Of a change by nothing.
inline constexpr CqColor cqNoChangeColor{142, 142, 147};
