#pragma once

#include "scene/CqChartSelectableObject.h"

#include <functional>

/// Which of a slider's thumbs.
enum class CqChartSliderThumbType : int
{
    ValThumb = 0,
    MinThumb = 1,
    MaxThumb = 2,
};

/// A disc of a `CqChartSlider` that the user drags. The slider makes its thumbs, keeps
/// their bounds and places them.
class CQ_API CqChartSliderThumb : public CqChartSelectableObject
{
public:
    CqChartSliderThumb();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// The value goes through `setVal`.
    bool customDeserialize() override;

    void customLayout() override;
    /// Colours the border. The disc keeps its colour.
    void highlightChanged() override;
    /// Never: where thumbs overlap, only the front one is pressed.
    bool shouldForwardEventToNeighbors(CqEvent event) override;
    /// Brings the thumb to the front.
    bool customMouseDown(CqEvent event, bool& route) override;
    bool customMouseDragging(CqEvent event, bool& route) override;
    /// Only the disc counts.
    bool ptInRect(CqPoint point) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Stores the value as it is. A change is reported, and so is the first value after
    /// a callback was registered.
    virtual void setVal(double value);
    /// Moves the thumb along the slider. `x` is in the slider's coordinates.
    virtual void setPosition(int x);

    // The slider's callbacks. Any of them may delete the thumb.

    /// Asked to move the thumb to an x while it is dragged.
    virtual void registerMoveCallback(std::function<void(CqChartSliderThumb*, int)> callback);
    virtual void registerOnValueUpdateCallback(std::function<void()> callback);
    virtual void registerOnPositionUpdateCallback(std::function<void()> callback);

    double getVal() const { return m_val; }
    // The bounds are the slider's to respect.
    double getMinVal() const { return m_minVal; }
    void setMinVal(double value) { m_minVal = value; }
    double getMaxVal() const { return m_maxVal; }
    void setMaxVal(double value) { m_maxVal = value; }

private:
    bool pressed(const CqEvent& event);

    CqPoint m_center;
    double m_radius = 0.0;
    CqPoint m_mouseDownPoint;
    double m_minVal = 0.0;
    double m_maxVal = 0.0;
    double m_val = 0.0;
    bool m_valueReported = false;
    std::function<void(CqChartSliderThumb*, int)> m_moveCallback;
    std::function<void()> m_onValueUpdateCallback;
    std::function<void()> m_onPositionUpdateCallback;
};
