#pragma once

#include "charts/strip/CqDensityChartFrequency.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqHintDelegate.h"

#include <vector>

/// The strip of a density chart: a line of its height for each bin that isn't empty, one
/// pixel wide. Only a highlightable strip has tooltips.
class CQ_API CqDensityChartPanel : public CqChartSelectableObject, public CqHintDelegate
{
public:
    CqDensityChartPanel() : CqHintDelegate(this) {}

    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// From the left edge on.
    std::vector<CqDensityChartFrequency>& getFrequency() { return m_frequencies; }
    void setFrequency(std::vector<CqDensityChartFrequency> bins);
    /// An empty bin, and the index -1, where there is none. `index` may be null.
    CqDensityChartFrequency obtainFrequencyAtPt(CqPoint point, int* index);

    CqColor getBarsBackgroundColor() const { return m_barsBackgroundColor; }
    void setBarsBackgroundColor(CqColor color);

private:
    std::vector<CqDensityChartFrequency> m_frequencies;
    CqColor m_barsBackgroundColor{247, 247, 247, 1.0};
    int m_hovered = -1;
};
