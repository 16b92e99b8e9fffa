// A host's table has its own order, and columns that don't show. Neither may change what a chart shows, tells and asks.
#include "charts/ShownChart.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqTornadoChartDataView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

namespace
{

using Type = CqAxisChartType;
using Value = SampleAxisTable::Value;

/// Splits only the values that have several data in a category, and keeps the name of the datum whose menu was asked
/// for.
class HostTable : public SampleAxisProvider
{
public:
    using SampleAxisProvider::SampleAxisProvider;

    // Only category 0 is looked at, so a table needs at least one category here. A value counts as
    // split when that category holds two or more data; one datum means no groups.
    bool obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t value) override
    {
        return m_table.values[value].data[0].size() > 1;
    }
    // Hands no context back to the chart; the tests read `menu` instead. The text is made of
    // labels, because a column's index changes when another one is put before it and its label
    // does not.
    void* obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        const auto* element = dynamic_cast<CqAxisChartDataPath*>(path);
        // A path with sub-paths is read by its first one. Where that is of another class, the cast
        // gives null and `menu` stays as it was.
        if (element && !element->m_subPaths.empty())
            element = dynamic_cast<CqAxisChartDataPath*>(element->m_subPaths.front());
        if (element && !element->m_secondaryIndexPath.empty()) {
            // The first entry is the index of the value in the table. What follows it must not
            // depend on the order of the columns, as it goes into the text as bare numbers.
            CqIndexPath place = element->m_secondaryIndexPath;
            menu = m_table.values.at(place.front()).label;
            // With the path {1, 0}, an `m_index` of 1 and Rent as value 1, the text becomes "Rent
            // Rent 0". With a longer path `m_index` does not count values, and looking it up here
            // would name a wrong column or throw.
            if (element->m_index >= 0 && place.size() == 2) // else, it is the group's
                menu += " " + m_table.values.at(static_cast<std::size_t>(element->m_index)).label;
            for (auto index = place.begin() + 1; index != place.end(); ++index)
                menu += " " + std::to_string(*index);
        }
        return nullptr;
    }

    // A click that finds no datum leaves this untouched, so `ask` clears it before each click.
    std::string menu;
};

/// Says that only what doesn't show has groups.
class HostOfHiddenGroups : public HostTable
{
public:
    using HostTable::HostTable;

    // Compares by type alone, however many data the hidden value has. The tables for this host
    // have one datum in each category and no groups of their own, so groups come only from the
    // answers below.
    bool obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t value) override
    {
        return m_table.values[value].type == Type::Unknown;
    }
    std::size_t obtainGroupCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainUniqueGroupDataCount(CqChartDataUser*) override { return 2; }
    std::string obtainUniqueGroupData(CqChartDataUser*, std::size_t, bool) override { return "Tea"; }
};

/// Has lost its groups, but says what it said before.
class HostWithoutGroups : public HostTable
{
public:
    using HostTable::HostTable;

    // A chart that went by this answer alone would look for groups in a table that has none.
    bool obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t) override { return true; }
};

// A kind of chart and a table that suits it. Where a test passes other tables to `ask`, the name
// and the table here stay empty and only `create` matters.
struct TableCase
{
    const char* name;
    CqChart* (*create)();
    SampleAxisTable table;
    Type hidden = Type::Unknown; ///< what doesn't show in such a chart

    // GoogleTest finds this by argument-dependent lookup and uses it to print the parameter.
    // Without it, a failure would show the bytes of the struct.
    friend void PrintTo(const TableCase& tableCase, std::ostream* stream) { *stream << tableCase.name; }
};

/// What the chart shows, and at many places its tooltip and whose menu the host is asked for.
template<class Host = HostTable>
std::pair<std::string, std::vector<std::string>> ask(const TableCase& kind, SampleAxisTable table)
{
    ShownChart shown({kind.name, kind.create, {}});
    Host host(std::move(table));
    shown.load(host);
    // Taken before the pointer moves, so that nothing that hovering changes gets into the picture.
    const std::string pixels = shown.obtainPixels();
    std::vector<std::string> answers;
    // Five rows of ten places, always in the same order. Two runs thus give 50 answers each, which
    // can be compared one by one.
    for (int y = 60; y < 230; y += 34)
        for (int x = 50; x < 350; x += 30) {
            // The pointer comes from one pixel to the left, so each place is reached by a small
            // move and not only by a jump from the place before.
            for (const int step : {1, 0})
                shown.hover(x - step, y);
            std::string answer;
            // Rows count only while a tooltip shows, so those of an earlier place cannot slip into
            // this answer.
            if (cqGlobalHint.getLastShowingControl())
                for (const CqHintRowInfo& row :
                     dynamic_cast<CqAxisChart&>(shown.chart()).getHintInfo().rowInfos)
                    answer += row.category + "=" + row.value + "|";
            host.menu.clear();
            // The click is given no place; it relies on the hovering above to have left the
            // pointer at (x, y).
            CqDesktop::click(VK_RBUTTON);
            // Tooltip and menu make one text, such as "Rent=44|Rent Rent 0". It is empty where the
            // place has neither.
            answers.push_back(answer + host.menu);
        }
    return {pixels, answers};
}

