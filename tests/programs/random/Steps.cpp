/*
 * Helpers that the random steps share: they make texts, events and menu entries, move the pointer
 * and turn the wheel, and choose nodes that may be changed. isContainer is the rule behind the
 * last group. anyContainer, anyOwnNode and addToPage rely on it, so children are only added to or
 * taken from parents that it accepts.
 */
#include "Steps.h"

#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "widgets/CqChartToolboxMenuContextAction.h"

std::string someText(Dice& dice)
{
    // Covers the empty text, a line break, bytes outside ASCII and a text that does not fit.
    constexpr const char* texts[] = {"",
                                     "a",
                                     "Revenue",
                                     "two\nlines",
                                     "42.5 %",
                                     "\xe6\x97\xa5\xe6\x9c\xac",
                                     "a text that is too long for the place where it has to stand"};
    return dice.pick(texts);
}

CqEvent someEvent(World& world)
{
    CqEvent event;
    event.control = world.any<CqControl>();
    event.point = {world.dice.length(), world.dice.length()};
    event.keys = world.dice.below(128);
    return event;
}

std::vector<CqChartToolboxMenuContextAction*> someEntries(World& world)
{
    auto entries = std::make_unique<CqChartToolboxMenuContext>();
    // Counts down to 0 inclusive, so there are 1 to 7 entries and the list is never empty.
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
    // The World takes ownership before the list is returned, so the pointers in it stay valid for
    // menus and toolboxes.
    world.menuEntries.push_back(std::move(entries));
    return world.menuEntries.back()->getActions();
}

void turnWheel(World& world)
{
    const int delta = world.dice.between(-300, 300);
    if (world.dice.oneIn(4))
        CqDesktop::tiltWheel(delta);
    else
        CqDesktop::turnWheel(delta);
}

void movePointerSlowly(World& world)
{
    POINT place{};
    GetCursorPos(&place);
    // Makes 0 to 7 moves of at most 10 pixels each way. They add up in place, so the path is
    // continuous.
    for (int i = world.dice.below(8); i > 0; --i) {
        place.x += world.dice.between(-10, 10);
        place.y += world.dice.between(-10, 10);
        CqDesktop::movePointer(place.x, place.y);
    }
}

void pointAt(CqObject& node, Window& window, Dice& dice)
{
    const CqRect rect = node.getBoundingRect();
    // The divisors keep the point between a ninth and half of each side: for a width of 90, x lies
    // between 10 and 45.
    const CqPoint inside{rect.width / dice.between(2, 9), rect.height / dice.between(2, 9)};
    const CqAlive<Window> alive(&window); // it asks the host for its size
    const CqControlPoint place =
        window.diagramSpaceToControlSpace(node.translatePointToParent(inside, nullptr));
    if (!alive)
        return;
    POINT point{place.x, place.y};
    // A null target stands for the screen, whose coordinates movePointer is given.
    MapWindowPoints(window.handle, nullptr, &point, 1);
    CqDesktop::movePointer(point.x, point.y);
}

bool isContainer(CqObject* node)
{
    // The content of a scroll view counts only when the view stands alone or is itself in a
    // container. The call repeats upwards, so nested views are checked to the top.
    if (dynamic_cast<CqScrollContentView*>(node)) {
        CqObject* const view = node->getParent();
        return view && (!view->getParent() || isContainer(view->getParent()));
    }
    // Classes derived from Imp or CqLayout pass, but those derived from CqPanel or CqDiagram do
    // not, as typeid compares the exact type. Null fails the casts, and the check before typeid
    // keeps it from throwing.
    return dynamic_cast<Imp*>(node) || dynamic_cast<CqLayout*>(node)
        || (node && (typeid(*node) == typeid(CqPanel) || typeid(*node) == typeid(CqDiagram)));
}

CqObject* anyContainer(World& world)
{
    // The diagram is the fallback when the drawn node is no container.
    for (CqObject* const node : {world.anyNode(), static_cast<CqObject*>(world.anyDiagram())})
        if (isContainer(node))
            return node;
    return nullptr;
}

CqObject* anyOwnNode(World& world)
{
    CqObject* const node = world.anyNode();
    return node && isContainer(node->getParent()) ? node : nullptr;
}

void addToPage(World& world, std::unique_ptr<CqObject> chart)
{
    CqObject* const parent = anyContainer(world);
    // When the chart is not released, its unique_ptr deletes it on return.
    if (parent && parent->getChildrenCount() <= 30)
        parent->addChild(chart.release());
}
