/*
 * Shows a part of content that may be larger than the view and moves it by two scroll bars. The
 * bars hold the offsets; the view holds the size of the content, and its delegate places what is
 * seen. The layout decides which bars are needed, lays out the children and then tells the
 * delegate through `contentOffsetChanged`, where the bars' scroll callbacks and the offset setters
 * end up as well. The delegate may delete the view, so code that goes on after such a call first
 * asks a guard whether it is still there.
 */
#include "widgets/CqVirtualScrollView.h"

#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "host/CqRestingPointer.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqChildWalk.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <utility>

CqVirtualScrollView::CqVirtualScrollView() : m_contentView(new CqScrollContentView)
{
    addChild(m_contentView);
    m_horizontalScrollBar = addBar(false);
    m_verticalScrollBar = addBar(true);
    parts()
        .fixed(m_contentView, "m_contentView")
        .fixed(m_horizontalScrollBar, "m_horizontalScrollBar")
        .fixed(m_verticalScrollBar, "m_verticalScrollBar");
    setupCallbacks();
}

CqScrollBar* CqVirtualScrollView::addBar(bool isVertical)
{
    auto* const bar = new CqScrollBar;
    bar->setIsVertical(isVertical);
    // Two states are kept apart: the layout sets whether a bar is visible, that is, needed by the
    // content, and showing or hiding it goes with the pointer on top of that.
    bar->hideScrollBar(false);
    addChild(bar);
    return bar;
}

void CqVirtualScrollView::setupCallbacks()
{
    for (CqScrollBar* bar : {m_verticalScrollBar, m_horizontalScrollBar})
        bar->registerScroll([this, bar](double, CqEvent event) {
            contentOffsetChanged(event, bar);
            return false;
        });
    // All answer true: those around the view hear of the event, too.
    using Type = CqEventResponderType;
    cqRegisterOwnResponder(*this, Type::MouseEnter, [this](CqEvent) {
        forBarsOnHover([](CqScrollBar& bar) { bar.showScrollBar(); });
        return true;
    });
    cqRegisterOwnResponder(*this, Type::MouseLeave, [this](CqEvent event) {
        // What the first bar sets off may delete the control as well, so the pointer is taken from
        // the guard anew for each bar and is null once the control is gone.
        const CqAlive<CqControl> control = event.control;
        forBarsOnHover([&control](CqScrollBar& bar) { bar.showScrollBarForMoment(control.get()); });
        return true;
    });
    registerEventResponder(Type::MouseWheel, [this](CqEvent event) {
        turnWheel(event);
        return true;
    });
}

// Text.

const CqFields<CqVirtualScrollView>& CqVirtualScrollView::fields()
{
    using View = CqVirtualScrollView;
    static const CqFields<View> rows{
        {"m_contentView", &View::m_contentView},
        {"m_horizontalScrollBar", &View::m_horizontalScrollBar},
        {"m_verticalScrollBar", &View::m_verticalScrollBar},
        {"m_enableHorizontalScrollBar", &View::m_enableHorizontalScrollBar,
         [](View& view, bool enable) {
             // The setter also hides a bar that is turned off. It gets the present reset flag
             // back, so that reading the switch leaves the flag alone: that has a row of its own
             // further down.
             view.setEnableHorizontalScrollBar(enable, view.m_resetContentOffsetX);
         }},
        {"m_enableVerticalScrollBar", &View::m_enableVerticalScrollBar,
         [](View& view, bool enable) {
             view.setEnableVerticalScrollBar(enable, view.m_resetContentOffsetY);
         }},
        {"m_resetContentOffsetX", &View::m_resetContentOffsetX},
        {"m_resetContentOffsetY", &View::m_resetContentOffsetY},
        {"m_contentHeight", &View::m_contentHeight},
        {"m_contentWidth", &View::m_contentWidth},
        {"m_scrollPadding", &View::m_scrollPadding},
        {"m_alwaysShowScrollBar", &View::m_alwaysShowScrollBar},
        {"m_scrollBarWidth", &View::m_scrollBarWidth},
        {"m_restrictMouseActionInClipArea", &View::m_restrictMouseActionInClipArea},
    };
    return rows;
}

