#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqExport.h"

// The colours of charts until the host sets others.

/// What explains a chart beside its data: names and figures on axes, legends, captions, marks of targets.
CQ_API inline constexpr CqColor cqCaptionColor{120, 120, 120};

/// Of a chart's title.
CQ_API inline constexpr CqColor cqTitleColor{16, 16, 16};

/// Of slices, bars and lines in turn.
CQ_API inline constexpr CqColor cqSeriesColors[]{
    {90, 195, 242},  {112, 202, 87}, {255, 221, 0},  {247, 165, 80},  {252, 99, 96},
    {227, 104, 161}, {144, 61, 133}, {171, 124, 80}, {195, 181, 155}, {225, 225, 225}};
/// Of the slice or tile that stands for all that are too small.
CQ_API inline constexpr CqColor cqOthersColor{240, 240, 240, 0.7};

/// Of what went up or reached its target, and of what did not.
CQ_API inline constexpr CqColor cqIncreaseColor{91, 183, 220};
CQ_API inline constexpr CqColor cqDecreaseColor{247, 162, 51};

/// The ground on which scroll bars, gauges and KPI bars run.
CQ_API inline constexpr CqColor cqTrackColor{239, 239, 244};

/// Of the lowest, the middle and the highest value of a heat map.
CQ_API inline constexpr CqColor cqLowColor{40, 135, 180};
CQ_API inline constexpr CqColor cqMiddleColor{245, 190, 120};
CQ_API inline constexpr CqColor cqHighColor{200, 80, 25};
