#pragma once

#include "foundation/CqChartColors.h"
#include "foundation/CqEnums.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"

#include <string>

class CqChartDataFormat;
class CqChartLabel;

/// Shows the colour scale of a heat map: a bar that runs through its colours, with the values at both
/// ends. A vertical one has the maximum at the top.
///
/// The chart sets it up anew with each layout. No setter repaints.
class CQ_API CqHeatMapLegend : public CqObject
{
public:
    CqHeatMapLegend();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    CqColor getMinColor() const { return m_minColor; }
    void setMinColor(CqColor color) { m_minColor = color; }
    /// Only a diverging scale goes through it.
    CqColor getCenterColor() const { return m_centerColor; }
    void setCenterColor(CqColor color) { m_centerColor = color; }
    CqColor getMaxColor() const { return m_maxColor; }
    void setMaxColor(CqColor color) { m_maxColor = color; }
    bool getIsDiverging() const { return m_isDiverging; }
    void setIsDiverging(bool isDiverging) { m_isDiverging = isDiverging; }
    CqArrangement getStyle() const { return m_style; }
    void setStyle(CqArrangement style) { m_style = style; }

    /// The labels write values with two decimals, or as the caller says. The lowest and the highest
    /// number of all, which stand for none, read "--".
    double getMinLabelValue() const { return m_minLabelValue; }
    void setMinLabelValue(double value);
    double getMaxLabelValue() const { return m_maxLabelValue; }
    void setMaxLabelValue(double value);
    void setLabelValues(double min, double max, const CqChartDataFormat& format);
    /// What its texts need across the bar, with the bar and all margins.
    int obtainThickness() const;
    /// Whether its texts show below a bar that is so long.
    bool hasRoomForBoth(int width) const;
    CqColor getLabelColor() const { return m_labelColor; }
    void setLabelColor(CqColor color);
    /// Only kept for texts.
    CqTextProperty& getTextProperty() { return m_textProperty; }

private:
    static const CqFields<CqHeatMapLegend>& fields();

    int obtainTextHeight() const;
    void setText(CqChartLabel& label, const std::string& text);
    void setLabelStyles(CqTextAlign minAlign, CqTextAlign maxAlign);
    void paintBar(CqPaintConfig* config);

    bool m_isDiverging = true;
    CqColor m_minColor = cqLowColor;
    CqColor m_centerColor = cqMiddleColor;
    CqColor m_maxColor = cqHighColor;
    CqChartLabel* m_minLabel; ///< a child, like the next one
    CqChartLabel* m_maxLabel;
    CqTextProperty m_textProperty;
    double m_minLabelValue = 0.0;
    double m_maxLabelValue = 0.0;
    CqArrangement m_style = CqArrangement::Horizontal;
    CqRect m_barRect;
    CqColor m_labelColor{0, 0, 0, 1.0};
};
