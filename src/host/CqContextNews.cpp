/*
 * Finds the controls that show a diagram and passes news to them: dirty rectangles, repaints, and
 * changes of size, alignment and cursor. Nearly all lookups rest on viewersOf, which marks a
 * control as direct or as showing the diagram through a use-case diagram. News about a diagram
 * goes through tellViewers and tell, at once or posted; news for the whole context goes through
 * tellEveryControl. Dirty rectangles wait in m_dirtyRects until a notifyDirtyRect finds no update
 * bracket open. A listener may call the host, so the loops work on copies and check who is still
 * alive.
 */
#include "host/CqContext.h"

#include "foundation/CqGeometry.h"
#include "host/CqSpaceConversions.h"
#include "host/CqUseCaseDiagram.h"

#include <algorithm>

// Who shows what.

/// In the order of their creation. All are alive when this returns.
std::vector<CqAlive<CqControl>> CqContext::showingControls() const
{
    CqControlSet controls;
    for (const auto& [handle, showing] : m_showings)
        if (CqControl* const control = showing.control.get())
            controls.insert(control);
    return {controls.begin(), controls.end()};
}

/// Nobody shows null, also where controls show nothing.
std::vector<CqContext::Viewer> CqContext::viewersOf(const CqDiagram* diagram) const
{
    // Looks one level deep. Where control A shows use-case diagram U with source D, viewersOf(U)
    // holds A as direct and viewersOf(D) holds A as not direct.
    std::vector<Viewer> viewers;
    if (!diagram)
        return viewers;
    for (const CqAlive<CqControl>& control : showingControls()) {
        CqDiagram* const shown = getActiveDiagram(control.get());
        const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(shown);
        if (shown == diagram)
            viewers.push_back({control, true});
        else if (useCaseDiagram && useCaseDiagram->getSourceDiagram() == diagram)
            viewers.push_back({control, false});
    }
    return viewers;
}

// Keeps the order of viewersOf. Callers rely on it: notifyInputValue asks the first control, and
// isUpdating for a diagram looks at the last.
std::vector<CqAlive<CqControl>> CqContext::directViewersOf(const CqDiagram* diagram) const
{
    std::vector<CqAlive<CqControl>> controls;
    for (const Viewer& viewer : viewersOf(diagram))
        if (viewer.isDirect)
            controls.push_back(viewer.control);
    return controls;
}

/// The use-case diagrams through which controls show the diagram.
std::vector<CqAlive<CqDiagram>> CqContext::obtainParentUseCaseDiagram(const CqDiagram* diagram) const
{
    std::vector<CqAlive<CqDiagram>> parents;
    // Two controls may share one use-case diagram. It is listed once, so that notifyDirtyRect
    // doesn't post for it twice over.
    for (const Viewer& viewer : viewersOf(diagram))
        if (const CqAlive<CqDiagram> parent = getActiveDiagram(viewer.control.get());
            !viewer.isDirect && std::ranges::find(parents, parent) == parents.end())
            parents.push_back(parent);
    return parents;
}

// A direct viewer counts whatever its use cases are; one that shows the diagram through a use-case
// diagram counts only if it has this use case. The pointers are plain, so they hold only until
// something may delete a control.
std::vector<CqControl*> CqContext::getControlsWithDiagram(CqDiagram* diagram, int useCase)
{
    std::vector<CqControl*> controls;
    for (const Viewer& viewer : viewersOf(diagram))
        if (viewer.isDirect || viewer.control->containUseCase(useCase))
            controls.push_back(viewer.control.get());
    return controls;
}

// Controls that show the diagram through a use-case diagram are left out, even when their use
// cases match.
std::vector<CqControl*> CqContext::getControlsWithDiagramWithOnlyUseCases(CqDiagram* diagram,
                                                                          std::vector<int> useCases)
{
    std::vector<CqControl*> controls;
    for (const CqAlive<CqControl>& control : directViewersOf(diagram))
        if (control->containOnlyUseCases(useCases))
            controls.push_back(control.get());
    return controls;
}

// Direct or not, each viewer counts. endFormerActions needs this to tell whether some window still
// shows the page.
std::vector<CqControl*> CqContext::getControlsWithDiagramWithAnyUseCases(CqDiagram* diagram)
{
    std::vector<CqControl*> controls;
    for (const Viewer& viewer : viewersOf(diagram))
        controls.push_back(viewer.control.get());
    return controls;
}

// How controls hear of something. Any of them may call the host, which may change
// who shows what, or delete the next one.

/// Controls that show the diagram directly hear it at once, those that show it
/// through a use-case diagram after the current event.
void CqContext::tellViewers(CqDiagram* diagram, const News& news)
{
    const CqAlive<CqContext> self(this);
    // The list is fixed before the first news goes out, so a control that starts to show the
    // diagram meanwhile doesn't hear. One that has left m_showings by its turn is skipped.
    for (const Viewer& viewer : viewersOf(diagram)) {
        if (!self)
            return;
        if (m_showings.contains(handleOf(viewer.control.get())))
            tell(viewer, diagram, news);
    }
}

