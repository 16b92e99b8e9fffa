/*
 * Checks where CqPanel and CqLayout put their children, in numbers and in painted pixels. A panel
 * places its children in its content, whose origin is that of the panel plus the padding; a layout
 * divides its content into equal slices, one per child. Child rects are therefore relative, and
 * translatePointToParent adds up the way to an ancestor. Tests with PanelOnPage change nodes on a
 * live page and let it work before they read a pixel; the others use nodes without a page.
 */
#include "SceneTestTools.h"

#include "foundation/CqSpace.h"
#include "render/PixelCanvas.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "scene/CqTreePrinter.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

namespace
{

// Adds a node at 3, 4, off the origin, so that a placement that moves it can be told from one that
// leaves it. The parent owns the node.
template<class Node = CqObject>
Node* addSized(CqObject& parent, CqSize size, CqAlign align)
{
    auto* const node = new Node;
    parent.addChild(node);
    node->setRect({3, 4, size.width, size.height});
    // Comes after addChild, because a layout sets the children it takes to Client and would undo
    // an earlier choice.
    node->setAlign(align);
    return node;
}

class PanelOnPage : public LiveDiagramTest
{
};

} // namespace

TEST(Panel, alignsItsChildrenInItsContent)
{
    CqPanel panel;
    panel.setRect({10, 10, 56, 44});
    // The order is top, bottom, left, right: the content is 56 - 5 - 1 = 50 wide and 44 - 3 - 1 =
    // 40 high, and begins at 10 + 5, 10 + 3.
    panel.setPadding({3, 1, 5, 1});
    addSized(panel, {20, 20}, CqAlign::Client);
    addSized(panel, {20, 20}, CqAlign::Center);
    // Wider than the content, so it sticks out on both sides: (50 - 61) / 2 = -5.5 becomes -6.
    addSized(panel, {61, 20}, CqAlign::Center);
    addSized(panel, {20, 20}, CqAlign::Custom);
    panel.layout();
    EXPECT_EQ(CqTreePrinter::print(panel),
              "CqPanel 10 10 56 44\n"
              "    CqObject 0 0 50 40\n"
              "    CqObject 15 10 20 20\n"
              "    CqObject -6 10 61 20\n"
              "    CqObject 3 4 20 20\n");
    EXPECT_EQ(show(panel.getChild(0)->getSpace()->getRelativeOrigin()), "15 13");
}

TEST_F(PanelOnPage, showsAnAlignmentAtOnce)
{
    CqPanel& panel = add(new CqPanel, {100, 100, 100, 100});
    auto* const child = addSized(panel, {20, 20}, CqAlign::Custom);
    child->setBackgroundColor({255, 0, 0});
    settle();
    // The first pixel lies in the child while it is at 3, 4, the second in the middle of the
    // panel, so the colours tell which place was really painted.
    const auto look = [&] {
        settle();
        return show(child->getRect()) + ' ' + host.pixelAt(104, 105) + ' ' + host.pixelAt(150, 150);
    };
    EXPECT_EQ(look(), "3 4 20 20 ff0000 ffffff");
    child->setAlign(CqAlign::Center);
    EXPECT_EQ(look(), "40 40 20 20 ffffff ff0000");
    child->setRect({0, 0, 10, 10});
    EXPECT_EQ(look(), "45 45 10 10 ffffff ff0000");
    child->setAlign(CqAlign::Client);
    EXPECT_EQ(look(), "0 0 100 100 ff0000 ff0000");
    child->setRect({45, 45, 10, 10}); // until the next layout, the size is the host's
    EXPECT_EQ(look(), "45 45 10 10 ffffff ff0000");
}

TEST_F(PanelOnPage, placesTheChildrenOfALayoutInTheirOrder)
{
    CqLayout& layout = add(new CqLayout, {0, 0, 90, 30});
    layout.setAlign(CqAlign::Custom);
    for (const CqColor color : {CqColor(255, 0, 0), CqColor(0, 255, 0), CqColor(0, 0, 255)}) {
        layout.addChild(new CqObject);
        layout.getChildren().back()->setBackgroundColor(color);
    }
    settle();
    // A copy that keeps the first order, so c[2] stays the blue node while the list changes.
    const std::vector<CqObject*> c = layout.getChildren();
    // Each row starts from the order that the row before has left: lowering blue gives red, blue,
    // green, and raising red then gives blue, red, green. The slices are 30 wide, so 15, 45 and 75
    // are their middles.
    const std::pair<std::function<void()>, const char*> changes[] = {
        {[] {}, "ff0000 00ff00 0000ff"},
        {[&] { c[2]->bringLower(); }, "ff0000 0000ff 00ff00"},
        {[&] { c[0]->bringUpper(); }, "0000ff ff0000 00ff00"},
        {[&] { c[2]->bringToFront(); }, "ff0000 00ff00 0000ff"},
        {[&] { c[2]->bringToBack(); }, "0000ff ff0000 00ff00"},
        {[&] { layout.bringChildOverChild(c[2], c[0]); }, "ff0000 0000ff 00ff00"},
        {[&] { layout.bringChildUnderChild(c[1], c[0]); }, "00ff00 ff0000 0000ff"},
    };
    for (const auto& [change, order] : changes) {
        change();
        diagram->flushDirtyRect();
        CqDesktop::run();
        EXPECT_EQ(host.pixelAt(15, 15) + ' ' + host.pixelAt(45, 15) + ' ' + host.pixelAt(75, 15), order);
    }
}

