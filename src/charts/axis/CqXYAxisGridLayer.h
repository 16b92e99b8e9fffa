#pragma once

#include "charts/axis/CqAxisChartBaseLayer.h"

class CqAxis;
class CqAxisTickLabelView;
class CqPainter;

/// The grid lines behind the data: one across for each visible tick of an axis whose
/// property shows them, but at its beginning, where the other axis runs.
///
/// A secondary Y axis has short marks at the far edge instead, at all its ticks; full
/// lines where there is no Y axis. Axes and views stay the chart's.
class CQ_API CqXYAxisGridLayer : public CqAxisChartBaseLayer
{
public:
    void paint(CqPaintConfig* config, CqRect dirty) override;

    CqAxis* getXAxis() const { return m_xAxis; }
    void setXAxis(CqAxis* axis) { m_xAxis = axis; }
    CqAxis* getYAxis() const { return m_yAxis; }
    void setYAxis(CqAxis* axis) { m_yAxis = axis; }
    CqAxis* getSecondaryYAxis() const { return m_secondaryYAxis; }
    void setSecondaryYAxis(CqAxis* axis) { m_secondaryYAxis = axis; }

    // An axis without its view has no grid lines.

    CqAxisTickLabelView* getXAxisTickLabelView() const { return m_xAxisTickLabelView; }
    void setXAxisTickLabelView(CqAxisTickLabelView* view) { m_xAxisTickLabelView = view; }
    CqAxisTickLabelView* getYAxisTickLabelView() const { return m_yAxisTickLabelView; }
    void setYAxisTickLabelView(CqAxisTickLabelView* view) { m_yAxisTickLabelView = view; }
    CqAxisTickLabelView* getSecondaryYAxisTickLabelView() const { return m_secondaryYAxisTickLabelView; }
    void setSecondaryYAxisTickLabelView(CqAxisTickLabelView* view) { m_secondaryYAxisTickLabelView = view; }

private:
    /// Where the lines of an axis begin and end, across it.
    enum class Reach
    {
        Full,
        Mark,
    };

    void paintLines(CqPainter& painter, CqAxis* axis, CqAxisTickLabelView* view, Reach reach);

    CqAxis* m_xAxis = nullptr;
    CqAxis* m_yAxis = nullptr;
    CqAxis* m_secondaryYAxis = nullptr;
    CqAxisTickLabelView* m_xAxisTickLabelView = nullptr;
    CqAxisTickLabelView* m_yAxisTickLabelView = nullptr;
    CqAxisTickLabelView* m_secondaryYAxisTickLabelView = nullptr;
};
