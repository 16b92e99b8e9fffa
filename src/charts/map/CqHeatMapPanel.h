#pragma once

#include "scene/CqPanel.h"

/// A part of a heat map: it cuts off what leaves its content. Its children count from its corner.
class CQ_API CqHeatMapPanel : public CqPanel
{
public:
    std::string customSerializeTypeID() override;

    void paint(CqPaintConfig* config, CqRect dirty) override;

protected:
    void giveSpace(CqObject* child) override;
};
