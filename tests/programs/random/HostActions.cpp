/*
 * Changes the library's objects from the host's side, one random step at a time: windows, views,
 * contexts, diagrams, overlays, timers and failing platform calls. An action draws its objects and
 * arguments from the World it is given, and typically returns without effect when an object it
 * needs is not there. The table near the end joins the functions to their texts, and hostActions()
 * hands it out. Callbacks registered here capture no bare pointers; they fetch the World again and
 * call interrupt(), because they can run long after the action has returned.
 */
#include "Steps.h"

#include "api/context.h"
#include "api/control.h"
#include "api/diagram.h"
#include "api/general.h"
#include "api/view.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqPreviewDiagram.h"

namespace
{

// Windows.

void openWindow(World& world)
{
    if (CqContext* const context = world.any<CqContext>()) {
        Window* const window = world.keep(new Window);
        cq_contextAddControl(context, window);
    }
}

void closeWindow(World& world)
{
    // Deleting null does nothing, so this needs no check for a window.
    delete world.any<Window>();
}

// Leaves the Window object in place, with the handle it had. Later actions can still draw it and
// send messages with a handle whose window is gone.
void destroyWindowOnly(World& world)
{
    if (const Window* const window = world.any<Window>())
        CqDesktop::destroyWindow(window->handle);
}

void sendAnyMessage(World& world)
{
    constexpr UINT messages[] = {
        WM_SIZE,        WM_SETFOCUS,  WM_KILLFOCUS,  WM_PAINT,      WM_KEYDOWN,   WM_KEYUP,
        WM_TIMER,       WM_HSCROLL,   WM_VSCROLL,    WM_MOUSEMOVE,  WM_LBUTTONUP, WM_LBUTTONDOWN,
        WM_RBUTTONDOWN, WM_RBUTTONUP, WM_MOUSEWHEEL, WM_MOUSELEAVE, WM_USER,      0,
        0xffffffff};
    Window* const window = world.any<Window>();
    if (!window)
        return;
    const UINT message = world.dice.pick(messages);
    // A negative length is sign-extended, so -1 arrives with all bits set.
    const WPARAM wParam = world.dice.length();
    // The first length fills the low 16 bits and the second those above, as in a packed point: 100
    // and 50 give 100 + 50 * 65536 = 3276900. A negative first length sets all the upper bits as
    // well, whatever the second one is.
    const LPARAM lParam = world.dice.length() | static_cast<LPARAM>(world.dice.length()) << 16;
    cq_controlHandleMessage(window, window->handle, message, wParam, lParam);
}

void paintElsewhere(World& world)
{
    if (Window* const window = world.any<Window>()) {
        const HDC page = CqDesktop::createPage(100, 100);
        // The message may run other actions before it returns, so only the page, which belongs to
        // this function, is touched afterwards.
        cq_controlHandleMessage(window, window->handle, WM_PRINT, reinterpret_cast<WPARAM>(page), 0);
        DeleteDC(page);
    }
}

void changeCallback(World& world)
{
    if (Window* const window = world.any<Window>()) {
        if (world.dice.oneIn(4))
            window->registerCallback(nullptr, nullptr);
        else
            window->listen();
    }
}

// Views.

void zoom(World& world)
{
    CqView* const view = world.any<CqView>();
    if (!view)
        return;
    switch (world.dice.below(6)) {
    case 0:
        return view->zoomIn(true);
    case 1:
        return view->zoomOut(true);
    case 2:
        return view->zoomReset();
    case 3:
        // A ratio can also be zero, negative, infinite or not a number, and it is passed on
        // unchecked here and in the two cases below.
        return view->setScalingFactor(world.dice.ratio());
    case 4:
        view->setZoomRatioWithScalingFactor(world.dice.ratio(), world.dice.oneIn(2));
        return;
    default:
        cq_viewSetZoomRatio(view, world.dice.ratio());
        return;
    }
}

void moveDiagram(World& world)
{
    CqControl* const control = world.any<CqControl>();
    if (!control)
        return;
    // Drawn before the case is chosen, so it uses up four lengths even where only x and y, or none
    // of them, are needed.
    const CqRect rect = world.dice.rect();
    switch (world.dice.below(4)) {
    case 0:
        control->setDiagramOrigin({rect.x, rect.y});
        return;
    case 1:
        control->setDiagramOriginInControlSpace({rect.x, rect.y});
        return;
    case 2:
        return control->scrollToVisible(rect, world.dice.oneIn(2));
    default:
        return control->setRequireScroller(world.dice.oneIn(3));
    }
}

void changeUseCase(World& world)
{
    CqControl* const control = world.any<CqControl>();
    if (!control)
        return;
    const int useCase = world.dice.below(5);
    switch (world.dice.below(4)) {
    case 0:
        return control->setUseCase(useCase);
    case 1:
        return control->activateUseCase(useCase);
    case 2:
        return control->deactivateUseCase(useCase);
    default:
        return control->resetUseCases();
    }
}

void repaintControl(World& world)
{
    if (CqControl* const control = world.any<CqControl>())
        control->repaint(world.dice.rect());
}

void postAction(World& world)
{
    // Captures nothing, because the control and anything else from this moment may be gone when
    // the action runs.
    const auto action = [] { World::get().interrupt("in a posted action", 2); };
    if (CqControl* const control = world.any<CqControl>())
        control->postAction(action);
}

void askForInput(World& world)
{
    // Casting null gives null, so this covers both a missing node and a node that is no Imp.
    Imp* const imp = dynamic_cast<Imp*>(world.anyNode());
    CqContext* const context = world.any<CqContext>();
    if (imp && context)
        context->notifyInputValue(world.anyDiagram(), imp, "title", someText(world.dice), {"one", "two"},
                                  {"1"}, 0, nullptr);
}

void askForMenuOfHost(World& world)
{
    // The event must outlive the call below, since the parameter is given its address.
    CqEvent event = someEvent(world);
    CqMessageRightClickParam param(&event, nullptr);
    if (CqContext* const context = world.any<CqContext>())
        context->notifyRightClickMenu(&param, world.dice.point());
}

void answerInput(World& world)
{
    if (world.inputRequests.empty())
        return;
    // A copy, not a reference: pop_back() would end the element, and the answer may lead to new
    // requests that move the vector's contents.
    const InputRequest request = world.inputRequests.back();
    // One time in three the request stays in the list, so the same delegate can be answered again
    // later.
    if (!world.dice.oneIn(3))
        world.inputRequests.pop_back();
    if (request.control)
        cq_controlReceiveInputValue2(request.control.get(), request.delegate, "1", "2", request.userData);
}

// Contexts and diagrams.

void addContext(World& world)
{
    CqContext* const context = world.keep(cq_contextCreate());
    cq_contextRegisterCallback(context, context, [](std::uint64_t, CqMessage, auto, auto) {
        World::get().interrupt("told by a context", 10);
    });
}

void deleteContext(World& world)
{
    cq_contextFree(world.any<CqContext>());
}

void registerContextActions(World& world)
{
    CqContext* const context = world.any<CqContext>();
    if (!context)
        return;
    context->registerDiagramRemovedAction(
        [](CqDiagram*) { World::get().interrupt("told of a removed diagram", 5); });
    context->registerActiveUseCaseDiagramAction([](CqDiagram*, CqUseCaseDiagram*, const std::vector<int>&) {
        World::get().interrupt("told of an active use-case diagram", 5);
    });
    if (CqDiagram* const diagram = world.anyDiagram())
        context->registerActiveDiagramAction(
            diagram, [](CqControl*) { World::get().interrupt("told of an active diagram", 5); });
    // The action is kept beyond this function, so it holds the context in a CqAlive instead of a
    // bare pointer. Registering it only half of the time leaves some contexts without one.
    if (world.dice.oneIn(2))
        context->registerCreateUseCaseDiagramAction(
            [asked = CqAlive<CqContext>(context)](CqDiagram* source,
                                                  const std::vector<int>&) -> CqUseCaseDiagram* {
                World& world = World::get();
                if (world.dice.oneIn(2))
                    return world.keep(new Magnifier(asked.get(), source));
                auto* const diagram = world.keep(new CqPreviewDiagram(asked.get(), source));
                diagram->setUseContentRect(world.dice.oneIn(2));
                return diagram;
            });
}

void addDiagram(World& world)
{
    CqContext* const context = world.any<CqContext>();
    if (!context)
        return;
    CqDiagram* const diagram = world.keep(cq_diagramCreate(context));
    // Either side can be 0, so a diagram may start out empty.
    diagram->setRect({0, 0, world.dice.between(0, 900), world.dice.between(0, 700)});
    // Disabled has to stay the last value of CqZoomMode: upTo() draws from 0 up to it, and a value
    // added behind it would never come up. The same holds for CqAlign::Custom in changeDiagram().
    diagram->setZoomMode(world.dice.upTo(CqZoomMode::Disabled));
    cq_contextAddDiagram(context, diagram);
}

void moveDiagramToContext(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    // The position is drawn without regard to how many diagrams there are, so it can lie before
    // the first or past the last. The diagram may already be in this context or in another one.
    if (CqContext* const context = world.any<CqContext>(); context && diagram)
        context->addDiagram(diagram, world.dice.between(-1, 5));
}

void removeDiagram(World& world)
{
    // Drawn apart from the context, so the diagram can be null or belong elsewhere.
    CqDiagram* const diagram = world.anyDiagram();
    if (CqContext* const context = world.any<CqContext>())
        cq_contextRemoveDiagram(context, diagram);
}

void changeSource(World& world)
{
    CqDiagram* const source = world.dice.oneIn(5) ? nullptr : world.anyDiagram();
    auto* const diagram = world.any<CqUseCaseDiagram>();
    // A null source passes this test too, as the cast of null is null; that is how a source gets
    // cleared.
    if (diagram && !dynamic_cast<CqUseCaseDiagram*>(source)) // which would go in circles
        diagram->setSourceDiagram(source);
}

void deleteDiagram(World& world)
{
    cq_diagramFree(world.anyDiagram());
}

void showDiagram(World& world)
{
    CqDiagram* const diagram = world.dice.oneIn(10) ? nullptr : world.anyDiagram();
    CqControl* const control = world.any<CqControl>();
    // Taken from the control instead of being drawn, so that the two belong together. A control
    // that is in no context is left alone.
    CqContext* const context = control ? control->getContext() : nullptr;
    if (!context)
        return;
    // Shows by position, again from -1 to 5 and so possibly out of range; otherwise by pointer,
    // where null is one of the choices.
    if (world.dice.oneIn(5))
        context->setActiveDiagram(control, world.dice.between(-1, 5));
    else
        cq_contextSetActiveDiagram(context, control, diagram);
}

void moveControl(World& world)
{
    CqControl* const control = world.any<CqControl>();
    CqContext* const context = world.any<CqContext>();
    if (!control || !context)
        return;
    // The two are drawn separately, so a control may be removed from a context that does not hold
    // it, or added while it is still in another.
    if (world.dice.oneIn(3))
        cq_contextRemoveControl(context, control);
    else
        cq_contextAddControl(context, control);
}

void changeDiagram(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (!diagram)
        return;
    switch (world.dice.below(6)) {
    case 0:
        return diagram->setRect(world.dice.rect());
    case 1:
        return diagram->setAlign(world.dice.upTo(CqAlign::Custom));
    case 2:
        return diagram->setMinimumSize({world.dice.length(), world.dice.length()});
    case 3:
        // The limits are drawn independently, so the minimum can exceed the maximum, for example
        // 3.0 and 0.5.
        diagram->setMinZoomRatio(world.dice.ratio());
        return diagram->setMaxZoomRatio(world.dice.ratio());
    case 4:
        return diagram->activateDiagramMode(world.dice.below(4));
    default:
        return diagram->deactivateDiagramMode(world.dice.below(4));
    }
}

void bracketUpdates(World& world)
{
    CqContext* const context = world.any<CqContext>();
    if (!context)
        return;
    // Null is a wanted choice here. The pointer's type still selects the overload for controls or
    // the one for diagrams.
    CqControl* const control = world.dice.oneIn(5) ? nullptr : world.any<CqControl>();
    CqDiagram* const diagram = world.anyDiagram();
    // More ends than begins: what is never ended shows nothing.
    switch (world.dice.below(5)) {
    case 0:
        return context->beginUpdate(control);
    case 1:
        return context->beginUpdate(diagram);
    case 2:
        return context->endUpdate(diagram);
    default:
        return context->endUpdate(control);
    }
}

void repaintContext(World& world)
{
    CqContext* const context = world.any<CqContext>();
    if (!context)
        return;
    CqDiagram* const diagram = world.anyDiagram();
    switch (world.dice.below(9)) {
    case 0:
        return context->repaint();
    case 4:
        return context->notifyDirtyRect();
    case 5:
        return context->notifyDirtyRect(world.any<CqControl>());
    case 6:
        return context->notifyFullScreenDirtyRect();
    case 7:
        return context->notifyFullScreenDirtyRect(world.any<CqControl>());
    case 1:
        return context->repaint(diagram);
    case 2:
        return context->notifyFullScreenDirtyRect(diagram);
    case 3:
        return context->notifyCursorChange(diagram, 1);
    default:
        // Only this case looks for a control first; the cases above pass on whatever any()
        // returns, null included.
        if (CqControl* const control = world.any<CqControl>())
            context->notifyDiagramMove(diagram, control, world.dice.point());
    }
}

// Overlays.

void changeOverlays(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (!diagram)
        return;
    // All of these take no arguments and return nothing, so one call through a member pointer
    // serves them all. They are drawn independently: an unregistration may come without a
    // registration, and a registration may come twice.
    constexpr void (CqDiagram::*changes[])() = {
        &CqDiagram::registerGlobalSmoothScrollingEventDiagram,
        &CqDiagram::unregisterGlobalSmoothScrollingEventDiagram,
        &CqDiagram::registerGlobalContextMenuEventDiagram,
        &CqDiagram::unregisterGlobalContextMenuEventDiagram,
        &CqDiagram::registerGlobalControlSpaceEventDiagram,
        &CqDiagram::unregisterGlobalControlSpaceEventDiagram,
        &CqDiagram::endGlobalEventDiagramActions,
    };
    (diagram->*world.dice.pick(changes))();
}

void changeOwnOverlay(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (!diagram)
        return;
    CqGlobalEventDiagram* overlay = world.any<CqGlobalEventDiagram>();
    // Makes an overlay if there is none yet, and one time in four although there is.
    if (!overlay || world.dice.oneIn(4)) {
        overlay = world.keep(new CqGlobalEventDiagram);
        overlay->setRect({0, 0, 300, 300});
        overlay->addChild(new Imp);
    }
    // A new overlay is not registered by being made, so this can also unregister one that the
    // diagram has never had.
    if (world.dice.oneIn(3))
        diagram->unregisterGlobalEventDiagram(overlay);
    else
        diagram->registerGlobalEventDiagram(overlay);
}

// Timers.

void startTimer(World& world)
{
    // Keeps the list at five timers at most.
    if (world.timers.size() < 5 && world.dice.oneIn(2)) {
        world.timers.emplace_back(cqCreateTimer());
        world.timers.back()->setTimerFunc([](CqTimer*) { World::get().interrupt("in a timer", 4); });
    }
    // The check is needed because pick() on an empty vector would divide by 0. A timer that
    // already runs can be started again, with an interval of -1 or 0 among the possible ones and
    // perhaps without a control.
    if (!world.timers.empty())
        world.dice.pick(world.timers)->start(world.dice.between(-1, 200), world.any<CqControl>());
}

void stopTimer(World& world)
{
    if (!world.timers.empty())
        world.dice.pick(world.timers)->stop();
}

void deleteTimer(World& world)
{
    if (world.timers.empty())
        return;
    auto& timer = world.dice.pick(world.timers);
    // Fills the gap with the last timer and then shortens the list: drawing a from a, b, c leaves
    // c, b. It also works when the last one itself is drawn. The old timer lives until the
    // function ends, so the list is already in order when its destructor runs.
    const std::unique_ptr<CqTimer> deleted = std::exchange(timer, std::move(world.timers.back()));
    world.timers.pop_back();
}

// The platform.

void failCalls(World& world)
{
    // Switching to failure is rarer and touches fewer functions than switching back. Of the 28
    // functions below, a failing round changes about 3 and a mending round about 14, so failures
    // stay scattered instead of piling up. The fold over the comma operator goes from left to
    // right, which keeps the draws in order.
    const bool isFailing = world.dice.oneIn(3);
    const auto change = [&](auto... functions) {
        (..., (world.dice.oneIn(isFailing ? 10 : 2) ? CqDesktop::setFailing(functions, isFailing) : void()));
    };
    change(BeginPaint, BitBlt, CreateCompatibleBitmap, CreateCompatibleDC, GetClientRect, GetCursorPos,
           GetKeyboardState, GetScrollInfo, GetWindowRect, InvalidateRect, KillTimer, MapWindowPoints,
           MultiByteToWideChar, PostMessageW, ReleaseCapture, ScreenToClient, SelectObject, SetCapture,
           SetScrollInfo, SetTimer, ShowScrollBar, ToAscii, TrackMouseEvent, UpdateWindow,
           WideCharToMultiByte, _wfopen, cairo_win32_printing_surface_create, cairo_win32_surface_create);
}

// The entries marked NotBusy delete objects or change what they are attached to. Consider the mark
// for any new action that does so.
constexpr Action actions[] = {
    {"open a window", 8, openWindow},
    {"close a window", 4, closeWindow, NotBusy},
    {"destroy a window, but not its view", 1, destroyWindowOnly, NotBusy},
    {"send any message", 15, sendAnyMessage},
    {"paint a window elsewhere", 2, paintElsewhere},
    {"change a callback", 5, changeCallback},
    {"zoom", 15, zoom},
    {"move a diagram in its view", 10, moveDiagram},
    {"change a use case", 8, changeUseCase},
    {"repaint a control", 5, repaintControl},
    {"post an action", 8, postAction},
    {"ask for input", 5, askForInput},
    {"answer with input", 5, answerInput},
    {"ask for a menu of the host", 3, askForMenuOfHost},
    {"add a context", 2, addContext},
    {"delete a context", 1, deleteContext, NotBusy},
    {"register a context's actions", 4, registerContextActions},
    {"add a diagram", 8, addDiagram},
    {"move a diagram to a context", 4, moveDiagramToContext, NotBusy},
    {"remove a diagram", 3, removeDiagram, NotBusy},
    {"change the source of a use-case diagram", 3, changeSource, NotBusy},
    {"delete a diagram", 4, deleteDiagram, NotBusy},
    {"show a diagram", 20, showDiagram, NotBusy},
    {"move a control to a context", 3, moveControl, NotBusy},
    {"change a diagram", 10, changeDiagram},
    {"begin or end an update", 10, bracketUpdates},
    {"repaint a context", 5, repaintContext},
    {"change the overlays", 10, changeOverlays, NotBusy},
    {"change an own overlay", 8, changeOwnOverlay, NotBusy},
    {"start a timer", 8, startTimer},
    {"stop a timer", 2, stopTimer},
    {"delete a timer", 2, deleteTimer},
    {"let calls fail or work", 8, failCalls},
};

} // namespace

std::span<const Action> hostActions()
{
    // The array has static storage, so the span stays valid for the whole run.
    return actions;
}

void openFirstWindow(World& world)
{
    // The order matters: the window and the diagram need a context to go into, and showing needs a
    // control that is in one. A step that came too early would just return. The last step is still
    // random, so the window may begin without a diagram.
    addContext(world);
    openWindow(world);
    addDiagram(world);
    showDiagram(world);
}
