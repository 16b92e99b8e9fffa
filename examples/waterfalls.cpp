/*
 * Builds several pages of waterfall charts, saves some and moves a pointer over others in a
 * window. Small builders fill a SampleAxisTable, let makeSteps turn its sizes into steps with
 * running totals, and wrap it in a SampleAxisProvider; grouped() starts from the sales records
 * instead and changes the provider's table afterwards. A Charts object then places a provider at a
 * rectangle, with setAll for the page and sometimes a function for a single chart. What shapes the
 * steps has to be in the table before makeSteps runs.
 */
#include "AxisCharts.h"
#include "HostWindow.h"
#include "HostWords.h"

#include <cstdio>

#include <random>

namespace
{

using enum SalesColumn;
using enum SalesMeasure;
using Charts = AxisCharts<CqWaterfallChart>;

void setAll(CqWaterfallChart& chart)
{
    chart.setChartLegendPosition(CqPosition::Top);
    chart.getXAxisDataFormat()->setDatePresetFormat("YYYY");
    // years() gives its categories as numbers, and a separator would split a year like 2024.
    chart.getXAxisDataFormat()->setThousandsSeparator(CqChartDataFormatThousandsSeparator::None);
}

// One bar for each size. The name is built before it is appended, so the first one is "Step 1". An
// empty list leaves no categories and one value without data, which showSizes uses for "No step".
SampleAxisTable steps(const std::vector<double>& sizes)
{
    SampleAxisTable table;
    SampleAxisTable::Value value;
    value.label = "Result";
    for (const double size : sizes) {
        table.categories.push_back("Step " + std::to_string(table.categories.size() + 1));
        value.data.push_back({size});
    }
    table.values = {value};
    table.makeSteps();
    return table;
}

/// Up and down without an aim.
SampleAxisTable walk(std::size_t count)
{
    std::vector<double> sizes;
    // The default seed gives the same walk in each run.
    std::minstd_rand random;
    // The remainder runs from 0 to 2000, so a step lies between -980 and 1020. Their mean is about
    // 20, which lets a long walk drift slowly upwards.
    for (std::size_t i = 0; i < count; ++i)
        sizes.push_back(static_cast<double>(random() % 2001) - 980.0);
    return steps(sizes);
}

/// From revenue to profit.
SampleAxisProvider* result()
{
    SampleAxisTable table;
    table.categories = {"Sales", "Services", "Goods", "Wages", "Rent", "Interest", "Taxes"};
    // Added up in this order, the sums are 420, 555, 365, 217, 156, 168 and at last 121 thousand.
    table.values = {{"Result",
                     CqAxisChartType::Bar,
                     {{420e3}, {135e3}, {-190e3}, {-148e3}, {-61e3}, {12e3}, {-47e3}},
                     {}}};
    table.makeSteps();
    return new SampleAxisProvider(table);
}

// The same six counts from 2019 to 2024, read forwards or backwards.
SampleAxisProvider* years(CqChartValueOperation steps, bool isReversed = false)
{
    SampleAxisTable table;
    table.type = CqChartDataType::Number;
    // makeSteps reads this flag to choose its direction, so it is set first.
    table.setting.m_settingFlag3 = isReversed;
    table.values = {{"Staff", CqAxisChartType::Bar, {{52e3}, {61e3}, {58e3}, {74e3}, {70e3}, {83e3}}, {}}};
    for (std::size_t i = 0; i < table.values[0].data.size(); ++i) {
        table.categories.push_back(std::to_string(2019 + i));
        table.numbers.push_back(2019.0 + static_cast<double>(i));
    }
    // As changes, 52, 61, 58, 74, 70, 83 thousand become 52, 9, -3, 16, -4, 13 and end at 83.
    // Reversed, the walk starts with 83 in 2024, goes on with -13, 4, -16, 3, -9 and ends at the
    // 52 of 2019.
    table.makeSteps(steps);
    return new SampleAxisProvider(table);
}

// The provider's constructor has filled m_table from the records by the time makeSteps rearranges
// it; the other order would leave nothing to turn into steps.
SampleAxisProvider* grouped(CqChartValueOperation steps, SalesColumn categories = Year)
{
    auto* const provider = new SampleAxisProvider(categories, {Sales}, Region);
    provider->m_table.makeSteps(steps);
    // Four colours, one for each region that the records can have.
    provider->m_colors = {
        {90, 195, 242, 1.0}, {247, 165, 80, 1.0}, {112, 202, 87, 1.0}, {227, 104, 161, 1.0}};
    return provider;
}

void colorByGroup(CqWaterfallChart& chart)
{
    chart.getWaterfallChartProperty()->setUsePositiveNegativeColor(false);
}

// Has to run after setAll for the legend to end up at the right, since both set its position.
void lay(CqWaterfallChart& chart)
{
    chart.setChartLegendPosition(CqPosition::Right);
    chart.setIsYAxisVertical(false);
}

void showStyles()
{
    using enum CqChartValueOperation;
    // Three columns and three rows of 420 by 300, with gaps of 20 and a margin of 10: the last
    // chart ends at 1310 by 950.
    Page page("waterfalls", {1320, 960});
    Charts charts(page, setAll);
    charts.add("From sales to profit", {10, 10, 420, 300}, result());
    charts.add("Groups with subtotals", {450, 10, 420, 300}, grouped(Value));
    charts.add("The same in the colours of the groups", {890, 10, 420, 300}, grouped(Value), colorByGroup);
    charts.add("Lying", {10, 330, 420, 300}, result(), lay);
    charts.add("Changes from year to year", {450, 330, 420, 300}, years(ChangeFromPrevious));
    charts.add("The latest year first", {890, 330, 420, 300}, years(ChangeFromPrevious, true));
    charts.add("Changes of groups", {10, 650, 420, 300}, grouped(ChangeFromPrevious));
    charts.add("Without total and labels", {450, 650, 420, 300}, result(), [](CqWaterfallChart& chart) {
        chart.getWaterfallChartProperty()->setShowTotalBar(false);
        chart.getWaterfallChartProperty()->setShowDataLabels(false);
    });
    charts.add("Colours and titles", {890, 650, 420, 300}, result(), [](CqWaterfallChart& chart) {
        CqWaterfallChartProperty& property = *chart.getWaterfallChartProperty();
        property.setBarColor({70, 130, 180, 1.0});
        property.setBarColorForNegativeValue({200, 120, 60, 1.0});
        property.setBarColorForTotal({72, 72, 72, 1.0});
        // What result() adds up to is what remains of the sales, hence this name for the total.
        property.setBarTitleForTotal("Profit");
        chart.getYAxisProperty()->setTitleValue("EUR");
    });
    page.saveInAllFormats();
}

/// The same charts small and large, in long rows, read back from a text, and without much to show.
void showSizes()
{
    using enum CqChartValueOperation;
    Page page("waterfall-sizes", {1840, 900});
    Charts charts(page, setAll);
    // Kept as a reference, because its settings are written to a text further down.
    CqWaterfallChart& saved = charts.add("From sales to profit", {10, 10, 1200, 480}, result());
    charts.add("Small", {1230, 10, 300, 200}, result());
    charts.add("", {1550, 10, 150, 100}, result());
    // Up to 24 months with up to four regions each, so the long row gets close to a hundred bars.
    charts.add("Sales of each month and region", {10, 510, 1200, 380}, grouped(Value, Month),
               [](CqWaterfallChart& chart) {
                   colorByGroup(chart);
                   // setAll's "YYYY" would give the twelve months of a year the same label.
                   chart.getXAxisDataFormat()->setDatePresetFormat("YYYY-MM");
               });
    charts.add("One step", {1230, 230, 200, 200}, new SampleAxisProvider(steps({70e3})));
    charts.add("No step", {1450, 230, 200, 200}, new SampleAxisProvider(steps({})));
    // Added up as they are: 20, -30, -60, -15 thousand. The second bar crosses zero, the third
    // lies wholly below it, and the last rises without reaching it.
    charts.add("Below zero", {1230, 450, 290, 200},
               new SampleAxisProvider(steps({20e3, -50e3, -30e3, 45e3})));
    // More than three steps for each unit of the chart's width.
    charts.add("A thousand", {1540, 450, 290, 200}, new SampleAxisProvider(walk(1000)),
               [](CqWaterfallChart& chart) {
                   chart.getWaterfallChartProperty()->setDataDensity(CqChartDataDensity::Compact);
               });
    // Starts without a title and with grouped data, unlike the saved chart, so that what the text
    // brings along can be seen.
    CqWaterfallChart& copy = charts.add("", {1230, 670, 600, 220}, grouped(Value));
    CqJsonObjectFactory factory;
    copy.loadJsonString(saved.obtainJsonString(), &factory);
    // Set again after loading, as the text comes from a chart at another place and of another
    // size.
    copy.setRect({1230, 670, 600, 220});
    page.save();
}

/// What the pointer finds, also closer and from afar.
void showInWindow()
{
    using enum CqChartValueOperation;
    Page page("waterfall-window", {900, 640});
    Charts charts(page, setAll);
    // Hides the function steps() up to the end of this function.
    SampleAxisProvider* const steps = result();
    steps->m_listener = [](const std::string& what) { std::printf("waterfall: %s\n", what.c_str()); };
    charts.add("From sales to profit", {10, 10, 430, 300}, steps);
    charts.add("Changes of groups", {460, 10, 430, 300}, grouped(ChangeFromPrevious));
    charts.add("Lying", {10, 330, 430, 300}, result(), lay);
    charts.add("Groups with subtotals", {460, 330, 430, 300}, grouped(Value), colorByGroup);
    // Declared last and so destroyed first, while the context and the diagram it points to still
    // exist.
    HostWindow window(&page.context(), &page.diagram(), 900, 640);
    // The points lie in the chart of changes, the lying one and the one with groups, then twice in
    // the first chart. The last point matters for what follows: the click comes where the pointer
    // rests.
    window.hover("waterfall-changes", 700, 200);
    window.hover("waterfall-lying", 200, 450);
    window.hover("waterfall-groups", 700, 500);
    window.hover("waterfall-total", 400, 200);
    window.hover("waterfall-steps", 170, 200);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    // The point 170, 200 from above at twice the size; further down it is halved to 85, 100. All
    // three mean the same spot of the diagram.
    window.hover("waterfall-large", 340, 400);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("waterfall-small", 85, 100);
}

void showWords()
{
    // A named object declared before the page, so it outlives the charts and the window that show
    // its words.
    const HostWords words({{"Increase", "Anstieg"},
                           {"Decrease", "Rückgang"},
                           {"Total", "Summe"},
                           {"Subtotal", "Zwischensumme"},
                           {"change", "Änderung"}});
    Page page("waterfall-words", {700, 320});
    Charts charts(page, setAll);
    charts.add("Mitarbeiter", {10, 10, 330, 300}, years(CqChartValueOperation::ChangeFromPrevious));
    charts.add("Umsatz", {360, 10, 330, 300}, grouped(CqChartValueOperation::Value));
    HostWindow window(&page.context(), &page.diagram(), 700, 320);
    window.hover("waterfall-words", 150, 200);
}

} // namespace

// Each of these calls builds a page of its own and has destroyed it when it returns.
void showWaterfalls()
{
    showStyles();
    showSizes();
    showInWindow();
    showWords();
}
