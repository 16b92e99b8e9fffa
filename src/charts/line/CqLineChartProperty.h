#pragma once

#include "charts/axis/CqAxisChartProperty.h"

#include <string>
#include <vector>

/// The settings of lines, with or without an area below them: their looks, their markers, and
/// which points have a label.
class CQ_API CqLineChartProperty : public CqAxisChartProperty
{
public:
    CqLineChartProperty();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customResetProperties(CqChartResetType type, CqAxisChartProperty* other) override;

    /// For the host's own use. Tells nobody.
    CqAxisChartType getChartType() const { return m_chartType; }
    void setChartType(CqAxisChartType type) { m_chartType = type; }
    /// Of lines to which the host gives none, over and over.
    std::vector<CqColor> getLineColorSeries() const { return m_lineColorSeries; }
    void setLineColorSeries(std::vector<CqColor> colors);
    CqAxisChartLineStyle getLineStyle() const { return m_lineStyle; }
    void setLineStyle(CqAxisChartLineStyle style);
    CqSymbolStyle getMarkerStyle() const { return m_markerStyle; }
    void setMarkerStyle(CqSymbolStyle style);
    /// Which points have a label.
    CqAxisChartValueOption getValueOption() const { return m_valueOption; }
    void setValueOption(CqAxisChartValueOption option);
    bool getShowPointLabel() const { return m_showPointLabel; }
    void setShowPointLabel(bool show);
    /// Off, a marker shows only while its point is highlighted.
    bool getShowMarker() const { return m_showMarker; }
    void setShowMarker(bool show);

    // The least distance of neighbouring points, in pixels.

    /// With the density `Loose`.
    double getValueSpacing() const { return m_valueSpacing; }
    void setValueSpacing(double spacing);
    /// With the density `Medium`, whatever the name says. No text of a chart has it.
    double getValueSpacingForContinuous() const { return m_valueSpacingForContinuous; }
    void setValueSpacingForContinuous(double spacing);

    double getPointRadius() const { return m_pointRadius; }

    /// The settings as they stand in a chart's own text, most of them under a key with "line" or
    /// "area" in it. See `CqTwoAxisChart::serializeLineProperty`. A chart that has the others from
    /// elsewhere leaves them out (`without`).
    static const CqFields<CqLineChartProperty>& lineKeys();
    static const CqFields<CqLineChartProperty>& areaKeys();

private:
    static const CqFields<CqLineChartProperty>& fields();

    CqAxisChartType m_chartType = CqAxisChartType::Line;
    std::vector<CqColor> m_lineColorSeries;
    CqAxisChartLineStyle m_lineStyle = CqAxisChartLineStyle::None;
    CqSymbolStyle m_markerStyle = CqSymbolStyle::Circle;
    CqAxisChartValueOption m_valueOption = CqAxisChartValueOption::All;
    bool m_showPointLabel = true;
    bool m_showMarker = true;
    double m_valueSpacing = 15.0;
    double m_valueSpacingForContinuous = 8.0;
    double m_pointRadius = 5.0;
};
