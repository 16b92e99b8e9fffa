#include "HostWindow.h"

#include <cstdio>

HostWindow::HostWindow(CqContext* context, CqDiagram* diagram, int width, int height, int useCase)
    : m_context(context), m_view(cq_viewCreate())
{
    m_window = CqDesktop::createWindow(
        width, height, [this](auto... message) { cq_controlHandleMessage(m_view, message...); });
    cq_controlRegisterCallback(m_view, this, answer);
    cq_controlSetUseCase(m_view, useCase);
    cq_contextAddControl(context, m_view);
    cq_contextSetActiveDiagram(context, m_view, diagram);
}

HostWindow::~HostWindow()
{
    cq_contextRemoveControl(m_context, m_view);
    cq_viewFree(m_view);
    CqDesktop::destroyWindow(m_window);
}

void HostWindow::save(const std::string& name)
{
    CqDesktop::run(500);
    const std::string path = "out/window-" + name + ".png";
    std::printf("%s %s\n", CqDesktop::writePng(m_window, path) ? "wrote" : "FAILED to write", path.c_str());
}

void HostWindow::answer(std::uint64_t userData, CqMessage message, std::uint64_t wParam, std::uint64_t)
{
    auto* const self = reinterpret_cast<HostWindow*>(userData);
    RECT client{};
    GetClientRect(self->m_window, &client);
    if (message == CqMessage::Win32Handle)
        *reinterpret_cast<HWND*>(wParam) = self->m_window;
    else if (message == CqMessage::ControlSize || message == CqMessage::DisplaySize)
        *reinterpret_cast<CqControlSize*>(wParam) = {client.right, client.bottom};
}
