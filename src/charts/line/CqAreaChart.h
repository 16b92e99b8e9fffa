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
    void beforeReloadData() override;

    bool getIsStacked() const;
    /// Sets both value axes. The Y axis alone decides, so its own setting does the same.
    virtual void setIsStacked(bool isStacked);
    CqLineChartProperty* getAreaChartProperty() const { return getLineProperty(); }

protected:
    CqAxisChartStructure* createStructure() override;
    void beforeUpdateStructure() override;
    bool hasSecondaryView() override { return !getIsStacked(); }
    bool canStack(const CqAxisProperty* valueAxisProperty) override;
    void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key) override;

private:
    bool m_isStacked = false; ///< the present parts are those of a stacked chart
};
