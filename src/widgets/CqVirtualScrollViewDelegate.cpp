/*
 * Default answers for a delegate that overrides little: objects are clipped, scrolling is allowed
 * in both directions and nothing is linked. The three offset notifications form a chain, each
 * passing on fewer arguments until the last does nothing, so an override at one level ends the
 * chain there.
 */
#include "widgets/CqVirtualScrollViewDelegate.h"

bool CqVirtualScrollViewDelegate::shouldClipInScrollArea(CqVirtualScrollView*, CqObject*)
{
    return true;
}

bool CqVirtualScrollViewDelegate::virtualScrollViewShouldTriggerScroll(CqVirtualScrollView*, bool)
{
    return true;
}

void CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view,
                                                                        std::int64_t, std::int64_t,
                                                                        CqEvent event)
{
    virtualScrollViewContentOffsetChanged(view, event);
}

void CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent)
{
    virtualScrollViewContentOffsetChanged(view);
}

void CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged(CqVirtualScrollView*) {}

bool CqVirtualScrollViewDelegate::shouldLinkScrolling(CqVirtualScrollView*)
{
    return false;
}

void CqVirtualScrollViewDelegate::linkedScrollingRequested(CqVirtualScrollView*, double, CqEvent, bool) {}
