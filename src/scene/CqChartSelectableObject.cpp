#include "scene/CqChartSelectableObject.h"

#include "serialization/CqFields.h"

CqChartSelectableObject::CqChartSelectableObject()
{
    m_highlightColor = {224, 147, 228, 1.0};
}

void CqChartSelectableObject::copySettings(const CqChartSelectableObject& other)
{
    CqSelectableObject::copySettings(other);
    fields().copy(*this, other);
}

const CqFields<CqChartSelectableObject>& CqChartSelectableObject::fields()
{
    static const CqFields<CqChartSelectableObject> rows{
        {"m_showBorderWhenhighlighted", &CqChartSelectableObject::m_showBorderWhenhighlighted},
        {"m_showBorderWhenSelected", &CqChartSelectableObject::m_showBorderWhenSelected},
    };
    return rows;
}

void CqChartSelectableObject::customSerialize()
{
    CqSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

bool CqChartSelectableObject::customDeserialize()
{
    const bool isComplete = CqSelectableObject::customDeserialize();
    fields().deserialize(*this, *this); // texts without them are complete
    return isComplete;
}

bool CqChartSelectableObject::getShowBorder()
{
    return (m_showBorderWhenSelected && getSelectable() && getSelected())
        || (m_showBorderWhenhighlighted && getHighlightable() && getHighlighted()) || m_showBorder;
}
