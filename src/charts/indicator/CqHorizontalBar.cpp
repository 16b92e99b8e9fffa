#include "charts/indicator/CqHorizontalBar.h"

#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "widgets/CqRectangle.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace
{

constexpr CqColor noColor{255, 255, 255}; // white on white
constexpr double gapShare = 0.005;        // of all values, between two segments

/// Only numbers above 0 have a share.
double shareOf(double value)
{
    return std::isfinite(value) ? std::max(value, 0.0) : 0.0;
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

/// Rounds the places of the segments, not their widths: else the last one would get what rounding has
/// left of all others.
void CqHorizontalBar::layoutSegments()
{
    const CqRect content = getContentRect();
    double sum = 0.0;
    int count = 0; // of those that show
    for (const double value : m_values) {
        sum += shareOf(value);
        count += shareOf(value) > 0.0;
    }
    const int gapCount = std::max(count - 1, 0);
    const int gap = cqFloorToInt(gapShare / (1.0 + gapCount * gapShare) * content.width);
    const int room = content.width - gapCount * gap;
    const auto placeOf = [=](double before) { return sum > 0.0 ? cqRoundToInt(before / sum * room) : 0; };

    double before = 0.0;
    int x = content.x;
    for (std::size_t i = 0; i < m_values.size(); ++i) {
        const double share = shareOf(m_values[i]);
        if (before > 0.0 && share > 0.0)
            x += gap;
        const int width = placeOf(before + share) - placeOf(before);
        m_segmentedRects[i]->setRect({x, content.y, width, content.height});
        before += share;
        x += width;
    }
}

void CqHorizontalBar::layoutInRange()
{
    const CqRect content = getContentRect();
    CqRectangle& segment = *m_segmentedRects.front();
    const double value = m_values.front();
    segment.setRect({});
    const bool hasColor = getColor() != noColor || m_defaultColorSeries.empty();
    segment.setColor(hasColor ? getColor() : m_defaultColorSeries.front());
    if (!std::isfinite(value))
        return;
    m_minValue = std::min(m_minValue, value);
    m_maxValue = std::max(m_maxValue, value);
    const double range = m_maxValue - m_minValue;
    const double start = std::min(std::max(0.0, m_minValue), m_maxValue);
    if (value == start || !std::isfinite(content.width * range))
        return;
    // Multiplied first: 29 of 100 would lose one of 58 pixels to rounding.
    const auto lengthOf = [&](double part) { return cqFloorToInt(content.width * part / range); };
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
