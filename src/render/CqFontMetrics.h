#pragma once

#include "render/CqFontOrder.h"

#include <map>

/// Where the glyphs of a font lie, so that all single lines in it stand on one
/// height whatever their characters. In pango units, measured on samples.
struct CqFontMetrics
{
    int inkTop = 0; ///< of Latin letters, from the top of their line
    int inkHeight = 0;
    int baseline = 0;
    int correction = 0; ///< at most 0: moves a line back down that East Asian letters would lift too far
    int lineHeight = 0; ///< with East Asian letters, in whole pixels
};

using CqFontMetricsCache = std::map<CqFont, CqFontMetrics, CqFontOrder>;

extern CqFontMetricsCache cqFontMetricsCache; ///< guarded by `cqGlobalMutex`

/// Measures a font when it is asked for the first time, or the first time for long.
CqFontMetrics cqFontMetrics(const CqFont& font);

/// From the top of a rectangle to the top of a single line that is drawn into it: centres Latin letters, and puts all
/// others on their baseline. `baseline` is the line's own. A turned one has no height to keep to but its own.
double cqLineTop(const CqFontMetrics& metrics, int baseline, double degree, double rectHeight);
