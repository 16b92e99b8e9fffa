/*
 * Writes and reads the fields of a bin through one static table of keys and member pointers. Both
 * directions share it, so a row added there is stored and restored under the same key.
 */
#include "charts/strip/CqTimestampChartData.h"

#include "serialization/CqFields.h"

const CqFields<CqTimestampChartData>& CqTimestampChartData::fields()
{
    static const CqFields<CqTimestampChartData> rows{
        {"accumlateFreq", &CqTimestampChartData::m_accumulatedFrequency}, // stored texts spell it so
        {"timestamp", &CqTimestampChartData::m_timestamp},
        {"description", &CqTimestampChartData::m_description},
    };
    return rows;
}

void CqTimestampChartData::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqTimestampChartData::customSerializeTypeID()
{
    return "CqTimestampChartData";
}

bool CqTimestampChartData::customDeserialize()
{
    return fields().deserialize(*this, *this);
}
