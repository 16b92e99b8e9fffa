#pragma once

#include "foundation/CqColor.h"

/// What shows where `color` lies over an opaque `ground`.
CqColor cqMixColors(CqColor color, CqColor ground);

/// The contrast of two opaque colours as WCAG counts it: from 1, for the same colour twice, to 21.
double cqContrast(CqColor a, CqColor b);

/// Whether letters of that colour don't vanish on an opaque `ground`. Where black can't be read, it takes more.
bool cqStandsOut(CqColor text, CqColor ground);

/// The colour for a text that has to be read on an opaque `ground`: its own one, or where that doesn't stand out
/// a darker one of the same hue. Coloured letters get that sooner than white and grey ones: where they are pale. With
/// `isOfSeries`, grey ones count as coloured. On grounds where black can't be read, it is a lighter one. So it is for
/// coloured letters on a dark `page`, whose other letters are light, as long as they keep their hue.
CqColor cqReadableColor(CqColor text, CqColor ground, CqColor page = {255, 255, 255},
                        bool isOfSeries = false);
