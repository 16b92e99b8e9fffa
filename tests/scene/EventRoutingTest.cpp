/*
 * Sends mouse and key events into small trees of nodes and compares who hears what, and in which
 * order. play() turns a script of words and x positions into calls on the root; the hooks of Node,
 * and handlers and responders added by the tests, write entries into a shared Log, whose text is
 * compared with the expected one. The log can also run an action when a certain entry arrives,
 * which lets a test delete, hide or move nodes, or send further events, from inside an event.
 * Trees keep their state from one event to the next, so the order of words in a script matters.
 */
#include "foundation/CqSpace.h"
#include "host/WindowControl.h"
#include "scene/CqPanel.h"
#include "scene/CqRetirement.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace
{

using Type = CqEventResponderType;

/// What was seen, in its order: "a.enter b.move ...".
class Log
{
public:
    void add(const std::string& entry)
    {
        entries.push_back(entry);
        // The action is swapped out before it runs. So it runs once, even if it causes the trigger
        // entry again, and what it logs comes after the trigger, which is already stored.
        if (entry == trigger)
            std::exchange(action, [] {})();
    }
    // Empties the log as well, so the next call returns just what has come since. Tests call it
    // without using the result to drop the entries of their preparations.
    std::string take() { return join(std::exchange(entries, {})); }
    // Static, so that a list of expected entries can be turned into text in the same way as the
    // recorded ones.
    static std::string join(const std::vector<std::string>& entries)
    {
        std::string text;
        for (const std::string& entry : entries)
            text += (text.empty() ? "" : " ") + entry;
        return text;
    }

    std::vector<std::string> entries;
    std::string trigger; ///< the entry that runs `action`, once
    std::function<void()> action = [] {};
};

/// Writes down what its hooks see.
class Node : public CqObject
{
public:
    Node(Log& log, const std::string& name, CqRect rect) : m_log(log)
    {
        setName(name);
        setRect(rect);
    }

    bool covers = false; ///< keeps events from the nodes behind
    bool routes = true;  ///< lets events through to its children
    // Adds point and event type to the entries, as in "a.enter@25,0:2".
    bool showsPoints = false;
    // The answer of the hooks, which asks for a repaint.
    bool repaints = false;

    bool shouldForwardEventToNeighbors(CqEvent) override { return !covers; }

    bool customMouseDown(CqEvent e, bool& route) override { return note("down", e, route); }
    bool customMouseMove(CqEvent e, bool& route) override { return note("move", e, route); }
    bool customMouseUp(CqEvent e, bool& route) override { return note("up", e, route); }
    bool customMouseEnter(CqEvent e, bool& route) override { return note("enter", e, route); }
    bool customMouseLeave(CqEvent e, bool& route) override { return note("leave", e, route); }
    bool customMouseWheel(CqEvent e, bool& route) override { return note("wheel", e, route); }
    bool customMouseDoubleClick(CqEvent e, bool& route) override { return note("double", e, route); }
    bool customMouseDragging(CqEvent e, bool& route) override { return note("drag", e, route); }
    bool customMouseDrop(CqEvent e, bool& route) override { return note("drop", e, route); }
    bool customMouseDragEnter(CqEvent e, bool& route) override { return note("dragEnter", e, route); }
    bool customMouseDragOver(CqEvent e, bool& route) override { return note("dragOver", e, route); }
    bool customMouseDragLeave(CqEvent e, bool& route) override { return note("dragLeave", e, route); }
    bool customKeyDown(CqEvent e, bool& route) override { return note("keyDown", e, route); }
    bool customKeyUp(CqEvent e, bool& route) override { return note("keyUp", e, route); }

private:
    bool note(const std::string& what, const CqEvent& event, bool& route)
    {
        // Set before the entry is logged, since the action of the log may delete this node. From
        // then on just locals may be used, not members.
        route = routes;
        std::ostringstream entry;
        entry << getName() << "." << what;
        if (showsPoints)
            entry << "@" << event.getMousePoint().x << "," << event.getMousePoint().y << ":"
                  << static_cast<int>(event.type);
        const bool answer = repaints; // the entry may be the end of this node
        m_log.add(entry.str());
        return answer;
    }

    Log& m_log;
};

// What play() understands. The words "enter" and "leave" call mouseEnter() and mouseLeave() with
// an event of type MouseMove, as a move is what brings them about.
const struct
{
    const char* word;
    void (CqObject::*send)(CqEvent);
    CqEventType type;
} inputs[] = {
    {"down", &CqObject::mouseDown, CqEventType::MouseDown},
    {"move", &CqObject::mouseMove, CqEventType::MouseMove},
    {"up", &CqObject::mouseUp, CqEventType::MouseUp},
    {"enter", &CqObject::mouseEnter, CqEventType::MouseMove},
    {"leave", &CqObject::mouseLeave, CqEventType::MouseMove},
    {"wheel", &CqObject::mouseWheel, CqEventType::MouseWheel},
    {"double", &CqObject::mouseDoubleClick, CqEventType::MouseDoubleClick},
    {"drag", &CqObject::mouseDragging, CqEventType::MouseDragging},
    {"dragLeave", &CqObject::mouseDragLeave, CqEventType::MouseDragLeave},
    {"drop", &CqObject::mouseDrop, CqEventType::MouseDrop},
    {"keyDown", &CqObject::keyDown, CqEventType::KeyDown},
    {"keyUp", &CqObject::keyUp, CqEventType::KeyUp},
};

/// Sends events by name, each with the x of its point: "move 10 down 10 up 90".
void play(CqObject& root, const std::string& script)
{
    std::istringstream words(script);
    std::string word;
    int x = 0;
    // Words and numbers come in pairs, so keys need an x, too. A word that isn't in the table is
    // skipped without a message.
    while (words >> word >> x)
        for (const auto& input : inputs)
            if (word == input.word) {
                CqEvent event;
                event.type = input.type;
                // The y is 1 in every event, so a node is reached only if its rectangle covers
                // that height.
                event.point = {x, 1};
                (root.*input.send)(event);
            }
}

// The parent takes over the node; the returned pointer is for the test to set flags or to act on
// it, and is valid as long as the parent keeps the node.
Node* addNode(CqObject& parent, Log& log, const std::string& name, CqRect rect)
{
    auto* const node = new Node(log, name, rect);
    parent.addChild(node);
    return node;
}

} // namespace

