#include "charts/map/CqHeatMapColumnHeaderPanel.h"

#include "charts/map/CqHeatMapLabel.h"
#include "foundation/CqAngle.h"
#include "foundation/CqRounding.h"
#include "host/CqView.h"
#include "serialization/CqFields.h"
#include "widgets/CqGlobalHint.h"

#include <cmath>

// Text.

const CqFields<CqHeatMapColumnHeaderPanel>& CqHeatMapColumnHeaderPanel::fields()
{
    using Panel = CqHeatMapColumnHeaderPanel;
    static const CqFields<Panel> rows{
        {"m_currentShowHintLabel", [](const Panel& panel) { return panel.m_currentShowHintLabel.get(); },
         [](Panel& panel, CqHeatMapLabel* label) { panel.m_currentShowHintLabel = label; }},
    };
    return rows;
}

void CqHeatMapColumnHeaderPanel::customSerialize()
{
    CqHeatMapPanel::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHeatMapColumnHeaderPanel::customSerializeTypeID()
{
    return "CqHeatMapColumnHeaderPanel";
}

bool CqHeatMapColumnHeaderPanel::customDeserialize()
{
    const bool isComplete = CqHeatMapPanel::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// The tooltip.

/// The one whose line of text goes through the point: from there down the slope to the cells, which
/// lie below labels that rise and above those that fall. Labels are as far apart as the cells, which may leave
/// room beside the last one.
CqHeatMapLabel* CqHeatMapColumnHeaderPanel::findLabel(CqPoint point, double degree) const
{
    const int distance = degree < 0.0 ? m_rect.height - point.y : point.y;
    const int foot = point.x - cqFloorToInt(distance / std::tan(cqToRadians(std::fabs(degree))));
    const int cellWidth =
        m_children.size() > 1 ? m_children[1]->getRect().x - m_children[0]->getRect().x : m_rect.width;
    if (foot < 0 || cellWidth <= 0)
        return nullptr;
    for (CqObject* child : m_children)
        if (auto* const label = dynamic_cast<CqHeatMapLabel*>(child);
            label && label->getIndex() == foot / cellWidth)
            return label;
    return nullptr;
}

void CqHeatMapColumnHeaderPanel::setCurrentLabel(CqHeatMapLabel* label)
{
    if (m_currentShowHintLabel.get() != label && cqGlobalHint.isShownFor(this))
        cqGlobalHint.withdraw(true);
    m_currentShowHintLabel = label;
}

/// The first move over the panel is an enter.
bool CqHeatMapColumnHeaderPanel::pointerCame(CqEvent event)
{
    return pointerMoved(event);
}

bool CqHeatMapColumnHeaderPanel::pointerMoved(CqEvent event)
{
    if (!isChild(m_currentShowHintLabel.get()))
        m_currentShowHintLabel = nullptr;
    const auto* const first = dynamic_cast<CqLabel*>(getChild(0));
    const double degree = first ? first->getTextProperty().font.degree : 0.0;
    if (degree == 0.0)
        return false; // level labels show their own
    const CqPoint point = event.getMousePoint();
    setCurrentLabel(findLabel(point, degree));
    invalidate();
    CqHeatMapLabel* const label = m_currentShowHintLabel.get();
    // For the panel: a label that the pointer has left takes its own tooltip along.
    if (label && label->getColumnShowLabelHint() && dynamic_cast<CqView*>(event.control))
        cqGlobalHint.show(translatePointToParent(point, nullptr), event.control, false, label->getHintInfo(),
                          false, {}, this);
    return false;
}

void CqHeatMapColumnHeaderPanel::pointerLost()
{
    setCurrentLabel(nullptr);
    invalidate();
}
