#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "scene/CqRetirement.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <utility>

namespace
{

// Pixels.
constexpr int labelMargin = 5;  // between a label and its segment's end
constexpr int wideLabelPad = 5; // of a label that is wider than its segment
constexpr int toleratedOverlap = 2;
constexpr CqColor wideLabelBackground{142, 142, 142, 0.7};
constexpr CqColor noBackground{0, 0, 0, 0.0};

CqRect inView(const CqStackedBarSegment& segment, CqRect barRect)
{
    return cqOffsetRect(const_cast<CqStackedBarSegment&>(segment).getRect(), barRect.x, barRect.y);
}

void setTextColor(CqChartLabel& label, CqColor color)
{
    CqTextProperty property = label.getTextProperty();
    property.color = color;
    label.setTextProperty(property);
}

void setTextAlign(CqChartLabel& label, CqTextAlign align)
{
    CqTextProperty property = label.getTextProperty();
    property.textAlign = align;
    label.setTextProperty(property);
}

/// A ground of its own, for a label that leaves its segment.
void putOnGround(CqChartLabel& label, CqRect& labelRect)
{
    labelRect = cqInflateRect(labelRect, wideLabelPad, 0);
    label.setBackgroundColor(wideLabelBackground);
    setTextAlign(label, CqTextAlign::Center);
}

/// The labels of the last layout, for this one. A label that finds no place is tried for the next
/// text, so that only those on show exist.
class LabelPool
{
public:
    explicit LabelPool(CqObject& view, std::vector<CqChartLabel*>& labels)
        : m_view(view), m_labels(labels), m_spare(std::exchange(labels, {}))
    {
    }
    ~LabelPool()
    {
        for (CqChartLabel* label : m_spare)
            CqRetirement::retire(label);
    }
    LabelPool(const LabelPool&) = delete;
    LabelPool& operator=(const LabelPool&) = delete;

    /// The same one until it is kept.
    CqChartLabel& next()
    {
        if (m_spare.empty()) {
            m_spare.push_back(new CqChartLabel);
            m_view.addChild(m_spare.back());
        }
        return *m_spare.back();
    }
    void keepNext()
    {
        m_labels.push_back(m_spare.back());
        m_spare.pop_back();
    }

private:
    CqObject& m_view;
    std::vector<CqChartLabel*>& m_labels;
    std::vector<CqChartLabel*> m_spare;
};

/// Edges that touch overlap, too.
bool overlapsAny(CqRect rect, const std::vector<CqRect>& accepted)
{
    return std::any_of(accepted.rbegin(), accepted.rend(),
                       [rect](CqRect other) { return cqIntersectsRect(rect, other); });
}

} // namespace

void CqBarChartDataView::layoutLabels()
{
    LabelPool pool(*this, m_cqLabels);
    if (!m_barChartProperty
        || !(m_barChartProperty->getShowDataLabels() || m_barChartProperty->getShowDataLabelPercentages()))
        return;

    const bool isStackedStyle = isStacked() && getEnableLabelStackedStyle();
    const CqRect clip = m_scrollView
        ? translateRect(m_scrollView->obtainScrollContentRect(), m_scrollView, this)
        : getBoundingRect();
    const CqTextProperty property = m_barChartProperty->getLabelTextProperty();
    // Digits are lower than their line.
    const CqRect view = cqInflateRect(getBoundingRect(), 0, toleratedOverlap);
    std::vector<CqRect> accepted;
    for (const auto& [category, bar] : m_stackedBars) {
        const CqRect barRect = bar->getRect();
        const std::vector<CqStackedBarSegment*>& segments = bar->getSegments();
        for (std::size_t i = 0; i < segments.size(); ++i) {
            CqStackedBarSegment& segment = *segments[i];
            const CqRect segmentRect = inView(segment, barRect);
            const bool hasExtent = segmentRect.width > 0 || segmentRect.height > 0;
            if (!hasExtent || !isSegmentValueVisible(bar, &segment))
                continue;

            CqChartLabel& label = pool.next();
            label.setVisible(true);
            label.setText(obtainLabelText(segment));
            label.setTextProperty(property);
            label.setBackgroundColor(noBackground);
            label.setDrawRoundRect(true);
            const CqSize size = obtainLabelSize(label, *bar, i);
            CqRect rect{segmentRect.x, segmentRect.y, size.width, size.height};
            if (m_isYAxisHorizontal) {
                rect.y -= cqCeilToInt((size.height - segmentRect.height) * 0.5);
                layoutLabelForHorizontalBar(!isStackedStyle, &segment, labelMargin, &label, barRect, rect);
            } else {
                setTextAlign(label, CqTextAlign::Center);
                rect.x -= cqCeilToInt((size.width - segmentRect.width) * 0.5);
                rect.y = std::max(rect.y, 0);
                layoutLabelForVerticalBar(!isStackedStyle, &segment, labelMargin, &label, barRect, rect);
            }
            if (!label.getVisible())
                continue;
            if (!isStackedStyle && label.getBackgroundColor() == noBackground
                && coversOtherSegment(category, segment, cqShiftAndBoundInRect(clip, rect))) {
                putOnGround(label, rect);
                setTextColor(label, property.color);
            }
            if (m_barChartProperty->getUseCustomizeDataLabelColor())
                setTextColor(label,
                             segment.getDisplayValue() >= 0.0
                                 ? m_barChartProperty->getDataLabelPositiveColor()
                                 : m_barChartProperty->getDataLabelNegativeColor());
            const CqRect wanted = std::exchange(rect, cqShiftAndBoundInRect(clip, rect));
            const bool isCut = rect.width < wanted.width || rect.height < wanted.height
                || (m_xAxis->isScrollable() && !cqContainsRect(view, rect));
            if (isCut || overlapsAny(rect, accepted))
                continue;
            accepted.push_back(cqInsetRect(rect, toleratedOverlap, toleratedOverlap));
            label.setRect(rect);
            label.bringToFront();
            label.layout();
            pool.keepNext();
        }
    }
}

