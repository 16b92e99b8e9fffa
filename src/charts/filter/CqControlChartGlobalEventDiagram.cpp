#include "charts/filter/CqControlChartGlobalEventDiagram.h"

#include "charts/filter/CqControlChart.h"

void CqControlChartGlobalEventDiagram::endActions()
{
    if (m_controlChart)
        m_controlChart->closePopUp(nullptr);
}
