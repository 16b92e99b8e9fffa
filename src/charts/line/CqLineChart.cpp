#include "charts/line/CqLineChart.h"

#include "charts/axis/CqAxisProperty.h"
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

/// A live chart says so at once, as a new one does with its data.
void CqLineChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    CqLineChartBase::axisPropertyEventUpdated(property, key);
    // Only then: while another chart's settings are taken over, each setter tells again.
    if (key == "m_isStacked" && property != getXAxisProperty() && property->getIsStacked())
        property->setIsStacked(false);
}

void CqLineChart::reloadChartCacheData()
{
    if (getPreparedData()) {
        getYAxisProperty()->setIsStacked(false);
        getSecondaryYAxisProperty()->setIsStacked(false);
    }
    CqLineChartBase::reloadChartCacheData();
}
