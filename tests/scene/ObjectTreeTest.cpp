/*
 * Checks the tree of CqObject nodes: where a child is inserted, who owns it after it has left, how
 * siblings change order, and what a change does to the layout mark and to spaces. Nodes mostly
 * bear one-letter names, so that childNames gives the order of a list as a short string. The tests
 * that read a text first write one with obtainJsonString, which also gives the nodes their ids;
 * loadJsonString then uses these ids to find the nodes that stay, and the factory to make new
 * ones.
 */
#include "SceneTestTools.h"

#include "foundation/CqSpace.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "scene/CqTreePrinter.h"
#include "widgets/CqLabel.h"

#include <gtest/gtest.h>

namespace
{

// Appends its name to a log when it is destroyed, so a test can read which nodes were deleted and
// in which order. The log is held by reference and must outlive the node.
class DyingNode : public CqObject
{
public:
    explicit DyingNode(std::string& log) : m_log(log) {}
    ~DyingNode() override { m_log += getName(); }

private:
    std::string& m_log;
};

// Writes a text with a line break and quotes, for the printer to escape. It sets no type name, so
// it is printed as CqObject.
class TextNode : public CqObject
{
public:
    void customSerialize() override
    {
        CqObject::customSerialize();
        serializeString("m_text", "two\n\"lines\"");
    }
};

// Clears the mark after reading it, so that a later call reports just what happened in between.
bool takeMark(CqObject& node)
{
    const bool isMarked = node.getRequireToVerifyLayout();
    node.resetRequireToVerifyLayout();
    return isMarked;
}

} // namespace

TEST(ObjectTree, putsTheChildWhereTheIndexSays)
{
    // With two children, 0 to 2 are places in the list, and the new child comes before the one
    // that had the index: 1 gives a, x, b. The values -1 and 9 lie outside and append.
    const struct
    {
        int index;
        const char* order;
    } cases[] = {{0, "xab"}, {1, "axb"}, {2, "abx"}, {-1, "abx"}, {9, "abx"}};
    for (const auto& c : cases) {
        CqObject parent;
        addNamed(parent, "ab");
        EXPECT_TRUE(parent.addChild(newNamed("x"), c.index));
        EXPECT_EQ(childNames(parent), c.order) << "index " << c.index;
    }
}

TEST(ObjectTree, holdsEachNodeOnceAndInOnePlace)
{
    CqObject first, second;
    addNamed(first, "ab");
    CqObject* const a = first.getChild(0);

    EXPECT_TRUE(first.addChild(a));
    EXPECT_TRUE(first.addChild(nullptr));
    EXPECT_EQ(childNames(first), "ab");

    EXPECT_TRUE(second.addChild(a));
    EXPECT_EQ(childNames(first), "b");
    EXPECT_EQ(a->getParent(), &second);

    // Now second holds a, and a holds i. Adding a to itself or to i, or second to i, would close a
    // ring, so these calls return false and change nothing. hasParent follows the whole chain
    // above a node, without the node itself.
    CqObject* const inner = newNamed("i");
    a->addChild(inner);
    EXPECT_FALSE(a->addChild(a));
    EXPECT_FALSE(inner->addChild(a));
    EXPECT_FALSE(inner->addChild(&second));
    EXPECT_TRUE(inner->hasParent(&second));
    EXPECT_FALSE(inner->hasParent(inner));
    EXPECT_EQ(inner->getChildrenCount(), 0u);
}

TEST(ObjectTree, dyingNodesLeaveTheirParent)
{
    std::string log;
    auto parent = std::make_unique<CqObject>();
    for (const char* name : {"a", "b", "c"}) {
        parent->addChild(new DyingNode(log));
        parent->getChildren().back()->setName(name);
    }
    // A node that is deleted directly takes itself out of its parent's list; otherwise the parent
    // would later delete it a second time.
    delete parent->getChild(1);
    EXPECT_EQ(childNames(*parent), "ac");

    const std::unique_ptr<CqObject> kept(parent->getChild(0));
    // Hands the node over without deleting it, so kept now owns a, and the reset deletes c alone:
    // the log reads b, then c. A bare 0 would fit the pointer overload as well as the index, hence
    // the cast.
    parent->removeChild(std::size_t(0));
    parent.reset();
    EXPECT_EQ(log, "bc");
    EXPECT_EQ(kept->getParent(), nullptr);
}

