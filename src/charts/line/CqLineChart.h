#pragma once

#include "charts/line/CqLineChartBase.h"

/// Lines over categories, measured by a value axis on the left, on the right, or one by each.
///
/// The provider says for each value which axis it has: `CqAxisChartType::Line` or `SecondaryLine`.
/// Lines are never stacked.
class CQ_API CqLineChart : public CqLineChartBase
{
public:
    CqLineChart();

    std::string customSerializeTypeID() override;

    CqLineChartProperty* getLineChartProperty() const { return getLineProperty(); }

protected:
    void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key) override;
    void reloadChartCacheData() override;
};
