#include "host/CqView.h"

#include "foundation/CqFinally.h"
#include "foundation/CqRounding.h"
#include "foundation/CqTolerance.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace
{

constexpr double zoomSteps[] = {0.1, 0.2, 0.3, 0.5, 0.75, 1.0, 1.25, 1.5, 2.0, 3.0, 4.0, 5.0};
constexpr double defaultMinZoomRatio = 0.3;
constexpr double defaultMaxZoomRatio = 5.0;

/// Steps compare by two decimals: a ratio that came out of a calculation may lie
/// just beside one.
constexpr int toHundredths(double zoomRatio)
{
    return cqTruncToInt(zoomRatio * 100);
}

/// 1.0 from outside the steps, on the side from which they would be reached.
double nextZoomStep(double zoomRatio)
{
    const auto next = std::ranges::upper_bound(zoomSteps, toHundredths(zoomRatio), {}, toHundredths);
    if (next == std::begin(zoomSteps))
        return 1.0;
    return next == std::end(zoomSteps) ? *std::prev(next) : *next;
}

double previousZoomStep(double zoomRatio)
{
    const auto reached = std::ranges::lower_bound(zoomSteps, toHundredths(zoomRatio), {}, toHundredths);
    if (reached == std::end(zoomSteps))
        return 1.0;
    return reached == std::begin(zoomSteps) ? *reached : *std::prev(reached);
}

bool isZoomRatio(double value)
{
    return std::isfinite(value) && value > 0.0;
}

/// Of the diagram while all of it is smaller than the display.
CqControlPoint findCenter(CqControlRect diagram, CqControlSize display)
{
    if (diagram.width < display.width && diagram.height < display.height)
        return {diagram.width / 2, diagram.height / 2};
    return {display.width / 2, display.height / 2};
}

} // namespace

// Reading.

double CqView::getZoomRatio()
{
    return m_zoomRatio;
}

double CqView::getZoomRatioWithScalingFactor()
{
    return getZoomRatio() * m_scalingFactor;
}

double CqView::getMaxZoomRatio()
{
    CqDiagram* const diagram = getActiveDiagram();
    return diagram ? diagram->getMaxZoomRatio() : defaultMaxZoomRatio;
}

double CqView::getMaxZoomRatioWithScalingFactor()
{
    return getMaxZoomRatio() * m_scalingFactor;
}

double CqView::getMinZoomRatio()
{
    CqDiagram* const diagram = getActiveDiagram();
    return diagram ? diagram->getMinZoomRatio() : defaultMinZoomRatio;
}

double CqView::getMinZoomRatioWithScalingFactor()
{
    return getMinZoomRatio() * m_scalingFactor;
}

// Setting.

bool CqView::setZoomRatio(double zoomRatio, bool atCursor)
{
    return setZoomRatioWithScalingFactor(zoomRatio * m_scalingFactor, atCursor);
}

bool CqView::setZoomRatioWithScalingFactor(double zoomRatio, bool atCursor)
{
    const CqAlive<CqView> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    if (!isZoomRatio(zoomRatio) || (diagram && diagram->getZoomMode() == CqZoomMode::Disabled))
        return false;
    const double wanted = zoomRatio / m_scalingFactor;
    if (diagram)
        diagram->zoomRatioWillChange(wanted);
    if (!self)
        return false;
    const double limited = limitZoomRatio(wanted);
    if (!isZoomRatio(limited)) // the diagram's limits may be anything
        return false;
    const double former = std::exchange(m_zoomRatio, limited);
    if (!diagram || cqNearlyEqual(former, limited))
        return false;

    if (const auto anchor = findZoomAnchor(diagram->getZoomMode(), atCursor); anchor && self)
        keepInPlace(*anchor, former);
    if (self)
        hideHints();
    if (self) {
        m_isZooming = true;
        const CqFinally zoomed([&] {
            if (self)
                m_isZooming = false;
        });
        screenDidResize(); // also repaints, and sets the scroll bars
    }
    if (self)
        doCallback(CqMessage::ZoomChanged, 0, 0);
    if (diagram)
        diagram->zoomRatioDidChange(limited);
    return true;
}

/// A minimum above the maximum wins.
double CqView::limitZoomRatio(double zoomRatio)
{
    const double maximum = getMaxZoomRatio();
    const double minimum = getMinZoomRatio();
    if (zoomRatio - maximum > cqTolerance)
        zoomRatio = maximum;
    if (minimum - zoomRatio > cqTolerance)
        zoomRatio = minimum;
    return zoomRatio;
}

/// The point of the window that goes on showing the same point of the diagram. None
/// leaves the origin alone.
std::optional<CqControlPoint> CqView::findZoomAnchor(CqZoomMode mode, bool atCursor)
{
    if (mode == CqZoomMode::KeepOrigin)
        return {};
    const CqAlive<CqView> self(this);
    const CqControlSize display = getDisplaySize();
    if (self && mode == CqZoomMode::KeepCursor && atCursor)
        if (const auto cursor = findCursor(display))
            return cursor;
    if (!self)
        return {};
    return findCenter(getDiagramRectInControlSpace(), display);
}

/// Halves go to the even number: who zooms in and out again comes back to the same place.
void CqView::keepInPlace(CqControlPoint anchor, double formerZoomRatio)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    formerZoomRatio *= m_scalingFactor;
    const auto move = [&](int position, int origin) {
        return cqTruncToInt(std::nearbyint(position / zoomRatio + origin - position / formerZoomRatio));
    };
    setDiagramOrigin({move(anchor.x, m_diagramOrigin.x), move(anchor.y, m_diagramOrigin.y)});
}

// Steps. Whoever zooms wants to scroll, too.

void CqView::zoomIn(bool atCursor)
{
    m_requireScroller = true;
    if (getActiveDiagram())
        setZoomRatio(nextZoomStep(getZoomRatio()), atCursor);
}

void CqView::zoomOut(bool atCursor)
{
    m_requireScroller = true;
    if (getActiveDiagram())
        setZoomRatio(previousZoomStep(getZoomRatio()), atCursor);
}

void CqView::zoomReset()
{
    m_requireScroller = true;
    setZoomRatio(1.0, false);
}
