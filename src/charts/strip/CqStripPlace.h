#pragma once

class CqChart;
struct CqRect;

/// Where a strip starts in the room that its chart has for it: below the title's first
/// letter. A title beside the strip leaves it at the start of its room.
int cqStripLeft(const CqChart& chart, CqRect room);
