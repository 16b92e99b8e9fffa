#pragma once

#include "scene/CqEvent.h"

#include <cstdint>

class CqObject;
class CqVirtualScrollView;

/// Whose content a virtual scroll view shows.
class CQ_API CqVirtualScrollViewDelegate
{
public:
    /// Whether painting cuts the object off at the view's clip area.
    virtual bool shouldClipInScrollArea(CqVirtualScrollView* view, CqObject* object);
    /// Whether the wheel may scroll in this direction.
    virtual bool virtualScrollViewShouldTriggerScroll(CqVirtualScrollView* view, bool isVertical);

    // The offsets may have changed: place what is visible now. Override the form that
    // says enough; each one calls the next. The event is empty unless the user scrolls.

    virtual void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t offsetX,
                                                       std::int64_t offsetY, CqEvent event);
    virtual void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent event);
    virtual void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view);

    /// Whether others scroll along with this view.
    virtual bool shouldLinkScrolling(CqVirtualScrollView* view);
    /// The user has scrolled: make the others follow, with their `linkedScroll`. The ratio
    /// is 0 at the start and 1 at the end.
    virtual void linkedScrollingRequested(CqVirtualScrollView* view, double ratio, CqEvent event,
                                          bool isVertical);

protected:
    ~CqVirtualScrollViewDelegate() = default; // nobody deletes through it
};
