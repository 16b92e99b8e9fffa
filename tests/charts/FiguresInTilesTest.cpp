/*
 * Lays out charts in small tiles and checks, from rectangles, texts and colours, that a reader
 * would match each figure with the bar, area or tile it belongs to. For bars and areas,
 * `readTables` makes random tables, lays out a page for each table and size and hands the chart to
 * a reader, which adds to a `Count`. `readBars` finds a label's own bar by its figure, then lets
 * `isMisread` judge the places and `findMistaken` the names that are left out. Tests want no
 * misread figure and also a least number of shown ones, since a chart without figures would
 * misread none. Tiles are checked apart, against the provider's values and their own areas.
 */
#include "SampleTreeMapProvider.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "cq.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <random>
#include <set>

// Reads charts of made tables as people do, from places alone.

namespace
{

using enum CqAxisChartType;

// Made tables.

/// All figures of a table differ, so that a text tells whose it is.
SampleAxisTable makeTable(std::minstd_rand& random, CqAxisChartType type, std::size_t columns)
{
    // From 4 to 21 rows. The order of the draws matters: one more or one less changes all tables
    // that follow.
    const std::size_t rows = 4 + random() % 18;
    // The remainder is taken before the shift, so this is 100, 200 and so on up to 51200. Figures
    // then run from 10 to 9 more than that.
    const unsigned greatest = 100u << random() % 10;
    const bool isRanking = random() % 2 == 0;
    // Shared by all columns, so no figure comes twice in a table. The smallest range has 100
    // figures and four columns of 21 rows need 84; a table that needed more than 100 could keep
    // the loop below from ending.
    std::set<double> used;
    std::vector<SampleAxisTable::Value> values;
    for (std::size_t column = 0; column < columns; ++column) {
        std::vector<double> figures;
        while (figures.size() < rows)
            if (const double figure = 10 + random() % greatest; used.insert(figure).second)
                figures.push_back(figure);
        if (isRanking)
            std::ranges::sort(figures, std::greater());
        values.push_back(value("Column " + std::to_string(column), figures, type));
    }
    SampleAxisTable made = table(values);
    // One letter is enough for 26 rows; the 21st row is "Name U".
    for (std::size_t row = 0; row < rows; ++row)
        made.categories[row] = std::string("Name ") + static_cast<char>('A' + row);
    return made;
}

/// Figures that show, and those that stand at another's place.
struct Count
{
    int shown = 0;
    // The texts themselves, each followed by a space, so that a failure tells which figures are
    // meant. Empty means that none was misread.
    std::string misread{};
};

// Reads every table at both sizes, 80 charts in a call. `set` runs before the chart is laid out
// and `read` after it.
template<class Chart>
Count readTables(CqAxisChartType type, std::size_t columns, const std::function<void(Chart&)>& set,
                 const std::function<void(Chart&, const SampleAxisTable&, Count&)>& read)
{
    constexpr CqSize tiles[]{{300, 220}, {380, 260}};
    constexpr int tables = 40;
    // Without a seed of its own, the generator gives the same tables in each call and each run.
    // The least counts in the tests rely on that.
    std::minstd_rand random;
    Count count;
    for (int i = 0; i < tables; ++i) {
        SampleAxisTable table = makeTable(random, type, columns);
        // Has to happen before the page gets the table. `read` is given the same table, steps
        // included.
        if constexpr (std::is_same_v<Chart, CqWaterfallChart>)
            table.makeSteps();
        for (const CqSize tile : tiles) {
            AxisChartPage<Chart> page(table, [&](Chart& chart) {
                chart.setRect({0, 0, tile.width, tile.height});
                set(chart);
            });
            // Turns on the figures of up to four columns, the most that a test here asks for. It
            // comes before the layout, which gives the figures their places.
            page.chart.loadJsonString(R"({"m_valueShownList":[true,true,true,true]})", nullptr);
            page.layout();
            read(page.chart, table, count);
        }
    }
    return count;
}

// What readers see.

template<class Node>
void collectVisible(CqObject& node, std::vector<Node*>& found)
{
    // Leaves out all that is below as well: a child of a hidden node doesn't show, even if it
    // calls itself visible.
    if (!node.getVisible())
        return;
    if (auto* const self = dynamic_cast<Node*>(&node))
        found.push_back(self);
    for (CqObject* const child : node.getChildren())
        collectVisible(*child, found);
}

/// Those of a class, in `node` and below it.
template<class Node>
std::vector<Node*> findVisible(CqObject& node)
{
    std::vector<Node*> found;
    collectVisible(node, found);
    return found;
}

// Nodes have coordinates of their own parents. Only in those of the chart can a label be compared
// with a bar from another branch.
CqRect placeOf(CqObject& node, CqObject& chart)
{
    return node.translateRectToParent(node.getBoundingRect(), &chart);
}

// Bars.

struct BarPart
{
    // Points into the chart, so a part must not be kept longer than the page it was read from.
    CqStackedBarSegment* node;
    std::size_t row;
    CqRect place;
};

std::vector<BarPart> findBars(CqBarChartDataView& view, CqObject& chart)
{
    std::vector<BarPart> bars;
    for (const auto& [row, bar] : view.getStackedBars())
        for (CqStackedBarSegment* const segment : bar->getSegments())
            bars.push_back({segment, row, placeOf(*segment, chart)});
    return bars;
}

// Only a name that shows in full counts. A shortened one equals no category, and its row is then
// taken as unnamed.
std::set<std::size_t> findNamedRows(CqObject& chart, const SampleAxisTable& table)
{
    std::set<std::size_t> rows;
    for (CqChartLabel* const label : findVisible<CqChartLabel>(chart))
        if (const auto name = std::ranges::find(table.categories, label->getText());
            name != table.categories.end())
            rows.insert(name - table.categories.begin());
    return rows;
}

// Zero between the two edges, else the pixels to the nearer one. For a start of 10 and a length of
// 20, the point 5 gives 5, 15 gives 0 and 33 gives 3.
int distance(int point, int start, int length)
{
    return std::max({start - point, point - start - length, 0});
}

/// Beside bars, a figure belongs to the row or the column where it stands, unless its colour tells. On them, it belongs
/// to the part where it lies.
bool isMisread(CqRect figure, bool hasGround, const BarPart& own, const std::vector<BarPart>& bars,
               bool areLying)
{
    constexpr int clearly = 2; // pixels
    const auto touches = [=](const BarPart& bar) { return cqIntersectsRect(figure, bar.place); };
    // `own` is one of `bars`, so a count of 1 means that the figure touches no other part.
    if (touches(own) && std::ranges::count_if(bars, touches) == 1)
        return false;
    const CqPoint middle{cqMidX(figure), cqMidY(figure)};
    // Measures only in the direction in which the rows follow each other: down the chart for lying
    // bars, else from left to right.
    const auto across = [=](const BarPart& bar) {
        return areLying ? distance(middle.y, bar.place.y, bar.place.height)
                        : distance(middle.x, bar.place.x, bar.place.width);
    };
    return std::ranges::any_of(bars, [&](const BarPart& other) {
        // Within one stack, the part under the middle of the figure decides. Lying on another part
        // is a mistake unless the middle is on its own part too.
        if (other.row == own.row && cqPointInRect(middle, other.place))
            return !cqPointInRect(middle, own.place);
        // Without a ground, a figure can only be confused with bars of its own bar's colour; with
        // one, with any. Another bar has to be nearer by more than 2 pixels: with the own one 6
        // away, 3 is misread and 4 is not.
        const bool isAlike = hasGround || other.node->getColor() == own.node->getColor();
        return isAlike && across(other) + clearly < across(own);
    });
}

/// Without a name of its own, a figure is taken for that of the next name whose bar lacks one of that value.
std::string findMistaken(const std::vector<BarPart>& told, const std::set<std::size_t>& named)
{
    // The rows and values that have a figure here. A named row with its own figure for a value
    // will not be given a neighbour's.
    std::set<std::pair<std::size_t, std::size_t>> ofRows;
    for (const BarPart& bar : told)
        ofRows.insert({bar.row, bar.node->getValueIndex()});
    std::string mistaken;
    for (const BarPart& bar : told) {
        const auto lacksOwn = [&](std::size_t row) {
            return !ofRows.contains({row, bar.node->getValueIndex()});
        };
        // The first named row after this one; the one before it in the set is the last named row
        // above. With names at 0 and 2, a figure of row 1 is mistaken if row 0 or row 2 has none
        // for the same value.
        const auto next = named.upper_bound(bar.row);
        if (!named.contains(bar.row)
            && ((next != named.end() && lacksOwn(*next))
                || (next != named.begin() && lacksOwn(*std::prev(next)))))
            mistaken += "row " + std::to_string(bar.row) + " ";
    }
    return mistaken;
}

void readBars(CqChart& chart, const SampleAxisTable& table, bool areLying, Count& count)
{
    const bool areSteps = dynamic_cast<CqWaterfallChart*>(&chart) != nullptr;
    for (CqBarChartDataView* const view : findVisible<CqBarChartDataView>(chart)) {
        const std::vector<BarPart> bars = findBars(*view, chart);
        const auto valueOf = [](const BarPart& bar) { return std::fabs(bar.node->getDisplayValue()); };
        const auto stepOf = [&](const BarPart& bar) {
            // A bar with an empty value path counts as 0, so the largest step is not looked for
            // among bars that stand for no value.
            return bar.node->getValuePath().empty() ? 0.0 : valueOf(bar);
        };
        const auto largest = std::ranges::max_element(bars, {}, valueOf);
        const auto largestStep = std::ranges::max_element(bars, {}, stepOf);
        std::vector<BarPart> told;
        for (CqChartLabel* const label : view->getLabels()) {
            // `stod` would stop at the first comma and read "12,345" as 12.
            std::string digits = label->getText();
            std::erase(digits, ',');
            // Signs are dropped on both sides. Comparing exactly works because `makeTable` draws
            // whole numbers and none of them twice.
            const auto own = std::ranges::find(bars, std::fabs(std::stod(digits)), valueOf);
            // Leaves this call only, and the next chart is still read. It also keeps `own` from
            // being used below when no bar has the figure.
            ASSERT_NE(own, bars.end());
            ++count.shown;
            // Of a waterfall, the total, the opening and the largest step are known without a name.
            if (!areSteps || !(own == largest || own == largestStep || own->row == 0))
                told.push_back(*own);
            // The largest one belongs to the highest bar, wherever it stands.
            const bool isKnown = !areLying && own == largest;
            if (!isKnown
                && isMisread(placeOf(*label, chart), label->getBackgroundColor().A > 0.0, *own, bars,
                             areLying))
                count.misread += label->getText() + " ";
        }
        if (areLying || areSteps)
            count.misread += findMistaken(told, findNamedRows(chart, table));
    }
}

} // namespace

