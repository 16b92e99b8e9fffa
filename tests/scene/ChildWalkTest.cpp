/*
 * Checks what becomes of a node's children when the list changes under way. Family gives the walk
 * tests a parent with four children, and Mortal writes its name into a string when it is deleted,
 * so that a test can compare who died and in which order. The tests cover walks that are disturbed
 * halfway, deletion that is put off until the outermost CqRetirement::Scope ends, children that
 * take siblings along, and a front child that comes first for the mouse and last in painting.
 */
#include "render/PixelCanvas.h"
#include "scene/CqChildWalk.h"
#include "scene/CqObject.h"
#include "scene/CqRetirement.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <memory>

namespace
{

struct Family
{
    // Held by a pointer so that a case can delete the parent in the middle of a walk.
    std::unique_ptr<CqObject> parent = std::make_unique<CqObject>();

    Family()
    {
        for (const char* name : {"a", "b", "c", "d"})
            add(name);
    }
    void add(const char* name)
    {
        auto* const child = new CqObject;
        child->setName(name);
        parent->addChild(child);
    }
    CqObject* child(const std::string& name) const
    {
        for (CqObject* child : parent->getChildren())
            if (child->getName() == name)
                return child;
        return nullptr;
    }
};

/// Tells when it is deleted.
class Mortal : public CqObject
{
public:
    Mortal(std::string& deaths, const char* name) : m_deaths(deaths) { setName(name); }
    ~Mortal() override
    {
        m_deaths += getName();
        // Runs within the destructor, so the heir is retired while this node is half gone. For
        // most nodes the heir is null, which retire() has to accept.
        CqRetirement::retire(heir);
    }

    CqObject* heir = nullptr;

private:
    // The string has to outlive the node, as the destructor still writes to it. The tests declare
    // it before the parent for this reason.
    std::string& m_deaths;
};

} // namespace

TEST(CqChildWalk, survivesWhatHappensAtTheSecondChild)
{
    const struct
    {
        const char* what;
        std::function<void(Family&)> happens;
        // Names seen with next(), and below with previous(). The event comes at the second child,
        // which is b on the way forth and c on the way back. So when b leaves, "abcd" has already
        // seen it, while "dca" misses it.
        const char* forth;
        const char* back;
    } cases[] = {
        {"nothing", [](Family&) {}, "abcd", "dcba"},
        {"one leaves",
         [](Family& f) {
             // removeChild() hands the child back without deleting it, so this pointer deletes b
             // at the end of the lambda, while a walk going forth still stands on it.
             std::unique_ptr<CqObject> b(f.child("b"));
             f.parent->removeChild(b.get());
         },
         "abcd", "dca"},
        {"one dies", [](Family& f) { delete f.child("c"); }, "abd", "dcba"},
        {"one comes and all turn",
         [](Family& f) {
             // Neither the newcomer nor the new order shows in the result: the walk keeps to the
             // children it started with and skips those that have gone.
             f.add("x");
             f.child("d")->bringToBack();
         },
         "abcd", "dcba"},
        {"another walk",
         [](Family& f) {
             CqChildWalk walk(*f.parent, f.parent->getChildren());
             walk.next();
         },
         "abcd", "dcba"},
        {"all go", [](Family& f) { f.parent->clearChildren(); }, "ab", "dc"},
        {"the parent dies", [](Family& f) { f.parent.reset(); }, "ab", "dc"},
    };
    for (const auto& c : cases)
        for (auto step : {&CqChildWalk::next, &CqChildWalk::previous}) {
            Family family;
            std::string seen;
            CqChildWalk walk(*family.parent, family.parent->getChildren());
            while (CqObject* child = (walk.*step)()) {
                // The name is taken before the event, which may delete the child. Names have one
                // letter, so a length of 2 means the second child, and this is true just once per
                // walk.
                seen += child->getName();
                if (seen.size() == 2)
                    c.happens(family);
            }
            EXPECT_EQ(seen, step == &CqChildWalk::next ? c.forth : c.back) << c.what;
            EXPECT_EQ(walk.isNodeAlive(), family.parent != nullptr) << c.what;
        }
}

