#pragma once

#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"

class CqLabel;

/// Tells what the colours between two values mean: a bar that runs from the
/// minimum's colour to the maximum's, and both values below it.
///
/// Texts hold what every node has, the two labels among it. Colours, text style
/// and values are the host's to set again.
class CQ_API CqLineGradientLegend : public CqObject
{
public:
    CqLineGradientLegend();

    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Colours don't repaint.

    CqColor getMinColor() const { return m_minColor; }
    void setMinColor(CqColor color) { m_minColor = color; }
    CqColor getMaxColor() const { return m_maxColor; }
    void setMaxColor(CqColor color) { m_maxColor = color; }
    const CqTextProperty& getTextProperty() const { return m_textProperty; }
    /// The labels take what has changed in place with the next `setTextProperty`.
    CqTextProperty& getTextProperty() { return m_textProperty; }
    /// The style of both labels, but for the alignment: each keeps to its side.
    void setTextProperty(CqTextProperty property);
    std::string getMinLabelValue() const { return m_minLabelValue; }
    void setMinLabelValue(const std::string& value);
    std::string getMaxLabelValue() const { return m_maxLabelValue; }
    void setMaxLabelValue(const std::string& value);

private:
    void tellLabelsApart();
    void styleLabels(CqTextProperty property);
    void paintBar(CqPaintConfig* config);

    CqColor m_minColor{132, 184, 128, 1.0};
    CqColor m_maxColor{241, 116, 112, 1.0};
    CqLabel* m_minLabel; ///< a child, like the other one
    CqLabel* m_maxLabel;
    CqTextProperty m_textProperty;
    std::string m_minLabelValue;
    std::string m_maxLabelValue;
};
