/*
 * Checks how a tree map chart turns the figures of a provider into tiles, texts, colours and
 * legend entries. Tests describe their data as a map from index paths to the values below them,
 * and the Tree provider answers the chart from it. The helper for showing sizes the chart and
 * takes it through preparing, reloading and layout, in that order. Other helpers then read the
 * tiles back as strings in which "|" ends each part. A test that changes the data has to prepare
 * again before it looks at the legend, and to reload and lay out before it looks at new tiles.
 */
#include "charts/map/CqTreeMapChart.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "charts/map/CqTile.h"
#include "charts/map/CqTreeMapChartDataProvider.h"
#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqLegend.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <optional>

namespace
{

using Values = std::map<CqIndexPath, std::vector<double>>;

constexpr double nullFigure = 777.0; ///< what a host has for a value that it calls null

/// The members below each path, with their values. The root has the sum of those that are numbers, unless it has a total
/// of its own.
class Tree : public CqTreeMapChartDataProvider
{
public:
    // With one dimension, {{}, {60, 40}} and {{0}, {50, 10}} make two members, the first with two
    // details and the second a leaf. With two dimensions, paths of length one and two belong to
    // the dimensions, and longer ones are details.
    explicit Tree(const Values& values, std::size_t dimensions = 1)
        : m_values(values), m_dimensions(dimensions)
    {
    }

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return m_dimensions; }
    std::uint64_t obtainDimensionDataCount(CqChartDataUser*, CqIndexPath path) override
    {
        return membersBelow(path).size();
    }
    std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath path) override
    {
        return membersBelow(path).size();
    }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override { return nameOf(path); }
    // The place among the siblings times the step: with 0.025 the first member is 0 and the second
    // 0.025. The path must have an element, as back() needs one.
    double obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath path) override
    {
        return m_step * path.back();
    }
    CqChartDataType obtainDimensionDataType(CqChartDataUser*, std::size_t) override { return m_type; }
    std::string obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path) override
    {
        return nameOf(path);
    }
    double obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath path) override
    {
        return m_step * path.back();
    }
    CqChartDataType obtainDimensionDetailDataType(CqChartDataUser*, CqIndexPath) override { return m_type; }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override
    {
        // The last index picks the value from the list of its parent. A path outside the data
        // throws from at() rather than giving a figure.
        if (!path.empty()) {
            const auto index = path.back();
            path.pop_back();
            return membersBelow(path).at(index);
        }
        // Losses are summed too, so {60, 40, 20, -50} has the total 70. A NaN would spoil the sum
        // and a null would add its 777, so both count as zero.
        double sum = 0.0;
        for (const double value : membersBelow({}))
            sum += std::isnan(value) || value == nullFigure ? 0.0 : value;
        return m_total.value_or(sum);
    }
    // Calls the virtual obtainValueData, so a derived provider that counts requests for values, or
    // reacts to them, sees the null checks as well.
    bool obtainValueDataIsNull(CqChartDataUser* user, CqIndexPath path) override
    {
        return obtainValueData(user, path) == nullFigure;
    }
    // The red channel carries the first index of the path that the chart asks with, so a tile's
    // colour tells which place it was asked for.
    bool obtainValueDataColor(CqChartDataUser*, CqIndexPath path, CqColor& color) override
    {
        color = CqColor(static_cast<int>(path.at(0)), 0, 0, m_opacity);
        return true;
    }
    // Keeps the paths in the order of the requests, for tests that check who is asked about a
    // menu, and when.
    bool obtainDataShouldRightClickAction(CqChartDataUser*, CqChartDataPath* path) override
    {
        m_menus.push_back(path->m_indexPath);
        return true;
    }

    Values m_values;
    // When set, this replaces the sum as the answer for the empty path, as with averages, whose
    // total isn't the sum of the parts.
    std::optional<double> m_total;
    std::size_t m_dimensions;
    CqChartDataType m_type = CqChartDataType::String;
    double m_step = 1.0; ///< between the members' numbers
    double m_opacity = 1.0;
    std::vector<CqIndexPath> m_menus;

private:
    std::vector<double> membersBelow(const CqIndexPath& path) const
    {
        // An unknown path gives an empty list, hence a count of zero, and that is what makes a
        // member a leaf.
        const auto found = m_values.find(path);
        return found == m_values.end() ? std::vector<double>() : found->second;
    }
    static std::string nameOf(const CqIndexPath& path)
    {
        // The letter follows the place among the siblings: 0 gives "a" and 19 gives "t". Members
        // of different parents can share a name.
        return std::string(1, static_cast<char>('a' + path.back()));
    }
};