void CqVirtualScrollView::customSerialize()
{
    // Held back as a function so that it can run inside both `doHidden` calls: the two bars have
    // to be hidden at the same time while the node is written.
    const auto writeNode = [this] { CqObject::customSerialize(); };
    if (m_alwaysShowScrollBar)
        writeNode();
    else // the pointer, which shows them, will be elsewhere when the text is read
        m_horizontalScrollBar->doHidden([&] { m_verticalScrollBar->doHidden(writeNode); });
    fields().serialize(*this, *this);
}

std::string CqVirtualScrollView::customSerializeTypeID()
{
    return "CqVirtualScrollView";
}

bool CqVirtualScrollView::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    // Reading the base class's part can end the view's life; after that no field may be touched,
    // not even to note the result.
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    showBarsAsDue(); // the pointer was somewhere else when the text was written
    markLayout();
    return isComplete;
}

// Content.

void CqVirtualScrollView::setDelegate(CqVirtualScrollViewDelegate* delegate)
{
    m_delegate = delegate;
}

void CqVirtualScrollView::setContentHeight(std::int64_t height)
{
    if (std::exchange(m_contentHeight, height) == height)
        return;
    m_verticalScrollBar->setContentSize(height);
    markLayout();
}

void CqVirtualScrollView::setContentWidth(std::int64_t width)
{
    if (std::exchange(m_contentWidth, width) == width)
        return;
    m_horizontalScrollBar->setContentSize(width);
    markLayout();
}

void CqVirtualScrollView::setScrollPadding(CqPadding padding)
{
    if (m_scrollPadding == padding)
        return;
    m_scrollPadding = padding;
    markLayout();
    invalidate();
}

void CqVirtualScrollView::setContentOffsetX(std::int64_t offset)
{
    m_horizontalScrollBar->setContentOffset(static_cast<double>(offset));
    markLayout(); // for what the delegate makes of it, and to take back an offset that nothing needs
    // The empty event carries no control, so linked views are not asked to follow. The delegate
    // may delete the view during the call, which is why it stands last.
    contentOffsetChanged(CqEvent(), m_horizontalScrollBar);
}

void CqVirtualScrollView::setContentOffsetY(std::int64_t offset)
{
    m_verticalScrollBar->setContentOffset(static_cast<double>(offset));
    markLayout();
    contentOffsetChanged(CqEvent(), m_verticalScrollBar);
}

long long CqVirtualScrollView::getContentOffsetX()
{
    // Rounded up, so that an offset of 10.4 is told as 11, while `obtainScrollContentRect` rounds
    // the same offset down to 10.
    return cqCeilToInt64(m_horizontalScrollBar->getContentOffset());
}

long long CqVirtualScrollView::getContentOffsetY()
{
    return cqCeilToInt64(m_verticalScrollBar->getContentOffset());
}

double CqVirtualScrollView::getContentOffsetXPercentage()
{
    return m_horizontalScrollBar->getContentOffsetPercentage();
}

double CqVirtualScrollView::getContentOffsetYPercentage()
{
    return m_verticalScrollBar->getContentOffsetPercentage();
}

void CqVirtualScrollView::updateContentOffsetXPercentage(double percentage)
{
    if (!hasHorizontalScrollBar())
        return;
    m_horizontalScrollBar->setContentOffsetPercentage(percentage);
    invalidate();
}

void CqVirtualScrollView::updateContentOffsetYPercentage(double percentage)
{
    if (!hasVerticalScrollBar())
        return;
    m_verticalScrollBar->setContentOffsetPercentage(percentage);
    invalidate();
}

/// Tells only through the layout that follows, whose event is empty: or two linked views
/// would scroll each other for ever.
void CqVirtualScrollView::linkedScroll(double ratio, bool isVertical)
{
    const CqAlive<CqVirtualScrollView> self = this;
    const CqScrollBar& bar = isVertical ? *m_verticalScrollBar : *m_horizontalScrollBar;
    // Compared afterwards, so that a view already at that place, or without need for the bar, is
    // spared the layout and its call to the delegate.
    const double former = bar.getContentOffset();
    if (isVertical)
        updateContentOffsetYPercentage(ratio);
    else
        updateContentOffsetXPercentage(ratio);
    if (bar.getContentOffset() != former)
        layout(); // first: what the delegate moves may stand before the view, or on a page that nobody shows
    if (self)
        flushDirtyRect();
}

