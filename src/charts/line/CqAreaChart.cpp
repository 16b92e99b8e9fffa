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

bool CqAreaChart::customDeserialize()
{
    const bool isComplete = CqLineChartBase::customDeserialize();
    if (!hasDiedInRead())
        m_isStacked = getYAxisProperty()->getIsStacked();
    return isComplete;
}

// Stacking.

void CqAreaChart::setIsStacked(bool isStacked)
{
    if (m_isStacked == isStacked)
        return;
    m_isStacked = isStacked;
    getYAxisProperty()->setIsStacked(isStacked);
    getSecondaryYAxisProperty()->setIsStacked(isStacked);
}

/// The host may also stack by the axis.
void CqAreaChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    if (property == getYAxisProperty() && key == "m_isStacked")
        m_isStacked = property->getIsStacked();
    CqLineChartBase::axisPropertyEventUpdated(property, key);
}

CqAxisChartStructure* CqAreaChart::createStructure()
{
    auto* const structure = new CqAreaChartStructure;
    structure->setIsStacked(m_isStacked);
    setUpStructure(*structure);
    if (m_isStacked)
        structure->setYAxisProperty(getYAxisProperty());
    return structure;
}