// Without padding and legend the root tile has the whole size, so the expected places follow from
// width and height alone. The chart gets the address of the provider, which must live as long as
// the chart may ask it.
void show(CqTreeMapChart& chart, CqChartDataProvider& provider, int width = 400, int height = 300)
{
    chart.setPadding({});
    chart.setShowChartLegend(false);
    chart.setRect({0, 0, width, height});
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.layout();
}

// Looks at direct children only and keeps their order, so an index into the result names a tile
// among its siblings. Children of other types are left out, such as labels when tiles are wanted.
template<class Node>
std::vector<Node*> childrenOf(CqObject& parent)
{
    std::vector<Node*> found;
    for (CqObject* child : parent.getChildren())
        if (auto* const node = dynamic_cast<Node*>(child))
            found.push_back(node);
    return found;
}

CqTile& rootTile(CqTreeMapChart& chart)
{
    return *childrenOf<CqTile>(chart).at(0);
}

std::string placesOf(CqTile& tile)
{
    std::string text;
    for (CqTile* child : childrenOf<CqTile>(tile))
        text += show(child->getRect()) + "|";
    return text;
}

/// The texts that show in a tile, from the top, and from the left.
std::string textsOf(CqTile& tile)
{
    // The key has y before x, so the map sorts the texts as they are read. Of two visible labels
    // at the same place only the later one would remain.
    std::map<std::pair<int, int>, std::string> texts;
    for (CqChartLabel* label : childrenOf<CqChartLabel>(tile))
        if (label->getVisible())
            texts[{label->getRect().y, label->getRect().x}] = label->getText();
    std::string all;
    for (const auto& [place, text] : texts)
        all += text + "|";
    return all;
}

std::string legendOf(CqTreeMapChart& chart)
{
    std::string text;
    for (std::size_t i = 0; i < chart.obtainLegendCellSize(); ++i)
        text += chart.obtainLegendLabel(i) + "|";
    return text;
}

} // namespace

TEST(TreeMapChart, tilesItsRoomByValue)
{
    // The largest value comes first and gaps of 2 come off the later tiles. For {4, 3, 2, 1} in
    // 400 x 300, the 4 takes 4/10 of the height, 120. Of the 180 left, 2 are gap, which leaves
    // 178. There the 3 takes 3/6 of the width, 200, and the 2 and the 1 share the right side as
    // 120 and 60, less gaps. Losses, NaN and nulls get a tile without area beside gains, and with
    // nothing but losses there are no tiles.
    const struct
    {
        std::vector<double> values;
        CqSize size;
        const char* places;
    } cases[] = {
        {{1, 3}, {400, 100}, "0 0 300 100|302 0 98 100|"},
        {{4, 3, 2, 1}, {400, 300}, "0 0 400 120|0 122 200 178|202 122 198 118|202 242 198 58|"},
        {{5, 5, -1}, {400, 100}, "0 0 200 100|202 0 198 100|202 102 198 0|"},
        {{7}, {50, 40}, "0 0 50 40|"},
        {{1, 1, 1}, {0, 40}, "0 0 0 0|0 0 0 0|0 0 0 0|"},
        {{1, std::numeric_limits<double>::quiet_NaN()}, {400, 100}, "0 0 400 100|402 0 0 100|"},
        {{nullFigure, 1}, {400, 100}, "0 0 400 100|402 0 0 100|"},
        {{5, -5}, {400, 100}, "0 0 400 100|402 0 0 100|"},
        {{-5, -1}, {400, 100}, ""},
    };
    for (const auto& c : cases) {
        Tree tree(Values{{{}, c.values}});
        CqTreeMapChart chart;
        show(chart, tree, c.size.width, c.size.height);
        EXPECT_EQ(placesOf(rootTile(chart)), c.places);
    }

    // One level further down the gap is 1 instead of 2: three equal details share 300 as 100, 99
    // and 99.
    Tree nested(Values{{{}, {3}}, {{0}, {1, 1, 1}}});
    CqTreeMapChart chart;
    show(chart, nested, 90, 300);
    EXPECT_EQ(placesOf(*childrenOf<CqTile>(rootTile(chart)).at(0)), "0 0 90 100|0 101 90 99|0 201 90 99|");
}