/// Only bars near the label are asked: they stand in the order of their categories.
bool CqBarChartDataView::coversOtherSegment(std::size_t category, const CqStackedBarSegment& own,
                                            CqRect labelRect) const
{
    const auto isNear = [&](const CqStackedBar& bar) {
        const CqRect rect = const_cast<CqStackedBar&>(bar).getRect();
        return m_isYAxisHorizontal ? rect.y < cqMaxY(labelRect) && cqMaxY(rect) > labelRect.y
                                   : rect.x < cqMaxX(labelRect) && cqMaxX(rect) > labelRect.x;
    };
    const auto isCovered = [&](const CqStackedBar& bar) {
        const CqRect barRect = const_cast<CqStackedBar&>(bar).getRect();
        return std::ranges::any_of(bar.getSegments(), [&](const CqStackedBarSegment* segment) {
            return segment != &own
                && !cqIsEmptyRect(cqIntersectionRect(inView(*segment, barRect), labelRect));
        });
    };
    const auto start = m_stackedBars.find(category);
    for (auto bar = start; bar != m_stackedBars.end() && isNear(*bar->second); ++bar)
        if (isCovered(*bar->second))
            return true;
    for (auto bar = std::make_reverse_iterator(start); bar != m_stackedBars.rend() && isNear(*bar->second);
         ++bar)
        if (isCovered(*bar->second))
            return true;
    return false;
}

std::string CqBarChartDataView::obtainLabelText(const CqStackedBarSegment& segment)
{
    const std::string value =
        m_barChartProperty->getShowDataLabels() ? obtainValueText(segment.getDisplayValue()) : std::string();
    if (!m_barChartProperty->getShowDataLabelPercentages())
        return value;
    const std::string percentage =
        m_xyAxisChart->formatPercentage(segment.getPercentage(), m_yAxisDataFormat);
    return value.empty() ? percentage : value + " (" + percentage + ")";
}

CqSize CqBarChartDataView::obtainLabelSize(CqChartLabel& label, const CqStackedBar& bar,
                                           std::size_t segmentIndex)
{
    const LabelKey key{bar.getBarIndex(), segmentIndex, m_barChartProperty->getLabelContains()};
    const auto [size, isNew] = m_labelSizeCache.try_emplace(key);
    if (isNew) {
        label.autoResize();
        const CqRect rect = label.getRect();
        size->second = {rect.width, rect.height};
    }
    return size->second;
}

void CqBarChartDataView::layoutLabelForVerticalBar(bool outsideAllowed, CqStackedBarSegment* segment,
                                                   int margin, CqChartLabel* label, CqRect barRect,
                                                   CqRect& labelRect)
{
    const CqRect segmentRect = inView(*segment, barRect);
    if (outsideAllowed) {
        const bool isNegative = segment->getValue() < 0.0;
        const int y = isNegative ? cqMaxY(segmentRect) + margin : labelRect.y - labelRect.height - margin;
        const bool fits = isNegative ? y + labelRect.height <= cqMaxY(barRect) : y >= getContentRect().y;
        if (fits) {
            labelRect.y = y;
            setTextColor(*label, segment->getColor());
            return;
        }
    }
    if (segmentRect.height < labelRect.height + margin) {
        label->setVisible(false);
        return;
    }
    const bool isFull = isStackedTo100() && getEnableLabelStackedStyle();
    if (segment->getValue() > 0.0 || isFull)
        labelRect.y += margin;
    else
        labelRect.y = cqMaxY(segmentRect) - labelRect.height - margin;
    if (labelRect.width > segmentRect.width)
        putOnGround(*label, labelRect);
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
            setTextColor(*label, segment->getColor());
            setTextAlign(*label, isNegative ? CqTextAlign::Right : CqTextAlign::Left);
            return;
        }
    }
    setTextAlign(*label, CqTextAlign::Right);
    if (segmentRect.width < labelRect.width + margin || segmentRect.height < labelRect.height)
        label->setVisible(false);
    else
        labelRect.x = cqMaxX(segmentRect) - labelRect.width - margin;
}
