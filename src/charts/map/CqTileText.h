#pragma once

#include "chart/CqChartLabel.h"

/// A text on tiles. Its background has their colour, and hides the edges below it, which would strike it through.
class CqTileText : public CqChartLabel
{
public:
    /// As the colour that was set shows on the page: laid on itself, a translucent one would be a darker box.
    CqColor getBackgroundColor() override;
};
