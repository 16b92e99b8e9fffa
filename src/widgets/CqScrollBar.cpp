/*
 * Turns a content size and an offset into a slider on a track, and turns dragging, wheel and track
 * presses back into an offset. Setters store the bounded offset and ask for a layout; layout and
 * input both end in moveSlider, which stores the offset and calls the scroll callback. That
 * callback may delete the bar, so code that goes on after a move watches itself through CqAlive.
 * Positions are computed as if the bar were vertical and swapped on the way in and out. Timers
 * repeat track presses, hold back the wheel at the end of the way, and fade the bar.
 */
#include "widgets/CqScrollBar.h"

#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "host/CqTimer.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/CqShape.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

constexpr double minSliderLength = 10.0; // pixels
constexpr double wheelStep = 10.0;       // of the content, for each degree

// Milliseconds.
constexpr int firstRepetition = 500; // of a page, while the track is pressed
constexpr int nextRepetition = 50;
constexpr int jumpOutDelay = 600;
constexpr int hideDelay = 500;
constexpr int fadeInterval = 30;

// What each tick takes off the alphas.
constexpr double sliderFadeStep = 0.2;
constexpr double trackFadeStep = 0.1;

/// Within 0 and `end`, and 0 for what is no number.
double bound(double value, double end)
{
    // A negative end, as from a content shorter than the bar, gives 0 as well.
    return value > 0.0 ? std::max(0.0, std::min(value, end)) : 0.0;
}

bool isLeftButton(const CqEvent& event)
{
    return event.containsEventKey(CqEventKey::LeftButton);
}

} // namespace

CqScrollBar::CqScrollBar()
    : m_slider(new CqScrollBarSlider),
      m_fadeTimer(cqCreateTimer()),
      m_repeatTimer(cqCreateTimer()),
      m_jumpOutTimer(cqCreateTimer()),
      m_hideTimer(cqCreateTimer())
{
    m_backgroundColor = cqTrackColor;
    m_slider->setColor({209, 209, 214, 1.0});
    addChild(m_slider);
    // The slider has to exist by now, as this call sets its padding.
    CqScrollBar::setIsVertical(true);
    parts().fixed(m_slider, "m_slider").wired([this] { endTrackPress(); });
    setupCallbacks();
}

CqScrollBar::~CqScrollBar() = default;

void CqScrollBar::setupCallbacks()
{
    // The fade timer ticks until fade stops it. The hide and jump-out timers stop themselves at
    // their first tick, so each start counts once.
    m_fadeTimer->setTimerFunc([this](CqTimer*) { fade(); });
    m_hideTimer->setTimerFunc([this](CqTimer* timer) {
        timer->stop();
        hideScrollBar(true);
    });
    m_repeatTimer->setTimerFunc([this](CqTimer*) { repeatTrackPress(); });
    m_jumpOutTimer->setTimerFunc([this](CqTimer* timer) {
        timer->stop();
        m_isJumpOutPending = false;
    });

    using Type = CqEventResponderType;
    m_slider->registerEventResponder(Type::MouseDragging, [this](CqEvent event) {
        dragSlider(event);
        return false;
    });
    m_slider->registerEventResponder(Type::MouseDrop, [this](CqEvent event) { return dropSlider(event); });
    registerEventResponder(Type::MouseWheel, [this](CqEvent event) { return turnWheel(event); });
    registerEventResponder(Type::MouseDown, [this](CqEvent event) { return pressTrack(event); });
    registerEventResponder(Type::MouseUp, [this](CqEvent event) { return releaseTrack(event); });
    // It comes in place of the second release.
    registerEventResponder(Type::MouseDoubleClick, [this](CqEvent event) { return releaseTrack(event); });
}

// Text.

const CqFields<CqScrollBar>& CqScrollBar::fields()
{
    static const CqFields<CqScrollBar> rows{
        {"m_slider", &CqScrollBar::m_slider},
        {"m_isVertical", &CqScrollBar::m_isVertical},
        {"m_contentSize", &CqScrollBar::m_contentSize},
        {"m_contentOffset", &CqScrollBar::m_contentOffset},
        {"m_scrollRatio", &CqScrollBar::m_scrollRatio},
        {"m_scrollStepFactor", &CqScrollBar::m_scrollStepFactor},
        {"m_isDraggingSlider", &CqScrollBar::m_isDraggingSlider},
        {"m_mouseOffsetOnSlider", &CqScrollBar::m_mouseOffsetOnSlider},
        {"m_autoJumpOut", &CqScrollBar::m_autoJumpOut},
    };
    return rows;
}

void CqScrollBar::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqScrollBar::customSerializeTypeID()
{
    return "CqScrollBar";
}