TEST(TreeMapChart, joinsDimensionsAndNestsDetails)
{
    // The paths {0, 0}, {0, 1} and {1, 0} have the values 10, 20 and 70. Each is one tile right
    // below the root, named after both of its members, and {1, 0} has two details inside.
    Tree tree(Values{{{}, {30, 70}}, {{0}, {10, 20}}, {{1}, {70}}, {{1, 0}, {60, 10}}}, 2);
    CqTreeMapChart chart;
    show(chart, tree);
    EXPECT_EQ(legendOf(chart), "b a|a b|a a|") << "the largest first";
    const std::vector<CqTile*> groups = childrenOf<CqTile>(rootTile(chart));
    EXPECT_EQ(textsOf(*groups[0]), "b a|") << "over its details";
    EXPECT_EQ(textsOf(*childrenOf<CqTile>(*groups[0]).at(0)), "a|60|");
    EXPECT_EQ(textsOf(*groups[1]), "a b|20|");

    // Leaves have menus, and the chart as a whole.
    const std::vector<CqIndexPath> menus{{}, {0, 1}, {0, 0}, {1, 0, 0}, {1, 0, 1}};
    // {1, 0} is missing, since it has details and is no leaf. Its two leaves are asked about after
    // those without a group.
    EXPECT_EQ(tree.m_menus, menus);

    // Names now come from the numbers, which are the indexes while the step is 1, so "b a" turns
    // into "1 a". Preparing is enough for the legend.
    tree.m_type = CqChartDataType::Number;
    chart.prepareData();
    EXPECT_EQ(legendOf(chart), "1 a|0 b|0 a|") << "only the first dimension has a format";

    tree.m_step = 0.025;
    chart.prepareData();
    chart.reloadData();
    chart.layout();
    EXPECT_EQ(legendOf(chart), "0.025 a|0 b|0 a|") << "names have all digits";
    CqTile& group = *childrenOf<CqTile>(rootTile(chart)).at(0);
    // The detail with the value 10 has index 1 and so the number 0.025, which must not be rounded
    // in a tile either.
    EXPECT_EQ(textsOf(*childrenOf<CqTile>(group).at(1)), "0.025|10|");
}

TEST(TreeMapChart, groupsSmallValues)
{
    Tree tree(Values{{{}, {1, 60, 3, 30, 7, -1}}});
    CqTreeMapChart chart;
    // This has no effect in the default style, where the legend still lists all six members.
    chart.setGroupValueLessThan(5.0);
    show(chart, tree);
    EXPECT_EQ(legendOf(chart), "b|d|e|c|a|f|");
    chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
    chart.setShowPercentage(true);
    chart.layout();
    // The provider's total is 100 and the limit is five percent of it. The 7 of "e" stays, while
    // the 3 of "c" and the 1 of "a" go into "Others". The loss "f" has no entry of its own.
    EXPECT_EQ(legendOf(chart), "b|d|e|Others|");
    const std::vector<CqTile*> tiles = childrenOf<CqTile>(rootTile(chart));
    ASSERT_EQ(tiles.size(), 4u);
    // The gains add up to 101, and 60 / 101 is 59.4%. With the loss taken off it would be 60%.
    EXPECT_EQ(textsOf(*tiles[0]), "b|60 (59.4%)|") << "the loss is no part of the whole";

    const auto paintedColor = [](CqTile& tile) {
        return childrenOf<CqChartLabel>(tile).at(0)->obtainPaintedColor();
    };
    // The first tile is nearly black and keeps each of these text colours. On the light "Others"
    // only 230 grey stays as set, and the other two are painted in a different colour.
    for (const CqColor color : {chart.getTextColor(), CqColor(230, 230, 230), CqColor(255, 255, 255)}) {
        chart.setTextColor(color);
        EXPECT_EQ(paintedColor(*tiles[0]), color);
        EXPECT_EQ(paintedColor(*tiles[3]) == color, color.R == 230) << "white can't be read on a light grey";
    }

    // Colours are asked for by place. "Others" has one of its own.
    const CqColor colors[] = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {240, 240, 240, 0.7}};
    // The first tile is "b", which has index 1 in the data, yet its red is 0: the chart asks with
    // the place after sorting, not with the index in the data.
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(tiles[i]->getColor(), colors[i]);
        EXPECT_EQ(chart.getChartLegend()->obtainLegendCellColor(i), colors[i]);
    }
    std::vector<CqIndexPath> paths;
    EXPECT_TRUE(chart.obtainSortedIndexPathsByColorOrder(paths));
    // Members within "Others" and the loss keep their paths here, although the legend has only
    // four entries. These paths hold indexes of the data, so "b" is {1}.
    EXPECT_EQ(paths.size(), 6u);
    EXPECT_EQ(paths.front(), CqIndexPath{1});

    chart.setTileStyle(CqTreeMapChartTileStyle::Default);
    EXPECT_EQ(legendOf(chart), "b|d|e|c|a|f|");

    // The limit follows this total, so it is 0.5 and the smallest gain, 1, stays above it. Five
    // percent of the gains would be 5.05, and "c" and "a" would be grouped.
    tree.m_total = 10; // an average: of the sum of all, five percent would be more than the smallest value
    chart.prepareData();
    chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
    EXPECT_EQ(legendOf(chart), "b|d|e|c|a|") << "a loss alone takes nothing of the map";
}

