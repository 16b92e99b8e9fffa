#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqExport.h"

// Saturation, value and lightness go from 0 to 1. The hue is in degrees in the
// HSV functions and a fraction of a full turn in the HSL ones. Colours come out
// opaque.

/// Cuts channels to integers. Hues from 360 on count as 0.
CQ_API CqColor cqHSVToColor(double hue, double saturation, double value);
CQ_API void cqColorToHSV(CqColor color, double& hue, double& saturation, double& value);

/// Rounds channels to integers.
CQ_API CqColor cqHSLToColor(double hue, double saturation, double lightness);
CQ_API void cqColorToHSL(CqColor color, double& hue, double& saturation, double& lightness);
