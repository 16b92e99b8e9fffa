/*
 * Checks which colour and border a selectable chart object shows while pointer events and setters
 * move it between plain, hovered, pressed and selected. The colour given to setColor is its own
 * one; selection lies over it and hover over both, and each gives way again when it ends. Later
 * tests let a node delete itself from selectionChanged, or pass its state through JSON, where the
 * selection survives and the hover does not.
 */
#include "SceneTestTools.h"

#include "scene/CqChartSelectableObject.h"
#include "scene/CqPanel.h"

#include <gtest/gtest.h>

namespace
{

const CqColor plain(1, 2, 3);
// The tests compare against this without setting it on a node, so it has to equal the default
// highlight colour of CqChartSelectableObject.
const CqColor highlight(224, 147, 228);
const CqColor selected(7, 8, 9);

class Node : public CqChartSelectableObject
{
public:
    Node()
    {
        setColor(plain);
        setSelectedColor(selected);
    }
    // Starts with the colours above and then takes the settings of the other one. The copy of a
    // hovered node has to come out plain, so hover must not be among what copySettings brings
    // along.
    Node(const Node& other) : Node() { copySettings(other); }
};

CqEvent eventAt(CqPoint point)
{
    CqEvent event;
    event.setMousePoint(point);
    return event;
}

} // namespace

TEST(SelectableObject, showsThePointerOverTheSelection)
{
    CqObject root;
    root.setRect({0, 0, 100, 100});
    auto* const node = new Node;
    node->setRect({0, 0, 50, 50});
    node->setHighlightable(true);
    node->setSelectable(true);
    root.addChild(node);

    root.mouseMove(eventAt({10, 10}));
    EXPECT_EQ(node->getColor(), highlight);
    EXPECT_EQ(Node(*node).getColor(), plain);
    root.mouseDown(eventAt({10, 10}));
    // A pressed node keeps the highlight colour, but at an alpha of 0.8 until the release.
    EXPECT_EQ(node->getColor(), CqColor(224, 147, 228, 0.8));
    root.mouseUp(eventAt({10, 10}));
    EXPECT_EQ(node->getColor(), highlight);
    root.mouseDown(eventAt({10, 10}));
    root.mouseDoubleClick(eventAt({10, 10})); // comes in place of the second release
    EXPECT_EQ(node->getColor(), highlight);
    // (90, 90) lies in the root but outside the 50 by 50 node, so the hover ends and the selection
    // made by the presses shows through.
    root.mouseMove(eventAt({90, 90}));
    EXPECT_EQ(node->getColor(), selected);

    // While selected, the node takes the new colour without showing it; it appears once the
    // selection ends.
    node->setColor({4, 5, 6});
    EXPECT_EQ(node->getColor(), selected);
    node->setSelected(false);
    EXPECT_EQ(node->getColor(), CqColor(4, 5, 6));
}

TEST(SelectableObject, showsOnlyTheStatesThatItMayHave)
{
    const struct
    {
        // What the node may do, then the colours expected under the pointer, after a click and
        // after the pointer has left. If it is only selectable, it stays plain when hovered, and
        // leaving doesn't undo the selection made by the click.
        bool isHighlightable, isSelectable;
        CqColor hovered, clicked, left;
    } cases[] = {
        {false, false, plain, plain, plain},
        {false, true, plain, selected, selected},
        {true, false, highlight, highlight, plain},
    };
    for (const auto& c : cases)
        for (const auto click : {&CqObject::mouseDown, &CqObject::mouseDoubleClick}) {
            SCOPED_TRACE(c.isHighlightable);
            Node node;
            node.setRect({0, 0, 50, 50});
            node.setHighlightable(c.isHighlightable);
            node.setSelectable(c.isSelectable);
            const auto after = [&node](void (CqObject::*send)(CqEvent)) {
                (node.*send)(eventAt({10, 10}));
                node.setColor(plain); // changes nothing that is shown
                return node.getColor();
            };
            EXPECT_EQ(after(&CqObject::mouseEnter), c.hovered);
            (node.*click)(eventAt({10, 10}));
            EXPECT_EQ(after(&CqObject::mouseUp), c.clicked);
            EXPECT_EQ(after(&CqObject::mouseLeave), c.left);
        }
}

TEST(SelectableObject, repaintsWhatItRecolours)
{
    RootNode root;
    auto* const node = new Node;
    node->setRect({1, 2, 3, 4});
    node->setSelectable(true);
    root.addChild(node);
    const auto logAfter = [&root](auto change) {
        root.log.clear();
        change();
        return root.log;
    };
    EXPECT_NE(logAfter([node] { node->setSelected(true); }), "");
    // The selection hides this colour, yet the change still has to reach the root.
    EXPECT_NE(logAfter([node] { node->setColor({4, 5, 6}); }), "");
    node->setSelectable(false);
    // No longer selectable, the node shows its own colour again. That is (4, 5, 6) already, so
    // nothing is repainted, while another colour marks just the node's rectangle.
    EXPECT_EQ(logAfter([node] { node->setColor({4, 5, 6}); }), "");
    EXPECT_EQ(logAfter([node] { node->setColor({7, 8, 9}); }), "1 2 3 4; ");
}

