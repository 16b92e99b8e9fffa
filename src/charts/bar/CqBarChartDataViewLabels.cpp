#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarLabels.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqDigits.h"
#include "scene/CqGround.h"

#include <algorithm>

namespace
{

CqRect inView(CqStackedBarSegment& segment, CqRect barRect)
{
    return cqOffsetRect(segment.getRect(), barRect.x, barRect.y);
}

} // namespace

void CqBarChartDataView::setTextAlign(CqChartLabel& label, CqTextAlign align)
{
    CqTextProperty property = label.getTextProperty();
    property.textAlign = align;
    label.setTextProperty(property);
}

void CqBarChartDataView::layoutLabels()
{
    m_page = cqGroundOf(this);
    CqBarLabels(*this).layout();
}

/// The top of a line whose digits stand in the middle of the segment. White on white, each row of pixels beside a
/// thin one is lost.
int CqBarChartDataView::centerLine(const CqStackedBarSegment& segment, CqRect barRect, int height)
{
    constexpr double digitsBelowMiddle = 0.5; // pixels, of their line
    const CqDoubleRect rect = segment.getActualRect();
    return cqRoundToInt(barRect.y + rect.y + (rect.height - height) * 0.5 - digitsBelowMiddle);
}

bool CqBarChartDataView::leavesTopToLines() const
{
    return m_hasFiguresOfLines && m_xAxis->isScrollable() && m_hasFiguresOfLines();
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

void CqBarChartDataView::layoutLabelForVerticalBar(bool outsideAllowed, CqStackedBarSegment* segment,
                                                   int margin, CqChartLabel* label, CqRect barRect,
                                                   CqRect& labelRect)
{
    setTextAlign(*label, CqTextAlign::Center);
    const CqRect segmentRect = inView(*segment, barRect);
    if (outsideAllowed) {
        const bool isNegative = segment->getValue() < 0.0;
        const int room =
            isNegative ? cqMaxY(barRect) - cqMaxY(segmentRect) : segmentRect.y - getContentRect().y;
        if (const auto distance = obtainLabelDistance(room, labelRect.height, margin)) {
            labelRect.y =
                isNegative ? cqMaxY(segmentRect) + *distance : segmentRect.y - labelRect.height - *distance;
            return;
        }
    }
    label->setVisible(segmentRect.height >= cqDigitsOf(labelRect).height);
    const bool isFull = isStackedTo100() && getEnableLabelStackedStyle();
    if (segmentRect.height < labelRect.height + margin) // maybe with nothing but its digits inside
        labelRect.y = centerLine(*segment, barRect, labelRect.height);
    else if (segment->getValue() > 0.0 || isFull)
        labelRect.y += margin;
    else
        labelRect.y = cqMaxY(segmentRect) - labelRect.height - margin;
}

void CqBarChartDataView::layoutLabelForHorizontalBar(bool outsideAllowed, CqStackedBarSegment* segment,
                                                     int margin, CqChartLabel* label, CqRect barRect,
                                                     CqRect& labelRect)
{
    const CqRect segmentRect = inView(*segment, barRect);
    if (outsideAllowed) {
        const bool isNegative = segment->getValue() < 0.0;
        const int x = isNegative ? labelRect.x - labelRect.width - margin : cqMaxX(segmentRect) + margin;
        const bool fits = isNegative ? x >= barRect.x : x + labelRect.width <= cqMaxX(getContentRect());
        if (fits) {
            labelRect.x = x;
            setTextAlign(*label, isNegative ? CqTextAlign::Right : CqTextAlign::Left);
            return;
        }
    }
    setTextAlign(*label, CqTextAlign::Right);
    label->setVisible(segmentRect.width >= labelRect.width + margin);
    labelRect.x = cqMaxX(segmentRect) - labelRect.width - margin;
}
