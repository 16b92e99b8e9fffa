#pragma once

#include "chart/CqChart.h"
#include "foundation/CqTextProperty.h"
#include "widgets/CqLegendEntries.h"

#include <map>
#include <string>
#include <vector>

class CqHorizontalBar;

/// A bar of segments with a legend below it, which is a row where that shows more names than a
/// column. The host fills it in code: it has no provider, and its data are in no text.
///
/// Rows are bars of their own, below the first one. That is the default row: without it the
/// chart shows nothing, and only its values are in the legend. After new values the first
/// one is selected, where the chart is selectable.
///
/// Values can only be added, and reading a text leaves them as they are: other data need a new chart. Nor do texts hold
/// the colours and sizes of the bars (`setColorSeries`, `setBarWidth`, `setMinBarWidth`, `setBarHeight`). What is set
/// for the legend is in them.
///
/// No setter marks layout: call `setRequireToVerifyLayout(true)` afterwards.
class CQ_API CqHorizontalSegmentBarChart : public CqChart
{
public:
    CqHorizontalSegmentBarChart();

    std::string customSerializeTypeID() override;
    void _customLayout(CqRect rect) override;

    // Data. Each value has a label at the same position.

    void addLabel(int row, const std::string& label);
    void addLabel(const std::string& label) { addLabel(defaultRow, label); }
    /// The new segment: see `CqHorizontalBar`.
    CqObject* addValue(int row, double value);
    CqObject* addValue(double value) { return addValue(defaultRow, value); }

    // Looks.

    /// The rows go on in it, one after the other. The first segment has the colour at the number of labels of the first
    /// row, as in a series that begins again: so give as many colours as it has labels. Without a series, segments have
    /// the colours that the host has given them, and the others those of `getDefaultColorSeries`.
    void setColorSeries(std::vector<CqColor> colors);
    /// -1.0: as wide as the chart.
    void setBarWidth(double width) { m_barWidth = width; }
    /// -1.0: any.
    void setMinBarWidth(double width) { m_minBarWidth = width; }
    void setBarHeight(double height) { m_barHeight = height; }
    void setLegendSymbolLength(double length);
    void setLegendTextProperty(const CqTextProperty& property);

    // For hosts that call them. They do nothing: the legend finds its columns, and has no percentages.

    void setLegendPercentageTextProperty(const CqTextProperty&) {}
    void setLegendColumnWidth(double) {}
    void setLegendWidth(double) {}
    void setMinLegendColumnWidth(double) {}
    void setNumOfLegendColumn(int) {}

private:
    static constexpr int defaultRow = -1;

    CqHorizontalBar& barOf(int row);
    void passStateOn();
    void selectFirstSegment(CqHorizontalBar& bar);
    void colorBars();
    void placeParts(CqRect rect, CqHorizontalBar& first);
    void fillLegend(const CqHorizontalBar& bar);

    bool m_initSelection = false;           ///< since the last new value
    std::map<int, CqHorizontalBar*> m_bars; ///< children, like the legend
    CqLegend* m_legend;
    CqLegendEntries m_legendEntries;
    double m_barWidth = -1.0;
    double m_minBarWidth = -1.0;
    double m_barHeight = 10.0;
    std::vector<CqColor> m_colorSeries;
};
