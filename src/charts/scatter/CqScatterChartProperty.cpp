/*
 * Writes, reads, resets and changes the two bubble settings; the first three run the base class
 * before their own part. The table in `fields()` drives both writing and reading, and it has no
 * row for the data volume. Changes are announced under other names than the key in that table.
 */
#include "charts/scatter/CqScatterChartProperty.h"

#include "chart/CqChartResetType.h"
#include "serialization/CqFields.h"

const CqFields<CqScatterChartProperty>& CqScatterChartProperty::fields()
{
    using P = CqScatterChartProperty;
    static const CqFields<P> rows{{"m_showValue", &P::m_showValue, &P::setShowValue}};
    return rows;
}

void CqScatterChartProperty::customSerialize()
{
    CqAxisChartProperty::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqScatterChartProperty::customSerializeTypeID()
{
    return "CqScatterChartProperty";
}

bool CqScatterChartProperty::customDeserialize()
{
    const bool isComplete = CqAxisChartProperty::customDeserialize();
    // The call comes first in the expression, so `m_showValue` is read even if the base class
    // failed.
    return fields().deserialize(*this, *this) && isComplete;
}

void CqScatterChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    CqAxisChartProperty::customResetProperties(type, other);
    const auto* const source = dynamic_cast<CqScatterChartProperty*>(other);
    // Null, or the settings of another chart type, have nothing beyond the base part to give.
    if (!source)
        return;
    forceEvents([this, type, source] {
        setShowValue(source->m_showValue);
        if (type == CqChartResetType::All)
            setDataVolume(source->m_dataVolume);
    });
}

void CqScatterChartProperty::setShowValue(bool show)
{
    change(m_showValue, show, "m_scatterShowValue");
}

void CqScatterChartProperty::setDataVolume(unsigned long long volume)
{
    change(m_dataVolume, volume, "m_scatterDataVolume");
}
