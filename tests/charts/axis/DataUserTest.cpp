/*
 * Checks what a data user works out from a provider's table: the ranges of its axes, the names of
 * its values, and single values looked up by chart type. Most tests fill a SampleAxisTable by
 * hand, let Prepared run the user over it, and compare the result, often as one line of text made
 * by show(). The last one takes sample records instead and compares piled up parts with their
 * whole.
 */
#include "SampleAxisProvider.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/line/CqLineChartDataUser.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{

constexpr CqAxisChartType bar = CqAxisChartType::Bar;
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

/// The numbers of one chart type, in one line.
std::string show(const CqAxisChartDataUserAxisData& axis, CqAxisChartType type = bar)
{
    std::string text;
    const auto add = [&text](double number) {
        char buffer[32];
        // Four significant digits keep the expected texts short: 10 / 3 shows as 3.333. The space
        // after each number is part of the expected text.
        std::snprintf(buffer, sizeof buffer, "%.4g ", number);
        text += buffer;
    };
    // A chart type without an entry adds nothing, not even the name, so an axis without numbers
    // shows as an empty text.
    const auto addAll = [&](const char* name, const auto& values) {
        if (!values.contains(type))
            return;
        text += name;
        for (const double value : values.at(type))
            add(value);
    };
    const auto addOne = [&](const char* name, const auto& values) {
        if (!values.contains(type))
            return;
        text += name;
        add(values.at(type));
    };
    addAll("min ", axis.m_minValues);
    addAll("max ", axis.m_maxValues);
    addAll("avg ", axis.m_averageValues);
    addOne("in ", axis.m_minValue);
    addOne("to ", axis.m_maxValue);
    addOne("piled ", axis.m_minStackedValue);
    addOne("to ", axis.m_maxStackedValue);
    return text;
}

// The categories share the name "c", as these tests depend on their count and not on what they are
// called. With 0 categories the table has values but nothing to show them over.
SampleAxisTable barsOver(std::size_t categories, std::vector<SampleAxisTable::Value> values)
{
    SampleAxisTable table;
    table.categories.assign(categories, "c");
    table.values = std::move(values);
    return table;
}

/// Lines need no more than the groups themselves.
struct HostOfLines : SampleAxisProvider
{
    using SampleAxisProvider::SampleAxisProvider;
    // Claims to have no groups although the table may have some, so a user must not rely on this
    // count alone.
    std::size_t obtainGroupCount(CqChartDataUser*) override { return 0; }
};

struct Prepared
{
    // Runs the steps in the order they depend on: the provider first, then a reset of what an
    // earlier table left, then the preparation. The user is given the address of the provider in
    // here, so keep this object alive while the user may still ask it.
    explicit Prepared(SampleAxisTable table, CqAxisChartDataUser& user) : provider(std::move(table))
    {
        user.setDataProvider(&provider);
        user.resetData();
        user.customPrepareData(&provider);
    }
    SampleAxisProvider provider;
};

} // namespace

TEST(AxisChartDataUser, knowsTheRangeOfCategoriesThatAreNumbers)
{
    SampleAxisTable gaps;
    gaps.type = CqChartDataType::Number;
    gaps.numbers = {5, -3, 100, 7};
    // The third number, 100, is null and must not become the maximum. It still counts in the
    // average: (5 - 3 + 7) / 4 = 2.25.
    gaps.nulls = {{2}};
    SampleAxisTable positive = gaps;
    // Without a negative number the range begins at 0, not at 2. The one that is not a number adds
    // nothing but is counted: 12 / 4 = 3.
    positive.numbers = {2, 4, 6, notANumber};
    positive.nulls = {};
    SampleAxisTable fixed = gaps;
    // A fixed range replaces the one found in the numbers, and the average is then 0.
    fixed.setting.m_hasFixedRange = true;
    fixed.setting.m_minimum = 10;
    fixed.setting.m_maximum = 20;
    SampleAxisTable texts = fixed;
    // The fixed range stays set, but categories that are texts have no range at all.
    texts.type = CqChartDataType::String;

    const struct
    {
        SampleAxisTable table;
        const char* shown;
    } cases[] = {
        {gaps, "min -3 max 7 avg 2.25 in -3 to 7 piled -3 to 7 "},
        {positive, "min 0 max 6 avg 3 in 0 to 6 piled 0 to 6 "},
        {fixed, "min 10 max 20 avg 0 in 10 to 20 piled 10 to 20 "},
        {texts, ""},
    };
    for (const auto& c : cases) {
        CqAxisChartDataUser user(nullptr);
        SampleAxisTable table = c.table;
        // One bar of height 1 over each of the four categories, so that the bar type has an entry
        // to look up.
        table.values = {{"v", bar, {{1}, {1}, {1}, {1}}, {}}};
        const Prepared prepared(table, user);
        EXPECT_TRUE(user.getPreparedData());
        EXPECT_EQ(show(*user.getXAxisUserData()), c.shown);
    }
}

