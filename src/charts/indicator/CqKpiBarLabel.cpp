/*
 * Draws one text over two grounds by painting it up to three times, clipped to the strips before,
 * on and after the bar, each in a colour readable there. Layout gives the grounds through
 * setGrounds, and paint uses them.
 */
#include "charts/indicator/CqKpiBarLabel.h"

#include "charts/indicator/CqKpiChart.h"
#include "foundation/CqReadableColor.h"
#include "render/CqScopedPainter.h"

#include <algorithm>

void CqKpiBarLabel::setGrounds(int barStart, int barEnd, CqColor bar, CqColor around)
{
    const int width = getRect().width;
    m_barStart = std::clamp(barStart, 0, width);
    // Clamped from the start on, so the strips never overlap or run backwards: with a width of
    // 100, a bar from -20 to 60 becomes 0 to 60.
    m_barEnd = std::clamp(barEnd, m_barStart, width);
    m_bar = bar;
    m_around = around;
    const bool isOnBar = m_barStart == 0 && m_barEnd == width;
    setGround(isOnBar ? bar : around, CqKpiChart::defaultSubFontColor);
}

void CqKpiBarLabel::paint(CqPaintConfig* config, CqRect dirty)
{
    const int width = getRect().width;
    const bool isAcross = m_barStart < m_barEnd && (m_barStart > 0 || m_barEnd < width);
    // A single ground, or a colour other than the default, is left to the base class.
    if (!isAcross || getTextProperty().color != CqKpiChart::defaultSubFontColor)
        return CqChartLabel::paint(config, dirty);
    CqScopedPainter painter(config, this);
    paintBetween(*painter, 0, m_barStart, m_around);
    paintBetween(*painter, m_barStart, m_barEnd, m_bar);
    paintBetween(*painter, m_barEnd, width, m_around);
}

void CqKpiBarLabel::paintBetween(CqPainter& painter, int start, int end, CqColor ground)
{
    if (start == end)
        return;
    const CqRect bounds = getBoundingRect();
    const int overhang = bounds.height; // letters may reach beyond the label, at its ends only
    const int left = start > 0 ? start : -overhang;
    const int right = end < bounds.width ? end : bounds.width + overhang;
    CqTextProperty property = getTextProperty();
    property.color = cqReadableColor(property.color, ground);
    painter.saveState();
    painter.addRectanglePath(left, -overhang, right - left, bounds.height + 2 * overhang);
    painter.clip();
    // The whole text is drawn at the same place for each strip, so its letters join up at the
    // edges.
    painter.drawText(obtainText(), getContentRect(), property);
    painter.restoreState();
}
