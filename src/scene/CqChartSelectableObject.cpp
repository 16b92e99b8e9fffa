/*
 * Decides whether a chart node shows its border, from the plain border flag, the selection and the
 * highlight. The highlight comes from the pointer, so it doesn't count when a node under the
 * pointer is painted outside a window. One table of fields drives copying, writing and reading of
 * the two flags, after the base class has done its own part.
 */
#include "scene/CqChartSelectableObject.h"

#include "render/CqPaintConfig.h"
#include "serialization/CqFields.h"

#include <utility>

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
    return hasBorderWithoutPointer()
        || (m_showBorderWhenhighlighted && getHighlightable() && getHighlighted());
}

bool CqChartSelectableObject::hasBorderWithoutPointer()
{
    return (m_showBorderWhenSelected && getSelectable() && getSelected()) || m_showBorder;
}

bool CqChartSelectableObject::obtainPaintBorder(const CqPaintConfig& config)
{
    // Leaves the highlight out only for a node under the pointer; elsewhere it counts in documents
    // too.
    return isPointedAt() && !config.isForWindow() ? hasBorderWithoutPointer() : getShowBorder();
}

/// The base asks `getShowBorder`, which doesn't know what is painted into.
void CqChartSelectableObject::paint(CqPaintConfig* config, CqRect dirty)
{
    if (obtainPaintBorder(*config) == getShowBorder())
        return CqSelectableObject::paint(config, dirty);
    // The two answers differ only when the highlight flag is the sole reason for the border. So it
    // was true, and true is what has to be put back, unless the node died while it was painted.
    const CqAlive<CqChartSelectableObject> self(this);
    m_showBorderWhenhighlighted = false;
    CqSelectableObject::paint(config, dirty);
    if (self)
        m_showBorderWhenhighlighted = true;
}
