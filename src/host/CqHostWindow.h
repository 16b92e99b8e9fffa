#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"
#include "host/CqMessage.h"
#include "platform/win32.h"

class CqControl;

/// A window of the desktop with a control in it, and the host around both: it forwards
/// the window's messages and answers what the control asks about the window.
///
///     CqView* const view = cq_viewCreate();
///     CqHostWindow window(view, 800, 600);
///     context.addControl(view);
///     context.setActiveDiagram(view, page); // before, it is white
///
/// A host with menus or printers derives from it and overrides `answer`. The control stays
/// its owner's, and may die before the window. One that shows a page already, in another window, goes on with it
/// in this one.
class CQ_API CqHostWindow
{
public:
    /// `place` is the upper left corner on the screen.
    CqHostWindow(CqControl* control, int width, int height, POINT place = {0, 0});
    CqHostWindow(const CqHostWindow&) = delete;
    CqHostWindow& operator=(const CqHostWindow&) = delete;
    /// Closes the window. The control has no host then, unless it was given another one.
    virtual ~CqHostWindow();

    HWND getHandle() const { return m_handle; }

    /// The whole desktop as the process found it, as if the mouse had never moved either.
    /// For tests, between one and the next.
    static void reset();

protected:
    /// Makes this the control's host again, when that has got another callback.
    void listen();
    /// What the control asks or tells. This one answers the questions about the window, and
    /// returns false for all else.
    virtual bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam);

private:
    void close();
    void takeOverPage();

    CqAlive<CqControl> m_control;
    HWND m_handle;
};
