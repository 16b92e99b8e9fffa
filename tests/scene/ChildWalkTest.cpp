#include "scene/CqChildWalk.h"
#include "scene/CqObject.h"
#include "scene/CqRetirement.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

namespace
{

struct Family
{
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
        CqRetirement::retire(heir);
    }

    CqObject* heir = nullptr;

private:
    std::string& m_deaths;
};

} // namespace

TEST(CqChildWalk, survivesWhatHappensAtTheSecondChild)
{
    const struct
    {
        const char* what;
        std::function<void(Family&)> happens;
        const char* forth;
        const char* back;
    } cases[] = {
        {"nothing", [](Family&) {}, "abcd", "dcba"},
        {"one leaves",
         [](Family& f) {
             std::unique_ptr<CqObject> b(f.child("b"));
             f.parent->removeChild(b.get());
         },
         "abcd", "dca"},
        {"one dies", [](Family& f) { delete f.child("c"); }, "abd", "dcba"},
        {"one comes and all turn",
         [](Family& f) {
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
    CqObject* const c = child.get();
    b->heir = new Mortal(deaths, "d");
    {
        const CqRetirement::Scope event;
        {
            const CqRetirement::Scope nested;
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
    EXPECT_EQ(deaths, "abcd");
}