/// What comes later is dropped when the control, the subject or this context has
/// died by then.
void CqContext::tell(const Viewer& viewer, CqLiving* subject, const News& news)
{
    CqControl* const control = viewer.control.get();
    if (!control)
        return;
    if (viewer.isDirect) {
        news(*control);
        return;
    }
    // The news is copied into the action, because the caller's own may be gone when it runs. The
    // subject need not be a diagram: update brackets pass the context, so that their end arrives
    // even after the diagram has died.
    postAction(control, [self = CqAlive(this), listener = viewer.control, about = CqAlive(subject), news] {
        if (self && listener && about)
            news(*listener.get());
    });
}

// Goes by m_controls and not by m_showings, so controls without a diagram hear too. The copy keeps
// the loop valid when a listener adds or removes controls, and the last check skips those removed
// since.
void CqContext::tellEveryControl(const News& news)
{
    const CqAlive<CqContext> self(this);
    const std::vector<CqAlive<CqControl>> controls(m_controls.begin(), m_controls.end());
    for (const CqAlive<CqControl>& control : controls)
        if (self && control && m_controls.contains(control.get()))
            news(*control.get());
}

// Dirty rectangles.

void CqContext::setDirtyRect(CqDiagram* diagram, CqRect rect)
{
    // Replaces what was kept and joins nothing. To extend a rectangle, read it with getDirtyRect
    // first.
    m_dirtyRects[handleOf(diagram)] = rect;
}

CqRect CqContext::getDirtyRect(CqDiagram* diagram)
{
    const auto found = m_dirtyRects.find(handleOf(diagram));
    return found == m_dirtyRects.end() ? CqRect() : found->second;
}

void CqContext::clearDirtyRect(CqDiagram* diagram)
{
    m_dirtyRects.erase(handleOf(diagram));
}

void CqContext::notifyDirtyRect(CqDiagram* diagram)
{
    // The rectangle stays in m_dirtyRects while the bracket is open. When the control's bracket
    // closes, tellHeldBack calls this again and it goes out then.
    if (isUpdating(diagram))
        return;
    const CqRect rect = getDirtyRect(diagram);
    clearDirtyRect(diagram); // first: the host may make something else dirty while it is told
    if (!cqIsEmptyRect(rect))
        tellViewers(diagram, [rect](CqControl& control) { control.notifyDirtyRect(rect); });
}

void CqContext::notifyDirtyRect(CqControl* control)
{
    if (!control || isUpdating(control))
        return;
    CqDiagram* const diagram = getActiveDiagram(control);
    if (!diagram)
        return;
    const CqAlive<CqContext> self(this);
    const CqAlive<CqDiagram> shown(diagram);
    // Read but not cleared, as this tells just one window and others may still need the rectangle.
    if (const CqRect rect = getDirtyRect(diagram); !cqIsEmptyRect(rect))
        control->notifyDirtyRect(rect);
    if (!self || !shown)
        return;
    // Use-case diagrams that have this diagram as their source send their own rectangles later.
    // The action is posted to each direct viewer of the parent: with two windows it runs twice,
    // and outside a bracket the first run clears the rectangle, so the second finds nothing to
    // tell unless more became dirty.
    for (const CqAlive<CqDiagram>& parent : obtainParentUseCaseDiagram(diagram))
        if (self)
            postAction(parent.get(), [self, parent] {
                if (self && parent)
                    self->notifyDirtyRect(parent.get());
            });
}

void CqContext::notifyDirtyRect()
{
    if (isUpdatingWhole())
        return;
    // Taken out as a whole before anybody is told, so what becomes dirty during the loop waits for
    // the next call. Rectangles of diagrams that no control shows directly go with them.
    const ByHandle<CqRect> rects = std::exchange(m_dirtyRects, {});
    const CqAlive<CqContext> self(this);
    for (const CqAlive<CqControl>& control : showingControls()) {
        if (!self)
            return;
        // Looked up for each control in its turn, because news to an earlier one may have changed
        // what this one shows.
        const auto rect = rects.find(handleOf(getActiveDiagram(control.get())));
        if (control && rect != rects.end() && !cqIsEmptyRect(rect->second))
            control->notifyDirtyRect(rect->second);
    }
}

void CqContext::notifyFullScreenDirtyRect(CqDiagram* diagram)
{
    tellViewers(diagram, &CqControl::notifyFullScreenDirtyRect);
}

void CqContext::notifyFullScreenDirtyRect(CqControl* control)
{
    if (control && !isUpdating(control))
        control->notifyFullScreenDirtyRect();
}

void CqContext::notifyFullScreenDirtyRect()
{
    if (isUpdatingWhole())
        return;
    // Single rectangles add nothing once everything is to be painted. Cleared before the news, so
    // that what the listeners make dirty is kept.
    m_dirtyRects.clear();
    tellEveryControl(&CqControl::notifyFullScreenDirtyRect);
}