TEST(TreeMapChart, keepsEqualValuesInTheirOrder)
{
    // std::sort promises no order among equal elements, and with only a few of them that may go
    // unnoticed, hence twenty members. The last one, "t", is larger and has to move to the front
    // past all the others.
    std::vector<double> values(20, 5.0);
    values.back() = 7.0;
    Tree tree(Values{{{}, values}});
    CqTreeMapChart chart;
    show(chart, tree);
    EXPECT_EQ(legendOf(chart), "t|a|b|c|d|e|f|g|h|i|j|k|l|m|n|o|p|q|r|s|");
}

// Also where losses in the details of a grouped member are no part of its value.
TEST(TreeMapChart, countsWhatHasATile)
{
    // A member within "Others" counts with its own value, not with the gains among its details. In
    // the first case that is 60 / (60 + 40) = 60%, where the detail of 100 would make it 60 / 160.
    // In the second the member is worth -10, so its detail of 100 gets no tile and "a" has the
    // whole map.
    const struct
    {
        Values values;
        const char* texts;
    } cases[] = {
        {{{{}, {60, 40}}, {{1}, {100, -60}}}, "a|60 (60%)|Others|40 (40%)|"},
        {{{{}, {60, -10}}, {{1}, {100, -110}}}, "a|60 (100%)|"},
        {{{{}, {60, 0, -3}}}, "a|60 (100%)|"},
        {{{{}, {-60, 0}}}, ""},
    };
    for (const auto& c : cases) {
        Tree tree(c.values);
        CqTreeMapChart chart;
        chart.setShowPercentage(true);
        chart.setGroupValueLessThan(50.0);
        chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
        show(chart, tree);
        std::string texts;
        for (CqTile* tile : childrenOf<CqTile>(rootTile(chart)))
            texts += textsOf(*tile);
        EXPECT_EQ(texts, c.texts);
    }
}

TEST(TreeMapChart, groupsOnTheFirstLevelWithALeaf)
{
    // Small values are grouped on the first level that has a leaf. In the first case both members
    // have details, so the two details of 1 become one "Others" beside the 88, which makes two. In
    // the second "b" is itself a leaf, so it is grouped with its 5 percent, and "a" keeps its
    // three details, small as they are.
    const struct
    {
        Values values;
        const char* groups;
        std::size_t details; ///< of the first group
    } cases[] = {{{{{}, {90, 10}}, {{0}, {88, 1, 1}}, {{1}, {10}}}, "a|b|", 2},
                 {{{{}, {95, 5}}, {{0}, {93, 1, 1}}}, "a|Others|", 3}};
    for (const auto& c : cases) {
        Tree tree(c.values);
        CqTreeMapChart chart;
        chart.setGroupValueLessThan(6.0);
        chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
        show(chart, tree);
        EXPECT_EQ(legendOf(chart), c.groups);
        EXPECT_EQ(childrenOf<CqTile>(*childrenOf<CqTile>(rootTile(chart)).at(0)).size(), c.details);
    }

    // What others add up to has their losses in it.
    Tree tree(Values{{{}, {60, 40}}, {{1}, {100, -60}}});
    CqTreeMapChart chart;
    chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
    chart.setGroupValueLessThan(50.0);
    show(chart, tree);
    EXPECT_EQ(textsOf(*childrenOf<CqTile>(rootTile(chart)).at(1)), "Others|40|");
}

TEST(TreeMapChart, writesSharesOfTheWhole)
{
    Tree tree(Values{{{}, {750, 250}}});
    CqTreeMapChart chart;
    // Before there is data the whole is zero, and the share has to be a text rather than the
    // result of a division by zero.
    EXPECT_EQ(chart.obtainPercentageString(1), "0%") << "of nothing";
    show(chart, tree);
    // Shares are of 1000 and have at most one decimal, which is dropped when it is zero: 99.96%
    // becomes "100%". What would round to less than 0.1% is written as "0.1%", also for a negative
    // value.
    const struct
    {
        double value;
        const char* text;
    } cases[] = {{123.4, "12.3%"}, {120, "12%"}, {999.6, "100%"}, {0.4, "0.1%"}, {-5, "0.1%"}, {1, "0.1%"}};
    for (const auto& c : cases)
        EXPECT_EQ(chart.obtainPercentageString(c.value), c.text);
}