// Such as a message that is as high as its words.
TEST_F(PanelOnPage, centresAChildThatFindsItsSizeInItsLayout)
{
    struct Growing : CqObject
    {
        // Finds its height during its own layout, so the panel has to centre it with the size that
        // results: with 60, at (100 - 60) / 2 = 20.
        void customLayout() override { setRect({getRect().x, getRect().y, 20, height}); }
        int height = 20;
    };
    CqPanel& panel = add(new CqPanel, {0, 0, 100, 100});
    auto* const child = new Growing;
    child->setAlign(CqAlign::Center);
    panel.addChild(child);
    settle();
    EXPECT_EQ(show(child->getRect()), "40 40 20 20");
    child->height = 60;
    // Changing a plain field marks nothing, so the layout has to be asked for.
    child->setRequireToVerifyLayout(true);
    settle();
    EXPECT_EQ(show(child->getRect()), "40 20 20 60");
}

// Such as a dialog that is dragged aside and typed into.
TEST_F(PanelOnPage, leavesACentredChildWhereItsUserHasDraggedIt)
{
    CqPanel& panel = add(new CqPanel, {0, 0, 100, 100});
    auto* const dialog = addSized<CqPanel>(panel, {20, 20}, CqAlign::Center);
    auto* const line = addSized(*dialog, {5, 5}, CqAlign::Custom);
    settle();
    dialog->setRect({70, 10, 20, 20});
    // A change inside the dialog leaves its size alone, so it stays at 70, 10. The new width below
    // centres it again, at (100 - 40) / 2 = 30.
    line->setRect({0, 0, 10, 5});
    settle();
    EXPECT_EQ(show(dialog->getRect()), "70 10 20 20");
    dialog->setRect({70, 10, 40, 20});
    settle();
    EXPECT_EQ(show(dialog->getRect()), "30 40 40 20");
}

TEST(Panel, itsChildrenFollowEveryMoveAbove)
{
    CqObject root;
    auto* const outer = addSized<CqPanel>(root, {100, 100}, CqAlign::Custom);
    auto* const inner = addSized<CqPanel>(*outer, {50, 50}, CqAlign::Custom);
    CqObject* const leaf = addSized(*inner, {10, 10}, CqAlign::Custom);
    // Three nested nodes at 3, 4 give 9, 12. No layout() follows the changes below, yet the sum
    // must be right at once: 100 + 0 + 3 + 1000 + 3 = 1106 across, and without the root's 100 when
    // asked relative to outer.
    EXPECT_EQ(show(leaf->translatePointToParent({}, nullptr)), "9 12");
    root.setRect({100, 0, 200, 200});
    outer->setRect({0, 0, 100, 100});
    inner->setPadding({0, 0, 1000, 0});
    EXPECT_EQ(show(leaf->translatePointToParent({}, nullptr)), "1106 8");
    EXPECT_EQ(show(leaf->translatePointToParent({}, outer)), "1006 8");
}

TEST(Panel, takesChildrenWithTheirSpaces)
{
    CqSpace shared, own;
    CqPanel panel;
    panel.setSpace(&shared);
    CqObject* const plain = addSized(panel, {}, CqAlign::Custom);
    CqSpace* const content = plain->getSpace();
    EXPECT_EQ(content->getParent(), &shared);
    panel.addChild(plain);
    panel.addChild(nullptr);
    EXPECT_EQ(plain->getSpace(), content);
    EXPECT_EQ(panel.getChildrenCount(), 1u);

    // A child with its own space keeps it. That space hangs below the one of the content and is
    // let go on removal; with an index it hangs below the panel's space instead.
    auto* const owner = new CqObject;
    owner->setSpace(&own);
    panel.addChild(owner);
    EXPECT_EQ(owner->getSpace(), &own);
    EXPECT_EQ(own.getParent(), content);
    panel.removeChild(owner);
    EXPECT_EQ(own.getParent(), nullptr);
    panel.addChild(owner, -1);
    EXPECT_EQ(own.getParent(), &shared); // else it is painted, but hears and repaints nothing

    // A space that lies in the panel's content can't enclose it.
    own.setParent(content);
    panel.setSpace(&own);
    EXPECT_EQ(content->getParent(), &shared);
}

