#include "host/CqContext.h"

#include "foundation/CqFinally.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqPreviewDiagram.h"
#include "host/CqRestingPointer.h"
#include "output/CqPrinter.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <functional>

namespace
{

constexpr int previewUseCase = 3;

/// Also on a diagram that refuses to zoom: it would keep the ratio of the one shown before, for ever.
bool restoreZoomRatio(CqControl& control, const CqAlive<CqDiagram>& diagram, double zoomRatio)
{
    const CqZoomMode mode = diagram->getZoomMode();
    if (mode != CqZoomMode::Disabled)
        return control.setZoomRatio(zoomRatio, false);
    diagram->setZoomMode(CqZoomMode::KeepOrigin);
    const CqFinally refusing([&diagram, mode] {
        if (diagram)
            diagram->setZoomMode(mode);
    });
    return control.setZoomRatio(zoomRatio, false);
}

} // namespace

CqDiagram* CqContext::getActiveDiagram(CqControl* control) const
{
    const auto showing = m_showings.find(handleOf(control));
    return showing == m_showings.end() ? nullptr : showing->second.diagram.get();
}

void CqContext::setActiveDiagram(CqControl* control, int index)
{
    setActiveDiagram(control, diagramAtIndex(static_cast<std::size_t>(index)));
}

void CqContext::setActiveDiagram(CqControl* control, CqDiagram* diagram)
{
    if (!control)
        return;
    if (isOwnPreview(diagram)) // nobody but the context shows these: the source is meant
        diagram = static_cast<CqUseCaseDiagram*>(diagram)->getSourceDiagram();
    const CqAlive<CqContext> self(this);
    const CqAlive<CqControl> viewer(control);
    const CqAlive<CqDiagram> wanted(diagram);
    const auto isUnderWay = [&] { return self && viewer && wanted.get() == diagram; };
    endFormerActions(control, diagram);
    if (!isUnderWay())
        return;
    CqUseCaseDiagram* const useCaseDiagram = chooseUseCaseDiagram(control, diagram);
    if (isUnderWay())
        _setActiveDiagram(control, diagram, useCaseDiagram);
}

/// A menu or a list that was open when the page went would come back with it, and cover a chart until somebody clicks.
/// What other windows still show of the page stays. The host hears of the end, and may delete anybody.
void CqContext::endFormerActions(CqControl* control, CqDiagram* diagram)
{
    const auto isPrinter = [](CqControl* viewer) { return dynamic_cast<CqPrinter*>(viewer) != nullptr; };
    const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(diagram);
    CqDiagram* const page = useCaseDiagram ? useCaseDiagram->getSourceDiagram() : diagram;
    if (!page || isPrinter(control))
        return;
    std::vector<CqControl*> windows = getControlsWithDiagramWithAnyUseCases(page);
    std::erase_if(windows, isPrinter);
    if (windows.empty())
        return page->endOverlayActions();
    CqGlobalContextMenuEventDiagram* const menus = page->getGlobalContextMenuEventDiagram();
    if (menus && std::ranges::find(windows, control) == windows.end())
        menus->endActionsIn(control);
}

/// Null when the control is to show the diagram itself.
CqUseCaseDiagram* CqContext::chooseUseCaseDiagram(CqControl* control, CqDiagram* diagram)
{
    if (!diagram || dynamic_cast<CqUseCaseDiagram*>(diagram))
        return nullptr;
    const bool wantsPreview = control->containUseCase(previewUseCase);
    auto* const current = dynamic_cast<CqUseCaseDiagram*>(getActiveDiagram(control));
    if (current && (wantsPreview || !isOwnPreview(current)))
        return current;
    if (wantsPreview) {
        auto* const preview = new CqPreviewDiagram(this, diagram);
        addDiagram(preview);
        m_previews.push_back(preview);
        return preview;
    }
    const auto action = m_createUseCaseDiagramAction;
    if (!action)
        return nullptr;
    const CqAlive<CqContext> self(this);
    CqUseCaseDiagram* const created = action(diagram, control->getUseCases());
    if (self)
        addDiagram(created);
    return created;
}