TEST(ObjectTree, ordersItsChildren)
{
    const auto orderAfter = [](auto change) {
        CqObject parent;
        addNamed(parent, "pqr");
        const std::vector<CqObject*> c = parent.getChildren();
        change(parent, c[0], c[1], c[2]);
        return childNames(parent);
    };
    using Node = CqObject;
    // The end of the list is the front. bringUpper and bringLower move by one place, and a node
    // that is at that end already stays. Over means directly after the other node, under directly
    // before it: p under r gives q, p, r.
    EXPECT_EQ(orderAfter([](Node&, Node* p, Node*, Node*) { p->bringToFront(); }), "qrp");
    EXPECT_EQ(orderAfter([](Node&, Node*, Node*, Node* r) { r->bringToFront(); }), "pqr");
    EXPECT_EQ(orderAfter([](Node&, Node*, Node*, Node* r) { r->bringToBack(); }), "rpq");
    EXPECT_EQ(orderAfter([](Node&, Node* p, Node*, Node*) { p->bringUpper(); }), "qpr");
    EXPECT_EQ(orderAfter([](Node&, Node*, Node*, Node* r) { r->bringUpper(); }), "pqr");
    EXPECT_EQ(orderAfter([](Node&, Node*, Node*, Node* r) { r->bringLower(); }), "prq");
    EXPECT_EQ(orderAfter([](Node&, Node* p, Node*, Node*) { p->bringLower(); }), "pqr");
    EXPECT_EQ(orderAfter([](Node& n, Node* p, Node*, Node* r) { n.bringChildOverChild(p, r); }), "qrp");
    EXPECT_EQ(orderAfter([](Node& n, Node* p, Node*, Node* r) { n.bringChildUnderChild(p, r); }), "qpr");
    EXPECT_EQ(orderAfter([](Node& n, Node* p, Node*, Node* r) { n.bringChildUnderChild(r, p); }), "rpq");
    EXPECT_EQ(orderAfter([](Node& n, Node* p, Node*, Node*) { n.bringChildOverChild(p, p); }), "pqr");
    EXPECT_EQ(orderAfter([](Node& n, Node* p, Node*, Node*) { n.bringChildOverChild(p, &n); }), "pqr");
    EXPECT_EQ(orderAfter([](Node& n, Node*, Node*, Node*) { n.bringChildToBack(&n); }), "pqr");
}

TEST(ObjectTree, changesThatShowMarkTheLayout)
{
    CqObject node;
    CqObject* const hidden = newNamed("h");
    hidden->setVisible(false);
    takeMark(node);

    // A hidden child takes no room, so its coming and going asks for no layout. After the removal
    // it belongs to the test, which deletes it.
    node.addChild(hidden);
    EXPECT_FALSE(takeMark(node));
    node.removeChild(hidden);
    EXPECT_FALSE(takeMark(node));
    delete hidden;

    node.addChild(newNamed("v"));
    EXPECT_TRUE(takeMark(node));
    delete node.getChild(0);
    EXPECT_TRUE(takeMark(node));
    // The list is empty by now; removeChildren sets the mark all the same.
    node.removeChildren();
    EXPECT_TRUE(takeMark(node));

    node.setRect({0, 0, 10, 10});
    EXPECT_TRUE(takeMark(node));
    node.setRect({5, 5, 10, 10});
    EXPECT_FALSE(takeMark(node));
}

TEST(ObjectTree, settingsThatExcludeEachOtherGiveWay)
{
    CqObject node;
    // Both settings claim the size of the node, so the later one wins: Client switches auto-resize
    // off, and auto-resize sets the alignment back to Custom.
    node.setAutoResize(true);
    node.setAlign(CqAlign::Client);
    EXPECT_FALSE(node.getAutoResize());
    node.setAutoResize(true);
    EXPECT_EQ(node.getAlign(), CqAlign::Custom);

    node.setHighlighted(true);
    node.setSelected(true);
    EXPECT_FALSE(node.getHighlighted() || node.getSelected());
    node.setHighlightable(true);
    node.setSelectable(true);
    node.setHighlighted(true);
    node.setSelected(true);
    EXPECT_TRUE(node.getHighlighted() && node.getSelected());
    node.setHighlightable(false);
    node.setSelectable(false);
    EXPECT_FALSE(node.getHighlighted() || node.getSelected());
}

