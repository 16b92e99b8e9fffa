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
    CqObject child;
    for (int i = 0; i < 10'000; ++i) {
        parent.addChild(&child);
        parent.removeChild(&child);
    }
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
}
