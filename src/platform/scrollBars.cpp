/*
 * Keeps the state of a window's two scroll bars and plays the user who moves them. What
 * SetScrollInfo stores is brought into range at once, so that whoever reads it finds numbers that
 * fit together. CqDesktop::scroll changes no position itself: it notes where the thumb is dragged
 * and sends the message, and moving the position is left to the window's procedure.
 */
#include "platform/CqDesktopState.h"

#include <algorithm>

namespace
{

/// Null when the window or the bar doesn't exist.
CqWindowScrollBar* barOf(CqWindow* window, int bar)
{
    return window && (bar == SB_HORZ || bar == SB_VERT) ? &window->bars[bar] : nullptr;
}

/// The range stays at least one long, the page inside it, and the position where
/// the page fits.
void bringIntoRange(SCROLLINFO& info)
{
    info.nMax = std::max(info.nMin, info.nMax);
    const long long length = static_cast<long long>(info.nMax) - info.nMin + 1;
    info.nPage = static_cast<UINT>(std::min<long long>(info.nPage, length));
    // A range of 0 to 99 with a page of 10 ends at 90, so 95 becomes 90; without a page it ends at
    // 99. The type is `long long` since the length may exceed an `int`.
    const long long last = info.nMax - std::max<long long>(info.nPage, 1) + 1;
    info.nPos = static_cast<int>(std::clamp<long long>(info.nPos, info.nMin, last));
}

/// The members that `mask` names.
void copyMembers(const SCROLLINFO& from, SCROLLINFO& to, UINT mask)
{
    if (mask & SIF_RANGE) {
        to.nMin = from.nMin;
        to.nMax = from.nMax;
    }
    if (mask & SIF_PAGE)
        to.nPage = from.nPage;
    if (mask & SIF_POS)
        to.nPos = from.nPos;
    if (mask & SIF_TRACKPOS)
        to.nTrackPos = from.nTrackPos;
}

} // namespace

bool CqDesktop::isScrollBarShown(HWND window, int bar)
{
    const CqWindowScrollBar* scrollBar = barOf(CqDesktopState::get().find(window), bar);
    return scrollBar && scrollBar->isShown;
}

void CqDesktop::scroll(HWND window, int bar, UINT request, int position)
{
    cqHandlePostedMessages();
    CqWindowScrollBar* scrollBar = barOf(CqDesktopState::get().find(window), bar);
    if (!scrollBar)
        return;
    // The message has 16 bits for the position, so 70000 arrives there as 4464; the full number
    // can be read with SIF_TRACKPOS.
    scrollBar->info.nTrackPos = position;
    cqSendMessage(window, bar == SB_HORZ ? WM_HSCROLL : WM_VSCROLL, cqPack(request, position), 0);
    cqHandlePostedMessages();
}

BOOL ShowScrollBar(HWND handle, int bar, BOOL isShown)
{
    CqWindow* window = cqWindowFor(ShowScrollBar, handle);
    CqWindowScrollBar* scrollBar = barOf(window, bar);
    if (!scrollBar)
        return false;
    // Measured before the change, for cqRenewClientArea to compare.
    const RECT before = window->getClientRect();
    scrollBar->isShown = isShown;
    cqRenewClientArea(*window, before);
    return true;
}

BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info)
{
    const CqWindowScrollBar* scrollBar = barOf(cqWindowFor(GetScrollInfo, window), bar);
    if (!scrollBar || info->cbSize != sizeof(SCROLLINFO))
        return false;
    copyMembers(scrollBar->info, *info, info->fMask);
    return true;
}

int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL)
{
    CqWindowScrollBar* scrollBar = barOf(cqWindowFor(SetScrollInfo, window), bar);
    if (!scrollBar || info->cbSize != sizeof(SCROLLINFO))
        return 0;
    // The dragged position comes from scroll, so a caller's value for it is masked out.
    copyMembers(*info, scrollBar->info, info->fMask & (SIF_RANGE | SIF_PAGE | SIF_POS));
    bringIntoRange(scrollBar->info);
    return scrollBar->info.nPos;
}
