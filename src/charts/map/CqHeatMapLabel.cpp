/*
 * Shows a tooltip for a label while the pointer moves over it, filled from m_hintInfo. The flag
 * for rows and a hint with a title or rows must both be there for that, whereas showLabelHint asks
 * for neither. No pointer handler here claims its event: all return false.
 */
#include "charts/map/CqHeatMapLabel.h"

#include "foundation/CqChartColors.h"
#include "serialization/CqFields.h"

CqHeatMapLabel::CqHeatMapLabel() : CqHintDelegate(this), m_hintInfo(true)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
    setGround({}, cqCaptionColor);
}

// Text.

const CqFields<CqHeatMapLabel>& CqHeatMapLabel::fields()
{
    static const CqFields<CqHeatMapLabel> rows{
        {"m_hintInfo", &CqHeatMapLabel::m_hintInfo},
        {"m_index", &CqHeatMapLabel::m_index},
        {"m_rowShowLabelHint", &CqHeatMapLabel::m_rowShowLabelHint},
        {"m_columnShowLabelHint", &CqHeatMapLabel::m_columnShowLabelHint},
    };
    return rows;
}

void CqHeatMapLabel::customSerialize()
{
    CqChartLabel::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHeatMapLabel::customSerializeTypeID()
{
    return "CqHeatMapLabel";
}

bool CqHeatMapLabel::customDeserialize()
{
    // Kept in a variable so that the label's own fields are read even if those of the base fail.
    const bool isComplete = CqChartLabel::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// The tooltip.

void CqHeatMapLabel::showLabelHint(CqPoint point, CqEvent event)
{
    showHint(point, &event, &m_hintInfo);
}

/// The first move over a label is an enter.
bool CqHeatMapLabel::pointerCame(CqEvent event)
{
    return pointerMoved(event);
}

bool CqHeatMapLabel::pointerMoved(CqEvent event)
{
    if (m_rowShowLabelHint && (!m_hintInfo.title.empty() || !m_hintInfo.rowInfos.empty()))
        showLabelHint(event.getMousePoint(), event);
    return false;
}

bool CqHeatMapLabel::customMouseLeave(CqEvent, bool&)
{
    // Without the flag, a tooltip that a caller opened through showLabelHint is left open.
    if (m_rowShowLabelHint)
        hideHint();
    return false;
}
