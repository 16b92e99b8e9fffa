/*
 * Draws a bar chart view: the background, then the bars, then the value labels on top, clipped
 * where the x axis scrolls. Bars take one of two paths. Thin ones are gathered into a `CqThinBars`
 * and drawn together by way of `m_thinBars`, which `addDirtyRect` tells of changes; wider ones
 * paint themselves as children.
 */
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqThinBars.h"
#include "foundation/CqGeometry.h"
#include "render/CqDigits.h"
#include "render/CqPaintConfig.h"
#include "render/CqPixelCache.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"

namespace
{

constexpr CqColor bandColor{222, 222, 222, 0.6};

void paintChild(CqPaintConfig* config, CqObject& view, CqObject& child, CqRect dirty)
{
    // The dirty rectangle is moved into the child's coordinates first, since both the test and the
    // child's own painting use them. A hidden child, or one outside it, is skipped.
    if (const CqRect seen = view.translateRectToChild(dirty, &child);
        child.getVisible() && child.inRect(seen))
        child.paint(config, seen);
}

} // namespace

void CqBarChartDataView::paintHighlightBand(CqPaintConfig* config)
{
    // A default rectangle stands for no band, and only windows get one.
    if (m_highlightRect == CqDoubleRect() || !config->isForWindow())
        return;
    CqScopedPainter painter(config, this);
    painter->setColor(bandColor);
    painter->addRectanglePath(cqIntersectionDoubleRect(m_highlightRect, getBoundingRect()));
    painter->fill();
}

CqRect CqBarChartDataView::customDirtyRect()
{
    return cqInflateRect(getBoundingRect(), cqMostSpareOfLine, cqMostSpareOfLine, 0, roomBeforeLegend);
}

// The clip holds until the painter's state is restored, so callers save the state first.
void CqBarChartDataView::clipScrolled(CqPainter& painter)
{
    if (!m_xAxis || !m_xAxis->isScrollable())
        return;
    painter.addRectanglePath(cqInflateRect(getBoundingRect(), 1, 1));
    painter.clip();
}

void CqBarChartDataView::followPage()
{
    if (hasAxes() && m_page != cqGroundOf(this))
        layoutLabels();
}

void CqBarChartDataView::paint(CqPaintConfig* config, CqRect dirty)
{
    followPage();
    CqScopedPainter painter(config, this);
    painter->saveState();
    clipScrolled(*painter);
    paintBackground(*painter);
    paintBars(config, dirty);
    if (m_paintsLabels)
        paintLabels(config, dirty);
    painter->restoreState();
}

void CqBarChartDataView::paintBars(CqPaintConfig* config, CqRect dirty)
{
    if (areBarsThin())
        m_thinBars->show(config, *this, getBoundingRect(), dirty,
                         [this, config](CqRect) { paintThinBars(config); });
    else
        for (const auto& [category, bar] : m_stackedBars)
            paintChild(config, *this, *bar, dirty);
}

void CqBarChartDataView::paintLabels(CqPaintConfig* config, CqRect dirty)
{
    // Has its own painter, saved state and clip, and so doesn't lean on those of `paint`.
    CqScopedPainter painter(config, this);
    painter->saveState();
    clipScrolled(*painter);
    for (CqChartLabel* label : m_cqLabels)
        paintChild(config, *this, *label, dirty);
    painter->restoreState();
}

void CqBarChartDataView::addDirtyRect(CqRect rect)
{
    m_thinBars->addChange(rect);
    CqAxisChartDataView::addDirtyRect(rect);
}

void CqBarChartDataView::addGrounds(CqThinBars& bars)
{
    for (const auto& [category, bar] : m_stackedBars)
        bars.addGround(bar->getActualRect(), bar->getBackgroundColor());
}

void CqBarChartDataView::paintThinBars(CqPaintConfig* config)
{
    // Ungrouped bars of 0.8 pixels are below the limit of 1.0 and get combined: stacked ones by
    // `keepLongest`, others by `merge`. At exactly 1.0 they are drawn as added.
    CqThinBars bars(m_isYAxisHorizontal);
    addGrounds(bars);
    for (const auto& [category, bar] : m_stackedBars)
        bars.add(*bar);
    // Without groups and the gaps between them, no column of pixels stays free from a pixel on.
    if (m_barWidth < (isGroupedLayout() ? mergedBarWidth : 1.0))
        isStacked() ? bars.keepLongest() : bars.merge();
    bars.draw(*CqScopedPainter(config, this));
}
