#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqExport.h"

// The colours of the indicators' figures until the host sets others.

CQ_API inline constexpr CqColor cqFigureColor{64, 64, 64};
/// Of values below 0.
CQ_API inline constexpr CqColor cqNegativeFigureColor{255, 110, 110};
/// Of a change by nothing.
CQ_API inline constexpr CqColor cqNoChangeColor{142, 142, 147};
