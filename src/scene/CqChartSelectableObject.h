#pragma once

#include "scene/CqSelectableObject.h"

/// A selectable node that can show its border just while it is selected or
/// highlighted. Base of what the charts are made of.
class CQ_API CqChartSelectableObject : public CqSelectableObject
{
public:
    CqChartSelectableObject();

    void customSerialize() override;
    bool customDeserialize() override;

    /// Whether the border shows now, for whatever reason.
    bool getShowBorder() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // None of these repaints.

    virtual bool getShowBorderWhenSelected() { return m_showBorderWhenSelected; }
    virtual void setShowBorderWhenSelected(bool show) { m_showBorderWhenSelected = show; }
    virtual bool getShowBorderWhenhighlighted() { return m_showBorderWhenhighlighted; }
    virtual void setShowBorderWhenhighlighted(bool show) { m_showBorderWhenhighlighted = show; }

protected:
    /// Whether to paint the border: outside windows, nothing is under the pointer.
    bool obtainPaintBorder(const CqPaintConfig& config);

    void copySettings(const CqChartSelectableObject& other);

    bool m_showBorderWhenSelected = false;
    bool m_showBorderWhenhighlighted = false;

private:
    static const CqFields<CqChartSelectableObject>& fields();
    bool hasBorderWithoutPointer();
};