TEST(CqRetirement, deletesAtOnceOnlyWhenNobodySpeaks)
{
    std::string deaths;
    CqObject root;
    const auto addMortal = [&deaths](CqObject& parent, const char* name) {
        auto* const node = new Mortal(deaths, name);
        parent.addChild(node);
        return node;
    };
    CqRetirement::retire(addMortal(root, "a"));
    EXPECT_EQ(deaths, "a");

    Mortal* const b = addMortal(root, "b");
    const CqAlive<CqObject> child = addMortal(*b, "c");
    // A plain pointer is kept because the CqAlive above turns false as soon as b is retired,
    // although c still exists.
    CqObject* const c = child.get();
    b->heir = new Mortal(deaths, "d");
    {
        const CqRetirement::Scope event;
        {
            const CqRetirement::Scope nested;
            // Retiring twice has to count once. The end of the nested scope deletes nothing yet; b
            // has merely left its parent, and it and its child no longer count as alive.
            CqRetirement::retire(b);
            CqRetirement::retire(b);
        }
        EXPECT_EQ(deaths, "a");
        EXPECT_EQ(root.getChildrenCount(), 0u);
        EXPECT_FALSE(child);
        EXPECT_FALSE(CqAlive<CqObject>(b));
        // What a dead node still gives away has to go, too.
        CqRetirement::retire(c);
    }
    // The heir d dies after c. If it were deleted at once within the destructor of b, the text
    // would read "abdc".
    EXPECT_EQ(deaths, "abcd");
}

// Such as a combo box whose list hangs beside it, in the page.
TEST(CqObject, letsItsChildrenTakeSiblingsAlong)
{
    const struct
    {
        const char* what;
        std::function<void(std::unique_ptr<CqObject>&)> go;
    } cases[] = {
        {"the parent dies", [](auto& parent) { parent.reset(); }},
        {"it is cleared", [](auto& parent) { parent->clearChildren(); }},
        {"it is cleared during an event",
         [](auto& parent) {
             const CqRetirement::Scope scope;
             parent->clearChildren();
         }},
    };
    for (const auto& c : cases) {
        std::string deaths;
        auto parent = std::make_unique<CqObject>();
        Mortal* children[4];
        const char* const names[] = {"a", "b", "c", "d"};
        for (int i = 0; i < 4; ++i)
            parent->addChild(children[i] = new Mortal(deaths, names[i]));
        children[1]->heir = children[3];
        c.go(parent);
        // The order of deaths is left open here. After sorting, a node deleted twice would show as
        // a double letter and a forgotten one as a gap.
        std::sort(deaths.begin(), deaths.end());
        EXPECT_EQ(deaths, "abcd") << c.what;
    }
}

TEST(CqObject, keepsItsFrontChildBeforeAllOthers)
{
    class Frame : public CqObject
    {
    public:
        using CqObject::setFrontChild;
    };
    class Witness : public CqObject
    {
    public:
        Witness(std::string& log, const char* name) : m_log(log)
        {
            setName(name);
            setRect({0, 0, 10, 10});
        }
        bool customMouseDown(CqEvent, bool&) override { return m_log += getName(), false; }
        void paint(CqPaintConfig*, CqRect) override { m_log += getName(); }

    private:
        std::string& m_log;
    };
    std::string log;
    Frame frame;
    frame.setRect({0, 0, 10, 10});
    for (const char* name : {"a", "b", "c"})
        frame.addChild(new Witness(log, name));
    CqObject* const front = frame.getChild(0);
    frame.setFrontChild(front);
    // Gives the names in the order in which they get a mouse down, front to back, then those of
    // painting, back to front.
    const auto order = [&] {
        log.clear();
        CqEvent event;
        event.type = CqEventType::MouseDown;
        event.setMousePoint({5, 5});
        frame.mouseDown(event);
        PixelCanvas canvas(10, 10);
        log += ' ';
        frame.paint(canvas.config(), {0, 0, 10, 10});
        return log;
    };
    EXPECT_EQ(order(), "acb bca");
    frame.removeChild(front);
    EXPECT_EQ(order(), "cb bc");
    // The front child is remembered while it is away: back at index 1, a is in front again. Once
    // the front child is reset, a takes its place by index, between b and c, hence "cab bac".
    frame.addChild(front, 1);
    EXPECT_EQ(order(), "acb bca");
    frame.setFrontChild(nullptr);
    EXPECT_EQ(order(), "cab bac");
}