CqChart* makeStacked()
{
    auto* const chart = new CqBarChart;
    chart->getYAxisProperty()->setIsStacked(true);
    return chart;
}

/// Bars on a scale of numbers.
template<class Chart>
CqChart* makeContinuous()
{
    auto* const chart = new Chart;
    chart->getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
    return chart;
}

Value makeValue(const char* label, Type type, std::vector<double> data)
{
    // Each datum gets a list of its own: {40, 70, 55} becomes {{40}, {70}, {55}}. `HostTable`
    // takes such a value as one without groups.
    Value value{label, type, {}, {}};
    for (const double datum : data)
        value.data.push_back({datum});
    return value;
}

SampleAxisTable makeTable(std::vector<Value> values)
{
    SampleAxisTable table;
    table.categories = {"North", "East", "South"};
    table.values = std::move(values);
    return table;
}

// All six figures differ, so a tooltip tells by its figure alone which datum it is about.
SampleAxisTable makeTable(Type first, Type second)
{
    return makeTable({makeValue("Sales", first, {40, 70, 55}), makeValue("Cost", second, {30, 45, 60})});
}

SampleAxisTable splitByGroups(std::vector<std::string> labels)
{
    SampleAxisTable table = makeTable({});
    table.groups = {"Tea", "Juice"};
    table.groupsOfCategories = {{0, 1}, {0, 1}, {0, 1}};
    double more = 0.0;
    // `more` keeps the values apart. The braces are evaluated from left to right, so the first
    // label gets {20, 30}, {35, 26}, {15, 45} and the second {21, 30}, {35, 27}, {15, 45}.
    for (const std::string& label : labels)
        table.values.push_back({label, Type::Bar, {{20 + more++, 30}, {35, 25 + more}, {15, 45}}, {}});
    return table;
}

/// In `node` and below it.
template<class Node>
std::vector<Node*> findAll(CqObject& node)
{
    // A node comes before those below it. Nodes that are not visible are found too.
    std::vector<Node*> found;
    if (auto* const self = dynamic_cast<Node*>(&node))
        found.push_back(self);
    for (CqObject* const child : node.getChildren())
        for (Node* const other : findAll<Node>(*child))
            found.push_back(other);
    return found;
}

SampleAxisTable makeSteps(SampleAxisTable table)
{
    table.makeSteps();
    return table;
}

// Needs a table of three categories, one for each number. They start at 0, 10 and 20 and are 10
// wide, so the last one ends at 30, the fixed maximum.
SampleAxisTable placeOnScale(SampleAxisTable table)
{
    table.type = CqChartDataType::Number;
    table.numbers = {0.0, 10.0, 20.0};
    table.rangeWidth = 10.0;
    table.setting.m_hasFixedRange = true;
    table.setting.m_maximum = 30.0;
    return table;
}

std::vector<TableCase> tableCases()
{
    // Bars on a scale come twice, because a line beside them is a second way for a column not to
    // show. Each name becomes part of a test's name.
    return {
        {"Bars", make<CqBarChart>, makeTable(Type::Bar, Type::Bar)},
        {"Piles", makeStacked, makeTable(Type::Bar, Type::Bar)},
        {"BarsOnScale", makeContinuous<CqBarChart>, placeOnScale(makeTable(Type::Bar, Type::Bar))},
        {"BarsOnScaleBesideLine", makeContinuous<CqBarChart>, placeOnScale(makeTable(Type::Bar, Type::Bar)),
         Type::Line},
        {"Groups", make<CqBarChart>, splitByGroups({"Sales"})},
        {"Tornado", make<CqTornadoChart>, makeTable(Type::Bar, Type::Bar)},
        {"TornadoOfGroups", make<CqTornadoChart>, splitByGroups({"Sales"})},
        {"TornadoOfPiles", make<CqTornadoChart>, splitByGroups({"Sales", "Cost"})},
        {"Waterfall", make<CqWaterfallChart>,
         makeSteps(makeTable({makeValue("Sales", Type::Bar, {40, -7, 5})}))},
        {"WaterfallOfGroups", make<CqWaterfallChart>, makeSteps(splitByGroups({"Sales"}))},
        {"Lines", make<CqLineChart>, makeTable(Type::Line, Type::Line)},
        {"LinesOnBothAxes", make<CqLineChart>, makeTable(Type::Line, Type::SecondaryLine)},
        {"Areas", make<CqAreaChart>, makeTable(Type::Area, Type::Area)},
        {"LineBars", make<CqLineBarChart>, makeTable(Type::Bar, Type::Line)},
        {"Bubbles", make<CqScatterChart>, bubblesOfOrders(20)},
    };
}

