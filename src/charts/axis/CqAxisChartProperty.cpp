#include "charts/axis/CqAxisChartProperty.h"

#include "serialization/CqFields.h"

CqAxisChartProperty::CqAxisChartProperty(const CqAxisChartProperty& other) : CqJsonObject(other)
{
    fields().copy(*this, other);
}

CqAxisChartProperty& CqAxisChartProperty::operator=(const CqAxisChartProperty& other)
{
    CqJsonObject::operator=(other);
    fields().copy(*this, other);
    return *this;
}

CqAxisChartProperty::~CqAxisChartProperty() = default;

const CqFields<CqAxisChartProperty>& CqAxisChartProperty::fields()
{
    using P = CqAxisChartProperty;
    static const CqFields<P> rows{
        {"m_dataStyle", &P::m_dataStyle, &P::setDataStyle},
        {"m_dataDensity", &P::m_dataDensity, &P::setDataDensity},
        {"m_showDataLabels", &P::m_showDataLabels, &P::setShowDataLabels},
        {"m_showDataLabelPercentages", &P::m_showDataLabelPercentages, &P::setShowDataLabelPercentages},
        {"m_useCustomizeDataLabelColor", &P::m_useCustomizeDataLabelColor, &P::setUseCustomizeDataLabelColor},
        {"m_dataLabelPositiveColor", &P::m_dataLabelPositiveColor, &P::setDataLabelPositiveColor},
        {"m_dataLabelNegativeColor", &P::m_dataLabelNegativeColor, &P::setDataLabelNegativeColor},
    };
    return rows;
}

void CqAxisChartProperty::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqAxisChartProperty::customSerializeTypeID()
{
    return "CqAxisChartProperty";
}

bool CqAxisChartProperty::customDeserialize()
{
    return fields().deserialize(*this, *this);
}

void CqAxisChartProperty::customResetProperties(CqChartResetType, CqAxisChartProperty* other)
{
    if (other)
        forceEvents([this, other] { fields().assign(*this, *other); });
}

void CqAxisChartProperty::forceEvents(const std::function<void()>& assign)
{
    m_forceTriggerEvents = true;
    assign();
    m_forceTriggerEvents = false;
}

void CqAxisChartProperty::tell(const char* key)
{
    const UpdatedEvent event = m_updatedEvent; // may replace itself while it runs
    if (event)
        event(key);
}

// Labels.

CqAxisChartLabelDisplayOption CqAxisChartProperty::getLabelContains() const
{
    if (!m_showDataLabels)
        return CqAxisChartLabelDisplayOption::PercentageOnly;
    return m_showDataLabelPercentages ? CqAxisChartLabelDisplayOption::ValueAndPercentage
                                      : CqAxisChartLabelDisplayOption::ValueOnly;
}

void CqAxisChartProperty::setLabelContains(CqAxisChartLabelDisplayOption option)
{
    setShowDataLabels(option != CqAxisChartLabelDisplayOption::PercentageOnly);
    setShowDataLabelPercentages(option != CqAxisChartLabelDisplayOption::ValueOnly);
}

// One line each: they read as a table.
// clang-format off

void CqAxisChartProperty::setDataStyle(CqChartDataStyle style) { change(m_dataStyle, style, "m_dataStyle"); }
void CqAxisChartProperty::setDataDensity(CqChartDataDensity density) { change(m_dataDensity, density, "m_dataDensity"); }
void CqAxisChartProperty::setShowDataLabels(bool show) { change(m_showDataLabels, show, "m_showDataLabels"); }
void CqAxisChartProperty::setShowDataLabelPercentages(bool show) { change(m_showDataLabelPercentages, show, "m_showDataLabelPercentages"); }
void CqAxisChartProperty::setUseCustomizeDataLabelColor(bool useCustomized) { change(m_useCustomizeDataLabelColor, useCustomized, "m_useCustomizeDataLabelColor"); }
void CqAxisChartProperty::setDataLabelPositiveColor(CqColor color) { change(m_dataLabelPositiveColor, color, "m_dataLabelPositiveColor"); }
void CqAxisChartProperty::setDataLabelNegativeColor(CqColor color) { change(m_dataLabelNegativeColor, color, "m_dataLabelNegativeColor"); }
