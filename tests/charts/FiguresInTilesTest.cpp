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
    const std::size_t rows = 4 + random() % 18;
    const unsigned greatest = 100u << random() % 10;
    const bool isRanking = random() % 2 == 0;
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
    for (std::size_t row = 0; row < rows; ++row)
        made.categories[row] = std::string("Name ") + static_cast<char>('A' + row);
    return made;
}

/// Figures that show, and those that stand at another's place.
struct Count
{
    int shown = 0;
    std::string misread{};
};

template<class Chart>
Count readTables(CqAxisChartType type, std::size_t columns, const std::function<void(Chart&)>& set,
                 const std::function<void(Chart&, const SampleAxisTable&, Count&)>& read)
{
    constexpr CqSize tiles[]{{300, 220}, {380, 260}};
    constexpr int tables = 40;
    std::minstd_rand random;
    Count count;
    for (int i = 0; i < tables; ++i) {
        const SampleAxisTable table = makeTable(random, type, columns);
        for (const CqSize tile : tiles) {
            AxisChartPage<Chart> page(table, [&](Chart& chart) {
                chart.setRect({0, 0, tile.width, tile.height});
                set(chart);
            });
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

CqRect placeOf(CqObject& node, CqObject& chart)
{
    return node.translateRectToParent(node.getBoundingRect(), &chart);
}

} // namespace

// In a stack, each covers what lies between its own edge and the one below it. Above all of them, a figure is that of
// the highest.
TEST(FiguresInTiles, standOnTheirAreas)
{
    const auto read = [](CqAreaChart& chart, const SampleAxisTable&, Count& count) {
        std::map<long long, int> tops; // of the areas so far
        std::map<long long, const CqLinePoint*> highest;
        const std::vector<CqLineSegment*> areas = findVisible<CqLineSegment>(chart);
        for (const CqLinePoint* const point : areas.back()->getPoints())
            highest[point->getUUID()] = point;
        for (CqLineSegment* const area : areas) {
            const int zero =
                area->translatePointToParent({0, static_cast<int>(area->getZeroReference())}, &chart).y;
            for (CqLinePoint* const point : area->getPoints()) {
                const int top = cqMidY(placeOf(*point, chart));
                const int bottom = std::exchange(tops.try_emplace(point->getUUID(), zero).first->second, top);
                if (!point->getLabel()->getVisible())
                    continue;
                const int middle = cqMidY(placeOf(*point->getLabel(), chart));
                ++count.shown;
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
