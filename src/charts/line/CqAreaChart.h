#pragma once

#include "charts/line/CqLineChartBase.h"

/// Areas over categories, each down to zero or stacked on those before it.
///
/// Side by side, the provider says for each value which axis it has: `CqAxisChartType::Area` or
/// `SecondaryArea`. Stacked values share the axis on the left, and secondary ones are not shown.
/// `CqAxisProperty::setIs100PercentStacked` of the Y axis stacks to 100 %.
class CQ_API CqAreaChart : public CqLineChartBase
{
public:
    CqAreaChart();

    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool getIsStacked() const { return m_isStacked; }
    /// The axes follow at once, the second one leaves or comes at the next reload.
    virtual void setIsStacked(bool isStacked);
    CqLineChartProperty* getAreaChartProperty() const { return getLineProperty(); }

protected:
    CqAxisChartStructure* createStructure() override;
    bool hasSecondaryView() override { return !m_isStacked; }
    void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key) override;

private:
    bool m_isStacked = false;
};
