#pragma once

#include "chart/CqChart.h"
#include "charts/strip/CqValueNodes.h"

#include <string>
#include <vector>

class CqDensityChartBottomLabels;
class CqDensityChartPanel;

/// Where values lie within a range: a strip with a line for each pixel that has some, in the
/// chart's colour, or in its first default one while that is white. Two texts below it may
/// name the ends.
///
/// The host fills it in code. All of that shows at the next layout, which the setters don't
/// mark; texts have none of it.
class CQ_API CqDensityChart : public CqChart
{
public:
    CqDensityChart();
    ~CqDensityChart() override;

    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// Passes a press on a line to the node of the value that its tooltip describes: the first with a
    /// description, else the first.
    bool customMouseDown(CqEvent event, bool& route) override;
    // These reach the strip, too: only a highlightable one has tooltips.
    void setHighlightable(bool highlightable) override;
    void setHighlighted(bool highlighted) override;
    void _customLayout(CqRect rect) override;

    // Values and, by the same places, what their tooltips say.

    /// Gives a node for the host's event handlers. The chart owns it, and deletes it when another value
    /// takes its place: `setValues` lets go of them all.
    CqObject* addValue(double value);
    std::vector<double>& getValues() { return m_values; }
    /// These have no nodes.
    void setValues(std::vector<double> values);
    void addValueDescription(const std::string& description) { m_descriptions.push_back(description); }
    std::vector<std::string>& getValueDescription() { return m_descriptions; }
    void setValueDescription(std::vector<std::string> descriptions)
    {
        m_descriptions = std::move(descriptions);
    }

    // The range. When the ends stand in the wrong order, layout sets the maximum so that each
    // pixel stands for 1.

    double getMinValue() const { return m_minValue; }
    void setMinValue(double value) { m_minValue = value; }
    double getMaxValue() const { return m_maxValue; }
    void setMaxValue(double value) { m_maxValue = value; }

    // Looks.

    std::string getLeftLabel() const;
    void setLeftLabel(const std::string& text);
    std::string getRightLabel() const;
    void setRightLabel(const std::string& text);
    /// Above 0: the height of the strip, however high the chart is. Else strip and labels
    /// share that of the chart.
    int getChartHeight() const { return m_chartHeight; }
    void setChartHeight(int height) { m_chartHeight = height; }
    /// Of the strip, once it was set.
    CqColor getBarsBackgroundColor() const { return m_barsBackgroundColor; }
    void setBarsBackgroundColor(CqColor color);

private:
    void fillBins(int count);

    CqDensityChartPanel* m_panel; ///< a child, like the next one
    CqDensityChartBottomLabels* m_bottomLabels;
    CqColor m_barsBackgroundColor{0, 0, 0, 0.0};
    double m_minValue = 0.0;
    double m_maxValue = 0.0;
    std::vector<double> m_values;
    std::vector<std::string> m_descriptions;
    int m_chartHeight = -1;
    CqValueNodes m_valueNodes;
};
