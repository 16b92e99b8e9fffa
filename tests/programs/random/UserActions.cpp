/*
 * Random input as a user would give it: pointer, buttons, keys, focus, scroll bars, window sizes,
 * drags from outside and passing time. Each action draws what it needs from the world's dice and
 * hands it to CqDesktop or to the view interface. Actions keep no state of their own, so a press
 * and its release are separate draws and may come unpaired.
 */
#include "Steps.h"

#include "api/view.h"

namespace
{

int someKey(Dice& dice)
{
    // Entries that occur twice are drawn twice as often, here Control with two chances in ten.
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

/// A pointer that only wanders seldom meets a row of a menu.
void pointAtNode(World& world)
{
    // Node and window are drawn independently, so the node need not be shown in that window.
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
    // Without a window, and in a third of the other cases, nothing gets the focus.
    CqDesktop::setFocus(window && !world.dice.oneIn(3) ? window->handle : nullptr);
}

void useScrollBar(World& world)
{
    if (const Window* const window = world.any<Window>()) {
        const int bar = world.dice.below(2);
        // The added 1 makes SB_ENDSCROLL itself a possible request.
        const auto request = static_cast<UINT>(world.dice.below(SB_ENDSCROLL + 1));
        CqDesktop::scroll(window->handle, bar, request, world.dice.length());
    }
}

void resizeWindow(World& world)
{
    if (const Window* const window = world.any<Window>()) {
        // Sizes may be zero or negative.
        const CqSize size{world.dice.between(-1, 400), world.dice.between(-1, 300)};
        CqDesktop::resizeWindow(window->handle, size.width, size.height);
    }
}

void dragFromOutside(World& world)
{
    CqView* const view = world.any<CqView>();
    if (!view)
        return;
    // The three steps are drawn independently, so an update or an end may come without a
    // beginning.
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

// Releases weigh a little more than presses, 30 to 25 for buttons and 10 to 8 for keys. No entry
// sets a condition, so all may run while the world is busy.
constexpr Action actions[] = {
    {"move the pointer", 60, movePointer}, {"move the pointer slowly", 60, movePointerSlowly},
    {"point at a node", 60, pointAtNode},  {"press a button", 25, press},
    {"release a button", 30, release},     {"click", 30, click},
    {"double click", 8, doubleClick},      {"turn the wheel", 20, turnWheel},
    {"press a key", 8, pressKey},          {"release a key", 10, releaseKey},
    {"change the focus", 5, changeFocus},  {"use a scroll bar", 10, useScrollBar},
    {"resize a window", 8, resizeWindow},  {"drag something from outside", 10, dragFromOutside},
    {"let time pass", 50, letTimePass},
};

} // namespace

std::span<const Action> userActions()
{
    return actions;
}
