#include "charts/axis/CqAxisChartProperty.h"

#include "chart/CqChartResetType.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(AxisChartProperty, tellsWhatHasChanged)
{
    CqAxisChartProperty property;
    std::string told;
    property.setUpdatedEvent([&told](const std::string& key) { told += key + " "; });

    property.setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    property.setLabelContains(CqAxisChartLabelDisplayOption::PercentageOnly);
    property.setDataLabelPositiveColor({72, 72, 72, 1.0});
    EXPECT_EQ(told, "m_showDataLabels m_showDataLabelPercentages ");
    EXPECT_EQ(property.getLabelContains(), CqAxisChartLabelDisplayOption::PercentageOnly);

    told.clear();
    CqAxisChartProperty copy = property;
    copy.setDataStyle(CqChartDataStyle::Continuous);
    EXPECT_EQ(told, "") << "a copy tells nobody";
    property = copy;
    property.setDataDensity(CqChartDataDensity::Loose);
    EXPECT_EQ(told, "m_dataDensity ") << "assigning keeps whom it tells";

    told.clear();
    property.customResetProperties(CqChartResetType::Looks, &property);
    EXPECT_EQ(std::ranges::count(told, ' '), 7) << "all of them, though none has changed";
}
