/*
 * Measures how pointer events, layout and the adding of children scale with the size and depth of
 * an object tree. Flat trees hold a grid of children and serve for pointer moves and for adding,
 * while `grow` makes nested trees for layout and dragging. The roots live on the stack; the
 * children that fill the trees are made on the heap and given up to addChild.
 */
#include "Bench.h"

#include "scene/CqPanel.h"

#include <memory>

namespace
{

constexpr int columns = 100;
constexpr int pitch = 10; // units from one child to the next
constexpr CqPoint pointer{505, 505};

void addChildren(CqObject& parent, int count)
{
    for (int i = 0; i < count; ++i) {
        auto child = std::make_unique<CqObject>();
        child->setRect({i % columns * pitch, i / columns * pitch, pitch - 2, pitch - 2});
        parent.addChild(child.release());
    }
}

/// What it takes at least to find the children under the pointer.
int countHits(const CqObject& parent)
{
    int hits = 0;
    for (CqObject* child : parent.getChildren()) {
        const CqRect rect = child->getRect();
        // Shifts the pointer into the child's own space. In the grid it meets the child at column
        // 50, row 50: its corner is (500, 500), which leaves (5, 5), inside its 8 by 8 square.
        hits += child->ptInRect(pointer - CqPoint(rect.x, rect.y));
    }
    return hits;
}

void measureMove(const std::string& name, CqObject& parent)
{
    constexpr int times = 10;
    parent.setRect({0, 0, columns * pitch, columns * pitch});
    addChildren(parent, columns * columns);
    CqEvent move;
    move.type = CqEventType::MouseMove;
    move.setMousePoint(pointer);
    volatile int hits = 0; // or the loop could be left out
    measure({name,
             [&] {
                 for (int i = 0; i < times; ++i)
                     parent.mouseMove(move);
             },
             [&] {
                 for (int i = 0; i < times; ++i)
                     hits = countHits(parent);
             },
             3.0});
}

/// It leaves again each time, so that the parent keeps its size.
void addOften(CqObject& parent)
{
    // This child is on the stack, so it has to be out of the parent again before the function
    // returns.
    CqObject child;
    for (int i = 0; i < 10'000; ++i) {
        parent.addChild(&child);
        parent.removeChild(&child);
    }
}

/// As pages are: nodes within nodes.
void grow(CqObject& node, int depth, int fanOut)
{
    constexpr int size = 1000;
    // Nodes of equal size at the same origin cover one another, so (505, 505) lies within the
    // rectangles at every depth and a drag can reach the innermost node.
    node.setRect({0, 0, size, size});
    for (int i = 0; depth > 0 && i < fanOut; ++i) {
        auto child = std::make_unique<CqObject>();
        grow(*child, depth - 1, fanOut);
        node.addChild(child.release());
    }
}

CqObject& frontLeaf(CqObject& root)
{
    CqObject* node = &root;
    // Follows the last child down to a node without children. In both trees of depth 8 that takes
    // eight steps, whatever their fan-out.
    while (node->getChildrenCount() > 0)
        node = node->getChildren().back();
    return *node;
}

/// What a window does after each event, with one change somewhere.
void layOutChanges(CqObject& root)
{
    CqObject& leaf = frontLeaf(root);
    for (int i = 0; i < 100; ++i) {
        leaf.setRequireToVerifyLayout(true);
        root.layout();
    }
}

void dragIn(CqObject& root)
{
    CqEvent event;
    event.setMousePoint(pointer);
    root.mouseDown(event);
    for (int i = 0; i < 10; ++i)
        root.mouseDragging(event);
    root.mouseUp(event);
}

} // namespace

void benchScene()
{
    CqObject node;
    measureMove("move the pointer over 10,000 children, beside hit tests", node);
    CqPanel panel;
    measureMove("the same in a panel, whose children have their own space", panel);

    CqObject few;
    CqObject many;
    addChildren(few, 10);
    addChildren(many, 100'000);
    measure(
        {"add a child to 100,000, beside one to ten", [&] { addOften(many); }, [&] { addOften(few); }, 1.1});

    CqObject page;
    CqObject largePage;
    grow(page, 8, 2);
    // This makes 1 + 4 + 16 + ... + 65,536 = 87,381 nodes; the tree above, with a fan-out of 2,
    // has 511.
    grow(largePage, 8, 4);
    // Done beforehand, so that the first layout of the fresh trees stays out of the measurement.
    page.layout();
    largePage.layout();
    measure({"lay out one change in 90,000 nested nodes, beside 500", [&] { layOutChanges(largePage); },
             [&] { layOutChanges(page); }, 2.0});

    CqObject shallow;
    CqObject deep;
    grow(shallow, 5, 1);
    grow(deep, 20, 1);
    measure({"drag at a depth of 20, beside 5", [&] { dragIn(deep); }, [&] { dragIn(shallow); }, 16.0});
}