// What a tile says is what it takes of the map, also beside losses, which have no tile.
TEST(TreeMapChart, tellsTheShareThatATileHas)
{
    // The whole is the larger of the provider's total and the gains that have tiles. For 60, 40,
    // 20 and -50 the total is 70 but the tiles hold 120, so 60 has 50%. A total of 1000 exceeds
    // 120 and gives 6%, though the tiles still fill the map. A group is as large as the gains of
    // its details: {5, 5, 5} makes 15, and each of them has 5 / 30 = 16.7%.
    const struct
    {
        const char* what;
        Values values;
        std::optional<double> total;
        const char *shares, *groups;
    } cases[] = {
        {"a loss",
         {{{}, {60, 40, 20, -50}}},
         {},
         "50%|33.3%|16.7%|",
         "0 0 200 100|202 0 198 66|202 68 198 32|"},
        {"more losses", {{{}, {60, 60, -500}}}, {}, "50%|50%|", "0 0 200 100|202 0 198 100|"},
        {"a total without them", {{{}, {60, 60, -50}}}, 120, "50%|50%|", "0 0 200 100|202 0 198 100|"},
        {"the largest of many", {{{}, {60, 60, -50}}}, 1000, "6%|6%|", "0 0 200 100|202 0 198 100|"},
        {"averages", {{{}, {60, 60}}}, 60, "50%|50%|", "0 0 200 100|202 0 198 100|"},
        {"a loss in a group",
         {{{}, {60, 20}}, {{1}, {60, -40}}},
         {},
         "50%|50%|",
         "0 0 200 100|202 0 198 100|"},
        {"a group with a loss",
         {{{}, {60, -40}}, {{1}, {60, -100}}},
         {},
         "50%|50%|",
         "0 0 200 100|202 0 198 100|"},
        {"averages in groups",
         {{{}, {5, 15}}, {{0}, {5, 5, 5}}},
         7.5,
         "50%|16.7%|16.7%|16.7%|",
         "0 0 200 100|202 0 198 100|"},
        {"nothing but what the total counts", {{{}, {nullFigure}}}, nullFigure, "", ""},
    };
    for (const auto& c : cases) {
        Tree tree(c.values);
        tree.m_total = c.total;
        CqTreeMapChart chart;
        // With names and values off, the strings hold nothing but shares, and groups have no title
        // among them.
        chart.setShowLabel(false);
        chart.setShowValue(false);
        chart.setShowPercentage(true);
        show(chart, tree, 400, 100);
        std::string shares, groups;
        for (CqTile* group : childrenOf<CqTile>(rootTile(chart))) {
            // Losses may have a tile without area, which is left out so that the string lists only
            // what takes room.
            if (!cqIsEmptyRect(group->getRect()))
                groups += show(group->getRect()) + "|";
            shares += textsOf(*group);
            for (CqTile* leaf : childrenOf<CqTile>(*group))
                shares += textsOf(*leaf);
        }
        EXPECT_EQ(shares, c.shares) << c.what;
        EXPECT_EQ(groups, c.groups) << c.what;
    }
}

TEST(TreeMapChart, hidesTextsThatDontFit)
{
    // The leaf lies in a group whose title takes height from it as well. In a narrow tile the
    // value goes first and then the name. A number that is too wide is hidden as a whole.
    Tree tree(Values{{{}, {1234567}}, {{0}, {1234567}}});
    const struct
    {
        CqSize size;
        const char* texts;
    } cases[] = {
        {{200, 100}, "a|1,234,567|"}, {{200, 50}, "a|1,234,567|"}, {{40, 100}, "a|"}, {{14, 100}, ""}};
    for (const auto& c : cases) {
        CqTreeMapChart chart;
        show(chart, tree, c.size.width, c.size.height);
        EXPECT_EQ(textsOf(*childrenOf<CqTile>(*childrenOf<CqTile>(rootTile(chart)).at(0)).at(0)), c.texts)
            << show(c.size);
    }
}

TEST(TreeMapChart, writesAValueBeforeItsShare)
{
    Tree tree(Values{{{}, {1234567}}});
    // At a width of 110 the share is dropped and the value stays, and at 60 the value goes too.
    // Turning the name off gives the value a low tile to itself, but no more width: at 60 nothing
    // shows.
    const struct
    {
        CqSize size;
        bool showsName;
        const char* texts;
    } cases[] = {
        {{200, 100}, true, "a|1,234,567 (100%)|"}, {{110, 100}, true, "a|1,234,567|"},
        {{110, 24}, true, "a|1,234,567|"},         {{60, 100}, true, "a|"},
        {{110, 24}, false, "1,234,567|"},          {{60, 24}, false, ""},
    };
    for (const auto& c : cases) {
        CqTreeMapChart chart;
        chart.setShowPercentage(true);
        chart.setShowLabel(c.showsName);
        show(chart, tree, c.size.width, c.size.height);
        EXPECT_EQ(textsOf(*childrenOf<CqTile>(rootTile(chart)).at(0)), c.texts) << show(c.size);
    }
}

