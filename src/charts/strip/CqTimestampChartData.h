#pragma once

#include "serialization/CqJsonObject.h"

#include <string>

/// One bin of a timestamp chart, a pixel wide: what its tooltip says.
class CQ_API CqTimestampChartData : public CqJsonObject
{
public:
    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    double m_accumulatedFrequency = 0.0; ///< how many values it holds
    int m_timestamp = 0;                 ///< the first of them, in whole numbers
    std::string m_description;           ///< the first that there is

private:
    static const CqFields<CqTimestampChartData>& fields();
};
