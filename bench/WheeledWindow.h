#pragma once

#include "host/ViewWindow.h"

#include <functional>

/// A window that shows one node, and whose wheel turns.
class WheeledWindow
{
public:
    static constexpr int width = 300;
    static constexpr int height = 600;

    explicit WheeledWindow(int left) : m_left(left) { CqDesktop::moveWindow(m_host.window, left, 0); }

    /// Fills the window with the node and takes it over.
    void show(CqObject* content)
    {
        auto* const page = new CqDiagram;
        page->setRect({0, 0, width, height});
        m_context.addDiagram(page);
        page->addChild(content);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, page);
        CqDesktop::run();
    }

    /// Down and up again.
    void turnWheel()
    {
        CqDesktop::movePointer(m_left + 100, 100);
        CqDesktop::turnWheel(alternate() ? -120 : 120);
        CqDesktop::run();
    }

    /// Near the left edge, in one of two places by turns.
    void click()
    {
        CqDesktop::movePointer(m_left + 20, alternate() ? 100 : 200);
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
    }

    /// For `measure`: 20 times the same.
    std::function<void()> often(void (WheeledWindow::*step)())
    {
        return [this, step] {
            for (int i = 0; i < 20; ++i)
                (this->*step)();
        };
    }

private:
    bool alternate() { return m_isOdd = !m_isOdd; }

    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, width, height};
    const int m_left;
    bool m_isOdd = false;
};
