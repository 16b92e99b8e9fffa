#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "render/CqScopedPainter.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

// Degrees: the ring runs from the left end, over the top, to the right one.
constexpr double leftEnd = 180.0;
constexpr double rightEnd = 360.0;
constexpr double overlap = 0.5; // of neighbours, so that no gap shines through

/// A part of the ring. What doesn't end with it reaches a little into what comes next.
void fillSegment(CqPainter& painter, CqPoint center, int outerRadius, int innerRadius, double start,
                 double sweep, CqColor color)
{
    if (start + sweep < rightEnd)
        sweep += overlap;
    painter.addCircleArcPath(center.x, center.y, outerRadius, start, sweep);
    if (innerRadius > 0)
        painter.joinCircleArcPath(center.x, center.y, innerRadius, start + sweep, -sweep);
    else
        painter.addLinePath(center.x, center.y);
    painter.setColor(color);
    painter.fill();
}

} // namespace

/// The ring lies under the children: the needle doesn't cover the value, and nothing the
/// toolbox.
void CqGaugeChart::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    if (!cqIsEmptyRect(m_pipeRect)) {
        paintPartitions(*painter);
        paintTarget(*painter);
        paintPointer(*painter);
    }
    paintChildren(config, dirty);
}

int CqGaugeChart::obtainInnerRadius() const
{
    return cqCeilToInt((1.0 - m_pipeWithPercentage) * (m_pipeRect.width / 2));
}

/// Needle and filling stop at the ends of the scale. 0 also without a value.
double CqGaugeChart::obtainValueAngle() const
{
    return std::clamp(m_valueRatio, 0.0, 1.0) * 180.0;
}

void CqGaugeChart::paintPartitions(CqPainter& painter) const
{
    const double valueEnd = leftEnd + obtainValueAngle();
    const auto fill = [&](double start, double sweep, CqColor color) {
        fillSegment(painter, obtainPipeCenter(), m_pipeRect.width / 2, obtainInnerRadius(), start, sweep,
                    color);
    };
    double start = leftEnd;
    for (int i = 0; i < obtainPipePartition(); ++i) {
        const double sweep = leftEnd + obtainPartitionAngle(i) - start;
        if (sweep < 0.0)
            continue;
        const CqColor color = _obtainPipePartitionColor(i);
        fill(start, sweep, m_showPointer ? color : m_pipeBackgroundColor);
        if (!m_showPointer && valueEnd > start)
            fill(start, std::min(sweep, valueEnd - start), color);
        start += sweep;
    }
}

/// A line across the ring.
void CqGaugeChart::paintTarget(CqPainter& painter) const
{
    if (!cqIsNumber(m_targetRatio))
        return;
    constexpr int excess = 4; // pixels, on both sides
    const int radius = m_pipeRect.width / 2;
    const CqPoint center = obtainPipeCenter();
    painter.saveState();
    painter.translate(center.x, center.y);
    painter.rotate(m_targetRatio * 180.0);
    painter.addLinePath(-radius - excess, 0, excess - obtainInnerRadius(), 0);
    painter.setLineWidth(radius * 0.014);
    painter.setColor(m_pipeTargetColor);
    painter.stroke();
    painter.restoreState();
}

/// Without a scale, only the minimum has a place: at any other value, the needle would tell that one.
void CqGaugeChart::paintPointer(CqPainter& painter) const
{
    const bool hasPlace = m_valueRatio != -cqMissingNumber || m_value == obtainMinValueData();
    if (!m_showPointer || !hasPlace)
        return;
    const int radius = m_pipeRect.width / 2;
    const CqPoint center = obtainPipeCenter();
    painter.saveState();
    painter.translate(center.x, center.y);
    painter.setColor(m_pointerColor);
    painter.addCircleArcPath(0, 0, cqCeilToInt(radius * 0.04), 0, 360);
    painter.fill();
    painter.rotate(obtainValueAngle());
    painter.addLinePath(-cqCeilToInt(radius * 0.86), 0, 0, 0);
    painter.setLineWidth(cqCeilToInt(radius * 0.028));
    painter.setLineCap(CqLineCapStyle::Round);
    painter.stroke();
    painter.restoreState();
}

// The tooltip.

bool CqGaugeChart::isOverPipe(CqPoint point) const
{
    const CqPoint center = obtainPipeCenter();
    return point.y <= center.y && std::hypot(point.x - center.x, point.y - center.y) < m_pipeRect.height;
}

bool CqGaugeChart::pointerMoved(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    const CqAlive<CqGaugeChart> self = this;
    const CqAlive<CqControl> window = event.control;
    const bool mustRepaint = CqChart::pointerMoved(event); // asks the host about the toolbox
    if (!self)
        return false;
    event.control = window.get();
    // Last: both paint at once, and the host may delete the chart in that.
    if (isOverPipe(point))
        showHint(point, &event, &m_hintInfo);
    else if (ownsHint())
        hideHint();
    return mustRepaint;
}

bool CqGaugeChart::customMouseLeave(CqEvent event, bool& route)
{
    const bool mustRepaint = CqChart::customMouseLeave(event, route);
    if (ownsHint())
        hideHint();
    return mustRepaint;
}
