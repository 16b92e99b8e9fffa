#include "Bench.h"

#include "SampleIndicatorProvider.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqKpiPanel.h"
#include "host/ViewWindow.h"

#include <cstdio>

namespace
{

constexpr int width = 300;
constexpr int height = 600;

/// A window with nothing but a list of KPIs.
class KpiWindow
{
public:
    KpiWindow(std::size_t rowCount, int left)
        : m_orders({SalesColumn::Order}, {SalesMeasure::Sales, SalesMeasure::Target}, rowCount), m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        auto* const page = new CqDiagram;
        page->setRect({0, 0, width, height});
        m_context.addDiagram(page);
        m_chart->setRect({0, 0, width, height});
        m_chart->setDataProvider(&m_orders);
        m_chart->prepareData();
        m_chart->reloadData();
        page->addChild(m_chart);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, page);
        CqDesktop::run();
    }

    /// Down and up again.
    void turnWheel()
    {
        CqDesktop::movePointer(m_left + 100, 100);
        CqDesktop::turnWheel((m_isOdd = !m_isOdd) ? -120 : 120);
        CqDesktop::run();
    }

    std::size_t countTiles() { return countTiles(*m_chart); }

private:
    static std::size_t countTiles(CqObject& node)
    {
        std::size_t count = dynamic_cast<CqKpiPanel*>(&node) ? 1 : 0;
        for (CqObject* child : node.getChildren())
            count += countTiles(*child);
        return count;
    }

    SampleIndicatorProvider m_orders;
    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, width, height};
    CqKpiChart* m_chart = new CqKpiChart; ///< the page's
    const int m_left;
    bool m_isOdd = false;
};

} // namespace

void benchIndicators()
{
    KpiWindow small(1000, 0);
    KpiWindow large(100'000, width);
    const auto often = [](KpiWindow& window) {
        return [&window] {
            for (int i = 0; i < 20; ++i)
                window.turnWheel();
        };
    };
    measure({"20 wheel steps over 100,000 KPIs, beside 1,000", often(large), often(small), 1.1});
    std::printf("  with %zu tiles for those in view, beside %zu\n", large.countTiles(), small.countTiles());
}