// Repainting at once.

void CqContext::repaintDirtyRect(CqDiagram* diagram)
{
    tellViewers(diagram, &CqControl::repaintDirtyRect);
}

void CqContext::repaint(CqDiagram* diagram)
{
    tellViewers(diagram, [](CqControl& control) { control.repaint(); });
}

void CqContext::repaint()
{
    if (!isUpdatingWhole())
        tellEveryControl([](CqControl& control) { control.repaint(); });
}

// News from diagrams and objects.

void CqContext::notifyDiagramAlignChanged(CqDiagram* diagram)
{
    tellViewers(diagram, &CqControl::notifyDiagramAlignChanged);
}

void CqContext::notifyDiagramMove(CqDiagram*, CqControl* control, CqPoint delta)
{
    // Moves the view of this one control by the delta: from origin (10, 20), a delta of (5, -3)
    // leads to (15, 17). The control must not be null.
    control->setDiagramOrigin(control->getDiagramOrigin() + delta);
}

void CqContext::notifyDiagramSizeChanged(CqDiagram* diagram)
{
    tellViewers(diagram, &CqControl::notifyDiagramSizeChanged);
}

void CqContext::notifyCursorChange(int cursor)
{
    tellEveryControl([cursor](CqControl& control) { control.notifyCursorChange(cursor); });
}

void CqContext::notifyCursorChange(CqControl* control, int cursor)
{
    if (control)
        control->notifyCursorChange(cursor);
}

void CqContext::notifyCursorChange(CqDiagram* diagram, int cursor)
{
    tellViewers(diagram, [cursor](CqControl& control) { control.notifyCursorChange(cursor); });
}

void CqContext::notifyRightClickMenu(CqMessageRightClickParam* param, CqPoint point)
{
    // Both param and its event must be there. An event without a control has no window for the
    // menu, and nothing happens.
    if (CqControl* const control = param->event->control)
        control->notifyRightClickMenu(param, point);
}

void CqContext::notifyInputValue(CqControl* control, CqInputDelegate* delegate, std::string title,
                                 std::string message, std::vector<std::string> labels,
                                 std::vector<std::string> values, int option, void* userData)
{
    if (control)
        control->notifyInputValue(delegate, title, message, labels, values, option, userData);
}

void CqContext::notifyInputValue(CqDiagram* diagram, CqInputDelegate* delegate, std::string title,
                                 std::string message, std::vector<std::string> labels,
                                 std::vector<std::string> values, int option, void* userData)
{
    // Only the first direct viewer asks for the input, so that two windows on the same diagram
    // don't ask twice. Without a direct viewer nobody asks.
    const std::vector<CqAlive<CqControl>> controls = directViewersOf(diagram);
    if (!controls.empty())
        notifyInputValue(controls.front().get(), delegate, title, message, labels, values, option, userData);
}

// Actions for later. They are the host's or an object's own, so nothing is dropped
// but with its control.

void CqContext::postAction(CqControl* control, Action action)
{
    if (control)
        control->postAction(std::move(action));
}

void CqContext::postAction(CqDiagram* diagram, Action action)
{
    // Each direct viewer gets its own copy, so with two windows the action is queued twice and
    // must bear being repeated. Without a direct viewer nothing is queued.
    for (const CqAlive<CqControl>& control : directViewersOf(diagram))
        if (control)
            control->postAction(action);
}

// The host.

void CqContext::registerCallback(void* userData, CqHostCallback callback)
{
    // There is one callback at a time: a later call replaces it, and null silences doCallback.
    m_userData = userData;
    m_callback = callback;
}

void CqContext::doCallback(CqMessage message, std::uint64_t wParam, std::uint64_t lParam)
{
    // The host may delete this context during the call, so nothing here touches a member
    // afterwards. Callers that go on must check for themselves.
    if (m_callback)
        m_callback(cqToParameter(m_userData), message, wParam, lParam);
}

// From an object to the pixels of a window.

CqControlPoint CqContext::translatePointToControlSpace(CqPoint point, CqObject* object, CqControl* control)
{
    if (!object || !control)
        return {};
    // Goes in two steps, from the object to its diagram and from there to the control. An object
    // outside a diagram counts as a default point of the diagram, which the control still
    // converts, so the result may differ from the one for null.
    CqDiagram* const diagram = cqDiagramAround(object);
    return control->diagramSpaceToControlSpace(diagram ? object->translatePointToParent(point, diagram)
                                                       : CqPoint());
}

CqControlRect CqContext::translateRectToControlSpace(CqRect rect, CqObject* object, CqControl* control)
{
    if (!object || !control)
        return {};
    // The same two steps as for a point, with a default rectangle for an object outside a diagram.
    CqDiagram* const diagram = cqDiagramAround(object);
    return control->diagramSpaceToControlSpace(diagram ? object->translateRectToParent(rect, diagram)
                                                       : CqRect());
}