class HiddenColumn : public testing::TestWithParam<TableCase>
{
};

// GoogleTest wants these to be unique and without spaces or punctuation, which the names in
// `tableCases` must keep to.
std::string nameOf(const testing::TestParamInfo<TableCase>& info)
{
    return info.param.name;
}

} // namespace

TEST_P(HiddenColumn, changesNothing)
{
    const TableCase& kind = GetParam();
    const auto expected = ask(kind, kind.table);
    // If no place of the grid hit anything, the comparisons below would hold for empty answers and
    // prove nothing.
    EXPECT_TRUE(
        std::ranges::any_of(expected.second, [](const std::string& answer) { return !answer.empty(); }));
    // The last round puts the column behind all others: two values give the places 0, 1 and 2.
    for (std::size_t place = 0; place <= kind.table.values.size(); ++place) {
        SampleAxisTable table = kind.table;
        // 900 is far above the 70 that `makeTable` gives at most, so a hidden column that reached
        // the scale would shrink the bars and change the picture.
        table.values.insert(table.values.begin() + static_cast<std::ptrdiff_t>(place),
                            makeValue("Hidden", kind.hidden, {900, 900, 900}));
        std::set<CqIndexPath> gaps; // of steps
        for (CqIndexPath gap : table.gaps) {
            // A gap starts with the index of its value, which moves up by one if the new column
            // stands at or before it. With the place 1, {0, 2} stays and {1, 2} becomes {2, 2}.
            // Entries of a set are const, hence the copy into a new one.
            gap.front() += gap.front() >= place;
            gaps.insert(gap);
        }
        table.gaps = gaps;
        const auto [pixels, answers] = ask(kind, table);
        // Compared inside EXPECT_TRUE, so that a failure doesn't print two whole pictures.
        EXPECT_TRUE(pixels == expected.first) << "at " << place;
        EXPECT_EQ(answers, expected.second) << "at " << place;
    }
}

INSTANTIATE_TEST_SUITE_P(AllKinds, HiddenColumn, testing::ValuesIn(tableCases()), nameOf);

TEST(ColumnOrder, doesNotMatterBetweenBarsAndLines)
{
    const Value sales = makeValue("Sales", Type::Bar, {40, 70, 55});
    const Value cost = makeValue("Cost", Type::Bar, {30, 45, 60});
    const Value margin = makeValue("Margin", Type::Line, {10, 25, -5});
    const TableCase lineBars{"", make<CqLineBarChart>, {}};
    const auto expected = ask(lineBars, makeTable({sales, cost, margin}));
    // Only the line changes its place. Sales stays before Cost throughout, since the order among
    // bars is one that may show.
    EXPECT_EQ(ask(lineBars, makeTable({margin, sales, cost})), expected);
    EXPECT_EQ(ask(lineBars, makeTable({sales, margin, cost})), expected);
}

TEST(ColumnOrder, leavesBarsWithoutGroupsWhereOnlyAnotherColumnHasSome)
{
    const SampleAxisTable plain = makeTable(Type::Bar, Type::Bar);
    for (const TableCase& kind :
         {TableCase{"", make<CqBarChart>, {}}, TableCase{"", make<CqTornadoChart>, {}},
          TableCase{"", make<CqWaterfallChart>, {}}}) {
        const auto expected = ask(kind, plain);
        for (const Type type : {Type::Unknown, Type::Line})
            for (std::size_t place = 0; place <= plain.values.size(); ++place) {
                // Gives the table its groups, which `plain` lacks. The host thus has groups to
                // tell of, though no column that shows is split by them.
                SampleAxisTable table = splitByGroups({"Stock"});
                // `exchange` returns the old values as a temporary, so the split one has to be
                // copied out of it; a reference would dangle after this statement.
                Value split = std::exchange(table.values, plain.values).front();
                split.type = type;
                table.values.insert(table.values.begin() + static_cast<std::ptrdiff_t>(place), split);
                EXPECT_EQ(ask(kind, table), expected);
            }
    }
}

TEST(ColumnOrder, leavesLinesWithoutGroupsWhereOnlyAHiddenColumnHasSome)
{
    const SampleAxisTable plain = makeTable(Type::Line, Type::Line);
    const TableCase lines{"", make<CqLineChart>, {}};
    const auto expected = ask(lines, plain);
    for (std::size_t place = 0; place <= plain.values.size(); ++place) {
        // The table itself has no groups; `HostOfHiddenGroups` claims them for the hidden column
        // only. What is expected comes from a plain `HostTable`.
        SampleAxisTable table = plain;
        table.values.insert(table.values.begin() + static_cast<std::ptrdiff_t>(place),
                            makeValue("Stock", Type::Unknown, {900, 900, 900}));
        EXPECT_EQ(ask<HostOfHiddenGroups>(lines, table), expected) << "at " << place;
    }
}

