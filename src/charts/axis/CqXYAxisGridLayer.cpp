/*
 * Paints the grid lines of an XY chart behind its X, Y and secondary Y axes. For each axis,
 * paintLines takes the visible ticks from the tick label view, converts their values to positions
 * in this layer and strokes one line across the content per tick. Lines of the secondary axis
 * shrink to short marks where the main Y axis has visible ticks, so that two sets of lines don't
 * cross the whole chart.
 */
#include "charts/axis/CqXYAxisGridLayer.h"

#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"

namespace
{

constexpr int markLength = 20;        // pixels
constexpr double leastDistance = 3.0; // pixels: closer lines are a grey area, such as behind a sparkline

} // namespace

void CqXYAxisGridLayer::paint(CqPaintConfig* config, CqRect dirty)
{
    CqAxisChartBaseLayer::paint(config, dirty);
    CqScopedPainter painter(config, this);
    painter->setLineWidth(1.0);
    painter->saveState();
    // The clip reaches one pixel beyond the layer on each side, which leaves room for lines on its
    // very edge. It ends with restoreState.
    painter->addRectanglePath(cqInflateRect(getBoundingRect(), 1, 1));
    painter->clip();
    paintLines(*painter, m_xAxis, m_xAxisTickLabelView, Reach::Full);
    paintLines(*painter, m_yAxis, m_yAxisTickLabelView, Reach::Full);
    const bool isLeftUsed = m_yAxisTickLabelView && !m_yAxisTickLabelView->obtainVisibleTicks().empty();
    paintLines(*painter, m_secondaryYAxis, m_secondaryYAxisTickLabelView,
               isLeftUsed ? Reach::Mark : Reach::Full);
    painter->restoreState();
}

/// Positions are worked out anew each time: an axis that scrolls has data views laid out,
/// but not this layer.
void CqXYAxisGridLayer::paintLines(CqPainter& painter, CqAxis* axis, CqAxisTickLabelView* view, Reach reach)
{
    if (!axis || !view || !axis->getAxisProperty() || !axis->getAxisProperty()->getShowGridLine())
        return;
    const std::vector<double> ticks = view->obtainVisibleTicks();
    if (ticks.empty())
        return;
    const double range = ticks.back() - ticks.front();
    // Eleven ticks from 0 to 100 at 0.2 pixels per unit span 20 pixels, less than the 30 needed,
    // so none is drawn. A single tick compares 0 with 0 and gets its line.
    if (range * axis->obtainCurrentValueSpacing() < leastDistance * static_cast<double>(ticks.size() - 1))
        return;
    const CqPoint origin = translatePoint({}, axis, this);
    const CqRect content = getContentRect();
    const int right = cqMaxX(content), bottom = cqMaxY(content);
    // Marks end at the right edge for level lines and at the bottom for upright ones.
    const int left = reach == Reach::Mark ? right - markLength : content.x;
    const int top = reach == Reach::Mark ? bottom - markLength : content.y;
    const int x = axis->getVectorNotationX(), y = axis->getVectorNotationY();
    const CqPoint beginning = axis->obtainValuePositionInAxis(axis->getMinValue()) + origin;
    for (const double value : ticks) {
        const CqPoint tick = axis->obtainValuePositionInAxis(value) + origin;
        if (tick == beginning && axis != m_secondaryYAxis)
            continue; // the other axis runs there
        // Through the middle of the pixels beside the tick.
        const double across = x != 0 ? tick.x + (x > 0 ? -0.5 : 0.5) : tick.y + (y > 0 ? 0.5 : -0.5);
        // An axis that runs level gets upright lines, and the reverse. With x above 0, a tick at
        // 40 gives a line at 39.5, which at a width of 1 fills one column of pixels instead of
        // blurring over two.
        if (x != 0)
            painter.addLinePath(across, top, across, bottom);
        else
            painter.addLinePath(left, across, right, across);
    }
    // All lines of this axis are in one path and stroked together, so its colour must be set
    // before the stroke.
    painter.setColor(axis->getColor());
    painter.stroke();
}
