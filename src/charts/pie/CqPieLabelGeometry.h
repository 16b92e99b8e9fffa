#pragma once

#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

#include <vector>

// The geometry with which `CqPieLabelPlacer` finds room for the labels beside a pie.

using CqPieInterval = std::vector<int>; ///< first and last value

/// The quarter of a pie in which an angle lies: 1 to 4, clockwise from 12 o'clock.
int cqPieQuarter(double angle);

/// False for rectangles that only touch.
bool cqOverlap(CqRect a, CqRect b);

/// Whether the line between two points goes through a rectangle.
bool cqLineCrosses(CqPoint start, CqPoint end, CqRect rect);

/// Sorted; those that touch become one.
std::vector<CqPieInterval> cqMergeIntervals(std::vector<CqPieInterval> intervals);

/// The rows from which the next label may be stacked, the next one first. `rects` are sorted in the direction of
/// the stack.
std::vector<int> cqNextStackRows(bool isDownward, const std::vector<CqRect>& rects);