TEST(ColumnOrder, leavesValuesWithoutGroupsWhereTheHostHasNone)
{
    // Tables with groups are left out, as they don't fit a host that has lost its own.
    for (const TableCase& kind : tableCases())
        if (kind.table.groups.empty())
            EXPECT_EQ(ask<HostWithoutGroups>(kind, kind.table), ask(kind, kind.table)) << kind.name;
}

/// Only one value shows its groups. The others would show them as if they were theirs.
TEST(ColumnOrder, doesNotMatterWhereGroupsSplitOneColumn)
{
    for (const TableCase& kind : {TableCase{"", make<CqBarChart>, {}}, TableCase{"", makeStacked, {}},
                                  TableCase{"", make<CqWaterfallChart>, {}}}) {
        SampleAxisTable first = splitByGroups({"Sales"});
        SampleAxisTable last = first;
        const Value rent = makeValue("Rent", Type::Bar, {44, 44, 44});
        first.values.push_back(rent);
        last.values.insert(last.values.begin(), rent);
        // Pictures must be equal too, so where the bars stand may not follow the order of these
        // two columns.
        EXPECT_EQ(ask(kind, last), ask(kind, first));
    }
}

TEST(ColumnOrder, givesOneSideOfATornadoNoGroupsOfTheOther)
{
    SampleAxisTable table = splitByGroups({"Sales"});
    table.values.push_back(makeValue("Rent", Type::Bar, {44, 44, 44}));
    // Sales comes first in one turn and Rent in the other; the swap runs after each turn.
    for (int turn = 0; turn < 2; ++turn, std::swap(table.values.front(), table.values.back())) {
        const std::vector<std::string> answers = ask({"", make<CqTornadoChart>, {}}, table).second;
        const auto isAbout = [](const char* name) {
            return [name](const std::string& answer) { return answer.starts_with(name); };
        };
        // Tea has 20 of the 20 + 30 in North, hence 40%. Rent has no groups, so its row has no
        // share, and "Tea=44" would be its figure under a group of Sales.
        EXPECT_TRUE(std::ranges::any_of(answers, isAbout("Tea=20 (40.00%)|Juice=30")));
        EXPECT_TRUE(std::ranges::any_of(answers, isAbout("Rent=44|Rent Rent 0")));
        EXPECT_FALSE(std::ranges::any_of(answers, isAbout("Tea=44")));
    }
}

/// A bar in the colour of Tea would be the rent of that.
TEST(ColumnOrder, givesOneSideOfATornadoNoColourAndNoFiguresOfTheGroupsOfTheOther)
{
    SampleAxisTable table = splitByGroups({"Sales"});
    table.values.push_back(makeValue("Rent", Type::Bar, {44, -10, 44}));
    for (int turn = 0; turn < 2; ++turn, std::swap(table.values.front(), table.values.back())) {
        HostTable host(table);
        ShownChart shown({"", make<CqTornadoChart>, {}});
        shown.load(host);
        // Only the last of three entries is on. The figures expected below are then those of Rent
        // alone, in both turns.
        shown.chart().loadJsonStringProperties(R"({"m_valueShownList": [false, false, true]})", nullptr);
        shown.paint();
        std::set<std::string> figures;
        std::set<int> greens, greensOfRent; // enough to tell their colours apart
        for (CqTornadoChartDataView* const side : findAll<CqTornadoChartDataView>(shown.chart())) {
            for (const CqChartLabel* const label : side->getLabels())
                figures.insert(label->getText());
            for (CqStackedBarSegment* const segment : findAll<CqStackedBarSegment>(*side)) {
                // The path starts with the index in the table, which changes with the turn, so the
                // label decides whose segment it is.
                const bool isRent = table.values.at(segment->getValuePath().front()).label == "Rent";
                (isRent ? greensOfRent : greens).insert(segment->getColor().G);
                // The loss of 10 is the lowest figure, and both sides are shifted by it: -10 is
                // drawn as 0 and 44 as 54. A side that looked only at its own figures would not be
                // shifted alike.
                EXPECT_EQ(segment->getValue(), segment->getDisplayValue() + 10) << "both have one scale";
            }
        }
        // As a set, the two figures of 44 count once.
        EXPECT_EQ(figures, (std::set<std::string>{"44", "-10"}));
        // One green each for Tea and Juice, and a third one for Rent that is neither of them.
        EXPECT_EQ(greens.size(), 2U);
        EXPECT_EQ(greensOfRent.size(), 1U);
        EXPECT_FALSE(greens.contains(*greensOfRent.begin()));
    }
}
