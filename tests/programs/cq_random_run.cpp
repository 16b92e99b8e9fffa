// Uses the library at random, as long as asked, and as badly as a host may: it draws
// actions from the table below, also within whatever the library calls back.
//
//     cq_random_run [SECONDS] [SEED]
//
// The run is made of rounds, each with a world and a seed of its own. When one ends in
// a crash, a hang, a leak or undefined behaviour, the last actions are printed and the
// command that repeats its round. Build it with `-D CQ_SANITIZE=ON`. Each round ends in
// a showroom (random/Showroom.h), where windows must show what their pages look like.

#include "random/Hosts.h"
#include "random/Showroom.h"

#include "SampleAxisProvider.h"
#include "SampleControlProvider.h"
#include "SampleHeatMapProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "SampleTreeMapProvider.h"
#include "api/context.h"
#include "api/control.h"
#include "api/diagram.h"
#include "api/general.h"
#include "api/printer.h"
#include "api/properties.h"
#include "api/view.h"
#include "chart/CqChartDataFormat.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqHorizontalSegmentBarChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqTrendChart.h"
#include "charts/indicator/CqValueChart.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/strip/CqDensityChart.h"
#include "charts/strip/CqUniquenessChart.h"
#include "charts/table/CqTableChart.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqPreviewDiagram.h"
#include "output/CqPrinterJPG.h"
#include "output/CqPrinterPNG.h"
#include "output/CqPrinterSVG.h"
#include "output/CqPrinterSnapshot.h"
#include "properties/CqPropertyAccessor.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "widgets/CqChartSlider.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqCheckBox.h"
#include "widgets/CqCircle.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLegend.h"
#include "widgets/CqLegendEntries.h"
#include "widgets/CqLineGradientLegend.h"
#include "widgets/CqMenu.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollView.h"
#include "widgets/CqSymbol.h"
#include "widgets/CqToolbox.h"

#include <chrono>
#include <cstdlib>
#include <numeric>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

/// fontconfig keeps its caches until the process ends.
extern "C" CQ_API const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n";
}

extern "C" CQ_API const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

/// Aborting is what the diary hears of.
extern "C" CQ_API const char* __ubsan_default_options()
{
    return "abort_on_error=1";
}

namespace
{

// Steps that several actions share.

std::string someText(Dice& dice)
{
    constexpr const char* texts[] = {"",
                                     "a",
                                     "Revenue",
                                     "two\nlines",
                                     "42.5 %",
                                     "\xe6\x97\xa5\xe6\x9c\xac",
                                     "a text that is too long for the place where it has to stand"};
    return dice.pick(texts);
}

/// The host may fill these and take them apart; others need what they consist of, or
/// give their children back. That goes for scroll views within others, too.
bool isContainer(CqObject* node)
{
    if (dynamic_cast<CqScrollContentView*>(node)) {
        CqObject* const view = node->getParent();
        return view && (!view->getParent() || isContainer(view->getParent()));
    }
    return dynamic_cast<Imp*>(node) || dynamic_cast<CqLayout*>(node)
        || (node && (typeid(*node) == typeid(CqPanel) || typeid(*node) == typeid(CqDiagram)));
}

CqObject* anyContainer(World& world)
{
    for (CqObject* const node : {world.anyNode(), static_cast<CqObject*>(world.anyDiagram())})
        if (isContainer(node))
            return node;
    return nullptr;
}

/// A node that the host has put where it is.
CqObject* anyOwnNode(World& world)
{
    CqObject* const node = world.anyNode();
    return node && isContainer(node->getParent()) ? node : nullptr;
}

CqObject* makeSlider(Dice& dice)
{
    auto* const slider = new CqChartSlider;
    slider->registerOnValueUpdatedCallback(
        [](CqChartSliderThumbType, double) { World::get().interrupt("told of a slider's value", 5); });
    slider->registerOnPositionUpdatedCallback(
        [](CqChartSliderThumbType, CqRect) { World::get().interrupt("told of a slider's thumb", 5); });
    slider->registerAdjustValueHandler([](double value) {
        World::get().interrupt("asked for a slider's value", 5);
        return value;
    });
    slider->setType(dice.upTo(CqChartSliderType::Range));
    return slider;
}

CqObject* makeCheckBox()
{
    auto* const box = new CqCheckBox;
    box->setCheckStatusChangeCallback(
        [](CqCheckBox*, CqEvent&) { World::get().interrupt("told by a check box", 2); });
    return box;
}

CqObject* makeNode(Dice& dice)
{
    switch (dice.below(11)) {
    case 8: {
        auto* const view = new CqScrollView;
        view->setContentSize({500, 500});
        return view;
    }
    case 9:
        return makeSlider(dice);
    case 10:
        return makeCheckBox();
    case 0:
        return new CqPanel;
    case 1:
        return new CqLayout;
    case 2:
        return new CqLineGradientLegend;
    case 3:
        return new CqCircle;
    case 4: {
        auto* const label = new CqLabel;
        label->setText(someText(dice));
        return label;
    }
    case 5: {
        const auto types = cqObjectTypes();
        CqJsonObject* const object = dice.pick(types).create();
        auto* const node = dynamic_cast<CqObject*>(object);
        if (node && !dynamic_cast<CqDiagram*>(node))
            return node;
        delete object;
        [[fallthrough]];
    }
    default:
        return new Imp;
    }
}

CqEvent someEvent(World& world)
{
    CqEvent event;
    event.control = world.any<CqControl>();
    event.point = {world.dice.length(), world.dice.length()};
    event.keys = world.dice.below(128);
    return event;
}

int someKey(Dice& dice)
{
    constexpr int keys[] = {VK_SHIFT,  VK_CONTROL, VK_CONTROL, VK_MENU, VK_ESCAPE,
                            VK_RETURN, VK_LEFT,    'A',        'Z',     VK_F1};
    return dice.pick(keys);
}

int someButton(Dice& dice)
{
    constexpr int buttons[] = {VK_LBUTTON, VK_LBUTTON, VK_RBUTTON, VK_MBUTTON};
    return dice.pick(buttons);
}

// What a user does.

void movePointer(World& world)
{
    const POINT place{world.dice.below(1000), world.dice.below(700)};
    CqDesktop::movePointer(place.x, place.y);
}

void movePointerSlowly(World& world)
{
    POINT place{};
    GetCursorPos(&place);
    for (int i = world.dice.below(8); i > 0; --i) {
        place.x += world.dice.between(-10, 10);
        place.y += world.dice.between(-10, 10);
        CqDesktop::movePointer(place.x, place.y);
    }
}

void pointAt(CqObject& node, Window& window, Dice& dice)
{
    const CqRect rect = node.getBoundingRect();
    const CqPoint inside{rect.width / dice.between(2, 9), rect.height / dice.between(2, 9)};
    const CqAlive<Window> alive(&window); // it asks the host for its size
    const CqControlPoint place =
        window.diagramSpaceToControlSpace(node.translatePointToParent(inside, nullptr));
    if (!alive)
        return;
    POINT point{place.x, place.y};
    MapWindowPoints(window.handle, nullptr, &point, 1);
    CqDesktop::movePointer(point.x, point.y);
}

/// A pointer that only wanders seldom meets a row of a menu.
void pointAtNode(World& world)
{
    CqObject* const node = world.anyNode();
    Window* const window = world.any<Window>();
    if (!node || !window)
        return;
    pointAt(*node, *window, world.dice);
    if (world.dice.oneIn(2))
        CqDesktop::click(VK_LBUTTON);
}

void press(World& world)
{
    CqDesktop::press(someButton(world.dice));
}

void release(World& world)
{
    CqDesktop::release(someButton(world.dice));
}

void click(World& world)
{
    CqDesktop::click(someButton(world.dice));
}

void doubleClick(World& world)
{
    CqDesktop::doubleClick(someButton(world.dice));
}

void turnWheel(World& world)
{
    const int delta = world.dice.between(-300, 300);
    if (world.dice.oneIn(4))
        CqDesktop::tiltWheel(delta);
    else
        CqDesktop::turnWheel(delta);
}

void pressKey(World& world)
{
    CqDesktop::pressKey(someKey(world.dice));
}

void releaseKey(World& world)
{
    CqDesktop::releaseKey(someKey(world.dice));
}

void changeFocus(World& world)
{
    const Window* const window = world.any<Window>();
    CqDesktop::setFocus(window && !world.dice.oneIn(3) ? window->handle : nullptr);
}

void useScrollBar(World& world)
{
    if (const Window* const window = world.any<Window>()) {
        const int bar = world.dice.below(2);
        const auto request = static_cast<UINT>(world.dice.below(SB_ENDSCROLL + 1));
        CqDesktop::scroll(window->handle, bar, request, world.dice.length());
    }
}

void resizeWindow(World& world)
{
    if (const Window* const window = world.any<Window>()) {
        const CqSize size{world.dice.between(-1, 400), world.dice.between(-1, 300)};
        CqDesktop::resizeWindow(window->handle, size.width, size.height);
    }
}

void dragFromOutside(World& world)
{
    CqView* const view = world.any<CqView>();
    if (!view)
        return;
    switch (world.dice.below(3)) {
    case 0:
        return cq_viewBeginExternalDrag(view);
    case 1: {
        const CqControlPoint point{world.dice.length(), world.dice.length()};
        return cq_viewUpdateExternalDrag(view, point, world.dice.oneIn(2));
    }
    default:
        return cq_viewEndExternalDrag(view);
    }
}

void letTimePass(World& world)
{
    CqDesktop::run(world.dice.oneIn(4) ? world.dice.below(1500) : world.dice.below(40));
}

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
    delete world.any<Window>();
}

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
    const WPARAM wParam = world.dice.length();
    const LPARAM lParam = world.dice.length() | static_cast<LPARAM>(world.dice.length()) << 16;
    cq_controlHandleMessage(window, window->handle, message, wParam, lParam);
}

