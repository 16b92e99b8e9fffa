/*
 * Fills in what the shared base needs to act as a line chart: chart types, symbols, settings name
 * and keys.
 */
#include "charts/line/CqLineChart.h"

#include "charts/line/CqLineChartProperty.h"

CqLineChart::CqLineChart()
    : CqLineChartBase({CqAxisChartType::Line, CqAxisChartType::SecondaryLine, CqSymbolStyle::Line,
                       CqSymbolStyle::LineLeft, CqSymbolStyle::LineRight, "line",
                       CqLineChartProperty::lineKeys()})
{
}

std::string CqLineChart::customSerializeTypeID()
{
    return "CqLineChart";
}