TEST(AxisChartDataUser, knowsTheRangesOfValuesAloneAndPiledUp)
{
    // Minimum, maximum and average are kept for each column: "a" has 10 to 20, "b" has -5 to 30.
    // In piles, positive and negative numbers add up apart from each other: 10 + 30 = 40 in the
    // first category, and 20 above but -5 below zero in the second.
    SampleAxisTable mixed = barsOver(2, {{"a", bar, {{10}, {20}}, {}}, {"b", bar, {{30}, {-5}}, {}}});
    SampleAxisTable gaps = barsOver(3, {{"a", bar, {{10}, {99}, {notANumber}}, {}}});
    // The 99 is left out as a gap and the third one is not a number, but the average still divides
    // by three categories: 10 / 3. The same 99 as a null must give the same line.
    gaps.gaps = {{0, 1}};
    SampleAxisTable nulls = gaps;
    nulls.gaps = {};
    nulls.nulls = {{0, 1}};
    SampleAxisTable split = barsOver(2, {{"a", bar, {{2, 3}, {4}}, {}}});
    split.groups = {"g", "h"};
    // The first category has 2 and 3 for both groups, the second only 4 for the group "h". Single
    // bars reach 4 and the highest pile 5, while the average is taken over the categories' sums:
    // (5 + 4) / 2 = 4.5.
    split.groupsOfCategories = {{0, 1}, {1}};
    SampleAxisTable restricted = barsOver(0, {{"a", bar, {{9}, {1}, {9}, {3}}, {}}});
    restricted.numbers = {0, 4, 5, 7};
    restricted.type = CqChartDataType::Number;
    restricted.setting.m_restrictToRange = true;
    restricted.setting.m_minimum = 4;
    restricted.setting.m_maximum = 4;
    SampleAxisTable continuous = restricted;
    // With the fixed range only the category 4 is left, whose value is 1. Without it the four
    // values 9, 1, 9 and 3 count, with an average of 22 / 4 = 5.5.
    continuous.setting.m_hasFixedRange = true;

    const struct
    {
        SampleAxisTable table;
        const char* shown;
    } cases[] = {
        {mixed, "min 10 -5 max 20 30 avg 15 12.5 in -5 to 30 piled -5 to 40 "},
        {gaps, "min 10 max 10 avg 3.333 in 0 to 10 piled 0 to 10 "},
        {nulls, "min 10 max 10 avg 3.333 in 0 to 10 piled 0 to 10 "},
        {split, "min 2 max 4 avg 4.5 in 0 to 4 piled 0 to 5 "},
        {restricted, "min 1 max 9 avg 5.5 in 0 to 9 piled 0 to 9 "},
        {continuous, "min 1 max 1 avg 1 in 0 to 1 piled 0 to 1 "},
    };
    for (const auto& c : cases) {
        CqAxisChartDataUser user(nullptr);
        const Prepared prepared(c.table, user);
        // The data of a chosen range exists only in some cases; where it does, that is what gets
        // compared.
        const bool isRestricted = user.getChosenYAxisUserData();
        EXPECT_EQ(show(isRestricted ? *user.getChosenYAxisUserData() : *user.getYAxisUserData()), c.shown);
    }
}

