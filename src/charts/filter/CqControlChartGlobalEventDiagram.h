#pragma once

#include "host/CqGlobalEventDiagram.h"

class CqControlChart;

/// Watches the page while the list of a combo box is open.
class CQ_API CqControlChartGlobalEventDiagram : public CqGlobalEventDiagram
{
public:
    CqControlChartGlobalEventDiagram() = default;

    /// Closes a list that its box has left, and brings others in front of new charts.
    void layout() override;
    /// Closes the list.
    void endActions() override;

    /// Whose list is open, or about to be; null: none. It owns this diagram.
    CqControlChart* getControlChart() const { return m_controlChart; }
    void setControlChart(CqControlChart* chart) { m_controlChart = chart; }

private:
    CqControlChart* m_controlChart = nullptr;
};
