/*
 * Draws the bins as lines one pixel apart and shows a tooltip for the one under the pointer. The
 * index of a bin is its pixel offset from the left edge, for the lookup as well as for the
 * drawing. The hovered index links pointer and paint: a move sets it, leaving or new bins clear
 * it, and its line is stroked apart from the others.
 */
#include "charts/strip/CqDensityChartPanel.h"

#include "charts/strip/CqStripHint.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"

#include <utility>

void CqDensityChartPanel::setFrequency(std::vector<CqDensityChartFrequency> bins)
{
    m_frequencies = std::move(bins);
    m_hovered = -1;
    setOwnHintHidden(); // of a bin that is gone
}

void CqDensityChartPanel::setBarsBackgroundColor(CqColor color)
{
    m_barsBackgroundColor = color;
    invalidate();
}

CqDensityChartFrequency CqDensityChartPanel::obtainFrequencyAtPt(CqPoint point, int* index)
{
    // Only x counts: a point at any height finds the bin of its column.
    const int bin = point.x - getContentRect().x;
    const bool isThere = bin >= 0 && static_cast<std::size_t>(bin) < m_frequencies.size();
    if (index)
        *index = isThere ? bin : -1;
    return isThere ? m_frequencies[bin] : CqDensityChartFrequency();
}

// The tooltip. It paints the window, in which the host may delete the panel.

bool CqDensityChartPanel::pointerMoved(CqEvent event)
{
    const int formerlyHovered = std::exchange(m_hovered, -1);
    if (!getHighlightable())
        return formerlyHovered != -1;
    const CqPoint point = event.getMousePoint();
    const CqDensityChartFrequency bin = obtainFrequencyAtPt(point, &m_hovered);
    // Kept in a local, like the copied bin, since showing the tooltip may delete the panel and
    // none of its members may be read afterwards.
    const bool hasChanged = m_hovered != formerlyHovered;
    if (bin.m_frequency < 1) {
        hideHint();
        return hasChanged;
    }
    CqHintInfo info = cqStripHint();
    info.title = bin.m_description;
    info.titleProperty.color = {255, 255, 255, 1.0};
    info.offset = 2;
    showHint({point.x, 0}, &event, &info);
    return hasChanged;
}

bool CqDensityChartPanel::customMouseLeave(CqEvent, bool&)
{
    const bool wasHovered = std::exchange(m_hovered, -1) != -1;
    const bool wasHighlighted = getHighlighted();
    if (wasHighlighted)
        setHighlighted(false);
    hideHint();
    return wasHighlighted || wasHovered;
}

void CqDensityChartPanel::pointerLost()
{
    CqChartSelectableObject::pointerLost();
    m_hovered = -1;
}

// Looks.

void CqDensityChartPanel::paint(CqPaintConfig* config, CqRect)
{
    const CqScopedPainter painter(config, this);
    const CqDoubleRect bounds = getBoundingRect();
    painter->saveState();
    if (m_barsBackgroundColor.A > 0.0) {
        painter->setColor(m_barsBackgroundColor);
        painter->addRectanglePath(bounds);
        painter->fill();
    }
    painter->setLineWidth(1.0);
    // Collects the wanted lines in one path and strokes them once. The 0.5 puts a line on the
    // middle of its pixel: bin 3 is drawn at 3.5 from the left and covers 3 to 4.
    const auto strokeBins = [&](CqColor color, auto isWanted) {
        for (int i = 0; i < static_cast<int>(m_frequencies.size()); ++i)
            if (m_frequencies[i].m_frequency > 0 && isWanted(i))
                painter->addLinePath(bounds.x + 0.5 + i, bounds.y, bounds.x + 0.5 + i,
                                     bounds.y + bounds.height);
        painter->setColor(color);
        painter->stroke();
    };
    // Only the window shows hovering; elsewhere -1 matches no bin, and the lines all have the
    // original colour.
    const int hovered = config->isForWindow() ? m_hovered : -1;
    strokeBins(m_originalColor, [hovered](int bin) { return bin != hovered; });
    strokeBins(getColor(), [hovered](int bin) { return bin == hovered; });
    painter->restoreState();
}
