/*
 * Tests the properties that axis charts have in common: which keys a change tells, what copying
 * does to the listener, and that style and density leave alone which names the user has chosen to
 * show. The first test collects the keys of a bare property in a string. The second runs
 * expectChosenNames on loaded charts, once for each of seven getters.
 */
#include "charts/axis/CqAxisChartProperty.h"

#include "chart/CqChartResetType.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/scatter/CqScatterChartProperty.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

/// Tries all densities and styles on a live chart whose user has chosen which names show.
template<class Chart, class Property>
void expectChosenNames(Property* (Chart::*getProperty)() const, CqAxisChartType type)
{
    // The categories of this table get a numeric scale: they stand at 0, 5 and 10, each with a
    // width of 5.
    SampleAxisTable data = table({value("a", {1, 2, 3}, type)});
    data.type = CqChartDataType::Number;
    data.numbers = {0, 5, 10};
    data.rangeWidth = 5;
    data.setting.m_hasFixedRange = true;
    AxisChartPage<Chart> page(data);
    CqAxisProperty& names = *page.chart.getXAxisProperty();
    // Set once, before the loops. All six pairs of style and density have to leave it as it is.
    names.setTickLabelIntervalMode(CqAxisTickLabelIntervalMode::Custom);
    for (const auto style : {CqChartDataStyle::Continuous, CqChartDataStyle::Discrete}) {
        for (const auto density :
             {CqChartDataDensity::Loose, CqChartDataDensity::Compact, CqChartDataDensity::Medium}) {
            // True, false and true in the order of the densities. As it changes between the rounds
            // and is written before style and density, a density that set the flag by itself to
            // one fixed value would be noticed in one of them.
            const bool isFixed = density != CqChartDataDensity::Compact;
            names.setUseFixedTickLabelIntervalForAutoIntervalMode(isFixed);
            (page.chart.*getProperty)()->setDataStyle(style);
            (page.chart.*getProperty)()->setDataDensity(density);
            // The checks follow a layout, so that neither the setters nor the layout may touch the
            // choice.
            page.layout();
            EXPECT_EQ(names.getTickLabelIntervalMode(), CqAxisTickLabelIntervalMode::Custom)
                << typeid(Chart).name();
            EXPECT_EQ(names.getUseFixedTickLabelIntervalForAutoIntervalMode(), isFixed)
                << typeid(Chart).name();
        }
    }
}

} // namespace

TEST(AxisChartProperty, tellsWhatHasChanged)
{
    CqAxisChartProperty property;
    std::string told;
    property.setUpdatedEvent([&told](const std::string& key) { told += key + " "; });

    // One setter stands for two flags and tells both keys. The same call again changes nothing and
    // tells nothing, and neither does the color, which the property has to have already.
    property.setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    property.setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    property.setDataLabelPositiveColor({72, 72, 72, 1.0});
    EXPECT_EQ(told, "m_showDataLabels m_showDataLabelPercentages ");
    EXPECT_EQ(property.getLabelContains(), CqAxisChartLabelDisplayOption::PercentageOnly);

    told.clear();
    CqAxisChartProperty copy = property;
    copy.setDataStyle(CqChartDataStyle::Continuous);
    EXPECT_EQ(told, "") << "a copy tells nobody";
    // Assigning tells nothing by itself, though the style differs: only the density is in the
    // string afterwards.
    property = copy;
    property.setDataDensity(CqChartDataDensity::Loose);
    EXPECT_EQ(told, "m_dataDensity ") << "assigning keeps whom it tells";

    told.clear();
    // The source is the property itself, so no value can change, and yet the keys are told. Each
    // one ends with a space, which is what gets counted.
    property.customResetProperties(CqChartResetType::Looks, &property);
    EXPECT_EQ(std::ranges::count(told, ' '), 7) << "all of them, though none has changed";
}

TEST(AxisChartProperty, leavesWhichNamesShowToTheUser)
{
    // Chart and Property are deduced from the getter. Chart is the class that declares it, which
    // isn't the one named here if the getter is inherited.
    expectChosenNames(&CqBarChart::getBarChartProperty, CqAxisChartType::Bar);
    expectChosenNames(&CqWaterfallChart::getWaterfallChartProperty, CqAxisChartType::Bar);
    expectChosenNames(&CqTornadoChart::getTornadoChartProperty, CqAxisChartType::Bar);
    expectChosenNames(&CqLineChart::getLineChartProperty, CqAxisChartType::Line);
    expectChosenNames(&CqAreaChart::getAreaChartProperty, CqAxisChartType::Area);
    expectChosenNames(&CqLineBarChart::getBarChartProperty, CqAxisChartType::Bar);
    expectChosenNames(&CqScatterChart::getScatterChartProperty, CqAxisChartType::Scatter);
}
