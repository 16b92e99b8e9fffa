#include "scene/CqObject.h"
#include "scene/CqRetirement.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <memory>
#include <sstream>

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
        if (entry == trigger)
            std::exchange(action, [] {})();
    }
    std::string take() { return join(std::exchange(entries, {})); }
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
    bool showsPoints = false;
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

const struct
{
    const char* word;
    void (CqObject::*send)(CqEvent);
    CqEventType type;
} inputs[] = {
    {"down", &CqObject::mouseDown, CqEventType::MouseDown},
    {"move", &CqObject::mouseMove, CqEventType::MouseMove},
    {"up", &CqObject::mouseUp, CqEventType::MouseUp},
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
    while (words >> word >> x)
        for (const auto& input : inputs)
            if (word == input.word) {
                CqEvent event;
                event.type = input.type;
                event.point = {x, 1};
                (root.*input.send)(event);
            }
}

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
        {"pressed twice, released once", "down 10 down 10 up 10", "a.down a.down a.up"},
        {"a release without a press", "up 10", ""},
        {"a double click ends the press", "down 10 double 10 up 10", "a.down a.double"},
        {"drag and drop", "down 10 drag 10 drag 20 drag 90 drop 90",
         "a.down a.drag a.dragEnter a.drag a.dragOver a.drag b.dragEnter a.dragLeave "
         "a.drop b.dragLeave b.enter"},
        {"a hovered child is entered anew by a drop", "move 10 drop 10", "a.enter a.leave a.enter"},
        {"a drag leaves", "drag 50 dragLeave 200", "b.dragEnter a.dragEnter b.dragLeave a.dragLeave"},
    };
    for (const auto& c : cases) {
        Log log;
        CqObject root;
        root.setRect({0, 0, 100, 100});
        addNode(root, log, "a", {0, 0, 60, 100});
        addNode(root, log, "b", {40, 0, 60, 100});
        addNode(root, log, "hidden", {0, 0, 100, 100})->setVisible(false);
        play(root, c.script);
        EXPECT_EQ(log.take(), c.seen) << c.what;
    }
}

