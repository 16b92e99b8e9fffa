#pragma once

#include "chart/CqChartLabel.h"

/// The text over a KPI's bar, which may reach beyond the bar's coloured part. Each part of it is painted
/// in the colour that can be read there.
class CqKpiBarLabel : public CqChartLabel
{
public:
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// What lies behind the text: `bar` between two places in the label's own coordinates, and `around`
    /// elsewhere. Both are opaque. For each layout.
    void setGrounds(int barStart, int barEnd, CqColor bar, CqColor around);

private:
    void paintBetween(CqPainter& painter, int start, int end, CqColor ground);

    int m_barStart = 0;
    int m_barEnd = 0;
    CqColor m_bar;
    CqColor m_around;
};
