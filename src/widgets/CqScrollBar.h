#pragma once

#include "scene/CqObject.h"

#include <functional>
#include <memory>

class CqControl;
class CqScrollBarSlider;
class CqTimer;

/// A scroll bar that is drawn within a diagram.
///
/// It knows how long a content is and how far it is scrolled, and moves nothing but
/// its slider: whoever has the content is told by the callback. The content's visible
/// length is that of the bar. A press on the track scrolls by pages for as long as it
/// is held, the wheel by notches.
///
/// A hidden bar is transparent, but there: it takes the events over it.
class CQ_API CqScrollBar : public CqObject
{
public:
    /// Its result doesn't matter.
    using ScrollCallback = std::function<bool(double offset, CqEvent event)>;

    /// Vertical, and shown.
    CqScrollBar();
    ~CqScrollBar() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// Places the slider, and tells the callback when that has moved it.
    void customLayout() override;
    /// Never: what lies beneath a bar isn't meant.
    bool shouldForwardEventToNeighbors(CqEvent event) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Told of each move of the slider: by the user with the event, by a layout with an
    /// empty one.
    void registerScroll(ScrollCallback callback);

    CqScrollBarSlider* getSlider() const { return m_slider; }
    bool getIsVertical() const { return m_isVertical; }
    void setIsVertical(bool isVertical);

    // Setting these moves the slider at the next layout.

    long long getContentSize() const { return m_contentSize; }
    void setContentSize(long long size);
    double getContentOffset() const { return m_contentOffset; }
    /// Brought into the range from 0 to where the content's end shows.
    void setContentOffset(double offset);
    /// From 0 at the start to 1 at the end; 0 for a content that fits.
    double getContentOffsetPercentage();
    void setContentOffsetPercentage(double percentage);

    /// Multiplies what a notch of the wheel scrolls. 0 and less count as 1.
    double getScrollStepFactor() const { return m_scrollStepFactor; }
    void setScrollStepFactor(double factor) { m_scrollStepFactor = factor; }
    /// Whether the wheel goes on to what is around when the bar has stood at an end for
    /// a while. Else it ends here.
    bool getAutoJumpOut() const { return m_autoJumpOut; }
    void setAutoJumpOut(bool autoJumpOut) { m_autoJumpOut = autoJumpOut; }

    // Showing and hiding; an invisible bar stays as it is. What starts a timer asks the
    // host for its window, which may delete the bar.

    void showScrollBar();
    /// Fades when `animated`, which takes a third of a second and a timer owner; without
    /// one it is gone at once.
    void hideScrollBar(bool animated);
    /// Shows the bar and lets it fade half a second after the last such call.
    void showScrollBarForMoment(CqControl* control);
    bool isShowing() const { return m_isShowing; }
    /// Runs `action`, which may write or paint the bar, as if it were hidden. Nothing repaints.
    void doHidden(const std::function<void()>& action);
    /// On whose window the bar fades. Ends a fade that is under way: show or hide the bar
    /// next.
    void setTimerOwner(CqControl* control);

protected:
    void setupCallbacks();

    // Between the bar's coordinates and those with x across the bar and y along it. Both
    // ways are the same.

    CqPoint obtainPoint(CqPoint point) const;
    CqRect obtainRect(CqRect rect) const;
    CqDoubleRect obtainDoubleRect(CqDoubleRect rect) const;

    /// Moves the slider, scrolls by that and tells the callback, which may delete the
    /// bar. False when the slider is there already.
    bool updateSlider(CqDoubleRect rect, CqEvent event);
    /// One page towards a point, which has x across the bar. False when the slider is
    /// there, or can't go on.
    bool scroll(CqPoint point, CqEvent event);

private:
    static const CqFields<CqScrollBar>& fields();

    int obtainLength();
    double obtainSliderLength(int length) const;
    bool moveSlider(CqDoubleRect rect, double offset, const CqEvent& event);
    bool moveSliderAlong(double position, const CqEvent& event);

    bool pressTrack(const CqEvent& event);
    bool releaseTrack(const CqEvent& event);
    void endTrackPress();
    void repeatTrackPress();
    void dragSlider(const CqEvent& event);
    bool dropSlider(const CqEvent& event);
    bool turnWheel(const CqEvent& event);
    bool isJumpOutPending() const;

    void fade();
    void setOpacity(double slider, double track);

    CqScrollBarSlider* m_slider; ///< a child
    bool m_isVertical = true;
    long long m_contentSize = 0;
    double m_contentOffset = 0.0;
    double m_scrollRatio = 1.0; ///< how far the content goes when the slider goes 1
    double m_scrollStepFactor = 1.0;
    bool m_isDraggingSlider = false;
    double m_mouseOffsetOnSlider = -1.0; ///< where it was grabbed, from its start
    bool m_isShowing = true;
    bool m_isTrackPressed = false;
    CqPoint m_pressPoint; ///< x across the bar
    ScrollCallback m_scrollCallback;
    bool m_autoJumpOut = false;
    bool m_isJumpOutPending = false;
    std::unique_ptr<CqTimer> m_fadeTimer;
    std::unique_ptr<CqTimer> m_repeatTimer;
    std::unique_ptr<CqTimer> m_jumpOutTimer;
    std::unique_ptr<CqTimer> m_hideTimer;
    double m_grip = 0.0; ///< where the bar was pressed, from the start of the slider
};