void CqContext::_setActiveDiagram(CqControl* control, CqDiagram* diagram, CqUseCaseDiagram* useCaseDiagram)
{
    CqDiagram* const shown = useCaseDiagram ? useCaseDiagram : diagram;
    // Every step may call the host, which may delete whom the next one needs.
    const auto isUnderWay = [self = CqAlive(this), viewer = CqAlive(control), target = CqAlive(shown),
                             shown] { return self && viewer && target.get() == shown; };
    // Last: what the host throws over another window must not keep it from hearing of this one.
    const CqFinally fitted([self = CqAlive(this), sized = CqAlive(diagramSizedBy(control)), shown] {
        if (self && sized.get() != shown)
            self->fitToNextWindow(sized.get());
    });
    if (useCaseDiagram || getActiveDiagram(control) != diagram) {
        saveView(control);
        keepHeldBack(control);
        if (useCaseDiagram) {
            useCaseDiagram->setSourceDiagram(diagram);
            if (const auto action = m_activeUseCaseDiagramAction)
                action(diagram, useCaseDiagram, control->getUseCases());
        }
        cqRestingPointer.leavePage(control, diagram);
        if (!isUnderWay())
            return;
        cqGlobalHint.hideForControl(control); // it is about the page that goes
        if (!isUnderWay())
            return;
        show(control, shown);
        restoreView(control, shown);
        if (!isUnderWay())
            return;
        doCallback(CqMessage::ActiveDiagramChanged, 0, 0);
        if (!isUnderWay())
            return;
    }
    const auto found = m_activeDiagramActions.find(handleOf(shown));
    if (found != m_activeDiagramActions.end())
        if (const auto action = found->second)
            action(control);
}

void CqContext::show(CqControl* control, CqDiagram* diagram)
{
    Showing& showing = m_showings[handleOf(control)];
    const CqAlive<CqDiagram> former = showing.diagram;
    showing = {control, diagram};
    deleteUnusedPreview(former.get());
}

// Who decides on the size.

void CqContext::letDecideDiagramSize(CqControl* control)
{
    if (const auto showing = m_showings.find(handleOf(control)); showing != m_showings.end())
        showing->second.sizeTurn = ++m_lastSizeTurn;
}

bool CqContext::decidesDiagramSize(CqControl* control) const
{
    const auto own = m_showings.find(handleOf(control));
    return own != m_showings.end() && std::ranges::none_of(m_showings, [&](const auto& entry) {
               const Showing& other = entry.second;
               return other.control && other.diagram == own->second.diagram
                   && other.sizeTurn > own->second.sizeTurn;
           });
}

/// Null when another one has decided, or none.
CqDiagram* CqContext::diagramSizedBy(CqControl* control) const
{
    const auto showing = m_showings.find(handleOf(control));
    const bool hasDecided =
        showing != m_showings.end() && showing->second.sizeTurn > 0 && decidesDiagramSize(control);
    return hasDecided ? showing->second.diagram.get() : nullptr;
}

/// Once the window that decided on the diagram's size has left it.
void CqContext::fitToNextWindow(const CqDiagram* diagram)
{
    const CqAlive<CqContext> self(this);
    const long long lastTurn = m_lastSizeTurn;
    std::vector<CqAlive<CqControl>> controls = directViewersOf(diagram);
    std::ranges::sort(controls, std::greater(), [this](const CqAlive<CqControl>& control) {
        return m_showings[handleOf(control.get())].sizeTurn;
    });
    for (const CqAlive<CqControl>& control : controls)
        if (self && control && m_lastSizeTurn == lastTurn) // those before are minimised
            control->screenDidResize();
}

// Where a control was on each diagram.

