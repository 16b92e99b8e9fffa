/*
 * Exercises scene nodes in three groups: rectangles and coordinate translation, the layout pass,
 * and painting. The tests build small trees, mostly with addNode, and compare rectangles as text
 * made by show(), so an expectation reads "x y width height". Layout and paint tests put
 * CountingNode into the tree; its counters tell whether a pass reached it, and its onLayout
 * callback lets a test disturb the tree while a pass is running. Expected numbers follow from the
 * offsets, paddings and scales set at the top of a test, so changing one of those means working
 * out the results again.
 */
#include "SceneTestTools.h"

#include "foundation/CqSpace.h"
#include "platform/CqDesktop.h"
#include "render/CqBackEnd.h"
#include "render/CqPaintConfig.h"
#include "scene/CqPanel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <stdexcept>

namespace
{

// The new node is left with its parent. Callers use the returned pointer to reach it and do not
// delete it.
CqObject* addNode(CqObject& parent, CqRect rect)
{
    auto* const node = new CqObject;
    node->setRect(rect);
    parent.addChild(node);
    return node;
}

/// Counts its layouts and paints.
class CountingNode : public CqObject
{
public:
    void customLayout() override
    {
        // Counted before the callback, so a layout that ends in an exception is included.
        ++layouts;
        if (onLayout)
            onLayout();
    }
    void paint(CqPaintConfig* config, CqRect dirty) override
    {
        // Noted before the base class decides whether to draw, so this text also lists calls that
        // draw nothing. The rectangle is in this node's own coordinates.
        painted += show(dirty) + "; ";
        CqObject::paint(config, dirty);
    }
    CqColor getBackgroundColor() override
    {
        // The base class asks for the colour when it really draws. Counting here rather than in
        // paint() leaves out the calls it skips during an update.
        ++paints;
        return {};
    }

    std::function<void()> onLayout;
    int layouts = 0;
    int paints = 0;
    std::string painted;
};

// Owns a painter configuration for as long as the object lives. A temporary passed straight to
// paint() lasts until that call has returned.
class PaintConfig
{
public:
    ~PaintConfig() { cqDestroyPainterConfig(m_config); }
    operator CqPaintConfig*() const { return m_config; }

private:
    CqPaintConfig* m_config = cqCreatePainterConfig(nullptr);
};

} // namespace

TEST(ObjectGeometry, givesItsRectangles)
{
    CqObject node;
    node.setRect({10, 20, 100, 50});
    // The order is top, bottom, left, right. That leaves 100 - 3 - 4 = 93 by 50 - 1 - 2 = 47, at
    // (3, 1) in the node or (13, 21) in its parent.
    node.setPadding({1, 2, 3, 4});
    EXPECT_EQ(show(node.getBoundingRect()), "0 0 100 50");
    EXPECT_EQ(show(node.getRectExcludePadding()), "13 21 93 47");
    EXPECT_EQ(show(node.getContentRect()), "3 1 93 47");

    // Reaches right to 90 + 20 = 110 and down to 40 + 30 = 70. A plain node does not shift its
    // children by its padding.
    addNode(node, {90, 40, 20, 30});
    // The grandchild counts too and starts at -5 - 10 = -15, so the whole is 110 + 15 = 125 wide.
    // The hidden node at 500 adds nothing.
    addNode(*addNode(node, {-5, 0, 1, 1}), {-10, 0, 1, 1});
    addNode(node, {500, 500, 10, 10})->setVisible(false);
    EXPECT_EQ(show(node.getBoundingRectIncludeChildren()), "-15 0 125 70");
    node.setVisible(false);
    EXPECT_EQ(show(node.getBoundingRectIncludeChildren()), "0 0 0 0");
}