void paintElsewhere(World& world)
{
    if (Window* const window = world.any<Window>()) {
        const HDC page = CqDesktop::createPage(100, 100);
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
    const auto action = [] { World::get().interrupt("in a posted action", 2); };
    if (CqControl* const control = world.any<CqControl>())
        control->postAction(action);
}

void askForInput(World& world)
{
    Imp* const imp = dynamic_cast<Imp*>(world.anyNode());
    CqContext* const context = world.any<CqContext>();
    if (imp && context)
        context->notifyInputValue(world.anyDiagram(), imp, "title", someText(world.dice), {"one", "two"},
                                  {"1"}, 0, nullptr);
}

void askForMenuOfHost(World& world)
{
    CqEvent event = someEvent(world);
    CqMessageRightClickParam param(&event, nullptr);
    if (CqContext* const context = world.any<CqContext>())
        context->notifyRightClickMenu(&param, world.dice.point());
}

void answerInput(World& world)
{
    if (world.inputRequests.empty())
        return;
    const InputRequest request = world.inputRequests.back();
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
    diagram->setRect({0, 0, world.dice.between(0, 900), world.dice.between(0, 700)});
    diagram->setZoomMode(world.dice.upTo(CqZoomMode::Disabled));
    cq_contextAddDiagram(context, diagram);
}

void moveDiagramToContext(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (CqContext* const context = world.any<CqContext>(); context && diagram)
        context->addDiagram(diagram, world.dice.between(-1, 5));
}

void removeDiagram(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (CqContext* const context = world.any<CqContext>())
        cq_contextRemoveDiagram(context, diagram);
}

void changeSource(World& world)
{
    CqDiagram* const source = world.dice.oneIn(5) ? nullptr : world.anyDiagram();
    auto* const diagram = world.any<CqUseCaseDiagram>();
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
    CqContext* const context = control ? control->getContext() : nullptr;
    if (!context)
        return;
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
    if (!overlay || world.dice.oneIn(4)) {
        overlay = world.keep(new CqGlobalEventDiagram);
        overlay->setRect({0, 0, 300, 300});
        overlay->addChild(new Imp);
    }
    if (world.dice.oneIn(3))
        diagram->unregisterGlobalEventDiagram(overlay);
    else
        diagram->registerGlobalEventDiagram(overlay);
}

// Menus and hints.

/// They live as long as the round.
std::vector<CqChartToolboxMenuContextAction*> someEntries(World& world)
{
    auto entries = std::make_unique<CqChartToolboxMenuContext>();
    for (int i = world.dice.below(7); i >= 0; --i) {
        auto* const entry = new CqChartToolboxMenuContextAction;
        entry->setIndent(world.dice.below(3));
        entry->setLabel(someText(world.dice));
        entry->setShowLabel(true);
        entry->setIncludeIcon(world.dice.oneIn(3));
        entry->setShowIcon(world.dice.oneIn(3));
        entry->setAction([] { World::get().interrupt("in an entry's action", 2); });
        entries->addAction(entry);
    }
    world.menuEntries.push_back(std::move(entries));
    return world.menuEntries.back()->getActions();
}

void fillMenu(World& world)
{
    auto actions = someEntries(world);
    CqMenu* menu = world.any<CqMenu>();
    if (!menu || world.dice.oneIn(3)) {
        menu = world.keep(new CqMenu);
        menu->setRootMenu(menu);
    }
    menu->setDelegate(dynamic_cast<Imp*>(world.anyNode()));
    menu->prepareMenu(actions);
}

void showMenu(World& world)
{
    CqMenu* const menu = world.any<CqMenu>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!menu || !diagram)
        return;
    diagram->registerGlobalContextMenuEventDiagram();
    const CqPoint point = world.dice.point();
    diagram->getGlobalContextMenuEventDiagram()->show(
        point, world.any<CqControl>(), menu, world.dice.oneIn(2),
        [](CqEvent) { World::get().interrupt("at the end of a menu", 2); });
}