// Their letters need the room, not the lines, and the value stands beside the name.
TEST(TreeMapChart, writesInLowTiles)
{
    class Cars : public Tree
    {
    public:
        using Tree::Tree;
        std::string obtainDimensionData(CqChartDataUser*, CqIndexPath) override { return "hyundai"; }
    } cars(Values{{{}, {14}}});
    // A height of 24 has room for one line, so the value needs 115 of width to stand beside the
    // name. At 75 it shows only when a height of 40 lets it go below. A value doesn't stand in for
    // a name that finds no room: at 34 x 24 the "14" would fit, but shows only with names turned
    // off. A height of 15 is too low for any text.
    const struct
    {
        CqSize size;
        bool showsName;
        const char* texts;
    } cases[] = {
        {{115, 24}, true, "hyundai|14|"}, {{75, 24}, true, "hyundai|"}, {{75, 40}, true, "hyundai|14|"},
        {{45, 24}, true, "hyundai|"},     {{34, 24}, true, ""},         {{34, 100}, true, ""},
        {{34, 24}, false, "14|"},         {{115, 15}, true, ""},
    };
    for (const auto& c : cases) {
        CqTreeMapChart chart;
        chart.setShowLabel(c.showsName);
        show(chart, cars, c.size.width, c.size.height);
        EXPECT_EQ(textsOf(*childrenOf<CqTile>(rootTile(chart)).at(0)), c.texts) << show(c.size);
    }

    Tree group(Values{{{}, {100}}, {{0}, {60, 40}}});
    CqTreeMapChart chart;
    show(chart, group, 115, 24);
    EXPECT_EQ(textsOf(*childrenOf<CqTile>(rootTile(chart)).at(0)), "a|");
}

TEST(TreeMapChart, stacksTheTitlesOfNestedGroups)
{
    // The path of largest members goes through two groups, {1} and {1, 0}, to a leaf, so two
    // titles lie above that leaf.
    Tree tree(Values{{{}, {10, 90}}, {{1}, {80, 10}}, {{1, 0}, {70, 10}}});
    CqTreeMapChart chart;
    show(chart, tree, 600, 600);
    CqTile& group = *childrenOf<CqTile>(rootTile(chart)).at(0);
    CqTile& inner = *childrenOf<CqTile>(group).at(0);
    CqTile& leaf = *childrenOf<CqTile>(inner).at(0);
    const CqRect outerTitle = childrenOf<CqChartLabel>(group).at(0)->getRect();
    const CqRect innerTitle = childrenOf<CqChartLabel>(inner).at(0)->getRect();
    EXPECT_EQ(innerTitle.y, outerTitle.y + outerTitle.height);
    // The leaf starts at the top under both titles, so its own texts have to do with the height
    // that is left below them.
    EXPECT_EQ(leaf.getMaxTextAreaHeight(), leaf.getContentRect().height - 2 * outerTitle.height);
}

// Over smaller tiles, whose edges would strike it through, and whose names lie beside it or don't show.
TEST(TreeMapChart, keepsTheTitleOfAGroupReadable)
{
    Tree tree(Values{{{}, {100}}, {{0}, {60, 40}}, {{0, 0}, {30, 20, 10}}});
    int shown = 0;
    // 19 widths and 28 heights make 532 charts, from sizes with hardly room for a title to ones
    // where all names fit.
    for (int width = 40; width <= 400; width += 20)
        for (int height = 30; height <= 300; height += 10) {
            CqTreeMapChart chart;
            show(chart, tree, width, height);
            CqTile& group = *childrenOf<CqTile>(rootTile(chart)).at(0);
            CqTile& first = *childrenOf<CqTile>(group).at(0);
            for (CqChartLabel* title : childrenOf<CqChartLabel>(group)) {
                if (!title->getVisible())
                    continue;
                ++shown;
                // The title needs a ground that covers more than half of what lies behind it, or
                // the edges of the tiles would show through.
                EXPECT_GT(title->getBackgroundColor().A, 0.5);
                for (CqTile* leaf : childrenOf<CqTile>(first))
                    for (CqChartLabel* name : childrenOf<CqChartLabel>(*leaf)) {
                        // The rectangle of a label is relative to its tile, so the name has to be
                        // moved into the space of the group before it can be compared with the
                        // title.
                        const CqRect place = leaf->translateRect(name->getRect(), leaf, &group);
                        EXPECT_FALSE(name->getVisible()
                                     && !cqIsEmptyRect(cqIntersectionRect(place, title->getRect())))
                            << width << " x " << height << ": " << name->getText();
                    }
            }
        }
    // Without this the test would also pass if titles were never shown.
    EXPECT_GT(shown, 400);
}

