/*
 * Paints the active diagram into a window or a caller's device context in two passes. The first is
 * scaled and shifted, for the diagram, its overlays and a hint that zooms; the second follows once
 * the painter's state is restored, for what is measured in control units. A seen diagram whose
 * layout was put off gets it before the paint pass starts. Layout and drawing may delete the view
 * or a diagram, so these are tracked and tested between the steps.
 */
#include "host/CqView.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqSpace.h"
#include "host/CqContext.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqUseCaseDiagram.h"
#include "render/CqPaintConfig.h"
#include "render/CqPaintPass.h"
#include "render/CqScopedPainter.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <vector>

namespace
{

/// A paint message comes again until somebody paints.
void skipPaint(HWND window)
{
    // `BeginPaint` validates the window's update region, which ends the repeated messages although
    // nothing is drawn.
    PAINTSTRUCT paint{};
    BeginPaint(window, &paint);
    EndPaint(window, &paint);
}

/// A diagram without a colour of its own stands on white.
void paintOuterBackground(CqPainter& painter, CqControlRect rect, CqColor color)
{
    painter.addRectanglePath(rect.x, rect.y, rect.width, rect.height);
    painter.setColor(color == CqColor() ? CqColor(255, 255, 255) : color);
    painter.fill();
}

/// Overlays belong to the diagram that is seen, not to the one that shows it. Null when
/// there is none.
CqDiagram* seenDiagram(CqDiagram& active)
{
    const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(&active);
    return useCaseDiagram ? useCaseDiagram->getSourceDiagram() : &active;
}

/// The seen one, if it waits for a layout: bars would show without their places.
CqDiagram* findUnready(CqDiagram* active)
{
    CqDiagram* const seen = active ? seenDiagram(*active) : nullptr;
    return seen && seen->isLayoutPutOff() ? seen : nullptr;
}

/// Place and size are rounded by themselves, so `dirty` may end a part of a unit before the
/// pixels do. In a source that is shown small, whole objects have room there.
CqRect reachLastPixel(CqRect dirty, CqControlRect rect, const CqPaintConfig& config)
{
    // Works out the length from the far edge in pixels: at scale 0.3 with offset and start 0, an
    // edge at pixel 100 is 333.3 units away, so a length of 333 grows to 334. The maximum below
    // keeps a longer one as it is.
    const auto extent = [&](int end, int offset, int start) {
        return cqCeilToInt(end / config.scale) - offset - start;
    };
    return {dirty.x, dirty.y, std::max(dirty.width, extent(rect.x + rect.width, config.offset.x, dirty.x)),
            std::max(dirty.height, extent(rect.y + rect.height, config.offset.y, dirty.y))};
}

void paintOverlays(CqPaintConfig* config, const CqDiagram& diagram, CqRect dirty)
{
    const CqGlobalEventDiagramSet& registered = diagram.getGlobalEventDiagrams();
    // Painting an overlay may delete others or change the registered set, so the loop runs over a
    // copy whose handles become null for the dead.
    const std::vector<CqAlive<CqGlobalEventDiagram>> overlays(registered.begin(), registered.end());
    for (const CqAlive<CqGlobalEventDiagram>& overlay : overlays)
        if (overlay)
            overlay->paint(config, dirty);
}

} // namespace

void CqView::paintWin32(HWND window)
{
    if (m_context && m_context->isUpdating(this))
        skipPaint(window);
    else
        paintWindow(window, nullptr);
}

void CqView::paintWin32(HWND window, HDC deviceContext)
{
    // During an update this version simply returns; `skipPaint` is only for the version without a
    // caller's context.
    if (!m_context || !m_context->isUpdating(this))
        paintWindow(window, deviceContext);
}

void CqView::paintWindow(HWND window, HDC deviceContext)
{
    const CqAlive<CqView> self(this);
    if (CqDiagram* const unready = findUnready(getActiveDiagram()))
        unready->layoutAtOnce();
    if (!self)
        return;
    // Shares ownership, so the configuration outlives a view that is deleted while it paints.
    const std::shared_ptr<CqPaintConfig> config = m_paintConfig;
    config->target.window = window;
    config->target.callerContext = deviceContext;
    CqScopedPainter painter(config.get());
    // Runs on each way out, exceptions included, and before the painter is destroyed, because it
    // is declared after it.
    const CqFinally ended([&config] { cqAbandonPaintPass(*config); });
    painter->preparePaintConfig();
    const CqRect rect = config->paintRect;
    paint(config.get(), {rect.x, rect.y, rect.width, rect.height});
    painter->finishPaintConfig();
}

void CqView::paint(CqPaintConfig* config, CqControlRect rect)
{
    CqScopedPainter painter(config);
    if (!painter->isPaintConfigValid())
        return;
    CqControl::paint(config, rect);
    const CqAlive<CqView> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    if (!diagram)
        return;
    paintOuterBackground(*painter, rect, diagram->getOuterBackgroundColor());
    if (cqIsEmptyControlRect(rect))
        return;

    // `reachLastPixel` reads offset and scale from the configuration, so both are set before the
    // diagram is painted.
    config->offset = getDiagramOrigin();
    config->scale = getZoomRatioWithScalingFactor();
    painter->saveState();
    painter->scale(config->scale, config->scale);
    painter->translate(config->offset.x, config->offset.y);
    paintInDiagramSpace(config, *diagram.get(), rect);
    painter->restoreState();
    if (self && diagram)
        paintInControlSpace(config, *diagram.get(), rect);
}

/// The diagram and what zooms with it.
void CqView::paintInDiagramSpace(CqPaintConfig* config, CqDiagram& diagram, CqControlRect rect)
{
    const CqAlive<CqView> self(this);
    const CqAlive<CqDiagram> seen(seenDiagram(diagram));
    CqRect dirty = controlSpaceToUseCaseDiagramSpace(rect);
    // Differs for a use-case diagram, also when its source has died and `seen` is null.
    if (seen.get() != &diagram)
        dirty = reachLastPixel(dirty, rect, *config);
    // The diagram and the zoomed hint get the rectangle in the diagram's own space, the overlays
    // as it was before this conversion.
    const CqRect ownDirty = CqSpace::translateRectToTarget(dirty, nullptr, diagram.getSpace());
    diagram.paint(config, ownDirty);
    if (seen)
        paintOverlays(config, *seen.get(), dirty);
    if (self)
        paintHint(config, ownDirty, true);
}

/// What keeps its size.
void CqView::paintInControlSpace(CqPaintConfig* config, CqDiagram& diagram, CqControlRect rect)
{
    const CqAlive<CqView> self(this);
    const CqRect dirty(rect.x, rect.y, rect.width, rect.height);
    if (const CqDiagram* const seen = seenDiagram(diagram))
        if (CqDiagram* const hints = seen->getGlobalControlSpaceEventDiagram())
            hints->paint(config, dirty);
    if (self)
        paintHint(config, dirty, false);
}

void CqView::paintHint(CqPaintConfig* config, CqRect dirty, bool isZoomed)
{
    // Called once in each pass with the opposite flag, so the hint is drawn only in the pass that
    // matches its own setting.
    if (cqGlobalHint.getIsDiagramZoomedHint() == isZoomed && cqGlobalHint.shouldShowForControl(this))
        cqGlobalHint.paint(config, dirty);
}
