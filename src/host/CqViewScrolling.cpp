#include "host/CqView.h"

#include "host/CqContext.h"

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
    if (m_openScrollerResets == 0)
        m_context->letDecideDiagramSize(this);
    if (m_context->decidesDiagramSize(this))
        fitDiagram();
    if (diagram)
        diagram->layout();
    if (self)
        notifyDiagramSizeChanged();
}

void CqView::notifyResetScroller()
{
    // In a window that is hardly larger than its bars, a bar may take the very room that
    // made it necessary: it would come and go for ever.
    constexpr int deepest = 8;
    if (m_openScrollerResets == deepest)
        return;
    const CqAlive<CqView> self(this);
    ++m_openScrollerResets;
    resetScroller();
    if (self)
        --m_openScrollerResets;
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
    if (!isLatest())
        return;
    const SCROLLINFO infos[] = {toScrollInfo(diagram.width, size.width, origin.x),
                                toScrollInfo(diagram.height, size.height, origin.y)};
    const bool isNeeded[] = {m_requireScroller && isTooLarge(diagram.width, size.width),
                             m_requireScroller && isTooLarge(diagram.height, size.height)};

    // When both are due, one that the view doesn't know of goes first: the host may have
    // made its window with bars.
    const bool becomeBoth = isNeeded[SB_HORZ] && isNeeded[SB_VERT] && !m_showsScrollBar[SB_VERT];
    const int switchedOff = m_showsScrollBar[SB_HORZ] ? SB_VERT : SB_HORZ;
    for (const int bar : {SB_HORZ, SB_VERT}) {
        if (becomeBoth && bar == switchedOff)
            ShowScrollBar(window, bar, false);
        if (!isLatest())
            return;
        m_showsScrollBar[bar] = isNeeded[bar];
        ShowScrollBar(window, bar, isNeeded[bar]);
        if (!isLatest())
            return;
        if (isNeeded[bar])
            SetScrollInfo(window, bar, &infos[bar], true);
    }
}