TEST(EventRouting, aChildMayKeepEventsFromThoseBehind)
{
    const struct
    {
        const char* script;
        const char* seen;
    } cases[] = {
        {"down 50 up 50 wheel 50 keyDown 0", "b.down b.up b.wheel b.keyDown"},
        {"move 10 move 50 move 10", "a.enter b.enter a.leave b.leave a.enter"},
        {"move 10 down 10 move 50 up 50", "a.enter a.down b.enter a.move a.up"},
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
    EXPECT_EQ(log.take(),
              "a.enter b.enter a.down b.down a.drag b.drag b.dragEnter a.dragEnter b.drag b.dragOver");

    node->routes = false;
    play(root, "down 1 move 1 wheel 1 double 1 drag 1 drop 1 keyDown 1 keyUp 1");
    EXPECT_EQ(log.take().find("b."), std::string::npos);

    // What has begun in the children ends there.
    node->routes = true;
    play(root, "move 1 down 1");
    log.take();
    node->routes = false;
    play(root, "up 1 leave 1");
    EXPECT_EQ(log.take(), "a.up b.up a.leave b.leave");
}

TEST(EventRouting, aHookMayAskForARepaintAndConsumesNothing)
{
    struct Canvas : CqObject
    {
        std::string dirty;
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
    root.setRect({1000, 1000, 100, 100});
    Node* const a = addNode(root, log, "a", {10, 1, 80, 80});
    Node* const b = addNode(*a, log, "b", {20, 0, 10, 10});
    a->showsPoints = b->showsPoints = true;
    play(root, "move 35 down 35 drag 36 drag 37 leave 500");
    EXPECT_EQ(log.take(),
              "a.enter@25,0:2 b.enter@5,0:2 a.down@25,0:1 b.down@5,0:1 "
              "a.drag@26,0:6 b.drag@6,0:6 b.dragEnter@6,0:8 a.dragEnter@26,0:8 b.drag@6,0:6 b.dragOver@6,0:9 "
              "a.drag@27,0:6 b.drag@7,0:6 b.dragOver@7,0:9 a.dragOver@27,0:9 b.drag@7,0:6 b.dragOver@7,0:9 "
              "a.leave@490,0:2 b.leave@470,0:2 a.up@25,0:3 b.up@5,0:3");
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
            const auto respond = [&log, mask, answer = responder.answer](CqEvent) {
                log.add(std::to_string(mask));
                return answer;
            };
            if (responder.keys.empty())
                node->registerEventResponder(Type::KeyDown, respond);
            else
                node->registerEventResponder(Type::KeyDown, responder.keys, respond);
        }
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
    for (CqObject* node : std::initializer_list<CqObject*>{&root, a, b}) {
        const std::string name = node == &root ? "root" : node->getName();
        node->registerEventHandler(CqEventType::MouseMove, [&log, name] { log.add(name + ".handler"); });
        for (const Type type : {Type::MouseDown, Type::MouseMove, Type::MouseEnter, Type::MouseLeave})
            node->registerEventResponder(type, [&log, name](CqEvent) {
                log.add(name + ".responder");
                return false;
            });
    }
    // Each enter and leave is an event of its own; handlers run in any case.
    play(root, "move 1");
    EXPECT_EQ(log.take(),
              "b.enter b.handler b.responder a.enter a.handler a.responder root.handler root.responder");
    play(root, "move 1");
    EXPECT_EQ(log.take(), "b.move b.handler b.responder a.move a.handler root.handler");
    play(root, "move 200");
    EXPECT_EQ(log.take(),
              "b.leave b.handler b.responder a.leave a.handler a.responder root.handler root.responder");
    // A press that is taken isn't offered any further.
    play(root, "down 1");
    EXPECT_EQ(log.take(), "b.down b.responder");
}

namespace
{

/// r { q, p { a, b, c } }, all in one place, each with handlers and responders for
/// everything, pressed, hovered and dragged over.
struct BusyTree
{
    Log log;
    std::unique_ptr<CqObject> root = std::make_unique<CqObject>();
    std::map<char, CqObject*> nodes{{'r', root.get()}};

    BusyTree()
    {
        add('r', 'q');
        add('r', 'p');
        for (const char name : {'a', 'b', 'c'})
            add('p', name);
        play(*root, "move 1 down 1 drag 1");
        log.take();
    }

    void add(char parent, char letter)
    {
        const std::string name(1, letter);
        CqObject* const node = nodes[letter] = addNode(*nodes[parent], log, name, {0, 0, 100, 100});
        for (int type = 0; type <= 15; ++type)
            node->registerEventHandler(CqEventType(type), [this, name] { log.add(name + ".handler"); });
        for (int type = 1; type <= 17; ++type)
            node->registerEventResponder(Type(type), [this, name](CqEvent) {
                log.add(name + ".responder");
                return true;
            });
    }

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
    return victim == 'r' || name == victim || (victim == 'p' && name != 'q');
}

} // namespace

// Whoever goes while an event is under way gets nothing more of it, and nobody else
// notices: the others see what they'd have seen anyway.
TEST(EventRouting, nodesMayGoWhileTheySpeak)
{
    for (const auto& input : inputs) {
        const std::string script = std::string(input.word) + " 1";
        BusyTree undisturbed;
        play(*undisturbed.root, script);
        const std::vector<std::string> all = undisturbed.log.entries;
        const auto first =
            std::find_if(all.begin(), all.end(), [](const auto& entry) { return entry[0] == 'b'; });
        ASSERT_NE(first, all.end()) << input.word;

        for (const std::string& trigger : {*first, std::string("b.handler"), std::string("b.responder")})
            for (const char victim : {'a', 'b', 'c', 'p', 'q', 'r'})
                for (const bool isRetired : {false, true}) {
                    std::vector<std::string> expected;
                    bool isGone = false;
                    for (const std::string& entry : all) {
                        if (!isGone || !isBelow(entry[0], victim))
                            expected.push_back(entry);
                        isGone |= entry == trigger;
                    }
                    BusyTree tree;
                    tree.log.trigger = trigger;
                    tree.log.action = [&] { tree.remove(victim, isRetired); };
                    play(*tree.root, script);
                    EXPECT_EQ(tree.log.take(), Log::join(expected))
                        << victim << (isRetired ? " retired" : " deleted") << " at " << trigger << " of "
                        << input.word;
                }
    }
}

TEST(EventRouting, anEventWithinAnEventLeavesTheOuterOneAlone)
{
    BusyTree tree;
    tree.log.trigger = "b.move";
    tree.log.action = [&] { play(*tree.root, "leave 200 move 1"); };
    play(*tree.root, "move 1");
    tree.log.take();
    play(*tree.root, "leave 200");
    std::map<std::string, int> times;
    for (const std::string& entry : tree.log.entries)
        ++times[entry];
    for (const char* entry : {"a.leave", "b.leave", "c.leave", "p.leave", "q.leave"})
        EXPECT_EQ(times[entry], 1) << entry;
}

TEST(CqEvent, readsKeysAndWheel)
{
    CqEvent event;
    event.keys = 18;
    event.wheelDeltaX = 120;
    event.wheelDeltaY = -240;
    EXPECT_TRUE(event.containsEventKey(CqEventKey::LeftButton));
    EXPECT_FALSE(event.containsEventKey(CqEventKey::Ctrl));
    EXPECT_TRUE(event.containsOnlyEventKeys({CqEventKey::Shift, CqEventKey::LeftButton}));
    EXPECT_FALSE(event.containsOnlyEventKeys({CqEventKey::Shift}));
    EXPECT_TRUE(CqEvent::containsOnlyEventKeys(0, {}));
    EXPECT_EQ(event.getMouseWheelXDegree(), 15.0);
    EXPECT_EQ(event.getMouseWheelYDegree(), -30.0);
}
