#include "charts/axis/CqXYAxisGridLayer.h"

#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"

namespace
{

constexpr int markLength = 20; // pixels

} // namespace

void CqXYAxisGridLayer::customLayout()
{
    // The other axis runs along the first tick.
    cacheTicks(m_xAxisTickPositions, m_xAxis, m_xAxisTickLabelView, 1);
    cacheTicks(m_yAxisTickPositions, m_yAxis, m_yAxisTickLabelView, 1);
    cacheTicks(m_secondaryYAxisTickPositions, m_secondaryYAxis, m_secondaryYAxisTickLabelView, 0);
}

void CqXYAxisGridLayer::cacheTicks(std::vector<CqPoint>& points, CqAxis* axis, CqAxisTickLabelView* view,
                                   std::size_t firstTick)
{
    if (!axis || !view)
        return;
    points.clear();
    const std::vector<double> ticks = view->obtainVisibleTicks();
    const CqPoint origin = translatePoint({}, axis, this);
    for (std::size_t i = firstTick; i < ticks.size(); ++i)
        points.push_back(axis->obtainValuePositionInAxis(ticks[i]) + origin);
}

void CqXYAxisGridLayer::paint(CqPaintConfig* config, CqRect dirty)
{
    CqAxisChartBaseLayer::paint(config, dirty);
    CqScopedPainter painter(config, this);
    painter->setLineWidth(1.0);
    painter->saveState();
    painter->addRectanglePath(cqInflateRect(getBoundingRect(), 1, 1));
    painter->clip();
    paintLines(*painter, m_xAxis, m_xAxisTickPositions, Reach::Full);
    paintLines(*painter, m_yAxis, m_yAxisTickPositions, Reach::Full);
    paintLines(*painter, m_secondaryYAxis, m_secondaryYAxisTickPositions,
               m_yAxis ? Reach::Mark : Reach::Full);
    painter->restoreState();
}

void CqXYAxisGridLayer::paintLines(CqPainter& painter, CqAxis* axis, const std::vector<CqPoint>& points,
                                   Reach reach)
{
    if (!axis || !axis->getAxisProperty() || !axis->getAxisProperty()->getShowGridLine())
        return;
    // Lines of one pixel lie in the middle of it, on the side from which values come.
    const CqRect content = getContentRect();
    const int x = axis->getVectorNotationX();
    const double shift = x != 0 ? (x > 0 ? -0.5 : 0.5) : (axis->getVectorNotationY() > 0 ? 0.5 : -0.5);
    const int right = cqMaxX(content), bottom = cqMaxY(content);
    const int left = reach == Reach::Mark ? right - markLength : content.x;
    const int top = reach == Reach::Mark ? bottom - markLength : content.y;
    painter.setColor(axis->getColor());
    for (const CqPoint point : points) {
        if (x != 0)
            painter.addLinePath(point.x + shift, top, point.x + shift, bottom);
        else
            painter.addLinePath(left, point.y + shift, right, point.y + shift);
        painter.stroke();
    }
}
