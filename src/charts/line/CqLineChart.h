#pragma once

#include "charts/line/CqLineChartBase.h"

/// Lines over categories, measured by a value axis on the left, on the right, or one by each.
///
/// The provider says for each value which axis it has: `CqAxisChartType::Line` or `SecondaryLine`.
/// Lines are never stacked, whatever the settings of their axes say for other chart kinds.
///
/// All steps along the X axis are equal, however far apart the dates are. For a missing date, the host gives a row
/// without a value.
class CQ_API CqLineChart : public CqLineChartBase
{
public:
    CqLineChart();

    std::string customSerializeTypeID() override;

    CqLineChartProperty* getLineChartProperty() const { return getLineProperty(); }

protected:
    bool canStack(const CqAxisProperty*) override { return false; }
};