TEST(ObjectGeometry, isHitUpToItsEdges)
{
    CqObject node;
    node.setRect({10, 20, 100, 50});
    // Points are relative to the node, not its parent. The right and bottom edges lie outside: in
    // a width of 100, 99 is the last hit.
    EXPECT_TRUE(node.ptInRect({0, 0}));
    EXPECT_TRUE(node.ptInRect({99, 49}));
    EXPECT_FALSE(node.ptInRect({100, 0}));
    EXPECT_FALSE(node.ptInRect({0, 50}));
    // Rectangles are treated more generously than points: touching at the corner (100, 50) is
    // enough, and a gap of one is not.
    EXPECT_TRUE(node.inRect({100, 50, 5, 5}));
    EXPECT_FALSE(node.inRect({101, 0, 5, 5}));
    node.setVisible(false);
    EXPECT_FALSE(node.ptInRect({1, 1}));
    EXPECT_FALSE(node.inRect({0, 0, 9, 9}));
}

// Whatever the spaces on the way, rectangles and points agree, and so do the ways
// there and back.
TEST(ObjectGeometry, translatesBetweenAnyTwoNodes)
{
    CqObject root;
    root.setRect({1000, 1000, 500, 500});
    CqObject* const frame = addNode(root, {100, 100, 300, 300});
    auto* const outer = new CqPanel; // its content starts at (5, 3)
    outer->setRect({10, 10, 200, 200});
    outer->setPadding({3, 0, 5, 0});
    frame->addChild(outer);
    CqObject* const group = addNode(*outer, {7, 7, 100, 100});
    auto* const inner = new CqPanel;
    inner->setRect({20, 20, 50, 50});
    inner->setPadding({1, 1, 1, 1});
    group->addChild(inner);
    CqObject* const leaf = addNode(*inner, {2, 2, 10, 10});
    auto* const beside = new CqPanel;
    frame->addChild(beside);
    CqObject* const other = addNode(*beside, {50, 60, 10, 10});

    // Distance is where the origin of "from" lies in "to". From leaf to outer, x is 2 + 1 (inner's
    // padding) + 20 + 7 + 5 (outer's padding) = 35. Null stands for the space outside the root,
    // which adds the root's own 1000. Other lies in a sibling branch: 45 - 50 = -5 and 43 - 60 =
    // -17.
    const struct
    {
        CqObject* from;
        CqObject* to;
        CqPoint distance;
    } cases[] = {
        {group, frame, {22, 20}},      {leaf, inner, {3, 3}},   {leaf, group, {23, 23}},
        {leaf, outer, {35, 33}},       {leaf, frame, {45, 43}}, {leaf, &root, {145, 143}},
        {leaf, nullptr, {1145, 1143}}, {leaf, leaf, {0, 0}},    {leaf, other, {-5, -17}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(show(c.distance));
        const CqPoint there = CqPoint(1, 1) + c.distance;
        const std::string rectThere = show(CqRect{there.x, there.y, 4, 5});
        EXPECT_EQ(show(root.translatePoint({1, 1}, c.from, c.to)), show(there));
        EXPECT_EQ(show(root.translatePoint(there, c.to, c.from)), "1 1");
        EXPECT_EQ(show(root.translateRect({1, 1, 4, 5}, c.from, c.to)), rectThere);
        EXPECT_EQ(show(root.translateRect({there.x, there.y, 4, 5}, c.to, c.from)), "1 1 4 5");
        // Other is no ancestor of leaf, so the calls that go straight up or down the tree do not
        // apply to this pair.
        if (c.to == other)
            continue;
        EXPECT_EQ(show(c.from->translatePointToParent({1, 1}, c.to)), show(there));
        EXPECT_EQ(show(c.from->translateRectToParent({1, 1, 4, 5}, c.to)), rectThere);
        if (c.to) {
            EXPECT_EQ(show(c.to->translatePointToChild(there, c.from)), "1 1");
            EXPECT_EQ(show(c.to->translateRectToChild({there.x, there.y, 4, 5}, c.from)), "1 1 4 5");
        }
    }
}

TEST(ObjectGeometry, scalesBetweenSpaces)
{
    CqObject root;
    root.setRect({100, 100, 500, 500});
    CqSpace space; // placed by hand: at (10, 20) in the root
    space.setRelativeOrigin({110, 120});
    space.setXScale(2.0);
    space.setYScale(3.0);
    CqObject* const child = addNode(root, {5, 5, 50, 50});
    child->setSpace(&space);

    // The child's own offset is scaled along with the point: x is (5 + 1) * 2 + 10 = 22, y is (5 +
    // 1) * 3 + 20 = 38. Sizes take the factors without the offsets.
    EXPECT_EQ(show(child->translateRectToParent({1, 1, 4, 4}, &root)), "22 38 8 12");
    EXPECT_EQ(show(root.translateRectToChild({22, 38, 8, 12}, child)), "1 1 4 4");
    EXPECT_EQ(show(child->translateSizeToParent({4, 4}, &root)), "8 12");
    EXPECT_EQ(show(root.translateSizeToChild({8, 12}, child)), "4 4");
    // A single length has no direction; it goes by the horizontal factor 2, not the vertical 3.
    EXPECT_EQ(child->translateDimensionToParent(1.5, &root), 3.0);
    EXPECT_EQ(root.translateDimension(3.0, &root, child), 1.5);
}

TEST(ObjectGeometry, handsItsSpaceDown)
{
    // Declared ahead of the nodes, and therefore destroyed after them, because the nodes keep
    // pointers to these spaces.
    CqSpace first, second, own;
    CqObject root;
    CqObject* const child = addNode(root, {});
    CqObject* const grandchild = addNode(*child, {});
    CqObject* const owner = addNode(*child, {});
    root.setSpace(&first);
    EXPECT_EQ(grandchild->getSpace(), &first);

    own.setParent(&first);
    owner->setSpace(&own);
    // Nodes without a space of their own take over the new one. The owner keeps its own, which is
    // hung below the new one instead.
    root.setSpace(&second);
    EXPECT_EQ(grandchild->getSpace(), &second);
    EXPECT_EQ(owner->getSpace(), &own);
    EXPECT_EQ(own.getParent(), &second);

    // Who leaves takes nothing along that may die before it.
    child->removeChild(owner);
    EXPECT_EQ(own.getParent(), nullptr);

    // A space that one of them has already must not get into itself.
    child->addChild(owner);
    root.setSpace(nullptr);
    root.setSpace(&own);
    EXPECT_EQ(own.getParent(), nullptr);
}

TEST(ObjectLayout, reachesWhatIsMarkedAndVisible)
{
    CqObject root;
    auto* const marked = new CountingNode;
    auto* const hidden = new CountingNode;
    CqObject* const between = addNode(root, {});
    between->addChild(marked);
    root.addChild(hidden);
    hidden->setVisible(false);
    auto* const below = new CountingNode;
    hidden->addChild(below);

    // New nodes start out marked. The first pass clears the mark, so the second must not lay the
    // node out again.
    root.layout();
    root.layout();
    EXPECT_EQ(marked->layouts, 1);
    EXPECT_EQ(hidden->layouts + below->layouts, 0);
    // A hidden node reports no need for itself, while the node below it keeps its mark for when
    // the branch is shown.
    EXPECT_FALSE(hidden->requireLayout());
    EXPECT_TRUE(below->requireLayout());

    marked->setRequireToVerifyLayout(true); // nobody above is marked
    root.layout();
    EXPECT_EQ(marked->layouts, 2);
}

// A pass enters only branches that hold a marked node. Whatever happens to a tree, it must miss none.
TEST(ObjectLayout, missesNoMarkedNode)
{
    // The fixed seed gives the same steps in each run, so a reported step can be replayed. The
    // plain remainder is used because the standard distributions may give other numbers with
    // another library.
    std::mt19937 random(1);
    const auto pick = [&random](std::size_t count) { return random() % count; };
    CqObject root;
    std::vector<CqObject*> nodes{&root};
    // The lambda is handed to itself because it has no name to recurse by. It stops at a hidden
    // node, since a pass does not enter one and marks below it may stay.
    const auto areAllLaidOut = [](auto& self, CqObject& node) -> bool {
        if (!node.getVisible())
            return true;
        return !node.requireLayout()
            && std::ranges::all_of(node.getChildren(), [&](CqObject* child) { return self(self, *child); });
    };
    for (int step = 0; step < 20'000; ++step) {
        CqObject* const node = nodes[pick(nodes.size())];
        switch (pick(6)) {
        case 0:
            if (nodes.size() < 60) {
                nodes.push_back(new CqObject);
                node->addChild(nodes.back());
            }
            break;
        case 1:
            // The root stays visible; if it were hidden, the check below would succeed without
            // looking at a single child.
            if (node != &root)
                node->setVisible(!node->getVisible());
            break;
        case 2:
            if (node != &root)
                nodes[pick(nodes.size())]->addChild(node); // refused below itself
            break;
        case 3:
            node->setRequireToVerifyLayout(true);
            break;
        case 4:
            // Laying out some branch by itself clears marks there, and must not make the root
            // forget marks elsewhere.
            node->layout();
            break;
        default:
            root.layout();
            ASSERT_TRUE(areAllLaidOut(areAllLaidOut, root)) << "step " << step;
        }
    }
}

// Such as the axes of a chart, which stand behind its data views and mark them.
TEST(ObjectLayout, leavesWhatIsMarkedTooLateToTheNextPass)
{
    CqObject root;
    auto* const branch = new CqObject;
    auto* const view = new CountingNode;
    auto* const axis = new CountingNode;
    root.addChild(branch);
    branch->addChild(view);
    root.addChild(axis);
    // The axis comes after the branch, so the mark lands on a view the running pass has already
    // left. It has to survive the end of that pass in both branch and root.
    axis->onLayout = [view] { view->setRequireToVerifyLayout(true); };
    root.layout();
    EXPECT_EQ(view->layouts, 1);
    EXPECT_TRUE(view->requireLayout());
    root.layout();
    EXPECT_EQ(view->layouts, 2);
    root.layout();
    EXPECT_EQ(view->layouts, 2);
    EXPECT_EQ(axis->layouts, 1);
}

// There is nothing to compare at the end: the test passes if the pass gets through without
// touching a deleted node. The first callback deletes the sibling that is next in turn and adds a
// child, the last deletes the whole tree, including the node being laid out. The root is on the
// heap for that reason, and must not be used after layout().
TEST(ObjectLayout, survivesNodesThatChangeTheTree)
{
    auto* const root = new CqObject;
    CountingNode* nodes[3];
    for (CountingNode*& node : nodes)
        root->addChild(node = new CountingNode);
    nodes[0]->onLayout = [&] {
        delete nodes[1];
        nodes[0]->addChild(new CqObject);
    };
    nodes[2]->onLayout = [&] { delete root; };
    root->layout();
}

// A page of charts, of which one has lost its database.
TEST(ObjectLayout, laysOutNextTimeWhatTheHostHasThrownAt)
{
    CqObject root;
    CqObject* const page = addNode(root, {});
    CountingNode* nodes[2];
    for (CountingNode*& node : nodes)
        page->addChild(node = new CountingNode);
    nodes[0]->onLayout = [] { throw std::runtime_error("no connection"); };
    EXPECT_THROW(root.layout(), std::runtime_error);
    nodes[0]->onLayout = nullptr;
    root.layout();
    // The attempt that threw is counted as well. The second node stood behind it, was not reached
    // then, and gets its first layout now.
    EXPECT_EQ(nodes[0]->layouts, 2);
    EXPECT_EQ(nodes[1]->layouts, 1);
}

TEST(ObjectLayout, endsAtANodeThatHidesItself)
{
    CountingNode node;
    auto* const child = new CountingNode;
    node.addChild(child);
    // A node's own layout runs before that of its children, so hiding itself there keeps the pass
    // from going on to the child.
    node.onLayout = [&node] { node.setVisible(false); };
    node.layout();
    EXPECT_EQ(child->layouts, 0);
    EXPECT_FALSE(node.requireLayout());
}

TEST(ObjectLayout, isLimitedInItsBracket)
{
    constexpr long long hour = 3'600'000;
    // The steps below add up to 0 + 32 + 1 + 67 + 0 = 100 milliseconds, which brings the clock
    // exactly to the full hour.
    CqDesktop::setTime(500'000 * hour - 100);
    CqObject root; // comes back for what was too early
    // Declared after the root, so it is destroyed first and the root is not left to deal with a
    // node on the stack.
    CountingNode node;
    root.addChild(&node);
    // Lays out twice at the same moment. Within the bracket the second pass comes too early, so
    // the count rises by one at most and the node stays marked.
    const auto layOutAfter = [&](int milliseconds) {
        CqDesktop::advanceTime(milliseconds);
        root.layout();
        node.setRequireToVerifyLayout(true);
        root.layout();
        return node.layouts;
    };
    node.beginLayoutWithFPSControl();
    EXPECT_EQ(layOutAfter(0), 1);
    EXPECT_EQ(layOutAfter(32), 1);
    EXPECT_TRUE(node.requireLayout());
    // 33 milliseconds after the last layout is enough; 32 were not.
    EXPECT_EQ(layOutAfter(1), 2);
    EXPECT_EQ(layOutAfter(67), 3); // the clock has started again
    EXPECT_EQ(layOutAfter(0), 3);
    // Closing the bracket makes up for the layout still outstanding, without another pass from the
    // root.
    node.endLayoutWithFPSControl();
    EXPECT_EQ(node.layouts, 4);
    // The clock is shared by the whole process, so later tests would otherwise run on the time set
    // here.
    CqDesktop::followRealTime();
}

TEST(ObjectPainting, dirtyRectanglesReachTheRootInItsCoordinates)
{
    RootNode root;
    auto* const panel = new CqPanel;
    panel->setRect({10, 10, 200, 200});
    panel->setPadding({3, 0, 5, 0});
    root.addChild(panel);
    CqObject* const child = addNode(*panel, {1, 1, 20, 20});
    addNode(*child, {2, 2, 5, 5});
    // Building the tree may have logged something already; what counts is what the three calls
    // below add.
    root.log.clear();

    child->repaint();
    child->invalidateChildren();
    child->endUpdate();
    // The child lies at 10 + 5 + 1 = 16 and 10 + 3 + 1 = 14, its own child 2 further on.
    // Invalidating the children reports their rectangles without a flush.
    EXPECT_EQ(root.log, "16 14 20 20; flush; 18 16 5 5; 16 14 20 20; flush; ");
}

TEST(ObjectPainting, paintsTheVisibleChildrenThatAreTouched)
{
    CqPanel panel;
    panel.setRect({10, 10, 200, 200});
    panel.setPadding({3, 0, 5, 0});
    CountingNode* nodes[4];
    for (CountingNode*& node : nodes)
        panel.addChild(node = new CountingNode);
    nodes[0]->setRect({0, 0, 20, 20});
    nodes[1]->setRect({0, 0, 19, 20});
    nodes[2]->setRect({0, 0, 20, 20});
    nodes[2]->setVisible(false);
    panel.removeChild(nodes[3]);
    panel.addChild(nodes[3], -1); // in the panel's own space
    nodes[3]->setRect({20, 20, 20, 20});

    // The panel's content starts at (5, 3), so the first node sees 25 - 5 = 20 and 13 - 3 = 10: it
    // is touched at its edge, and the second, one narrower, is missed. The last is not shifted by
    // the padding and gets 25 - 20 = 5 and 13 - 20 = -7. Rectangles are passed on unclipped.
    panel.paint(PaintConfig(), {25, 13, 7, 8});
    EXPECT_EQ(nodes[0]->painted, "20 10 7 8; ");
    EXPECT_EQ(nodes[1]->painted, "");
    EXPECT_EQ(nodes[2]->painted, "");
    EXPECT_EQ(nodes[3]->painted, "5 -7 7 8; ");
}

TEST(ObjectPainting, happensOnceInAnUpdate)
{
    const PaintConfig config;
    CountingNode node;
    // Updates nest. After the first endUpdate() one is still open, so the third paint is skipped
    // like the second.
    node.beginUpdate();
    node.beginUpdate();
    node.paint(config, {});
    node.paint(config, {});
    node.endUpdate();
    node.paint(config, {});
    EXPECT_EQ(node.paints, 1);
    // A reference into the configuration, so assigning to it changes what the node sees at its
    // next paint.
    CqPaintDestination& destination = static_cast<CqPaintConfig*>(config)->destination;
    destination = CqPaintDestination::Png; // each export has all
    node.paint(config, {});
    node.paint(config, {});
    EXPECT_EQ(node.paints, 3);
    destination = CqPaintDestination::Window;
    node.endUpdate();
    node.paint(config, {});
    node.paint(config, {});
    EXPECT_EQ(node.paints, 5);
}
