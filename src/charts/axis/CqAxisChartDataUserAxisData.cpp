/*
 * Empties the record by assigning a fresh one, with `m_settingValue` carried over.
 */
#include "charts/axis/CqAxisChartDataUserAxisData.h"

void CqAxisChartDataUserAxisData::reset()
{
    const double settingValue = m_settingValue;
    *this = {};
    m_settingValue = settingValue;
}
