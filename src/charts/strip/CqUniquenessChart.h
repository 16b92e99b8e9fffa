#pragma once

#include "chart/CqChart.h"
#include "charts/strip/CqValueNodes.h"
#include "foundation/CqEnums.h"
#include "widgets/CqLegendEntries.h"

#include <string>
#include <vector>

class CqRectangle;
class CqUniquenessChartEllipsis;
class CqUniquenessChartHintLayer;

/// How often the values of a column come: a bar with a rectangle for each of the first ones,
/// dots for those that are left out and, in the mode `Unique`, the last five. The more the
/// counts differ, the fewer rectangles there are, and the larger. A few values share the bar
/// by their size.
///
/// The host fills it in code with the counts, largest first, and a label for each; a value
/// without a label doesn't show. All of that shows at the next layout, which the setters
/// don't mark; texts have none of it.
class CQ_API CqUniquenessChart : public CqChart
{
public:
    CqUniquenessChart();
    ~CqUniquenessChart() override;

    std::string customSerializeTypeID() override;
    /// Passes a press on a rectangle to the node of its value.
    bool customMouseDown(CqEvent event, bool& route) override;
    void _customLayout(CqRect rect) override;

    /// Gives a node for the host's event handlers. The chart owns it, and deletes it when another value
    /// takes its place: `setValues` lets go of them all.
    CqObject* addValue(double value);
    std::vector<double>& getValues() { return m_values; }
    /// These have no nodes.
    void setValues(std::vector<double> values);
    void addLabel(const std::string& label) { m_labels.push_back(label); }
    std::vector<std::string>& getLabels() { return m_labels; }
    void setLabels(std::vector<std::string> labels) { m_labels = std::move(labels); }

    CqUniquenessChartMode getMode() const { return m_mode; }
    void setMode(CqUniquenessChartMode mode) { m_mode = mode; }
    void setLegendShowHint(bool show);

private:
    /// A value as the bar shows it.
    struct Bar
    {
        std::size_t value;
        double x; ///< from the start of the bar
        double width;
        CqColor color;
    };

    std::size_t obtainCount() const;
    double obtainValue(std::size_t index) const;
    void updateStatistics();
    bool hasTail() const;
    double obtainHeadWidth() const;
    std::size_t obtainHeadCount(double width) const;

    CqColor determineColor(double value);
    void addLegendColor(std::size_t index, CqColor color, std::size_t most);
    bool addAll();
    void addSome();
    double addUniqueHead(double width);
    double addDiverseHead(double width, std::size_t count);
    void addTail(double x);
    void showBars();
    void layoutLegend(int bottom);

    std::vector<CqRectangle*> m_rectangles; ///< children
    CqRect m_barRect;
    double m_minValue = 0.0;
    double m_standardDeviation = 0.0;
    std::size_t m_colorIndex = 0;
    double m_lastColoredValue = 0.0;
    CqLegend* m_legend; ///< a child, like the next two
    CqUniquenessChartHintLayer* m_hintLayer;
    CqUniquenessChartEllipsis* m_ellipsis;
    CqUniquenessChartMode m_mode = CqUniquenessChartMode::Unique;
    std::vector<std::string> m_labels;
    std::vector<double> m_values;
    CqValueNodes m_valueNodes;
    std::vector<Bar> m_bars; ///< of the layout under way
    std::vector<CqLegendEntries::Entry> m_legendColors;
    CqLegendEntries m_legendEntries;
};
