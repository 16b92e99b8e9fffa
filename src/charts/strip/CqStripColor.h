#pragma once

class CqChart;
struct CqColor;

/// What a strip draws its lines with: the chart's colour. While that is white, as it is at
/// first, nobody would see them, and the first of the default colours takes its place.
CqColor cqStripColor(CqChart& chart);
