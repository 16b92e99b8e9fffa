#pragma once

#include "charts/strip/CqTimestampChartData.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqHintDelegate.h"

#include <vector>

/// Draws the bins of a timestamp chart: a line for each, one pixel wide and as high as
/// many values it holds. None of the setters repaints.
class CQ_API CqTimestampChartPanel : public CqChartSelectableObject, public CqHintDelegate
{
public:
    CqTimestampChartPanel();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// From the left edge on.
    std::vector<CqTimestampChartData>& getData() { return m_data; }
    void setData(std::vector<CqTimestampChartData> data) { m_data = std::move(data); }

    // The values at the edges.

    double getMinX() const { return m_minX; }
    void setMinX(double value) { m_minX = value; }
    double getMaxX() const { return m_maxX; }
    void setMaxX(double value) { m_maxX = value; }
    /// How much of them a pixel stands for.
    double getUnitX();

    // How many values a line at the bottom and one at the top stand for. Without bins 0.

    double findMinY() const;
    double findMaxY() const;

    /// Takes the next two for that, whatever the bins hold.
    bool getUseInputtedYMinMax() const { return m_useInputtedYMinMax; }
    void setUseInputtedYMinMax(bool use) { m_useInputtedYMinMax = use; }
    double getMinY() const { return m_minY; }
    void setMinY(double value) { m_minY = value; }
    double getMaxY() const { return m_maxY; }
    void setMaxY(double value) { m_maxY = value; }
    /// Else the smallest bin has no line.
    bool getUseZeroMin() const { return m_useZeroMin; }
    void setUseZeroMin(bool use) { m_useZeroMin = use; }
    /// To tens. Else the largest bin reaches the top.
    bool getUseRoundedMax() const { return m_useRoundedMax; }
    void setUseRoundedMax(bool use) { m_useRoundedMax = use; }

private:
    static const CqFields<CqTimestampChartPanel>& fields();

    bool readData();

    std::vector<CqTimestampChartData> m_data;
    double m_minX = 0.0;
    double m_maxX = 0.0;
    double m_minY = 0.0;
    double m_maxY = 0.0;
    bool m_useInputtedYMinMax = false;
    bool m_useZeroMin = true;
    bool m_useRoundedMax = true;
};