TEST(EventRouting, childrenGetWhatHappensToThem)
{
    const struct
    {
        const char* what;
        const char* script;
        // The log of a and b, as the root is a plain CqObject and writes nothing. Take the
        // captured child: at "move 90" b is entered, but a, pressed at 10, still gets the move and
        // then the release at 90. Its leave comes with the first move after the release.
        const char* seen;
    } cases[] = {
        // a reaches from 0 to 60, b in front of it from 40 to 100.
        {"the first move only enters", "move 10 move 11", "a.enter a.move"},
        {"front to back, and both", "move 50 down 50 wheel 50",
         "b.enter a.enter b.down a.down b.wheel a.wheel"},
        {"enter and leave in one move", "move 10 move 90", "a.enter b.enter a.leave"},
        {"leaving the parent", "move 50 leave 200", "b.enter a.enter b.leave a.leave"},
        {"keys go everywhere", "keyDown 300 keyUp 300", "b.keyDown a.keyDown b.keyUp a.keyUp"},
        {"a pressed child is captured", "move 10 down 10 move 90 up 90 move 90",
         "a.enter a.down b.enter a.move a.up b.move a.leave"},
        {"a pressed child isn't entered", "down 10 move 10 up 10 move 10", "a.down a.move a.up a.enter"},
        {"leaving ends the press", "move 10 down 10 leave 200 up 200", "a.enter a.down a.leave a.up"},
        {"pressed twice, moved and released once", "down 10 down 10 move 10 up 10",
         "a.down a.down a.move a.up"},
        {"a release without a press", "up 10", ""},
        {"a double click ends the press", "down 10 double 10 up 10", "a.down a.double"},
        {"of all that it reaches", "down 10 double 10 down 90 move 10", "a.down a.double b.down a.enter"},
        {"drag and drop", "down 10 drag 10 drag 20 drag 90 drop 90",
         "a.down a.drag a.dragEnter a.drag a.dragOver a.drag b.dragEnter a.dragLeave "
         "a.drop b.dragLeave b.enter"},
        {"a hovered child is entered anew by a drop", "move 10 drop 10", "a.enter a.leave a.enter"},
        {"a drop ends the drag, also after the release", "down 10 drag 10 up 10 drop 10 drop 10 leave 200",
         "a.down a.drag a.dragEnter a.up a.drop a.dragLeave a.enter a.leave a.enter a.leave"},
        {"a drag leaves those that it is over", "drag 50 dragLeave 200 drag 10 dragLeave 200",
         "b.dragEnter a.dragEnter b.dragLeave a.dragLeave a.dragEnter a.dragLeave"},
    };
    for (const auto& c : cases) {
        Log log;
        CqObject root;
        root.setRect({0, 0, 100, 100});
        addNode(root, log, "a", {0, 0, 60, 100});
        addNode(root, log, "b", {40, 0, 60, 100});
        // Added last, so it lies in front of a and b and covers both. No expected text names it,
        // so a hidden child may neither hear events nor keep them from others.
        addNode(root, log, "hidden", {0, 0, 100, 100})->setVisible(false);
        play(root, c.script);
        EXPECT_EQ(log.take(), c.seen) << c.what;
    }
}

