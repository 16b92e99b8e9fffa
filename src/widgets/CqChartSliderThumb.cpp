/*
 * Handles a draggable disc that asks to be moved but doesn't move itself. A press stores the point
 * inside the thumb, and a drag passes the x it leads to on to the move callback. The owner answers
 * through `setVal` and `setPosition`, which report what changed. The layout works out the centre
 * and radius that both the hit test and the painting use, so nothing is painted before the first
 * layout.
 */
#include "widgets/CqChartSliderThumb.h"

#include "foundation/CqChartColors.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"

#include <cmath>

namespace
{

constexpr CqColor highlightedBorderColor{0, 162, 232, 1.0};
constexpr CqColor plainBorderColor = cqCaptionColor;
constexpr double borderWidth = 2.0; // pixels; the disc covers the inner half

} // namespace

CqChartSliderThumb::CqChartSliderThumb()
{
    setColor({255, 255, 255, 1.0});
    setHighlightable(true);
    setShowBorder(true);
    registerEventResponder(CqEventResponderType::MouseDown,
                           [this](const CqEvent& event) { return !pressed(event); });
}

void CqChartSliderThumb::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    serializeDouble("m_val", m_val);
}

std::string CqChartSliderThumb::customSerializeTypeID()
{
    return "CqChartSliderThumb";
}

bool CqChartSliderThumb::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    double value = 0.0;
    if (hasDiedInRead() || !deserializeDouble("m_val", value))
        return false;
    // A value that isn't finite is passed over, and the thumb keeps the one it has. `setVal` may
    // delete the thumb, so only a local is used after it.
    if (std::isfinite(value))
        setVal(value);
    return isComplete;
}

// Value and position.

void CqChartSliderThumb::setVal(double value)
{
    // Without a callback, `m_valueReported` stays false, so a callback registered later hears even
    // an unchanged value.
    if (value == m_val && m_valueReported)
        return;
    m_val = value;
    if (const auto callback = m_onValueUpdateCallback) {
        // Set before the call: the callback may delete the thumb, or set the same value again,
        // which then ends at the test above.
        m_valueReported = true;
        callback();
    }
}

void CqChartSliderThumb::setPosition(int x)
{
    CqRect rect = getRect();
    if (rect.x == x)
        return;
    rect.x = x;
    setRect(rect);
    if (const auto callback = m_onPositionUpdateCallback)
        callback();
}

void CqChartSliderThumb::registerMoveCallback(std::function<void(CqChartSliderThumb*, int)> callback)
{
    m_moveCallback = std::move(callback);
}

void CqChartSliderThumb::registerOnValueUpdateCallback(std::function<void()> callback)
{
    m_onValueUpdateCallback = std::move(callback);
}

void CqChartSliderThumb::registerOnPositionUpdateCallback(std::function<void()> callback)
{
    m_onPositionUpdateCallback = std::move(callback);
}

// The mouse.

/// The slider's own responder is to miss a press that the thumb takes.
bool CqChartSliderThumb::pressed(const CqEvent& event)
{
    if (!event.containsEventKey(CqEventKey::LeftButton))
        return false;
    m_mouseDownPoint = event.getMousePoint();
    return true;
}

bool CqChartSliderThumb::shouldForwardEventToNeighbors(CqEvent)
{
    return false;
}

bool CqChartSliderThumb::customMouseDown(CqEvent event, bool& route)
{
    bringToFront();
    return CqChartSelectableObject::customMouseDown(event, route);
}

bool CqChartSliderThumb::customMouseDragging(CqEvent event, bool&)
{
    const auto callback = m_moveCallback;
    // A thumb at 45 that was pressed at 8 and now has the pointer at 14 asks for 51. Once it is
    // there, the pointer is at 8 again and the sum is still 51. The thumb may be gone after the
    // call.
    if (callback && event.containsEventKey(CqEventKey::LeftButton))
        callback(this, getRect().x + event.getMousePoint().x - m_mouseDownPoint.x);
    return false;
}

bool CqChartSliderThumb::ptInRect(CqPoint point)
{
    // A hidden thumb takes no press, though it remains a child of the slider.
    return getVisible() && std::hypot(double(point.x) - m_center.x, double(point.y) - m_center.y) <= m_radius;
}

// Looks.

void CqChartSliderThumb::highlightChanged()
{
    setBorderColor(getHighlighted() ? highlightedBorderColor : plainBorderColor);
    invalidate();
}

void CqChartSliderThumb::customLayout()
{
    const CqRect content = getContentRect();
    m_center = {content.width / 2, content.height / 2};
    // One pixel less than half the width leaves room for the border's outer half: at a width of
    // 20, the radius is 9 and the border reaches 10.
    m_radius = content.width / 2 - 1;
}

void CqChartSliderThumb::paint(CqPaintConfig* config, CqRect)
{
    if (m_radius <= 0.0)
        return;
    CqScopedPainter painter(config, this);
    painter->joinCircleArcPath(m_center.x, m_center.y, m_radius, 0.0, 360.0);
    if (getShowBorder()) {
        painter->setLineWidth(borderWidth);
        // The highlight shows in a window only; other output gets the plain border.
        painter->setColor(getHighlighted() && !config->isForWindow() ? plainBorderColor : getBorderColor());
        // Keeps the path, which the fill below needs again. Filling last is what covers the inner
        // half of the border.
        painter->strokePreserve();
    }
    painter->setColor(getColor());
    painter->fill();
}