bool CqScrollBar::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    // The bar may be gone after the read, and then no member can be touched.
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    m_isDraggingSlider = false; // the text is of another moment
    if (m_slider->getVisible())
        m_slider->setActualRect({}); // or the layout finds it at the end, and leaves an offset beyond that
    markLayout();
    return isComplete;
}

// Directions: everything below counts x across the bar and y along it.

CqPoint CqScrollBar::obtainPoint(CqPoint point) const
{
    // The swap is its own reverse, so the same function leads into the bar's directions and back:
    // (7, 40) becomes (40, 7) and then (7, 40) again.
    return m_isVertical ? point : CqPoint(point.y, point.x);
}

CqRect CqScrollBar::obtainRect(CqRect rect) const
{
    return m_isVertical ? rect : CqRect(rect.y, rect.x, rect.height, rect.width);
}

CqDoubleRect CqScrollBar::obtainDoubleRect(CqDoubleRect rect) const
{
    return m_isVertical ? rect : CqDoubleRect(rect.y, rect.x, rect.height, rect.width);
}

void CqScrollBar::setIsVertical(bool isVertical)
{
    m_isVertical = isVertical;
    m_slider->setPadding(isVertical ? CqPadding(0, 0, 1, 1) : CqPadding(1, 1, 0, 0));
    invalidate();
}

/// Of what is visible.
int CqScrollBar::obtainLength()
{
    return obtainRect(getContentRect()).height;
}

// The content.

void CqScrollBar::registerScroll(ScrollCallback callback)
{
    m_scrollCallback = std::move(callback);
}

void CqScrollBar::setContentSize(long long size)
{
    if (m_contentSize == size)
        return;
    m_contentSize = size;
    // A smaller content may end before the offset. The layout is asked for even if the offset
    // stays, since the slider's length changes.
    setContentOffset(m_contentOffset);
    setRequireToVerifyLayout(true);
}

void CqScrollBar::setContentOffset(double offset)
{
    // A content of 1000 in a bar of 200 ends at 800. The callback isn't called here; it hears of
    // the change when the layout moves the slider.
    offset = bound(offset, static_cast<double>(m_contentSize - obtainLength()));
    if (offset == m_contentOffset)
        return;
    m_contentOffset = offset;
    setRequireToVerifyLayout(true);
}

double CqScrollBar::getContentOffsetPercentage()
{
    const long long range = m_contentSize - obtainLength();
    // A fraction, not hundredths: 400 of 800 gives 0.5.
    return range > 0 ? m_contentOffset / static_cast<double>(range) : 0.0;
}

void CqScrollBar::setContentOffsetPercentage(double percentage)
{
    setContentOffset(static_cast<double>(m_contentSize - obtainLength()) * percentage);
}

// The slider.

void CqScrollBar::customLayout()
{
    const CqRect content = obtainRect(getContentRect());
    const double sliderLength = obtainSliderLength(content.height);
    const double way = content.height - sliderLength;
    // A content that fits has no slider, and in a bar of 10 pixels or less even the shortest
    // slider has no way to go.
    const bool canScroll = sliderLength > 0.0 && way > 0.0;
    m_slider->setVisible(canScroll);
    m_scrollRatio = 1.0;
    if (!canScroll)
        return;
    const double range = static_cast<double>(m_contentSize - content.height);
    // Content for each pixel of the way. For 1000 in a bar of 200 the slider is 40 long, the way
    // 160 and the ratio 800 / 160 = 5, so an offset of 400 puts the slider at 80.
    m_scrollRatio = range / way;
    // The offset stays what was set: counted back from the slider it would drift.
    const double offset = bound(m_contentOffset, range);
    const double position = bound(offset / m_scrollRatio, way);
    moveSlider(obtainDoubleRect({0.0, position, static_cast<double>(content.width), sliderLength}), offset,
               CqEvent());
}

/// 0 for a content that fits.
double CqScrollBar::obtainSliderLength(int length) const
{
    // Past this check the content is at least as long as the bar, so the division below never
    // meets zero.
    if (length <= 0 || m_contentSize < length)
        return 0.0;
    // A content of 100000 in a bar of 200 would give 0.4 pixels and gets 10. The cast comes first,
    // as the product could overflow an int.
    return std::max(minSliderLength, static_cast<double>(length) * length / m_contentSize);
}

bool CqScrollBar::updateSlider(CqDoubleRect rect, CqEvent event)
{
    // At the end of the way, rounding would count a pixel more than there is.
    const double range = static_cast<double>(m_contentSize - obtainLength());
    return moveSlider(rect, bound(obtainDoubleRect(rect).y * m_scrollRatio, range), event);
}

