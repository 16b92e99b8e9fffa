/*
 * Tells the chart whose list is open, if any, after each page layout and when actions end.
 */
#include "charts/filter/CqControlChartGlobalEventDiagram.h"

#include "charts/filter/CqControlChart.h"

void CqControlChartGlobalEventDiagram::layout()
{
    CqGlobalEventDiagram::layout();
    if (m_controlChart)
        m_controlChart->closeStrayPopUp();
}

void CqControlChartGlobalEventDiagram::endActions()
{
    if (m_controlChart)
        m_controlChart->closePopUp(nullptr);
}
