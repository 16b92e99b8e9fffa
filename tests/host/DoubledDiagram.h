#pragma once

#include "host/CqUseCaseDiagram.h"

/// A host's own use-case diagram: it shows its source twice as large, moved by five units.
class DoubledDiagram : public CqUseCaseDiagram
{
public:
    using CqUseCaseDiagram::CqUseCaseDiagram;
    double getUseCaseZoomRatio(CqControl*) override { return 2; }
    CqPoint getUseCaseOrigin(CqControl*) override { return {5, 0}; }
};