TEST(AxisChartDataUser, namesValuesAndGroupsOnce)
{
    const auto names = [](CqAxisChartDataUser& user, CqAxisChartType type) {
        std::string text;
        // The index is added only to names of groups, which makes two groups of the same name
        // distinguishable.
        for (const CqAxisChartValueNameInfo& name : user.getValueNames().at(type))
            text += name.m_name + (name.m_isGroup ? std::to_string(name.m_groupIndex) : "") + " ";
        return text;
    };
    const auto line = CqAxisChartType::Line;
    SampleAxisTable table =
        barsOver(1, {{"a", bar, {{1}}, {}}, {"a", bar, {{1}}, {}}, {"l", line, {{1}}, {}}});
    CqAxisChartDataUser user(nullptr);
    CqLineChartDataUser lines(nullptr);
    {
        const Prepared prepared(table, user);
        EXPECT_EQ(names(user, bar), "a a ") << "two columns of one name";
        EXPECT_EQ(user.obtainValueCount(bar), 2u);
        // Indices count within a chart type: the first line is the third column of the table,
        // after the two bars. A type without columns gives -1.
        EXPECT_EQ(user.obtainRealValueIndex(line, 0), 2);
        EXPECT_EQ(user.obtainRealValueIndex(CqAxisChartType::Scatter, 0), -1);
    }
    table.groups = {"g", "h"};
    table.groupsOfCategories = {{0}};
    {
        // The first block's provider is gone by now, and this points the user at a new one before
        // it is asked anything.
        const Prepared prepared(table, user);
        EXPECT_EQ(names(user, bar), "g0 h1 ") << "values that share their groups";
        const Prepared asLines(table, lines);
        EXPECT_EQ(names(lines, bar), "a a ") << "a line for each group, named by the provider";
        EXPECT_FALSE(lines.getValueNames().contains(line)) << "there are two groups";
        // Goes through prepareData() with a host that counts no groups, to show that the two
        // groups are still noticed.
        HostOfLines host(table);
        lines.setDataProvider(&host);
        lines.prepareData();
        EXPECT_FALSE(lines.getValueNames().contains(line)) << "also where the host counts nothing else";
    }
    table.groups.push_back("g");
    const Prepared prepared(table, user);
    EXPECT_EQ(names(user, bar), "g0 h1 g2 ") << "two groups of one name";
}

TEST(AxisChartDataUser, asksOnlyForWhatIsThere)
{
    CqAxisChartDataUser user(nullptr);
    SampleAxisTable table =
        barsOver(2, {{"l", CqAxisChartType::Line, {{1}, {2}}, {}}, {"b", bar, {{3}, {notANumber}}, {}}});
    const Prepared prepared(table, user);
    // The line comes first in the table, so the bar's own index 0 has to be translated to column
    // 1.
    EXPECT_EQ(user.obtainValueData(bar, {0, 0}), 3.0) << "the second value of the provider";
    // The bar of the second category is not a number, so its value counts as generated. Below, an
    // index beyond the only bar, or no index, gives 0 and does not fail.
    EXPECT_TRUE(user.obtainValueIsGenerated(bar, {0, 1}));
    EXPECT_EQ(user.obtainValueData(bar, {5, 0}), 0.0);
    EXPECT_EQ(user.obtainValueData(bar, {}), 0.0);
    EXPECT_EQ(user.obtainValueLabel(bar, 0), "b");
    EXPECT_EQ(user.obtainValueLabel(CqAxisChartType::Area, 0), "");
    // Taken while there is data. Preparing the original again without categories must not empty
    // the copy; only the assignment below does.
    CqAxisChartDataUser copy(user);

    const Prepared empty(barsOver(0, table.values), user);
    EXPECT_FALSE(user.getPreparedData());
    EXPECT_EQ(user.obtainValueCount(bar), 0u);
    EXPECT_EQ(copy.obtainValueCount(bar), 1u) << "has data of its own";
    copy = user;
    EXPECT_EQ(copy.obtainValueCount(bar), 0u);
}

TEST(AxisChartDataUser, readsTheSampleRecords)
{
    // The same sales twice: split by product here, and as one number for each region below.
    SampleAxisProvider provider(SalesColumn::Region, {SalesMeasure::Sales}, SalesColumn::Product);
    const SampleAxisProvider whole(SalesColumn::Region, {SalesMeasure::Sales});
    CqAxisChartDataUser user(nullptr);
    user.setDataProvider(&provider);
    user.prepareData();
    EXPECT_EQ(user.getValueNames().at(bar).size(), provider.m_table.groups.size());
    double highest = 0.0;
    for (const std::vector<double>& data : whole.m_table.values.front().data)
        highest = std::max(highest, data.front());
    // The highest pile has to equal the highest undivided bar. The numbers are added up in
    // different ways, so a relative difference of a millionth is allowed.
    EXPECT_NEAR(user.getYAxisUserData()->m_maxStackedValue.at(bar), highest, 1e-6 * highest)
        << "the products of a region make up its sales";
}
