#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqHintInfo.h"
#include "scene/CqObject.h"
#include "widgets/CqHintDelegate.h"

class CqRectangle;

/// One value as a bar in the node's colour, on a scale that fills the content
/// rectangle. Negative values hang below the zero line. On a scale without 0 the bar
/// starts at the end nearer to it.
///
/// The pointer shows a hint, whose title and rows the host gives.
class CQ_API CqVerticalBar : public CqObject, public CqHintDelegate
{
public:
    CqVerticalBar();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// First widens the scale to hold the value.
    void customLayout() override;
    /// Only on the bar. A low one is given some room above it.
    bool shouldTriggerMouseDown(CqEvent event) override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void setColor(CqColor color) override;
    void setHighlightable(bool highlightable) override;
    void setHighlighted(bool highlighted) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Shown from the next layout on; these don't mark it.

    virtual void setValue(double value) { m_value = value; }
    virtual void setMaxValue(double value) { m_maxValue = value; }
    virtual void setMinValue(double value) { m_minValue = value; }
    double getValue() const { return m_value; }
    double getMaxValue() const { return m_maxValue; }
    double getMinValue() const { return m_minValue; }

    /// The bar itself.
    CqRectangle* getValueRectangle() const { return m_valueRectangle; }
    /// `AboveValue` points at the top of the bar, and only while the pointer is on it;
    /// `Top` at the top of the content rectangle.
    CqHintPosition getHintPosition() const { return m_hintPosition; }
    void setHintPosition(CqHintPosition position) { m_hintPosition = position; }
    /// To fill in the title and the rows. The rest of it isn't used.
    CqHintInfo* getHintInfo() { return &m_hintInfo; }

private:
    static const CqFields<CqVerticalBar>& fields();

    int obtainY(double value);
    bool isOnBar(const CqEvent& event);

    CqHintInfo m_hintInfo;
    double m_value = 0.0;
    double m_maxValue = 100.0;
    double m_minValue = 0.0;
    CqRectangle* m_valueRectangle; ///< a child
    CqHintPosition m_hintPosition = CqHintPosition::Top;
};
