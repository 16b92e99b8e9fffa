#pragma once

#include "charts/axis/CqAxisChartDataView.h"
#include "charts/scatter/CqScatterChartMetadata.h"

#include <array>
#include <vector>

class CqAxisChartDataSource;
class CqScatterChartProperty;
class CqScatterPlotArea;
class CqScatterPlotData;
class CqScatterPoint;

/// Draws the bubbles of a scatter chart, one for each record.
///
/// A reload makes them, with the texts that their tooltips and labels show. A layout only places
/// them: the larger the view, the larger they are.
///
/// Its code stands in CqScatterChartDataView.cpp (layout, colours, highlight) and
/// CqScatterChartDataViewRecords.cpp (reading the provider's records).
class CqScatterChartDataView : public CqAxisChartDataView
{
public:
    CqScatterChartDataView();
    ~CqScatterChartDataView() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    // Bubbles at the edges of the plot reach beyond it.

    CqRect customDirtyRect() override;
    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;

    void reset() override;
    void reloadData() override;
    void reloadColors() override;
    void dataFormatChanged() override;
    double obtainMinXAxisValueSpacing() override;

    CqHighlightResult highlight(CqEvent event) override;
    CqHighlightResult clearHighlights() override;
    CqDoubleRect obtainHighlightRect() override;
    /// The symbol beside the title shows the bubble's group.
    void styleHint(CqHintInfo& hint) override;

    // What the chart sets, and keeps alive as long as the view.

    void setScatterChartProperty(CqScatterChartProperty* property) { m_scatterChartProperty = property; }
    /// Of the sizes.
    void setSecondaryYAxisDataFormat(CqChartDataFormat* format) { m_secondaryYAxisDataFormat = format; }
    /// The smallest bubble has the one, the largest the other.
    void setSizeRange(double min, double max);

    CqScatterPlotArea* getPlotArea() const { return m_plotArea; }
    const CqScatterChartMetadata& getMetadata() const { return m_metadata; }

private:
    static const CqFields<CqScatterChartDataView>& fields();

    bool hasNumbersAlongX() const;

    // Records.
    CqScatterChartMetadata obtainMetadata(const CqAxisChartDataSource& source) const;
    void addPointAtAttributeIndex(const CqAxisChartDataSource& source, std::size_t record);
    CqScatterPlotData obtainPlotData(const CqAxisChartDataSource& source, std::size_t record) const;
    void updatePlotDataTexts(const CqAxisChartDataSource& source, CqScatterPlotData& data) const;
    bool updateX(const CqAxisChartDataSource& source, CqScatterPlotData& data) const;
    std::array<double, 4> obtainTicks() const;

    // Layout.
    CqRect obtainReach();
    void layoutPoints();
    void layoutPoint(CqScatterPoint& point, CqDoublePoint centre);
    void fitDiameters();
    double obtainShare(double size) const;
    int obtainDiameter(double size) const;
    CqColor obtainPointColor(const CqScatterPlotData& data) const;

    std::vector<CqColor> m_colorSeries; ///< of the groups
    CqScatterChartMetadata m_metadata;
    double m_sizeScale = 1.0;
    int m_smallestDiameter = 0;   ///< of the last layout
    double m_diameterRange = 0.0; ///< from there to the largest
    CqScatterChartProperty* m_scatterChartProperty = nullptr;
    CqScatterPlotArea* m_plotArea;
    CqChartDataFormat* m_secondaryYAxisDataFormat = nullptr;
    double m_minZ = 0.0;
    double m_maxZ = 0.0;
    std::array<double, 4> m_writtenTicks{}; ///< beside which the texts were written
};