// Goes in a fixed order: the hint is hidden, the delegate is told, the view is marked for
// repainting, and linked views come last, when this one is up to date. The layout passes no bar
// and the setters an event without a control; either keeps the last step from running.
void CqVirtualScrollView::contentOffsetChanged(CqEvent event, CqScrollBar* bar)
{
    const CqAlive<CqVirtualScrollView> self = this;
    const CqAlive<CqControl> control = event.control;
    cqRestingPointer.requireLook(*this);
    if (isPointedAt() && cqGlobalHint.isHosts())
        cqGlobalHint.hideForControl(control.get()); // it was about another row
    if (CqVirtualScrollViewDelegate* const delegate = getDelegate())
        delegate->virtualScrollViewContentOffsetChanged(this, getContentOffsetX(), getContentOffsetY(),
                                                        event);
    if (!self)
        return;
    invalidate();
    CqVirtualScrollViewDelegate* const delegate = getDelegate();
    if (delegate && control && bar && delegate->shouldLinkScrolling(this))
        delegate->linkedScrollingRequested(this, bar->getContentOffsetPercentage(), event,
                                           bar == m_verticalScrollBar);
}

// Rectangles.

bool CqVirtualScrollView::hasHorizontalScrollBar()
{
    // Measured between the paddings and without regard to the other bar, which lies over the
    // content and takes no room from it. With 300 pixels and a padding of 10 on each side, content
    // of 280 still fits and 281 needs the bar.
    const int width = obtainContentScrollRect().width;
    return width > 0 && m_contentWidth > width;
}

bool CqVirtualScrollView::hasVerticalScrollBar()
{
    const int height = obtainContentScrollRect().height;
    return height > 0 && m_contentHeight > height;
}

bool CqVirtualScrollView::hasScrollBars()
{
    return hasHorizontalScrollBar() || hasVerticalScrollBar();
}

namespace
{

CqRect withoutSides(CqRect rect, CqPadding padding)
{
    return {rect.x + padding.left, rect.y, rect.width - padding.left - padding.right, rect.height};
}

CqRect withoutTopAndBottom(CqRect rect, CqPadding padding)
{
    return {rect.x, rect.y + padding.top, rect.width, rect.height - padding.top - padding.bottom};
}

} // namespace

CqRect CqVirtualScrollView::obtainClipRect()
{
    // Padding is cut off only in the direction that scrolls: left and right while the horizontal
    // bar is visible, top and bottom while the vertical one is. Otherwise children may paint into
    // it.
    CqRect clip = getContentRect();
    if (m_horizontalScrollBar->getVisible())
        clip = withoutSides(clip, m_scrollPadding);
    if (m_verticalScrollBar->getVisible())
        clip = withoutTopAndBottom(clip, m_scrollPadding);
    return clip;
}

CqRect CqVirtualScrollView::obtainContentScrollRect()
{
    return withoutSides(withoutTopAndBottom(getContentRect(), m_scrollPadding), m_scrollPadding);
}

CqRect CqVirtualScrollView::obtainSrcollRect()
{
    return withoutSides(withoutTopAndBottom(getRect(), m_scrollPadding), m_scrollPadding);
}

CqSize CqVirtualScrollView::obtainDisplayArea()
{
    const CqRect content = getContentRect();
    return {content.width, content.height};
}

