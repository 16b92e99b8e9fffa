#include "Bench.h"

#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "charts/strip/CqTimestampChart.h"
#include "charts/strip/CqTimestampChartDataProvider.h"
#include "host/ViewWindow.h"

namespace
{

constexpr int width = 300;
constexpr int height = 600;

class Entries : public CqControlChartDataProvider
{
public:
    explicit Entries(std::size_t count) : m_count(count) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_count; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        return "Entry " + std::to_string(path.at(0));
    }

private:
    std::size_t m_count;
};

/// A window with nothing but a filter.
class FilterWindow
{
public:
    FilterWindow(std::size_t count, int left) : m_entries(count), m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        auto* const page = new CqDiagram;
        page->setRect({0, 0, width, height});
        m_context.addDiagram(page);
        auto* const filter = new CqControlChart;
        filter->setRect({0, 0, width, height});
        filter->setPresentationUseCaseType(0);
        filter->setDataProvider(&m_entries);
        filter->prepareData();
        filter->reloadData();
        page->addChild(filter);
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
    void tick()
    {
        CqDesktop::movePointer(m_left + 20, (m_isOdd = !m_isOdd) ? 100 : 200);
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
    }

private:
    Entries m_entries;
    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, width, height};
    const int m_left;
    bool m_isOdd = false;
};

class Timestamps : public CqTimestampChartDataProvider
{
public:
    explicit Timestamps(std::size_t count) : m_count(count) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_count; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        return std::to_string(path.at(0));
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override
    {
        return static_cast<double>(path.at(1) * 7919 % 10'007);
    }

private:
    std::size_t m_count;
};

/// From the provider to the lines.
void showTimestamps(std::size_t count)
{
    Timestamps timestamps(count);
    CqTimestampChart chart;
    chart.setRect({0, 0, width, height});
    chart.setDataProvider(&timestamps);
    chart.prepareData();
    chart.reloadData();
    chart.layout();
}

} // namespace

void benchFilters()
{
    FilterWindow small(1000, 0);
    FilterWindow large(100'000, width);
    const auto often = [](FilterWindow& window, void (FilterWindow::*step)()) {
        return [&window, step] {
            for (int i = 0; i < 20; ++i)
                (window.*step)();
        };
    };
    measure({"20 wheel steps in a filter of 100,000 entries, beside 1,000",
             often(large, &FilterWindow::turnWheel), often(small, &FilterWindow::turnWheel), 1.1});
    measure({"20 ticks in it, beside the same", often(large, &FilterWindow::tick),
             often(small, &FilterWindow::tick), 1.1});
    measure({"prepare and lay out a million timestamps, beside 100,000", [] { showTimestamps(1'000'000); },
             [] { showTimestamps(100'000); }, 11.0});
}
