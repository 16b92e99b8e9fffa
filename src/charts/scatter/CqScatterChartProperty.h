#pragma once

#include "charts/axis/CqAxisChartProperty.h"

/// The settings of bubbles.
class CQ_API CqScatterChartProperty : public CqAxisChartProperty
{
public:
    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// The data volume belongs to the data: only `CqChartResetType::All` takes it over.
    void customResetProperties(CqChartResetType type, CqAxisChartProperty* other) override;

    // Both tell the keys under which the chart's text has them.

    /// Each bubble shows its size as a text.
    bool getShowValue() const { return m_showValue; }
    void setShowValue(bool show);
    /// The most bubbles on an X axis with numbers. Later records are not shown. On one with
    /// categories, all are.
    unsigned long long getDataVolume() const { return m_dataVolume; }
    void setDataVolume(unsigned long long volume);

private:
    static const CqFields<CqScatterChartProperty>& fields();

    bool m_showValue = false;
    unsigned long long m_dataVolume = 9000;
};
