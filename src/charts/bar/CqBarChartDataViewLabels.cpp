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
#include <optional>
#include <span>
#include <utility>

namespace
{

// Pixels.
constexpr int labelMargin = 5;  // between a label and its segment's end
constexpr int wideLabelPad = 5; // of a label that is wider than its segment
constexpr int toleratedOverlap = 2;
constexpr CqColor wideLabelBackground{142, 142, 142, 0.7};
constexpr CqColor noBackground{0, 0, 0, 0.0};
/// Times as thick as its bar: more ground would hide the ends of the bars beside it.
constexpr double mostGround = 3.0;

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

/// How far the bars reach in each column of pixels (row, where they lie): from that, a label knows
/// whether it stands on some of them, however many there are.
class Skyline
{
public:
    Skyline(CqRect view, bool areLying)
        : m_pixels(std::max(areLying ? view.height : view.width, 0) / mostColumns + 1),
          m_reaches(std::max(areLying ? view.height : view.width, 0) / m_pixels + 1),
          m_areLying(areLying)
    {
    }

    void add(CqRect segment)
    {
        if (cqIsEmptyRect(segment))
            return;
        const Reach added = alongOf(segment);
        for (Reach& reach : columnsOf(segment)) {
            // Neighbours that share a column mostly grow from one level, or one from the other's end.
            if (added.start <= reach.end && reach.start <= added.end)
                reach = {std::min(reach.start, added.start), std::max(reach.end, added.end)};
            else if (added.end - added.start > reach.end - reach.start)
                reach = added;
        }
    }
    bool isUnder(CqRect label)
    {
        const Reach along = alongOf(label);
        return std::ranges::any_of(columnsOf(label), [along](Reach reach) {
            return reach.start < along.end && along.start < reach.end && reach.start < reach.end;
        });
    }

private:
    struct Reach
    {
        int start = 0;
        int end = 0;
    };

    Reach alongOf(CqRect rect) const
    {
        return m_areLying ? Reach{rect.x, cqMaxX(rect)} : Reach{rect.y, cqMaxY(rect)};
    }
    std::span<Reach> columnsOf(CqRect rect)
    {
        const auto count = static_cast<int>(m_reaches.size());
        const int first = std::clamp((m_areLying ? rect.y : rect.x) / m_pixels, 0, count);
        const int last = ((m_areLying ? cqMaxY(rect) : cqMaxX(rect)) - 1) / m_pixels;
        return std::span(m_reaches).subspan(first, std::clamp(last + 1, first, count) - first);
    }

    static constexpr int mostColumns = 100'000; // a host may make a chart of any size
    int m_pixels;                               ///< in each column
    std::vector<Reach> m_reaches;
    bool m_areLying;
};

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

} // namespace

/// Where labels may stand, and which places are taken.
class CqBarChartDataView::LabelPlaces
{
public:
    explicit LabelPlaces(CqBarChartDataView& view)
        : m_view(view),
          m_clip(view.m_scrollView ? view.translateRect(view.m_scrollView->obtainScrollContentRect(),
                                                        view.m_scrollView, &view)
                                   : view.getBoundingRect()),
          m_isScrolled(view.m_xAxis->isScrollable())
    {
    }

    /// Moves the label into the chart. False where it is cut there, or meets another one. Beside one of its
    /// colour, it keeps a pixel free: 12 and 34 would read 1234.
    bool find(CqRect& label, std::optional<CqColor> color) const
    {
        const CqRect wanted = std::exchange(label, cqShiftAndBoundInRect(m_clip, label));
        if (label.width < wanted.width || label.height < wanted.height)
            return false;
        // Digits are lower than their line.
        const CqRect view = cqInflateRect(m_view.getBoundingRect(), 0, toleratedOverlap);
        return (!m_isScrolled || cqContainsRect(view, label))
            && std::none_of(m_taken.rbegin(), m_taken.rend(), [&](const Taken& other) {
                   const int overlap = color && other.color == color ? 0 : toleratedOverlap;
                   return cqIntersectsRect(label, cqInsetRect(other.rect, overlap, toleratedOverlap));
               });
    }
    /// Most labels never ask.
    bool isOnBars(CqRect label)
    {
        if (!m_skyline) {
            m_skyline.emplace(m_view.getBoundingRect(), m_view.m_isYAxisHorizontal);
            for (const auto& [category, bar] : m_view.m_stackedBars)
                for (const CqStackedBarSegment* segment : bar->getSegments())
                    m_skyline->add(inView(*segment, bar->getRect()));
        }
        return m_skyline->isUnder(label);
    }
    void take(CqRect label, std::optional<CqColor> color) { m_taken.push_back({label, color}); }

private:
    struct Taken
    {
        CqRect rect;
        std::optional<CqColor> color;
    };

    CqBarChartDataView& m_view;
    const CqRect m_clip;
    const bool m_isScrolled;
    std::vector<Taken> m_taken;
    std::optional<Skyline> m_skyline;
};

