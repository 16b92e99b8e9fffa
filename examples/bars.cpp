/*
 * Draws bar charts over sample data: their styles, the details around the bars, one chart in
 * several sizes, and two charts under the pointer in a window. Small functions such as stack and
 * lay change one chart, so they serve as setup for AxisCharts, alone or joined in a lambda. Such
 * setup runs before the chart gets its data, while showAllLabels is called on a chart that has
 * been added. In each page function the Page comes before the AxisCharts, which holds a reference
 * to it.
 */
#include "AxisCharts.h"
#include "HostWindow.h"

namespace
{

using enum SalesColumn;
using enum SalesMeasure;
using Charts = AxisCharts<CqBarChart>;

/// The user's choice in the host's own menus.
void showAllLabels(CqBarChart& chart)
{
    // The chart already has its data by now, so the change is followed by another load.
    chart.updateValue("m_useAllBarSelection", true);
    chart.reloadData();
}

void stack(CqBarChart& chart)
{
    chart.getYAxisProperty()->setIsStacked(true);
}

void stackFully(CqBarChart& chart)
{
    // The shares build on stacking, so both flags are set.
    stack(chart);
    chart.getYAxisProperty()->setIs100PercentStacked(true);
}

void lay(CqBarChart& chart)
{
    chart.setIsYAxisVertical(false);
}

/// Profit and loss of a few departments.
SampleAxisProvider* departments(std::vector<std::vector<double>> results)
{
    SampleAxisTable table;
    table.categories = {"Coffee", "Tea", "Spices", "Honey", "Rice"};
    const char* const years[] = {"2023", "2024", "2025"};
    // Each result becomes the values of one year. Its numbers are in thousands, to suit the axis
    // format of AxisCharts: 12 is stored as 12000 and reads 12K. A negative number is a loss.
    for (const std::vector<double>& result : results) {
        SampleAxisTable::Value value;
        // The size before the push serves as index, so the first result is labelled 2023. There
        // are three names, so there must be no more than three results.
        value.label = years[table.values.size()];
        for (const double number : result)
            value.data.push_back({number * 1000.0});
        table.values.push_back(value);
    }
    return new SampleAxisProvider(table);
}

/// How many orders have each size.
SampleAxisProvider* orderSizes()
{
    // The table holds each range both as a number and as a text, so the same data can stand as
    // categories or on a scale.
    SampleAxisTable table;
    table.type = CqChartDataType::Number;
    table.rangeWidth = 10.0;
    table.setting.m_hasFixedRange = true;
    // Ten ranges of 10 each: the last starts at 90 and ends here.
    table.setting.m_maximum = 100.0;
    SampleAxisTable::Value value;
    value.label = "Orders";
    for (const double count : {12.0, 31.0, 58.0, 73.0, 64.0, 49.0, 30.0, 14.0, 9.0, 2.0}) {
        // Both lists are measured before they grow, so the ranges start at 0, 10, 20 and so on up
        // to 90.
        table.numbers.push_back(10.0 * static_cast<double>(table.numbers.size()));
        table.categories.push_back(std::to_string(10 * table.categories.size()));
        value.data.push_back({count * 1000.0});
    }
    table.values = {value};
    return new SampleAxisProvider(table);
}

void beContinuous(CqBarChart& chart)
{
    chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
}

void titleAxes(CqBarChart& chart)
{
    chart.getXAxisProperty()->setTitleValue("Department");
    chart.getYAxisProperty()->setTitleValue("Result in EUR");
}

/// Each style that a host can choose.
void showStyles()
{
    Page page("bars", {1320, 960});
    Charts charts(page);
    charts.add("Sales by country", {10, 10, 420, 300}, new SampleAxisProvider(Country));
    charts.add("Sales, cost and profit", {450, 10, 420, 300},
               new SampleAxisProvider(Region, {Sales, Cost, Profit}));
    charts.add("Sales by region and product", {890, 10, 420, 300},
               new SampleAxisProvider(Region, {Sales}, Product));
    charts.add("Stacked", {10, 330, 420, 300}, new SampleAxisProvider(Region, {Sales}, Product), stack);
    charts.add("Stacked to 100 %", {450, 330, 420, 300}, new SampleAxisProvider(Region, {Sales}, Product),
               stackFully);
    charts.add("Lying", {890, 330, 420, 300}, new SampleAxisProvider(Region, {Sales, Cost}), lay);
    charts.add(
        "A value for each day", {10, 650, 420, 300}, new SampleAxisProvider(Day, {Sales}, {}, 5000),
        [](CqBarChart& chart) { chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact); });
    charts.add("Months, scrolled", {450, 650, 420, 300}, new SampleAxisProvider(Month, {Sales}),
               [](CqBarChart& chart) {
                   chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Loose);
                   chart.getXAxisDataFormat()->setDatePresetFormat("YYYY-MM"); // there are no days
               });
    charts.add("Lying and stacked", {890, 650, 420, 300}, new SampleAxisProvider(Product, {Sales}, Region),
               [](CqBarChart& chart) {
                   // A chart takes one function of its own, so two setups are joined in a lambda.
                   lay(chart);
                   stack(chart);
               });
    page.saveInAllFormats();
}