// The whole content in the view's coordinates. In a view 200 high from y = 0, content of 1000
// scrolled by 150.6 gives y = -150 and a height of 1000. The clamps are needed because the sizes
// have 64 bits and a rectangle takes `int`. A direction that doesn't scroll keeps the view's own
// extent.
CqRect CqVirtualScrollView::obtainScrollContentRect()
{
    CqRect content = getContentRect();
    if (m_enableVerticalScrollBar && hasVerticalScrollBar()) {
        content.y = cqClampToInt(content.y - cqFloorToInt64(m_verticalScrollBar->getContentOffset()));
        content.height = cqClampToInt(m_contentHeight);
    }
    if (m_enableHorizontalScrollBar && hasHorizontalScrollBar()) {
        content.x = cqClampToInt(content.x - cqFloorToInt64(m_horizontalScrollBar->getContentOffset()));
        content.width = cqClampToInt(m_contentWidth);
    }
    return content;
}

// Layout.

void CqVirtualScrollView::customLayout()
{
    const CqRect content = getContentRect();
    const CqRect within = obtainContentScrollRect();
    m_contentView->setRect(content);
    bool isNew = placeBar(*m_horizontalScrollBar, m_enableHorizontalScrollBar && hasHorizontalScrollBar(),
                          {within.x, cqMaxY(within) - m_scrollBarWidth, within.width, m_scrollBarWidth},
                          m_resetContentOffsetX);
    // `|=` and not `||`: the second bar has to be placed even when the first has already turned
    // out to be new.
    isNew |= placeBar(*m_verticalScrollBar, m_enableVerticalScrollBar && hasVerticalScrollBar(),
                      {cqMaxX(within) - m_scrollBarWidth, within.y, m_scrollBarWidth, within.height},
                      m_resetContentOffsetY);

    // The bars settle their offsets first. What the delegate places then is laid out
    // after this.
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        child->layout();
    // The delegate hears of every layout that the view outlives, moved or not, since a new size
    // can bring other children into sight at the same offset.
    if (walk.isNodeAlive())
        contentOffsetChanged(CqEvent(), nullptr);
    // A bar can become needed while the pointer already rests on the view, when no enter event is
    // going to show it. Asked again whether the view is alive, as the delegate came in between.
    if (walk.isNodeAlive() && isNew)
        showBarsAsDue();
}

/// Whether the bar has just appeared.
bool CqVirtualScrollView::placeBar(CqScrollBar& bar, bool isNeeded, CqRect place, bool resetContentOffset)
{
    // Read before it is overwritten. A bar that is no longer needed keeps its offset unless a
    // reset is wanted, so the view can come back to the same place once the bar is needed again.
    const bool wasVisible = bar.getVisible();
    bar.setVisible(isNeeded);
    if (isNeeded)
        bar.setRect(place);
    else if (resetContentOffset)
        bar.setContentOffset(0.0);
    return isNeeded && !wasVisible;
}

// Bars.

void CqVirtualScrollView::setEnableHorizontalScrollBar(bool enable, bool resetContentOffset)
{
    if (std::exchange(m_enableHorizontalScrollBar, enable) == enable)
        return;
    if (!enable)
        m_horizontalScrollBar->hideScrollBar(false);
    m_resetContentOffsetX = resetContentOffset;
    markLayout();
}

void CqVirtualScrollView::setEnableVerticalScrollBar(bool enable, bool resetContentOffset)
{
    if (std::exchange(m_enableVerticalScrollBar, enable) == enable)
        return;
    if (!enable)
        m_verticalScrollBar->hideScrollBar(false);
    m_resetContentOffsetY = resetContentOffset;
    markLayout();
}

void CqVirtualScrollView::setAlwaysShowScrollBar(bool alwaysShow)
{
    m_alwaysShowScrollBar = alwaysShow;
    showBars(alwaysShow);
}

void CqVirtualScrollView::showBars(bool show)
{
    for (CqScrollBar* bar : {m_horizontalScrollBar, m_verticalScrollBar})
        if (show)
            bar->showScrollBar();
        else
            bar->hideScrollBar(false);
}

void CqVirtualScrollView::showBarsAsDue()
{
    showBars(m_alwaysShowScrollBar || isPointedAt());
}

template<class Action>
void CqVirtualScrollView::forBarsOnHover(Action action)
{
    if (m_alwaysShowScrollBar)
        return;
    const CqAlive<CqVirtualScrollView> self = this;
    if (m_enableVerticalScrollBar)
        action(*m_verticalScrollBar); // may delete the view
    if (self && m_enableHorizontalScrollBar)
        action(*m_horizontalScrollBar);
}

