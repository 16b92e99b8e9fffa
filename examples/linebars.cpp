/*
 * Draws charts that mix bars and lines, first six kinds on a gallery page, then one in a host
 * window with the pointer over it. Each chart reads from its own SampleAxisProvider, whose table
 * is adapted before the chart loads it. Options that concern only the look follow after loading
 * and before the pictures are written.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleAxisProvider.h"

#include <cstdio>
#include <list>
#include <numeric>
#include <optional>

namespace
{

constexpr auto bar = CqAxisChartType::Bar;
constexpr auto line = CqAxisChartType::Line;

// Writes the types into the provider's table by position, so `types` must not be longer than the
// table's list of values. This comes before prepareData() and reloadData(), which work on the
// finished table. The chart gets only the provider's address, so the caller keeps the provider
// alive.
CqLineBarChart& addLineBars(Page& page, CqRect rect, SampleAxisProvider& provider,
                            const std::vector<CqAxisChartType>& types)
{
    for (std::size_t i = 0; i < types.size(); ++i)
        provider.m_table.values[i].type = types[i];
    CqLineBarChart& chart = page.add(new CqLineBarChart, rect);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    for (CqChartDataFormat* format : {chart.getYAxisDataFormat(), chart.getSecondaryYAxisDataFormat()})
        format->setDecimals(0);
    return chart;
}

void showKinds()
{
    // A list never moves its elements, so the address given to one chart stays valid while later
    // rows append their providers. A growing vector would break that.
    std::list<SampleAxisProvider> providers; // the charts ask them until the page is written
    Page page("line-bars", {1320, 850});
    using enum SalesMeasure;
    const struct
    {
        const char* caption;
        SalesColumn categories;
        std::vector<SalesMeasure> values;
        std::vector<CqAxisChartType> types;
        std::optional<SalesColumn> groups = {};
        bool isStacked = false;
        bool showsLabels = false;
    } charts[] = {
        {"Bars with a line", SalesColumn::Country, {Sales, Profit}, {bar, line}},
        {"Stacked bars with two lines",
         SalesColumn::Region,
         {Sales, Cost, Target, Profit},
         {bar, bar, line, line},
         {},
         true,
         true},
        {"Only bars", SalesColumn::Region, {Sales, Cost}, {bar, bar}},
        {"Only lines", SalesColumn::Month, {Sales, Cost}, {line, line}, {}, true},
        {"Grouped bars with a line", SalesColumn::Region, {Sales, Target}, {bar, line}, SalesColumn::Product},
        {"Two years of days", SalesColumn::Day, {Sales, Profit}, {bar, line}},
    };
    int i = 0;
    for (const auto& row : charts) {
        // Two charts to a row: for i = 3 the corner is {20 + 1 * 650, 10 + 1 * 280} = {670, 290}.
        const CqPoint corner{20 + i % 2 * 650, 10 + i / 2 * 280};
        page.caption(row.caption, corner.x, corner.y);
        SampleAxisProvider& provider = providers.emplace_back(row.categories, row.values, row.groups);
        // Only the last value is summed, so the line has to come last in `values`. A category with
        // {10, 20, 30}, one number for each group, becomes {60}. It has to happen before
        // addLineBars() loads the table.
        if (row.groups) // the line has the sum of each category
            for (std::vector<double>& data : provider.m_table.values.back().data)
                data = {std::accumulate(data.begin(), data.end(), 0.0)};
        CqLineBarChart& chart = addLineBars(page, {corner.x, corner.y + 20, 630, 250}, provider, row.types);
        chart.getYAxisProperty()->setIsStacked(row.isStacked);
        if (row.categories == SalesColumn::Month) // there are no days
            chart.getXAxisDataFormat()->setDatePresetFormat("YYYY-MM");
        // One flag for each of the four values in the stacked row, the only one that asks for
        // labels.
        if (row.showsLabels)
            chart.loadJsonString(R"({"m_valueShownList": [true, true, true, true]})", nullptr);
        ++i;
    }
    page.saveInAllFormats();
}

/// In a window, with the pointer on a category.
void showInWindow()
{
    Page page("line-bars-window", {700, 420});
    SampleAxisProvider provider(SalesColumn::Country, {SalesMeasure::Sales, SalesMeasure::Profit});
    provider.m_listener = [](const std::string& what) { std::printf("line-bars: %s\n", what.c_str()); };
    CqLineBarChart& chart = addLineBars(page, {10, 10, 680, 400}, provider, {bar, line});
    chart.getTitle()->setText("Sales and profit");
    // Declared last and so destroyed first, while the page and the provider that it shows still
    // exist.
    HostWindow window(&page.context(), &page.diagram(), 700, 420);
    window.hover("line-bars-window", 300, 230);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    window.hover("line-bars-window-large", 560, 300);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("line-bars-window-small", 150, 115);
}

} // namespace

void showLineBars()
{
    showKinds();
    showInWindow();
}