void CqBarChartDataView::layoutLabels()
{
    LabelPool pool(*this, m_cqLabels);
    if (!m_barChartProperty
        || !(m_barChartProperty->getShowDataLabels() || m_barChartProperty->getShowDataLabelPercentages()))
        return;
    LabelPlaces places(*this);
    for (const auto& [category, bar] : m_stackedBars) {
        const std::vector<CqStackedBarSegment*>& segments = bar->getSegments();
        for (std::size_t i = 0; i < segments.size(); ++i) {
            const CqRect rect = segments[i]->getRect();
            const bool hasExtent = rect.width > 0 || rect.height > 0;
            if (hasExtent && isSegmentValueVisible(bar, segments[i])
                && layoutLabel(pool.next(), *bar, i, places))
                pool.keepNext();
        }
    }
}

/// False where there is no room.
bool CqBarChartDataView::layoutLabel(CqChartLabel& label, CqStackedBar& bar, std::size_t index,
                                     LabelPlaces& places)
{
    CqStackedBarSegment& segment = *bar.getSegments()[index];
    label.setVisible(true);
    label.setText(obtainLabelText(segment));
    label.setTextProperty(m_barChartProperty->getLabelTextProperty());
    label.setBackgroundColor(noBackground);
    label.setDrawRoundRect(true);
    CqRect rect = placeLabelAtSegment(label, bar, index);
    if (!label.getVisible() || !places.find(rect, obtainFigureColor(label, segment)))
        return false;

    const bool isBeside = !cqIntersectsRect(rect, inView(segment, bar.getRect()));
    if (isBeside && places.isOnBars(rect))
        putOnGround(label, rect);
    if (label.getBackgroundColor() != noBackground
        && (hidesNeighbors(segment, rect) || !places.find(rect, obtainFigureColor(label, segment))))
        return false;
    colorLabel(label, bar, segment, isBeside);
    places.take(rect, obtainFigureColor(label, segment));
    label.setRect(rect);
    label.bringToFront();
    label.layout();
    return true;
}

/// None for those on a ground, whose edges keep them apart from others.
std::optional<CqColor> CqBarChartDataView::obtainFigureColor(CqChartLabel& label,
                                                             CqStackedBarSegment& segment)
{
    if (label.getBackgroundColor() != noBackground)
        return std::nullopt;
    return m_barChartProperty->obtainDataLabelColor(segment.getDisplayValue()).value_or(segment.getColor());
}

/// In the host's colour for its value, or else beside a bar in that of the bar. On the grey ground neither could
/// be read.
void CqBarChartDataView::colorLabel(CqChartLabel& label, CqStackedBar& bar, CqStackedBarSegment& segment,
                                    bool isBeside)
{
    const double value = segment.getDisplayValue();
    CqColor usual = CqBarChartProperty::defaultLabelColor;
    if (label.getBackgroundColor() == noBackground) {
        if (const auto color = m_barChartProperty->obtainDataLabelColor(value)) {
            setTextColor(label, *color);
            usual = CqBarChartProperty::obtainDefaultDataLabelColor(value);
        } else if (isBeside) {
            usual = segment.getColor();
            setTextColor(label, usual);
        }
    }
    label.setGround(isBeside ? bar.getBackgroundColor() : segment.getColor(), usual);
}

/// Where the label is to stand, in the view's coordinates. It hides where there is no room.
CqRect CqBarChartDataView::placeLabelAtSegment(CqChartLabel& label, CqStackedBar& bar, std::size_t index)
{
    const bool outsideAllowed = !isStacked() || !getEnableLabelStackedStyle();
    CqStackedBarSegment& segment = *bar.getSegments()[index];
    const CqRect barRect = bar.getRect();
    const CqRect segmentRect = inView(segment, barRect);
    const CqSize size = obtainLabelSize(label, bar, index);
    CqRect rect{segmentRect.x, segmentRect.y, size.width, size.height};
    if (m_isYAxisHorizontal) {
        rect.y -= cqCeilToInt((size.height - segmentRect.height) * 0.5);
        layoutLabelForHorizontalBar(outsideAllowed, &segment, labelMargin, &label, barRect, rect);
    } else {
        setTextAlign(label, CqTextAlign::Center);
        rect.x -= cqCeilToInt((size.width - segmentRect.width) * 0.5);
        rect.y = std::max(rect.y, 0);
        layoutLabelForVerticalBar(outsideAllowed, &segment, labelMargin, &label, barRect, rect);
    }
    return rect;
}

/// Whether the ground of a label is too large for its bar.
bool CqBarChartDataView::hidesNeighbors(const CqStackedBarSegment& segment, CqRect ground) const
{
    const CqDoubleRect bar = segment.getActualRect();
    return m_isYAxisHorizontal ? ground.height > mostGround * bar.height
                               : ground.width > mostGround * bar.width;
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