void changeMenu(World& world)
{
    CqMenu* const menu = world.any<CqMenu>();
    if (!menu)
        return;
    menu->setItemSelectingBackgroundColor(world.dice.color());
    constexpr void (CqMenu::*changes[])() = {&CqMenu::applyColorSetting, &CqMenu::deleteAllSubMenus,
                                             &CqMenu::hideAllSubMenus, &CqMenu::resetItemSelections,
                                             &CqMenu::hide};
    (menu->*world.dice.pick(changes))();
}

void hideMenu(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (auto* const overlay = diagram ? diagram->getGlobalContextMenuEventDiagram() : nullptr)
        overlay->hide();
}

void changeHint(World& world)
{
    CqHintInfo& hint = world.dice.pick(world.hints);
    hint.title = someText(world.dice);
    hint.footer = someText(world.dice);
    hint.offset = world.dice.below(20);
    hint.defaultDirection = world.dice.upTo(CqPosition::BottomRight);
    if (world.dice.oneIn(5))
        hint.clearRows();
    else
        hint.addRow(world.dice.color(), CqSymbolStyle::Circle, someText(world.dice), someText(world.dice));
}

void showHint(World& world)
{
    auto* const imp = dynamic_cast<Imp*>(world.anyNode());
    if (!imp)
        return;
    CqEvent event = someEvent(world);
    const CqPoint point = world.dice.point();
    switch (world.dice.below(6)) {
    case 0:
        return imp->hideHint();
    case 1:
        return imp->setHintHidden();
    case 2:
        return imp->setIsDiagramZoomedHint(world.dice.oneIn(2));
    case 3:
        return imp->showHint(point, &event, &world.dice.pick(world.hints));
    default:
        return imp->setHintVisible(point, &event, &world.dice.pick(world.hints));
    }
}

void showHintInControlSpace(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    CqControl* const control = world.any<CqControl>();
    if (!diagram)
        return;
    diagram->registerGlobalControlSpaceEventDiagram();
    CqGlobalControlSpaceEventDiagram* const hints = diagram->getGlobalControlSpaceEventDiagram();
    CqHintInfo* const hint = &world.dice.pick(world.hints);
    if (world.dice.oneIn(3))
        return hints->hideHint(hint, control);
    const CqPoint point = world.dice.point();
    hints->showHint(hint, world.anyNode(), point, world.dice.rect(), control);
}

// Nodes.

void addNode(World& world)
{
    std::unique_ptr<CqObject> node(makeNode(world.dice));
    node->setRect(world.dice.rect());
    node->setColor(world.dice.color());
    node->setAlign(world.dice.upTo(CqAlign::Custom));
    CqObject* const parent = anyContainer(world);
    if (!parent || parent->getChildrenCount() > 30)
        return;
    if (world.dice.oneIn(2))
        parent->addChild(node.release());
    else
        parent->addChild(node.release(), world.dice.between(-1, 5));
}

void removeNode(World& world)
{
    if (CqObject* const node = anyOwnNode(world)) {
        world.keep(node);
        node->getParent()->removeChild(node);
    }
}

void deleteNode(World& world)
{
    delete anyOwnNode(world);
}

void moveNode(World& world)
{
    CqObject* const node = anyOwnNode(world);
    CqObject* const parent = anyContainer(world);
    if (node && parent)
        parent->addChild(node, world.dice.between(-1, 5));
}

void clearNode(World& world)
{
    if (CqObject* const node = world.anyNode(); isContainer(node))
        node->clearChildren();
}

void reorderNode(World& world)
{
    constexpr void (CqObject::*changes[])() = {&CqObject::bringToFront, &CqObject::bringToBack,
                                               &CqObject::bringUpper, &CqObject::bringLower};
    if (CqObject* const node = world.anyNode())
        (node->*world.dice.pick(changes))();
}

void changeNode(World& world)
{
    CqObject* const node = world.anyNode();
    if (!node)
        return;
    Dice& dice = world.dice;
    switch (dice.below(9)) {
    case 0:
        return node->setRect(dice.rect());
    case 1:
        return node->setVisible(!dice.oneIn(4));
    case 2:
        return node->setBackgroundColor(dice.color());
    case 3:
        return node->setShowBorder(dice.oneIn(2));
    case 4:
        return node->setHighlighted(dice.oneIn(2));
    case 5:
        return node->setSelected(dice.oneIn(2));
    case 6:
        return node->setPadding({dice.length(), dice.length(), dice.length(), dice.length()});
    case 7:
        return node->setAutoResize(dice.oneIn(2));
    default:
        return node->setAlign(dice.upTo(CqAlign::Custom));
    }
}

void styleNode(World& world)
{
    Dice& dice = world.dice;
    CqObject* const node = world.anyNode();
    if (auto* const symbol = dynamic_cast<CqSymbol*>(node))
        symbol->setSymbolStyle(dice.upTo(CqSymbolStyle::ThreeVerticalDots));
    auto* const label = dynamic_cast<CqLabel*>(node);
    if (!label)
        return;
    CqTextProperty property = label->getTextProperty();
    property.font.fontSize = dice.between(-1, 40);
    property.font.isBold = dice.oneIn(2);
    property.font.degree = dice.oneIn(2) ? dice.between(-400, 400) : 0;
    property.lineMargin = dice.between(-5, 20);
    property.textAlign = dice.upTo(CqTextAlign::Right);
    property.textOption = static_cast<CqTextOption>(dice.below(5));
    label->setTextProperty(property);
    label->setRotateByTopLeft(dice.oneIn(2));
    label->setDrawRoundRect(dice.oneIn(2));
    label->setText(someText(dice));
}

