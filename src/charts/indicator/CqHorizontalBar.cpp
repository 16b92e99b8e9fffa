/*
 * Lays out and paints a bar of child rectangles, either as shares of a sum or, with both range
 * ends and exactly one value, as a stretch from 0 within the range. Values and rectangles are two
 * lists matched by position: addValue extends both, and while their sizes differ, layout and
 * painting do nothing. For shares, layout colours the segments before it divides the width. It
 * remembers the colours it has set, so that a later layout can replace them but keeps those of the
 * host.
 */
#include "charts/indicator/CqHorizontalBar.h"

#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "widgets/CqRectangle.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace
{

constexpr CqColor noColor{255, 255, 255}; // white on white
constexpr double gapShare = 0.005;        // of all values, between two segments

/// Only numbers above 0 have a share.
double shareOf(double value)
{
    return std::isfinite(value) ? std::max(value, 0.0) : 0.0;
}

/// Rounds the ends of the parts, not their lengths: else the last one would get what rounding has left of
/// all others.
std::vector<int> divide(int length, const std::vector<double>& values)
{
    // The running sum gives the end of a part, and the length is the distance to the end before
    // it. So 1, 1 and 1 over 100 pixels end at 33, 67 and 100 and become 33, 34 and 33. With a sum
    // of 0 all lengths are 0.
    double sum = 0.0, before = 0.0;
    for (const double value : values)
        sum += shareOf(value);
    std::vector<int> lengths;
    int start = 0;
    for (const double value : values) {
        before += shareOf(value);
        const int end = sum > 0.0 ? cqRoundToInt(before / sum * length) : 0;
        lengths.push_back(end - std::exchange(start, end));
    }
    return lengths;
}

} // namespace

CqHorizontalBar::CqHorizontalBar()
    : m_defaultColorSeries(std::begin(cqSeriesColors), std::end(cqSeriesColors))
{
    parts().fixed(m_segmentedRects).wired([this] { parts().dropOthers(*this); });
}

std::string CqHorizontalBar::customSerializeTypeID()
{
    return "CqHorizontalBar";
}

// State.

void CqHorizontalBar::setHighlightable(bool highlightable)
{
    CqObject::setHighlightable(highlightable);
    for (CqRectangle* segment : m_segmentedRects)
        segment->setHighlightable(highlightable);
}

void CqHorizontalBar::setHighlighted(bool highlighted)
{
    CqObject::setHighlighted(highlighted);
    for (CqRectangle* segment : m_segmentedRects)
        segment->setHighlighted(highlighted);
}

void CqHorizontalBar::setSelectable(bool selectable)
{
    CqObject::setSelectable(selectable);
    for (CqRectangle* segment : m_segmentedRects)
        segment->setSelectable(selectable);
}

void CqHorizontalBar::setSelected(bool selected)
{
    CqObject::setSelected(selected);
    for (CqRectangle* segment : m_segmentedRects)
        segment->setSelected(selected);
}

void CqHorizontalBar::resetSelection()
{
    for (CqRectangle* segment : m_segmentedRects)
        if (segment->getSelected())
            segment->setSelected(false);
}

void CqHorizontalBar::setSelection(unsigned int index)
{
    if (index < m_segmentedRects.size())
        m_segmentedRects[index]->setSelected(true);
}

// Data.

CqObject* CqHorizontalBar::addValue(double value)
{
    auto* const segment = new CqRectangle;
    m_values.push_back(value);
    m_segmentedRects.push_back(segment);
    addChild(segment);
    return segment;
}

// Colours.

/// Not the one that layout has chosen.
bool CqHorizontalBar::hasOwnColor(std::size_t index) const
{
    const CqColor color = m_segmentedRects[index]->getOwnColor();
    // Segments added since the last layout have no entry yet, hence the check of the size.
    const bool isGiven = index < m_givenColors.size() && color == m_givenColors[index];
    return !isGiven && color != noColor;
}

CqColor CqHorizontalBar::obtainSegmentColor(std::size_t index) const
{
    if (!m_colorSeries.empty())
        return m_colorSeries[index % m_colorSeries.size()];
    if (index >= m_segmentedRects.size())
        return {};
    if (m_defaultColorSeries.empty() || hasOwnColor(index))
        return m_segmentedRects[index]->getOwnColor();
    return m_defaultColorSeries[index % m_defaultColorSeries.size()];
}

void CqHorizontalBar::colorSegments()
{
    m_givenColors.resize(m_segmentedRects.size(), noColor);
    for (std::size_t i = 0; i < m_segmentedRects.size(); ++i) {
        const CqColor color = obtainSegmentColor(i);
        // Not recorded, as the host may have set this very colour. A white segment that gets red
        // from the defaults is recorded as red: with blue defaults the next layout turns it blue,
        // but if the host has made it green meanwhile, it stays green.
        if (color == m_segmentedRects[i]->getOwnColor())
            continue;
        m_segmentedRects[i]->setColor(color);
        m_givenColors[i] = color;
    }
}

