#pragma once

#include "foundation/CqAlive.h"
#include "scene/CqObject.h"

class CqPainter;
class CqScrollBar;
class CqScrollContentView;
class CqVirtualScrollViewDelegate;

/// Scrolls a content that isn't there. It only knows how wide and high that would be,
/// and tells its delegate where it stands; the delegate places what is visible within
/// the content view. So it costs the same whatever the length; see `CqEqualRows`.
///
/// The bars show while the pointer is over the view, or always. One that the wheel turns
/// before the view has heard of the pointer shows for a moment. The wheel turns the
/// vertical bar where there is one, with Shift the horizontal one; with Ctrl it is left to
/// others. Bars lie over the content: leave them room.
class CQ_API CqVirtualScrollView : public CqObject
{
public:
    CqVirtualScrollView();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;
    bool shouldTriggerMouseDown(CqEvent event) override;
    bool shouldTriggerMouseMove(CqEvent event) override;
    bool shouldTriggerMouseEnter(CqEvent event) override;
    bool shouldTriggerMouseDoubleClick(CqEvent event) override;

protected:
    /// Tells the delegate, which may delete the view. `bar` is the one that moved, null
    /// after a layout.
    virtual void contentOffsetChanged(CqEvent event, CqScrollBar* bar);

public:
    /// A bar shows where it is enabled and the content needs it. With `resetContentOffset`
    /// a content without its bar goes back to its start.
    virtual void setEnableHorizontalScrollBar(bool enable, bool resetContentOffset);
    virtual void setEnableVerticalScrollBar(bool enable, bool resetContentOffset);
    virtual void setContentHeight(std::int64_t height);
    virtual void setContentWidth(std::int64_t width);
    /// Around the bars, and around what is visible of the content.
    virtual void setScrollPadding(CqPadding padding);
    virtual void setAlwaysShowScrollBar(bool alwaysShow);
    /// These tell the delegate at once. Offsets stay within the content, which new data change at
    /// the next layout: lay the page out first.
    virtual void setContentOffsetX(std::int64_t offset);
    virtual void setContentOffsetY(std::int64_t offset);

    CqVirtualScrollViewDelegate* getDelegate() const { return m_delegate.get(); }
    /// Not owned.
    void setDelegate(CqVirtualScrollViewDelegate* delegate);
    /// Add what is visible here.
    CqScrollContentView* getContentView() const { return m_contentView; }
    CqScrollBar* getHorizontalScrollBar() const { return m_horizontalScrollBar; }
    CqScrollBar* getVerticalScrollBar() const { return m_verticalScrollBar; }

    bool getEnableHorizontalScrollBar() const { return m_enableHorizontalScrollBar; }
    bool getEnableVerticalScrollBar() const { return m_enableVerticalScrollBar; }
    long long getContentHeight() const { return m_contentHeight; }
    long long getContentWidth() const { return m_contentWidth; }
    CqPadding getScrollPadding() const { return m_scrollPadding; }
    bool getAlwaysShowScrollBar() const { return m_alwaysShowScrollBar; }
    /// Of both bars.
    int getScrollBarWidth() const { return m_scrollBarWidth; }
    /// Whether presses and moves outside the clip area are left to others.
    bool getRestrictMouseActionInClipArea() const { return m_restrictMouseActionInClipArea; }
    void setRestrictMouseActionInClipArea(bool restrict) { m_restrictMouseActionInClipArea = restrict; }

    long long getContentOffsetX();
    long long getContentOffsetY();
    double getContentOffsetXPercentage();
    double getContentOffsetYPercentage();
    // These tell the delegate at the next layout. Without a bar they do nothing. After new data, lay the page out
    // first, as above: they count from the length of the last layout.
    void updateContentOffsetXPercentage(double percentage);
    void updateContentOffsetYPercentage(double percentage);
    /// Follows another view, to the same part of the way, and shows it.
    void linkedScroll(double ratio, bool isVertical);

    double getHorizontalScrollBarScrollStepFactor() const;
    void setHorizontalScrollBarScrollStepFactor(double factor);
    double getVerticalScrollBarScrollStepFactor() const;
    void setVerticalScrollBarScrollStepFactor(double factor);
    /// Of both bars; see `CqScrollBar`.
    bool getAutoJumpOut() const;
    void setAutoJumpOut(bool autoJumpOut);
    /// Of both tracks. Hidden bars stay hidden.
    void setScrollBarColor(CqColor color);
    void setScrollBarSliderColor(CqColor color);

    /// Whether the content needs a bar, enabled or not.
    bool hasHorizontalScrollBar();
    bool hasVerticalScrollBar();
    bool hasScrollBars();

    /// Where clipped objects are seen.
    CqRect obtainClipRect();
    /// The content rectangle within the scroll padding.
    CqRect obtainContentScrollRect();
    /// The same of the whole view, in its parent's coordinates.
    CqRect obtainSrcollRect();
    CqSize obtainDisplayArea();
    /// All of the content, most of which lies outside the view.
    CqRect obtainScrollContentRect();

protected:
    void setupCallbacks();

private:
    static const CqFields<CqVirtualScrollView>& fields();

    CqScrollBar* addBar(bool isVertical);
    bool placeBar(CqScrollBar& bar, bool isNeeded, CqRect place, bool resetContentOffset);
    void showBars(bool show);
    void showBarsAsDue();
    template<class Action>
    void forBarsOnHover(Action action);

    void turnWheel(CqEvent event);
    bool isWheelVertical(const CqEvent& event) const;
    bool isMouseWelcome(const CqEvent& event);
    void paintContent(CqPainter& painter, CqPaintConfig* config, CqRect dirty);

    CqAlive<CqVirtualScrollViewDelegate> m_delegate;
    CqScrollContentView* m_contentView; ///< a child, like the bars
    CqScrollBar* m_horizontalScrollBar;
    bool m_enableHorizontalScrollBar = true;
    bool m_resetContentOffsetX = true;
    CqScrollBar* m_verticalScrollBar;
    bool m_enableVerticalScrollBar = true;
    bool m_resetContentOffsetY = true;
    long long m_contentHeight = 0;
    long long m_contentWidth = 0;
    CqPadding m_scrollPadding;
    int m_scrollBarWidth = 10;
    bool m_alwaysShowScrollBar = false;
    bool m_restrictMouseActionInClipArea = false;
};
