#include "Bench.h"

#include "host/ViewWindow.h"

#include <string>

namespace
{

constexpr int columns = 20;
constexpr int pitch = 50; // pixels from one object to the next
constexpr int windowWidth = columns * pitch;
constexpr int windowHeight = 800;

/// A window at the top of a page. It shows as much of a long page as of a short one.
class PageWindow
{
public:
    /// `left` is its place on the screen: the pointer is over one window at a time.
    PageWindow(int objectCount, int left) : m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        for (int i = 0; i < objectCount; ++i) {
            auto* const object = new CqObject;
            object->setRect({i % columns * pitch, i / columns * pitch, pitch - 2, pitch - 2});
            object->setBackgroundColor({i % 256, 100, 200});
            m_page->addChild(object);
        }
        m_page->setRect({0, 0, windowWidth, objectCount / columns * pitch});
        m_context.addDiagram(m_page);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, m_page);
        CqDesktop::run();
    }

    /// To and fro between two objects.
    void movePointer()
    {
        CqDesktop::movePointer(m_left + (alternate() ? 1 : 2) * pitch, pitch);
        CqDesktop::run();
    }
    /// Down and up again.
    void turnWheel()
    {
        CqDesktop::movePointer(m_left + pitch, pitch);
        CqDesktop::turnWheel(alternate() ? -120 : 120);
        CqDesktop::run();
    }
    void changeObject()
    {
        CqObject* const object = m_page->getChild(0);
        object->setBackgroundColor({alternate() ? 250 : 150, 0, 0});
        object->repaint();
        CqDesktop::run();
    }

private:
    bool alternate() { return m_isOdd = !m_isOdd; }

    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, windowWidth, windowHeight};
    CqDiagram* m_page = new CqDiagram; ///< the context's
    const int m_left;
    bool m_isOdd = false;
};

void compare(const std::string& step, void (PageWindow::*act)())
{
    constexpr int smallCount = 1000;
    constexpr int largeCount = 10 * smallCount;
    PageWindow small(smallCount, 0);
    PageWindow large(largeCount, windowWidth);
    const auto often = [act](PageWindow& window) {
        return [act, &window] {
            for (int i = 0; i < 20; ++i)
                (window.*act)();
        };
    };
    measure({step, often(large), often(small), 10.0});
}

} // namespace

void benchWindow()
{
    compare("20 pointer moves over 10,000 objects, beside 1,000", &PageWindow::movePointer);
    compare("20 wheel steps over 10,000 objects, beside 1,000", &PageWindow::turnWheel);
    compare("one of 10,000 objects changed 20 times, beside 1,000", &PageWindow::changeObject);
}
