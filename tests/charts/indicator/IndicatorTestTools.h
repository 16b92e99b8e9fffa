#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartLabel.h"
#include "foundation/showValues.h"

#include <memory>
#include <string>

/// What a host does after each change of its data.
inline void reload(CqChartDataUser& chart, CqChartDataProvider* provider)
{
    chart.setDataProvider(provider);
    chart.prepareData();
    chart.reloadData();
}

template<class Chart>
std::unique_ptr<CqChart> makeLoaded(CqChartDataProvider& provider)
{
    auto chart = std::make_unique<Chart>();
    reload(*chart, &provider);
    return chart;
}

/// The label that the chart refers to under this key.
template<class Owner>
CqLabel& labelOf(Owner& owner, const std::string& key)
{
    CqJsonObject* label = nullptr;
    owner.obtainObject(key, &label);
    return dynamic_cast<CqLabel&>(*label);
}

/// Its text, or "(hidden)".
inline std::string shownText(CqLabel& label)
{
    return label.getVisible() ? label.getText() : "(hidden)";
}
