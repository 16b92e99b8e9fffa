/*
 * Random steps that build, change and tear down the node tree, and that work menus, hints,
 * scrolling, toolboxes and legends. A step draws its targets from the World, gives up when one it
 * needs is missing, and otherwise makes one or a few calls with random values. Widgets made here
 * get callbacks that call World::interrupt, so a call on a node can lead back into the World
 * before it returns. New nodes end up with a container as parent, while menus, legend entries and
 * spaces stay with the World because nodes only point to them.
 */
#include "Steps.h"

#include "api/general.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "widgets/CqChartSlider.h"
#include "widgets/CqChartToolbox.h"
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

namespace
{

CqObject* makeSlider(Dice& dice)
{
    // The callbacks capture nothing and find the world through World::get(), so they refer to no
    // local that could be gone when the slider calls them.
    auto* const slider = new CqChartSlider;
    slider->registerOnValueUpdatedCallback(
        [](CqChartSliderThumbType, double) { World::get().interrupt("told of a slider's value", 5); });
    slider->registerOnPositionUpdatedCallback(
        [](CqChartSliderThumbType, CqRect) { World::get().interrupt("told of a slider's thumb", 5); });
    // Returns the value it was given, so the slider can be interrupted here without its value
    // being adjusted.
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
    // Numbers 6 and 7 have no case of their own and make an Imp, as does 5 when the type it drew
    // is of no use. An Imp therefore turns up in at least two of eleven draws.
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
        // Draws from the registered types, which also include objects that are no nodes.
        const auto types = cqObjectTypes();
        CqJsonObject* const object = dice.pick(types).create();
        auto* const node = dynamic_cast<CqObject*>(object);
        // Diagrams are turned away like objects that are no nodes. Both are deleted, and the step
        // goes on to make an Imp instead.
        if (node && !dynamic_cast<CqDiagram*>(node))
            return node;
        delete object;
        [[fallthrough]];
    }
    default:
        return new Imp;
    }
}

// Menus and hints.

void fillMenu(World& world)
{
    // The World owns the entries, so these plain pointers outlast this step and the menu can go on
    // using them.
    auto actions = someEntries(world);
    CqMenu* menu = world.any<CqMenu>();
    // An existing menu is mostly filled again, so prepareMenu also meets menus that already have
    // entries or are being shown.
    if (!menu || world.dice.oneIn(3)) {
        menu = world.keep(new CqMenu);
        menu->setRootMenu(menu);
    }
    // The cast gives null when no node was drawn or the node is no Imp, so this also takes a
    // delegate away.
    menu->setDelegate(dynamic_cast<Imp*>(world.anyNode()));
    menu->prepareMenu(actions);
}

void showMenu(World& world)
{
    CqMenu* const menu = world.any<CqMenu>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!menu || !diagram)
        return;
    // Has to come before the getter below, whose result is used without a check.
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
    // All of these take no arguments and return nothing, so one draw from the array selects the
    // call.
    constexpr void (CqMenu::*changes[])() = {&CqMenu::applyColorSetting, &CqMenu::deleteAllSubMenus,
                                             &CqMenu::hideAllSubMenus, &CqMenu::resetItemSelections,
                                             &CqMenu::hide};
    (menu->*world.dice.pick(changes))();
}

void hideMenu(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    // Nothing is registered here, unlike in showMenu, so the overlay can be missing and is
    // checked.
    if (auto* const overlay = diagram ? diagram->getGlobalContextMenuEventDiagram() : nullptr)
        overlay->hide();
}

void changeHint(World& world)
{
    // Changed in place: showHint and showHintInControlSpace pass on the addresses of these same
    // objects.
    CqHintInfo& hint = world.dice.pick(world.hints);
    hint.title = someText(world.dice);
    hint.footer = someText(world.dice);
    hint.offset = world.dice.below(20);
    hint.defaultDirection = world.dice.upTo(CqPosition::BottomRight);
    // Rows pile up over several steps, about four for each time they are cleared.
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
    // The default takes both 4 and 5, so setHintVisible is called twice as often as showHint.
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
    // Registered first for the same reason as the overlay in showMenu: the pointer from the getter
    // is used unchecked.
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
    // Owned here until a parent takes it. When there is no parent or it is full, the return
    // deletes the node.
    std::unique_ptr<CqObject> node(makeNode(world.dice));
    node->setRect(world.dice.rect());
    node->setColor(world.dice.color());
    node->setAlign(world.dice.upTo(CqAlign::Custom));
    CqObject* const parent = anyContainer(world);
    // Keeps the tree from growing without end: a parent with 30 children still gets its 31st, one
    // with 31 gets no more.
    if (!parent || parent->getChildrenCount() > 30)
        return;
    // The second form passes an index from -1 to 5, which can lie before the first child or beyond
    // the last.
    if (world.dice.oneIn(2))
        parent->addChild(node.release());
    else
        parent->addChild(node.release(), world.dice.between(-1, 5));
}

void removeNode(World& world)
{
    // anyOwnNode only returns nodes whose parent is a container, so getParent() is not null below.
    if (CqObject* const node = anyOwnNode(world)) {
        // The World takes the node before the parent lets go of it, so there is no moment when
        // nobody holds it.
        world.keep(node);
        node->getParent()->removeChild(node);
    }
}

void deleteNode(World& world)
{
    // The node is deleted while its parent still lists it, so this path differs from removeNode.
    // Null is harmless.
    delete anyOwnNode(world);
}

