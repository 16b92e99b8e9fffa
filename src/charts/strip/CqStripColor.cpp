/*
 * Compares the three colour channels alone, so white of any opacity counts, and keeps it when
 * there are no default colours.
 */
#include "charts/strip/CqStripColor.h"

#include "chart/CqChart.h"

CqColor cqStripColor(CqChart& chart)
{
    const CqColor color = chart.getColor();
    const std::vector<CqColor> series = chart.getDefaultColorSeries();
    const bool isWhite = color.R == 255 && color.G == 255 && color.B == 255;
    return isWhite && !series.empty() ? series.front() : color;
}
