/*
 * Opens a desktop window, passes its messages to a control and registers itself as the control's
 * host, so that traffic runs both ways. Construction first registers, then moves over a page that
 * the control already shows. Destruction undoes the registration only while it is still this
 * window's.
 */
#include "host/CqHostWindow.h"

#include "host/CqControl.h"
#include "host/CqMouseMove.h"
#include "host/CqRestingPointer.h"
#include "host/CqWindowMessages.h"
#include "platform/CqDesktop.h"

CqHostWindow::CqHostWindow(CqControl* control, int width, int height, POINT place)
    : m_control(control),
      m_handle(CqDesktop::createWindow(
          width, height, [this](auto... message) { cq_controlHandleMessage(m_control.get(), message...); },
          place))
{
    // Comes before the page moves over, so that what the control asks during that reaches this
    // window. Until the constructor ends, a derived `answer` isn't called.
    listen();
    if (!m_control || !m_control->getActiveDiagram())
        return;
    try {
        takeOverPage();
    } catch (...) {
        // The destructor doesn't run after a throwing constructor.
        close();
        throw;
    }
}

CqHostWindow::~CqHostWindow()
{
    close();
}

void CqHostWindow::close()
{
    if (m_control && m_control->getOwner() == this)
        m_control->registerCallback(nullptr, nullptr);
    CqDesktop::destroyWindow(m_handle);
}

/// The control showed it in another window, which has told it where the pointer is, and has its scroll bars.
void CqHostWindow::takeOverPage()
{
    m_control->setMouseTracking(false);
    // The leave may delete the control, hence the second test of `m_control`.
    cqRestingPointer.leavePage(m_control.get(), nullptr);
    if (m_control)
        m_control->screenDidResize();
}

void CqHostWindow::listen()
{
    if (m_control)
        m_control->registerCallback(
            this, [](std::uint64_t self, CqMessage message, auto wParam, auto lParam) {
                reinterpret_cast<CqHostWindow*>(self)->answer(message, wParam, lParam);
            });
}

void CqHostWindow::reset()
{
    CqDesktop::reset();
    cqLastMouseMove = {};
}

bool CqHostWindow::answer(CqMessage message, std::uint64_t wParam, std::uint64_t)
{
    if (message == CqMessage::Win32Handle) {
        *reinterpret_cast<HWND*>(wParam) = m_handle;
        return true;
    }
    if (message != CqMessage::ControlSize && message != CqMessage::DisplaySize)
        return false;
    // Stays zero if the call fails: the answer is then 0 by 0.
    RECT client{};
    GetClientRect(m_handle, &client);
    *reinterpret_cast<CqControlSize*>(wParam) = {client.right, client.bottom};
    return true;
}