double CqVirtualScrollView::getHorizontalScrollBarScrollStepFactor() const
{
    return m_horizontalScrollBar->getScrollStepFactor();
}

void CqVirtualScrollView::setHorizontalScrollBarScrollStepFactor(double factor)
{
    m_horizontalScrollBar->setScrollStepFactor(factor);
}

double CqVirtualScrollView::getVerticalScrollBarScrollStepFactor() const
{
    return m_verticalScrollBar->getScrollStepFactor();
}

void CqVirtualScrollView::setVerticalScrollBarScrollStepFactor(double factor)
{
    m_verticalScrollBar->setScrollStepFactor(factor);
}

bool CqVirtualScrollView::getAutoJumpOut() const
{
    // One bar can speak for both, since the setter below gives them the same value.
    return m_verticalScrollBar->getAutoJumpOut();
}

void CqVirtualScrollView::setAutoJumpOut(bool autoJumpOut)
{
    m_horizontalScrollBar->setAutoJumpOut(autoJumpOut);
    m_verticalScrollBar->setAutoJumpOut(autoJumpOut);
}

void CqVirtualScrollView::setScrollBarColor(CqColor color)
{
    for (CqScrollBar* bar : {m_horizontalScrollBar, m_verticalScrollBar}) {
        if (!bar->isShowing())
            color.A = bar->getBackgroundColor().A;
        bar->setBackgroundColor(color);
    }
    invalidate();
}

void CqVirtualScrollView::setScrollBarSliderColor(CqColor color)
{
    for (CqScrollBar* bar : {m_horizontalScrollBar, m_verticalScrollBar}) {
        if (!bar->isShowing())
            color.A = bar->getSlider()->getColor().A;
        bar->getSlider()->setColor(color);
    }
    invalidate();
}

// Events.

void CqVirtualScrollView::turnWheel(CqEvent event)
{
    if (event.containsEventKey(CqEventKey::Ctrl))
        return; // zooms
    const bool isVertical = isWheelVertical(event);
    CqScrollBar* const bar = isVertical ? m_verticalScrollBar : m_horizontalScrollBar;
    const bool isEnabled = isVertical ? m_enableVerticalScrollBar : m_enableHorizontalScrollBar;
    if (!isEnabled || !bar->getVisible())
        return;
    // The bar is a child and goes with the view, so one guard covers both through the two calls
    // that may delete them.
    const CqAlive<CqScrollBar> life = bar;
    const CqAlive<CqControl> control = event.control;
    CqVirtualScrollViewDelegate* const delegate = getDelegate();
    if (delegate && !delegate->virtualScrollViewShouldTriggerScroll(this, isVertical))
        return;
    if (!life)
        return;
    if (m_alwaysShowScrollBar || isPointedAt())
        bar->showScrollBar();
    else // the view came under a resting pointer, and may not hear when that leaves
        bar->showScrollBarForMoment(control.get());
    if (!life)
        return;
    // The event is a copy that still holds the control's address from before those calls; the
    // guard gives null if the control is gone.
    event.control = control.get();
    bar->mouseWheel(event); // its own answer says who else hears of the event
}

// With both bars visible, turning the wheel scrolls up or down, and with Shift sideways. If only
// the horizontal bar is visible, the same turn scrolls sideways without Shift. A sideways turn
// goes to the horizontal bar unless Shift sends it to a visible vertical one. With no bar the
// answer is false, and `turnWheel` then stops at the horizontal bar, which isn't visible.
bool CqVirtualScrollView::isWheelVertical(const CqEvent& event) const
{
    const bool hasVertical = m_verticalScrollBar->getVisible();
    const bool hasHorizontal = m_horizontalScrollBar->getVisible();
    const bool isShift = event.containsEventKey(CqEventKey::Shift);
    if (event.getMouseWheelYDegree() != 0.0) {
        if (hasHorizontal && (isShift || !hasVertical))
            return false;
        if (hasVertical)
            return true;
    }
    return event.getMouseWheelXDegree() != 0.0 && hasVertical && isShift;
}