template<class View>
void collectViews(CqObject& node, std::vector<View*>& views)
{
    if (auto* const view = dynamic_cast<View*>(&node))
        views.push_back(view);
    for (CqObject* child : node.getChildren())
        collectViews(*child, views);
}

template<class View>
View* anyViewIn(CqObject* root, Dice& dice)
{
    std::vector<View*> views;
    if (root)
        collectViews(*root, views);
    return views.empty() ? nullptr : dice.pick(views);
}

/// Drags a bar, holds its track pressed or turns the wheel.
void scrollAsUser(World& world)
{
    const CqAlive<Window> window = world.any<Window>();
    CqObject* const diagram = window ? window->getActiveDiagram() : nullptr;
    const CqAlive<CqScrollBar> bar = anyViewIn<CqScrollBar>(diagram, world.dice);
    if (!bar)
        return;
    window->scrollToVisible(bar->translateRectToParent(bar->getBoundingRect(), diagram), false);
    if (!bar || !window) // the host has been asked
        return;
    pointAt(*bar.get(), *window.get(), world.dice);
    if (world.dice.oneIn(2))
        return turnWheel(world);
    CqDesktop::press();
    if (world.dice.oneIn(2))
        movePointerSlowly(world);
    CqDesktop::run(world.dice.below(700));
    CqDesktop::release();
}

/// Larger than most nodes, in front, and with more content than it can show.
void addScrollView(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (!isContainer(diagram) || diagram->getChildrenCount() > 30)
        return;
    auto* const view = new CqVirtualScrollView;
    view->setRect({0, 0, 150, 100});
    view->setContentHeight(world.dice.between(100, 5000));
    view->setContentWidth(world.dice.between(100, 500));
    view->setDelegate(dynamic_cast<Imp*>(world.anyNode()));
    diagram->addChild(view);
}

long long someContentLength(Dice& dice)
{
    return dice.oneIn(5) ? dice.length() * 1'000'000'000'000 : 3LL * dice.length();
}

void changeScrolling(World& world)
{
    Dice& dice = world.dice;
    CqDiagram* const diagram = world.anyDiagram();
    if (auto* const view = anyViewIn<CqScrollView>(diagram, dice))
        view->setContentSize({2 * dice.length(), 2 * dice.length()});
    auto* const view = anyViewIn<CqVirtualScrollView>(diagram, dice);
    if (!view)
        return;
    switch (dice.below(12)) {
    case 0:
        return view->setEnableHorizontalScrollBar(dice.oneIn(2), dice.oneIn(2));
    case 1:
        return view->setEnableVerticalScrollBar(dice.oneIn(2), dice.oneIn(2));
    case 2:
        return view->setScrollPadding({dice.below(20), dice.below(20), dice.below(20), dice.below(20)});
    case 3:
        return view->setAlwaysShowScrollBar(dice.oneIn(3));
    case 4:
        return view->setContentOffsetX(someContentLength(dice));
    case 5:
        return view->setContentOffsetY(someContentLength(dice));
    case 6:
        return view->setAutoJumpOut(dice.oneIn(2));
    case 7:
        return view->setVerticalScrollBarScrollStepFactor(dice.ratio());
    case 8:
        return view->linkedScroll(dice.ratio(), dice.oneIn(2));
    case 9:
        return view->setContentWidth(someContentLength(dice));
    case 10:
        return view->setContentHeight(someContentLength(dice));
    default:
        return view->setDelegate(dynamic_cast<Imp*>(world.anyNode()));
    }
}

/// Looks for a place only now: making a chart asks the host for words, who may have deleted
/// any by then.
void addToPage(World& world, std::unique_ptr<CqObject> chart)
{
    CqObject* const parent = anyContainer(world);
    if (parent && parent->getChildrenCount() <= 30)
        parent->addChild(chart.release());
}

void addNodeWithSpace(World& world)
{
    Dice& dice = world.dice;
    CqSpace& space = *world.spaces.emplace_back(std::make_unique<CqSpace>());
    space.setRelativeOrigin({dice.between(-20, 100), dice.between(-20, 100)});
    space.setXScale(dice.between(1, 4) / 2.0);
    space.setYScale(dice.between(1, 4) / 2.0);
    auto node = std::make_unique<CqChartSelectableObject>();
    node->setRect(dice.rect());
    node->addChild(new CqLabel);
    node->setSpace(&space);
    addToPage(world, std::move(node));
}

/// The providers outlive all rounds.
template<class Chart, class Provider>
CqObject* makeChart()
{
    static auto& provider = *new Provider;
    auto* const chart = new Chart;
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->reloadData();
    return chart;
}

void addChart(World& world)
{
    constexpr CqObject* (*makes[])() = {makeChart<CqTreeMapChart, SampleTreeMapProvider>,
                                        makeChart<CqHeatMapChart, SampleHeatMapProvider>};
    std::unique_ptr<CqObject> chart(world.dice.pick(makes)());
    chart->setRect(world.dice.rect());
    addToPage(world, std::move(chart));
}

void reloadChart(World& world)
{
    auto* const chart = dynamic_cast<CqChartDataUser*>(world.anyNode());
    if (!chart)
        return;
    if (world.dice.oneIn(2))
        chart->prepareData();
    chart->reloadData();
}

/// Toolboxes and legends are hard to hit, so each time there is a new one.
void addToolbox(World& world)
{
    CqObject* const parent = anyContainer(world);
    if (!parent || parent->getChildrenCount() > 30)
        return;
    auto* const toolbox = world.dice.oneIn(2) ? new CqToolbox : new CqChartToolbox;
    toolbox->setRect(world.dice.rect());
    toolbox->prepareToolbox(someEntries(world));
    toolbox->setPinToolbox(world.dice.oneIn(3));
    parent->addChild(toolbox);
}