// A space may die with its owner; who has left must not point at it any more, nor
// may anybody below.
TEST(ObjectTree, whoLeavesLosesTheSpace)
{
    const struct
    {
        const char* way;
        void (*leave)(CqObject&, CqObject*);
    } cases[] = {
        {"child", [](CqObject& parent, CqObject* child) { parent.removeChild(child); }},
        {"index", [](CqObject& parent, CqObject*) { parent.removeChild(std::size_t(0)); }},
        {"all", [](CqObject& parent, CqObject*) { parent.removeChildren(); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.way);
        CqSpace space;
        CqObject plain;
        CqPanel panel;
        CqLayout layout;
        for (CqObject* parent : {&plain, static_cast<CqObject*>(&panel), static_cast<CqObject*>(&layout)})
            for (const bool isInParentsSpace : {false, true}) {
                parent->setSpace(&space);
                auto* const child = new CqObject;
                child->addChild(new CqObject);
                // For a panel, an index puts the child into the panel's own space, and a call
                // without one into the space of its content. The child has to let go of either.
                if (isInParentsSpace) {
                    parent->addChild(child, 0);
                } else {
                    parent->addChild(child);
                    parent->layout();
                }
                // Without a space to lose, the checks for null below would prove nothing.
                ASSERT_NE(child->getChild(0)->getSpace(), nullptr);
                c.leave(*parent, child);
                EXPECT_EQ(child->getSpace(), nullptr);
                EXPECT_EQ(child->getChild(0)->getSpace(), nullptr);
                EXPECT_EQ(child->getAlign(), CqAlign::Custom);
                // A removed node belongs to the caller. The parent is empty again after this,
                // which the index case relies on when it removes child 0.
                delete child;
            }
    }
}

TEST(ObjectTree, comesBackFromItsText)
{
    CqObject source;
    source.setRect({1, 2, 300, 200});
    source.setPadding({1, 2, 3, 4});
    source.setHighlightable(true);
    source.setHighlighted(true);
    source.addChild(new CqPanel);
    source.getChild(0)->setName("panel");
    source.getChild(0)->addChild(new CqPanel);

    CqObject copy;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(copy.loadJsonString(source.obtainJsonString(), &factory));
    EXPECT_EQ(copy.obtainJsonString(), source.obtainJsonString());
    EXPECT_EQ(CqTreePrinter::print(copy),
              "CqObject 1 2 300 200\n"
              "    CqPanel 0 0 0 0\n"
              "        CqPanel 0 0 0 0\n");
    CqObject* const panel = copy.getChild(0);
    EXPECT_EQ(panel->getParent(), &copy);

    // One bad member keeps its value; the others are applied.
    EXPECT_FALSE(copy.loadJsonString(R"({"m_visible":"false","m_name":"new","m_children":[]})", &factory));
    EXPECT_TRUE(copy.getVisible());
    EXPECT_EQ(copy.getName(), "new");
    EXPECT_EQ(copy.getChildrenCount(), 0u);
}

TEST(ObjectTree, tellsContainersWhichChildrenAReadDrops)
{
    // Logs who is removed by pointer. The using declaration keeps the index overload visible,
    // which the override would otherwise hide.
    class Container : public CqObject
    {
    public:
        using CqObject::removeChild;
        void removeChild(CqObject* child) override
        {
            removed += child->getName();
            CqObject::removeChild(child);
        }
        std::string removed;
    };
    Container container;
    for (const char* name : {"a", "b", "c"}) {
        container.addChild(new CqPanel);
        container.getChild(container.getChildrenCount() - 1)->setName(name);
    }
    container.obtainJsonString(); // gives them ids
    CqJsonObjectFactory factory;
    container.loadJsonString(R"({"m_children":[{"_ID_":9000000000,"_typeID_":"CqPanel","m_name":"x"}]})",
                             &factory);
    EXPECT_EQ(container.removed, "abc");
    EXPECT_EQ(childNames(container), "x");
}

// Else a saved page brings back the source for the copy, or the other way round.
TEST(ObjectTree, copiesHaveNoIdOfTheirSource)
{
    CqObject page;
    auto* const label = new CqLabel;
    label->setText("source");
    page.addChild(label);
    // The label needs its id before it is copied; without one there would be nothing for the copy
    // to take over.
    page.obtainJsonString();
    auto* const copy = new CqLabel(*label);
    copy->setText("copy");
    page.addChild(copy);
    CqJsonObjectFactory factory;
    EXPECT_TRUE(page.loadJsonString(page.obtainJsonString(), &factory));
    ASSERT_EQ(page.getChildrenCount(), 2u);
    EXPECT_EQ(page.getChild(0), label);
    EXPECT_EQ(page.getChild(1), copy);
    EXPECT_EQ(label->getText() + copy->getText(), "sourcecopy");
}

// As where pages are merged that were one before.
TEST(ObjectTree, meansWhoHasStayedByTheIdOfWhoHasComeToo)
{
    CqObject page, other;
    auto* const own = new CqPanel;
    page.addChild(own);
    const std::string text = page.obtainJsonString();
    CqJsonObjectFactory factory;
    other.loadJsonString(text, &factory);
    CqObject* const moved = other.getChild(0);
    other.removeChild(moved);
    // This node was read from the same text and has the id of own. It now stands first, so a
    // search that takes the first match would keep it and drop own.
    page.addChild(moved, 0);
    page.obtainJsonString();
    page.loadJsonString(text, &factory);
    ASSERT_EQ(page.getChildrenCount(), 1u);
    EXPECT_EQ(page.getChild(0), own);
}

TEST(TreePrinter, givesEachNodeOneLine)
{
    CqPanel panel;
    panel.setRect({1, -2, 30, 40});
    panel.addChild(new TextNode);
    panel.addChild(new CqObject);
    panel.getChild(1)->setVisible(false);
    // Four spaces indent each level. The printer escapes the line break and the quotes, so a node
    // can't spill into a second line; the literal escapes them once more for C++.
    EXPECT_EQ(CqTreePrinter::print(panel),
              "CqPanel 1 -2 30 40\n"
              "    CqObject 0 0 0 0 \"two\\n\\\"lines\\\"\"\n"
              "    CqObject 0 0 0 0 hidden\n");
}
