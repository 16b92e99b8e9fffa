#include "host/CqView.h"

#include "foundation/CqFinally.h"
#include "host/CqContext.h"

#include <algorithm>
#include <utility>

namespace
{

/// Sizes are rounded up, so a diagram that just fits may be a pixel too large.
bool isTooLarge(int diagramExtent, int windowExtent)
{
    return diagramExtent - windowExtent > 1;
}

SCROLLINFO toScrollInfo(int diagramExtent, int windowExtent, int origin)
{
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL;
    info.nMax = diagramExtent;
    info.nPage = static_cast<UINT>(windowExtent);
    info.nPos = -origin;
    return info;
}

/// What the window's frame and its bars take from it.
CqControlSize obtainFrame(HWND window)
{
    RECT whole{}, client{};
    if (!GetWindowRect(window, &whole) || !GetClientRect(window, &client))
        return {};
    return {whole.right - whole.left - client.right, whole.bottom - whole.top - client.bottom};
}

} // namespace

bool CqView::getCanScrollDiagram()
{
    const CqControlRect diagram = getDiagramRectInControlSpace();
    const CqControlSize window = getControlSize();
    return isTooLarge(diagram.width, window.width) || isTooLarge(diagram.height, window.height);
}

void CqView::screenDidResize()
{
    if (!m_context)
        return;
    const CqAlive<CqView> self(this);
    const CqAlive<CqDiagram> diagram(getActiveDiagram());
    // The view's own scroll bars change its size, too. They may come because another window decides.
    const bool isWish = m_openScrollerResets == 0 && !m_isZooming;
    if (isWish || m_context->decidesDiagramSize(this))
        fitDiagram();
    if (diagram)
        diagram->layout();
    if (self)
        notifyDiagramSizeChanged();
}

/// A bar may take the very room that made it necessary, and would come and go for ever: a window
/// repeats its size within the call, and other windows with the same diagram answer later. So the bars
/// stay as they are while the sizes do, and within one reset a bar that has come back stays. That also
/// ends the attempt to do without bars where a frame has been taken for theirs.
void CqView::notifyResetScroller()
{
    const CqAlive<CqView> self(this);
    if (m_openScrollerResets++ == 0)
        std::ranges::fill(m_scrollBarSwitches, 0);
    const CqFinally ended([&] {
        if (self)
            --m_openScrollerResets;
    });
    resetScroller();
}

bool CqView::staysShown(int bar) const
{
    return m_showsScrollBar[bar] && m_scrollBarSwitches[bar] > 1;
}

void CqView::switchScrollBar(HWND window, int bar, bool isShown)
{
    if (std::exchange(m_showsScrollBar[bar], isShown) != isShown)
        ++m_scrollBarSwitches[bar];
    ShowScrollBar(window, bar, isShown);
}

/// Each call on a scroll bar may change the client area, whose size message comes here
/// again within the call. Then the sizes of the outer run are old, and it ends.
void CqView::resetScroller()
{
    const CqAlive<CqView> self(this);
    const unsigned run = ++m_scrollerResets;
    const auto isLatest = [&] { return self && m_scrollerResets == run; };

    const CqControlRect diagram = getDiagramRectInControlSpace();
    const CqControlPoint origin = getDiagramOriginInControlSpace();
    const CqControlSize size = getControlSize();
    const HWND window = isLatest() ? getWin32Handle() : nullptr;
    if (!isLatest() || size.width <= 0 || size.height <= 0)
        return;
    const SCROLLINFO infos[] = {toScrollInfo(diagram.width, size.width, origin.x),
                                toScrollInfo(diagram.height, size.height, origin.y)};
    const CqControlSize diagramSize(diagram.width, diagram.height);
    const bool areChosen = m_scrolledDiagramSize == diagramSize && m_scrolledWindowSize == size
        && m_scrolledOnRequest == m_requireScroller;
    // A bar may only be there because of the other one's room.
    const CqControlSize frame =
        m_showsScrollBar[SB_HORZ] || m_showsScrollBar[SB_VERT] ? obtainFrame(window) : CqControlSize();
    const bool needsAny = isTooLarge(diagram.width, size.width + frame.width)
        || isTooLarge(diagram.height, size.height + frame.height);
    const auto isDue = [&](int bar, int diagramExtent, int windowExtent) {
        if (areChosen)
            return m_showsScrollBar[bar];
        return m_requireScroller
            && (staysShown(bar) || (needsAny && isTooLarge(diagramExtent, windowExtent)));
    };
    const bool isNeeded[] = {isDue(SB_HORZ, diagram.width, size.width),
                             isDue(SB_VERT, diagram.height, size.height)};

    // When both are due, one that the view doesn't know of goes first: the host may have
    // made its window with bars.
    const bool becomeBoth = isNeeded[SB_HORZ] && isNeeded[SB_VERT] && !m_showsScrollBar[SB_VERT];
    const int switchedOff = m_showsScrollBar[SB_HORZ] ? SB_VERT : SB_HORZ;
    for (const int bar : {SB_HORZ, SB_VERT}) {
        if (becomeBoth && bar == switchedOff)
            ShowScrollBar(window, bar, false);
        if (!isLatest())
            return;
        switchScrollBar(window, bar, isNeeded[bar]);
        if (!isLatest())
            return;
        if (isNeeded[bar])
            SetScrollInfo(window, bar, &infos[bar], true);
    }
    m_scrolledDiagramSize = diagramSize;
    m_scrolledWindowSize = size;
    m_scrolledOnRequest = m_requireScroller;
}