// Laid on itself, the colour of translucent tiles would make a dark box of the title.
TEST(TreeMapChart, paintsTheGroundOfATitleLikeItsTiles)
{
    Tree tree(Values{{{}, {100}}, {{0}, {60, 40}}, {{0, 0}, {30, 20, 10}}});
    // Half opaque tiles make a second layer visible: the same colour laid twice covers 75% instead
    // of 50%.
    tree.m_opacity = 0.5;
    CqTreeMapChart chart;
    show(chart, tree);
    const CqRect title =
        childrenOf<CqChartLabel>(*childrenOf<CqTile>(rootTile(chart)).at(0)).at(0)->getRect();
    for (const CqColor page : {CqColor(255, 255, 255), CqColor(40, 60, 80)}) {
        chart.setBackgroundColor(page);
        PixelCanvas canvas(400, 300);
        chart.paint(canvas.config(), chart.getBoundingRect());
        // Compares the corner of the title's ground with the pixel just left of it, which belongs
        // to the tile. Two page colours are used because the page shows through both.
        EXPECT_EQ(canvas.at(title.x, title.y), canvas.at(title.x - 1, title.y)) << page.R;
    }
}

TEST(TreeMapChart, showsNewTextsInTheSameTiles)
{
    Tree tree(Values{{{}, {1000, 300}}});
    CqTreeMapChart chart;
    show(chart, tree);
    // This reference is used to the end without another reload or layout. The setters below have
    // to update the texts in place, as replacing the tile would leave it dangling.
    CqTile& tile = *childrenOf<CqTile>(rootTile(chart)).at(0);
    chart.getValueDataFormat()->setSuffix(" EUR");
    EXPECT_EQ(textsOf(tile), "a|1,000 EUR|");
    chart.setShowPercentage(true);
    chart.getValueDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    // 300 of 1300 is 23.08%. The separator applies to the share as well as to the value, and this
    // tile was looked up after the format changed.
    EXPECT_EQ(textsOf(*childrenOf<CqTile>(rootTile(chart)).at(1)), "b|300 EUR (23,1%)|");
    chart.setShowPercentage(false);
    chart.setShowLabel(false);
    EXPECT_EQ(textsOf(tile), "1,000 EUR|");
    chart.setShowValue(false);
    EXPECT_EQ(textsOf(tile), "");
    chart.setTextColor({1, 2, 3});
    EXPECT_EQ(childrenOf<CqChartLabel>(tile).at(0)->getTextProperty().color, CqColor(1, 2, 3));
}

// Each would ask for all of them again, and give the last one to all.
TEST(TreeMapChart, keepsTheFormatsThatItsHostAssignsWithEachAnswer)
{
    class Units : public Tree
    {
    public:
        using Tree::Tree;
        // Assigns the chart's format while the chart is asking for a value, with a unit that
        // depends on the path. Each tile has to keep the format that was in place with its own
        // answer, and " in all", set for the total, must not show up in a tile.
        double obtainValueData(CqChartDataUser* user, CqIndexPath path) override
        {
            ++m_answers;
            CqChartDataFormat& shown = *dynamic_cast<CqTreeMapChart&>(*user->getChart()).getValueDataFormat();
            const std::string unit = path.empty() ? " in all" : path.back() == 0 ? " kg" : " EUR";
            CqChartDataFormat format;
            if (!m_setsInPlace)
                format.setSuffix(unit);
            // For changes in place this first resets the format to its defaults, and the suffix
            // follows as a second change.
            shown = format;
            if (m_setsInPlace)
                shown.setSuffix(unit);
            return Tree::obtainValueData(user, path);
        }
        int m_answers = 0;
        bool m_setsInPlace = false;
    } units(Values{{{}, {60, 40}}});
    CqTreeMapChart chart;
    const auto texts = [&chart] {
        const std::vector<CqTile*> tiles = childrenOf<CqTile>(rootTile(chart));
        return textsOf(*tiles.at(0)) + textsOf(*tiles.at(1));
    };
    // Loads 1 and 2 assign a complete format, loads 3 and 4 set the suffix in place. Each way runs
    // twice, so that it also starts from formats left by an earlier load.
    for (int load = 1; load <= 4; ++load) {
        units.m_setsInPlace = load > 2;
        show(chart, units);
        EXPECT_EQ(texts(), "a|60 kg|b|40 EUR|") << load;
    }
    // There are three paths, and null checks count as answers too. Fewer than 40 in four loads
    // means fewer than ten for each, which leaves no room for asking again with each assignment.
    EXPECT_LT(units.m_answers, 40);
    *chart.getValueDataFormat() = CqChartDataFormat(); // by the host's user
    // An assignment outside of any answer applies to all tiles and replaces the formats kept for
    // single values.
    EXPECT_EQ(texts(), "a|60|b|40|");
}