// In a stack, each covers what lies between its own edge and the one below it. Above all of them, a figure is that of
// the highest.
TEST(FiguresInTiles, standOnTheirAreas)
{
    const auto read = [](CqAreaChart& chart, const SampleAxisTable&, Count& count) {
        std::map<long long, int> tops; // of the areas so far
        std::map<long long, const CqLinePoint*> highest;
        // Relies on the areas coming from the lowest to the highest, for `back()` here as well as
        // for the tops below.
        const std::vector<CqLineSegment*> areas = findVisible<CqLineSegment>(chart);
        for (const CqLinePoint* const point : areas.back()->getPoints())
            highest[point->getUUID()] = point;
        for (CqLineSegment* const area : areas) {
            const int zero =
                area->translatePointToParent({0, static_cast<int>(area->getZeroReference())}, &chart).y;
            for (CqLinePoint* const point : area->getPoints()) {
                const int top = cqMidY(placeOf(*point, chart));
                // The first area at a point starts from zero; each later one gets the top of the
                // area before and leaves its own. With zero at 200 and tops at 150 and 90, the
                // second area lies between 150 and 90. This has to come before the `continue`, as
                // an area without a figure still carries the next one.
                const int bottom = std::exchange(tops.try_emplace(point->getUUID(), zero).first->second, top);
                if (!point->getLabel()->getVisible())
                    continue;
                const int middle = cqMidY(placeOf(*point->getLabel(), chart));
                ++count.shown;
                // Coordinates grow downwards, so a greater `middle` is below the area. Above its
                // top, only the figure of the highest area is still clear.
                if (middle > bottom || (middle < top && highest[point->getUUID()] != point))
                    count.misread += point->getLabel()->getText() + " ";
            }
        }
    };
    const Count count = readTables<CqAreaChart>(
        Area, 4, [](CqAreaChart& chart) { chart.setIsStacked(true); }, read);
    EXPECT_GT(count.shown, 2000);
    EXPECT_EQ(count.misread, "");
}