bool CqVirtualScrollView::isMouseWelcome(const CqEvent& event)
{
    const CqPoint point = event.getMousePoint();
    return m_restrictMouseActionInClipArea ? cqPointInRect(point, obtainClipRect()) : ptInRect(point);
}

// clang-format off
bool CqVirtualScrollView::shouldTriggerMouseDown(CqEvent event)        { return isMouseWelcome(event); }
bool CqVirtualScrollView::shouldTriggerMouseMove(CqEvent event)        { return isMouseWelcome(event); }
bool CqVirtualScrollView::shouldTriggerMouseEnter(CqEvent event)       { return isMouseWelcome(event); }
bool CqVirtualScrollView::shouldTriggerMouseDoubleClick(CqEvent event) { return isMouseWelcome(event); }
// clang-format on

// Painting.

namespace
{

/// Clips only while that is wanted: most children follow one of the same kind.
class Clipping
{
public:
    Clipping(CqPainter& painter, CqRect area) : m_painter(painter), m_area(area) {}
    // Undoes a clip that is still set, so that the saved state is matched by a restore and the
    // bars, painted after this object is gone, aren't clipped.
    ~Clipping() { set(false); }

    void set(bool isOn)
    {
        // Children that want clipping yes, yes, no cost one save and one restore; the second yes
        // returns here.
        if (std::exchange(m_isOn, isOn) == isOn)
            return;
        if (!isOn)
            return m_painter.restoreState();
        m_painter.saveState();
        m_painter.addRectanglePath(m_area);
        m_painter.clip();
    }

private:
    CqPainter& m_painter;
    const CqDoubleRect m_area;
    bool m_isOn = false;
};

void paintChild(CqObject& holder, CqObject& child, CqPaintConfig* config, CqRect dirty)
{
    const CqRect childDirty = holder.translateRectToChild(dirty, &child);
    if (child.inRect(childDirty))
        child.paint(config, childDirty);
}

} // namespace

void CqVirtualScrollView::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    const CqDoubleRect bounds = getBoundingRect();
    if (m_backgroundColor.A > 0.0) {
        painter->setColor(m_backgroundColor);
        painter->addRectanglePath(bounds);
        painter->fill();
    }
    if (getShowBorder()) {
        painter->setColor(getBorderColor());
        painter->addRectanglePath(bounds);
        painter->stroke();
    }
    paintContent(*painter, config, dirty);
    // Bars that come and go with the pointer are painted into a window only; a picture made for
    // anything else has them just when they always show.
    if (!m_alwaysShowScrollBar && !config->isForWindow())
        return;
    for (CqScrollBar* bar : {m_horizontalScrollBar, m_verticalScrollBar})
        paintChild(*this, *bar, config, dirty);
}

void CqVirtualScrollView::paintContent(CqPainter& painter, CqPaintConfig* config, CqRect dirty)
{
    Clipping clipping(painter, obtainClipRect());
    const auto paintChildrenOf = [&](CqObject& holder, CqRect seen) {
        CqChildWalk walk(holder, holder.getChildren());
        while (CqObject* child = walk.next()) {
            // The content view's children get their turn as a group of their own, and the bars
            // follow in `paint`, above the content and free of this clip. Painting them here would
            // do it twice.
            if (child == m_contentView || child == m_horizontalScrollBar || child == m_verticalScrollBar)
                continue;
            CqVirtualScrollViewDelegate* const delegate = getDelegate();
            // The question is put anew for each child, and without a delegate nothing is clipped.
            clipping.set(delegate && delegate->shouldClipInScrollArea(this, child));
            paintChild(holder, *child, config, seen);
        }
    };
    // The content view's children come first, so the view's own lie above them. The dirty
    // rectangle is turned into the content view's coordinates here and into each child's by
    // `paintChild`.
    if (m_contentView->getVisible())
        paintChildrenOf(*m_contentView, translateRectToChild(dirty, m_contentView));
    paintChildrenOf(*this, dirty);
}