TEST(Panel, paintsAChildWithItsOwnSpaceWhereItIsClicked)
{
    CqSpace own;
    // Doubles the width: the child's 10 become 20 pixels, 30 to 49, and the painting and the
    // translated rect must agree on them.
    own.setXScale(2.0);
    CqPanel panel;
    panel.setRect({30, 20, 50, 50});
    auto* const child = new CqObject;
    child->setSpace(&own);
    child->setBackgroundColor({255, 0, 0});
    panel.addChild(child);
    child->setRect({0, 0, 10, 10});
    PixelCanvas canvas;
    panel.paint(canvas.config(), {0, 0, 100, 100});
    EXPECT_EQ(canvas.at(29, 20) + canvas.at(30, 20) + canvas.at(49, 29) + canvas.at(50, 29),
              ".ff0000ff0000.");
    EXPECT_EQ(show(child->translateRectToParent({0, 0, 10, 10}, nullptr)), "30 20 20 10");
}

TEST(Panel, readsChildrenIntoItsContent)
{
    CqPanel source;
    source.addChild(new CqPanel);
    CqPanel copy;
    addSized(copy, {}, CqAlign::Custom);
    CqSpace* const content = copy.getChild(0)->getSpace();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(copy.loadJsonString(source.obtainJsonString(), &factory));
    EXPECT_EQ(copy.getChildren().back()->getSpace(), content);
}

TEST(Layout, dividesItsContent)
{
    // The content is 100 by 50 and begins at 5 + 2, 5 + 4. Side by side, a slice is 100 / 3 = 33
    // wide; stacked, 50 / 3 = 16 high. The third child is Custom, so it keeps its 20 by 20 at the
    // start of its slice, and null takes no slice.
    const struct
    {
        CqLayoutType type;
        const char* places[3];
    } cases[] = {
        {CqLayoutType::SideBySide, {"7 9 33 50", "40 9 33 50", "73 9 20 20"}},
        {CqLayoutType::Stacked, {"7 9 100 16", "7 25 100 16", "7 41 20 20"}},
    };
    for (const auto& c : cases) {
        CqPanel root;
        root.setRect({1000, 1000, 500, 500});
        auto* const layout = new CqLayout;
        EXPECT_EQ(layout->getAlign(), CqAlign::Client);
        layout->setAlign(CqAlign::Custom);
        layout->setRect({5, 5, 104, 60});
        layout->setPadding({4, 6, 2, 2});
        layout->setLayoutType(c.type);
        root.addChild(layout);
        layout->addChild(new CqObject);
        layout->addChild(new CqObject);
        layout->addChild(nullptr);
        addSized(*layout, {20, 20}, CqAlign::Custom);
        root.layout();
        for (std::size_t i = 0; i < 3; ++i) {
            CqObject* const child = layout->getChild(i);
            EXPECT_EQ(show(child->translateRectToParent(child->getBoundingRect(), &root)), c.places[i]);
        }
        layout->setRect({105, 5, 104, 60}); // a move lays nothing out
        EXPECT_EQ(show(layout->getChild(0)->translatePointToParent({}, &root)), "107 9");
    }
}

// Layouts that place nothing any more still own the spaces in which their children are.
TEST(Layout, keepsTheSpacesThatAreInUse)
{
    CqLayout layout;
    layout.setRect({0, 0, 100, 100});
    addSized(layout, {}, CqAlign::Client);
    CqObject* const child = addSized(layout, {}, CqAlign::Client);
    layout.layout();
    // This type places nothing, so the second layout() must leave the spaces of the first as they
    // are. The second child still lies in one that begins at 100 / 2 = 50.
    layout.setLayoutType(CqLayoutType(2));
    EXPECT_TRUE(layout.requireLayout());
    layout.layout();
    EXPECT_EQ(show(child->translatePointToParent({}, &layout)), "50 0");
}

TEST(Layout, paintsItsChildrenInTheirSlicesAndNothingElse)
{
    CqPanel panel;
    panel.setRect({10, 0, 80, 50});
    panel.setPadding({0, 0, 5, 0});
    auto* const layout = addSized<CqLayout>(panel, {40, 20}, CqAlign::Custom);
    // Neither this background nor the border may appear: the dots at 27 and 37 lie inside the
    // layout.
    layout->setBackgroundColor({0, 0, 255});
    layout->setShowBorder(true);
    for (const CqColor color : {CqColor(255, 0, 0), CqColor(0, 255, 0)}) {
        auto* const child = new CqObject;
        child->setBackgroundColor(color);
        layout->addChild(child);
        child->setRect({0, 0, 9, 9});
        child->setAlign(CqAlign::Custom);
    }
    panel.layout();
    panel.beginUpdate(); // which limits the painting of plain nodes only
    for (int time = 0; time < 2; ++time) {
        PixelCanvas canvas;
        panel.paint(canvas.config(), {0, 0, 100, 100});
        // The layout begins at 10 + 5 + 3 = 18 and its slices are 20 wide, so the children cover
        // 18 to 26 and 38 to 46.
        std::string row;
        for (const int x : {17, 18, 26, 27, 37, 38, 46, 47})
            row += canvas.at(x, 4) + ' ';
        EXPECT_EQ(row, ". ff0000 ff0000 . . 00ff00 00ff00 . ");
    }
}
