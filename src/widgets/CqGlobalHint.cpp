/*
 * Keeps one hint and its space while somebody uses them, shows the hint over a control, and
 * repaints what it covers or leaves. Showing first asks the control for sizes and places, then
 * lays out the hint, and repaints last. Withdrawing forgets the control and repaints its area;
 * while the resting pointer is quiet, the control is set aside instead, until flush or the next
 * show deals with it. At most one of the showing and the set-aside control is set at a time.
 * Nothing shows before beginUse.
 */
#include "widgets/CqGlobalHint.h"

#include "foundation/CqGeometry.h"
#include "foundation/CqSpace.h"
#include "foundation/CqTolerance.h"
#include "host/CqControl.h"
#include "host/CqRestingPointer.h"
#include "host/CqUseCaseDiagram.h"
#include "widgets/CqHint.h"

#include <utility>

namespace
{

/// What the control shows another diagram through; null when it shows one directly.
CqUseCaseDiagram* useCaseDiagramOf(CqControl& control)
{
    return dynamic_cast<CqUseCaseDiagram*>(control.getActiveDiagram());
}

CqRect toPlainRect(CqControlRect rect)
{
    return {rect.x, rect.y, rect.width, rect.height};
}

/// From the diagram to where the hint lives.
CqPoint findSpot(CqPoint point, CqControl& control, bool isZoomed)
{
    if (!isZoomed) {
        const CqControlPoint spot = control.diagramSpaceToControlSpace(point);
        return {spot.x, spot.y};
    }
    CqUseCaseDiagram* const diagram = useCaseDiagramOf(control);
    return diagram ? diagram->diagramSpaceToUseCaseDiagramSpace(&control, point) : point;
}

void repaint(const CqAlive<CqControl>& control, CqRect area, bool isInDiagramSpace, bool deferUpdate)
{
    if (!control)
        return;
    // The argument's type picks the coordinates: a plain rectangle counts in the diagram's, a
    // CqControlRect in the control's.
    if (isInDiagramSpace)
        control->notifyDirtyRect(area);
    else
        control->notifyDirtyRect(CqControlRect(area.x, area.y, area.width, area.height));
    // Tested again, since the control may have died of the notification.
    if (!deferUpdate && control)
        control->updateWindow();
}

} // namespace

CqGlobalHint::CqGlobalHint() = default;

CqGlobalHint::~CqGlobalHint()
{
    m_hint.reset(); // before its space
}

void CqGlobalHint::beginUse()
{
    // The first use builds the hint; further ones just count.
    if (m_useCount++ > 0)
        return;
    m_space = std::make_unique<CqSpace>();
    m_hint = std::make_unique<CqHint>();
    m_hint->setSpace(m_space.get());
}

void CqGlobalHint::endUse()
{
    // A surplus call stops at zero, so the count never goes below it. After two uses, the first
    // end leaves 1 and the second clears up.
    if (m_useCount == 0 || --m_useCount > 0)
        return;
    m_hint.reset();
    m_space.reset();
    // With both forgotten, withdraw and flush return early and don't reach for the hint that is
    // gone.
    m_lastShowingControl = m_leftControl = {};
}

void CqGlobalHint::setScalingFactor(double factor)
{
    m_scalingFactor = factor;
    if (m_hint)
        m_hint->setScalingFactor(factor);
}

// Showing and hiding. The host may delete anybody while it is asked or told something,
// so it is asked first and told last, when this holder is no longer needed.

void CqGlobalHint::show(CqPoint point, CqControl* control, bool fixedPosition, CqHintInfo* info,
                        bool deferUpdate, CqRect rect)
{
    show(point, control, fixedPosition, info, deferUpdate, rect, {});
}

void CqGlobalHint::show(CqPoint point, CqControl* control, bool fixedPosition, CqHintInfo* info,
                        bool deferUpdate, CqRect rect, CqAlive<CqObject> owner)
{
    if (!m_hint || !control || !info)
        return;
    // A refusal also takes down a hint on show, through withdraw, so that the resting pointer
    // isn't told hintHidden.
    if (this == &cqGlobalHint && !cqRestingPointer.mayShowHint(owner.get(), control))
        return withdraw(true);
    deferUpdate |= cqRestingPointer.isQuiet();
    const CqAlive<CqControl> target(control);
    const CqAlive<CqHint> hint(m_hint.get()); // dies no later than this holder
    // A local copy, as the first of the two repaints at the end may delete this holder before the
    // second needs it.
    const bool isZoomed = m_isDiagramZoomedHint;
    // Copied so that the offset can be converted below without changing the caller's info.
    CqHintInfo content = *info;
    const CqControlSize size = control->getControlSize();
    if (!target)
        return;
    const CqPoint spot = findSpot(point, *control, isZoomed); // asks the host, too
    if (!target)
        return;
    const CqControlRect window(0, 0, size.width, size.height);
    CqRect view = toPlainRect(window);
    double scalingFactor = control->getScalingFactor();
    if (isZoomed) { // the diagram has grown already, and the hint with it
        view = control->controlSpaceToUseCaseDiagramSpace(window);
        scalingFactor = 1.0;
    } else if (fixedPosition) {
        // Converted as a size, because the offset is a distance and not a place.
        content.offset = control->diagramSpaceToControlSpace(CqSize(content.offset, content.offset)).width;
        if (target && rect != CqRect())
            view = toPlainRect(control->diagramSpaceToControlSpace(rect));
    }
    // The watch on the hint answers for this holder too, which can't be asked once it is deleted.
    // The members are touched again only after this test.
    if (!target || !hint)
        return;

    m_owner = owner;
    // A hint set aside in the quiet hasn't been repainted away yet. Its control becomes the former
    // one here, so that its old area is repainted below.
    if (m_leftControl) // this one takes its place
        m_lastShowingControl = std::exchange(m_leftControl, {});
    const CqAlive<CqControl> former = std::exchange(m_lastShowingControl, target);
    if (this == &cqGlobalHint)
        cqRestingPointer.hintShown(); // now: the host may answer the move with a layout
    // Measured before layoutHint moves the hint and changes its space.
    const CqRect formerArea = former ? extraTranslateRectToGlobal(m_hint->getRect()) : CqRect();
    if (fixedPosition)
        m_hint->setConsiderCursorSize(false);
    layoutHint(spot, view, scalingFactor, content);
    const CqRect area = extraTranslateRectToGlobal(m_hint->getRect());

    // One repaint of the union does for a move within the same control. Two controls need one
    // each, and without a former one the first of those returns at once.
    if (former == target)
        return repaint(target, cqUnionRect(formerArea, area), isZoomed, deferUpdate);
    repaint(former, formerArea, isZoomed, deferUpdate);
    repaint(target, area, isZoomed, deferUpdate);
}

