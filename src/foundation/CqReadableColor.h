#pragma once

#include "foundation/CqColor.h"

/// What shows where `color` lies over an opaque `ground`.
CqColor cqMixColors(CqColor color, CqColor ground);

/// The contrast of two opaque colours as WCAG counts it: from 1, for the same colour twice, to 21.
double cqContrast(CqColor a, CqColor b);

/// The colour for a text that has to be read on an opaque `ground`: its own one, or where that hardly stands
/// out a darker one of the same hue. On grounds where black can't be read, a lighter one, and sooner.
CqColor cqReadableColor(CqColor text, CqColor ground);
