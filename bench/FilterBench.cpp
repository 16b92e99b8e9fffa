/*
 * Times a filter list and a timestamp chart at two sizes of data. For the filter, two windows
 * stand side by side and get the same wheel steps and clicks, so only the number of entries
 * differs. For the timestamps, each run goes all the way from a new provider to a finished layout,
 * without a window.
 */
#include "Bench.h"
#include "WheeledWindow.h"

#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "charts/strip/CqTimestampChart.h"
#include "charts/strip/CqTimestampChartDataProvider.h"

namespace
{

constexpr int width = WheeledWindow::width;
constexpr int height = WheeledWindow::height;

// Keeps only the count and makes up each name when asked, so even 100,000 entries take no memory
// here.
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
    // The filter gets its size and provider before it prepares data, and is loaded by the time the
    // window shows it.
    FilterWindow(std::size_t count, int left) : m_entries(count), window(left)
    {
        auto* const filter = new CqControlChart;
        filter->setRect({0, 0, width, height});
        filter->setPresentationUseCaseType(0);
        filter->setDataProvider(&m_entries);
        filter->prepareData();
        filter->reloadData();
        window.show(filter);
    }

private:
    Entries m_entries;

public:
    WheeledWindow window; ///< dies before the provider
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
        // Scatters the values without storing them: rows 0, 1 and 2 give 0, 7919 and 5831. The
        // factors have no common divisor, so values repeat only after 10,007 rows.
        return static_cast<double>(path.at(1) * 7919 % 10'007);
    }

private:
    std::size_t m_count;
};

/// From the provider to the lines.
void showTimestamps(std::size_t count)
{
    // Declared before the chart, which keeps a pointer to it, and so destroyed after it.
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
    // A hundred times the entries with an aim of 1.1: a step should cost only what is in view.
    measure({"20 wheel steps in a filter of 100,000 entries, beside 1,000",
             large.window.often(&WheeledWindow::turnWheel), small.window.often(&WheeledWindow::turnWheel),
             1.1});
    measure({"20 ticks in it, beside the same", large.window.often(&WheeledWindow::click),
             small.window.often(&WheeledWindow::click), 1.1});
    measure({"prepare and lay out a million timestamps, beside 100,000", [] { showTimestamps(1'000'000); },
             [] { showTimestamps(100'000); }, 11.0});
}