// Nodes that don't hear its end, or not there, are no part of the next one.
TEST(EventRouting, aDragEndsForAllThatItHasReached)
{
    const struct
    {
        const char* what;
        std::function<void(CqObject& root, CqObject& a, CqObject& b)> act; ///< while a is dragged
        // Played after the change, with the entries up to then dropped. So `seen` holds just what
        // a and b hear of the end of the drag.
        const char* end;
        const char* seen;
    } cases[] = {
        {"hidden", [](CqObject&, CqObject& a, CqObject&) { a.setVisible(false); }, "up 10 drop 10",
         "a.up a.drop"},
        {"moved", [](CqObject&, CqObject& a, CqObject& b) { b.addChild(&a); }, "up 10 drop 10", ""},
        {"moved within its node",
         [](CqObject& root, CqObject& a, CqObject&) {
             // Taking a out and putting it back forgets its press, so the "up" isn't heard. The
             // drop still reaches it and ends the drag.
             root.removeChild(&a);
             root.addChild(&a, 0);
         },
         "up 10 drop 10", "a.drop a.dragLeave a.enter"},
        {"dropped on another page", [](CqObject&, CqObject&, CqObject&) {}, "leave 200", "a.up"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Log log;
        CqObject root;
        root.setRect({0, 0, 100, 100});
        Node* const a = addNode(root, log, "a", {0, 0, 40, 100});
        Node* const b = addNode(root, log, "b", {60, 0, 40, 100});
        play(root, "down 10 drag 10");
        c.act(root, *a, *b);
        log.take();
        play(root, c.end);
        EXPECT_EQ(log.take(), c.seen);
        a->setVisible(true);
        // A second drag in the gap between a, which ends at 40, and b, which begins at 60. If a
        // were still taken for pressed or dragged over, it would hear of this one.
        play(root, "down 50 drag 50 up 50 drop 50");
        // "a.dr" is the common start of a.drag, a.drop and the entries for entering, hovering and
        // leaving by a drag.
        EXPECT_EQ(log.take().find("a.dr"), std::string::npos);
        EXPECT_FALSE(a->getMouseDragging() || a->getMouseDraggingOver());
    }
}

// Its host lifts it in front of all others meanwhile.
TEST(EventRouting, whatLeavesItsNodeInADragHearsOneEnd)
{
    for (const bool isTold :
         {false, true}) { // the page tells a node that leaves, if something is pressed in it
        Log log;
        CqObject root;
        root.setRect({0, 0, 100, 100});
        Node* const panel = addNode(root, log, "panel", {0, 0, 100, 100});
        Node* const card = addNode(*panel, log, "card", {0, 0, 40, 100});
        addNode(*card, log, "part", {0, 0, 40, 100});
        play(root, "down 10 drag 10");
        log.take();
        // Leaving ends the press in the card with an "up". This is the end that it hears if it is
        // told.
        if (isTold)
            play(*card, "leave 200");
        // The card goes from the panel to the root without removeChild() before it, as addChild()
        // takes it over from its old parent.
        root.addChild(card);
        play(root, "up 10 drop 10");
        const std::string heard = log.take();
        // Just one of the two ends may arrive: told, the card has its "up" and must not get the
        // drop as well; not told, it gets the drop but no "up".
        EXPECT_EQ(heard.find("card.up") != std::string::npos, isTold) << heard;
        EXPECT_EQ(heard.find("card.drop") != std::string::npos, !isTold) << heard;
    }
}

TEST(EventRouting, aChildMayKeepEventsFromThoseBehind)
{
    const struct
    {
        const char* script;
        // In the cases b lies in front and keeps events from a where both overlap, from 40 to 60.
        // A pressed a hears its moves all the same: after "down 10", "move 50" gives b.enter and
        // a.move. Dragging differs from moving in one point: "move 10" enters a in the step that
        // leaves b, while a drag from 50 to 10 gives b its dragLeave and a nothing.
        const char* seen;
    } cases[] = {
        {"down 50 up 50 wheel 50 keyDown 0", "b.down b.up b.wheel b.keyDown"},
        {"move 10 move 50 move 10", "a.enter b.enter a.leave b.leave a.enter"},
        {"move 10 down 10 move 50 move 90 up 90", "a.enter a.down b.enter a.move b.move a.move a.up"},
        {"down 90 down 10 move 10 drag 300 up 300", "b.down a.down b.drag b.up"},
        {"down 10 down 90 drag 300 drop 300", "a.down b.down a.drag b.drag b.drop"},
        {"drag 50 drag 10", "b.dragEnter b.dragLeave"},
        {"drag 10 drag 50 drag 10", "a.dragEnter b.dragEnter a.dragLeave b.dragLeave"},
    };
    for (const auto& c : cases) {
        Log log;
        CqObject root;
        addNode(root, log, "a", {0, 0, 60, 100});
        addNode(root, log, "b", {40, 0, 60, 100})->covers = true;
        play(root, c.script);
        EXPECT_EQ(log.take(), c.seen) << c.script;
    }
}

TEST(EventRouting, aHookMayKeepEventsFromTheChildren)
{
    Log log;
    CqObject root;
    Node* const node = addNode(root, log, "a", {0, 0, 100, 100});
    addNode(*node, log, "b", {0, 0, 100, 100});
    play(root, "move 1 down 1 drag 1");
    // One drag reaches b three times. First a passes the drag on, which gives b its drag and
    // dragEnter; then a itself is entered, and this passes on to b, too, which is already entered
    // and hears a dragOver.
    EXPECT_EQ(log.take(), "a.enter b.enter a.down b.down a.drag b.drag b.dragEnter a.dragEnter b.dragOver");

    // The hooks now answer that nothing is to be routed, so b hears none of the following events,
    // not even the keys.
    node->routes = false;
    play(root, "down 1 move 1 wheel 1 drag 1 drop 1 drag 1 double 1 keyDown 1 keyUp 1");
    EXPECT_EQ(log.take().find("b."), std::string::npos);
    EXPECT_FALSE(node->getMousePressing()); // since the double click

    // What has begun in the children ends there.
    node->routes = true;
    play(root, "move 1 down 1");
    log.take();
    // Forbidden again after b has been entered and pressed. The release and the leave still have
    // to get there, or b would stay pressed and hovered.
    node->routes = false;
    play(root, "up 1 leave 1");
    EXPECT_EQ(log.take(), "a.up b.up a.leave b.leave");
}

// Its host throws.
TEST(EventRouting, aDoubleClickEndsThePressInAnyCase)
{
    Log log;
    CqObject root;
    addNode(root, log, "a", {0, 0, 100, 100});
    log.trigger = "a.double";
    // Thrown out of the hook of a, in the middle of the routing.
    log.action = [] { throw std::runtime_error("no database"); };
    play(root, "down 1");
    EXPECT_THROW(play(root, "double 1"), std::runtime_error);
    log.take();
    int clicks = 0;
    // Counts and answers true in one expression, as the count is above 0 after the first call. The
    // responder is added after the throwing double click, so it counts the next click alone.
    root.getChild(0)->registerEventResponder(Type::MouseUp, [&](const CqEvent&) { return ++clicks > 0; });
    play(root, "down 1 up 1");
    EXPECT_EQ(clicks, 1);
}

// The hand has trembled over the edge of a tile and its chart.
TEST(EventRouting, aClickIsOneAlsoAfterADoubleClickBesideIt)
{
    Log log;
    CqObject root;
    Node* const chart = addNode(root, log, "chart", {0, 0, 50, 100});
    Node* const tile = addNode(*chart, log, "tile", {0, 0, 50, 100});
    int clicks = 0;
    tile->registerEventResponder(Type::MouseUp, [&](const CqEvent&) { return ++clicks > 0; });
    // The press at 49 is inside both nodes, whose width is 50, while the double click at 51 misses
    // them. The press left behind must neither swallow the click at 10 nor make it count twice.
    play(root, "down 49 double 51 down 10 up 10");
    EXPECT_EQ(clicks, 1);
}

// It doubled with each one: half a second for one move at a depth of 20.
TEST(EventRouting, aDragReachesEachNodeBelowOnce)
{
    Log log;
    CqObject root;
    CqObject* node = &root;
    for (int depth = 0; depth < 20; ++depth)
        node = addNode(*node, log, depth < 19 ? "a" : "b", {0, 0, 100, 100});
    // The second drag makes sure that the nodes are already dragged over, so the third one, which
    // is looked at, is an ordinary step.
    play(root, "move 1 down 1 drag 1 drag 2");
    log.take();
    play(root, "drag 3");
    const std::string seen = log.take();
    // The blank at the end tells "b.drag" from "b.dragOver". Equal results from both ends mean
    // that the deepest node has at most one such entry.
    EXPECT_EQ(seen.find("b.drag "), seen.rfind("b.drag "));
    // Each level may pass its own dragOver down once. For 20 nodes this makes 1 + 2 + ... + 20 =
    // 210 entries of 11 characters, and with 20 drags about 2450 in all. Doubling at each level
    // would give far more than 5000.
    EXPECT_LT(seen.size(), 5000u);
}

TEST(EventRouting, aHookMayAskForARepaintAndConsumesNothing)
{
    struct Canvas : CqObject
    {
        std::string dirty;
        // Stands in for the window: it notes the width of the rectangles that reach the root.
        void addDirtyRect(CqRect rect) override { dirty += std::to_string(rect.width) + " "; }
    };
    Log log;
    Canvas root;
    Node* const node = addNode(root, log, "a", {0, 0, 100, 100});
    addNode(*node, log, "b", {0, 0, 50, 100});
    node->repaints = true;
    play(root, "down 1");
    EXPECT_EQ(log.take(), "a.down b.down");
    EXPECT_EQ(root.dirty, "50 100 ");
}

TEST(EventRouting, pointsArriveInTheCoordinatesOfTheReceiver)
{
    Log log;
    CqObject root;
    // The position of the root must not matter, since points sent to it are already its own. "move
    // 35" is 35 - 10 = 25 for a and 25 - 20 = 5 for b; the y of 1 becomes 0 by the top of a.
    root.setRect({1000, 1000, 100, 100});
    Node* const a = addNode(root, log, "a", {10, 1, 80, 80});
    Node* const b = addNode(*a, log, "b", {20, 0, 10, 10});
    a->showsPoints = b->showsPoints = true;
    play(root, "move 35 down 35 drag 36 drag 37 dragLeave 500 leave 500 drag 35 drop 36 drop 37");
    // The number after the colon is the type, and it is that of the event a hook stands for: a
    // drag shows as 6, while the dragEnter and dragOver made from it show as 8 and 9. The release
    // that comes with "leave 500" has the point of the press, 25 for a, and not the 490 of the
    // leave.
    EXPECT_EQ(
        log.take(),
        "a.enter@25,0:2 b.enter@5,0:2 a.down@25,0:1 b.down@5,0:1 "
        "a.drag@26,0:6 b.drag@6,0:6 b.dragEnter@6,0:8 a.dragEnter@26,0:8 b.dragOver@6,0:9 "
        "a.drag@27,0:6 b.drag@7,0:6 b.dragOver@7,0:9 a.dragOver@27,0:9 b.dragOver@7,0:9 "
        "a.dragLeave@500,1:10 b.dragLeave@500,1:10 " // as the root got it
        "a.leave@490,0:2 b.leave@470,0:2 a.up@25,0:3 b.up@5,0:3 "
        "a.dragEnter@25,0:8 b.dragEnter@5,0:8 a.drop@26,0:7 b.drop@6,0:7 b.dragLeave@6,0:10 b.enter@6,0:2 "
        "a.dragLeave@26,0:10 a.enter@26,0:2 b.move@6,0:2 "
        "a.leave@27,0:2 b.leave@7,0:2 a.enter@27,0:2 b.enter@7,0:2");
}

// The release that ends it is told where the press was, whatever became of its window.
TEST(EventRouting, aPressOutlivesItsControl)
{
    Log log;
    CqObject root;
    Node* const node = addNode(root, log, "a", {0, 0, 100, 100});
    node->showsPoints = true;
    node->registerEventResponder(Type::MouseUp, [](CqEvent event) {
        EXPECT_EQ(event.control, nullptr);
        return true;
    });
    auto control = std::make_unique<WindowControl>();
    // At this zoom the point 20,10 means 10,5 in the tree. It has to be converted while the
    // control exists, since later nothing can tell the ratio.
    control->setZoomRatio(2.0, false);
    CqEvent press;
    press.type = CqEventType::MouseDown;
    press.control = control.get();
    press.point = {20, 10};
    root.mouseDown(press);
    control.reset();
    // An empty event, so the point of the release can't come from here but must have been kept
    // from the press.
    root.mouseLeave({});
    EXPECT_EQ(log.take(), "a.down@10,5:1 a.up@10,5:3");
}

// Whoever gets the event may close the window that it comes from. It comes from none then.
TEST(EventRouting, anEventOutlivesItsControl)
{
    constexpr int listeners = 4;
    // Each turn lets another of the four listeners close the window: the two children, then the
    // root's responder with a key and the one without.
    for (int closer = 0; closer < listeners; ++closer) {
        auto control = std::make_unique<WindowControl>();
        std::string seen;
        const auto listen = [&](CqEvent event) {
            // Noted before the window is closed, so the closer itself still counts as having one.
            // With closer 1 the text is "ww--".
            seen += event.control ? 'w' : '-';
            if (static_cast<int>(seen.size()) == closer + 1)
                control.reset();
            return true;
        };
        CqObject root;
        root.setRect({0, 0, 100, 100});
        for (int i = 0; i < 2; ++i) {
            auto* const child = new CqObject;
            child->setRect({0, 0, 100, 100});
            child->registerEventResponder(Type::MouseDown, listen);
            root.addChild(child);
        }
        root.registerEventResponder(Type::MouseDown, {CqEventKey::LeftButton}, listen);
        root.registerEventResponder(Type::MouseDown, listen);
        CqEvent event;
        event.control = control.get();
        // The responder for the left button runs only if the key is held; without it there would
        // be three listeners instead of four.
        event.keys = static_cast<int>(CqEventKey::LeftButton);
        event.setMousePoint({5, 5});
        root.mouseDown(event);
        EXPECT_EQ(seen, std::string(closer + 1, 'w') + std::string(listeners - closer - 1, '-'));
    }
}

TEST(EventRouting, pointsFindTheirWayIntoEverySpace)
{
    Log log;
    // Declared before the panel, because the nodes in it keep a pointer to this space.
    CqSpace scaled;
    scaled.setXScale(1.5);
    CqPanel panel;
    panel.setPadding({0, 0, 5, 0});
    const auto add = [&](const char* name, CqRect rect, CqSpace* space) {
        auto* const node = new Node(log, name, rect);
        node->showsPoints = true;
        node->setSpace(space);
        panel.addChild(node);
        return node;
    };
    add("a", {1, 0, 100, 100}, nullptr);
    add("b", {2, 0, 100, 100}, nullptr);
    Node* const besideContent = add("c", {2, 0, 100, 100}, nullptr);
    // In the space of the panel itself the padding doesn't count: c gets 40 - 2 = 38, while b,
    // which is in the content, gets 40 - 5 - 2 = 33.
    besideContent->setSpace(panel.getSpace());
    add("missed", {0, 0, 0, 0}, nullptr);
    // Its left edge is scaled and then taken off: 40 - 5 - 5 * 1.5 = 27.5, which arrives as 28.
    add("d", {5, 0, 100, 100}, &scaled);
    add("missed", {3, 0, 0, 0}, &scaled);
    log.trigger = "b.wheel@33,1:4";
    // The padding goes while b is speaking. The node behind it is given the new place, 40 - 1 =
    // 39, so points must be worked out child by child and not once for the whole event.
    log.action = [&panel] { panel.setPadding({}); };
    play(panel, "wheel 40");
    EXPECT_EQ(log.take(), "d.wheel@28,1:4 c.wheel@38,1:4 b.wheel@33,1:4 a.wheel@39,1:4");
}

TEST(EventRouting, aClickInAScaledSpaceMeansWhatHasReplacedThePressedNode)
{
    CqSpace scaled;
    scaled.setXScale(2.0);
    CqObject root;
    root.setRect({0, 0, 200, 200});
    auto* const outer = new CqObject;
    outer->setRect({10, 0, 100, 100});
    auto* const inner = new CqObject;
    inner->setRect({10, 0, 80, 80});
    root.addChild(outer);
    outer->addChild(inner);
    // Applies to the rectangle of outer, not to what is inside. The click at 40 is 40 - 10 * 2 =
    // 20 in outer, 10 in inner and 5 in the node, which is 10 wide.
    outer->setSpace(&scaled);
    int clicks = 0;
    const auto add = [&] {
        auto* const node = new CqObject;
        node->setRect({5, 0, 10, 10});
        node->registerEventResponder(Type::MouseUp, [&clicks](const CqEvent& event) {
            // Releases that are made up to end a press don't count as clicks.
            clicks += !event.isMadeUp;
            return true;
        });
        inner->addChild(node);
        return node;
    };
    CqObject* const pressed = add();
    CqEvent event;
    event.type = CqEventType::MouseDown;
    event.setMousePoint({40, 5});
    root.mouseDown(event);
    // The pressed node is gone before the release, and an equal one has taken its place. The click
    // belongs to the new node, found by position.
    delete pressed;
    add();
    event.type = CqEventType::MouseUp;
    root.mouseUp(event);
    EXPECT_EQ(clicks, 1);
}

TEST(EventRouting, aHiddenChildStillHearsTheEndOfItsPress)
{
    Log log;
    CqObject root;
    Node* const node = addNode(root, log, "a", {0, 0, 100, 100});
    play(root, "move 1 down 1");
    node->setVisible(false);
    // Pressed before it was hidden, the node gets one more move and its release. After that it is
    // out of reach: the second move doesn't even bring a leave, and a new press does nothing.
    play(root, "move 1 up 1 move 1 down 1 drag 1 wheel 1 keyDown 1");
    EXPECT_EQ(log.take(), "a.enter a.down a.move a.up");
}

// Also after a double click, whose second release is still to come.
TEST(EventRouting, aReleaseWithoutAPressReachesHandlerAndResponderOnly)
{
    Log log;
    // The node is itself the root here, so the events go straight to it and no parent filters a
    // release that has no press.
    Node node(log, "a", {0, 0, 100, 100});
    node.registerEventHandler(CqEventType::MouseUp, [&log] { log.add("handler"); });
    node.registerEventResponder(Type::MouseUp, [&log](CqEvent) {
        log.add("responder");
        return false; // for this event
    });
    play(node, "up 1 down 1 double 1 up 1");
    // There is no "a.up" at all: the first release has no press, and the double click has ended
    // the press before the second one.
    EXPECT_EQ(log.take(), "handler responder a.down a.double handler responder");
}

namespace
{

/// Refuses one kind of event.
class PickyNode : public Node
{
public:
    using Node::Node;

    std::string refused;

// Makes one filter per kind of event by pasting the kind into the method's name. A kind that isn't
// refused is still left to the filter of CqObject. The words must be those that Node writes,
// because the test looks for them in the log.
#define CQ_FILTER(kind, word)                                       \
    bool shouldTrigger##kind(CqEvent e) override                    \
    {                                                               \
        return refused != word && CqObject::shouldTrigger##kind(e); \
    }
    CQ_FILTER(MouseDown, "down")
    CQ_FILTER(MouseMove, "move")
    CQ_FILTER(MouseUp, "up")
    CQ_FILTER(MouseEnter, "enter")
    CQ_FILTER(MouseLeave, "leave")
    CQ_FILTER(MouseWheel, "wheel")
    CQ_FILTER(MouseDoubleClick, "double")
    CQ_FILTER(MouseDragging, "drag")
    CQ_FILTER(MouseDrop, "drop")
    CQ_FILTER(MouseDragEnter, "dragEnter")
    CQ_FILTER(MouseDragOver, "dragOver")
    CQ_FILTER(MouseDragLeave, "dragLeave")
    CQ_FILTER(KeyDown, "keyDown")
    CQ_FILTER(KeyUp, "keyUp")
#undef CQ_FILTER
};

} // namespace

TEST(EventRouting, aChildMayRefuseWhatItsFilterNames)
{
    for (const char* word : {"down", "move", "up", "enter", "leave", "wheel", "double", "drag", "drop",
                             "dragEnter", "dragOver", "dragLeave", "keyDown", "keyUp"}) {
        Log log;
        CqObject root;
        auto* const node = new PickyNode(log, "a", {0, 0, 100, 100});
        root.addChild(node);
        const auto times = [&] {
            // Brings about each of the fourteen words. The first move enters and the second is a
            // move; "move 200" leaves. Of the drags, the first enters, the second hovers, and the
            // one at 200 leaves.
            play(root,
                 "move 1 move 1 wheel 1 down 1 up 1 move 200 keyDown 1 keyUp 1 "
                 "down 1 drag 1 drag 1 drag 200 drop 200 double 1");
            // Compares whole entries, so "a.drag" doesn't count "a.dragOver". The entries are
            // emptied, so that the second run starts from nothing.
            return std::ranges::count(std::exchange(log.entries, {}), std::string("a.") + word);
        };
        // The run without a filter proves that the script does cause the event; otherwise the zero
        // below would mean little.
        EXPECT_GT(times(), 0) << word;
        node->refused = word;
        EXPECT_EQ(times(), 0) << word;
    }
}

TEST(EventResponders, answerInOrderUntilOneSaysFalse)
{
    using enum CqEventKey;
    struct Responder
    {
        std::vector<CqEventKey> keys;
        bool answer;
    };
    const struct
    {
        const char* what;
        std::vector<Responder> responders;
        std::vector<CqEventKey> held;
        // Masks of the responders that ran, in order, where Shift is 2, Ctrl 4, the left button 16
        // and no keys 0. Lower masks go first, whatever the order of registration, but 0 goes
        // last. So {LeftButton, Shift} is 18 and follows 2.
        const char* seen;
    } cases[] = {
        {"no keys needed", {{{}, true}}, {Ctrl}, "0 parent"},
        {"by mask, those whose keys are held",
         {{{LeftButton, Shift}, true}, {{Ctrl}, true}, {{Shift}, true}},
         {Shift, LeftButton},
         "2 18 parent"},
        {"a later one replaces", {{{Shift}, false}, {{Shift}, true}}, {Shift}, "2 parent"},
        {"false keeps it from the parent only", {{{Shift}, false}, {{Ctrl}, true}}, {Shift, Ctrl}, "2 4"},
        {"the one without keys has the last word", {{{Shift}, false}, {{}, true}}, {Shift}, "2 0 parent"},
    };
    for (const auto& c : cases) {
        Log log;
        CqObject root;
        Node* const node = addNode(root, log, "a", {0, 0, 100, 100});
        for (const Responder& responder : c.responders) {
            const int mask = CqEvent::eventKeyMask(responder.keys);
            // Copies mask and answer, as both would be gone when the event comes.
            const auto respond = [&log, mask, answer = responder.answer](CqEvent) {
                log.add(std::to_string(mask));
                return answer;
            };
            if (responder.keys.empty())
                node->registerEventResponder(Type::KeyDown, respond);
            else
                node->registerEventResponder(Type::KeyDown, responder.keys, respond);
        }
        // Says no to another type, which must not keep the key down from the parent.
        node->registerEventResponder(Type::KeyUp, [](CqEvent) { return false; });
        root.registerEventResponder(Type::KeyDown, [&log](CqEvent) {
            log.add("parent");
            return true;
        });
        CqEvent event;
        event.keys = CqEvent::eventKeyMask(c.held);
        for (int time = 0; time < 2; ++time) { // the second event starts afresh
            root.keyDown(event);
            EXPECT_EQ(log.take(), std::string("a.keyDown ") + c.seen) << c.what;
        }
    }
}

TEST(EventResponders, falseClosesTheTypeForTheRestOfTheEvent)
{
    Log log;
    CqObject root;
    Node* const a = addNode(root, log, "a", {0, 0, 100, 100});
    Node* const b = addNode(root, log, "b", {0, 0, 100, 100});
    Node* const c = addNode(*b, log, "c", {0, 0, 100, 100});
    for (CqObject* node : std::initializer_list<CqObject*>{&root, a, b, c}) {
        const std::string name = node == &root ? "root" : node->getName();
        // Entering and leaving arrive as moves, so this handler runs for them, too. It has no
        // answer and can't close anything.
        node->registerEventHandler(CqEventType::MouseMove, [&log, name] { log.add(name + ".handler"); });
        // Each answers false, so the first responder to run shuts out those of its type in the
        // nodes behind and above, until an event of its own begins.
        for (const Type type : {Type::MouseDown, Type::MouseMove, Type::MouseEnter, Type::MouseLeave})
            node->registerEventResponder(type, [&log, name](CqEvent) {
                log.add(name + ".responder");
                return false;
            });
    }
    const struct
    {
        const char* script;
        const char* seen;
    } steps[] = {
        // Each enter and leave that a move brings about is an event of its own, closed
        // for the nodes above. Handlers run in any case.
        {"move 1",
         "b.enter c.enter c.handler c.responder b.handler a.enter a.handler a.responder "
         "root.handler root.responder"},
        {"move 1", "b.move c.move c.handler c.responder b.handler a.move a.handler root.handler"},
        {"move 200",
         "b.leave c.leave c.handler c.responder b.handler a.leave a.handler a.responder "
         "root.handler root.responder"},
        // A press that is taken isn't offered any further.
        {"down 1", "b.down c.down c.responder"},
        {"move 1",
         "a.enter a.handler a.responder b.move c.move c.handler c.responder b.handler root.handler"},
        // What is held pressed may answer its moves in any case.
        {"move 1", "a.move a.handler a.responder b.move c.move c.handler c.responder b.handler root.handler"},
        {"up 1", "b.up c.up"},
        {"move 1",
         "b.enter c.enter c.handler c.responder b.handler a.move a.handler a.responder root.handler"},
        // Leaving the root is one event for all.
        {"leave 1", "b.leave c.leave c.handler c.responder b.handler a.leave a.handler root.handler"},
    };
    // One tree goes through all steps, so each begins with what the last has left hovered or
    // pressed.
    for (const auto& step : steps) {
        play(root, step.script);
        EXPECT_EQ(log.take(), step.seen) << step.script;
    }
}

// What an event has closed stays closed for the nodes above, also when one behind it says true.
TEST(EventResponders, enteringAndLeavingAreEventsOfTheirOwn)
{
    Log log;
    Log unused;
    CqObject root;
    const auto listen = [&log](CqObject* node, const std::string& name, bool answer) {
        for (int type = 1; type <= 17; ++type)
            node->registerEventResponder(Type(type), [=, &log](CqEvent) {
                log.add(name + std::to_string(type));
                return answer;
            });
    };
    listen(&root, "r", true);
    listen(addNode(root, unused, "a", {0, 0, 60, 100}), "a", true);
    listen(addNode(root, unused, "b", {0, 0, 60, 100}), "b", false);
    // Gets no responders and writes to the other log, so it shows only by its effect: at 90 it
    // keeps the pointer from a and b. In "drag 90" both therefore hear that the drag has left
    // them.
    Node* const cover = addNode(root, unused, "c", {50, 0, 50, 100});
    cover->covers = true;
    const struct
    {
        const char* script;
        // "move 1" for the second time gives just "b2", as b says false. Entering the root gives
        // "b4 a4" without r4, although a says true after b.
        const char* seen; ///< who answered to which type
    } steps[] = {
        {"move 1", "b4 a4 r2"},       {"move 1", "b2"},
        {"move 200", "b5 a5 r2"},     {"enter 1", "b4 a4"},
        {"move 90", "b5 a5 r2"},      {"drag 1", "b10 a10 r8"},
        {"drag 1", "b11 a11 r8"},     {"drag 200", "b12 a12 r8"},
        {"drag 1", "b10 a10 r8"},     {"drag 90", "b12 a12 r8"},
        {"drag 200", "r8"},           {"drag 1 drop 1", "b10 a10 r8 b12 b4 a12 a4 r9"},
        {"drop 1", "b5 b4 a5 a4 r9"},
    };
    for (const auto& step : steps) {
        play(root, step.script);
        EXPECT_EQ(log.take(), step.seen) << step.script;
    }
}

TEST(EventResponders, mayKeepADragFromTheOtherPressedNodes)
{
    Log log;
    CqObject root;
    addNode(root, log, "a", {0, 0, 100, 100});
    Node* const b = addNode(root, log, "b", {0, 0, 100, 100});
    b->registerEventResponder(Type::MouseDragging, [](CqEvent) { return false; });
    // The drag is at 200, outside both nodes, so it reaches them only because they are pressed,
    // and no dragEnter mixes in.
    play(root, "down 1 drag 200");
    EXPECT_EQ(log.take(), "b.down a.down b.drag");
    b->registerEventResponder(Type::MouseDragging, nullptr); // as if there had never been one
    play(root, "drag 200");
    EXPECT_EQ(log.take(), "b.drag a.drag");
}

namespace
{

/// r { q, p { a, b, c } }, all in one place, each with handlers and responders for
/// everything, pressed, hovered and dragged over.
struct BusyTree
{
    Log log;
    std::unique_ptr<CqObject> root = std::make_unique<CqObject>();
    // Built from `root`, so it has to stay below it: members are initialized in the order of their
    // declaration.
    std::map<char, CqObject*> nodes{{'r', root.get()}};

    BusyTree()
    {
        add('r', 'q');
        // Later children lie in front, so p hears before q, and c before b and a.
        add('r', 'p');
        for (const char name : {'a', 'b', 'c'})
            add('p', name);
        // Leaves the nodes hovered, pressed and dragged over, so that releases, drops and leaves
        // have someone to go to as well.
        play(*root, "move 1 down 1 drag 1");
        log.take();
    }

    void add(char parent, char letter)
    {
        const std::string name(1, letter);
        // The parent must have been added before, since nodes[parent] is dereferenced.
        CqObject* const node = nodes[letter] = addNode(*nodes[parent], log, name, {0, 0, 100, 100});
        for (int type = 0; type <= 15; ++type)
            node->registerEventHandler(CqEventType(type), [this, name] { log.add(name + ".handler"); });
        for (int type = 1; type <= 17; ++type)
            node->registerEventResponder(Type(type), [this, name](CqEvent) {
                log.add(name + ".responder");
                return true;
            });
    }

    // Deletes a node at once or retires it. The root is owned by the unique_ptr and has to be let
    // go there; for other nodes the map keeps a pointer that must not be used afterwards.
    void remove(char name, bool isRetired)
    {
        if (name == 'r')
            isRetired ? CqRetirement::retire(root.release()) : root.reset();
        else if (isRetired)
            CqRetirement::retire(nodes[name]);
        else
            delete nodes[name];
    }
};

bool isBelow(char name, char victim)
{
    // True if `name` goes along with `victim`: with r everybody, with p all but q, otherwise the
    // node alone. The root writes no entries, so asking for r under p doesn't come up.
    return victim == 'r' || name == victim || (victim == 'p' && name != 'q');
}

} // namespace

// Whoever goes while an event is under way gets nothing more of it, and nobody else
// notices: the others see what they'd have seen anyway.
TEST(EventRouting, nodesMayGoWhileTheySpeak)
{
    // Twelve inputs, three triggers, six victims and two ways to go make 432 runs, each compared
    // with one run in which nobody goes.
    for (const auto& input : inputs) {
        const std::string script = std::string(input.word) + " 1";
        BusyTree undisturbed;
        play(*undisturbed.root, script);
        const std::vector<std::string> all = undisturbed.log.entries;
        // The hook of b is named after the event and differs with the input, so the trigger is
        // looked up: it is the first entry that begins with b.
        const auto first =
            std::find_if(all.begin(), all.end(), [](const auto& entry) { return entry[0] == 'b'; });
        ASSERT_NE(first, all.end()) << input.word;

        for (const std::string& trigger : {*first, std::string("b.handler"), std::string("b.responder")})
            for (const char victim : {'a', 'b', 'c', 'p', 'q', 'r'})
                for (const bool isRetired : {false, true}) {
                    std::vector<std::string> expected;
                    bool isGone = false;
                    for (const std::string& entry : all) {
                        // The entry is added before `isGone` is set, so the trigger itself is
                        // still expected. After it, entries of the victim and of those below it
                        // are left out and the rest keep their order.
                        if (!isGone || !isBelow(entry[0], victim))
                            expected.push_back(entry);
                        isGone |= entry == trigger;
                    }
                    // Made anew for each run, because the event changes what is hovered or pressed
                    // and the action removes a node.
                    BusyTree tree;
                    tree.log.trigger = trigger;
                    tree.log.action = [&] { tree.remove(victim, isRetired); };
                    // The script is a single event, so play() doesn't touch the root again after
                    // the action may have deleted it.
                    play(*tree.root, script);
                    EXPECT_EQ(tree.log.take(), Log::join(expected))
                        << victim << (isRetired ? " retired" : " deleted") << " at " << trigger << " of "
                        << input.word;
                    if (victim == 'r')
                        continue;
                    // The log is empty by now, so what it holds after this is from the leave
                    // alone. A node that is gone must not turn up in it.
                    play(*tree.root, "leave 200");
                    EXPECT_TRUE(std::ranges::none_of(tree.log.entries, [victim](const auto& entry) {
                        return isBelow(entry[0], victim);
                    })) << "a later event";
                }
    }
}

// Else they would never hear that it has left.
TEST(EventRouting, childrenOfANodeThatHidesDontHearOfThePointer)
{
    Log log;
    CqObject root;
    Node* const parent = addNode(root, log, "p", {0, 0, 100, 100});
    addNode(*parent, log, "a", {0, 0, 100, 100});
    // The parent hides in its own hook, before the move goes down to a. From then on neither hears
    // of the pointer, and the two later moves leave no entry.
    log.trigger = "p.move";
    log.action = [parent] { parent->setVisible(false); };
    play(root, "move 1 move 2 move 3");
    EXPECT_EQ(log.take(), "p.enter a.enter p.move");
}

TEST(EventRouting, anEventWithinAnEventLeavesTheOuterOneAlone)
{
    BusyTree tree;
    tree.log.trigger = "b.move";
    // While the outer move is at b, the pointer leaves the tree and comes back. The outer move
    // then goes on with nodes whose state has changed under it.
    tree.log.action = [&] { play(*tree.root, "leave 200 move 1"); };
    play(*tree.root, "move 1");
    tree.log.take();
    play(*tree.root, "leave 200");
    std::map<std::string, int> times;
    for (const std::string& entry : tree.log.entries)
        ++times[entry];
    // A node that the two moves had left unhovered would have no entry here, and one entered twice
    // over might have two.
    for (const char* entry : {"a.leave", "b.leave", "c.leave", "p.leave", "q.leave"})
        EXPECT_EQ(times[entry], 1) << entry;
}

// A handler may run a loop of its own, in which the pointer moves on.
TEST(EventRouting, aMoveWithinAMoveHasTheLastWord)
{
    Log log;
    CqObject root;
    addNode(root, log, "a", {0, 0, 60, 100});
    addNode(root, log, "b", {40, 0, 60, 100})->covers = true;
    log.trigger = "b.enter";
    // The inner move to 10 leaves b and enters a while the outer move to 90 is still entering b.
    // If the outer one went on with its old point, it would enter b again or leave a; instead
    // "move 10" finds a hovered and is a plain move.
    log.action = [&root] { play(root, "move 10"); };
    play(root, "move 90 move 10 leave 200");
    EXPECT_EQ(log.take(), "b.enter b.leave a.enter a.move a.leave");
}

TEST(CqEvent, readsKeysAndWheel)
{
    CqEvent event;
    // 16 for the left button and 2 for Shift. Asking for Shift only is therefore false, as the
    // button is held, too.
    event.keys = 18;
    event.wheelDeltaX = 120;
    event.wheelDeltaY = -240;
    EXPECT_TRUE(event.containsEventKey(CqEventKey::LeftButton));
    EXPECT_FALSE(event.containsEventKey(CqEventKey::Ctrl));
    EXPECT_TRUE(event.containsOnlyEventKeys({CqEventKey::Shift, CqEventKey::LeftButton}));
    EXPECT_FALSE(event.containsOnlyEventKeys({CqEventKey::Shift}));
    EXPECT_TRUE(CqEvent::containsOnlyEventKeys(0, {}));
    // The wheel counts in eighths of a degree: 120 / 8 = 15, and -240 / 8 = -30 with the sign
    // kept.
    EXPECT_EQ(event.getMouseWheelXDegree(), 15.0);
    EXPECT_EQ(event.getMouseWheelYDegree(), -30.0);
}
