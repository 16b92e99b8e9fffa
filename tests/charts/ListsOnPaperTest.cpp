/*
 * Paints list charts into memory and counts dark pixels, which tells how much text shows without
 * reading it. The same chart is painted at growing heights, for paper as a Png and for a window.
 * On paper, the count may change only when a whole line is added, while in a window a cut line
 * shows a little more with each pixel. Colours set for single parts let names and figures be
 * counted apart.
 */
#include "SampleControlProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "charts/filter/CqControlChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/IndicatorTestTools.h"
#include "charts/table/CqTableChart.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <memory>
#include <set>

namespace
{

/// By default, of names. Bars, marks and lines are lighter.
int countDarkPixels(CqChart& chart, CqPaintDestination destination, int channel = 2)
{
    PixelCanvas canvas(chart.getRect().width, chart.getRect().height);
    canvas.config()->destination = destination;
    chart.paint(canvas.config(), chart.getRect());
    const std::vector<unsigned char> pixels = canvas.pixels(); // blue, green, red, alpha
    int count = 0;
    // Four bytes make a pixel. The alpha is asked for as well, because a transparent pixel with
    // zeros as its colour would otherwise count as dark.
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        count += pixels[i + channel] < 80 && pixels[i + 3] > 128;
    return count;
}

} // namespace

// Paper doesn't scroll, and half a name can't be read.
TEST(ListsOnPaper, endWithAWholeLine)
{
    SampleTableProvider table({SalesColumn::Country}, {}, {SalesMeasure::Sales}, 50);
    SampleIndicatorProvider values({SalesColumn::Country}, {SalesMeasure::Sales, SalesMeasure::Target});
    SampleControlProvider entries({SalesColumn::Country});
    const struct
    {
        const char* name;
        std::unique_ptr<CqChart> chart;
        int rowHeight;
    } lists[] = {{"table", makeLoaded<CqTableChart>(table), 26},
                 {"KPI list", makeLoaded<CqKpiChart>(values), 75},
                 {"filter", makeLoaded<CqControlChart>(entries), 25}};
    for (const auto& list : lists) {
        std::set<int> onPaper, inWindow;
        // Covers the height of exactly one row, from 130 to 155 for the table, so one new row
        // comes into view at some point.
        for (int height = 130; height < 130 + list.rowHeight; ++height) {
            list.chart->setRect({0, 0, 300, height});
            list.chart->layout();
            onPaper.insert(countDarkPixels(*list.chart, CqPaintDestination::Png));
            inWindow.insert(countDarkPixels(*list.chart, CqPaintDestination::Window));
        }
        // Three different counts are enough: before the next row, with its name, and with its
        // figure too.
        EXPECT_LE(onPaper.size(), 3) << list.name << ": the next name comes at once, and so does its figure";
        EXPECT_GT(inWindow.size(), 5) << list.name;
    }
}

// Figures have no letters that reach below the line.
TEST(ListsOnPaper, showTheLastRowOfATableAsSoonAsItIsWhole)
{
    SampleTableProvider orders({SalesColumn::Order}, {}, {SalesMeasure::Sales}, 50);
    const std::unique_ptr<CqChart> table = makeLoaded<CqTableChart>(orders);
    const auto count = [&table](int height, CqPaintDestination destination) {
        table->setRect({0, 0, 300, height});
        table->layout();
        return countDarkPixels(*table, destination);
    };
    // At 140 the last row is whole in the window. The loop below therefore ends there at the
    // latest, at the least height that shows as much.
    const int whole = count(140, CqPaintDestination::Window);
    int height = 130;
    while (count(height, CqPaintDestination::Window) < whole)
        ++height;
    EXPECT_LT(height, 136);
    EXPECT_EQ(count(height, CqPaintDestination::Png), whole);
}

TEST(ListsOnPaper, nameTheirFigures)
{
    SampleIndicatorProvider values({SalesColumn::Country}, {SalesMeasure::Sales});
    const std::unique_ptr<CqChart> list = makeLoaded<CqKpiChart>(values);
    auto& kpis = dynamic_cast<CqKpiChart&>(*list);
    // Red text is dark in the green channel and green text in the red one, so each count sees only
    // one of them. White for the bullets and the increase keeps those out of both.
    kpis.setFontColor({255, 0, 0});
    kpis.setSubFontColor({0, 255, 0});
    kpis.setBulletBackgroundColor({255, 255, 255});
    kpis.setIncreaseColor({255, 255, 255});
    const auto count = [&](int height) {
        kpis.setRect({0, 0, 900, height}); // room for large names
        kpis.layout();
        constexpr int green = 1, red = 2;
        return std::pair(countDarkPixels(kpis, CqPaintDestination::Png, green),
                         countDarkPixels(kpis, CqPaintDestination::Png, red));
    };
    const auto [names, figures] = count(75);
    // At each height, either no figure has been added since 75 or names have been added too. A
    // figure on paper without its name would fail here.
    for (int height = 75; height < 150; ++height)
        EXPECT_TRUE(count(height).second == figures || count(height).first > names) << height;
}