void addLegend(World& world)
{
    CqObject* const parent = anyContainer(world);
    if (!parent || parent->getChildrenCount() > 30)
        return;
    auto* const entries = world.keep(new CqLegendEntries);
    std::vector<CqLegendEntries::Entry> list(world.dice.below(300));
    for (CqLegendEntries::Entry& entry : list)
        entry = {someText(world.dice), world.dice.color(), world.dice.upTo(CqSymbolStyle::ThreeVerticalDots)};
    entries->assign(std::move(list));
    auto* const legend = new CqLegend;
    legend->setRect(world.dice.rect());
    legend->setDelegate(entries);
    legend->setShowHint(world.dice.oneIn(2));
    legend->setArrangement(world.dice.upTo(CqArrangement::Vertical));
    parent->addChild(legend);
}

void addTable(World& world)
{
    using Columns = std::vector<SalesColumn>;
    static auto& provider = *new SampleTableProvider({}, {}, {}, 0); // outlives every table
    const std::vector<Columns> dimensions{
        {}, {SalesColumn::Region}, {SalesColumn::Month}, {SalesColumn::Year, SalesColumn::Product}};
    provider.showTable(world.dice.pick(dimensions), world.dice.pick(dimensions),
                       {SalesMeasure::Sales, SalesMeasure::Profit}, salesRecords(world.dice.below(100)));
    auto table = std::make_unique<CqTableChart>();
    table->setRect(world.dice.rect());
    table->setShowRowSubTotal(world.dice.oneIn(2));
    table->setShowColumnSubTotal(world.dice.oneIn(2));
    table->setDataProvider(&provider);
    table->prepareData();
    if (!world.dice.oneIn(5))
        table->reloadData();
    addToPage(world, std::move(table));
}

template<class Chart>
std::unique_ptr<CqObject> prepared(std::unique_ptr<Chart> chart, SampleIndicatorProvider& provider)
{
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->reloadData();
    return chart;
}

std::unique_ptr<CqObject> makeSegmentBars(Dice& dice)
{
    auto chart = std::make_unique<CqHorizontalSegmentBarChart>();
    for (int i = dice.below(9); i > 0; --i) {
        chart->addLabel(dice.between(-2, 1), someText(dice));
        chart->addValue(dice.between(-2, 1), dice.between(-3, 9));
    }
    chart->setColorSeries({dice.color(), dice.color()});
    chart->setSelectable(dice.oneIn(2));
    return chart;
}

void addIndicator(World& world)
{
    using Columns = std::vector<SalesColumn>;
    using Measures = std::vector<SalesMeasure>;
    static auto& provider = *new SampleIndicatorProvider; // outlives every chart
    Dice& dice = world.dice;
    const std::vector<Columns> dimensions{{}, {}, {SalesColumn::Region}, {SalesColumn::Day}};
    const std::vector<Measures> values{{SalesMeasure::Profit}, {SalesMeasure::Profit, SalesMeasure::Target}};
    provider.show(dice.pick(dimensions), dice.pick(values), salesRecords(dice.below(100)));
    provider.m_maximum = dice.between(-1, 2) * 10'000.0;

    std::unique_ptr<CqObject> chart;
    switch (dice.below(5)) {
    case 0:
        chart = prepared(std::make_unique<CqValueChart>(), provider);
        break;
    case 1:
        chart = prepared(std::make_unique<CqTrendChart>(), provider);
        break;
    case 2: {
        auto gauge = std::make_unique<CqGaugeChart>();
        gauge->setPipePartition(dice.between(0, 9));
        gauge->setPartitionStyle(dice.upTo(CqGaugeChartPartitionStyle::Custom));
        gauge->setPartitionLabelDisplay(dice.upTo(CqGaugeChartLabelDisplay::Both));
        gauge->setShowPointer(dice.oneIn(2));
        chart = prepared(std::move(gauge), provider);
        break;
    }
    case 3:
        chart = prepared(std::make_unique<CqKpiChart>(), provider);
        break;
    default:
        chart = makeSegmentBars(dice);
        break;
    }
    chart->setRect(dice.rect());
    addToPage(world, std::move(chart));
}

/// A choice runs the host.
void fillFilter(CqControlChart& chart, Dice& dice)
{
    static auto& provider = *new SampleControlProvider; // outlives every filter
    constexpr SalesColumn columns[] = {SalesColumn::Country, SalesColumn::Month, SalesColumn::Order};
    provider.m_listener = [](const std::string&) { World::get().interrupt("in a filter's action", 1); };
    provider.show({dice.pick(columns)}, {SalesMeasure::Sales}, dice.below(100));
    provider.connect(chart);
}

void addFilter(World& world)
{
    auto chart = std::make_unique<CqControlChart>(); // asks the host for its words
    chart->setRect({world.dice.below(200), world.dice.below(200), 150, world.dice.between(20, 200)});
    chart->setStyle(world.dice.upTo(CqControlChartStyle::Combo));
    fillFilter(*chart, world.dice);
    CqDiagram* const diagram = world.anyDiagram();
    if (isContainer(diagram) && diagram->getChildrenCount() <= 30)
        diagram->addChild(chart.release());
}

void useFilter(World& world)
{
    Dice& dice = world.dice;
    auto* const chart = anyViewIn<CqControlChart>(world.anyDiagram(), dice);
    if (!chart)
        return;
    CqEvent event = someEvent(world);
    switch (dice.below(8)) {
    case 0:
        return chart->openPopup(dice.oneIn(2) ? &event : nullptr);
    case 1:
        return chart->closePopUp(dice.oneIn(2) ? &event : nullptr);
    case 2:
        return fillFilter(*chart, world.dice);
    case 3:
        return chart->setStyle(dice.upTo(CqControlChartStyle::Combo));
    case 4:
        return chart->setCustomSliderRange(dice.oneIn(2));
    default:
        auto* const box = anyViewIn<CqControlChartComboBox>(chart, dice);
        Window* const window = world.any<Window>();
        if (!box || !window)
            return;
        pointAt(*box, *window, dice);
        CqDesktop::click(VK_LBUTTON);
    }
}

/// A press on a value runs the host.
template<class Chart>
std::unique_ptr<Chart> newStrip(Dice& dice)
{
    auto chart = std::make_unique<Chart>();
    for (int i = dice.below(40); i > 0; --i)
        chart->addValue(dice.length())->registerEventHandler(CqEventType::MouseDown, [] {
            World::get().interrupt("in a value's handler", 1);
        });
    return chart;
}