void CqContext::addCoordinateMap(CqControl* control, CqDiagram* diagram)
{
    CqCoordinateMap& map = m_coordinateMaps[{control, diagram}];
    map.control = control;
    map.diagram = diagram;
}

CqCoordinateMap* CqContext::getCoordinateMap(CqControl* control, CqDiagram* diagram)
{
    const auto found = m_coordinateMaps.find({control, diagram});
    return found == m_coordinateMaps.end() ? nullptr : &found->second;
}

void CqContext::saveView(CqControl* control)
{
    if (CqCoordinateMap* const map = getCoordinateMap(control, getActiveDiagram(control))) {
        map->zoomRatio = control->getZoomRatio();
        map->diagramOrigin = control->getDiagramOrigin();
    }
}

void CqContext::restoreView(CqControl* control, CqDiagram* diagram)
{
    const CqAlive<CqControl> viewer(control);
    if (const CqCoordinateMap* const map = getCoordinateMap(control, diagram)) {
        const CqCoordinateMap saved = *map;
        const CqAlive<CqDiagram> shown(diagram);
        control->screenDidResize();
        const bool isZoomed = viewer && shown && restoreZoomRatio(*control, shown, saved.zoomRatio);
        const bool isMoved = viewer && control->setDiagramOrigin(saved.diagramOrigin);
        if (isZoomed || isMoved)
            return;
    }
    if (viewer)
        viewer->refresh();
}

// Previews that the context made: they go with their source or their last control.

bool CqContext::isOwnPreview(const CqDiagram* diagram) const
{
    return std::ranges::find(m_previews, diagram) != m_previews.end();
}

void CqContext::deleteUnusedPreview(CqDiagram* diagram)
{
    if (isOwnPreview(diagram) && viewersOf(diagram).empty())
        deletePreview(static_cast<CqUseCaseDiagram*>(diagram));
}

void CqContext::deletePreview(CqUseCaseDiagram* preview)
{
    takeOut(preview);
    preview->setContext(nullptr);
    preview->setSourceDiagram(nullptr); // or the source would count as dead with it
    CqRetirement::retire(preview);
}

// Actions of the host. Copies are called: an action may register another one in its
// own place.

void CqContext::registerActiveDiagramAction(CqDiagram* diagram, std::function<void(CqControl*)> action)
{
    m_activeDiagramActions[handleOf(diagram)] = std::move(action);
}

void CqContext::registerCreateUseCaseDiagramAction(
    std::function<CqUseCaseDiagram*(CqDiagram*, std::vector<int>)> action)
{
    m_createUseCaseDiagramAction = std::move(action);
}

void CqContext::registerActiveUseCaseDiagramAction(
    std::function<void(CqDiagram*, CqUseCaseDiagram*, std::vector<int>)> action)
{
    m_activeUseCaseDiagramAction = std::move(action);
}

void CqContext::registerDiagramRemovedAction(std::function<void(CqDiagram*)> action)
{
    m_diagramRemovedAction = std::move(action);
}

// Diagram modes.

void CqContext::activateDiagramMode(CqDiagram* diagram, int mode)
{
    diagram->activateDiagramMode(mode);
}

void CqContext::deactivateDiagramMode(CqDiagram* diagram, int mode)
{
    diagram->deactivateDiagramMode(mode);
}

void CqContext::resetDiagramModes(CqDiagram* diagram)
{
    diagram->resetDiagramModes();
}

bool CqContext::isDefaultDiagramMode(CqDiagram* diagram)
{
    return diagram->isDefaultDiagramMode();
}

bool CqContext::containDiagramMode(CqDiagram* diagram, int mode)
{
    return diagram->containDiagramMode(mode);
}

bool CqContext::containOnlyDiagramModes(CqDiagram* diagram, const std::vector<int>& modes)
{
    return diagram->containOnlyDiagramModes(modes);
}
