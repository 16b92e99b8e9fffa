/*
 * Sets up the line chart base for areas, side by side or stacked. The Y axis property holds the
 * switch, while `m_isStacked` tells for which state the present parts were built. When the two
 * differ, new parts are requested, and `beforeUpdateStructure` brings them together again.
 */
#include "charts/line/CqAreaChart.h"

#include "charts/axis/CqAxisProperty.h"
#include "charts/line/CqAreaChartStructure.h"
#include "charts/line/CqLineChartProperty.h"

CqAreaChart::CqAreaChart()
    : CqLineChartBase({CqAxisChartType::Area, CqAxisChartType::SecondaryArea, CqSymbolStyle::Area,
                       CqSymbolStyle::AreaLeft, CqSymbolStyle::AreaRight, "area",
                       CqLineChartProperty::areaKeys()})
{
    getAreaChartProperty()->setChartType(CqAxisChartType::Area);
    getAreaChartProperty()->setShowMarker(false);
}

std::string CqAreaChart::customSerializeTypeID()
{
    return "CqAreaChart";
}

// Stacking.

bool CqAreaChart::getIsStacked() const
{
    return getYAxisProperty()->getIsStacked();
}

void CqAreaChart::setIsStacked(bool isStacked)
{
    getYAxisProperty()->setIsStacked(isStacked);
    getSecondaryYAxisProperty()->setIsStacked(isStacked);
}

/// With a second axis, there is no stack.
bool CqAreaChart::canStack(const CqAxisProperty* valueAxisProperty)
{
    return valueAxisProperty == getYAxisProperty();
}

/// Live, the chart gets its other parts at the next layout.
void CqAreaChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    CqLineChartBase::axisPropertyEventUpdated(property, key);
    // Other settings of the Y axis leave the two equal, so they cause no rebuild here.
    if (property == getYAxisProperty() && m_isStacked != getIsStacked())
        requestUpdateStructure();
}

/// Before the first load, and while a text is read, nobody hears of the axis.
void CqAreaChart::beforeReloadData()
{
    if (m_isStacked != getIsStacked())
        requestUpdateStructure();
    CqLineChartBase::beforeReloadData();
}

void CqAreaChart::beforeUpdateStructure()
{
    CqLineChartBase::beforeUpdateStructure();
    // Noted at the rebuild and not at the request, so that the comparisons go by the parts that
    // really exist until then.
    m_isStacked = getIsStacked();
}

CqAxisChartStructure* CqAreaChart::createStructure()
{
    auto* const structure = new CqAreaChartStructure;
    structure->setIsStacked(getIsStacked());
    setUpStructure(*structure);
    if (getIsStacked())
        structure->setYAxisProperty(getYAxisProperty());
    return structure;
}