void CqGlobalHint::layoutHint(CqPoint spot, CqRect view, double scalingFactor, CqHintInfo& content)
{
    // Compares with the values of the last layout, so it has to come before they are overwritten.
    if (view != m_hint->getViewRect() || scalingFactor != m_hint->getScalingFactor())
        m_hint->setRequireToVerifyLayout(true);
    setScalingFactor(scalingFactor);
    m_hint->setViewRect(view);
    m_hint->setShowAt(spot);
    m_hint->setHintInfo(&content);
    m_hint->layout();
    if (isScaled())
        return computeScaleFactoredSpace();
    // An earlier show may have left a scale and an origin behind.
    m_space->setXScale(1.0);
    m_space->setYScale(1.0);
    m_space->setRelativeOrigin({});
}

void CqGlobalHint::hide(bool deferUpdate)
{
    if (this == &cqGlobalHint)
        cqRestingPointer.hintHidden();
    withdraw(deferUpdate);
}

void CqGlobalHint::withdraw(bool deferUpdate)
{
    if (!m_lastShowingControl)
        return;
    if (cqRestingPointer.isQuiet()) {
        if (isHosts())
            return; // which hears of nothing now, and couldn't bring it back
        // Keeps the control for later instead of repainting now.
        m_leftControl = std::exchange(m_lastShowingControl, {});
        return;
    }
    // The area is worked out while the control is still known, since the conversion may need it.
    // It is forgotten before the repaint, during which the host may call back.
    const CqRect area = extraTranslateRectToGlobal(m_hint->getRect());
    repaint(std::exchange(m_lastShowingControl, {}), area, m_isDiagramZoomedHint, deferUpdate);
}

void CqGlobalHint::flush()
{
    if (!m_leftControl || cqRestingPointer.isQuiet())
        return;
    // Put back because withdraw acts on the showing control alone; the quiet is over, so this time
    // it repaints.
    m_lastShowingControl = std::exchange(m_leftControl, {});
    withdraw(true);
}

void CqGlobalHint::hideForControl(CqControl* control)
{
    if (shouldShowForControl(control))
        withdraw(true);
}

bool CqGlobalHint::isShownWithin(CqObject* node) const
{
    CqObject* const owner = m_owner.get();
    return m_lastShowingControl && owner && (owner == node || owner->hasParent(node));
}

void CqGlobalHint::resetLastShowingControl(CqControl* control)
{
    // Forgets the control without a repaint, unlike hideForControl.
    if (shouldShowForControl(control))
        m_lastShowingControl = {};
}

bool CqGlobalHint::shouldShowForControl(CqControl* control) const
{
    return control && getLastShowingControl() == control;
}

// The hint's space.

bool CqGlobalHint::isScaled() const
{
    return !cqNearlyEqual(m_scalingFactor, 1.0);
}

void CqGlobalHint::computeScaleFactoredSpace()
{
    if (!m_hint)
        return;
    const CqRect rect = m_hint->getRect();
    const CqPoint corner = m_hint->getScaledShowAt();
    m_space->setXScale(m_scalingFactor);
    m_space->setYScale(m_scalingFactor);
    // Places the scaled rectangle's corner on the wanted spot: for a corner at 100, a rectangle at
    // 40 and a factor of 1.5, the origin is 100 - 60 = 40, and 40 + 40 * 1.5 is 100 again.
    m_space->setRelativeOrigin({cqFloorToInt(corner.x - rect.x * m_scalingFactor),
                                cqFloorToInt(corner.y - rect.y * m_scalingFactor)});
}

CqRect CqGlobalHint::extraTranslateRectToGlobal(CqRect rect) const
{
    // Leaves the hint's scaled space first; a zoomed hint then goes on from the use case diagram's
    // space to the diagram's, which is what repaint expects.
    if (isScaled())
        rect = CqSpace::translateRectToTarget(rect, m_space.get(), nullptr);
    CqControl* const control = getLastShowingControl();
    CqUseCaseDiagram* const diagram = m_isDiagramZoomedHint && control ? useCaseDiagramOf(*control) : nullptr;
    return diagram ? diagram->useCaseDiagramSpaceToDiagramSpace(control, rect) : rect;
}

void CqGlobalHint::paint(CqPaintConfig* config, CqRect dirty)
{
    if (!m_hint)
        return;
    const CqRect seen = m_hint->translateRect(dirty, nullptr, m_hint.get());
    // What a scale leaves of a pixel at the edge was rounded away.
    m_hint->paint(config, isScaled() ? cqInflateRect(seen, 1, 1) : seen);
}
