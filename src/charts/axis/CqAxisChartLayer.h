#pragma once

#include "charts/axis/CqAxisChartBaseLayer.h"

/// A container whose children all fill it, one over the other: what a grid cell
/// with data consists of.
class CQ_API CqAxisChartLayer : public CqAxisChartBaseLayer
{
public:
    CqAxisChartLayer() = default;
    ~CqAxisChartLayer() override;

    void customLayout() override;
    // Children may reach beyond it: markers and bubbles at the ends of an axis.

    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    /// Like every node: only the children that `dirty` touches, and no paint function.
    void paint(CqPaintConfig* config, CqRect dirty) override;
};
