/*
 * Shows what surrounds the plot of a chart: titles and legends in six arrangements, highlights
 * shared by two charts, a long legend that scrolls, and a chart read from the JSON text of
 * another. addChart does the common setup and returns a chart that is already loaded, so the
 * settings that follow come on top. Providers stay with the caller. The pages in a window steer
 * the pointer step by step, and each step starts from what the last one left.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleChart.h"
#include "SampleProvider.h"

#include <cstdio>

namespace
{

SampleChart& addChart(Page& page, CqRect rect, SampleProvider& provider, const std::string& title)
{
    SampleChart& chart = page.add(new SampleChart, rect);
    chart.getTitle()->setText(title);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    return chart;
}

/// What every chart can have around its plot.
void showTitlesAndLegends()
{
    using enum CqPosition;
    // One provider serves all six charts, and as it stands before the page it outlives them.
    SampleProvider provider;
    Page page("charts", {1300, 640});
    const struct
    {
        const char* name;
        CqPosition title;
        CqPosition legend;
        CqPosition align;
    } places[] = {
        {"Title and legend above", Top, Top, Left},  {"Centred above, legend below", Top, Bottom, Center},
        {"Below, legend left", Bottom, Left, Right}, {"At the left", Left, Right, Top},
        {"At the right", Right, Top, Center},        {"Legend at the right", Top, Right, Right},
    };
    int index = 0;
    // Three columns: index 4 gives x = 10 + 430 = 440 and y = 10 + 315 = 325.
    for (const auto& place : places) {
        SampleChart& chart =
            addChart(page, {10 + index % 3 * 430, 10 + index / 3 * 315, 420, 305}, provider, place.name);
        chart.setShowBorder(true);
        chart.setTitlePosition(place.title);
        // A row has one value for both directions. Left suits a title above or below the plot, Top
        // one at its side, so the title gets it both ways.
        chart.setTitleHorizontalAlign(place.align);
        chart.setTitleVerticalAlign(place.align);
        chart.setChartLegendPosition(place.legend);
        chart.setChartLegendHorizontalAlign(place.align);
        ++index;
    }
    page.save();
}

/// Two charts that know of each other, as a user meets them.
void showLinkedCharts()
{
    SampleProvider regions, countries({SalesColumn::Region}, {SalesMeasure::Cost});
    for (SampleProvider* provider : {&regions, &countries})
        provider->m_listener = [](const std::string& what) {
            std::printf("  host hears: %s\n", what.c_str());
        };
    Page page("chart-links", {900, 330});
    SampleChart& sales = addChart(page, {10, 10, 430, 310}, regions, "Sales");
    SampleChart& cost = addChart(page, {460, 10, 430, 310}, countries, "Cost");

    CqChartLinkedActionGlobalEventDiagram link;
    // Both charts are in the set whichever one asks, so pointing at one can highlight the other
    // too.
    link.registerObtainLinkedChartsHandler_Highlight([&](CqChartLinkedAction*, bool& showHint) {
        showHint = true;
        return std::set<CqChartLinkedAction*>{&sales, &cost};
    });
    page.diagram().registerGlobalEventDiagram(&link);
    page.diagram().registerGlobalControlSpaceEventDiagram();
    page.diagram().registerGlobalContextMenuEventDiagram();

    HostWindow window(&page.context(), &page.diagram(), 900, 330);
    // The desktop runs before the columns are read, so that their rectangles are those of the
    // chart on screen.
    CqDesktop::run();
    const CqRect column = sales.columns()[1]->getRect();
    // The column's rectangle counts from the chart, which starts at 10 in the page. A column at
    // 100 that is 40 wide gives 10 + 100 + 20 = 130, its middle.
    CqDesktop::movePointer(10 + column.x + column.width / 2, 280);
    window.save("chart-links");
    // No move comes between the two clicks, so both fall where the pointer stands, on the column.
    CqDesktop::click(VK_RBUTTON);
    CqDesktop::click();

    const CqRect toolbox = sales.getToolbox()->getRect();
    // Aims 25 from the right end of the toolbox and 12 below its top, again with the chart's own
    // offset of 10 added.
    CqDesktop::movePointer(10 + toolbox.x + toolbox.width - 25, 10 + toolbox.y + 12);
    CqDesktop::click();
    window.save("chart-menu");
    // The diagram lives longer than `link`, so it must not keep its address.
    page.diagram().unregisterGlobalEventDiagram(&link);
}

/// 100,000 entries, scrolled in three ways.
void showLongLegend()
{
    SampleProvider orders({SalesColumn::Order}, {SalesMeasure::Sales}, 100'000);
    Page page("chart-legend", {600, 330});
    SampleChart& chart = addChart(page, {10, 10, 580, 310}, orders, "Orders");
    chart.setChartLegendPosition(CqPosition::Right);
    HostWindow window(&page.context(), &page.diagram(), 600, 330);
    CqDesktop::run();

    const CqRect legend = chart.getChartLegend()->getRect();
    // `right` lies 5 inside the legend's edge, where its scroll bar is; 50 further left are the
    // entries.
    const int right = 10 + legend.x + legend.width - 5, top = 10 + legend.y;
    CqDesktop::movePointer(right - 50, top + 50);
    // A notch of the wheel counts 120, so this is three notches towards the user.
    CqDesktop::turnWheel(-360);
    window.save("legend-wheel");
    // Among 100,000 entries three notches hardly shift the thumb, so it can still be caught near
    // the top. The button stays down over both moves, which makes them a drag.
    CqDesktop::movePointer(right, top + 4);
    CqDesktop::press();
    CqDesktop::movePointer(right, top + 60);
    CqDesktop::movePointer(right, top + 120);
    CqDesktop::release();
    window.save("legend-drag");
    CqDesktop::movePointer(right, top + legend.height - 10);
    CqDesktop::press();
    // Held for 600 ms rather than clicked, so that scrolling by the track has time to go on.
    CqDesktop::run(600);
    CqDesktop::release();
    window.save("legend-track");
}

/// A saved chart in place of one that has been in use.
void showReadChart()
{
    SampleProvider regions, countries({SalesColumn::Country});
    Page page("chart-read", {900, 330});
    SampleChart& saved = addChart(page, {10, 10, 430, 310}, regions, "Saved");
    saved.setChartLegendPosition(CqPosition::Bottom);
    saved.setDefaultColorSeries({{60, 90, 150}, {230, 150, 60}, {90, 160, 100}});
    // addChart loaded the data before the legend and colours were changed, so it is loaded once
    // more.
    saved.reloadData();
    SampleChart& used = addChart(page, {460, 10, 430, 310}, countries, "In use");
    // Laid out now, so that the text is read into a chart already in use and not into a fresh one.
    used.layout();
    CqJsonObjectFactory factory;
    used.loadJsonString(saved.obtainJsonString(), &factory);
    // Place and title are set after the load, so that nothing in the text can overwrite them.
    used.setRect({460, 10, 430, 310});
    used.getTitle()->setText("Read");
    page.save();
}

} // namespace

void showCharts()
{
    showTitlesAndLegends();
    showLinkedCharts();
    showLongLegend();
    showReadChart();
}
