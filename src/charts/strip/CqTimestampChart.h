#pragma once

#include "chart/CqChart.h"
#include "charts/strip/CqTimestampChartDataUser.h"
#include "properties/CqPropertyAccessor.h"

#include <string>
#include <utility>
#include <vector>

class CqTimestampChartAxes;
class CqTimestampChartPanel;

/// How values spread over their range: a strip with a line for each pixel, as high as many
/// values lie there. Its colour is that of the chart, or the first default one while that is
/// white.
///
/// The values come from a `CqTimestampChartDataProvider`, or from the host's code. They
/// show at the next layout; none of the setters marks one.
///
/// With a provider, the strip begins with the least value of its first field, and ends with the greatest: the first
/// and the last moment. A host that names them in x labels of its own finds both in the panel after the reload. One
/// moment alone stands at the end.
class CQ_API CqTimestampChart : public CqChart, public CqTimestampChartDataUser, public CqPropertyAccessor
{
public:
    CqTimestampChart();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void _customLayout(CqRect rect) override;

    /// Replaces values and descriptions by those of the provider.
    void customReloadData() override;

    // What the provider would bring. The panel has the range.

    std::vector<double>& getValues() { return m_values; }
    void setValues(std::vector<double> values) { m_values = std::move(values); }
    void addValue(double value) { m_values.push_back(value); }
    /// The tooltip of a line has that of its first value.
    std::vector<std::string>& getDescriptions() { return m_descriptions; }
    void setDescriptions(std::vector<std::string> descriptions) { m_descriptions = std::move(descriptions); }
    void addValueDescription(const std::string& description) { m_descriptions.push_back(description); }

    // Axes.

    /// The first one stands at the value 1 of its axis, the next at 2, and so on.
    void addXLabel(const std::string& text);
    void addYLabel(const std::string& text);
    /// The smallest and the largest number of values in a line, in place of other y labels: those come
    /// back when these are hidden.
    bool getShowYLabels() const { return m_showYLabels; }
    void setShowYLabels(bool show) { m_showYLabels = show; }

    // Children, as their replacements have to be.

    CqTimestampChartPanel* getPanel() const { return m_panel; }
    void setPanel(CqTimestampChartPanel* panel) { m_panel = panel; }
    CqTimestampChartAxes* getXYAxes() const { return m_xyAxes; }
    void setXYAxes(CqTimestampChartAxes* axes) { m_xyAxes = axes; }

private:
    /// With their values.
    using Labels = std::vector<std::pair<std::string, double>>;

    static const CqFields<CqTimestampChart>& fields();

    void layoutAxes(CqRect room);
    void fillBins(int count);
    void updateYLabels();

    CqTimestampChartPanel* m_panel;
    CqTimestampChartAxes* m_xyAxes;
    std::vector<double> m_values;
    std::vector<std::string> m_descriptions;
    bool m_showYLabels = false;
    bool m_hasOwnYLabels = false; ///< on the axis, since the last layout
    Labels m_otherYLabels;        ///< until then
};