void moveNode(World& world)
{
    // The two draws are independent, so the new parent may be the present one, and then the step
    // only asks for another index. addChild gets the node without a removeChild before it.
    CqObject* const node = anyOwnNode(world);
    CqObject* const parent = anyContainer(world);
    if (node && parent)
        parent->addChild(node, world.dice.between(-1, 5));
}

void clearNode(World& world)
{
    // isContainer is false for null. It also spares the other widgets, whose children stay as they
    // are.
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
    // A null or other node fails this cast and the next one, so no separate check is needed.
    if (auto* const symbol = dynamic_cast<CqSymbol*>(node))
        symbol->setSymbolStyle(dice.upTo(CqSymbolStyle::ThreeVerticalDots));
    auto* const label = dynamic_cast<CqLabel*>(node);
    if (!label)
        return;
    // Starts from the label's own property, so the fields that are not set below keep their
    // values.
    CqTextProperty property = label->getTextProperty();
    // The ranges go past what is sensible: the size can be 0 or -1, and the angle can exceed a
    // full turn either way.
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

/// Drags a bar, holds its track pressed or turns the wheel.
void scrollAsUser(World& world)
{
    // Watched, as is the bar, because scrolling runs foreign code that can delete either of them.
    const CqAlive<Window> window = world.any<Window>();
    CqObject* const diagram = window ? window->getActiveDiagram() : nullptr;
    const CqAlive<CqScrollBar> bar = anyViewIn<CqScrollBar>(diagram, world.dice);
    if (!bar)
        return;
    // The bar's rectangle is in its own coordinates and has to be turned into the diagram's before
    // the window can scroll to it.
    window->scrollToVisible(bar->translateRectToParent(bar->getBoundingRect(), diagram), false);
    if (!bar || !window) // the host has been asked
        return;
    // Neither the bar nor the window is touched after this call. What follows acts on the
    // desktop's pointer alone, so both may disappear meanwhile.
    pointAt(*bar.get(), *window.get(), world.dice);
    if (world.dice.oneIn(2))
        return turnWheel(world);
    // Without a move the track or thumb is just held while time runs. Both ways reach the release
    // below, so no button stays pressed for later steps.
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
    // Covers a missing diagram too, as isContainer(nullptr) is false.
    if (!isContainer(diagram) || diagram->getChildrenCount() > 30)
        return;
    auto* const view = new CqVirtualScrollView;
    view->setRect({0, 0, 150, 100});
    view->setContentHeight(world.dice.between(100, 5000));
    // The view is 150 wide, so a draw of 100 fits and only draws above 150 leave something to
    // scroll sideways.
    view->setContentWidth(world.dice.between(100, 500));
    view->setDelegate(dynamic_cast<Imp*>(world.anyNode()));
    diagram->addChild(view);
}

long long someContentLength(Dice& dice)
{
    // Both factors are wider than int, so the product is too. A length of 200 gives 600 or, one
    // time in five, 200,000,000,000,000, which no int could hold.
    return dice.oneIn(5) ? dice.length() * 1'000'000'000'000 : 3LL * dice.length();
}

void changeScrolling(World& world)
{
    Dice& dice = world.dice;
    CqDiagram* const diagram = world.anyDiagram();
    // This and the virtual view below are looked up separately, so one step can change both.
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

void addNodeWithSpace(World& world)
{
    Dice& dice = world.dice;
    // The node only points to its space. The World owns it through a unique_ptr, so its address
    // stays the same when more spaces are added.
    CqSpace& space = *world.spaces.emplace_back(std::make_unique<CqSpace>());
    space.setRelativeOrigin({dice.between(-20, 100), dice.between(-20, 100)});
    // Gives 0.5, 1, 1.5 or 2. Dividing by an integer would turn 0.5 into 0.
    space.setXScale(dice.between(1, 4) / 2.0);
    space.setYScale(dice.between(1, 4) / 2.0);
    auto node = std::make_unique<CqChartSelectableObject>();
    node->setRect(dice.rect());
    node->addChild(new CqLabel);
    node->setSpace(&space);
    addToPage(world, std::move(node));
}

/// Toolboxes and legends are hard to hit, so each time there is a new one.
void addToolbox(World& world)
{
    // The parent is checked before anything is made, so nothing has to be freed on the way out.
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
    // A delegate is no child of the legend, so the World keeps it and the legend may be deleted on
    // its own.
    auto* const entries = world.keep(new CqLegendEntries);
    // Has 0 to 299 entries, so a legend can be empty or far too long for its rectangle.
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

void renewNode(World& world)
{
    // endUpdate is listed twice and beginUpdate once, so over many steps updates are ended more
    // often than begun. The calls are not paired by node: an end can come without a begin, and a
    // begun update may stay open for many steps.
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
    // May be null, which is passed on. Only the node that the call is made on has to exist.
    CqObject* const to = world.anyNode();
    if (from)
        from->translateRect(world.dice.rect(), from, to);
}

// A step runs only if it has a row here. Steps that take nodes out, delete or move them carry
// NotBusy, as do those for menus and for hints in control space.
constexpr Action actions[] = {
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
    {"add a toolbox", 6, addToolbox},
    {"add a legend", 6, addLegend},
    {"renew a node", 10, renewNode},
    {"convert between nodes", 4, convertBetweenNodes},
    {"add a node with a space of its own", 4, addNodeWithSpace},
};

} // namespace

std::span<const Action> sceneActions()
{
    return actions;
}
