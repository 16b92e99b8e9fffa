#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"

/// From 0 up to 360.
double cqNormalizeDegree(double degree);

/// Where a text has to start, and the room that it has, so that it stays in `content`
/// when it is turned about its start by `degree`, which lies between 0 and 360.
CqDoubleRect cqPlaceTurnedText(CqDoubleRect content, CqDoubleSize text, CqTextAlign align, double degree);
