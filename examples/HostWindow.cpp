/*
 * Puts a view of a diagram in a window and ties it to the context while the object lives, so that
 * a page can be pictured as a user sees it.
 */
#include "HostWindow.h"

#include <cstdio>

// m_view is declared before m_window, which takes it at construction. Swapped, the window would
// get an unset pointer.
HostWindow::HostWindow(CqContext* context, CqDiagram* diagram, int width, int height, int useCase)
    : m_context(context), m_view(cq_viewCreate()), m_window(m_view, width, height)
{
    cq_controlSetUseCase(m_view, useCase);
    cq_contextAddControl(context, m_view);
    cq_contextSetActiveDiagram(context, m_view, diagram);
}

// The context must outlive this object, since the view is taken out of it here before it is freed.
HostWindow::~HostWindow()
{
    cq_contextRemoveControl(m_context, m_view);
    cq_viewFree(m_view);
}

void HostWindow::save(const std::string& name)
{
    CqDesktop::run(500);
    const std::string path = "out/window-" + name + ".png";
    std::printf("%s %s\n", CqDesktop::writePng(m_window.getHandle(), path) ? "wrote" : "FAILED to write",
                path.c_str());
}

void HostWindow::hover(const std::string& name, int x, int y)
{
    CqDesktop::movePointer(x, y);
    CqDesktop::movePointer(x + 1, y);
    save(name);
}
