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
    /// Like every node: only the children that `dirty` touches, and no paint function.
    void paint(CqPaintConfig* config, CqRect dirty) override;
};