TEST(SelectableObject, selectsAllBelow)
{
    Node top;
    top.setSelectable(true);
    auto* const middle = new Node; // itself not selectable
    auto* const group = new CqObject;
    auto* const low = new Node;
    low->setSelectable(true);
    top.addChild(middle);
    middle->addChild(group);
    group->addChild(low);

    // Without the flag a selection stays with the node. With it, a press passes through a node
    // that can't be selected and a plain object down to low, and leaves middle unselected.
    top.setSelected(true);
    EXPECT_FALSE(low->getSelected());
    top.setSelectionToAllChildren(true);
    top.mouseDown({});
    EXPECT_TRUE(low->getSelected());
    EXPECT_FALSE(middle->getSelected());
}

TEST(SelectableObject, mayGoWhenItsStateChanges)
{
    // Deletes itself in the notification, so the code that calls selectionChanged must not touch
    // the object afterwards.
    struct Fleeting : Node
    {
        // While Node() runs, virtual calls don't reach the override below, so its setters can't
        // delete the half-built object.
        Fleeting()
        {
            m_selectable = m_highlightable = true;
            setSelectionToAllChildren(true);
        }
        void selectionChanged() override { delete this; }
    };
    // The plus turns each lambda into a plain function pointer, which gives the list one element
    // type. Setting the colour that the node already has must notify too.
    for (const auto change :
         {+[](CqObject& node) { node.mouseDown({}); }, +[](CqObject& node) { node.setSelected(true); },
          +[](CqObject& node) { node.setColor(plain); }}) {
        CqObject root;
        root.addChild(new Fleeting);
        change(*root.getChild(0));
        EXPECT_EQ(root.getChildrenCount(), 0u);
    }
}

// Whoever reads on after a base class must not touch it any more.
TEST(SelectableObject, mayGoWhileItsTextIsRead)
{
    struct Fleeting : Node
    {
        void selectionChanged() override { delete this; }
    };
    CqJsonObjectFactory factory;
    Node source;
    source.setSelectable(true);
    source.setSelected(true);
    source.addChild(new CqPanel);
    CqObject root;
    root.addChild(new Fleeting);
    EXPECT_FALSE(root.getChild(0)->loadJsonString(source.obtainJsonString(), &factory));
    EXPECT_EQ(root.getChildrenCount(), 0u);
}

TEST(SelectableObject, showsItsBorderWithTheStateThatAsksForIt)
{
    Node node;
    node.setSelectable(true);
    node.setHighlightable(true);
    node.setSelected(true);
    EXPECT_FALSE(node.getShowBorder());
    node.setShowBorderWhenSelected(true);
    EXPECT_TRUE(node.getShowBorder());
    node.setSelected(false);
    EXPECT_FALSE(node.getShowBorder());
    node.setHighlighted(true);
    node.setShowBorderWhenhighlighted(true);
    EXPECT_TRUE(node.getShowBorder());
    node.setHighlighted(false);
    node.setShowBorder(true);
    EXPECT_TRUE(node.getShowBorder());
}

TEST(SelectableObject, comesBackFromItsText)
{
    Node source;
    source.setHighlightColor({10, 11, 12});
    source.setShowBorderWhenSelected(true);
    source.setShowBorderWhenhighlighted(true);
    source.setSelectable(true);
    source.setSelected(true); // shown in another colour than the one it returns to

    // Not a Node, so the colours it ends up with can come only from the text.
    CqChartSelectableObject copy;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(copy.loadJsonString(source.obtainJsonString(), &factory));
    EXPECT_EQ(copy.obtainJsonString(), source.obtainJsonString());
    copy.setSelected(false);
    EXPECT_EQ(copy.getColor(), plain);
}

// The pointer is somewhere else when a page comes back.
TEST(SelectableObject, isNotHighlightedByItsText)
{
    using Write = std::string (*)(CqJsonObject&);
    const Write writers[] = {[](CqJsonObject& object) { return object.obtainJsonString(); },
                             [](CqJsonObject& object) { return object.obtainJsonStringNoDefaults(); }};
    for (const Write write : writers)
        for (const CqColor own : {plain, CqChartSelectableObject().getColor()}) // the latter is left out
            for (const bool isSelected : {false, true}) {
                Node source;
                source.setColor(own);
                source.setShowBorderWhenhighlighted(true);
                source.setHighlightable(true);
                source.setSelectable(true);
                source.setSelected(isSelected);
                source.mouseEnter({});
                // Written while hovered, this text must give the same result as the one written
                // after the pointer has left.
                const std::string hovered = write(source);
                source.mouseLeave({});

                CqChartSelectableObject copy;
                copy.loadJsonString(hovered, nullptr);
                EXPECT_EQ(copy.getColor(), source.getColor());
                // The border is set to show with the highlight, so a hidden one means that no
                // highlight was read.
                EXPECT_FALSE(copy.getShowBorder());
                copy.loadJsonString(write(source), nullptr);
                EXPECT_EQ(copy.getColor(), source.getColor());
                copy.setSelected(false);
                EXPECT_EQ(copy.getColor(), own);

                copy.loadJsonStringProperties(R"({"m_highlighted":true})", nullptr); // charts do so
                EXPECT_TRUE(copy.getHighlighted());
            }
}
