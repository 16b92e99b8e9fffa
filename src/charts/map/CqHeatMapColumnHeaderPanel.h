#pragma once

#include "charts/map/CqHeatMapPanel.h"
#include "foundation/CqAlive.h"

class CqHeatMapLabel;

/// The labels of a heat map's columns. Slanted ones leave their rectangles, so that this panel finds
/// the one under the pointer and has it show its tooltip.
class CQ_API CqHeatMapColumnHeaderPanel : public CqHeatMapPanel
{
public:
    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool pointerCame(CqEvent event) override;
    bool pointerMoved(CqEvent event) override;
    void pointerLost() override;

private:
    static const CqFields<CqHeatMapColumnHeaderPanel>& fields();

    CqHeatMapLabel* findLabel(CqPoint point, double degree) const;
    void setCurrentLabel(CqHeatMapLabel* label);

    CqAlive<CqHeatMapLabel> m_currentShowHintLabel; ///< a child
};
