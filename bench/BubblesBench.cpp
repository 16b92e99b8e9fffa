#include "Bench.h"

#include "SampleAxisProvider.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "host/ViewWindow.h"

namespace
{

constexpr int width = 900;
constexpr int height = 600;

/// A window with nothing but a scatter chart.
class BubblesWindow
{
public:
    BubblesWindow(std::size_t count, int left) : m_provider(bubblesOfOrders(count)), m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        auto* const page = new CqDiagram;
        page->setRect({0, 0, width, height});
        m_context.addDiagram(page);
        page->addChild(m_chart);
        m_chart->setRect({0, 0, width, height});
        m_chart->getScatterChartProperty()->setDataVolume(count);
        m_chart->setDataProvider(&m_provider);
        load();
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, page);
        CqDesktop::run();
    }

    void load()
    {
        m_chart->prepareData();
        m_chart->reloadData();
        m_chart->layout();
    }

    /// From bubble to bubble, across the middle.
    void hover()
    {
        for (int x = 200; x < 600; x += 40) {
            CqDesktop::movePointer(m_left + x, height / 2);
            CqDesktop::run();
        }
    }

private:
    SampleAxisProvider m_provider;
    CqScatterChart* m_chart = new CqScatterChart;
    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, width, height};
    int m_left;
};

} // namespace

void benchBubbles()
{
    BubblesWindow many(20000, 0), few(2000, 1000);
    measure({"load 20,000 bubbles / 2,000", [&] { many.load(); }, [&] { few.load(); }, 11.0});
    measure({"hover 20,000 bubbles / 2,000", [&] { many.hover(); }, [&] { few.hover(); }, 11.0});
}
