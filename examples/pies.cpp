/*
 * Draws pie and donut charts of sales data, on saved pages and in a window with a moving pointer.
 * showPies runs four scenes, and each builds a page, its providers and then its charts. addPie
 * joins a chart to a provider and loads the data, after which the scene sets what differs. Charts
 * of one scene may share a provider, which is a local handed on by address, so pages are saved and
 * windows used before the scene returns.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleProvider.h"

#include <cstdio>

namespace
{

// Joins the chart's provider interface to the sample data. The inherited constructors take
// columns, measures and a count, so no code is needed here.
class SamplePieProvider : public CqPieChartDataProvider, public SampleProvider
{
public:
    using SampleProvider::SampleProvider;
};

// Passes on the address of the provider, which therefore has to live as long as the chart is in
// use. The value format is asked for after the data is loaded, and its decimals are set to 0.
CqPieChart& addPie(Page& page, CqRect rect, SamplePieProvider& provider)
{
    CqPieChart& chart = page.add(new CqPieChart, rect);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.getValueDataFormat()->setDecimals(0);
    return chart;
}

/// Each kind of data as donut and pie, with labels in the slices and beside them.
void showKinds()
{
    Page page("pies", {1320, 1180});
    // The last arguments, 50 and 1, make the columns "Fifty" and "One": a crowd of slices, and a
    // single slice that fills the circle.
    SamplePieProvider regions({SalesColumn::Region}), countries({SalesColumn::Country}),
        days({SalesColumn::Day}, {SalesMeasure::Sales}, 50),
        single({SalesColumn::Region}, {SalesMeasure::Sales}, 1);
    const struct
    {
        const char* caption;
        SamplePieProvider& provider;
        double smallest; ///< percent, of a slice of its own
    } columns[] = {{"A few slices", regions, 0.0},
                   {"Small ones as \"Others\"", countries, 6.0},
                   {"Fifty", days, 0.0},
                   {"One", single, 0.0}};
    int x = 20;
    for (const auto& column : columns) {
        page.caption(column.caption, x, 10);
        int y = 35;
        for (const bool isInside : {true, false})
            for (const bool isDonut : {true, false}) {
                CqPieChart& chart = addPie(page, {x, y, 310, 270}, column.provider);
                // With a limit of 6.0, a country with 4 percent of the sum goes into "Others".
                // With 0.0 no share is below the limit, so nothing is grouped.
                chart.setGroupValueLessThan(column.smallest);
                chart.setIsDonut(isDonut);
                chart.setShowLabelInsideSlice(isInside);
                // Four charts of 270 with steps of 285 start at 35, 320, 605 and 890, and the last
                // ends at 1160 of the page's 1180.
                y += 285;
            }
        x += 325;
    }
    page.saveInAllFormats();
}

/// Each combination of what labels may say.
void showLabels()
{
    Page page("pie-labels", {1320, 560});
    SamplePieProvider provider({SalesColumn::Region});
    // One or two of the three flags are set in each row, so a label always has something to say.
    const struct
    {
        const char* caption;
        bool category, value, percentage;
    } columns[] = {{"Category", true, false, false},
                   {"Value", false, true, false},
                   {"Percentage", false, false, true},
                   {"Category and value", true, true, false},
                   {"Category and percentage", true, false, true},
                   {"Value and percentage", false, true, true}};
    int x = 20;
    for (const auto& column : columns) {
        page.caption(column.caption, x, 10);
        int y = 35;
        for (const bool isInside : {true, false}) {
            CqPieChart& chart = addPie(page, {x, y, 210, 240}, provider);
            // One flag drives both settings: the upper row has donuts with labels inside, the
            // lower row pies with labels outside.
            chart.setIsDonut(isInside);
            chart.setShowLabelInsideSlice(isInside);
            chart.setShowDataCategoryLabel(column.category);
            chart.setShowDataValueLabel(column.value);
            chart.setShowDataPercentageLabel(column.percentage);
            y += 260;
        }
        x += 215;
    }
    page.save();
}

/// Titles, legend and separators, in frames of all shapes.
void showFrames()
{
    Page page("pie-frames", {1320, 700});
    SamplePieProvider provider({SalesColumn::Country});
    // From 900 by 300 down to 50 by 50, with very flat and very tall ones between, so title,
    // legend and labels have to compete for room.
    const CqRect frames[] = {{20, 20, 900, 300},   {940, 20, 360, 660},  {20, 340, 420, 340},
                             {460, 340, 200, 150}, {680, 340, 110, 110}, {810, 340, 50, 50},
                             {460, 510, 460, 60},  {460, 590, 460, 90}};
    bool isInside = false;
    for (const CqRect frame : frames) {
        CqPieChart& chart = addPie(page, frame, provider);
        chart.getTitle()->setText("Sales by country");
        chart.setGroupTitleValue("2023 and 2024");
        chart.setShowGroupTitle(true);
        chart.setShowSliceSeparator(true);
        chart.setShowLegend(true);
        chart.setShowLabelInsideSlice(isInside);
        chart.setShowBorder(true);
        // Labels change sides from frame to frame. A frame put in the middle of the list flips
        // this for those after it.
        isInside = !isInside;
    }
    page.saveInAllFormats();
}

/// In a window, with the pointer on a slice.
void showInWindow()
{
    Page page("pie", {500, 380});
    SamplePieProvider provider({SalesColumn::Region});
    // Set before the chart loads its data, so that nothing the provider reports from then on is
    // missed.
    provider.m_listener = [](const std::string& what) { std::printf("pie: %s\n", what.c_str()); };
    CqPieChart& chart = addPie(page, {10, 10, 480, 360}, provider);
    chart.setShowLegend(true);
    chart.setHighlightable(true);
    // Uses the page's context and diagram by address. Being declared after the page, the window is
    // destroyed before it.
    HostWindow window(&page.context(), &page.diagram(), 500, 380);
    window.hover("pie", 300, 120);
    // Has no position of its own: it falls where the pointer was left, on the slice hovered last.
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    // Positions are in window pixels. At a zoom of 2.0, 400,120 is the point 200,60 of the page;
    // at 0.5 below, 160,60 is the point 320,120.
    window.hover("pie-large", 400, 120);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("pie-small", 160, 60);
}

} // namespace

void showPies()
{
    showKinds();
    showLabels();
    showFrames();
    showInWindow();
}
