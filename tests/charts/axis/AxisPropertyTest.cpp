/*
 * Checks on a bare axis property which keys it tells its listener when it's set, read from JSON,
 * replayed, copied or reset. Property collects the keys in one string, and takeTold hands them
 * over and empties it, so a check sees only what has happened since the last take. Calls of
 * takeTold without a check clear away the keys of the preparations.
 */
#include "charts/axis/CqAxisProperty.h"

#include "chart/CqChartResetType.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <string>

namespace
{

/// A property with the keys that it has told.
struct Property : CqAxisProperty
{
    Property()
    {
        setUpdatedEvent([this](const std::string& key) { told += (told.empty() ? "" : " ") + key; });
    }
    std::string takeTold() { return std::exchange(told, {}); }

    std::string told;
};

// One more than the spaces between them: "m_showAxis m_showTitle" gives 2. An empty text needs its
// own answer, as it has no space either.
int countWords(const std::string& text)
{
    return text.empty() ? 0 : 1 + std::ranges::count(text, ' ');
}

} // namespace

TEST(CqAxisProperty, tellsTheKeyOfEachChange)
{
    Property property;
    property.setShowAxis(true); // as it is
    // An alpha of 1e-9 is too close to the color that the property has to count as a change.
    property.setAxisColor({0, 0, 0, 1e-9});
    EXPECT_EQ(property.takeTold(), "");
    property.setShowAxis(false);
    property.setCustomMinAxisValue(NAN);
    property.setCustomMinAxisValue(NAN); // equals nothing
    EXPECT_EQ(property.takeTold(), "m_showAxis m_customMinAxisValue m_customMinAxisValue");

    // Only the first value fits its key. The unknown rotation and the text in place of a length
    // are passed over without being told.
    property.loadJsonString(
        R"({"m_showGridLine":true,"m_tickLabelRotationType":"Sideways","m_axisLength":"long"})", nullptr);
    EXPECT_EQ(property.takeTold(), "m_showGridLine");
}

TEST(CqAxisProperty, copiesValuesButNotWhomItTells)
{
    Property property;
    property.setTitleValue("Sales");
    property.setDefaultTitleValue("Sum of sales");
    property.takeTold();
    CqAxisProperty copy = property;
    copy.setTitleValue("Costs");
    EXPECT_EQ(copy.getDefaultTitleValue(), "Sum of sales");
    EXPECT_EQ(property.takeTold(), "");
    // Named in full because the assignment of Property hides that of its base and would ask for a
    // Property. Only the base part is assigned, so the collected keys stay.
    property.CqAxisProperty::operator=(copy);
    property.setShowTitle(false);
    EXPECT_EQ(property.getTitleValue(), "Costs");
    EXPECT_EQ(property.takeTold(), "m_showTitle");
}

/// Charts rely on the keys of each kind, and on their order.
TEST(CqAxisProperty, writesReplaysAndResetsDifferentKeys)
{
    Property property, other;
    property.setDefaultTitleValue("Sum of sales");
    EXPECT_EQ(property.obtainJsonStringProperties().find("m_defaultTitleValue"), std::string::npos);
    property.takeTold();

    property.triggerAllPropertiesEvents();
    const std::string replayed = property.takeTold();
    // A key added to the replay or taken from it changes this number.
    EXPECT_EQ(countWords(replayed), 28);
    EXPECT_EQ(replayed.find("m_axisColor"), std::string::npos);

    other.setTitleValue("Costs");
    other.setShowTitle(false);
    // Looks bring along whether the title shows, but not its text, which stays empty until
    // everything is reset below.
    property.customResetProperties(CqChartResetType::Looks, &other);
    EXPECT_EQ(property.takeTold(),
              "m_titleProperty m_showTitle m_showAxis m_showGridLine m_showTickLabels m_showTitleAtEndOfAxis "
              "m_axisAndTickLabelColor m_scrollBarColor m_scrollBarSliderColor");
    EXPECT_EQ(property.getTitleValue(), "");
    property.customResetProperties(CqChartResetType::All, &other);
    EXPECT_EQ(countWords(property.takeTold()), 25);
    EXPECT_EQ(property.getTitleValue(), "Costs");
    // With nothing to take over from, even a reset of everything tells no key.
    property.customResetProperties(CqChartResetType::All, nullptr);
    EXPECT_EQ(property.takeTold(), "");
}