void addStrip(World& world)
{
    Dice& dice = world.dice;
    std::unique_ptr<CqChart> chart;
    if (dice.oneIn(2)) {
        auto density = newStrip<CqDensityChart>(dice);
        density->setMaxValue(dice.length());
        density->setValueDescription(std::vector<std::string>(dice.below(40), someText(dice)));
        chart = std::move(density);
    } else {
        auto uniqueness = newStrip<CqUniquenessChart>(dice);
        uniqueness->setLabels(std::vector<std::string>(dice.below(40), someText(dice)));
        uniqueness->setMode(dice.upTo(CqUniquenessChartMode::Diverse));
        chart = std::move(uniqueness);
    }
    chart->setRect(dice.rect());
    chart->setHighlightable(true);
    CqObject* const parent = anyContainer(world);
    if (parent && parent->getChildrenCount() <= 30)
        parent->addChild(chart.release());
}

CqXYAxisChart* makeAxisChart(Dice& dice)
{
    switch (dice.below(7)) {
    case 0:
        return new CqBarChart;
    case 1:
        return new CqLineChart;
    case 2:
        return new CqScatterChart;
    case 3:
        return new CqTornadoChart;
    case 4:
        return new CqWaterfallChart;
    case 5:
        return new CqLineBarChart;
    default: {
        auto* const chart = new CqAreaChart;
        chart->setIsStacked(dice.oneIn(2));
        return chart;
    }
    }
}

/// Other data for all charts with axes, with gaps, groups and values of any type.
void changeAxisData(SampleAxisProvider& provider, Dice& dice)
{
    SampleAxisTable& table = provider.m_table;
    table = {};
    const int categories = dice.oneIn(5) ? dice.below(1000) : dice.below(20);
    const int groups = dice.oneIn(3) ? dice.below(4) : 0;
    for (int i = 0; i < groups; ++i)
        table.groups.push_back(someText(dice));
    for (int i = 0; i < categories; ++i) {
        table.categories.push_back(someText(dice) + std::to_string(i));
        table.numbers.push_back(dice.length());
        table.groupsOfCategories.emplace_back(dice.below(groups + 1));
        std::iota(table.groupsOfCategories.back().begin(), table.groupsOfCategories.back().end(), 0);
    }
    const std::size_t values = dice.below(5);
    for (std::size_t value = 0; value < values; ++value) {
        SampleAxisTable::Value& added = table.values.emplace_back();
        added.label = someText(dice);
        added.type = dice.upTo(CqAxisChartType::Scatter);
        for (std::size_t category = 0; category < table.categories.size(); ++category) {
            std::vector<double>& data = added.data.emplace_back();
            for (int i = std::max(groups, 1); i > 0; --i)
                data.push_back(dice.length() * dice.ratio());
            if (dice.oneIn(10))
                table.nulls.insert({value, category});
            if (dice.oneIn(20))
                table.gaps.insert({value, category});
        }
    }
    if (dice.oneIn(3))
        table.makeSteps(dice.upTo(CqChartValueOperation::ChangeFromPrevious));
}

/// Values may be missing or no numbers, and groups may not be there.
void addBubbles(SampleAxisTable& table, Dice& dice)
{
    const auto someValue = [&dice] {
        return dice.oneIn(10) ? someText(dice) : std::to_string(dice.length());
    };
    const auto someIndex = [&dice] { return static_cast<std::size_t>(dice.below(5)); };
    table.type = dice.oneIn(2) ? CqChartDataType::Number : CqChartDataType::String;
    table.xLabel = someText(dice);
    table.sizeLabel = someText(dice);
    table.subGroups.resize(someIndex(), someText(dice));
    for (int i = dice.below(200); i > 0; --i)
        table.records.push_back(
            {someValue(), someValue(), someValue(), someIndex(), someIndex(), someIndex()});
}

/// The provider outlives every chart. Charts that were made before keep what they know of it.
void addAxisChart(World& world)
{
    static auto& provider = *new SampleAxisProvider(SampleAxisTable());
    changeAxisData(provider, world.dice);
    if (world.dice.oneIn(3))
        addBubbles(provider.m_table, world.dice);
    std::unique_ptr<CqXYAxisChart> chart(makeAxisChart(world.dice));
    chart->setRect(world.dice.rect());
    chart->setHighlightable(world.dice.oneIn(2));
    chart->getDataUser()->setDataProvider(&provider);
    chart->getDataUser()->prepareData();
    if (!world.dice.oneIn(5))
        chart->getDataUser()->reloadData();
    addToPage(world, std::move(chart));
}

void renewNode(World& world)
{
    constexpr void (CqObject::*steps[])() = {
        &CqObject::repaint,     &CqObject::invalidate,     &CqObject::layout,
        &CqObject::autoResize,  &CqObject::endUpdate,      &CqObject::endUpdate,
        &CqObject::beginUpdate, &CqObject::flushDirtyRect, &CqObject::endLayoutWithFPSControl,
    };
    if (CqObject* const node = world.anyNode())
        (node->*world.dice.pick(steps))();
}

void convertBetweenNodes(World& world)
{
    CqObject* const from = world.anyNode();
    CqObject* const to = world.anyNode();
    if (from)
        from->translateRect(world.dice.rect(), from, to);
}

// Texts.

CqJsonObject* anyWithText(World& world)
{
    if (world.dice.oneIn(4))
        return world.any<CqContext>();
    return world.dice.oneIn(2) ? world.anyDiagram() : world.anyNode();
}

void saveText(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    if (world.texts.size() > 10)
        world.texts.erase(world.texts.begin() + world.dice.below(world.texts.size()));
    constexpr std::string (CqJsonObject::*writes[])() = {
        &CqJsonObject::obtainJsonString, &CqJsonObject::obtainJsonStringProperties,
        &CqJsonObject::obtainJsonStringNoDefaults, &CqJsonObject::obtainJsonStringNoObjectIDs};
    world.texts.push_back((object->*world.dice.pick(writes))());
}

/// Another value in place of one, or just a piece of the text.
std::string damaged(std::string text, Dice& dice)
{
    constexpr const char* values[] = {"0",     "-1",   "2147483647", "-9223372036854775808",
                                      "1e300", "null", "\"\"",       "\"Imp\"",
                                      "[]",    "{}",   "true",       "}"};
    const std::size_t begin = text.find(':', dice.below(text.size()));
    if (begin == std::string::npos)
        return text.substr(0, dice.below(text.size()));
    const std::size_t end = text.find_first_of(",}]", begin);
    return text.replace(begin + 1, end - begin - 1, dice.pick(values));
}

