#include "SampleControlProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "charts/filter/CqControlChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/table/CqTableChart.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <memory>
#include <set>

namespace
{

template<class Chart>
std::unique_ptr<CqChart> show(CqChartDataProvider& provider)
{
    auto chart = std::make_unique<Chart>();
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->reloadData();
    return chart;
}

/// Of names. Bars, marks and lines are lighter.
int countDarkPixels(CqChart& chart, CqPaintDestination destination)
{
    PixelCanvas canvas(chart.getRect().width, chart.getRect().height);
    canvas.config()->destination = destination;
    chart.paint(canvas.config(), chart.getRect());
    const std::vector<unsigned char> pixels = canvas.pixels(); // blue, green, red, alpha
    int count = 0;
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        count += pixels[i + 2] < 80 && pixels[i + 3] > 128;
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
    } lists[] = {{"table", show<CqTableChart>(table), 26},
                 {"KPI list", show<CqKpiChart>(values), 75},
                 {"filter", show<CqControlChart>(entries), 25}};
    for (const auto& list : lists) {
        std::set<int> onPaper, inWindow;
        for (int height = 130; height < 130 + list.rowHeight; ++height) {
            list.chart->setRect({0, 0, 300, height});
            list.chart->layout();
            onPaper.insert(countDarkPixels(*list.chart, CqPaintDestination::Png));
            inWindow.insert(countDarkPixels(*list.chart, CqPaintDestination::Window));
        }
        EXPECT_LE(onPaper.size(), 3) << list.name << ": the next name comes at once, and so does its figure";
        EXPECT_GT(inWindow.size(), 5) << list.name;
    }
}