TEST(FiguresInTiles, standAtTheirBars)
{
    const auto read = [](bool areLying) {
        return [areLying](CqChart& chart, const SampleAxisTable& table, Count& count) {
            readBars(chart, table, areLying, count);
        };
    };
    const auto showAll = [](CqBarChart& chart) {
        chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
    };
    const struct
    {
        const char* kind;
        Count count;
        // Must be exceeded, not just reached. It keeps a chart from passing because it left out
        // the figures that are hard to place.
        int leastShown;
    } cases[] = {
        {"upright", readTables<CqBarChart>(Bar, 1, showAll, read(false)), 600},
        {"side by side", readTables<CqBarChart>(Bar, 3, showAll, read(false)), 550},
        {"stacked",
         readTables<CqBarChart>(
             Bar, 3, [](CqBarChart& chart) { chart.getYAxisProperty()->setIsStacked(true); }, read(false)),
         900},
        {"waterfall",
         readTables<CqWaterfallChart>(
             Bar, 1, [](CqWaterfallChart&) {}, read(false)),
         450},
        {"lying",
         readTables<CqBarChart>(
             Bar, 1, [](CqBarChart& chart) { chart.setIsYAxisVertical(false); }, read(true)),
         700},
        {"lying side by side",
         readTables<CqBarChart>(
             Bar, 3,
             [&](CqBarChart& chart) {
                 showAll(chart);
                 chart.setIsYAxisVertical(false);
             },
             read(true)),
         1000},
        {"tornado",
         readTables<CqTornadoChart>(
             Bar, 2, [](CqTornadoChart&) {}, read(true)),
         1600},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.count.misread, "") << c.kind;
        EXPECT_GT(c.count.shown, c.leastShown) << c.kind;
    }
}