void loadText(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object || world.texts.empty())
        return;
    std::string text = world.dice.pick(world.texts);
    if (world.dice.oneIn(2))
        text = object->obtainJsonString();
    if (world.dice.oneIn(3))
        text = damaged(std::move(text), world.dice);
    ImpFactory factory;
    if (world.dice.oneIn(4))
        object->loadJsonStringProperties(text, &factory);
    else
        object->loadJsonString(text, &factory);
}

constexpr const char* propertyKeys[] = {"m_visible",
                                        "m_text",
                                        "m_name",
                                        "m_align",
                                        "m_color",
                                        "m_color.A",
                                        "m_padding",
                                        "m_rect",
                                        "m_rect.width",
                                        "m_autoResize",
                                        "m_highlighted",
                                        "m_selected",
                                        "m_textProperty.font.fontSize",
                                        "m_showBorder",
                                        "m_showTail",
                                        "m_children",
                                        "."};

/// Any value may come to any key.
void writeValue(CqPropertyAccessor& accessor, Dice& dice)
{
    const char* const key = dice.pick(propertyKeys);
    const int index = dice.between(-1, 3);
    switch (dice.below(7)) {
    case 0:
        return cq_propertyAccessorUpdateBool(&accessor, key, dice.oneIn(2));
    case 1:
        return cq_propertyAccessorUpdateInt(&accessor, key, dice.length());
    case 2:
        return cq_propertyAccessorUpdateDouble(&accessor, key, dice.ratio());
    case 3:
        return cq_propertyAccessorUpdateString(&accessor, key, someText(dice).c_str());
    case 4:
        return cq_propertyAccessorUpdateCqAlign(&accessor, key, dice.below(20));
    case 5:
        return cq_propertyAccessorUpdateVectorInt(&accessor, key, dice.length(), index);
    default:
        const CqRect rect = dice.rect();
        return cq_propertyAccessorUpdateCqRect(&accessor, key, rect.x, rect.y, rect.width, rect.height);
    }
}

/// Each key as each type.
void readProperties(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    CqPropertyAccessor accessor(object);
    for (const char* key : propertyKeys) {
        const int index = world.dice.between(-1, 3);
        bool isOn = false;
        int number = 0;
        double real = 0.0;
        char* text = nullptr;
        char* element = nullptr;
        cq_propertyAccessorObtainBool(&accessor, key, &isOn);
        cq_propertyAccessorObtainVectorInt(&accessor, key, &number, index);
        cq_propertyAccessorObtainDouble(&accessor, key, &real);
        if (cq_propertyAccessorObtainString(&accessor, key, &text))
            cq_freeString(text);
        if (cq_propertyAccessorObtainVectorString(&accessor, key, &element, index))
            cq_freeString(element);
    }
}

void useFormat(World& world)
{
    Dice& dice = world.dice;
    CqChartDataFormat format;
    format.setPrefix(someText(dice));
    format.setDivider(dice.ratio());
    format.setDecimals(dice.length());
    format.setNegative(static_cast<CqChartDataFormatNegative>(dice.below(4)));
    format.formatNumber(dice.length() * dice.ratio());
    format.formatDateTime(someText(dice), static_cast<CqChartDataType>(dice.below(6)),
                          static_cast<CqChartAggregateType>(dice.below(6)));
    CqChartDataFormat copy;
    copy.copyFrom(&format);
    copy.loadJsonString(damaged(format.obtainJsonString(), dice), nullptr);
    copy.formatNumber(dice.length() * dice.ratio());
}

void copyLabel(World& world)
{
    if (const auto* const label = dynamic_cast<CqLabel*>(world.anyNode()))
        addToPage(world, std::make_unique<CqLabel>(*label));
}

void writeProperties(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    CqPropertyAccessor accessor(object);
    accessor.registerPropertyChangedHandler([](auto...) { World::get().interrupt("told of properties", 3); });
    cq_markOldProperty(&accessor);
    {
        const CqRestored busy(world.isBusy, true);
        for (int i = world.dice.below(4); i >= 0; --i)
            writeValue(accessor, world.dice);
    }
    cq_propertyChanged(&accessor);
}

// Timers.

void startTimer(World& world)
{
    if (world.timers.size() < 5 && world.dice.oneIn(2)) {
        world.timers.emplace_back(cqCreateTimer());
        world.timers.back()->setTimerFunc([](CqTimer*) { World::get().interrupt("in a timer", 4); });
    }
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
    const std::unique_ptr<CqTimer> deleted = std::exchange(timer, std::move(world.timers.back()));
    world.timers.pop_back();
}

// Output.

template<class Printer>
void printToMemoryWith(CqContext* context, CqDiagram* diagram)
{
    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    Printer printer(&buffer, &size);
    printer.setContext(context);
    printer.print(diagram);
    std::free(buffer); // the context may have died
}

void printToMemory(World& world)
{
    constexpr void (*prints[])(CqContext*, CqDiagram*) = {
        printToMemoryWith<CqPrinterPNG>, printToMemoryWith<CqPrinterJPG>, printToMemoryWith<CqPrinterSVG>};
    if (CqContext* const context = world.any<CqContext>())
        world.dice.pick(prints)(context, world.anyDiagram());
}

void printToFile(World& world)
{
    CqContext* const context = world.any<CqContext>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!context)
        return;
    const char* const path = world.dice.oneIn(5) ? "/nowhere/file" : "/dev/null";
    switch (world.dice.below(6)) {
    case 0:
        cq_contextPrintPDF(context, diagram, CqPaper("A4"), path);
        return;
    case 1:
        context->printPDF({diagram, world.anyDiagram()}, CqPaper("A5", CqPaperOrientation::Landscape), path);
        return;
    case 2:
        cq_contextPrintSVG(context, diagram, path);
        return;
    case 3:
        cq_contextPrintPNG(context, diagram, path);
        return;
    case 4:
        cq_contextPrintJPG(context, diagram, path);
        return;
    default:
        cq_contextPrintSnapshot(context, diagram, world.dice.between(0, 300), world.dice.between(0, 300),
                                path);
        return;
    }
}

void printOnDevice(World& world)
{
    CqContext* const context = world.any<CqContext>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!context)
        return;
    if (world.dice.oneIn(3))
        context->print({diagram, world.anyDiagram()}, CqPaper("A4"));
    else
        cq_contextPrint(context, diagram, CqPaper("Letter"));
}

