#pragma once

#include "foundation/showValues.h"
#include "host/ViewWindow.h"

#include <gtest/gtest.h>

#include <memory>

/// A diagram of 400 x 300 in a window of that size, at its upper left corner: what
/// stands there is where the pointer says. The clock stands still.
class LiveDiagramTest : public testing::Test
{
protected:
    LiveDiagramTest()
    {
        CqDesktop::setTime(1'000'000);
        diagram->setRect({0, 0, 400, 300});
        context.addDiagram(diagram);
        context.addControl(view.get());
        context.setActiveDiagram(view.get(), diagram);
        CqDesktop::run();
        CqDesktop::movePointer(1000, 1000);
    }
    ~LiveDiagramTest() override
    {
        context.removeControl(view.get());
        view.reset();
        CqHostWindow::reset();
    }

    template<class Node>
    Node& add(Node* node, CqRect rect)
    {
        node->setRect(rect);
        diagram->addChild(node);
        return *node;
    }
    /// Lets everything be laid out and painted.
    void settle()
    {
        diagram->repaint();
        CqDesktop::run();
    }

    std::unique_ptr<CqView> view = std::make_unique<CqView>();
    ViewWindow host{view.get(), 400, 300};
    CqContext context;
    CqDiagram* diagram = new CqDiagram; ///< the context's
};