bool CqScrollBar::moveSlider(CqDoubleRect rect, double offset, const CqEvent& event)
{
    // Nobody is called for a slider that stays. This also ends the round of a callback that sets
    // the same offset again and the layout that follows.
    if (m_slider->getActualRect() == rect)
        return false;
    // Both places need painting, the one it leaves and the one it reaches.
    m_slider->invalidate();
    m_slider->setActualRect(rect);
    m_slider->invalidate();
    m_contentOffset = offset;
    // The copy keeps the function alive while it runs, even if it registers another or deletes the
    // bar. No member may be touched after the call.
    if (const ScrollCallback callback = m_scrollCallback)
        callback(offset, event);
    return true;
}

bool CqScrollBar::moveSliderAlong(double position, const CqEvent& event)
{
    if (!m_slider->getVisible())
        return false; // everything fits
    CqDoubleRect rect = obtainDoubleRect(m_slider->getActualRect());
    // A move past the end becomes a move to the end; from there the next one reports false.
    rect.y = bound(position, obtainLength() - rect.height);
    return updateSlider(obtainDoubleRect(rect), event);
}

// The track.

bool CqScrollBar::scroll(CqPoint point, CqEvent event)
{
    // One slider length is one visible length of content: 40 pixels at a ratio of 5 are 200. A
    // slider held at its shortest length moves the content further than that.
    const CqDoubleRect slider = obtainDoubleRect(m_slider->getActualRect());
    if (point.y > slider.y + slider.height)
        return moveSliderAlong(slider.y + slider.height, event);
    if (point.y < slider.y)
        return moveSliderAlong(slider.y - slider.height, event);
    return false;
}

bool CqScrollBar::pressTrack(const CqEvent& event)
{
    if (!isLeftButton(event))
        return true;
    const CqAlive<CqScrollBar> self = this;
    // The callback may delete the bar or the control, so both are watched across the scroll.
    const CqAlive<CqControl> control = event.control;
    m_isTrackPressed = true;
    m_pressPoint = obtainPoint(event.getMousePoint());
    // Taken before the scroll moves the slider, and kept for a drag that may follow.
    m_grip = m_pressPoint.y - obtainDoubleRect(m_slider->getActualRect()).y;
    scroll(m_pressPoint, event);
    if (self && m_isTrackPressed)
        m_repeatTimer->start(firstRepetition, control.get());
    return false;
}

bool CqScrollBar::releaseTrack(const CqEvent& event)
{
    if (!isLeftButton(event))
        return true;
    endTrackPress();
    return false;
}

void CqScrollBar::endTrackPress()
{
    m_isTrackPressed = false;
    m_repeatTimer->stop();
}

/// Until the slider is where the pointer presses.
void CqScrollBar::repeatTrackPress()
{
    // The timer is started anew each time because the waits differ: 500 ms before the first
    // repetition, 50 before the later ones.
    m_repeatTimer->stop();
    const CqAlive<CqScrollBar> self = this;
    if (m_isTrackPressed) {
        CqEvent event;
        event.control = m_repeatTimer->getTimerOwner();
        const bool hasMoved = scroll(m_pressPoint, event);
        if (!self)
            return;
        // The press point is swapped back to suit the slider's rectangle. With a slider 40 long at
        // 0, a press at 150 moves it to 40 at once, then to 80 and 120, where it covers the point
        // and the repetition ends.
        m_isTrackPressed &= hasMoved && !cqPointInRect(obtainPoint(m_pressPoint), m_slider->getRect());
    }
    // Repainting may delete the bar too, hence the second look at self.
    repaint();
    if (self && m_isTrackPressed)
        m_repeatTimer->start(nextRepetition);
}

// Dragging the slider.

void CqScrollBar::dragSlider(const CqEvent& event)
{
    if (!isLeftButton(event))
        return;
    // Otherwise the timer would go on moving the slider against the pointer.
    endTrackPress();
    // A fast pointer is far away by the first of these events.
    if (!std::exchange(m_isDraggingSlider, true))
        m_mouseOffsetOnSlider = m_grip;
    // The slider moves under the pointer, so only the bar's coordinates give a steady position.
    // Gripped 15 from its start, with the pointer at 95, it goes to 80.
    const CqPoint point = m_slider->translatePointToParent(event.getMousePoint(), this);
    moveSliderAlong(obtainPoint(point).y - m_mouseOffsetOnSlider, event);
}

bool CqScrollBar::dropSlider(const CqEvent& event)
{
    if (!isLeftButton(event))
        return true;
    m_isDraggingSlider = false;
    return false;
}

// The wheel.

