/*
 * Finds the registered rectangle under a point and shows its texts as a tooltip. The chart clears
 * and registers the rectangles at each layout, and uses the same search to see which value was
 * pressed.
 */
#include "charts/strip/CqUniquenessChartHintLayer.h"

#include "charts/strip/CqStripHint.h"
#include "foundation/CqGeometry.h"

#include <algorithm>

void CqUniquenessChartHintLayer::registerHint(CqRect rect, const std::string& category,
                                              const std::string& value)
{
    m_barRects.push_back({rect, category, value});
}

bool CqUniquenessChartHintLayer::obtainRectAtPt(CqPoint point, CqUniquenessChartRect& found) const
{
    // Where rectangles overlap, the one registered first wins.
    const auto bar = std::ranges::find_if(
        m_barRects, [point](const auto& bar) { return cqPointInRect(point, bar.m_rect); });
    if (bar == m_barRects.end())
        return false;
    found = *bar;
    return true;
}

// The tooltip. It paints the window, in which the host may delete the layer.

bool CqUniquenessChartHintLayer::pointerMoved(CqEvent event)
{
    CqUniquenessChartRect bar;
    if (!obtainRectAtPt(event.getMousePoint(), bar)) {
        hideHint();
        return false;
    }
    CqHintInfo info = cqStripHint(bar.m_category, bar.m_value);
    // Centred on the rectangle, 2 pixels above it. `bar` is a local copy, and no member may be
    // used after this call.
    showHint({cqMidX(bar.m_rect), bar.m_rect.y - 2}, &event, &info);
    return true;
}

bool CqUniquenessChartHintLayer::customMouseLeave(CqEvent, bool&)
{
    const bool wasHighlighted = getHighlighted();
    if (wasHighlighted)
        setHighlighted(false);
    hideHint();
    return wasHighlighted;
}
