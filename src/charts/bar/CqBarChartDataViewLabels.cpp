#include "charts/axis/CqAxis.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarLabels.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqDigits.h"
#include "scene/CqGround.h"

#include <algorithm>

void CqBarChartDataView::layoutLabels()
{
    m_page = cqGroundOf(this);
    CqBarLabels(*this).layout();
}

/// The top of a line whose digits stand in the middle of the segment. White on white, each row of pixels beside a
/// thin one is lost.
int CqBarChartDataView::centerLine(CqStackedBar& bar, const CqStackedBarSegment& segment, int height)
{
    constexpr double digitsBelowMiddle = 0.5; // pixels, of their line
    const CqDoubleRect rect = segment.getActualRect();
    return cqRoundToInt(bar.getRect().y + rect.y + (rect.height - height) * 0.5 - digitsBelowMiddle);
}

bool CqBarChartDataView::leavesTopToLines() const
{
    return m_xAxis->isScrollable() && hasFiguresOfLines();
}

/// Between a bar and the line of its label. Where room is short, that comes closer, until its digits are a pixel
/// from the bar and from the edge of the view; none where they have no room.
std::optional<int> CqBarChartDataView::obtainLabelDistance(int room, int height, int margin) const
{
    if (room >= height + margin)
        return margin;
    if (leavesTopToLines())
        return std::nullopt;
    const int spare = cqSpareOfLine(height) - 1;
    return room >= height - 2 * spare ? std::optional(std::max(room - height, -spare)) : std::nullopt;
}

bool CqBarChartDataView::layoutLabelForVerticalBar(bool outsideAllowed, CqStackedBar& bar,
                                                   CqStackedBarSegment& segment, int margin,
                                                   CqBarLabelPlace& place)
{
    const CqRect rect = bar.obtainRectInParent(segment);
    const int height = place.rect.height;
    if (outsideAllowed) {
        const bool isNegative = segment.getValue() < 0.0;
        const int room = isNegative ? cqMaxY(bar.getRect()) - cqMaxY(rect) : rect.y - getContentRect().y;
        if (const auto distance = obtainLabelDistance(room, height, margin)) {
            place.rect.y = isNegative ? cqMaxY(rect) + *distance : rect.y - height - *distance;
            return true;
        }
    }
    if (rect.height < cqDigitsOf(place.rect).height)
        return false;
    const bool isFull = isStackedTo100() && getEnableLabelStackedStyle();
    if (rect.height < height + margin) // maybe with nothing but its digits inside
        place.rect.y = centerLine(bar, segment, height);
    else if (segment.getValue() > 0.0 || isFull)
        place.rect.y += margin;
    else
        place.rect.y = cqMaxY(rect) - height - margin;
    return true;
}

bool CqBarChartDataView::layoutLabelForHorizontalBar(bool outsideAllowed, CqStackedBar& bar,
                                                     CqStackedBarSegment& segment, int margin,
                                                     CqBarLabelPlace& place)
{
    const CqRect rect = bar.obtainRectInParent(segment);
    const int width = place.rect.width;
    if (outsideAllowed) {
        const bool isNegative = segment.getValue() < 0.0;
        const int x = isNegative ? rect.x - width - margin : cqMaxX(rect) + margin;
        const bool fits = isNegative ? x >= bar.getRect().x : x + width <= cqMaxX(getContentRect());
        if (fits) {
            place.rect.x = x;
            place.align = isNegative ? CqTextAlign::Right : CqTextAlign::Left;
            return true;
        }
    }
    if (rect.width < width + margin)
        return false;
    place.rect.x = cqMaxX(rect) - width - margin;
    place.align = CqTextAlign::Right;
    return true;
}