bool CqScrollBar::turnWheel(const CqEvent& event)
{
    // The step below divides by the content size.
    if (m_contentSize < 1 || event.containsEventKey(CqEventKey::Ctrl)) // which zooms
        return true;
    endTrackPress();
    const double vertical = event.getMouseWheelYDegree();
    const double degree = vertical != 0.0 ? vertical : event.getMouseWheelXDegree();
    if (std::fabs(degree) < cqTolerance)
        return true;

    const CqDoubleRect slider = obtainDoubleRect(m_slider->getActualRect());
    const double factor = m_scrollStepFactor > 0.0 ? m_scrollStepFactor : 1.0;
    // In pixels of the slider: 15 degrees at a content of 1000, a bar of 200, a slider of 40 and a
    // factor of 1 give 15 * 10 / 1000 * 160 = 24. Positive degrees move it back.
    double step = degree * wheelStep * factor / m_contentSize * (obtainLength() - slider.height);
    if (step == 0.0)
        step = degree < 0.0 ? -1.0 : 1.0;

    const CqAlive<CqScrollBar> self = this;
    const CqAlive<CqControl> control = event.control;
    const bool hasMoved = moveSliderAlong(slider.y - step, event);
    if (!self)
        return false;
    if (!m_autoJumpOut)
        return false;
    // At the end of the way the wheel is held back until 600 ms after the last movement, and only
    // then is the answer true. Each movement starts the wait anew.
    if (!hasMoved)
        return !isJumpOutPending();
    m_isJumpOutPending = true;
    m_jumpOutTimer->start(jumpOutDelay, control.get());
    return false;
}

/// A timer whose control has gone never ends the wait.
bool CqScrollBar::isJumpOutPending() const
{
    return m_isJumpOutPending && m_jumpOutTimer->getTimerOwner();
}

// Events.

bool CqScrollBar::shouldForwardEventToNeighbors(CqEvent)
{
    return false;
}

// Showing and hiding. Timers start last: they ask the host for the window, and it may
// delete anybody then.

void CqScrollBar::showScrollBar()
{
    if (!getVisible())
        return;
    // Either timer could hide the bar again right after it was shown.
    m_fadeTimer->stop();
    m_hideTimer->stop();
    m_isShowing = true;
    setOpacity(1.0, 1.0);
}

void CqScrollBar::hideScrollBar(bool animated)
{
    if (!getVisible())
        return;
    m_hideTimer->stop();
    m_isShowing = false;
    if (animated && m_fadeTimer->getTimerOwner())
        return m_fadeTimer->start(fadeInterval);
    m_fadeTimer->stop();
    setOpacity(0.0, 0.0);
}

void CqScrollBar::showScrollBarForMoment(CqControl* control)
{
    if (!getVisible())
        return;
    // This comes first: when the hide timer ends, hideScrollBar fades only if the fade timer has
    // an owner, and otherwise the bar vanishes at once.
    setTimerOwner(control);
    showScrollBar();
    if (control)
        m_hideTimer->start(hideDelay, control);
    else
        hideScrollBar(false);
}

void CqScrollBar::setTimerOwner(CqControl* control)
{
    m_fadeTimer->stop(); // it would tick on, unheard
    m_fadeTimer->setTimerOwner(control);
}

void CqScrollBar::fade()
{
    const double track = std::max(0.0, m_backgroundColor.A - trackFadeStep);
    // From full opacity the track takes about ten ticks, or 300 ms, and the slider about five. The
    // track is the slower, so its end stops the timer for both.
    if (track == 0.0)
        m_fadeTimer->stop();
    setOpacity(std::max(0.0, m_slider->m_color.A - sliderFadeStep), track);
    repaint();
}

/// Not through the setters: they ignore the last step, which is tiny.
void CqScrollBar::setOpacity(double slider, double track)
{
    m_slider->m_color.A = slider;
    m_backgroundColor.A = track;
    invalidate();
}

// Makes the bar transparent while the action runs, without asking for a repaint. Alphas that the
// action sets are overwritten by the former ones.
void CqScrollBar::doHidden(const std::function<void()>& action)
{
    const CqAlive<CqScrollBar> self(this);
    const double slider = std::exchange(m_slider->m_color.A, 0.0);
    const double track = std::exchange(m_backgroundColor.A, 0.0);
    action();
    if (!self)
        return;
    m_slider->m_color.A = slider;
    m_backgroundColor.A = track;
}

// Painting.

void CqScrollBar::paint(CqPaintConfig* config, CqRect dirty)
{
    // The layout hides the slider where there is nothing to scroll, and the track goes with it.
    if (!m_slider->getVisible())
        return;
    if (m_backgroundColor.A > 0.0) {
        CqScopedPainter painter(config, this);
        painter->setColor(m_backgroundColor);
        cqAddPill(*painter, getBoundingRect());
        painter->fill();
    }
    // Painted after the track, to lie on top of it.
    m_slider->paint(config, translateRectToChild(dirty, m_slider));
}
