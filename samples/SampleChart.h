#pragma once

#include <cq.h>

#include <vector>

/// All that a chart kind may have, in small: a column for each entry of the first dimension, as high as its
/// value. It is its own data user, has a legend, tooltips and clicks, and highlights what linked charts do.
/// `CqChart` says what a chart kind needs at least.
class SampleChart : public CqChart, public CqChartDataUser, public CqChartDataAction, public CqHintDelegate
{
public:
    SampleChart();
    ~SampleChart() override;

    std::string customSerializeTypeID() override { return "SampleChart"; }

    // The data user.

    void resetData() override { m_preparedData.clear(); }
    void customPrepareData(CqChartDataProvider* provider) override;
    void customReloadData() override;

    // The chart.

    void _customLayout(CqRect plot) override;
    /// The first move over a node is an enter.
    bool customMouseEnter(CqEvent event, bool& route) override { return customMouseMove(event, route); }
    bool customMouseMove(CqEvent event, bool& route) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    /// At each move, and when new data or another layout put something else under a pointer that rests: what the
    /// chart shows for it belongs here. No other chart may be told of it then.
    bool pointerMoved(CqEvent event) override;
    /// Also after each leave.
    void pointerLost() override;

    std::size_t obtainLegendCellSize() override { return m_data.size(); }
    std::string obtainLegendLabel(std::size_t index) override { return m_data[index].name; }
    bool obtainLegendSymbolColor(std::size_t index, CqColor& color) override;

    // What happens to single columns.

    CqChartDataPath* createDataPath() override;
    void linkedHighlight(CqChartDataPath* path, bool showHint, CqControl* control) override;
    void linkedHighlightClear(CqChartDataPath* path, CqControl* control) override;

    const std::vector<CqRectangle*>& columns() const { return m_columns; }
    /// By the pointer here or in a linked chart; -1: none.
    int highlightedColumn() const { return static_cast<int>(m_highlighted); }

private:
    struct Datum
    {
        std::string name;
        double value;
    };
    static constexpr std::size_t none = -1;

    void highlight(std::size_t column);
    CqHintInfo hintOf(std::size_t column) const;

    std::vector<Datum> m_preparedData;
    std::vector<Datum> m_data;           ///< what the columns show: the prepared data as of the last reload
    std::vector<CqRectangle*> m_columns; ///< children, made anew with each reload
    std::size_t m_hovered = none;        ///< the column under the pointer
    bool m_isLinkDue = false;            ///< linked charts have yet to hear of it
    std::size_t m_highlighted = none;
    CqHintInfo m_linkedHint;
};