void addPrinter(World& world)
{
    if (CqContext* const context = world.any<CqContext>(); context && !world.any<Device>())
        context->addControl(world.keep(new Device));
}

void deletePrinter(World& world)
{
    delete world.any<Device>();
}

void printText(World& world)
{
    CqContext* const context = cq_contextCreateTextImage();
    unsigned char* buffer = nullptr;
    std::int64_t length = 0;
    const CqSize size{world.dice.between(0, 300), world.dice.between(0, 100)};
    cq_contextPrintTextImagePNG(context, someText(world.dice), CqTextProperty(), world.dice.color(), size,
                                &buffer, &length);
    cq_contextFreeTextImageBuffer(context, buffer);
    cq_contextFreeTextImage(context);
}

// The platform.

void failCalls(World& world)
{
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

// The table. Weights are shares of all actions.

enum class While
{
    Always,
    NotBusy, ///< it may delete what is being painted or read
};
using enum While;

constexpr struct Action
{
    const char* name;
    int weight;
    void (*run)(World&);
    While allowed = Always;
} actions[] = {
    {"move the pointer", 60, movePointer},
    {"move the pointer slowly", 60, movePointerSlowly},
    {"point at a node", 60, pointAtNode},
    {"press a button", 25, press},
    {"release a button", 30, release},
    {"click", 30, click},
    {"double click", 8, doubleClick},
    {"turn the wheel", 20, turnWheel},
    {"press a key", 8, pressKey},
    {"release a key", 10, releaseKey},
    {"change the focus", 5, changeFocus},
    {"use a scroll bar", 10, useScrollBar},
    {"resize a window", 8, resizeWindow},
    {"drag something from outside", 10, dragFromOutside},
    {"let time pass", 50, letTimePass},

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

    {"fill a menu", 5, fillMenu, NotBusy},
    {"show a menu", 8, showMenu, NotBusy},
    {"change a menu", 3, changeMenu, NotBusy},
    {"hide a menu", 3, hideMenu, NotBusy},
    {"change a hint", 4, changeHint},
    {"show or hide the hint", 15, showHint},
    {"show or hide a hint in control space", 8, showHintInControlSpace, NotBusy},

    {"add a node", 60, addNode},
    {"remove a node", 5, removeNode, NotBusy},
    {"delete a node", 10, deleteNode, NotBusy},
    {"move a node", 5, moveNode, NotBusy},
    {"clear a node", 2, clearNode, NotBusy},
    {"reorder a node", 5, reorderNode},
    {"change a node", 40, changeNode},
    {"style a node", 20, styleNode},
    {"add a scroll view", 15, addScrollView},
    {"scroll as a user", 40, scrollAsUser},
    {"change scrolling", 30, changeScrolling},
    {"add a chart", 10, addChart},
    {"reload a chart", 10, reloadChart, NotBusy},
    {"add a toolbox", 6, addToolbox},
    {"add a legend", 6, addLegend},
    {"add a table", 6, addTable},
    {"add a filter", 8, addFilter},
    {"use a filter", 30, useFilter, NotBusy},
    {"add a strip", 6, addStrip},
    {"add a chart with axes", 8, addAxisChart},
    {"add an indicator", 12, addIndicator},
    {"renew a node", 10, renewNode},
    {"convert between nodes", 4, convertBetweenNodes},

    {"save a text", 4, saveText},
    {"load a text", 4, loadText, NotBusy},
    {"write properties", 8, writeProperties, NotBusy},
    {"read properties", 4, readProperties, NotBusy},
    {"use a format", 4, useFormat},
    {"copy a label", 4, copyLabel},
    {"add a node with a space of its own", 4, addNodeWithSpace},

    {"start a timer", 8, startTimer},
    {"stop a timer", 2, stopTimer},
    {"delete a timer", 2, deleteTimer},

    {"print to memory", 2, printToMemory},
    {"print to a file", 2, printToFile},
    {"print on a device", 4, printOnDevice},
    {"add a printer", 2, addPrinter},
    {"delete a printer", 1, deletePrinter, NotBusy},
    {"print a text", 1, printText},

    {"let calls fail or work", 8, failCalls},
};

const Action& anyAction(Dice& dice)
{
    static const int sum =
        std::accumulate(std::begin(actions), std::end(actions), 0,
                        [](int weight, const Action& action) { return weight + action.weight; });
    int left = dice.below(sum);
    const Action* action = actions;
    for (; left >= action->weight; ++action)
        left -= action->weight;
    return *action;
}

// Rounds.

constexpr int actionsInRound = 1500;

void playRound(unsigned long long seed)
{
    Diary::startRound(seed);
    World world(seed);
    cq_registerCallback(answerByName);
    addContext(world);
    openWindow(world);
    addDiagram(world);
    showDiagram(world);
    for (int i = 0; i < actionsInRound; ++i)
        world.act();
}

/// Ends the process when a window shows something else than it should.
void visitShowroom(unsigned long long seed)
{
    Diary::startRound(seed);
    World world(seed);
    if (!Showroom(world).play()) {
        Diary::print();
        std::_Exit(1);
    }
}

/// Ends the process when the round has left something behind.
void checkLeaks()
{
#ifdef __SANITIZE_ADDRESS__
    if (__lsan_do_recoverable_leak_check() != 0) {
        Diary::print();
        std::_Exit(1);
    }
#endif
}

} // namespace

void World::act(const char* place)
{
    const Action& action = anyAction(dice);
    if (isBusy && action.allowed == NotBusy)
        return;
    const CqRestored deeper(m_depth, m_depth + 1);
    Diary::note(m_depth - 1, place, action.name);
    action.run(*this);
}

int main(int argc, char** argv)
{
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    const auto end = start + std::chrono::seconds(argc > 1 ? std::atoi(argv[1]) : 10);
    unsigned long long seed =
        argc > 2 ? std::strtoull(argv[2], nullptr, 10) : start.time_since_epoch().count() % 1'000'000'000;
    std::printf("Seeds from %llu on\n", seed);
    std::fflush(stdout);

    setenv("FONTCONFIG_FILE", CQ_SOURCE_DIR "/src/platform/fonts.conf", 0);
    Diary::printOnDeath();
    int rounds = 0;
    do {
        playRound(seed);
        visitShowroom(seed++);
        checkLeaks();
        ++rounds;
    } while (Clock::now() < end);
    std::printf("%d rounds of %d actions, and nothing has gone wrong\n", rounds, actionsInRound);
}