/// Labels, losses, scales and titles.
void showDetails()
{
    Page page("bar-details", {1320, 960});
    Charts charts(page);
    const std::vector<double> result{12, -7, 4, 9, -3}, before{8, 5, -4, 6, 2};
    // add returns the chart when it is loaded, and showAllLabels then loads it again with all
    // labels on.
    showAllLabels(charts.add("Values", {10, 10, 420, 300}, departments({result})));
    showAllLabels(
        charts.add("Gains and losses", {450, 10, 420, 300}, departments({before, result}), titleAxes));
    showAllLabels(charts.add("Values and shares", {890, 10, 420, 300},
                             new SampleAxisProvider(Region, {Sales, Cost}), [](CqBarChart& chart) {
                                 stack(chart);
                                 chart.getBarChartProperty()->setShowDataLabelPercentages(true);
                             }));
    showAllLabels(charts.add("Lying", {10, 330, 420, 300}, departments({before, result}), lay));
    charts.add("Ranges as categories", {450, 330, 420, 300}, orderSizes());
    charts.add("The same on a scale", {890, 330, 420, 300}, orderSizes(), beContinuous);
    charts.add("Titles at the ends", {10, 650, 420, 300}, departments({result}), [](CqBarChart& chart) {
        titleAxes(chart);
        chart.getXAxisProperty()->setShowTitleAtEndOfAxis(true);
        chart.getYAxisProperty()->setShowTitleAtEndOfAxis(true);
    });
    // Gains and losses meet in one stack: Rice has 2, -3 and -5.
    charts.add("Stacked losses", {450, 650, 420, 300}, departments({before, result, {3, 3, 3, -5, -5}}),
               stack);
    charts.add("One value", {890, 650, 200, 300}, new SampleAxisProvider(Region, {Sales}, {}, 1),
               [](CqBarChart& chart) {
                   // Replaces the format in thousands, in which a single amount of 400 would read
                   // 0K. The temporary lives until the end of the statement, so the pointer holds
                   // during the copy.
                   chart.getYAxisDataFormat()->copyFrom(std::make_unique<CqChartDataFormat>().get());
               });
    charts.add("", {1110, 650, 200, 140}, new SampleAxisProvider(Country));
    charts.add("No data", {1110, 810, 200, 140}, new SampleAxisProvider(SampleAxisTable()));
    page.save();
}

/// The same chart from small to large, and read back from its text.
void showSizes()
{
    Page page("bar-sizes", {1840, 900});
    Charts charts(page);
    // Each call makes a new provider, because AxisCharts takes ownership of the one it gets.
    const auto add = [&](CqRect rect) -> CqBarChart& {
        return charts.add("Sales by product", rect, new SampleAxisProvider(Product, {Sales, Cost}),
                          titleAxes);
    };
    add({10, 10, 1200, 600});
    CqBarChart& saved = add({1230, 10, 600, 400});
    add({1230, 430, 300, 200});
    add({1550, 430, 150, 100});
    // Starts with other data and no title, so that a likeness to `saved` comes from the text it
    // reads.
    CqBarChart& copy = charts.add("", {1230, 640, 600, 250}, new SampleAxisProvider(Country, {Sales}));
    CqJsonObjectFactory factory;
    copy.loadJsonString(saved.obtainJsonString(), &factory);
    // Set again after the load, so the copy stands in its place whatever rectangle the text brings
    // along. The data follows last, under the settings just read.
    copy.setRect({1230, 640, 600, 250});
    copy.reloadData();
    page.save();
}

/// What the pointer finds.
void showHover()
{
    Page page("bar-hover", {900, 420});
    Charts charts(page);
    charts.add("Stacked", {10, 10, 430, 300}, new SampleAxisProvider(Region, {Sales}, Product), stack);
    charts.add("Gains and losses", {460, 10, 430, 300}, departments({{8, 5, -4, 6, 2}, {12, -7, 4, 9, -3}}));
    // Declared after the page, so it is destroyed first and can still take its view out of the
    // page's context.
    HostWindow window(&page.context(), &page.diagram(), 900, 420);
    // 120 falls in the left chart, which spans 10 to 440, and 600 in the right one, from 460 to
    // 890. The number also names the picture, as in out/window-bar-hover-120.png.
    for (const int x : {120, 600}) {
        window.hover("bar-hover-" + std::to_string(x), x, 200);
    }
}

} // namespace

void showBars()
{
    showStyles();
    showDetails();
    showSizes();
    showHover();
}