// Layout.

bool CqHorizontalBar::isInRange() const
{
    return !std::isnan(m_minValue) && !std::isnan(m_maxValue) && m_values.size() == 1;
}

void CqHorizontalBar::customLayout()
{
    // The layouts below index the segments by the positions of the values, so both lists must have
    // the same size.
    if (!isShown())
        return;
    if (isInRange())
        layoutInRange();
    else {
        colorSegments();
        layoutSegments();
    }
    invalidate();
}

void CqHorizontalBar::layoutSegments()
{
    const CqRect content = getContentRect();
    const int width = std::max(content.width, 0);
    const auto hasShare = [](double value) { return shareOf(value) > 0.0; };
    const auto count = static_cast<int>(std::ranges::count_if(m_values, hasShare));
    const int mostGaps = std::max(count - 1, 0);
    // The share is taken of values and gaps together and rounded down: with two values, a width of
    // 300 gives 1.49 and thus a gap of 1 pixel, a width of 200 gives 0.995 and thus none.
    const int gap = cqFloorToInt(gapShare / (1.0 + mostGaps * gapShare) * width);

    // What is shorter than a pixel has no gap either, or many such would leave a hole.
    const auto isShown = [](int length) { return length > 0; };
    const auto countGaps = [&](const std::vector<int>& lengths) {
        return std::max(static_cast<int>(std::ranges::count_if(lengths, isShown)) - 1, 0);
    };
    // The first division leaves room for the most gaps and shows how many are needed at least.
    // With fewer gaps the parts get longer, and another one may reach a pixel and want a gap of
    // its own, so the count grows until it suffices. That ends at mostGaps at the latest.
    int gapCount = countGaps(divide(width - mostGaps * gap, m_values));
    std::vector<int> lengths = divide(width - gapCount * gap, m_values);
    while (countGaps(lengths) > gapCount)
        lengths = divide(width - ++gapCount * gap, m_values);

    int x = content.x;
    for (std::size_t i = 0; i < lengths.size(); ++i) {
        if (isShown(lengths[i]) && x > content.x)
            x += gap;
        m_segmentedRects[i]->setRect({x, content.y, lengths[i], content.height});
        x += lengths[i];
    }
}

void CqHorizontalBar::layoutInRange()
{
    const CqRect content = getContentRect();
    CqRectangle& segment = *m_segmentedRects.front();
    const double value = m_values.front();
    // Emptied first, so that the early returns below leave no stretch from an earlier value.
    segment.setRect({});
    const bool hasColor = getColor() != noColor || m_defaultColorSeries.empty();
    segment.setColor(hasColor ? getColor() : m_defaultColorSeries.front());
    if (!std::isfinite(value))
        return;
    // Afterwards the minimum is at most the value and the maximum at least, even if the host has
    // swapped the ends. The clamping of 0 into the range depends on that order.
    m_minValue = std::min(m_minValue, value);
    m_maxValue = std::max(m_maxValue, value);
    const double range = m_maxValue - m_minValue;
    const double start = std::min(std::max(0.0, m_minValue), m_maxValue);
    // A range of 0 ends here as well, since value and start are then equal: nothing below divides
    // by 0. The product is tested because it can overflow with finite ends.
    if (value == start || !std::isfinite(content.width * range))
        return;
    // Multiplied first: 29 of 100 would lose one of 58 pixels to rounding.
    const auto lengthOf = [&](double part) { return cqFloorToInt(content.width * part / range); };
    // In a range from -50 to 150 over 200 pixels, 0 lies at pixel 50. A value of 50 then reaches
    // from 50 to 100, and one of -30 from 20 to 50.
    const int zero = cqFloorToInt((start - m_minValue) / range * content.width + content.x);
    if (value > start) {
        segment.setRect({zero, content.y, lengthOf(value - start), content.height});
    } else {
        const int x = content.x + lengthOf(value - m_minValue);
        segment.setRect({x, content.y, zero - x, content.height});
    }
}

// Painting.

void CqHorizontalBar::paint(CqPaintConfig* config, CqRect dirty)
{
    if (!isShown())
        return;
    if (isInRange()) {
        // Around the value the background counts twice: a transparent one sets it off.
        const CqRect bounds = getBoundingRect();
        const CqRect value = m_segmentedRects.front()->getRect();
        CqScopedPainter painter(config, this);
        painter->setColor(getBackgroundColor());
        painter->addRectanglePath(bounds.x, bounds.y, value.x - bounds.x, bounds.height);
        painter->addRectanglePath(cqMaxX(value), bounds.y, cqMaxX(bounds) - cqMaxX(value), bounds.height);
        painter->fill();
    }
    CqObject::paint(config, dirty);
}
