#pragma once

#include "charts/strip/CqUniquenessChartRect.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqHintDelegate.h"

#include <vector>

/// Lies over the values of a uniqueness chart and shows their tooltips.
class CQ_API CqUniquenessChartHintLayer : public CqChartSelectableObject, public CqHintDelegate
{
public:
    CqUniquenessChartHintLayer() : CqHintDelegate(this) {}

    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;

    /// In this node's coordinates.
    void registerHint(CqRect rect, const std::string& category, const std::string& value);
    void clear() { m_barRects.clear(); }
    /// False, and no change, where there is none.
    bool obtainRectAtPt(CqPoint point, CqUniquenessChartRect& found) const;

    std::vector<CqUniquenessChartRect>& getBarRects() { return m_barRects; }
    void setBarRects(std::vector<CqUniquenessChartRect> rects) { m_barRects = std::move(rects); }

private:
    std::vector<CqUniquenessChartRect> m_barRects;
};
