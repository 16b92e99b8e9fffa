/*
 * Times wheel steps over a list of 100,000 KPIs beside 1,000, then prints how many tiles each list
 * holds. Each window owns its provider and loads the chart before showing it.
 */
#include "Bench.h"
#include "WheeledWindow.h"

#include "SampleIndicatorProvider.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqKpiPanel.h"

#include <cstdio>

namespace
{

/// A window with nothing but a list of KPIs.
class KpiWindow
{
public:
    KpiWindow(std::size_t rowCount, int left)
        : m_orders({SalesColumn::Order}, {SalesMeasure::Sales, SalesMeasure::Target}, rowCount), window(left)
    {
        m_chart->setRect({0, 0, WheeledWindow::width, WheeledWindow::height});
        m_chart->setDataProvider(&m_orders);
        m_chart->prepareData();
        m_chart->reloadData();
        window.show(m_chart);
    }

    std::size_t countTiles() { return countTiles(*m_chart); }

private:
    // Counts the node itself and everything below it, visible or not.
    static std::size_t countTiles(CqObject& node)
    {
        std::size_t count = dynamic_cast<CqKpiPanel*>(&node) ? 1 : 0;
        for (CqObject* child : node.getChildren())
            count += countTiles(*child);
        return count;
    }

    SampleIndicatorProvider m_orders;
    CqKpiChart* m_chart = new CqKpiChart; ///< the page's

public:
    WheeledWindow window; ///< dies before the provider
};

} // namespace

void benchIndicators()
{
    KpiWindow small(1000, 0);
    KpiWindow large(100'000, WheeledWindow::width);
    const auto turnWheel = &WheeledWindow::turnWheel;
    measure({"20 wheel steps over 100,000 KPIs, beside 1,000", large.window.often(turnWheel),
             small.window.often(turnWheel), 1.1});
    // Counted after the scrolling. Similar numbers would explain a ratio near 1: tiles are then
    // made for the view and not for each row.
    std::printf("  with %zu tiles for those in view, beside %zu\n", large.countTiles(), small.countTiles());
}