// Profits, with some losses among them.
TEST(FiguresInTiles, standOnTilesOfTheirSize)
{
    int shown = 0, shares = 0;
    // From 10 to 190 records, which makes 19 charts.
    for (std::size_t records = 10; records < 200; records += 10) {
        // Declared before the chart, which is given a pointer to it, so that it is destroyed after
        // the chart.
        SampleTreeMapProvider provider({SalesColumn::Country}, {}, SalesMeasure::Profit, records);
        CqTreeMapChart chart;
        chart.setShowPercentage(true);
        chart.setRect({0, 0, 380, 260});
        chart.setDataProvider(&provider);
        chart.prepareData();
        chart.reloadData();
        chart.layout();
        // The text expected for each name, in the chart's own format but with the provider's
        // value.
        std::map<std::string, std::string> figures;
        for (std::size_t i = 0; i < provider.obtainDimensionDataCount(nullptr, CqIndexPath()); ++i)
            figures[provider.obtainDimensionData(nullptr, {i})] =
                chart.obtainValueFormattedString(provider.obtainValueData(nullptr, {i}));

        const std::vector<CqTile*> tiles = findVisible<CqTile>(chart); // the first one holds the others
        const auto areaOf = [](CqTile* tile) { return 1.0 * tile->getRect().width * tile->getRect().height; };
        // The sum leaves out the outer tile, which would count everything twice. Gaps between
        // tiles don't count either, as only the tiles' own areas are added.
        const double whole = std::accumulate(tiles.begin() + 1, tiles.end(), 0.0,
                                             [&](double sum, CqTile* tile) { return sum + areaOf(tile); });
        for (auto tile = tiles.begin() + 1; tile != tiles.end(); ++tile) {
            const std::vector<CqChartLabel*> labels = findVisible<CqChartLabel>(**tile);
            // The first label is taken as the name and the second as the figure, so a tile with
            // fewer shows no figure to check.
            if (labels.size() < 2)
                continue;
            ++shown;
            const std::string name = labels[0]->getText(), figure = labels[1]->getText();
            const std::size_t share = figure.find(" (");
            // Without a share, `share` is npos and the whole text is compared. A name that isn't
            // the provider's finds an empty text in the map and fails.
            EXPECT_EQ(figure.substr(0, share), figures[name]);
            if (share == std::string::npos)
                continue; // only the value has room
            ++shares;
            // Skips the " (" and reads up to the percent sign. The tolerance is in points of
            // percentage: a tile with 20% of the area may say 18.5 to 21.5.
            EXPECT_NEAR(std::stod(figure.substr(share + 2)), areaOf(*tile) / whole * 100.0, 1.5) << name;
        }
    }
    EXPECT_GT(shown, 60);
    EXPECT_GT(shares, 60);
}
