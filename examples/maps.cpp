/*
 * Draws heat maps and tree maps on gallery pages, in frames from large to tiny, and in host
 * windows with the pointer over them. addMap() creates a chart, connects it to a provider and
 * loads it, and the callers then set the look before anything is saved. Providers belong to the
 * callers, and several charts may read from the same one. The tree map in a window also registers
 * a library callback for translated words, and takes it out again at the end.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleHeatMapProvider.h"
#include "SampleTreeMapProvider.h"

#include <cstdio>

namespace
{

// Serves both kinds of map, which share these calls without this function needing a common chart
// class. The provider is passed on by address and must outlive the chart's use of it.
template<class Chart>
Chart& addMap(Page& page, CqRect rect, CqChartDataProvider& provider)
{
    Chart& chart = page.add(new Chart, rect);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.getValueDataFormat()->setDecimals(0);
    return chart;
}

/// Hierarchies of one, two and three levels.
void showTreeMaps()
{
    Page page("tree-maps", {1320, 1000});
    SampleTreeMapProvider countries({SalesColumn::Country}), days({SalesColumn::Day}),
        both({SalesColumn::Region, SalesColumn::Country}),
        regions({SalesColumn::Region}, {SalesColumn::Country}),
        products({SalesColumn::Region}, {SalesColumn::Country, SalesColumn::Product});
    const struct
    {
        const char* caption;
        // A reference, so that two rows can use `countries`: the same data with and without a
        // threshold for small tiles.
        SampleTreeMapProvider& provider;
        double smallest; ///< percent, of a tile of its own
    } maps[] = {{"One level", countries, 0.0}, {"Small ones as \"Others\"", countries, 6.0},
                {"Two dimensions", both, 0.0}, {"Hundreds", days, 0.0},
                {"Two levels", regions, 0.0},  {"Three levels, with \"Others\"", products, 1.5}};
    int x = 20, y = 10;
    for (const auto& map : maps) {
        page.caption(map.caption, x, y);
        CqTreeMapChart& chart = addMap<CqTreeMapChart>(page, {x, y + 25, 630, 290}, map.provider);
        chart.setGroupValueLessThan(map.smallest);
        if (map.smallest > 0.0)
            chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
        // Percentages appear in the right-hand column only. This reads `x` before the next line
        // changes it.
        chart.setShowPercentage(x > 20);
        x = x > 20 ? 20 : 670;
        // Reads the `x` that was just switched, so the order of these two lines matters: y grows
        // only after a right-hand map. The corners run {20, 10}, {670, 10}, {20, 335}. Swapped,
        // the second map would already drop to the next row.
        y += x > 20 ? 0 : 325;
    }
    page.saveInAllFormats();
}

void showTreeMapFrames()
{
    Page page("tree-map-frames", {1320, 700});
    SampleTreeMapProvider provider({SalesColumn::Region}, {SalesColumn::Country});
    const CqRect frames[] = {{20, 20, 900, 300},   {940, 20, 360, 660},  {20, 340, 420, 340},
                             {460, 340, 200, 150}, {680, 340, 110, 110}, {810, 340, 50, 50},
                             {460, 510, 460, 60},  {460, 590, 460, 90}};
    // All eight charts share one provider. The sizes go from 900 by 300 down to 50 by 50, to show
    // how title, border and tiles cope with little room.
    for (const CqRect frame : frames) {
        CqTreeMapChart& chart = addMap<CqTreeMapChart>(page, frame, provider);
        chart.getTitle()->setText("Sales by country");
        chart.setShowBorder(true);
    }
    page.save();
}

/// With a host's own words.
void showTreeMapInWindow()
{
    // Registered before the page and the chart are made, so it is in place for their first
    // request. The meaning of `request` depends on the name, so other names have to return before
    // the cast.
    cq_registerCallback([](const char* name, std::uint64_t request, std::uint64_t) {
        if (std::string(name) != "cqLocalizeString")
            return;
        auto& word = *reinterpret_cast<CqLocalizationInfo*>(request);
        // Other words are left untouched. snprintf gets the size of the target, so a longer
        // translation would be cut off and not written past its end.
        if (std::string(word.text) == "Others")
            std::snprintf(word.localizedText, sizeof word.localizedText, "Sonstige");
    });
    Page page("tree-map", {600, 380});
    SampleTreeMapProvider provider({SalesColumn::Region}, {SalesColumn::Country});
    provider.m_listener = [](const std::string& what) { std::printf("tree map: %s\n", what.c_str()); };
    CqTreeMapChart& chart = addMap<CqTreeMapChart>(page, {10, 10, 580, 360}, provider);
    chart.setGroupValueLessThan(8.0);
    chart.setTileStyle(CqTreeMapChartTileStyle::GroupValueLessThan);
    HostWindow window(&page.context(), &page.diagram(), 600, 380);
    window.hover("tree-map", 300, 120);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    window.hover("tree-map-large", 400, 120);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("tree-map-small", 160, 60);
    // Takes the callback out, so that the examples that follow don't get the German word.
    cq_registerCallback(nullptr);
}

/// Scales, labels and legends of all kinds.
void showHeatMaps()
{
    Page page("heat-maps", {1320, 1000});
    // `none` asks for 0 records, which gives the "No data" map. `countries` is used by two rows
    // that differ in labels, values and legend.
    SampleHeatMapProvider regions, countries(SalesColumn::Product, SalesColumn::Country),
        profits(SalesColumn::Country, SalesColumn::Month, SalesMeasure::Profit),
        days(SalesColumn::Day, SalesColumn::Country),
        none(SalesColumn::Region, SalesColumn::Region, SalesMeasure::Sales, 0);
    const struct
    {
        const char* caption;
        SampleHeatMapProvider& provider;
        bool isDiverging;
        bool showValue;
        CqPosition headers;
        CqPosition legend;
    } maps[] = {
        {"A diverging scale, with values", regions, true, true, CqPosition::Top, CqPosition::Bottom},
        {"A plain scale, with slanted labels", countries, false, false, CqPosition::Top, CqPosition::Right},
        {"Columns at the bottom", profits, true, false, CqPosition::Bottom, CqPosition::Top},
        {"The same, legend at the left", countries, false, true, CqPosition::Bottom, CqPosition::Left},
        {"Hundreds of rows", days, true, true, CqPosition::Top, CqPosition::Bottom},
        {"No data", none, true, true, CqPosition::Top, CqPosition::Right}};
    int x = 20, y = 10;
    for (const auto& map : maps) {
        page.caption(map.caption, x, y, 400);
        CqHeatMapChart& chart = addMap<CqHeatMapChart>(page, {x, y + 25, 630, 290}, map.provider);
        chart.setIsDiverging(map.isDiverging);
        chart.setShowValue(map.showValue);
        // Set for each map, but it matters where the columns are months, as in `profits`: there
        // are no days to show.
        chart.getColumnDataFormat()->setDatePresetFormat("YYYY-MM");
        chart.setHorizontalHeaderPosition(map.headers);
        chart.setChartLegendPosition(map.legend);
        x = x > 20 ? 20 : 670;
        // As with the tree maps, this needs the new `x`: the next row starts only when `x` has
        // gone back to 20.
        y += x > 20 ? 0 : 325;
    }
    page.saveInAllFormats();
}

void showHeatMapFrames()
{
    Page page("heat-map-frames", {1320, 700});
    SampleHeatMapProvider provider(SalesColumn::Product, SalesColumn::Country);
    const CqRect frames[] = {{20, 20, 900, 300},   {940, 20, 360, 660},  {20, 340, 420, 340},
                             {460, 340, 200, 150}, {680, 340, 110, 110}, {810, 340, 50, 50},
                             {460, 510, 460, 60},  {460, 590, 460, 90}};
    for (const CqRect frame : frames) {
        CqHeatMapChart& chart = addMap<CqHeatMapChart>(page, frame, provider);
        chart.getTitle()->setText("Sales by product");
        chart.setShowValue(true);
        chart.setShowBorder(true);
    }
    page.save();
}

void showHeatMapInWindow()
{
    Page page("heat-map", {600, 380});
    SampleHeatMapProvider provider(SalesColumn::Product, SalesColumn::Country);
    provider.m_listener = [](const std::string& what) { std::printf("heat map: %s\n", what.c_str()); };
    addMap<CqHeatMapChart>(page, {10, 10, 580, 360}, provider);
    HostWindow window(&page.context(), &page.diagram(), 600, 380);
    window.hover("heat-map", 300, 220);
    CqDesktop::click(VK_RBUTTON);
    // A second place at the same zoom, with a picture name of its own so that the first one isn't
    // overwritten.
    window.hover("heat-map-column", 500, 100);
    cq_viewSetZoomRatio(window.view(), 2.0);
    window.hover("heat-map-large", 400, 320);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("heat-map-small", 160, 110);
}

} // namespace

void showMaps()
{
    showHeatMaps();
    showHeatMapFrames();
    showHeatMapInWindow();
    showTreeMaps();
    showTreeMapFrames();
    showTreeMapInWindow();
}