using LiveTreeMapChart = LiveDiagramTest;

// A host may do at once what its user wants, in place of a menu or an action.
TEST_F(LiveTreeMapChart, showsEachFormatThatItsHostAssignsInAClick)
{
    // The suffix has the number of requests so far, so the expected texts also show that a click
    // asks just once.
    struct Units : Tree
    {
        using Tree::Tree;
        void* obtainDataRightClickContext(CqChartDataUser* user, CqChartDataPath*) override
        {
            CqChartDataFormat format;
            format.setSuffix("/" + std::to_string(++m_clicks));
            *dynamic_cast<CqTreeMapChart&>(*user->getChart()).getValueDataFormat() = format;
            // There is no menu to open, and the new format is all that the click leaves behind.
            return nullptr;
        }
        bool obtainDataShouldLeftClickAction(CqChartDataUser*, CqChartDataPath*) override { return true; }
        std::function<void()> obtainDataLeftClickAction(CqChartDataUser* user, CqChartDataPath* path) override
        {
            // The comma operator runs the assignment first and then returns an empty function, so
            // the chart gets no action that it could call.
            return obtainDataRightClickContext(user, path), nullptr;
        }
        int m_clicks = 0;
    } units(Values{{{}, {60, 40}}});
    CqTreeMapChart& chart = add(new CqTreeMapChart, {});
    show(chart, units);
    settle();
    const auto text = [&chart] { return textsOf(*childrenOf<CqTile>(rootTile(chart)).at(0)); };
    for (const char* expected : {"a|60/1|", "a|60/2|"}) {
        CqDesktop::movePointer(100, 250);
        CqDesktop::click(VK_RBUTTON);
        settle();
        EXPECT_EQ(text(), expected);
    }
    for (const char* expected : {"a|60/3|", "a|60/4|"}) {
        // The text is read right after the call, without settling, so the new format has to be in
        // the tiles by then.
        rootTile(chart).triggerLeftClickAction(&chart);
        EXPECT_EQ(text(), expected);
    }
}

TEST(TreeMapChart, keepsItsDataWhenItReadsAText)
{
    Tree tree(Values{{{}, {60, 40}}, {{0}, {60}}}), other(Values{{{}, {1, 2, 3}}});
    // The source has other data and its own settings. Only the settings may reach the second
    // chart, so its legend must not have the three members of the source.
    CqTreeMapChart source, chart;
    show(source, other);
    source.setShowValue(false);
    source.setGroupValueLessThan(50.0);
    source.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
    source.layout();
    show(chart, tree);
    CqTile* const root = &rootTile(chart);

    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(source.obtainJsonString(), &factory));
    chart.layout();
    // The same root object shows that the tiles weren't built anew from the text that was read.
    EXPECT_EQ(&rootTile(chart), root);
    // The 40 of "b" is below the limit of 50 percent that came with the text, so the new settings
    // are applied to the old data.
    EXPECT_EQ(legendOf(chart), "a|Others|");
    const std::vector<CqTile*> tiles = childrenOf<CqTile>(*root);
    ASSERT_EQ(tiles.size(), 2u);
    EXPECT_EQ(textsOf(*tiles[1]), "Others|");

    // A chart without a provider can read the text as well. It has a root tile, but no members and
    // no legend.
    CqTreeMapChart empty;
    CqJsonObjectFactory again;
    EXPECT_TRUE(empty.loadJsonString(source.obtainJsonString(), &again));
    empty.layout();
    EXPECT_EQ(legendOf(empty), "");
    EXPECT_EQ(placesOf(rootTile(empty)), "");
}

TEST(TreeMapChart, endsTheDepthOfAProviderThatDoesnt)
{
    class Endless : public Tree
    {
    public:
        Endless() : Tree({}) {}
        // Claims one member below any path, so there is never a leaf and the data has no end. The
        // chart has to stop going deeper by itself, or the test wouldn't finish.
        std::uint64_t obtainDimensionDataCount(CqChartDataUser*, CqIndexPath) override { return 1; }
        std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath) override { return 1; }
        double obtainValueData(CqChartDataUser*, CqIndexPath) override { return 1.0; }
    } endless;
    CqTreeMapChart chart;
    show(chart, endless);
    // The one member of the first level has index 0, hence "a", and its details add no entries to
    // the legend.
    EXPECT_EQ(legendOf(chart), "a|");
}
