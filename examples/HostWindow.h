#pragma once

#include <cq.h>

#include <string>

/// A window with a view of the diagram in it.
class HostWindow
{
public:
    HostWindow(CqContext* context, CqDiagram* diagram, int width, int height, int useCase = 0);
    ~HostWindow();
    HostWindow(const HostWindow&) = delete;
    HostWindow& operator=(const HostWindow&) = delete;

    CqView* view() { return m_view; }
    /// Lets half a second pass and keeps what the user sees then, as out/window-`name`.png.
    void save(const std::string& name);
    /// The same with the pointer at this place of the window: there it comes first, and then moves, as users do.
    void hover(const std::string& name, int x, int y);

private:
    CqContext* m_context;
    CqView* m_view;
    CqHostWindow m_window;
};
